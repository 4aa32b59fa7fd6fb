/*
 * Checks how clips, the clip player and the animator change a small tree of objects as time goes
 * on. Most clips move the height of one hand, so a single number tells which clip runs, how far it
 * has come and how two are mixed. A test starts a clip or a state, lets time pass with Frame::Step
 * and reads the height or the state info. Events arrive in a list shared by the whole file, which
 * the fixture empties before each test.
 */
#include <gmock/gmock.h>

#include "engine/animation/AnimationTypes.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Image.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> s_heard;

// Receives the events of clips. An event gives the name of an operation and a text, so Hear has to
// be registered under the name that the event uses.
class Listener : public Component {
public:
    void Hear(std::string text) { s_heard.push_back(std::move(text)); }
    static void Fields(FieldList& fields) { fields.Operation("Hear", &Listener::Hear); }
};

class AnimationTest : public testing::Test {
protected:
    AnimationTest() {
        AddAnimationTypes();
        s_heard.clear();
    }
    // Runs before the members are destroyed, so the objects below are still referred to while the
    // services end.
    ~AnimationTest() override { EndServices(); }

    // Carries "hand" from one height to another.
    static Ref<AnimationClip> Lift(float from, float to, float seconds, bool loops = false) {
        const Ref<AnimationClip> clip = MakeAsset<AnimationClip>();
        // The path starts below the object that carries the player, so it is "arm/hand" and not
        // "body/arm/hand". The line goes from a time and value to another time and value: Lift(0,
        // 10, 4) stands at 5 after two seconds.
        clip->SetCurve({"arm/hand", "localPosition.y", Curve::Line(0, from, seconds, to)});
        clip->loops = loops;
        return clip;
    }
    static Ref<AnimatorController>
    Controller(std::initializer_list<std::pair<const char*, Ref<AnimationClip>>> states) {
        const Ref<AnimatorController> controller = MakeAsset<AnimatorController>();
        // The order matters: an animator begins in the first state of the list.
        for (const auto& [name, clip] : states)
            controller->states.push_back({name, clip});
        return controller;
    }
    Ref<Animator> AddAnimator(Ref<AnimatorController> controller) {
        const Ref<Animator> animator = body->AddComponent<Animator>();
        animator->SetController(std::move(controller));
        return animator;
    }
    static std::int32_t Hash(const char* name) { return AnimatorController::Hash(name); }

    // Each object needs the transform of the one before it, so the order of these members must
    // stay.
    Ref<Object> body = Object::Create("body");
    Ref<Object> arm = Object::Create("arm", &body->GetTransform());
    Ref<Object> hand = Object::Create("hand", &arm->GetTransform());
    float Height() const { return hand->GetTransform().LocalPosition().y; }
};

}

TEST_F(AnimationTest, EventsComeOnceARoundAndInOrder) {
    // A range holds its beginning but not its end. The loop from 0 to 2 gives "abc", and d comes
    // with the step that passes 2, as from 1.9 to 2.1. From 0 to 4.2 there are two whole rounds
    // and the first event of a third. A clip that doesn't loop gives nothing more once it stands
    // at its end, hence the empty text from 2 to 9.
    const struct {
        bool loops;
        double from, to;
        std::string expected;
    } cases[] = {
        {false, 0, 0.5, "a"},        {false, 0.5, 1.5, "bc"}, {false, 1.9, 2.5, "d"},
        {false, 2, 9, ""},           {true, 0, 2, "abc"},     {true, 1.9, 2.1, "da"},
        {true, 0, 4.2, "abcdabcda"}, {true, 3.9, 4.1, "da"},  {false, 0, 0, ""},
    };
    AnimationClip clip;
    clip.SetLength(2);
    // Listed out of order on purpose: they have to come out by time, and b and c, which share a
    // time, in the order of this list.
    clip.events = {{2, "", "d"}, {1, "", "b"}, {0, "", "a"}, {1, "", "c"}};
    for (const auto& example : cases) {
        clip.loops = example.loops;
        std::vector<AnimationEvent> passed;
        clip.CollectEvents(example.from, example.to, passed);
        std::string texts;
        for (const AnimationEvent& event : passed)
            texts += event.text;
        EXPECT_EQ(texts, example.expected) << example.from << " to " << example.to << " loops " << example.loops;
    }
}

TEST_F(AnimationTest, ALoopOfNoTimeEnds) {
    AnimationClip clip;
    clip.loops = true;
    clip.events = {{0, "", "a"}};
    // Going round by round, 0.1 seconds would hold 100000 rounds of 1e-6 seconds and about 1e37 of
    // 1e-38, and a length of 0 would never get on. Such clips give their event once instead.
    for (const float length : {0.0f, 1e-38f, 1e-20f, 1e-6f}) {
        clip.SetLength(length);
        std::vector<AnimationEvent> passed;
        clip.CollectEvents(0, 0.1, passed);
        EXPECT_EQ(passed.size(), 1u) << length;
    }
}

TEST_F(AnimationTest, RecordedRotationsTurnTheShortWay) {
    const Ref<AnimationClip> clip = MakeAsset<AnimationClip>();
    // The negated quaternion is the same rotation of 30 degrees, but its numbers have the opposite
    // sign: w would run from about 0.996 to -0.966. Mixing the parts one by one would lead through
    // zero and turn the long way round.
    const Quaternion from = Euler(0, 10, 0), to = -Euler(0, 30, 0);
    const std::pair<const char*, std::pair<float, float>> parts[] = {
        {"x", {from.x, to.x}}, {"y", {from.y, to.y}}, {"z", {from.z, to.z}}, {"w", {from.w, to.w}}};
    for (const auto& [part, values] : parts)
        clip->SetCurve({"arm", std::string("localRotation.") + part, Curve({{0, values.first}, {1, values.second}})});
    // Needs the curves of all four parts, so it comes after the loop. Halfway between 10 and 30
    // degrees the arm then stands at 20.
    clip->JoinRotations();
    const Ref<ClipPlayer> player = body->AddComponent<ClipPlayer>();
    player->AddClip(clip, "turn");
    ASSERT_TRUE(player->Play("turn"));
    Frame::Step(0.5);
    EXPECT_NEAR(arm->GetTransform().LocalEulerAngles().y, 20, 0.1f);
}

TEST_F(AnimationTest, PlayerPlaysByNameAndSaysWhenItHasEnded) {
    const Ref<AnimationClip> lift = Lift(0, 10, 1);
    // The event lies exactly at the clip's end. The last step goes from 0.5 to 1.1 and so passes
    // it, and it must still be heard, and just once.
    lift->events = {{1, "Hear", "end"}};
    body->AddComponent<Listener>();
    const Ref<ClipPlayer> player = body->AddComponent<ClipPlayer>();
    player->AddClip(lift, "lift");
    EXPECT_FALSE(player->Play("drop"));
    ASSERT_TRUE(player->Play("lift"));
    Frame::Step(0.5);
    EXPECT_FLOAT_EQ(Height(), 5);
    EXPECT_TRUE(player->IsPlaying("lift"));

    // Time that passes while the player is disabled does not count: the clip goes on from 0.5, not
    // from 0.9.
    player->SetEnabled(false);
    Frame::Step(0.4);
    EXPECT_FLOAT_EQ(Height(), 5);
    player->SetEnabled(true);
    Frame::Step(0.6);
    EXPECT_FLOAT_EQ(Height(), 10);
    EXPECT_FALSE(player->IsPlaying("lift"));
    EXPECT_THAT(s_heard, ElementsAre("end"));

    // Without a name, Play takes the default clip. Taking that clip away while it runs also stops
    // it.
    player->defaultClip = lift;
    ASSERT_TRUE(player->Play());
    player->RemoveClip("lift");
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(AnimationTest, FieldsOfComponentsMoveAndAreShownAnew) {
    const Ref<Object> panel = Object::CreateWith<RectTransform>("panel", &body->GetTransform());
    const Ref<Image> image = panel->AddComponent<Image>();
    const Ref<AnimationClip> clip = MakeAsset<AnimationClip>();
    // The last argument names the component whose field moves; without it the curve goes to the
    // transform. The third and fourth curves have no target, one for want of the field and one for
    // want of the object, and must not keep the others from working.
    clip->SetCurve({"panel", "colour.a", Curve::Line(0, 1, 1, 0), "engine.Image"});
    clip->SetCurve({"panel", "anchoredPosition.x", Curve::Line(0, 0, 1, 80), "engine.RectTransform"});
    clip->SetCurve({"panel", "noSuchField", Curve::Constant(1), "engine.Image"});
    clip->SetCurve({"nobody", "localPosition.x", Curve::Constant(1)});
    const Ref<ClipPlayer> player = body->AddComponent<ClipPlayer>();
    player->AddClip(clip, "fade");
    // Setting the colour is not enough for it to be seen: the image also has to report that its
    // vertices are out of date. The count begins before the clip is played.
    int redrawn = 0;
    const Subscription dirtied = image->verticesDirtied.Subscribe(Delegate<void()>([&] { ++redrawn; }));
    player->Play("fade");
    // After a quarter of the second the alpha has gone from 1 to 0.75 and the place from 0 to 20
    // of 80.
    Frame::Step(0.25);
    EXPECT_FLOAT_EQ(image->GetColour().a, 0.75f);
    EXPECT_FLOAT_EQ(panel->GetTransform().LocalPosition().x, 20);
    EXPECT_GE(redrawn, 1);
}

TEST_F(AnimationTest, StateInfoIsFreshAfterEachPlayCall) {
    const Ref<Animator> animator = AddAnimator(Controller({{"rest", Lift(0, 0, 2, true)}, {"lift", Lift(0, 10, 1)}}));
    EXPECT_EQ(animator->CurrentState().nameHash, Hash("rest"));
    EXPECT_FALSE(animator->Play(Hash("fly")));
    // The second argument is the part of the clip at which to begin. The state info shows it at
    // once, without a frame in between.
    ASSERT_TRUE(animator->Play(Hash("lift"), 0.25f));
    EXPECT_EQ(animator->CurrentState().nameHash, Hash("lift"));
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.25f);
    // Applies the pose without letting time pass: a quarter of the way from 0 to 10 is 2.5.
    animator->Evaluate();
    EXPECT_FLOAT_EQ(Height(), 2.5f);

    // It holds at its end while the time goes on.
    Frame::Step(2);
    EXPECT_FLOAT_EQ(Height(), 10);
    // The normalized time is not cut off at 1: it began at 0.25 and two seconds of a clip of one
    // second add 2. Code that waits for a certain number of rounds can rely on this.
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 2.25f);

    // Fades for 0.5 and enters the next state at 0.1 of its clip. Until the fade is over, the old
    // state remains the current one.
    ASSERT_TRUE(animator->CrossFade(Hash("rest"), 0.5f, 0.1f));
    ASSERT_TRUE(animator->IsInTransition());
    EXPECT_EQ(animator->CurrentState().nameHash, Hash("lift"));
    EXPECT_EQ(animator->NextState().nameHash, Hash("rest"));
    EXPECT_FLOAT_EQ(animator->NextState().normalizedTime, 0.1f);
    EXPECT_TRUE(animator->NextState().loops);
    // Halfway through the fade the height is half of 10 and half of 0. The second step completes
    // it.
    Frame::Step(0.25);
    EXPECT_FLOAT_EQ(Height(), 5);
    Frame::Step(0.25);
    EXPECT_FLOAT_EQ(Height(), 0);
    EXPECT_FALSE(animator->IsInTransition());
}

TEST_F(AnimationTest, OnlyTheLastOfSeveralFadesInAFrameBegins) {
    const Ref<Animator> animator =
        AddAnimator(Controller({{"rest", Lift(0, 0, 1)}, {"lift", Lift(5, 5, 1)}, {"wave", Lift(10, 10, 1)}}));
    // No frame passes between these calls, so each replaces the one before and the fade still
    // starts from "rest". Each clip keeps one height, so after half of the second the mix of 0 and
    // 10 gives 5.
    for (const char* const state : {"lift", "wave", "lift", "wave"})
        animator->CrossFadeInSeconds(Hash(state), 1);
    EXPECT_EQ(animator->CurrentState().nameHash, Hash("rest"));
    EXPECT_EQ(animator->NextState().nameHash, Hash("wave"));
    Frame::Step(0.5);
    EXPECT_FLOAT_EQ(Height(), 5);
}

TEST_F(AnimationTest, LoopsStaySmoothAfterDays) {
    const Ref<Animator> animator = AddAnimator(Controller({{"breathe", Lift(0, 10, 1, true)}}));
    // A hundred hours are 360000 seconds, where neighbouring floats lie 0.03125 apart. Time summed
    // up in a float would turn the next 0.26 into 0.25 and the height into 2.5, outside the
    // tolerance. As the clip takes one second, the long step is a whole number of rounds.
    Frame::Step(100 * 3600);
    Frame::Step(0.26);
    EXPECT_NEAR(Height(), 2.6f, 0.01f);
    body->AddComponent<ClipPlayer>()->AddClip(Lift(0, 10, 1, true), "breathe");
    // Both would move the same hand, so the animator is switched off before the clip player
    // starts.
    animator->SetEnabled(false);
    body->GetComponent<ClipPlayer>()->Play("breathe");
    Frame::Step(100 * 3600);
    Frame::Step(0.26);
    EXPECT_NEAR(Height(), 2.6f, 0.01f);
}

// How a queue of animations shows one for a time that is longer than its clip.
TEST_F(AnimationTest, AClipCanBePlayedForTwoAndAHalfRounds) {
    const Ref<Animator> animator = AddAnimator(Controller({{"lift", Lift(0, 10, 1)}}));
    animator->Play(Hash("lift"));
    float left = 2.5f;
    int frames = 0, rounds = 1;
    // A round takes eight steps of 0.125. After 8 frames 1.5 rounds are left, after 16 there is
    // 0.5, and four more frames reach that: 20 frames in 3 rounds. The steps are exact in binary,
    // so the comparisons hit the edge precisely.
    for (; animator->CurrentState().normalizedTime < left; ++frames) {
        if (animator->CurrentState().normalizedTime >= 1) {
            // Has to be read before Play, which sets the time back to the beginning.
            left -= animator->CurrentState().normalizedTime;
            animator->Play(Hash("lift"));
            ++rounds;
        }
        Frame::Step(0.125);
    }
    EXPECT_EQ(frames, 20);
    EXPECT_EQ(rounds, 3);
    EXPECT_FLOAT_EQ(Height(), 5);
}

TEST_F(AnimationTest, ClipsAreSharedAndMayEndUnderTheirUsers) {
    const Ref<AnimatorController> controller = Controller({{"lift", Lift(0, 10, 1)}});
    const Ref<AnimatorController> copy = Assets::Copy(controller);
    // Copying a controller gives it a list of states of its own, but the clips in it stay the same
    // ones. A clip itself can't be copied, and the attempt gives an empty reference.
    EXPECT_EQ(copy->states[0].clip, controller->states[0].clip);
    EXPECT_FALSE(Assets::Copy(copy->states[0].clip));

    LogCapture log;
    const Ref<Animator> animator = AddAnimator(controller);
    Frame::Step(0.5);
    // First the clip ends under the running state, then the whole controller. The hand keeps the
    // last height, the state info falls back to a hash of 0 and nothing is logged as an error.
    Assets::Destroy(controller->states[0].clip);
    Frame::Step(0.1);
    Assets::Destroy(controller);
    Frame::Step(0.1);
    EXPECT_EQ(animator->CurrentState().nameHash, 0);
    EXPECT_FALSE(animator->Play(Hash("lift")));
    EXPECT_FLOAT_EQ(Height(), 5);
    EXPECT_EQ(log.Count(LogLevel::Error), 0u);
}

TEST_F(AnimationTest, SpeedAndTimeScaleReachTheStates) {
    const Ref<Animator> animator = AddAnimator(Controller({{"lift", Lift(0, 10, 1)}}));
    // At half speed 0.2 seconds move the clip by 0.1, which is a height of 1.
    animator->SetSpeed(0.5f);
    Frame::Step(0.2);
    EXPECT_FLOAT_EQ(Height(), 1);
    // A negative speed does not play backwards; the state stands still.
    animator->SetSpeed(-1);
    Frame::Step(0.2);
    EXPECT_FLOAT_EQ(Height(), 1);
    animator->SetSpeed(1);
    Clock::SetTimeScale(0);
    Frame::Step(0.2);
    EXPECT_FLOAT_EQ(Height(), 1);
}

TEST_F(AnimationTest, OverridesGiveAStateAnotherClipAndTakeItBack) {
    // Empty states take their clips by their own name.
    const Ref<AnimatorController> shared = Controller({{"State1", {}}, {"State2", Lift(5, 5, 1)}});
    // A state that has a clip is bound by the name of that clip, so State2 answers to "dummy"
    // below and not to its own name.
    shared->states[1].clip->SetName("dummy");
    const Ref<AnimatorOverride> own = MakeAsset<AnimatorOverride>(shared);
    const Ref<AnimationClip> lift = Lift(0, 10, 4);
    own->Set("State1", lift);
    const Ref<Animator> animator = AddAnimator(own);
    EXPECT_FLOAT_EQ(animator->CurrentState().length, 4);
    EXPECT_THAT(own->Clips(), ElementsAre(lift, shared->states[1].clip));
    Frame::Step(2);
    EXPECT_FLOAT_EQ(Height(), 5);
    // Binding another state leaves the running one alone.
    own->Set("dummy", Lift(7, 7, 1));
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.5f);
    animator->Play(Hash("State2"));
    Frame::Step(0.1);
    EXPECT_FLOAT_EQ(Height(), 7);
    // Takes the binding back while the state is running. The next frame shows the shared
    // controller's clip again, at height 5.
    own->Set("dummy", nullptr);
    Frame::Step(0.1);
    EXPECT_FLOAT_EQ(Height(), 5);
    EXPECT_FALSE(AnimatorController::Hash("State1") == AnimatorController::Hash("State2"));
}

TEST_F(AnimationTest, ConditionsLeadFromStateToState) {
    const Ref<AnimatorController> controller =
        Controller({{"stand", Lift(0, 0, 1, true)}, {"run", Lift(1, 1, 1, true)}, {"hit", Lift(2, 2, 0.5f)}});
    using Kind = AnimatorCondition::Kind;
    // An empty name in front means from whatever state. With -1 a transition takes place as soon
    // as its conditions hold; the last one has no conditions but a 1, so it waits until "hit" has
    // played through once.
    controller->transitions = {{"stand", "run", {{"speed", Kind::Above, 0.5f}}, -1, 0},
                               {"run", "stand", {{"speed", Kind::Below, 0.5f}}, -1, 0},
                               {"", "hit", {{"hit", Kind::Trigger}}, -1, 0},
                               {"hit", "stand", {}, 1, 0}};
    const Ref<Animator> animator = AddAnimator(controller);
    const auto stateAfter = [&](double seconds) {
        Frame::Step(seconds);
        return controller->states[*controller->FindState(animator->CurrentState().nameHash)].name;
    };
    EXPECT_EQ(stateAfter(0.1), "stand");
    animator->SetNumber("speed", 1);
    EXPECT_EQ(stateAfter(0.1), "run");
    animator->SetTrigger("hit");
    EXPECT_EQ(stateAfter(0.1), "hit");
    EXPECT_EQ(stateAfter(0.4), "hit");
    // One transition is made in a step: although the speed is still above 0.5, "stand" comes first
    // and "run" a step later. "hit" does not come back, because its trigger was used up when it
    // was taken.
    EXPECT_EQ(stateAfter(0.2), "stand");
    EXPECT_EQ(stateAfter(0.1), "run");
}

TEST_F(AnimationTest, GoesOnAfterAPauseAndBeginsAnewAfterItsObjectWasOff) {
    const Ref<Animator> animator = AddAnimator(Controller({{"rest", {}}, {"lift", Lift(0, 10, 1)}}));
    animator->Play(Hash("lift"), 0.5f);
    // Disabling the animator keeps its state and time. Switching the whole object off forgets
    // both, and it begins in the first state again.
    animator->SetEnabled(false);
    Frame::Step(0.2);
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, 0.5f);
    animator->SetEnabled(true);
    EXPECT_EQ(animator->CurrentState().nameHash, Hash("lift"));
    body->SetActive(false);
    body->SetActive(true);
    EXPECT_EQ(animator->CurrentState().nameHash, Hash("rest"));
}

TEST_F(AnimationTest, UnseenObjectsStandStillOnceTheyRepeatThemselves) {
    // Gives the animator something that can be in view or not; this test sets up no camera that
    // would look at it.
    hand->AddComponent<MeshRenderer>();
    const Ref<Animator> animator =
        AddAnimator(Controller({{"wave", Lift(0, 10, 1, /*loops=*/true)}, {"fall", Lift(10, 2, 0.2f)}}));
    animator->culling = AnimatorCulling::StopUnseen;
    // The first pose comes all the same.
    Frame::Step(0.1);
    EXPECT_FLOAT_EQ(Height(), 1);
    // StopUnseen halts time and pose alike. StandUnseen, set below, lets the time go on by 0.1
    // while the height stays at 1.
    const float stopped = animator->CurrentState().normalizedTime;
    Frame::Step(0.1);
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, stopped);
    animator->culling = AnimatorCulling::StandUnseen;
    Frame::Step(0.1);
    EXPECT_FLOAT_EQ(animator->CurrentState().normalizedTime, stopped + 0.1f);
    EXPECT_FLOAT_EQ(Height(), 1);

    // Whoever has fallen behind the camera lies there when it turns.
    animator->culling = AnimatorCulling::StopUnseen;
    // This clip does not loop, so it plays to its end even unseen. Five steps of 0.1 are enough
    // for the fade and the 0.2 seconds of the clip, which ends at height 2.
    animator->CrossFadeInSeconds(Hash("fall"), 0.1f);
    for (int frame = 0; frame < 5; ++frame)
        Frame::Step(0.1);
    EXPECT_FLOAT_EQ(Height(), 2);
}
