/*
 * Runs one volley from its launch until it goes back to the pool. Shoot stores the attack and,
 * given an ability, its current values; Begin then resets the state and gathers the child bullets
 * as free. EachFrame sends them out through Emit, which aims, takes a free bullet, places it and
 * starts it, and calls End when the time is up. Bullets that are done come back through
 * BackFreeBullet and can fly again in the same volley. The object is used again and again, so what
 * one run changes has to be set anew in Begin or Shoot.
 */
#include "client/arena/bullets/ShootParticle.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/bullets/Bullet.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/ZarnUtility.h"
#include "engine/base/Random.h"

namespace Vortak {

using engine::Quaternion;
using engine::Ref;
using engine::Vector3;

void ShootParticle::Shoot(Ability& by, int layer, AttackInstance attack, const Ref<Bullet>& launchedBy) {
    ability = by;
    m_launcher = by;
    m_parentBullet = launchedBy;
    // Has to come before ReadAbility, which works out the knock-back from this attack and its
    // shooter.
    attInstance = std::move(attack);
    ReadAbility();
    Begin(layer);
}

// Sets no launcher, and End has cleared the one before, so `synBulletPost` does nothing in such a
// volley.
void ShootParticle::Shoot(int layer, AttackInstance attack) {
    attInstance = std::move(attack);
    Begin(layer);
}

// What the launcher's effects make of the ability at this moment.
void ShootParticle::ReadAbility() {
    range = m_launcher->GetRange();
    bulletCount = m_launcher->GetBulletCount();
    hitNum = m_launcher->GetBulletHitNum();
    lifeTime = m_launcher->GetBulletTime();
    speedMul = m_launcher->GetBulletSpeedMul();
    scaleMul = m_launcher->GetBulletScaleMul();
    emitCD = m_launcher->GetBulletIntervalTime();
    const Ref<Unit>& shooter = attInstance.srcUnit;
    // An impactForce of 10 with a beatBackMul of 0.5 gives 15; without a shooter it stays 10.
    beatBack = attInstance.aStats.impactForce * (shooter ? 1 + shooter->GetAllEffect().beatBackMul : 1);
}

float ShootParticle::EmitLifeTime() const {
    // Leaves the last bullet time to fly: with lifeTime 5, emitCD 0.2 and 10 bullets the volley
    // lasts 7 s, and the tenth bullet leaves after about 1.8 s.
    return lifeTime + emitCD * static_cast<float>(bulletCount);
}

void ShootParticle::Begin(int layer) {
    srcLayer = layer;
    // A volley of the player seeks AI units; one of any other layer seeks the player.
    targetMask = engine::LayerMask::Of(layer == ArenaLayer::Player ? ArenaLayer::AIUnit : ArenaLayer::Player);
    m_isDestroyed = m_soundTriggered = false;
    m_currEmitNum = 0;
    m_currEmitCD = 0;
    m_lastSynTime = 0;
    m_startTime = ArenaContext::Get().Time();
    // Stands in until EachFrame reads the shooter's own place, and for good if there is no
    // shooter.
    m_shooterPlace = GetTransform().Position();
    const std::vector<Ref<Bullet>> bullets = BulletsOf(GetTransform());
    for (const Ref<Bullet>& bullet : bullets) {
        bullet->GetObject().SetActive(false);
        // Later they lie where they have flown.
        if (!m_knowsPlaces)
            NotePlace(*bullet);
    }
    // The places are noted in the first run only and kept for all later ones, as this object goes
    // through the pool.
    m_knowsPlaces = true;
    m_freeBullets = bullets;
}

void ShootParticle::NotePlace(Bullet& bullet) {
    bullet.orgPos = bullet.GetTransform().LocalPosition();
    bullet.orgRot = bullet.GetTransform().LocalEulerAngles();
}

// Takes direct children only, flying or idle; children without a Bullet are passed over.
std::vector<Ref<Bullet>> ShootParticle::BulletsOf(const engine::Transform& volley) {
    std::vector<Ref<Bullet>> bullets;
    for (int i = 0; i < volley.ChildCount(); ++i) {
        if (const Ref<Bullet> bullet = volley.Child(i).GetComponent<Bullet>())
            bullets.push_back(bullet);
    }
    return bullets;
}

Ref<Bullet> ShootParticle::GetFreeBullet() {
    if (!m_freeBullets.empty()) {
        // Taken from the back, so in a fresh volley the last child flies first.
        const Ref<Bullet> free = m_freeBullets.back();
        m_freeBullets.pop_back();
        return free;
    }
    // Its own have flown and grown meanwhile.
    const ObjectPoolManager::Template pattern = ObjectPoolManager::TemplateOf(GetObject());
    const auto bullets = pattern ? BulletsOf(pattern->Root()->GetTransform()) : std::vector<Ref<Bullet>>();
    // Without a template, or with one that holds no bullets, there is nothing to copy, and Emit
    // stops.
    if (bullets.empty())
        return {};
    // The copy stays switched off until Emit has placed and started it, so its triggers meet
    // nothing before that.
    const Ref<engine::Object> copy = bullets.back()->GetObject().CopyInactive(&GetTransform());
    copy->SetName(std::to_string(GetTransform().ChildCount()));
    const Ref<Bullet> bullet = copy->GetComponent<Bullet>();
    NotePlace(*bullet);
    return bullet;
}

void ShootParticle::BackFreeBullet(Bullet& bullet) {
    m_freeBullets.emplace_back(bullet);
}

void ShootParticle::EachFrame() {
    const ArenaContext& arena = ArenaContext::Get();
    if (m_isDestroyed || arena.IsPaused())
        return;
    // Once the shooter is gone the last known place stays, and aiming goes on from there.
    if (const Ref<Unit>& shooter = attInstance.srcUnit)
        m_shooterPlace = shooter->GetTransform().Position();
    // A total of 0 or less means no time limit: the volley then runs until something calls End.
    if (EmitLifeTime() > 0 && arena.Time() - m_startTime > EmitLifeTime())
        return End();
    if (m_currEmitNum < bulletCount) {
        m_currEmitCD -= arena.FrameTime();
        // Without a pause between bullets all go out in this one frame. Otherwise one goes each
        // time the wait falls below 0; it starts at 0, so the first leaves in the first frame that
        // takes time.
        if (emitCD <= 0)
            Emit(bulletCount);
        else if (m_currEmitCD < 0)
            Emit(1);
    }
    m_lastSynTime += arena.FrameTime();
    constexpr float SynSeconds = 1;
    if (synBulletPost && m_launcher && m_lastSynTime > SynSeconds)
        Synchronise();
}

void ShootParticle::Synchronise() {
    m_lastSynTime = 0;
    const int oldCount = bulletCount;
    const float oldScale = scaleMul;
    ReadAbility();
    for (const Ref<Bullet>& bullet : BulletsOf(GetTransform())) {
        // A changed count calls all bullets back, and the volley is sent out anew, though its own
        // time runs on. A changed scale is put only on bullets in flight, as idle ones get it in
        // DoStart. Speed and hit limit need nothing here, since bullets read them from the volley.
        if (bulletCount != oldCount)
            bullet->Deactivate();
        else if (scaleMul != oldScale && !bullet->IsIdle())
            bullet->GetTransform().SetLocalScale(Vector3(scaleMul));
    }
    // Another number of bullets is another volley.
    if (bulletCount != oldCount)
        m_currEmitNum = 0;
}

void ShootParticle::Emit(int count) {
    m_currEmitCD = emitCD;
    Aim aim{followOwner ? m_shooterPlace : GetTransform().Position(), GetTransform().Rotation()};
    // The launching bullet goes before both other places while it is there.
    if (followParentSkill && m_parentBullet)
        aim.place = m_parentBullet->GetTransform().Position();
    // A bullet that finds no target is still counted and is not made up for later. If there is no
    // bullet to be had, the loop stops without counting it.
    for (int i = 0; i < count; ++i, ++m_currEmitNum) {
        // A fixed row or fan has one aim.
        const bool hasAim = fixedArrange && aim.target;
        if (!hasAim && !TakeAim(aim))
            continue;
        const Ref<Bullet> bullet = GetFreeBullet();
        if (!bullet)
            return;
        // Comes after aiming, so a volley that finds no target stays silent. The flag keeps it to
        // one sound however many bullets follow.
        if (!std::exchange(m_soundTriggered, true) && ArenaContext::Get().manager)
            ArenaContext::Get().manager->PlaySkillSound(ability.launchSFX);
        // The step counts within this call: 5 bullets at once get -2 to 2, 4 get -2 to 1. Bullets
        // sent one by one all get 0 and are not spread.
        Place(*bullet, aim, StepFromMiddle(i, count));
        bullet->initTargetUnit = aim.target;
        // Needs the place and the target set before, since it reads the bullet's heading and what
        // to follow. Switching on comes last, so that no contact meets the state of an earlier
        // flight.
        bullet->DoStart(*this);
        bullet->GetObject().SetActive(true);
    }
}

bool ShootParticle::TakeAim(Aim& aim) const {
    const auto anyWay = [] { return Yaw(engine::Random::Range(0.0f, 360.0f)); };
    const auto takeTarget = [&](bool isNearest, bool startsThere) {
        aim.target = FindTarget(isNearest);
        if (!aim.target)
            return false;
        const Vector3 place = aim.target->GetTransform().Position();
        // The heading is taken from the shooter to the target, even where the bullet starts from
        // another place. A bullet that starts at its target looks any way instead.
        aim.turn = startsThere ? anyWay() : engine::LookRotation(Level(place - m_shooterPlace));
        if (startsThere)
            aim.place = place;
        return true;
    };
    switch (initType) {
    case _BulletInit::SelfPosAndRot:
    case _BulletInit::CustomPosAndRot:
        break;
    case _BulletInit::SelfPosAndRandomRot:
        aim.turn = anyWay();
        // With a target set, Emit keeps this one random turn for the rest of a fixed row or fan
        // instead of drawing a new one for each bullet.
        aim.target = attInstance.srcUnit;
        break;
    case _BulletInit::SelfPosAndCircleRot:
        // Goes by the volley's running number, so the circle also closes when bullets leave one by
        // one: 4 bullets from 10 degrees head for 10, 100, 190 and 280.
        aim.turn = Yaw(CircleHeading(circleOffsetAngle, m_currEmitNum, bulletCount));
        break;
    case _BulletInit::SelfPosAndFlipRot:
        // Even numbers fly ahead and odd ones straight back.
        aim.turn = GetTransform().Rotation() * Yaw(m_currEmitNum % 2 == 0 ? 0.0f : 180.0f);
        break;
    case _BulletInit::SelfPosAndRandomTargetRot:
        return takeTarget(false, false);
    case _BulletInit::TargetPosAndRandomRot:
        return takeTarget(false, true);
    case _BulletInit::NearestTargetPosAndRandomRot:
        return takeTarget(true, true);
    case _BulletInit::SelfPosAndNearestTargetRot:
        return takeTarget(true, false);
    }
    return true;
}

Ref<Unit> ShootParticle::FindTarget(bool isNearest) const {
    // Searches around the shooter, while the nearest is then measured from the volley itself; the
    // two can stand apart.
    const auto targets = ZarnUtility::UnitsNear(m_shooterPlace, range, targetMask);
    if (targets.empty())
        return {};
    if (!isNearest)
        return engine::Random::OneOf(targets);
    return *std::ranges::min_element(targets, {}, [own = GetTransform().Position()](const Ref<Unit>& target) {
        return engine::Distance(target->GetTransform().Position(), own);
    });
}

void ShootParticle::Place(Bullet& bullet, Aim& aim, int step) const {
    engine::Transform& transform = bullet.GetTransform();
    // Nothing parts them: each has its own place in the volley.
    const bool isArrangedByContent = fixedArrange && randomAngle <= 0 && randomOffset <= 0;
    if (initType == _BulletInit::CustomPosAndRot || isArrangedByContent) {
        // The aim is not used here. The place from the template is put back, because the bullet
        // still lies where its last flight ended.
        transform.SetLocalPosition(bullet.orgPos);
        transform.SetLocalEulerAngles(bullet.orgRot);
        return;
    }
    Vector3 place = aim.place;
    Quaternion turn = aim.turn;
    if (!fixedArrange) {
        // Each bullet goes astray from where the one before it went.
        if (randomOffset > 0)
            place = aim.place = ZarnUtility::GetRandPosFromPoint(aim.place, randomOffset);
        // Keeps only the turn about the upright axis. With `randomAngle` 15 each bullet strays up
        // to 15 degrees either way from the one before, so a long volley can wander further than
        // that.
        if (randomAngle > 0)
            turn = aim.turn = Yaw(engine::EulerAngles(aim.turn).y + randomAngle * engine::Random::Range(-1.0f, 1.0f));
    } else if (randomAngle > 0) {
        // A fan: 5 bullets with `randomAngle` 15 stand at -30, -15, 0, 15 and 30 degrees from the
        // aim. `randomOffset` is not used then.
        turn = aim.turn * Yaw(randomAngle * static_cast<float>(step));
    } else {
        // A row along the world's x axis, whichever way the volley looks: 3 bullets with an offset
        // of 2 stand at -2, 0 and 2.
        place.x += randomOffset * static_cast<float>(step);
    }
    transform.SetPosition(place);
    transform.SetRotation(turn);
}

void ShootParticle::End() {
    // A second call must not give the same object back to the pool twice.
    if (std::exchange(m_isDestroyed, true))
        return;
    // From here on IsOf no longer takes this volley for one of the ability's.
    m_launcher = nullptr;
    // Done before the object goes back, so that each bullet is idle when Begin next counts it as
    // free.
    for (const Ref<Bullet>& bullet : BulletsOf(GetTransform()))
        bullet->Deactivate();
    ObjectPoolManager::Unspawn(GetObject());
}

void ShootParticle::Fields(engine::FieldList& fields) {
    // The names keep the order of the values of _BulletInit; change both together.
    fields.Add("initType", &ShootParticle::initType,
               {"SelfPosAndRot", "SelfPosAndRandomRot", "SelfPosAndCircleRot", "SelfPosAndRandomTargetRot",
                "TargetPosAndRandomRot", "NearestTargetPosAndRandomRot", "SelfPosAndNearestTargetRot",
                "CustomPosAndRot", "SelfPosAndFlipRot"});
    fields.Add("bulletCount", &ShootParticle::bulletCount);
    fields.Add("lifeTime", &ShootParticle::lifeTime);
    fields.Add("hitNum", &ShootParticle::hitNum);
    fields.Add("randomOffset", &ShootParticle::randomOffset);
    fields.Add("randomAngle", &ShootParticle::randomAngle);
    fields.Add("fixedArrange", &ShootParticle::fixedArrange);
    fields.Add("followOwner", &ShootParticle::followOwner);
    fields.Add("followParentSkill", &ShootParticle::followParentSkill);
    fields.Add("circleOffsetAngle", &ShootParticle::circleOffsetAngle);
    fields.Add("synBulletPost", &ShootParticle::synBulletPost);
    fields.Add("range", &ShootParticle::range);
    fields.Add("beatBack", &ShootParticle::beatBack);
    fields.Add("emitCD", &ShootParticle::emitCD);
    fields.Add("ability", &ShootParticle::ability);
    fields.Add("speedMul", &ShootParticle::speedMul);
    fields.Add("scaleMul", &ShootParticle::scaleMul);
}

}
