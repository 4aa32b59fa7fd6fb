/*
 * Times the way of 2,000 position messages from a local socket through the client to a registered
 * handler. The frames are encoded once beforehand; each pass sends them all and updates the client
 * until the handler has counted every one.
 */
#include <benchmark/benchmark.h>

#include "client/net/pipeline/SimpleClient.h"
#include "schema/protocol/message_ids.pb.h"
#include "schema/protocol/scene.pb.h"
#include "tests/support/net/TestPeer.h"

using namespace Ombrin;
using namespace Ombrin::Net;

namespace {

constexpr int Crowd = 2000;

// A crowded scene: where everybody goes, from the socket to the handlers. The time is that of all threads together.
void ReceiveMoves(benchmark::State& state) {
    PBProto::PBMsgSceneEntityPosUpdateNotify move;
    move.mutable_pos()->set_x(1);
    move.mutable_pos()->set_z(2);
    std::string frames;
    for (int entity = 0; entity < Crowd; ++entity) {
        move.set_entity_id(entity);
        // All frames are joined into one string, so a single send delivers the whole crowd.
        frames += TestPeer::Response(PBProto::MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY, Encode(move));
    }

    TestPeer peer;
    SimpleClient client;
    int handled = 0;
    const auto count = [&](std::int32_t, const PBProto::PBMsgSceneEntityPosUpdateNotify*) { ++handled; };
    client.Register(PBProto::MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY,
                    MsgPBCallbackDelegate<PBProto::PBMsgSceneEntityPosUpdateNotify>(count));
    client.Connect("127.0.0.1", peer.Port(), nullptr);
    peer.Accept();
    for (auto _ : state) {
        peer.Send(frames);
        // The count starts anew with each pass, and the update stands in the loop's step, so it
        // runs after each look at the queue.
        for (handled = 0; handled < Crowd; client.UpdateNetwork(0)) {
            // Sleeps while nothing has arrived, because a busy wait would be charged as processor
            // time.
            if (client.receivePackageCount() == 0)
                std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
    }
    state.SetItemsProcessed(state.iterations() * Crowd);
    state.SetLabel("target: over 200 k a second");
}
BENCHMARK(ReceiveMoves)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

}
