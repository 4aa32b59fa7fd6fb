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
    return engine::Format("_{0}", AssetBundleRequestorManager::s_ResVersion);
}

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
    m_Request = std::move(request);
    m_ResponseCallback = std::move(callback);
    m_UpdateProgressCallback = std::move(progressCallback);
    m_ABReqStateType = EABReqStateType::EABReqState_Waiting;
    return true;
}

void AssetBundleRequestor::Clear() {
    m_Request = {};
    m_ResponseCallback = nullptr;
    m_UpdateProgressCallback = nullptr;
    m_Progress = 0;
    m_Call = {};
    m_Opening = {};
    m_ABReqStateType = EABReqStateType::EABReqState_Free;
}

void AssetBundleRequestor::ForgetCopies() {
    engine::DeleteFolder(CacheFolder());
}

void AssetBundleRequestor::EachFrame() {
    switch (m_ABReqStateType) {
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
    m_RequestTimeout = Clock::UnscaledTime() + m_Request.timeout;
    m_ProgressTimeout = Clock::UnscaledTime() + m_Request.timeout * m_Request.timeoutRate;
    m_Progress = 0;
    m_ABReqStateType = EABReqStateType::EABReqState_Downloading;
    engine::LogInfo("new WWW {0}-- retryTimes {1} ---------------------- {2} --- {3}",
                    engine::WithoutSecrets(m_Request.url), m_Request.retryTimes, Clock::Time(), Clock::Frame());
    m_CachePath = m_Request.useCache && engine::IsWebAddress(m_Request.url) ? CachePath(m_Request.url) : "";
    m_IsCopy = !m_CachePath.empty() && engine::FileExists(m_CachePath);
    m_Call = engine::Web::Start({.address = m_IsCopy ? "file://" + m_CachePath : m_Request.url});
}

void AssetBundleRequestor::Watch() {
    if (!m_Call.IsDone() && Clock::UnscaledTime() <= m_RequestTimeout) {
        if (m_Progress != m_Call.Progress()) {
            m_Progress = m_Call.Progress();
            m_UpdateProgressCallback(m_Progress);
        }
        if (Clock::UnscaledTime() <= m_ProgressTimeout || m_Progress >= m_Request.timeoutRate)
            return;
        StartUpLogUtil::AddLog(engine::Format("ABRTimeout_2_{0}_{1}", m_Progress, m_Request.timeoutRate));
        return Fail(ERR_DOWNLOAD_TIMEOUT, "request time out!");
    }
    StartUpLogUtil::AddLog(engine::Format("ABRTimeout_1_{0}", m_Progress));
    m_UpdateProgressCallback(1);
    if (!m_Call.IsDone())
        return Fail(ERR_DOWNLOAD_TIMEOUT, "request time out!");
    if (!m_Call.Result().IsFine())
        return Fail(ERR_DOWNLOAD_FAIL, m_Call.Result().error);
    TakePackage(m_Call.Result().body);
}

void AssetBundleRequestor::TakePackage(const std::string& bytes) {
    const bool isWhole = IsWhole(bytes);
    // The server has a sound one.
    if (!isWhole && m_IsCopy && engine::DeleteFile(m_CachePath)) {
        m_ABReqStateType = EABReqStateType::EABReqState_Waiting;
        return;
    }
    if (!isWhole)
        return Fail(ERR_DOWNLOAD_FAIL, "what was downloaded is no package, or damaged");
    if (!m_CachePath.empty() && !m_IsCopy)
        KeepCopy(m_CachePath, bytes);
    m_Opening = engine::PackageStore::OpenBytesAsync(bytes);
    m_ABReqStateType = EABReqStateType::EABReqState_Opening;
}

void AssetBundleRequestor::Open() {
    if (m_Opening.IsDone())
        End(std::exchange(m_Opening, {}).Result(), 0);
}

void AssetBundleRequestor::Fail(int code, const std::string& error) {
    engine::LogError("{0} --- error : www {1}------------ {2} ---- {3}", engine::WithoutSecrets(m_Request.url), error,
                     Clock::Time(), Clock::Frame());
    m_Call = {};
    if (m_Request.retryTimes <= 0)
        return End({}, code);
    m_Request.retryTimes -= 1;
    m_ABReqStateType = EABReqStateType::EABReqState_Waiting;
}

void AssetBundleRequestor::End(const engine::Ref<engine::Package>& package, int code) {
    m_Call = {};
    m_ABReqStateType = EABReqStateType::EABReqState_Free;
    engine::Guarded("package answer", [&] { m_ResponseCallback(package, code); });
}

}
