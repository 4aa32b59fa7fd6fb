/*
 * Carries out the player's movement, damage, healing, levelling and dashes. Move turns the stick
 * into a direction and leaves it in m_velocity; DoUpdate takes it out again, so Move has to be
 * called anew for each step. In rigid mode Move walks at once, while in free form DoUpdate does
 * the walking. Both scale the step by the arena's frame time, as do the cooldowns and the dash.
 */
#include "client/arena/units/UnitPlayer.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/bullets/BulletRules.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/physics/Physics.h"

namespace Vortak {

using engine::Ref;
using engine::Vector3;
using Ombrin::Common::ClientEvent::ClientEventManager;

void UnitPlayer::Created() {
    if (const auto& control = ArenaContext::Get().control)
        control->SetPlayer(*this);
}

void UnitPlayer::DoStart() {
    isPlayer = true;
    GetObject().SetLayer(ArenaLayer::Player);
    Unit::DoStart();
    m_restoreCd = 0;
    if (collectSphere)
        collectSphere->SetRadius(collectRange);
    // This comes after Unit::DoStart has set up the base. A skill of 0 or less, such as the
    // default of -1, stands for none.
    for (const int skill : {emitSkill, emitPassiveSkill}) {
        if (skill > 0)
            AddAbility(skill);
    }
}

void UnitPlayer::Move(engine::Vector2 direction, bool /*boosting*/) {
    if (IsDestroyed() || IsStunned())
        return;
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    // Only the camera's yaw is used, so its tilt neither shortens the way nor lifts it off the
    // ground. Without a camera the stick is read along the world's axes.
    const float yaw = manager && manager->cam ? manager->cam->GetTransform().EulerAngles().y : 0;
    const engine::Vector2 stick = engine::Normalized(direction);
    const Vector3 way = engine::Normalized(Yaw(yaw) * Vector3(stick.x, 0, stick.y));
    m_velocity = way;
    if (movementMode == _MovementMode::Rigid)
        Walk(way);
    // With the stick at rest there is no direction to look in, so he keeps facing as he was.
    if (rotateSpeed > 0 && way != Vector3(0)) {
        const engine::Quaternion turn = engine::LookRotation(way);
        // The share of the turn is capped at 1. With a rotateSpeed of 10, a frame of 0.02 seconds
        // turns him 0.2 of the rest, while one of 0.2 seconds would give 2 and is cut to the full
        // turn.
        GetTransform().SetRotation(engine::Slerp(GetTransform().Rotation(), turn,
                                                 std::min(ArenaContext::Get().FrameTime() * rotateSpeed, 1.0f)));
    }
}

void UnitPlayer::Walk(Vector3 way) {
    if (way == Vector3(0) || CheckObstacle(way))
        return;
    engine::Transform& transform = GetTransform();
    const float step = moveSpeed * ArenaContext::Get().FrameTime() * GetSpeedMultiplier();
    transform.SetPosition(transform.Position() + way * step);
}

bool UnitPlayer::CheckObstacle(Vector3 direction) const {
    constexpr float Reach = 1.1f;
    return engine::Physics::CastRay({GetTransform().Position() + engine::Up, direction}, Reach,
                                    engine::LayerMask::Of(ArenaLayer::Terrain))
        .has_value();
}

void UnitPlayer::DoUpdate() {
    // A way is good for one step.
    const Vector3 way = std::exchange(m_velocity, Vector3(0));
    // The way has length 1 or 0, so this only tells whether he was moving. It is set before the
    // early return, so GetVelocity drops to 0 when a stun keeps Move from giving a way.
    m_speed = engine::Length(way);
    if (IsDestroyed() || IsStunned() || IsDashing())
        return;
    // Below the return above, so healing and cooldowns stand still while he is destroyed, stunned
    // or dashing.
    const float seconds = ArenaContext::Get().FrameTime();
    m_damageCd -= seconds;
    m_restoreCd += seconds;
    // Healing comes in lumps a little over a second apart. With a regen of 0.02, 200 full hit
    // points and 1.01 seconds gathered, 4.04 is cut to 4.
    if (GetHitPointRegen() > 0 && m_restoreCd > 1) {
        const int full = GetFullHitPoint();
        hitPoint =
            std::min(full, hitPoint + static_cast<int>(m_restoreCd * GetHitPointRegen() * static_cast<float>(full)));
        m_restoreCd = 0;
    }
    Unit::DoUpdate();
    if (movementMode == _MovementMode::FreeForm)
        Walk(way);
    currentCD -= seconds;
    contactCurrentCD -= seconds;
}

Damage UnitPlayer::CalDamage(const AttackInstance& attack) {
    // A hit below 1 damage is turned away before the cooldown starts, so it does not shield him
    // from the next real one.
    if (m_damageCd > 0 || attack.aStats.damage < 1)
        return {};
    m_damageCd = DamageCd;
    Ombrin::ZkSDKInterface::Instance().triggerVibrate({0, 15}, -1);
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    DamageLimits limits = manager ? manager->Limits() : DamageLimits();
    limits.floor = limits.ceil = 0;
    return DamageOf(attack.aStats, hitReduce, limits, engine::Random::Value(), 0);
}

void UnitPlayer::GainExp(int value) {
    ArenaContext& arena = ArenaContext::Get();
    currExp += static_cast<int>((1 + GetAllEffect().expMul) * static_cast<float>(value));
    const auto needed = [&] { return arena.manager ? arena.manager->GetLevelExp(level) : -1; };
    int next = needed();
    // The need depends on the level, so it is asked for again after each step up. With 250 points
    // and needs of 100, 120 and 150, he rises two levels and keeps 30. A need of 0 or less ends
    // the loop, which also covers the -1 given without a manager.
    for (; next > 0 && currExp >= next; next = needed()) {
        constexpr int LevelUpSound = 60020001;
        currExp -= next;
        ++level;
        ClientEventManager::RaiseInLuaLater(Ombrin::Common::ClientEvent::CE_MiniGame_LvUp);
        arena.events.onPlayerLevelUp.Raise(*this);
        Ombrin::SoundManager::GetInstance().PlaySound(LevelUpSound);
    }
    arena.events.onPlayerExpChange.Raise(currExp, next);
}

// The object stays: he may be revived.
void UnitPlayer::Die() {
    // The exchange lets only the first call through, so further blows do not announce the same
    // death again.
    if (!std::exchange(m_isDestroyed, true))
        TellDestroyed();
}

void UnitPlayer::Dash(float reach, float seconds) {
    m_dash.Stop();
    // The goal is fixed in world space here, so turning during the dash does not bend it.
    m_dash = StartTask(DashTo(GetTransform().ToWorld(engine::Forward * reach), seconds));
}

engine::Task UnitPlayer::DashTo(Vector3 goal, float seconds) {
    const Vector3 start = GetTransform().Position();
    // With 0 seconds or less the loop is skipped, so nothing is divided by zero and he lands on
    // the goal at once.
    for (float passed = 0; passed < seconds; passed += ArenaContext::Get().FrameTime()) {
        GetTransform().SetPosition(engine::Lerp(start, goal, passed / seconds));
        co_await engine::NextFrame();
    }
    // The loop stops short of the goal. A dash of 0.25 seconds in frames of 0.1 last places him at
    // 0.8 of the way, and this line covers the rest.
    GetTransform().SetPosition(goal);
}

float UnitPlayer::GetVelocity() const {
    // A rigid one hardly moves the camera.
    constexpr float RigidPart = 0.15f;
    const float speed = movementMode == _MovementMode::FreeForm ? 1 : moveSpeed * RigidPart;
    return m_speed * speed * GetSpeedMultiplier();
}

float UnitPlayer::GetColletRange() const {
    return collectRange * (1 + GetAllEffect().pickRangeMul);
}

void UnitPlayer::PullPickUps(float reach) {
    collectRangeSkill = reach;
    StartTask(EndPull());
}

engine::Task UnitPlayer::EndPull() {
    co_await engine::NextFrame();
    collectRangeSkill = 0;
}

void UnitPlayer::StartOver() {
    // A running dash would go on pulling him to its old goal. DoStart has to come last, because it
    // adds the starting skills that SetupAbility would otherwise clear away.
    m_dash.Stop();
    SetupAbility({}, false);
    ClearAllEffect();
    level = 1;
    currExp = 0;
    powerAttackMul = powerHPMul = 1;
    m_damageCd = 0;
    DoStart();
}

void UnitPlayer::Fields(engine::FieldList& fields) {
    Unit::Fields(fields);
    fields.Add("DamageCd", &UnitPlayer::DamageCd);
    fields.Add("collectSphere", &UnitPlayer::collectSphere);
    fields.Add("movementMode", &UnitPlayer::movementMode, {"Rigid", "FreeForm"});
    fields.Add("emitSkill", &UnitPlayer::emitSkill);
    fields.Add("emitPassiveSkill", &UnitPlayer::emitPassiveSkill);
    fields.Add("collectRange", &UnitPlayer::collectRange);
}

}
