#include "client/entities/base/SceneForEntities.h"
#include "client/entities/combat/SpecialEffectManager.h"
#include "engine/frame/Clock.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

using engine::Clock;
using testing::ElementsAre;

class SpecialEffectTest : public FightWorld {
protected:
    struct Scene : SceneForEntities {
        void ShakeCamera(const std::array<std::optional<CameraShakeData>, 3>& shakes) override {
            for (const auto& shake : shakes)
                ranges.push_back(shake ? shake->range : 0);
        }
        void BeginXpTran(const std::string& camera, int) override { cameras.push_back(camera); }
        void EndXpTran() override { cameras.push_back("back"); }

        std::vector<float> ranges;
        std::vector<std::string> cameras;
    };

    void Play(const std::string& text) { SpecialEffectManager::GetInstance().PlaySpecialEffect(0, text); }

    Scene& scene = SceneForEntities::Install(std::make_unique<Scene>());
};

TEST_F(SpecialEffectTest, TimeSlowsDownForSoMuchOfTheGame) {
    Play("TIME_SCALE#0:2000:0.5");
    EXPECT_EQ(Clock::TimeScale(), 0.5f);
    const double start = Clock::Time(), realStart = Clock::UnscaledTime();
    while (Clock::TimeScale() != 1 && Clock::Time() < start + 10)
        world.Frame(0.1);
    EXPECT_NEAR(Clock::Time() - start, 2, 0.11);
    EXPECT_NEAR(Clock::UnscaledTime() - realStart, 4, 0.22);
}

TEST_F(SpecialEffectTest, EachAxisShakesByItsLastEntry) {
    Play("shake_camera#1:100:2:0:0,2:100:2:0:1:50,5:100:2:0:3,3:100:2,4:100:2:0:0");
    EXPECT_THAT(scene.ranges, ElementsAre(4, 2, 0));
}

TEST_F(SpecialEffectTest, ACameraComesAndGoes) {
    Play("camera_effect#100:200:dragon:1");
    Play("camera_effect#100");
    EXPECT_TRUE(scene.cameras.empty());
    for (int i = 0; i < 5; ++i)
        world.Frame(0.1);
    EXPECT_THAT(scene.cameras, ElementsAre("dragon", "back"));
}

TEST_F(SpecialEffectTest, WhatIsNoEffectPlaysNothing) {
    engine::LogCapture log;
    for (const char* text : {"", "time_scale", "time_scale#0:1:0.5#1", "time_scale#0:1000:0", "time_scale#0:x:0.5"})
        Play(text);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0u);
    Play("earthquake#1");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
    EXPECT_EQ(Clock::TimeScale(), 1);
}

}
