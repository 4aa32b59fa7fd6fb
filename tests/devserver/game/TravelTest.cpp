/*
 * Moves players between and within scenes by calling the world's request handlers directly, then
 * checks where they ended up and which messages they were told. The fixture builds a world of two
 * scenes joined by portals and puts two players into it before each test. A test moves a player or
 * hands a request to the world, then compares the guest's line, the player's own place or the
 * collected notices. Where earlier messages would disturb a check, Forget comes before the step in
 * question.
 */
#include "tests/support/devserver/Players.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

using namespace PBProto;
using google::protobuf::TextFormat;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr std::int32_t Garden = 1, Cave = 2;

// A garden with a gate to a cave, where everybody is alone.
class Roads : public testing::Test {
protected:
    static DevServer::World MakeRoads() {
        DevServer::World world = MakeWorld();
        DevServer::Scene& cave = *world.mutable_scene(1);
        // Merging keeps what MakeWorld put into the scene, such as its id, which this text does
        // not give. Parsing would clear the message first. EXPECT is used because ASSERT can't
        // stand in a function that returns a value.
        EXPECT_TRUE(TextFormat::MergeFromString(
            R"(players_a_line: 1 start { x: 50 } way { x: -20 } arrival { from: 1 place { x: 7 } angle: 1.5 })", &cave));
        return world;
    }
    static Rulebook MakeBook() {
        Rulebook book;
        EXPECT_TRUE(TextFormat::ParseFromString(R"(scene { scene_id: 1 portal { scene_id: 2 posX: 10 posZ: 4 } }
                                                   scene { scene_id: 2 portal { scene_id: 1 posX: 4 } })",
                                                &book.portals));
        return book;
    }
    static std::int32_t SceneOf(const Player& player) { return player.guest.line->scene().id(); }

    // Members are built in this order, so the world exists before the players who join it and goes
    // after them.
    GameWorld world{MakeRoads(), MakeBook()};
    Player ann{world, "ann"}, bob{world, "bob"};
};

}

TEST_F(Roads, AGateLeadsToItsPlaceOfArrivalAndBack) {
    ann.Forget();
    // The portal lies at x 10, z 4. From 7.5 she is 2.5 away and stays; from 9.5 she is 0.5 away
    // and goes through.
    ann.MoveTo(7.5f, 4);
    EXPECT_EQ(SceneOf(ann), Garden) << "beside it";
    ann.MoveTo(9.5f, 4);
    ASSERT_THAT(ann.Told<PBMsgSceneSwitchSceneNotify>(), SizeIs(1));
    const PBMsgSceneSwitchSceneNotify notice = ann.Told<PBMsgSceneSwitchSceneNotify>()[0];
    EXPECT_EQ(notice.scene_id(), Cave);
    EXPECT_FLOAT_EQ(notice.pos().x(), 7);
    EXPECT_FLOAT_EQ(notice.angle(), 1.5f);
    world.OnLeaveDungeon(ann.guest, {});
    EXPECT_EQ(SceneOf(ann), Garden);
    EXPECT_FLOAT_EQ(ann.Self().Place().x(), 1) << "at the start, for want of another place";
}

TEST_F(Roads, ADungeonBelongsToWhoEntersIt) {
    PBMsgDungeonEnterRequest request;
    request.set_scene_id(Cave);
    world.OnEnterDungeon(ann.guest, request);
    world.OnEnterDungeon(bob.guest, request);
    EXPECT_EQ(SceneOf(ann), Cave);
    EXPECT_EQ(SceneOf(bob), Cave);
    // The cave takes one player a line, so the same request puts bob on another line of the same
    // scene.
    EXPECT_NE(ann.guest.line, bob.guest.line);
    // A scene that doesn't exist leaves her where she was.
    request.set_scene_id(99);
    world.OnEnterDungeon(ann.guest, request);
    EXPECT_EQ(SceneOf(ann), Cave);
}

TEST_F(Roads, PlayersChooseTheirLineUnlessItIsFullOrThereIsNone) {
    const auto change = [&](Player& player, std::int32_t line) {
        PBMsgSceneSwitchLineRequest request;
        request.set_line_id(line);
        return world.OnSwitchLine(player.guest, request).return_code();
    };
    Player eve(world, "eve");
    EXPECT_EQ(eve.guest.line->number(), 2) << "the first one is full";
    EXPECT_NE(change(eve, 1), 0);
    EXPECT_NE(change(eve, 9), 0);
    EXPECT_EQ(eve.guest.line->number(), 2);

    bob.MoveTo(3, 3);
    bob.Forget();
    EXPECT_EQ(change(bob, 2), 0);
    EXPECT_EQ(bob.guest.line, eve.guest.line);
    EXPECT_FLOAT_EQ(bob.Self().Place().z(), 3) << "he stays where he is";
    EXPECT_EQ(bob.Told<PBMsgSceneSwitchSceneNotify>().at(0).line_id(), 2);
    EXPECT_EQ(change(eve, 1), 0);
}

TEST_F(Roads, WhoIsSentToHisOwnSceneOnlyChangesHisPlace) {
    PBMsgSceneSwitchSceneReqReport report;
    report.set_scene_id(Garden);
    report.mutable_pos()->set_x(6);
    ann.Forget();
    world.OnSwitchScene(ann.guest, report);
    EXPECT_THAT(ann.Told<PBMsgSceneSwitchSceneNotify>(), IsEmpty());
    EXPECT_FLOAT_EQ(ann.Told<PBMsgSceneEntitySameSceneTeleportNotify>().at(0).position().x(), 6);
    EXPECT_THAT(bob.Told<PBMsgSceneEntitySameSceneTeleportNotify>(), SizeIs(1)) << "the others see it";
}

TEST_F(Roads, ForAWayThatNobodyFindsTheServerKnowsANearerPlaceOrNone) {
    ann.MoveTo(9.5f, 4);
    PBMsgSceneHelpFindPathRequest request;
    // The gate has taken her to x 7 in the cave. For -30 the way point at -20 is nearer than she
    // is. For 60 she is 53 away and the way point 80, so there is nothing better to offer; the
    // start at 50 does not count.
    request.mutable_mark_position()->set_x(-30);
    EXPECT_FLOAT_EQ(world.OnHelpFindPath(ann.guest, request).mark_position().x(), -20);
    request.mutable_mark_position()->set_x(60);
    EXPECT_NE(world.OnHelpFindPath(ann.guest, request).return_code(), 0) << "he stands nearer than that";
}
