#pragma once

#include "client/characters/animation/GPUAnimationData.h"
#include "client/core/neighbours/Neighbour.h"

namespace Ombrin {

// Where the figures are that crowds are drawn with.
class BakedFigures : public Neighbour<BakedFigures> {
public:
    // None for a sheet that is drawn figure by figure.
    virtual engine::Ref<Rendering::Optimize::GPUAnimationData> Find(std::int32_t /*sheetId*/) { return {}; }
};

// All creatures of one sheet that are drawn at once, and where each of them is in its animation.
struct EntityCrowd {
    std::vector<engine::Matrix4> places;
    std::vector<float> begins, ends, passed;

    // Those that have a body now, by their sheets.
    static std::map<std::int32_t, EntityCrowd> All();
    void Draw(const Rendering::Optimize::GPUAnimationData& figure) const;
};

}
