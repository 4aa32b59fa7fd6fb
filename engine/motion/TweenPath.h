#pragma once

#include "engine/motion/TweenPlayer.h"

namespace engine {

// Moves its object along straight lines from where it stands to each of the points, at an even pace.
class TweenPath final : public TweenPlayer {
public:
    // In the world. A tween keeps those that it was made with.
    std::vector<Vector3> waypoints;

    // From where the object stands now, after so many seconds.
    void RestartFromHere(float seconds);

    static void Fields(FieldList& fields);

protected:
    Ref<Component> FindMoved() const override { return waypoints.empty() ? nullptr : &GetTransform(); }
    void ForgetStart() override;
    void Step(float part) override;

private:
    // The points of the present tween, and the way as it went when the motion began.
    std::vector<Vector3> m_points, m_way;
};

}
