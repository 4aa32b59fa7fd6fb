// What a character does and what is seen of it: its flight, its turns and its animations.

#include "client/core/utilities/Utils.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/DongzuoModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/ways/FlyManager.h"
#include "engine/frame/Clock.h"
#include "schema/config/creature.pb.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

using Common::Config::CfgCreatureArtSheet;
using Common::Config::CfgCreatureSheet;
using Common::Config::CfgFlyConfig;
using engine::Vector3;

void CharacterEntity::SetEntityState(EEntityStateType state) {
    // Stored first, so that ShowDeath runs with the new state in place.
    SetStateType(state);
    ShowDeath();
}

// The dead are grey.
void CharacterEntity::ShowDeath() {
    // There may be no body yet: BuildEntity sets the state of a bullet before its body is bound.
    // Nothing happens then, and OnLookChanged comes here again for a body that arrives later.
    const engine::Ref<Common::ActorInstance> body = entityDisplay().ActorInstance();
    if (body && IsDead())
        body->PlayDieEffect(true, 1);
    else if (body)
        body->ClearDieEffect();
}

// What is seen of its states follows it to the body that is there now.
void CharacterEntity::OnLookChanged() {
    ShowDeath();
    ResetZoneEffectModule();
    UserTargetMgr::GetInstance().OnLookChanged(entityID());
}

// Flying.

bool CharacterEntity::isFlyingNormal() const {
    return m_flyStatus == EFlyStateType::EFlyState_Fly || m_flyStatus == EFlyStateType::EFlyState_Gliding;
}

// Reports of the same status end at once, so what follows runs once for each real change. The
// manner of the flight makes no difference here; it is there for kinds that override this.
void CharacterEntity::SetFlyStatus(EFlyStateType status, FlyManner) {
    if (status == m_flyStatus)
        return;
    // The new status has to be stored before anything else runs, because OnFlyStatusChange and the
    // choice of animations read it through isFlying and its like.
    const EFlyStateType old = std::exchange(m_flyStatus, status);
    const bool isLanding = status == EFlyStateType::EFlyState_Normal;
    AnimatorStateManager& states = stateManager().animator();
    // Getting up belongs only to a fall that ends on the ground. A fall that turns into another
    // kind of flight goes without it.
    if (old == EFlyStateType::EFlyState_Drop && isLanding)
        m_dongzuoModule->Show(DongzuoModule::DropUp);
    m_moveModule->fly().ResetFlyData();
    OnFlyStatusChange();
    // Only a start or a landing goes on from here. From Fly to Skill, for example, the character
    // stays in the air and its state layer is left alone, while Normal to Fly and Skill to Normal
    // both pass.
    if (!isLanding && old != EFlyStateType::EFlyState_Normal)
        return;
    // Wings that come or go have the present state played as it is in the air, or on the ground.
    if (!m_wingModule || m_wingModule->WingId() == 0)
        states.ReplayAni();
    states.ResetCurStateLayer();
}

// Runs for each change of status, also from one kind of flight to another.
void CharacterEntity::OnFlyStatusChange() {
    const CfgFlyConfig& config = FlyManager::GetInstance().FlyConfig();
    const bool isSkill = isFlyingSkill(), isDrop = isDroping();
    // Without a configuration the flight skill starts no cooldown and plays no state of its own,
    // but the wings below are still seen to.
    if (isSkill && FlyManager::HasConfig()) {
        m_skillCDModule->SetSkillCD(config.cd_id(), config.cd_time());
        stateManager().animator().SetState({.state = static_cast<EAniStateType>(config.fly_skill_state_type()),
                                            .force = true,
                                            .duration = config.fly_skill_duration()});
    }
    if (isDrop)
        m_dongzuoModule->Show(DongzuoModule::Drop);
    if (m_wingModule) {
        m_wingModule->ChangeShowAlphaState(!isFlying());
        // Wings are hidden only during the flight skill and the fall, so a landing brings them
        // back as well.
        m_wingModule->ShowWing(!isSkill && !isDrop);
    }
}

void CharacterEntity::OnDeath(bool /*showDeadImmediately*/) {
    m_deathModule->OnDeath();
}

// Animation.

void CharacterEntity::ResetState() {
    // Chooses anew from two questions, whether it flies and whether it moves: Fly_Run for both,
    // Fly_Stand for flying only, Zou for moving only, ZhanLi for neither. The choice is forced
    // unless a skill is being cast.
    AnimatorStateManager& states = stateManager().animator();
    states.ResetCurStateLayer();
    const bool isMoving = m_moveModule->IsClientMoving();
    const EAniStateType onFoot = isMoving ? EAniStateType::Zou : EAniStateType::ZhanLi;
    const EAniStateType inTheAir = isMoving ? EAniStateType::Fly_Run : EAniStateType::Fly_Stand;
    states.SetState({.state = isFlying() ? inTheAir : onFoot, .force = !m_skillModule->isCastingSkill});
}

// True only when each part that has an animation named has played it. The body must have one;
// mount and wings are optional. A failure doesn't stop the others, as &= always evaluates its
// right side: with wings named but no wing module, the body plays and the result is still false.
bool CharacterEntity::PlayAnimation(const Common::StateAnimations& animations, const Common::Playing& playing) {
    if (isUseFake() || animations.body.empty() || !entityDisplay().isReady())
        return false;
    bool isPlayed = entityDisplay().ActorInstance()->PlayAnimation(animations.body, playing);
    if (!animations.mount.empty()) {
        const engine::Ref<Common::CharacterInstance> mount = m_mountModule->mountInstance();
        isPlayed &= mount && mount->PlayAnimation(animations.mount,
                                                  {.crossFadeTime = playing.crossFadeTime,
                                                   .speed = m_mountModule->GetCurPlayAniSpeedRate(animations.mount),
                                                   .beginTime = playing.beginTime});
    }
    if (!animations.wings.empty())
        isPlayed &= m_wingModule && m_wingModule->PlayAnim(animations.wings, {.crossFadeTime = playing.crossFadeTime,
                                                                              .restart = playing.restart});
    return isPlayed;
}

bool CharacterEntity::IsAnimationPlaying(const std::string& animation, int loopTimes) const {
    return entityDisplay().isReady() && entityDisplay().ActorInstance()->IsAnimationPlaying(animation, loopTimes);
}

void CharacterEntity::PauseAnimation(bool pause) {
    if (!isUseFake() && entityDisplay().isReady())
        entityDisplay().ActorInstance()->PauseAnimation(pause);
}

namespace {

// That of the creature, or of all that look like it.
std::int32_t StaticFx(const CharacterEntity& entity) {
    const CfgCreatureSheet* const sheet = entity.cfgCreatureSheet();
    // An id on the creature's own sheet wins. With 5 there the result is 5; with 0 there and 12 on
    // the art sheet it is 12. Without a sheet it is 0.
    if (!sheet || sheet->client_info().attach_fx_id() != 0)
        return sheet ? sheet->client_info().attach_fx_id() : 0;
    const CfgCreatureArtSheet* const art = entity.cfgCreatureArtSheet();
    return art ? art->attach_fx_id() : 0;
}

}

void CharacterEntity::PlayStaticFx(Common::EFxType type) {
    AddAttachFx(StaticFx(*this), type);
}

void CharacterEntity::RemoveStaticFx() {
    // The id is looked up again and not remembered, so this has to be called while the entity
    // still has the record it had in PlayStaticFx.
    RemoveAttachFxByID(StaticFx(*this));
}

void CharacterEntity::ShowHeadInfo() {
    CallLuaMethodManager::AddEntityHeadInfo(entityID());
}

// Turning.

float CharacterEntity::GetRotationTime() const {
    return isFlyingSkill() ? FlyManager::GetInstance().FlySkillRotation() : C_ROTATION_TIME;
}

void CharacterEntity::LookAtTarget(std::int32_t entityId) {
    if (const BaseEntity* const target = FindEntity(entityId))
        LookAtPoint(target->position());
}

void CharacterEntity::LookAtPoint(Vector3 target) {
    // Turns the entity first and then its body at once, without the gradual turn of UpdateAngle.
    // For a rider it is the mount that turns, and a carried character has nothing to turn.
    LookAt(target);
    if (const engine::Ref<Common::ActorInstance> body = curInstance())
        body->SetRotation(rotation());
}

void CharacterEntity::UpdateAngle() {
    const engine::Ref<Common::ActorInstance> body = curInstance();
    // While one of these holds, the time left for the turn doesn't run down either.
    if (m_dongzuoModule->GetDongzuoControl() || isUseFake() || !body ||
        engine::AreEqual(body->GetTransform().Rotation(), rotation()))
        return;
    // The part of the way that is still to go after this frame.
    float rest = 0;
    // The first angle is taken at once, so that a new character doesn't turn into place before
    // everybody's eyes.
    if (std::exchange(m_hasInitAngle, false)) {
        m_angleStaTime = 0;
    } else if (m_angleStaTime > 0) {
        const float left = std::max(m_angleStaTime - engine::Clock::SmoothedFrameTime(), 0.0f);
        // Divides the time left after this frame by the time left before it. With 0.2 s to go and
        // frames of 0.05 s the parts are 0.75, 0.67, 0.5 and 0, so a turn of 90 degrees has 67.5,
        // 45, 22.5 and 0 left: an even pace. At 0 the exact rotation is set.
        rest = left / std::exchange(m_angleStaTime, left);
    }
    if (rest > 0)
        body->AngleRotation(rotation(), rest);
    else
        body->SetRotation(rotation());
}

// For those who animate its body.

bool CharacterEntity::IsClientMoving() const {
    return m_moveModule->IsClientMoving();
}

void CharacterEntity::SetJiFeiHeight(float height) {
    // The move module gets the height in any case, the body only if it is ready.
    m_moveModule->SetJifeiHeight(height);
    if (entityDisplay().isReady())
        entityDisplay().ActorInstance()->m_JiFeiHeight = height;
}

}
