#pragma once

#include "engine/input/VirtualJoystick.h"
#include "engine/object/Asset.h"
#include "engine/object/LateOrder.h"

namespace Ombrin {

// What all cameras of this kind begin with. One that is fixed writes its view back.
class DataHolder : public engine::Asset {
public:
    float m_Scroll_MouseSpeed = 4;
    float m_Scroll_MouseYMax = 75, m_Scroll_MouseYMin = -75;
    // The camera is at the ground when it is no higher than this over the character's feet.
    float m_Scroll_BottomDistance = 1;
    float m_Scale_DistanceMin = 1.1f, m_Scale_DistanceMax = 15;
    float m_Scale_MouseScrollSpeed = 1;
    float m_Desired_distance = 10, m_Desired_angle_x = 10, m_Desired_angle_y = 10;

    static void Fields(engine::FieldList& fields);
};

// Goes around a point on a character, whose parent is the character itself, and comes nearer instead of sinking into
// the ground. While the stick pushes the character forwards it swings behind him.
class CameraSmoothFollow : public engine::Component {
    using Vector2 = engine::Vector2;

public:
    static constexpr int Order = engine::LateOrder::Cameras;

    // The one on the main camera, which gets one when it has none; none without a main camera.
    static CameraSmoothFollow* instance();

    // How far the finger went in this frame, as Input::Axis says.
    engine::Event<Vector2> OnCustomDragEvent;

    // A stick that points there pushes forwards.
    static bool IsCanFallow(Vector2 axis);

    void Created() override;
    void EachFrame() override;
    void LateInFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    void Drag(Vector2 drag);
    void Zoom(float value);
    bool IsDrag() const;
    bool IsAtGround() const;
    void Approach(float seconds);
    float LimitDistance(float distance) const;
    engine::Vector3 Centre() const;

    static inline engine::Ref<CameraSmoothFollow> _instance;

    bool islock = true;
    engine::Ref<engine::Transform> m_cameraPivot;
    engine::Ref<DataHolder> m_dataHolder;

    struct View {
        float distance = 10, yaw = 10, pitch = 10;
    };
    View m_view, m_wanted, m_speed{20, 0, 0};
    engine::Vector3 m_desired_position{0};
    // How far away it was before the ground drew it nearer, and whether it goes back there.
    std::optional<float> m_isGroundDistance;
    bool m_isRecoverGroundDistance = false;

    engine::Ref<engine::VirtualJoystick> m_easyJoystick;
    bool m_isCanFallow = false;
    float m_fallowXSmooth = 0;
    std::vector<engine::Subscription> m_heard;
};

}
