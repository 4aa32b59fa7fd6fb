#pragma once

#include "client/world/camera/CameraPlacement.h"
#include "engine/base/Setting.h"
#include "engine/life/Event.h"
#include "engine/object/LateOrder.h"
#include "engine/render/Camera.h"

namespace Ombrin {

// Follows somebody in a scene that brings its own camera: a small sister of the game camera. It can keep an eye on a
// second one.
class PersonCamera : public engine::Component {
    using Vector2 = engine::Vector2;

public:
    enum ECameraView { FreeView = 1, LockView };
    static constexpr int Order = engine::LateOrder::Cameras;

    // The finger is on the stick: it does not zoom.
    static inline engine::Setting<bool> mIsOnJoystickGUI{false};

    // The one of the scene, which survives it from then on; none without one.
    static PersonCamera* instance();

    // After each move.
    engine::Event<PersonCamera&> cameraExtraMovement;

    // The first state stands in for names that are none.
    void ChangeState(const std::string& stateName, bool hasSmooth);
    // The locked view turns back to its state's angles.
    void SetCameraView(ECameraView view);
    ECameraView cameraView() const { return m_cameraView; }
    // Stands there at once.
    void SetCameraInfo();
    // What fingers do: a pinch, and a swipe.
    void SetDistance(float value);
    void SetRotation(Vector2 value);
    // The scene's "DummyCamera" gives its place and its field of view, and goes.
    void CopyDummySetting();

    void Created() override;
    void LateInFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    std::optional<float> FindWall(const engine::Ray& ray, float length) const;
    void LerpCamera(float time);
    void BlendState();
    // One without it leaves the camera as it is.
    void ApplyFieldOfView(const CameraStateInfo& state) const;
    CameraOrbit OrbitAround(engine::Vector3 place) const;
    void Look(engine::Vector3 point, float part);

    static inline engine::Ref<PersonCamera> s_instance;

    engine::Ref<engine::Transform> target, lockTarget;
    engine::Ref<CameraStateInfoList> CameraStateList;
    float mouseX = 0, mouseY = 0, distance = 5;
    Vector2 m_mouseSensitivity{3, 3};
    float S_MouseSensitivity = 0.05f;
    float SmoothBetweenState = 0.05f, SmoothCameraRotation = 12, SmoothFollow = 10;
    float Y_MinLimit = -40, Y_MaxLimit = 80;
    float cullingHeight = 1;
    engine::LayerMask cullingLayer{1};
    bool isCollider = false;
    ECameraView m_cameraView = LockView;

    engine::Ref<engine::Camera> mainCamera;
    // The state that is applied, and the one that it goes to.
    CameraStateInfo currentState, lerpState{"lerp"};
    bool isLerpCamera = false;
    engine::Vector3 targetPos{0};
    engine::Quaternion m_view = engine::NoRotation;
};

// The corners of a camera's near plane, were it there.
struct ClipPlanePoints {
    engine::Vector3 UpperLeft{0}, UpperRight{0}, LowerLeft{0}, LowerRight{0};

    static ClipPlanePoints At(const engine::Camera& camera, engine::Vector3 place);
};

}
