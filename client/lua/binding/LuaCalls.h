#pragma once

#include "client/lua/binding/LuaFunction.h"

namespace Ombrin {

// Who answers when native code calls a script by name: the running scripts, or a test that records the calls.
class LuaCalls {
public:
    LuaCalls(const LuaCalls&) = delete;
    LuaCalls& operator=(const LuaCalls&) = delete;
    virtual ~LuaCalls();

    // The function of a global table, "A.B" for one inside another; none when there is no such function.
    virtual LuaInvocation Begin(std::string_view module, std::string_view function) = 0;

    // None before the scripts start and after their end.
    static LuaCalls* Current() { return s_current; }

protected:
    LuaCalls() = default;
    void Answer() { s_current = this; }
    void StopAnswering();

private:
    static LuaCalls* s_current;
};

}

namespace Voltis::Util {

// Whether a call can name something. The function is looked up when it is called.
inline bool CheckMethod(std::string_view module, std::string_view /*function*/) {
    return !module.empty();
}

// Calls "<module>.<function>" of the scripts and gives its first result. Nothing is called, and the result is R's
// default, without a module name, before the scripts run and when they have no such function. What a script raises
// comes out as a LuaError.
//
//     Util::Call("Network", "OnSocket", id, bytes);
//     const int level = Util::Invoke<int>("Panel", "GetLevel");
template <class R, class... Args>
R Invoke(std::string_view module, std::string_view function, const Args&... args) {
    if (!CheckMethod(module, function) || !Ombrin::LuaCalls::Current())
        return R();
    Ombrin::LuaInvocation invocation = Ombrin::LuaCalls::Current()->Begin(module, function);
    return invocation ? invocation.Run<R>(args...) : R();
}

template <class... Args>
void Call(std::string_view module, std::string_view function, const Args&... args) {
    Invoke<void>(module, function, args...);
}

}
