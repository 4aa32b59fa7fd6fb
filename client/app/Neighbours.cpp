/*
 * Connects parts of the client that call each other through interfaces with the code that does the
 * work. The structs here answer such calls by passing them to the managers of scenes, sound,
 * camera, portraits and settings; they keep no state of their own. InstallNeighbours hands them
 * over together with the services that other modules bring, and has to run before the first of
 * these services is used.
 */
#include "client/app/Neighbours.h"

#include "client/api/ClientApi.h"
#include "client/app/FigurePreloads.h"
#include "client/arena/stage/BatchFigures.h"
#include "client/characters/models/CharactersForCore.h"
#include "client/characters/models/SimpleAniFsmManager.h"
#include "client/config/ConfigForCore.h"
#include "client/core/neighbours/PortraitServices.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/lua/host/LuaManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/manager/NetworkForCore.h"
#include "client/platform/media/SoundManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/share/CustomHeadManager.h"
#include "client/platform/voice/DesktopVoice.h"
#include "client/quality/SystemSettingManager.h"
#include "client/resources/startup/ServersForCore.h"
#include "client/resources/typed/SceneSwitchHooks.h"
#include "client/resources/web/WebRequestorManager.h"
#include "client/ui/framework/panels/PanelsForCore.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/game/GameInterface.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "client/world/base/GameForWorld.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/CameraEffects.h"
#include "client/world/scene/WorldForCore.h"

namespace Ombrin {

namespace {

// What others do while one scene takes the place of another.
struct SceneSwitch : SceneSwitchHooks {
    void ShowScene(bool show) override {
        // Hiding names its reason, the loading, while showing needs none.
        if (show)
            CameraControl::Tell<&CameraControl::ShowWorld>();
        else
            CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::Loading, true);
    }
    void ForgetScene() override { GameSceneManager::GetInstance().ForgetScene(); }
    void ShrinkEntityPools() override { EntityPoolManager::GetInstance().ShrinkEntityPool(); }
    bool IsCutscenePlaying() override { return GameSceneManager::s_CinemaPlaying; }
    void AttachCameraEffects() override {
        // Either the control or its main camera may be missing while scenes change; then no
        // effects are attached.
        const CameraControl* const camera = CameraControl::Instance();
        if (camera && camera->mainCamera())
            SceneCameraEffect::EnableCameraEffect(camera->mainCamera()->GetTransform());
    }
    float MusicVolume() override { return SoundManager::GetInstance().GetVolume(ESoundType::ESound_Music); }
};

struct Portraits : PortraitServices {
    // Fetched on each call and not stored, so that installing this struct does not yet need the
    // manager.
    static CustomHeadManager& Heads() { return CustomHeadManager::GetInstance(); }

    void LoadCustomHead(std::int32_t roleId, const std::string& portraitId, const Loaded& loaded) override {
        Heads().LoadCustomHead(roleId, portraitId, loaded);
    }
    // Nothing is counted here: the role and portrait go on unchanged, so a caller must cut with
    // the same pair that it added.
    void AddRefCount(std::int32_t roleId, const std::string& portraitId) override {
        Heads().AddRefCount(roleId, portraitId);
    }
    void CutRefCount(std::int32_t roleId, const std::string& portraitId) override {
        Heads().CutRefCount(roleId, portraitId);
    }
};

struct GameAroundWorld : GameForWorld {
    void ClearInterfaceScenes() override { OmbrinUISceneManager::GetInstance().ClearObj(); }
    // The two flags go to separate switches: true and false pass true for the facades of other
    // players and false for the user's own.
    void HideFacades(bool ofOthers, bool ofPlayer) override {
        SystemSettingManager::SetTmpDisablePlayerFacade(ofOthers);
        SystemSettingManager::SetTmpDisableUserFacade(ofPlayer);
    }
    void ShowInterface(bool show) override {
        // Without an interface camera there is nothing to switch, and the call is not remembered
        // for a camera that comes later.
        if (RivexCamera::uiCamera)
            RivexCamera::uiCamera->SetEnabled(show);
    }
    // The reason is fixed, as the world asks for this when the loading of a scene has taken too
    // long.
    void ReturnToLogin() override { LoginManager::GetInstance().Return2Login(ReturnReason::SceneLoadingTimeout); }
};

}

// The services given as unique_ptrs pass into the ownership of whoever they are installed with;
// nothing here keeps a reference to them.
void InstallNeighbours() {
    Common::InstallConfigForCore();
    InstallNetworkForCore();
    // This installs itself.
    ZkSDKInterface::Instance();
    PortraitServices::Install(std::make_unique<Portraits>());
    VoiceService::Install(std::make_unique<DesktopVoice>());
    InstallWebForCore();
    InstallServersForCore();
    CharacterServices::Install(std::make_unique<CharactersForCore>());
    PreloadOwners::Install(std::make_unique<FigurePreloads>());
    Common::SimpleAnimations::Install(std::make_unique<Common::SimpleAnimationsBySheet>());
    InstallEntities();
    InstallWorldForCore();
    SceneSwitchHooks::Install(std::make_unique<SceneSwitch>());
    GameForWorld::Install(std::make_unique<GameAroundWorld>());
    BakedFigures::Install(std::make_unique<Vortak::BatchFigures>());
    InstallPanelsForCore();
    InstallLoadingPanel();
    InstallGameInterface();
    // Hands over the function without calling it, so the client's classes are bound when
    // LuaManager calls for it and not during this installation.
    Voltis::LuaManager::SetBinder(&AddClientToScripts);
}

}
