#pragma once

#include "client/core/neighbours/Neighbour.h"

namespace google::protobuf {
class Message;
}

namespace Ombrin {

// The role that is being played.
struct RoleFacts {
    std::int32_t id = 0;
    std::string name;
    std::int32_t createSeconds = 0;
};

class NetworkServices : public Neighbour<NetworkServices> {
public:
    // Dropped while there is no connection.
    virtual void Send(std::int32_t /*messageId*/, const google::protobuf::Message&) {}
    virtual void Clear() {}
    virtual void SetAutoReconnectFlag(bool /*flag*/) {}

    // The heartbeat.
    virtual void StopPingGameServer() {}
    virtual void OnFocusCheckNet() {}
    virtual void OnFocusLose() {}

    // 0 before the login.
    virtual std::int32_t AccountId() { return 0; }
    // None before a role enters the game.
    virtual std::optional<RoleFacts> CurrentRole() { return {}; }
    // Names that the server proposes for a new role.
    virtual void InitRandomNames() {}
    virtual void ClearRandomNames() {}

    virtual void RegisterLoginMessages() {}
    virtual void RegisterHeartbeatMessages() {}
};

}
