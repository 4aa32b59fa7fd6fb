/*
 * Decides whether a change to a scene has to wait for packages that a mini client lacks, and
 * follows a forced download to its end. ShowMiniDownloadUI works out what the scene needs and
 * either tells the player what is missing or hands over to ForceDownload. Completion comes back
 * through OnMiniResUpdateComplete, which loads the scene or, on failure, puts the player back at
 * his last position. The state of the wait lies in m_download, which EndDownload resets.
 */
#include "client/config/SheetCfgManager.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/update/UpdateSteps.h"
#include "engine/device/Device.h"
#include "schema/config/scene.pb.h"

// A scene whose packages are not on the device yet: the player waits for them, or stays where he is.
namespace Ombrin {

namespace {

void TellMissing(std::int64_t size) {
    const bool isLocal = engine::Device::Network() == engine::Reachability::LocalNetwork;
    CallLuaMethodManager::ShowMiniClientSceneResTips(MiniClientManager::GetInstance().IsPauseUpdate() ? 1 : 0,
                                                     isLocal ? 1 : 0, static_cast<std::uint32_t>(size));
}

}

// True means that packages are missing and the player has been told or asked; false means that
// nothing here holds up the scene.
bool GameSceneManager::ShowMiniDownloadUI(std::int32_t id, bool realChangeScene, bool raisePrority) {
    MiniClientManager& client = MiniClientManager::GetInstance();
    if (!client.isMiniClient())
        return false;
    // This comes before the checks below, so a real change drops the earlier wait even if the new
    // scene turns out to need no download.
    if (realChangeScene)
        EndDownload();
    const auto* const scene = Common::FindSheet<Common::Config::CfgSceneSheet>(id);
    if (!scene || !scene->has_client() || scene->client().scene_res() == m_curSceneRes)
        return false;
    std::vector<std::string> missing;
    const auto needed =
        Common::Resource::ResourceProcessor::GetInstance().GetSceneDependencies(scene->client().scene_res());
    if (client.CheckAllResExistByPaths(needed, missing))
        return false;
    if (realChangeScene && MiniClientManager::s_ForceDownloadSceneRes)
        return ForceDownload(id, missing);
    if (realChangeScene || raisePrority)
        client.RaiseResPriority(missing);
    TellMissing(client.GetMiniBundleSizeByPaths(missing));
    return true;
}

bool GameSceneManager::ForceDownload(std::int32_t id, const std::vector<std::string>& missing) {
    MiniClientManager& client = MiniClientManager::GetInstance();
    FileList::Entries packages;
    const std::int64_t size = client.GetMiniBundleSizeByPaths(missing, &packages);
    // Without a package to fetch there is nothing to wait for, so the answer is the same as when
    // nothing is missing.
    if (packages.empty())
        return false;
    if (!client.CheckLocalSpaceEnough(size, true)) {
        ShowUIInfo(EUpdate_MiniSpaceNotEnough,
                   {.onFirst = engine::Bind<&GameSceneManager::OnMiniContinueChangeScene>(this),
                    .onSecond = engine::Bind<&QuitGame>()});
        // True although no download has started: the dialog's first choice puts the player back,
        // its second quits.
        return true;
    }
    client.SetForceDownloadInfo(std::move(packages), size, MiniClientResManager::GetInstance().miniDownloadSceneTip());
    client.ForceDownloadRes(missing);
    const auto finished = [this, id](bool isSuccess, const engine::ValueList&) {
        OnMiniResUpdateComplete(id, isSuccess);
    };
    // The registration is kept so that EndDownload can take back the callback, which captures this
    // object.
    m_download.registration = client.RegisterResUpdateDel(missing, engine::Bind(this, finished));
    TellMissing(size);
    return true;
}

void GameSceneManager::OnMiniResUpdateComplete(std::int32_t id, bool isSuccess) {
    if (id != m_download.scene)
        return;
    // The callback has come, so -1 keeps EndDownload from unregistering it on the failure path.
    m_download.registration = -1;
    MiniClientManager::GetInstance().ClearForceDownloadInfo();
    LoadingServices::Get().SetLoadingText({});
    if (isSuccess) {
        LoadSceneDirect(id);
        return;
    }
    CallLuaMethodManager::OnMiniSceneResDownloadFail();
    OnMiniContinueChangeScene();
}

void GameSceneManager::OnMiniContinueChangeScene() {
    // Copied first, since EndDownload resets m_download and the position with it.
    const Vector3 lastPosition = m_download.lastPosition;
    EndDownload();
    StayInScene(lastPosition);
}

void GameSceneManager::EndDownload() {
    // m_download is already reset when the calls below run; they read only the copy.
    const Download ended = std::exchange(m_download, {});
    if (ended.hasScreen && m_switch.stage != Stage::Loading)
        LoadingServices::Get().CloseLoadingPanel(false);
    if (ended.registration >= 0)
        MiniClientManager::GetInstance().UnRegisterResUpdateDel(ended.registration);
    MiniClientManager::GetInstance().ClearForceDownloadInfo();
}

}
