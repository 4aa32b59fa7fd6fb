/*
 * Gives scripts the client's general functions: its state, events, times, configuration, and the
 * parts of file names. ClientRows pairs each name with a function, and AddClientFunctionsToScripts
 * adds the pairs to the facade's class. Many rows only pass the call on to a service; the helpers
 * before them hold what needs a decision. Several, such as GetFileName and GetCurTime, write their
 * result to a reference parameter instead of returning it.
 */
#include "client/api/ApiTables.h"
#include "client/config/CfgSaveMgr.h"
#include "client/config/LangManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/NativeTime.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/world/input/PowerSaving.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"
#include "engine/runtime/Runtime.h"

namespace Ombrin {

using Common::CfgSaveMgr;
using engine::Clock;
using namespace Common::ClientEvent;

namespace {

// Scripts count the roles from 1.
void ShowLevelOfRole(int index) {
    // Index 1 asks for role 0. For 0 and below nobody is asked, and the level is -1, the same
    // value that stands for no level, so no event is raised.
    const std::int32_t level = index > 0 ? LoginManager::GetInstance().GetRoleLoginLevelByIndex(index - 1) : -1;
    if (level != -1)
        ClientEventManager::Raise(CE_SelectPlayerLoadTexture, {level});
}

void DecompressConf(const std::string& filePath, int checkExist) {
    // With checkExist above 0 a file that is already there is left alone; with 0 or less it is
    // unpacked in any case.
    if (checkExist <= 0 || !engine::FileExists(filePath))
        CfgSaveMgr::DecompressConf(filePath);
}

// The last part of a path: "x.tar", ".gz" and both of "dir/x.tar.gz".
struct NameParts {
    // These point into the path given to SplitName and are good only as long as its text is. The
    // rows copy them into strings at once.
    std::string_view stem, extension, whole;
};
NameParts SplitName(std::string_view path) {
    // Without a separator find_last_of gives npos, and npos + 1 is 0, so the whole path is the
    // name. A path that ends in a separator has an empty name.
    const std::string_view name = path.substr(path.find_last_of("/\\") + 1);
    // Without a dot rfind gives npos, which min cuts to the length: "readme" has the stem "readme"
    // and an empty extension. Taken as it is, npos would make the second substr throw.
    const std::size_t dot = std::min(name.rfind('.'), name.size());
    return {name.substr(0, dot), name.substr(dot), name};
}

// Scripts ask for a file that they know.
std::uint32_t FileLength(const std::string& path) {
    // An empty path is no error and has the length 0; a path whose size can't be had throws.
    if (path.empty())
        return 0;
    if (const auto size = engine::FileSize(path))
        return static_cast<std::uint32_t>(*size);
    throw std::runtime_error("no file " + path);
}

LuaRows ClientRows() {
    // CreatePlayerLoadTexture and UpdateUserLevel raise the same event, so listeners can't tell
    // the two apart. GetCurTime cuts to whole seconds: 5999 ms become "5".
    return {
        {"SetGameActiveState", [](EGameStateType state) { ClientStateMgr::GetInstance().EnterState(state); }},
        {"LuaLeavePowerSaving", [] { PowerSaving::GetInstance().LeavePowerSaving(); }},
        {"SDKExit", [] { ZkSDKInterface::Instance().SDKExit(); }},
        {"QuitGame", &engine::Runtime::Quit},
        {"AddStartUpLog", &StartUpLogUtil::AddLog},
        {"BeginSample", &DoNothing<std::string_view>},
        {"EndSample", &DoNothing<>},

        // Native code calls some functions of the scripts only once they ask for it, by ECallLuaMethodType.
        {"RegisterCallLuaMethod", [](int type) { CallLuaMethodManager::Register(type, true); }},
        {"UnRegisterCallLuaMethod", [](int type) { CallLuaMethodManager::Register(type, false); }},

        // Events of the client.
        {"PushEvent",
         [](std::int32_t eventId, bool isImmediately, float timeLock, engine::ValueList arms) {
             // An event raised at once ignores timeLock. The values are moved in just one of the
             // two branches, so neither finds them empty.
             if (isImmediately)
                 ClientEventManager::Raise(eventId, std::move(arms));
             else
                 ClientEventManager::RaiseLater(eventId, std::move(arms), timeLock);
         }},
        {"OnMainWindowPanelHideEvent",
         [](const std::string& showlist) { ClientEventManager::Raise(CE_HUDActiveChange, {showlist}); }},
        {"OnMainWindowPanelToggleEvent",
         [](const std::string& panle, bool toggle) {
             // Listeners get the values by their place: first the panel's name, then whether it is
             // on.
             ClientEventManager::Raise(CE_HUDStateChange, {panle, toggle});
         }},
        {"FirstSelectPlayerLoadTexture", [] { ClientEventManager::Raise(CE_FirstSelectPlayerLoadTexture); }},
        {"SelectPlayerLoadTexture", &ShowLevelOfRole},
        {"CreatePlayerLoadTexture", [](int level) { ClientEventManager::Raise(CE_UpdateUserLevel, {level}); }},
        {"UpdateUserLevel", [](int level) { ClientEventManager::Raise(CE_UpdateUserLevel, {level}); }},

        // Times since 1970; the last two as texts, in milliseconds and in seconds.
        {"GetServerTime", [] { return NativeTime::GetInstance().server_time(); }},
        {"GetCurTimeStamp", [](std::string& timeStamp) { timeStamp = std::to_string(Clock::UnixMilliseconds()); }},
        {"GetCurTime", [](std::string& time) { time = std::to_string(Clock::UnixMilliseconds() / 1000); }},

        // Configuration and files.
        {"CurLang", &Common::LangManager::curLang},
        {"DecompressConf2Local", [] { CfgSaveMgr::DecompressFiles(ResourcePath::persistentConfPath()); }},
        {"DecompressConf", &DecompressConf},
        {"GetFileExtension",
         [](std::string_view path, std::string& extension) { extension = SplitName(path).extension; }},
        {"GetFileName", [](std::string_view path, std::string& fileName) { fileName = SplitName(path).whole; }},
        {"GetFileNameWithoutExtension",
         [](std::string_view path, std::string& fileName) { fileName = SplitName(path).stem; }},
        {"GetFileLength", [](const std::string& path, std::uint32_t& length) { length = FileLength(path); }},
    };
}

}

void AddClientFunctionsToScripts(LuaModule& globals) {
    // The rows join those that other files, such as the arena's, add under these two names.
    globals.Module("Voltis").Module("CallCorvaneFromLua").Add(ClientRows());
}

}
