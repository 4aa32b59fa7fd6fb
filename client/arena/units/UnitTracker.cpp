/*
 * Keeps the enemies in a list and steps, pauses, kills and searches them through it. A call into a
 * unit may add or remove others, so the walks that step or kill first copy the list or take it
 * away. The player is fetched from the arena and stepped after the list. The boss has a reference
 * of his own, which DestroyAllAndBoss uses.
 */
#include "client/arena/units/UnitTracker.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/units/UnitAI.h"
#include "client/arena/units/UnitPlayer.h"

namespace Vortak {

using engine::Ref;

void UnitTracker::AddUnit(Unit& unit) {
    // A unit listed twice would be stepped twice in each update.
    if (std::ranges::find(m_units, Ref(unit)) == m_units.end())
        m_units.emplace_back(unit);
}

void UnitTracker::RemoveUnit(const Unit& unit) {
    const auto found = std::ranges::find(m_units, &unit, [](const Ref<Unit>& one) { return one.Get(); });
    if (found != m_units.end())
        m_units.erase(found);
}

void UnitTracker::AddBossUnit(Unit& unit) {
    m_boss = unit;
}

void UnitTracker::ScanForUnit() {
    m_units.clear();
    for (const Ref<UnitAI>& unit : engine::Object::FindComponents<UnitAI>()) {
        // A UnitAI on the player's layer is left out, so a bomb or GetNearestUnit does not find it
        // through this list.
        if (unit->GetObject().Layer() != ArenaLayer::Player)
            m_units.push_back(unit);
    }
}

// Those who come or go meanwhile change only the new list.
template <class Stays>
void UnitTracker::DestroyBut(Stays stays) {
    // Units that stay are put back one by one and so keep their order. One that is added by a
    // death lands in the new list and is not tested.
    for (const Ref<Unit>& unit : std::exchange(m_units, {})) {
        if (!unit)
            continue;
        if (stays(*unit))
            m_units.push_back(unit);
        else
            unit->Die();
    }
}

void UnitTracker::DestroyAll() {
    DestroyBut([](const Unit& unit) { return unit.IsBoss(); });
}

void UnitTracker::DestroyNearAll() {
    const Ref<UnitPlayer> player = ArenaContext::Get().Player();
    if (!player)
        return;
    const engine::Vector3 centre = player->GetTransform().Position();
    DestroyBut([centre](const Unit& unit) {
        // At a distance of exactly 30 a unit stays; at 29.9 it dies.
        return unit.IsBoss() || engine::Distance(unit.GetTransform().Position(), centre) >= NearPlayer;
    });
}

void UnitTracker::DestroyAllAndBoss() {
    for (const Ref<Unit>& unit : std::exchange(m_units, {})) {
        // Those who are dying would take their time.
        if (unit && unit->IsDestroyed())
            unit->DoDestroy();
        else if (unit)
            unit->Die();
    }
    if (m_boss && !m_boss->IsPassedOver())
        m_boss->DoDestroy();
}

void UnitTracker::Pause(bool isPaused) const {
    for (const Ref<Unit>& unit : m_units) {
        // Who is dying goes on to the end.
        if (unit && unit->npcInstance && !unit->IsDestroyed())
            unit->npcInstance->PauseAnimation(isPaused);
    }
}

template <class Call>
void UnitTracker::ForEach(Call call) {
    std::erase(m_units, nullptr);
    // The copy keeps the loop valid when a call changes m_units; a unit added meanwhile waits for
    // the next walk. The check inside is still needed, as an earlier call may have destroyed a
    // later unit.
    const auto units = m_units;
    for (const Ref<Unit>& unit : units) {
        if (unit)
            call(*unit);
    }
}

void UnitTracker::Update(float seconds) {
    const auto step = [seconds](Unit& unit) {
        // Effects stop with death, but DoUpdate still runs for a unit that is dying.
        if (!unit.IsDestroyed())
            unit.StepEffects(seconds);
        unit.DoUpdate();
    };
    ForEach(step);
    if (const Ref<UnitPlayer> player = ArenaContext::Get().Player())
        step(*player);
}

void UnitTracker::PostUpdate() {
    ForEach([](Unit& unit) { unit.DoPostUpdate(); });
}

Ref<Unit> UnitTracker::GetNearestUnit(engine::Vector3 place) const {
    const auto distance = [place](const Ref<Unit>& unit) {
        // An empty reference counts as farthest away, so it is returned only when the list holds
        // nothing better. Of equally near units the first in the list wins.
        return unit ? engine::Distance(unit->GetTransform().Position(), place) : std::numeric_limits<float>::max();
    };
    const auto nearest = std::ranges::min_element(m_units, {}, distance);
    return nearest == m_units.end() ? nullptr : *nearest;
}

}
