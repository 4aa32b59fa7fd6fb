/*
 * Passes requests from the core and the login on to the camera, scene, music, portal and input
 * managers. The class has no state of its own, so each call goes straight to the manager
 * concerned.
 */
#include "client/entities/scene/WorldForCore.h"

#include "client/entities/scene/GameSceneManager.h"
#include "client/resources/typed/SceneResManager.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/input/CustomManager.h"
#include "client/world/navigation/PortalManager.h"
#include "client/world/scene/SceneMusic.h"

namespace Ombrin {

void WorldForCore::HideWorld(EWorldHider reason, bool hide) {
    CameraControl::Tell<&CameraControl::HideWorld>(reason, hide);
}
void WorldForCore::ShowWorld() {
    CameraControl::Tell<&CameraControl::ShowWorld>();
}

void WorldForCore::LoadLoginScene(int sceneId, engine::Delegate<void()> ready, bool isReturnLogin) {
    GameSceneManager::GetInstance().LoadLoginScene(sceneId, std::move(ready), isReturnLogin);
}
void WorldForCore::ChangeSceneBgMusic(int audioId) {
    SceneMusic::Change(audioId);
}
void WorldForCore::PlayCurSceneBgMusic() {
    SceneMusic::Play();
}
void WorldForCore::InitPortals() {
    Portal::PortalManager::GetInstance().OnInit();
}
void WorldForCore::AddTouchDown(engine::Delegate<void(float x, float y)> touched) {
    // The input event carries a Vector3 while the callback takes two floats, so the closure drops
    // the third coordinate. It owns the moved callback, which therefore outlives this call.
    const auto tell = [touched = std::move(touched)](engine::Vector3 place) { touched(place.x, place.y); };
    CustomManager::GetInstance().touches().OnTouchDownEvent.Add(engine::Delegate<void(engine::Vector3)>(tell));
}
float WorldForCore::LoadingProgress() {
    return Common::Resource::SceneResManager::GetInstance().cur_progress();
}

}
