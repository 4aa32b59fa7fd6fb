/*
 * Downloads the missing packages one at a time. EachFrame() takes the result of a finished call,
 * records it and starts the next package: forced ones first, then raised ones, then the list's own
 * order. It works once a check has set m_isMiniClientReady and StartupUpdate() or a like call has
 * set m_startupUpdate. Arrivals go into the local file list, which is saved in batches, and are
 * reported to MiniUpdateDelegate. When nothing is left to fetch, End() saves the rest and, if no
 * package is missing, destroys the object.
 */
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
#include "schema/codec/Records.h"

namespace Ombrin {

using engine::Clock;

namespace {

// Added to the clock after a failure, so that an unreachable server is not asked again in the very
// next frame.
constexpr double PauseAfterFailure = 1;
constexpr double StallTimeout = 30;
constexpr int MostDamagedCopies = 3;
constexpr const char* Collector = "background.xj";

// Asking again in this run would not help.
bool IsRefusal(const engine::WebResult& result) {
    // A 404, for example, is final for this run, while a 503 is not listed, so the package is
    // tried again after the pause.
    constexpr int Final[] = {304, 401, 404, 500};
    return result.failure == engine::WebFailure::Address || std::ranges::find(Final, result.status) != std::end(Final);
}

// The argument is 1 when a resume was refused for lack of space, and 0 when a running download is
// paused for it.
void TellNoSpace(int isRefusedResume) {
    CallLuaMethodManager::MiniClientLocalSpaceNotEnough(isRefusedResume);
}

}

MiniUpdateController& MiniUpdateController::instance() {
    return RootUtility::Only(s_Instance);
}

void MiniUpdateController::Init(const std::string& resUrl, const std::string& standbyResUrl) {
    m_resUpdateUrl = resUrl;
    m_standbyResUpdateUrl = standbyResUrl;
    // Called for its measurement of the free space; the answer does not matter yet.
    CheckLocalSpaceEnough(0, true);
}

// Leaves m_startupUpdate and the pause as they are. Clearing m_isMiniClientReady is enough to hold
// EachFrame() back until the next check.
void MiniUpdateController::Clear() {
    m_call = {};
    m_curDownloadBundle.clear();
    m_downloadList.Assign({});
    m_priorityList.clear();
    m_forceDownloadList.clear();
    m_refusedToTell.clear();
    m_onMiniUpdateComplete = nullptr;
    m_totalDownloadSize = 0;
    m_isMiniClientReady = false;
}

// Splits the work between two lists. What is in both stays here and leaves `downloadList`; what is
// here alone is dropped. With A, B, C here and B, C, D passed in, B and C stay here and D is left
// to the caller.
void MiniUpdateController::RemoveMiniUpdateRes(FileList::Entries& downloadList) {
    engine::LogInfo("MiniClient RemoveMiniUpdateRes!");
    std::set<std::string> left;
    std::erase_if(downloadList, [&](const BundleInfo& info) {
        const bool isBoth = m_downloadList.Find(info.bundleName) != nullptr;
        if (isBoth)
            left.insert(info.bundleName);
        return isBoth;
    });
    for (const BundleInfo& info : m_downloadList.Entries()) {
        if (!left.contains(info.bundleName))
            m_downloadList.Remove(info.bundleName);
    }
    if (m_downloadList.IsEmpty())
        MiniClientManager::GetInstance().SetMiniClientState(false);
}

void MiniUpdateController::StartupUpdate() {
    m_startupUpdate = true;
    // The update has changed it. What arrived after that is not on the disk yet.
    if (m_tmpDownloadedCount == 0)
        m_localFileList.reset();
    // Not once the player plays: reading a long one takes longer than a frame has.
    localFileList();
}

// Resuming needs room for all that is still missing; pausing does not. False means that nothing
// was changed.
bool MiniUpdateController::PauseUpdate(bool pause) {
    if (!m_isMiniClientReady)
        return false;
    if (!pause && !CheckLocalSpaceEnough(needDownloadSize(), false)) {
        TellNoSpace(1);
        return false;
    }
    m_isPauseUpdate = pause;
    return true;
}

bool MiniUpdateController::ForceDownloadAllRes(ResUpdateComplete callback) {
    // If the download cannot resume, the callback is dropped and the caller learns it from the
    // return value. Otherwise TellEnd() calls it once.
    if (!PauseUpdate(false))
        return false;
    m_onMiniUpdateComplete = std::move(callback);
    // Also when it has ended, with packages that the server refuses: then the callback hears that.
    m_startupUpdate = true;
    return true;
}

// Stops the work here and gives the open packages to the caller. The file list is saved first and
// then forgotten, so that it is read afresh from the disk later.
FileList::Entries MiniUpdateController::HandOver() {
    m_isPauseUpdate = true;
    m_isMiniClientReady = false;
    m_call = {};
    m_curDownloadBundle.clear();
    WriteFileListInfo();
    m_localFileList.reset();
    return m_downloadList.Entries();
}

// Counts what was open before and is not in `left` as arrived: with A, B, C before and C left, A
// and B are reported. The new list is in place before anybody is told. The pause from HandOver()
// stays, so until PauseUpdate(false) just forced packages start.
void MiniUpdateController::TakeBack(FileList::Entries left) {
    const FileList::Entries before = m_downloadList.Entries();
    m_downloadList.Assign(std::move(left));
    m_isMiniClientReady = true;
    // It may have ended before, with packages that the server refused then.
    m_startupUpdate = true;
    for (const BundleInfo& info : before) {
        if (!m_downloadList.Find(info.bundleName))
            MiniUpdateDelegate::GetInstance().OnResDownloaded(info.bundleName, true);
    }
}

MiniUpdateController::ForcedPackages::iterator MiniUpdateController::FindForced(const std::string& bundleName) {
    return std::ranges::find(m_forceDownloadList, bundleName, &MiniBundleInfo::name);
}

void MiniUpdateController::RemoveForced(const std::string& bundleName) {
    const auto place = FindForced(bundleName);
    if (place != m_forceDownloadList.end())
        m_forceDownloadList.erase(place);
}

void MiniUpdateController::ForceDownloadRes(const std::string& bundleName) {
    if (!m_downloadList.Find(bundleName)) {
        engine::LogInfo("ForceDownloadRes bundle null bundleName:{0}", bundleName);
        return;
    }
    // Forcing again moves the package to the front with a fresh count of attempts. It also leaves
    // the raised ones, so that it waits in one queue.
    RemoveForced(bundleName);
    m_forceDownloadList.push_front({bundleName});
    std::erase(m_priorityList, bundleName);
}

void MiniUpdateController::RaiseResPriority(const std::string& bundleName) {
    if (!m_downloadList.Find(bundleName)) {
        engine::LogInfo("RaiseResPriority bundle null bundleName:{0}", bundleName);
    } else if (FindForced(bundleName) != m_forceDownloadList.end()) {
        engine::LogInfo("RaiseResPriority bundle return in force:{0}", bundleName);
    } else {
        std::erase(m_priorityList, bundleName);
        m_priorityList.push_front(bundleName);
    }
}

std::int64_t MiniUpdateController::RegisterResUpdateDel(const std::vector<std::string>& resPathList,
                                                        ResUpdateComplete callback, engine::ValueList args) {
    std::vector<std::string> missing;
    for (const std::string& path : resPathList) {
        // A repeated path is taken once, as its arrival is also reported once.
        if (!m_downloadList.Find(path) || Contains(missing, path))
            continue;
        missing.push_back(path);
        // No download will ever report a refused package, so its waiter would wait on. The failure
        // is told in the next EachFrame(), when the caller already has its id.
        if (m_downloadList.IsRefused(path))
            m_refusedToTell.push_back(path);
    }
    return MiniUpdateDelegate::GetInstance().AddResUpdateDelegate(std::move(missing), std::move(callback),
                                                                  std::move(args));
}

// `size` receives the bytes already here: the full size if the package is not missing, the
// progress if it is being fetched, otherwise 0. With 200 of 500 bytes loaded it is 200, and the
// result is false.
bool MiniUpdateController::IsMiniBundleDownloaded(const BundleInfo& info, std::int64_t& size) const {
    const bool isMissing = m_downloadList.Find(info.bundleName) != nullptr;
    size = info.size;
    if (isMissing)
        size = info.bundleName == m_curDownloadBundle ? std::min<std::int64_t>(curDownloadBundleSize(), size) : 0;
    return !isMissing;
}

// Measures the disk when `resetSize` is set; in between, OnArrived() lowers the last figure. A
// measurement of 0 or less counts as unlimited. With 1000 free and 300 to stay free, a size of 700
// passes and 800 does not.
bool MiniUpdateController::CheckLocalSpaceEnough(std::int64_t size, bool resetSize) {
    if (resetSize) {
        const std::int64_t free = PluginTool::instance().GetInstallAssetsSDCardSize();
        m_localSDCardSize = free > 0 ? free : INT64_MAX;
    }
    return !MiniClientManager::s_IsCheckLocalSpace ||
           m_localSDCardSize >= std::max<std::int64_t>(size, 0) + MiniClientManager::s_NeedFreeSpaceSize;
}

// Holds back the background download; forced packages still go on.
void MiniUpdateController::PauseWithoutSpace(bool resetSize) {
    if (CheckLocalSpaceEnough(needDownloadSize(), resetSize))
        return;
    TellNoSpace(0);
    m_isPauseUpdate = true;
}

void MiniUpdateController::EachFrame() {
    // Stands before the test, so that waiters hear of refused packages even when no download is
    // running.
    TellRefused();
    if (!m_isMiniClientReady || !m_startupUpdate)
        return;
    CheckNetwork();
    m_pace->Update();
    if (m_call && m_call.IsDone()) {
        // Takes the call out of the member before the result is handled, so those told find none
        // in flight and StartNext() can begin in the same frame.
        const engine::WebCall call = std::exchange(m_call, {});
        OnDownloaded(call.Result());
    } else if (IsOver()) {
        // Has to be the last step, since End() may destroy the object.
        return End();
    }
    // Those who were told may have stopped it.
    if (m_isMiniClientReady && !m_call && Clock::UnscaledTime() >= m_nextStart)
        StartNext();
}

void MiniUpdateController::TellRefused() {
    // The list is taken out first: a callback may register again and add to it, and such entries
    // wait for the next frame.
    for (const std::string& bundleName : std::exchange(m_refusedToTell, {}))
        MiniUpdateDelegate::GetInstance().OnResDownloaded(bundleName, false);
}

void MiniUpdateController::CheckNetwork() {
    // With an interval of 30, thirty calls return here and the next one looks at the network. This
    // also runs while paused, so a network that comes back can lift the pause.
    if (m_updateFrame++ < s_CheckNetInterval)
        return;
    m_updateFrame = 0;
    const int state = static_cast<int>(engine::Device::Network());
    if (std::exchange(m_curNetState, state) != state)
        MiniClientManager::GetInstance().OnNetStateChange(state);
}

// A forced package stays in its queue while it is fetched, because OnFailed() counts the attempts
// there; a raised one is taken out at once. The pause is tested between the two, so it does not
// stop forced packages.
const BundleInfo* MiniUpdateController::ChooseNext() {
    for (; !m_forceDownloadList.empty(); m_forceDownloadList.pop_front()) {
        if (const BundleInfo* const next = m_downloadList.FindWanted(m_forceDownloadList.front().name))
            return next;
    }
    if (m_isPauseUpdate)
        return nullptr;
    while (!m_priorityList.empty()) {
        const BundleInfo* const next = m_downloadList.FindWanted(m_priorityList.front());
        m_priorityList.pop_front();
        if (next)
            return next;
    }
    return m_downloadList.Next();
}

void MiniUpdateController::StartNext() {
    const BundleInfo* const next = ChooseNext();
    if (!next)
        return;
    // Set before the download is built, as OnDownloaded() finds the package by this name, also
    // when building fails.
    m_curDownloadBundle = next->bundleName;
    auto download = PackageDownload(m_resUpdateUrl, *next, Collector);
    // Takes the way of a failed download. An address failure is final, so the package is refused
    // and not chosen again in each frame.
    if (!download)
        return OnDownloaded({.failure = engine::WebFailure::Address, .error = "refused"});
    download->stallTimeout = StallTimeout;
    // The download asks the pace before it takes bytes; EachFrame() gives the pace a new share
    // each time.
    download->mayTake = [pace = m_pace](std::size_t bytes) { return pace->MayTake(bytes); };
    m_call = engine::Web::Download(std::move(*download));
}

void MiniUpdateController::OnDownloaded(const engine::WebResult& result) {
    const std::string name = std::exchange(m_curDownloadBundle, {});
    const BundleInfo* const missing = m_downloadList.Find(name);
    // The package may have left the list in the meantime; then its result is ignored.
    if (!missing)
        return;
    // A copy, since handling the result can remove the entry that `missing` points to.
    const BundleInfo info = *missing;
    if (result.IsFine())
        OnArrived(info);
    else
        OnFailed(info, result);
}

// Waiters are told last, when the package is out of the queues and in the local file list, so they
// can ask about it at once.
void MiniUpdateController::OnArrived(const BundleInfo& info) {
    m_downloadList.Remove(info.bundleName);
    RemoveForced(info.bundleName);
    m_localSDCardSize -= info.size;
    m_tmpDownloadedCount += 1;
    m_tmpDownloadedSize += info.size;
    localFileList().AddDownloaded(info);
    // Saves when either limit is exceeded: a count of 10 saves at the eleventh package. The size
    // is in megabytes, so 10 stands for 10485760 bytes.
    if (m_tmpDownloadedCount > s_DownloadSaveCount || m_tmpDownloadedSize > std::int64_t(s_DownloadSaveSize) << 20)
        WriteFileListMeanwhile();
    PauseWithoutSpace(false);
    MiniUpdateDelegate::GetInstance().OnResDownloaded(info.bundleName, true);
}

void MiniUpdateController::OnFailed(const BundleInfo& info, const engine::WebResult& result) {
    engine::LogWarning("ActionDownloadRes {0} fail {1}", info.bundleName, result.error);
    // A failure to write may mean that the disk is fuller than the running figure says, so the
    // space is measured again then.
    PauseWithoutSpace(result.failure == engine::WebFailure::File);
    // The count of damaged copies goes up for that kind of failure alone, and the third one for a
    // package is final.
    if (IsRefusal(result) ||
        (result.failure == engine::WebFailure::Damaged && ++m_damagedCounts[info.bundleName] >= MostDamagedCopies))
        return Refuse(info.bundleName);
    m_nextStart = Clock::UnscaledTime() + PauseAfterFailure;
    const auto place = FindForced(info.bundleName);
    // Moving it behind the others keeps one failing package from blocking the rest.
    if (place == m_forceDownloadList.end())
        return m_downloadList.MoveToEnd(info.bundleName);
    MiniBundleInfo forced = std::move(*place);
    m_forceDownloadList.erase(place);
    // With one further attempt allowed, the first failure compares 0 < 1 and queues the package
    // again, at the back. The second compares 1 < 1 and tells the waiters. The package stays in
    // the download list, so it can still come in the background.
    if (forced.m_tryCount++ < MiniClientManager::s_TryReDownloadCnt)
        m_forceDownloadList.push_back(std::move(forced));
    else
        MiniUpdateDelegate::GetInstance().OnResDownloaded(info.bundleName, false);
}

// The package stays in the download list, marked as refused, so End() does not take the
// installation for complete.
void MiniUpdateController::Refuse(const std::string& bundleName) {
    m_downloadList.Refuse(bundleName);
    RemoveForced(bundleName);
    MiniUpdateDelegate::GetInstance().OnResDownloaded(bundleName, false);
}

// Asks the list and not ChooseNext(), so a paused download does not count as over.
bool MiniUpdateController::IsOver() const {
    return !m_call && !m_downloadList.Next();
}

void MiniUpdateController::End() {
    // Saved before anything else: the installation may be called complete once the file list on
    // the disk says so too.
    const bool isComplete = WriteFileListInfo() && m_downloadList.IsEmpty();
    // Cleared before the callbacks run, as one of them may start the download again with
    // ForceDownloadAllRes().
    m_startupUpdate = false;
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
                         m_downloadList.Count());
    }
    // Taken out of the member first, so it runs once and may set a successor.
    const ResUpdateComplete ended = std::exchange(m_onMiniUpdateComplete, {});
    engine::Guarded("end of the download", [&] { ended(success, {}); });
    MiniUpdateDelegate::GetInstance().Clear();
}

FileList& MiniUpdateController::localFileList() {
    if (!m_localFileList) {
        // A save may still be writing the file that is about to be read.
        m_saver.Wait();
        m_localFileList = LoadLocalFileList().value_or(FileList());
    }
    return *m_localFileList;
}

void MiniUpdateController::WriteFileListMeanwhile() {
    // The counters stay as they are while a save runs, so the next arrival tries again.
    if (m_saver.IsSaving())
        return;
    m_tmpDownloadedCount = 0;
    m_tmpDownloadedSize = 0;
    m_saver.SaveMeanwhile(localFileList());
}

bool MiniUpdateController::WriteFileListInfo() {
    // If the last save went well and nothing has arrived since, the disk is up to date. Otherwise
    // the list is written here, and the caller waits for it.
    const bool isWritten = m_saver.Wait() && m_tmpDownloadedCount == 0;
    m_tmpDownloadedCount = 0;
    m_tmpDownloadedSize = 0;
    return isWritten || m_saver.Save(localFileList());
}

void MiniUpdateController::FocusChanged(bool hasFocus) {
    // The system may end an app in the background without notice, so what has arrived is saved
    // now.
    if (!hasFocus && m_startupUpdate)
        WriteFileListInfo();
}

void MiniUpdateController::Quitting() {
    FocusChanged(false);
    m_call = {};
}

}
