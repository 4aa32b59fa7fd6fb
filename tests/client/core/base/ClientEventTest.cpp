/*
 * Checks the event bus: immediate and deferred events, handlers that come, leave, die or throw
 * while events run, and the way events reach Lua. Handlers note their names in a diary, and the
 * tests compare its order. Raise runs handlers at once, while deferred events wait for Update,
 * whose argument is the time passed.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/core/base/InterimTaskManager.h"
#include "engine/base/Log.h"
#include "tests/support/lua/LuaCallRecorder.h"

using namespace Ombrin::Common;
using namespace Ombrin::Common::ClientEvent;
using Event = Ombrin::Common::ClientEvent::ClientEvent;

namespace {

class ClientEventTest : public testing::Test, public engine::Mortal {
protected:
    // The bus ends before the diary goes, which its handlers write to.
    ~ClientEventTest() override { engine::EndServices(); }

    ClientEventManager& Bus() { return ClientEventManager::GetInstance(); }
    // Notes its name at each event, then does what else it is told.
    EventDelegate Noting(std::string name, std::function<void()> act = {}) {
        // Name and action are captured by value, as the handler outlives this call.
        return engine::Bind(this, [this, name, act](const Event&) {
            diary.push_back(name);
            if (act)
                act();
        });
    }

    std::vector<std::string> diary;
    using Diary = std::vector<std::string>;
};

}

TEST_F(ClientEventTest, DeferredPushesWithoutArgumentsMergeAndWaitForTheirTimeLock) {
    Bus().RegisterEvent(1, Noting("one"));
    Bus().RegisterEvent(2, Noting("two"));
    // Two pushes of event 1 without arguments become one. The push of event 2 with arguments is
    // kept apart from the locked one and has no lock of its own.
    Bus().RaiseOnceLater(1);
    Bus().RaiseOnceLater(1);
    Bus().RaiseOnceLater(2, 0.5f);
    Bus().RaiseLater(2, {7});
    // An immediate event does not use up the deferred one, which still runs in the next Update.
    Bus().Raise(1);
    EXPECT_EQ(diary, (Diary{"one"}));
    Bus().Update(0.25f);
    // The second "one" is the merged push; "two" comes from the push that carries 7, since only
    // 0.25 of the 0.5 seconds have passed.
    EXPECT_EQ(diary, (Diary{"one", "one", "two"}));
    Bus().Update(0.25f);
    // Now 0.25 + 0.25 reaches the lock of 0.5 and the held push runs. The long Update that follows
    // finds nothing left.
    EXPECT_EQ(diary, (Diary{"one", "one", "two", "two"}));
    Bus().Update(1);
    EXPECT_EQ(diary.size(), 4u);
}

TEST_F(ClientEventTest, NobodyMissesAnEventBecauseAnotherHandlerLeaves) {
    // Declared ahead of its value because the handler refers to the delegate in order to remove
    // itself.
    EventDelegate leaving;
    leaving = Noting("leaves", [&] { Bus().UnRegisterEvent(1, leaving); });
    Bus().RegisterEvent(1, leaving);
    Bus().RegisterEvent(1, Noting("next"));
    // The added handler is created once and registered anew at each event. It appears only once in
    // the second round, so registering the same delegate again does not double it.
    Bus().RegisterEvent(1, Noting("adds", [this, added = Noting("added")] { Bus().RegisterEvent(1, added); }));
    InterimTaskManager::GetInstance().AddInterimTask(1, engine::Bind(this, [this] { diary.push_back("interim"); }));
    Bus().RegisterEvent(1, Noting("last"));

    Bus().Raise(1);
    // A handler added during the event still runs in that event, at the end. The interim task
    // takes its turn in registration order and is gone by the second round.
    EXPECT_EQ(std::exchange(diary, {}), (Diary{"leaves", "next", "adds", "interim", "last", "added"}));
    Bus().Raise(1);
    EXPECT_EQ(diary, (Diary{"next", "adds", "last", "added"}));
}

TEST_F(ClientEventTest, TheDeadAreForgottenAlsoWithoutAnEvent) {
    const auto held = std::make_shared<int>();
    {
        // The panel dies at the end of this block without unregistering its handler.
        engine::Mortal panel;
        Bus().RegisterEvent(1, engine::Bind(&panel, [held](const Event&) {}));
    }
    Bus().RegisterEvent(1, Noting("next panel"));
    // The handler held a copy of the pointer. A count of 1 means that it was released by the next
    // registration for the event, without a Raise.
    EXPECT_EQ(held.use_count(), 1);
}

TEST_F(ClientEventTest, AFailingHandlerIsNamedAndTheOthersRun) {
    const engine::LogCapture log;
    Bus().RegisterEvent(9, Noting("fails", [] { throw std::runtime_error("no lamp"); }));
    Bus().RegisterEvent(9, Noting("runs"));
    Bus().Raise(9);
    EXPECT_EQ(diary, (Diary{"fails", "runs"}));
    // The log names the event as well as the message of the exception.
    EXPECT_TRUE(log.Contains("9 ---- "));
    EXPECT_TRUE(log.Contains("no lamp"));
}

TEST_F(ClientEventTest, EventsThatHandlersPushAreReachedInTheSameStep) {
    // Event 2 is pushed while Update is already running and must not wait for the next one.
    Bus().RegisterEvent(1, Noting("first", [this] { Bus().RaiseOnceLater(2); }));
    Bus().RegisterEvent(2, Noting("second"));
    Bus().RaiseOnceLater(1);
    Bus().Update(0.1f);
    EXPECT_EQ(diary, (Diary{"first", "second"}));
}

TEST_F(ClientEventTest, ArgumentsOfAnotherKindReadAsEmpty) {
    const Event event(1, 0, {5, 2.5, "text", true});
    // Numbers convert among themselves, so the integer 5 reads as a double. Text does not turn
    // into a number, nor 5 into true, and an index outside 0 to 3 gives the empty value too.
    EXPECT_EQ(event.GetParameter<double>(0), 5);
    EXPECT_EQ(event.GetParameter<float>(1), 2.5f);
    EXPECT_EQ(event.GetParameter<int>(2), 0);
    EXPECT_EQ(event.GetParameter<std::string>(2), "text");
    EXPECT_TRUE(event.GetParameter<bool>(3));
    EXPECT_FALSE(event.GetParameter<bool>(0));
    EXPECT_EQ(event.GetParameter<int>(4), 0);
    EXPECT_EQ(event.GetParameter<int>(-1), 0);
}

TEST_F(ClientEventTest, EventsForScriptsGoStraightToTheirFunction) {
    Ombrin::LuaCallRecorder lua;
    // Neither call needs an Update of the bus. The second argument passed to the script tells them
    // apart: true for RaiseInLua, false for RaiseInLuaLater.
    ClientEventManager::RaiseInLua(CE_SDK_Login_Suc, {false, "Ann"});
    ClientEventManager::RaiseInLuaLater(CE_Notice_Load_Success);
    EXPECT_THAT(lua.TakeCalls(),
                testing::ElementsAre("CallMethodFromCS.PushClientEvent(2018, true, 0, {false, \"Ann\"})",
                                     "CallMethodFromCS.PushClientEvent(2010, false, 0, {})"));
}
