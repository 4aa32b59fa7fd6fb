/*
 * Lets code that knows only NetworkServices send records: the installed adapter passes the id and
 * record of each Send on to the NetManager singleton.
 */
#include "client/net/manager/NetworkForCore.h"

#include "client/core/neighbours/NetworkServices.h"
#include "client/net/manager/NetManager.h"

namespace Ombrin {

namespace {

class NetworkForCore : public NetworkServices {
    void Send(std::int32_t messageId, const Record& message) override {
        NetManager::GetInstance().Send(messageId, message);
    }
};

}

void InstallNetworkForCore() {
    NetworkServices::Install(std::make_unique<NetworkForCore>());
}

}
