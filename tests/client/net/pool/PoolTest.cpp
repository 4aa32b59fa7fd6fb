/*
 * Checks the pool of socket clients that are registered under a key, and the serialization manager
 * that turns frames into messages for handlers. A server is registered once with address and port
 * and can then be connected repeatedly by its key. The pool's update moves the network along and
 * feeds the handlers, while connects and closes travel as client events and need an update of the
 * event manager as well. The fixture turns those events into notes that are compared in order.
 */
#include "client/core/base/ClientEventManager.h"
#include "client/net/pool/Extension.h"
#include "client/net/pool/NetClientPool.h"
#include "engine/base/Log.h"
#include "schema/protocol/core.pb.h"
#include "tests/support/net/TestPeer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace GameBase;
using namespace Ombrin::Common::ClientEvent;
using namespace std::string_literals;
using Ombrin::Net::MsgPBCallbackDelegate;
using PBProto::PBMsgHeartbeatRequest;
using PBProto::PBMsgHeartbeatResponse;
using testing::ElementsAre;

namespace {

constexpr int Key = NetClientPool::GameServerKey;

class PoolTest : public testing::Test {
protected:
    PoolTest() {
        // The event's first parameter is the client it concerns; its key is added to the name, as
        // in \"connected1\" or \"closed7\".
        for (const auto& [event, name] : {std::pair(CENetClientConnect, "connected"), {CENetClientClose, "closed"}})
            events.RegisterEvent(event, EventDelegate([this, name = name](const ClientEvent& told) {
                                     notes.push_back(
                                         name + std::to_string(told.GetParameter<engine::Ref<NetClient>>(0)->Getkey()));
                                 }));
    }
    ~PoolTest() override { engine::EndServices(); }

    // The pool is updated before the events, so an event that it raises can be told within the
    // same step. Counts all notes since the list was last emptied, not just new ones.
    bool Until(std::size_t count) {
        return StepUntil([=, this] {
            pool.Update();
            events.Update(0);
            return notes.size() >= count;
        });
    }

    std::vector<std::string> notes;
    TestPeer peer;
    ClientEventManager& events = ClientEventManager::GetInstance();
    NetClientPool& pool = NetClientPool::Instance();
};

}

TEST_F(PoolTest, ExchangesMessages) {
    // Two handlers share one id and are called in the order of their registration, so every
    // message gives an \"a\" note and then a \"b\" note.
    for (const char* name : {"a", "b"})
        SerializationManager::Instance().Register(
            65554,
            MsgPBCallbackDelegate<PBMsgHeartbeatResponse>([this, name](auto, const PBMsgHeartbeatResponse* answer) {
                notes.push_back(name + (answer ? std::to_string(answer->key()) : "none"s));
            }));
    // An id is bound to the message type of its first handler; a handler for another type is
    // refused.
    EXPECT_THROW(SerializationManager::Instance().Register(65554, MsgPBCallbackDelegate<PBMsgHeartbeatRequest>()),
                 std::invalid_argument);
    // A host name is not accepted as an address.
    EXPECT_THROW(pool.RigisterSocketServer("localhost", 1, 5), std::invalid_argument);

    pool.RigisterSocketServer("127.0.0.1", peer.Port(), Key);
    pool.ConnentSocketServer(Key);
    peer.Accept();
    ASSERT_TRUE(Until(1));
    pool.SendToSocketServer(Key, 65553, nullptr);
    // Without a message just the 11-byte head goes out: the length 0x0B, which counts the head
    // too, then the id 0x00010011 = 65553, both with the lowest byte first.
    EXPECT_EQ(peer.Receive(11), "\x0B\0\0\0\x11\0\1\0\0\0\0"s);
    PBMsgHeartbeatRequest request;
    request.set_key(5);
    pool.SendToSocketServer(Key, 65553, &request);
    // The body \\x08\\x05 is field 1 with the value 5, and the length grows to 11 + 2 = 13.
    EXPECT_EQ(peer.Receive(13), "\x0D\0\0\0\x11\0\1\0\0\1\0\x08\x05"s);

    const std::string frames = TestPeer::Response(65554, "\x10\x06") + TestPeer::Response(65554);
    // Three bytes are not even a whole length field. The update in between must keep them and wait
    // for the rest.
    peer.Send(frames.substr(0, 3));
    pool.Update();
    peer.Send(frames.substr(3));
    // One connect and two messages for two handlers each make five notes.
    ASSERT_TRUE(Until(5));
    EXPECT_THAT(notes, ElementsAre("connected1", "a6", "b6", "anone", "bnone"));
}

TEST_F(PoolTest, TakesSoMuchAFrame) {
    std::size_t count = 0;
    SerializationManager::Instance().Register(
        65554, MsgPBCallbackDelegate<PBMsgHeartbeatResponse>([&](auto, const PBMsgHeartbeatResponse*) { ++count; }));
    pool.RigisterSocketServer("127.0.0.1", peer.Port(), Key);
    pool.ConnentSocketServer(Key);
    peer.Accept();
    ASSERT_TRUE(Until(1));
    std::string frames;
    // A million frames with nothing but their 8-byte head, 8 MB in total, far more than one update
    // may take.
    for (int i = 0; i < 1'000'000; ++i)
        frames += TestPeer::Response(65554);
    peer.Send(frames);
    std::size_t most = 0;
    StepUntil([&] {
        const std::size_t before = count;
        pool.Update();
        most = std::max(most, count - before);
        return count == 1'000'000;
    });
    // An update reads up to 256 KiB, which is 32,768 frames of 8 bytes. One more can be completed
    // from bytes left over by the update before.
    EXPECT_LE(most, 256 * 1024 / 8 + 1);
}

TEST_F(PoolTest, TellsHowItEnds) {
    const int unused = engine::Listener().Port();
    pool.RigisterSocketServer("127.0.0.1", unused, 7);
    pool.ConnentSocketServer(7);
    ASSERT_TRUE(Until(1));
    // A refused connection is told as closed, with no \"connected\" before it.
    EXPECT_THAT(std::exchange(notes, {}), ElementsAre("closed7"));

    pool.RigisterSocketServer("127.0.0.1", peer.Port(), Key);
    // A length with all bits set, a length of 7 that is smaller than the 8-byte head, and nothing
    // at all, for which the peer closes instead. The s suffix keeps the zero bytes in the
    // literals.
    for (const std::string& last : {"\xFF\xFF\xFF\xFF\0\0\0\0"s, "\7\0\0\0\0\0\0\0"s, ""s}) {
        pool.ConnentSocketServer(Key);
        peer.Accept();
        ASSERT_TRUE(Until(1));
        peer.Send(last);
        if (last.empty())
            peer.Close();
        ASSERT_TRUE(Until(2));
        EXPECT_THAT(std::exchange(notes, {}), ElementsAre("connected1", "closed1"));
    }
}

TEST_F(PoolTest, ClosesWithoutAWord) {
    const engine::LogCapture log;
    pool.RigisterSocketServer("127.0.0.1", peer.Port(), Key);
    // Closing one server and closing all must behave alike: the peer sees the end, but the game
    // gets no \"closed\" event for what it did itself.
    for (const auto& close : {std::function([this] { pool.Close(Key); }), {[this] { pool.CloseAll(); }}}) {
        pool.ConnentSocketServer(Key);
        peer.Accept();
        ASSERT_TRUE(Until(1));
        close();
        EXPECT_TRUE(peer.IsLeft());
        pool.SendToSocketServer(Key, 65553, nullptr);
        pool.Update();
        events.Update(0);
        EXPECT_THAT(std::exchange(notes, {}), ElementsAre("connected1"));
    }
    // One refused send in each of the two rounds.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2u) << "nothing is sent any more";
}

TEST(SerializationManager, GoesOnBehindAFailure) {
    SerializationManager manager;
    std::vector<std::int32_t> keys;
    manager.Register(1, MsgPBCallbackDelegate<PBMsgHeartbeatResponse>(
                            [&](auto, const PBMsgHeartbeatResponse* answer) { keys.push_back(answer->key()); }));
    // The middle body ends after a field's tag, between two good ones.
    for (const char* body : {"\x10\x05", "\x10", "\x10\x06"})
        manager.PushMsg(TestPeer::Response(1, body));
    // Claims 0x63 = 99 bytes but has only 8.
    manager.PushMsg("\x63\0\0\0\1\0\0\0"s);
    EXPECT_THROW(manager.Update(), std::runtime_error);
    // Must not throw again: what failed is not tried a second time, and key 6, pushed behind the
    // cut-off body, arrives all the same.
    manager.Update();
    EXPECT_THAT(keys, ElementsAre(5, 6));
}

TEST(Extension, SwapsBytes) {
    // The lowest byte, 0x84, has its top bit set, so the swapped signed values are negative. The
    // casts give the expected values the same type.
    EXPECT_EQ(Extension::SwapInt32(0x01020384), static_cast<std::int32_t>(0x84030201));
    EXPECT_EQ(Extension::SwapInt16(0x0184), static_cast<std::int16_t>(0x8401));
    EXPECT_EQ(Extension::SwapUInt16(0x0184), 0x8401);
}

TEST(SerializationManager, TakesTextsOfScripts) {
    SerializationManager manager;
    // The text is a name and a base64 body with one \">\" between them. YWJj decodes to \"abc\",
    // so the length is 11 + 3 = 14 = 0x0E.
    EXPECT_EQ(manager.Serialization(1, "name>YWJj"), "\x0E\0\0\0\1\0\0\0\0\0\0abc"s);
    EXPECT_EQ(manager.Serialization(1, "YWJj"), "");
    // No separator, or more than one, gives an empty result and no frame.
    EXPECT_EQ(manager.Serialization(1, "a>b>YWJj"), "");
}
