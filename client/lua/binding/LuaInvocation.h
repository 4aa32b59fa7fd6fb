#pragma once

#include "client/lua/binding/LuaType.h"

namespace Ombrin {

// One protected call of a script's function, which lies on the stack above its traceback handler.
class LuaInvocation {
public:
    // None: there is nothing to call.
    LuaInvocation() = default;
    explicit LuaInvocation(lua_State* lua) : m_lua(lua), m_bottom(lua_gettop(lua) - 2) {}
    LuaInvocation(const LuaInvocation&) = delete;
    LuaInvocation& operator=(const LuaInvocation&) = delete;
    ~LuaInvocation() {
        if (m_lua)
            lua_settop(m_lua, m_bottom);
    }
    explicit operator bool() const { return m_lua != nullptr; }

    // The first result as an R; a script that gives none gives R's default. Throws LuaError.
    template <class R, class... Args>
    R Run(const Args&... args) {
        (LuaPush(m_lua, args), ...);
        CallPushed(sizeof...(Args));
        if constexpr (!std::is_void_v<R>) {
            if (lua_isnil(m_lua, -1))
                return R();
            if (!LuaType<R>::Fits(m_lua, -1))
                ThrowWrongResult(LuaType<R>::Kind());
            return LuaType<R>::Get(m_lua, -1);
        }
    }

private:
    void CallPushed(int arguments);
    [[noreturn]] void ThrowWrongResult(const std::string& kind);

    lua_State* m_lua = nullptr;
    int m_bottom = 0;
};

}
