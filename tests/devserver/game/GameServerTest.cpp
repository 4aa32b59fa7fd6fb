/*
 * Runs a GameServer on a local port and talks to it through a real socket, to check its commands,
 * its answers and its end. A Client encodes requests, and Next hands out the decoded answers in
 * the order they came. Enter takes the three steps into a scene, each with ids from the answer
 * before it, while Send lets a test leave those steps out.
 */
#include "devserver/game/GameServer.h"
#include "client/net/codec/MessageProtocal.h"

#include "tests/support/devserver/Players.h"

#include <gtest/gtest.h>

using namespace Ombrin::Net;
using namespace PBProto;

namespace {

// Somebody with a connection.
class Client {
public:
    explicit Client(const GameServer& server) {
        m_socket.Connect("127.0.0.1", server.Port());
        EXPECT_TRUE(m_socket.WaitConnected(Patience));
    }

    void Enter(const char* account) {
        PBMsgLoginDataRequest login;
        login.set_user_name(account);
        login.set_password("123456");
        const auto known = Ask<PBMsgLoginDataResponse>(MSGID_CORE_LOGIN_DATA_REQUEST, login);
        PBMsgAddInGameRequest join;
        // The login answer has to list at least one role for the account; the first is played.
        join.set_role_id(known.acc_role_list().acc_role(0).role_id());
        const auto session = Ask<PBMsgAddInGameResponse>(MSGID_CORE_ADDIN_GAME_REQUEST, join);
        PBMsgEnterGameSceneRequest enter;
        enter.set_role_id(session.role_id());
        enter.set_scene_session_id(session.scene_session_id());
        Ask<PBMsgEnterGameSceneResponse>(MSGID_CORE_ENTER_GAMESCENE_REQUEST, enter);
    }
    // Requests without content, all at once.
    void Send(const std::vector<std::int32_t>& ids) {
        std::string frames;
        for (const std::int32_t id : ids)
            frames += m_codec.EncodeMessage(id, "")->Buffer;
        m_socket.Send(frames);
    }
    // Its id is 0 once the server has closed the connection.
    MessageDataBlock Next() {
        std::array<char, 1000> buffer;
        while (m_answers.empty()) {
            // A read of up to 1000 bytes can hold several answers or just a piece of one, so the
            // loop goes on until the codec has put a whole one into the queue.
            const std::size_t count = m_socket.Receive(buffer.data(), buffer.size(), Patience);
            if (count == 0)
                return {};
            m_codec.ReceiveData({buffer.data(), count},
                                [this](MessageDataBlock answer) { m_answers.push_back(std::move(answer)); });
        }
        MessageDataBlock next = std::move(m_answers.front());
        m_answers.pop_front();
        return next;
    }

private:
    static constexpr std::chrono::seconds Patience{20};

    template <class Response>
    Response Ask(std::int32_t id, const google::protobuf::Message& request) {
        m_socket.Send(m_codec.EncodeMessage(id, request)->Buffer);
        MessageDataBlock answer = Next();
        // A response has the id of its request plus one. Whatever else arrives before it is
        // dropped, and id 0 ends the wait because no more will come.
        while (answer.MessageId != 0 && answer.MessageId != id + 1)
            answer = Next();
        return Ombrin::Decode<Response>(answer.Buffer).value();
    }

    engine::Socket m_socket;
    MessageProtocal m_codec;
    std::deque<MessageDataBlock> m_answers;
};

}

TEST(GameServer, KnowsItsCommands) {
    GameServer server(MakeWorld());
    // A heartbeat can be refused with -1, as the list below shows, but a move can't.
    for (const char* command : {"silence nothing", "dance", "", "refuse move -1"})
        EXPECT_FALSE(server.Tell(command)) << command;
    for (const char* command : {"refuse heartbeat -1", "close move", "scene open", "kick"})
        EXPECT_TRUE(server.Tell(command)) << command;
}

TEST(GameServer, MakesClientsWaitOnRequest) {
    GameServer server(MakeWorld());
    EXPECT_TRUE(server.Tell("queue login 0"));
    Client client(server);
    client.Send({MSGID_CORE_LOGIN_DATA_REQUEST});
    // The login has no content, so just the ids and their order count here: first the place in the
    // queue, then the login's own answer.
    EXPECT_EQ(client.Next().MessageId, MSGID_CORE_LOGIN_QUEUE_RESPONSE);
    EXPECT_EQ(client.Next().MessageId, MSGID_CORE_LOGIN_DATA_RESPONSE);
}

TEST(GameServer, HearsNothingMoreOfWhomItHasClosed) {
    GameServer server(MakeWorld());
    EXPECT_TRUE(server.Tell("close heartbeat"));
    Client client(server);
    // Both go out in one piece, so the second may already lie at the server when the first makes
    // it close. It must not be counted.
    client.Send({MSGID_CORE_HEARTBEAT_REQUEST, MSGID_CORE_HEARTBEAT_REQUEST});
    EXPECT_EQ(client.Next().MessageId, 0);
    EXPECT_EQ(server.Count("heartbeat"), 1);
}

// For the address sanitizer: it ends while its players tell one another of their moves.
TEST(GameServer, EndsInTheMiddleOfAGame) {
    for (int round = 0; round < 5; ++round) {
        // Held by pointer so that it can end before the clients, whose connections are still open
        // then.
        auto server = std::make_unique<GameServer>(MakeWorld());
        Client ann(*server), bob(*server);
        ann.Enter("ann");
        bob.Enter("bob");
        // 40000 reports in all, and nobody waits for them to be worked through, so the server is
        // busy when it is destroyed.
        for (Client* const player : {&ann, &bob})
            player->Send(std::vector<std::int32_t>(20000, MSGID_SCENE_ENTITY_MOVE_REPORT));
        server.reset();
    }
}
