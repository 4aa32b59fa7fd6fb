#include "client/entities/kinds/PlayerEntity.h"

#include "client/config/CfgPlayerExtensions.h"
#include "client/config/CurrentScene.h"
#include "client/config/PlayerConfigManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/manager/EntityVisibilityManager.h"
#include "client/entities/modules/CompanionEffects.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/DongzuoModule.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/world/ways/FlyManager.h"
#include "engine/frame/Clock.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

using Common::CfgPlayerExtensions;
using Common::ConfFSMUtils;
using Common::PlayerConfigManager;
using Common::ClientEvent::ClientEventManager;
using Common::Config::CfgPlayerGenderInfo;
using Common::Config::CfgPlayerTemplete;

PlayerEntity::PlayerEntity() {
    m_wingModule = std::make_unique<WingModule>(*this);
    m_magicWeaponModule = std::make_unique<MagicWeaponModule>(*this);
    m_huoyueduModule = std::make_unique<HuoyueduModule>(*this);
    m_jianpoModule = std::make_unique<JianpoModule>(*this);
}

PlayerEntity::~PlayerEntity() = default;

int PlayerEntity::layerMask() const {
    return LayerUtils::PlayerLayer;
}

const PBProto::PBRoleMainData* PlayerEntity::pbRoleMainData() const {
    return pbEntityData() && pbEntityData()->has_role_main_data() ? &pbEntityData()->role_main_data() : nullptr;
}

namespace {

const PBProto::PBRoleMainData& RoleOf(const PlayerEntity& player) {
    const PBProto::PBRoleMainData* const role = player.pbRoleMainData();
    return role ? *role : PBProto::PBRoleMainData::default_instance();
}

}

std::int32_t PlayerEntity::roleID() const {
    return RoleOf(*this).role_id();
}
std::string PlayerEntity::roleName() const {
    return RoleOf(*this).role_name();
}
std::int32_t PlayerEntity::roleLevel() const {
    return RoleOf(*this).xiuwei_level();
}
std::int32_t PlayerEntity::roleVipLevel() const {
    return RoleOf(*this).vip_level();
}
std::int32_t PlayerEntity::gateWayID() const {
    return RoleOf(*this).gateway_id();
}
std::int32_t PlayerEntity::GodWeaponId() const {
    return RoleOf(*this).shenbing_id();
}
std::int32_t PlayerEntity::Style() const {
    return RoleOf(*this).style();
}
std::int32_t PlayerEntity::Occupation() const {
    return RoleOf(*this).occup_type();
}
int PlayerEntity::weapon_occu() const {
    return m_weaponData.occu;
}

const CfgPlayerTemplete* PlayerEntity::cfgPlayerInfo() const {
    if (!m_look.playerInfo)
        m_look.playerInfo = PlayerConfigManager::GetInstance().GetCfgPlayerTemplate(Occupation());
    return *m_look.playerInfo;
}

const CfgPlayerGenderInfo* PlayerEntity::cfgPlayerGenderInfo() const {
    if (!m_look.genderInfo)
        m_look.genderInfo = CfgPlayerExtensions::GetCfgPlayerGenderInfo(cfgPlayerInfo(), weapon_occu());
    return *m_look.genderInfo;
}

std::int32_t PlayerEntity::avatarID() const {
    return cfgPlayerInfo() ? cfgPlayerInfo()->avatar_id() : 0;
}

std::int32_t PlayerEntity::GetDialogCameraID() const {
    const CfgPlayerTemplete* const info = cfgPlayerInfo();
    if (!info)
        return 0;
    if (isFlying())
        return info->fly_dialog_camera_id();
    return isRiding() ? info->ride_dialog_camera_id() : info->dialog_camera_id();
}

std::int32_t PlayerEntity::zoneEffectID() const {
    return cfgPlayerInfo() ? cfgPlayerInfo()->zone_effect_id() : 0;
}

int PlayerEntity::audioOccupation() const {
    return cfgPlayerGenderInfo() ? cfgPlayerGenderInfo()->audio_occu() : 0;
}

// XP and the states that go with it.

void PlayerEntity::SetXpStatus(EXPStatusType status) {
    const EXPStatusType old = std::exchange(m_look.xpStatus, status);
    if (status == old)
        return;
    RefreshXpStatus();
    if (m_skillAutoUseModule && old == EXPStatusType::EXPStatus_Active && status == EXPStatusType::EXPStatus_Normal)
        m_skillAutoUseModule->SetFsmChange();
}

std::int32_t PlayerEntity::GetFsmID() const {
    constexpr std::int32_t Fallback = 503010001;
    const CfgPlayerGenderInfo* const info = cfgPlayerGenderInfo();
    if (!info)
        return Fallback;
    const std::int32_t id = m_look.xpStatus == EXPStatusType::EXPStatus_Active ? info->xp_fsm_id() : info->fsm_id();
    return id != 0 ? id : Fallback;
}

void PlayerEntity::SetFsm(std::int32_t id) {
    m_look.fsm = ConfFSMUtils::GetConFsmInfo(id);
    if (FlyManager::GetInstance().is_swim())
        m_look.fsm = ConfFSMUtils::MergeConfFSMInfo(m_look.fsm, FlyManager::GetInstance().swim_fsm_id());
    // A creature moves by its own.
    if (m_look.fsm && !IsTransform())
        stateManager().animator().InitStateInfo(m_look.fsm);
}

void PlayerEntity::ChangeFsm() {
    SetFsm(GetFsmID());
    if (IsUser())
        ClientEventManager::Raise(Common::ClientEvent::CE_XPStatus_Change);
}

std::string PlayerEntity::GetCurStand() const {
    if (!m_look.fsm)
        return {};
    const auto& states = m_look.fsm->Info().statelist();
    const auto stand = std::ranges::find_if(
        states, [](const auto& state) { return state.statetype() == static_cast<int>(EAniStateType::ZhanLi); });
    return stand == states.end() ? std::string() : stand->animation();
}

// Its life.

bool PlayerEntity::BuildEntity() {
    CharacterEntity::BuildEntity();
    const PBProto::PBEntityData& record = *pbEntityData();
    m_look.defaultFashion = PlayerConfigManager::GetInstance().GetPBRoleFashionView();
    OnlySetPosition({record.pos().x(), record.pos().y(), record.pos().z()});
    m_look.xpStatus = static_cast<EXPStatusType>(record.xp_status());
    const bool isPosing = entityType() == EEntityType::Dialog_Player || entityType() == EEntityType::Wardrobe_Player;
    if (isPosing)
        SetAlwaysVisibility(true);
    else
        SetUseFake(EntityVisibilityManager::IsUseFake(*this));
    if (isUseFake())
        ChangeHoldEntityState(true);

    InitActorInstance(isUseFake(), layerMask());
    if (const engine::Ref<Common::ActorInstance> body = entityDisplay().ActorInstance()) {
        ShowBodyAs(*body, layerMask());
        constexpr float Radius = 0.6f, Height = 2.4f, SkinWidth = 0.5f;
        body->SetControllerBound({0, 1.2f, 0}, Radius, Height, SkinWidth);
    }

    SetFlyStatus(static_cast<EFlyStateType>(record.fly_state()), {.markServer = false, .climbs = false});
    if (const PBProto::PBRoleMainData* const role = pbRoleMainData()) {
        m_wingModule->ChangeWing(role->wing_id());
        if (!isFlying())
            m_magicWeaponModule->ChangeMagicWeapon(role->fabao_id());
        if (!isFlying() && !isRiding())
            m_huoyueduModule->ChangeHuoyueduFxID(role->huoyuedu_id());
        m_jianpoModule->ChangeJianpoFxID(role->jianpo_id());
    }
    SetFsm(GetFsmID());
    if (IsDead())
        m_deathModule->SetDeathState(true);
    return true;
}

bool PlayerEntity::BuildEntityEnd() {
    CharacterEntity::BuildEntityEnd();
    m_moveModule->OnStand();
    const PBProto::PBEntityData& record = *pbEntityData();
    if (IsRealPlayer() && record.speed() > Utils::C_FLOAT_MIN_VALUE) {
        m_moveModule->ServerSetEntityMoveData(position(), Utils::RadianToVector3(record.angle()), record.speed(),
                                              engine::Vector3(0));
    }
    m_moveModule->UpdateHeight();
    return true;
}

void PlayerEntity::OnUpdate(double time, float deltaTime) {
    const engine::Ref<BaseEntity> life = this;
    CharacterEntity::OnUpdate(time, deltaTime);
    if (life)
        UpdateDelayShowWing();
}

void PlayerEntity::Clear() {
    if (const auto own = std::exchange(m_look.playerInstance, nullptr))
        Common::ActorManager::GetInstance().RemoveActorInstance(own);
    m_weaponData.Clear();
    CharacterEntity::Clear();
    m_look = {};
}

void PlayerEntity::OnDeath(bool showDeadImmediately) {
    CharacterEntity::OnDeath(showDeadImmediately);
    constexpr float Seconds = 1;
    if (!IsUser() && CurrentScene().scene_type() == PBProto::EScene_OfflinePK)
        DeathModule::SlowMotion(Seconds);
}

void PlayerEntity::OnMiniResUpdateComplete(bool isSuccess) {
    if (isSuccess)
        ChangeFashion(playerFashionShow());
}

// What is seen of it.

void PlayerEntity::ChangeHoldEntityState(bool disable) {
    AllHoldersDoFunc([disable](BaseEntity& held) { held.OnChangeShowState(disable); });
}

namespace {

void TellHeadInfo(const PlayerEntity& player) {
    if (!player.IsUser()) {
        ClientEventManager::RaiseLater(Common::ClientEvent::CE_HEADINFO_BY_USE_FAKE, {player.entityID()});
    }
}

}

void PlayerEntity::OnShowEntityObj() {
    CharacterEntity::OnShowEntityObj();
    ChangeHoldEntityState(false);
    TellHeadInfo(*this);
    EntityManager::GetInstance().ShowPlayerPet(true, *this);
}

void PlayerEntity::OnHideEntityObj() {
    CharacterEntity::OnHideEntityObj();
    ChangeHoldEntityState(true);
    TellHeadInfo(*this);
    EntityManager::GetInstance().ShowPlayerPet(false, *this);
}

bool PlayerEntity::PlayAnimation(const Common::StateAnimations& animations, const Common::Playing& playing) {
    const PlayerConfigManager& config = PlayerConfigManager::GetInstance();
    const bool isXp = m_look.xpStatus == EXPStatusType::EXPStatus_Active;
    const bool hasWeapon = config.GetWeaponActive(weapon_occu(), isXp, animations.body);
    if (OwnBody() && !IsTransform() && hasWeapon != m_weaponData.mEnable)
        m_weaponData.SetWeaponActive(OwnBody(), hasWeapon);
    if (isFlying() && !isDroping())
        m_wingModule->TryShow(config.GetWingActive(m_wingModule->disable_type(), animations.body));
    return CharacterEntity::PlayAnimation(animations, playing);
}

void PlayerEntity::SetFlyStatus(EFlyStateType status, FlyManner manner) {
    const EFlyStateType old = flyStatus();
    CharacterEntity::SetFlyStatus(status, manner);
    if (std::exchange(m_look.showWingTime, {}) && status == old) {
        m_wingModule->ChangeShowAlphaState(!isFlying());
        m_wingModule->ShowWing(!isDroping() && !isFlyingSkill());
    }
    if (old != EFlyStateType::EFlyState_Normal || !isFlying())
        return;
    if (m_dongzuoModule->Show(DongzuoModule::FlyUp))
        DelayShowWing(FlyManager::GetInstance().FlyConfig().up_swing_time());
    if (manner.climbs)
        m_moveModule->fly().OnFlyingUp();
}

void PlayerEntity::DelayShowWing(float time) {
    if (time <= 0)
        return;
    m_wingModule->ShowWing(false);
    m_look.showWingTime = engine::Clock::Time() + time;
}

void PlayerEntity::UpdateDelayShowWing() {
    if (m_look.showWingTime && engine::Clock::Time() >= *m_look.showWingTime) {
        m_look.showWingTime.reset();
        m_wingModule->ShowWing(true);
    }
}

}
