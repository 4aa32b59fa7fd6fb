/*
 * Builds player models in steps that depend on each other. Build looks up the configuration,
 * Describe turns it and the fashions into a list of resources, ChooseAnimations adjusts the
 * animations, and ActorManager makes the instance. Effects and weapon pieces follow, since they
 * need an instance to hang on. InstanceChangeRes applies such a description to an existing model,
 * and AttachWeapon serves both ways. The weapon's pieces and effects are noted in a
 * PlayerWeaponData, the caller's or the model's own.
 */
#include "client/characters/models/PlayerInstanceUtils.h"

#include "client/characters/base/AnimatedEntity.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/characters/models/PlayerResources.h"
#include "client/characters/models/ShenbingAttachManager.h"
#include "client/config/CfgPlayerExtensions.h"
#include "client/config/PlayerConfigManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/TypeParser.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common {

using namespace Config;
using engine::Ref;

namespace {

using Options = PlayerInstanceOtherData;

// What the configuration says about a player of this occupation with this weapon.
struct Build {
    // Describe reads this without a check. Its callers leave early when `gender` is null, so a
    // gender must never be set without a player.
    const CfgPlayerTemplete* player = nullptr;
    // None for an unknown weapon, with which the player looks as with the usual one.
    const CfgShenbing* weapon = nullptr;
    const CfgPlayerGenderInfo* gender = nullptr;

    // The weapon has to be settled before the gender, which depends on WeaponOccupation. A weapon
    // without a client part counts as unknown, so later code can read `client()` without asking
    // again.
    Build(std::int32_t weaponId, std::int32_t occ)
        : player(PlayerConfigManager::GetInstance().GetCfgPlayerTemplate(occ)),
          weapon(FindSheet<CfgShenbing>(weaponId)) {
        if (!OMBRIN_PRESENT(weapon, client))
            weapon = nullptr;
        gender = CfgPlayerExtensions::GetCfgPlayerGenderInfo(player, WeaponOccupation());
    }
    // A known weapon decides, then the player's usual one, then 0. With a weapon of occupation 3
    // and a default of 1 this gives 3; without the weapon, 1.
    std::int32_t WeaponOccupation() const {
        return weapon ? weapon->occu() : player ? player->default_weapon_occ() : 0;
    }
};

void AddOnce(std::vector<std::string>& names, const std::string& name) {
    if (!Contains(names, name))
        names.push_back(name);
}

// `builtIn` is null when no weapon is to be seen. Without `material` the material names stay empty
// and the meshes keep their own. Animations keep the order of the configuration, which matters to
// ChooseAnimations.
CharacterData Describe(const Build& build, const CfgShenbing* builtIn, std::int32_t occ, const Fashions& fashions,
                       bool isHigh, std::optional<int> material, std::vector<std::string>& missing) {
    CharacterData data{std::make_shared<CharacterResInfo>(), {}};
    CharacterResInfo& model = *data.m_CharacterResInfo;
    model.m_ActorBone = build.gender->bone();
    model.m_ActorAnimator = build.gender->animator();
    for (const CfgPreloadAnimationInfo& animation : build.player->ani_info())
        AddOnce(model.m_ActorAnimationList, animation.name());
    for (const PBProto::PBFashionShowData& fashion : fashions) {
        const EActorElementType part = FashionShowExtend::GetActorElementType(fashion);
        if (part == EActorElementType::EActorElement_Weapon)
            continue;
        model.AddActorElementInfo(part, FashionShowExtend::GetMeshName(fashion, occ, isHigh), false,
                                  material ? FashionShowExtend::GetMatName(fashion, occ, *material) : std::string());
        if (const std::int32_t effects = FashionShowExtend::GetAttachFxID(fashion, occ); effects > 0)
            data.m_AttachFxIDs.push_back(effects);
    }
    // Only a weapon without models of its own becomes part of the body, in its normal form even
    // for XP. One that hangs on bones is left to AttachWeapon and would otherwise appear twice.
    if (builtIn && !ShenbingAttachManager::IsWeaponAttachModel(builtIn->occu()))
        model.AddActorElementInfo(EActorElementType::EActorElement_Weapon,
                                  ShenbingAttachManager::GetUnAttachPrefabName(builtIn, false));
    // Comes last because it may exchange resources and needs the complete list; what is added
    // later goes unchecked.
    PlayerResources::Get().CheckPlayerRes(data, missing, occ, builtIn ? builtIn->occu() : 0, isHigh);
    return data;
}

// The order of the steps counts. From animations a, b, c `avatar` leaves a; a weapon on show may
// add x, giving a, x; `only_ani` y then discards both and leaves y. If the animator lacks y, the
// list ends up empty.
void ChooseAnimations(CharacterResInfo& model, const Build& build, const Options& options) {
    std::vector<std::string>& animations = model.m_ActorAnimationList;
    const auto add = [&](const std::string& name) {
        if (!name.empty() && AnimatedEntities::Get().HasAnimation(model.m_ActorAnimator, name))
            animations.push_back(name);
    };
    if (options.avatar && animations.size() > 1)
        animations.resize(1);
    if (options.is_ui_weapon && build.weapon) {
        for (const CfgUIAnimation& animation : build.weapon->client().ui_anim())
            add(animation.anim());
    }
    if (!options.only_ani.empty()) {
        animations.clear();
        add(options.only_ani);
    }
}

// The caller's record, or a new one that the model keeps; without weapons so far.
PlayerWeaponData& RecordFor(CharacterInstance& instance, const Options& options, const Build& build) {
    if (!options.player_weapon)
        instance.mPlayerWeaponData = std::make_shared<PlayerWeaponData>();
    PlayerWeaponData& record = options.player_weapon ? *options.player_weapon : *instance.mPlayerWeaponData;
    // A reused record must not keep the pieces and effects of the former weapon. This only forgets
    // them; RemoveWeapon takes them off the model.
    record.Clear();
    record.occu = build.WeaponOccupation();
    return record;
}

void PlayAttachFx(const Ref<CharacterInstance>& instance, const std::vector<std::int32_t>& sets, int layer,
                  EFxType fxType) {
    // Holds copies of all it needs, because on a fake model it runs only once that becomes real,
    // when the caller's list may be gone.
    const auto play = [=] {
        for (const std::int32_t set : sets)
            AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(set, instance, {fxType, layer});
    };
    if (instance->isFake())
        instance->becomesReal.Add(engine::Bind(instance.Get(), play));
    else
        play();
}

void AttachPiece(const Ref<CharacterInstance>& instance, const WeaponShowData& piece, PlayerWeaponData& record) {
    const Ref<ItemInstance> item = ActorManager::GetInstance().GetItemInstance(piece.elementData.m_ActorElementPrefab);
    // A piece that can't be had is skipped without an error, so `weaponList` may be shorter than
    // the list of pieces.
    if (!item)
        return;
    // The piece takes the character's present layer, so CreateInstance has to set that before it
    // attaches weapons.
    const int layer = instance->GetObject().Layer();
    item->GetObject().SetLayer(layer);
    instance->AttachActorInstance(item, piece.str_StickBone, {piece.str_Anchors});
    record.weaponList.push_back(item);
}

engine::Vector3 Parsed(const std::string& text) {
    return TypeParser::ParseVector3(text).value_or(engine::Vector3(0));
}

}

Ref<CharacterInstance> PlayerInstanceUtils::CreateInstance(std::int32_t weaponId, std::int32_t occ,
                                                           const Fashions& fashions, const Options& options,
                                                           std::vector<std::string>& miniResList) {
    const Build build(weaponId, occ);
    if (!build.gender)
        return {};
    const bool showsWeapon = options.is_show_weapon && build.weapon;
    const CharacterData data =
        Describe(build, showsWeapon ? build.weapon : nullptr, occ, fashions, options.user_high,
                 options.mesh_use_mat ? std::optional(options.mesh_mat_type) : std::nullopt, miniResList);
    ChooseAnimations(*data.m_CharacterResInfo, build, options);

    const Ref<CharacterInstance> instance = ActorManager::GetInstance().GetCharacterInstance(
        data.m_CharacterResInfo, options.use_fake, options.priorityType);
    if (!instance)
        return {};
    if (options.layer != Options::AnyLayer)
        instance->GetObject().SetLayer(options.layer);
    const EFxType effects = options.in_ui ? EFxType::EFx_UI : options.fx_type;
    PlayAttachFx(instance, data.m_AttachFxIDs, options.layer, effects);
    PlayerWeaponData& record = RecordFor(*instance, options, build);
    // Both forms share one record, the XP form first. For a weapon without XP pieces that pass
    // ends before its effects are added, and only the normal form appears.
    if (showsWeapon && options.is_ui_weapon) {
        for (const bool isXp : {true, false})
            AttachWeapon(instance, build.weapon, {.isXp = isXp, .fxType = EFxType::EFx_UI, .isExhibit = true}, record,
                         miniResList);
    } else if (showsWeapon) {
        AttachWeapon(instance, build.weapon, {options.is_xp, effects}, record, miniResList);
    }
    return instance;
}

Ref<CharacterInstance> PlayerInstanceUtils::CreateInstance(std::int32_t weaponId, std::int32_t occ,
                                                           std::int32_t fashionID, const Options& options) {
    Fashions fashions;
    fashions.Add()->set_id(fashionID);
    std::vector<std::string> missing;
    return CreateInstance(weaponId, occ, fashions, options, missing);
}

// The checks come before the model is touched, so a call without fashions leaves it as it is. The
// animation and material options have no influence here, and the fashions' effects ignore
// `fx_type`.
void PlayerInstanceUtils::InstanceChangeRes(const Model& instance, std::int32_t weaponId, std::int32_t occ,
                                            const Fashions& fashions, const Options& options,
                                            std::vector<std::string>& miniResList) {
    const Build build(weaponId, occ);
    if (!instance || fashions.empty() || !build.gender)
        return;
    const CharacterData data =
        Describe(build, build.weapon, occ, fashions, options.user_high, std::nullopt, miniResList);
    instance->ChangeActorRes(data.m_CharacterResInfo);
    PlayerWeaponData& record = RecordFor(*instance, options, build);
    PlayAttachFx(instance, data.m_AttachFxIDs, options.layer, EFxType::EFx_User);
    if (!options.is_show_weapon || !build.weapon)
        return;
    AttachWeapon(instance, build.weapon, {options.is_xp, options.fx_type}, record, miniResList);
    // RecordFor has set the record to enabled, so this brings the new weapon into sight, even if
    // the model's weapon element was hidden before.
    record.RefreshWeaponActive(instance);
}

void PlayerInstanceUtils::AttachWeapon(const Model& instance, const CfgShenbing* weapon, const WeaponManner& manner,
                                       PlayerWeaponData& weaponData, std::vector<std::string>& miniResList) {
    if (instance && weapon)
        weapon = PlayerResources::Get().CheckAttachWeaponRes(!manner.isExhibit, *weapon, miniResList);
    if (!instance || !weapon)
        return;
    const std::vector<WeaponShowData> pieces = ShenbingAttachManager::GetWeaponData(weapon, manner.isXp);
    // An interface shows the effects of the XP state only on a weapon that changes in it.
    if (manner.isXp && manner.isExhibit && pieces.empty())
        return;
    const CfgShenbingClient& client = weapon->client();
    // Effects don't depend on pieces: a weapon built into the body has none and still gets its
    // effects here.
    for (const std::int32_t effect : manner.isXp ? client.xp_fx_list() : client.fx_list())
        weaponData.AddWeaponEffect(instance, effect, manner.fxType);
    for (const WeaponShowData& piece : pieces)
        AttachPiece(instance, piece, weaponData);
}

Ref<CharacterInstance> CreatePlayerInstanceUtils::CreateChuangjueInstance(std::int32_t occu, std::int32_t gender,
                                                                          std::int32_t style_id) {
    const PlayerConfigManager& players = PlayerConfigManager::GetInstance();
    const CfgCreatePlayerInfo* const role = players.GetCreatePlayerInfo(occu, gender);
    const CfgCreatePlayerStyleInfo* const style = players.GetCreatePlayerStyleInfo(role, style_id);
    // A missing role has no check of its own. The style is looked up through it, and a style that
    // was found is taken as proof of the role below.
    if (!style)
        return {};
    // A style with a prefab is loaded whole, any other is put together from weapon and fashion.
    // The role has separate placement fields for each way, so this choice is needed again below.
    const bool isWhole = !style->prefab().empty();
    Ref<CharacterInstance> instance;
    if (isWhole) {
        const auto model = std::make_shared<SimpleCharacterResInfo>(style->prefab());
        if (!style->animation().empty())
            model->m_ActorAnimationList = {style->animation()};
        instance = ActorManager::GetInstance().GetSimpleCharacterInstance(model, engine::AnimatorCulling::Always, false,
                                                                          EActorPriorityType::EActorPriority_Story);
    } else {
        instance = PlayerInstanceUtils::CreateInstance(style->weapon_id(), occu, style->fashion_id(),
                                                       {.only_ani = style->animation()});
    }
    if (!instance)
        return {};
    instance->GetObject().SetLayerOfTree(LayerUtils::UserLayer);
    engine::Transform& holder = instance->GetTransform();
    holder.SetPosition(Parsed(isWhole ? role->position() : role->fashion_position()));
    holder.SetRotation(engine::Euler(Parsed(isWhole ? role->angles() : role->fashion_angles())));
    holder.SetLocalScale(Parsed(isWhole ? role->scale() : role->fashion_scale()));
    return instance;
}

}
