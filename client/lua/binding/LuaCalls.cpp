/*
 * Keeps track of who answers calls by name, and runs a prepared call so that a script's error
 * becomes a LuaError.
 */
#include "client/lua/binding/LuaCalls.h"

namespace Ombrin {

LuaCalls* LuaCalls::s_current = nullptr;

LuaCalls::~LuaCalls() {
    StopAnswering();
}

void LuaCalls::StopAnswering() {
    // Another object may have called Answer() since; it then stays the current one.
    if (s_current == this)
        s_current = nullptr;
}

void LuaInvocation::CallPushed(int arguments) {
    if (lua_pcall(m_lua, arguments, 1, m_bottom + 1) != 0)
        throw LuaError(LuaType<std::string>::Get(m_lua, -1));
}

void LuaInvocation::ThrowWrongResult(const std::string& kind) {
    throw LuaError("a Lua function gave " + detail::Describe(m_lua, -1) + " in place of " + kind);
}

}
