/*
 * Drives an enemy of the arena from birth to removal. DoUpdate counts the timers down, advances
 * the animation, lets Unit fire what is ready and then moves toward tarTrans, by a navigation
 * agent or straight on. The trigger calls come apart from that and deal the contact effects and
 * attacks. After a death DoDestroy chooses the ending: removal at once outside a game, a body that
 * stays for a boss, a short push and then Remove for the others.
 */
#include "client/arena/units/UnitAI.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/bullets/BulletRules.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/UnitPlayer.h"
#include "client/arena/units/ZarnUtility.h"
#include "client/characters/actors/ActorManager.h"
#include "client/entities/manager/EntityBatches.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/physics/Physics.h"

namespace Vortak {

using engine::Ref;
using engine::Vector3;

void UnitAI::Enabled() {
    // Its end was cut off when the arena was hidden.
    if (IsDestroyed() && !IsBoss())
        StartTask(DelayDestroy());
}

void UnitAI::DoStart() {
    // Comes first, since it sets currentCD to 0 and the first delay below would be lost.
    Unit::DoStart();
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    if (manager)
        bornEffectObj = WearEffect(ZarnSceneManager::At(manager->bornEffect, bornEffectId));
    if (manager && spawnImmuHits > 0)
        immuEffectObj = WearEffect(manager->ImmuEffect);
    hostileUnit = true;
    currentCD = randFirstAttackDelay ? engine::Random::Range(0.0f, firstAttackDelay) : firstAttackDelay;
    m_agent = GetComponent<engine::NavigationAgent>();
    if (m_agent) {
        m_agent->stoppingDistance = brakeRange;
        m_agent->speed = moveSpeed;
    }
}

Ref<engine::Object> UnitAI::WearEffect(const Template& effect) {
    if (!effect)
        return {};
    // Spawned below the unit, so it moves along and UnspawnBelow finds it in Remove.
    const Ref<engine::Object> worn =
        ObjectPoolManager::Spawn(effect, GetTransform().Position(), GetTransform().Rotation(), -1, &GetTransform());
    worn->GetTransform().SetLocalScale(Vector3(bodyScale));
    return worn;
}

void UnitAI::DoUpdate() {
    // A stun halts the cooldowns, liftTime and the flash as well; effects run down apart from
    // this, in StepEffects.
    if (IsDestroyed() || IsStunned())
        return;
    const float seconds = ArenaContext::Get().FrameTime();
    // A liftTime that starts at 0 or less sets no limit.
    if (liftTime > 0) {
        liftTime -= seconds;
        if (liftTime < 0)
            return Die();
    }
    const Ref<UnitPlayer> player = ArenaContext::Get().Player();
    target = player && player->GetObject().IsActiveInScene() ? player : nullptr;
    currentCD -= seconds;
    contactCurrentCD -= seconds;
    if (hitAnimCd > 0) {
        hitAnimCd -= seconds;
        if (hitAnimCd < 0)
            PlayAnimtion(defaultAnim, true);
    }
    // TakeDamage just sets isHit and hitCD; the flash itself is switched here and goes off on the
    // step that uses up hitCD.
    if (isHit) {
        hitCD -= seconds;
        isHit = hitCD > 0;
        ShowFlash(isHit);
    }
    TickAnim(seconds);
    // After the countdown, so a weapon whose cooldown has just ended fires in the same step.
    Unit::DoUpdate();
    EngageHostile();
}

void UnitAI::DoPostUpdate() {
    if (!colliderMove)
        return;
    constexpr float Reach = 10;
    const Vector3 place = GetTransform().Position();
    // Changes the height alone; with no ground within 10 below, the unit stays where it is.
    if (const auto ground = ZarnUtility::GroundBelow(place, Reach))
        GetTransform().SetPosition({place.x, ground->y, place.z});
}

void UnitAI::EngageHostile() {
    if (!tarTrans)
        return;
    if (m_agent) {
        // Worked out from moveSpeed each time, so slowing effects don't pile up and end with their
        // cause.
        m_agent->speed = moveSpeed * GetSpeedMultiplier();
        m_agent->SetDestination(tarTrans->Position());
    } else {
        MoveToPoint(tarTrans->Position());
    }
}

void UnitAI::MoveToPoint(Vector3 point) {
    if (moveSpeed <= 0 || IsStunned())
        return;
    engine::Transform& transform = GetTransform();
    const Vector3 place = transform.Position(), way = point - place;
    // Turning comes before the distance check, so a unit that has arrived still faces its target.
    // A zero way has no direction to turn to.
    if (way != Vector3(0))
        transform.SetForward(way);
    constexpr float Near = 1;
    if (engine::Length(way) < Near)
        return;
    const float speed = moveSpeed * GetSpeedMultiplier(), seconds = ArenaContext::Get().FrameTime();
    // Taken before the countdown, so the step in which the push runs out still counts. With
    // colliderMove, a beatBack of 8 against an antiBeatBack of 3 moves it back at 5; without, it
    // goes back at its own speed.
    const bool isPushed = beatBackCD > 0 && beatBack > antiBeatBack;
    // Who resists this push may still give way to the next one.
    if (beatBackCD > 0)
        beatBackCD -= engine::Clock::FrameTime();
    if (isPushed) {
        transform.SetPosition(place - transform.Forward() * (colliderMove ? beatBack - antiBeatBack : speed) * seconds);
    } else if (!colliderMove || !CheckObstacle(Level(way))) {
        transform.SetPosition(place + transform.Forward() * speed * seconds);
    }
}

// Enemies stand in one another's way. What holds the player up is nothing to them.
bool UnitAI::CheckObstacle(Vector3 direction) const {
    if (!chr)
        return false;
    // Starts at the capsule's centre: with a radius of 0.5 the ray is 0.75 long and looks 0.25
    // past its own side.
    return engine::Physics::CastRay({GetTransform().Position() + chr->Centre(), direction}, 1.5f * chr->Radius(),
                                    engine::LayerMask::Of(ArenaLayer::AIUnit))
        .has_value();
}

void UnitAI::TriggerEntered(engine::Collider& other) {
    TriggerStayed(other);
}

// No contact counts while the arena stands still, so the first that does is its beginning.
void UnitAI::TriggerStayed(engine::Collider& other) {
    if (ArenaContext::Get().IsPaused() || IsDestroyed() || other.GetObject().Layer() != ArenaLayer::Player)
        return;
    const Ref<Unit> player = ZarnUtility::GetUnitOfParentTransform(other.GetTransform());
    if (!player || !player->isPlayer)
        return;
    // The first contact brings TouchPlayer, the following calls HurtPlayer, until TriggerLeft
    // clears the flag.
    if (std::exchange(m_isTouching, true))
        HurtPlayer(*player);
    else
        TouchPlayer(*player);
}

void UnitAI::TriggerLeft(engine::Collider& other) {
    if (other.GetObject().Layer() == ArenaLayer::Player)
        m_isTouching = false;
}

void UnitAI::TouchPlayer(Unit& player) {
    const Effect_DB& effects = ArenaContext::Get().Effects();
    for (const int index : contactEffects) {
        std::optional<Effect> effect = effects.CloneItem(index);
        if (!effect || player.HasEffect(effect->ID))
            continue;
        effect->srcUnit = *this;
        effect->onContact = true;
        player.ApplyEffect(std::move(effect), nullptr);
    }
    if (explodeDamage > 0) {
        // Taken straight from the health, without ApplyAttack and its protection.
        player.GainHitPoint(-explodeDamage);
        Die();
    }
}

void UnitAI::HurtPlayer(Unit& player) {
    // Trigger calls may come each frame; with a contactCooldown of 1, a hit lands at most once a
    // second.
    if (contactCurrentCD > 0 || GetAllEffect().frozen || !enableContactAttack)
        return;
    contactCurrentCD = contactCooldown;
    player.ApplyAttack({*this, contactAttackStats.With(GetAllEffect())}, nullptr);
}

void UnitAI::Explode() {
    const Ref<UnitPlayer> player = ArenaContext::Get().Player();
    constexpr float Reach = 1.5f;
    if (explodeDamage > 0 && player &&
        engine::Distance(player->GetTransform().Position(), GetTransform().Position()) < Reach) {
        AttackInstance explosion{*this};
        explosion.aStats.damage = static_cast<float>(explodeDamage);
        player->ApplyAttack(explosion, nullptr);
    }
    // Also without an explosion: the agent would otherwise carry the dead unit on during
    // DelayDestroy.
    if (m_agent) {
        m_agent->speed = 0;
        m_agent->Stop();
    }
}

void UnitAI::DoDestroy() {
    ArenaContext& arena = ArenaContext::Get();
    // With its capsule off and its layer changed, CheckObstacle of the others no longer finds it.
    if (chr)
        chr->SetEnabled(false);
    GetObject().SetLayer(0);
    if (!arena.isInZarnGame) {
        if (arena.manager)
            arena.manager->PlayDieEffect(GetTransform().Position());
        Remove();
    } else if (IsBoss()) {
        isHit = false;
        ShowFlash(false);
        PlayAnimtion("death", true);
        arena.units.AddBossUnit(*this);
    } else {
        StartTask(DelayDestroy());
    }
}

// Pushed back for a moment, then gone. This goes on while the arena is paused.
engine::Task UnitAI::DelayDestroy() {
    // At 20 a second for 0.2 seconds it goes back about 4, then stands for 0.1.
    constexpr float PushSeconds = 0.2f, StandSeconds = 0.1f, PushSpeed = 20;
    ShowFlash(true);
    isHit = true;
    for (float left = PushSeconds; left > 0;) {
        const float seconds = engine::Clock::FrameTime();
        left -= seconds;
        GetTransform().SetPosition(GetTransform().Position() - GetTransform().Forward() * PushSpeed * seconds);
        co_await engine::NextFrame();
    }
    co_await engine::Seconds(StandSeconds);
    Remove();
}

void UnitAI::Remove() {
    ArenaContext::Get().units.RemoveUnit(*this);
    // Emptied because UnspawnBelow hands these objects back to the pool, where others may get
    // them.
    bornEffectObj = immuEffectObj = nullptr;
    ObjectPoolManager::UnspawnBelow(GetTransform());
    if (npcInstance)
        Ombrin::Common::ActorManager::GetInstance().RemoveActorInstance(npcInstance);
    npcInstance = nullptr;
    GetObject().Destroy();
}

void UnitAI::ShowFlash(bool isOn) {
    if (!npcInstance)
        return;
    // Found once and kept; while there is none, each call looks again.
    if (!m_skin)
        m_skin = GetObject().GetComponentInChildren<engine::SkinnedRenderer>();
    if (!m_skin)
        return;
    engine::PropertyBlock& look = m_skin->Overrides();
    look.Set("_RimIntensity", isOn ? 3.0f : 0.0f);
    look.Set("_RimSize", isOn ? 0.0f : 1.5f);
    look.Set("_Illumination", isOn ? 3.0f : 1.0f);
}

void UnitAI::PlayAnimtion(const std::string& name, bool loop) {
    if (npcInstance) {
        npcInstance->PlayAnimation(name);
        return;
    }
    // Kept even if the clip isn't found, for TickAnim to try again while nothing plays.
    m_animName = name;
    const auto baked = Ombrin::BakedFigures::Get().Find(avatarId);
    if (const auto* const clip = baked ? baked->FindClip(name) : nullptr) {
        // A copy, so setting the loop doesn't touch the clip that units of this kind share.
        m_anim = *clip;
        m_anim->loop = loop;
        m_animTime = 0;
    }
}

void UnitAI::TickAnim(float seconds) {
    // What it was asked for before its kind was loaded.
    if (!m_anim && !m_animName.empty())
        PlayAnimtion(m_animName, true);
    if (!m_anim)
        return;
    m_animTime += seconds;
    const auto frame = Ombrin::Rendering::Optimize::FrameAt(*m_anim, m_animTime);
    curFrame = frame.curFrame;
    nextFrame = frame.nextFrame;
    framePassed = frame.framePassed;
}

void UnitAI::Fields(engine::FieldList& fields) {
    Unit::Fields(fields);
    fields.Add("behaviour", &UnitAI::behaviour, {"StandGuard", "Aggressive", "Aggressive_Trigger", "Passive"});
    fields.Add("explodeDamage", &UnitAI::explodeDamage);
    fields.Add("antiBeatBack", &UnitAI::antiBeatBack);
    fields.Add("randFirstAttackDelay", &UnitAI::randFirstAttackDelay);
    fields.Add("firstAttackDelay", &UnitAI::firstAttackDelay);
    fields.Add("liftTime", &UnitAI::liftTime);
    fields.Add("bodyScale", &UnitAI::bodyScale);
    fields.Add("colliderMove", &UnitAI::colliderMove);
}

}
