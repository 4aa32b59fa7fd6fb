#pragma once

#include "client/net/pool/NetClient.h"
#include "client/net/pool/SerializationManager.h"

namespace GameBase {

// Connections by number. They stay for the run.
class NetClientPool {
public:
    static constexpr int LoginServerKey = 0, GameServerKey = 1;
    static NetClientPool& Instance() { return engine::Service<NetClientPool>::Get(); }

    // The one that is there under this number already, whatever its address, or a new one.
    NetClient& RigisterSocketServer(const std::string& host, int port, int index);
    void ConnentSocketServer(int index);
    template <class Message>
    void SendToSocketServer(int index, std::int32_t msgId, const Message& message) {
        if (NetClient* const client = Find(index))
            client->SendToSocketServer(SerializationManager::Instance().Serialization(msgId, message));
    }
    void Close(int key);
    void CloseAll();
    // Once a frame, by whoever uses the pool.
    void Update();

private:
    NetClient* Find(int index);

    std::map<int, std::unique_ptr<NetClient>> clients;
};

}
