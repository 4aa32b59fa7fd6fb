#pragma once

#include "client/core/neighbours/ServerServices.h"

namespace Ombrin {

// Lets the core, the network and the platform, which stand below, ask for the channel and its servers.
class ServersForCore : public ServerServices {
public:
    void LoadPlatFromInfo() override;
    void StartLoadServiceConf(engine::Delegate<void(int)> loaded) override;
    const ADIDConfig* Channel() override;
    std::string ChannelXml() override;
    VersionFacts Versions() override;
    std::string UpdateCheckUrl() override;
    const std::vector<PbCfgPublishVersionLimit>* ServerLimits() override;
    void ClearMiniUpdate() override;

    ServerFacts ActiveServer() override;
    void SelectServer(std::int32_t serverId, const std::string& name, const std::string& openTime) override;
    void SetGameId(std::uint32_t gameId) override;
    std::uint32_t GameId() override;
    bool IsFirstGame() override;
    std::string GetLoginSecurityURL(const std::string& token) override;
    void RequestRoleList(const std::string& account, const std::string& channel) override;
    std::string ServerListBytes() override;
    std::string RoleListBytes() override;
    void RequestNotices() override;
    std::string NoticeBytes() override;
    std::optional<ServerFacts> ServerByGatewayId(std::int32_t id) override;
    std::optional<ServerFacts> ServerById(std::int32_t id) override;

private:
    // As the core knows it.
    ADIDConfig m_Channel;
};

}
