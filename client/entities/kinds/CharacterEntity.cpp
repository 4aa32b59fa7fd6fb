/*
 * Holds a character together: makes its modules, fills them from the entity's record, runs them
 * each frame and empties them at the end. BuildEntity and BuildEntityEnd read the record without
 * asking for it, so it must be there before them. Its sheets are found in a chain, from the id in
 * the record to the creature sheet and on to the art sheet, and a missing link gives null or 0.
 * Clear lets go of the modules and the body first and of the base last.
 */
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

// The modules get a reference to an entity that is still being built. Their constructors may keep
// it, but a virtual call through it would not reach the derived kind yet, and modules declared
// later are still null. The optional modules stay null here.
CharacterEntity::CharacterEntity()
    : m_moveModule(std::make_unique<MoveModule>(*this)), m_lookModule(std::make_unique<LookModule>(*this)),
      m_mountModule(std::make_unique<MountModule>(*this)), m_skillModule(std::make_unique<SkillModule>(*this)),
      m_skillCDModule(std::make_unique<SkillCDModule>(*this)), m_buffModule(std::make_unique<BuffModule>(*this)),
      m_propertyModule(std::make_unique<PropertyModule>(*this)), m_deathModule(std::make_unique<DeathModule>(*this)),
      m_dongzuoModule(std::make_unique<DongzuoModule>(*this)), m_shadowModule(std::make_unique<ShadowModule>(*this)),
      m_stateManager(std::make_unique<StateManager>(*this)) {
    m_stateManager->RegisterLogicState(std::make_unique<LogicMoveState>(*this));
}

// Stands here because the header only declares the module classes, and unique_ptr needs the whole
// class to delete one.
CharacterEntity::~CharacterEntity() = default;

std::int32_t CharacterEntity::cfgCreatureSheetID() const {
    return pbEntityData() ? static_cast<std::int32_t>(pbEntityData()->sheet_id()) : 0;
}

const CfgCreatureSheet* CharacterEntity::cfgCreatureSheet() const {
    if (!pbEntityData())
        return nullptr;
    // Asks whether a lookup was made, not whether it found something: a null result is kept too
    // and not looked up again. SetCreatureSheet puts another sheet in its place, and after a reset
    // the entity's own is looked up at the next call.
    if (!m_creatureSheet)
        m_creatureSheet = FindSheet<CfgCreatureSheet>(cfgCreatureSheetID());
    return *m_creatureSheet;
}

const CfgCreatureArtSheet* CharacterEntity::cfgCreatureArtSheet() const {
    // Goes through the sheet in force, so an entity that goes on by another record also gets that
    // one's avatar, speed limit and zone effect.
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
    // Has to come before the question whether the user is fighting, which decides about the music.
    m_propertyModule->SetFightMode(record.modes());
    if (IsUser() && !m_propertyModule->IsFighting())
        SceneMusic::Play();
    SetEntityState(static_cast<EEntityStateType>(record.state()));
    // Clear takes this entry out again.
    EntityHoldManager::GetInstance().AddEntityOwner(record.owner_id(), entityID());
    m_moveModule->SetInitHeight(record.pos().y());
    return true;
}

bool CharacterEntity::BuildEntityEnd() {
    const PBProto::PBEntityData& record = *pbEntityData();
    m_buffModule->InitBuffByList(record.buff_list());
    // Effects are set up only where the record brings them, and after the buffs themselves.
    if (record.has_buff_effect()) {
        const auto& effects = record.buff_effect().buff_effect();
        m_buffModule->InitBuffEffects({effects.begin(), effects.end()});
    }
    // The distance is measured to the user, so for himself there is nothing to measure.
    if (!IsUser())
        UpdateEntityDistance();
    return true;
}

void CharacterEntity::UpdateEntityDistance() {
    const Vector3 user = EntityManager::GetInstance().GetUserPosition();
    // Measured on the ground only: a character straight above the user has distance 0.
    SetUserDistance(Utils::fastApproxDistance(user.x, user.z, position().x, position().z));
}

template <auto Module>
void CharacterEntity::UpdateModule(CharacterEntity& entity, float deltaTime) {
    // Kinds without this module skip the step, so one list of steps serves all of them.
    if (entity.*Module)
        (entity.*Module)->OnUpdate(deltaTime);
}

void CharacterEntity::OnUpdate(double time, float deltaTime) {
    // Turns false once the entity is removed, which is asked after each call that may do so.
    const engine::Ref<BaseEntity> life = this;
    BaseEntity::OnUpdate(time, deltaTime);
    if (!life)
        return;
    // Comes before the question about loading, so whoever is carried or led keeps its place beside
    // the other while a scene loads. The steps below wait until it is there.
    UpdateControl();
    if (GameSceneManager::GetInstance().isLoadingState())
        return;

    // Each of these may call scripts, which may remove the entity. What is left of its step is skipped then.
    using Step = void (*)(CharacterEntity&, float);
    // The order matters, as each step works with what the earlier ones left. Input, states and
    // skills come before the position, the position before the height, and both before the look
    // and the shadow, which would otherwise lag a frame behind.
    static constexpr Step Steps[] = {
        [](CharacterEntity& e, float) { EntityVisibilityManager::CheckHideEntity(e); },
        [](CharacterEntity& e, float delta) { e.DoInputProcess(delta); },
        [](CharacterEntity& e, float) {
            // The state machine rests while a fake stands in for the body.
            if (!e.isUseFake())
                e.m_stateManager->OnUpdate();
        },
        &UpdateModule<&CharacterEntity::m_skillModule>,
        &UpdateModule<&CharacterEntity::m_propertyModule>,
        [](CharacterEntity& e, float delta) { e.m_moveModule->UpdatePosition(delta); },
        [](CharacterEntity& e, float) { e.m_moveModule->CheckEntityPosChanged(); },
        [](CharacterEntity& e, float) { e.m_moveModule->UpdateCalcHeight(); },
        [](CharacterEntity& e, float delta) {
            // A rider's height is the mount's affair; only one of the two may set it in a frame.
            if (e.m_mountModule->IsRiding())
                e.m_mountModule->OnUpdateMountHeight(delta);
            else
                e.m_moveModule->OnUpateHeight(delta);
        },
        [](CharacterEntity& e, float) { e.UpdateAngle(); },
        [](CharacterEntity& e, float) { e.m_lookModule->Update(); },
        &UpdateModule<&CharacterEntity::m_shadowModule>,
        &UpdateModule<&CharacterEntity::m_buffModule>,
        &UpdateModule<&CharacterEntity::m_skillAutoUseModule>,
        &UpdateModule<&CharacterEntity::m_wingModule>,
        &UpdateModule<&CharacterEntity::m_magicWeaponModule>,
        &UpdateModule<&CharacterEntity::m_deathModule>,
    };
    for (const Step step : Steps) {
        // If a script in the skill step removes the entity, the loop ends before the property
        // step, and no member is touched afterwards.
        if (!life)
            return;
        step(*this, deltaTime);
    }
}

void CharacterEntity::UpdateControl() {
    // An action that controls the character goes before the driver of a mount. The same two cases
    // make up isControlled.
    if (m_dongzuoModule->GetDongzuoControl())
        m_dongzuoModule->FollowSource();
    else if (m_mountModule->IsPassenger())
        SetPosition(FindEntity(m_mountModule->driverEntityID())->position());
}

bool CharacterEntity::isControlled() const {
    return m_dongzuoModule->GetDongzuoControl() || m_mountModule->IsPassenger();
}

engine::Ref<Common::ActorInstance> CharacterEntity::curInstance() const {
    // Whoever is carried has no body of its own to move, so callers such as UpdateAngle must be
    // ready for none.
    if (m_lookModule->isCarried())
        return {};
    return m_mountModule->riding() ? m_mountModule->mountInstance() : entityDisplay().ActorInstance();
}

void CharacterEntity::ShowBodyAs(Common::ActorInstance& body, int layer, float scale) {
    body.m_EntityID = entityID();
    body.m_EntityType = entityType();
    body.GetObject().SetName(std::to_string(entityID()));
    body.GetObject().SetLayerOfTree(layer);
    // A scale of 0 or less counts as not given and becomes 1.
    m_lookModule->SetSize(scale > 0 ? scale : 1);
    // Takes the place from the record and the rotation from the entity. The look is brought up to
    // date last, when the body has its name, layer, size and place.
    const PBProto::PBPosition& pos = pbEntityData()->pos();
    body.GetTransform().SetPosition({pos.x(), pos.y(), pos.z()});
    body.SetRotation(rotation());
    m_lookModule->Update();
}

void CharacterEntity::Show(EEntityShowState state) {
    BaseEntity::Show(state);
    m_lookModule->Update();
}

void CharacterEntity::OnShowEntityObj() {
    // The look comes first and the effects after it; OnHideEntityObj does the two in reverse, so
    // that effects are handled while the body is still shown.
    m_lookModule->Update();
    ShowEffectsAgain();
}

void CharacterEntity::OnHideEntityObj() {
    PutEffectsAside();
    m_lookModule->Update();
}

void CharacterEntity::ShowEffectsAgain() {
    // What was put aside stays recorded until there is a real body to hang it on.
    if (isUseFake())
        return;
    m_buffModule->InitAllBuffAfx();
    RevertAllAttachFxFromCache();
}

void CharacterEntity::PutEffectsAside() {
    // Effects of buffs go before the rest is recorded. ShowEffectsAgain makes them anew from the
    // buffs, and takes only the others from the record.
    m_buffModule->ClearAllBuffAfx();
    RecordAllAttachFx();
}

bool CharacterEntity::IsShow() const {
    if (OmbrinGame::is_background || !entityDisplay().isReady())
        return false;
    const CfgCreatureSheet* const sheet = cfgCreatureSheet();
    // A totem counts as shown as soon as its display is ready, even with a fake. Others need a
    // real body with its object.
    if (sheet && sheet->creature_type() == static_cast<int>(ECreatureType::Totem))
        return true;
    return !isUseFake() && entityDisplay().ActorInstance()->actorObj();
}

bool CharacterEntity::NeedPreLoad(std::int32_t skillLogicId) const {
    return m_useSkillModule && m_useSkillModule->m_PreShowSkillLogicID == skillLogicId;
}

void CharacterEntity::UpdateFightMode(int fightMode) {
    m_propertyModule->SetFightMode(fightMode);
}

bool CharacterEntity::CheckNeedMiniResUpdate(const std::vector<std::string>& miniResList) {
    // The answer may come later, through OnMiniResUpdateComplete of the derived kind. Clear calls
    // this off with m_missing.Forget.
    return m_missing.Await(miniResList, engine::Bind<&CharacterEntity::OnMiniResUpdateComplete>(this));
}

void CharacterEntity::Clear() {
    // Others whom it carries stay, and get off before the bodies go.
    m_mountModule->Clear();
    m_lookModule->Clear();
    // Needs the ids of owner and entity, so it has to run before BaseEntity::Clear.
    EntityHoldManager::GetInstance().RemoveEntityOwner(ownerID(), entityID());

    m_moveModule->Clear();
    m_propertyModule->Clear();
    m_deathModule->Clear();
    m_dongzuoModule->Clear();
    m_shadowModule->Clear();
    m_buffModule->Clear();
    m_skillModule->Clear();
    // Waits until mount, look, shadow and buffs have let go of the body.
    entityDisplay().Dispose();
    const std::initializer_list<BaseEntityModule*> others = {m_useSkillModule.get(),    m_wingModule.get(),
                                                             m_magicWeaponModule.get(), m_huoyueduModule.get(),
                                                             m_jianpoModule.get(),      m_skillAutoUseModule.get()};
    for (BaseEntityModule* const module : others) {
        // Null for kinds that never made this module.
        if (module)
            module->Clear();
    }
    if (m_zoneEffectModule)
        m_zoneEffectModule->Clear();
    m_missing.Forget();
    m_stateManager->Clear();

    m_canAttack = true;
    // Set directly and not through SetFlyStatus, which would start animations and wings on modules
    // that are already cleared.
    m_flyStatus = EFlyStateType::EFlyState_Normal;
    m_stateMapID = 0;
    // Without this the entity would go on with the old sheet when it gets another record.
    m_creatureSheet.reset();
    BaseEntity::Clear();
}

}
