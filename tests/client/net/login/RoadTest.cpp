/*
 * Follows a player along the whole road: login, role, scene server, game, and the ways back out of
 * it. A server under the test's control is given its faults in advance, and each fault is used up
 * by the next matching request. The tests then watch three things: the game state, the script
 * calls, and the requests the server has counted. Both counts and recorded calls pile up within a
 * test, so many steps clear the calls or note the count before they act.
 */
#include "client/core/base/ClientDataManager.h"
#include "client/entities/kinds/NPCEntity.h"
#include "tests/support/login/LoginFixture.h"

using namespace Ombrin;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

class RoadTest : public LoginFixture {
protected:
    // Counts the answers to heartbeats, so that a test can wait for a beat to be answered before
    // it lets more time pass.
    RoadTest() {
        NetManager::GetInstance().RegisterBytes(PBProto::MSGID_CORE_HEARTBEAT_RESPONSE,
                                                Net::MsgBytesCallbackDelegate([this](auto...) { ++answers; }));
    }
    void SilenceHeartbeat() {
        // One order silences one beat. At a beat every five seconds a thousand last for 5000
        // seconds, longer than any absence tested here.
        for (int beat = 0; beat < 1000; ++beat)
            server.Tell("silence heartbeat");
    }

    // Of the server, to heartbeats.
    int answers = 0;
};

}

TEST_F(RoadTest, AFirstLoginMakesARoleAndEntersTheGame) {
    LogIn("newcomer");
    ASSERT_TRUE(Reach(EGameStateType::CreateRole));

    login.OnCreateRole("Ann", 1, 1);
    ASSERT_TRUE(Asked("create"));
    // The server turns down Ann of its own accord. The client stays where it is, so another name
    // can be tried without a new login.
    ASSERT_TRUE(StepUntil([this] { return log.Contains("OnNewRoleResponse msgId = 65618, pb = return_code -408"); }));
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre("CallMethodFromCS.SetGameID(1)", "CallMethodFromCS.PushClientEvent(2022, false, 0, {})"));

    login.OnCreateRole("Eve", 1, 1);
    ASSERT_TRUE(ReachGame());
    EXPECT_EQ(login.currentRole->role_name(), "Eve");
    EXPECT_TRUE(world.entities().userEntity());
    EXPECT_TRUE(world.entities().GetEntity<NPCEntity>(50)) << "who stands there";
    // The list is exact and in order: the server's settings reach the scripts before the user
    // entity is created, and its numbers after that.
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre(StartsWith("CallMethodFromCS.SetServerTime("), "CallMethodFromCS.KuaFuOpenState(false)",
                            "CallMethodFromCS.SetWorldLevel(0)", "CallMethodFromCS.SetCurGateWayId(0, 0)",
                            "CallMethodFromCS.SetCampRoom(0, 0)", StartsWith("CallMethodFromCS.CreateUserEntity("),
                            StartsWith("CallMethodFromCS.OnUpdateUserNumerical("), "CallMethodFromCS.OnShowGMBtn(1)",
                            "CallMethodFromCS.PushClientEvent(11158, true, 0, {})"));
    EXPECT_THAT(reports.failures, ElementsAre());
}

TEST_F(RoadTest, ASilentServerIsNoticed) {
    EnterGame();
    for (int beat = 1; beat <= 3; ++beat) {
        ASSERT_TRUE(StepUntil([&] { return answers == beat; }));
        // Stops just short of the five seconds between beats, so the count must not have grown
        // yet. The remaining 0.1 seconds below bring the next beat.
        Pass(4.9);
        EXPECT_EQ(server.Count("heartbeat"), beat);
        // Falls between the third answer and the fourth beat, which is thus the first to go
        // unanswered.
        if (beat == 3)
            SilenceHeartbeat();
        Pass(0.1);
    }
    lua.TakeCalls();
    Pass(114.9);
    EXPECT_THAT(lua.TakeCalls(), ElementsAre());
    // Ten seconds in small frames rather than one step. A prompt repeated in each frame would show
    // up more than once.
    for (int frame = 0; frame < 100; ++frame)
        Pass(0.1);
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.LostConnectionPrompt(true)")) << "only once";
    EXPECT_FALSE(NetManager::GetInstance().IsConnected());
}

TEST_F(RoadTest, ALostLinkIsTheScriptsBusiness) {
    EnterGame();
    lua.TakeCalls();
    server.Tell("kick -16110");
    ASSERT_TRUE(StepUntil([this] { return lua.Heard("CallMethodFromCS.LostConnectionPrompt(true)"); }));
    EXPECT_EQ(login.m_DisConnectRetCode, DisConnectRetCode::Default);

    // The lost link alone does not leave the game; the scripts are told and this call does it.
    // Afterwards the user entity must be gone and a new entry possible.
    login.Return2Login(ReturnReason::Logout);
    ASSERT_TRUE(Reach(EGameStateType::Login));
    EXPECT_FALSE(world.entities().userEntity());
    EnterGame();
}

TEST_F(RoadTest, WhoHasJustComeBackIsReconnectedWithoutAWord) {
    EnterGame();
    // A late one would say that the server is there.
    ASSERT_TRUE(StepUntil([this] { return answers == 1; }));
    SilenceHeartbeat();
    MsgHeartbeatManager& heartbeat = MsgHeartbeatManager::GetInstance();
    // Plays an absence: the focus is lost, time passes, the focus returns, and five seconds go by
    // in which the silenced heartbeat gets no answer.
    const auto comeBackAfter = [&](double seconds) {
        lua.TakeCalls();
        heartbeat.OnFocusLose();
        Pass(seconds);
        heartbeat.OnFocusCheckNet();
        Pass(5);
    };
    comeBackAfter(20);
    ASSERT_TRUE(Asked("enter", 2));
    // Waits until the beats run again, so that the second absence starts from a working
    // connection.
    ASSERT_TRUE(StepUntil([&] { return heartbeat.isStartPing(); }));
    EXPECT_EQ(State(), EGameStateType::Game);
    EXPECT_THAT(lua.TakeCalls(), Not(Contains(HasSubstr("LostConnectionPrompt"))));

    // One second more than half an hour. This time there is no silent reconnection, and the
    // scripts are told.
    comeBackAfter(1801);
    EXPECT_THAT(lua.TakeCalls(), Contains("CallMethodFromCS.LostConnectionPrompt(true)"));
}

TEST_F(RoadTest, GoesToAnotherServerAndBack) {
    EnterGame();
    // The number of entries the server should have counted after each switch. EnterGame made the
    // first, so the two rounds expect 2 and 3.
    for (int entries = 2; entries < 4; ++entries) {
        using enum UserEntity::AutoState;
        // The first round leaves while fighting automatically, the second while the player has
        // taken over from such a fight. Both must end in AutoFight.
        world.entities().userEntity()->SetAutoState(entries == 2 ? AutoFight : ManualFromFight);
        lua.TakeCalls();
        server.Tell("switch");
        ASSERT_TRUE(Asked("enter", entries));
        ASSERT_TRUE(StepUntil([] { return MsgHeartbeatManager::GetInstance().isStartPing(); }));
        EXPECT_EQ(State(), EGameStateType::Game);
        const auto calls = lua.TakeCalls();
        EXPECT_THAT(calls, Contains("Game.OnSwitchServer()"));
        EXPECT_THAT(calls, Contains(HasSubstr("CreateUserEntity")));
        EXPECT_EQ(world.entities().userEntity()->autoState(), AutoFight) << "the player fights on";
    }
}

TEST_F(RoadTest, NoEntryForgetsThePlayedCutscenes) {
    EnterGame();
    ClientDataManager& data = ClientDataManager::GetInstance();
    data.SetCinemaData(4);
    // Has a user entity but no record of cutscenes, so the one marked above must stay marked.
    PBProto::PBMsgEnterGameSceneResponse entry;
    entry.mutable_user_entity()->set_entity_id(8);
    login.OnEnterGameSceneResponse(&entry);
    EXPECT_TRUE(data.IsCinemaPlayed(4)) << "a reply without the record says nothing about it";

    // The server must have received the record before the player leaves, or it could not give it
    // back at the next entry.
    ASSERT_TRUE(Asked("memory"));
    login.Return2Login(ReturnReason::Logout);
    EXPECT_FALSE(data.IsCinemaPlayed(4)) << "another role may come";
    ASSERT_TRUE(Reach(EGameStateType::Login));
    EnterGame();
    EXPECT_TRUE(data.IsCinemaPlayed(4)) << "the server keeps it";
}

TEST_F(RoadTest, NobodyStaysInAGameThatHasLostItsServer) {
    // The listener is gone at the end of this line, which leaves a port number where nobody
    // listens.
    const int unused = engine::Listener().Port();
    for (const char* fault : {"refuse login -5", "refuse login -11460", "garble login", ""}) {
        SCOPED_TRACE(fault);
        EnterGame();
        // The reconnection fails at the entry, which makes the client log in once more. That
        // second login then meets the fault of this round.
        server.Tell("refuse enter -6");
        // An empty fault is not accepted as an order. It stands for a server that is gone, so the
        // login is pointed at the unused port.
        if (!server.Tell(fault))
            login.SetLoginIP("127.0.0.1", std::to_string(unused));
        login.OnReConnectServer();
        EXPECT_TRUE(Reach(EGameStateType::Login));
        EXPECT_TRUE(lua.Heard("Game.ReturnLogin()"));
    }
}

TEST_F(RoadTest, EveryFailureHasItsReason) {
    // Faults of the same kind are used up in turn: of "refuse enter -6" and "refuse enter -7" the
    // first leads to another attempt and the second ends it. Without a request the row is about
    // the scene server, which is recognised by the client's log. A report of nullptr means that
    // none is checked.
    const struct {
        const char* what;
        std::vector<const char*> faults;
        // What the server hears again and again while so many seconds pass each time.
        const char* request;
        double patience;
        int times;
        ReturnReason reason;
        int message;
        const char* report;
    } cases[] = {
        {"no answer to a new role",
         {"silence create", "silence create", "silence create", "silence create"},
         "create",
         10,
         4,
         ReturnReason::CreateRoleTimeout,
         80007,
         nullptr},
        {"a broken answer to joining",
         {"garble join"},
         "join",
         0,
         1,
         ReturnReason::NoJoinReply,
         80012,
         "OnAddInGameResponse pb为null"},
        {"joining refused",
         {"refuse join -5"},
         "join",
         0,
         1,
         ReturnReason::JoinRefused,
         -5,
         "OnAddInGameResponse return_code-5"},
        {"no answer to joining",
         {"silence join"},
         "join",
         10,
         1,
         ReturnReason::JoinTimeout,
         80011,
         "OnJoinGame消息超时"},
        {"no scene server",
         {"scene deaf"},
         nullptr,
         8,
         5,
         ReturnReason::ConnectSceneTimeout,
         80013,
         "OnConnectGame超时"},
        {"a scene server that refuses",
         {"scene closed"},
         nullptr,
         0,
         0,
         ReturnReason::ConnectSceneFailed,
         80014,
         "OnConnectedGameServer result=false"},
        {"a broken answer to entering",
         {"garble enter"},
         "enter",
         0,
         1,
         ReturnReason::EnterRefused,
         80015,
         "OnEnterGameSceneResponse pb=null"},
        {"entering refused twice",
         {"refuse enter -6", "refuse enter -7"},
         "enter",
         0,
         2,
         ReturnReason::EnterRefused,
         -7,
         "EnterGame失败 return_code=-7"},
        {"nobody to play", {"empty enter"}, "enter", 0, 1, ReturnReason::NoPlayerEntity, 80016, nullptr},
        {"no answer to entering",
         {"silence enter"},
         "enter",
         10,
         1,
         ReturnReason::EnterTimeout,
         80017,
         "OnEnterGameScene超时"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        // Catches the log of this row alone, so a line from an earlier row cannot satisfy the
        // checks below.
        const engine::LogCapture own;
        // Undoes what a row about the scene server may have left behind.
        server.Tell("scene open");
        LogIn("test");
        ASSERT_TRUE(Reach(EGameStateType::SelectRole));
        lua.TakeCalls();
        reports.failures.clear();
        for (const char* fault : row.faults)
            EXPECT_TRUE(server.Tell(fault)) << fault;
        // The server goes on counting from row to row, so the requests of this row are counted
        // from here.
        const int asked = row.request ? server.Count(row.request) : 0;
        if (row.reason == ReturnReason::CreateRoleTimeout)
            login.OnCreateRole("Eve", 1, 1);
        else
            login.JoinGame(0);
        // A new role is asked for four times, ten seconds apart, before the client gives up, while
        // a join is asked for once. With zero times, as for the closed scene server, nothing is
        // awaited and the failure comes at once.
        for (int time = 1; time <= row.times; ++time) {
            ASSERT_TRUE(row.request ? Asked(row.request, asked + time)
                                    : StepUntil([&] { return own.Contains("Connect GameServer"); }));
            if (row.patience > 0)
                Pass(row.patience);
        }
        ASSERT_TRUE(Reach(EGameStateType::Login));
        EXPECT_TRUE(own.Contains("Return2Login " + std::to_string(static_cast<int>(row.reason))));
        EXPECT_THAT(lua.TakeCalls(),
                    Contains("CallMethodFromCS.ParseMsgCode(" + std::to_string(row.message) + ", {})"));
        if (row.report) {
            EXPECT_EQ(reports.failures.back(), row.report);
        }
    }
}
