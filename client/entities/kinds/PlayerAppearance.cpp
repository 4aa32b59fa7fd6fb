// What a player wears and carries, his copies, and the creatures whose form he takes.

#include "client/characters/effects/AttachedFxManager.h"
#include "client/characters/models/PlayerInstanceUtils.h"
#include "client/characters/models/ShenbingAttachManager.h"
#include "client/config/CfgPlayerExtensions.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/core/utilities/PBPositionExtensions.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/CreatureBody.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/CompanionEffects.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/WingModule.h"
#include "schema/config/creature.pb.h"

namespace Ombrin {

using Common::ActorManager;
using Common::AttachedFxManager;
using Common::CharacterInstance;
using Common::EFxType;
using Common::FindSheet;
using Common::PlayerInstanceUtils;
using Common::Config::CfgCreatureArtSheet;
using Common::Config::CfgCreatureSheet;
using Common::Config::CfgShenbing;
using engine::Ref;

namespace {

// Conversations show the player from near.
bool IsInDialog(const PlayerEntity& player) {
    return player.entityType() == EEntityType::Dialog_Player;
}

EFxType BodyFxType(const PlayerEntity& player) {
    return player.IsUser() || IsInDialog(player)                 ? EFxType::EFx_User
           : player.entityType() == EEntityType::Wardrobe_Player ? EFxType::EFx_UI
                                                                 : EFxType::EFx_Player;
}

Common::EActorPriorityType BodyPriority(const PlayerEntity& player) {
    using enum Common::EActorPriorityType;
    return player.IsUser() ? EActorPriority_User : IsInDialog(player) ? EActorPriority_Story : EActorPriority_Player;
}

void RefreshSkillBar(const PlayerEntity& player) {
    if (player.IsUser()) {
        Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_RefreshSkillBarViewPanel);
    }
}

}

Common::PlayerInstanceOtherData PlayerEntity::BodyOptions() {
    const bool isInWardrobe = entityType() == EEntityType::Wardrobe_Player;
    return {.priorityType = BodyPriority(*this),
            .layer = layerMask(),
            .is_xp = xp_status() == EXPStatusType::EXPStatus_Active,
            .user_high = IsUser() || isInWardrobe || IsInDialog(*this),
            .fx_type = BodyFxType(*this),
            .player_weapon = &m_weaponData,
            .in_ui = isInWardrobe};
}

Ref<Common::ActorInstance> PlayerEntity::dressedBody() const {
    return IsTransform() ? m_look.playerInstance : entityDisplay().ActorInstance();
}

Ref<CharacterInstance> PlayerEntity::OwnBody() const {
    return dressedBody().As<CharacterInstance>();
}

const PBProto::PBRoleFashionShow& PlayerEntity::playerFashionShow() const {
    const EntityManager& entities = EntityManager::GetInstance();
    const bool isHidden = IsPlayer() ? entities.disableFashion() : IsUser() && entities.disable_userFashion();
    return isHidden || !pbEntityData() ? m_look.defaultFashion : pbEntityData()->fashion_view();
}

void PlayerEntity::InitActorInstance(bool use_fake, int layer) {
    SetUseFake(use_fake);
    const PBProto::PBRoleFashionShow& fashion = playerFashionShow();
    // Who wears nothing has a body all the same; but not who is without a view.
    if (&fashion == &PBProto::PBRoleFashionShow::default_instance())
        return;
    Common::PlayerInstanceOtherData options = BodyOptions();
    options.use_fake = use_fake;
    options.layer = layer;
    std::vector<std::string> missing;
    const Ref<CharacterInstance> body =
        PlayerInstanceUtils::CreateInstance(GodWeaponId(), Occupation(), fashion.show_data(), options, missing);
    if (!body)
        return;
    CheckNeedMiniResUpdate(missing);
    body->mAnimatorCullingMode = engine::AnimatorCulling::Always;
    entityDisplay().BindInstance(body);
}

// What hangs on the body has to wait while it changes. On a creature's body it may stay.
void PlayerEntity::Dress(const PBProto::PBRoleFashionShow& view, bool showsWeapon) {
    m_wingModule->UnAttach();
    if (!IsTransform()) {
        m_lookModule->PutDownForNow();
        RemoveBodyFxList();
        PutEffectsAside();
    }

    Common::PlayerInstanceOtherData options = BodyOptions();
    options.is_show_weapon = showsWeapon;
    std::vector<std::string> missing;
    PlayerInstanceUtils::InstanceChangeRes(OwnBody(), GodWeaponId(), Occupation(), view.show_data(), options, missing);
    CheckNeedMiniResUpdate(missing);

    m_wingModule->Attach();
    if (!IsTransform()) {
        m_lookModule->TakeUpAgain();
        ShowEffectsAgain();
    }
}

void PlayerEntity::ChangeFashion(const PBProto::PBRoleFashionShow& view) {
    if (view.show_data().empty() || !OwnBody())
        return;
    Dress(view);
    stateManager().animator().ReplayAni();
}

void PlayerEntity::ChangeFashion(std::int32_t fashionWeaponId, std::int32_t fashionDressId) {
    PBProto::PBRoleFashionShow view;
    view.add_show_data()->set_id(fashionWeaponId);
    view.add_show_data()->set_id(fashionDressId);
    if (!pbEntityData())
        return ChangeFashion(view);
    *pbEntityData()->mutable_fashion_view() = view;
    // The player may want to see everybody in the first clothes.
    ChangeFashion(playerFashionShow());
}

void PlayerEntity::ChangeFashionDisable() {
    ChangeFashion(playerFashionShow());
}

void PlayerEntity::ChangeWeapon(std::int32_t weaponId) {
    const PBProto::PBRoleFashionShow& view = playerFashionShow();
    if (!OwnBody() || view.show_data().empty())
        return;
    pbEntityData()->mutable_role_main_data()->set_shenbing_id(weaponId);
    Dress(view, m_look.isShowWeapon);
    // It may be for another occupation.
    m_look.genderInfo.reset();
    ChangeFsm();
    stateManager().animator().ReplayAni();
}

void PlayerEntity::ChangeXpMode() {
    if (Common::ShenbingAttachManager::IsWeaponAttachModel(weapon_occu()))
        m_weaponData.RemoveWeapon();
    else
        m_weaponData.RemoveWeaponEffect();
    const bool isXp = xp_status() == EXPStatusType::EXPStatus_Active;
    std::vector<std::string> missing;
    PlayerInstanceUtils::AttachWeapon(OwnBody(), FindSheet<CfgShenbing>(GodWeaponId()), {isXp, BodyFxType(*this)},
                                      m_weaponData, missing);
    ChangeFsm();
    if (!isXp)
        stateManager().animator().ReplayAni();
    m_weaponData.RefreshWeaponActive(OwnBody());
}

// Copies.

Ref<CharacterInstance> PlayerEntity::GetCloneEntityInstance(Common::PlayerInstanceOtherData options) const {
    if (!pbEntityData() || playerFashionShow().show_data().empty())
        return {};
    options.priorityType = BodyPriority(*this);
    options.in_ui = true;
    std::vector<std::string> missing;
    return PlayerInstanceUtils::CreateInstance(GodWeaponId(), Occupation(), playerFashionShow().show_data(), options,
                                               missing);
}

BaseEntity* PlayerEntity::CloneDialogEntity() const {
    if (!pbEntityData())
        return nullptr;
    constexpr std::int32_t Offset = 50'000'000;
    PBProto::PBEntityData copy;
    copy.set_entity_id(entityID() - Offset);
    copy.set_entity_type(static_cast<std::uint32_t>(EEntityType::Dialog_Player));
    PBPositionExtensions::FromVector3(*copy.mutable_pos(), position());
    copy.set_angle(Utils::Vector3ToAngle(forward()));
    copy.set_fly_state(flyStatus());
    *copy.mutable_fashion_view() = pbEntityData()->fashion_view();
    PBProto::PBRoleMainData& role = *copy.mutable_role_main_data();
    role = pbEntityData()->role_main_data();
    role.set_wing_id(m_wingModule->WingId());
    role.set_fabao_id(m_magicWeaponModule->MagicWeaponId());
    role.set_huoyuedu_id(m_huoyueduModule->huoyueduID());
    role.set_jianpo_id(m_jianpoModule->jianpoID());
    return EntityManager::GetInstance().AddEntity(copy.entity_id(), EEntityType::Dialog_Player, copy);
}

BaseEntity* PlayerEntity::CloneFakeEntity(EEntityType type, std::int32_t shenbingID, std::int32_t fashionID) const {
    return CloneFakeEntityByOcc(type, shenbingID, fashionID, Occupation());
}

BaseEntity* PlayerEntity::CloneFakeEntityByOcc(EEntityType type, std::int32_t shenbingID, std::int32_t fashionID,
                                               std::int32_t occ) const {
    if (!pbEntityData())
        return nullptr;
    constexpr std::int32_t Offset = 60'000'000;
    PBProto::PBEntityData copy;
    copy.set_entity_id(entityID() - Offset);
    copy.set_entity_type(static_cast<std::uint32_t>(type));
    copy.mutable_pos();
    copy.mutable_role_main_data()->set_shenbing_id(shenbingID);
    copy.mutable_role_main_data()->set_occup_type(occ);
    copy.mutable_fashion_view()->add_show_data()->set_id(fashionID);
    return EntityManager::GetInstance().AddEntity(copy.entity_id(), type, copy);
}

// As a creature.

bool PlayerEntity::Transform2Npc(std::int32_t npc_id, std::int32_t effect_id) {
    const Ref<Common::ActorInstance> left = entityDisplay().ActorInstance();
    const auto* const creature = FindSheet<CfgCreatureSheet>(npc_id);
    const CfgCreatureArtSheet* const art = CreatureBody::ArtOf(creature);
    if (!OwnBody() || !art)
        return true;
    RemoveAttachFxByID(m_look.npcFxId);
    RemoveBodyFxList();
    PutEffectsAside();
    KeepEffectsUnderForm();
    m_buffModule->SetUnderForm(true);
    const bool wasTransformed = IsTransform();
    if (!wasTransformed)
        m_look.playerInstance = OwnBody();
    m_look.transformNpcId = npc_id;
    m_look.npcTranEffectId = effect_id;
    TakeCreatureForm(*creature, *art);
    if (wasTransformed)
        ActorManager::GetInstance().RemoveActorInstance(left);
    else
        left->GetObject().SetActive(false);
    RefreshSkillBar(*this);
    return true;
}

void PlayerEntity::TakeCreatureForm(const CfgCreatureSheet& creature, const CfgCreatureArtSheet& art) {
    if (auto states = Common::ConfFSMUtils::GetConFsmInfo(art.fsm_id()))
        stateManager().animator().InitStateInfo(std::move(states));
    std::vector<std::string> missing;
    const Ref<CharacterInstance> form =
        CreatureBody::Create(CreatureBody::Present(&creature, missing),
                             {.isFake = isUseFake(), .priority = Common::EActorPriorityType::EActorPriority_User});
    if (!form)
        return;
    entityDisplay().BindInstance(form);
    if (art.has_control_info() && art.control_info().type() < 0) {
        form->DisableControllerBound();
    } else if (art.has_control_info()) {
        constexpr float SkinWidth = 0;
        form->SetControllerBound(Utils::Str2Vec3(art.control_info().center()), creature.radius(),
                                 art.control_info().height(), SkinWidth);
    }
    ShowBodyAs(*form, layerMask());
    SetPosition(position());
    const std::int32_t ownEffects = creature.client_info().attach_fx_id();
    m_look.npcFxId = ownEffects != 0 ? ownEffects : art.attach_fx_id();
    AddAttachFx(m_look.npcFxId, EFxType::EFx_Player);
    ShowChange();
}

// Everybody sees the change.
void PlayerEntity::ShowChange() {
    AttachedFxManager::GetInstance().AddFxByEffectID4Actor(m_look.npcTranEffectId, entityDisplay().ActorInstance(),
                                                           {EFxType::EFx_Static});
}

bool PlayerEntity::RevertTransform() {
    const Ref<CharacterInstance> own = IsTransform() ? m_look.playerInstance : nullptr;
    if (own) {
        const Ref<Common::ActorInstance> form = entityDisplay().ActorInstance();
        RemoveAttachFxByID(m_look.npcFxId);
        PutEffectsAside();
        m_look.transformNpcId = 0;
        m_look.playerInstance = nullptr;
        entityDisplay().BindInstance(own);
        m_lookModule->Update();
        SetPosition(position());
        // What hung on it has moved over.
        ActorManager::GetInstance().RemoveActorInstance(form);
        ForgetForm();
        m_buffModule->SetUnderForm(false);
        ShowEffectsAgain();
        SetFsm(GetFsmID());
        ShowChange();
    }
    m_look.transformNpcId = m_look.npcFxId = m_look.npcTranEffectId = 0;
    RefreshSkillBar(*this);
    return true;
}

}
