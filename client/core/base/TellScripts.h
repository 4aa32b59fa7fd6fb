#pragma once

#include "client/lua/binding/LuaCalls.h"
#include "engine/base/Log.h"

namespace Ombrin {

// Calls a function of the scripts from which nothing is expected. What it raises is logged.
template <class... Args>
void TellScripts(const char* module, const char* function, const Args&... args) {
    engine::Guarded(function, [&] { Voltis::Util::Call(module, function, args...); });
}

}
