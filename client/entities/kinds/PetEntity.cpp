/*
 * Shows a pet beside its owner and lets the user's own pet be led. ChangeSheet finds the record
 * and CreatePet makes the body, both at first building and at a later change; the caller then puts
 * it in its place. In each frame the pet follows a flying owner before the base update runs.
 * UserPetEntity adds reports of its steps, an AI controller and timed shows, after which the last
 * move order is taken up again. The owner is looked up by ID each time and may be absent.
 */
#include "client/entities/kinds/PetEntity.h"

#include "client/config/SheetCfgManager.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/base/CompanionModels.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/LedCharacter.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/manager/EntityVisibilityManager.h"
#include "client/entities/manager/UserPetManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/LogicUserPetAIState.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "schema/config/pet.pb.h"

namespace Ombrin {

using Common::EFxType;
using engine::Vector3;

int PetEntity::layerMask() const {
    return LayerUtils::PlayerLayer;
}

CharacterEntity* PetEntity::petOwner() const {
    return FindCharacter(ownerID());
}

// A pet whose owner is not found is not hidden by the settings. Otherwise the owner decides which
// setting counts: canShowUserPet() for the user, canShowPet() for another player.
bool PetEntity::IsSysSettingShow() const {
    const CharacterEntity* const owner = petOwner();
    const EntityManager& entities = EntityManager::GetInstance();
    return !owner || (owner->IsPlayer() && entities.canShowPet()) || (owner->IsUser() && entities.canShowUserPet());
}

bool PetEntity::BuildEntity() {
    CharacterEntity::BuildEntity();
    if (!pbEntityData()->has_pet_main_data())
        return false;
    ChangeSheet(pbEntityData()->pet_main_data().pet_sheet_id());
    return true;
}

bool PetEntity::BuildEntityEnd() {
    CharacterEntity::BuildEntityEnd();
    SetPosition(position());
    m_moveModule->UpdateHeight();
    return true;
}

void PetEntity::BuildPet(std::int32_t sheetId) {
    if (!ChangeSheet(sheetId))
        return;
    SetPosition(position());
    m_moveModule->UpdateHeight();
}

bool PetEntity::ChangeSheet(std::int32_t sheetId) {
    using Common::Config::CfgPetSheet;
    m_cfgPetSheet = Common::FindSheet<CfgPetSheet>(sheetId);
    // On failure no new body is made, and BuildPet leaves the position alone too.
    if (!m_cfgPetSheet || !m_cfgPetSheet->has_pet_client())
        return false;
    if (auto states = Common::ConfFSMUtils::GetConFsmInfo(m_cfgPetSheet->pet_client().fsm_id()))
        stateManager().animator().InitStateInfo(std::move(states));
    CreatePet();
    return true;
}

void PetEntity::CreatePet() {
    const CharacterEntity* const owner = petOwner();
    OnChangeShowState(!IsWanted());
    // Effects are put aside before the old body is disposed of, and shown again only when the new
    // one is bound and scaled.
    PutEffectsAside();
    entityDisplay().Dispose();
    const bool isUsers = owner && owner->IsUser();
    CompanionModels::Wish wish;
    wish.isFake = isUseFake();
    wish.layer = layerMask();
    wish.fxType = isUsers ? EFxType::EFx_UserPet : EFxType::EFx_PlayerPet;
    // Only the user's own pet is raised to this priority; those of others keep the default.
    if (isUsers)
        wish.priority = Common::EActorPriorityType::EActorPriority_UserOwn;
    const auto model = CompanionModels::Create(m_cfgPetSheet, wish);
    if (!model.body)
        return;
    entityDisplay().BindInstance(model.body);
    CheckNeedMiniResUpdate(model.missing);
    ShowBodyAs(*model.body, layerMask(), m_cfgPetSheet->pet_client().scale());
    model.body->GetObject().SetName(engine::Format("pet_{0}", entityID()));
    ShowEffectsAgain();
    // The skill is taken from the pet's record, so it has to be found again whenever a body is
    // made for a possibly different record.
    SyncActiveSkill();
}

void PetEntity::OnMiniResUpdateComplete(bool isSuccess) {
    if (!isSuccess)
        return;
    // Makes a whole new body, where NPCEntity only changes the model. It therefore has to be
    // brought to the pet's position again.
    CreatePet();
    SetPosition(position());
}

void PetEntity::OnUpdate(double time, float deltaTime) {
    // Comes before the base update, so that this already works with the flight state and place of
    // the current frame.
    FlyWithOwner(deltaTime);
    CharacterEntity::OnUpdate(time, deltaTime);
}

// Above open water there is no ground on which it could wait for him.
void PetEntity::FlyWithOwner(float deltaTime) {
    constexpr float Pace = 3;
    constexpr Vector3 Beside(1.6f, 0.4f, 0);
    const CharacterEntity* const owner = petOwner();
    const bool flies = owner && owner->isFlying();
    // Changed only when owner and pet differ, so the status is set once at take-off and once at
    // landing, not in each frame.
    if (flies != isFlying())
        SetFlyStatus(flies ? EFlyStateType::EFlyState_Fly : EFlyStateType::EFlyState_Normal, {.markServer = false});
    if (!flies)
        return;
    // Each frame covers a share of the remaining way: 0.02 seconds give 3 * 0.02 = 0.06 of it, so
    // the pet slows down as it comes near. The offset is turned with the owner, which keeps the
    // pet on the same side of him.
    SetPosition(engine::Lerp(position(), owner->position() + owner->rotation() * Beside, Pace * deltaTime));
    SetForward(owner->forward());
}

bool PetEntity::IsWanted() const {
    const CharacterEntity* const owner = petOwner();
    // An entity that must be shown overrides both the settings and an owner who is himself shown
    // as a fake.
    return EntityVisibilityManager::IsMustShowEntity(*this) || (IsSysSettingShow() && !(owner && owner->isUseFake()));
}

void PetEntity::Clear() {
    CharacterEntity::Clear();
    m_cfgPetSheet = nullptr;
}

UserPetEntity::UserPetEntity() {
    m_aiController = std::make_unique<AIController>(std::make_unique<LedCharacter>(*this));
    stateManager().RegisterLogicState(std::make_unique<LogicUserPetAIState>(*this));
    m_useSkillModule = std::make_unique<UseSkillModule>(*this);
    m_StandHandler = engine::Delegate<void(bool)>([this](bool) { m_report.Stopped(); });
}

UserPetEntity::~UserPetEntity() = default;

bool UserPetEntity::BuildEntity() {
    AIControllerManager::Introduce(*m_aiController);
    PetEntity::BuildEntity();
    UserPetManager::GetInstance().m_UserPetEntityID = entityID();
    return true;
}

void UserPetEntity::Clear() {
    m_aiController->Stop(0);
    // The exchange ends a running show and tells whether there was one. In that case the AI state,
    // set to 0 by PlayPartnerAction, has to go back to 1 here, because EndShow will not run any
    // more.
    if (std::exchange(m_show, {}))
        UserPetManager::GetInstance().SetAIState(1);
    PetEntity::Clear();
    m_activeSkill = 0;
    m_report = {};
    m_target = m_forward = Vector3(0);
}

std::int32_t UserPetEntity::GetAttackTargetID() const {
    return UserTargetMgr::GetInstance().GetTargetID();
}

void UserPetEntity::SyncActiveSkill() {
    // Cleared first, because SetActiveSkill leaves the old value alone when it finds no skill.
    m_activeSkill = 0;
    SetActiveSkill(CallLuaMethodManager::GetPetJie());
}

void UserPetEntity::SetActiveSkill(int jie) {
    // `jie` counts from 1, the list from 0. With three skills, 1 takes the first and 3 the last,
    // while 0 and 4 change nothing.
    if (cfgPetSheet() && jie >= 1 && jie <= cfgPetSheet()->pet_skill_size())
        m_activeSkill = cfgPetSheet()->pet_skill(jie - 1).skill_id();
}

void UserPetEntity::OnUpdate(double time, float deltaTime) {
    // Becomes empty when the entity is destroyed. The updates below may bring that about, so it is
    // asked after each of them before a member is touched.
    const engine::Ref<BaseEntity> life = this;
    PetEntity::OnUpdate(time, deltaTime);
    if (!life)
        return;
    SendMoveReport();
    m_aiController->DoUpdate(deltaTime);
    // The time runs only while a show is on, and the show ends once it falls below zero: 0.05
    // seconds at 0.02 a frame leave 0.03, 0.01 and -0.01, so it ends in the third frame.
    if (life && m_show && (m_show->secondsLeft -= deltaTime) < 0)
        EndShow();
}

void UserPetEntity::PlayPartnerAction(int state, float seconds) {
    // Keeps a copy of the last move order for EndShow. Orders given during the show change
    // m_target and m_forward but not this copy.
    m_show = Show{seconds, m_target, m_forward};
    UserPetManager::GetInstance().SetAIState(0);
    stateManager().animator().ForceState(static_cast<EAniStateType>(state));
}

void UserPetEntity::EndShow() {
    // Must be called only while a show is on, since the value is taken without a check. m_show is
    // empty before the calls below run.
    const Show show = *std::exchange(m_show, {});
    // The scripts learn by this question that it goes on. It goes as fast as always.
    CallLuaMethodManager::GetPetSpeed();
    MoveToPosition(show.target, show.forward);
    UserPetManager::GetInstance().SetAIState(1);
}

bool UserPetEntity::MoveToPosition(Vector3 target, Vector3 forward) {
    if (IsDead())
        return false;
    // Remembered before the move is tried, so an order that the move module refuses is still the
    // one a show would return to. A dead pet remembers nothing new.
    m_target = target;
    m_forward = forward;
    if (!PetEntity::MoveToPosition(target, forward))
        return false;
    stateManager().animator().SetState(EAniStateType::Pao);
    return true;
}

void UserPetEntity::ForceMove2Position(Vector3 target, float forceTime, int moveType, int easeType) {
    if (!IsDead())
        PetEntity::ForceMove2Position(target, forceTime, moveType, easeType);
}

bool UserPetEntity::CanManualMove() {
    return !IsDead() && !LoadingServices::Get().IsLoading() && !useSkillModule()->IsInCommonCDStaus() &&
           !skillCDModule().IsInYingZhiCD() && buffModule().IsCanMove() &&
           stateManager().animator().CanMove(EMoveStateType::Normal);
}

void UserPetEntity::OnPosChangBefore(Vector3 pos) {
    // Height does not count: a change only in y is reported as standing still. The length of a
    // step is the sum of both ground axes, so 3 along x and 4 along z count as 7, not 5. Passive
    // movement adds nothing.
    if (Utils::Vector3EqualRejectY(pos, position()))
        m_report.Stopped();
    else if (!moveModule().IsPassiveMove())
        m_report.Moved(std::abs(pos.x - position().x) + std::abs(pos.z - position().z), moveModule().movingSpeed());
}

void UserPetEntity::SendMoveReport(ReportWhen) {
    // The report is asked whether it is due only when the pet has a ready body and moves by itself
    // outside the common cooldown. The angle of its facing is part of that question.
    if (entityDisplay().isReady() && !moveModule().IsPassiveMove() && !useSkillModule()->IsInCommonCDStaus() &&
        m_report.IsDue(Utils::Vector3ToAngle(forward())))
        m_report.Send(*this);
}

}
