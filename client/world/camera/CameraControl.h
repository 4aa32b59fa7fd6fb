#pragma once

#include "client/core/neighbours/WorldServices.h"
#include "client/resources/loading/LoadingTask.h"
#include "client/world/camera/CameraPlacement.h"
#include "engine/life/Event.h"
#include "engine/object/LateOrder.h"
#include "engine/render/Camera.h"

namespace engine {
class PencilDrawing;
class RadialBlur;
}

namespace Ombrin {

class CameraCollider;
class CameraShake;
class ShadowRender;

// The game camera: a rig whose child draws the world, and which follows the player's character. Everybody may change
// its goals: a state by name, yaw and pitch, the distance. Late in each frame it moves there.
//
// A rig comes with a scene and stays for the whole run; the first one counts.
class CameraControl : public engine::Component {
    using Vector2 = engine::Vector2;
    using Quaternion = engine::Quaternion;
    template <class T>
    using Ref = engine::Ref<T>;

public:
    enum ECameraViewType { ECameraView_Free = 1, ECameraView_Lock = 2 };

    // None while no rig has been there.
    static CameraControl* Instance() { return s_Instance.Get(); }
    // Nothing happens without one.
    template <auto Method, class... Args>
    static void Tell(const Args&... arguments) {
        if (s_Instance)
            (s_Instance.Get()->*Method)(arguments...);
    }
    // Where it looks; none without one.
    static std::optional<engine::Vector3> ViewDirection();
    // What lets one figure throw a real shadow; absent where the camera has no such component.
    static Ref<ShadowRender> ShadowOfPlayer();
    static constexpr int Order = engine::LateOrder::Cameras;

    // What it looks at; absent while it shall not move.
    void SetTarget(const Ref<engine::Transform>& target) { targetTrans = target; }
    const Ref<engine::Transform>& target() const { return targetTrans; }
    const Ref<engine::Camera>& mainCamera() const { return m_mainCamera; }
    const Ref<CameraShake>& GetMainCameraShake() const { return m_shake; }
    // After each move.
    engine::Event<CameraControl&> onCameraExtraMoveDelegate;

    // States, by name. While the view is locked, "Normal_L" stands for "Normal" where there is such a state.
    void ChangeCameraState(const std::string& stateName, bool isSmooth);
    // The same, and stands there at once.
    void SetCameraState(const std::string& name, bool isForceMove);
    // A part of the scene has a state of its own, until the player leaves it. One may lie in another.
    void EnterPlace(const std::string& stateName);
    void LeavePlace();
    const CameraStateInfo* GetRealStateByName(const std::string& name) const;
    // The one that is applied: after a smooth change still the one before.
    const std::string& GetCurCameraStateName() const { return m_current.m_Name; }
    // Takes the states of the package "CameraStateInfoList" from now on.
    void LoadCameraState();

    // The scene wants the view locked, unless the player has locked it himself.
    bool isLockCamera() const { return m_isLockCamera && !m_lockSetting; }
    void SetLockCamera(bool lock);
    bool lockSetting() const { return m_lockSetting; }
    void SetLockSetting(bool lock);
    ECameraViewType cameraView() const { return m_cameraViewType; }
    void SetCameraView(ECameraViewType view);

    // Turns behind the target while that walks: from the first angle between them on, until the second.
    void StartCameraFollow(float followAngle, float stopAngle, float speed);
    void StopCameraFollow() { m_turn.isFollowing = false; }
    void BreakCameraFollow();

    // CameraInput.cpp: what the player, flights and skills change.
    void SetCameraDir(Vector2 dirVal);
    void SetMouseY(float value);
    void ChangeFlyState(bool isFly);
    void SetViewDistance(float value);
    void SetFixedViewDistance(float value) { SetViewDistance(viewDis - value); }
    void SetLockViewDis(float disVal);
    void ModifyMouseSensitivity(float change, bool reset);
    bool isJoystickDrag() const { return m_isJoystickDrag; }
    void SetJoystickDrag(bool isDragged) { m_isJoystickDrag = isDragged; }
    void StartCameraZoom(float viewDisOffset, float duration, int count);
    float yaw() const { return zoomAngleX; }
    float pitch() const { return zoomAngleY; }
    // Scripts write it too.
    float viewDis = 5;

    // CameraServices.cpp: what else it shows.
    void SetCameraActive(bool active);
    void HideWorld(EWorldHider reason, bool hide);
    void ShowWorld();
    bool IsWorldHidden() const { return !m_hiders.empty(); }
    void SetCameraFarClipPlane(float value);
    // A scene's own camera, "DummyCamera", takes over.
    void InitDummyCameraSetting();
    void SetDunmmyCameraActive(bool active);
    // Another camera on the player's body, in place of this one, as Camera/<name> says; and this one again.
    void BeginXpTran(const std::string& camer_name, int attach_type);
    void EndXpTran();
    // Light from the water.
    void LoadCaustics();
    void EnableCaustics(bool active);
    void EnableGyro(bool active);
    // While a scene comes or goes there is nobody to throw one.
    static void DrawShadows(bool active);
    static void EnableShadows(bool enabled);

    // CameraTransition.cpp: the picture turns into a drawing and back.
    void ShowCameraFilterPackDrawingPaper3(float peak, float duration, engine::Delegate<void()> action);
    void HideCameraFilterPackDrawingPaper3();
    bool isShowDrawingPaper3() const { return m_transition.isRunning; }

    // Everything is unloaded: what fades before the camera is whole again.
    void Clear();

    void Created() override;
    void LateInFrame() override;
    void Destroyed() override;
    static void Fields(engine::FieldList& fields);

private:
    struct Turn {
        // Toward a goal, with the distance; or behind the target. The first goes before.
        bool isLerping = false, isFollowing = false;
        Quaternion goal = engine::NoRotation;
        float distance = 0, speed = 6;
    };
    struct Transition {
        bool isRunning = false, isComingBack = false;
        float peak = 0, seconds = 2, blur = 1;
        engine::Delegate<void()> ended;
    };

    void SetCameraInfo(bool isForceMove);
    void SetTargetQuaternion();
    void UpdateMouseXYAngle();
    void TurnTo(float pitch, float yaw, float distance);
    void UpdateTurn(float time);
    bool HasReached(Quaternion goal) const;
    void UpdateCameraPos(bool isForceMove, float time);
    void BlendState();
    void ResizeCollider();
    void UpdateTransition(float time);
    void ApplyLayers();
    void PlaceCaustics(const Ref<engine::Object>& caustics);
    // For who has no package of them.
    void PlaceBuiltInCaustics();
    bool IsViewLocked() const { return m_cameraViewType == ECameraView_Lock || m_lockSetting; }

    static inline Ref<CameraControl> s_Instance;

    // What the rig says.
    float SmoothBetweenState = 0.05f, SmoothCameraRotation = 12;
    float cullingH = 1;
    engine::LayerMask cullingLayer{1};
    bool isCollider = false;
    Vector2 m_mouseSensitivity{3, 3};
    float S_MouseSensitivity = 0.05f;
    float minLimitY = 0, maxLimitY = 80;
    Ref<CameraStateInfoList> cameraStateInfoList;
    Ref<engine::Component> m_gyro;

    Ref<engine::Camera> m_mainCamera;
    Ref<CameraShake> m_shake;
    Ref<CameraCollider> m_collider;
    Ref<engine::PencilDrawing> drawingPaper3;
    Ref<engine::RadialBlur> blurRadial;
    Ref<engine::Transform> targetTrans;

    // The state that is applied, and the one that it goes to.
    CameraStateInfo m_current, m_wanted{"lerp"};
    // The one that was asked for last, whether the view is locked or not; and that of outside, within a place.
    std::string m_curStateName, m_stateOutside;
    float fieldOfView = 60;
    float zoomAngleX = 0, zoomAngleY = 0;
    // Where it looks, and where it shall look.
    Quaternion m_view = engine::NoRotation, m_cameraTargetQuaternion = engine::NoRotation;
    ECameraViewType m_cameraViewType = ECameraView_Free;
    bool m_isLockCamera = false, m_lockSetting = false;
    Turn m_turn;
    ZoomPulse m_pulse;
    float m_viewDisOffset = 0;
    bool m_isJoystickDrag = false;

    std::set<EWorldHider> m_hiders;
    engine::LayerMask m_layers = engine::LayerMask::All();
    Ref<engine::Object> xpCamera, m_dummyCameraObj, m_caustics;
    bool m_enableCaustics = false;
    Common::Resource::LoadingTaskPtr m_statesTask, m_causticsTask;
    Transition m_transition;
};

}
