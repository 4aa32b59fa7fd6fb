/*
 * Answers the core's questions about gateway and game by asking ServerManager at each call, so
 * later changes are seen without installing again.
 */
#include "client/resources/startup/ServersForCore.h"

#include "client/core/neighbours/ServerServices.h"
#include "client/resources/startup/ServerManager.h"

namespace Ombrin {

namespace {

struct ServersForCore : ServerServices {
    std::int32_t GatewayId() override { return ServerManager::instance().activeGatewayID(); }
    std::uint32_t GameId() override { return ServerManager::instance().gameId; }
};

}

void InstallServersForCore() {
    ServerServices::Install(std::make_unique<ServersForCore>());
}

}
