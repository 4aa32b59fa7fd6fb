/*
 * Builds what is seen of a creature and keeps it up to date. BuildEntity settles which record is
 * shown, takes its values and animation states, makes the body and then applies mount, flight,
 * death, birth effect and wings; BuildEntityEnd puts the body in its place and adds effects and
 * the navigation block. When missing resources have arrived, OnMiniResUpdateComplete changes the
 * model within the same body. PlayerNPCEntity follows the same course, but with a player's body
 * and the animation states of its occupation.
 */
#include "client/entities/kinds/NPCEntity.h"

#include "client/characters/models/PlayerInstanceUtils.h"
#include "client/config/ConfFSMUtils.h"
#include "client/config/SettingMgr.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/AnimationFxManager.h"
#include "client/entities/kinds/CreatureBody.h"
#include "client/entities/manager/EntityVisibilityManager.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/resources/update/UpdateController.h"
#include "client/world/navigation/NavMeshManager.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Records.h"
#include "schema/config/creature.pb.h"
#include "schema/config/state_machine.pb.h"

namespace Ombrin {

using Common::EActorPriorityType;
using Common::EFxType;
using Common::Config::CfgCreatureArtSheet;
using Common::Config::CfgCreatureSheet;
using Common::Config::CfgPlayerNpcFsmConfig;
using engine::Ref;

NPCEntity::NPCEntity() {
    m_wingModule = std::make_unique<WingModule>(*this);
}

int NPCEntity::layerMask() const {
    return LayerUtils::NpcLayer;
}

std::int32_t NPCEntity::GetSheetID() const {
    const CfgCreatureSheet* const sheet = cfgCreatureSheet();
    // 0 stands for a creature without a record.
    return sheet ? sheet->id() : 0;
}

int NPCEntity::fightType() const {
    const CfgCreatureSheet* const sheet = cfgCreatureSheet();
    const auto type = [&] {
        // monster_type counts only if the creature type is Monster; anything else, and a missing
        // record, is an NPC. A monster of type 2 becomes Elite, while type 1 or a number not
        // listed below becomes Monster.
        if (!sheet || sheet->creature_type() != static_cast<int>(ECreatureType::Monster))
            return EEntityFightType::NPC;
        switch (static_cast<EMonsterType>(sheet->monster_type())) {
        case EMonsterType::Boss:
            return EEntityFightType::Boss;
        case EMonsterType::JingYing:
            return EEntityFightType::Elite;
        default:
            return EEntityFightType::Monster;
        }
    }();
    return static_cast<int>(type);
}

bool NPCEntity::IsCanShowShadow() const {
    const CfgCreatureSheet* const sheet = cfgCreatureSheet();
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    // Without a record the type is 0, that is None, which is not among the types that cast a
    // shadow.
    const auto type = static_cast<ECreatureType>(sheet ? sheet->creature_type() : 0);
    if (!art || art->shield_shadow())
        return false;
    return type == ECreatureType::Npc || type == ECreatureType::Monster || type == ECreatureType::ClientNpc;
}

bool NPCEntity::BuildEntity() {
    CharacterEntity::BuildEntity();
    std::vector<std::string> missing;
    SetCreatureSheet(CreatureBody::Present(cfgCreatureSheet(), missing));
    CheckNeedMiniResUpdate(missing);
    const CfgCreatureSheet* const sheet = cfgCreatureSheet();
    const CfgCreatureArtSheet* const art = CreatureBody::ArtOf(sheet);
    // ArtOf gives null for a null record as well, so this one check lets `sheet` be used freely
    // below.
    if (!art)
        return false;
    m_canAttack = sheet->can_attack();
    m_propertyModule->Radius = sheet->radius();
    if (const Common::StateMachinePtr states = Common::ConfFSMUtils::GetConFsmInfo(art->fsm_id()))
        stateManager().animator().InitStateInfo(states);
    // Both flags have to be set before BuildBody, which reads them to make the body.
    SetUseFake(EntityVisibilityManager::IsUseFake(*this));
    // Whether batching is possible depends on a bundle named after the prefab: for a prefab "wolf"
    // it would be "batch-wolf".
    SetUseBatch(UpdateController::HasBundle("batch-" + art->prefab_name()));
    BuildBody(*sheet, *art);

    const PBProto::PBEntityData& record = *pbEntityData();
    // From here on the state found in the record is applied. It follows BuildBody, so that a body,
    // if there is one, is already bound when mount, flight and death are set.
    m_mountModule->SetRiding(record.mount_id(), {.isSilent = true});
    SetFlyStatus(static_cast<EFlyStateType>(record.fly_state()), {.markServer = false});
    if (IsDead())
        m_deathModule->SetDeathState(true);
    ShowBirth(*sheet, *art);
    m_wingModule->ChangeWing(art->wing_id());
    if (sheet->client_info().always_show() > 0)
        SetAlwaysVisibility(true);
    return true;
}

void NPCEntity::BuildBody(const CfgCreatureSheet& sheet, const CfgCreatureArtSheet& art) {
    // This call is virtual: PlayerNPCEntity makes a player's body here, and the rest of the method
    // serves both kinds.
    const Ref<Common::CharacterInstance> body = CreateNPCInstance(sheet, isUseFake());
    entityDisplay().BindInstance(body);
    if (!body)
        return;
    body->useBatch = useBatch();
    if (art.has_control_info()) {
        const Common::Config::CfgControlInfo& control = art.control_info();
        constexpr float SkinWidth = 0;
        // A negative type turns the controller's bounds off. Otherwise the radius comes from the
        // creature's record, while centre and height come from its looks.
        if (control.type() < 0)
            body->DisableControllerBound();
        else
            body->SetControllerBound(Utils::Str2Vec3(control.center()), sheet.radius(), control.height(), SkinWidth);
    }
    // A negative layer in the looks means that the layer of the entity's kind is used.
    ShowBodyAs(*body, art.layer() < 0 ? layerMask() : art.layer(), art.scale());
}

void NPCEntity::ShowBirth(const CfgCreatureSheet& sheet, const CfgCreatureArtSheet& art) {
    const std::int32_t own = sheet.client_info().born_fx_id();
    // The creature's own effect goes before that of its looks. With 0 and 7, effect 7 is played;
    // with -1 and 7 the result is -1, so a negative number keeps the creature without a birth
    // effect.
    const std::int32_t fx = own != 0 ? own : art.born_fx_id();
    // Others have only come into sight.
    if (fx > 0 && pbEntityData()->create())
        AnimationFxManager::GetInstance().PlayAnimationFxSetByID(entityID(), fx, {});
}

Ref<Common::CharacterInstance> NPCEntity::CreateNPCInstance(const CfgCreatureSheet& sheet, bool isFake) {
    CreatureBody::Wish wish;
    wish.isFake = isFake;
    // Ordinary and elite monsters match neither case and keep the priority that Wish starts with.
    if (fightType() == static_cast<int>(EEntityFightType::Boss))
        wish.priority = EActorPriorityType::EActorPriority_Boss;
    else if (fightType() == static_cast<int>(EEntityFightType::NPC))
        wish.priority = EActorPriorityType::EActorPriority_Npc;
    return CreatureBody::Create(&sheet, wish);
}

bool NPCEntity::BuildEntityEnd() {
    CharacterEntity::BuildEntityEnd();
    if (IsDead())
        stateManager().animator().SetState(EAniStateType::Dead);
    if (!cfgCreatureSheet() || !cfgCreatureSheet()->has_client_info())
        return false;
    // Setting the position to itself is not idle: it moves the newly bound body to where the
    // entity is. The height is updated afterwards, from that place.
    SetPosition(position());
    m_moveModule->UpdateHeight();
    // Gathering creatures get neither effect. A creature in the challenge state gets the challenge
    // effect in place of its static ones, provided the common settings are there.
    if (entityLogicType() != EEntityLogicType::EEntityLogic_GatherNpc) {
        const auto* const common = Common::SettingMgr::GetInstance().common();
        if (entityStateType() != EEntityStateType::EEntityState_Challenge)
            PlayStaticFx(EFxType::EFx_Count);
        else if (common)
            AddAttachFx(common->challenge_fx_id());
    }
    // The block is made from the body's object, so it needs a body that is ready.
    if (entityDisplay().isReady())
        NavMeshManager::AddDynamicBlock(entityDisplay().ActorInstance()->GetObject(),
                                        cfgCreatureSheet()->dynamic_block());
    return true;
}

void NPCEntity::PlayHitBlinkEffect(engine::Colour color, float time) {
    if (time > 0 && entityDisplay().isReady())
        entityDisplay().ActorInstance()->PlayHitBlinkEffect(color, time);
}

void NPCEntity::OnDeath(bool showDeadImmediately) {
    const CfgCreatureSheet* const sheet = cfgCreatureSheet();
    // Read before the base class handles the death, so that the slow motion does not depend on the
    // record still being there afterwards. It is given in thousandths: 500 becomes 0.5 seconds. An
    // immediate death has no slow motion.
    const int milliseconds = sheet ? sheet->client_info().death_slow_time() : 0;
    CharacterEntity::OnDeath(showDeadImmediately);
    if (!showDeadImmediately && milliseconds > 0)
        DeathModule::SlowMotion(static_cast<float>(milliseconds) * 0.001f);
}

void NPCEntity::OnMiniResUpdateComplete(bool isSuccess) {
    if (!isSuccess)
        return;
    SetCreatureSheet({});
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    const auto body = entityDisplay().ActorInstance().As<Common::CharacterInstance>();
    if (!art || !body)
        return;
    // Wings and effects come off before the model changes and go back on afterwards, so that they
    // are attached to the new model. The instance itself remains, and with it the entity's
    // binding.
    m_wingModule->UnAttach();
    PutEffectsAside();
    body->ChangeActorRes(CreatureBody::ModelOf(*art));
    CreatureBody::Colour(*body, *art);
    m_wingModule->Attach();
    ShowEffectsAgain();
}

// With the movements of a player of its occupation.
bool PlayerNPCEntity::BuildEntity() {
    // The base class runs first, because it sets the states from the creature's looks; those of
    // the occupation then replace them. If the occupation has no entry, the first ones remain.
    const bool isBuilt = NPCEntity::BuildEntity();
    const auto* const info =
        FindFirst(Common::Configuration<CfgPlayerNpcFsmConfig>("player_npc_fsm").info(),
                  &Common::Config::CfgPlayerNpcFsmInfo::occu, pbEntityData()->role_main_data().occup_type());
    if (const Common::StateMachinePtr states = info ? Common::ConfFSMUtils::GetConFsmInfo(info->fsm_id()) : nullptr)
        stateManager().animator().InitStateInfo(states);
    return isBuilt;
}

Ref<Common::CharacterInstance> PlayerNPCEntity::CreateNPCInstance(const CfgCreatureSheet& sheet, bool /*isFake*/) {
    const PBProto::PBEntityData& record = *pbEntityData();
    const CfgCreatureArtSheet* const art = CreatureBody::ArtOf(&sheet);
    // The body is made from role and fashion data, so without either there is none. BuildBody then
    // stops after binding the empty reference.
    if (!art || !record.has_role_main_data() || !record.has_fashion_view())
        return {};
    const Common::PlayerInstanceOtherData options{.layer = LayerUtils::PlayerLayer,
                                                  .is_show_weapon = false,
                                                  .fx_type = EFxType::EFx_Player,
                                                  .mesh_use_mat = true,
                                                  .mesh_mat_type = art->mat_type()};
    std::vector<std::string> missing;
    const PBProto::PBRoleMainData& role = record.role_main_data();
    const Ref<Common::CharacterInstance> body = Common::PlayerInstanceUtils::CreateInstance(
        role.shenbing_id(), role.occup_type(), record.fashion_view().show_data(), options, missing);
    if (body)
        body->mAnimatorCullingMode = engine::AnimatorCulling::StopUnseen;
    // Asked even if no body came about, since `missing` may be filled all the same.
    CheckNeedMiniResUpdate(missing);
    return body;
}

}
