#include "client/resources/startup/ServersForCore.h"

#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "engine/device/Application.h"

namespace Ombrin {

namespace {

class ServersForCore : public ServerServices {
    static ServerManager& Servers() { return ServerManager::instance(); }

    const StartUp::ADIDConfig* Channel() override { return &Servers().adIDConfig(); }
    VersionFacts Versions() override {
        return {.applicationText = engine::Application::Version(), .resourcesText = ClientVersion::resVersionStr()};
    }

    ServerFacts ActiveServer() override {
        return {.gatewayId = Servers().activeGatewayID(),
                .serverId = Servers().activeServerID(),
                .name = Servers().serverName,
                .openTime = Servers().serverOpenTime};
    }
    void SetGameId(std::uint32_t gameId) override { Servers().gameId = gameId; }
    std::uint32_t GameId() override { return Servers().gameId; }
    bool IsFirstGame() override { return Servers().firstGame; }
    void RequestRoleList(const std::string& account, const std::string& channel) override {
        Servers().SendURLGetRoleList(account, channel);
    }
    void RememberRole(const std::string& account, const StartUp::UserSrvRoleInfo& role) override {
        Servers().RememberRole(account, role);
    }
};

}

void InstallServersForCore() {
    ServerServices::Install(std::make_unique<ServersForCore>());
}

}
