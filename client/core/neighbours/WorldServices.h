#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

class WorldServices : public Neighbour<WorldServices> {
public:
    // The game camera. Without one these do nothing.
    virtual void SetCameraActive(bool /*active*/) {}
    virtual void InitDummyCamera() {}
    virtual void ClearCameraTarget() {}
    virtual void SetCameraShadows(bool /*enabled*/) {}
    virtual void ChangeCameraState(const std::string& /*state*/, bool /*isSmooth*/) {}
    virtual void LoadCameraState() {}
    virtual void LoadCaustics() {}
    // Distances for the levels of detail are measured from the game camera.
    virtual void UseCameraForDetailLevels() {}

    // Calls back once the scene is ready. An unknown scene shows message 80018 and never calls back.
    virtual void LoadLoginScene(int /*sceneId*/, engine::Delegate<void()> /*ready*/, bool /*isReturnLogin*/) {}
    // The next scene entry is the first one after a login.
    virtual void MarkFirstEnter() {}
    virtual void SelectRoleBackground(int /*index*/) {}
    virtual void SelectCreationBackground(int /*occupation*/) {}

    virtual void InitPortals() {}
    virtual void InitDialogs() {}
    virtual void InitCinemas() {}
    virtual void RegisterFlyMessages() {}
    // The joystick tells where it was touched.
    virtual void AddTouchDown(engine::Delegate<void(float x, float y)>) {}

    virtual void ShowGameWindows() {}
    virtual void FlashTaskWindow() {}
};

}
