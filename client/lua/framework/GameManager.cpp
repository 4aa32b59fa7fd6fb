#include "client/lua/framework/GameManager.h"

#include "client/core/framework/ManagerName.h"
#include "client/lua/host/AppConst.h"
#include "client/lua/host/LuaManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"
#include "engine/frame/Clock.h"

namespace Voltis {

using Ombrin::NotiConst;
using Ombrin::ResourcePath;

namespace {

constexpr const char* ListName = "files.txt";
constexpr double ListTimeout = 30;

std::string LuaFolder() {
    return ResourcePath::persistentBundlePath() + "/lua";
}

std::string VersionStamp() {
    const std::tm now = engine::Clock::LocalDate();
    return engine::Format("{0:D4}{1:D2}{2:D2}{3:D2}{4:D2}{5:D2}", now.tm_year + 1900, now.tm_mon + 1, now.tm_mday,
                          now.tm_hour, now.tm_min, now.tm_sec);
}

}

void GameManager::Started() {
    GetObject().Persist();
    engine::Device::SetKeepsAwake(true);
    engine::Clock::SetTargetFrameRate(AppConst::GameFrameRate);
}

void GameManager::Destroyed() {
    if (const auto scripts = LuaManager::Instance())
        scripts->Close();
    engine::LogInfo("~GameManager was destroyed");
}

void GameManager::OnInitialize() {
    if (const auto scripts = LuaManager::Instance()) {
        scripts->InitStart();
        scripts->RequireFile("Logic/Game");
    }
    Util::Call("Game", "OnInitOK");
    initialize = true;
}

void GameManager::Note(const char* message, const std::string& text) {
    facade().SendMessageCommand(message, text);
}

void GameManager::CheckExtractResource() {
    const bool isExtracted = engine::FileExists(LuaFolder() + "/" + ListName);
    StartTask(isExtracted ? OnUpdateResource() : OnExtractResource());
}

std::vector<GameManager::ListedFile> GameManager::ReadList(std::string_view text) {
    std::vector<ListedFile> files;
    for (const std::string_view line : engine::Split(text, '\n')) {
        const std::vector<std::string_view> parts = engine::Split(line, '|');
        if (!engine::Trim(line).empty())
            files.push_back({std::string(engine::Trim(parts[0])),
                             parts.size() > 1 ? std::string(engine::Trim(parts[1])) : std::string()});
    }
    return files;
}

engine::Task GameManager::OnExtractResource() {
    const std::string source = ResourcePath::streamingBundlePath() + "/lua";
    Note(NotiConst::UPDATE_PROGRESS, "dataPath:  " + ResourcePath::persistentBundlePath());
    Note(NotiConst::UPDATE_EXTRACT, "resPath:  " + ResourcePath::streamingBundlePath());
    engine::DeleteFolder(LuaFolder());
    const std::string list = engine::ReadFile(source + "/" + ListName).value_or("");
    for (const ListedFile& file : ReadList(list)) {
        Note(NotiConst::UPDATE_MESSAGE, "正在解包文件:>" + file.name);
        const auto from = engine::SafePath(source, file.name), to = engine::SafePath(LuaFolder(), file.name);
        if (from && to)
            engine::CopyFile(*from, *to);
        co_await engine::EndOfFrame();
    }
    // Last: it says that the rest is there.
    engine::ReplaceFile(LuaFolder() + "/" + ListName, list);
    Note(NotiConst::UPDATE_MESSAGE, "解包完成!!!");
    co_await engine::Seconds(0.1);
    StartTask(OnUpdateResource());
}

engine::Task GameManager::OnUpdateResource() {
    if (!AppConst::UpdateMode)
        co_return;
    const std::string stamp = "?v=" + VersionStamp();
    engine::WebRequest request;
    request.address = AppConst::WebUrl.Get() + ListName + stamp;
    request.timeout = ListTimeout;
    const engine::WebCall call = engine::Web::Start(std::move(request));
    co_await call;
    if (!call.Result().IsFine()) {
        OnUpdateFailed("");
        co_return;
    }
    for (const ListedFile& file : ReadList(call.Result().body)) {
        const auto path = engine::SafePath(LuaFolder(), file.name);
        if (!path || (engine::FileExists(*path) && engine::Md5OfFile(*path) == file.md5))
            continue;
        const std::string address = AppConst::WebUrl.Get() + file.name + stamp;
        engine::LogInfo("{0}", address);
        Note(NotiConst::UPDATE_DOWNLOAD, "downloading>>" + address);
        BeginDownload(address, {*path, file.md5});
        while (!m_downloadFiles.contains(*path))
            co_await engine::NextFrame();
        if (!m_downloadFiles[*path]) {
            OnUpdateFailed(file.name);
            co_return;
        }
    }
    engine::ReplaceFile(LuaFolder() + "/" + ListName, call.Result().body);
    co_await engine::EndOfFrame();
    Note(NotiConst::UPDATE_MESSAGE, "更新完成!!");
}

void GameManager::OnUpdateFailed(const std::string& file) {
    Note(NotiConst::UPDATE_MESSAGE, "更新失败!>" + file);
}

void GameManager::BeginDownload(const std::string& address, const ListedFile& file) {
    m_downloadFiles.erase(file.name);
    const auto threads = facade().AddManager<ThreadManager>(ManagerName::Thread);
    const ThreadManager::Callback completed = engine::Bind(this, [this, path = file.name](const NotiData& data) {
        if (data.evName == NotiConst::UPDATE_DOWNLOAD)
            m_downloadFiles[path] = !data.evParam.IsNone();
    });
    threads->AddEvent({NotiConst::UPDATE_DOWNLOAD, {address, file.name, file.md5}}, completed);
}

}
