#include "client/api/NetManagerToLua.h"
#include "client/lua/binding/LuaState.h"
#include "client/net/login/LoginManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "engine/frame/Frame.h"
#include "schema/codec/Codec.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/net/TestPeer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using testing::ElementsAre;

namespace {

class NetworkLuaTest : public testing::Test {
protected:
    NetworkLuaTest() {
        LuaModule globals = lua.Globals();
        AddNetworkToScripts(globals);
        globals.Add({{"GetNetManager", [] { return &NetManagerToLua::GetInstance(); }},
                     {"GetLoginManager", [] { return &LoginManager::GetInstance(); }},
                     {"Note", [this](const std::string& text) { notes.push_back(text); }}});
        Run("net, login = GetNetManager(), GetLoginManager()");
    }
    ~NetworkLuaTest() override { engine::EndServices(); }

    template <class R = void>
    R Run(const std::string& script) {
        return lua.Run<R>({script}, "=test");
    }

    ScratchFolder m_folder;
    std::vector<std::string> notes;
    LuaState lua;
};

}

TEST_F(NetworkLuaTest, ScriptsTalkToAServer) {
    TestPeer peer;
    Run("net:Register(65554, function(id, body) Note(id .. ':' .. #body .. ':' .. body) end)");
    Run("net:Connect('127.0.0.1', " + std::to_string(peer.Port()) +
        ", function(ok) Note(tostring(ok)); net:Send(65553, 'a\\0b') end)");
    peer.Accept();
    ASSERT_TRUE(StepUntil([&] { return !notes.empty(); }));
    Run("net:RegisterDisconnectDelegate(function() Note('lost') end)");
    EXPECT_EQ(peer.ReceiveRequest(), std::pair(65553, std::string("a\0b", 3)));
    Run("net:Send(65553, nil) net:Send(65555, 'next')");
    EXPECT_EQ(peer.ReceiveRequest(), std::pair(65555, std::string("next"))) << "without bytes there is no message";
    peer.Send(TestPeer::Response(65554, "xy") + TestPeer::Response(65554));
    ASSERT_TRUE(StepUntil([&] { return notes.size() == 3; }));
    Run("net:UnRegister(65554); net:DisConnect(0, 2)");
    ASSERT_TRUE(StepUntil([&] { return notes.size() == 4; }));
    EXPECT_THAT(notes, ElementsAre("true", "65554:2:xy", "65554:0:", "lost"));
}

TEST_F(NetworkLuaTest, AMissingRecordIsNoError) {
    Run("CallMethodFromCS = {ParseMsgCode = function(code) Note(tostring(code)) end}");
    lua.Start();
    Run("login:StartLogin(nil) login:OnSwitchServerNotify(nil) login:OnRemoveRoleResponse(nil)\n"
        "login:OnRecoverRoleResponse(nil)");
    EXPECT_THAT(notes, ElementsAre());
    Run("login:OnAddInGameResponse(65602, nil) login:OnEnterGameSceneResponse(65650, nil)");
    EXPECT_THAT(notes, ElementsAre("80012", "80018", "80015", "80018")) << "and there is no scene for the login here";
}

TEST_F(NetworkLuaTest, ErrorsCountArgumentsAsTheScriptDoes) {
    const auto errorOf = [this](const std::string& call) {
        const auto text = Run<std::string>("return select(2, pcall(function() " + call + " end))");
        return text.substr(text.rfind(": ") + 2);
    };
    EXPECT_EQ(errorOf("net:Send({}, 'a')"), "argument 1 has to be a number, not a table");
    EXPECT_EQ(errorOf("net:Send(1)"), "takes 2 arguments, not 1");
    EXPECT_EQ(errorOf("login:OnRemoveRoleResponse(1, 'a')"), "takes 1 argument, not 2");
}

TEST_F(NetworkLuaTest, ScriptsSetTimers) {
    const auto set = [this](double seconds, const std::string& name) {
        return Run<int>("return net:Vp_TimerIn(" + std::to_string(seconds) + ", function() Note('" + name + "') end)");
    };
    EXPECT_EQ(set(1, "first"), 0);
    EXPECT_EQ(set(1, "second"), 1);
    EXPECT_EQ(set(1, "third"), 2);
    EXPECT_EQ(Run<int>("return net:Vp_TimerIn(1.5, nil)"), -1);
    Run("for _, handle in ipairs{0, 2, 2, -1, 9} do net:Vp_TimerCancel(handle) end");
    engine::Frame::Step(2);
    EXPECT_THAT(notes, ElementsAre("second"));
    EXPECT_EQ(set(1, "fourth"), 3);
    PBProto::PBMsgEnterGameSceneResponse entry;
    LoginManager::GetInstance().OnEnterGameSceneResponse(&entry);
    set(1, "in the game");
    engine::Frame::Step(2);
    EXPECT_THAT(notes, ElementsAre("second", "in the game"));
}

TEST_F(NetworkLuaTest, ScriptsSeeTheLoginManager) {
    Account::Get().id = 5;
    EXPECT_EQ(Run<int>("return login.AccId + login.roleCount"), 5);
    EXPECT_EQ(Run<int>("login.disConnectRetCode = -16110; return login.disConnectRetCode"), -16110);
    EXPECT_EQ(Run<std::string>("return login:GetRoleInfoStr(0, nil, nil, nil, nil)"), "");
    EXPECT_EQ(Run<int>("return login:GetRoleNameLength('ab?')"), 4);
    PBProto::PBMsgNewRoleResponse reply;
    reply.mutable_acc_role_list()->add_acc_role()->set_role_lv(9);
    Run<LuaFunction>("return function(body) login:OnNewRoleResponse(65618, body) end").Call(Encode(reply));
    EXPECT_EQ(Run<int>("return login:GetRoleLoginLevelByIndex(0)"), 9);
    EXPECT_TRUE(Run<bool>("return login == LoginManager.New()"));
}

TEST_F(NetworkLuaTest, ScriptsTellWhatTheChannelSays) {
    const engine::LogCapture log;
    ZkSDKInterface::Instance().OnLoginSuc = ZkSDKInterface::LoginSucHandler(
        [this](const ZkLoginResult& user) { notes.push_back(user.userID + " " + user.token); });
    Run(R"(login:SDKInfoUpData(10, 1, 2, 3, 4, "n40021")
        login:OnLoginSuc('{"isSuc": true, "isSwitchAccount": false, "userID": "u1", "token": "t1"}'))");
    EXPECT_TRUE(log.Contains("StartUpLogUtil Push Cache n40021"));
    EXPECT_THAT(notes, ElementsAre("u1 t1"));
}
