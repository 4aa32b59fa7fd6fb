#include "devserver/game/GameServer.h"
#include "client/net/codec/MessageProtocal.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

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
    EXPECT_THAT(ann.seen, ElementsAre("arrives 2", "moves 2", "leaves 2"));
    EXPECT_THAT(eve.seen, IsEmpty());
    EXPECT_EQ(bob.ids.back(), MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY);
    world.Leave(bob.guest);
}

TEST(GameServer, MakesClientsWaitOnRequest) {
    using namespace Ombrin::Net;
    GameServer server(MakeWorld());
    EXPECT_FALSE(server.Tell("silence nothing"));
    EXPECT_FALSE(server.Tell("dance"));
    EXPECT_TRUE(server.Tell("queue login 0"));

    engine::Socket client;
    client.Connect("127.0.0.1", server.Port());
    ASSERT_TRUE(client.WaitConnected(std::chrono::seconds(20)));
    MessageProtocal codec;
    client.Send(codec.EncodeMessage(MSGID_CORE_LOGIN_DATA_REQUEST, "")->Buffer);
    std::vector<std::int32_t> answers;
    std::array<char, 1000> buffer;
    while (answers.size() < 2) {
        const std::size_t count = client.Receive(buffer.data(), buffer.size(), std::chrono::seconds(20));
        ASSERT_GT(count, 0u);
        codec.ReceiveData({buffer.data(), count},
                          [&](const MessageDataBlock& body) { answers.push_back(body.MessageId); });
    }
    EXPECT_THAT(answers, ElementsAre(MSGID_CORE_LOGIN_QUEUE_RESPONSE, MSGID_CORE_LOGIN_DATA_RESPONSE));
}
