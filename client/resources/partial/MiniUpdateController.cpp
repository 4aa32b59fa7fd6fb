#include "client/resources/partial/MiniUpdateController.h"

#include "client/core/base/RootUtility.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/android/PluginTool.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/filelist/PackageDownload.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/UpdateFlow.h"
#include "engine/device/Device.h"
#include "engine/frame/Clock.h"
#include "engine/object/Object.h"

namespace Ombrin {

using engine::Clock;

namespace {

constexpr double PauseAfterFailure = 1;
constexpr double StallTimeout = 30;
constexpr int MostDamagedCopies = 3;
constexpr const char* Collector = "background.xj";

// Asking again in this run would not help.
bool IsRefusal(const engine::WebResult& result) {
    constexpr int Final[] = {304, 401, 404, 500};
    return result.failure == engine::WebFailure::Address ||
           std::find(std::begin(Final), std::end(Final), result.status) != std::end(Final);
}

void TellNoSpace(int isRefusedResume) {
    CallLuaMethodManager::MiniClientLocalSpaceNotEnough(isRefusedResume);
}

}

MiniUpdateController& MiniUpdateController::instance() {
    return RootUtility::Only(s_Instance);
}

void MiniUpdateController::Init(const std::string& resUrl, const std::string& standbyResUrl) {
    m_ResUpdateUrl = resUrl;
    m_StandbyResUpdateUrl = standbyResUrl;
    CheckLocalSpaceEnough(0, true);
}

void MiniUpdateController::Clear() {
    m_Call = {};
    m_CurDownloadBundle.clear();
    m_DownloadList.Assign({});
    m_PriorityList.clear();
    m_ForceDownloadList.clear();
    m_RefusedToTell.clear();
    m_OnMiniUpdateComplete = nullptr;
    m_TotalDownloadSize = 0;
    m_IsMiniClientReady = false;
}

void MiniUpdateController::RemoveMiniUpdateRes(FileList::Entries& downloadList) {
    engine::LogInfo("MiniClient RemoveMiniUpdateRes!");
    std::set<std::string> left;
    std::erase_if(downloadList, [&](const BundleInfo& info) {
        const bool isBoth = m_DownloadList.Find(info.bundleName) != nullptr;
        if (isBoth)
            left.insert(info.bundleName);
        return isBoth;
    });
    for (const BundleInfo& info : m_DownloadList.Entries()) {
        if (!left.contains(info.bundleName))
            m_DownloadList.Remove(info.bundleName);
    }
    if (m_DownloadList.IsEmpty())
        MiniClientManager::GetInstance().SetMiniClientState(false);
}

void MiniUpdateController::StartupUpdate() {
    m_StartupUpdate = true;
    // The update has changed it. What arrived after that is not on the disk yet.
    if (m_TmpDownloadedCount == 0)
        m_LocalFileList.reset();
    // Not once the player plays: reading a long one takes longer than a frame has.
    localFileList();
}

bool MiniUpdateController::PauseUpdate(bool pause) {
    if (!m_IsMiniClientReady)
        return false;
    if (!pause && !CheckLocalSpaceEnough(needDownloadSize(), false)) {
        TellNoSpace(1);
        return false;
    }
    m_IsPauseUpdate = pause;
    return true;
}

bool MiniUpdateController::ForceDownloadAllRes(ResUpdateComplete callback) {
    if (!PauseUpdate(false))
        return false;
    m_OnMiniUpdateComplete = std::move(callback);
    // Also when it has ended, with packages that the server refuses: then the callback hears that.
    m_StartupUpdate = true;
    return true;
}

FileList::Entries MiniUpdateController::HandOver() {
    m_IsPauseUpdate = true;
    m_IsMiniClientReady = false;
    m_Call = {};
    m_CurDownloadBundle.clear();
    WriteFileListInfo();
    m_LocalFileList.reset();
    return m_DownloadList.Entries();
}

void MiniUpdateController::TakeBack(FileList::Entries left) {
    const FileList::Entries before = m_DownloadList.Entries();
    m_DownloadList.Assign(std::move(left));
    m_IsMiniClientReady = true;
    // It may have ended before, with packages that the server refused then.
    m_StartupUpdate = true;
    for (const BundleInfo& info : before) {
        if (!m_DownloadList.Find(info.bundleName))
            MiniUpdateDelegate::GetInstance().OnResDownloaded(info.bundleName, true);
    }
}

MiniUpdateController::ForcedPackages::iterator MiniUpdateController::FindForced(const std::string& bundleName) {
    return std::find_if(m_ForceDownloadList.begin(), m_ForceDownloadList.end(),
                        [&](const MiniBundleInfo& forced) { return forced.name == bundleName; });
}

void MiniUpdateController::RemoveForced(const std::string& bundleName) {
    const auto place = FindForced(bundleName);
    if (place != m_ForceDownloadList.end())
        m_ForceDownloadList.erase(place);
}

void MiniUpdateController::ForceDownloadRes(const std::string& bundleName) {
    if (!m_DownloadList.Find(bundleName)) {
        engine::LogInfo("ForceDownloadRes bundle null bundleName:{0}", bundleName);
        return;
    }
    RemoveForced(bundleName);
    m_ForceDownloadList.push_front({bundleName});
    std::erase(m_PriorityList, bundleName);
}

void MiniUpdateController::RaiseResPriority(const std::string& bundleName) {
    if (!m_DownloadList.Find(bundleName)) {
        engine::LogInfo("RaiseResPriority bundle null bundleName:{0}", bundleName);
    } else if (FindForced(bundleName) != m_ForceDownloadList.end()) {
        engine::LogInfo("RaiseResPriority bundle return in force:{0}", bundleName);
    } else {
        std::erase(m_PriorityList, bundleName);
        m_PriorityList.push_front(bundleName);
    }
}

std::int64_t MiniUpdateController::RegisterResUpdateDel(const std::vector<std::string>& resPathList,
                                                        ResUpdateComplete callback, engine::ValueList args) {
    std::vector<std::string> missing;
    for (const std::string& path : resPathList) {
        if (!m_DownloadList.Find(path) || std::find(missing.begin(), missing.end(), path) != missing.end())
            continue;
        missing.push_back(path);
        if (m_DownloadList.IsRefused(path))
            m_RefusedToTell.push_back(path);
    }
    return MiniUpdateDelegate::GetInstance().AddResUpdateDelegate(std::move(missing), std::move(callback),
                                                                  std::move(args));
}

bool MiniUpdateController::IsMiniBundleDownloaded(const BundleInfo& info, std::int64_t& size) const {
    const bool isMissing = m_DownloadList.Find(info.bundleName) != nullptr;
    size = info.size;
    if (isMissing)
        size = info.bundleName == m_CurDownloadBundle ? std::min<std::int64_t>(curDownloadBundleSize(), size) : 0;
    return !isMissing;
}

bool MiniUpdateController::CheckLocalSpaceEnough(std::int64_t size, bool resetSize) {
    if (resetSize) {
        const std::int64_t free = PluginTool::instance().GetInstallAssetsSDCardSize();
        m_LocalSDCardSize = free > 0 ? free : INT64_MAX;
    }
    return !MiniClientManager::s_IsCheckLocalSpace ||
           m_LocalSDCardSize >= std::max<std::int64_t>(size, 0) + MiniClientManager::s_NeedFreeSpaceSize;
}

void MiniUpdateController::PauseWithoutSpace(bool resetSize) {
    if (CheckLocalSpaceEnough(needDownloadSize(), resetSize))
        return;
    TellNoSpace(0);
    m_IsPauseUpdate = true;
}

void MiniUpdateController::EachFrame() {
    TellRefused();
    if (!m_IsMiniClientReady || !m_StartupUpdate)
        return;
    CheckNetwork();
    m_Pace->Update();
    if (m_Call && m_Call.IsDone()) {
        const engine::WebCall call = std::exchange(m_Call, {});
        OnDownloaded(call.Result());
    } else if (IsOver()) {
        return End();
    }
    // Those who were told may have stopped it.
    if (m_IsMiniClientReady && !m_Call && Clock::UnscaledTime() >= m_NextStart)
        StartNext();
}

void MiniUpdateController::TellRefused() {
    for (const std::string& bundleName : std::exchange(m_RefusedToTell, {}))
        MiniUpdateDelegate::GetInstance().OnResDownloaded(bundleName, false);
}

void MiniUpdateController::CheckNetwork() {
    if (m_UpdateFrame++ < s_CheckNetInterval)
        return;
    m_UpdateFrame = 0;
    const int state = static_cast<int>(engine::Device::Network());
    if (std::exchange(m_CurNetState, state) != state)
        MiniClientManager::GetInstance().OnNetStateChange(state);
}

const BundleInfo* MiniUpdateController::ChooseNext() {
    for (; !m_ForceDownloadList.empty(); m_ForceDownloadList.pop_front()) {
        if (const BundleInfo* const next = m_DownloadList.FindWanted(m_ForceDownloadList.front().name))
            return next;
    }
    if (m_IsPauseUpdate)
        return nullptr;
    while (!m_PriorityList.empty()) {
        const BundleInfo* const next = m_DownloadList.FindWanted(m_PriorityList.front());
        m_PriorityList.pop_front();
        if (next)
            return next;
    }
    return m_DownloadList.Next();
}

void MiniUpdateController::StartNext() {
    const BundleInfo* const next = ChooseNext();
    if (!next)
        return;
    m_CurDownloadBundle = next->bundleName;
    auto download = PackageDownload(m_ResUpdateUrl, *next, Collector);
    if (!download)
        return OnDownloaded({.failure = engine::WebFailure::Address, .error = "refused"});
    download->stallTimeout = StallTimeout;
    download->mayTake = [pace = m_Pace](std::size_t bytes) { return pace->MayTake(bytes); };
    m_Call = engine::Web::Download(std::move(*download));
}

void MiniUpdateController::OnDownloaded(const engine::WebResult& result) {
    const std::string name = std::exchange(m_CurDownloadBundle, {});
    const BundleInfo* const missing = m_DownloadList.Find(name);
    if (!missing)
        return;
    const BundleInfo info = *missing;
    if (result.IsFine())
        OnArrived(info);
    else
        OnFailed(info, result);
}

void MiniUpdateController::OnArrived(const BundleInfo& info) {
    m_DownloadList.Remove(info.bundleName);
    RemoveForced(info.bundleName);
    m_LocalSDCardSize -= info.size;
    m_TmpDownloadedCount += 1;
    m_TmpDownloadedSize += info.size;
    localFileList().AddDownloaded(info);
    if (m_TmpDownloadedCount > s_DownloadSaveCount || m_TmpDownloadedSize > std::int64_t(s_DownloadSaveSize) << 20)
        WriteFileListMeanwhile();
    PauseWithoutSpace(false);
    MiniUpdateDelegate::GetInstance().OnResDownloaded(info.bundleName, true);
}

void MiniUpdateController::OnFailed(const BundleInfo& info, const engine::WebResult& result) {
    engine::LogWarning("ActionDownloadRes {0} fail {1}", info.bundleName, result.error);
    PauseWithoutSpace(result.failure == engine::WebFailure::File);
    if (IsRefusal(result) ||
        (result.failure == engine::WebFailure::Damaged && ++m_DamagedCounts[info.bundleName] >= MostDamagedCopies))
        return Refuse(info.bundleName);
    m_NextStart = Clock::UnscaledTime() + PauseAfterFailure;
    const auto place = FindForced(info.bundleName);
    if (place == m_ForceDownloadList.end())
        return m_DownloadList.MoveToEnd(info.bundleName);
    MiniBundleInfo forced = std::move(*place);
    m_ForceDownloadList.erase(place);
    if (forced.m_TryCount++ < MiniClientManager::s_TryReDownloadCnt)
        m_ForceDownloadList.push_back(std::move(forced));
    else
        MiniUpdateDelegate::GetInstance().OnResDownloaded(info.bundleName, false);
}

void MiniUpdateController::Refuse(const std::string& bundleName) {
    m_DownloadList.Refuse(bundleName);
    RemoveForced(bundleName);
    MiniUpdateDelegate::GetInstance().OnResDownloaded(bundleName, false);
}

bool MiniUpdateController::IsOver() const {
    return !m_Call && !m_DownloadList.Next();
}

void MiniUpdateController::End() {
    const bool isComplete = WriteFileListInfo() && m_DownloadList.IsEmpty();
    m_StartupUpdate = false;
    TellEnd(isComplete);
    if (!isComplete)
        return;
    MiniClientManager::GetInstance().SetMiniClientState(false);
    UpdateFlow::Get().StoreResVersion();
    GetObject().Destroy();
}

void MiniUpdateController::TellEnd(bool success) {
    if (success) {
        engine::LogInfo("MiniClient update success!");
        CallLuaMethodManager::OnMiniClientUpdateEnd();
    } else {
        engine::LogError("MiniClient update failed! : {0} packages are refused, or the disk is full",
                         m_DownloadList.Count());
    }
    const ResUpdateComplete ended = std::exchange(m_OnMiniUpdateComplete, {});
    engine::Guarded("end of the download", [&] { ended(success, {}); });
    MiniUpdateDelegate::GetInstance().Clear();
}

FileList& MiniUpdateController::localFileList() {
    if (!m_LocalFileList) {
        m_Saver.Wait();
        m_LocalFileList = LoadLocalFileList().value_or(FileList());
    }
    return *m_LocalFileList;
}

void MiniUpdateController::WriteFileListMeanwhile() {
    if (m_Saver.IsSaving())
        return;
    m_TmpDownloadedCount = 0;
    m_TmpDownloadedSize = 0;
    m_Saver.SaveMeanwhile(localFileList());
}

bool MiniUpdateController::WriteFileListInfo() {
    const bool isWritten = m_Saver.Wait() && m_TmpDownloadedCount == 0;
    m_TmpDownloadedCount = 0;
    m_TmpDownloadedSize = 0;
    return isWritten || m_Saver.Save(localFileList());
}

void MiniUpdateController::FocusChanged(bool hasFocus) {
    if (!hasFocus && m_StartupUpdate)
        WriteFileListInfo();
}

void MiniUpdateController::Quitting() {
    FocusChanged(false);
    m_Call = {};
}

}
