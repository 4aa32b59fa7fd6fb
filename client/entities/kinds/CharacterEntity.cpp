#include "client/entities/kinds/CharacterEntity.h"

#include "client/config/SheetCfgManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/LogicStates.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/manager/EntityHoldManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/manager/EntityVisibilityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/CompanionEffects.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/DongzuoModule.h"
#include "client/entities/modules/EntityZoneEffectModule.h"
#include "client/entities/modules/LookModule.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/ShadowModule.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/world/scene/SceneMusic.h"
#include "schema/config/creature.pb.h"

namespace Ombrin {

using Common::FindSheet;
using Common::Config::CfgCreatureArtSheet;
using Common::Config::CfgCreatureSheet;
using engine::Vector3;

CharacterEntity::CharacterEntity()
    : m_MoveModule(std::make_unique<MoveModule>(*this)), m_LookModule(std::make_unique<LookModule>(*this)),
      m_MountModule(std::make_unique<MountModule>(*this)), m_SkillModule(std::make_unique<SkillModule>(*this)),
      m_SkillCDModule(std::make_unique<SkillCDModule>(*this)), m_BuffModule(std::make_unique<BuffModule>(*this)),
      m_PropertyModule(std::make_unique<PropertyModule>(*this)), m_DeathModule(std::make_unique<DeathModule>(*this)),
      m_DongzuoModule(std::make_unique<DongzuoModule>(*this)), m_ShadowModule(std::make_unique<ShadowModule>(*this)),
      mStateManager(std::make_unique<StateManager>(*this)) {
    mStateManager->RegisterLogicState(std::make_unique<LogicMoveState>(*this));
}

CharacterEntity::~CharacterEntity() = default;

std::int32_t CharacterEntity::cfgCreatureSheetID() const {
    return pbEntityData() ? static_cast<std::int32_t>(pbEntityData()->sheet_id()) : 0;
}

const CfgCreatureSheet* CharacterEntity::cfgCreatureSheet() const {
    if (!pbEntityData())
        return nullptr;
    if (!m_CreatureSheet)
        m_CreatureSheet = FindSheet<CfgCreatureSheet>(cfgCreatureSheetID());
    return *m_CreatureSheet;
}

const CfgCreatureArtSheet* CharacterEntity::cfgCreatureArtSheet() const {
    const CfgCreatureSheet* const sheet = cfgCreatureSheet();
    if (!sheet || !sheet->has_client_info())
        return nullptr;
    return FindSheet<CfgCreatureArtSheet>(sheet->client_info().art_id());
}

std::int32_t CharacterEntity::avatarID() const {
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    return art ? art->avatar_id() : 0;
}

float CharacterEntity::GetSpeedLimit() const {
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    return art ? art->speed_limit() : 0;
}

std::int32_t CharacterEntity::GetDialogCameraID() const {
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    return art ? art->dialog_camera_id() : 0;
}

std::int32_t CharacterEntity::zoneEffectID() const {
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    return art ? art->zone_effect_id() : 0;
}

bool CharacterEntity::BuildEntity() {
    const PBProto::PBEntityData& record = *pbEntityData();
    m_PropertyModule->SetFightMode(record.modes());
    if (IsUser() && !m_PropertyModule->IsFighting())
        SceneMusic::Play();
    SetEntityState(static_cast<EEntityStateType>(record.state()));
    EntityHoldManager::GetInstance().AddEntityOwner(record.owner_id(), entityID());
    m_MoveModule->SetInitHeight(record.pos().y());
    return true;
}

bool CharacterEntity::BuildEntityEnd() {
    const PBProto::PBEntityData& record = *pbEntityData();
    m_BuffModule->InitBuffByList(record.buff_list());
    if (record.has_buff_effect()) {
        const auto& effects = record.buff_effect().buff_effect();
        m_BuffModule->InitBuffEffects({effects.begin(), effects.end()});
    }
    if (!IsUser())
        UpdateEntityDistance();
    return true;
}

void CharacterEntity::UpdateEntityDistance() {
    const Vector3 user = EntityManager::GetInstance().GetUserPosition();
    SetUserDistance(Utils::fastApproxDistance(user.x, user.z, position().x, position().z));
}

template <auto Module>
void CharacterEntity::UpdateModule(CharacterEntity& entity, float deltaTime) {
    if (entity.*Module)
        (entity.*Module)->OnUpdate(deltaTime);
}

void CharacterEntity::OnUpdate(double time, float deltaTime) {
    const engine::Ref<BaseEntity> life = this;
    BaseEntity::OnUpdate(time, deltaTime);
    if (!life)
        return;
    UpdateControl();
    if (GameSceneManager::GetInstance().isLoadingState())
        return;

    // Each of these may call scripts, which may remove the entity. What is left of its step is skipped then.
    using Step = void (*)(CharacterEntity&, float);
    static constexpr Step Steps[] = {
        [](CharacterEntity& e, float) { EntityVisibilityManager::CheckHideEntity(e); },
        [](CharacterEntity& e, float delta) { e.DoInputProcess(delta); },
        [](CharacterEntity& e, float) {
            if (!e.isUseFake())
                e.mStateManager->OnUpdate();
        },
        &UpdateModule<&CharacterEntity::m_SkillModule>,
        &UpdateModule<&CharacterEntity::m_PropertyModule>,
        [](CharacterEntity& e, float delta) { e.m_MoveModule->UpdatePosition(delta); },
        [](CharacterEntity& e, float) { e.m_MoveModule->CheckEntityPosChanged(); },
        [](CharacterEntity& e, float) { e.m_MoveModule->UpdateCalcHeight(); },
        [](CharacterEntity& e, float delta) {
            if (e.m_MountModule->IsRiding())
                e.m_MountModule->OnUpdateMountHeight(delta);
            else
                e.m_MoveModule->OnUpateHeight(delta);
        },
        [](CharacterEntity& e, float) { e.UpdateAngle(); },
        [](CharacterEntity& e, float) { e.m_LookModule->Update(); },
        &UpdateModule<&CharacterEntity::m_ShadowModule>,
        &UpdateModule<&CharacterEntity::m_BuffModule>,
        &UpdateModule<&CharacterEntity::m_SkillAutoUseModule>,
        &UpdateModule<&CharacterEntity::m_WingModule>,
        &UpdateModule<&CharacterEntity::m_MagicWeaponModule>,
        &UpdateModule<&CharacterEntity::m_DeathModule>,
    };
    for (const Step step : Steps) {
        if (!life)
            return;
        step(*this, deltaTime);
    }
}

void CharacterEntity::UpdateControl() {
    if (m_DongzuoModule->GetDongzuoControl())
        m_DongzuoModule->FollowSource();
    else if (m_MountModule->IsPassenger())
        SetPosition(EntityManager::GetInstance().GetEntity(m_MountModule->driverEntityID())->position());
}

bool CharacterEntity::isControlled() const {
    return m_DongzuoModule->GetDongzuoControl() || m_MountModule->IsPassenger();
}

engine::Ref<Common::ActorInstance> CharacterEntity::curInstance() const {
    if (m_LookModule->isCarried())
        return {};
    return m_MountModule->riding() ? m_MountModule->mountInstance() : entityDisplay().ActorInstance();
}

void CharacterEntity::ShowBodyAs(Common::ActorInstance& body, int layer, float scale) {
    body.m_EntityID = entityID();
    body.m_EntityType = entityType();
    body.GetObject().SetName(std::to_string(entityID()));
    body.GetObject().SetLayerOfTree(layer);
    m_LookModule->SetSize(scale > 0 ? scale : 1);
    const PBProto::PBPosition& pos = pbEntityData()->pos();
    body.GetTransform().SetPosition({pos.x(), pos.y(), pos.z()});
    body.SetRotation(rotation());
    m_LookModule->Update();
}

void CharacterEntity::Show(EEntityShowState state) {
    BaseEntity::Show(state);
    m_LookModule->Update();
}

void CharacterEntity::OnShowEntityObj() {
    m_LookModule->Update();
    ShowEffectsAgain();
}

void CharacterEntity::OnHideEntityObj() {
    PutEffectsAside();
    m_LookModule->Update();
}

void CharacterEntity::ShowEffectsAgain() {
    if (isUseFake())
        return;
    m_BuffModule->InitAllBuffAfx();
    RevertAllAttachFxFromCache();
}

void CharacterEntity::PutEffectsAside() {
    m_BuffModule->ClearAllBuffAfx();
    RecordAllAttachFx();
}

bool CharacterEntity::IsShow() const {
    if (OmbrinGame::is_background || !entityDisplay().isReady())
        return false;
    const CfgCreatureSheet* const sheet = cfgCreatureSheet();
    if (sheet && sheet->creature_type() == static_cast<int>(ECreatureType::Totem))
        return true;
    return !isUseFake() && entityDisplay().ActorInstance()->actorObj();
}

bool CharacterEntity::NeedPreLoad(std::int32_t skillLogicId) const {
    return m_UseSkillModule && m_UseSkillModule->m_PreShowSkillLogicID == skillLogicId;
}

void CharacterEntity::UpdateFightMode(int fightMode) {
    m_PropertyModule->SetFightMode(fightMode);
}

bool CharacterEntity::CheckNeedMiniResUpdate(const std::vector<std::string>& miniResList) {
    return m_missing.Await(miniResList, engine::Bind<&CharacterEntity::OnMiniResUpdateComplete>(this));
}

void CharacterEntity::Clear() {
    // Others whom it carries stay, and get off before the bodies go.
    m_MountModule->Clear();
    m_LookModule->Clear();
    EntityHoldManager::GetInstance().RemoveEntityOwner(ownerID(), entityID());

    m_MoveModule->Clear();
    m_PropertyModule->Clear();
    m_DeathModule->Clear();
    m_DongzuoModule->Clear();
    m_ShadowModule->Clear();
    m_BuffModule->Clear();
    m_SkillModule->Clear();
    entityDisplay().Dispose();
    const std::initializer_list<BaseEntityModule*> others = {m_UseSkillModule.get(),    m_WingModule.get(),
                                                             m_MagicWeaponModule.get(), m_HuoyueduModule.get(),
                                                             m_JianpoModule.get(),      m_SkillAutoUseModule.get()};
    for (BaseEntityModule* const module : others) {
        if (module)
            module->Clear();
    }
    m_missing.Forget();
    mStateManager->Clear();

    mCanAttack = true;
    m_FlyStatus = EFlyStateType::EFlyState_Normal;
    m_StateMapID = 0;
    m_CreatureSheet.reset();
    BaseEntity::Clear();
}

}
