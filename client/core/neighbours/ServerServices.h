#pragma once

#include "client/core/neighbours/Neighbour.h"
#include "engine/life/Delegate.h"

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

// What the client learns of its channel and its servers at the start.
class ServerServices : public Neighbour<ServerServices> {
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
        const ADIDConfig* const channel = Channel();
        return channel ? *channel : none;
    }
    virtual std::string ChannelXml() { return {}; }
    virtual VersionFacts Versions() { return {}; }
    virtual std::string UpdateCheckUrl() { return {}; }
    // None without a list.
    virtual const std::vector<PbCfgPublishVersionLimit>* ServerLimits() { return nullptr; }
    // Forgets the mark of a small update, which counts only while the update runs.
    virtual void ClearMiniUpdate() {}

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
