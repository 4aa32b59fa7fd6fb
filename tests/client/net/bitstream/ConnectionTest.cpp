/*
 * Tests the client's connection against a peer on the same machine. The peer sends raw frames, the
 * client cuts them up and hands the bodies to handlers registered by message id, and these leave
 * notes that the tests compare. Received frames wait in a queue until the client is stepped, so
 * the tests step until enough notes are there. The end of a connection is told by a note as well,
 * unless the client itself left.
 */
#include "client/net/bitstream/XjNetClient.h"
#include "engine/base/Log.h"
#include "schema/protocol/core.pb.h"
#include "tests/support/net/NetClientFixture.h"

using namespace XjNetwork;
using namespace std::string_literals;
using testing::ElementsAre;

namespace {

constexpr std::int32_t Answer = 65554;

class ConnectionTest : public NetClientFixture<XjNetClient> {
protected:
    ConnectionTest() {
        // Notes the raw body of an answer, so tests without a handler of their own can compare
        // bytes.
        client.RegisterBytes(Answer, Ombrin::Net::MsgBytesCallbackDelegate(
                                         [this](std::int32_t, const std::string& body) { notes.push_back(body); }));
    }
};

}

TEST_F(ConnectionTest, ExchangesMessages) {
    EXPECT_FALSE(client.Send(65553, "x"));
    ConnectToPeer();
    const auto note = [this](std::int32_t, const PBProto::PBMsgHeartbeatResponse* answer) {
        notes.push_back("key " + std::to_string(answer->key()));
    };
    // Joins the handler of the fixture under the same id. The typed one is called first, which
    // gives "key 5" before the raw bytes.
    client.Register(Answer, Ombrin::Net::MsgPBCallbackDelegate<PBProto::PBMsgHeartbeatResponse>(note));
    client.SetMsgCount(0, true);
    EXPECT_TRUE(client.Send(65553, ""));
    EXPECT_TRUE(client.Send(65553, "ab"));
    PBProto::PBMsgHeartbeatRequest request;
    request.set_key(5);
    EXPECT_TRUE(client.Send(65553, request));
    // The length counts the whole frame: 4 bytes for itself, 4 for the id, one zero byte and 2 for
    // the counter make 11. The counter starts at the 0 set above and grows with each message.
    EXPECT_EQ(peer.Receive(11), "\x0B\0\0\0\x11\0\1\0\0\0\0"s);
    EXPECT_EQ(peer.Receive(13), "\x0D\0\0\0\x11\0\1\0\0\1\0ab"s);
    EXPECT_EQ(peer.Receive(13), "\x0D\0\0\0\x11\0\1\0\0\2\0\x08\x05"s);
    EXPECT_THROW(client.Send(65553, std::string(10240, 'x')), std::out_of_range);
    peer.Send(TestPeer::Response(Answer, "\x10\x05"));
    UntilNoted(2);
    EXPECT_THAT(notes, ElementsAre("key 5", "\x10\x05"));
}

TEST_F(ConnectionTest, PassesOverWhatHasNoId) {
    ConnectToPeer();
    // These lengths include their own 4 bytes, which leaves 1 and 3 bytes, too few for an id of 4.
    // The frame after them must still arrive.
    peer.Send("\5\0\0\0x"s + "\7\0\0\0xyz"s + TestPeer::Response(Answer, "next"));
    UntilNoted(1);
    EXPECT_THAT(notes, ElementsAre("next"));

    XjNet plain;
    plain.Connect("127.0.0.1", peer.Port(), nullptr);
    peer.Accept();
    peer.Send("\5\0\0\0x"s);
    // The frame without an id must not stay in the queue of a plain connection either.
    StepUntil([&] { return plain.UpdateConnection() && plain.GetTotalRecvLength() > 0 && plain.WaitingCount() == 0; });
}

TEST_F(ConnectionTest, LetsTheServerWaitWhileTheGameDoesNotFollow) {
    ConnectToPeer();
    constexpr std::size_t Size = 1 << 20, Sent = 50;
    for (std::size_t i = 0; i < Sent; ++i)
        peer.Send(TestPeer::Response(Answer, std::string(Size, 'x')));
    // Waits until a whole message's worth of bytes has come and the count has stood still for 50
    // ms, which shows that the client has stopped reading.
    for (std::int64_t before = -1; before != client.ReceivedCount() || before < std::int64_t(Size);) {
        before = client.ReceivedCount();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    // Of 50 messages fewer than 10 may pile up here. The others wait at the sender and still have
    // to arrive below.
    EXPECT_LT(client.receivePackageCount(), 10);
    UntilNoted(Sent);
}

TEST_F(ConnectionTest, TakesTenFramesAStep) {
    ConnectToPeer();
    std::string frames;
    for (int i = 0; i < 25; ++i)
        frames += TestPeer::Response(Answer, "x");
    peer.Send(frames.substr(0, 30));
    peer.Send(frames.substr(30));
    // All 25 frames have to be queued first, or a step could hand over fewer than ten for lack of
    // data.
    StepUntil([this] { return client.receivePackageCount() == 25; });
    for (const std::size_t expected : {10, 10, 5, 0}) {
        client.UpdateNetwork(0);
        EXPECT_EQ(std::exchange(notes, {}).size(), expected);
    }
}

TEST_F(ConnectionTest, TellsHowItEnds) {
    // The listener is gone at the end of this line, so a connection to its port is refused.
    const int unused = engine::Listener().Port();
    const struct {
        const char* what;
        std::function<void()> end;
        std::vector<std::string> told;
        const char* logged;
    } cases[] = {
        {"closed there, after a last message",
         [this] {
             peer.Send(TestPeer::Response(Answer, "bye"));
             peer.Close();
         },
         {"bye", "lost"},
         "state = State_DisconRecvErr1"},
        {"no payload", [this] { peer.Send("\4\0\0\0"s); }, {"lost"}, "state = State_DisconRecvErr1"},
        {"less than the length itself", [this] { peer.Send("\2\0\0\0"s); }, {"lost"}, "state = State_DisconRecvErr2"},
        {"an endless frame", [this] { peer.Send("\0\0\0\x7F"s); }, {"lost"}, "state = State_DisconRecvErr2"},
        {"replaced by one that is refused", [&] { Connect(unused); }, {"failed"}, "state = State_ClientClose"},
    };
    // The log is new for each case, so a state logged by an earlier one cannot satisfy the check.
    // A length of 4 is an empty payload, 2 is less than the length field, and 0x7F000000 is far
    // too large.
    for (const auto& [what, end, told, logged] : cases) {
        const engine::LogCapture log;
        ConnectToPeer();
        end();
        UntilNoted(told.size());
        EXPECT_EQ(std::exchange(notes, {}), told) << what;
        EXPECT_TRUE(log.Contains(logged)) << what;
        EXPECT_FALSE(client.IsConnected());
    }
    ConnectToPeer();
    client.DisConnect(0, false);
    EXPECT_TRUE(peer.IsLeft());
    client.UpdateNetwork(0);
    EXPECT_THAT(notes, ElementsAre()) << "who leaves knows it";
}

TEST(XjNet, GivesAMessageToAllItsHandlers) {
    const engine::LogCapture log;
    std::vector<std::string> notes;
    TestPeer peer;
    XjNet net;
    const auto note = [&](const std::string& name) {
        return Ombrin::Net::MsgPBCallbackDelegate<PBProto::PBMsgHeartbeatResponse>(
            [&notes, name](std::int32_t, const PBProto::PBMsgHeartbeatResponse* answer) {
                notes.push_back(name + std::to_string(answer->key()));
                // Throws after noting, so the test can see that b is still called.
                if (name == "a")
                    throw std::runtime_error("broken");
            });
    };
    const auto until = [&](std::size_t count) {
        StepUntil([&] {
            net.UpdateConnection();
            return notes.size() >= count;
        });
        return std::exchange(notes, {});
    };
    net.Register(Answer, note("a"));
    net.Register(Answer, note("b"));
    net.Connect("127.0.0.1", peer.Port(), engine::Delegate<void(bool)>([&](bool) {
                    notes.push_back("connected");
                    throw std::runtime_error("not now");
                }));
    peer.Accept();
    EXPECT_THAT(until(1), ElementsAre("connected"));
    // The first body has the tag of key but no value, so it reaches no handler. The second is
    // whole and reaches both.
    peer.Send(TestPeer::Response(Answer, "\x10") + TestPeer::Response(Answer, "\x10\x05"));
    EXPECT_THAT(until(2), ElementsAre("a5", "b5"));
    EXPECT_TRUE(log.Contains("msgId = 65554, Deserialize error = "));
    EXPECT_TRUE(log.Contains("msgId = 65554, callback error = broken"));
    net.UnRegister(Answer);
    net.Register(1, note("c"));
    // The answer goes ahead of message 1, so a handler left registered would be noted before c0.
    peer.Send(TestPeer::Response(Answer) + TestPeer::Response(1));
    EXPECT_THAT(until(1), ElementsAre("c0"));
}
