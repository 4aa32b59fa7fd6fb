#include "client/resources/update/UpdateController.h"

#include "client/config/SettingMgr.h"
#include "client/core/base/RootUtility.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/UpdateFlow.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/SystemTexts.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"

namespace Ombrin {

using engine::Bind;

namespace {

void SetProgress(float progress) {
    LoadingServices::Get().SetLoadingProgress(progress);
}

// Of the newest application; 0 when this one is as new.
std::int32_t NewerVersion() {
    const std::int32_t latest = UpdateManager::GetInstance().application().real_latest_version();
    return latest > AppVersionInt() ? latest : 0;
}

struct FlowForMiniClient : UpdateFlow {
    void StoreResVersion() override { UpdateController::instance().StoreResVersion(); }
    bool IsInitFileList() override { return UpdateController::instance().isInitFileList(); }
    void ShowMiniError() override { ShowUIInfo(EUpdate_MiniError, {.onFirst = Bind<&QuitGame>()}); }
    void ForceDownloadRes(const FileList::Entries& list, engine::Delegate<void(int)> ended) override {
        UpdateController::instance().ForceDownloadRes(list, std::move(ended));
    }
    FileList::Entries GetLeftUpdateResList() override { return UpdateController::instance().GetLeftUpdateResList(); }
};

}

UpdateController& UpdateController::instance() {
    if (!s_Instance)
        UpdateFlow::Install(std::make_unique<FlowForMiniClient>());
    return RootUtility::Only(s_Instance);
}

void UpdateController::StartUpdate() {
    StartUpLogUtil::AddTavoLog("n20001");
    SetProgress(1);
    engine::MakeFolder(ResourcePath::persistentBundlePath());
    if (engine::FileExists(LocalFileListPath()) && ClientVersion::IsInstalled())
        CheckUpdate();
    else
        Get(m_installController).StartInstall(Bind<&UpdateController::CheckUpdate>(this));
}

void UpdateController::CheckUpdate() {
    SetProgress(0);
    UpdateManager::GetInstance().RequestAppUpdateInfo(Bind<&UpdateController::CheckNeedUpdateEnd>(this));
}

void UpdateController::CheckNeedUpdateEnd(EAppUpdateType type, std::int32_t latestVersion, std::int32_t size) {
    SetProgress(0.2f);
    if (type != EAppUpdateType::EAppUpdate_Force && CheckEnableInstallLocalApp(latestVersion))
        return;
    if (type != EAppUpdateType::EAppUpdate_Force && type != EAppUpdateType::EAppUpdate_Recommend)
        return CheckResVersion();
    m_offer = Bind(this, [this, type, latestVersion, size] {
        const bool isForced = type == EAppUpdateType::EAppUpdate_Force;
        UpdateArguments offer{
            .number = latestVersion, .appSize = size, .onFirst = Bind<&UpdateController::OnUpdateApp>(this)};
        if (isForced)
            offer.onSecond = Bind<&QuitGame>();
        else
            offer.onSecond = Bind<&UpdateController::CheckResVersion>(this);
        ShowUIInfo(isForced ? EUpdate_ForceUpdate : EUpdate_RecommendUpdate, offer);
    });
    m_offer();
}

bool UpdateController::CheckEnableInstallLocalApp(std::int32_t latestVersion) {
    const auto& reply = UpdateManager::GetInstance().application();
    const std::int32_t version = NewerVersion();
    if (!reply.enable_update_app())
        return false;
    if (version == 0)
        engine::DeleteFolder(ResourcePath::persistentDataPath() + "/App");
    if (version == 0 || version < latestVersion ||
        !UpdateAppController::CheckEnableInstallLatestApp(reply.real_latest_client_url(), version, true))
        return false;
    ShowUIInfo(EUpdate_RecommendInstall, {.number = version,
                                          .onFirst = Bind<&UpdateController::OnInstallApp>(this),
                                          .onSecond = Bind<&UpdateController::CheckResVersion>(this)});
    return true;
}

void UpdateController::OnUpdateApp() {
    if (!UpdateManager::GetInstance().application().copy_res())
        return OpenUpdateURL();
    ShowUIInfo(EUpdate_Install);
    Get(m_installController).CopyStreamingFileToLocal(Bind<&UpdateController::OpenUpdateURL>(this));
}

void UpdateController::OpenUpdateURL() {
    const std::string& url = UpdateManager::GetInstance().application().client_url();
    engine::LogInfo("OpenUpdateURL : {0}", engine::WithoutSecrets(url));
    // Whoever comes back from the browser finds the offer again.
    if (!Get(m_updateAppController).OpenUpdateURL(url))
        m_offer();
}

void UpdateController::OnInstallApp() {
    ShowUIInfo(EUpdate_Install);
    Get(m_installController).CopyStreamingFileToLocal(Bind<&UpdateController::StartInstallLocalApp>(this));
}

void UpdateController::StartInstallLocalApp() {
    const std::string path =
        UpdateAppController::LocalAppFilePath(UpdateManager::GetInstance().application().real_latest_client_url());
    engine::LogInfo("StartInstallLocalApp localFilePath = {0}", path);
    Get(m_updateAppController).Install(path);
}

void UpdateController::CheckNeedBackgroundUpdateApp() {
    const auto& reply = UpdateManager::GetInstance().application();
    if (!reply.enable_update_app())
        return;
    engine::LogInfo("CheckNeedBackgroundUpdateApp latestVersion = {0} size = {1}", reply.real_latest_version(),
                    reply.real_latest_update_size());
    const std::string& url = reply.real_latest_client_url();
    if (NewerVersion() == 0 || UpdateAppController::CheckEnableInstallLatestApp(url, NewerVersion(), false))
        return;
    const auto& settings = Common::SettingMgr::GetInstance();
    UpdateAppController::s_MaxReadStreamSize = settings.updateAppReadStreamSize();
    UpdateAppController::s_NeedExtraSpaceSize = settings.updateAppNeedFreeSpaceSize();
    UpdateAppController::s_TryRequestHttpMaxCnt = settings.updateAppRetryTimes();
    Get(m_updateAppController)
        .StaBackgroundUpdateApp(url, reply.real_latest_update_size(),
                                Bind<&UpdateController::BackgroundUpdateAppComplete>(this));
}

void UpdateController::BackgroundUpdateAppComplete() {
    m_updateAppController->Destroy();
    m_updateAppController = nullptr;
    engine::LogInfo("BackgroundUpdateAppComplete !!!!!!!!");
}

void UpdateController::ForceDownloadRes(FileList::Entries downloadList,
                                        engine::Delegate<void(int)> onUpdateResComplete) {
    StartUpLogUtil::AddLog("UpdateControllerForceDownloadRes");
    Get(m_updateResController).ForceDownloadRes(std::move(downloadList), std::move(onUpdateResComplete));
}

FileList::Entries UpdateController::GetLeftUpdateResList() {
    return m_updateResController ? m_updateResController->GetLeftDownloadList() : FileList::Entries();
}

}
