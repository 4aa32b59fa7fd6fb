#include "client/net/login/NetworkForCore.h"

#include "client/core/neighbours/NetworkServices.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/LoginMsgHandler.h"
#include "client/net/login/RoleRandomNameManager.h"
#include "client/net/manager/MsgHeartbeatManager.h"

namespace Ombrin {

namespace {

class NetworkForCore : public NetworkServices {
    void Send(std::int32_t messageId, const Record& message) override {
        NetManager::GetInstance().Send(messageId, message);
    }
    void Clear() override { NetManager::GetInstance().Clear(); }
    void SetAutoReconnectFlag(bool flag) override { NetManager::GetInstance().SetAutoReconnectFlag(flag); }
    void ForgetDisconnectReason() override {
        LoginManager::GetInstance().m_DisConnectRetCode = DisConnectRetCode::Default;
    }

    void StopPingGameServer() override { MsgHeartbeatManager::GetInstance().StopPingGameServer(); }
    void OnFocusCheckNet() override { MsgHeartbeatManager::GetInstance().OnFocusCheckNet(); }
    void OnFocusLose() override { MsgHeartbeatManager::GetInstance().OnFocusLose(); }

    std::int32_t AccountId() override { return LoginManager::GetInstance().m_AccId; }
    void ReportExit() override { LoginManager::GetInstance().ReportExit(CallLuaMethodManager::GetUserLevel()); }
    void InitRandomNames() override { RoleRandomNameManager::GetInstance().OnInit(); }
    void ClearRandomNames() override { RoleRandomNameManager::GetInstance().Clear(); }

    void RegisterLoginMessages() override { m_login.RegisterMsgHandler(); }
    void RegisterHeartbeatMessages() override { m_heartbeat.RegisterMsgHandler(); }

    MsgHandle::LoginMsgHandler m_login;
    MsgHandle::HeartbeatMsgHandler m_heartbeat;
};

}

void InstallNetworkForCore() {
    NetworkServices::Install(std::make_unique<NetworkForCore>());
}

}
