#include "ClientFixture.h"
#include "NotedNeighbours.h"
#include "client/app/AppFacade.h"
#include "client/app/ManagerList.h"
#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/framework/ManagerName.h"
#include "client/lua/framework/NetworkManager.h"
#include "client/platform/reports/CrashReporter.h"
#include "client/platform/services/ChargeManager.h"
#include "client/platform/services/CustomerService.h"
#include "client/platform/xiao7/SDKInterfaceXiao7.h"
#include "client/resources/partial/MiniClientManager.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/object/ObjectWorld.h"
#include "engine/ui/Text.h"

using namespace Ombrin;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

// Logs each call of the client. Nobody logs in, so the client stays where the start has brought it.
constexpr const char* NotingScript = R"(
    function Game.OnInitOK() end
    for name, module in pairs {Game = Game, CallMethodFromCS = CallMethodFromCS} do
        for key, call in pairs(module) do
            if type(call) == 'function' then
                module[key] = function(...)
                    local texts = {...}
                    for i = 1, #texts do texts[i] = tostring(texts[i]) end
                    Debugger.Log(name .. '.' .. key .. '(' .. table.concat(texts, ', ') .. ')')
                    return call(...)
                end
            end
        end
    end
)";

class StartUpTest : public ClientFixture {
protected:
    StartUpTest() {
        TakeDiary();
        engine::Device::SetKeepsAwake(false);
        ReplaceScript("Logic/Game.lua",
                      engine::ReadFile(Content + "/scripts/Logic/Game.lua").value_or("") + NotingScript);
        InstallNeighbours();
        Install(platform);
        Install(world);
        Install(panels);
        Install(interface);
        Install(loading);
        Install(entities);
        Install(characters);
    }

    template <class T>
    static void Install(T*& noted) {
        noted = &T::Install(std::make_unique<T>());
    }
    void SetChannel(const std::string& values) {
        for (const std::string record : {"/packaged/ad_id.xml", "/startup/ad_id.xml"}) {
            const std::string text = engine::ReadFile(folder.Path() + record).value_or("");
            engine::ReplaceFile(folder.Path() + record,
                                engine::ReplaceAll(text, "</ADIDConfig>", values + "</ADIDConfig>"));
        }
    }
    // As far as the login state and the last milestone.
    bool Starts() {
        Publish();
        Begin();
        return StepUntil([] { return !s_diary.empty() && s_diary.back() == "n30004"; });
    }
    // Since the last time.
    std::vector<std::string> TakeCalls() {
        std::vector<std::string> calls = log.Lines(engine::LogLevel::Info);
        std::erase_if(calls, [](const std::string& line) {
            return !line.starts_with("Game.") && !line.starts_with("CallMethodFromCS.");
        });
        calls.erase(calls.begin(), calls.begin() + static_cast<std::ptrdiff_t>(m_taken));
        m_taken += calls.size();
        return calls;
    }
    // Without what each frame notes.
    static Diary Noted() {
        Diary noted = TakeDiary();
        std::erase_if(noted, [](const std::string& line) { return line.ends_with("step"); });
        return noted;
    }

    NotedPlatform* platform;
    NotedWorld* world;
    NotedPanels* panels;
    NotedInterface* interface;
    NotedLoading* loading;
    NotedEntities* entities;
    NotedCharacters* characters;

private:
    std::size_t m_taken = 0;
};

}

TEST_F(StartUpTest, WalksFromLaunchToLogin) {
    ASSERT_TRUE(Starts());
    EXPECT_THAT(Noted(),
                ElementsAre("n00001", "n10001", "_01_启动游戏", "n20080", "preload jn_zs_chuangjue_01",
                            "preload jn_zs_chuangjue_02", "entity messages", "fight messages", "props messages",
                            "fly messages", "open BubblePanel", "open OperationActivityPanel", "open MainWindowPanel",
                            "open MainInterfacePanel", "open HeadPanel", "camera Normal", "n20081", "n30001", "n30002",
                            "n30003", "open ScreenFxPanel", "open MsgCodePanel", "open LoginPanel", "preload hit",
                            "preload slash", "preload slash-back", "_03_进入登录状态", "n30004"));
    EXPECT_THAT(TakeCalls(),
                ElementsAre("Game.SetPlatForm(2)", "Game.SetPlatFormDefine(Mobile)",
                            "CallMethodFromCS.OnAppropriateIconGotten()", "Game.SetClientCodeVersion(14)",
                            "Game.UseNewToLua(true)", StartsWith("Game.SetVersion(10000, 10000001, sample, "),
                            "Game.SetHideCustomerBtn(false)", "Game.SetSuperVIPOpen(true)",
                            "Game.SetUpdateVersion(10000001)", StartsWith("Game.SetAdIdString(<ADIDConfig>"),
                            "Game.EnableCGCallBack()", "Game.SetYoumiVoiceSwitch(true)", "Game.SetGameBanhaoInfo()",
                            "Game.EnableCheckServiceRunning()", "Game.OnInitOK()", "CallMethodFromCS.IsXjUser(false)",
                            "Game.CheckRunningService()", "CallMethodFromCS.OnMiniClientInit(0)",
                            "CallMethodFromCS.GetGameModuleOptimize()"));
    EXPECT_EQ(ClientStateMgr::GetInstance().cur_stateType(), EGameStateType::Login);
    EXPECT_EQ(loading->progress.front(), 0);
    EXPECT_EQ(loading->progress.back(), 1);
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 30);
    EXPECT_TRUE(engine::Device::KeepsAwake());
    ASSERT_EQ(ManagerList::Get().size(), 14u);
    EXPECT_EQ(ManagerList::Get().back().Get(), &MiniClientManager::GetInstance());
}

TEST_F(StartUpTest, ShowsTheScriptsProgressWhereASceneWantsIt) {
    engine::Object::Create("GlobalGenerator");
    Begin();
    engine::Frame::Step(0.02);
    AppFacade::Instance().SendMessageCommand(NotiConst::UPDATE_DOWNLOAD, "3 of 7");
    AppFacade::Instance().SendMessageCommand(NotiConst::UPDATE_MESSAGE, "loading");
    EXPECT_EQ(engine::Object::FindComponent<engine::Text>()->GetText(), "3 of 7\nloading\n");
}

TEST_F(StartUpTest, LoadsAllConfigurationsFirstWhereTheDeviceWantsIt) {
    characters->adapter.preloadXml = characters->adapter.preloadSheet = true;
    SetChannel("<GameInitLog>true</GameInitLog>");
    ASSERT_TRUE(Starts());
    // The update had its own progress before. There are no shaders here; the configurations add 0.3, the sheets as
    // much, the managers the rest.
    const std::vector<float>& all = loading->progress;
    const std::vector<float> seen(std::find(all.rbegin(), all.rend(), 0.3f).base() - 1, all.end());
    for (const float expected : {0.3f, 0.6f, 0.621f, 0.643f, 0.664f, 0.686f, 1.0f})
        EXPECT_THAT(seen, testing::Contains(testing::FloatNear(expected, 1e-3f))) << expected;
    EXPECT_TRUE(std::is_sorted(seen.begin(), seen.end()));
    EXPECT_GE(engine::Clock::Time(), 4 * 0.2) << "the channel wants a log of the stages, with pauses";
}

TEST_F(StartUpTest, TheProjectSettlesWhatThePublisherDecides) {
    for (const std::string& value :
         {ChargeManager::NotifySignature.Get(), ChargeManager::QQPC_AppId.Get(), CustomerService::s_udeskUrl.Get(),
          CustomerService::s_customerKey.Get(), CrashSettings::s_applicationId.Get(),
          SDKInterfaceXiao7::s_agreementPage.Get(), SDKInterfaceXiao7::s_privacyPage.Get()})
        EXPECT_FALSE(value.empty());
}

TEST_F(StartUpTest, PlaysThePackagedFilms) {
    for (const std::string film : {"xj_start.mp4", "xj_cg.mp4"})
        engine::ReplaceFile(folder / "packaged/" + film, "film");
    ASSERT_TRUE(Starts());
    const auto films = [] {
        Diary played = TakeDiary();
        std::erase_if(played, [](const std::string& line) { return !line.starts_with("film"); });
        return played;
    };
    EXPECT_THAT(films(), ElementsAre("film xj_start.mp4", "film xj_cg.mp4 with interface"));
    engine::DeleteFile(folder / "packaged/xj_start.mp4");
    OmbrinGame::Instance()->StartGame();
    EXPECT_THAT(films(), ElementsAre("film xj_cg.mp4 with interface"));
}

TEST_F(StartUpTest, WhatFailsDoesNotStopTheStart) {
    struct DarkScreen : NotedLoading {
        void InitLoadingPanel() override { throw std::runtime_error("no screen"); }
    };
    struct NoShadows : NotedCharacters {
        void ShowShadows(bool) override { throw std::runtime_error("no shadows"); }
        void SetFxLevel(int) override { throw std::runtime_error("no effects"); }
    };
    LoadingServices::Install(std::make_unique<DarkScreen>());
    CharacterServices::Install(std::make_unique<NoShadows>());
    ReplaceScript("Logic/Game.lua", "Game = {OnInitOK = function() error 'no init' end}\n"
                                    "CallMethodFromCS = {GetGameModuleOptimize = function() error 'no switches' end}");
    ASSERT_TRUE(Starts());
    EXPECT_TRUE(OmbrinGame::s_IsLuaReady);
    for (const char* missing : {"no screen", "no shadows", "no effects", "no init", "no switches"})
        EXPECT_TRUE(log.Contains(missing)) << missing;
}

TEST_F(StartUpTest, AFrameOfTheGameHasItsOrder) {
    struct Stepped : SingleManager {
        void OnInit() override {}
        void DoUpdate(float) override {
            Note("manager step");
            Common::ClientEvent::ClientEventManager::RaiseOnceLater(1);
            throw std::runtime_error("broken");
        }
    };
    struct Registered : Singleton<Registered> {
        void OnUpdate(float) override { Note("base manager step"); }
    };
    ASSERT_TRUE(Starts());
    Stepped stepped;
    ManagerList::Get().emplace_back(stepped);
    Registered::GetInstance();
    Common::ClientEvent::ClientEventManager::GetInstance().RegisterEvent(
        1, engine::Bind(&stepped, [](const auto&) { Note("event"); }));
    TakeDiary();
    engine::Frame::Step(0.02);
    EXPECT_THAT(TakeDiary(), ElementsAre("notice step", "manager step", "event", "entities step", "base manager step",
                                         "effects step"));
    EXPECT_TRUE(log.Contains("Stepped: broken"));
}

TEST_F(StartUpTest, FocusAndQuitReachWhoeverCares) {
    ASSERT_TRUE(Starts());
    TakeDiary();
    TakeCalls();
    engine::ObjectWorld::TellFocus(false);
    EXPECT_TRUE(OmbrinGame::is_background);
    EXPECT_THAT(TakeDiary(), ElementsAre("notices cleared", "notices registered"));
    engine::ObjectWorld::TellFocus(true);
    EXPECT_FALSE(OmbrinGame::is_background);
    EXPECT_THAT(TakeDiary(), ElementsAre("notices cleared"));
    EXPECT_THAT(TakeCalls(), ElementsAre(StartsWith("CallMethodFromCS.PushClientEvent(2999, true, 0, "),
                                         "Game.CheckRunningService()",
                                         StartsWith("CallMethodFromCS.PushClientEvent(2999, true, 0, ")));

    engine::Input::Feed(engine::KeyChange{engine::Key::Escape});
    EXPECT_TRUE(StepUntilLogged("CallMethodFromCS.OnQuitGame()"));
    TakeCalls();
    entities->user = UserFacts{.roleId = 5};
    OmbrinGame::Instance()->OnQuitGame();
    EXPECT_THAT(TakeCalls(), testing::Not(testing::Contains("CallMethodFromCS.OnQuitGame()")));

    TakeCalls();
    engine::ObjectWorld::TellQuit();
    EXPECT_FALSE(OmbrinGame::is_playing);
    EXPECT_THAT(TakeCalls(), ElementsAre("Game.OnApplicationQuit()"));
}

TEST_F(StartUpTest, SocketMessagesReachTheScriptsWhereSomebodyWantsThem) {
    ReplaceScript("Net/Network.lua", "Network = {OnSocket = function(id, bytes) Debugger.Log(id .. ' ' .. bytes) end}");
    ASSERT_TRUE(Starts());
    AppFacade::Instance().RegisterCommand<SocketCommand>(NotiConst::DISPATCH_MESSAGE);
    AppFacade::Instance().AddManager<Voltis::NetworkManager>(Voltis::ManagerName::Network);
    Voltis::NetworkManager::AddEvent(7, std::make_shared<Voltis::ByteBuffer>("hello"));
    engine::Frame::Step(0.02);
    EXPECT_TRUE(log.Contains("7 hello"));
}

TEST_F(StartUpTest, ASceneThatIsReadyTooLateOpensNothing) {
    ASSERT_TRUE(Starts());
    for (const auto state : {EGameStateType::CreateRole, EGameStateType::SelectRole, EGameStateType::Game})
        ClientStateMgr::GetInstance().EnterState(state);
    TakeDiary();
    engine::Frame::Step(0.02);
    EXPECT_THAT(Noted(), testing::IsEmpty());
}

TEST_F(StartUpTest, EachStateBringsItsPanels) {
    ASSERT_TRUE(Starts());
    const struct {
        EGameStateType state;
        Diary expected;
    } cases[] = {
        {EGameStateType::CreateRole,
         {"close LoginPanel", "open ScreenEffectPanel", "scene 999", "open CreatePlayerPanel",
          "preload jn_zs_chuangjue_01", "preload jn_zs_chuangjue_02"}},
        {EGameStateType::SelectRole,
         {"close CreatePlayerPanel", "open SelectPlayerPanel", "_08_进入创角选角状态", "_09_进入选角状态", "scene 999",
          "open SelectPlayerPanel", "_08_进入创角选角状态", "_09_进入选角状态"}},
        {EGameStateType::Game,
         {"close SelectPlayerPanel", "open HeadNamePanel", "open ScreenFxPanel", "open MsgCodePanel",
          "open ScreenEffectPanel"}},
        {EGameStateType::Login, {"open ScreenFxPanel", "open MsgCodePanel", "open LoginPanel", "_03_进入登录状态"}},
    };
    for (const auto& [state, expected] : cases) {
        TakeDiary();
        EXPECT_TRUE(ClientStateMgr::GetInstance().EnterState(state));
        engine::Frame::Step(0.02);
        EXPECT_EQ(Noted(), expected);
    }
}
