#include "devserver/game/GameServer.h"
#include "client/net/codec/MessageProtocal.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin::Net;
using namespace PBProto;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

DevServer::World MakeWorld() {
    DevServer::World world;
    for (const char* name : {"ann", "bob", "eve"}) {
        DevServer::Account& account = *world.add_account();
        account.set_name(name);
        account.set_password("123456");
        account.add_role()->set_role_id(world.account_size());
    }
    DevServer::Scene& scene = *world.add_scene();
    scene.set_players_a_line(2);
    scene.mutable_start()->set_x(1);
    world.add_scene()->set_id(2);
    return world;
}

// Somebody who plays without a connection, and notes what he sees of others.
struct Player {
    Player(GameWorld& world, const char* account) {
        guest.tell = [this](std::int32_t id, const google::protobuf::Message& notice) {
            if (const auto* const arrival = dynamic_cast<const PBMsgSceneEntityInEyeshotNotify*>(&notice))
                seen.push_back("arrives " + std::to_string(arrival->entity_list(0).entity_id()));
            else if (const auto* const move = dynamic_cast<const PBMsgSceneEntityPosUpdateNotify*>(&notice))
                seen.push_back("moves " + std::to_string(move->entity_id()));
            else if (const auto* const leave = dynamic_cast<const PBMsgSceneEntityOutEyeshotNotify*>(&notice))
                seen.push_back("leaves " + std::to_string(leave->entity_id(0)));
            ids.push_back(id);
        };
        PBMsgLoginDataRequest login;
        login.set_user_name(account);
        login.set_password("123456");
        const PBMsgLoginDataResponse known = world.OnLogin(guest, login);
        PBMsgAddInGameRequest join;
        join.set_role_id(known.acc_role_list().acc_role(0).role_id());
        const PBMsgAddInGameResponse session = world.OnJoin(guest, join);
        PBMsgEnterGameSceneRequest enter;
        enter.set_role_id(session.role_id());
        enter.set_scene_session_id(session.scene_session_id());
        entry = world.OnEnter(guest, enter);
    }

    Guest guest;
    PBMsgEnterGameSceneResponse entry;
    std::vector<std::string> seen;
    std::vector<std::int32_t> ids;
};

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
        while (answer.MessageId != 0 && answer.MessageId != id + 1)
            answer = Next();
        return Ombrin::Decode<Response>(answer.Buffer).value();
    }

    engine::Socket m_socket;
    MessageProtocal m_codec;
    std::deque<MessageDataBlock> m_answers;
};

}

TEST(GameWorld, WhoIsHitOftenEnoughIsGoneForAWhile) {
    DevServer::World scenes = MakeWorld();
    PBEntityData& wolf = *scenes.mutable_scene(0)->add_entity();
    wolf.set_entity_id(9);
    wolf.mutable_pos()->set_x(3);
    Ombrin::Common::Config::CfgSkillLogicSheet strike;
    strike.set_id(100);
    strike.set_skill_id(100);
    strike.set_max_range(3);
    GameWorld world(std::move(scenes), {strike});
    Player ann(world, "ann"), bob(world, "bob");
    bob.seen.clear();

    PBMsgUseSkillRequest request;
    request.set_actor_id(1);
    request.set_target_id(9);
    request.set_skill_id(7);
    EXPECT_NE(world.OnUseSkill(ann.guest, request).return_code(), 0) << "nobody knows this skill";
    request.set_skill_id(100);
    for (int blow = 0; blow < 5; ++blow) {
        EXPECT_THAT(bob.seen, IsEmpty());
        EXPECT_EQ(world.OnUseSkill(ann.guest, request).return_code(), 0);
    }
    EXPECT_THAT(bob.seen, ElementsAre("leaves 9"));
    EXPECT_THAT(Player(world, "eve").entry.entity_list().size(), 1) << "on a line of her own he is well";

    ann.guest.entity.mutable_pos()->set_x(50);
    EXPECT_NE(world.OnUseSkill(ann.guest, request).return_code(), 0) << "too far away";
}

TEST(GameWorld, RefusesWhoChoseAnotherServer) {
    DevServer::World servers = MakeWorld();
    servers.add_gateway_id(101);
    GameWorld world(servers);
    Guest guest;
    PBMsgLoginDataRequest login;
    login.set_user_name("ann");
    login.set_password("123456");
    for (const auto& [gateway, code] : {std::pair(101, 0), std::pair(102, -4)}) {
        login.set_gateway_id(static_cast<std::uint32_t>(gateway));
        EXPECT_EQ(world.OnLogin(guest, login).return_code(), code);
        PBMsgEnterGameSceneRequest enter;
        enter.set_gateway_id(gateway);
        EXPECT_EQ(world.OnEnter(guest, enter).return_code(), code == 0 ? -3 : code);
    }
}

TEST(GameWorld, PlayersOfALineSeeOneAnother) {
    GameWorld world(MakeWorld());
    Player ann(world, "ann"), bob(world, "bob"), eve(world, "eve");
    EXPECT_EQ(bob.entry.entity_list_size(), 1);
    EXPECT_EQ(eve.entry.entity_list_size(), 0) << "the first line is full";
    world.OnMove(bob.guest, {});
    PBMsgSceneSwitchSceneReqReport travel;
    travel.set_scene_id(2);
    world.OnSwitchScene(bob.guest, travel);
    EXPECT_THAT(ann.seen, ElementsAre("arrives 33554434", "moves 33554434", "leaves 33554434"));
    EXPECT_THAT(eve.seen, IsEmpty());
    EXPECT_EQ(bob.ids.back(), MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY);
    world.Leave(bob.guest);
}

TEST(GameWorld, NeedsAScene) {
    EXPECT_THROW(GameWorld(DevServer::World()), std::invalid_argument);
}

TEST(GameServer, KnowsItsCommands) {
    GameServer server(MakeWorld());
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
    EXPECT_EQ(client.Next().MessageId, MSGID_CORE_LOGIN_QUEUE_RESPONSE);
    EXPECT_EQ(client.Next().MessageId, MSGID_CORE_LOGIN_DATA_RESPONSE);
}

TEST(GameServer, HearsNothingMoreOfWhomItHasClosed) {
    GameServer server(MakeWorld());
    EXPECT_TRUE(server.Tell("close heartbeat"));
    Client client(server);
    client.Send({MSGID_CORE_HEARTBEAT_REQUEST, MSGID_CORE_HEARTBEAT_REQUEST});
    EXPECT_EQ(client.Next().MessageId, 0);
    EXPECT_EQ(server.Count("heartbeat"), 1);
}

// For the address sanitizer: it ends while its players tell one another of their moves.
TEST(GameServer, EndsInTheMiddleOfAGame) {
    for (int round = 0; round < 5; ++round) {
        auto server = std::make_unique<GameServer>(MakeWorld());
        Client ann(*server), bob(*server);
        ann.Enter("ann");
        bob.Enter("bob");
        for (Client* const player : {&ann, &bob})
            player->Send(std::vector<std::int32_t>(20000, MSGID_SCENE_ENTITY_MOVE_REPORT));
        server.reset();
    }
}
