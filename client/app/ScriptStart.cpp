/*
 * Brings up the scripts' entry module and then tells it what the client knows at start. Load has
 * to come first, since the calls in TellStartValues go to functions of "Game". TellGame fixes that
 * module name for most of them, and TellServerLimits passes on the version limits one at a time.
 * The last step raises OmbrinGame::s_IsLuaReady, which tells the rest of the client that the start
 * values have been sent.
 */
#include "client/app/ScriptStart.h"

#include "client/core/base/OmbrinGame.h"
#include "client/core/base/OwnChannel.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/lua/host/LuaManager.h"
#include "client/quality/OmbrinAdapterSetting.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/update/UpdateManager.h"

namespace Ombrin {

namespace {

// As the scripts number the platforms.
#ifdef __ANDROID__
constexpr int Platform = 1;
#else
// Every build that is not for Android reports 2, whatever system it runs on.
constexpr int Platform = 2;
#endif

template <class... Args>
void TellGame(const char* function, const Args&... args) {
    TellScripts("Game", function, args...);
}

void TellServerLimits() {
    engine::LogInfo("SetServerLimit2Lua");
    // Without a list the scripts are told of no limits at all. An empty list has the same effect,
    // but logs a count of 0 instead of the message below.
    const auto& limits = ServerManager::instance().server_limit;
    if (!limits) {
        engine::LogInfo(
            "SetServerLimit2Lua ServerManager.instance == null || ServerManager.instance.server_limit == null");
        return;
    }
    engine::LogInfo("SetServerLimit2Lua Count = {0}", limits->size());
    for (const PBProto::PbCfgPublishVersionLimit& limit : *limits) {
        engine::LogInfo("SetServerLimit {0} {1} {2} {3} {4}", limit.update_ctl_id(), limit.min_client_version(),
                        limit.max_client_version(), limit.min_res_version(), limit.max_res_version());
        CallLuaMethodManager::SetServerLimit(limit.update_ctl_id(), limit.min_client_version(),
                                             limit.max_client_version(), limit.min_res_version(),
                                             limit.max_res_version());
    }
}

}

void ScriptStart::Load() {
    // These steps share one guard because each needs the one before: if requiring the module
    // throws, neither the platform call nor the corrections are tried.
    engine::Guarded("the entry module", [] {
        const auto scripts = Voltis::LuaManager::Instance();
        // This return leaves only the lambda, so the two calls after the guarded block are still
        // made without a script manager.
        if (!scripts)
            return;
        scripts->RequireFile("Logic/Game");
        Voltis::Util::Call("Game", "SetPlatForm", Platform);
        // Comes after the entry module has been required, so that the corrections find it loaded.
        scripts->LoadFixLua();
    });
    TellGame("SetPlatFormDefine", "Mobile");
    CallLuaMethodManager::OnAppropriateIconGotten(OmbrinGame::s_appropriateURL);
}

void ScriptStart::TellStartValues() {
    const ServerManager& servers = ServerManager::instance();
    const StartUp::ADIDConfig& channel = OwnChannel();
    TellGame("SetClientCodeVersion", OmbrinGame::CLIENT_CODE_VERSION);
    TellGame("UseNewToLua", true);
    TellGame("SetVersion", ClientVersion::clientVersion(), ClientVersion::resVersion(), channel.chid(),
             servers.srvListSetting().updatecheckurl());
    TellGame("SetHideCustomerBtn", channel.hidecustomerbtn());
    TellGame("SetSuperVIPOpen", channel.supervipopen());
    TellGame("SetUpdateVersion", UpdateManager::GetInstance().resources().res_version());
    TellGame("SetAdIdString", servers.ADIDConfig_xml());
    TellGame("EnableCGCallBack");
    TellGame("SetYoumiVoiceSwitch", true);
    TellGame("SetGameBanhaoInfo", channel.gamebanhaoinfo());
    TellGame("EnableCheckServiceRunning");
    // Without a quality entry for the device the function is not called, and the scripts keep
    // whatever they assume by themselves.
    if (const auto* const device = OmbrinAdapterSetting::s_HardQuality())
        TellGame("SetBackGroundStopLoginVideo", device->background_stoploginvideo());
    OmbrinGame::Instance()->SetChannelUrl2Lua(channel.channelinfourl());
    // The limits go out before OnInitOK, so a script that reacts to that call already has them.
    // The IsXjUser value follows only afterwards and is not known there yet.
    TellServerLimits();
    TellGame("OnInitOK");
    CallLuaMethodManager::IsXjUser(channel.xjuser());
    // Set last, so code that waits for this flag does not run ahead of the calls above.
    OmbrinGame::s_IsLuaReady = true;
}

}
