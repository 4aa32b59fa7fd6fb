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
    struct One {
        engine::Matrix4 place;
        int curFrame = 0, nextFrame = 0;
        float framePassed = 0;
        // It was hit a moment ago.
        bool isFlashing = false;
    };
    std::vector<engine::Matrix4> places;
    std::vector<float> begins, ends, passed, flashes;

    // Those that have a body now, by their sheets.
    static std::map<std::int32_t, EntityCrowd> All();
    // More than can be drawn are left out.
    void Add(const One& one);
    void Clear();
    void Draw(const Rendering::Optimize::GPUAnimationData& figure) const;
};

}
