/*
 * Implements WorldServices by passing its calls on to the camera and the scene's music, so that
 * callers need only the interface.
 */
#include "client/world/scene/WorldForCore.h"

#include "client/core/neighbours/WorldServices.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/scene/SceneMusic.h"

namespace Ombrin {

namespace {

struct WorldForCore : WorldServices {
    void HideWorld(EWorldHider reason, bool hide) override {
        CameraControl::Tell<&CameraControl::HideWorld>(reason, hide);
    }
    void ShowWorld() override { CameraControl::Tell<&CameraControl::ShowWorld>(); }
    void PlayCurSceneBgMusic() override { SceneMusic::Play(); }
};

}

void InstallWorldForCore() {
    // Ownership goes to WorldServices; calls reach the camera and music only after this.
    WorldServices::Install(std::make_unique<WorldForCore>());
}

}
