#include "client/platform/sdk/SDKInterfaceDefault.h"
#include "tests/support/login/LoginFixture.h"

using namespace Ombrin;
using testing::ElementsAre;

namespace {

struct HeardSdk : SDKInterfaceDefault {
    // Answers within the call itself, with whatever the test has last put into user.
    void Login() override { OnLoginSuc(user); }
    // A report reads, for example, "4: 7 Eve 59 money 55 vip 3 " for a role with the id 7. The
    // space at the end is there even without an event name.
    void SubmitGameData(const ZkExtraGameData& data) override {
        reports.push_back(engine::Format("{0}: {1} {2} {3} money {4} vip {5} {6}", data.dataType, data.roleID,
                                         data.roleName, data.roleLevel, data.moneyNum, data.vip, data.eventName));
    }

    ZkLoginResult user{.isSuc = true, .userID = "u1", .username = "ann", .token = "t1"};
    std::vector<std::string> reports;
};

class SdkTest : public LoginFixture {
protected:
    SdkTest() {
        OwnChannel().set_xjuser(false);
        OwnChannel().set_opensdkup(true);
        lua.Run(
            "CallMethodFromCS = {GetYuanBao = function() return 55 end, GetUserVipLevel = function() return 3 end}");
    }
    // The SDK login must come first, since LogIn is given no name of its own. This account starts
    // without a role, so one has to be created on the way.
    void PlayAs(const char* roleName) {
        login.LoginSDKEntrance();
        LogIn("");
        ASSERT_TRUE(Reach(EGameStateType::CreateRole));
        login.OnCreateRole(roleName, 1, 1);
        ASSERT_TRUE(Reach(EGameStateType::Game));
    }

    HeardSdk& sdk = SdkServices::Install(std::make_unique<HeardSdk>());
};

}

TEST_F(SdkTest, ReportsWhatBecomesOfTheRole) {
    PlayAs("Eve");
    // A failed ASSERT in PlayAs leaves just that method, and the test runs on. There may then be
    // no current role.
    const std::string role = login.currentRole ? std::to_string(login.currentRole->role_id()) + " Eve " : "";
    // The second report has money 100, not the 55 of the script, and neither has the script's VIP
    // level.
    EXPECT_THAT(std::exchange(sdk.reports, {}),
                ElementsAre("2: " + role + "1 money 55 vip 0 ", "3: " + role + "1 money 100 vip 0 "));
    login.UpdateRoleLevel(59);
    login.UpdateRoleLevel(60);
    login.SDKInfoUpData({.dataType = 10, .name = "a milestone"});
    login.Return2Login(ReturnReason::ExitGame);
    // Level 60 has an event and level 59 has none. The name "a milestone" turns up in no report,
    // and the last report is back at level 1.
    EXPECT_THAT(sdk.reports,
                ElementsAre("4: " + role + "59 money 55 vip 3 ", "4: " + role + "60 money 55 vip 3 ",
                            "6: " + role + "60 money 55 vip 3 level_60", "5: " + role + "1 money 55 vip 3 "));
}

TEST_F(SdkTest, AFailingScriptKeepsNothingFromBeingTold) {
    // Each of these functions raises an error. The two reports on creating and entering must still
    // be made, and the scripts must still hear of the refused login.
    lua.Run("local function fail() error 'broken' end\n"
            "CallMethodFromCS = {GetYuanBao = fail, GetUserBangPaiName = fail, PushClientEvent = fail}");
    PlayAs("Eve");
    EXPECT_EQ(sdk.reports.size(), 2u);
    login.OnLogout();
    ASSERT_TRUE(Reach(EGameStateType::Login));
    lua.TakeCalls();
    server.Tell("refuse login -9");
    LogIn("");
    ASSERT_TRUE(Asked("login", 2));
    // The calls are gathered across attempts, because each attempt empties the record.
    std::vector<std::string> calls;
    EXPECT_TRUE(StepUntil([&] {
        std::ranges::move(lua.TakeCalls(), std::back_inserter(calls));
        return testing::Value(calls, testing::Contains("CallMethodFromCS.LoginFail()"));
    }));
}

TEST_F(SdkTest, ReportsWhoComesBackOnALaterDay) {
    constexpr std::int64_t Day = 86'400'000;
    engine::Clock::SetUnixMilliseconds(1'700'000'000'000);
    PlayAs("Eve");
    // Returning on the day of creation is not reported, on the next day it is, and on the day
    // after that it is not. The clock moves on by one day at the end of each round.
    for (const int expected : {0, 1, 0}) {
        sdk.reports.clear();
        login.OnLogout();
        ASSERT_TRUE(Reach(EGameStateType::Login));
        login.LoginSDKEntrance();
        LogIn("");
        ASSERT_TRUE(Reach(EGameStateType::SelectRole));
        login.JoinGame(0);
        ASSERT_TRUE(Reach(EGameStateType::Game));
        EXPECT_EQ(std::ranges::count_if(sdk.reports, [](auto& report) { return report.ends_with("next_day_login"); }),
                  expected);
        engine::Clock::SetUnixMilliseconds(engine::Clock::UnixMilliseconds() + Day);
    }
}

TEST_F(SdkTest, AnotherUserStartsAfresh) {
    login.LoginSDKEntrance();
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.OnLoginSucSDK({\"u1\", \"\", \"ann\", \"\", \"t1\"})",
                                             "CallMethodFromCS.PushClientEvent(2018, true, 0, {true, \"ann\"})"));
    // A success that is marked as a switch leads back to the login instead of replacing the
    // account at once.
    sdk.user.isSwitchAccount = true;
    sdk.user.username = "bob";
    sdk.Login();
    EXPECT_TRUE(log.Contains("Return2Login 1"));
    EXPECT_EQ(login.m_UserAccount, "ann") << "the other one has yet to log in";
    lua.TakeCalls();
    sdk.OnLogout();
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.SetSDKLoginState(0)", "Game.ReturnLogin()"));
}

TEST_F(SdkTest, ScriptsMayLeadTheLogin) {
    // Here the SDK's answer goes to the scripts as OnLoginSuc, and the client sends no login until
    // they call SDKLoginFinished.
    login.Lua_SDKStartLogin();
    sdk.OnSwitchLogout();
    sdk.OnLogout();
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre("CallMethodFromCS.OnLoginSuc({true, false, \"u1\", \"\", \"ann\", \"\", \"t1\"})",
                            "CallMethodFromCS.OnSwitchLogout()", "CallMethodFromCS.SetSDKLoginState(0)"));

    TestPeer peer;
    login.SetLoginIP("127.0.0.1", std::to_string(peer.Port()));
    // The token t2 given here differs from the t1 of the SDK, so the request shows which of them
    // is used.
    login.SDKLoginFinished("ann", "t2", "1.5", "1700000000");
    peer.Accept();
    ASSERT_TRUE(StepUntil([] { return NetManager::GetInstance().SendCount() > 0; }));
    const auto request = Decode<PBProto::PBMsgLoginDataRequest>(peer.ReceiveRequest().second);
    ASSERT_TRUE(request);
    EXPECT_EQ(request->user_name(), "ann");
    EXPECT_EQ(request->password(), "") << "the channel has it";
    EXPECT_EQ(request->channel_id(), "shop");
    EXPECT_EQ(request->other_login_time(), 1'700'000'000);
    EXPECT_EQ(request->other_token(), "t1") << "the SDK's own answer counts";
}
