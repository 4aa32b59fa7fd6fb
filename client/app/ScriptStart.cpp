#include "client/app/ScriptStart.h"

#include "client/core/base/OmbrinGame.h"
#include "client/core/base/TellScripts.h"
#include "client/core/neighbours/CharacterServices.h"
#include "client/core/neighbours/LuaServices.h"
#include "client/core/neighbours/PlatformServices.h"
#include "client/core/neighbours/ResourceServices.h"
#include "client/core/neighbours/ServerServices.h"

namespace Ombrin {

namespace {

template <class... Args>
void TellGame(const char* function, const Args&... args) {
    TellScripts("Game", function, args...);
}

template <class... Args>
void TellCallbacks(const char* function, const Args&... args) {
    TellScripts("CallMethodFromCS", function, args...);
}

void TellServerLimits() {
    engine::LogInfo("SetServerLimit2Lua");
    const auto* limits = ServerServices::Get().ServerLimits();
    if (!limits) {
        engine::LogInfo(
            "SetServerLimit2Lua ServerManager.instance == null || ServerManager.instance.server_limit == null");
        return;
    }
    engine::LogInfo("SetServerLimit2Lua Count = {0}", limits->size());
    for (const PbCfgPublishVersionLimit& limit : *limits) {
        engine::LogInfo("SetServerLimit {0} {1} {2} {3} {4}", limit.update_ctl_id, limit.min_client_version,
                        limit.max_client_version, limit.min_res_version, limit.max_res_version);
        TellCallbacks("SetServerLimit", limit.update_ctl_id, limit.min_client_version, limit.max_client_version,
                      limit.min_res_version, limit.max_res_version);
    }
}

}

void ScriptStart::Load() {
    engine::Guarded("the entry module", [] {
        LuaServices::Get().RequireFile("Logic/Game");
        Voltis::Util::Call("Game", "SetPlatForm", PlatformServices::Get().Device().platform);
        LuaServices::Get().LoadFixLua();
    });
    TellGame("SetPlatFormDefine", "Mobile");
    TellCallbacks("OnAppropriateIconGotten", OmbrinGame::s_appropriateURL);
}

void ScriptStart::TellStartValues() {
    ServerServices& servers = ServerServices::Get();
    const ADIDConfig channel = servers.ChannelValues();
    const VersionFacts versions = servers.Versions();
    TellGame("SetClientCodeVersion", OmbrinGame::CLIENT_CODE_VERSION);
    TellGame("UseNewToLua", true);
    TellGame("SetVersion", versions.application, versions.resources, channel.CHID, servers.UpdateCheckUrl());
    TellGame("SetHideCustomerBtn", channel.HideCustomerBtn);
    TellGame("SetSuperVIPOpen", channel.SuperVIPOpen);
    TellGame("SetUpdateVersion", ResourceServices::Get().UpdatedResVersion());
    TellGame("SetAdIdString", servers.ChannelXml());
    TellGame("EnableCGCallBack");
    TellGame("SetYoumiVoiceSwitch", true);
    TellGame("SetGameBanhaoInfo", channel.GameBanhaoInfo);
    TellGame("EnableCheckServiceRunning");
    if (const auto stops = CharacterServices::Get().Adapter().stopLoginVideoInBackground)
        TellGame("SetBackGroundStopLoginVideo", *stops);
    OmbrinGame::Instance()->SetChannelUrl2Lua(channel.ChannelInfoUrl);
    TellServerLimits();
    TellGame("OnInitOK");
    TellCallbacks("IsXjUser", channel.XjUser);
    OmbrinGame::s_IsLuaReady = true;
}

}
