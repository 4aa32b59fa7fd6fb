#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace google::protobuf {
class Message;
}

namespace Ombrin {

class NetworkServices : public Neighbour<NetworkServices> {
public:
    // Dropped while there is no connection.
    virtual void Send(std::int32_t /*messageId*/, const google::protobuf::Message&) {}
    virtual void Clear() {}
    virtual void SetAutoReconnectFlag(bool /*flag*/) {}
    // Why the connection was lost, once the player has been told.
    virtual void ForgetDisconnectReason() {}

    // The heartbeat.
    virtual void StopPingGameServer() {}
    virtual void OnFocusCheckNet() {}
    virtual void OnFocusLose() {}

    // 0 before the login.
    virtual std::int32_t AccountId() { return 0; }
    // Tells the channel SDK that the role leaves, where it wants to know.
    virtual void ReportExit() {}
    // Names that the server proposes for a new role.
    virtual void InitRandomNames() {}
    virtual void ClearRandomNames() {}

    virtual void RegisterLoginMessages() {}
    virtual void RegisterHeartbeatMessages() {}
};

}
