#include <gtest/gtest.h>

#include "client/core/base/ClientDataManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/PowerSaving.h"
#include "client/core/neighbours/ConfigServices.h"
#include "client/core/neighbours/NetworkServices.h"
#include "client/core/neighbours/PanelServices.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "schema/protocol/core.pb.h"

using namespace Ombrin;

namespace {

std::vector<std::string> s_diary;

struct NotedState : GameState {
    using GameState::GameState;

    std::string Number(const GameState* state) {
        return state ? std::to_string(static_cast<int>(state->gameStateType())) : "none";
    }
    void Enter(GameState* before) override { s_diary.push_back(Number(before) + " enters " + Number(this)); }
    void Leave(GameState& next) override { s_diary.push_back(Number(this) + " leaves for " + Number(&next)); }
    bool TryEnterGameState(GameState*) override { return mayEnter; }

    bool mayEnter = true;
};

struct NotedPanels : PanelServices {
    void ShowUIPanel(const std::string& panel, bool active, const std::string&) override {
        s_diary.push_back((active ? "open " : "close ") + panel);
    }
};

class ClientStateTest : public testing::Test {
protected:
    ClientStateTest() { s_diary.clear(); }
    ~ClientStateTest() override { engine::EndServices(); }

    NotedState& Add(EGameStateType type) {
        auto state = std::make_unique<NotedState>(type);
        NotedState& added = *state;
        states.AddState(std::move(state));
        return added;
    }

    ClientStateMgr& states = ClientStateMgr::GetInstance();
};

}

TEST_F(ClientStateTest, AChangeHappensOnlyWhenBothAgree) {
    EXPECT_EQ(states.cur_stateType(), EGameStateType::None);
    Add(EGameStateType::Launch);
    NotedState& login = Add(EGameStateType::Login);
    EXPECT_TRUE(states.EnterState(EGameStateType::Launch));
    EXPECT_TRUE(states.EnterState(EGameStateType::Launch));
    login.mayEnter = false;
    EXPECT_FALSE(states.EnterState(EGameStateType::Login));
    EXPECT_FALSE(states.EnterState(EGameStateType::Update));
    EXPECT_EQ(states.cur_stateType(), EGameStateType::Launch);
    login.mayEnter = true;
    EXPECT_TRUE(states.EnterState(EGameStateType::Login));
    EXPECT_EQ(s_diary, (std::vector<std::string>{"none enters 0", "0 leaves for 2", "0 enters 2"}));
}

TEST_F(ClientStateTest, TheServerHearsOfEveryPlayedCutscene) {
    struct Server : NetworkServices {
        void Send(std::int32_t messageId, const google::protobuf::Message& message) override {
            s_diary.push_back(std::to_string(messageId));
            PBProto::PBMsgFrontDataReport report;
            report.CopyFrom(message);
            for (const std::int32_t cinema : report.front_data().cinema_data())
                s_diary.back() += " " + std::to_string(cinema);
        }
    };
    NetworkServices::Install(std::make_unique<Server>());
    ClientDataManager& data = ClientDataManager::GetInstance();
    data.SetCinemaData(3);
    EXPECT_TRUE(data.IsCinemaPlayed(3)) << "the first of a role that the server keeps nothing of";
    PBProto::PBFrontData known;
    known.add_cinema_data(4);
    data.InitializeServerData(known);
    EXPECT_TRUE(data.IsCinemaPlayed(4));
    EXPECT_FALSE(data.IsCinemaPlayed(5));
    data.SetCinemaData(5);
    data.SetCinemaData(5);
    EXPECT_TRUE(data.IsCinemaPlayed(5));
    EXPECT_EQ(s_diary, (std::vector<std::string>{"65747 3", "65747 4 5", "65747 4 5 5"}));
}

TEST_F(ClientStateTest, PowerIsSavedInTheGameWorldUntilATouch) {
    struct Quick : ConfigServices {
        std::optional<PowerSavingSetting> PowerSaving() override {
            return PowerSavingSetting{.threshold = 5, .checkInterval = 10, .frameRate = 12};
        }
    };
    ConfigServices::Install(std::make_unique<Quick>());
    PanelServices::Install(std::make_unique<NotedPanels>());
    Add(EGameStateType::Login);
    Add(EGameStateType::Game);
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
    wait(20);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
    states.EnterState(EGameStateType::Game);
    s_diary.clear();
    wait(9);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
    wait(1);
    EXPECT_TRUE(PowerSaving::IsPowerSaving());
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 12);
    engine::Input::Feed(engine::TouchChange{.finger = 1, .position = {5, 5}});
    wait(1);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 40);
    engine::Input::Feed(engine::KeyChange{engine::Key::W});
    wait(30);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
    EXPECT_EQ(s_diary, (std::vector<std::string>{"open PowerSavingPanel", "close PowerSavingPanel"}));

    engine::Input::Feed(engine::TouchChange{.finger = 1, .phase = engine::TouchPhase::Ended, .position = {5, 5}});
    engine::Input::Feed(engine::KeyChange{engine::Key::W, false});
    wait(30);
    EXPECT_TRUE(PowerSaving::IsPowerSaving());
    // A key that is up again before the next frame.
    engine::Input::Feed(engine::KeyChange{engine::Key::W});
    engine::Input::Feed(engine::KeyChange{engine::Key::W, false});
    wait(1);
    EXPECT_FALSE(PowerSaving::IsPowerSaving());
}
