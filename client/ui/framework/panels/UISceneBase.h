#pragma once

#include "client/characters/actors/ActorInstance.h"

namespace Ombrin {

namespace Common::Config {
class CfgUISceneCameraInfo;
}

// The root of a 3D scene behind a panel: it takes in the figures that the panel shows, and gives them back when it goes.
class UISceneBase : public engine::Component {
public:
    using Actor = engine::Ref<Common::ActorInstance>;
    using Packages = std::vector<std::string>;

    // The figure stands in for another one until these packages are on the device.
    virtual void AttachParentNode(const Actor&, const Packages& /*miniResList*/) {}
    virtual void AttachParentNodeByIndex(const Actor&, int /*index*/, const Packages& /*miniResList*/) {}
    virtual void SetInstancePos(const Common::Config::CfgUISceneCameraInfo&) {}
    virtual void DestroyEntityObj() = 0;
    virtual void DestroyEntityObjByIndex(int /*index*/) {}
    virtual void InstanceAnim(bool /*effectStatue*/, const std::string& /*anim*/) {}
    virtual void PlayInstanceAnim(const std::string& /*anim*/) {}
    virtual void SetWeaponGray(float /*gray*/) {}
    virtual void SetMirrorStatus(bool /*showactive*/) {}
    virtual void PlayAddFxByAnimationID4ActorByID(int /*fxID*/, bool /*play_audio*/) {}

    void Created() final { OnStart(); }

protected:
    virtual void OnStart() = 0;
};

}
