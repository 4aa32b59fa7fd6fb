#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"
#include "engine/life/Value.h"

namespace Ombrin {

// The channel that the client was published on.
struct ADIDConfig {
    std::string CHID;
    std::string ADID;
    std::string Account_from;
    std::string ChannelInfoUrl;
    std::string GameBanhaoInfo;
    // Where the platform and the publisher hear of the client's milestones; empty ones are not told. The first ends
    // with the mark before its query.
    std::string QQ_pushUrl;
    std::string TavoPushUrl;
    bool OpenQQPush = false;
    // The game's own accounts, else those of the channel SDK.
    bool XjUser = false;
    // Roles are reported to the channel SDK.
    bool OpenSDKUp = false;
    bool NotPlayMp4 = false;
    bool GameInitLog = false;
    bool SuperVIPOpen = false;
    bool HideCustomerBtn = false;
};

// Which versions the update service still lets in.
struct PbCfgPublishVersionLimit {
    std::string update_ctl_id;
    std::int32_t min_client_version = 0;
    std::int32_t max_client_version = 0;
    std::int32_t min_res_version = 0;
    std::int32_t max_res_version = 0;
};

// The server that the player chose.
struct ServerFacts {
    std::int32_t gatewayId = 0;
    std::int32_t serverId = 0;
    std::string name;
    std::string openTime;
};

struct VersionFacts {
    std::int32_t application = 0;
    std::int32_t resources = 0;
    std::string applicationText;
    std::string clientText;
    std::string resourcesText;
};

class ResourceServices : public Neighbour<ResourceServices> {
public:
    // The start-up configuration chain. Its channel part ends with OmbrinGame::StartGame, its service part with the
    // callback, 0 meaning success.
    virtual void LoadPlatFromInfo() {}
    virtual void StartLoadServiceConf(engine::Delegate<void(int errCode)>) {}
    // None until it is loaded.
    virtual const ADIDConfig* Channel() { return nullptr; }
    // Empty until then.
    const ADIDConfig& ChannelValues() {
        static const ADIDConfig none;
        return Channel() ? *Channel() : none;
    }
    virtual std::string ChannelXml() { return {}; }
    virtual VersionFacts Versions() { return {}; }
    virtual std::string UpdateCheckUrl() { return {}; }
    // None without a list.
    virtual const std::vector<PbCfgPublishVersionLimit>* ServerLimits() { return nullptr; }

    // Checks for updates, fetches them and ends with OmbrinGame::OnUpdateEnd.
    virtual void StartUpdate() {}
    virtual void CheckNeedBackgroundUpdateApp() {}
    // What the update reached.
    virtual std::int32_t UpdatedResVersion() { return 0; }
    virtual void ClearMiniUpdate() {}

    // Where the configuration packs lie.
    virtual std::string ConfigFolder() { return {}; }

    // Opens the package system with its shaders, and calls back once.
    virtual void InitResources(engine::Delegate<void()>) {}
    virtual float ShaderProgress() { return 0; }
    // Unloads unused packages when it is time.
    virtual void Update() {}
    virtual bool IsPackaged(const std::string& /*streamingFile*/) { return false; }

    // The textures of the first screens.
    virtual void PreLoadTexture() {}
    virtual void PreLoadCreatePlayerRes() {}
    virtual void LoginPreloadRes() {}
    virtual void EnterGameScenePreloadRes() {}
    virtual void ClearPreloads() {}
    virtual void ClearPreLoadCreateInfo() {}

    // A mini client downloads missing packages while it runs. For a full client these do nothing.
    virtual bool IsMiniClient() { return false; }
    virtual bool IsUpdateDirectChosen() { return false; }
    virtual void TakeMiniClientSetting() {}
    virtual void StartMiniUpdate() {}
    virtual void PauseMiniUpdate(bool /*pause*/) {}
    virtual void ClearMiniClient() {}
    // The role level from which the whole game has to be there.
    virtual int DownloadAllLevel() { return 999; }
    // True when it started; the callback hears whether it succeeded.
    virtual bool ForceDownloadAllRes(engine::Delegate<void(bool, const engine::ValueList&)>) { return false; }
    virtual void ClearForceDownloadInfo() {}
    virtual bool CheckLocalSpaceForDownload() { return true; }
    // Whether a package is on the device, and with `checkDep` those that it needs. The absent ones are added to the
    // list.
    virtual bool CheckResExistByPath(const std::string& /*path*/, std::vector<std::string>& /*missing*/,
                                     bool /*checkDep*/) {
        return true;
    }
    // These packages are to be downloaded next.
    virtual void RaiseResPriority(const std::vector<std::string>& /*paths*/) {}

    // The server list.
    virtual ServerFacts ActiveServer() { return {}; }
    virtual void SelectServer(std::int32_t /*serverId*/, const std::string& /*name*/, const std::string& /*openTime*/) {
    }
    virtual void SetGameId(std::uint32_t /*gameId*/) {}
    virtual std::uint32_t GameId() { return 0; }
    virtual bool IsFirstGame() { return false; }
    // Where the account server checks the token of a login. Empty without a channel or a token.
    virtual std::string GetLoginSecurityURL(const std::string& /*token*/) { return {}; }
    virtual void RequestRoleList(const std::string& /*account*/, const std::string& /*channel*/) {}
    // Both encoded, and empty until they are loaded: the servers, and on which of them the account has roles.
    virtual std::string ServerListBytes() { return {}; }
    virtual std::string RoleListBytes() { return {}; }
    virtual void RequestNotices() {}
    // Encoded; empty when none is loaded.
    virtual std::string NoticeBytes() { return {}; }
    // None for an unknown id.
    virtual std::optional<ServerFacts> ServerByGatewayId(std::int32_t /*id*/) { return {}; }
    virtual std::optional<ServerFacts> ServerById(std::int32_t /*id*/) { return {}; }
};

}
