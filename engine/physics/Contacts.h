#pragma once

#include "engine/object/ObjectWorld.h"
#include "engine/physics/Hull.h"

namespace engine {

class PhysicsWorld;

// Who touches whom, from one fixed step to the next, and who has to hear of it.
class Contacts {
public:
    using Pair = std::pair<Hull*, Hull*>;

    // `touches` are the pairs of solid hulls that the simulation found together.
    void Step(const PhysicsWorld& world, const std::vector<Pair>& touches);
    // Whoever heard of a contact with it hears at once that this is over.
    void Forget(const Collider& collider);

    // The number that the next step will have.
    std::uint64_t NextStep() const { return m_step + 1; }
    // The next step takes nothing over from the one before.
    void MeasureAll() { m_measuresAllAt = NextStep(); }

private:
    struct Key {
        // The lower one first.
        std::uint32_t a = 0, b = 0;
        bool isTrigger = false;
        friend auto operator<=>(const Key&, const Key&) = default;
    };
    struct Entry {
        Key key;
        // Both work, or the entry is over.
        Collider* a = nullptr;
        Collider* b = nullptr;
        // Who was told that it began: the object of `a`, that of its body, and the same of `b`.
        std::array<Ref<Object>, 4> told;
        // The last step no longer found it.
        bool isMissing = false;
        // Whoever had to hear of its end did. It goes with the next step.
        bool isOver = false;
    };

    static Entry Make(const Hull& a, const Hull& b, bool isTrigger);
    const Entry* Find(const Key& key) const;
    std::vector<Entry> FindAll(const PhysicsWorld& world, const std::vector<Pair>& touches) const;
    bool IsInside(const Hull& trigger, const Hull& other) const;
    void Compare(std::vector<Entry> found);
    static void TellPresent(Entry& entry);
    static void TellOver(Entry& entry);
    static void Tell(const Entry& entry, std::size_t receiver, Object* object, Contact contact);

    // Sorted by key. Only a step adds and removes, so hooks cannot disturb a walk.
    std::vector<Entry> m_entries;
    std::uint64_t m_step = 0;
    std::uint64_t m_measuresAllAt = 0;
};

}
