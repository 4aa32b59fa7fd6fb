#pragma once

#include "client/entities/manager/EntityBatches.h"
#include "client/resources/loading/LoadingTask.h"

namespace Vortak {

// Loads the figures that crowds are drawn with, each once. None until it is there; whoever wants it asks again.
class BatchFigures final : public Ombrin::BakedFigures {
public:
    engine::Ref<Ombrin::Rendering::Optimize::GPUAnimationData> Find(std::int32_t sheetId) override;

private:
    // None for a creature that has no such figure.
    std::map<std::int32_t, Ombrin::Common::Resource::LoadingTaskPtr> m_loads;
};

}
