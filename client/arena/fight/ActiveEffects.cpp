/*
 * Keeps the effects in force on one unit and a ready sum of them. Add and RemoveIf are the two
 * places that change the set, and both rebuild the sum when they do; Step, RemoveOf and Clear go
 * through RemoveIf. Step has to be called regularly, since durations and lost contact are checked
 * only there.
 */
#include "client/arena/fight/ActiveEffects.h"

#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/units/Unit.h"

namespace Vortak {

bool ActiveEffects::Has(int id) const {
    return std::ranges::any_of(m_effects, [id](const Entry& entry) { return entry.effect->ID == id; });
}

// The caller shares the stored effect and so sees its duration run down and expired turn true. A
// second effect with the same ID is added beside the first.
std::shared_ptr<const Effect> ActiveEffects::Add(Effect effect) {
    Entry added{std::make_shared<Effect>(std::move(effect))};
    engine::Transform& owner = m_owner.GetTransform();
    if (added.effect->triggerEffect)
        added.shown =
            ObjectPoolManager::Spawn(added.effect->triggerEffect, owner.Position(), engine::NoRotation, -1, &owner);
    m_effects.push_back(added);
    Update();
    return added.effect;
}

template <class Condition>
void ActiveEffects::RemoveIf(Condition isOver) {
    const auto over = std::stable_partition(m_effects.begin(), m_effects.end(), [&](const Entry& entry) {
        // Keeps a mark already set by Step, so time that ran out and the condition both lead to
        // removal.
        entry.effect->expired |= isOver(*entry.effect);
        return !entry.effect->expired;
    });
    if (over == m_effects.end())
        return;
    const std::vector<Entry> gone(over, m_effects.end());
    m_effects.erase(over, m_effects.end());
    Update();
    for (const Entry& entry : gone)
        ObjectPoolManager::Unspawn(entry.shown);
}

void ActiveEffects::Step(float seconds) {
    for (const auto& [effect, shown] : m_effects) {
        // What never ends has a duration below 0.
        if (effect->duration > 0)
            effect->expired = (effect->duration -= seconds) <= 0;
    }
    RemoveIf([this](const Effect& effect) { return HasLeft(effect); });
}

void ActiveEffects::RemoveOf(int ability) {
    RemoveIf([ability](const Effect& effect) { return effect.srcAbility == ability; });
}

void ActiveEffects::Clear() {
    RemoveIf([](const Effect&) { return true; });
}

bool ActiveEffects::HasLeft(const Effect& effect) const {
    return effect.onContact && (!effect.srcUnit || effect.srcUnit->IsDestroyed() ||
                                engine::Distance(effect.srcUnit->GetTransform().Position(),
                                                 m_owner.GetTransform().Position()) > ContactReach);
}

void ActiveEffects::Update() {
    // Made anew from zero, because a flag such as stun cannot be subtracted while another effect
    // still sets it.
    m_sum.Reset();
    for (const Entry& entry : m_effects)
        m_sum.Add(*entry.effect, m_owner.IsBoss());
}

}
