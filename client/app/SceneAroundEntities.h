/*
 * Implements the interface through which entities see the scene, so that their code needs neither
 * the scene managers nor the camera control. Apart from the pivot it holds no state, and the
 * answers come from those managers at the time of the call.
 */
#pragma once

#include "client/entities/base/SceneForEntities.h"

namespace Ombrin {

// The scene, its rules and its camera, as the entities see them.
class SceneAroundEntities : public SceneForEntities {
    using Vector3 = engine::Vector3;

public:
    bool IsLoading() override;
    int SceneType() override;
    int MapType() override;
    float ShowDistance() override;
    float DeltaDistance() override;
    float FlyHeightMax() override;
    float FlyHeightMin() override;
    bool IsSwimming() override;
    SceneFightRules FightRules() override;

    void SetUserPosition(Vector3 position) override;
    void LoadScene(std::int32_t sceneId, Vector3 position, Vector3 lastPosition) override;
    void SetCurrentLine(std::int32_t line) override;
    bool IsJoystickForbidden() override;
    bool IsCutscenePlaying() override;
    // Puts the pivot `height` above the body and makes it the camera's target; a null body changes
    // nothing.
    void FollowWithCamera(const engine::Ref<engine::Transform>& body, float height) override;
    void BreakCameraFollow() override;
    void ChangeFlyState(bool isFly, bool isSmooth) override;
    bool IsCameraLocked() override;
    void SetCameraState(const std::string& state, bool isForceMove) override;
    // Empty while there is no camera control or no main camera.
    std::optional<Vector3> CameraForward() override;
    void BeginXpTran(const std::string& camera, int attachType) override;
    void EndXpTran() override;
    void SetFixedViewDistance(float distance) override;

private:
    // Below the body that the camera follows.
    engine::Ref<engine::Object> m_pivot;
};

}
