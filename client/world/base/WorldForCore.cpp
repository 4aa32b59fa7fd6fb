/*
 * Passes requests of the core on to camera, scenes, portals and touch input, which it reaches
 * through their own access points. Nearly every method is a single call with its arguments
 * unchanged; only AddTouchDown adapts what it passes.
 */
#include "client/world/base/WorldForCore.h"

#include "client/world/camera/CameraControl.h"
#include "client/world/input/CustomManager.h"
#include "client/world/navigation/PortalManager.h"
#include "client/world/scene/GameSceneManager.h"
#include "client/world/scene/RoleBackgrounds.h"

namespace Ombrin {

namespace {

GameSceneManager& Scene() {
    return GameSceneManager::GetInstance();
}

}

void WorldForCore::ClearCameraTarget() {
    CameraControl::Tell<&CameraControl::SetTarget>(engine::Ref<engine::Transform>());
}
void WorldForCore::HideWorld(EWorldHider reason, bool hide) {
    CameraControl::Tell<&CameraControl::HideWorld>(reason, hide);
}
void WorldForCore::ShowWorld() {
    CameraControl::Tell<&CameraControl::ShowWorld>();
}

void WorldForCore::LoadLoginScene(int sceneId, engine::Delegate<void()> ready, bool isReturnLogin) {
    Scene().LoadLoginScene(sceneId, std::move(ready), isReturnLogin);
}
void WorldForCore::MarkFirstEnter() {
    // The flag is static, so setting it needs no instance of the scene manager.
    GameSceneManager::s_firstEnter = true;
}
void WorldForCore::SelectRoleBackground(int index) {
    SelectBgObj::SelectBg(index);
}
void WorldForCore::ChangeSceneBgMusic(int audioId) {
    Scene().ChangeSceneBgMusic(audioId);
}
void WorldForCore::PlayCurSceneBgMusic() {
    Scene().PlayCurSceneBgMusic();
}
void WorldForCore::InitPortals() {
    Portal::PortalManager::GetInstance().OnInit();
}
void WorldForCore::AddTouchDown(engine::Delegate<void(float x, float y)> touched) {
    // The event reports a Vector3 while the core wants two numbers, so this wrapper drops z: (120,
    // 300, 0) arrives as 120 and 300. It owns the callback, which therefore lives on after this
    // method returns.
    const auto tell = [touched = std::move(touched)](engine::Vector3 place) { touched(place.x, place.y); };
    CustomManager::GetInstance().touches().OnTouchDownEvent.Add(engine::Delegate<void(engine::Vector3)>(tell));
}
float WorldForCore::LoadingProgress() {
    return Scene().progress();
}
bool WorldForCore::IsDynamicLoading() {
    return Scene().isDynamicLoading();
}

}
