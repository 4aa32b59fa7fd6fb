#pragma once

#include "engine/effects/PostProcessing.h"
#include "engine/input/Gestures.h"
#include "engine/object/LateOrder.h"

namespace Ombrin {

// Looks at a figure from a few places around it. Fingers turn it, and pinch from one place to the next.
class SimpleCamera : public engine::Component {
public:
    struct CameraInfo {
        float distance;
        // Degrees: down from the horizon, and aside from the figure's front.
        float target_x, target_y;
    };
    struct Change {
        bool isSmooth;
        // Only height and distance are others.
        bool keepsSide;
    };
    struct View {
        float pitch = 30, yaw = 45, distance = 8;
    };

    static constexpr int Order = engine::LateOrder::Cameras;

    void AddCameraInfo(const CameraInfo& info) { m_infos.push_back(info); }
    // Forgets the places.
    void ResetCamera();
    int GetCurIndex() const { return m_index; }
    void StartSimpleCamera(int index, Change change = {});
    void SetTargetPivot(const engine::Ref<engine::Transform>& pivot);

    // The shorter way to a view, from another one. The camera does not turn for less than `least`, and stops `before`
    // the end of a turn.
    static View ShortWay(View& from, View to, float least, float before);

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void LateInFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    // Seconds for each of the three, from the start on.
    struct Move {
        double start;
        View length;
    };
    // The player's graphics settings give the picture its finish; none takes it away.
    void Finish(const engine::Ref<engine::PostProfile>& profile);
    void Step();
    void OnSwipe(const engine::Gesture& gesture);
    void OnPinch(const engine::Gesture& gesture, int step);
    void MoveIndex(int step);

    float mStartY = 0, mEndY = 0, mAngleSpeed = 180;
    float mRotationX_Min = 5, mRotationX_Max = 75;
    // Pixels for a step.
    float mPinchThreshold = 50;
    bool mDisableRotationX = true;

    std::vector<CameraInfo> m_infos;
    int m_index = 0;
    engine::Ref<engine::Transform> m_pivot;
    View m_view, m_goal;
    std::optional<Move> m_move;
    bool m_isOutdated = false;

    std::optional<int> m_swiping;
    // None until the fingers have left the screen after a step.
    std::optional<float> m_pinch = 0;
    std::vector<engine::Subscription> m_gestures;
};

}
