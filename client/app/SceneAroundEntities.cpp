/*
 * Answers what the entities ask about the scene and carries out what they want from it and its
 * camera. Scene questions go to GameSceneManager at each call and nothing is cached, so the
 * answers follow the current scene. Camera requests go to CameraControl, which may be absent:
 * commands then do nothing, and queries give false or an empty value. The one thing kept here is
 * the pivot that the camera is made to follow.
 */
#include "client/app/SceneAroundEntities.h"

#include "client/world/camera/CameraControl.h"
#include "client/world/scene/GameSceneManager.h"
#include "client/world/scene/SwitchLineManager.h"

namespace Ombrin {

using engine::Vector3;

namespace {

GameSceneManager& Scene() {
    return GameSceneManager::GetInstance();
}

}

bool SceneAroundEntities::IsLoading() {
    return Scene().isLoadingState();
}
int SceneAroundEntities::SceneType() {
    return Scene().curSceneType();
}
int SceneAroundEntities::MapType() {
    return Scene().cur_map_type();
}
float SceneAroundEntities::ShowDistance() {
    return Scene().show_distance();
}
float SceneAroundEntities::DeltaDistance() {
    return Scene().delta_distance();
}
float SceneAroundEntities::FlyHeightMax() {
    return Scene().flyHeightMax();
}
float SceneAroundEntities::FlyHeightMin() {
    return Scene().flyHeightMin();
}
bool SceneAroundEntities::IsSwimming() {
    return Scene().is_swim();
}

SceneFightRules SceneAroundEntities::FightRules() {
    // A snapshot returned by value: later changes of the scene's rules do not reach a copy that a
    // caller has kept. Two of the rules are statics of GameSceneManager rather than members of its
    // instance.
    SceneFightRules rules;
    rules.hangupType = Scene().hangupType();
    rules.targetSortId = Scene().target_sort_id();
    rules.forbidsSkills = Scene().forbid_all_skill();
    rules.forbidsPetSkills = Scene().forbid_use_pet_skill();
    rules.forbidsXp = GameSceneManager::s_forbid_use_xp;
    rules.closesAutoFight = GameSceneManager::s_close_auto;
    rules.allowsGathering = Scene().can_auto_gather();
    rules.enablesFightBack = Scene().enable_fight_back();
    return rules;
}

void SceneAroundEntities::SetUserPosition(Vector3 position) {
    Scene().SetUserPosition(position);
}

void SceneAroundEntities::LoadScene(std::int32_t sceneId, Vector3 position, Vector3 lastPosition) {
    Scene().LoadScene(sceneId, position, lastPosition);
}

void SceneAroundEntities::SetCurrentLine(std::int32_t line) {
    SwitchLineManager::GetInstance().SetCurrentLine(line);
}

bool SceneAroundEntities::IsJoystickForbidden() {
    return Scene().is_forbid_joystick_move();
}
bool SceneAroundEntities::IsCutscenePlaying() {
    // A static flag, so this asks nothing of the scene manager's instance.
    return GameSceneManager::s_CinemaPlaying;
}

void SceneAroundEntities::FollowWithCamera(const engine::Ref<engine::Transform>& body, float height) {
    // Without a body the pivot and the camera's present target stay as they are; BreakCameraFollow
    // is the call that ends the following.
    if (!body)
        return;
    // One pivot serves all bodies in turn. It is made when there is none, and otherwise only moved
    // from the former body to the new one.
    if (!m_pivot)
        m_pivot = engine::Object::Create("pivot");
    m_pivot->GetTransform().SetParent(body.Get(), engine::Keep::LocalPlace);
    // Relative to its new parent, the pivot has no turn of its own and sits `height` above the
    // body's origin: a height of 1.5 gives the local place (0, 1.5, 0). The camera thus aims at
    // that point instead of at the origin.
    m_pivot->GetTransform().SetLocalPlace({0, height, 0}, engine::NoRotation);
    // The pivot is placed even when there is no camera. One that appears later gets no target from
    // this call, so the following has to be asked for again.
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetTarget(m_pivot->GetTransform());
}

void SceneAroundEntities::BreakCameraFollow() {
    if (CameraControl* const camera = CameraControl::Instance())
        camera->BreakCameraFollow();
}

void SceneAroundEntities::ChangeFlyState(bool isFly, bool isSmooth) {
    if (CameraControl* const camera = CameraControl::Instance())
        camera->ChangeFlyState(isFly, isSmooth);
}

bool SceneAroundEntities::IsCameraLocked() {
    const CameraControl* const camera = CameraControl::Instance();
    return camera && camera->isLockCamera();
}

void SceneAroundEntities::SetCameraState(const std::string& state, bool isForceMove) {
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetCameraState(state, isForceMove);
}

std::optional<Vector3> SceneAroundEntities::CameraForward() {
    const CameraControl* const camera = CameraControl::Instance();
    // Both the control and its main camera can be absent. The result is then empty rather than
    // some default direction, so callers must check it before they use the vector.
    if (!camera || !camera->mainCamera())
        return {};
    return camera->mainCamera()->GetTransform().Forward();
}

void SceneAroundEntities::BeginXpTran(const std::string& name, int attachType) {
    if (CameraControl* const camera = CameraControl::Instance())
        camera->BeginXpTran(name, attachType);
}

void SceneAroundEntities::EndXpTran() {
    if (CameraControl* const camera = CameraControl::Instance())
        camera->EndXpTran();
}

void SceneAroundEntities::SetFixedViewDistance(float distance) {
    if (CameraControl* const camera = CameraControl::Instance())
        camera->SetFixedViewDistance(distance);
}

}
