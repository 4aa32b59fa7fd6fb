#pragma once

#include "engine/base/Math.h"
#include "schema/protocol/fight.pb.h"

// What a battle report tells, step by step. A step reads its numbers when the report comes, and is played with the next
// frame; what the numbers mean stands in its constructor. A number that is missing reads as 0.
namespace Ombrin::Zhanbao {

// The skill that the steps of a report belong to.
struct Context {
    std::int32_t entity_id = 0;
    std::int32_t skill_id = 0;
};

class Parameters {
public:
    explicit Parameters(const PBProto::PBFightAction& entry) : m_entry(entry) {}

    std::int32_t Actor() const { return m_entry.actor_id(); }
    int Count() const { return m_entry.action_param_size(); }
    // One whose opposite exists, too.
    std::int64_t Long(int place) const {
        constexpr std::int64_t Least = -std::numeric_limits<std::int64_t>::max();
        return place < Count() ? std::max<std::int64_t>(m_entry.action_param(place), Least) : 0;
    }
    std::int32_t Int(int place) const { return static_cast<std::int32_t>(Long(place)); }
    // The server counts in hundredths and in milliseconds.
    float Units(int place) const { return static_cast<float>(Int(place)) * 0.01f; }
    float Seconds(int place) const { return static_cast<float>(Int(place)) * 0.001f; }
    engine::Vector3 Position(int place) const { return {Units(place), Units(place + 1), Units(place + 2)}; }

private:
    const PBProto::PBFightAction& m_entry;
};

class Action {
public:
    virtual ~Action() = default;
    // Once, when the report comes. There is none before the report names a skill.
    virtual void Join(Context* /*context*/) {}
    virtual void Play() = 0;
};

// None for steps that show nothing.
std::unique_ptr<Action> MakeAction(const PBProto::PBFightAction& entry);

}
