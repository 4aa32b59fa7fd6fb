/*
 * Plays animations on characters in a world that moves only when it is stepped, and checks what is
 * playing, what the callbacks were told and which bones or frames result. A request goes through
 * CharacterInstance, or straight to its KinetraControl, and may have to wait for a clip or a
 * model; m_world.Load finishes such loading, while Pass lets time run. The fixture collects the
 * end of each noted request in m_told, where a replaced animation differs from a finished one. The
 * last tests follow baked frames, which are computed from the time instead of being played by an
 * animator.
 */
#include <gmock/gmock.h>

#include "client/characters/actors/AssembleKinds.h"
#include "client/characters/animation/AnimationEventControl.h"
#include "client/resources/loading/ResourceConst.h"
#include "engine/files/File.h"
#include "engine/render/MeshRenderer.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tests/support/motion/Recording.h"

namespace Ombrin::Common {

using engine::Ref;
using KinetraControlUtil::KinetraControl;
using testing::ElementsAre;
using testing::IsEmpty;

class AnimatingTest : public testing::Test {
protected:
    // The actor is made from m_world, which is therefore declared before it. Load then gives each
    // test a hero that already has his model.
    AnimatingTest() : m_actor(ActorManager::GetInstance().GetCharacterInstance(m_world.Dressed("robe"))) {
        m_world.Load();
    }
    // Each call makes a new callback writing to the same list, so a request that is repeated
    // leaves an entry of its own.
    OnAnimationEnd Note() {
        return OnAnimationEnd([this](const std::string& model, const std::string& animation, bool isFinished) {
            m_told.push_back(model + "/" + animation + (isFinished ? " ended" : " replaced"));
        });
    }
    void Play(const std::string& name, bool restart = false, float speed = 1) {
        m_actor->PlayAnimation(name, {.speed = speed, .restart = restart}, Note());
    }
    // Fifty steps make a second. The added half rounds to the nearest step, as a product just
    // below a whole number would otherwise lose one: 0.46 seconds are 23 steps.
    void Pass(double seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 50 + 0.5); ++i)
            m_world.Step();
    }
    KinetraControl& Control() { return *m_actor->actorObj()->GetComponent<KinetraControl>(); }

    FigureWorld m_world;
    Ref<CharacterInstance> m_actor;
    std::vector<std::string> m_told;
};

TEST_F(AnimatingTest, EachAnimationEndsOnceForWhoeverAsked) {
    Play("hit");
    Pass(0.2);
    EXPECT_THAT(m_told, IsEmpty());
    Pass(0.6);
    EXPECT_THAT(m_told, ElementsAre("hero/hit ended"));
    Play("run");
    Pass(5);
    // Asking again for what is already running settles the earlier request. Its callback hears
    // "replaced", and the second one hears the same when the hero stands, which makes two entries.
    Play("run");
    Play("stand");
    Pass(0.1);
    EXPECT_THAT(m_told, ElementsAre("hero/hit ended", "hero/run replaced", "hero/run replaced"));
    // What cannot be had is over at once, and the queue goes on.
    m_told.clear();
    Play("dance");
    m_actor->QueueAnimation("run", 100, 1);
    Pass(0.3);
    EXPECT_THAT(m_told, ElementsAre("hero/stand replaced", "hero/dance ended"));
    EXPECT_EQ(m_actor->GetCurPlayAnimationName(), "run");
}

TEST_F(AnimatingTest, OneThatIsStillToBeLoadedTakesOverSoftlyToo) {
    m_actor->PlayAnimation("run", {.crossFadeTime = 300});
    // Waits for the clip to arrive and the blend to start; the limit of 20 steps keeps a clip that
    // never comes from hanging the test. The fade time is in milliseconds: of 300, the blend is
    // still on after 0.2 seconds and over after 0.4.
    for (int i = 0; i < 20 && !m_actor->animator()->IsInTransition(); ++i)
        m_world.Step();
    Pass(0.2);
    EXPECT_TRUE(m_actor->animator()->IsInTransition());
    Pass(0.2);
    EXPECT_FALSE(m_actor->animator()->IsInTransition());
}

TEST_F(AnimatingTest, OneThatIsHeldIsShownAgainUntilTheTimeIsOver) {
    // Loaded beforehand, so the 1.25 seconds run from the call and not from the arrival of the
    // clip.
    Control().LoadAnimation("hit");
    m_world.Load();
    KinetraControlUtil::PlayAnimationParameter param;
    param.name = "hit";
    // Longer than the clip, which therefore has to be shown again. The end is told by this time,
    // between 1.2 and 1.3 seconds, and not by the end of a round.
    param.playSeconds = 1.25f;
    param.onEnd = Note();
    Control().PlayAnimation(param);
    Pass(1.2);
    EXPECT_THAT(m_told, IsEmpty());
    Pass(0.1);
    EXPECT_THAT(m_told, ElementsAre("hero/hit ended"));
}

TEST_F(AnimatingTest, RoundsAreCountedBehindTheCameraToo) {
    const Ref<CharacterInstance> wolf =
        ActorManager::GetInstance().GetSimpleCharacterInstance(m_world.Wolf(), engine::AnimatorCulling::StopUnseen);
    m_world.Load();
    // With a renderer there is something that can be unseen, so the culling mode takes effect. The
    // rounds must be counted all the same: the second is still going at 1.5 seconds and over at
    // 2.5.
    wolf->actorObj()->AddComponent<engine::MeshRenderer>();
    wolf->PlayAnimation("stand", {.restart = true});
    Pass(1.5);
    EXPECT_TRUE(wolf->IsAnimationPlaying("stand", 2));
    Pass(1);
    EXPECT_FALSE(wolf->IsAnimationPlaying("stand", 2));
}

TEST_F(AnimatingTest, AQueueTakesSixteen) {
    const engine::LogCapture log;
    Play("hit");
    // Even numbers queue "hit", so the seventeenth entry, number 16, is the "hit" named in the
    // error. One more request after it adds no second error.
    for (int i = 0; i < 17; ++i)
        m_actor->QueueAnimation(i % 2 ? "run" : "hit", 0, 1);
    EXPECT_TRUE(log.Contains("Queue animations's count should be less than 16 : hit"));
    m_actor->QueueAnimation("run", 0, 1);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
    EXPECT_THAT(m_actor->GetCurPlayAnimationInfo(), testing::StartsWith("hit 2 queue: hit run hit "));
    // Clearing drops what waits, while the current animation goes on.
    m_actor->ClearQueueAnimation();
    EXPECT_EQ(m_actor->GetCurPlayAnimationInfo(), "hit 2");
}

TEST_F(AnimatingTest, WhatIsAskedForWhileNothingIsSeenComesWithTheModel) {
    const Ref<CharacterInstance> hidden =
        ActorManager::GetInstance().GetCharacterInstance(m_world.Dressed("coat"), true);
    // Without a model the call returns false, but the request is kept with its speed and callback.
    // Until the model comes, the actor counts as playing nothing and as having ended.
    EXPECT_FALSE(hidden->PlayAnimation("run", {.crossFadeTime = 200, .speed = 1.5f, .beginTime = 0.5f}, Note()));
    EXPECT_FALSE(hidden->IsAnimationPlaying("run"));
    EXPECT_TRUE(hidden->IsAnimationPlayEnd());
    // The argument says whether to hide, so false shows the actor.
    hidden->ChangeShowState(false);
    m_world.Load();
    constexpr int Endless = 0;
    EXPECT_TRUE(hidden->IsAnimationPlaying("run", Endless));
    EXPECT_EQ(hidden->animator()->Speed(), 1.5f);
    hidden->ChangeShowState(true);
    hidden->PlayAnimation("stand");
    // While hidden, the new request only replaces what is remembered. The callback of "run" hears
    // of it when the model is shown again, here without another Load.
    EXPECT_THAT(m_told, IsEmpty());
    hidden->ChangeShowState(false);
    EXPECT_THAT(m_told, ElementsAre("hero/run replaced"));
    EXPECT_TRUE(hidden->IsAnimationPlaying("stand"));
}

TEST_F(AnimatingTest, AModelStandsUntilWhatWasAskedForIsThere) {
    const Ref<CharacterInstance> dancer = ActorManager::GetInstance().GetCharacterInstance(m_world.Dressed("coat"));
    dancer->PlayAnimation("dance");
    m_world.Load();
    // There is no "dance", so the clip of one second is the standing one.
    EXPECT_EQ(dancer->animator()->CurrentState().length, 1);
}

TEST_F(AnimatingTest, WhatIsPlayedEndsAPause) {
    m_actor->PauseAnimation(true);
    EXPECT_FALSE(m_actor->animator()->IsEnabled());
    m_actor->PlayAnimation("run");
    // Playing switches the animator on within the call, without a step in between.
    EXPECT_TRUE(m_actor->animator()->IsEnabled());
}

TEST_F(AnimatingTest, ClipsTellTheirRegisteredTimes) {
    std::vector<std::string> heard;
    m_actor->SetAnimationEventNotify(
        engine::Delegate<void(const std::string&)>([&heard](const std::string& name) { heard.push_back(name); }));
    // Two times in one clip give two notices per run, each carrying the name of the clip. The
    // registration belongs to the actor and not to the model, so after the change of clothes two
    // more make four.
    m_actor->RegisterAniEvent("hit", 0.1f, 0.2f);
    Play("hit");
    Pass(1);
    EXPECT_THAT(heard, ElementsAre("hit", "hit"));
    // Also in other clothes.
    m_actor->ChangeActorRes(m_world.Dressed("coat"));
    m_world.Load();
    Play("hit");
    Pass(1);
    EXPECT_EQ(heard.size(), 4u);
}

TEST_F(AnimatingTest, AModelWithStatesOfItsOwnIsAskedForThem) {
    const auto wolf = m_world.Wolf();
    // Set before the actor is made: this model plays the states of its own controller, and a name
    // without a state, like "dance" below, is refused.
    wolf->m_DynamicAnimation = false;
    const Ref<CharacterInstance> actor =
        ActorManager::GetInstance().GetSimpleCharacterInstance(wolf, engine::AnimatorCulling::Always);
    m_world.Load();
    const Ref<engine::AnimatorController> states = engine::MakeAsset<engine::AnimatorController>();
    for (const char* const name : {"stand", "howl"}) {
        const Ref<engine::AnimationClip> clip = engine::MakeAsset<engine::AnimationClip>();
        clip->SetName(name);
        // At half speed the half second takes a whole one, so "howl" is still playing at 0.7
        // seconds and over at 1.1.
        clip->SetLength(0.5f);
        // Only "stand" repeats; a looping "howl" would not come to an end.
        clip->loops = clip->Name() == "stand";
        states->states.push_back({name, clip, {}});
    }
    actor->animator()->SetController(states);
    std::vector<std::string> heard;
    actor->SetAnimationEventNotify(
        engine::Delegate<void(const std::string&)>([&heard](const std::string& name) { heard.push_back(name); }));
    actor->RegisterAniEvent("howl", 0.1f, 0.2f);

    EXPECT_FALSE(actor->PlayAnimation("dance"));
    EXPECT_TRUE(actor->PlayAnimation("howl", {.speed = 0.5f}));
    Pass(0.7);
    EXPECT_TRUE(actor->IsAnimationPlaying("howl") && actor->IsAnimationPlaying());
    EXPECT_FALSE(actor->IsAnimationPlayEnd());
    Pass(0.4);
    EXPECT_FALSE(actor->IsAnimationPlaying("howl") || actor->IsAnimationPlaying());
    EXPECT_TRUE(actor->IsAnimationPlayEnd());
    EXPECT_THAT(heard, ElementsAre("howl", "howl"));
}

TEST_F(AnimatingTest, ARecordedDanceTakesTheModelOverForAWhile) {
    const auto record = [](const char* id) {
        engine::ReplaceFile(ResourceConst::GetDongbuAnimPath(id), Recording::Whole("Bip001 Pelvis", "Hand").Bytes());
    };
    record("dance");
    // This recording really exists at its path, so the refusal below is due to the name and not to
    // a missing file.
    record("../elsewhere");
    Play("run");
    Pass(0.1);
    // Names come from other players.
    for (const char* const refused : {"nobody", "../elsewhere", ""})
        EXPECT_FALSE(m_actor->PlayDongbuAnimation(refused)) << refused;
    EXPECT_TRUE(m_actor->IsAnimationPlaying("run"));

    EXPECT_TRUE(m_actor->PlayDongbuAnimation("dance"));
    Pass(0.1);
    EXPECT_TRUE(m_actor->IsAnimationPlaying("dance"));
    const Ref<engine::Transform> hand = m_actor->GetBoneByName("Hand");
    // The bone itself has turned, which shows that the recording moves the model and not just the
    // name of what is playing.
    EXPECT_GT(engine::AngleBetween(hand->LocalRotation(), engine::NoRotation), 60);
    Pass(0.2);
    EXPECT_FALSE(m_actor->IsAnimationPlaying("dance"));
    Play("stand");
    Pass(0.1);
    EXPECT_TRUE(m_actor->IsAnimationPlaying("stand") && m_actor->animator()->IsEnabled());
}

TEST_F(AnimatingTest, AClipCanShowALevelGained) {
    LuaCallRecorder lua;
    m_actor->actorObj()->AddComponent<AnimationTriggerEvent>();
    // The event is put into the clip itself, at 0.1 seconds, and finds its method on the component
    // added above. One second gives exactly one call.
    m_actor->animator()->Controller()->Clips().at(0)->events.assign({{0.1f, "OnLevelUpEvent", {}}});
    Pass(1);
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.PlayLevelUpEffect()"));
}

TEST_F(AnimatingTest, OneOfACrowdStandsBetweenTwoFramesOfItsBake) {
    // The bake lays all clips in one row of frames: "stand" has 0 to 9 and "run" has 10 to 29. A
    // frame number below 10 thus means standing.
    m_world.Write("prefab/character/prefab/batch-wolf.bundle",
                  {{"wolf.data", R"({"type":"Ombrin.Rendering.Optimize.GPUAnimationData","fields":{"clips":[
                      {"name":"stand","frameBegin":0,"frameCount":10,"loop":true,"length":1,"frameRate":10},
                      {"name":"run","frameBegin":10,"frameCount":20,"loop":true,"length":2,"frameRate":10}]}})"}});
    m_world.Start();
    const auto join = [this](const auto& figure) {
        return ActorManager::GetInstance().GetSimpleCharacterInstance(
            figure, engine::AnimatorCulling::Always, false, EActorPriorityType::EActorPriority_Character, true);
    };
    const Ref<CharacterInstance> wolf = join(m_world.Wolf());
    // There is no bake for a bear, so it fails instead of joining without one.
    const Ref<CharacterInstance> unknown = join(std::make_shared<SimpleCharacterResInfo>("bear"));
    m_world.Load();
    EXPECT_EQ(unknown->actorResLoadType(), EActorResLoadType::EActorResLoad_Failed);
    ASSERT_TRUE(wolf->actorObj());
    EXPECT_LT(wolf->curFrame, 10);
    EXPECT_FALSE(wolf->PlayAnimation("howl"));
    EXPECT_TRUE(wolf->PlayAnimation("run"));
    // 0.46 seconds at 10 frames a second are 4.6 frames. Counted from frame 10, that is 0.6 of the
    // way from 14 to 15.
    Pass(0.46);
    EXPECT_EQ(wolf->curFrame, 14);
    EXPECT_EQ(wolf->nextFrame, 15);
    EXPECT_NEAR(wolf->framePassed, 0.6, 0.01);
}

TEST(BakedClip, StandsBetweenTwoFrames) {
    using Rendering::Optimize::FrameAt;
    Rendering::Optimize::AnimationTickerClip clip("run", 10, 30, 0.6f, true);
    // Derived from the length and the rate: 0.6 * 30.
    EXPECT_EQ(clip.frameCount, 18);
    // Two frames more than the length needs, to show which of them sets the end. Looping wraps at
    // 0.6 seconds: 0.7 becomes 0.1, which is 3 frames, so 13. Without looping the time stops at
    // 0.6, which is 18 frames, so 28, and 29 still exists as the next.
    clip.frameCount = 20;
    const struct {
        bool loops;
        double seconds;
        int current, next;
        float passed;
    } cases[] = {{true, 0.7, 13, 14, 0}, {true, 0.75, 14, 15, 0.5f}, {false, 0.7, 28, 29, 0}, {false, 0, 10, 11, 0}};
    for (const auto& one : cases) {
        clip.loop = one.loops;
        const auto frame = FrameAt(clip, one.seconds);
        EXPECT_EQ(frame.curFrame, one.current);
        EXPECT_EQ(frame.nextFrame, one.next);
        EXPECT_NEAR(frame.framePassed, one.passed, 0.001f);
    }
}

}
