#pragma once

#include <deque>

#include "client/resources/filelist/FileListSaver.h"
#include "client/resources/partial/HttpDownloadFile.h"
#include "client/resources/partial/MiniUpdateDelegate.h"
#include "client/resources/partial/MissingPackages.h"
#include "client/resources/web/WebAnswers.h"
#include "engine/base/Setting.h"
#include "engine/object/Component.h"
#include "engine/web/Web.h"

namespace Ombrin {

// Fetches what a partial installation lacks while the player plays, one package at a time: forced ones first, then
// those that somebody waits for, then the rest. It exists until nothing is missing.
//
// What the server refuses stays missing, and is left alone for this run. When nothing else is left the download ends,
// and the next run tries again.
class MiniUpdateController : public engine::Component {
public:
    using ResUpdateComplete = MiniUpdateDelegate::ResUpdateComplete;

    enum ErrorMsgCodeDefine {
        ERR_DOWNLOAD_FILELIST1_TIMEOUT = -6,
        ERR_DOWNLOAD_FILELIST1 = -7,
        ERR_LOAD_FILELIST1 = -8,
    };

    // The local list is saved when more packages than this have arrived, or more MiB.
    static inline engine::Setting<std::int32_t> s_DownloadSaveCount{50};
    static inline engine::Setting<std::int32_t> s_DownloadSaveSize{30};
    // Frames between two looks at the network.
    static inline engine::Setting<std::int32_t> s_CheckNetInterval{100};

    static MiniUpdateController& instance();
    static bool Exists() { return s_Instance != nullptr; }

    void Init(const std::string& resUrl, const std::string& standbyResUrl);
    // MiniUpdateCheck.cpp: finds out what is missing; 0 is success. The first tries one address after the other while
    // they hang, the second has a standby address for errors.
    engine::Pending<int> CheckMiniUpdate();
    engine::Pending<int> CheckMiniUpdateEx();
    void AnalysisMiniResUpdate(const FileList& server, const FileList& local);
    void Clear();
    // The resource update leaves the packages to this that both would fetch, and this forgets the others.
    void RemoveMiniUpdateRes(FileList::Entries& downloadList);

    // Begins, paused as it is.
    void StartupUpdate();
    // False when there is nothing to fetch, or no space for it.
    bool PauseUpdate(bool pause);
    bool IsPauseUpdate() const { return m_isPauseUpdate; }
    // The callback hears how the whole download ends.
    bool ForceDownloadAllRes(ResUpdateComplete callback);
    // Even while the rest is paused. The last one that was forced comes first.
    void ForceDownloadRes(const std::string& bundleName);
    void RaiseResPriority(const std::string& bundleName);
    // -1 when nothing of it is missing.
    std::int64_t RegisterResUpdateDel(const std::vector<std::string>& resPathList, ResUpdateComplete callback,
                                      engine::ValueList args);

    const BundleInfo* GetMiniBundleInfo(const std::string& bundleName) const { return m_downloadList.Find(bundleName); }
    // Whether it is here, and how much of it.
    bool IsMiniBundleDownloaded(const BundleInfo& info, std::int64_t& size) const;
    std::int64_t totalDownloadSize() const { return m_totalDownloadSize; }
    std::int64_t needDownloadSize() const { return m_downloadList.Size(); }
    // Of the package on its way.
    std::int64_t curDownloadBundleSize() const { return m_call ? m_call.Received() : 0; }
    bool CheckLocalSpaceEnough(std::int64_t size, bool resetSize);
    bool isMiniClientReady() const { return m_isMiniClientReady; }

    // Leaves everything that is missing to somebody else, and rests until that one gives back what could not be
    // fetched.
    FileList::Entries HandOver();
    void TakeBack(FileList::Entries left);

    void EachFrame() override;
    void FocusChanged(bool hasFocus) override;
    void Quitting() override;

private:
    struct MiniBundleInfo {
        std::string name;
        int m_tryCount = 0;
    };
    using ForcedPackages = std::deque<MiniBundleInfo>;

    engine::Task RunCheck(std::shared_ptr<engine::PendingState<int>> result);
    engine::Task RunCheckEx(std::shared_ptr<engine::PendingState<int>> result);
    int TakeAnswer(const PackageAnswer& answer);
    void BeginCheck();
    int EndCheck(int code);

    void CheckNetwork();
    const BundleInfo* ChooseNext();
    void StartNext();
    void OnDownloaded(const engine::WebResult& result);
    void OnArrived(const BundleInfo& info);
    void OnFailed(const BundleInfo& info, const engine::WebResult& result);
    void Refuse(const std::string& bundleName);
    void TellRefused();
    void PauseWithoutSpace(bool resetSize);
    bool IsOver() const;
    void End();
    void TellEnd(bool success);
    ForcedPackages::iterator FindForced(const std::string& bundleName);
    void RemoveForced(const std::string& bundleName);
    FileList& localFileList();
    // While the player plays, and before anybody else reads the list. False when that fails.
    void WriteFileListMeanwhile();
    bool WriteFileListInfo();

    std::string m_resUpdateUrl, m_standbyResUpdateUrl;
    MissingPackages m_downloadList;
    std::deque<std::string> m_priorityList;
    ForcedPackages m_forceDownloadList;
    // Somebody waits for these though they were refused before.
    std::vector<std::string> m_refusedToTell;
    std::unordered_map<std::string, int> m_damagedCounts;

    bool m_startupUpdate = false;
    bool m_isPauseUpdate = true;
    bool m_isMiniClientReady = false;
    std::int64_t m_localSDCardSize = INT64_MAX;
    std::int64_t m_totalDownloadSize = 0;
    // Since the local list was saved.
    std::int32_t m_tmpDownloadedCount = 0;
    std::int64_t m_tmpDownloadedSize = 0;
    std::optional<FileList> m_localFileList;
    FileListSaver m_saver;

    int m_updateFrame = 0, m_curNetState = 0;
    ResUpdateComplete m_onMiniUpdateComplete;

    engine::WebCall m_call;
    std::string m_curDownloadBundle;
    double m_nextStart = 0;
    std::shared_ptr<HttpDownloadFile> m_pace = std::make_shared<HttpDownloadFile>();

    static inline engine::Ref<MiniUpdateController> s_Instance;
};

}
