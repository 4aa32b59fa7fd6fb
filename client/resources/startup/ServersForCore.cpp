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
    std::uint32_t GameId() override { return Servers().gameId; }
};

}

void InstallServersForCore() {
    ServerServices::Install(std::make_unique<ServersForCore>());
}

}
