/*
 * Moves a character through the stages of a flight: climb, skill flight, glide, drop and landing.
 * Once a frame OnUpdate runs five steps, and those that don't fit the present status or climb
 * return at once. Commands such as OnFlyingDrop and UseSkillFly test whether a change is allowed
 * and then set the status. The times in m_phase belong to one status, so ResetFlyData must run
 * whenever the status changes; m_climb is kept apart, since a climb goes on beside the status.
 */
#include "client/entities/modules/FlyMovement.h"

#include "client/characters/graphics/GraphicToggleSetting.h"
#include "client/config/CurrentScene.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/modules/DongzuoModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/world/navigation/NavMeshManager.h"
#include "client/world/ways/AIController.h"
#include "client/world/ways/FlyManager.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using Common::Config::CfgFlyConfig;
using engine::Vector3;

namespace {

// What the player hears when a flight can't be changed.
enum Refusal {
    // These are the message codes given to ParseMsgCode. Those without a number follow the one
    // before: NotFlying is 50901, FightsPlayers 50905, Staged 50908. A new entry in between would
    // shift them.
    None = 0,
    GroundIsBlocked = 50900,
    NotFlying,
    SkillWaits = 50904,
    FightsPlayers,
    SpecialAction = 50907,
    Staged
};

const CfgFlyConfig& Config() {
    return FlyManager::GetInstance().FlyConfig();
}

void TellScreen(std::int32_t eventId) {
    ClientEventManager::Raise(eventId, {Config().fly_skill_effect_name()});
}

void BeginMotionBlur(float amount) {
    if (const engine::Ref<GraphicToggleSetting> picture = GraphicToggleSetting::instance())
        picture->BeginMotionBlur(amount);
}

// The result is false in any case, so that a caller can refuse and return in one statement.
bool Refuse(Refusal why, bool isMsg) {
    if (isMsg)
        CallLuaMethodManager::ParseMsgCode(why);
    return false;
}

}

void FlyMovement::Clear() {
    // EndFlySkill doesn't run when a skill flight is cut off here, so its lasting screen effect
    // has to be taken away now.
    if (m_ownerEntity.IsUser() && m_ownerEntity.isFlyingSkill())
        TellScreen(Common::ClientEvent::CE_ScreenRemovePermanent);
    m_phase = {};
    m_climb.reset();
}

void FlyMovement::ResetFlyData() {
    // The times start at 0 again. The configured drop speed is in thousandths: 2000 starts a fall
    // at 2 per second.
    m_phase = {.dropSpeed = Config().drop_speed() / 1000};
    // Who wants to come down again at once does not rise to the end.
    if (!m_ownerEntity.isFlying() || m_ownerEntity.isDroping())
        m_climb.reset();
    // Back on the ground the height has to be found anew.
    if (!m_ownerEntity.isFlying() && m_ownerEntity.entityType() != EEntityType::Wardrobe_Player)
        m_movement.RefreshHeight();
}

void FlyMovement::OnUpdate(float deltaTime) {
    // Each step reads the status afresh, so a change made by one is already seen by the next in
    // the same frame.
    StayOverFloor();
    Drop(deltaTime);
    FlyBySkill(deltaTime);
    Glide(deltaTime);
    GoUp(deltaTime);
}

void FlyMovement::Rise(float height) {
    m_ownerEntity.SetPositionY(height);
    m_ownerEntity.ActionMoveTo();
}

void FlyMovement::StayOverFloor() {
    const AIController* const controller = m_ownerEntity.aiController();
    // Only path finding is lifted like this; other normal flight below the fly ground height is
    // left alone.
    if (m_ownerEntity.isFlyingNormal() && controller && controller->IsFindingPath() &&
        m_ownerEntity.position().y < m_movement.flyGroundHeight())
        Rise(m_movement.flyGroundHeight());
}

void FlyMovement::Drop(float deltaTime) {
    if (!m_ownerEntity.isDroping())
        return;
    constexpr float NearFloor = 0.1f;
    m_phase.time += deltaTime;
    // Ends a fall that never reaches the floor.
    if (m_phase.time >= Config().force_exit_drop_time()) {
        Land();
        return;
    }
    m_phase.dropSpeed += Config().drop_velocity() * deltaTime;
    // The speed grows before it is used: from 2, with a velocity of 10 and a frame of 0.1 seconds,
    // it becomes 3 and the fall 0.3. The old height is kept, because Rise may not reach the height
    // it is given.
    const float from = m_ownerEntity.position().y, fall = m_phase.dropSpeed * deltaTime;
    Rise(from - fall);
    // A body keeps some distance from what is solid, and may never come nearer to the floor.
    const bool isStopped = from - m_ownerEntity.position().y < fall / 2;
    // In that example less than 0.15 of real descent counts as stopped. The second test takes the
    // height aimed at, not the one reached.
    if (isStopped || from - fall <= m_movement.flyGroundHeight() + NearFloor)
        Land();
}

void FlyMovement::Land() {
    // Nothing is tested here: OnFlyingDrop and CheckBattle2Ground look for blocked ground before
    // they land or start a drop. The move report is sent while the flying status still holds.
    m_ownerEntity.ResetHangupPos();
    m_ownerEntity.SendMoveReport(ReportWhen::Now);
    m_ownerEntity.SetFlyStatus(EFlyStateType::EFlyState_Normal);
}

bool FlyMovement::IsGroundBlocked(float height) const {
    const Vector3 position = m_ownerEntity.position();
    // Those on which it goes when it doesn't fly.
    const engine::AreaMask areas = m_ownerEntity.BaseEntity::pathLayer();
    return NavMeshManager::IsBlock({position.x, height, position.z}, areas);
}

bool FlyMovement::OnFlyingDrop(bool isMsg) {
    // Gliding and skill flight are refused as well, since the status must be exactly Fly.
    if (m_ownerEntity.flyStatus() != EFlyStateType::EFlyState_Fly)
        return Refuse(NotFlying, isMsg);
    if (m_ownerEntity.dongzuoModule().GetDongzuoControl())
        return Refuse(Staged, isMsg);
    const float ground = m_movement.groundHeight();
    if (IsGroundBlocked(ground))
        return Refuse(GroundIsBlocked, isMsg);
    // With a minimum of 3 over ground at 10, one falls from 14 but lands at once from 12. Both
    // count as success.
    if (m_ownerEntity.position().y - ground > Config().drop_min_height()) {
        m_ownerEntity.SetFlyStatus(EFlyStateType::EFlyState_Drop);
        SoundManager::GetInstance().PlaySound(Config().drop_audio(), m_ownerEntity.IsUser());
    } else {
        Land();
    }
    return true;
}

void FlyMovement::CheckBattle2Ground() {
    if (!m_ownerEntity.isFlyingNormal())
        return;
    const float ground = Utils::ComputeFlyGroundHeight(m_ownerEntity.position());
    // A configured height of 0 turns this off. The ground is computed for the present position,
    // not taken from the movement module.
    if (m_ownerEntity.position().y - ground < Config().battle_drop_height() && Config().battle_drop_height() != 0 &&
        !IsGroundBlocked(ground)) {
        m_ownerEntity.ForceHangupPos();
        Land();
    }
}

void FlyMovement::OnFlyingUp() {
    const AIController* const controller = m_ownerEntity.aiController();
    if (!controller || controller->IsFindingPath())
        return;
    const Vector3 position = m_ownerEntity.position();
    // A ceiling below the character gives 0, so a climb never gets a negative speed.
    const float toCeiling = std::max(Utils::GetRayCastPoint2Fly(position) - position.y, 0.0f);
    const float seconds = Config().up_duration_2();
    // The second phase alone covers the way to the ceiling: 12 in 4 seconds gives 3. A duration of
    // 0 gives speed 0 instead of a division by zero.
    m_climb = Climb{.speed = seconds > 0 ? toCeiling / seconds : 0};
}

float FlyMovement::HeightAfter(const CfgFlyConfig& config, float seconds, float speed) {
    const std::pair<float, float> phases[] = {{config.up_duration_1(), config.up_accelerate_speed_1()},
                                              {config.up_duration_2(), speed},
                                              {config.up_duration_3(), config.up_accelerate_speed_3()}};
    float height = 0;
    for (const auto& [duration, phaseSpeed] : phases) {
        // Each phase has a constant speed and counts its own share of the time. With durations 1,
        // 4, 1 and speeds 2, 3, 1, after 3 seconds it is 2 + 3 * 2 = 8; the third phase is left
        // with -2 seconds, clamped to 0. After the last phase the height stays at 15.
        height += phaseSpeed * std::clamp(seconds, 0.0f, duration);
        seconds -= duration;
    }
    return height;
}

void FlyMovement::GoUp(float deltaTime) {
    if (!m_climb)
        return;
    const float before = HeightAfter(Config(), m_climb->time, m_climb->speed);
    m_climb->time += deltaTime;
    // Adds the difference of two heights rather than setting one, so other changes of height are
    // kept. A long frame that spans two phases still comes out right.
    Rise(m_ownerEntity.position().y + HeightAfter(Config(), m_climb->time, m_climb->speed) - before);
    m_ownerEntity.SendMoveReport(ReportWhen::Now);
    if (m_climb->time > Config().up_duration_1() + Config().up_duration_2() + Config().up_duration_3()) {
        m_climb.reset();
        m_ownerEntity.ResetHangupPos();
    }
}

void FlyMovement::UseSkillFly(bool isMsg, bool isForce) {
    constexpr int FlyingDungeon = 13;
    // These cases end silently, even with `isMsg`.
    if (CurrentScene().client().map_type() == FlyingDungeon || !m_ownerEntity.isFlyingNormal())
        return;
    // The first reason that applies is the one told. `isForce` lifts the cooldown alone; a special
    // action or PvP still refuses.
    const Refusal refusal = m_ownerEntity.dongzuoModule().IsSpecialDongzuo()                           ? SpecialAction
                            : !isForce && m_ownerEntity.skillCDModule().IsInCDStatus(Config().cd_id()) ? SkillWaits
                            : m_ownerEntity.propertyModule().IsPvPStatus()                             ? FightsPlayers
                                                                                                       : None;
    if (refusal != None) {
        Refuse(refusal, isMsg);
        return;
    }
    m_ownerEntity.SetFlyStatus(EFlyStateType::EFlyState_Skill);
    TellScreen(Common::ClientEvent::CE_ScreenAddPermanent);
    BeginMotionBlur(Config().fly_skill_motion_blur());
    SoundManager::GetInstance().PlaySound(Config().fly_skill_audio(), m_ownerEntity.IsUser());
}

void FlyMovement::FlyBySkill(float deltaTime) {
    if (!m_ownerEntity.isFlyingSkill())
        return;
    m_phase.time += deltaTime;
    // Counts from the beginning of the status, and goes on even if the character can't move.
    if (m_phase.time >= Config().fly_skill_duration()) {
        EndFlySkill();
        return;
    }
    const WingModule* const wings = m_ownerEntity.wingModule();
    const Vector3 forward = m_ownerEntity.forward();
    // Without wings the speed is 0: the character hovers until the time is over.
    const float speed = wings ? wings->GetFlySkillSpeed() : 0;
    m_ownerEntity.MoveToPosition(m_ownerEntity.position() + forward * (deltaTime * speed), forward);
}

void FlyMovement::EndFlySkill() {
    if (m_ownerEntity.IsUser())
        TellScreen(Common::ClientEvent::CE_ScreenRemovePermanent);
    m_ownerEntity.ResetHangupPos();
    // Back to ordinary flight, not to the ground.
    m_ownerEntity.SetFlyStatus(EFlyStateType::EFlyState_Fly);
}

void FlyMovement::ForceStopFlySkill() {
    if (!m_ownerEntity.isFlyingSkill())
        return;
    // Unlike a skill flight that runs out, one that is broken off forces the standing animation.
    m_ownerEntity.stateManager().animator().ForceState(EAniStateType::Fly_Stand);
    EndFlySkill();
}

void FlyMovement::Glide(float deltaTime) {
    if (!m_ownerEntity.isFlyingNormal())
        return;
    const bool isMoving = m_movement.IsClientMoving();
    // Gliding counts as normal flight, so the test above lets it through to here.
    if (m_ownerEntity.isGliding()) {
        m_phase.time += deltaTime;
        if (m_phase.time >= Config().gliding_duration() || !isMoving)
            EndFlyGliding();
        return;
    }
    // Has to be without a pause: with 3 seconds needed, stopping after 2 starts again from 0.
    m_phase.moving = isMoving ? m_phase.moving + deltaTime : 0;
    if (isMoving && m_phase.moving >= Config().enter_gliding_time())
        StartFlyGliding();
}

void FlyMovement::StartFlyGliding() {
    m_ownerEntity.SetFlyStatus(EFlyStateType::EFlyState_Gliding);
    // If neither the action nor the configuration has a state for it, the animation stays as it
    // was.
    m_ownerEntity.dongzuoModule().Show(DongzuoModule::Gliding);
    if (m_ownerEntity.IsUser())
        BeginMotionBlur(Config().fly_gliding_motion_blur());
}

void FlyMovement::EndFlyGliding() {
    m_ownerEntity.SetFlyStatus(EFlyStateType::EFlyState_Fly);
    const bool isMoving = m_movement.IsClientMoving();
    m_ownerEntity.stateManager().animator().SetState(
        {.state = isMoving ? EAniStateType::Fly_Run : EAniStateType::Fly_Stand,
         .force = isMoving || !m_ownerEntity.skillModule().isCastingSkill});
}

}
