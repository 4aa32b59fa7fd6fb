#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

namespace Common::Config {
class CfgUISceneCameraInfo;
}

// The root of a 3D scene behind a panel.
class UISceneBase : public engine::Component {
public:
    using Actor = engine::Ref<engine::Object>;

    // Packages that the figure still lacks are added to the list.
    virtual void AttachParentNode(const Actor&, std::vector<std::string>& /*miniResList*/) {}
    virtual void AttachParentNodeByIndex(const Actor&, int /*index*/, std::vector<std::string>& /*miniResList*/) {}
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
