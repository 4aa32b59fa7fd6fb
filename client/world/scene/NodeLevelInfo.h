#pragma once

#include "client/characters/effects/FxInstance.h"
#include "client/resources/typed/SceneNodes.h"
#include "engine/render/LodGroup.h"

namespace Ombrin {

// The scene's own effects, which are loaded by their names and stand where the scene says.
class NodeLevelInfo final : public SceneNodes {
public:
    void StartDynamicLoadNode() override;
    void ClearAllResRef() override;
    void Destroyed() override;

    // On a weak device things lose their finer forms for good: the finest of all that are below this, or all but the
    // roughest.
    void DisposeAllLODGroup(EDeviceLevel levelType) const;
    static void LODGroupDeleteHigh(engine::LodGroup& group);
    static void LODGroupKeepLow(engine::LodGroup& group);

    static void Fields(engine::FieldList& fields);

private:
    struct SceneFxInfo {
        engine::Ref<engine::Object> m_obj;
        std::string m_FxName;

        static void Fields(engine::FieldList& fields);
    };

    void StartLoadFx(const SceneFxInfo& info);
    static void OnFxLoaded(Common::FxInstance& fx);

    std::vector<SceneFxInfo> fx_list;
    std::vector<engine::Ref<Common::FxInstance>> m_fxInstanceList;
};

}
