#include "client/resources/update/UpdateAppController.h"

#include "client/core/storage/FileUtils.h"
#include "client/platform/android/PluginTool.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/update/UpdateManager.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"
#include "engine/files/Preferences.h"
#include "engine/frame/Clock.h"
#include "engine/runtime/Runtime.h"

namespace Ombrin {

using engine::LogWarning;
using engine::Preferences;

namespace {

constexpr double StallTimeout = 10;
constexpr double PauseAfterFailure = 1;
constexpr double ReadInterval = 0.025;
constexpr const char* VersionKey = "app_version_key";
constexpr const char* SizeKey = "app_size_key";
constexpr const char* CrcKey = "app_crc_key";

bool IsApplication(const std::string& url) {
    return url.ends_with(".apk");
}

std::string AppFolder() {
    return ResourcePath::persistentDataPath() + "/App";
}

// One address may serve one version after the other. Their halves must not be put together.
std::string Partial(const std::string& path, std::int32_t version) {
    return engine::Format("{0}.{1}.part", path, version);
}

// Whatever belongs to other versions.
void DeleteOthers(const std::string& path, std::int32_t version) {
    for (const std::string& file : engine::ListFiles(AppFolder())) {
        if (file != path && file != Partial(path, version))
            engine::DeleteFile(file);
    }
}

// That this file is the whole application of this version.
void Record(const std::string& path, std::int32_t version) {
    const std::int64_t size = engine::FileSize(path).value_or(0);
    const std::string crc = FileCRC32::GetStrCrc(path);
    engine::LogInfo("DownloadApp end version = {0}, size = {1}, crc = {2}", version, size, crc);
    Preferences::SetInteger(VersionKey, version);
    Preferences::SetInteger(SizeKey, size);
    Preferences::SetText(CrcKey, crc);
    Preferences::Flush();
}

bool IsRecorded(const std::string& path, std::int32_t version) {
    return engine::FileExists(path) && Preferences::Integer(VersionKey) == version &&
           Preferences::Integer(SizeKey) == engine::FileSize(path).value_or(-1) &&
           Preferences::Text(CrcKey) == FileCRC32::GetStrCrc(path);
}

}

std::string UpdateAppController::LocalAppFilePath(const std::string& url) {
    return engine::SafePath(AppFolder(), url.substr(url.rfind('/') + 1)).value_or("");
}

bool UpdateAppController::OpenUpdateURL(const std::string& url) {
    if (!engine::IsWebAddress(url)) {
        LogWarning("OpenUpdateURL refuses {0}", engine::WithoutSecrets(url));
        return false;
    }
    m_localAppFilePath = LocalAppFilePath(url);
    if (!IsApplication(url) || m_localAppFilePath.empty()) {
        engine::Application::OpenAddress(url);
        return false;
    }
    ShowUIInfo(EUpdate_App);
    m_updateAppUrl = url;
    m_version = UpdateManager::GetInstance().application().client_version();
    engine::LogInfo("StaHttpWebDownload localFilePath = {0}", m_localAppFilePath);
    if (IsRecorded(m_localAppFilePath, m_version)) {
        Install(m_localAppFilePath);
        return true;
    }
    engine::DeleteFile(m_localAppFilePath);
    DeleteOthers(m_localAppFilePath, m_version);
    m_work = Work::Foreground;
    StartCall();
    return true;
}

void UpdateAppController::StartCall() {
    engine::FileDownload download{.address = m_updateAppUrl,
                                  .path = m_localAppFilePath,
                                  .partial = Partial(m_localAppFilePath, m_version),
                                  .resumes = true,
                                  .stallTimeout = StallTimeout};
    if (m_work == Work::Background)
        download.mayTake = [pace = m_pace](std::size_t bytes) { return pace->MayTake(bytes); };
    m_call = engine::Web::Download(std::move(download));
}

void UpdateAppController::EachFrame() {
    if (m_call.Length() > 0) {
        m_curDownloadAppPos = m_call.Received();
        m_totalDownloadSize = m_call.Length();
    }
    if (m_work == Work::Foreground)
        WatchForeground();
    else if (m_work == Work::Background)
        WatchBackground();
}

void UpdateAppController::WatchForeground() {
    ShowDownloadAppInfo(curDownloadAppPos(), totalDownloadSize());
    if (!m_call.IsDone())
        return;
    const engine::WebCall call = std::exchange(m_call, {});
    m_work = Work::None;
    if (call.Result().IsFine()) {
        Record(m_localAppFilePath, m_version);
        return Install(m_localAppFilePath);
    }
    LogWarning("StaHttpWebDownload {0}", call.Result().error);
    ShowUIInfo(EUpdate_AppFailed, {.text = m_updateAppUrl,
                                   .onFirst = engine::Bind<&UpdateAppController::RetryUpdateApp>(this),
                                   .onSecond = engine::Bind<&QuitGame>()});
}

void UpdateAppController::Install(const std::string& filePath) {
    StartTask(InstallApp(filePath));
}

engine::Task UpdateAppController::InstallApp(std::string filePath) {
    engine::Guarded("installer", [&] { PluginTool::instance().Install(filePath); });
    co_await engine::NextFrame();
    engine::Runtime::Quit();
}

void UpdateAppController::StaBackgroundUpdateApp(const std::string& url, std::int32_t appSize,
                                                 engine::Delegate<void()> callback) {
    const std::string path = LocalAppFilePath(url);
    if (!engine::IsWebAddress(url) || !IsApplication(url) || path.empty() || m_work != Work::None)
        return;
    engine::LogInfo("BackgroundUpdateApp localFilePath = {0}", path);
    m_work = Work::Background;
    m_updateAppUrl = url;
    m_localAppFilePath = path;
    m_version = UpdateManager::GetInstance().application().real_latest_version();
    m_curDownloadAppPos = engine::FileSize(Partial(path, m_version)).value_or(0);
    m_updateAppSize = appSize;
    m_onBackgroundUpdateEnd = std::move(callback);
    m_tryRequestHttpCount = s_TryRequestHttpMaxCnt;
    m_updateFrame = s_CheckNetInterval;
}

void UpdateAppController::WatchBackground() {
    if (m_updateFrame++ >= s_CheckNetInterval) {
        m_updateFrame = 0;
        PauseUpdate(engine::Device::Network() != engine::Reachability::LocalNetwork);
    }
    m_pace->Give(static_cast<std::int64_t>(s_MaxReadStreamSize * engine::Clock::UnscaledFrameTime() / ReadInterval) +
                 1);
    if (m_work != Work::Background || m_isPauseUpdate)
        return;
    if (!m_call && engine::Clock::UnscaledTime() >= m_nextStart)
        StartCall();
    if (!m_call || !m_call.IsDone())
        return;
    const engine::WebCall call = std::exchange(m_call, {});
    const engine::WebResult& result = call.Result();
    if (result.IsFine())
        return UpdateComplete(0);
    LogWarning("DownloadApp {0}", result.error);
    m_nextStart = engine::Clock::UnscaledTime() + PauseAfterFailure;
    if (result.failure == engine::WebFailure::File)
        UpdateComplete(ERR_WRITE_APP);
    else if (--m_tryRequestHttpCount <= 0)
        UpdateComplete(result.status == 0 ? ERR_HTTP_REQUEST : ERR_DOWNLOAD_APP);
}

void UpdateAppController::PauseUpdate(bool pause) {
    if (pause == m_isPauseUpdate)
        return;
    const std::int64_t free = PluginTool::instance().GetInstallAssetsSDCardSize();
    if (!pause && free > 0 && free <= (std::int64_t(m_updateAppSize) + s_NeedExtraSpaceSize) << 20)
        return UpdateComplete(ERR_NO_ENOUGH_SPACE);
    m_isPauseUpdate = pause;
    // What has come so far stays.
    m_call = {};
}

void UpdateAppController::UpdateComplete(int code) {
    m_work = Work::None;
    m_call = {};
    m_isPauseUpdate = true;
    if (code == 0)
        Record(m_localAppFilePath, m_version);
    else
        engine::LogInfo("Background updateApp fail : {0}", code);
    const engine::Delegate<void()> ended = std::exchange(m_onBackgroundUpdateEnd, {});
    ended();
}

bool UpdateAppController::CheckEnableInstallLatestApp(const std::string& url, std::int32_t version, bool checkDel) {
    const std::string path = IsApplication(url) ? LocalAppFilePath(url) : "";
    if (path.empty())
        return false;
    engine::LogInfo("CheckEnableInstallLatestApp localFilePath = {0}", path);
    if (checkDel)
        DeleteOthers(path, version);
    if (!engine::FileExists(path) || IsRecorded(path, version))
        return engine::FileExists(path);
    LogWarning("{0} is not the whole application of version {1}", path, version);
    engine::DeleteFile(path);
    return false;
}

}
