#include "NotedNeighbours.h"
#include "client/app/AppFacade.h"
#include "client/app/ManagerList.h"
#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/resources/partial/MiniClientManager.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/input/Input.h"
#include "engine/object/ObjectWorld.h"
#include "engine/ui/Text.h"
#include "schema/codec/Codec.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/preload.pb.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tools/config/PackWriter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using testing::ElementsAre;

namespace {

class StartUpTest : public testing::Test {
protected:
    StartUpTest() {
        TakeDiary();
        OmbrinGame::is_playing = true;
        engine::Device::SetKeepsAwake(false);
        OmbrinGame::s_SDKInitialized = OmbrinGame::s_IsLuaReady = false;
        engine::Object::Create("GameManager");
        resources.configFolder = m_folder.Path();
        WritePacks();
    }
    ~StartUpTest() override { engine::EndServices(); }

    template <class T>
    static T& Install() {
        return T::Install(std::make_unique<T>());
    }
    void WritePacks() {
        using namespace Common::Config;
        CfgPreloadSheetConfig sheets;
        auto& listed = *sheets.add_sheet_info();
        listed.set_sheet_id(3);
        listed.set_sheet_type("Ombrin.Common.Config.CfgSceneSheet");
        sheets.add_sheet_info();
        const auto config = [](const char* name, const google::protobuf::Message& record) {
            return Tools::NamedConfig{name, record.GetDescriptor()->full_name(), Encode(record)};
        };
        engine::ReplaceFile(
            m_folder / "xml_config.dat",
            Tools::WriteXmlPack("xml_config.dat", {config("preload_sheet_cfg", sheets),
                                                   config("client_setting", CfgClientSettingConfig())}));
        engine::ReplaceFile(m_folder / "sheet_config.dat", Tools::WriteSheetPack({"sheet_config.dat", {}, {}}));
    }
    // Steps until the client is in the state, or for long enough to say that it never will.
    static bool StepTo(EGameStateType state) {
        for (int frame = 0; frame < 100; ++frame) {
            if (ClientStateMgr::GetInstance().cur_stateType() == state)
                return true;
            engine::Frame::Step(0.02);
        }
        return false;
    }

    ScratchFolder m_folder;
    NotedSdk& sdk = Install<NotedSdk>();
    NotedPlatform& platform = Install<NotedPlatform>();
    NotedServers& servers = Install<NotedServers>();
    NotedResources& resources = Install<NotedResources>();
    NotedWorld& world = Install<NotedWorld>();
    NotedPanels& panels = Install<NotedPanels>();
    NotedInterface& interface = Install<NotedInterface>();
    NotedLoading& loading = Install<NotedLoading>();
    NotedEntities& entities = Install<NotedEntities>();
    NotedCharacters& characters = Install<NotedCharacters>();
    NotedNetwork& network = Install<NotedNetwork>();
    NotedLua& scripts = Install<NotedLua>();
    LuaCallRecorder lua;
};

}

TEST_F(StartUpTest, WalksFromLaunchToLogin) {
    AppFacade::Instance().StartUp();
    AppFacade::Instance().StartUp();
    ASSERT_TRUE(StepTo(EGameStateType::Login));
    const Diary walked = TakeDiary();
    EXPECT_THAT(walked,
                ElementsAre("n10001", "SDK starts", "channel configuration", "_01_启动游戏", "service configuration",
                            "update", "n20080", "resources", "login messages", "entity messages", "fight messages",
                            "heartbeat messages", "props messages", "fly messages", "open BubblePanel",
                            "open OperationActivityPanel", "open MainWindowPanel", "open MainInterfacePanel",
                            "open HeadPanel", "camera Normal", "n20081", "n30001", "scripts start", "n30002",
                            "require Logic/Game", "corrections", "n30003", "open ScreenFxPanel", "open MsgCodePanel",
                            "open LoginPanel", "_03_进入登录状态", "n30004"));
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre("Game.SetPlatForm(0)", "Game.SetPlatFormDefine(\"Mobile\")",
                            "CallMethodFromCS.OnAppropriateIconGotten(\"\")", "Game.SetClientCodeVersion(14)",
                            "Game.UseNewToLua(true)", "Game.SetVersion(7, 8, \"shop\", \"\")",
                            "Game.SetHideCustomerBtn(false)", "Game.SetSuperVIPOpen(false)", "Game.SetUpdateVersion(0)",
                            "Game.SetAdIdString(\"\")", "Game.EnableCGCallBack()", "Game.SetYoumiVoiceSwitch(true)",
                            "Game.SetGameBanhaoInfo(\"\")", "Game.EnableCheckServiceRunning()",
                            "Game.SetChannelInfoUrl(\"http://info\")",
                            "CallMethodFromCS.SetServerLimit(\"a\", 1, 2, 3, 4)", "Game.OnInitOK()",
                            "CallMethodFromCS.IsXjUser(false)", "Game.CheckRunningService()",
                            "CallMethodFromCS.OnMiniClientInit(0)", "CallMethodFromCS.GetGameModuleOptimize()"));
    EXPECT_EQ(loading.progress.front(), 0);
    EXPECT_EQ(loading.progress.back(), 1);
    EXPECT_TRUE(std::is_sorted(loading.progress.begin(), loading.progress.end()));
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 30);
    EXPECT_TRUE(engine::Device::KeepsAwake());
    ASSERT_EQ(ManagerList::Get().size(), 15u);
    EXPECT_EQ(ManagerList::Get().back().Get(), &MiniClientManager::GetInstance());
}

TEST_F(StartUpTest, ShowsTheScriptsProgressWhereASceneWantsIt) {
    engine::Object::Create("GlobalGenerator");
    AppFacade::Instance().StartUp();
    AppFacade::Instance().SendMessageCommand(NotiConst::UPDATE_DOWNLOAD, "3 of 7");
    AppFacade::Instance().SendMessageCommand(NotiConst::UPDATE_MESSAGE, "loading");
    EXPECT_EQ(engine::Object::FindComponent<engine::Text>()->GetText(), "3 of 7\nloading\n");
}

TEST_F(StartUpTest, LoadsAllConfigurationsFirstWhereTheDeviceWantsIt) {
    characters.adapter.preloadXml = characters.adapter.preloadSheet = true;
    AppFacade::Instance().StartUp();
    ASSERT_TRUE(StepTo(EGameStateType::Login));
    // The shaders are there from the start; each configuration adds half of 0.3, the sheets 0.3, the managers the rest.
    const std::vector<float>& seen = loading.progress;
    for (const float expected : {0.3f, 0.45f, 0.6f, 0.9f, 0.92f, 0.94f, 0.96f, 0.98f, 1.0f})
        EXPECT_THAT(seen, testing::Contains(testing::FloatNear(expected, 1e-3f))) << expected;
    EXPECT_TRUE(std::is_sorted(seen.begin(), seen.end()));
}

TEST_F(StartUpTest, PausesBeforeEachStageWhereTheChannelWantsALogOfThem) {
    servers.channel.GameInitLog = true;
    AppFacade::Instance().StartUp();
    ASSERT_TRUE(StepTo(EGameStateType::Login));
    EXPECT_GE(engine::Clock::Time(), 4 * 0.2);
}

TEST_F(StartUpTest, StaysInTheLaunchStateWithoutItsServers) {
    servers.serviceError = 3;
    AppFacade::Instance().StartUp();
    EXPECT_FALSE(StepTo(EGameStateType::Login));
    EXPECT_EQ(ClientStateMgr::GetInstance().cur_stateType(), EGameStateType::Launch);
    EXPECT_EQ(s_diary.back(), "service configuration");
}

TEST_F(StartUpTest, PlaysThePackagedFilms) {
    const struct {
        std::set<std::string> packaged;
        bool notPlayMp4;
        Diary films;
    } cases[] = {
        {{"xj_start.mp4", "xj_cg.mp4"}, false, {"film xj_start.mp4", "film xj_cg.mp4 with interface"}},
        {{"xj_start.mp4", "xj_cg.mp4"}, true, {"film xj_cg.mp4 with interface"}},
        {{}, false, {}},
    };
    // The start ends after the films.
    servers.serviceError = 1;
    AppFacade::Instance().StartUp();
    StepTo(EGameStateType::Login);
    for (const auto& [packaged, notPlayMp4, films] : cases) {
        resources.packaged = packaged;
        servers.channel.NotPlayMp4 = notPlayMp4;
        TakeDiary();
        OmbrinGame::Instance()->StartGame();
        for (int frame = 0; frame < 4; ++frame)
            engine::Frame::Step(0.02);
        Diary played = TakeDiary();
        std::erase_if(played, [](const std::string& line) { return !line.starts_with("film"); });
        EXPECT_EQ(played, films);
    }
}

TEST_F(StartUpTest, AFailingScriptDoesNotStopTheStart) {
    lua.Run("Game = {OnInitOK = function() error('broken') end, SetVersion = function() error('broken') end}");
    lua.Run("CallMethodFromCS = {GetGameModuleOptimize = function() error('broken') end}");
    AppFacade::Instance().StartUp();
    EXPECT_TRUE(StepTo(EGameStateType::Login));
    EXPECT_TRUE(OmbrinGame::s_IsLuaReady);
    EXPECT_EQ(s_diary.back(), "n30004");
}

TEST_F(StartUpTest, AFailingNeighbourDoesNotStopTheStart) {
    struct DarkScreen : NotedLoading {
        void InitLoadingPanel() override { throw std::runtime_error("no screen"); }
    };
    struct NoShadows : NotedCharacters {
        void ShowShadows(bool) override { throw std::runtime_error("no shadows"); }
        void SetFxLevel(int) override { throw std::runtime_error("no effects"); }
    };
    const engine::LogCapture log;
    Install<DarkScreen>();
    Install<NoShadows>();
    AppFacade::Instance().StartUp();
    EXPECT_TRUE(StepTo(EGameStateType::Login));
    EXPECT_EQ(s_diary.back(), "n30004");
    for (const char* missing : {"no screen", "no shadows", "no effects"})
        EXPECT_TRUE(log.Contains(missing)) << missing;
}

TEST_F(StartUpTest, AFrameOfTheGameHasItsOrder) {
    struct Stepped : SingleManager {
        void OnInit() override {}
        void DoUpdate(float) override {
            Note("manager step");
            Common::ClientEvent::ClientEventManager::GetInstance().PushEvent(1, false, 0);
            throw std::runtime_error("broken");
        }
    };
    struct Registered : Singleton<Registered> {
        void OnUpdate(float) override { Note("base manager step"); }
    };
    AppFacade::Instance().StartUp();
    ASSERT_TRUE(StepTo(EGameStateType::Login));
    Stepped stepped;
    ManagerList::Get().emplace_back(stepped);
    Registered::GetInstance();
    Common::ClientEvent::ClientEventManager::GetInstance().RegisterEvent(
        1, engine::Bind(&stepped, [](const auto&) { Note("event"); }));
    TakeDiary();
    const engine::LogCapture log;
    engine::Input::Feed(engine::KeyChange{.key = engine::Key::Escape});
    engine::Frame::Step(0.02);
    EXPECT_THAT(TakeDiary(), ElementsAre("notice step", "manager step", "event", "entities step", "base manager step",
                                         "resources step", "effects step", "SDK asks to quit"));
    EXPECT_TRUE(log.Contains("Stepped: broken"));
}

TEST_F(StartUpTest, FocusAndQuitReachWhoeverCares) {
    AppFacade::Instance().StartUp();
    engine::Frame::Step(0.02);
    TakeDiary();
    engine::ObjectWorld::TellFocus(false);
    EXPECT_TRUE(OmbrinGame::is_background);
    EXPECT_THAT(TakeDiary(), ElementsAre("notices cleared", "link left alone", "notices registered"));
    EXPECT_TRUE(lua.TakeCalls().empty());

    ASSERT_TRUE(StepTo(EGameStateType::Login));
    TakeDiary();
    lua.TakeCalls();
    engine::ObjectWorld::TellFocus(true);
    EXPECT_FALSE(OmbrinGame::is_background);
    EXPECT_THAT(TakeDiary(), ElementsAre("notices cleared", "link checked"));
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre("Game.CheckRunningService()", "CallMethodFromCS.PushClientEvent(2999, true, 0, {true})"));

    OmbrinGame::Instance()->OnQuitGame();
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.OnQuitGame()"));
    entities.user = UserFacts{.roleId = 5};
    servers.channel.OpenSDKUp = true;
    TakeDiary();
    OmbrinGame::Instance()->OnQuitGame();
    EXPECT_THAT(TakeDiary(), ElementsAre("exit reported", "SDK exits"));

    lua.TakeCalls();
    engine::ObjectWorld::TellQuit();
    EXPECT_FALSE(OmbrinGame::is_playing);
    EXPECT_THAT(TakeDiary(), ElementsAre("network cleared", "scripts end"));
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("Game.OnApplicationQuit()"));
}

TEST_F(StartUpTest, ASceneThatIsReadyTooLateOpensNothing) {
    AppFacade::Instance().StartUp();
    ASSERT_TRUE(StepTo(EGameStateType::Login));
    for (const auto state : {EGameStateType::CreateRole, EGameStateType::SelectRole, EGameStateType::Game})
        ClientStateMgr::GetInstance().EnterState(state);
    TakeDiary();
    engine::Frame::Step(0.02);
    EXPECT_THAT(TakeDiary(), testing::Each(testing::EndsWith("step")));
}

TEST_F(StartUpTest, EachStateBringsItsPanels) {
    AppFacade::Instance().StartUp();
    ASSERT_TRUE(StepTo(EGameStateType::Login));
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
          "open ScreenEffectPanel", "reconnects"}},
        {EGameStateType::Login,
         {"heartbeat stops", "open ScreenFxPanel", "open MsgCodePanel", "open LoginPanel", "_03_进入登录状态"}},
    };
    for (const auto& [state, expected] : cases) {
        TakeDiary();
        EXPECT_TRUE(ClientStateMgr::GetInstance().EnterState(state));
        engine::Frame::Step(0.02);
        Diary done = TakeDiary();
        std::erase_if(done, [](const std::string& line) { return line.ends_with("step"); });
        EXPECT_EQ(done, expected);
    }
}
