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
    virtual void ReCalculatePath() {}
    // The camera does not turn with it any more.
    virtual void CameraFollowBreak() {}

    // Stands, or has come to a stop: a new errand may begin.
    virtual bool IsFree() const { return true; }
    virtual void DoMoveAction(engine::Vector3 /*position*/, float /*range*/ = 0) {}
    virtual void DoMoveAction(std::int32_t /*sceneId*/, std::int32_t /*lineId*/, engine::Vector3 /*position*/) {}
    // Where the player has touched the ground.
    virtual void DoTouchMoveAction(engine::Vector3 /*position*/) {}
    // Goes there until this near, and casts the skill. It follows a target that is given.
    virtual void DoAttackAction(std::int32_t /*skillId*/, engine::Vector3 /*position*/, float /*range*/,
                                std::int32_t /*targetId*/) {}
    virtual void DoCollectAction(std::int32_t /*entityId*/) {}
    // Where it stands with its way, for reports.
    virtual std::string DebugStr() const { return {}; }
};

}
