#include "ClientFixture.h"
#include "client/core/base/OmbrinGame.h"
#include "client/lua/host/LuaManager.h"
#include "client/resources/startup/ServerManager.h"
#include "engine/files/Preferences.h"

using namespace Ombrin;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class FirstStartTest : public ClientFixture {
protected:
    static void RunScript(const std::string& text) { Voltis::LuaManager::Instance()->LoadLuaContent(text, "=test"); }
    // The milestones by the time at which they were reached: two requests may overtake one another.
    static std::vector<std::string> Milestones(const std::vector<OperatorServices::Event>& events, const char* time) {
        std::vector<std::pair<double, std::string>> reached;
        for (const OperatorServices::Event& event : events) {
            if (event.contains(time))
                reached.emplace_back(engine::ParseNumber(event.at(time)).value_or(-1), event.at("action_id"));
        }
        std::sort(reached.begin(), reached.end());
        std::vector<std::string> names;
        for (const auto& [when, name] : reached)
            names.push_back(name);
        return names;
    }
};

}

TEST_F(FirstStartTest, ScriptsTakeTheClientIntoTheGame) {
    Start();
    ASSERT_TRUE(StepUntilLogged("Alder is in the game"));
    EXPECT_EQ(ClientStateMgr::GetInstance().cur_stateType(), EGameStateType::Game);
    EXPECT_EQ(game.PlayerCount(), 1);
    // Scripts have all functions that the client called.
    EXPECT_FALSE(log.Contains("not exists"));
    EXPECT_THAT(log.Lines(engine::LogLevel::Error), ElementsAre());

    StepUntil([&] { return services.PublisherEvents().size() == 21 && services.PlatformEvents().size() > 20; });
    EXPECT_THAT(Milestones(services.PublisherEvents(), "start_time"),
                ElementsAre("n00001", "n10001", "n10003", "n10010", "n10017", "n10024", "n10025", "n20001", "n30021",
                            "n20008", "n20080", "n20081", "n30001", "n30002", "n30003", "n30004", "n40001", "n40002",
                            "n40003", "n40005", "n40020"));
    const std::vector<std::string> platform = Milestones(services.PlatformEvents(), "_start_time");
    EXPECT_EQ(platform.front(), "newZkSDKOnInitSuc");
    EXPECT_THAT(platform, Contains("newUpdateControllerCheckResEnd"));
    EXPECT_FALSE(log.Contains("token=") || log.Contains("known token"));
    RunScript("print('platform ' .. require('Logic/Client').PlatForm)");
    EXPECT_TRUE(log.Contains("platform 2"));
}

TEST_F(FirstStartTest, TheChosenServerStaysTheOne) {
    Start();
    ASSERT_TRUE(StepUntilLogged("Alder is in the game"));
    EXPECT_EQ(ServerManager::instance().activeGatewayID(), FirstServer);
    RunScript("Voltis.LuaHelper.GetLoginManager():SelectServer('2', 'The Cliffs', '')");
    EXPECT_EQ(ServerManager::instance().activeGatewayID(), SecondServer);
    EXPECT_EQ(ServerManager::instance().serverName, "The Cliffs") << "as the login calls it";
    EXPECT_EQ(engine::Preferences::Text("Qf.Xj.SERVERID"), "2") << "also for the next start";
}

TEST_F(FirstStartTest, OneLoginServerMayServeTheWholeList) {
    const std::string list = folder / "startup/serverlist/server_list.xml",
                      address = " login_url=\"127.0.0.1:" + std::to_string(game.Port()) + "\"";
    const std::string servers = engine::ReplaceAll(engine::ReadFile(list).value_or(""), address, "");
    engine::ReplaceFile(list, engine::ReplaceAll(servers, "<svr_list", "<svr_list" + address));
    Start();
    EXPECT_TRUE(StepUntilLogged("Alder is in the game"));
}

TEST_F(FirstStartTest, ARefusedEntryThatSucceedsInTheEndIsLeftAlone) {
    game.Tell("refuse enter -6");
    Start();
    ASSERT_TRUE(StepUntilLogged("Alder is in the game"));
    const int logins = game.Count("login");
    for (int frame = 0; frame < 100; ++frame)
        engine::Frame::Step(0.1);
    EXPECT_EQ(ClientStateMgr::GetInstance().cur_stateType(), EGameStateType::Game);
    EXPECT_EQ(game.Count("login"), logins);
}

TEST_F(FirstStartTest, NoListenerDisturbsAnother) {
    Start();
    ASSERT_TRUE(StepUntilLogged("Alder is in the game"));
    RunScript("local Events = require 'Logic/Events'\n"
              "for _, add in ipairs {function(f) UpdateBeat:Add(f) end, function(f) Events.On('now', f) end} do\n"
              "  add(function() error(setmetatable({}, {__tostring = function() error 'no text' end})) end)\n"
              "  local isTold = false\n"
              "  add(function() isTold = isTold or print 'told all the same' or true end)\n"
              "end Events.Push 'now'\n"
              "for i = 1, 2 do coroutine.start(function()\n"
              "  print('answer ' .. i .. ': ' .. Network.Ask('RoleRandomName', {male_num = 1}).male_name[1]) end) end");
    EXPECT_TRUE(StepUntil([this] { return log.Contains("answer 1: Alder") && log.Contains("answer 2: Alder"); }));
    const std::vector<std::string> lines = log.Lines(engine::LogLevel::Info);
    EXPECT_EQ(std::ranges::count(lines, "told all the same"), 2);
    EXPECT_TRUE(log.Contains("a table\nstack traceback:"));
}

TEST_F(FirstStartTest, RunsTheNewestScripts) {
    release.Write(folder / "packaged/DataAndroid");
    ReplaceScript("Logic/Game.lua", "Debugger.Log 'newer than what came with the application'");
    updates.Publish(release, ResourceVersion + 1);
    Run();
    EXPECT_TRUE(StepUntilLogged("newer than what came with the application"));
}

TEST_F(FirstStartTest, WhoIsRefusedTriesAgain) {
    SetSdk(R"("checksToken": true, "account": {"userId": "7", "userName": "Ann", "token": "forged"})");
    game.Tell("refuse login -5");
    Start();
    ASSERT_TRUE(StepUntilLogged("The channel's login failed: the server does not know the token"));
    EXPECT_EQ(game.Count("login"), 0);
    SetSdk(R"("account": {"userId": "7", "userName": "Ann", "token": "known token"})");
    ASSERT_TRUE(StepUntilLogged("The server refuses: -5."));
    EXPECT_TRUE(StepTo(EGameStateType::Game));
}

TEST_F(FirstStartTest, WithoutAChannelTheGamesOwnAccountsLogIn) {
    LeaveChannel();
    Start();
    EXPECT_TRUE(StepTo(EGameStateType::Game));
    EXPECT_TRUE(log.Contains("Login account-traveller"));
}

TEST_F(FirstStartTest, WhoLosesTheConnectionComesBackWithTheSameRole) {
    Start();
    ASSERT_TRUE(StepUntilLogged("Alder is in the game"));
    game.Tell("kick -16110");
    ASSERT_TRUE(StepUntilLogged("The connection is lost"));
    EXPECT_TRUE(StepUntil([this] { return game.Count("enter") == 2; }));
    EXPECT_TRUE(StepTo(EGameStateType::Game));
    EXPECT_EQ(game.PlayerCount(), 1);
    EXPECT_THAT(log.Lines(engine::LogLevel::Error), ElementsAre());
}

TEST_F(FirstStartTest, ABrokenScriptDoesNotStopTheStart) {
    EXPECT_FALSE(ReplaceScript("Logic/Messages.lua", "return {\n    1 = 2\n}"));
    Start();
    EXPECT_TRUE(StepTo(EGameStateType::Login));
    EXPECT_TRUE(log.Contains("Logic/Messages:2: '}' expected (to close '{' at line 1) near '='\nstack traceback:"));
}

TEST_F(FirstStartTest, AFailingScriptIsLoggedAndTheFrameGoesOn) {
    Start();
    ASSERT_TRUE(StepTo(EGameStateType::Login));
    const std::pair<const char*, const char*> seams[] = {
        {"UpdateBeat:Add(function() error 'a beat' end)", "seam:1: a beat"},
        {"setmetatable(LateUpdateBeat, {__call = function() error 'a whole beat' end})", "seam:1: a whole beat"},
        {"Game.CheckRunningService = function() error 'a callback' end", "seam:1: a callback"},
        {"Voltis.LuaHelper.GetNetManager():Vp_TimerIn(0, function() error 'a timer' end)", "seam:1: a timer"},
        {"coroutine.start(function() coroutine.step(2) error 'a coroutine' end)", "seam:1: a coroutine"},
        {"coroutine.start(function() coroutine.step() Voltis.Util.md5file('/none') end)", "seam:1: md5file() fail"},
        {"coroutine.start(function() coroutine.step() Voltis.Util.md5({}) end)",
         "seam:1: invalid arguments to method: Voltis.Util.md5"},
    };
    for (const auto& [script, error] : seams) {
        Voltis::LuaManager::Instance()->LoadLuaContent(script, "=seam");
        for (int frame = 0; frame < 4; ++frame)
            engine::Frame::Step(0.002);
        OmbrinGame::Instance()->AndroidCheckServiceRuning();
        const std::vector<std::string> errors = log.Lines(engine::LogLevel::Error);
        EXPECT_THAT(errors, Contains(AllOf(HasSubstr(error), HasSubstr("\nstack traceback:\n\t"))));
    }
    Voltis::LuaManager::Instance()->LoadLuaContent("FixedUpdateBeat:Add(function() Debugger.Log 'still here' end)",
                                                   "=t");
    EXPECT_TRUE(StepUntilLogged("still here"));
}

TEST_F(FirstStartTest, StandsAtTheLoginWithoutScripts) {
    std::erase_if(release.packages, [](const auto& package) { return package.first.starts_with("jit_"); });
    Start();
    EXPECT_TRUE(StepTo(EGameStateType::Login));
    EXPECT_TRUE(log.Contains("root.bundle - Exists = False"));
    EXPECT_TRUE(log.Contains("no script 'Logic/Game'"));
}
