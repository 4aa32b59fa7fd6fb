#pragma once

#include "engine/life/Delegate.h"
#include "tests/support/net/TestPeer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// A network client of any kind, and its other side. What becomes of the connection is noted.
template <class Client>
class NetClientFixture : public testing::Test {
protected:
    NetClientFixture() {
        client.OnDisconnected = engine::Delegate<void()>([this] { notes.push_back("lost"); });
    }

    void Connect(int port) {
        client.Connect("127.0.0.1", port, engine::Delegate<void(bool)>([this](bool isConnected) {
                           notes.push_back(isConnected ? "connected" : "failed");
                       }));
    }
    void ConnectToPeer() {
        Connect(peer.Port());
        peer.Accept();
        UntilNoted(1);
        EXPECT_THAT(std::exchange(notes, {}), testing::ElementsAre("connected"));
    }
    // Steps the client until this is so.
    void Until(const std::function<bool()>& isSo) {
        StepUntil([&] {
            client.UpdateNetwork(0);
            return isSo();
        });
    }
    void UntilNoted(std::size_t count) {
        Until([=, this] { return notes.size() >= count; });
    }

    std::vector<std::string> notes;
    TestPeer peer;
    Client client;
};
