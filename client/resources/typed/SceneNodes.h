#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// How strong a device is; a higher number is a weaker one.
enum class EDeviceLevel { DianYing, Gao, Zhong, Di, JiDi, Count };

// On the object "NodeLevelInfo" of every scene: what a weak device has to do without.
class SceneNodes : public engine::Component {
public:
    // Takes out, for good, what the device is too weak for.
    void SetSceneQualityLevel(EDeviceLevel level) {
        if (low_root)
            low_root->SetActive(true);
        if (mid_root && level >= EDeviceLevel::Di)
            mid_root->DestroyNow();
        if (high_root && level >= EDeviceLevel::Zhong)
            high_root->DestroyNow();
    }
    // What the scene does not hold itself comes once it stands, and goes with it.
    virtual void StartDynamicLoadNode() {}
    virtual void ClearAllResRef() {}

    static void Fields(engine::FieldList& fields) {
        fields.Add("high", &SceneNodes::high_root);
        fields.Add("medium", &SceneNodes::mid_root);
        fields.Add("low", &SceneNodes::low_root);
    }

private:
    engine::Ref<engine::Object> high_root, mid_root, low_root;
};

}
