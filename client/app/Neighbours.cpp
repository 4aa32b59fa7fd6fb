#include "client/app/Neighbours.h"

#include "client/api/ClientApi.h"
#include "client/app/FigurePreloads.h"
#include "client/app/PlatformForCore.h"
#include "client/arena/stage/BatchFigures.h"
#include "client/characters/models/CharactersForCore.h"
#include "client/characters/models/SimpleAniFsmManager.h"
#include "client/config/ConfigForCore.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/entities/scene/WorldForCore.h"
#include "client/lua/host/LuaManager.h"
#include "client/net/login/NetworkForCore.h"
#include "client/platform/media/SoundManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/voice/DesktopVoice.h"
#include "client/quality/SystemSettingManager.h"
#include "client/resources/startup/ServersForCore.h"
#include "client/resources/typed/SceneSwitchHooks.h"
#include "client/resources/update/ResourcesForCore.h"
#include "client/resources/web/WebRequestorManager.h"
#include "client/ui/framework/panels/PanelsForCore.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/game/GameInterface.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "client/world/base/GameForWorld.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/CameraEffects.h"

namespace Ombrin {

namespace {

// What others do while one scene takes the place of another.
struct SceneSwitch : SceneSwitchHooks {
    void ShowScene(bool show) override {
        if (show)
            CameraControl::Tell<&CameraControl::ShowWorld>();
        else
            CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::Loading, true);
    }
    void ForgetScene() override { GameSceneManager::GetInstance().ForgetScene(); }
    void ShrinkEntityPools() override { EntityPoolManager::GetInstance().ShrinkEntityPool(); }
    bool IsCutscenePlaying() override { return GameSceneManager::s_CinemaPlaying; }
    void AttachCameraEffects() override {
        const CameraControl* const camera = CameraControl::Instance();
        if (camera && camera->mainCamera())
            SceneCameraEffect::EnableCameraEffect(camera->mainCamera()->GetTransform());
    }
    float MusicVolume() override { return SoundManager::GetInstance().GetVolume(ESoundType::ESound_Music); }
};

struct GameAroundWorld : GameForWorld {
    void ClearInterfaceScenes() override { OmbrinUISceneManager::GetInstance().ClearObj(); }
    void HideFacades(bool ofOthers, bool ofPlayer) override {
        SystemSettingManager::SetTmpDisablePlayerFacade(ofOthers);
        SystemSettingManager::SetTmpDisableUserFacade(ofPlayer);
    }
    void ShowInterface(bool show) override {
        if (RivexCamera::uiCamera)
            RivexCamera::uiCamera->SetEnabled(show);
    }
};

}

void InstallNeighbours() {
    Common::InstallConfigForCore();
    InstallNetworkForCore();
    // This installs itself.
    ZkSDKInterface::Instance();
    PlatformServices::Install(std::make_unique<PlatformForCore>());
    PortraitServices::Install(std::make_unique<PortraitsForCore>());
    VoiceService::Install(std::make_unique<DesktopVoice>());
    InstallWebForCore();
    InstallServersForCore();
    InstallResourcesForCore();
    CharacterServices::Install(std::make_unique<CharactersForCore>());
    PreloadOwners::Install(std::make_unique<FigurePreloads>());
    Common::SimpleAnimations::Install(std::make_unique<Common::SimpleAnimationsBySheet>());
    InstallEntities();
    WorldServices::Install(std::make_unique<WorldForCore>());
    SceneSwitchHooks::Install(std::make_unique<SceneSwitch>());
    GameForWorld::Install(std::make_unique<GameAroundWorld>());
    BakedFigures::Install(std::make_unique<Vortak::BatchFigures>());
    InstallPanelsForCore();
    InstallLoadingPanel();
    InstallGameInterface();
    Voltis::LuaManager::SetBinder(&AddClientToScripts);
}

}
