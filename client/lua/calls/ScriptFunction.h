#pragma once

#include "client/lua/binding/LuaCalls.h"
#include "engine/base/Log.h"

namespace Ombrin {

// Calls a function of the scripts from which nothing is expected. What it raises is logged.
template <class... Args>
void TellScripts(const char* module, const char* function, const Args&... args) {
    engine::Guarded(function, [&] { Voltis::Util::Call(module, function, args...); });
}

// The answer of such a function; R's default when it raises something or there is none.
template <class R, class... Args>
R AskScripts(const char* module, const char* function, const Args&... args) {
    R answer{};
    engine::Guarded(function, [&] { answer = Voltis::Util::Invoke<R>(module, function, args...); });
    return answer;
}

// A function of the module "CallMethodFromCS" as a value that can be called.
template <class Signature>
struct CallbackFunction;

template <class R, class... Args>
struct CallbackFunction<R(Args...)> {
    const char* name;

    R operator()(Args... args) const {
        constexpr const char* Module = "CallMethodFromCS";
        if constexpr (std::is_void_v<R>)
            TellScripts(Module, name, args...);
        else
            return AskScripts<R>(Module, name, args...);
    }
};

}
