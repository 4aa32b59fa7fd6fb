/*
 * Brings files into the persistent folder and pictures into textures, each in a coroutine of its
 * own. DownLoad answers at once when the file and its stored version match; otherwise, for type 1,
 * Fetch loads into a temporary file and moves it to the target once it is complete. Pictures stay
 * in memory and go on to DecodeWebPicture.
 */
#include "client/resources/web/DownLoadMgr.h"

#include "client/core/base/RootUtility.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/resources/web/WebPicture.h"
#include "engine/base/Address.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Path.h"
#include "engine/web/Web.h"

namespace Ombrin {

using engine::Ref;
using engine::Texture2D;

namespace {

using FileCallback = engine::Delegate<void(bool)>;
using ImageCallback = engine::Delegate<void(bool, const Ref<Texture2D>&)>;

// Seconds without a byte.
constexpr double StallTimeout = 10;

engine::Task Fetch(std::string path, std::string arrival, std::string target, FileCallback call_back) {
    engine::FileDownload download{.address = path, .path = arrival, .stallTimeout = StallTimeout};
    const engine::WebCall call = engine::Web::Download(std::move(download));
    co_await call;
    std::string error = call.Result().error;
    // A call can end without an error and still leave nothing on disk. An empty file counts as a
    // failure, so that it does not replace a target that is already there.
    if (error.empty() && engine::FileSize(arrival) == 0)
        error = "-------------- no bytes";
    // The move is tried only after a good download, so a failed one leaves the old target as it
    // was.
    const bool isThere = error.empty() && engine::MoveFile(arrival, target, &error);
    if (!isThere) {
        engine::DeleteFile(arrival);
        engine::LogError("{0} {1}", engine::WithoutSecrets(path), error);
    }
    engine::Guarded("download answer", [&] { call_back(isThere); });
}

engine::Task FetchImage(std::string url, ImageCallback callback) {
    const engine::WebCall call = engine::Web::Start({.address = url, .stallTimeout = StallTimeout});
    co_await call;
    if (call.Result().IsFine()) {
        // From here on the decoder gives the answer, so the coroutine ends without reaching the
        // call below. A damaged picture arrives as false with a null texture.
        DecodeWebPicture(call.Result().body, url,
                         [callback](const Ref<Texture2D>& texture) { callback(texture != nullptr, texture); });
        co_return;
    }
    engine::LogError("texture request ++ {0}", call.Result().error);
    engine::Guarded("picture answer", [&] { callback(false, Ref<Texture2D>()); });
}

}

void DownLoadMgr::DownLoad(int down_type, const std::string& path, int version, FileCallback call_back) {
    // "a/b.png" gives "b.png". Without a slash rfind returns npos, and npos + 1 wraps to 0, so the
    // whole path is the name.
    const std::string name = path.substr(path.rfind('/') + 1);
    if (name.empty())
        return;
    const auto target = engine::SafePath(engine::Folders::Persistent(), name);
    if (!target) {
        engine::LogError("{0} names no file", engine::WithoutSecrets(path));
        return call_back(false);
    }
    if (engine::FileExists(*target) && PlayerPrefsManager::ReadLocalDatabase(name, -1) == version)
        return call_back(true);
    // The counter gives each download its own temporary file: two for b.png write to b.png.1.tmp
    // and b.png.2.tmp and cannot mix their bytes.
    if (down_type == 1)
        engine::StartTask(
            CoroutineManager::Instance(),
            Fetch(path, engine::Format("{0}.{1}.tmp", *target, ++m_downloads), *target, std::move(call_back)));
}

void DownLoadMgr::DownloadImage(const std::string& url, ImageCallback callback) {
    engine::StartTask(CoroutineManager::Instance(), FetchImage(url, std::move(callback)));
}

}
