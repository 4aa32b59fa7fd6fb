/*
 * Runs the life of the character that the local player controls, adding to each stage of
 * PlayerEntity. The constructor makes the parts that outlast a single life; BuildEntity subscribes
 * to events and input, and Clear puts the input, automatic and report state back to their
 * defaults. In each frame control passes from the input controller to the AI, the base class, the
 * move report and the automatic state, with checks in between because the entity may vanish on the
 * way. A changed look also moves the camera's pivot and the shadow.
 */
#include "client/entities/kinds/UserEntity.h"

#include "client/characters/shadows/ShadowRender.h"
#include "client/config/CfgPlayerExtensions.h"
#include "client/config/SettingMgr.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/neighbours/FightDisplay.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/combat/LogicStates.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/LedCharacter.h"
#include "client/entities/manager/EntityHoldManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/manager/EntityVisibilityManager.h"
#include "client/entities/modules/EntityZoneEffectModule.h"
#include "client/entities/modules/LookModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/resources/preload/PreloadResManager.h"
#include "client/world/camera/CameraControl.h"
#include "engine/graphics/Graphics.h"
#include "schema/config/player_template.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/xp.pb.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;

UserEntity::UserEntity() {
    m_useSkillModule = std::make_unique<UseSkillModule>(*this);
    m_skillAutoUseModule = std::make_unique<SkillAutoUseModule>(*this);
    // The AI acts on him through a LedCharacter, which refers back to this entity and is owned by
    // the controller.
    m_aiController = std::make_unique<AIController>(std::make_unique<LedCharacter>(*this));
    m_StandHandler = engine::Delegate<void(bool)>([this](bool isReset) { StandHandler(isReset); });
    stateManager().RegisterLogicState(std::make_unique<LogicUserAutoFightState>(*this));
}

UserEntity::~UserEntity() = default;

int UserEntity::layerMask() const {
    return LayerUtils::UserLayer;
}

bool UserEntity::BuildEntity() {
    AIControllerManager::Introduce(*m_aiController);
    // Made only if there is none yet, and before the events are registered, because OnChangeScene
    // uses it without a test.
    if (!m_zoneEffectModule)
        m_zoneEffectModule = std::make_unique<EntityZoneEffectModule>(*this);
    ListenToEvents();
    ListenToInput();
    // The listeners are already in place at this point, even if the body is not ready and the
    // result is false.
    if (!PlayerEntity::BuildEntity() || !entityDisplay().isReady())
        return false;
    m_lookModule->Update();
    if (const Common::Config::CfgPlayerTemplete* const info = cfgPlayerInfo()) {
        for (const std::int32_t skill : info->preload_skill())
            PreloadResManager::GetInstance().PreloadSkillLogicRes(skill);
    }
    PreloadWeaponAnimations();
    return true;
}

void UserEntity::ListenToEvents() {
    using namespace Common::ClientEvent;
    // They end with this life.
    ClientEventManager& events = ClientEventManager::GetInstance();
    events.RegisterEvent(CE_Entity_MoveAction, engine::Bind<&UserEntity::OnUserEntityMoveAction>(this));
    events.RegisterEvent(CE_StopToGather, engine::Bind<&UserEntity::OnStartGather>(this));
    events.RegisterEvent(CE_Swim_Change, engine::Bind<&UserEntity::OnSwimChange>(this));
    events.RegisterEvent(CE_Entity_RemoveEntity, engine::Bind<&UserEntity::OnEntityRemove>(this));
    events.RegisterEvent(CE_Change_Scene, engine::Bind<&UserEntity::OnChangeScene>(this));
    events.RegisterEvent(CE_Execute_Task, engine::Bind<&UserEntity::OnExecuteTask>(this));
    events.RegisterEvent(CE_LerpCamera_Break, engine::Bind<&UserEntity::OnLerpCameraBreak>(this));
}

void UserEntity::PreloadWeaponAnimations() {
    const auto* const weapon = Common::FindSheet<Common::Config::CfgShenbing>(GodWeaponId());
    const Common::Config::CfgPlayerGenderInfo* const gender = cfgPlayerGenderInfo();
    // The animations depend on his occupation, the weapon's and the animator for his gender. If
    // the weapon's sheet, its client part or the gender info is lacking, nothing is preloaded.
    if (gender && weapon && weapon->has_client())
        PreloadResManager::GetInstance().PreLoadAniByWeapon(Occupation(), weapon->occu(), gender->animator());
}

void UserEntity::UserWeaponChange() {
    PreloadWeaponAnimations();
}

bool UserEntity::BuildEntityEnd() {
    PlayerEntity::BuildEntityEnd();
    ClientEventManager::Raise(Common::ClientEvent::CE_User_Build_End);
    ClientEventManager::Raise(Common::ClientEvent::CE_FlyStatus_Change);
    // The screen still shows the XP status of the life before.
    RefreshXpStatus();
    ClientEventManager::Raise(Common::ClientEvent::CE_XPStatus_Change);
    return true;
}

// The opposite of the test in OnLookChanged: at 0 or less the round shadow may show, and above 0
// the runtime shadow follows him instead.
bool UserEntity::IsCanShowShadow() const {
    return EntityManager::GetInstance().showRuntimeShadow() <= 0;
}

void UserEntity::OnLookChanged() {
    using Distance = ShadowRender::ViewDistance;
    constexpr float Eyes = 1.77f;
    PlayerEntity::OnLookChanged();
    // Asked for after the base class has handled the change, so the camera and the shadow get the
    // body that is outermost now.
    const engine::Ref<Common::ActorInstance> body = m_lookModule->Outermost();
    if (!body)
        return;
    // The controller exists only during part of his life, since Clear drops it; the shadow below
    // is set up without it too.
    if (m_userController)
        m_userController->SetPivotTran(body->GetTransform(), Eyes);
    const auto shadows = CameraControl::ShadowOfPlayer();
    if (!shadows || EntityManager::GetInstance().showRuntimeShadow() <= 0)
        return;
    shadows->SetCenterTarget(body->GetTransform());
    shadows->SetViewDistance(isRiding() ? Distance::far : Distance::near);
}

void UserEntity::OnUpdate(double time, float deltaTime) {
    // Tells after each step whether this entity still exists. Once it is gone, no member may be
    // touched, so a new step that can remove it needs the same test behind it.
    const engine::Ref<BaseEntity> life = this;
    if (m_userController)
        m_userController->Update();
    if (life)
        m_aiController->DoUpdate(deltaTime);
    if (life)
        PlayerEntity::OnUpdate(time, deltaTime);
    if (!life)
        return;
    // Comes after the controller, the AI and the base update, so the report covers what they did
    // in this frame.
    SendMoveReport();
    // Grass gives way to him.
    if (const auto body = curInstance())
        engine::Graphics::Globals().Set("_PlayerPosition", engine::Vector4(body->GetTransform().Position(), 0));
    UpdateAutoState(deltaTime);
    if (life)
        UpdateDownGround(deltaTime);
}

void UserEntity::Clear() {
    // Has to precede StopAutoFight: a fight on hold in ManualFromFight does not count as
    // IsAutoFight(), so without this its end would be neither passed to the AI nor announced.
    SetAutoState(AutoState::None);
    SetUserGameState(UserGameState::Normal);
    StopAutoFight();
    // The AI is stopped while the body and modules of this life are still there, before the base
    // class clears them.
    m_aiController->Stop(0);
    m_userController.reset();
    PlayerEntity::Clear();
    m_input = {};
    // Replaces all of it, so tracking of tasks is allowed again even if it was switched off in the
    // life before.
    m_auto = {};
    m_report = {};
    m_posBeforeSceneLoad = Vector3(0);
    m_EnableManualOperation = true;
    isAttackPlayerFirst = false;
    EntityHoldManager::GetInstance().Clear();
}

void UserEntity::OnDeath(bool showDeadImmediately) {
    PlayerEntity::OnDeath(showDeadImmediately);
    constexpr int Died = 14;
    m_aiController->Stop(Died);
    FightDisplay::Get().ClearAttackCount();
}

void UserEntity::UpdateFightMode(int fightMode) {
    constexpr int FightsCreatures = 1;
    // Read before the base call, which takes over the new mode.
    const int old = propertyModule().fightMode();
    PlayerEntity::UpdateFightMode(fightMode);
    // Only a change from a fighting mode to 0 goes on: from 1 to 0 the target's head info is
    // renewed and his return is checked, from 2 to 0 only the return, while 0 to 0 and 1 to 2 end
    // here.
    if (fightMode != 0 || old == 0)
        return;
    if (old == FightsCreatures)
        TargetChangedNotify();
    CheckReturnHangupPos();
}

void UserEntity::TargetChangedNotify() {
    const UserTargetMgr& targets = UserTargetMgr::GetInstance();
    auto* const target = FindCharacter(targets.GetTargetID());
    if (target && targets.IsCanPickTarget)
        target->ShowHeadInfo();
}

void UserEntity::RefreshXpStatus() {
    const Common::Config::CfgCommonSetting* const settings = Common::SettingMgr::GetInstance().common();
    // A locked status raises neither event, so the screen stays as it is.
    if (!settings || settings->xp_status_effect().empty() || xp_status() == EXPStatusType::EXPStatus_Locked)
        return;
    // Each status other than active and locked takes the effect off the screen.
    const bool isActive = xp_status() == EXPStatusType::EXPStatus_Active;
    ClientEventManager::Raise(isActive ? Common::ClientEvent::CE_ScreenAddPermanent
                                       : Common::ClientEvent::CE_ScreenRemovePermanent,
                              {settings->xp_status_effect()});
}

std::int32_t UserEntity::cur_xpskill() const {
    const auto* const config =
        Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::ConfXP>("xp_config");
    return config ? Common::CfgPlayerExtensions::GetXpSkill(config, weapon_occu()) : 0;
}

// Other events.

void UserEntity::OnEntityRemove(const ClientEvent& event) {
    // The first parameter is the id of the removed entity; only if it was his target is the target
    // set to 0, so that no id of a vanished entity is kept.
    if (event.GetParameter<std::int32_t>(0) == UserTargetMgr::GetInstance().GetTargetID())
        UserTargetMgr::GetInstance().SetTargetForUserEntity(0);
}

void UserEntity::OnChangeScene(const ClientEvent&) {
    m_zoneEffectModule->ResetZoneEffect();
    EntityVisibilityManager::OnChangeSceneInit();
}

void UserEntity::OnLerpCameraBreak(const ClientEvent&) {
    m_aiController->CameraFollowBreak();
}

}
