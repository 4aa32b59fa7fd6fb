#pragma once

#include "client/resources/filelist/FileListSaver.h"
#include "engine/life/Delegate.h"
#include "engine/object/Component.h"
#include "engine/web/Web.h"

namespace Ombrin {

// Downloads the packages of a resource update. They are handed over far ahead, so that the web has something to fetch
// however long a frame lasts. A package gets three attempts; those that fail get
// another round, which begins at the standby address. What arrived is kept whatever happens.
class UpdateResController : public engine::Component {
public:
    using UpdateResComplete = engine::Delegate<void(int code)>;

    enum ErrorMsgCodeDefine { ERR_DOWNLOAD_RES = -4, ERR_DOWNLOAD_NETWORK = -5 };

    static constexpr int DOWNLOAD_SAVE_COUNT = 50;
    static constexpr std::size_t MAX_DOWNLOADING_COUNT = 480;

    // All in which the server's version differs.
    void StartUpdateRes(FileList localFileList, const FileList& serverFileList, UpdateResComplete onUpdateResComplete);
    // These packages, without a question.
    void ForceDownloadRes(FileList::Entries downloadList, UpdateResComplete onUpdateResComplete);
    // Whether the packages that the partial-download client would fetch come now, or later by its own download.
    void OnSetBackgroundUpdate(bool forceUpdate);
    void ContinueDownloadRes();
    // What was not fetched; it is forgotten here.
    FileList::Entries GetLeftDownloadList();

    bool isDowloadingRes() const;

    void EachFrame() override;
    void Quitting() override;

private:
    struct Slot {
        // Without a name nothing is on its way.
        BundleInfo info;
        std::string url;
        int count = 0;
        engine::WebCall call;

        bool IsFree() const { return info.bundleName.empty(); }
    };

    engine::Task AskForChoice();
    void TryContinueDownloadRes();
    void BeginPass(FileList::Entries list, const std::string& url);
    void ActionDownloadRes(const std::string& url);
    void StartAttempt(Slot& slot);
    void EndAttempt(Slot& slot, const engine::WebResult& result);
    void ResDownloaded(Slot& slot, bool success);
    void ActionDownloadComplete();
    void GiveUpAttempts();
    bool SaveList();
    void End(int code);
    void ShowProgress() const;

    UpdateResComplete m_updateResComplete;
    FileList m_localFileList;
    // The last one is the next.
    FileList::Entries m_downloadList;
    FileList::Entries m_downloadFailList;
    std::array<Slot, MAX_DOWNLOADING_COUNT> m_downloadingResInfos;

    std::int64_t m_totalDownloadSize = 0, m_curDownloadedSize = 0;
    int m_totalDowloadCount = 0, m_curDownloadedCount = 0;
    // Attempts since the local list was saved.
    int m_tmpDownloadedCount = 0;
    double m_nextSave = 0;
    FileListSaver m_saver;
    bool m_restartDownload = false;
    bool m_isRunning = false;
};

}
