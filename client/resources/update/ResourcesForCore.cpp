#include "client/resources/update/ResourcesForCore.h"

#include "client/core/base/RootUtility.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/update/UpdateController.h"

namespace Ombrin {

namespace {

MiniClientManager& Mini() {
    return MiniClientManager::GetInstance();
}

}

void ResourcesForCore::StartUpdate() {
    UpdateController::instance().StartUpdate();
}

void ResourcesForCore::CheckNeedBackgroundUpdateApp() {
    UpdateController::instance().CheckNeedBackgroundUpdateApp();
}

std::int32_t ResourcesForCore::UpdatedResVersion() {
    return UpdateManager::GetInstance().resources().res_version();
}

std::string ResourcesForCore::ConfigFolder() {
    return ResourcePath::persistentConfPath();
}

bool ResourcesForCore::IsMiniClient() {
    return Mini().isMiniClient();
}

bool ResourcesForCore::IsUpdateDirectChosen() {
    return Mini().m_IsSelUpdateDirect;
}

void ResourcesForCore::TakeMiniClientSetting() {
    MiniClientResManager& settings = MiniClientResManager::GetInstance();
    MiniClientManager::s_IsCheckLocalSpace = settings.isCheckLocalSpace();
    MiniClientManager::s_NeedFreeSpaceSize = settings.needFreeSpaceSize();
    MiniClientManager::s_TryReDownloadCnt = settings.reDownloadCnt();
}

void ResourcesForCore::StartMiniUpdate() {
    Mini().StartupUpdate();
}

void ResourcesForCore::PauseMiniUpdate(bool pause) {
    Mini().PauseUpdate(pause);
}

void ResourcesForCore::ClearMiniClient() {
    Mini().Clear();
}

int ResourcesForCore::DownloadAllLevel() {
    return MiniClientResManager::GetInstance().download_all_lv();
}

bool ResourcesForCore::ForceDownloadAllRes(engine::Delegate<void(bool, const engine::ValueList&)> ended) {
    return Mini().ForceDownloadAllRes(std::move(ended));
}

void ResourcesForCore::ClearForceDownloadInfo() {
    Mini().ClearForceDownloadInfo();
}

bool ResourcesForCore::CheckLocalSpaceForDownload() {
    return !Mini().isMiniClient() || Mini().CheckLocalSpaceEnough(Mini().needDownloadSize(), true);
}

bool ResourcesForCore::CheckResExistByPath(const std::string& path, std::vector<std::string>& missing, bool checkDep) {
    return Mini().CheckResExistByPath(path, missing, checkDep);
}

void ResourcesForCore::RaiseResPriority(const std::vector<std::string>& paths) {
    Mini().RaiseResPriority(paths);
}

void ResourcesForCore::AskToReadManifestAgain(engine::Delegate<void()> again) {
    engine::StartTask(CoroutineManager::Instance(), ReadManifestWhenAsked(std::move(again)));
}

engine::Task ResourcesForCore::ReadManifestWhenAsked(engine::Delegate<void()> again) {
    const engine::Pending<bool> retry = AskToRetry(ESystemText_UpdateFailed);
    co_await retry;
    again();
}

}
