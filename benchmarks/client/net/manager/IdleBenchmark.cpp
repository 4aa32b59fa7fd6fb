/*
 * Times an update of the network and the heartbeat over a local connection on which no game
 * messages are sent.
 */
#include <benchmark/benchmark.h>

#include "client/net/manager/MsgHeartbeatManager.h"
#include "tests/support/net/TestPeer.h"

using namespace Ombrin;

namespace {

// What a frame costs while nothing happens on the link.
void IdleLink(benchmark::State& state) {
    TestPeer peer;
    NetManager& network = NetManager::GetInstance();
    MsgHeartbeatManager& heartbeat = MsgHeartbeatManager::GetInstance();
    network.Connect("127.0.0.1", peer.Port(), nullptr);
    peer.Accept();
    // The connection is made in the background, so the link must be up before the heartbeat starts
    // and the timing begins.
    StepUntil([&] { return network.IsConnected(); });
    heartbeat.StartPingGameServer();
    for (auto _ : state) {
        network.OnUpdate(0.03f);
        heartbeat.OnUpdate(0.03f);
    }
    state.SetLabel("target: under 5 us");
    engine::EndServices();
}
BENCHMARK(IdleLink);

}
