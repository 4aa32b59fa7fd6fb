/*
 * Sends server messages through a test peer and checks what the client's handlers make of them,
 * from entities in sight to buffs, items and the XP state. The fixture registers the three message
 * handlers before anything is sent. Tell encodes a message, sends it and steps the client until it
 * has been received, so the effects can be checked right after it returns. In the other direction
 * the tests let the world run and wait at the peer for the request that the client should have
 * made.
 */
#include "client/entities/manager/EntityMsgHandler.h"

#include "client/characters/models/CharactersForCore.h"
#include "client/config/CurrentScene.h"
#include "client/entities/combat/FightMsgHandler.h"
#include "client/entities/combat/SkillSlotMgr.h"
#include "client/entities/drops/PropsMsgHandler.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/MoveReport.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "engine/frame/Clock.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/dropped_item.pb.h"
#include "schema/config/item.pb.h"
#include "schema/config/skill.pb.h"
#include "schema/config/xp.pb.h"
#include "tests/support/entities/EntityWorld.h"
#include "tests/support/net/GamePeer.h"

namespace Ombrin {

using namespace PBProto;
using engine::Vector3;
using testing::ElementsAre;

// The server speaks, and the entities follow.
class EntityMsgHandlerTest : public testing::Test {
protected:
    EntityMsgHandlerTest() {
        // The scene change below names scene 7, so its sheet has to exist.
        m_world.AddSheet<Common::Config::CfgSceneSheet>("id: 7");
        engine::Service<EntityMsgHandler>::Get().RegisterMsgHandler();
        engine::Service<FightMsgHandler>::Get().RegisterMsgHandler();
        engine::Service<PropsMsgHandler>::Get().RegisterMsgHandler();
    }

    // The receive delegate counts handled messages, and the call waits until the count passes the
    // value it had before sending. That makes each Tell wait for a new message, not for an earlier
    // one.
    void Tell(std::int32_t id, const google::protobuf::Message& message) {
        const std::int64_t before = m_handled;
        NetManager::GetInstance().netReceiveDelegate() = Net::NetReceiveDelegate([this](std::int32_t) { ++m_handled; });
        m_peer.Send(TestPeer::Response(id, Encode(message)));
        EXPECT_TRUE(StepUntil([&] { return m_handled > before; }));
    }
    // Builds the message from protobuf text; T has to be named because the text does not carry its
    // type. On a parse error the assertion leaves this function without sending, but the calling
    // test goes on.
    template <class T>
    void Tell(std::int32_t id, const std::string& fields) {
        T message;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &message));
        Tell(id, message);
    }
    // Waits for the next skill request at the peer and returns its skill, so a test fails here if
    // the client never asks.
    std::int32_t WantedSkill() { return m_peer.Await<PBMsgUseSkillRequest>(MSGID_FIGHT_USESKILL_REQUEST).skill_id(); }
    std::int32_t WantedItem() {
        return m_peer.Await<PBMsgScenePickItemRequest>(MSGID_SCENE_PICKUP_ITEM_REQUEST).entity_id();
    }
    // The events of these kinds since the last time.
    void ListenTo(std::initializer_list<std::int32_t> events) {
        using namespace Common::ClientEvent;
        for (const std::int32_t event : events)
            ClientEventManager::GetInstance().RegisterEvent(
                event, EventDelegate([this](const ClientEvent& told) { m_events.push_back(told.eventID()); }));
    }
    std::vector<std::int32_t> Events() { return std::exchange(m_events, {}); }
    bool IsListed(std::int32_t id) { return m_world.entities().GetEntity(id) != nullptr; }

    // Declared before the peer, so it is built first and torn down last.
    EntityWorld m_world;
    GamePeer m_peer;
    // It grows over the whole test and is not reset; Tell compares it with an earlier value.
    std::int64_t m_handled = 0;
    std::vector<std::int32_t> m_events;
};

TEST_F(EntityMsgHandlerTest, ThoseInSightAreShownAndWalkUntilTheyAreOutOfIt) {
    m_world.AnnounceUser();
    Tell<PBMsgSceneEntityInEyeshotNotify>(MSGID_SCENE_ENTITY_IN_EYESHOT_NOTIFY,
                                          "entity_list { entity_id: 5 entity_type: 2 sheet_id: 2 pos { x: 1 } }");
    ASSERT_TRUE(IsListed(5));
    // The wolf is at x 1 and heads for 3 at speed 2, so after 1 second it should be past 2.
    Tell<PBMsgSceneEntityPosUpdateNotify>(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY,
                                          "entity_id: 5 pos { x: 3 } angle: 0 speed: 2");
    m_world.Pass(1);
    EXPECT_GT(m_world.entities().GetEntity(5)->position().x, 2);

    // A coordinate that is not a number must not reach the position, where later movement would
    // carry it on.
    Tell<PBMsgSceneEntityPosUpdateNotify>(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY, "entity_id: 5 pos { x: nan } speed: 2");
    m_world.Pass(0.2);
    EXPECT_TRUE(std::isfinite(m_world.entities().GetEntity(5)->position().x));

    Tell<PBMsgSceneEntityOutEyeshotNotify>(MSGID_SCENE_ENTITY_OUT_EYESHOT_NOTIFY, "entity_id: 5");
    EXPECT_FALSE(IsListed(5));
}

TEST_F(EntityMsgHandlerTest, AnotherSceneTakesEverybodyButThePlayer) {
    // Used twice, without and with a player, so the difference in outcome comes from him alone.
    const std::string notice =
        R"(scene_id: 7 pos { x: 9 } entity_list { entity_id: 6 entity_type: 2 sheet_id: 2 pos {} })";
    m_world.AnnounceWolf(5);
    Tell<PBMsgSceneSwitchSceneNotify>(MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY, notice);
    // Without a player the notice has no effect on the list: the wolf stays.
    EXPECT_TRUE(IsListed(5)) << "nobody plays yet";
    m_world.AnnounceUser("pos { x: 2 }");
    Tell<PBMsgSceneSwitchSceneNotify>(MSGID_SCEEN_ENTITY_SWITCH_SCENE_NOTIFY, notice);
    // Now the old wolf goes while 6, which came with the notice itself, stays. Clearing the list
    // after adding the newcomers would lose it.
    EXPECT_FALSE(IsListed(5));
    EXPECT_TRUE(IsListed(6));
    EXPECT_EQ(m_world.entities().GetUserPosition().x, 9);
    EXPECT_EQ(CurrentScene().id(), 7);
    EXPECT_TRUE(m_world.lua().Heard("Game.OnChangeScene()"));
}

TEST_F(EntityMsgHandlerTest, ARefusedMovePutsThePlayerBackOnHisOwnHeight) {
    m_world.AnnounceUser("pos { x: 1 y: 2 z: 3 }");
    const auto refuse = [&](const char* code) {
        Tell<PBMsgSceneEntityPositionSetNotify>(MSGID_SCENE_ENTITY_POSITION_SET_NOTIFY,
                                                std::string(code) + " pos { x: 7 y: 8 z: 9 }");
        return m_world.entities().GetUserPosition();
    };
    // Code 0 means that the move was accepted, so the position in the message is ignored.
    EXPECT_EQ(refuse("return_code: 0"), Vector3(1, 2, 3));
    // A negative code takes x and z from the server but keeps his own y: (1, 2, 3) becomes (7, 2,
    // 9), not (7, 8, 9).
    EXPECT_EQ(refuse("return_code: -3"), Vector3(7, 2, 9));
}

TEST_F(EntityMsgHandlerTest, WhoIsPutSomewhereElseForgetsHisWay) {
    ListenTo({Common::ClientEvent::CE_SameSceneTeleport});
    UserEntity* const user = m_world.AnnounceUser();
    user->moveModule().moveSpeed = 6;
    // At speed 6 half a second covers 3 of the 20, so he is still on his way when the server moves
    // him.
    const auto walk = [&] {
        user->aiController()->DoMoveAction(Vector3(20, 0, 0));
        m_world.Pass(0.5);
        EXPECT_TRUE(user->aiController()->IsFindingPath());
    };
    // Doubled braces come out as single ones; {0} is the entity id.
    const std::string place = engine::Format("entity_id: {0} position {{ x: 5 y: 1 z: 6 }}", EntityWorld::User);
    walk();
    Tell<PBMsgSceneEntityPositionResetNotify>(MSGID_SCENE_RESET_POSITION_NOTIFY, place);
    EXPECT_EQ(user->position(), Vector3(5, 1, 6));
    EXPECT_FALSE(user->aiController()->IsFindingPath());

    walk();
    Tell<PBMsgSceneEntitySameSceneTeleportNotify>(MSGID_SCENE_SAME_SCENE_TELEPORT_NOTIFY, place);
    EXPECT_EQ(user->position(), Vector3(5, 1, 6));
    // One event in the record also shows that the position reset before it did not count as a
    // teleport.
    EXPECT_THAT(Events(), ElementsAre(Common::ClientEvent::CE_SameSceneTeleport));
}

TEST_F(EntityMsgHandlerTest, TheServerMayDecideWhatBuffsForbid) {
    // Effect 1 is the one that forbids moving.
    constexpr const char* Stunned = "entity_id: 5 buff_effect { buff_effect: 1 }";
    const BuffModule& buffs = m_world.AnnounceWolf(5)->buffModule();
    Tell<PBMsgSceneEntityBuffEffectNotify>(MSGID_SCENE_ENTITY_BUFFEFFECT_NOTIFY, Stunned);
    EXPECT_TRUE(buffs.IsCanMove()) << "the client does";
    // While this is true the client judges by itself and the server's effect changes nothing. Once
    // it is false, the same message takes effect.
    BuffModule::s_CheckState = false;
    Tell<PBMsgSceneEntityBuffEffectNotify>(MSGID_SCENE_ENTITY_BUFFEFFECT_NOTIFY, Stunned);
    EXPECT_FALSE(buffs.IsCanMove());
}

TEST_F(EntityMsgHandlerTest, WhatIsNeededSoonIsLoadedBefore) {
    CharacterServices::Install(std::make_unique<CharactersForCore>());
    // The bundle is written before Start, so it is there when the preloading looks for it.
    m_world.WriteObject("prefab/fx/spark.bundle");
    m_world.Start();
    // The separators at both ends leave empty names around spark, and these must not hinder its
    // loading.
    Tell<PBMsgScenePreloadNotify>(MSGID_SCENE_PRELOAD_NOTIFY, R"(pre_fx: ";spark;")");
    m_world.Load();
    EXPECT_TRUE(PackageWorld::IsOpen("prefab/fx/spark.bundle"));
}

// A refused item is not requested again while he stays near it. Once he has been out of reach and
// returns, it is tried anew.
TEST_F(EntityMsgHandlerTest, WhatHeMayNotHaveIsAskedForAgainOnlyWhenHeComesBack) {
    constexpr std::int32_t First = 9, Second = 10;
    m_world.SetConfig<Common::Config::CfgItemEntityConfig>(
        "item_entity_config", "pick_distance_client: 3 pick_auto_distance: 20 pick_wait_time: 0.2");
    m_world.AddSheet<Common::Config::CfgItemSheet>(R"(id: 40 item_client { drop_mesh: "lamp" })");
    UserEntity* const user = m_world.AnnounceUser();
    // Each item can be seen by everybody, but loot_right names the role it belongs to: 7 is the
    // user's, 8 somebody else's.
    const auto drop = [&](std::int32_t id, const char* owner) {
        m_world.Announce(
            id, EEntityType::DropItem,
            engine::Format("item_entity {{ item_info {{ tpl_id: 40 }} see_by_all: true loot_right: {0} }}", owner));
        m_world.Pass(0.5);
    };
    const auto standAt = [&](float x) {
        user->OnlySetPosition({x, 0, 0});
        m_world.Pass(0.2);
    };
    drop(First, "7");
    EXPECT_EQ(WantedItem(), First);
    // The refusal concerns the item just asked for, the first one.
    Tell<PBMsgScenePickItemResponse>(MSGID_SCENE_PICKUP_ITEM_RESPONSE, "retcode: -1");
    m_world.Pass(0.5);
    drop(Second, "8");
    // The second item becomes his after it has been lying there, so a change of right alone has to
    // set off a request.
    Tell<PBMsgSceneLootRightChangeNotify>(MSGID_SCENE_LOOT_RIGHT_CHANGE_NOTIFY, "entity_id: 10 loot_right: 7");
    m_world.Pass(0.2);
    // The first item still lies in reach here, but it was refused, so the next request names the
    // second.
    EXPECT_EQ(WantedItem(), Second);
    // 10 is beyond the picking distance of 3, so he leaves the item's reach before he returns to
    // it.
    standAt(10);
    standAt(0);
    EXPECT_EQ(WantedItem(), First);
}

TEST_F(EntityMsgHandlerTest, WhatPassesToAnotherMeanwhileIsNotAskedFor) {
    m_world.SetConfig<Common::Config::CfgItemEntityConfig>("item_entity_config",
                                                           "pick_distance_client: 3 pick_wait_time: 0.5");
    m_world.AddSheet<Common::Config::CfgItemSheet>(R"(id: 40 item_client { drop_mesh: "lamp" })");
    m_world.AnnounceUser();
    for (const std::int32_t item : {9, 10})
        m_world.Announce(item, EEntityType::DropItem, "item_entity { item_info { tpl_id: 40 } see_by_all: true }");
    // 0.3 is less than the waiting time of 0.5, so neither item has been asked for when the right
    // to 9 passes to role 8. After the next pass the wait is over, and the request must name 10.
    m_world.Pass(0.3);
    Tell<PBMsgSceneLootRightChangeNotify>(MSGID_SCENE_LOOT_RIGHT_CHANGE_NOTIFY, "entity_id: 9 loot_right: 8");
    m_world.Pass(0.5);
    EXPECT_EQ(WantedItem(), 10);
}

TEST_F(EntityMsgHandlerTest, WhereHeFlewLastIsToldOnTheGroundToo) {
    UserEntity* const user = m_world.AnnounceUser();
    // One report object serves the three calls, as it would during a game, so what an earlier
    // state left behind can show in a later one.
    MoveReport reports;
    const auto hasDirection = [&](EFlyStateType state) {
        user->SetFlyStatus(state, {.markServer = false, .climbs = false});
        reports.Send(*user);
        return m_peer.Await<PBMsgSceneEntityMoveReport>(MSGID_SCENE_ENTITY_MOVE_REPORT).has_fly_dir();
    };
    // Has to come before the flight: the same state reports a direction afterwards, because he has
    // flown by then.
    EXPECT_FALSE(hasDirection(EFlyState_Normal));
    EXPECT_TRUE(hasDirection(EFlyState_Fly));
    EXPECT_TRUE(hasDirection(EFlyState_Normal));
}

TEST_F(EntityMsgHandlerTest, HeAsksForBuffsByTheirNumbers) {
    FightMsgHandler::SendCancelBuffRequest(3);
    EXPECT_EQ(m_peer.Await<PBMsCancelBuffRequest>(MSGID_FIGHT_CANCEL_BUFF_REQUEST).buff_guid(), 3);
    FightMsgHandler::SendActiveBuffRequest(4, EntityWorld::User);
    EXPECT_EQ(m_peer.Await<PBMsgActivateBuffRequest>(MSGID_FIGHT_ACTIVATE_BUFF_REQUEST).buff_guid(), 4);
    FightMsgHandler::SendDeactivateBuffRequest(5, EntityWorld::User);
    EXPECT_EQ(m_peer.Await<PBMsgDeactivateBuffRequest>(MSGID_FIGHT_DEACTIVATE_BUFF_REQUEST).entity_id(),
              EntityWorld::User);
    // Both answers are sent with the activation's message type, since the code is what matters
    // here, and it has to turn up in a call to Lua.
    for (const std::int32_t answer : {MSGID_FIGHT_ACTIVATE_BUFF_RESPONSE, MSGID_FIGHT_DEACTIVATE_BUFF_RESPONSE}) {
        // Without emptying the record, the second answer could pass on the call that the first one
        // made.
        m_world.lua().TakeCalls();
        Tell<PBMsgActivateBuffRespnose>(answer, "return_code: -9");
        EXPECT_THAT(m_world.lua().TakeCalls(), testing::Contains(testing::HasSubstr("-9"))) << answer;
    }
}

// He asks for the XP skill as soon as it is unlocked; the state that it brings comes and goes by the server's word.
TEST_F(EntityMsgHandlerTest, TheXpStateBeginsWithItsSkill) {
    using namespace Common::Config;
    using namespace Common::ClientEvent;
    // The skill sheets point to their logic sheets by skill_stage, 7 to 101 and 9 to 102, and the
    // logic sheets point back by skill_id.
    constexpr std::int32_t Attack = 7, XpSkill = 9;
    m_world.SetConfig<CfgClientSettingConfig>("client_setting", R"(common { xp_status_effect: "glow" })");
    m_world.SetConfig<ConfXP>("xp_config", "default_skill { active_skill: 9 }");
    m_world.AddSheet<CfgSkillSheet>("id: 7 skill_stage: 101");
    m_world.AddSheet<CfgSkillSheet>("id: 9 skill_stage: 102");
    m_world.AddSheet<CfgSkillLogicSheet>("id: 101 skill_id: 7");
    m_world.AddSheet<CfgSkillLogicSheet>("id: 102 skill_id: 9");
    UserEntity* const user = m_world.AnnounceUser("xp_status: 2");
    PBSkillInfoList skills;
    skills.add_skillinfo_list()->set_skill_id(Attack);
    // The slots hold the ordinary attack alone; the XP skill is known from xp_config.
    SkillSlotMgr::GetInstance().InitConfig(skills);
    m_world.Pass(0.1);
    // Listening starts after the setup, so events from the user's arrival do not get into the
    // lists.
    ListenTo({CE_RefreshSkillBarViewPanel, CE_ScreenAddPermanent, CE_ScreenRemovePermanent, CE_XPStatus_Change});

    // The message has no fields. Its arrival alone takes the status from 2 to normal, removes the
    // lasting screen effect and then refreshes the skill bar.
    Tell(MSGID_FIGHT_XP_UNLOCK_NOTIFY, PBMsgXPUnLockedNotify());
    EXPECT_EQ(user->xp_status(), EXPStatus_Normal);
    EXPECT_THAT(Events(), ElementsAre(CE_ScreenRemovePermanent, CE_RefreshSkillBarViewPanel));
    // This marks the wish; the request goes out during the pass that follows.
    user->skillAutoUseModule()->SetRequestXPChange();
    m_world.Pass(0.1);
    EXPECT_EQ(WantedSkill(), XpSkill);

    const std::string status = engine::Format("entity_id: {0} xp_status: ", EntityWorld::User);
    // Status 1 begins the state and puts the screen effect up.
    Tell<PBMsgSceneXPStatusNotice>(MSGID_SCENE_XP_STATUS_NOTIFY, status + "1");
    EXPECT_THAT(Events(), ElementsAre(CE_ScreenAddPermanent));
    m_world.Pass(1);
    // Another attempt during the state must send nothing. If it did, the next request at the peer
    // would be for 9 and not for the attack.
    user->skillAutoUseModule()->TryXPChange();
    m_world.Pass(0.1);
    user->useSkillModule()->UseSkillByID(Attack);
    EXPECT_EQ(WantedSkill(), Attack) << "the XP skill is in use";

    Tell<PBMsgSceneXPStatusNotice>(MSGID_SCENE_XP_STATUS_NOTIFY, status + "0");
    // The end of the state is awaited before the events are read, and both must have come by then,
    // the effect's removal first.
    m_world.Pass(1);
    EXPECT_THAT(Events(), ElementsAre(CE_ScreenRemovePermanent, CE_XPStatus_Change)) << "his usual looks come back";
}

TEST_F(EntityMsgHandlerTest, ANoticeSetsTheSpeedOfTheGame) {
    // A usable number is taken as it is. Empty text, words, a value that is not a number and a
    // negative one fall back to 0.1, so the game's clock never gets a speed it could not run with.
    const struct {
        const char* text;
        float speed;
    } cases[] = {{"0.5", 0.5f}, {"", 0.1f}, {"slow", 0.1f}, {"nan", 0.1f}, {"-1", 0.1f}};
    for (const auto& one : cases) {
        EntityMsgHandler::PlayCinemaNotice(11, 0, one.text);
        EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), one.speed) << one.text;
    }
    // Notice 12 ends the effect of 11 and restores the normal speed, whatever the text says.
    EntityMsgHandler::PlayCinemaNotice(12, 0, "");
    EXPECT_FLOAT_EQ(engine::Clock::TimeScale(), 1);
}

}
