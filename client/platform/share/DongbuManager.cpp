/*
 * Brings videos and motions between the phone, the web and the folder "dongbu", and reports
 * through callbacks. Motions and videos share the Download task, which fetches into a scratch
 * file, tries again after some failures and leaves the move to the final path to Place. PathOf
 * turns server ids into paths, and an empty path stands for a refused id. Progress lives in
 * m_videoProgress, which motions leave alone.
 */
#include "client/platform/share/DongbuManager.h"

#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/android/PluginTool.h"
#include "client/platform/sdk/ZkSDKCallback.h"
#include "client/platform/share/PhoneAlbum.h"
#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"

namespace Ombrin {

using engine::LogError;
using engine::LogWarning;

namespace {

constexpr int Attempts = 3;
constexpr double StallSeconds = 10;
// In bytes. Other players have made both.
constexpr std::int64_t LargestRecording = 16 << 20, LargestVideo = 512 << 20;
constexpr float DownloadPart = 0.8f, ReceivedPart = 0.9f;
constexpr int SavedMessage = 56256;

// Ids come from servers.
std::string PathOf(const std::string& folder, const std::string& fileId, const char* ending) {
    // A slash could lead out of the folder, and an empty id would leave a bare ending. With "a/b"
    // the result is empty, and Download answers an empty target with ERR_DOWNLOAD_URL.
    const bool isName = !fileId.empty() && fileId.find('/') == std::string::npos;
    return isName ? engine::SafePath(folder, fileId + ending).value_or("") : "";
}

std::string Folder() {
    return ResourcePath::persistentBundlePath() + "/dongbu";
}

}

void DongbuManager::OpenDialogSelVideo(TextCallback chosen) {
    m_chosen = std::move(chosen);
    ZkSDKCallback::InitCallback().OnVideoChosen = engine::Bind<&DongbuManager::OnSelUploadVideo>(this);
    PluginTool::instance().ChoiceVideo();
}

void DongbuManager::OnSelUploadVideo(const std::string& path) {
    // m_chosen is emptied before the call, so a callback that opens the dialog again keeps the one
    // it has just stored.
    if (path.empty())
        LogWarning("Select Video Path is Null");
    else if (!m_chosen)
        LogWarning("CallBack is Null");
    else
        std::exchange(m_chosen, nullptr)(path);
}

void DongbuManager::RequestDongbuVideoStatus(const std::string& url, const std::vector<std::string>& keys,
                                             const std::vector<std::string>& values, TextCallback done) {
    engine::WebRequest request{.address = engine::IsWebAddress(url) ? url : "", .method = "POST"};
    request.form = FormTexts(keys, values);
    request.stallTimeout = StallSeconds;
    engine::StartTask(*this, AskStatus(std::move(request), std::move(done)));
}

// The parameters are values because the task can run on after its caller has returned. A failure
// and an empty answer look the same to the callback.
engine::Task DongbuManager::AskStatus(engine::WebRequest request, TextCallback done) {
    const engine::WebCall call = engine::Web::Start(std::move(request));
    co_await call;
    const engine::WebResult& result = call.Result();
    if (!result.IsFine())
        LogError("The state of a video is unknown: {0}", result.error);
    done(result.IsFine() ? result.body : "");
}

void DongbuManager::CheckDongbuAnimExit(const std::string& fileId, const std::string& url, DownloadCallback done) {
    const std::string target = PathOf(Folder(), fileId, ".anim");
    // A file that is there is enough: done runs before this returns, and the web is not asked. A
    // refused id goes on to Download, which reports it.
    if (!target.empty() && engine::FileExists(target))
        done(0, fileId);
    else
        engine::StartTask(*this, Download(fileId, url, target, std::move(done), false));
}

std::string DongbuManager::GetDongbuVideoSavePath(const std::string& fileId) {
    return PathOf(Folder(), fileId, ".mp4");
}

bool DongbuManager::CheckDongbuVideoExit(const std::string& fileId) const {
    return engine::FileExists(GetDongbuVideoSavePath(fileId));
}

void DongbuManager::DownloadDongbuVideo(const std::string& fileId, const std::string& url, DownloadCallback done) {
    // The old task writes m_videoProgress too, so it is stopped before the value goes back to 0.
    m_videoDownload.Stop();
    m_videoProgress = 0;
    m_videoDownload =
        engine::StartTask(*this, Download(fileId, url, GetDongbuVideoSavePath(fileId), std::move(done), true));
}

engine::Task DongbuManager::Download(std::string fileId, std::string url, std::string target, DownloadCallback done,
                                     bool isVideo) {
    if (!engine::IsWebAddress(url) || target.empty()) {
        done(ERR_DOWNLOAD_URL, fileId);
        co_return;
    }
    // The same file can come twice at once, or again before the web has let go of a download that was stopped.
    const std::string scratch = PathOf(ResourcePath::persistentDataPath() + "/temp",
                                       "tmp" + fileId + "." + std::to_string(++m_downloadCount), ".xj");
    // The attempts share one scratch name: id 7 on the first download gives tmp7.1.xj. Another
    // round follows a failure that is neither a local write nor a lost network.
    for (int attempt = 1; attempt <= Attempts; ++attempt) {
        engine::FileDownload file{.address = url, .path = scratch};
        file.largest = isVideo ? LargestVideo : LargestRecording;
        file.stallTimeout = StallSeconds;
        const engine::WebCall call = engine::Web::Download(std::move(file));
        while (!call.IsDone()) {
            // Half of the first attempt shows 0.5 * 0.8 = 0.4. Later attempts leave the value as
            // it is, so it does not fall back while they start over.
            if (isVideo && attempt == 1)
                m_videoProgress = call.Progress() * DownloadPart;
            co_await engine::NextFrame();
        }
        const engine::WebResult& result = call.Result();
        if (result.IsFine()) {
            if (isVideo)
                m_videoProgress = ReceivedPart;
            // Progress reaches 1 when the file has its final place; if the move fails it stays at
            // 0.9. It is set before done, which may read it.
            const int code = Place(scratch, target);
            if (isVideo && code == 0)
                m_videoProgress = 1;
            done(code, fileId);
            co_return;
        }
        if (result.failure == engine::WebFailure::File) {
            LogError("WWW download write dongbu anim file :{0} error: {1}!", scratch, result.error);
            done(ERR_WRITE_RES, fileId);
            co_return;
        }
        if (engine::Device::Network() == engine::Reachability::None) {
            done(ERR_DOWNLOAD_NETWORK, fileId);
            co_return;
        }
        LogWarning("WWW download dongbu anim {0} error: {1}! download count:{2}", engine::WithoutSecrets(url),
                   result.error, attempt);
    }
    done(ERR_DOWNLOAD_RES, fileId);
}

// Gives the code that done receives, 0 for success. ERR_DELETE_RES stands here for a folder that
// could not be made, which the move needs first.
int DongbuManager::Place(const std::string& scratch, const std::string& target) const {
    if (!engine::MakeFolder(Folder()))
        return ERR_DELETE_RES;
    // The old file stays until the new one has its place.
    return engine::MoveFile(scratch, target) ? 0 : ERR_MOVE_RES;
}

bool DongbuManager::SaveDongbuVideo(const std::string& fileId) const {
    return SaveToAlbum(GetDongbuVideoSavePath(fileId), fileId, ".mp4", SavedMessage);
}

}
