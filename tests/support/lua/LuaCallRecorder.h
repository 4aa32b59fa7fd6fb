#pragma once

#include "client/lua/binding/LuaState.h"

namespace Ombrin {

// Stands in for the scripts and writes down each call that native code makes:
//
//     LuaCallRecorder lua;
//     lua.Run("CallMethodFromCS = {GetUserLevel = function() return 12 end}");
//     ...
//     EXPECT_THAT(lua.TakeCalls(), ElementsAre("Game.SetVersion(3, \"4.1\", nil)", "CallMethodFromCS.GetUserLevel()"));
//
// A function that the test defines answers the call; all others exist too and give the result's default.
class LuaCallRecorder : public LuaCalls {
public:
    LuaCallRecorder();

    // Runs a script and gives its first result.
    template <class R = void>
    R Run(const std::string& text) {
        return m_lua.Run<R>({text}, "=test");
    }
    // For operations that take a callback: its calls are written down as "name(...)".
    LuaFunction Function(const std::string& name);
    // The calls since the last time.
    std::vector<std::string> TakeCalls() { return std::exchange(m_calls, {}); }
    // Whether this is one of them so far.
    bool Heard(const std::string& call) const {
        return std::find(m_calls.begin(), m_calls.end(), call) != m_calls.end();
    }

    LuaInvocation Begin(std::string_view module, std::string_view function) override;

private:
    std::vector<std::string> m_calls;
    LuaState m_lua;
    // (name, answer): a function that notes its calls and gives what the answer gives.
    LuaFunction m_makeNoting;
};

}
