#pragma once

#include "client/core/base/SingleManager.h"
#include "client/platform/share/FileUploader.h"
#include "engine/frame/Task.h"

namespace Ombrin {

// Players film themselves, and a service makes a motion of it for their characters. The scripts speak with the service;
// this moves the files: one upload and one video download at a time, and motions as they are needed.
class DongbuManager : public SingletonBase<DongbuManager> {
public:
    enum ErrorDongbuMsgCodeDefine {
        ERR_DOWNLOAD_NETWORK = -1,
        // No address, or a file id that is no name.
        ERR_DOWNLOAD_URL = -2,
        // Three times.
        ERR_DOWNLOAD_RES = -3,
        ERR_WRITE_RES = -4,
        ERR_DELETE_RES = -5,
        ERR_MOVE_RES = -6,
    };
    using DownloadCallback = engine::Delegate<void(int code, const std::string& fileId)>;
    using TextCallback = engine::Delegate<void(const std::string&)>;

    // Opens the phone's list of videos. The last one who asked hears of the choice.
    void OpenDialogSelVideo(TextCallback chosen);
    void OnSelUploadVideo(const std::string& path);

    void OnRequestUploadFile(const UploadForm& form, TextCallback done) { m_uploader.UploadAsync(form, std::move(done)); }
    std::string RequestUploadFile(const UploadForm& form) const { return m_uploader.Upload(form); }
    float GetUploadFileProgress() const { return m_uploader.curProgress(); }
    void StopUploadFile() { m_uploader.Stop(); }
    // Nothing when it fails.
    void RequestDongbuVideoStatus(const std::string& url, const std::vector<std::string>& keys,
                                  const std::vector<std::string>& values, TextCallback done);

    // Makes sure that a motion is there.
    void CheckDongbuAnimExit(const std::string& fileId, const std::string& url, DownloadCallback done);
    bool CheckDongbuVideoExit(const std::string& fileId) const;
    // Nothing for what is no name.
    static std::string GetDongbuVideoSavePath(const std::string& fileId);
    void DownloadDongbuVideo(const std::string& fileId, const std::string& url, DownloadCallback done);
    float GetCurDownloadDongbuVideoProgress() const { return m_videoProgress; }
    void StopDownloadDongbuVideo() { m_videoDownload.Stop(); }
    // Into the phone's album.
    bool SaveDongbuVideo(const std::string& fileId) const;

private:
    engine::Task Download(std::string fileId, std::string url, std::string target, DownloadCallback done,
                          bool isVideo);
    int Place(const std::string& scratch, const std::string& target) const;
    engine::Task AskStatus(engine::WebRequest request, TextCallback done);

    FileUploader m_uploader;
    TextCallback m_chosen;
    engine::TaskHandle m_videoDownload;
    float m_videoProgress = 0;
    int m_downloadCount = 0;
};

}
