/*
 * Starts the client and checks what it does from launch to quit: which panels and script calls
 * come in which order, how a frame is divided, and what lost focus, late scenes and failures lead
 * to. The script calls become visible through a piece of Lua appended to Game.lua, which wraps the
 * functions of two modules so that they log their name and arguments. The tests read these lines
 * back from the info log, where a counter separates the old calls from the new. Most tests walk to
 * the login state first and go on from there.
 */
#include "ClientFixture.h"
#include "client/app/AppFacade.h"
#include "client/app/ManagerList.h"
#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/framework/ManagerName.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/framework/NetworkManager.h"
#include "client/platform/reports/CrashReporter.h"
#include "client/platform/services/ChargeManager.h"
#include "client/platform/services/CustomerService.h"
#include "client/platform/share/LocalNotifications.h"
#include "client/platform/xiao7/SDKInterfaceXiao7.h"
#include "client/resources/partial/MiniClientManager.h"
#include "engine/base/Json.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/object/ObjectContent.h"
#include "engine/object/ObjectWorld.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

using namespace Ombrin;
using testing::ElementsAre;
using testing::EndsWith;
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
        // Switched off beforehand, so that finding it on after the start proves that the start has
        // done it.
        engine::Device::SetKeepsAwake(false);
        // The noting script has to come last, because it wraps only those functions that exist
        // when it runs. It empties OnInitOK before the wrapping, so that call is still logged
        // although it no longer does anything.
        ReplaceScript("Logic/Game.lua",
                      engine::ReadFile(Content + "/scripts/Logic/Game.lua").value_or("") + NotingScript);
    }

    // Puts the values in front of the closing tag in both copies of the record, so they hold
    // whichever copy is read. A file that cannot be read counts as empty text and gets no values,
    // since there is no tag to replace.
    void SetChannel(const std::string& values) {
        for (const std::string record : {"/packaged/ad_id.xml", "/startup/ad_id.xml"}) {
            const std::string text = engine::ReadFile(folder.Path() + record).value_or("");
            engine::ReplaceFile(folder.Path() + record,
                                engine::ReplaceAll(text, "</ADIDConfig>", values + "</ADIDConfig>"));
        }
    }
    // As far as the login state and the last milestone.
    bool Starts() {
        Start();
        return StepUntilLogged("The client has started and stands at the login");
    }
    // Since the last time.
    std::vector<std::string> TakeCalls() {
        // Takes the whole info log each time and keeps only the lines of the two wrapped modules,
        // in the order they were logged.
        std::vector<std::string> calls = log.Lines(engine::LogLevel::Info);
        std::erase_if(calls, [](const std::string& line) {
            return !line.starts_with("Game.") && !line.starts_with("CallMethodFromCS.");
        });
        // Cuts off what earlier calls have returned, then counts the rest as taken. With 21 taken
        // and 24 lines now present, the first 21 go, 3 are returned and the count becomes 24. The
        // log must not be emptied in between, or the offset would lie beyond the end.
        calls.erase(calls.begin(), calls.begin() + static_cast<std::ptrdiff_t>(m_taken));
        m_taken += calls.size();
        return calls;
    }

private:
    std::size_t m_taken = 0;
};

}

TEST_F(StartUpTest, WalksFromLaunchToLogin) {
    ASSERT_TRUE(Starts());
    // ElementsAre fixes the number as well as the order, so a panel that the start opens in
    // addition has to be added here, and the same goes for the script calls below.
    EXPECT_THAT(panels->names,
                ElementsAre("BubblePanel", "OperationActivityPanel", "MainWindowPanel", "MainInterfacePanel",
                            "HeadPanel", "ScreenFxPanel", "MsgCodePanel", "LoginPanel"));
    EXPECT_THAT(TakeCalls(),
                ElementsAre("Game.SetPlatForm(2)", "Game.SetPlatFormDefine(Mobile)",
                            "CallMethodFromCS.OnAppropriateIconGotten()", "Game.SetClientCodeVersion(14)",
                            "Game.UseNewToLua(true)", StartsWith("Game.SetVersion(10000, 10000001, sample, "),
                            "Game.SetHideCustomerBtn(false)", "Game.SetSuperVIPOpen(true)",
                            "Game.SetUpdateVersion(10000001)", StartsWith("Game.SetAdIdString(<ADIDConfig>"),
                            "Game.EnableCGCallBack()", "Game.SetYoumiVoiceSwitch(true)", "Game.SetGameBanhaoInfo()",
                            "Game.EnableCheckServiceRunning()", "Game.SetBackGroundStopLoginVideo(false)",
                            "Game.OnInitOK()", "CallMethodFromCS.IsXjUser(false)", "Game.CheckRunningService()",
                            StartsWith("CallMethodFromCS.SystemSettingInitFixed("),
                            "CallMethodFromCS.OnMiniClientInit(0)", "CallMethodFromCS.GetGameModuleOptimize()"));
    EXPECT_EQ(ClientStateMgr::GetInstance().cur_stateType(), EGameStateType::Login);
    EXPECT_EQ(engine::Clock::TargetFrameRate(), 30);
    EXPECT_TRUE(engine::Device::KeepsAwake());
    // An ASSERT, because back() in the next line needs a list that is not empty.
    ASSERT_EQ(ManagerList::Get().size(), 14u);
    EXPECT_EQ(ManagerList::Get().back().Get(), &MiniClientManager::GetInstance());
}

TEST_F(StartUpTest, ShowsTheScriptsProgressWhereASceneWantsIt) {
    engine::Object::Create("GlobalGenerator");
    Run();
    engine::Frame::Step(0.02);
    AppFacade::Instance().SendMessageCommand(NotiConst::UPDATE_DOWNLOAD, "3 of 7");
    AppFacade::Instance().SendMessageCommand(NotiConst::UPDATE_MESSAGE, "loading");
    // Both messages share one text, in the order they were sent here, and each is followed by a
    // line break.
    EXPECT_EQ(engine::Object::FindComponent<engine::Text>()->GetText(), "3 of 7\nloading\n");
}

TEST_F(StartUpTest, LoadsAllConfigurationsFirstWhereTheDeviceWantsIt) {
    const char* const screen = R"({"components": [{"type": "Ombrin.UILoadingPanel", "fields": {"slider": "Bar"}}],
                                   "children": [{"name": "Bar", "components": [{"type": "engine.Slider"}]}]})";
    std::vector<float> all;
    // Read gives a template and Copy puts an object made from it into the world, where the next
    // line finds its slider.
    engine::ObjectContent::Read(*engine::Json::Parse(screen), nullptr)->Copy();
    // The delegate refers to the local list, so the list has to live as long as the slider can
    // still change.
    engine::Object::FindComponent<engine::Slider>()->changed.Add(
        engine::Delegate<void(float)>([&](float value) { all.push_back(value); }));
    // The record has to be changed before the start, since the wish for the log of the stages is
    // read from it.
    SetChannel("<GameInitLog>true</GameInitLog>");
    Start();
    // Stops at the first panel, because by then the platform must already have been told to the
    // script.
    ASSERT_TRUE(StepUntil([this] { return !panels->names.empty(); }));
    EXPECT_TRUE(log.Contains("Game.SetPlatForm(2)")) << "a panel starts with its script";
    ASSERT_TRUE(StepUntilLogged("The client has started and stands at the login"));
    // The update had its own progress before. There are no shaders here; the configurations add 0.3, the sheets as
    // much, the managers the rest.
    const std::vector<float> seen(std::find(all.rbegin(), all.rend(), 0.3f).base() - 1, all.end());
    // The four values after 0.6 lie 0.3 / 14 apart, about 0.0214, and 14 is also the number of
    // managers that the walk to the login finds: 0.6 + 2 * 0.0214 gives 0.643. The tolerance of
    // 0.001 covers the rounding to three places.
    for (const float expected : {0.3f, 0.6f, 0.621f, 0.643f, 0.664f, 0.686f, 1.0f})
        EXPECT_THAT(seen, testing::Contains(testing::FloatNear(expected, 1e-3f))) << expected;
    // The order is asked for only from the last 0.3 on. The search runs from the back, and base()
    // points one past the value it has found, so the minus one makes the list begin with that 0.3
    // itself.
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
    const char* const cinema = R"({"children": [{"name": "Films", "components": [
        {"type": "engine.VideoPlayer"}, {"type": "engine.AudioSource"},
        {"type": "Ombrin.VideoMgr", "fields": {"mVideoPlayer": "Films", "mVideoAudioSource": "Films"}}]}]})";
    // A single object carries the player, the sound and the manager, and the manager's fields find
    // the other two through that object's own name.
    engine::ObjectContent::Read(*engine::Json::Parse(cinema), nullptr)->Copy();
    // One word is enough as content, since the test looks only at which files are named in the
    // log.
    for (const std::string film : {"xj_start.mp4", "xj_cg.mp4"})
        engine::ReplaceFile(folder / "packaged/" + film, "film");
    ASSERT_TRUE(Starts());
    const auto films = [this] {
        std::vector<std::string> played = log.Lines(engine::LogLevel::Info);
        std::erase_if(played, [](const std::string& line) { return !line.starts_with("Play "); });
        return played;
    };
    EXPECT_THAT(films(), ElementsAre(EndsWith("/xj_start.mp4"), EndsWith("/xj_cg.mp4")));
    engine::DeleteFile(folder / "packaged/xj_start.mp4");
    // With its file gone, the first film is passed over and the second one plays at once. The list
    // grows from two entries to three, because films() reads the whole log and the two from the
    // first start are still in it.
    OmbrinGame::Instance()->StartGame();
    EXPECT_THAT(films(), ElementsAre(EndsWith("/xj_start.mp4"), EndsWith("/xj_cg.mp4"), EndsWith("/xj_cg.mp4")));
}

// Lets three things fail in one start, one with a C++ exception and two with Lua errors. The login
// must be reached all the same, and each error text must turn up in the log.
TEST_F(StartUpTest, WhatFailsDoesNotStopTheStart) {
    struct NoReminders : LocalNotifications {
        void Schedule(const Reminder&) override {}
        void Cancel(int) override {}
        void ClearShown() override { throw std::runtime_error("no reminders"); }
    };
    LocalNotifications::Install(std::make_unique<NoReminders>());
    // This replaces the noting script too, so TakeCalls would find nothing in this test. Functions
    // such as Game.SetPlatForm, which the start calls, do not exist in these tables, and their
    // absence must not stop it either.
    ReplaceScript("Logic/Game.lua", "Game = {OnInitOK = function() error 'no init' end}\n"
                                    "CallMethodFromCS = {GetGameModuleOptimize = function() error 'no switches' end}");
    ASSERT_TRUE(Starts());
    EXPECT_TRUE(OmbrinGame::s_IsLuaReady);
    for (const char* missing : {"no reminders", "no init", "no switches"})
        EXPECT_TRUE(log.Contains(missing)) << missing;
}

TEST_F(StartUpTest, AFrameOfTheGameHasItsOrder) {
    // Static, because the functions of the local structs below can use a local variable only if it
    // is static. It therefore keeps its content when the test is repeated in the same process,
    // which is why it is cleared first.
    static std::vector<std::string> notes;
    notes.clear();
    struct Stepped : SingleManager {
        void OnInit() override {}
        void DoUpdate(float) override {
            notes.push_back("manager");
            // Asked for before the exception, so the test also shows that a manager that breaks
            // neither loses the event nor keeps the base managers from their turn.
            Common::ClientEvent::ClientEventManager::RaiseOnceLater(1);
            throw std::runtime_error("broken");
        }
    };
    struct Registered : Singleton<Registered> {
        void OnUpdate(float) override { notes.push_back("base manager"); }
    };
    ASSERT_TRUE(Starts());
    Stepped stepped;
    ManagerList::Get().emplace_back(stepped);
    // The first access creates the singleton, and nothing more is done here to have it updated
    // with each frame.
    Registered::GetInstance();
    Common::ClientEvent::ClientEventManager::GetInstance().RegisterEvent(
        1, engine::Bind(&stepped, [](const auto&) { notes.push_back("event"); }));
    engine::Frame::Step(0.02);
    EXPECT_THAT(notes, ElementsAre("manager", "event", "base manager"));
    EXPECT_TRUE(log.Contains("Stepped: broken"));
}

TEST_F(StartUpTest, FocusAndQuitReachWhoeverCares) {
    struct Phone : LocalNotifications {
        void Schedule(const Reminder& reminder) override { known.insert(reminder.id); }
        void Cancel(int id) override { known.erase(id); }
        void ClearShown() override {}
        std::set<int> known;
    };
    // The notifications take over the object, and the reference that comes back lets the test look
    // at what is scheduled.
    const Phone& phone = LocalNotifications::Install(std::make_unique<Phone>());
    ASSERT_TRUE(Starts());
    TakeCalls();
    // In the morning of a day with a concert.
    engine::Clock::SetUnixMilliseconds(1'700'028'000'000);
    // Going to the background schedules a single reminder with id 1, and coming back cancels it,
    // so the set fills and is empty again.
    engine::ObjectWorld::TellFocus(false);
    EXPECT_TRUE(OmbrinGame::is_background);
    EXPECT_THAT(phone.known, ElementsAre(1));
    engine::ObjectWorld::TellFocus(true);
    EXPECT_FALSE(OmbrinGame::is_background);
    EXPECT_THAT(phone.known, testing::IsEmpty());
    // The calls were taken just before the focus was lost, so these three belong to leaving and
    // coming back together.
    EXPECT_THAT(TakeCalls(), ElementsAre(StartsWith("CallMethodFromCS.PushClientEvent(2999, true, 0, "),
                                         "Game.CheckRunningService()",
                                         StartsWith("CallMethodFromCS.PushClientEvent(2999, true, 0, ")));

    engine::Input::Feed(engine::KeyChange{engine::Key::Escape});
    EXPECT_TRUE(StepUntilLogged("CallMethodFromCS.OnQuitGame()"));
    TakeCalls();
    // While there was no user, the request to quit ended in the script's OnQuitGame. Once an
    // entity of type User exists, the same request must no longer lead there.
    PBProto::PBEntityData user;
    user.set_entity_id(5);
    // Asking for the mutable field is enough to mark it as present, with its coordinates left at
    // their defaults.
    user.mutable_pos();
    user.mutable_role_main_data()->set_role_id(7);
    ASSERT_TRUE(EntityManager::GetInstance().AddEntity(5, EEntityType::User, user));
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
    // The way to the script has two parts: the manager holds the added event until a frame comes,
    // and the command registered for DISPATCH_MESSAGE passes it on. The script then receives the
    // id 7 and the bytes, which it logs as "7 hello".
    AppFacade::Instance().RegisterCommand<SocketCommand>(NotiConst::DISPATCH_MESSAGE);
    AppFacade::Instance().AddManager<Voltis::NetworkManager>(Voltis::ManagerName::Network);
    Voltis::NetworkManager::AddEvent(7, std::make_shared<Voltis::ByteBuffer>("hello"));
    engine::Frame::Step(0.02);
    EXPECT_TRUE(log.Contains("7 hello"));
}

TEST_F(StartUpTest, ASceneThatIsReadyTooLateOpensNothing) {
    ASSERT_TRUE(Starts());
    // No frame is stepped between the three changes, so whatever the earlier states are still
    // waiting for can only be ready when the client has left them.
    for (const auto state : {EGameStateType::CreateRole, EGameStateType::SelectRole, EGameStateType::Game})
        ClientStateMgr::GetInstance().EnterState(state);
    // Cleared after the last change, so panels that the states open or close at once do not count,
    // only those that would follow in the next ten frames.
    panels->names.clear();
    for (int frame = 0; frame < 10; ++frame)
        engine::Frame::Step(0.02);
    EXPECT_THAT(panels->names, testing::IsEmpty());
}

TEST_F(StartUpTest, EachStateBringsItsPanels) {
    ASSERT_TRUE(Starts());
    // What it opens comes after what the last one closes.
    const struct {
        EGameStateType state;
        std::vector<std::string> expected;
    } cases[] = {
        {EGameStateType::CreateRole, {"LoginPanel", "ScreenEffectPanel", "CreatePlayerPanel"}},
        {EGameStateType::SelectRole, {"CreatePlayerPanel", "SelectPlayerPanel", "SelectPlayerPanel"}},
        {EGameStateType::Game,
         {"SelectPlayerPanel", "HeadNamePanel", "ScreenFxPanel", "MsgCodePanel", "ScreenEffectPanel"}},
        {EGameStateType::Login, {"ScreenFxPanel", "MsgCodePanel", "LoginPanel"}},
    };
    // The rows depend on their order, because a row begins with what is left from the state before
    // it: SelectRole starts with CreatePlayerPanel, which CreateRole has opened. A row cannot be
    // moved or run alone without changing what it expects.
    for (const auto& [state, expected] : cases) {
        panels->names.clear();
        EXPECT_TRUE(ClientStateMgr::GetInstance().EnterState(state));
        // The result is not needed: if the panels do not come in time, the comparison below fails
        // and shows both lists. Stepping ends as soon as there are enough names.
        StepUntil([&] { return panels->names.size() >= expected.size(); });
        EXPECT_EQ(panels->names, expected);
    }
}
