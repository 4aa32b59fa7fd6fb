/*
 * Checks how native code and Lua call each other: by module name, through held handles and
 * delegates, and from inside coroutines. The fixture captures the log, holds one Lua state, runs
 * script text in it and moves engine time on. Calls by name give default values until Start has
 * been called. Waits of coroutines end in two steps, a frame that moves time and then
 * ResumeWaiting. Script errors come out as exceptions, read with ErrorOf, or as log lines,
 * depending on the way the function was called.
 */
#include <gmock/gmock.h>

#include <thread>

#include "client/lua/binding/LuaState.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "tests/support/lua/LuaCallRecorder.h"

using namespace Ombrin;
using engine::Delegate;
using engine::ValueList;
using testing::ElementsAre;
using testing::HasSubstr;
using Voltis::Util::Call;
using Voltis::Util::Invoke;

namespace {

template <class F>
std::string ErrorOf(F action) {
    try {
        action();
        return "no error";
    } catch (const std::exception& error) {
        return error.what();
    }
}

// The destructor body ends the services while the state still exists. Members then go in reverse
// order, so the log capture outlives the state.
class LuaCall : public testing::Test {
protected:
    ~LuaCall() override { engine::EndServices(); }
    void Run(const std::string& text) { lua.Run({text}, "=test"); }

    void Pass(float seconds) {
        engine::Frame::Step(seconds);
        lua.ResumeWaiting();
    }

    engine::LogCapture log;
    LuaState lua;
};

}

TEST_F(LuaCall, FindsFunctionsByNameOnEveryCall) {
    // __index raises on absent keys, so the missing Late below can give a default only if the
    // lookup bypasses metamethods.
    Run("Module = {Twice = function(n) return n * 2 end, Inner = {Deep = function() return 'deep' end}, Value = 5} "
        "setmetatable(Module, {__index = function() error('no metamethods') end})");
    EXPECT_EQ(Invoke<int>("Module", "Twice", 4), 0) << "not started yet";
    lua.Start();
    EXPECT_EQ(Invoke<int>("Module", "Twice", 4), 8);
    EXPECT_EQ(Invoke<std::string>("Module.Inner", "Deep"), "deep");
    EXPECT_EQ(Invoke<int>("", "Twice", 4), 0);
    EXPECT_EQ(Invoke<int>("Module", "Value"), 0);
    EXPECT_EQ(Invoke<float>("Module", ""), 0);
    EXPECT_EQ(Invoke<bool>("Missing.Inner", "Deep"), false);
    EXPECT_EQ(Invoke<std::string>("Module", "Late"), "");
    EXPECT_TRUE(log.Contains("Lua function Module.Late not exists"));

    // Late was just looked up in vain, and defining it has to be enough: a miss may not be
    // remembered.
    Run("function Module.Late(text) return text .. '!' end");
    EXPECT_EQ(Invoke<std::string>("Module", "Late", "now"), "now!");
}

TEST_F(LuaCall, GivesArgumentsAndResults) {
    lua.Start();
    Run("function Count(...) return select('#', ...) end Module = {Count = Count} "
        "function Module.First(a) return a end function Module.Nothing() end "
        "function Module.Sizes(list) return {list.Length, #list[1]} end");
    EXPECT_EQ(Invoke<int>("Module", "Count", ValueList{1, "two", nullptr, 4.5}), 1);
    // select('#') counts nils too, so nullptr and the empty LuaFunction must each keep their place
    // to reach 9.
    EXPECT_EQ(Invoke<int>("Module", "Count", 1, nullptr, "c", LuaFunction(), std::string("e"), 6.0f, true, 8u, 9LL), 9);
    // This is 2^53 + 1, which a double cannot hold; passed as a plain Lua number it would come
    // back as 9007199254740992.
    EXPECT_EQ(Invoke<std::int64_t>("Module", "First", std::int64_t(9007199254740993)), 9007199254740993);
    EXPECT_EQ(Invoke<int>("Module", "Nothing"), 0);
    // Lists count from zero in scripts: Length includes the null and gives 2, and list[1] is the
    // four letters of "four".
    EXPECT_THAT(Invoke<std::vector<int>>("Module", "Sizes", ValueList{nullptr, "four"}), ElementsAre(2, 4));
    EXPECT_THAT(ErrorOf([] { Invoke<int>("Module", "First", "text"); }),
                HasSubstr("gave a string in place of a number"));
}

TEST_F(LuaCall, BringsScriptErrorsOutWithTheirTraceback) {
    lua.Start();
    // Fail(2) goes through Back(1) and Back(0) before Fail(0) raises, so the error crosses native
    // code twice, yet the text may hold only one traceback.
    lua.Globals().Module("Native").Add({{"Back", [](int depth) { Call("Module", "Fail", depth); }}});
    Run("Module = {}\nfunction Module.Fail(depth) if depth == 0 then error('broken') end Native.Back(depth - 1) end");
    const std::string text = ErrorOf([] { Call("Module", "Fail", 2); });
    EXPECT_THAT(text, HasSubstr("test:2: broken"));
    EXPECT_EQ(text.find("stack traceback:"), text.rfind("stack traceback:")) << text;
    Run("function Module.Table() error(setmetatable({}, {__tostring = function() end})) end");
    EXPECT_THAT(ErrorOf([] { Call("Module", "Table"); }), HasSubstr("a script raised a table"));
}

TEST_F(LuaCall, SurvivesEndlessRecursionThroughNativeCode) {
    lua.Start();
    lua.Globals().Module("Native").Add({{"Back", [](const std::string& text) { Call("Module", "Again", text); }}});
    // Each round uses native stack as well, so the recursion must end as a Lua error first, and
    // the state must stay usable afterwards.
    Run("Module = {Again = function(text) Native.Back(text) end}");
    EXPECT_THAT(ErrorOf([] { Call("Module", "Again", "x"); }), HasSubstr("test:1: stack overflow"));
    Run("function Module.Again() Module.isFine = true end");
    Call("Module", "Again");
    EXPECT_EQ(lua.Run<bool>({"return Module.isFine"}, "=test"), true);
}

TEST_F(LuaCall, CallsBackFromInsideACoroutine) {
    lua.Start();
    lua.Globals().Module("Native").Add({{"Back", [](int value) { return Invoke<int>("Module", "Twice", value); }}});
    // results[1] becomes 4 at once; the step then holds back results[2] = 6 until a later frame,
    // when Native.Back is called from a resumed coroutine.
    Run("Module = {Twice = function(n) return n * 2 end} results = {}\n"
        "coroutine.start(function() results[1] = Native.Back(2) coroutine.step() results[2] = Native.Back(3) end)");
    Run("for i = 1, 3 do coroutine.start(function() coroutine.wait(i) results[2 + i] = i end) end\n"
        "coroutine.start(function() coroutine.wait(1) error('in a coroutine') end)");
    EXPECT_EQ(lua.Run<int>({"return #results"}, "=test"), 1);
    Pass(1.5f);
    // After 1.5 seconds the step and the wait of 1 are over: results[2] is 6 and there are three
    // entries, so 6 * 10 + 3 = 63.
    EXPECT_EQ(lua.Run<int>({"return results[2] * 10 + #results"}, "=test"), 63);
    EXPECT_TRUE(log.Contains("test:2: in a coroutine\nstack traceback:"));
    Pass(1.5f);
    EXPECT_EQ(lua.Run<int>({"return #results"}, "=test"), 5);
}

TEST_F(LuaCall, WaitsNeverEndEarly) {
    Pass(0.1f);
    // The next frame is long, and a script asks before the waits of that frame are looked through.
    engine::Frame::Step(2);
    Run("done = '' coroutine.start(function() coroutine.wait(1) done = done .. 'wait ' end)\n"
        "coroutine.start(function() coroutine.step() done = done .. 'step ' end)");
    lua.ResumeWaiting();
    // The 2 seconds passed before the wait was asked for, and a step needs a later frame, so
    // neither is done.
    EXPECT_EQ(lua.Run<std::string>({"return done"}, "=test"), "");
    Pass(0.5f);
    EXPECT_EQ(lua.Run<std::string>({"return done"}, "=test"), "step ");
    Pass(0.5f);
    EXPECT_EQ(lua.Run<std::string>({"return done"}, "=test"), "step wait ");
}

TEST_F(LuaCall, NoCoroutineDisturbsTheWaitsOfOthers) {
    lua.Start();
    lua.Globals().Module("Native").Add({{"Back", [] { Call("Module", "Wait"); }}});
    Run("notes = {} local function note(text) notes[#notes + 1] = text end\n"
        "coroutine.start(function() coroutine.step()\n"
        "  error(setmetatable({}, {__tostring = function() error 'no text' end})) end)\n"
        "local woken = coroutine.start(function() coroutine.step() note 'woken' coroutine.yield() note 'twice' end)\n"
        "coroutine.resume(woken)\n"
        "Module = {Wait = function() coroutine.step() end}\n"
        "coroutine.start(function() note(select(2, pcall(Native.Back)):match 'a coroutine.-\\n') coroutine.yield()\n"
        "  note 'woken by a wait that failed' end)\n"
        "coroutine.start(function() coroutine.step() note 'last' end)");
    Pass(1);
    // 'twice' is absent because a step still pending when its coroutine was resumed by hand must
    // not end a later yield. The wait refused inside native code likewise leaves nothing to
    // resume, and 'last' shows that an error in one coroutine does not stop the next.
    EXPECT_THAT(lua.Run<std::vector<std::string>>({"return notes"}, "=test"),
                ElementsAre("woken", "a coroutine can't wait while native code runs in it\n", "last"));
    EXPECT_TRUE(log.Contains("a script raised a table\nstack traceback:"));
}

TEST_F(LuaCall, PrintsToTheLog) {
    Run("print('a', nil, 2)");
    EXPECT_THAT(log.Lines(engine::LogLevel::Info), ElementsAre("a\tnil\t2"));
}

TEST_F(LuaCall, FinalizersMayAskForWhatIsFinalized) {
    const auto lamp = std::make_shared<std::string>("lamp");
    std::optional<LuaState> other(std::in_place);
    other->Globals().Add({{"Lamp", [&lamp] { return lamp; }}});
    // Finalizers run newest first, so kept goes before the proxy, whose __gc then asks for the
    // lamp while the state is closing.
    other->Run({"last = newproxy(true) getmetatable(last).__gc = function() Lamp() Lamp() end kept = Lamp()"}, "=test");
    other.reset();
    EXPECT_EQ(lamp.use_count(), 1);
}

TEST_F(LuaCall, HoldsFunctionsUntilDroppedDisposedOrClosed) {
    std::optional<LuaState> other(std::in_place);
    // Beat is a table with __call, which Find accepts like a function. Both add to one count,
    // hence 2, 5 and 6.
    other->Run({"count = 0 function Add(n) count = count + n return count end "
                "Beat = setmetatable({}, {__call = function(self, n) return Add(n) end})"},
               "=test");
    LuaFunction add = other->Find("Add");
    const LuaFunction beat = other->Find("Beat");
    const LuaFunction copy = add;
    EXPECT_EQ(add.Invoke<int>(2), 2);
    EXPECT_EQ(beat.Invoke<int>(3), 5);
    EXPECT_EQ(other->Find("Missing"), nullptr);

    const Delegate<int(int)> callback([copy](int n) { return copy ? copy.Invoke<int>(n) : -1; });
    EXPECT_EQ(callback(1), 6);
    // Disposal reaches all copies of the handle, also the one inside callback. Call then throws,
    // while Notify returns quietly.
    add.Dispose();
    EXPECT_EQ(copy, nullptr);
    EXPECT_EQ(callback(1), -1);
    EXPECT_EQ(ErrorOf([&] { copy.Call(1); }), "LuaFunction has been disposed");
    copy.Notify(1);

    const LuaFunction failing = other->Run<LuaFunction>({"return function() error('oops') end"}, "=test");
    failing.Notify();
    EXPECT_TRUE(log.Contains("test:1: oops"));
    std::thread([dropped = other->Find("Add")]() mutable { dropped = nullptr; }).join();
    other->FreeDropped();

    // Calls into Lua by name while the state that holds the object is closing; that call must come
    // to nothing.
    struct Farewell {
        ~Farewell() { Call("Module", "Bye"); }
    };
    other->Start();
    other->Globals().Add({{"Farewell", [] { return std::make_shared<Farewell>(); }}});
    other->Run({"kept = Farewell()"}, "=test");
    other.reset();
    EXPECT_EQ(beat, nullptr);
    beat.Notify(1);
}

TEST_F(LuaCall, MakesNativeCallbacksOfFunctions) {
    Delegate<int(int)> kept;
    lua.Globals().Module("System").Add({{"Func_int_int", [](const Delegate<int(int)>& callback) { return callback; }}});
    lua.Globals().Add({{"Keep", [&kept](const Delegate<int(int)>& callback) { kept = callback; }}});
    Run("made = System.Func_int_int(function(n) return n + 1 end) Keep(made)");
    EXPECT_EQ(kept(4), 5);
    const Delegate<int(int)> before = kept;
    Run("Keep(made)");
    EXPECT_EQ(kept, before);
    Run("Keep(function(n) return n + 2 end)");
    EXPECT_EQ(kept(4), 6);
    Run("Keep(nil)");
    EXPECT_EQ(kept, nullptr);

    // Whoever calls back goes on when the function fails.
    lua.Globals().Add({{"CallBack", [](const Delegate<void(int)>& callback) { callback(7); }}});
    // went is set after the callback raised, so the error was logged and did not unwind through
    // CallBack.
    Run("CallBack(function(n) got = n error('no film') end) went = true");
    EXPECT_TRUE(lua.Run<bool>({"return went and got == 7"}, "=test"));
    EXPECT_TRUE(log.Contains("no film"));
}

TEST_F(LuaCall, ReadsChunksThroughTheFinder) {
    std::string asked;
    const auto byteCode = lua.Run<std::string>({"return string.dump(function() Packed = true end)"}, "=dump");
    lua.SetChunkFinder([&](std::string_view name) -> std::optional<LuaChunk> {
        asked += std::string(name) + ";";
        if (name == "Logic/Game")
            return LuaChunk{"Game = Game or 0 Game = Game + 1 return {}"};
        // Both names give the same byte code, but only packed marks it as allowed; loose is
        // refused for its mode.
        if (name == "packed" || name == "loose")
            return LuaChunk{byteCode, name == "packed"};
        return std::nullopt;
    });
    lua.Require("Logic/Game");
    lua.Require("Logic/Game");
    lua.DoFile("Logic/Game");
    // The second Require runs nothing and asks nothing, while DoFile reads and runs the script
    // again: two runs, two questions.
    EXPECT_EQ(lua.Run<int>({"return Game"}, "=test"), 2);
    EXPECT_EQ(asked, "Logic/Game;Logic/Game;");
    EXPECT_THAT(ErrorOf([&] { lua.Require("Missing"); }), HasSubstr("no script 'Missing'"));
    EXPECT_THAT(ErrorOf([&] { lua.DoFile("loose"); }), HasSubstr("attempt to load chunk with wrong mode"));
    lua.DoFile("packed");
    EXPECT_TRUE(lua.Run<bool>({"return Packed"}, "=test"));
    EXPECT_THAT(ErrorOf([&] { Run("assert(loadstring(string.dump(function() end)))"); }), HasSubstr("wrong mode"));
    EXPECT_THAT(ErrorOf([&] { Run("require 'ffi'"); }), HasSubstr("no script 'ffi'"));
    // A nil value is what Lua reports for calling or indexing something absent, so these functions
    // must not be there for scripts.
    for (const char* door : {"debug.getregistry()", "debug.getupvalue(tostring, 1)", "debug.getupvalue(load, 1)",
                             "debug.sethook(print, 'c')", "package.loadlib('libc.so.6', '*')", "jit.attach(print)"})
        EXPECT_THAT(ErrorOf([&] { Run(door); }), HasSubstr("a nil value")) << door;
}

TEST(LuaCallRecorder, WritesCallsDownAndAnswers) {
    LuaCallRecorder lua;
    lua.Run("CallMethodFromCS = {GetUserLevel = function(bonus) return 12 + bonus end}");
    // Calls are written down with their arguments as Lua text, whether or not a script answers: 12
    // + 1 = 13 comes from the script, while GetYuanBao falls back to 0.
    Call("Game", "SetVersion", 3, "a\"b\n", nullptr, true);
    EXPECT_EQ(Invoke<int>("CallMethodFromCS", "GetUserLevel", 1), 13);
    EXPECT_EQ(Invoke<int>("CallMethodFromCS", "GetYuanBao"), 0);
    Call("CallMethodFromCS", "OnLoginSuc", ValueList{1.5, "Ann", ValueList{}});
    lua.Function("connected").Call(true);
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("Game.SetVersion(3, \"a\\\"b\\n\", nil, true)",
                                             "CallMethodFromCS.GetUserLevel(1)", "CallMethodFromCS.GetYuanBao()",
                                             "CallMethodFromCS.OnLoginSuc({1.5, \"Ann\", {}})", "connected(true)"));
    EXPECT_THAT(lua.TakeCalls(), ElementsAre());
}
