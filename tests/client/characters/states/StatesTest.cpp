/*
 * Drives StateManager with an entity made of plain fields and checks which state it is in, which
 * animation it asks for and how high a knocked up body is. A test gives the animator a table as
 * text, requests states with Set(), and lets time run with Pass(), which moves the clock and then
 * updates the manager. The animator reads the entity's fields back, so a test ends an animation by
 * clearing isPlaying and kills or revives by setting isDead. StateCommand holds the times and
 * heights of knock ups and knock downs, which the animator follows.
 */
#include <gmock/gmock.h>

#include <google/protobuf/text_format.h>

#include "client/characters/states/EntityStateUtils.h"
#include "client/characters/states/StateManager.h"
#include "engine/frame/Clock.h"
#include "tests/support/characters/FigureWorld.h"

namespace Ombrin {

using engine::Ref;
using testing::ElementsAre;
using enum EAniStateType;

class StatesTest : public testing::Test {
protected:
    // Stands in for a real entity: the tests write its fields, and the manager reads them through
    // the overridden methods or writes back into height and played.
    struct Entity : engine::Mortal, Common::AnimatedEntity {
        std::int32_t EntityID() const override { return 7; }
        engine::Vector3 LogicPosition() const override { return {}; }
        engine::Quaternion Rotation() const override { return engine::NoRotation; }
        Ref<Common::ActorInstance> Actor() const override { return actor; }
        bool IsDead() const override { return isDead; }
        bool IsUser() const override { return true; }
        bool IsClientMoving() const override { return isMoving; }
        Common::ERideState RideState() const override { return ride; }
        // Picks the second of the ride_animations, "sit aside", in the table below.
        int RideType() const override { return 1; }
        void SetJiFeiHeight(float value) override { height = value; }
        bool PlayAnimation(const Common::StateAnimations& animations, const Common::Playing& playing) override {
            // Keeps the last request as body, mount, wings and speed. On foot, mount and wings
            // stay empty, as in "stand|||2".
            played =
                engine::Format("{0}|{1}|{2}|{3}", animations.body, animations.mount, animations.wings, playing.speed);
            // The assignment is intended: once an animation is asked for it counts as playing
            // until a test clears the flag.
            return isPlaying = true;
        }
        // Name and layer are ignored, so the flag answers for whichever animation is asked about.
        bool IsAnimationPlaying(const std::string&, int) const override { return isPlaying; }

        Ref<Common::ActorInstance> actor;
        std::string played;
        Common::ERideState ride = Common::ERideState::OnFoot;
        float height = 0;
        bool isPlaying = false, isDead = false, isMoving = false;
    };

    StatesTest() {
        const auto actor = Common::ActorManager::GetInstance().GetCharacterInstance(m_world.Dressed("robe"));
        m_world.Load();
        m_entity.actor = actor;
        // The numbers are the values of EAniStateType: 5 is ZhanLi, 1 is Pao and 31 is Attack01.
        // Rows leave out what does not matter to them, and some tests rely on that, such as the
        // missing levelType of "hit".
        UseTable(R"(
            stateList { stateType: 1 animation: "run" nextStateType: 1 levelType: 1 level: 2 limit_enter: 1 }
            stateList { stateType: 5 animation: "stand" nextStateType: 5 levelType: 1 level: 1 ani_speed: 2
                mount_animation: "trot" ride_animations: "sit" ride_animations: "sit aside"
                fly_animation: "glide" wing_animation: "flap" }
            stateList { stateType: 9 animation: "die" nextStateType: 9 }
            stateList { stateType: 31 animation: "strike" nextStateType: 5 levelType: 1 level: 5 }
            stateList { stateType: 32 animation: "wait" nextStateType: 5 levelType: 9 }
            stateList { stateType: 61 animation: "hit" nextStateType: 5 level: 6 }
            stateList { stateType: 62 animation: "fly up" nextStateType: 63 }
            stateList { stateType: 63 animation: "get up" nextStateType: 5 }
            stateList { stateType: 64 animation: "fall" nextStateType: 63 })");
    }
    // Hands the animator a new table without touching the entity, so a test can also call it in
    // the middle of a state.
    void UseTable(const std::string& text) {
        Common::Config::ConfFSMInfo table;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &table));
        m_states.animator().InitStateInfo(std::make_shared<Common::StateMachine>(std::move(table)));
    }
    EAniStateType Now() { return m_states.animator().curStateID(); }
    void Set(EAniStateType state, bool force = false) { m_states.animator().SetState({state, force}); }
    void Pass(double seconds) {
        // One step is a fiftieth of a second. The half rounds to the nearest whole step, since a
        // product such as 0.62 * 50 could otherwise come out just under 31 and lose one.
        for (int i = 0; i < static_cast<int>(seconds * 50 + 0.5); ++i) {
            m_world.Step();
            m_states.OnUpdate();
        }
    }

    FigureWorld m_world;
    Entity m_entity;
    // Holds a reference to m_entity, so it has to be declared after it: it is then built later and
    // destroyed earlier.
    StateManager m_states{m_entity};
};

TEST_F(StatesTest, WhoMayBreakAStateOff) {
    // Attack01 has level 5, so GetHit with level 6 breaks it off and Pao with level 2 does not.
    // Attack02 has levelType 9 and gives way to GetHit by force alone. GetHit has a high level but
    // no levelType, and Pao gets through. GetHit_Down refuses GetHit even when forced, yet lets
    // GetHit_Fly in.
    const struct {
        EAniStateType from, to;
        bool force, isAllowed;
    } cases[] = {{ZhanLi, Pao, false, true},          {Pao, ZhanLi, false, false},
                 {Pao, ZhanLi, true, true},           {Attack01, GetHit, false, true},
                 {Attack01, Pao, false, false},       {GetHit, Pao, false, true},
                 {Attack02, GetHit, false, false},    {Attack02, GetHit, true, true},
                 {GetHit_Down, GetHit, true, false},  {GetHit_Down, GetHit_Fly, false, true},
                 {GetHit_Fly, GetHit_Up, false, true}};
    for (const auto& one : cases) {
        // Each case has to begin in its own state, whatever the last one left behind. The ASSERT
        // ends the test if it does not, because the outcome would then say nothing about the rule.
        Set(one.from, true);
        m_states.animator().InitStateInfo(nullptr);
        Set(one.from);
        ASSERT_EQ(Now(), one.from);
        Set(one.to, one.force);
        EXPECT_EQ(Now(), one.isAllowed ? one.to : one.from)
            << static_cast<int>(one.from) << " to " << static_cast<int>(one.to);
    }
    m_states.animator().InitStateInfo(nullptr);
    Set(ZhanLi);
    // The first case allowed this same change. Now the entity is moving, and Pao, whose row has
    // limit_enter, is refused.
    m_entity.isMoving = true;
    Set(Pao);
    EXPECT_EQ(Now(), ZhanLi);
}

TEST_F(StatesTest, WhatWasRefusedComesWhenTheStateIsOver) {
    Set(Attack01);
    Set(ZhanLi);
    // Both requests are refused while the attack plays, and the later one is kept. That is why Pao
    // follows below, and not ZhanLi, which is the attack's nextStateType.
    Set(Pao);
    Pass(0.1);
    EXPECT_EQ(Now(), Attack01);
    m_entity.isPlaying = false;
    Pass(0.02);
    EXPECT_EQ(Now(), Pao);
    // Nothing is waiting this time, so the attack ends in its nextStateType.
    Set(Attack01);
    m_entity.isPlaying = false;
    Pass(0.04);
    EXPECT_EQ(Now(), ZhanLi);
    // Standing goes on, whatever its animation does.
    m_entity.isPlaying = false;
    Pass(2);
    EXPECT_EQ(Now(), ZhanLi);
}

TEST_F(StatesTest, StandingForLongIsInterruptedNowAndThen) {
    UseTable(R"(stateList { stateType: 5 animation: "stand" nextStateType: 5 randomWeight: 99 optionalStateType: 6 }
                stateList { stateType: 6 animation: "yawn" nextStateType: 5 })");
    Set(ZhanLi);
    Pass(2);
    EXPECT_EQ(Now(), ZhanLi);
    // The long wait before this changed nothing because the animation was still playing. The other
    // state is considered once a round of standing is over.
    m_entity.isPlaying = false;
    Pass(0.62);
    EXPECT_EQ(m_entity.played, "yawn|||1");
    // PlayAnimation has set isPlaying again, so "yawn" lasts through this wait and ends after the
    // flag is cleared.
    Pass(0.62);
    m_entity.isPlaying = false;
    Pass(0.62);
    EXPECT_EQ(Now(), ZhanLi);
}

TEST_F(StatesTest, TheAnimationFitsHowItGetsAbout) {
    const std::pair<Common::ERideState, const char*> cases[] = {{Common::ERideState::OnFoot, "stand|||2"},
                                                                {Common::ERideState::Riding, "sit aside|trot||1"},
                                                                {Common::ERideState::Flying, "sit aside||flap|1"}};
    for (const auto& [ride, played] : cases) {
        m_entity.ride = ride;
        // From the second case on the state is already ZhanLi, so needRePlay is what makes the
        // animator ask for the animation again. The table's ani_speed of 2 shows on foot; riding
        // and flying play at 1.
        m_states.animator().SetState({.state = ZhanLi, .needRePlay = true});
        EXPECT_EQ(m_entity.played, played);
    }
    m_entity.ride = Common::ERideState::OnFoot;
    // A speed in the request replaces the one in the table: the result is 1.5, not 1.5 times 2.
    m_states.animator().SetState({.state = ZhanLi, .needRePlay = true, .speed = 1.5f});
    EXPECT_EQ(m_entity.played, "stand|||1.5");
}

TEST_F(StatesTest, WhoGetsOffInTheAirStandsThere) {
    UseTable(R"(stateList { stateType: 5 animation: "stand" nextStateType: 5 }
                stateList { stateType: 22 animation: "hover" nextStateType: 22 })");
    m_entity.ride = Common::ERideState::Riding;
    Set(ZhanLi);
    m_entity.ride = Common::ERideState::Flying;
    // Replaying looks at the ride state again. It finds the entity flying and turns standing into
    // Fly_Stand, for which the table has row 22.
    m_states.animator().ReplayAni();
    EXPECT_EQ(Now(), Fly_Stand);
}

TEST_F(StatesTest, ANewTableTakesUpThePresentStateForTheTimeThatIsLeft) {
    m_states.animator().SetState(
        {.state = Attack01, .force = true, .allowMove = EAllowMoveType::NotAllow, .duration = 1});
    // Of the one second, 0.4 are left when the table changes. The attack therefore still runs at
    // 0.9 and is over at 1.1, and the ban on moving is carried over too.
    Pass(0.6);
    UseTable(R"(stateList { stateType: 5 animation: "stand" nextStateType: 5 }
                stateList { stateType: 31 animation: "thrust" nextStateType: 5 })");
    EXPECT_EQ(m_entity.played, "thrust|||1");
    EXPECT_FALSE(m_states.animator().CanMove(EMoveStateType::Normal));
    Pass(0.3);
    EXPECT_EQ(Now(), Attack01);
    Pass(0.2);
    EXPECT_EQ(Now(), ZhanLi);
    // He has landed while he was hidden, and nobody has looked yet how he stands now.
    m_states.animator().ResetCurStateLayer();
    UseTable(R"(stateList { stateType: 5 animation: "stand" nextStateType: 5 })");
    EXPECT_EQ(m_states.animator().curStateLayer(), EAnimatorStateLayer::None);
}

TEST_F(StatesTest, TheDeadStayDeadUntilTheyLive) {
    // While isDead is set, force does not bring back ZhanLi, but a forced knock up is shown.
    m_entity.isDead = true;
    Set(Death);
    Set(ZhanLi, true);
    Pass(1);
    EXPECT_EQ(Now(), Death);
    EXPECT_FALSE(m_states.animator().CanMove(EMoveStateType::Normal));
    Set(GetHit_Fly, true);
    EXPECT_EQ(Now(), GetHit_Fly);
    m_states.animator().InitStateInfo(nullptr);
    Set(Death);
    // Death names itself as its next state, so it is the entity coming alive that ends it, within
    // one step.
    m_entity.isDead = false;
    Pass(0.02);
    EXPECT_EQ(Now(), ZhanLi);
}

TEST_F(StatesTest, AKnockUpRisesAndFalls) {
    StateCommand& command = m_states.stateCommand();
    // With no time left there is no knock up.
    EXPECT_EQ(command.SetJiFeiParam(1000, 0, 0, 0), 0);
    EXPECT_FALSE(command.isJiFei());
    EXPECT_EQ(command.SetJiFeiParam(1000, 1000, 800, 0, 1.5f), 0);
    Set(GetHit_Fly);
    const float time = command.jifei_show_time();
    // The limits are 80 and 100 percent of the 800 milliseconds passed in.
    EXPECT_TRUE(time >= 0.64f && time <= 0.8f);
    float top = 0;
    // Sixty steps are 1.2 seconds, longer than the longest flight allowed above, so the body has
    // landed at the end. The largest height is kept because the last one is 0.
    for (int i = 0; i < 60; ++i) {
        Pass(0.02);
        top = std::max(top, m_entity.height);
        // After eleven steps, or 0.22 seconds, the body is still in the air, and a plain hit must
        // not end the flight.
        if (i == 10) {
            Set(GetHit);
            EXPECT_EQ(Now(), GetHit_Fly);
        }
    }
    EXPECT_TRUE(top >= 1.15f && top <= 1.8f);
    EXPECT_EQ(m_entity.height, 0);
    EXPECT_FALSE(command.isJiFei());
    EXPECT_EQ(Now(), GetHit_Up);
}

TEST_F(StatesTest, OneInTheAirIsSentUpAgain) {
    StateCommand& command = m_states.stateCommand();
    command.SetJiFeiParam(1000, 1000, 800, 0);
    // Moves the clock without updating the manager, since the height is worked out when it is
    // asked for.
    m_world.Step(15);
    const float height = command.GetJiFeiHeight();
    ASSERT_GT(height, StateCommand::mJiLuoHeight);
    EXPECT_FLOAT_EQ(command.SetJiFeiParam(1000, 1000, 800, 0), 0.1f);
    // The second knock up starts from the present height, so the body does not jump.
    EXPECT_NEAR(command.GetJiFeiHeight(), height, 0.001f);
    // A buff that comes 300 ms late is shown from there.
    command.SetJiFei(false);
    // With 700 of 1000 milliseconds left the flight is 300 along, so the height is above 1 without
    // a single step having passed.
    command.SetJiFeiParam(1000, 700, 800, 0, 1.5f);
    EXPECT_GT(command.GetJiFeiHeight(), 1);
}

TEST_F(StatesTest, OneKnockedDownLiesForItsTime) {
    StateCommand& command = m_states.stateCommand();
    command.SetJiDaoParam(1000, 0, 800, 200);
    EXPECT_FALSE(command.isJiDao());
    command.SetJiDaoParam(1000, 1000, 800, 200);
    EXPECT_FALSE(command.isJiFei());
    Set(GetHit_Down);
    // The end of the animation does not end the state; the 800 milliseconds do. It still lies at
    // 0.7 seconds and gets up by 0.9.
    m_entity.isPlaying = false;
    Pass(0.7);
    EXPECT_EQ(Now(), GetHit_Down);
    Pass(0.2);
    EXPECT_FALSE(command.isJiDao());
    EXPECT_EQ(Now(), GetHit_Up);

    // In the air it falls anew from where it is, but not so close to the ground.
    command.SetJiFeiParam(1000, 1000, 800, 0);
    // So soon after takeoff the knock down is not taken, and the time remains that of the flight,
    // below one second. Fifteen steps later the body is above mJiLuoHeight, and the 3000
    // milliseconds of the same call count.
    command.SetJiDaoParam(1000, 1000, 3000, 200);
    EXPECT_LT(command.jifei_show_time(), 1);
    m_world.Step(15);
    ASSERT_GT(command.GetJiFeiHeight(), StateCommand::mJiLuoHeight);
    command.SetJiDaoParam(1000, 1000, 3000, 200);
    EXPECT_GT(command.jifei_show_time(), 2);
}

// The flags are flying and fighting, in this order. Flying wins when both are set, a fighting
// stance without a fight becomes the plain one, and a state with no such variants is returned as
// it is.
TEST(EntityStates, FlyingGoesBeforeFighting) {
    using EntityStateUtils::ModifyEntityStateID;
    EXPECT_EQ(ModifyEntityStateID(PaoEx, true, true), Fly_Run);
    EXPECT_EQ(ModifyEntityStateID(ZhanLi, true, false), Fly_Stand);
    EXPECT_EQ(ModifyEntityStateID(Zou, false, true), ZouEx);
    EXPECT_EQ(ModifyEntityStateID(BeiZhan, false, false), ZhanLi);
    EXPECT_EQ(ModifyEntityStateID(DaZuo, true, true), DaZuo);
}

}
