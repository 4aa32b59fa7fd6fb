/*
 * Flies one bullet of a volley from its start to its return. DoStart clears what the last flight
 * left, picks what to follow and sets the first heading; from then on EachFrame ends the bullet,
 * or deals the waiting hits, launches its ability and moves it, in that order. Contacts come in
 * separately and either hit at once or wait in m_entered and m_staying for the next EachFrame.
 * Time, hit limit and speed multiplier are read from the volley when they are needed, so a change
 * there reaches bullets already in flight.
 */
#include "client/arena/bullets/Bullet.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/bullets/ShootParticle.h"
#include "client/arena/units/ZarnUtility.h"
#include "engine/base/Random.h"

namespace Vortak {

using engine::Ref;
using engine::Vector3;

void Bullet::DoStart(ShootParticle& volley) {
    const Ref<Unit>& shooter = volley.attInstance.srcUnit;
    engine::Transform& transform = GetTransform();
    transform.SetLocalScale(Vector3(volley.scaleMul));
    m_volley = volley;
    m_followed = nullptr;
    m_velocity = Vector3(0);
    m_currSpeed = speed;
    m_startTime = ArenaContext::Get().Time();
    m_isIdle = false;
    m_currHitNum = 0;
    // Starts full, so the first frame that takes any time already runs out the wait in
    // HitWhoStays.
    m_currHitCD = hitCD;
    m_entered.clear();
    m_staying.clear();
    // Without a multiplier this starts full as well, and the first launch waits for
    // `firstSubSkill` alone.
    m_currSubSkillCD =
        subSkillCD * (shooter && volley.ability.enableCDMul ? 1 + shooter->GetAllEffect().skillCDMul : 1);

    switch (moveType) {
    case _BulletMove::Static:
        return;
    case _BulletMove::MoveAlongFace:
        m_velocity = Level(transform.Forward());
        return;
    case _BulletMove::PingPong:
        m_velocity = ZarnUtility::RandomDirection();
        return;
    case _BulletMove::TraceTarget:
    case _BulletMove::BindTarget:
        // Without a target m_velocity stays 0, and the bullet starts at rest where it was placed.
        m_followed = initTargetUnit ? &initTargetUnit->GetTransform() : nullptr;
        break;
    case _BulletMove::BindSelf:
    case _BulletMove::BindSelfRot:
    case _BulletMove::EmiterBindSelfRot:
        m_followed = shooter ? &shooter->GetTransform() : nullptr;
        break;
    }
    // Takes the first place or heading now, before Emit switches the bullet on.
    Follow();
}

// To where what it follows is now. It stays where it was once that is gone.
void Bullet::Follow() {
    if (!m_followed)
        return;
    engine::Transform& own = GetTransform();
    switch (moveType) {
    case _BulletMove::TraceTarget:
        // Sets the heading and leaves the moving to EachFrame. Once m_followed is empty the last
        // heading stays, so the bullet flies straight on.
        m_velocity = Level(m_followed->Position() - own.Position());
        return;
    case _BulletMove::BindSelfRot:
        own.SetRotation(m_followed->Rotation());
        [[fallthrough]];
    case _BulletMove::BindSelf:
    case _BulletMove::BindTarget:
        own.SetPosition(m_followed->Position());
        return;
    case _BulletMove::EmiterBindSelfRot:
        // Moves the parent; the bullets are its children and are carried along.
        m_volley->GetTransform().SetPosition(m_followed->Position());
        m_volley->GetTransform().SetRotation(m_followed->Rotation());
        return;
    default:
        return;
    }
}

void Bullet::Deactivate() {
    // Lets only the first call through. Otherwise End or Synchronise could put a bullet on the
    // free list twice, and two shots would share it.
    if (std::exchange(m_isIdle, true))
        return;
    GetObject().SetActive(false);
    if (m_volley)
        m_volley->BackFreeBullet(*this);
}

void Bullet::EachFrame() {
    const ArenaContext& arena = ArenaContext::Get();
    if (m_isIdle || arena.IsPaused() || !m_volley)
        return;
    const float elapsed = static_cast<float>(arena.Time() - m_startTime), seconds = arena.FrameTime();
    // HitUnit counts only while `hitNum` is above 0, so a bullet without a limit stays at 0 hits,
    // and the first test keeps that from ending it at once.
    if ((m_currHitNum >= 1 && m_currHitNum >= m_volley->hitNum) || elapsed > m_volley->lifeTime)
        return Deactivate();
    // Emptied before it is walked, so contacts that come or go during these hits do not change the
    // list under the loop. A collider may be gone since the pause.
    for (const Ref<engine::Collider>& collider : std::exchange(m_entered, {})) {
        if (collider)
            Hit(collider->GetObject());
    }
    if (subSkill > 0)
        LaunchSubSkill(elapsed, seconds);
    if (HitsAgain())
        HitWhoStays(seconds);
    // Hits and launched abilities may have ended the bullet by now; then it must not move on.
    if (m_isIdle || !m_volley)
        return;
    engine::Transform& transform = GetTransform();
    if (rotType == _BulletRot::Rot)
        transform.SetLocalEulerAngles({0, transform.LocalEulerAngles().y + rotSpeed * m_volley->speedMul * seconds, 0});
    // Comes after the turning, so BindSelfRot ends up with the shooter's rotation even when
    // rotType is Rot.
    Follow();
    if (moveType == _BulletMove::PingPong)
        m_currSpeed = speed * PingPongSpeed(elapsed, m_volley->lifeTime);
    // Goes by m_velocity alone, not by moveType: a Static bullet flies too once TurnToNextTarget
    // has given it a way.
    if (m_velocity != Vector3(0))
        transform.SetPosition(transform.Position() + m_velocity * m_currSpeed * seconds * m_volley->speedMul);
}

void Bullet::LaunchSubSkill(float elapsed, float seconds) {
    m_currSubSkillCD += seconds;
    // Both waits run side by side. After a reset, with `subSkillCD` 0.5 and frames of 0.2 s, the
    // next launch comes in the third frame at 0.6; the surplus is dropped.
    if (elapsed <= firstSubSkill || m_currSubSkillCD <= subSkillCD)
        return;
    m_currSubSkillCD = 0;
    if (const Ref<Unit> shooter = m_volley->attInstance.srcUnit)
        shooter->LaunchAbilityById(subSkill, this);
}

void Bullet::HitWhoStays(float seconds) {
    // One clock for the whole bullet. It runs on while nobody is inside, so a late arrival is hit
    // again when it next runs out, not a full `hitCD` after coming in.
    m_currHitCD += seconds;
    if (m_currHitCD <= hitCD)
        return;
    m_currHitCD = 0;
    // Starts each round empty; ContactStayed fills it again with those still inside.
    for (const Ref<engine::Collider>& collider : std::exchange(m_staying, {})) {
        if (collider)
            Hit(collider->GetObject());
    }
}

void Bullet::ContactEntered(engine::Collider& other) {
    const engine::Object& object = other.GetObject();
    if (hitCamera && object.Layer() == ArenaLayer::Camera) {
        if (const auto velocity = Bounce(m_velocity, object.Name())) {
            m_velocity = *velocity;
            GetTransform().SetForward(m_velocity);
        }
    }
    // The first contact counts at once, whatever `delayTime` says; in a pause, after it.
    if (ArenaContext::Get().IsPaused())
        m_entered.emplace_back(other);
    else
        Hit(other.GetObject());
}

void Bullet::ContactStayed(engine::Collider& other) {
    // A lasting contact is reported over and over. Without the search one collider would stand in
    // the list several times and be hit as often in one round.
    if (HitsAgain() && ArenaContext::Get().Time() - m_startTime >= delayTime &&
        std::ranges::find(m_staying, Ref(other)) == m_staying.end())
        m_staying.emplace_back(other);
}

void Bullet::ContactLeft(engine::Collider& other) {
    // Whoever leaves before a waiting hit is dealt is spared it.
    std::erase(m_entered, Ref(other));
    std::erase(m_staying, Ref(other));
}

void Bullet::Hit(engine::Object& other) {
    const int layer = other.Layer();
    if (m_isIdle || !m_volley || (layer != ArenaLayer::Player && layer != ArenaLayer::AIUnit))
        return;
    const Ref<Unit> unit = other.GetComponent<Unit>();
    if (unit && layer != m_volley->srcLayer)
        return HitUnit(*unit);
    // A side never hurts itself, but a shooter may have something of his own bullet.
    const AttackStats& stats = m_volley->attInstance.aStats;
    if (unit && unit == m_volley->attInstance.srcUnit && unit->hitPoint >= 1 && stats.selfEffectIdx >= 0)
        unit->ApplyEffect(ArenaContext::Get().Effects().CloneItem(stats.selfEffectIdx), &m_volley->ability);
}

void Bullet::HitUnit(Unit& unit) {
    const Ref<ShootParticle> volley = m_volley;
    if (volley->hitNum > 0 && m_currHitNum > volley->hitNum)
        return;
    // An attack that ApplyAttack turns down does not use up a hit. The push and `onHitSkill` below
    // follow either way.
    if (unit.ApplyAttack(volley->attInstance, &volley->ability) && volley->hitNum > 0)
        ++m_currHitNum;
    // A push starts only while beatBackCD is below 0, so quick hits in a row neither prolong nor
    // strengthen the one under way.
    if (!unit.IsBoss() && volley->beatBack > 0 && unit.beatBackCD < 0) {
        constexpr float PushSeconds = 0.3f;
        unit.beatBackCD = PushSeconds;
        unit.beatBack = volley->beatBack;
    }
    const Ref<Unit> shooter = volley->attInstance.srcUnit;
    if (volley->ability.onHitSkill != 0 && shooter)
        shooter->LaunchAbilityById(volley->ability.onHitSkill, this);
    if (hitUnitReflect)
        TurnToNextTarget();
}

// Picks at random within the volley's range around the bullet. With TraceTarget the new way lasts
// only until the next Follow, as long as the old target is there.
void Bullet::TurnToNextTarget() {
    const auto targets = ZarnUtility::UnitsNear(GetTransform().Position(), m_volley->range, m_volley->targetMask);
    if (targets.empty())
        return;
    const auto& next = engine::Random::OneOf(targets);
    const Vector3 way = Level(next->GetTransform().Position() - GetTransform().Position());
    // It may stand in the middle of the one that it has just hit.
    if (way == Vector3(0))
        return;
    m_velocity = way;
    GetTransform().SetForward(way);
}

void Bullet::Fields(engine::FieldList& fields) {
    // Both lists of names keep the order of their enum's values; change them together.
    fields.Add("rotType", &Bullet::rotType, {"Face", "Rot"});
    fields.Add("moveType", &Bullet::moveType,
               {"Static", "BindSelf", "MoveAlongFace", "TraceTarget", "BindTarget", "PingPong", "BindSelfRot",
                "EmiterBindSelfRot"});
    fields.Add("speed", &Bullet::speed);
    fields.Add("rotSpeed", &Bullet::rotSpeed);
    fields.Add("delayTime", &Bullet::delayTime);
    fields.Add("hitCamera", &Bullet::hitCamera);
    fields.Add("hitUnitReflect", &Bullet::hitUnitReflect);
    fields.Add("hitCD", &Bullet::hitCD);
    fields.Add("firstSubSkill", &Bullet::firstSubSkill);
    fields.Add("subSkillCD", &Bullet::subSkillCD);
    fields.Add("subSkill", &Bullet::subSkill);
}

}
