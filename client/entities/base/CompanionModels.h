#pragma once

#include "client/characters/actors/ActorManager.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "schema/config/creature.pb.h"

namespace Ombrin {

namespace Common::Config {
class CfgFabaoSheet;
class CfgMountSheet;
class CfgPetSheet;
class CfgWingSheet;
}

// Figures that come as a whole: those of creatures, and of what goes with a player. While an installation is partial, a
// figure may still be missing; then a default one, which is always there, can stand in for it.
class CompanionModels {
public:
    using Animations = google::protobuf::RepeatedPtrField<Common::Config::CfgPreloadAnimationInfo>;
    using Paths = std::vector<std::string>;

    // Each animation once, in the order of the record, and then the first one to be played, where one is named.
    static std::shared_ptr<Common::SimpleCharacterResInfo> Describe(const std::string& prefab,
                                                                    const std::string& animator,
                                                                    const Animations& animations,
                                                                    const std::string& initialAnim = {});
    // Whether the model with all that it needs and its animations are on the device. What is missing is added, once.
    static bool CheckActorElementDataRes(const Common::SimpleCharacterResInfo& info, Paths& missing);

    enum class MissingModel { NotChecked, ShownFake, Replaced };
    struct Wish {
        Common::EActorPriorityType priority = Common::EActorPriorityType::EActorPriority_Player;
        MissingModel ifMissing = MissingModel::Replaced;
        bool isFake = false;
        // In a panel, where it moves also while no camera of the scene sees it.
        bool isUI = false;
        std::string initialAnim;
        // Of the effects that the record hangs on it. There are others for stories and panels.
        Common::EFxType fxType = Common::EFxType::EFx_Unknown;
        int layer = Common::FxManner::OwnLayer;
    };
    template <class Sheet>
    struct Model {
        // Absent without a record, or without its part for the client.
        engine::Ref<Common::CharacterInstance> body;
        // Of the figure that is shown.
        const Sheet* sheet = nullptr;
        Paths missing;
        std::vector<std::int32_t> effects;
    };
    // For mounts, wings, magic weapons and pets.
    template <class Sheet>
    static Model<Sheet> Create(const Sheet* sheet, const Wish& wish);
};

}
