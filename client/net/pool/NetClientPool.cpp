/*
 * Owns the numbered clients and drives them. A number has to be registered before it can be
 * connected or sent to. Update polls every client first and then has the SerializationManager
 * handle the frames they queued.
 */
#include "client/net/pool/NetClientPool.h"

#include "engine/base/Log.h"

namespace GameBase {

NetClient* NetClientPool::Find(int index) {
    const auto found = clients.find(index);
    return found == clients.end() ? nullptr : found->second.get();
}

NetClient* NetClientPool::FindReady(int index) {
    NetClient* const client = Find(index);
    // An unknown number comes back as null here without a log line; only a known client that is
    // not connected gets one.
    if (!client || client->IsSocketOk())
        return client;
    engine::LogError("目前socket不可用，放弃发送{0}", client->Describe());
    return nullptr;
}

NetClient& NetClientPool::RigisterSocketServer(const std::string& host, int port, int index) {
    if (NetClient* const known = Find(index))
        return *known;
    // The client is built before the map changes, so a host that its constructor refuses leaves
    // the number free.
    return *clients.emplace(index, std::make_unique<NetClient>(host, port, index)).first->second;
}

void NetClientPool::ConnentSocketServer(int index) {
    if (NetClient* const client = Find(index))
        client->Connect();
    else
        engine::LogError("connect index is invalid->{0}", index);
}

void NetClientPool::Close(int key) {
    if (NetClient* const client = Find(key))
        client->Close();
}

void NetClientPool::CloseAll() {
    for (const auto& [index, client] : clients)
        client->Close();
}

void NetClientPool::Update() {
    for (const auto& [index, client] : clients)
        client->Update();
    // After the loop, so that frames read in this call reach their handlers in the same call.
    SerializationManager::Instance().Update();
}

}
