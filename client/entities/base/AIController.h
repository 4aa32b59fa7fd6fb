#pragma once

#include "engine/base/Math.h"
#include "engine/life/Ref.h"

namespace Ombrin {

// Walks the player's character, or its pet, by itself: to a place, to a person, to a fight.
class AIController : public engine::Mortal {
public:
    virtual void DoUpdate(float /*deltaTime*/) {}
    virtual void Stop(int /*code*/) {}
    virtual bool IsFindingPath() const { return false; }
    // Climbs on its way.
    virtual bool IsFlyUp() const { return false; }
    virtual void OnSceneStartChange(std::int32_t /*sceneId*/) {}
    virtual void ContinueFindingPath(engine::Vector3 /*position*/) {}
};

}
