/*
 * Turns a configuration record into a figure with its scale and effects. Create describes the
 * record as a prefab, an animator and a list of animations, checks on request whether these are
 * installed, and may switch to a fake body or to the default record before it asks ActorManager
 * for the body. Kind hides where each type of record keeps these parts, so that one template
 * serves all four.
 */
#include "client/entities/base/CompanionModels.h"

#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "schema/codec/Records.h"
#include "schema/config/fabao.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/pet.pb.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

using Common::SimpleCharacterResInfo;
using Common::Config::CfgFabaoSheet;
using Common::Config::CfgMountSheet;
using Common::Config::CfgPetSheet;
using Common::Config::CfgWingSheet;

namespace {

// Where each kind of record keeps its figure, and which one stands in for all of them.
template <class Sheet>
struct Kind;

// Mounts keep their animations in the sheet itself, while the other three keep them in the part
// for the client.
template <>
struct Kind<CfgMountSheet> {
    static const auto& Client(const CfgMountSheet& sheet) { return sheet.client_info(); }
    static bool HasClient(const CfgMountSheet& sheet) { return sheet.has_client_info(); }
    static const auto& Animations(const CfgMountSheet& sheet) { return sheet.animation_info(); }
    static constexpr auto Default = &MiniClientResManager::GetDefMountRes;
};
template <>
struct Kind<CfgWingSheet> {
    static const auto& Client(const CfgWingSheet& sheet) { return sheet.client_info(); }
    static bool HasClient(const CfgWingSheet& sheet) { return sheet.has_client_info(); }
    static const auto& Animations(const CfgWingSheet& sheet) { return sheet.client_info().animation_info(); }
    static constexpr auto Default = &MiniClientResManager::GetDefWingRes;
};
template <>
struct Kind<CfgFabaoSheet> {
    static const auto& Client(const CfgFabaoSheet& sheet) { return sheet.client_info(); }
    static bool HasClient(const CfgFabaoSheet& sheet) { return sheet.has_client_info(); }
    static const auto& Animations(const CfgFabaoSheet& sheet) { return sheet.client_info().animation_info(); }
    static constexpr auto Default = &MiniClientResManager::GetDefFabaoRes;
};
// Here the part for the client goes by another name, pet_client, which is why Create reaches it
// only through Kind.
template <>
struct Kind<CfgPetSheet> {
    static const auto& Client(const CfgPetSheet& sheet) { return sheet.pet_client(); }
    static bool HasClient(const CfgPetSheet& sheet) { return sheet.has_pet_client(); }
    static const auto& Animations(const CfgPetSheet& sheet) { return sheet.pet_client().animation_info(); }
    static constexpr auto Default = &MiniClientResManager::GetDefPetRes;
};

template <class Sheet>
std::shared_ptr<SimpleCharacterResInfo> DescribeSheet(const Sheet& sheet, const std::string& initialAnim = {}) {
    const auto& client = Kind<Sheet>::Client(sheet);
    return CompanionModels::Describe(client.prefab_name(), client.animator_name(), Kind<Sheet>::Animations(sheet),
                                     initialAnim);
}

}

std::shared_ptr<SimpleCharacterResInfo> CompanionModels::Describe(const std::string& prefab,
                                                                  const std::string& animator,
                                                                  const Animations& animations,
                                                                  const std::string& initialAnim) {
    auto info = std::make_shared<SimpleCharacterResInfo>(prefab, animator);
    std::vector<std::string>& names = info->m_ActorAnimationList;
    // A name already listed keeps its first position. The record's idle, run, idle with run as the
    // initial one gives idle, run; with fly it gives idle, run, fly.
    const auto add = [&](const std::string& name) {
        if (!Contains(names, name))
            names.push_back(name);
    };
    for (const Common::Config::CfgPreloadAnimationInfo& animation : animations)
        add(animation.name());
    if (!initialAnim.empty())
        add(initialAnim);
    return info;
}

bool CompanionModels::CheckActorElementDataRes(const SimpleCharacterResInfo& info, Paths& missing) {
    MiniClientManager& installation = MiniClientManager::GetInstance();
    // A missing prefab does not end the check, so that the caller learns in one pass about the
    // animations too.
    bool exists =
        installation.CheckResAndNeedsByName(info.m_ActorPrefab, EBundleType::EBundle_CharacterPrefab, missing);
    for (const std::string& animation : info.m_ActorAnimationList) {
        // Describe lets empty names from a record through; they name no file and are passed over
        // here. The &= still makes the call after a failure, so each further missing path is
        // collected.
        if (!animation.empty())
            exists &= installation.CheckResExistByName(info.m_ActorAnimator + "/" + animation,
                                                       EBundleType::EBundle_CharacterAnim, missing);
    }
    return exists;
}

template <class Sheet>
CompanionModels::Model<Sheet> CompanionModels::Create(const Sheet* sheet, const Wish& wish) {
    Model<Sheet> model{.sheet = sheet};
    // Without the part for the client the model goes back with its sheet but no body, so callers
    // have to test body.
    if (!sheet || !Kind<Sheet>::HasClient(*sheet))
        return model;
    auto info = DescribeSheet(*sheet, wish.initialAnim);
    bool isFake = wish.isFake;
    // With NotChecked the check is not run at all, and missing stays empty.
    if (wish.ifMissing != MissingModel::NotChecked && !CheckActorElementDataRes(*info, model.missing)) {
        const Sheet* const standIn = (MiniClientResManager::GetInstance().*Kind<Sheet>::Default)();
        // ShownFake keeps the description of the wished figure and only has its body made fake.
        // Replaced takes the default's description, without the initial animation. If there is no
        // usable default, the wished figure is requested all the same. In each case missing still
        // lists what the wished one lacks.
        if (wish.ifMissing == MissingModel::ShownFake) {
            isFake = true;
        } else if (standIn && Kind<Sheet>::HasClient(*standIn)) {
            info = DescribeSheet(*standIn);
            // A pet goes on by its own record.
            if constexpr (!std::is_same_v<Sheet, CfgPetSheet>)
                model.sheet = standIn;
        }
    }
    // A panel needs animation that runs on while unseen; elsewhere an unseen figure may stop.
    model.body = Common::ActorManager::GetInstance().GetSimpleCharacterInstance(
        info, wish.isUI ? engine::AnimatorCulling::Always : engine::AnimatorCulling::StopUnseen, isFake, wish.priority);
    if (!model.body)
        return model;
    // Read from model.sheet, not from the argument: a replaced mount, wing or fabao takes scale
    // and effects from the default record, while a pet keeps those of its own.
    const auto& client = Kind<Sheet>::Client(*model.sheet);
    model.body->SetScale(client.scale());
    // Decided while compiling: for a record type without ui_effects the block is dropped, and
    // effects stays empty.
    if constexpr (requires { client.ui_effects(); }) {
        // The story priority alone picks ui_effects; isUI has no part in the choice.
        const bool isStory = wish.priority == Common::EActorPriorityType::EActorPriority_Story;
        for (const std::int32_t effect : isStory ? client.ui_effects() : client.effects()) {
            model.effects.push_back(Common::AttachedFxManager::GetInstance().AddFxByEffectID4Actor(
                effect, model.body, {wish.fxType, wish.layer}));
        }
    }
    return model;
}

// The header only declares Create, so other files link against these four instances. A new type of
// record needs a Kind and a line here.
template CompanionModels::Model<CfgMountSheet> CompanionModels::Create(const CfgMountSheet*, const Wish&);
template CompanionModels::Model<CfgWingSheet> CompanionModels::Create(const CfgWingSheet*, const Wish&);
template CompanionModels::Model<CfgFabaoSheet> CompanionModels::Create(const CfgFabaoSheet*, const Wish&);
template CompanionModels::Model<CfgPetSheet> CompanionModels::Create(const CfgPetSheet*, const Wish&);

}
