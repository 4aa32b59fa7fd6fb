#pragma once

#include "client/arena/fight/Effect.h"

namespace Vortak {

// The effects in force on a unit, and their sum.
class ActiveEffects {
public:
    // How far an enemy may go while what its touch did still holds.
    static constexpr float ContactReach = 1.5f;

    explicit ActiveEffects(Unit& owner) : m_owner(owner) {}

    bool IsEmpty() const { return m_effects.empty(); }
    const Effect& Sum() const { return m_sum; }
    bool Has(int id) const;
    std::shared_ptr<const Effect> Add(Effect effect);
    // Lets time pass for them.
    void Step(float seconds);
    void RemoveOf(int ability);
    void Clear();

private:
    struct Entry {
        std::shared_ptr<Effect> effect;
        // What one sees of it.
        engine::Ref<engine::Object> shown;
    };

    // The enemy whose touch it came from.
    bool HasLeft(const Effect& effect) const;
    template <class Condition>
    void RemoveIf(Condition isOver);
    void Update();

    Unit& m_owner;
    std::vector<Entry> m_effects;
    Effect m_sum;
};

}
