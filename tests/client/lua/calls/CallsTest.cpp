/*
 * Checks the static calls from the client into the script table CallMethodFromCS, using a recorder
 * that writes them down. A test may give the recorder Lua functions that answer, and then looks at
 * results, out parameters and recorded calls. TakeCalls empties the list, so each use sees only
 * what came since the last one.
 */
#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/base/Service.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using Calls = CallLuaMethodManager;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class CallsTest : public testing::Test {
protected:
    ~CallsTest() override { engine::EndServices(); }

    LuaCallRecorder lua;
};

}

TEST_F(CallsTest, InputReachesOnlyScriptsThatAskedForIt) {
    // Only the types 1 to 6 can be registered; -1, 0 and 7 are ignored, so nothing is heard below.
    for (const int type : {-1, 0, 7})
        Calls::Register(type, true);
    for (int type = -1; type <= 7; ++type)
        Calls::OnCallLuaMethod(type);
    EXPECT_THAT(lua.TakeCalls(), IsEmpty());

    for (int type = 1; type <= 6; ++type)
        Calls::Register(type, true);
    // All six get an argument list, but only the last, MoveCallBack, passes it on.
    for (int type = -1; type <= 7; ++type)
        Calls::OnCallLuaMethod(type, engine::ValueList{true});
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre("CallMethodFromCS.OnJoystickMoveSta()", "CallMethodFromCS.OnJoystickMoveEnd()",
                            "CallMethodFromCS.DoJoystickMoveEnd()", "CallMethodFromCS.OnStopFindingPath()",
                            "CallMethodFromCS.UseSkillBySlot()", "CallMethodFromCS.MoveCallBack({true})"));
    Calls::Register(ECLM_UseSkillBySlot, false);
    Calls::OnCallLuaMethod(ECLM_UseSkillBySlot);
    EXPECT_THAT(lua.TakeCalls(), IsEmpty());
}

TEST_F(CallsTest, ACodeOtherThanSuccessIsShown) {
    // 0 is the success code and stays out of the scripts; -3 goes to ParseMsgCode with its
    // arguments as one list.
    EXPECT_TRUE(Calls::ParseReturnCode(0, {"unused"}));
    EXPECT_FALSE(Calls::ParseReturnCode(-3, {"Ann", 5}));
    Calls::CallLuaMethodToLua("OnLoginPlatfrom", {"shop", 7});
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.ParseMsgCode(-3, {\"Ann\", 5})",
                                             "CallMethodFromCS.OnLoginPlatfrom({\"shop\", 7})"));
}

TEST_F(CallsTest, WhatTheScriptsRaiseIsLoggedAndStopsNoCaller) {
    const engine::LogCapture log;
    // One function raises text and the other a table, and both must end as one log line each,
    // hence the count of 2.
    lua.Run("CallMethodFromCS = {LoginFail = function() error('no panel') end, GetYuanBao = function() error({}) end}");
    Calls::LoginFail();
    EXPECT_EQ(Calls::GetYuanBao(), 0);
    EXPECT_TRUE(log.Contains("no panel"));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2u);
}

TEST_F(CallsTest, ReadsTheBackgroundOfTheLoadingScreen) {
    const struct {
        const char* answer;
        std::string name;
        bool showsTips;
    } cases[] = {
        {"{'forest', 1}", "forest", true},
        {"{'forest', '0'}", "forest", false},
        {"{'forest', 'many'}", "forest", false},
        {"{'forest'}", "", true},
        {"nil", "", true},
    };
    for (const auto& [answer, name, showsTips] : cases) {
        lua.Run(std::string("CallMethodFromCS = {GetLoadingBgTexPath = function() return ") + answer + " end}");
        // Starts as the opposite of the expected value, so a flag left alone is noticed.
        bool isShowTips = !showsTips;
        EXPECT_EQ(Calls::GetLoadingBgTexPath(3, isShowTips, "old"), name) << answer;
        EXPECT_EQ(isShowTips, showsTips) << answer;
    }
    lua.TakeCalls();
    // With the switch off, no script is asked, the names are empty and the flag keeps its value.
    LoadingServices::s_EnableChangeBg = false;
    bool isShowTips = false;
    EXPECT_EQ(Calls::GetLoadingBgTexPath(3, isShowTips, "old") + Calls::GetPreLoadingBgTexPath() +
                  Calls::GetLoadingBgTexPathByLevel(3),
              "");
    EXPECT_FALSE(isShowTips);
    EXPECT_THAT(lua.TakeCalls(), IsEmpty());
}

TEST_F(CallsTest, ReadsRecordsOutOfMixedArrays) {
    // Records take three numbers each. {4, 'none', 6} fails on its text, {7, 3e9, 9} on a value
    // beyond a 32-bit int, and the 10 alone is no full record, so only the first remains, with '2'
    // read as 2.
    lua.Run(R"(CallMethodFromCS = {
        GetCinemraReplaceInfo = function() return {1, '2', 3, 4, 'none', 6, 7, 3e9, 9, 10} end,
        GetDongbuSimpleAniFsm = function() return {'12', 'x'} end,
        IsFunctionNPC = function() return 5 end,
    })");
    EXPECT_THAT(Calls::GetCinemraReplaceInfo("duel"), ElementsAre(CinemraReplaceInfo{1, 2, 3}));
    int fashion = 9, function = 0;
    EXPECT_EQ(Calls::GetDongbuSimpleAniFsm(1, 2, 3, 4, "model", fashion), 12);
    EXPECT_EQ(fashion, 0);
    EXPECT_TRUE(Calls::IsFunctionNPC(3, function));
    EXPECT_EQ(function, 5);
}

TEST_F(CallsTest, ThePlayersEntityAnswersWhatTheScriptsDoNotKnow) {
    struct Entities : EntityServices {
        std::optional<UserFacts> User() override { return UserFacts{.roleLevel = 30, .roleVipLevel = 4}; }
    };
    EXPECT_EQ(Calls::GetUserLevel(), 0);
    EntityServices::Install(std::make_unique<Entities>());
    // Without a script function the level comes from the entity; once a script answers 31, that
    // wins over 30.
    EXPECT_EQ(Calls::GetUserLevel(), 30);
    EXPECT_EQ(Calls::GetUserVipLevel(), 4);
    lua.Run("CallMethodFromCS = {GetUserLevel = function() return 31 end}");
    EXPECT_EQ(Calls::GetUserLevel(), 31);
}
