/*
 * Runs a whole first start of the client against a local server that plays the operator. The
 * fixture installs the services, stores an account and starts the application; frames are then
 * stepped until the channel record arrives, the game starts and its milestones reach the server.
 * The test goes on to log in with a good token and then with a forged one. Everything advances
 * through Step, so waiting without it would get nowhere.
 */
#include <thread>

#include "NotedNeighbours.h"
#include "client/core/app/AppFacade.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/platform/sdk/PlatformForCore.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/web/WebRequestorManager.h"
#include "devserver/operator/OperatorServices.h"
#include "engine/base/Address.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using testing::ElementsAre;

namespace {

// The channel record comes while the client starts, and names the operator's servers.
struct LateChannel : NotedResources {
    // The record arrives in a later step. The flag is set before StartGame so that the code
    // started there already finds the channel.
    void LoadPlatFromInfo() override {
        Later([this] {
            isKnown = true;
            OmbrinGame::Instance()->StartGame();
        });
    }
    // Logged before the base class goes on; the test expects the platform to hear of it as
    // "newUpdate".
    void StartUpdate() override {
        StartUpLogUtil::AddLog("Update");
        NotedResources::StartUpdate();
    }
    // Null until the record has arrived, which is what the client meets in its first frames.
    const ADIDConfig* Channel() override { return isKnown ? &channel : nullptr; }
    std::string GetLoginSecurityURL(const std::string& token) override {
        // The token has to be encoded, as "known token" contains a blank that may not stand in a
        // query.
        return server + "/qj/login_security_xiaoq?token=" + engine::EncodeComponent(token);
    }

    bool isKnown = false;
    std::string server;
};

class FirstStartTest : public testing::Test {
protected:
    FirstStartTest() {
        // Static flags outlive the services, so they are set back before the start.
        OmbrinGame::s_SDKInitialized = OmbrinGame::s_IsLuaReady = false;
        engine::Folders::Use({m_folder / "packaged", m_folder / "resources", m_folder / "data", {}});
        LateChannel& resources = ResourceServices::Install(std::make_unique<LateChannel>());
        // The members are built before this body runs, so the server already has its address.
        resources.server = server.Address();
        resources.channel = {.QQ_pushUrl = server.Address() + "/push/platform?",
                             .TavoPushUrl = server.Address() + "/push/publisher",
                             .OpenQQPush = true,
                             .GameInitLog = true};
        WorldServices::Install(std::make_unique<NotedWorld>());
        PlatformServices::Install(std::make_unique<PlatformForCore>());
        InstallWebForCore();
        ZkSDKInterface::Instance();
        SetAccount("known token");
        // Services, folders and account are all in place before the game object and StartUp, which
        // begin to use them.
        engine::Object::Create("GameManager");
        AppFacade::Instance().StartUp();
    }
    ~FirstStartTest() override {
        // Ends the services while the server, the answer step and the folder still exist, and only
        // then forgets the folder paths.
        engine::EndServices();
        engine::Folders::Use({});
    }

    // The token goes into the JSON as it is, so it must not contain quotes or backslashes.
    void SetAccount(const std::string& token) {
        engine::ReplaceFile(
            m_folder / "data/phone.json",
            R"({"channelSdk": {"checksToken": true, "account": {"userId": "7", "userName": "Ann", "token": ")" + token +
                "\"}}}");
    }
    // Leaves the server some time.
    static void Step() {
        engine::Frame::Step(0.02);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    static bool StepUntil(const std::function<bool()>& isTrue) {
        // 5000 frames make 100 seconds of frame time but at least 5 seconds of real time, which
        // bounds the wait for the server.
        for (int frame = 0; frame < 5000; ++frame) {
            if (isTrue())
                return true;
            Step();
        }
        return false;
    }
    // The milestones by the time at which they were reached: two requests may overtake one another.
    static std::vector<std::string> Milestones(const std::vector<OperatorServices::Event>& events, const char* time) {
        // The time stands first in the pair, so sorting orders by time and uses the name only for
        // ties.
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

    // Declared first, so the capture is already running during the start in the constructor.
    engine::LogCapture log;
    ScratchFolder m_folder;
    // Stands before the server, which answers from its end points; members are destroyed in
    // reverse order, so the server goes first.
    OperatorServices services{{"known token"}};
    HttpServer server{ByEndPoint(services.EndPoints())};
    // Lets each frame take in web answers during its Results phase.
    engine::PhaseStep answers{engine::Phase::Results, engine::Web::Update};
    LuaCallRecorder lua;
};

}

TEST_F(FirstStartTest, TheOperatorHearsOfEveryMilestoneAndChecksTheLogin) {
    const auto publisher = [this] { return Milestones(services.PublisherEvents(), "start_time"); };
    const auto platform = [this] { return Milestones(services.PlatformEvents(), "_start_time"); };
    // The result is not asserted: after a timeout the comparisons below show which milestones are
    // missing.
    StepUntil([&] { return publisher().size() == 7 && platform().size() == 2; });
    EXPECT_THAT(publisher(), ElementsAre("n10001", "n20080", "n20081", "n30001", "n30002", "n30003", "n30004"));
    EXPECT_THAT(platform(), ElementsAre("newZkSDKOnInitSuc", "newUpdate"));

    std::vector<std::string> users;
    ZkSDKInterface& sdk = ZkSDKInterface::Instance();
    sdk.OnLoginSuc = engine::Delegate<void(const ZkLoginResult&)>(
        [&](const ZkLoginResult& result) { users.push_back(result.username); });
    sdk.Login();
    ASSERT_TRUE(StepUntil([&] { return !users.empty(); }));
    EXPECT_THAT(users, ElementsAre("Ann"));

    // The server accepts only "known token", so whatever checks the stored account from here on is
    // refused.
    SetAccount("forged token");
    sdk.Logout();
    // Throws away the calls recorded so far, so that the next ones belong to the refused login.
    lua.TakeCalls();
    std::vector<std::string> calls;
    ASSERT_TRUE(StepUntil([&] {
        calls = lua.TakeCalls();
        return !calls.empty();
    }));
    // The refusal reaches the scripts as event 2018 with false and an empty name, although Login
    // was not called again.
    EXPECT_THAT(calls, ElementsAre("CallMethodFromCS.PushClientEvent(2018, true, 0, {false, \"\"})"));
    // It is up to the player to try again.
    for (int frame = 0; frame < 50; ++frame)
        Step();
    // Fifty frames, one second of frame time, pass without another call, so there is no retry.
    EXPECT_THAT(lua.TakeCalls(), testing::IsEmpty());
    // The success delegate was not called for the forged token.
    EXPECT_EQ(users.size(), 1u);
    // Neither the query that carries a token nor the token itself may show up in the log.
    EXPECT_FALSE(log.Contains("token=") || log.Contains("known token"));
}
