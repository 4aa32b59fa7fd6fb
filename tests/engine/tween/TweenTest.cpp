/*
 * Checks the easing curves on their own and then running tweens, moved on by Frame::Step. Run
 * changes value from 0 to 10 within a second, and the handlers that Plan sets leave a letter each
 * in diary: s for started, c for completed, r for rewound. Together the two tell how far a tween
 * came and what it reported, in which order.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/object/Object.h"
#include "engine/tween/Tween.h"

using namespace engine;

namespace {

class TweenTest : public testing::Test {
protected:
    ~TweenTest() override {
        // Members are destroyed only after this body, so without this line the object would be
        // held beyond the end of the services.
        object = nullptr;
        EndServices();
    }
    TweenPlan Plan(int loops = 1, LoopKind loopKind = LoopKind::Restart) {
        TweenPlan plan;
        plan.ease = Ease::Linear;
        plan.loops = loops;
        plan.loopKind = loopKind;
        plan.started = Delegate<void()>([this] { diary += "s"; });
        plan.completed = Delegate<void()>([this] { diary += "c"; });
        plan.rewound = Delegate<void()>([this] { diary += "r"; });
        return plan;
    }
    // Progress is linear, so value is ten times the seconds played. The -1 it starts with lies
    // outside that range and shows that no step has been made.
    Tween Run(TweenPlan plan) {
        return Tween::Value(*object, 0, 10, 1, Delegate<void(float)>([this](float now) { value = now; }),
                            std::move(plan));
    }

    Ref<Object> object = Object::Create("moved");
    float value = -1;
    std::string diary;
};

}

TEST(Ease, EveryCurveBeginsAndEndsWhereItShould) {
    for (int number = 0; number <= 35; ++number) {
        const auto ease = static_cast<Ease>(number);
        EXPECT_NEAR(EasedPart(ease, 0), 0, 1e-3f) << number;
        // Curves from Flash onwards return to where they began.
        EXPECT_NEAR(EasedPart(ease, 1), ease >= Ease::Flash ? 0 : 1, 1e-3f) << number;
        // In and out are mirrored, so the middle of both together is the middle.
        if (number >= 4 && number <= 31 && (number - 4) % 3 == 0) {
            EXPECT_NEAR(EasedPart(ease, 0.5f), 0.5f, 1e-3f) << number;
        }
    }
    EXPECT_FLOAT_EQ(EasedPart(Ease::InQuad, 0.5f), 0.25f);
    // The first bounce touches the ground at 1 / 2.75, where the curve reaches its full value for
    // the first time.
    EXPECT_FLOAT_EQ(EasedPart(Ease::OutBounce, 1 / 2.75f), 1);
    EXPECT_GT(EasedPart(Ease::OutBack, 0.6f), 1);
}

TEST_F(TweenTest, PlaysWaitsRepeatsAndEnds) {
    TweenPlan plan = Plan(3, LoopKind::BackAndForth);
    plan.delay = 0.5f;
    const Tween tween = Run(plan);
    Frame::Step(0.25);
    EXPECT_EQ(value, -1);
    Frame::Step(0.5);
    EXPECT_FLOAT_EQ(value, 2.5f);
    Frame::Step(1);
    // 1.75 seconds less the delay of 0.5 are 1.25: a quarter into the second round, which runs
    // backwards, so 10 - 2.5. The third runs forwards again and ends at 10.
    EXPECT_FLOAT_EQ(value, 7.5f);
    Frame::Step(9);
    EXPECT_FLOAT_EQ(value, 10);
    EXPECT_EQ(diary, "sc");
    EXPECT_FALSE(tween.Exists());
    // The tween is gone by now; calling it must do no harm.
    tween.Restart();
}

TEST_F(TweenTest, AKeptOneRunsBackAndAgain) {
    TweenPlan plan = Plan();
    // Without this the tween would be gone after its end, as in the test above, and could not run
    // back.
    plan.isKept = true;
    plan.id = "door";
    const Tween tween = Run(plan);
    Frame::Step(2);
    tween.PlayBackwards();
    Frame::Step(0.25);
    EXPECT_FLOAT_EQ(value, 7.5f);
    Frame::Step(1);
    EXPECT_EQ(diary, "scr");
    Tween::RestartAll("door");
    Frame::Step(0.5);
    EXPECT_FLOAT_EQ(value, 5);
    tween.Complete();
    EXPECT_FLOAT_EQ(value, 10);
    EXPECT_EQ(diary, "scrsc");
    tween.Rewind();
    EXPECT_FLOAT_EQ(value, 0);
    EXPECT_FALSE(tween.IsPlaying());
}

TEST_F(TweenTest, MovesStartWhereTheTargetStandsThen) {
    TweenPlan plan = Plan();
    plan.delay = 1;
    Tween::LocalMove(object->GetTransform(), {10, 0, 0}, 1, plan);
    object->GetTransform().SetLocalPosition({0, 4, 0});
    Frame::Step(1.5);
    // The start is read when the delay is over, not when the tween is made. Half of the way from
    // (0, 4, 0) to (10, 0, 0) is (5, 2, 0).
    EXPECT_TRUE(AreEqual(object->GetTransform().LocalPosition(), {5, 2, 0}));
    // False keeps the completed handler silent, so the diary holds no "c".
    Tween::CompleteAllOf(object->GetTransform(), false);
    EXPECT_TRUE(AreEqual(object->GetTransform().LocalPosition(), {10, 0, 0}));
    EXPECT_EQ(diary, "s");
}

TEST_F(TweenTest, EndsWithItsTargetAndAfterAFailure) {
    LogCapture log;
    Run(Plan());
    TweenPlan broken = Plan();
    const Ref<Object> other = Object::Create("other");
    broken.step = Delegate<void(float)>([](float) { throw std::runtime_error("slipped"); });
    Tween::Start(*other, broken);
    Frame::Step(0.1);
    // The step that throws ends its own tween and is logged; the other one goes on.
    EXPECT_EQ(Tween::Count(), 1u);
    EXPECT_TRUE(log.Contains("slipped"));
    object->DestroyNow();
    value = -1;
    Frame::Step(0.1);
    EXPECT_EQ(value, -1);
    EXPECT_EQ(Tween::Count(), 0u);
}

TEST_F(TweenTest, HandlersMayEndTheirTween) {
    Tween tween;
    const struct {
        const char* name;
        void (*act)(const Tween&);
        std::string heard;
    } cases[] = {
        {"killed", [](const Tween& one) { one.Kill(); }, "s"},
        {"paused", [](const Tween& one) { one.Pause(); }, "s"},
        {"completed", [](const Tween& one) { one.Complete(); }, "sc"},
    };
    for (const auto& example : cases) {
        diary.clear();
        value = -1;
        TweenPlan plan = Plan();
        // Runs before the first value is set, so killing or pausing here leaves value at -1. The
        // handler reads tween when it is called, and by then Run has returned and filled it.
        plan.started = Delegate<void()>([&] {
            diary += "s";
            example.act(tween);
        });
        tween = Run(std::move(plan));
        Frame::Step(2);
        EXPECT_EQ(diary, example.heard) << example.name;
        EXPECT_EQ(value, diary == "sc" ? 10 : -1) << example.name;
        tween.Kill();
        Frame::Step(0);
    }

    // Its last step.
    diary.clear();
    TweenPlan plan = Plan();
    // One step of 2 seconds reaches the end at once. Killed in that very step, the tween must not
    // report that it completed.
    plan.step = Delegate<void(float)>([&](float) { tween.Kill(); });
    tween = Tween::Start(*object, std::move(plan));
    Frame::Step(2);
    EXPECT_EQ(diary, "s");
}

TEST_F(TweenTest, AnEndlessOneMovesSmoothlyAfterDays) {
    Run(Plan(0));
    // After 360,000 seconds a float can only move in steps of 1/32 second, more than the 1/144 of
    // a frame, and would stand still. 72 such frames are half a second, hence the 5.
    Frame::Step(100 * 3600);
    for (int i = 0; i < 72; ++i)
        Frame::Step(1 / 144.0);
    EXPECT_NEAR(value, 5, 0.01f);
}
