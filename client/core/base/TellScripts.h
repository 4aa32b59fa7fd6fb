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

}
