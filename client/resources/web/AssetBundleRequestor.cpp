/*
 * Loads one package at a time from the web, a cached copy or the application's own files.
 * StartWWWRequest only stores the request; EachFrame then drives it from waiting through
 * downloading and opening back to free. A failed attempt returns to waiting while retries are
 * left. The response callback gets the package or an error code at the end, unless Clear drops the
 * request first without an answer.
 */
#include "client/resources/web/AssetBundleRequestor.h"

#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/web/AssetBundleRequestorManager.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Clock;

namespace {

std::string CacheFolder() {
    return engine::Folders::Temporary() + "/packages";
}

// Copies of one version end like this.
std::string VersionEnding() {
    // The underscore keeps versions apart: without it, a copy of version 12 would also end like
    // one of version 2.
    return engine::Format("_{0}", AssetBundleRequestorManager::s_ResVersion);
}

// Without a positive version the path is empty, which turns the cache off for the request. The
// digest gives a file name free of the address's slashes.
std::string CachePath(const std::string& url) {
    return AssetBundleRequestorManager::s_ResVersion <= 0
               ? ""
               : engine::Format("{0}/{1}{2}", CacheFolder(), engine::Md5Of(url), VersionEnding());
}

// And drops those of other versions, which nobody will ask for.
void KeepCopy(const std::string& path, const std::string& bytes) {
    for (const std::string& copy : engine::ListFiles(CacheFolder())) {
        if (!copy.ends_with(VersionEnding()))
            engine::DeleteFile(copy);
    }
    engine::ReplaceFile(path, bytes);
}

// Opening a package looks at its index alone.
bool IsWhole(const std::string& bytes) {
    // Reading every entry finds damage behind a good index. Bytes that are no package skip the
    // loop and give false.
    const auto package = engine::PackageFile::FromBytes(bytes);
    for (std::size_t i = 0; package && i < package->FileNames().size(); ++i) {
        if (!package->Read(i))
            return false;
    }
    return package != nullptr;
}

}

bool AssetBundleRequestor::StartWWWRequest(Request request, ResponseDelegate callback,
                                           UpdateProgressDelegate progressCallback) {
    // From the web, or what came with the application.
    if (!engine::IsWebAddress(request.url) && !request.url.starts_with(engine::Folders::Packaged() + "/")) {
        engine::LogError("\"{0}\" is no address for packages", engine::WithoutSecrets(request.url));
        return false;
    }
    m_request = std::move(request);
    m_responseCallback = std::move(callback);
    m_updateProgressCallback = std::move(progressCallback);
    m_abReqStateType = EABReqStateType::EABReqState_Waiting;
    return true;
}

void AssetBundleRequestor::Clear() {
    m_request = {};
    m_responseCallback = nullptr;
    m_updateProgressCallback = nullptr;
    m_progress = 0;
    m_call = {};
    m_opening = {};
    m_abReqStateType = EABReqStateType::EABReqState_Free;
}

void AssetBundleRequestor::ForgetCopies() {
    engine::DeleteFolder(CacheFolder());
}

void AssetBundleRequestor::EachFrame() {
    switch (m_abReqStateType) {
    case EABReqStateType::EABReqState_Free:
        return;
    case EABReqStateType::EABReqState_Waiting:
        return Begin();
    case EABReqStateType::EABReqState_Downloading:
        return Watch();
    case EABReqStateType::EABReqState_Opening:
        return Open();
    }
}

void AssetBundleRequestor::Begin() {
    // Each attempt sets two deadlines: with a timeout of 10 and a rate of 0.5, progress must have
    // reached 0.5 once 5 has passed, and the download must be done by 10.
    m_requestTimeout = Clock::UnscaledTime() + m_request.timeout;
    m_progressTimeout = Clock::UnscaledTime() + m_request.timeout * m_request.timeoutRate;
    m_progress = 0;
    m_abReqStateType = EABReqStateType::EABReqState_Downloading;
    engine::LogInfo("new WWW {0}-- retryTimes {1} ---------------------- {2} --- {3}",
                    engine::WithoutSecrets(m_request.url), m_request.retryTimes, Clock::Time(), Clock::Frame());
    m_cachePath = m_request.useCache && engine::IsWebAddress(m_request.url) ? CachePath(m_request.url) : "";
    // Looked up in each attempt, so one that follows a deleted copy goes to the web.
    m_isCopy = !m_cachePath.empty() && engine::FileExists(m_cachePath);
    m_call = engine::Web::Start({.address = m_isCopy ? "file://" + m_cachePath : m_request.url});
}

void AssetBundleRequestor::Watch() {
    if (!m_call.IsDone() && Clock::UnscaledTime() <= m_requestTimeout) {
        if (m_progress != m_call.Progress()) {
            m_progress = m_call.Progress();
            m_updateProgressCallback(m_progress);
        }
        if (Clock::UnscaledTime() <= m_progressTimeout || m_progress >= m_request.timeoutRate)
            return;
        StartUpLogUtil::AddLog(engine::Format("ABRTimeout_2_{0}_{1}", m_progress, m_request.timeoutRate));
        return Fail(ERR_DOWNLOAD_TIMEOUT, "request time out!");
    }
    StartUpLogUtil::AddLog(engine::Format("ABRTimeout_1_{0}", m_progress));
    // Reached after success, an error or the full timeout alike, so 1 says that the attempt is
    // over, not that it worked.
    m_updateProgressCallback(1);
    if (!m_call.IsDone())
        return Fail(ERR_DOWNLOAD_TIMEOUT, "request time out!");
    if (!m_call.Result().IsFine())
        return Fail(ERR_DOWNLOAD_FAIL, m_call.Result().error);
    TakePackage(m_call.Result().body);
}

void AssetBundleRequestor::TakePackage(const std::string& bytes) {
    const bool isWhole = IsWhole(bytes);
    // The server has a sound one.
    if (!isWhole && m_isCopy && engine::DeleteFile(m_cachePath)) {
        // This costs no retry. It is reached only once the copy is deleted, or Begin would find
        // the same copy again and again; a failed deletion goes on to Fail, which does count.
        m_abReqStateType = EABReqStateType::EABReqState_Waiting;
        return;
    }
    if (!isWhole)
        return Fail(ERR_DOWNLOAD_FAIL, "what was downloaded is no package, or damaged");
    if (!m_cachePath.empty() && !m_isCopy)
        KeepCopy(m_cachePath, bytes);
    // m_call is kept, so the bytes stay in memory until End.
    m_opening = engine::PackageStore::OpenBytesAsync(bytes);
    m_abReqStateType = EABReqStateType::EABReqState_Opening;
}

void AssetBundleRequestor::Open() {
    if (m_opening.IsDone())
        End(std::exchange(m_opening, {}).Result(), 0);
}

void AssetBundleRequestor::Fail(int code, const std::string& error) {
    engine::LogError("{0} --- error : www {1}------------ {2} ---- {3}", engine::WithoutSecrets(m_request.url), error,
                     Clock::Time(), Clock::Frame());
    m_call = {};
    // retryTimes counts further attempts: 2 allows three in all. The next begins in a later frame,
    // through the waiting state.
    if (m_request.retryTimes <= 0)
        return End({}, code);
    m_request.retryTimes -= 1;
    m_abReqStateType = EABReqStateType::EABReqState_Waiting;
}

void AssetBundleRequestor::End(const engine::Ref<engine::Package>& package, int code) {
    m_call = {};
    m_abReqStateType = EABReqStateType::EABReqState_Free;
    // Nothing is changed after the callback, so what it sets on this object stands.
    engine::Guarded("package answer", [&] { m_responseCallback(package, code); });
}

}
