/*
 * Fetches the packages by which the local file list differs from the server's, or a given set, and
 * keeps that list in step with what arrived. A pass feeds m_downloadList into the slots; EachFrame
 * polls them, retries and refills until none is busy. Packages that failed get one second pass.
 * The result of a run goes out through End, so the callback has to be stored before a pass begins.
 */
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
// Counted anew in each pass, so a package is tried at most six times in a run.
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
    m_updateResComplete = std::move(onUpdateResComplete);
    ShowUIInfo(EUpdate_UpdateRes);
    m_localFileList = std::move(localFileList);
    m_downloadList = FileList::GetDiff(m_localFileList, serverFileList);
    engine::LogInfo("StartUpdateRes downloadRes count : {0}", m_downloadList.size());
    LoadingServices::Get().SetLoadingProgress(1);
    StartTask(AskForChoice());
}

engine::Task UpdateResController::AskForChoice() {
    // Lets StartUpdateRes return to its caller before a question or the completion callback can
    // come.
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
    m_localFileList = LoadLocalFileList().value_or(FileList());
    m_downloadList = std::move(downloadList);
    m_updateResComplete = std::move(onUpdateResComplete);
    ContinueDownloadRes();
}

void UpdateResController::OnSetBackgroundUpdate(bool forceUpdate) {
    if (forceUpdate)
        MiniUpdateController::instance().Clear();
    else
        MiniUpdateController::instance().RemoveMiniUpdateRes(m_downloadList);
    TryContinueDownloadRes();
}

void UpdateResController::TryContinueDownloadRes() {
    if (m_downloadList.empty())
        return ActionDownloadComplete();
    const MiniClientManager& mini = MiniClientManager::GetInstance();
    const std::int64_t size = FileList::GetListSize(m_downloadList);
    const UpdateArguments choice{.number = size,
                                 .onFirst = Bind<&UpdateResController::ContinueDownloadRes>(this),
                                 .onSecond = Bind<&QuitGame>()};
    // Space comes before the network, so at most one question is asked. The mobile limit counts
    // units of 2^20 bytes: 50 means 52,428,800, and exactly that size raises no question.
    if (!UpdateManager::IsLocalSpaceEnough(size + (mini.isMiniClient() ? mini.needDownloadSize() : 0)))
        ShowUIInfo(EUpdate_SpaceNotEnough, choice);
    else if (Device::Network() == Reachability::Mobile && size > std::int64_t(Reply().download_size_warn()) << 20)
        ShowUIInfo(EUpdate_ResSizeWarn, choice);
    else
        ContinueDownloadRes();
}

void UpdateResController::ContinueDownloadRes() {
    m_restartDownload = false;
    engine::DeleteFolder(PackageDownloadFolder());
    // Whenever this is cut off, the list names no package that is of another version by now.
    m_localFileList.Remove(m_downloadList);
    if (!SaveList())
        return End(ERR_DOWNLOAD_RES);
    BeginPass(std::move(m_downloadList), Reply().res_url());
}

// The list comes by value because the second pass moves it out of m_downloadFailList, which is
// cleared here. It is stored reversed so that pop_back takes A first from A, B, C.
void UpdateResController::BeginPass(FileList::Entries list, const std::string& url) {
    m_downloadList = std::move(list);
    std::ranges::reverse(m_downloadList);
    m_downloadFailList.clear();
    m_totalDownloadSize = FileList::GetListSize(m_downloadList);
    m_totalDowloadCount = static_cast<int>(m_downloadList.size());
    m_curDownloadedSize = 0;
    m_curDownloadedCount = 0;
    m_nextSave = engine::Clock::RealTime() + SaveInterval;
    // Must precede ActionDownloadRes, which can end the run at once if every package is refused;
    // set later, it would undo End.
    m_isRunning = true;
    ActionDownloadRes(url);
}

bool UpdateResController::isDowloadingRes() const {
    return std::ranges::any_of(m_downloadingResInfos, [](const Slot& slot) { return !slot.IsFree(); });
}

void UpdateResController::ActionDownloadRes(const std::string& url) {
    // Needs 50 ended attempts, the interval passed and no save under way: 60 attempts within 0.1
    // seconds still wait.
    if (m_tmpDownloadedCount >= DOWNLOAD_SAVE_COUNT && engine::Clock::RealTime() >= m_nextSave && !m_saver.IsSaving()) {
        m_tmpDownloadedCount = 0;
        m_nextSave = engine::Clock::RealTime() + SaveInterval;
        m_saver.SaveMeanwhile(m_localFileList);
    }
    for (Slot& slot : m_downloadingResInfos) {
        // One that is refused at once leaves its slot to the next.
        while (slot.IsFree() && !m_downloadList.empty()) {
            slot.info = std::move(m_downloadList.back());
            slot.url = url;
            slot.count = 0;
            m_downloadList.pop_back();
            StartAttempt(slot);
        }
    }
    // With no slot busy the list is empty too. Saving comes first, so the local list is on disk
    // before the second pass or a good result.
    if (!isDowloadingRes())
        SaveList() ? ActionDownloadComplete() : End(ERR_DOWNLOAD_RES);
}

// The temporary name carries the slot's index, tmp7.xj for slot 7, so parallel downloads do not
// share a file. If no download can be made, the package fails without another attempt in this
// pass.
void UpdateResController::StartAttempt(Slot& slot) {
    slot.count += 1;
    auto download =
        PackageDownload(slot.url, slot.info, engine::Format("tmp{0}.xj", &slot - m_downloadingResInfos.data()));
    if (!download)
        return ResDownloaded(slot, false);
    download->stallTimeout = StallTimeout;
    slot.call = engine::Web::Download(std::move(*download));
}

void UpdateResController::EachFrame() {
    if (!m_isRunning)
        return;
    bool hasFree = false;
    for (Slot& slot : m_downloadingResInfos) {
        if (slot.call && slot.call.IsDone()) {
            // Taken out first, because EndAttempt may put the next attempt's call into the same
            // slot.
            const engine::WebCall call = std::exchange(slot.call, {});
            EndAttempt(slot, call.Result());
            if (!m_isRunning)
                return;
        }
        hasFree |= slot.IsFree();
    }
    ShowProgress();
    // An empty list with no busy slot goes in as well, since that call finishes the pass.
    if (hasFree && (!m_downloadList.empty() || !isDowloadingRes()))
        ActionDownloadRes(Reply().res_url());
}

void UpdateResController::Quitting() {
    if (m_isRunning)
        SaveList();
}

void UpdateResController::EndAttempt(Slot& slot, const engine::WebResult& result) {
    m_tmpDownloadedCount += 1;
    if (result.IsFine())
        return ResDownloaded(slot, true);
    // Losing the network stops the whole run. This slot still holds its info, so GiveUpAttempts
    // puts it among the failed ones with the rest.
    if (Device::Network() == Reachability::None) {
        GiveUpAttempts();
        SaveList();
        return End(ERR_DOWNLOAD_NETWORK);
    }
    engine::LogWarning("WWW download {0} error: {1}!", slot.info.bundleName, result.error);
    // The count includes the attempt that just ended: after 1 and 2 another starts, after 3 the
    // package fails.
    if (slot.count >= Attempts)
        return ResDownloaded(slot, false);
    engine::LogInfo("WWW download {0} again, url:{1}, download count:{2}", slot.info.bundleName,
                    engine::WithoutSecrets(slot.url), slot.count);
    StartAttempt(slot);
}

// Failures count as done too, so the progress of a pass reaches its end. The slot is cleared last,
// as its info is read until then.
void UpdateResController::ResDownloaded(Slot& slot, bool success) {
    m_curDownloadedSize += slot.info.size;
    m_curDownloadedCount += 1;
    if (success) {
        m_localFileList.AddDownloaded(slot.info);
    } else {
        engine::LogWarning("ResDownloaded : {0} failed!", slot.info.bundleName);
        m_downloadFailList.push_back(slot.info);
    }
    slot = {};
}

void UpdateResController::ShowProgress() const {
    double onTheWay = 0;
    // A package of 4,000,000 bytes at progress 0.25 adds 1,000,000.
    for (const Slot& slot : m_downloadingResInfos)
        onTheWay += slot.call ? slot.info.size * static_cast<double>(slot.call.Progress()) : 0;
    ShowDownloadInfo(m_curDownloadedCount, m_totalDowloadCount,
                     m_curDownloadedSize + static_cast<std::int64_t>(onTheWay), m_totalDownloadSize);
}

void UpdateResController::ActionDownloadComplete() {
    StartUpLogUtil::AddTavoLog("n20052");
    if (m_downloadFailList.empty())
        return End(0);
    // A second pass with failures ends the run; the failed list stays for GetLeftDownloadList.
    if (m_restartDownload)
        return End(Device::Network() == Reachability::None ? ERR_DOWNLOAD_NETWORK : ERR_DOWNLOAD_RES);
    m_restartDownload = true;
    BeginPass(std::move(m_downloadFailList), Reply().standy_res_url());
}

void UpdateResController::GiveUpAttempts() {
    for (Slot& slot : m_downloadingResInfos) {
        if (!slot.IsFree())
            m_downloadFailList.push_back(slot.info);
        slot = {};
    }
}

// Giving up first moves running packages to the failed list. The result has the unstarted ones in
// their given order, then the failed ones.
FileList::Entries UpdateResController::GetLeftDownloadList() {
    GiveUpAttempts();
    FileList::Entries left = std::exchange(m_downloadList, {});
    std::ranges::reverse(left);
    const FileList::Entries failed = std::exchange(m_downloadFailList, {});
    left.insert(left.end(), failed.begin(), failed.end());
    return left;
}

bool UpdateResController::SaveList() {
    m_tmpDownloadedCount = 0;
    return m_saver.Save(m_localFileList);
}

void UpdateResController::End(int code) {
    m_isRunning = false;
    // Moved out before the call, because the callback may start another update that stores its
    // own.
    const UpdateResComplete ended = std::exchange(m_updateResComplete, {});
    ended(code);
}

}
