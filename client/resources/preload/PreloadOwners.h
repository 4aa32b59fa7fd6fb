#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/object/Object.h"

namespace Ombrin {

namespace Common::Config {
class CfgCreatureSheet;
class CfgCreatePlayerStyleInfo;
}

// What preloading asks of those who keep cutscenes, models and animations.
class PreloadOwners : public Neighbour<PreloadOwners> {
public:
    using Actor = engine::Ref<engine::Object>;

    // An EDeviceLevel.
    virtual int DeviceLevel() { return 0; }
    virtual void PreloadCutscene(int /*cutsceneId*/) {}

    // Whole figures; absent when they can't be made. Packages that are not on the device yet are added to the list.
    virtual Actor CreateCreature(const Common::Config::CfgCreatureSheet&, std::vector<std::string>& /*missing*/) {
        return {};
    }
    virtual Actor CreateRolePreview(int /*occupation*/, const Common::Config::CfgCreatePlayerStyleInfo&) { return {}; }
    virtual void RemoveActor(const Actor&) {}

    // Models and their animations, "model/animation".
    virtual void PreloadModel(const std::string& /*key*/) {}
    virtual void PreloadAnimation(const std::string& /*key*/) {}
    // Of the player, to be kept until it is removed.
    virtual void KeepAnimation(const std::string& /*key*/) {}
    virtual void RemoveKeptAnimation(const std::string& /*key*/) {}
    // False when the package is not on the device yet; it is downloaded sooner then.
    virtual bool HasAnimation(const std::string& /*model*/, const std::string& /*animation*/) { return true; }
    // From now on these models stay in memory, and only these.
    virtual void KeepModels(const std::vector<std::string>& /*keys*/) {}
    virtual void KeepAllBones(bool /*keep*/) {}
};

}
