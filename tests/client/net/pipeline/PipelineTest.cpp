/*
 * Runs the client's message pipeline against a peer on a real local socket. Bytes gather in the
 * client on their own, but the connection event and the callbacks reach the game only when
 * UpdateNetwork is called, so most tests first wait for a package count and then update by hand.
 * Callbacks write short strings to a shared list of notes, and the order of that list is what gets
 * compared. Further tests cover limits, ways to lose a connection, clearing, and races between
 * threads.
 */
#include "client/net/pipeline/SimpleClient.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "schema/protocol/core.pb.h"
#include "tests/support/net/NetClientFixture.h"

using namespace Ombrin;
using namespace Ombrin::Net;
using testing::ElementsAre;

namespace {

constexpr std::int32_t Heartbeat = 65553, HeartbeatAnswer = 65554;

class PipelineTest : public NetClientFixture<SimpleClient> {
protected:
    // Each body is noted behind its id, so the body \"first\" under 65554 becomes \"65554:first\".
    void NoteBytes(std::int32_t id) {
        client.RegisterBytes(id, MsgBytesCallbackDelegate([this](std::int32_t from, const std::string& body) {
                                 notes.push_back(std::to_string(from) + ":" + body);
                             }));
    }

    engine::LogCapture log;
};

}

TEST_F(PipelineTest, SendsInOrderAndCopiesAtOnce) {
    EXPECT_FALSE(client.Send(Heartbeat, "x")) << "no connection";
    ConnectToPeer();
    PBProto::PBMsgHeartbeatRequest request;
    for (int key = 1; key <= 3; ++key) {
        // The same request object is changed between sends. Had Send kept a reference instead of
        // copying the content, all three frames could show key 3.
        request.set_key(key);
        EXPECT_TRUE(client.Send(Heartbeat, request));
    }
    EXPECT_FALSE(client.Send(0, request)) << "no id";
    for (char key = 1; key <= 3; ++key) {
        // The frame is a 13-byte head and a 2-byte body. Byte 3 counts the sends from 0, and byte
        // 14, the last, holds the key, so key 2 comes with counter 1.
        const std::string frame = peer.Receive(15);
        EXPECT_EQ(frame[3], key - 1) << "the counter";
        EXPECT_EQ(frame[14], key);
    }
}

TEST_F(PipelineTest, TellsOfTheConnectionBeforeAnythingPasses) {
    NoteBytes(HeartbeatAnswer);
    Connect(peer.Port());
    peer.Accept();
    peer.Send(TestPeer::Response(HeartbeatAnswer, "first"));
    // Waits for the package without calling UpdateNetwork, so the message is already in the client
    // while the game has not yet been told of the connection.
    StepUntil([this] { return client.receivePackageCount() == 1; });
    // Being connected counts from the moment the game hears of it, not from the moment the socket
    // opens; until then Send refuses.
    EXPECT_FALSE(client.Send(Heartbeat, "too early"));
    client.UpdateNetwork(0);
    EXPECT_THAT(notes, ElementsAre("connected", "65554:first"));
    EXPECT_TRUE(client.Send(Heartbeat, "now"));
    EXPECT_EQ(peer.ReceiveRequest(), std::pair(Heartbeat, std::string("now")));
}

TEST_F(PipelineTest, DispatchesALimitedNumberAFrame) {
    NoteBytes(HeartbeatAnswer);
    ConnectToPeer();
    std::string frames;
    for (int i = 0; i < 100; ++i)
        frames += TestPeer::Response(HeartbeatAnswer);
    peer.Send(frames);
    // All 100 have to be there first, otherwise the numbers per frame would depend on the speed of
    // the socket.
    StepUntil([this] { return client.receivePackageCount() == 100; });
    // One update hands out at most 41 messages: 41 + 41 + 18 = 100, and the fourth finds nothing
    // left.
    for (const std::size_t expected : {41, 41, 18, 0}) {
        client.UpdateNetwork(0);
        EXPECT_EQ(std::exchange(notes, {}).size(), expected);
    }
}

TEST_F(PipelineTest, LetsTheServerWaitWhileTheGameDoesNotFollow) {
    std::size_t count = 0;
    client.RegisterBytes(1, MsgBytesCallbackDelegate([&](std::int32_t, const std::string&) { ++count; }));
    ConnectToPeer();
    constexpr std::size_t Sent = 1000;
    // 1000 bodies of 60,000 bytes make about 60 MB for a client that is not being updated.
    const std::string frame = TestPeer::Response(1, std::string(60'000, 'x'));
    for (std::size_t i = 0; i < Sent; ++i)
        peer.Send(frame);
    // Packages wait in two places inside the client, so both counts are needed to see how much is
    // held.
    const auto waiting = [this] { return client.receivePackageCount() + client.receivePackageDataCount(); };
    StepUntil([&] { return waiting() * frame.size() > MessageProcessHelper::MostWaiting; });
    // Whatever was under way has arrived when bytes come no more.
    for (std::int64_t before = -1; before != client.ReceivedCount();) {
        // Ends once 50 milliseconds pass without a new byte.
        before = client.ReceivedCount();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    // Some bytes may still arrive after the limit is crossed, hence twice the limit and not the
    // limit itself.
    EXPECT_LT(client.ReceivedCount(), 2 * MessageProcessHelper::MostWaiting);
    // Every message still gets through once the game follows: the surplus was held back, not
    // dropped.
    Until([&] { return count == Sent; });
}

TEST_F(PipelineTest, GivesBothSidesWhatTheyWant) {
    // A null answer means that the body could not be parsed. Key 9 is noted before the throw, so
    // the note proves that the handler ran and the log proves that its failure was caught.
    const auto note = [this](std::int32_t, const PBProto::PBMsgHeartbeatResponse* answer) {
        notes.push_back(answer ? "key " + std::to_string(answer->key()) : "none");
        if (answer && answer->key() == 9)
            throw std::runtime_error("broken");
    };
    client.Register(HeartbeatAnswer, MsgPBCallbackDelegate<PBProto::PBMsgHeartbeatResponse>(note));
    // Registering a null delegate must do no harm; the real one is registered right after it.
    client.RegisterBytes(HeartbeatAnswer, nullptr);
    NoteBytes(HeartbeatAnswer);
    // Although a callback is registered for -1, the frame with that id further down leaves no
    // note.
    NoteBytes(-1);
    ConnectToPeer();
    // A good body, one whose handler fails, none, and one that is cut off.
    for (const char* body : {"\x10\x05", "\x10\x09", "", "\x10"})
        peer.Send(TestPeer::Response(HeartbeatAnswer, body));
    peer.Send(TestPeer::Response(5, "nobody's") + TestPeer::Response(-1));
    // Four bodies, each told to the typed callback first and then to the one for bytes, make eight
    // notes. The ids 5 and -1 add none.
    UntilNoted(8);
    EXPECT_THAT(notes, ElementsAre("key 5", "65554:\x10\x05", "key 9", "65554:\x10\x09", "key 0", "65554:", "none",
                                   "65554:\x10"));
    EXPECT_TRUE(log.Contains("msgId=65554,callback error=broken"));

    notes.clear();
    // Removes the typed callback alone; the one for bytes still gets key 6.
    client.UnRegister(HeartbeatAnswer);
    peer.Send(TestPeer::Response(HeartbeatAnswer, "\x10\x06"));
    UntilNoted(1);
    client.UnRegisterBytes(HeartbeatAnswer);
    NoteBytes(1);
    // The message with id 1 is a marker: it is sent last, so once it is noted the silent 65554
    // before it has been handled too.
    peer.Send(TestPeer::Response(HeartbeatAnswer, "\x10\x07") + TestPeer::Response(1));
    UntilNoted(2);
    EXPECT_THAT(notes, ElementsAre("65554:\x10\x06", "1:"));
}

TEST_F(PipelineTest, TellsHowAConnectionEnds) {
    // The temporary listener gives up its port at the end of this statement, which leaves a port
    // where a connection is refused.
    const int unused = engine::Listener().Port();
    // Each case holds its name, the act that ends the connection, the notes that must follow and a
    // piece of the expected log line. Eight zero bytes announce a length of 0, and eight bytes of
    // 0x7F one of about two billion.
    const struct {
        const char* what;
        std::function<void()> end;
        std::vector<std::string> told;
        std::string logged;
    } cases[] = {
        {"closed there, after its last messages",
         [this] {
             // More than two frames' worth of messages, so the loss must wait behind messages that
             // are still queued when the socket closes.
             for (int i = 0; i < 100; ++i)
                 peer.Send(TestPeer::Response(HeartbeatAnswer));
             peer.Close();
         },
         [] {
             std::vector<std::string> all(100, "65554:");
             all.push_back("lost");
             return all;
         }(),
         "Socket close,tag=7,"},
        {"a length below the head", [this] { peer.Send(std::string(8, '\0')); }, {"lost"}, "Socket close,tag=8,"},
        {"an endless length", [this] { peer.Send(std::string(8, '\x7F')); }, {"lost"}, "Socket close,tag=5,"},
        {"closed here", [this] { client.DisConnect(0, false); }, {"lost"}, "Socket close,tag=0,"},
        {"closed here in silence", [this] { client.DisConnect(0, true); }, {}, "Socket close,tag=0,"},
        {"replaced by a refused one", [&] { Connect(unused); }, {"failed", "lost"}, "Socket close,tag=1,"},
        {"replaced by a nameless one", [this] { client.Connect(" ", 1, nullptr); }, {"lost"}, "ip is null ;1"},
    };
    NoteBytes(HeartbeatAnswer);
    for (const auto& [what, end, told, logged] : cases) {
        // A capture for each case, because the same tag is expected more than once and an earlier
        // line must not satisfy a later case.
        const engine::LogCapture own;
        ConnectToPeer();
        end();
        Until([&] { return notes.size() >= told.size() && !client.IsConnected(); });
        // Extra frames give a surplus note the chance to show up before the lists are compared.
        for (int frame = 0; frame < 5; ++frame)
            client.UpdateNetwork(0);
        EXPECT_EQ(std::exchange(notes, {}), told) << what;
        EXPECT_TRUE(own.Contains(logged)) << what;
        client.DisConnect(0, true);
    }
}

TEST_F(PipelineTest, NothingSurvivesAClear) {
    NoteBytes(HeartbeatAnswer);
    ConnectToPeer();
    const std::string late = TestPeer::Response(HeartbeatAnswer, "late");
    peer.Send(TestPeer::Response(HeartbeatAnswer) + late.substr(0, 5));
    // The first frame is 8 bytes long and 5 bytes of the late one follow, 13 in all: one whole
    // package and a half-read one.
    StepUntil([this] { return client.receivePackageCount() == 1 && client.ReceivedCount() == 13; });
    // Clears what waits and sets the send counter to 3. The rest of the late frame must still be
    // read to its end, or \"new\" would be taken up at the wrong byte.
    client.SetMsgCount(3, true);
    peer.Send(late.substr(5) + TestPeer::Response(HeartbeatAnswer, "new"));
    UntilNoted(1);
    EXPECT_THAT(notes, ElementsAre("65554:new"));
    client.Send(Heartbeat, "");
    EXPECT_EQ(peer.Receive(13)[3], 3);
}

TEST(MessageProcessHelper, ScramblesForOldServers) {
    std::string bytes = "-\1\2\3-";
    MessageProcessHelper::s_EncryptKey = "ab";
    MessageProcessHelper::EncryptBuff(bytes, 1, 3);
    // Until version is set to 1 the bytes stay as they are.
    EXPECT_EQ(bytes, "-\1\2\3-");
    MessageProcessHelper::version = 1;
    MessageProcessHelper::EncryptBuff(bytes, 1, 3);
    engine::EndServices();
    using namespace std::string_literals;
    // The result fits a chain in which each byte is combined with the key and the previous result:
    // 1^0x61 = 0x60, 2^0x62^0x60 = 0, 3^0x61^0 = 0x62. The dashes outside the range stay, and the
    // s suffix keeps the zero byte in the literal.
    EXPECT_EQ(bytes, "-\x60\0\x62-"s);
}

TEST(MessageDataFactory, MakesMessagesForCommands) {
    MessageDataFactory factory;
    factory.RegisterCreatingDataType<PBProto::PBMsgHeartbeatRequest>(1, 2);
    factory.RegisterCreatingDataType<PBProto::PBMsgHeartbeatResponse>(1, 2);
    factory.RegisterCreatingDataType<PBProto::PBMsgHeartbeatResponse>(-1, 2);
    // The second registration for the same pair replaces the first, while one with a negative
    // number leaves nothing to create.
    EXPECT_EQ(factory.CreateMessageData(1, 2)->GetTypeName(), "PBProto.PBMsgHeartbeatResponse");
    EXPECT_FALSE(factory.CreateMessageData(-1, 2));
}

// For the thread sanitizer as much as for itself.
TEST_F(PipelineTest, GoesFromServerToServerUnderFire) {
    NoteBytes(1);
    for (int round = 0; round < 50; ++round) {
        ConnectToPeer();
        const std::string name = std::to_string(round);
        for (int i = 0; i < 20; ++i) {
            peer.Send(TestPeer::Response(1, name));
            client.Send(Heartbeat, name);
        }
        client.UpdateNetwork(0);
        // Each also accepts an empty list, so this does not ask for messages to have arrived. It
        // asks that none from an earlier round, under another number, turns up.
        EXPECT_THAT(std::exchange(notes, {}), testing::Each("1:" + name));
        // Even rounds replace a connection that was not closed here; odd ones close it first, in
        // turn silently (1, 5, ...) and with notice (3, 7, ...).
        if (round % 2)
            client.DisConnect(0, round % 4 == 1);
    }
}

// For the thread sanitizer too.
TEST_F(PipelineTest, EndsWhileItSendsToAServerThatIsGone) {
    for (int round = 0; round < 50; ++round) {
        SimpleClient doomed;
        doomed.Connect("127.0.0.1", peer.Port(), nullptr);
        peer.Accept();
        StepUntil([&] {
            doomed.UpdateNetwork(0);
            return doomed.IsConnected();
        });
        // A length of 0 is below the head's size and makes the client close the connection from
        // its side.
        peer.Send(std::string(8, '\0'));
        // Nothing calls UpdateNetwork here, so Send itself must notice the end, or the loop would
        // not finish. The client is destroyed right after.
        while (doomed.Send(Heartbeat, "")) {
        }
    }
}
