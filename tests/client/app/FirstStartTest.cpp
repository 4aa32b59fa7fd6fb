#include <thread>

#include "client/app/Main.h"
#include "client/app/Neighbours.h"
#include "client/app/ProjectSettings.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/lua/host/LuaManager.h"
#include "client/sample/Sample.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "devserver/game/GameServer.h"
#include "devserver/operator/OperatorServices.h"
#include "devserver/updates/UpdateServices.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/runtime/Runtime.h"
#include "engine/scenes/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/Text.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/folders/Folders.h"
#include "tools/config/ConfigPacker.h"
#include "tools/packer/Packer.h"
#include "tools/release/Scripts.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

const std::string Content = SourceFolder() + "/content";
// What the files of content/startup say.
const std::string GamePort = ":30000", WebServer = "127.0.0.1:8090";
constexpr std::int32_t ResourceVersion = 10000001;

DevServer::World SmallWorld() {
    DevServer::World world;
    world.add_scene()->set_id(1001);
    world.add_male_name("Alder");
    return world;
}

std::vector<EndPoint> Join(std::vector<EndPoint> some, const std::vector<EndPoint>& others) {
    some.insert(some.end(), others.begin(), others.end());
    return some;
}

// The client as a player gets it, with the scripts and the configuration of content/, and all servers that it asks. A
// script plays.
class FirstStartTest : public testing::Test {
protected:
    FirstStartTest() {
        OmbrinGame::s_SDKInitialized = OmbrinGame::s_IsLuaReady = false;
        SetSdk(R"("checksToken": true, "account": {"userId": "7", "userName": "Ann", "token": "known token"})");
        WriteStartUpFolder();
        WriteResources();
        ApplyProjectSettings();
        const std::string packages = folder / "packaged/DataAndroid";
        Tools::PackConfiguration(Content + "/config/manifest.xml", packages + "/config_dat");
        release = Release::FromFolder(packages);
        release.packages["DataAndroid"] =
            engine::MakePackage("DataAndroid", {{"manifest.data", R"({"type":"engine.PackageManifest"})"}});
        for (const std::string& path : engine::ListAllFiles(Content + "/scripts"))
            engine::CopyFile(path, folder.Path() + path.substr(Content.size()));
        engine::CopyFile(SourceFolder() + "/tests/client/app/Traveller.lua", folder / "scripts/Logic/Traveller.lua");
        EXPECT_TRUE(ReplaceScript("Logic/Game.lua", engine::ReadFile(Content + "/scripts/Logic/Game.lua").value_or("") +
                                                        "coroutine.start(require 'Logic/Traveller')\n"));
    }
    ~FirstStartTest() override { EXPECT_TRUE(runtime.End()); }

    void WriteStartUpFolder() {
        for (const std::string& path : engine::ListAllFiles(Content + "/startup")) {
            std::string text = engine::ReadFile(path).value_or("");
            text = engine::ReplaceAll(std::move(text), GamePort, ":" + std::to_string(game.Port()));
            text = engine::ReplaceAll(std::move(text), WebServer, web.Address().substr(std::strlen("http://")));
            engine::ReplaceFile(folder.Path() + path.substr(Content.size()), text);
        }
        updates.SetAddress(web.Address());
        WriteStartUpFiles(folder / "startup", folder / "packaged", web.Address());
    }
    void WriteResources() {
        for (const char* const name : {"project.json", "system_static_string.txt"})
            engine::CopyFile(Content + "/resources/" + name, folder / "resources/" + name);
        for (const std::string name : {"client_desc.bin", "msg_desc.bin"})
            engine::CopyFile(BuildFolder() + "/generated/" + name, folder / "resources/DataAndroid/config_dat/" + name);
    }
    // What the channel SDK answers from now on.
    void SetSdk(const std::string& answers) {
        engine::ReplaceFile(folder / "data/phone.json", R"({"channelSdk": {)" + answers + "}}");
    }
    // The game's own accounts take its place.
    void LeaveChannel() {
        for (const char* const record : {"packaged/ad_id.xml", "startup/ad_id.xml"})
            engine::DeleteFile(folder / record);
    }
    // False when it is no Lua; the release has it all the same.
    bool ReplaceScript(const std::string& name, const std::string& text) {
        engine::ReplaceFile(folder / "scripts/" + name, text);
        return AddScripts(release, folder / "scripts");
    }
    void Start() {
        release.Write(folder / "packaged/DataAndroid");
        updates.Publish(release, ResourceVersion);
        Run();
    }
    static void Run() {
        InstallNeighbours();
        // Nobody looks.
        PanelServices::Install(std::make_unique<PanelServices>());
        engine::Object::Create("GameManager")->AddComponent<Main>();
    }

    static bool StepUntil(const std::function<bool()>& isTrue) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!isTrue() && std::chrono::steady_clock::now() < end) {
            engine::Frame::Step(0.002);
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
        return isTrue();
    }
    bool StepUntilLogged(std::string_view text) {
        return StepUntil([&] { return log.Contains(text); });
    }
    static bool StepTo(EGameStateType state) {
        return StepUntil([&] { return ClientStateMgr::GetInstance().cur_stateType() == state; });
    }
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

    engine::LogCapture log;
    ScratchFolder folder;
    Release release;
    GameServer game{SmallWorld()};
    UpdateServices updates{folder / "startup"};
    OperatorServices services{{"known token"}};
    HttpServer web{ByEndPoint(Join(updates.EndPoints(), services.EndPoints()))};
    engine::Runtime runtime{[] {
        AddCoreTypes();
        Sample::AddSampleTypes();
    }};
};

// The same with the panels of content/, and somebody who points, clicks and types.
class PanelRoadTest : public FirstStartTest {
protected:
    PanelRoadTest() {
        LeaveChannel();
        engine::Screen::SetSize(1280, 720);
        const std::string packages = folder / "packaged/DataAndroid";
        EXPECT_TRUE(Packer(Content).Pack(packages, folder / "resources"));
        release = Release::FromFolder(packages);
        engine::CopyFile(Content + "/scripts/Logic/Game.lua", folder / "scripts/Logic/Game.lua");
        EXPECT_TRUE(AddScripts(release, folder / "scripts"));
        release.Write(packages);
        updates.Publish(release, ResourceVersion);
        InstallNeighbours();
        engine::Scenes::Load("start");
    }

    static constexpr const char* Windows = "Canvas/Pop/Canvas1/";

    // The widget can be seen, and nothing lies on it.
    static bool CanClick(const std::string& path) {
        const auto widget = engine::Object::Find(path);
        if (!widget)
            return false;
        const auto hits = engine::Raycaster::CastAll(PlaceOf(*widget));
        return !hits.empty() &&
               (hits[0].object == widget || hits[0].object->GetTransform().IsBelow(widget->GetTransform()));
    }
    static engine::Vector2 PlaceOf(const engine::Object& widget) {
        const auto& rect = *engine::RectTransform::Of(&widget.GetTransform());
        const engine::Rect own = rect.GetRect();
        const engine::Canvas* const canvas = rect.FindCanvas();
        return engine::WorldToScreen(rect.ToWorld({own.x + own.width / 2, own.y + own.height / 2, 0}),
                                     canvas ? canvas->EventCamera() : nullptr);
    }
    static void Feed(std::initializer_list<engine::InputEvent> input) {
        for (const engine::InputEvent& event : input) {
            engine::Input::Feed(event);
            engine::Frame::Step(0.02);
        }
    }
    void Click(const std::string& path) {
        ASSERT_TRUE(StepUntil([&] { return CanClick(path); })) << path;
        Feed({engine::MouseMove{PlaceOf(*engine::Object::Find(path))}, engine::MouseButton{0, true},
              engine::MouseButton{0, false}});
    }
    void Touch(const std::string& path) {
        ASSERT_TRUE(StepUntil([&] { return CanClick(path); })) << path;
        const engine::Vector2 place = PlaceOf(*engine::Object::Find(path));
        Feed({engine::TouchChange{0, engine::TouchPhase::Began, place},
              engine::TouchChange{0, engine::TouchPhase::Ended, place}});
    }
};

}

TEST_F(PanelRoadTest, APlayerGoesFromTheLoadingScreenIntoTheGame) {
    const std::string login = std::string(Windows) + "LoginPanel/Form/";
    ASSERT_TRUE(StepUntil([] { return UILoadingPanel::IsLoading(); }));
    Click(login + "Account");
    EXPECT_FALSE(UILoadingPanel::IsLoading());
    // With the keys to the next field and to the button.
    Feed({engine::TypedText{"ann"}, engine::KeyChange{engine::Key::Tab}, engine::KeyChange{engine::Key::Tab, false},
          engine::TypedText{"secret"}});
    Click(login + "Server");
    Touch("Canvas/Pop/Canvas2/ServerListPanel/Window/List/View/Rows/Row(Clone)");
    Click(login + "Enter");
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Seer");
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Name");
    Feed({engine::TypedText{"Rowan"}});
    Click(std::string(Windows) + "CreatePlayerPanel/Window/Create");
    ASSERT_TRUE(StepTo(EGameStateType::Game));
    const std::string name = "Canvas/Main/MainInterfacePanel/Player/Name";
    EXPECT_TRUE(StepUntil([&] {
        const auto shown = engine::Object::Find(name);
        return shown && shown->GetComponent<engine::Text>()->GetText().find("Rowan") != std::string::npos;
    }));
    EXPECT_TRUE(log.Contains("Login account-ann"));
    EXPECT_THAT(log.Lines(engine::LogLevel::Error), testing::Each(HasSubstr("ad_id.xml")));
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
    EXPECT_TRUE(StepTo(EGameStateType::Login));
    EXPECT_TRUE(StepUntilLogged("Entering the game as Alder"));
    EXPECT_TRUE(StepTo(EGameStateType::Game));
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
