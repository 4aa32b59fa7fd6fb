/*
 * Drives the network manager through its singleton, with a Lua recorder as the script side and
 * hand-stepped frame time, to check how return codes reach the script and when a reconnect is
 * asked for.
 */
#include "client/net/manager/NetManager.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using engine::Frame;
using testing::ElementsAre;

namespace {

class NetManagerTest : public testing::Test {
protected:
    ~NetManagerTest() override { engine::EndServices(); }

    LuaCallRecorder lua;
    NetManager& network = NetManager::GetInstance();
};

}

TEST_F(NetManagerTest, ShowsEveryCodeButSuccess) {
    // The script raises an error for code 7; HandleReturnCode must still return false and the call
    // must still be recorded.
    lua.Run("CallMethodFromCS = {ParseMsgCode = function(code) if code == 7 then error('no text') end end}");
    EXPECT_TRUE(NetManager::HandleReturnCode(0));
    EXPECT_FALSE(NetManager::HandleReturnCode(-5, {"Ann"}));
    EXPECT_FALSE(NetManager::HandleReturnCode(7));
    EXPECT_THAT(lua.TakeCalls(),
                ElementsAre("CallMethodFromCS.ParseMsgCode(-5, {\"Ann\"})", "CallMethodFromCS.ParseMsgCode(7, {})"));
}

TEST_F(NetManagerTest, ReconnectsWithinAWindow) {
    int asked = 0;
    network.LinkDead.Add(engine::Delegate<void(bool)>([&](bool) { ++asked; }));
    const auto openAndStep = [&](double seconds) {
        // AutoReconnect opens the window and ReconnectStep decides: 1 second later LinkDead fires,
        // 2.1 seconds later it does not.
        network.AutoReconnect();
        Frame::Step(seconds);
        network.ReconnectStep();
        return std::exchange(asked, 0);
    };
    EXPECT_EQ(openAndStep(2.1), 0) << "too late";
    EXPECT_EQ(openAndStep(1), 1);
    network.StopAutoReconnect();
    EXPECT_EQ(openAndStep(1), 0) << "it has only just been tried";
    Frame::Step(30);
    network.SetAutoReconnectFlag(false);
    EXPECT_EQ(openAndStep(1), 0);
    network.SetAutoReconnectFlag(true);
    // No wait since the refusal above, so the flag alone caused it.
    EXPECT_EQ(openAndStep(1), 1);
}
