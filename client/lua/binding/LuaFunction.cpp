/*
 * Holds script functions through registry slots shared by all copies of a LuaFunction. A released
 * slot only joins the pool's list here, under its lock, so dropping touches no Lua state.
 */
#include "client/lua/binding/LuaFunction.h"

#include "client/lua/binding/LuaContext.h"

namespace Ombrin {

void LuaFunctionPool::Drop(int slot) {
    if (slot <= 0)
        return;
    std::lock_guard guard(lock);
    dropped.push_back(slot);
}

LuaFunction::LuaFunction(lua_State* lua, int index) {
    lua_pushvalue(lua, index);
    // luaL_ref pops the copy pushed above; for nil it gives a negative slot, which IsAlive and
    // Drop treat as none.
    m_reference = std::make_shared<Reference>(LuaContext::Of(lua).functions, luaL_ref(lua, LUA_REGISTRYINDEX));
}

void LuaFunction::Dispose() {
    // The slot becomes 0, so the later destructor of Reference doesn't drop it a second time.
    if (m_reference)
        m_reference->pool->Drop(std::exchange(m_reference->slot, 0));
}

void LuaFunction::Push(lua_State* lua) const {
    if (IsAlive())
        lua_rawgeti(lua, LUA_REGISTRYINDEX, m_reference->slot);
    else
        lua_pushnil(lua);
}

LuaInvocation LuaFunction::Begin() const {
    if (!IsAlive())
        throw LuaError("LuaFunction has been disposed");
    lua_State* const lua = m_reference->pool->scripts->BeginCall();
    Push(lua);
    return LuaInvocation(lua);
}

bool LuaType<LuaFunction>::Fits(lua_State* lua, int index) {
    if (lua_isnoneornil(lua, index) || lua_isfunction(lua, index))
        return true;
    // A table that can be called is as good.
    if (!lua_istable(lua, index) || !luaL_getmetafield(lua, index, "__call"))
        return false;
    // luaL_getmetafield pushed the field it found; the stack has to be left as it was.
    lua_pop(lua, 1);
    return true;
}

}
