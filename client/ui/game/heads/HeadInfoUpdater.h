#pragma once

#include "client/entities/base/BaseEntity.h"
#include "client/ui/framework/widgets/SceneCameras.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "engine/base/Setting.h"
#include "engine/object/LateOrder.h"

namespace Ombrin {

// Keeps its bar over the head of somebody in the world, upright before the camera and of the same size on the screen,
// until he is too far away or his life ends.
class HeadInfoUpdater : public engine::Component {
public:
    static constexpr int Order = engine::LateOrder::HeadBars;
    // Otherwise they stay where they are.
    static inline engine::Setting<bool> s_ShowHeadInfo{true};

    // Somebody whom the server knows, and somebody who lives on the client only.
    void Init(std::int32_t entityId);
    void InitClient(std::int32_t SheetId);

    void Created() override;
    void LateInFrame() override;

private:
    std::optional<engine::Vector3> FindHead() const;
    void Place(const SeenPoint& head);
    void ShowHead(bool isShown);

    engine::Ref<BaseEntity> m_entity;
    // A client entity's sheet and its own id; the sheet may have another one later.
    std::int32_t m_clientSheet = 0, m_clientEntity = 0;
    std::optional<SeenPoint> m_last;
    bool m_bShow = true;
    // When a hidden bar looks again.
    std::int64_t m_nextCalcFrame = 0;
    engine::Ref<engine::Object> m_effectObj;
    engine::Ref<UIFxController> m_effectController;
};

}
