#pragma once

#include "engine/base/Setting.h"
#include "engine/life/Delegate.h"
#include "engine/object/LateOrder.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Keeps its widget over the head of somebody in the world.
class UIEntityPos : public engine::Component {
public:
    static constexpr int Order = engine::LateOrder::HeadBars;

    // Who knows where heads are; none does at first.
    static inline engine::Setting<engine::Delegate<engine::Vector3(int entityId)>> s_GetEntityHeadPosHandler;

    int m_EntityId = -1;

    void LateInFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("m_EntityId", &UIEntityPos::m_EntityId); }
};

}
