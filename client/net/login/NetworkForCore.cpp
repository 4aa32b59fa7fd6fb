#include "client/net/login/NetworkForCore.h"

#include "client/core/neighbours/NetworkServices.h"
#include "client/net/login/LoginManager.h"
#include "client/net/manager/NetManager.h"

namespace Ombrin {

namespace {

class NetworkForCore : public NetworkServices {
    void Send(std::int32_t messageId, const Record& message) override {
        NetManager::GetInstance().Send(messageId, message);
    }
    void ForgetDisconnectReason() override {
        LoginManager::GetInstance().m_DisConnectRetCode = DisConnectRetCode::Default;
    }
    std::int32_t AccountId() override { return LoginManager::GetInstance().m_AccId; }
};

}

void InstallNetworkForCore() {
    NetworkServices::Install(std::make_unique<NetworkForCore>());
}

}
