#include "client/entities/manager/EntityMsgHandler.h"

#include "client/entities/modules/MoveModule.h"
#include "client/world/scene/GameSceneManager.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Codec.h"
#include "tests/support/entities/EntityWorld.h"
#include "tests/support/net/TestPeer.h"

namespace Ombrin {

using namespace PBProto;
using engine::Vector3;

// The server speaks, and the entities follow.
class EntityMsgHandlerTest : public testing::Test {
protected:
    EntityMsgHandlerTest() {
        m_world.AddSheet<Common::Config::CfgSceneSheet>("id: 7");
        engine::Service<EntityMsgHandler>::Get().RegisterMsgHandler();
        bool isConnected = false;
        NetManager::GetInstance().Connect(
            "127.0.0.1", m_peer.Port(), engine::Delegate<void(bool)>([&](bool connected) { isConnected = connected; }));
        m_peer.Accept();
        EXPECT_TRUE(StepUntil([&] { return isConnected; }));
    }

    void Tell(std::int32_t id, const google::protobuf::Message& message) {
        const std::int64_t before = m_handled;
        NetManager::GetInstance().netReceiveDelegate() = Net::NetReceiveDelegate([this](std::int32_t) { ++m_handled; });
        m_peer.Send(TestPeer::Response(id, Encode(message)));
        EXPECT_TRUE(StepUntil([&] { return m_handled > before; }));
    }
    template <class T>
    void Tell(std::int32_t id, const std::string& fields) {
        T message;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &message));
        Tell(id, message);
    }
    bool IsListed(std::int32_t id) { return m_world.entities().GetEntity(id) != nullptr; }

    EntityWorld m_world;
    TestPeer m_peer;
    std::int64_t m_handled = 0;
};

TEST_F(EntityMsgHandlerTest, ThoseInSightAreShownAndWalkUntilTheyAreOutOfIt) {
    m_world.AnnounceUser();
    Tell<PBMsgSceneEntityInEyeshotNotify>(MSGID_SCENE_ENTITY_IN_EYESHOT_NOTIFY,
                                          "entity_list { entity_id: 5 entity_type: 2 sheet_id: 2 pos { x: 1 } }");
    ASSERT_TRUE(IsListed(5));
    Tell<PBMsgSceneEntityPosUpdateNotify>(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY,
                                          "entity_id: 5 pos { x: 3 } angle: 0 speed: 2");
    m_world.Pass(1);
    EXPECT_GT(m_world.entities().GetEntity(5)->position().x, 2);

    Tell<PBMsgSceneEntityPosUpdateNotify>(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY, "entity_id: 5 pos { x: nan } speed: 2");
    m_world.Pass(0.2);
    EXPECT_TRUE(std::isfinite(m_world.entities().GetEntity(5)->position().x));

    Tell<PBMsgSceneEntityOutEyeshotNotify>(MSGID_SCENE_ENTITY_OUT_EYESHOT_NOTIFY, "entity_id: 5");
    EXPECT_FALSE(IsListed(5));
}

TEST_F(EntityMsgHandlerTest, AnotherSceneTakesEverybodyButThePlayer) {
    const std::string notice =
        R"(scene_id: 7 pos { x: 9 } entity_list { entity_id: 6 entity_type: 2 sheet_id: 2 pos {} })";
    m_world.AnnounceWolf(5);
    Tell<PBMsgSceneSwitchSceneNotify>(MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY, notice);
    EXPECT_TRUE(IsListed(5)) << "nobody plays yet";
    m_world.AnnounceUser("pos { x: 2 }");
    Tell<PBMsgSceneSwitchSceneNotify>(MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY, notice);
    EXPECT_FALSE(IsListed(5));
    EXPECT_TRUE(IsListed(6));
    EXPECT_EQ(m_world.entities().GetUserPosition().x, 9);
    EXPECT_EQ(GameSceneManager::GetInstance().scene_id(), 7);
    EXPECT_TRUE(m_world.lua().Heard("Game.OnChangeScene()"));
}

TEST_F(EntityMsgHandlerTest, ARefusedMovePutsThePlayerBackOnHisOwnHeight) {
    m_world.AnnounceUser("pos { x: 1 y: 2 z: 3 }");
    const auto refuse = [&](const char* code) {
        Tell<PBMsgSceneEntityPositionSetNotify>(MSGID_SCENE_ENTITY_POSITION_SET_NOTIFY,
                                                std::string(code) + " pos { x: 7 y: 8 z: 9 }");
        return m_world.entities().GetUserPosition();
    };
    EXPECT_EQ(refuse("return_code: 0"), Vector3(1, 2, 3));
    EXPECT_EQ(refuse("return_code: -3"), Vector3(7, 2, 9));
}

TEST_F(EntityMsgHandlerTest, ANoticeSetsTheSpeedOfTheGame) {
    const struct {
        const char* text;
        float speed;
    } cases[] = {{"0.5", 0.5f}, {"", 0.1f}, {"slow", 0.1f}, {"nan", 0.1f}, {"-1", 0.1f}};
    for (const auto& one : cases) {
        EntityMsgHandler::PlayCinemaNotice(11, 0, one.text);
        EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), one.speed) << one.text;
    }
    EntityMsgHandler::PlayCinemaNotice(12, 0, "");
    EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), 1);
}

}
