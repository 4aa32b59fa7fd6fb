#pragma once

#include "engine/graphics/Material.h"
#include "engine/object/Object.h"

namespace Ombrin {

// How strong a device is; a higher number is a weaker one.
enum class EDeviceLevel { DianYing, Gao, Zhong, Di, JiDi, Count };

// On the object "NodeLevelInfo" of every scene: what depends on the device's level, and where the effects stand.
class NodeLevelInfo : public engine::Component {
public:
    struct SceneFxInfo {
        engine::Ref<engine::Object> m_Obj;
        std::string m_FxName;

        static void Fields(engine::FieldList& fields) {
            fields.Add("object", &SceneFxInfo::m_Obj);
            fields.Add("fx", &SceneFxInfo::m_FxName);
        }
    };
    std::vector<SceneFxInfo> fx_list;
    std::vector<engine::Ref<engine::Material>> mat_list;
    engine::Ref<engine::Object> high_root, mid_root, low_root;

    // Takes out, for good, what the device is too weak for.
    void SetSceneQualityLevel(EDeviceLevel level) {
        if (low_root)
            low_root->SetActive(true);
        if (mid_root && level >= EDeviceLevel::Di)
            mid_root->DestroyNow();
        if (high_root && level >= EDeviceLevel::Zhong)
            high_root->DestroyNow();
    }
    static void Fields(engine::FieldList& fields) {
        fields.Add("fx", &NodeLevelInfo::fx_list);
        fields.Add("materials", &NodeLevelInfo::mat_list);
        fields.Add("high", &NodeLevelInfo::high_root);
        fields.Add("medium", &NodeLevelInfo::mid_root);
        fields.Add("low", &NodeLevelInfo::low_root);
    }
};

}
