#pragma once

#include <functional>
#include <random>

#include "devserver/game/Being.h"
#include "devserver/game/Rulebook.h"
#include "schema/devserver/world.pb.h"
#include "schema/protocol/scene.pb.h"

// A part of a scene whose players see one another, and everybody else there. Its time only passes in Step.
class Line {
public:
    Line(const DevServer::World& world, const DevServer::Scene& scene, const Rulebook& book, std::int32_t number);
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;

    const DevServer::World& world() const { return m_world; }
    const DevServer::Scene& scene() const { return m_scene; }
    const Rulebook& book() const { return m_book; }
    // From 1, in its scene.
    std::int32_t number() const { return m_number; }
    double Now() const { return m_now; }
    // First what was put off until now.
    void Step(double seconds);
    void After(double seconds, std::function<void()> what);

    // The others see who comes and goes. A being stays where it is in the memory until it is removed.
    Being& Add(Being being);
    void Remove(std::int32_t id);
    // The same, where clients know it already.
    Being& Put(Being being);
    void Take(std::int32_t id) { m_beings.erase(id); }
    Being* Find(std::int32_t id);
    // It may add and remove whom it likes.
    void ForEach(const std::function<void(Being&)>& call);
    // Whose bodies are so near.
    std::vector<Being*> Around(const PBProto::PBPosition& place, float distance);
    // Where one gets who walks straight to a place: on the ground up to what stops him, in the air all the way.
    PBProto::PBPosition Walk(const PBProto::PBPosition& from, const PBProto::PBPosition& to) const;
    // The place itself, or one beside it when somebody else stands there.
    PBProto::PBPosition FreePlace(const PBProto::PBPosition& place, std::int32_t whose);
    int PlayerCount() const;
    // For who has no id of his own.
    std::int32_t NewId() { return ++m_lastId; }

    // To all players, but for one.
    void Tell(std::int32_t messageId, const google::protobuf::Message& notice, std::int32_t except = 0) const;
    // Where it is, and how it moves.
    void TellPlace(const Being& being) const;
    // Puts it somewhere else before the eyes of all.
    void Bring(Being& being, const PBProto::PBPosition& place) const;
    // What this world has all see who are near when a creature is struck, or has fallen.
    void TellMoment(const Being& creature, bool isEnd) const;
    static void TellOne(const Being& player, std::int32_t messageId, const google::protobuf::Message& notice);
    google::protobuf::RepeatedPtrField<PBProto::PBEntityData> SeenBy(std::int32_t id) const;
    // For who sees it from now on: with the states that lie on it.
    PBProto::PBEntityData RecordOf(const Being& being) const;

    float Between(float least, float most);
    bool Happens(float percent) { return Between(0, 100) < percent; }

    // When the next visitor may come.
    double nextVisit = 6;

private:
    struct Later {
        double due;
        std::function<void()> what;
    };

    const DevServer::World& m_world;
    const DevServer::Scene& m_scene;
    const Rulebook& m_book;
    const std::int32_t m_number;
    double m_now = 0;
    std::map<std::int32_t, Being> m_beings;
    std::vector<Later> m_later;
    // Clients number those who live on them alone from 1 to 0xFFFFFF; players have the ids below this.
    std::int32_t m_lastId = 0x4000000;
    std::mt19937 m_chance;
};

// On the ground.
float Distance(const PBProto::PBPosition& a, const PBProto::PBPosition& b);
// As records have it.
float AngleTo(const PBProto::PBPosition& from, const PBProto::PBPosition& to);
PBProto::PBPosition MovedBy(PBProto::PBPosition place, float angle, float distance);
