#pragma once

#include "client/entities/base/BaseEntity.h"
#include "client/ui/framework/widgets/SceneCameras.h"
#include "engine/object/LateOrder.h"

namespace Ombrin {

// Keeps a piece of the interface beside the head of somebody in the world.
class UIEntityFollow : public engine::Component {
public:
    static constexpr int Order = engine::LateOrder::HeadBars;

    // So far from the head, in the world.
    void Init(std::int32_t entityId, float x, float y, float z);
    void LateInFrame() override;

private:
    engine::Ref<BaseEntity> m_entity;
    engine::Vector3 m_offset{0};
    // None while it has to be placed anew.
    std::optional<SeenPoint> m_last;
};

}
