/*
 * Runs two jobs on the player's package folder as chains of coroutines. StartInstall goes through
 * Install, or through DecryptBundle for an enciphered build; both fill m_streamingFiletList and
 * m_localFileList, then meet in UpdateAllDiffFiles, which merges the first into the second, and
 * ActionInstallComplete, which saves the result. CopyStreamingFileToLocal gathers packages in
 * m_backupFiles, asks the player if space is short, copies them and corrects the stored list. Each
 * job keeps its callback in a member until its end, and both use m_streamingFiletList, so they are
 * not meant to overlap.
 */
#include "client/resources/update/InstallController.h"

#include "client/config/CfgSaveMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/utilities/CommonUtilities.h"
#include "client/platform/android/PluginTool.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/update/ResEncryption.h"
#include "client/resources/update/UpdateManager.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"

namespace Ombrin {

using Common::CfgSaveMgr;
using engine::NextFrame;

namespace {

// The share of the bar that the deletion takes, where there is enough to delete to show it.
constexpr float CHECK_DELFILE_PROGRESS = 0.5f;
// With up to 1000 files the deletion runs in one go and leaves the bar alone. Above that it pauses
// for a frame at every 200th file.
constexpr std::size_t ManyFiles = 1000;
constexpr std::size_t FilesBetweenFrames = 200;
constexpr std::size_t EntriesBetweenFrames = 100;
constexpr std::size_t COPY_FILE_NUM = 50;
// Counts the first read too, so a list that stays unreadable is retried twice.
constexpr int LoadAttempts = 3;

void SetProgress(float progress) {
    LoadingServices::Get().SetLoadingProgress(progress);
}

// The casts come before the division; whole numbers would give 0 until the very end. The total
// must not be zero, which holds for the callers here, as they ask from inside a loop over the same
// list.
float Share(std::size_t done, std::size_t total) {
    return static_cast<float>(done) / static_cast<float>(total);
}

std::string Packaged(const std::string& bundleName) {
    return engine::Format("{0}/{1}", ResourceConst::PkgBundleFolder, bundleName);
}

}

void InstallController::StartInstall(InstallComplete onInstallComplete) {
    StartUpLogUtil::AddLog("InstallControllerStartInstall");
    m_onInstallComplete = std::move(onInstallComplete);
    ShowUIInfo(EUpdate_Install);
    StartTask(ResEncryption::ResEncryptionEnable ? DecryptBundle() : Install());
}

// The order matters. Copies that the application also has are deleted first, then both lists are
// read, and DeleteUnknownCopies needs the two of them before UpdateAllDiffFiles adds the packaged
// entries to the local list; afterwards the unknown ones could no longer be told apart.
engine::Task InstallController::Install() {
    CommonUtilities::LogDetailInfo("Install updateLocalFileList start!");
    const auto hasShownProgress = std::make_shared<bool>(false);
    co_await DeletePackagedCopies(hasShownProgress);
    CommonUtilities::LogDetailInfo("Check local file end!");
    StartUpLogUtil::AddLog("InstallControllerChecklocalfileend");
    // Stops at the first list that can be read. If none can, the install still goes on, and the
    // client then counts as a mini client.
    for (int attempt = 0; attempt < LoadAttempts && !m_streamingFiletList; ++attempt) {
        if (attempt > 0)
            CommonUtilities::LogDetailInfo("Try load streamingFileList again " + std::to_string(attempt));
        co_await LoadStreamingFileList();
    }
    // A missing local list becomes an empty one, so DeleteUnknownCopies then treats the copy of
    // each packaged bundle as unknown.
    m_localFileList = LoadLocalFileList().value_or(FileList());
    DeleteUnknownCopies();
    co_await UpdateAllDiffFiles(*hasShownProgress);
    CommonUtilities::LogDetailInfo("Install updateLocalFileList end!");
    StartUpLogUtil::AddLog("InstallupdateLocalFileListend");
}

// The flag is shared with Install, which reads it after the wait to decide whether the second half
// of the work starts the bar at 0 or at 0.5.
engine::Task InstallController::DeletePackagedCopies(Flag hasShownProgress) {
    const std::string folder = ResourcePath::persistentBundlePath();
    const std::vector<std::string> files = engine::ListAllFiles(folder);
    for (std::size_t i = 0; i < files.size(); ++i) {
        // Cuts off the folder and the slash after it: with the folder "/data/bundle", 12
        // characters long, "/data/bundle/ui/a.ab" becomes "ui/a.ab".
        if (FileList::FindStreamFile(files[i].substr(folder.size() + 1)))
            engine::DeleteFile(files[i]);
        if (files.size() <= ManyFiles || i % FilesBetweenFrames != 0)
            continue;
        // At file 400 of 1600 this is 0.25 * 0.5 = 0.125. File 0 passes the check above too, so a
        // large folder sets the flag right away.
        SetProgress(Share(i, files.size()) * CHECK_DELFILE_PROGRESS);
        *hasShownProgress = true;
        co_await NextFrame();
    }
    if (*hasShownProgress)
        SetProgress(CHECK_DELFILE_PROGRESS);
}

void InstallController::DeleteUnknownCopies() const {
    if (!m_streamingFiletList)
        return;
    // Goes by the packaged names, not by the folder's content: a file that neither list names is
    // left in place. Names for which SafePath yields no path are skipped.
    for (const BundleInfo& info : m_streamingFiletList->List()) {
        const auto path = engine::SafePath(ResourcePath::persistentBundlePath(), info.bundleName);
        if (path && !m_localFileList.HasBundle(info.bundleName))
            engine::DeleteFile(*path);
    }
}

engine::Task InstallController::LoadStreamingFileList() {
    // Cleared first, so that a failed read leaves no list instead of an earlier one. The retry
    // loop in Install tests just that.
    m_streamingFiletList.reset();
    const std::string path = ResourcePath::wwwStreamingBundlePath() + std::string(ResourceConst::NewFileListName);
    CommonUtilities::LogDetailInfo("Load streamingAsset fileList start : " + path);
    const auto package = engine::PackageStore::OpenAsync(path);
    co_await package;
    CommonUtilities::LogDetailInfo("Load streamingAsset fileList end!");
    m_streamingFiletList = TakeFileList(package.Result(), ResourceConst::NewFileListName);
}

engine::Task InstallController::UpdateAllDiffFiles(bool hasShownProgress) {
    CommonUtilities::LogDetailInfo("UpdateAllDiffFiles Start !");
    StartUpLogUtil::AddLog("InstallUpdateAllDiffFilesStart");
    // Without its list nobody knows what the application lacks.
    bool isMiniClient = true;
    FileList::Entries updateList;
    if (m_streamingFiletList)
        updateList = FileList::GetStreamingAssetsDiff(m_localFileList, *m_streamingFiletList, isMiniClient);
    if (!isMiniClient)
        MiniClientManager::GetInstance().SetMiniClientState(false);
    // Marks for the log, tested at every 100th entry and at most one at a time. With 400 entries
    // the tests see 0, 0.25, 0.5 and 0.75: mark 0.3 is logged at 0.5, mark 0.6 at 0.75, and 0.9 is
    // not reached.
    float nextMark = 0.3f;
    for (std::size_t i = 0; i < updateList.size(); ++i) {
        // The stream mark is set on the entry that AddBundleInfo returns. ActionCopyResAsync
        // clears it again once a full copy lies in the package folder.
        m_localFileList.AddBundleInfo(updateList[i]).stream = updateList[i].stream;
        if (i % EntriesBetweenFrames != 0)
            continue;
        const float progress = Share(i, updateList.size());
        if (progress >= nextMark) {
            StartUpLogUtil::AddLog(engine::Format("UpdateAllDiffFilesProgress{0}", nextMark));
            nextMark += 0.3f;
        }
        // After a visible deletion the rest fills the upper half: 0.5 of the entries shows as 0.5
        // * 0.5 + 0.5 = 0.75.
        SetProgress(hasShownProgress ? progress * (1 - CHECK_DELFILE_PROGRESS) + CHECK_DELFILE_PROGRESS : progress);
        co_await NextFrame();
    }
    SetProgress(1);
    CommonUtilities::LogDetailInfo(updateList.empty() ? "Install updateList.Count <= 0 SaveFileList!"
                                                      : "Install  SaveFileList Start");
    StartUpLogUtil::AddLog(updateList.empty() ? "InstallSaveFileList1" : "InstallSaveFileListStart");
    co_await engine::Seconds(0.2);
    co_await ActionInstallComplete(isMiniClient);
}

engine::Task InstallController::ActionInstallComplete(bool isMiniClient) {
    StartUpLogUtil::AddLog("ActionInstallComplete");
    const bool isEnciphered = ResEncryption::ResEncryptionEnable;
    // The results are joined with &=, which does not cut short, so each step runs even when an
    // earlier one failed. One failure is enough to keep the versions below from being stored.
    bool isDone = SaveFileList(m_localFileList);
    isDone &= CfgSaveMgr::CfgC2Local(ResourcePath::persistentConfPath(), isEnciphered);
    co_await NextFrame();
    isDone &= CfgSaveMgr::LuaC2Local(ResourcePath::persistentBundlePath(), isEnciphered);
    StartUpLogUtil::AddLog("CfgLuaC2Local");
    co_await NextFrame();
    isDone &= engine::SyncFolder(ResourcePath::persistentBundlePath());
    if (!isDone) {
        // The first choice goes on into the game through EndInstall without storing versions; the
        // second quits.
        ShowUIInfo(EUpdate_ResFailed, {.onFirst = engine::Bind<&InstallController::EndInstall>(this),
                                       .onSecond = engine::Bind<&QuitGame>()});
        co_return;
    }
    CommonUtilities::LogDetailInfo(isMiniClient ? "MiniClient ActionInstallComplete!"
                                                : "FullClient ActionInstallComplete!");
    // A mini client gets version 0, which is below a server's positive version, so
    // UpdateController::CheckResVersionEnd goes on to look at its files.
    ClientVersion::set_resVersion(isMiniClient ? 0 : ResVersionInt(ServerManager::instance().resVersion()));
    ClientVersion::set_clientVersion(AppVersionInt());
    EndInstall();
}

void InstallController::EndInstall() {
    OmbrinGame::s_IsInstallApp = true;
    // The member is emptied before the call, so a callback that starts another install can set it
    // anew without losing it afterwards.
    const InstallComplete ended = std::exchange(m_onInstallComplete, {});
    ended();
}

void InstallController::CopyStreamingFileToLocal(InstallComplete onCopyResComplete) {
    // The install of an enciphered build has already put its packages into the player's folder, so
    // there is nothing to copy and the callback comes at once.
    if (ResEncryption::ResEncryptionEnable)
        return onCopyResComplete();
    m_onCopyResComplete = std::move(onCopyResComplete);
    // Emptied because CheckNeedCopyFiles only appends; a second run would otherwise copy the
    // earlier entries again.
    m_backupFiles.clear();
    StartTask(CheckNeedCopyFiles());
}

// Picks the packages that are in the application and have no local file. If there is no packaged
// list, nothing is picked. When space is short the player may still go on, and ActionCopyResAsync
// then sorts out by size which copies are whole.
engine::Task InstallController::CheckNeedCopyFiles() {
    engine::LogInfo("CheckNeedCopyFiles start!");
    co_await LoadStreamingFileList();
    const FileList packaged = m_streamingFiletList.value_or(FileList());
    for (const BundleInfo& info : packaged.List()) {
        if (!FileList::FindLocalFile(info.bundleName) && FileList::FindStreamFile(info.bundleName))
            m_backupFiles.push_back(info);
    }
    if (UpdateManager::IsLocalSpaceEnough(FileList::GetListSize(m_backupFiles)))
        ActionCopyRes();
    else
        ShowUIInfo(EUpdate_SpaceNotEnough, {.onFirst = engine::Bind<&InstallController::ActionCopyRes>(this),
                                            .onSecond = engine::Bind<&QuitGame>()});
}

void InstallController::ActionCopyRes() {
    engine::LogInfo("ActionCopyRes start!");
    StartTask(ActionCopyResAsync());
}

engine::Task InstallController::ActionCopyResAsync() {
    const std::string folder = ResourcePath::persistentBundlePath();
    for (std::size_t i = 0; i < m_backupFiles.size(); ++i) {
        const std::string& name = m_backupFiles[i].bundleName;
        if (const auto target = engine::SafePath(folder, name))
            engine::Guarded("copy of a package", [&] { PluginTool::instance().CopyAFile(Packaged(name), *target); });
        // Yields after every 50th copy. With 120 packages the bar goes to 0.42, then 0.83, and to
        // 1 after the loop.
        if ((i + 1) % COPY_FILE_NUM != 0)
            continue;
        SetProgress(Share(i + 1, m_backupFiles.size()));
        co_await NextFrame();
    }
    SetProgress(1);
    // Read from disk, since this job does not fill m_localFileList. Without a stored list there is
    // nothing to correct, and the callback still comes.
    if (auto list = LoadLocalFileList()) {
        // A copy that failed, on a full disk for example, is not to be relied on.
        const FileList::Entries entries = list->List();
        // Walks over a copy of the entries, because SetStream changes the list meanwhile. A
        // missing or shortened file differs in size, so its entry keeps its mark.
        for (const BundleInfo& info : entries) {
            const auto path = engine::SafePath(folder, info.bundleName);
            if (path && engine::FileSize(*path) == info.size)
                list->SetStream(info.bundleName, false);
        }
        SaveFileList(*list);
    }
    const InstallComplete ended = std::exchange(m_onCopyResComplete, {});
    ended();
}

engine::Task InstallController::DecryptBundle() {
    CommonUtilities::LogDetailInfo("Install DecryptBundle start!");
    co_await CopyAndDecrypt();
    CommonUtilities::LogDetailInfo("Install LoadDecryptStreamingFileList start!");
    // The list comes from the player's folder, not from the application as in
    // LoadStreamingFileList, because CopyAndDecrypt has just put the readable one there. It must
    // therefore run first.
    const auto package = engine::PackageStore::OpenAsync(ResourcePath::persistentBundlePath() + "/" +
                                                         std::string(ResourceConst::NewFileListName));
    co_await package;
    m_streamingFiletList = TakeFileList(package.Result(), ResourceConst::NewFileListName);
    if (!m_streamingFiletList)
        CommonUtilities::LogDetailInfo("LoadDecryptStreamingFileList Failed  ");
    // The comparison starts from an empty local list; the one on disk is not read on this path.
    m_localFileList = {};
    co_await UpdateAllDiffFiles(false);
    engine::Assets::Sweep();
}

engine::Task InstallController::CopyAndDecrypt() {
    CommonUtilities::LogDetailInfo("Install CopyAndDecrypt start!");
    const std::vector<ResEncryptionInfo> files = ResEncryption::LoadList();
    for (std::size_t i = 0; i < files.size(); ++i) {
        // ResEncryption::Install throws when it cannot place a file, hence the guard around each
        // one.
        engine::Guarded("an enciphered package", [&] { ResEncryption::Install(files[i]); });
        if ((i + 1) % COPY_FILE_NUM != 0)
            continue;
        SetProgress(Share(i + 1, files.size()));
        co_await NextFrame();
    }
}

}
