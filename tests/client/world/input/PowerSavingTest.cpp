/*
 * Runs PowerSaving in frames of one second and checks when it starts and what ends it. Idle time
 * counts only in the game state, and touches and keys end the saving or hold it off. While it
 * lasts, a panel is open and the frame rate is lowered; afterwards both are as before.
 */
#include "client/world/input/PowerSaving.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/neighbours/PanelServices.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using testing::ElementsAre;

// Keeps every call in order, so a panel that is opened or closed twice shows up in the comparison.
struct NotedPanels : PanelServices {
    void ShowUIPanel(const std::string& panel, bool active, const std::string&) override {
        diary.push_back((active ? "open " : "close ") + panel);
    }
    std::vector<std::string> diary;
};

class PowerSavingTest : public WorldFixture {};

TEST_F(PowerSavingTest, PowerIsSavedInTheGameWorldUntilATouch) {
    Configure({}, {{"CfgClientSettingConfig", "client_setting",
                    "power_saving { threshold: 5 check_internal: 10 enter_fps: 12 }"}});
    const NotedPanels& panels = PanelServices::Install(std::make_unique<NotedPanels>());
    ClientStateMgr& states = ClientStateMgr::GetInstance();
    for (const auto type : {EGameStateType::Login, EGameStateType::Game})
        states.AddState(std::make_unique<GameState>(type));
    engine::Clock::SetTargetFrameRate(40);
    PowerSaving& saving = PowerSaving::GetInstance();
    saving.Init();
    const auto wait = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            engine::Frame::Step(1);
            saving.OnUpdate();
        }
    };

    states.EnterState(EGameStateType::Login);
    // Stops on a frame number that divides by 10, where the next check is a full ten frames away.
    // From frame 13, for instance, 17 frames lead to 30. He idles for longer than the threshold on
    // the way, so only the login state holds the saving back.
    wait(20 - engine::Clock::Frame() % 10);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
    states.EnterState(EGameStateType::Game);
    // The threshold of 5 is long past after nine seconds, but the check comes with the tenth
    // frame.
    wait(9);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
    wait(1);
    EXPECT_TRUE(PowerSaving::IsPowerSaving());
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 12);
    // The finger isn't lifted, and W is held as well from below. Held input keeps the saving off
    // for 30 frames, though nothing new happens.
    engine::Input::Feed(engine::TouchChange{.finger = 1, .position = {5, 5}});
    wait(1);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 40);
    engine::Input::Feed(engine::KeyChange{engine::Key::W});
    wait(30);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
    EXPECT_THAT(panels.diary, ElementsAre("open PowerSavingPanel", "close PowerSavingPanel"));

    engine::Input::Feed(engine::TouchChange{.finger = 1, .phase = engine::TouchPhase::Ended, .position = {5, 5}});
    engine::Input::Feed(engine::KeyChange{engine::Key::W, false});
    // With finger and key released he is idle again, and 30 frames include several checks.
    wait(30);
    EXPECT_TRUE(PowerSaving::IsPowerSaving());
    // A key that is up again before the next frame.
    engine::Input::Feed(engine::KeyChange{engine::Key::W});
    engine::Input::Feed(engine::KeyChange{engine::Key::W, false});
    wait(1);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
}

}
