/*
 * Drives the client's state machine and its record of played cutscenes through their singletons.
 * The noted states and the fake server write to one shared diary, so a test can check in a single
 * comparison what happened and in which order. The fixture empties that diary before a test and
 * ends the services after it, so a test has to set up the states and the server it needs.
 */
#include <gtest/gtest.h>

#include "client/core/base/ClientDataManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/neighbours/NetworkServices.h"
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
    // Lets a test refuse the entry through mayEnter, without another state type.
    bool TryEnterGameState(GameState*) override { return mayEnter; }

    bool mayEnter = true;
};

class ClientStateTest : public testing::Test {
protected:
    ClientStateTest() { s_diary.clear(); }
    ~ClientStateTest() override { engine::EndServices(); }

    NotedState& Add(EGameStateType type) {
        // AddState takes the pointer over, so the reference is bound before the move, after which
        // state is null.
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
    // Entering the current state again succeeds but runs neither hook: the diary holds a single
    // "none enters 0".
    EXPECT_TRUE(states.EnterState(EGameStateType::Launch));
    login.mayEnter = false;
    EXPECT_FALSE(states.EnterState(EGameStateType::Login));
    // No state of this type was added, so the change is refused and Launch stays current.
    EXPECT_FALSE(states.EnterState(EGameStateType::Update));
    EXPECT_EQ(states.cur_stateType(), EGameStateType::Launch);
    login.mayEnter = true;
    EXPECT_TRUE(states.EnterState(EGameStateType::Login));
    // The old state leaves before the new one enters, and the refused attempts left no line. The
    // numbers are the enum values, 0 for Launch and 2 for Login.
    EXPECT_EQ(s_diary, (std::vector<std::string>{"none enters 0", "0 leaves for 2", "0 enters 2"}));
}

TEST_F(ClientStateTest, TheServerHearsOfEveryPlayedCutscene) {
    struct Server : NetworkServices {
        void Send(std::int32_t messageId, const google::protobuf::Message& message) override {
            s_diary.push_back(std::to_string(messageId));
            PBProto::PBMsgFrontDataReport report;
            // The message arrives as its base type. CopyFrom demands the same message type, so
            // this also checks that a front data report was sent.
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
    // What the server knows replaces the local list: the next report is "4 5", without the 3.
    data.InitializeServerData(known);
    EXPECT_TRUE(data.IsCinemaPlayed(4));
    EXPECT_FALSE(data.IsCinemaPlayed(5));
    data.SetCinemaData(5);
    // A repeated cutscene is appended and reported again, hence "4 5 5".
    data.SetCinemaData(5);
    EXPECT_TRUE(data.IsCinemaPlayed(5));
    EXPECT_EQ(s_diary, (std::vector<std::string>{"65747 3", "65747 4 5", "65747 4 5 5"}));
}
