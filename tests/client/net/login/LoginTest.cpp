/*
 * Drives the login manager from the request to the choice of a role, against a test server that
 * can be told to misbehave or a bare peer whose traffic is read and written by hand. What the
 * player would notice is read from the recorded script calls, which are emptied whenever they are
 * taken. Time moves on through Pass, while StepUntil and Reach wait for answers, so a test first
 * waits for a request and then lets its timeout run out.
 */
#include "client/characters/actors/CharacterInstance.h"
#include "client/config/ConfigForCore.h"
#include "client/core/base/TimeManager.h"
#include "client/net/login/RoleShow.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/partial/UpdateFlow.h"
#include "devserver/web/HttpServer.h"
#include "engine/files/File.h"
#include "engine/web/Web.h"
#include "schema/codec/Codec.h"
#include "schema/config/mini_client.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/static_string.pb.h"
#include "tests/support/login/LoginFixture.h"
#include "tests/support/panels/AskedPanels.h"

using namespace Ombrin;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class LoginTest : public LoginFixture {
protected:
    // The message codes that the player has seen.
    std::vector<std::string> Messages() {
        // Taking the calls empties the record, so a second call returns just what came since, and
        // calls of other kinds are lost. The prefix has 30 characters; what is left of a call
        // looks like "80004, {})", with the closing bracket still on it.
        std::vector<std::string> messages;
        for (const std::string& call : lua.TakeCalls()) {
            if (call.starts_with("CallMethodFromCS.ParseMsgCode("))
                messages.push_back(call.substr(30));
        }
        return messages;
    }
};

}

TEST_F(LoginTest, TellsWhyNobodyLogsIn) {
    const DeafPort deaf;
    // A port of 0 stands in the rows that fail on the name alone. Patience is the number of
    // seconds to let pass before looking for the message; just the server that never answers needs
    // it.
    const struct {
        const char* what;
        const char* account;
        int port;
        const char* fault;
        double patience;
        const char* message;
    } cases[] = {
        {"no name", "", 0, "", 0, "80004, {})"},
        {"a name with a dot", "a.b", 0, "", 0, "80003, {})"},
        {"nobody there", "test", 1, "", 0, "80001, {})"},
        {"a server that does not answer", "test", deaf.Number(), "", 8, "80000, {})"},
        {"a broken answer", "test", server.Port(), "garble login", 0, "80002, {})"},
        {"no roles, not even none", "test", server.Port(), "empty login", 0, "80002, {})"},
        {"a refusal", "test", server.Port(), "refuse login -9", 0, "-9, {})"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        server.Tell(row.fault);
        login.SetLoginIP("127.0.0.1", std::to_string(row.port));
        login.RequestLogin(row.account, "123456");
        Pass(row.patience);
        std::vector<std::string> messages;
        // The messages are kept from within the condition, because asking Messages again
        // afterwards would find them gone.
        StepUntil([&] { return !(messages = Messages()).empty(); });
        EXPECT_THAT(messages, ElementsAre(row.message));
        EXPECT_EQ(State(), EGameStateType::Login);
    }
}

TEST_F(LoginTest, SaysWhoLogsIn) {
    // A bare peer instead of the server, so that the request can be taken apart.
    TestPeer peer;
    login.LoginEntrance("test", "123456", "127.0.0.1", std::to_string(peer.Port()));
    peer.Accept();
    ASSERT_TRUE(StepUntil([] { return NetManager::GetInstance().SendCount() > 0; }));
    const auto [id, body] = peer.ReceiveRequest();
    EXPECT_EQ(id, 65569);
    const auto request = Decode<PBProto::PBMsgLoginDataRequest>(body);
    ASSERT_TRUE(request);
    EXPECT_EQ(request->user_name(), "test");
    // The password does not travel as typed but as 32 hex digits.
    EXPECT_EQ(request->password(), "86F2B0F693C428C497A48361368AD3F7");
    EXPECT_EQ(request->channel_id(), "") << "only channel accounts have one";
    EXPECT_EQ(request->client_type(), 2);
}

TEST_F(LoginTest, ASilentServerIsAskedAgain) {
    // One such order swallows one request. The first login gets no answer, and after ten seconds
    // the client sends another, which does; hence the count of two.
    server.Tell("silence login");
    LogIn("test");
    ASSERT_TRUE(Asked("login"));
    Pass(10);
    ASSERT_TRUE(Reach(EGameStateType::SelectRole));
    EXPECT_EQ(server.Count("login"), 2);
}

TEST_F(LoginTest, ARefusedEntryLogsInOnceMoreWithTheSameRole) {
    LogIn("test");
    ASSERT_TRUE(Reach(EGameStateType::SelectRole));
    // Drops what the first login has said, so that the check at the end speaks of the entry alone.
    Messages();
    // The order is used up by the first entry. The client then logs in again by itself, and the
    // second entry succeeds.
    server.Tell("refuse enter -6");
    // Index 1 is Ann, not the role that comes first, so a repeated login that fell back to the
    // first role would be noticed.
    login.JoinGame(1);
    ASSERT_TRUE(Reach(EGameStateType::Game));
    EXPECT_EQ(server.Count("login"), 2);
    EXPECT_EQ(login.currentRole->role_name(), "Ann");
    EXPECT_THAT(Messages(), IsEmpty());
}

TEST_F(LoginTest, WhoReturnsIsNotThrownOutLater) {
    // Leaves a join without an answer, so its timeout is still pending when the player goes back.
    server.Tell("silence join");
    LogIn("test");
    ASSERT_TRUE(Reach(EGameStateType::SelectRole));
    login.JoinGame(0);
    login.OnLogout();
    ASSERT_TRUE(Reach(EGameStateType::Login));
    lua.TakeCalls();
    // Well beyond the ten seconds after which an unanswered join gives up. A timeout that survived
    // the logout would call the scripts here.
    Pass(60);
    EXPECT_THAT(lua.TakeCalls(), IsEmpty());
}

TEST_F(LoginTest, WhoReturnsWhileConnectingIsNotKeptWaiting) {
    AskedPanels& panels = AskedPanels::Install(std::make_unique<AskedPanels>());
    server.Tell("silence login");
    LogIn("test");
    // It opens, and closes again.
    EXPECT_THAT(std::exchange(panels.names, {}), ElementsAre("ConnectingPanel"));
    // The login is still unanswered, so leaving has to close the panel. Opening and closing are
    // both recorded under its name, which is why the same name is expected again.
    login.OnLogout();
    EXPECT_THAT(panels.names, ElementsAre("ConnectingPanel"));
}

TEST_F(LoginTest, ShowsTheRoles) {
    Common::InstallConfigForCore();
    // The first text joins name and level, as in "Bob (3)", the second hours, minutes and seconds,
    // as in "23:0:0".
    world.SetConfig<Common::Config::CfgStaticString>("static_string", R"--(
        info { key: "level_template1" value: "{0} ({1})" } info { key: "FormatTimeHour" value: "{0}:{1}:{2}" })--");
    // Puts name and deletion text into one string. Nothing after the bar means that the role is
    // not being deleted, and a bar alone that there is no role at this index.
    const auto texts = [this](int index) {
        std::string name, deletion;
        std::int32_t occupation = 0, gender = 0;
        login.GetRoleInfoStr(index, name, deletion, occupation, gender);
        return name + "|" + deletion;
    };
    // Takes the calls, so each redrawing is noticed once and an earlier one cannot satisfy a later
    // wait.
    const auto isRedrawn = [this] {
        const auto calls = lua.TakeCalls();
        return std::ranges::find(calls, "CallMethodFromCS.InitSelectPlayerPanel()") != calls.end();
    };
    LogIn("test");
    ASSERT_TRUE(Reach(EGameStateType::SelectRole));
    EXPECT_EQ(texts(0), "Bob (3)|") << "who played last comes first";
    EXPECT_EQ(texts(1), "Ann (12)|");
    EXPECT_EQ(texts(2), "|");
    EXPECT_EQ(login.GetRoleLoginLevelByIndex(1), 12);
    EXPECT_EQ(login.GetRoleLoginLevelByIndex(-1), -1);

    // More than a day passes before the deletion, so the time left comes out right only if it is
    // not counted from the login.
    Pass(100'000);
    login.OnCancelDeleteRole(0);
    login.OnDeleteRole(0);
    ASSERT_TRUE(StepUntil(isRedrawn));
    EXPECT_EQ(server.Count("recover"), 0) << "there was nothing to recover";
    Pass(3600);
    // A day has 86400 seconds; after 3600 of them 82800 are left, which is 23 hours.
    EXPECT_EQ(texts(0), "Bob (3)|23:0:0DeleteString");

    server.Tell("refuse recover -5");
    login.OnCancelDeleteRole(0);
    ASSERT_TRUE(StepUntil([&] { return !Messages().empty(); }));
    // The refusal leaves the deletion standing. The result is the full term of 86400 seconds, not
    // the 82800 left after the hour that has passed.
    EXPECT_EQ(login.OnSelectRole(0), 86400);
    login.OnCancelDeleteRole(0);
    ASSERT_TRUE(StepUntil(isRedrawn));
    EXPECT_EQ(login.OnSelectRole(0), 0);

    // Role 8 is Bob. Once he is removed, Ann moves up to index 0.
    PBProto::PBMsgRemoveRoleResponse gone;
    gone.set_role_id(8);
    login.OnRemoveRoleResponse(&gone);
    EXPECT_EQ(texts(0), "Ann (12)|");
}

TEST_F(LoginTest, HearsTheServersClockAndWhetherServersMeet) {
    TestPeer peer;
    login.LoginEntrance("test", "123456", "127.0.0.1", std::to_string(peer.Port()));
    peer.Accept();
    PBProto::PBMsgServerTimerNotify clock;
    clock.set_time_stamp(1'700'000'000);
    PBProto::PBMsgKuafuChangeNotify meeting;
    meeting.set_kuafu(true);
    meeting.set_server_zone_id(9);
    // Both messages are sent in one piece, so the client has to separate them and handle them in
    // order.
    peer.Send(TestPeer::Response(PBProto::MSGID_CORE_SERVER_TIME_NOTIFY, Encode(clock)) +
              TestPeer::Response(PBProto::MSGID_CORE_KUAFU_CHANGE_NOTIFY, Encode(meeting)));
    // The zone is the last thing the second message reports. Once it is heard the other calls are
    // there too, and Heard leaves them in the record for the check below.
    ASSERT_TRUE(StepUntil([this] { return lua.Heard("CallMethodFromCS.SetCampRoomBgServerZoneId(9)"); }));
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre("CallMethodFromCS.SetServerTime(1700000000)", "CallMethodFromCS.KuaFuOpenState(true)",
                            "CallMethodFromCS.SetCampRoomBgServerZoneId(9)"));
    EXPECT_EQ(TimeManager::GetCurServerTime(), 1'700'000'000);
}

// Whoever has a role that needs the whole game waits for it before he chooses one.
TEST_F(LoginTest, AGrownRoleNeedsTheWholeGame) {
    // Takes the place of the real download: it loads nothing and keeps the callback, so the test
    // decides when the download is finished.
    struct Download : UpdateFlow {
        bool IsInitFileList() override { return true; }
        void ForceDownloadRes(const FileList::Entries&, engine::Delegate<void(int code)> done) override {
            completed = std::move(done);
        }
        engine::Delegate<void(int code)> completed;
    };
    Common::Resource::ResourceProcessor::s_isPartial = true;
    MiniUpdateController::instance().TakeBack({{.bundleName = "another.bundle"}});
    const auto wantAllFrom = [this](int level) {
        world.SetConfig<Common::Config::CfgMiniClientConfig>(
            "mini_client_config", engine::Format("download_all_new: true download_all_lv: {0}", level));
    };
    // Ann, at level 12, is the highest role of this account. A limit of 11 makes the login wait
    // for the download, while a limit of 12 below does not, so a role has to be above the limit.
    wantAllFrom(11);
    Download& download = UpdateFlow::Install(std::make_unique<Download>());
    LogIn("test");
    ASSERT_TRUE(StepUntil([&] { return bool(download.completed); }));
    EXPECT_EQ(State(), EGameStateType::Login);
    // Empties the callback before it runs, so that a callback found later can only come from a new
    // download.
    std::exchange(download.completed, {})(0);
    EXPECT_EQ(State(), EGameStateType::SelectRole);

    // The first row raises the limit to Ann's own level. The second goes back to the limit that
    // made the player wait, but asks for 2 to the power of 60 of free space; then the login goes
    // on without the download.
    const std::pair<int, std::int64_t> withoutWaiting[] = {{12, 0}, {11, std::int64_t(1) << 60}};
    for (const auto& [level, neededSpace] : withoutWaiting) {
        login.OnLogout();
        ASSERT_TRUE(Reach(EGameStateType::Login));
        wantAllFrom(level);
        MiniClientManager::s_NeedFreeSpaceSize = neededSpace;
        LogIn("test");
        ASSERT_TRUE(Reach(EGameStateType::SelectRole));
        EXPECT_FALSE(download.completed);
    }
}

// A player may have recorded how a role dances. The recording comes when it comes.
TEST_F(LoginTest, ARoleDancesOnceItsRecordingIsThere) {
    // Notes the machine and the file of each dance instead of starting one.
    struct Dances : Common::SimpleAnimations {
        std::unique_ptr<Common::SimpleAnimation> Start(Common::CharacterInstance&, std::int32_t machine,
                                                       const std::string& file) override {
            begun.push_back(std::to_string(machine) + " " + file);
            return {};
        }
        std::vector<std::string> begun;
    };
    const Dances& dances = Common::SimpleAnimations::Install(std::make_unique<Dances>());
    world.AnnounceDressedUser();
    world.AddSheet<Common::Config::CfgShenbing>(R"(id: 1 occu: 1 client { prefab: "sword" })");
    const HttpServer recordings([](const HttpRequest&) { return HttpAnswer{.body = "steps"}; });
    const std::string folder = ResourcePath::persistentBundlePath() + "/dongbu/";
    // The 33 returned here is the machine number expected in "33 jig".
    lua.Run("CallMethodFromCS = {GetDongbuSimpleAniFsm = function() return {33} end}");
    // Shows a role whose recording has the given file name and is fetched from the local server.
    const auto show = [&](RoleShow& shown, const char* file) {
        PBProto::PBAccRole4Login role;
        role.set_style(1);
        role.set_shenbing_id(1);
        role.mutable_role_dongbu()->set_file_id(file);
        role.mutable_role_dongbu()->set_action_url(recordings.Address());
        shown.Show(&role);
    };
    const auto arrives = [&](const std::string& file) {
        // Each attempt also moves the downloads on, then looks for the stored file.
        return StepUntil([&] {
            engine::Web::Update();
            return engine::FileExists(folder + file + ".anim");
        });
    };
    RoleShow shown;
    show(shown, "waltz");
    // Replaces the first role while neither recording has arrived. Both files are still stored,
    // but just the role now shown may dance.
    show(shown, "jig");
    EXPECT_THAT(dances.begun, IsEmpty());
    ASSERT_TRUE(arrives("waltz") && arrives("jig"));
    Pass(0);
    EXPECT_THAT(dances.begun, ElementsAre("33 jig")) << "the other role is gone";
}

TEST_F(LoginTest, MeasuresNames) {
    EXPECT_EQ(LoginManager::GetRoleNameLength(""), 0);
    // The letters count one each and the question mark two, so 1 + 1 + 2 makes 4. The two Chinese
    // characters below count two each.
    EXPECT_EQ(LoginManager::GetRoleNameLength("ab?"), 4);
    EXPECT_EQ(LoginManager::GetRoleNameLength("\u4e2d\u6587"), 4);
    // These are 13 characters with the space, which is too long.
    login.OnCreateRole("thirteen long", 1, 1);
    EXPECT_THAT(Messages(), ElementsAre("80022, {})"));
}
