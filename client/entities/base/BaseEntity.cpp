/*
 * Carries an entity through one life: its start from a server record, its place and turn, the
 * switch between real and fake form, and the effects that hang on it. CreateEntity fills the
 * object and raises the shared counters, the first OnUpdate finishes the build, and Clear resets
 * the state for the next life. Effect sets are known by their own ids, and each shown set keeps
 * the ids of the effects it has made, so that they can be destroyed later.
 */
#include "client/entities/base/BaseEntity.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/config/SettingMgr.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/manager/EntityHoldManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/world/navigation/NavMeshManager.h"

namespace Ombrin {

using Common::AttachedFxManager;
using Common::EFxType;
using engine::Quaternion;
using engine::Vector3;

namespace {

// What the server tells may be no number at all.
float Finite(float value) {
    // NaN or an infinity becomes 0, so that one broken number does not spread through the sums
    // made with place and angle.
    return std::isfinite(value) ? value : 0;
}

}

BaseEntity::~BaseEntity() = default;

std::string BaseEntity::Describe() const {
    return engine::Format("entity {0}", m_entityID);
}

bool BaseEntity::CreateEntity(PBProto::PBEntityData record) {
    m_pbEntityData = std::make_unique<PBProto::PBEntityData>(std::move(record));
    m_entityID = m_pbEntityData->entity_id();
    // A record without a place fails before the entity is counted, so a later Clear takes nothing
    // off the counters.
    if (!m_pbEntityData->has_pos())
        return false;
    BuildEntity();
    // Count reads the fake flag, which a build can set, so it follows BuildEntity.
    Count(true);
    LoadEntity3DData();
    return true;
}

void BaseEntity::LoadEntity3DData() {
    const Vector3 direction = Utils::RadianToVector3(Finite(m_pbEntityData->angle()));
    SetRotation(engine::LookRotation(direction));
    // SetRotation may just have started a timed turn; the flag has the first facing shown at once.
    m_hasInitAngle = true;
    const PBProto::PBPosition& pos = m_pbEntityData->pos();
    OnlySetPosition({Finite(pos.x()), Finite(pos.y()), Finite(pos.z())});
    InitEntity3DInfo(m_pos, direction);
}

// Real ones are those with a model.
void BaseEntity::Count(bool exists) {
    if (!IsPlayer() && !IsPetEntity())
        return;
    // Each counter moves by the new state minus the remembered one, so a repeated call adds
    // nothing. When a counted real player turns fake, allPlayers changes by 1 - 1 = 0 and
    // realPlayers by 0 - 1 = -1.
    EntityManager::Shown& shown = EntityManager::GetInstance().shown();
    const bool isReal = exists && !m_present.isUseFake;
    (IsPlayer() ? shown.allPlayers : shown.allPets) += exists - std::exchange(m_present.isCounted, exists);
    (IsPlayer() ? shown.realPlayers : shown.realPets) += isReal - std::exchange(m_present.isCountedReal, isReal);
}

void BaseEntity::Clear() {
    // Has to run before m_present is replaced, because the flags in there tell which counters to
    // lower.
    Count(false);
    RemoveAllAttachFx();
    BeginNewLife();
    m_entityID = 0;
    m_pbEntityData = nullptr;
    m_present = {};
    m_effects = {};
    m_IsNewBie = false;
    m_pos = m_logicPos = Vector3(0);
    m_entityRot = engine::NoRotation;
    m_angleStaTime = 0;
    m_hasInitAngle = true;
}

engine::AreaMask BaseEntity::pathLayer() const {
    return NavMeshManager::GetCanWalkLayer();
}

bool BaseEntity::IsRealPlayer() const {
    return entityType() == EEntityType::Player && m_pbEntityData &&
           m_pbEntityData->entity_type() == static_cast<std::uint32_t>(EEntityType::Player);
}

bool BaseEntity::IsMonster() const {
    // Relies on the order of the enum: 20, 21 and 22 pass, while EnemyNpc with 14 and UserPet with
    // 30 do not.
    return m_present.logicType >= EEntityLogicType::EEntityLogic_Monster &&
           m_present.logicType <= EEntityLogicType::EEntityLogic_Boss;
}

void BaseEntity::OnUpdate(double /*time*/, float /*deltaTime*/) {
    // The flag is set before the call, so BuildEntityEnd runs once in a life; Clear resets it
    // together with m_present.
    if (!std::exchange(m_present.isBuilt, true))
        BuildEntityEnd();
}

void BaseEntity::OnChangeShowState(bool fake) {
    if (fake == m_present.isUseFake || (!fake && !IsWanted()))
        return;
    m_present.isUseFake = fake;
    // Handing back the present flag leaves the total alone and corrects only the count of real
    // ones. An entity that is not counted stays so.
    Count(m_present.isCounted);
    if (fake)
        OnHideEntityObj();
    else
        OnShowEntityObj();
}

void BaseEntity::SetAlwaysVisibility(bool always) {
    if (always == m_present.isAlwaysVisibility)
        return;
    // Switching this on asks for the real form, which IsWanted may still refuse. Switching it off
    // does not make the entity fake.
    m_present.isAlwaysVisibility = always;
    if (always)
        OnChangeShowState(false);
}

void BaseEntity::SetRotation(Quaternion rotation) {
    // Asking for the same facing again must not restart the timer of a turn under way.
    if (engine::AreEqual(rotation, m_entityRot))
        return;
    m_entityRot = rotation;
    m_angleStaTime = GetRotationTime();
}

void BaseEntity::SetForward(Vector3 direction) {
    SetRotation(engine::LookRotation(engine::Normalized(direction)));
}

void BaseEntity::LookAt(Vector3 target) {
    const Vector3 direction = engine::Normalized(Vector3(target.x - m_pos.x, 0, target.z - m_pos.z));
    // Height is left out, so a target straight above or below gives no heading, and the present
    // rotation stays.
    if (!engine::AreEqual(direction, Vector3(0)))
        SetRotation(engine::LookRotation(direction));
}

// The scale is not stored: without a body the call does nothing, and a body bound later does not
// receive it from here.
void BaseEntity::SetLocalScale(Vector3 scale) {
    if (m_entityDisplay.isReady())
        m_entityDisplay.ActorInstance()->GetTransform().SetLocalScale(scale);
}

float BaseEntity::DefaultHeadHeight() const {
    constexpr float OverItems = 0.5f, OverOthers = 2;
    const Common::Config::CfgHeadInfoSetting* const heads = Common::SettingMgr::GetInstance().headInfoSetting();
    return IsDropItem() ? OverItems : heads ? heads->default_height() : OverOthers;
}

Vector3 BaseEntity::GetHeadPosition() {
    return m_entityDisplay.GetBonePosition(EBoneType::UI_HeadName, DefaultHeadHeight());
}

// Only the user has a type of its own for hits; for the others a hit counts as a skill. A teleport
// keeps its type whatever the cause, and kinds not listed, such as dropped items, get EFx_Unknown.
EFxType BaseEntity::FxType(Common::FxCause cause) const {
    using enum EFxType;
    const bool isSkill = cause != Common::FxCause::Itself;
    switch (entityType()) {
    case EEntityType::User:
        return cause == Common::FxCause::Hit ? EFx_UserHit : isSkill ? EFx_UserSkill : EFx_User;
    case EEntityType::Player:
    case EEntityType::Robot:
        return isSkill ? EFx_PlayerSkill : EFx_Player;
    case EEntityType::NPC:
    case EEntityType::PlayerNPC:
        if (entityLogicType() == EEntityLogicType::EEntityLogic_Teleport)
            return EFx_TeleportFx;
        return isSkill ? EFx_MonsterSkill : EFx_Monster;
    case EEntityType::Pet:
    case EEntityType::RobotPet:
        return isSkill ? EFx_PlayerPetSkill : EFx_PlayerPet;
    case EEntityType::UserPet:
        return isSkill ? EFx_UserPetSkill : EFx_UserPet;
    case EEntityType::Wardrobe_Player:
        return EFx_UI;
    default:
        return EFx_Unknown;
    }
}

void BaseEntity::Attach(std::int32_t fxId) {
    // EFx_Count stands for a set to which no type was given.
    const auto type = m_effects.types.find(fxId);
    m_effects.shown[fxId] = AttachedFxManager::GetInstance().AddFxByAnimationID4EntityByID(
        fxId, m_entityID, {type == m_effects.types.end() ? EFxType::EFx_Count : type->second});
}

void BaseEntity::AddAttachFx(std::int32_t fxId, EFxType type) {
    if (fxId <= 0)
        return;
    if (m_present.isUseFake) {
        m_effects.waiting.insert(fxId);
        return;
    }
    if (type != EFxType::EFx_Count)
        m_effects.types[fxId] = type;
    // A set already shown is not made twice; a new type for it takes effect when it is next
    // attached.
    if (!m_effects.shown.contains(fxId))
        Attach(fxId);
}

// Forgets the set wherever it is kept, waiting ones included, so that no later change of form
// brings it back. The function gets the ids of the effects made, not that of the set. The body
// list and the task id are left to the callers.
template <class Remove>
void BaseEntity::Detach(std::int32_t fxId, Remove remove) {
    m_effects.waiting.erase(fxId);
    m_effects.underForm.erase(fxId);
    m_effects.types.erase(fxId);
    if (const auto shown = m_effects.shown.extract(fxId))
        std::ranges::for_each(shown.mapped(), remove);
}

void BaseEntity::RemoveAttachFxByID(std::int32_t fxId) {
    Detach(fxId, [](std::int32_t id) { AttachedFxManager::GetInstance().DestoryAttachedFx(id, 0); });
}

void BaseEntity::RemoveAttachFxByIDName(std::int32_t fxId) {
    Detach(fxId, [](std::int32_t id) { AttachedFxManager::GetInstance().DestoryAttachedFxByName(id); });
}

void BaseEntity::AddBodyFxList(const std::vector<std::int32_t>& fxIds) {
    RemoveBodyFxList();
    for (const std::int32_t fxId : fxIds)
        AddAttachFx(fxId);
    m_effects.body = fxIds;
}

void BaseEntity::RemoveBodyFxList() {
    for (const std::int32_t fxId : std::exchange(m_effects.body, {}))
        RemoveAttachFxByID(fxId);
}

void BaseEntity::AddTaskFx(std::int32_t fxId) {
    if (fxId == m_effects.task)
        return;
    // Going from 5 to 7 removes 5 and adds 7. Going from 7 to 0 removes 7, and AddAttachFx ignores
    // the 0.
    RemoveAttachFxByID(std::exchange(m_effects.task, fxId));
    AddAttachFx(fxId);
}

// Destroys the effects but keeps their set ids waiting. The types stay as well, so a revert
// attaches each set as before.
void BaseEntity::RecordAllAttachFx() {
    for (const auto& [fxId, effects] : std::exchange(m_effects.shown, {})) {
        for (const std::int32_t effect : effects)
            AttachedFxManager::GetInstance().DestoryAttachedFx(effect, 0);
        m_effects.waiting.insert(fxId);
    }
}

// Goes straight to Attach, past the check for a fake entity, so call it only once effects may be
// shown again.
void BaseEntity::RevertAllAttachFxFromCache() {
    for (const std::int32_t fxId : std::exchange(m_effects.waiting, {}))
        Attach(fxId);
}

void BaseEntity::RemoveAllAttachFx() {
    // Wiping first would lose the ids of the effects still shown, and nothing could destroy them
    // any more.
    RecordAllAttachFx();
    m_effects = {};
}

void BaseEntity::AllHoldersDoFunc(const std::function<void(BaseEntity&)>& function) {
    for (const std::int32_t holder : EntityHoldManager::GetInstance().Holders(m_entityID)) {
        // Each holder is looked up when its turn comes, so one that the function has removed
        // meanwhile is skipped.
        if (BaseEntity* const entity = FindEntity(holder))
            function(*entity);
    }
}

}
