// What a character does and what is seen of it: its flight, its death, its turns and its animations.

#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/ways/FlyManager.h"
#include "engine/frame/Clock.h"
#include "schema/config/creature.pb.h"
#include "schema/config/fly.pb.h"
#include "schema/config/skill.pb.h"
#include "schema/config/skill_express.pb.h"

namespace Ombrin {

using Common::FindSheet;
using Common::Config::CfgCreatureArtSheet;
using Common::Config::CfgCreatureSheet;
using Common::Config::CfgFlyConfig;
using engine::Vector3;

void CharacterEntity::SetEntityState(EEntityStateType state) {
    if (IsDead() && state != EEntityStateType::EEntityState_Death && entityDisplay().isReady())
        entityDisplay().ActorInstance()->ClearDieEffect();
    SetStateType(state);
}

// Flying.

bool CharacterEntity::isFlyingNormal() const {
    return m_FlyStatus == EFlyStateType::EFlyState_Fly || m_FlyStatus == EFlyStateType::EFlyState_Gliding;
}

void CharacterEntity::SetFlyStatus(EFlyStateType status, bool /*markServer*/, bool /*change*/) {
    if (status == m_FlyStatus)
        return;
    const EFlyStateType old = std::exchange(m_FlyStatus, status);
    const bool isLanding = status == EFlyStateType::EFlyState_Normal;
    AnimatorStateManager& states = stateManager().animator();
    if (old == EFlyStateType::EFlyState_Drop && isLanding && GetDropUpState() != -1)
        states.SetState(static_cast<EAniStateType>(GetDropUpState()), true);
    m_MoveModule->fly().ResetFlyData();
    OnFlyStatusChange();
    // Last: wings that come or go have the old state played once more.
    if (isLanding || old == EFlyStateType::EFlyState_Normal)
        states.ResetCurStateLayer();
}

void CharacterEntity::OnFlyStatusChange() {
    AnimatorStateManager& states = stateManager().animator();
    const CfgFlyConfig& config = FlyManager::GetInstance().FlyConfig();
    const bool isSkill = isFlyingSkill(), isDrop = isDroping();
    if (isSkill && FlyManager::HasConfig()) {
        m_SkillCDModule->SetSkillCD(config.cd_id(), config.cd_time());
        states.SetState(static_cast<EAniStateType>(config.fly_skill_state_type()), true, EAllowMoveType::None,
                        config.fly_skill_duration());
    }
    if (isDrop && GetDropState() != -1)
        states.SetState(static_cast<EAniStateType>(GetDropState()), true);
    if (m_WingModule) {
        constexpr bool IsForced = false;
        m_WingModule->ChangeShowAlphaState(!isFlying(), IsForced);
        m_WingModule->ShowWing(!isSkill && !isDrop);
    }
}

namespace {

// What a staged action asks for, or what is configured.
template <class Field>
int FlyState(int staged, Field field) {
    if (staged != -1)
        return staged;
    return FlyManager::HasConfig() ? static_cast<int>((FlyManager::GetInstance().FlyConfig().*field)()) : -1;
}

}

int CharacterEntity::GetUpState() const {
    return FlyState(m_dongzuo.flyUp, &CfgFlyConfig::up_state);
}
int CharacterEntity::GetDropState() const {
    return FlyState(m_dongzuo.drop, &CfgFlyConfig::drop_state_type);
}
int CharacterEntity::GetDropUpState() const {
    return FlyState(m_dongzuo.dropUp, &CfgFlyConfig::drop_up_state_type);
}
int CharacterEntity::GetGlidingState() const {
    return FlyState(m_dongzuo.gliding, &CfgFlyConfig::gliding_state_type);
}

// Staged actions.

void CharacterEntity::SetDongzuoControl(bool isControlled) {
    m_dongzuo.isControlled = isControlled;
    if (isControlled)
        m_MoveModule->HoldBack();
    else
        m_MoveModule->Resume();
}

void CharacterEntity::SetDongzuoData(std::int32_t dongzuoId, std::int32_t sourceId, std::int32_t targetId) {
    m_dongzuo.id = dongzuoId;
    m_dongzuo.source = sourceId;
    m_dongzuo.target = targetId;
}

void CharacterEntity::SetDongzuoFlyState(int flyUpState, int dropState, int dropUpState, int glidingState) {
    m_dongzuo.flyUp = flyUpState;
    m_dongzuo.drop = dropState;
    m_dongzuo.dropUp = dropUpState;
    m_dongzuo.gliding = glidingState;
}

void CharacterEntity::ClearDongzuoData() {
    m_dongzuo = {.isControlled = m_dongzuo.isControlled};
}

// Death and revival.

void CharacterEntity::UpdateDeath(double time) {
    if (!m_fate.isShown && IsDead() && time >= m_fate.deathTime)
        SetDeathState(false, m_fate.killer);
}

void CharacterEntity::SetDeathState(bool showDeadImmediately, std::int32_t killEntityId) {
    m_fate.isShown = true;
    m_PropertyModule->SetDeath(showDeadImmediately, killEntityId);
}

void CharacterEntity::OnDeath(bool /*showDeadImmediately*/) {
    m_PropertyModule->OnDeath();
    SetStateType(EEntityStateType::EEntityState_Death);
    const engine::Ref<BaseEntity> life = this;
    const std::int32_t id = entityID();
    CallLuaMethodManager::UpdateEntityState(id, 1);
    if (life && entityDisplay().isReady())
        entityDisplay().ActorInstance()->PlayDieEffect(true, 1);
    UserTargetMgr::GetInstance().OnEntityDie(id);
}

void CharacterEntity::SetReviveState() {
    ClearDeathData();
    m_PropertyModule->SetRevive();
}

void CharacterEntity::ClearDeathData() {
    m_fate.isShown = false;
    m_fate.killer = 0;
}

std::int32_t CharacterEntity::deathAttachFxID() const {
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    if (!art)
        return 0;
    const std::int32_t own = cfgCreatureSheet()->client_info().death_fx_id();
    return own != 0 ? own : art->death_fx_id();
}

std::int32_t CharacterEntity::deathReplaceAttachFxID() const {
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    return art ? art->death_replace_fx_id() : 0;
}

// Animation.

void CharacterEntity::ResetState() {
    AnimatorStateManager& states = stateManager().animator();
    states.ResetCurStateLayer();
    const bool isMoving = m_MoveModule->IsClientMoving();
    const EAniStateType onFoot = isMoving ? EAniStateType::Zou : EAniStateType::ZhanLi;
    const EAniStateType inTheAir = isMoving ? EAniStateType::Fly_Run : EAniStateType::Fly_Stand;
    states.SetState(isFlying() ? inTheAir : onFoot, !m_SkillModule->isCastingSkill);
}

bool CharacterEntity::PlayAnimation(const std::string& animation, const std::string& mountAni,
                                    const std::string& wingAnimation, float crossFadeTime, bool force, float speed,
                                    float beginTime) {
    if (isUseFake() || animation.empty() || !entityDisplay().isReady())
        return false;
    bool isPlayed = entityDisplay().ActorInstance()->PlayAnimation(animation, crossFadeTime, speed, force, beginTime);
    if (!mountAni.empty()) {
        const engine::Ref<Common::CharacterInstance> mount = m_MountModule->mountInstance();
        const float rate = m_MountModule->GetCurPlayAniSpeedRate(mountAni);
        isPlayed &= mount && mount->PlayAnimation(mountAni, crossFadeTime, rate, false, beginTime);
    }
    if (!wingAnimation.empty())
        isPlayed &= m_WingModule && m_WingModule->PlayAnim(wingAnimation, crossFadeTime, 1, force);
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
    if (const BaseEntity* const target = EntityManager::GetInstance().GetEntity(entityId))
        LookAtPoint(target->position());
}

void CharacterEntity::LookAtPoint(Vector3 target) {
    LookAt(target);
    if (const engine::Ref<Common::ActorInstance> body = curInstance())
        body->SetRotation(rotation());
}

void CharacterEntity::UpdateAngle(float /*deltaTime*/) {
    const engine::Ref<Common::ActorInstance> body = curInstance();
    if (isUseFake() || !body || engine::AreEqual(body->GetTransform().Rotation(), rotation()))
        return;
    // The part of the way that is still to go after this frame.
    float rest = 0;
    if (std::exchange(m_HasInitAngle, false)) {
        m_AngleStaTime = 0;
    } else if (m_AngleStaTime > 0) {
        const float left = std::max(m_AngleStaTime - engine::Clock::SmoothedFrameTime(), 0.0f);
        rest = left / std::exchange(m_AngleStaTime, left);
    }
    if (rest > 0)
        body->AngleRotation(rotation(), rest);
    else
        body->SetRotation(rotation());
}

// Skills.

void CharacterEntity::SetEntitySkillCast(std::int32_t logicId) {
    using namespace Common::Config;
    m_cast.logicID = 0;
    m_cast.fafsSheet = nullptr;
    m_cast.logicSheet = FindSheet<CfgSkillLogicSheet>(logicId);
    if (!m_cast.logicSheet)
        return;
    constexpr float Milliseconds = 0.001f;
    m_cast.duration = static_cast<float>(m_cast.logicSheet->cast_time()) * Milliseconds;
    m_cast.beginTime = engine::Clock::Time();
    m_cast.logicID = logicId;
    OnRestMount();
    const auto* const show = FindSheet<CfgSkillExpressSheet>(m_cast.logicSheet->skill_show_id());
    if (show && show->fly_animationfx().use())
        m_cast.fafsSheet = &show->fly_animationfx();
}

// For those who animate its body.

bool CharacterEntity::IsClientMoving() const {
    return m_MoveModule->IsClientMoving();
}

void CharacterEntity::SetJiFeiHeight(float height) {
    m_MoveModule->SetJifeiHeight(height);
    if (entityDisplay().isReady())
        entityDisplay().ActorInstance()->m_JiFeiHeight = height;
}

}
