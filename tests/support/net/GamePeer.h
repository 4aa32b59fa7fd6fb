#pragma once

#include "client/net/manager/NetManager.h"
#include "schema/codec/Codec.h"
#include "tests/support/net/TestPeer.h"

#include <gtest/gtest.h>

// The game's server, to which the client is connected.
class GamePeer : public TestPeer {
public:
    GamePeer() {
        bool isConnected = false;
        Ombrin::NetManager::GetInstance().Connect(
            "127.0.0.1", Port(), engine::Delegate<void(bool)>([&](bool connected) { isConnected = connected; }));
        Accept();
        EXPECT_TRUE(StepUntil([&] { return isConnected; }));
    }

    // The next request or report of a kind, whatever comes before it.
    template <class T>
    T Await(std::int32_t kind) {
        while (!testing::Test::HasFailure()) {
            const auto [id, body] = ReceiveRequest();
            if (id == kind)
                return Ombrin::Decode<T>(body).value();
        }
        return {};
    }
};
