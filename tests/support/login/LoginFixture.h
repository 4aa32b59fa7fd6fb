/*
 * Runs the real login code of the client against a server in the same process, reached over the
 * local address. The constructor readies settings, states, network, entities and resources, in
 * that order, and starts the world last. Tests then call LogIn or EnterGame and wait with Reach,
 * Asked or ReachGame, which step frames until something is so. The calls to Lua and the reports of
 * failed logins are noted for checking.
 */
#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/neighbours/WebServices.h"
#include "client/core/storage/DES.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/LoginMsgHandler.h"
#include "client/net/manager/MsgHeartbeatManager.h"
#include "client/net/manager/NetworkForCore.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/resources/typed/SceneResManager.h"
#include "devserver/game/GameServer.h"
#include "engine/base/Address.h"
#include "engine/frame/Frame.h"
#include "schema/config/scene.pb.h"
#include "schema/protocol/entity.pb.h"
#include "tests/support/entities/EntityWorld.h"
#include "tests/support/net/TestPeer.h"

#include <gmock/gmock.h>

namespace Ombrin {

// Takes the place of the web services and sends nothing. Every request is answered with true, but
// only those that report a failed login leave a trace.
struct HeardReports : WebServices {
    bool StartWebQQPushRequest(const std::string& url, Callback, int, bool) override {
        // The name is compared in its encoded form, as it stands in the address. The "&" after it
        // keeps a longer name that begins alike from matching.
        if (url.find("action_id=" + engine::EncodeComponent("_登录失败") + "&") != url.npos) {
            // The reason is the name of the first parameter that begins with an underscore:
            // "&_timeout=1" gives "timeout". The 2 steps over "&_".
            const std::size_t reason = url.find("&_") + 2;
            failures.push_back(engine::DecodeComponent(url.substr(reason, url.find('=', reason) - reason)));
        }
        return true;
    }
    std::vector<std::string> failures;
};

// The client from the login state on, and a server to log in at. Network traffic takes no time on the game's clock:
// only Pass lets time-outs come.
class LoginFixture : public testing::Test {
protected:
    LoginFixture() {
        DES::SetKey("test-key");
        OwnChannel().set_chid("shop");
        OwnChannel().set_openqqpush(true);
        OwnChannel().set_qq_pushurl("push?");
        // The states must be known before EnterState can go to the first of them.
        for (const auto type :
             {EGameStateType::Login, EGameStateType::CreateRole, EGameStateType::SelectRole, EGameStateType::Game})
            ClientStateMgr::GetInstance().AddState(std::make_unique<GameState>(type));
        ClientStateMgr::GetInstance().EnterState(EGameStateType::Login);
        InstallNetworkForCore();
        InstallEntities();
        engine::Service<MsgHandle::LoginMsgHandler>::Get().RegisterMsgHandler();
        engine::Service<MsgHandle::HeartbeatMsgHandler>::Get().RegisterMsgHandler();
        AddResourceTypes();
        // The scene's name ties three things together: the bundle's file, the scene in it and
        // scene_res in the sheet. They have to change together.
        world.Write("scenes/shore.bundle", {{"shore.scene", R"({"children":[{"name":"shore"}]})"}});
        world.AddSheet<Common::Config::CfgSceneSheet>(R"(id: 999 client { scene_res: "shore" })");
        world.Start();
        // Drops the calls noted during the start, so that they do not mix with those of the test.
        lua.TakeCalls();
        // Nobody has logged in within the first seconds of the clock.
        Pass(10);
    }

    // The world the server starts with: one account with two roles, and two scenes. Ann comes
    // first in the list and has the higher level, but Bob has the later login, 9 against 5, so an
    // order by time differs from the other two.
    static DevServer::World MakeWorld() {
        DevServer::World world;
        google::protobuf::TextFormat::ParseFromString(R"(
            account {
                name: "test" password: "123456"
                role { role_id: 7 role_name: "Ann" role_lv: 12 last_login_sec: 5 }
                role { role_id: 8 role_name: "Bob" role_lv: 3 last_login_sec: 9 }
            }
            scene { id: 1 start { x: 2 } entity { entity_id: 50 entity_type: 2 sheet_id: 2 } }
            scene { id: 2 })",
                                                      &world);
        return world;
    }

    static void Pass(double seconds) { engine::Frame::Step(seconds); }
    static EGameStateType State() { return ClientStateMgr::GetInstance().cur_stateType(); }
    // What loads takes a while by that clock, too.
    static bool Reach(EGameStateType state) {
        // StepUntil alone steps frames of no length. While a scene loads, each check adds 0.1
        // seconds, so that loading can get on; otherwise the clock stands still and no time-out
        // comes nearer.
        return StepUntil([=] {
            if (Common::Resource::SceneResManager::GetInstance().isLoadingScene())
                Pass(0.1);
            return State() == state;
        });
    }
    // The server has heard as many requests of a kind.
    bool Asked(const char* request, int count = 1) {
        // More requests than asked for are enough too. A test that needs an exact number must
        // compare the count itself.
        return StepUntil([=, this] { return server.Count(request) >= count; });
    }
    void LogIn(const std::string& account) {
        // The password is that of the account "test", so a test of a wrong login varies the name.
        login.LoginEntrance(account, "123456", "127.0.0.1", std::to_string(server.Port()));
    }
    void EnterGame() {
        LogIn("test");
        // A failed ASSERT leaves only this method, not the test that called it.
        ASSERT_TRUE(Reach(EGameStateType::SelectRole));
        login.JoinGame(0);
        ASSERT_TRUE(ReachGame());
    }
    // The server's last word of an entry comes in a message of its own, maybe some frames later.
    bool ReachGame() {
        return Reach(EGameStateType::Game) &&
               StepUntil([this] { return lua.Heard("CallMethodFromCS.PushClientEvent(11158, true, 0, {})"); });
    }

    // The order of the members matters: lua refers into world, so world comes first, and all of
    // them stand before the constructor's body uses them.
    engine::LogCapture log;
    EntityWorld world;
    LuaCallRecorder& lua = world.lua();
    HeardReports& reports = WebServices::Install(std::make_unique<HeardReports>());
    GameServer server{MakeWorld()};
    LoginManager& login = LoginManager::GetInstance();

private:
    // The part of the main loop that counts here.
    engine::PhaseStep m_loop{engine::Phase::EachFrame, [] { BaseManager::UpdateAll(engine::Clock::FrameTime()); }, 1};
};

}
