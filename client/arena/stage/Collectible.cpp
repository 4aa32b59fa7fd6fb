/*
 * Runs a pick-up from its appearance to its end, and finds pick-ups by ID in a list. Enabled makes
 * it fresh again when the pool has lent it out. EachFrame lets it fly once the player is in range
 * and, when it is close enough, calls Give, spawns the effect and returns it to the pool. One with
 * selfDestruct goes back after a set time. Objects are reused, so whatever a life changes has to
 * be reset in Enabled.
 */
#include "client/arena/stage/Collectible.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/ZarnUtility.h"
#include "client/core/base/ClientEventManager.h"
#include "client/platform/media/SoundManager.h"
#include "engine/animation/Animator.h"

namespace Vortak {

using engine::Vector3;

namespace {

enum Sound { RewardBox = 60020003, Healed = 60020004, FieldCleared = 60020005 };

void Play(Sound sound) {
    Ombrin::SoundManager::GetInstance().PlaySound(sound);
}

}

void Collectible::Created() {
    GetObject().SetLayer(ArenaLayer::Collectible);
    m_effectIdx = ArenaContext::Get().Effects().GetEffectIndex(effectID);
    // Taken before a life can change the values, for Enabled to restore.
    m_ownHitPoint = hitPoint;
    m_ownExp = exp;
    if (triggerEffectObj)
        ObjectPoolManager::New(triggerEffectObj, 1);
}

void Collectible::Enabled() {
    // Else it was only hidden with the arena.
    if (!m_life.Object()) {
        // A new life begins. The loan is noted, so that a later Enabled in the same life keeps the
        // hit points and experience it has.
        m_life = ObjectPoolManager::LoanOf(GetObject());
        hitPoint = m_ownHitPoint;
        exp = m_ownExp;
    }
    // The last life may have ended while it was blinked off.
    if (blinkObj)
        blinkObj->SetActive(true);
    SetFlying(false);
    if (selfDestruct) {
        ObjectPoolManager::Unspawn(GetObject(), selfDestructDuration);
        if (blinkBeforeDestroy && blinkObj)
            StartTask(Blink());
    }
    if (isBox)
        ArenaContext::Get().events.onRewardBoxChange.Raise(true, GetObject());
}

void Collectible::Disabled() {
    if (isBox)
        ArenaContext::Get().events.onRewardBoxChange.Raise(false, GetObject());
}

engine::Task Collectible::Blink() {
    constexpr double Off = 0.15, On = 0.35;
    // With selfDestructDuration 10 and blinkDuration 3 it waits 7 seconds, then blinks twice a
    // second. A blinkDuration longer than the life makes it blink from the start.
    co_await engine::Seconds(std::max(0.0f, selfDestructDuration - blinkDuration));
    while (blinkObj) {
        blinkObj->SetActive(false);
        co_await engine::Seconds(Off);
        blinkObj->SetActive(true);
        co_await engine::Seconds(On);
    }
}

void Collectible::EachFrame() {
    constexpr float Reach = 1, OverGround = 0.1f;
    const engine::Ref<UnitPlayer> player = ArenaContext::Get().Player();
    if (!player || ArenaContext::Get().IsPaused())
        return;
    const Vector3 goal = player->GetTransform().Position();
    // It moves before the distance is measured, so an arrival counts in the same frame.
    if (m_isFlying)
        FlyTo(goal);
    const Vector3 place = GetTransform().Position();
    const float distance = engine::Distance(place, goal);
    // The larger of the two ranges counts. One that waits for the player does not take off here,
    // and is taken when he comes within Reach.
    if (!m_isFlying && !WaitsForPlayer() && distance < std::max(player->collectRangeSkill, player->GetColletRange()))
        SetFlying(true);
    if (distance >= Reach)
        return;
    Give(*player);
    if (triggerEffectObj)
        ObjectPoolManager::Spawn(triggerEffectObj, place + engine::Up * OverGround, engine::NoRotation,
                                 autoDestroyEffectObj ? effectObjActiveDuration : -1);
    ObjectPoolManager::Unspawn(GetObject());
}

void Collectible::SetFlying(bool isFlying) {
    m_isFlying = isFlying;
    if (const auto animator = GetComponent<engine::Animator>())
        animator->SetEnabled(isFlying);
}

void Collectible::FlyTo(Vector3 goal) {
    constexpr float Speed = 30, Reach = 30, OverGround = 0.2f;
    engine::Transform& transform = GetTransform();
    transform.LookAt(goal);
    Vector3 place = engine::MoveTowards(transform.Position(), goal, Speed * ArenaContext::Get().FrameTime());
    const std::optional<Vector3> ground = ZarnUtility::GroundBelow(place, Reach);
    // Lifts it only when it would be under the ground: with the ground at 1, a height of 0.8
    // becomes 1.2, while 1.1 stays.
    if (ground && place.y < ground->y)
        place.y = ground->y + OverGround;
    transform.SetPosition(place);
}

void Collectible::Give(UnitPlayer& player) const {
    ArenaContext& arena = ArenaContext::Get();
    const engine::Ref<ZarnSceneManager> manager = arena.manager;
    // These gifts are not alternatives: one pick-up can heal, give experience and clear the field
    // at once.
    if (hpPercent > 0) {
        player.GainPart(hpPercent);
        Play(Healed);
    }
    if (hitPoint > 0) {
        player.GainHitPoint(hitPoint);
        Play(Healed);
    }
    if (exp != 0)
        player.GainExp(exp);
    if (clearAllUnit) {
        arena.units.DestroyNearAll();
        Play(FieldCleared);
    }
    if (isBox) {
        // The game is paused here and not resumed; scripts hear of the box through the event
        // below.
        manager->SetPasused(true);
        using namespace Ombrin::Common::ClientEvent;
        ClientEventManager::RaiseInLuaLater(CE_MiniGame_RwdBox);
        Play(RewardBox);
    }
    manager->PlayCollectSound();
    // The player gets a copy, so the effect in the table is not the one that acts on him. A
    // negative index means no effect.
    if (m_effectIdx >= 0)
        player.ApplyEffect(arena.Effects().CloneItem(m_effectIdx), nullptr);
}

void Collectible::Fields(engine::FieldList& fields) {
    fields.Add("ID", &Collectible::ID);
    fields.Add("icon", &Collectible::icon);
    fields.Add("collectibleName", &Collectible::collectibleName);
    fields.Add("desp", &Collectible::desp);
    fields.Add("hitPoint", &Collectible::hitPoint);
    fields.Add("exp", &Collectible::exp);
    fields.Add("hpPercent", &Collectible::hpPercent);
    fields.Add("isBox", &Collectible::isBox);
    fields.Add("clearAllUnit", &Collectible::clearAllUnit);
    fields.Add("effectID", &Collectible::effectID);
    fields.Add("triggerEffectObj", &Collectible::triggerEffectObj);
    fields.Add("autoDestroyEffectObj", &Collectible::autoDestroyEffectObj);
    fields.Add("effectObjActiveDuration", &Collectible::effectObjActiveDuration);
    fields.Add("selfDestruct", &Collectible::selfDestruct);
    fields.Add("selfDestructDuration", &Collectible::selfDestructDuration);
    fields.Add("blinkBeforeDestroy", &Collectible::blinkBeforeDestroy);
    fields.Add("blinkDuration", &Collectible::blinkDuration);
    fields.Add("blinkObj", &Collectible::blinkObj);
}

// The first match wins if an ID occurs twice. Empty entries never match but keep their index: in a
// list of 7, an empty one and 9, the ID 9 is at 2. The result is -1 when there is none.
int Collectible_DB::IndexOf(int id) const {
    const auto found = std::ranges::find_if(objList, [id](const Collectible::Template& each) {
        const auto collectible = each && each->Root() ? each->Root()->GetComponent<Collectible>() : nullptr;
        return collectible && collectible->ID == id;
    });
    return found == objList.end() ? -1 : static_cast<int>(found - objList.begin());
}

void Collectible_DB::Fields(engine::FieldList& fields) {
    fields.Add("objList", &Collectible_DB::objList);
}

}
