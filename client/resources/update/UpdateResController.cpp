#include "client/resources/update/UpdateResController.h"

#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/filelist/PackageDownload.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/update/UpdateManager.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Bind;
using engine::Device;
using engine::Reachability;

namespace {

constexpr double StallTimeout = 10;
constexpr int Attempts = 3;
// Saving flushes the disk, and that holds up the downloads. So a fast network saves after more packages.
constexpr double SaveInterval = 0.25;

const PBProto::PBMsgPublishResUpdateResponse& Reply() {
    return UpdateManager::GetInstance().resources();
}

}

void UpdateResController::StartUpdateRes(FileList localFileList, const FileList& serverFileList,
                                         UpdateResComplete onUpdateResComplete) {
    StartUpLogUtil::AddTavoLog("n20050");
    m_UpdateResComplete = std::move(onUpdateResComplete);
    ShowUIInfo(EUpdate_UpdateRes);
    m_LocalFileList = std::move(localFileList);
    m_DownloadList = FileList::GetDiff(m_LocalFileList, serverFileList);
    engine::LogInfo("StartUpdateRes downloadRes count : {0}", m_DownloadList.size());
    LoadingServices::Get().SetLoadingProgress(1);
    StartTask(AskForChoice());
}

engine::Task UpdateResController::AskForChoice() {
    co_await engine::NextFrame();
    MiniClientManager& mini = MiniClientManager::GetInstance();
    if (mini.isMiniClient() && MiniUpdateController::instance().isMiniClientReady())
        mini.StartMiniUpdate();
    else
        TryContinueDownloadRes();
}

void UpdateResController::ForceDownloadRes(FileList::Entries downloadList, UpdateResComplete onUpdateResComplete) {
    StartUpLogUtil::AddTavoLog("n20053");
    if (downloadList.empty())
        return onUpdateResComplete(0);
    ShowUIInfo(EUpdate_UpdateAllMiniRes);
    m_LocalFileList = LoadLocalFileList().value_or(FileList());
    m_DownloadList = std::move(downloadList);
    m_UpdateResComplete = std::move(onUpdateResComplete);
    ContinueDownloadRes();
}

void UpdateResController::OnSetBackgroundUpdate(bool forceUpdate) {
    if (forceUpdate)
        MiniUpdateController::instance().Clear();
    else
        MiniUpdateController::instance().RemoveMiniUpdateRes(m_DownloadList);
    TryContinueDownloadRes();
}

void UpdateResController::TryContinueDownloadRes() {
    if (m_DownloadList.empty())
        return ActionDownloadComplete();
    const MiniClientManager& mini = MiniClientManager::GetInstance();
    const std::int64_t size = FileList::GetListSize(m_DownloadList);
    const UpdateArguments choice{.number = size,
                                 .onFirst = Bind<&UpdateResController::ContinueDownloadRes>(this),
                                 .onSecond = Bind<&QuitGame>()};
    if (!UpdateManager::IsLocalSpaceEnough(size + (mini.isMiniClient() ? mini.needDownloadSize() : 0)))
        ShowUIInfo(EUpdate_SpaceNotEnough, choice);
    else if (Device::Network() == Reachability::Mobile && size > std::int64_t(Reply().download_size_warn()) << 20)
        ShowUIInfo(EUpdate_ResSizeWarn, choice);
    else
        ContinueDownloadRes();
}

void UpdateResController::ContinueDownloadRes() {
    m_RestartDownload = false;
    engine::DeleteFolder(PackageDownloadFolder());
    // Whenever this is cut off, the list names no package that is of another version by now.
    m_LocalFileList.Remove(m_DownloadList);
    if (!SaveList())
        return End(ERR_DOWNLOAD_RES);
    BeginPass(std::move(m_DownloadList), Reply().res_url());
}

void UpdateResController::BeginPass(FileList::Entries list, const std::string& url) {
    m_DownloadList = std::move(list);
    std::reverse(m_DownloadList.begin(), m_DownloadList.end());
    m_DownloadFailList.clear();
    m_TotalDownloadSize = FileList::GetListSize(m_DownloadList);
    m_TotalDowloadCount = static_cast<int>(m_DownloadList.size());
    m_CurDownloadedSize = 0;
    m_CurDownloadedCount = 0;
    m_NextSave = engine::Clock::RealTime() + SaveInterval;
    m_IsRunning = true;
    ActionDownloadRes(url);
}

bool UpdateResController::isDowloadingRes() const {
    return std::any_of(m_DownloadingResInfos.begin(), m_DownloadingResInfos.end(),
                       [](const Slot& slot) { return !slot.IsFree(); });
}

void UpdateResController::ActionDownloadRes(const std::string& url) {
    if (m_TmpDownloadedCount >= DOWNLOAD_SAVE_COUNT && engine::Clock::RealTime() >= m_NextSave && !m_Saver.IsSaving()) {
        m_TmpDownloadedCount = 0;
        m_NextSave = engine::Clock::RealTime() + SaveInterval;
        m_Saver.SaveMeanwhile(m_LocalFileList);
    }
    for (Slot& slot : m_DownloadingResInfos) {
        // One that is refused at once leaves its slot to the next.
        while (slot.IsFree() && !m_DownloadList.empty()) {
            slot.info = std::move(m_DownloadList.back());
            slot.url = url;
            slot.count = 0;
            m_DownloadList.pop_back();
            StartAttempt(slot);
        }
    }
    if (!isDowloadingRes())
        SaveList() ? ActionDownloadComplete() : End(ERR_DOWNLOAD_RES);
}

void UpdateResController::StartAttempt(Slot& slot) {
    slot.count += 1;
    auto download =
        PackageDownload(slot.url, slot.info, engine::Format("tmp{0}.xj", &slot - m_DownloadingResInfos.data()));
    if (!download)
        return ResDownloaded(slot, false);
    download->stallTimeout = StallTimeout;
    slot.call = engine::Web::Download(std::move(*download));
}

void UpdateResController::EachFrame() {
    if (!m_IsRunning)
        return;
    bool hasFree = false;
    for (Slot& slot : m_DownloadingResInfos) {
        if (slot.call && slot.call.IsDone()) {
            const engine::WebCall call = std::exchange(slot.call, {});
            EndAttempt(slot, call.Result());
            if (!m_IsRunning)
                return;
        }
        hasFree |= slot.IsFree();
    }
    ShowProgress();
    if (hasFree && (!m_DownloadList.empty() || !isDowloadingRes()))
        ActionDownloadRes(Reply().res_url());
}

void UpdateResController::Quitting() {
    if (m_IsRunning)
        SaveList();
}

void UpdateResController::EndAttempt(Slot& slot, const engine::WebResult& result) {
    m_TmpDownloadedCount += 1;
    if (result.IsFine())
        return ResDownloaded(slot, true);
    if (Device::Network() == Reachability::None) {
        GiveUpAttempts();
        SaveList();
        return End(ERR_DOWNLOAD_NETWORK);
    }
    engine::LogWarning("WWW download {0} error: {1}!", slot.info.bundleName, result.error);
    if (slot.count >= Attempts)
        return ResDownloaded(slot, false);
    engine::LogInfo("WWW download {0} again, url:{1}, download count:{2}", slot.info.bundleName,
                    engine::WithoutSecrets(slot.url), slot.count);
    StartAttempt(slot);
}

void UpdateResController::ResDownloaded(Slot& slot, bool success) {
    m_CurDownloadedSize += slot.info.size;
    m_CurDownloadedCount += 1;
    if (success) {
        m_LocalFileList.AddDownloaded(slot.info);
    } else {
        engine::LogWarning("ResDownloaded : {0} failed!", slot.info.bundleName);
        m_DownloadFailList.push_back(slot.info);
    }
    slot = {};
}

void UpdateResController::ShowProgress() const {
    double onTheWay = 0;
    for (const Slot& slot : m_DownloadingResInfos)
        onTheWay += slot.call ? slot.info.size * static_cast<double>(slot.call.Progress()) : 0;
    ShowDownloadInfo(m_CurDownloadedCount, m_TotalDowloadCount,
                     m_CurDownloadedSize + static_cast<std::int64_t>(onTheWay), m_TotalDownloadSize);
}

void UpdateResController::ActionDownloadComplete() {
    StartUpLogUtil::AddTavoLog("n20052");
    if (m_DownloadFailList.empty())
        return End(0);
    if (m_RestartDownload)
        return End(Device::Network() == Reachability::None ? ERR_DOWNLOAD_NETWORK : ERR_DOWNLOAD_RES);
    m_RestartDownload = true;
    BeginPass(std::move(m_DownloadFailList), Reply().standy_res_url());
}

void UpdateResController::GiveUpAttempts() {
    for (Slot& slot : m_DownloadingResInfos) {
        if (!slot.IsFree())
            m_DownloadFailList.push_back(slot.info);
        slot = {};
    }
}

FileList::Entries UpdateResController::GetLeftDownloadList() {
    GiveUpAttempts();
    FileList::Entries left = std::exchange(m_DownloadList, {});
    std::reverse(left.begin(), left.end());
    const FileList::Entries failed = std::exchange(m_DownloadFailList, {});
    left.insert(left.end(), failed.begin(), failed.end());
    return left;
}

bool UpdateResController::SaveList() {
    m_TmpDownloadedCount = 0;
    return m_Saver.Save(m_LocalFileList);
}

void UpdateResController::End(int code) {
    m_IsRunning = false;
    const UpdateResComplete ended = std::exchange(m_UpdateResComplete, {});
    ended(code);
}

}
