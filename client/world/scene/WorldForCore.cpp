#include "client/world/scene/WorldForCore.h"

#include "client/core/neighbours/WorldServices.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/input/CustomManager.h"
#include "client/world/navigation/PortalManager.h"
#include "client/world/scene/SceneMusic.h"

namespace Ombrin {

namespace {

struct WorldForCore : WorldServices {
    void HideWorld(EWorldHider reason, bool hide) override {
        CameraControl::Tell<&CameraControl::HideWorld>(reason, hide);
    }
    void ShowWorld() override { CameraControl::Tell<&CameraControl::ShowWorld>(); }
    void PlayCurSceneBgMusic() override { SceneMusic::Play(); }
    void InitPortals() override { Portal::PortalManager::GetInstance().OnInit(); }
    void AddTouchDown(engine::Delegate<void(float x, float y)> touched) override {
        const auto tell = [touched = std::move(touched)](engine::Vector3 place) { touched(place.x, place.y); };
        CustomManager::GetInstance().touches().OnTouchDownEvent.Add(engine::Delegate<void(engine::Vector3)>(tell));
    }
};

}

void InstallWorldForCore() {
    WorldServices::Install(std::make_unique<WorldForCore>());
}

}
