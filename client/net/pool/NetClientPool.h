#pragma once

#include "client/net/pool/NetClient.h"

namespace GameBase {

// Connections by number. They stay for the run.
class NetClientPool {
public:
    static constexpr int LoginServerKey = 0, GameServerKey = 1;
    static NetClientPool& Instance() { return engine::Service<NetClientPool>::Get(); }

    // The one that is there under this number already, whatever its address, or a new one.
    NetClient& RigisterSocketServer(const std::string& host, int port, int index);
    void ConnentSocketServer(int index);
    void ReConnectSocketServer(int index) { ConnentSocketServer(index); }
    // A message, or a text as scripts have them.
    template <class Content>
    void SendToSocketServer(int index, std::int32_t msgId, const Content& content) {
        if (NetClient* const client = FindReady(index))
            client->SendToSocketServer(msgId, content);
    }
    void Close(int key);
    void CloseAll();
    // Once a frame, by whoever uses the pool: handlers are called from here.
    void Update();

private:
    NetClient* Find(int index);
    // Gives up, with a line in the log, on one that is not connected.
    NetClient* FindReady(int index);

    std::map<int, std::unique_ptr<NetClient>> clients;
};

}
