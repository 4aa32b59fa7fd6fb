/*
 * Plays through the rules of a GameWorld without a network: Players call its handlers directly,
 * time moves on when a test passes it, and the outcome is read from the beings on a line and from
 * the messages each player was told. The Meadow tests share a small scene and rulebook whose
 * distances, cooldowns and prices the expected numbers follow from. The later tests build worlds
 * of their own for lines, visitors, mounts and logins. Told keeps its messages until they are
 * forgotten, so counts grow during a test and the order of steps matters.
 */
#include "devserver/game/Drops.h"
#include "devserver/game/Fights.h"
#include "schema/protocol/common.pb.h"
#include "tests/support/devserver/Players.h"
#include "tests/support/navigation/Ground.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

using namespace PBProto;
using google::protobuf::TextFormat;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Parses protobuf text into a record. A mistake in the text fails the test but still returns the
// record, so later failures may stem from it.
template <class Record>
Record Read(const char* text) {
    Record record;
    EXPECT_TRUE(TextFormat::ParseFromString(text, &record));
    return record;
}

// The first three are entity ids from MakeMeadow, the others skill ids from MakeBook. Both are
// written as plain numbers in the texts there and have to be changed together with these.
constexpr std::int32_t Wolf = 9, Herb = 10, Bear = 11, Strike = 100, Push = 101, Storm = 102, Roll = 103, Spark = 107;

// A wolf that minds its own business until it is struck.
class Meadow : public testing::Test {
protected:
    // Adds to the first scene of MakeWorld instead of replacing it, so its other settings stay.
    // The sheet_id of an entity names its creature in MakeBook: the wolf has 2, the herb 3 and the
    // bear 4. The wolf's moments show cinemas 1 and 2 when its fight begins and 3 when it ends.
    static DevServer::World MakeMeadow() {
        DevServer::World world = MakeWorld();
        world.mutable_scene(0)->MergeFrom(
            Read<DevServer::Scene>(R"(entity { entity_id: 9 entity_type: 2 sheet_id: 2 pos { x: 3 } }
                                      entity { entity_id: 10 entity_type: 2 sheet_id: 3 pos { x: -1 } }
                                      entity { entity_id: 11 entity_type: 2 sheet_id: 4 pos { x: -8 } }
                                      moment { entity_id: 9 shown { cinema_id: 1 } shown { cinema_id: 2 } }
                                      moment { entity_id: 9 is_end: true shown { cinema_id: 3 } })"));
        *world.add_drop() = Read<DevServer::Drop>("id: 5 thing { sheet: 1 }");
        return world;
    }
    // Strike and the wolf's bite, 201, can each be used every 500 ms, Strike from up to 3 away and
    // the bite from up to 2. The bear has attack_type 2 and a warn_radius of 10, so it starts
    // fights by itself, which the wolf does not. Several tests wait just longer than these times,
    // so changing a number here can break them.
    static Rulebook MakeBook() {
        return {.skills = {Read<Rulebook::Skill>(R"(id: 100 skill_id: 100 max_range: 3
                               cd_info { need_cdinfo { self_cd_id: 1 } trigger_cdinfo { self_cd_id: 1 self_cd_ms: 500 } }
                               target_action_info { delay_ms: 100 action_info { action_type: "hurt#150" } })"),
                           Read<Rulebook::Skill>(R"(id: 101 skill_id: 101 max_range: 3
                               target_action_info { area_type: "around#5" action_info { action_type: "push#2:250" }
                                                    action_info { action_type: "hurt#150" } })"),
                           Read<Rulebook::Skill>("id: 102 skill_id: 102 costap: 12"),
                           Read<Rulebook::Skill>(R"(id: 103 skill_id: 103
                               target_action_info { area_type: "self" action_info { action_type: "roll#4:350" } })"),
                           Read<Rulebook::Skill>(R"(id: 107 skill_id: 107 max_range: 3
                               target_action_info { area_type: "fly#1:2" action_info { action_type: "hurt#150" }
                                                    action_info { action_type: "hurt#150" } })"),
                           Read<Rulebook::Skill>(R"(id: 201 skill_id: 201 max_range: 2
                               cd_info { need_cdinfo { self_cd_id: 1 } trigger_cdinfo { self_cd_id: 1 self_cd_ms: 500 } }
                               target_action_info { action_info { action_type: "hurt#100" } })")},
                .creatures = {Read<Rulebook::CreatureKind>(R"(id: 2 level: 1 forward_speed: 5000 pickup_drop_id: 5
                                  creature_skill { skill_id: 201 })"),
                              Read<Rulebook::CreatureKind>(
                                  "id: 3 can_attack: false gather_data { drop_id: 5 gather_time: 2000 }"),
                              Read<Rulebook::CreatureKind>("id: 4 level: 1 attack_type: 2 warn_radius: 10")},
                .states = {Read<Rulebook::State>("id: 1 buff_type: 4 buff_param { buff_param1: 2 }")},
                .things = {Read<Rulebook::Thing>("id: 6 item_basics { sell_price: 40 }")}};
    }
    // Goes in steps of 50 ms, as one long step would leave no room for what happens in between.
    // Pass(0.1) makes two steps; for longer times rounding can add one more.
    void Pass(double seconds) {
        constexpr double Step = 0.05;
        for (; seconds > 0; seconds -= Step)
            world.Pass(Step);
    }
    // Waits 0.6 s after each blow because Strike needs 0.5 s. The limit of 40 blows, about 24 s,
    // keeps a wolf that won't die from hanging the test. The body has to be on the line still when
    // its life is read.
    void Kill(Player& player) {
        for (int blow = 0; blow < 40 && player.guest.line->Find(Wolf)->life > 0; ++blow) {
            player.UseSkill(Strike, Wolf);
            Pass(0.6);
        }
    }

    // The world has to stand before ann, who enters it while she is constructed and is destroyed
    // before it.
    GameWorld world{MakeMeadow(), MakeBook()};
    Player ann{world, "ann"};
};

}

TEST_F(Meadow, NobodyPassesForAnother) {
    const auto makeRole = [this](const char* name) {
        PBMsgNewRoleRequest request;
        request.set_role_name(name);
        return world.OnNewRole(ann.guest, request).return_code();
    };
    EXPECT_EQ(makeRole("Iris"), 0);
    // The same name again gets the code for a name in use; one with markup gets a code of its own,
    // though it would read the same on a screen.
    EXPECT_EQ(makeRole("Iris"), -408);
    EXPECT_EQ(makeRole("<i></i>Iris"), -11429);
}

TEST_F(Meadow, VisitorsLeaveLordsToThePlayer) {
    DevServer::World scenes = MakeMeadow();
    scenes.mutable_scene(0)->add_way();
    scenes.add_visitor()->set_entity_id(77);
    Rulebook book = MakeBook();
    // Of the kinds in the book just the wolf's gets monster_type 2, which makes it the lord that
    // visitors have to leave alone.
    for (Rulebook::CreatureKind& kind : book.creatures)
        kind.set_monster_type(kind.id() == 2 ? 2 : 1);
    GameWorld hill(std::move(scenes), std::move(book));
    const Player bob(hill, "bob");
    std::set<std::int32_t> fought;
    // 12000 steps of 50 ms are ten minutes, time enough for the visitor to come and go. It may be
    // absent at any step, hence the check for null.
    for (int step = 0; step < 20 * 600; ++step) {
        hill.Pass(0.05);
        if (const Being* const visitor = bob.guest.line->Find(77); visitor && visitor->foe != 0)
            fought.insert(visitor->foe);
    }
    EXPECT_FALSE(fought.contains(Wolf));
}

TEST_F(Meadow, AnswersWhyABlowCantBeStruck) {
    EXPECT_EQ(ann.UseSkill(7, Wolf), Fights::NoSuchSkill);
    EXPECT_EQ(ann.UseSkill(Strike, Wolf), Fights::Accepted);
    EXPECT_EQ(ann.UseSkill(Strike, Wolf), Fights::NotYet);
    ann.MoveTo(12, 0);
    // No time has passed since the accepted blow, so Strike isn't ready yet either: distance is
    // judged before the cooldown. From x 12 to the wolf at 3 it is 9, and the range is 3.
    EXPECT_EQ(ann.UseSkill(Strike, Wolf), Fights::TooFar);
    world.OnWish(ann.guest, "hurt", 100);
    // Being fallen comes before the other reasons, such as the missing target and the cooldown.
    EXPECT_EQ(ann.UseSkill(Strike, 0), Fights::Fallen);
}

TEST_F(Meadow, TheStruckWolfFollowsAndBitesUntilItIsFarFromHome) {
    Pass(5);
    EXPECT_EQ(ann.Self().life, ann.Self().fullLife) << "it leaves others in peace";
    ann.UseSkill(Strike, Wolf);
    ann.MoveTo(12, 0);
    Pass(4);
    const Being& wolf = *ann.guest.line->Find(Wolf);
    EXPECT_LT(ann.Self().life, ann.Self().fullLife);
    // The bite reaches 2, measured from the edge of the wolf's body, so its radius is added.
    EXPECT_LT(Distance(wolf.Place(), ann.Self().Place()), wolf.radius + 2);
    ann.MoveTo(30, 0);
    // At 30 she is 27 away from its home at x 3. It has to give up and be back exactly there
    // within 12 s.
    Pass(12);
    EXPECT_FLOAT_EQ(wolf.Place().x(), 3);
}

TEST_F(Meadow, AWildBearLetsHimLookAroundWhoArrivesNearIt) {
    Pass(5);
    const Being& bear = *ann.guest.line->Find(Bear);
    EXPECT_EQ(bear.foe, 0);
    // The bear holds back for more than 5 s after an arrival and for no more than about 7.
    Pass(2);
    EXPECT_EQ(bear.foe, ann.Self().Id());
}

TEST_F(Meadow, TheDeadLeaveSomethingBehindAndComeAgain) {
    Player bob(world, "bob");
    Kill(ann);
    EXPECT_THAT(ann.Told<PBMsgSceneActorStateNotify>(), SizeIs(1));
    // A new level takes its price out of the experience, so neither number alone shows the gain.
    // She begins with level 1 and experience 0, a sum of 1.
    EXPECT_GT(ann.Self().experience + ann.Self().level, 1);
    const auto fallen = ann.Told<PBMsgSceneCreatureDropNotify>();
    ASSERT_THAT(fallen, SizeIs(1));
    const std::int32_t thing = fallen[0].item_list(0).entity_id();
    // Bob has to try first: once ann has it, the answer would be Gone and not Others. Who struck
    // the wolf down owns what it leaves.
    EXPECT_EQ(bob.PickUp(thing), Drops::Others);
    EXPECT_EQ(ann.PickUp(thing), Drops::Accepted);
    EXPECT_EQ(ann.PickUp(thing), Drops::Gone);
    // The body is off the line after 5 s, and 15 s later the wolf stands there again under the
    // same id, unhurt.
    Pass(5);
    EXPECT_EQ(ann.guest.line->Find(Wolf), nullptr);
    Pass(15);
    EXPECT_EQ(ann.guest.line->Find(Wolf)->life, ann.guest.line->Find(Wolf)->fullLife);
}

TEST_F(Meadow, EverybodySeesTheBeginningAndTheEndOfAGreatFightOnce) {
    Player bob(world, "bob");
    Kill(ann);
    // Bob strikes no blow but is on the same line, so he is shown the same. The many blows in
    // between must not start a cinema again.
    for (const Player* const player : {&ann, &bob}) {
        std::vector<int> seen;
        for (const auto& shown : player->Told<PBMsgSceneCinemaPlayNotify>())
            seen.push_back(shown.cinema_id());
        EXPECT_THAT(seen, ElementsAre(1, 2, 3));
    }
}

TEST_F(Meadow, AWhirlMeetsAllWhoStandAroundButNotItsCaster) {
    ann.UseSkill(Push, 0);
    Pass(0.1);
    const PBFightAction push = ann.Told<PBFightReport>().at(1).fight_action(1);
    EXPECT_EQ(push.action_type(), EFightAction_ChangePosition);
    // The wolf at x 3 is pushed 2 away from ann and lands at 5, sent as 500 because places go out
    // in hundredths. The 250 is the time in "push#2:250". The bear at x -8 is outside the circle
    // of 5.
    EXPECT_THAT(push.action_param(), ElementsAre(Wolf, 500, 0, 0, 250, 6, 0));
    EXPECT_EQ(ann.Self().life, ann.Self().fullLife);
}

TEST_F(Meadow, BlowsGiveThePowerForAGreatSkill) {
    EXPECT_EQ(ann.UseSkill(Storm, 0), Fights::TooWeak);
    // Power comes from blows, and Storm costs 12. The wait again covers the 0.5 s of Strike.
    while (ann.Self().power < 12) {
        ann.UseSkill(Strike, Wolf);
        Pass(0.6);
    }
    EXPECT_EQ(ann.Told<PBMsgAPChangedNotify>().back().cur_ap(), ann.Self().power);
    const std::int64_t before = ann.Self().power;
    EXPECT_EQ(ann.UseSkill(Storm, 0), Fights::Accepted);
    // Exactly the cost is taken, and what was gathered beyond it stays.
    EXPECT_EQ(ann.Self().power, before - 12);
}

TEST_F(Meadow, ARollLeadsWhereThePlayerPoints) {
    PBMsgUseSkillRequest request;
    request.set_skill_id(Roll);
    // Angles are in radians from the x axis towards z, so a quarter turn adds the 4 of
    // "roll#4:350" to z and leaves x alone.
    request.set_angle(3.14159f / 2);
    const PBPosition before = ann.Self().Place();
    EXPECT_EQ(world.OnUseSkill(ann.guest, request).return_code(), Fights::Accepted);
    // The roll takes 350 ms on the screen, but the server has the new place long before that.
    Pass(0.1);
    EXPECT_NEAR(ann.Self().Place().x(), before.x(), 0.01);
    EXPECT_NEAR(ann.Self().Place().z(), before.z() + 4, 0.01);
}

TEST_F(Meadow, NobodyRollsOffTheGround) {
    Rulebook book = MakeBook();
    // The shared book has no ground, and without one nothing stops a roll, so this test needs a
    // world of its own.
    book.grounds[1] = std::make_shared<engine::NavigationMesh>(Ground::Plan());
    GameWorld hollow(MakeMeadow(), book);
    Player eve(hollow, "eve");
    constexpr float HolesEdge = 2, Body = 0.4f;
    eve.MoveTo(5, 0);
    PBMsgUseSkillRequest request;
    request.set_skill_id(Roll);
    // Half a turn points to lower x. From 5 the roll of 4 would end at 1, inside the hole; she has
    // to stop at its edge, 2, plus the 0.4 of her body.
    request.set_angle(3.14159f);
    hollow.OnUseSkill(eve.guest, request);
    hollow.Pass(0.1);
    EXPECT_NEAR(eve.Self().Place().x(), HolesEdge + Body, 0.3);
    EXPECT_NEAR(eve.Self().Place().z(), 0, 0.3);
}

TEST_F(Meadow, WhoIsDazedNeitherWalksNorStrikesNorFlies) {
    const PBPosition before = ann.Self().Place();
    ASSERT_TRUE(world.OnWish(ann.guest, "state", 1));
    // The wolf is in reach and Strike is ready, so the state alone holds her back.
    EXPECT_EQ(ann.UseSkill(Strike, Wolf), Fights::Held);
    ann.MoveTo(before.x() + 3, 0);
    // A refused step leaves the place on the server as it was. The client has already walked, so
    // it is sent one correction.
    EXPECT_EQ(ann.Self().Place().x(), before.x());
    EXPECT_THAT(ann.Told<PBMsgSceneEntityPositionSetNotify>(), SizeIs(1)) << "his client takes him back";
    PBMsgFlyChangeStateRequest takeOff;
    takeOff.set_fly_state(EFlyState_Fly);
    EXPECT_EQ(world.OnFly(ann.guest, takeOff).return_code(), Fights::Held);
    // The state has worn off by then, without anybody taking it away.
    Pass(21);
    ann.MoveTo(before.x() + 3, 0);
    EXPECT_EQ(ann.Self().Place().x(), before.x() + 3);
}

TEST_F(Meadow, WhoPlaysElsewhereIsLeftInPeace) {
    ann.UseSkill(Strike, Wolf);
    Pass(1);
    ASSERT_TRUE(world.OnWish(ann.guest, "away", 1));
    const std::int64_t before = ann.Self().life;
    Pass(4);
    // Life may rise while she is away, but it must not fall.
    EXPECT_GE(ann.Self().life, before);
    EXPECT_EQ(ann.guest.line->Find(Wolf)->foe, 0);
    world.OnWish(ann.guest, "away", 0);
    // Coming back counts like an arrival: the bear gives her time to look around first, and 9 s
    // are more than that.
    Pass(9);
    EXPECT_EQ(ann.guest.line->Find(Bear)->foe, ann.Self().Id());
}

TEST_F(Meadow, WhoFallsOnHisWayStopsThere) {
    ann.UseSkill(Strike, Wolf);
    ann.MoveTo(12, 0);
    Pass(0.5);
    ASSERT_GT(ann.Told<PBMsgSceneEntityPosUpdateNotify>().back().speed(), 0);
    // No time passes after this, so the stop has to be told by the loss itself and not by the next
    // step of the world.
    Fights::Lose(*ann.guest.line, *ann.guest.line->Find(Wolf), 100'000);
    EXPECT_EQ(ann.Told<PBMsgSceneEntityPosUpdateNotify>().back().speed(), 0);
}

TEST_F(Meadow, TheLifeOfANewLevelIsShownAfterTheLastBlow) {
    world.OnWish(ann.guest, "hurt", 50);
    world.OnWish(ann.guest, "learn", 70);
    const PBFightAction last = ann.Told<PBFightReport>().back().fight_action(0);
    EXPECT_EQ(last.action_type(), EFightAction_HpChange);
    // Learning 70 is enough for level 2, which heals her fully. Her client learns of it through
    // one more fight report with her life and full life, the same number here, after the report of
    // the hurt.
    EXPECT_THAT(last.action_param(), ElementsAre(ann.Self().fullLife, ann.Self().fullLife));
}

TEST_F(Meadow, TheMerchantIsPaidByWhoCanPay) {
    const auto ingots = [&] { return ann.Told<PBMsgPlayerNumericalDataNotify>().back().num_data().yuanbao(); };
    // Thing 6 costs 40. After the first purchase 60 are left, after the second 20, and the third
    // can't be paid, so it changes nothing.
    for (const int left : {60, 20, 20}) {
        world.OnWish(ann.guest, "buy", 6);
        EXPECT_EQ(ingots(), left);
    }
}

TEST_F(Meadow, APetThatFindsNoWayIsBroughtToItsMaster) {
    world.OnWish(ann.guest, "pet", 1);
    // The pet has just come into sight, so it is in the last message; later arrivals would hide
    // it.
    const std::int32_t pet = ann.Told<PBMsgSceneEntityInEyeshotNotify>().back().entity_list(0).entity_id();
    ann.MoveTo(12, 9);
    Pass(3);
    EXPECT_LT(Distance(ann.guest.line->Find(pet)->Place(), ann.Self().Place()), 3);
}

TEST_F(Meadow, ASparkHurtsWhenItArrives) {
    ann.UseSkill(Spark, Wolf);
    // Unlike Strike, skill 107 has no delay_ms, so the wait comes from its flight: no harm after
    // 0.7 s, but harm by 1.2 s.
    Pass(0.7);
    const Being& wolf = *ann.guest.line->Find(Wolf);
    EXPECT_EQ(wolf.life, wolf.fullLife);
    Pass(0.5);
    EXPECT_LT(wolf.life, wolf.fullLife);
}

TEST_F(Meadow, WhoHasFallenGetsUpWhereHeLiesOrAtTheGate) {
    // She falls at x 8 both times. One revival leaves her there, the other takes her to the gate
    // at x 1, and both give back her full life.
    for (const auto& [where, x] : {std::pair(ERevive_Yuandi, 8), std::pair(ERevive_Chushengdian, 1)}) {
        ann.MoveTo(8, 0);
        world.OnWish(ann.guest, "hurt", 100);
        EXPECT_EQ(ann.Self().record.state(), EEntityState_Death);
        PBMsgSceneReviveRequest request;
        request.set_revive_type(where);
        world.OnRevive(ann.guest, request);
        EXPECT_EQ(ann.Self().life, ann.Self().fullLife);
        EXPECT_EQ(ann.Self().Place().x(), x);
    }
}

TEST_F(Meadow, AHerbIsForWhoStaysWithIt) {
    // Returns what the last hold state was aimed at: the herb while she gathers, 0 once that is
    // over.
    const auto gather = [this](double seconds) {
        world.OnWish(ann.guest, "gather", Herb);
        Pass(seconds);
        return ann.Told<PBMsgSceneHoldStateNotify>().back().target_id();
    };
    EXPECT_EQ(gather(1), Herb);
    // A step breaks off the gathering, and the next try begins anew.
    ann.MoveTo(2, 0);
    EXPECT_EQ(gather(0), Herb);
    world.OnWish(ann.guest, "hurt", 1);
    // Gathering takes 2 s, so 3 s would have been enough had the hurt not interrupted it. No thing
    // has appeared.
    Pass(3);
    EXPECT_THAT(ann.Told<PBMsgSceneEntityInEyeshotNotify>(), IsEmpty());
    // Undisturbed, it is done after 2 s; the extra 0.2 s make room for the steps. The hold ends
    // and the thing comes into sight.
    EXPECT_EQ(gather(2.2), 0);
    ASSERT_THAT(ann.Told<PBMsgSceneEntityInEyeshotNotify>(), SizeIs(1));
    EXPECT_EQ(ann.PickUp(ann.Told<PBMsgSceneEntityInEyeshotNotify>()[0].entity_list(0).entity_id()), Drops::Accepted);
    EXPECT_EQ(gather(1), 0) << "it was picked";
    EXPECT_EQ(ann.guest.line->Find(Herb), nullptr);
    Pass(30);
    EXPECT_EQ(gather(0), Herb);
}

TEST_F(Meadow, WhatIsSaidNearbyStaysOnTheLine) {
    Player bob(world, "bob"), eve(world, "eve");
    ASSERT_EQ(bob.guest.line, ann.guest.line);
    // A line holds two players, so the third gets another. Without that both channels would reach
    // the same people.
    ASSERT_NE(eve.guest.line, ann.guest.line);
    const auto say = [&](EChatChannelType channel, const char* text) {
        PBMsgChatRequest request;
        request.mutable_chat_channel()->set_channel_type(channel);
        request.mutable_chat_content()->set_chat_content(text);
        world.OnChat(ann.guest, request);
    };
    const auto heard = [](Player& player) {
        std::string texts;
        for (const PBMsgChatBroadcast& said : player.Told<PBMsgChatBroadcast>())
            texts += said.chat_content().chat_content();
        return texts;
    };
    say(EChatChannel_Near, "a");
    say(EChatChannel_World, "b");
    // Ann hears herself as well. The nearby "a" stays with her and bob, while the "b" to the world
    // reaches eve too.
    EXPECT_EQ(heard(ann) + "," + heard(bob) + "," + heard(eve), "ab,ab,b");
}

TEST_F(Meadow, OthersSeeWhatAPlayerPutsOnAndHeKeepsItOn) {
    const Player bob(world, "bob");
    // Clears what she was told while entering, so that the check for silence below sees just what
    // follows.
    ann.Forget();
    PBMsgFashionDressRequest request;
    request.set_fashion_id(2);
    world.OnDress(ann.guest, request);
    EXPECT_TRUE(world.OnWish(ann.guest, "weapon", 4002));
    EXPECT_THAT(bob.Told<PBMsgFashionSwitchNotify>(), SizeIs(1));
    // A new weapon has no message of its own here: bob is sent her whole entity again.
    EXPECT_EQ(bob.Told<PBMsgSceneEntityInEyeshotNotify>().back().entity_list(0).role_main_data().shenbing_id(), 4002);
    EXPECT_THAT(ann.Told<PBMsgFashionSwitchNotify>(), IsEmpty()) << "his client knows it";
    world.Leave(ann.guest);
    const Player again(world, "ann");
    EXPECT_EQ(again.Self().record.fashion_view().show_data(0).id(), 2);
    EXPECT_EQ(again.Self().record.role_main_data().shenbing_id(), 4002);
}

TEST_F(Meadow, ARoleKeepsWhatItHasReached) {
    for (const auto& [wish, number] : {std::pair("learn", 70), std::pair("ride", 3), std::pair("pet", 1)})
        EXPECT_TRUE(world.OnWish(ann.guest, wish, number));
    ann.MoveTo(6, 2);
    world.Leave(ann.guest);
    GameWorld tomorrow(MakeMeadow(), MakeBook());
    // Has to come before ann enters, since her role is looked up then.
    tomorrow.Recall(world.Players());
    const Player again(tomorrow, "ann");
    EXPECT_EQ(again.Self().level, 2);
    // Of the 70 learned, 60 went into the step from level 1 to 2.
    EXPECT_EQ(again.Self().experience, 10);
    EXPECT_EQ(again.Self().record.mount_id(), 3);
    EXPECT_EQ(again.Self().Place().x(), 6);
    EXPECT_THAT(again.Told<PBMsgSceneEntityInEyeshotNotify>(), SizeIs(1)) << "the pet";
}

TEST_F(Meadow, WhoLeavesInTheAirComesBackWhereHeTookOff) {
    EXPECT_TRUE(world.OnWish(ann.guest, "ride", 3));
    ann.MoveTo(6, 2);
    PBMsgFlyChangeStateRequest takeOff;
    takeOff.set_fly_state(EFlyState_Fly);
    world.OnFly(ann.guest, takeOff);
    EXPECT_EQ(ann.Self().record.mount_id(), 0) << "the deer stays on the ground";
    ann.MoveTo(9, 4);
    world.Leave(ann.guest);
    const Player again(world, "ann");
    // She was in the air at x 9 when she left, and a place in the air is no place to come back to.
    // Where she took off, x 6, is kept instead.
    EXPECT_EQ(again.Self().Place().x(), 6);
}

TEST_F(Meadow, AFightWaitsForWhoHasLostHisConnection) {
    ann.UseSkill(Strike, Wolf);
    Pass(3);
    // Copies, not references: her being goes when she leaves, and the values from before are
    // needed afterwards.
    const Being before = ann.Self(), wolf = *ann.guest.line->Find(Wolf);
    ASSERT_LT(before.life, before.fullLife);
    ASSERT_LT(wolf.life, wolf.fullLife);
    world.Leave(ann.guest);
    Pass(2);
    const Player again(world, "ann");
    EXPECT_EQ(again.Self().life, before.life);
    // Her power is told on entering, as a new client knows nothing of it.
    EXPECT_EQ(again.Told<PBMsgAPChangedNotify>().at(0).cur_ap(), before.power);
    // The wolf must not have healed in the 2 s without an opponent, or a lost connection would
    // undo the fight.
    EXPECT_EQ(again.guest.line->Find(Wolf)->life, wolf.life);
}

TEST(GameWorld, WhoComesLaterSeesTheStatesOfOthers) {
    GameWorld world(MakeWorld());
    Player ann(world, "ann");
    world.OnWish(ann.guest, "state", 3);
    const Player bob(world, "bob");
    // The state was put on before bob came, so no message about the change can have reached him;
    // it has to be in the data he gets of ann.
    const auto seen = bob.guest.line->SeenBy(bob.guest.entityId);
    const auto found = std::ranges::find(seen, ann.guest.entityId, &PBEntityData::entity_id);
    ASSERT_NE(found, seen.end());
    ASSERT_EQ(found->buff_list().entity_buff_size(), 1);
    EXPECT_EQ(found->buff_list().entity_buff(0).buff_id(), 3);
}

// Clients walk on with whoever has a speed.
TEST(GameWorld, WhoArrivesStands) {
    GameWorld world(MakeWorld());
    const Player ann(world, "ann"), bob(world, "bob");
    EXPECT_EQ(ann.Told<PBMsgSceneEntityInEyeshotNotify>().at(0).entity_list(0).speed(), 0);
}

TEST(GameWorld, WhoSitsBehindSomebodyGoesAlong) {
    GameWorld world(MakeWorld());
    Player ann(world, "ann"), bob(world, "bob");
    // Returns how many mount updates ann has been told so far, so an unchanged number means that a
    // join was turned down.
    const auto join = [&](Player& player, const Player& other) {
        world.OnWish(player.guest, "join", other.guest.entityId);
        return ann.Told<PBMsgSceneEntityMountUpdateNotify>().size();
    };
    EXPECT_EQ(join(bob, ann), 0u) << "nobody rides";
    world.OnWish(ann.guest, "ride", 3);
    // This one update comes from ann's own mounting; her wish to sit with bob, who has no mount,
    // adds none.
    EXPECT_EQ(join(ann, bob), 1u) << "he has to want it himself";
    EXPECT_EQ(join(bob, ann), 2u);
    EXPECT_EQ(ann.Told<PBMsgSceneEntityMountUpdateNotify>().back().driver_role_id(), 1);
    ann.MoveTo(9, 2);
    // The passenger is moved by the next step of the world, not by the driver's own move, so a
    // step has to pass before looking. The same holds for getting off below.
    world.Pass(0.05);
    EXPECT_EQ(bob.Self().Place().x(), 9);
    world.OnWish(ann.guest, "ride", 0);
    world.Pass(0.05);
    EXPECT_EQ(ann.Told<PBMsgSceneEntityMountUpdateNotify>().back().entity_id(), bob.guest.entityId);
    EXPECT_EQ(bob.Self().driver, 0);
    EXPECT_GT(Distance(bob.Self().Place(), ann.Self().Place()), 1) << "beside the driver";

    world.OnWish(ann.guest, "ride", 3);
    world.OnWish(ann.guest, "hurt", 100);
    world.Pass(0.05);
    EXPECT_EQ(ann.Self().record.mount_id(), 0) << "nobody lies on a mount";
    // Enough for a new level, which heals the living; the fallen have to stay down until they are
    // revived.
    world.OnWish(ann.guest, "learn", 1000);
    EXPECT_FALSE(ann.Self().CanBeFought()) << "a new level wakes nobody";
}

TEST(GameWorld, SomebodyComesByWhileOneIsAlone) {
    DevServer::World scenes = MakeWorld();
    scenes.mutable_scene(0)->add_way()->set_x(4);
    scenes.mutable_scene(0)->add_way()->set_x(-4);
    scenes.add_visitor()->set_entity_id(77);
    GameWorld world(scenes);
    Player ann(world, "ann");
    const auto pass = [&](int seconds) {
        // Counts whole steps, 20 to a second, so no rounding adds one.
        for (int step = 0; step < 20 * seconds; ++step)
            world.Pass(0.05);
    };
    pass(10);
    ASSERT_NE(ann.guest.line->Find(77), nullptr);
    EXPECT_THAT(ann.Told<PBMsgSceneEntityPosUpdateNotify>(), testing::Not(IsEmpty())) << "he walks about";
    const Player bob(world, "bob");
    // With bob there ann is no longer alone, and the visitor has to be gone within 30 s.
    pass(30);
    EXPECT_EQ(ann.guest.line->Find(77), nullptr);
}

TEST(GameWorld, VisitorsStandApart) {
    DevServer::World scenes = MakeWorld();
    for (const float x : {-4.0f, 0.0f, 4.0f})
        scenes.mutable_scene(0)->add_way()->set_x(x);
    for (const int id : {77, 78})
        scenes.add_visitor()->set_entity_id(id);
    GameWorld world(scenes);
    const Player ann(world, "ann");
    Line& line = *ann.guest.line;
    int together = 0;
    std::array<float, 2> before{};
    for (int step = 0; step < 20 * 300; ++step) {
        world.Pass(0.05);
        const Being *const one = line.Find(77), *const other = line.Find(78);
        if (!one || !other)
            continue;
        const std::array now{one->Place().x(), other->Place().x()};
        // exchange keeps the new places and gives back the last ones. If they differ somebody is
        // walking, and walkers may pass close by each other; the distance counts once both have
        // stood still for a step. Comparing x is enough as all ways lie along it.
        if (std::exchange(before, now) != now)
            continue;
        ++together;
        ASSERT_GT(Distance(one->Place(), other->Place()), 0.6f);
    }
    // Without this the test would also pass if the two had never stood there together.
    EXPECT_GT(together, 0);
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
        // The gateway is checked first, so the wrong one gets -4 here too. With the right one the
        // guest gets further and is refused with -3, having logged in but joined no game.
        EXPECT_EQ(world.OnEnter(guest, enter).return_code(), code == 0 ? -3 : code);
    }
}

TEST(GameWorld, PlayersOfALineSeeOneAnother) {
    GameWorld world(MakeWorld());
    Player ann(world, "ann"), bob(world, "bob"), eve(world, "eve");
    // Bob finds ann on his line.
    EXPECT_THAT(bob.entry.entity_list(), SizeIs(1));
    EXPECT_THAT(eve.entry.entity_list(), IsEmpty()) << "the first line is full";
    bob.MoveTo(2, 2);
    bob.MoveTo(200, 2);
    EXPECT_THAT(bob.Told<PBMsgSceneEntityPositionSetNotify>(), SizeIs(1)) << "nobody goes so far at once";
    PBMsgSceneSwitchSceneReqReport travel;
    travel.set_scene_id(2);
    world.OnSwitchScene(bob.guest, travel);
    EXPECT_THAT(ann.Told<PBMsgSceneEntityInEyeshotNotify>(), SizeIs(1));
    // The first move was told to ann, the refused one was not.
    EXPECT_THAT(ann.Told<PBMsgSceneEntityPosUpdateNotify>(), SizeIs(1));
    // Going to another scene takes bob off the line, which ann has to see.
    EXPECT_THAT(ann.Told<PBMsgSceneEntityOutEyeshotNotify>(), SizeIs(1));
    EXPECT_THAT(eve.Told<PBMsgSceneEntityPosUpdateNotify>(), IsEmpty());
    EXPECT_EQ(bob.Told<PBMsgSceneSwitchSceneNotify>().back().scene_id(), 2);
}

TEST(GameWorld, ARolePlaysOnceAtATime) {
    GameWorld world(MakeWorld());
    const Player first(world, "ann"), second(world, "ann");
    // The second login takes the role over: the first guest loses its being, and the being now
    // points to the second guest.
    EXPECT_EQ(first.guest.being(), nullptr);
    EXPECT_EQ(second.Self().guest, &second.guest);
}

TEST(GameWorld, NeedsAScene) {
    // A default World has no scene to put anybody in, so it is refused at construction and not
    // when the first player enters.
    EXPECT_THROW(GameWorld(DevServer::World()), std::invalid_argument);
}
