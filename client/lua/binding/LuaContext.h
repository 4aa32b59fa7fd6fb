#pragma once

#include "client/lua/binding/LuaState.h"

namespace Ombrin {

// The functions that one name stands for.
struct LuaOverloads {
    LuaContext* context;
    // "Voltis.PanelManager.Navigate"
    std::string name;
    std::vector<LuaCallable> list;

    // Calls the one that the arguments on the stack choose, and leaves its results there.
    int Call(lua_State* lua) const;

private:
    const LuaCallable& Choose(lua_State* lua) const;
};

// What the binding keeps for a Lua machine, found from inside its calls.
struct LuaContext {
    // Fixed places in the registry.
    enum Slot {
        Self = 1,
        Traceback,
        ArrayClass,
        PlainObject,
        KnownObjects,
        // From here on what the base script gives, in this order.
        MakeInteger,
        IsInteger,
        MakeObjectIndex,
        OpenLibrary,
        ResumeWaiting,
    };
    struct ObjectClass {
        const std::type_info* type;
        int metatable;
        bool (*isOne)(const engine::Mortal* thing);
        // None: an object equals itself alone.
        bool (*areEqual)(const void* a, const void* b);
    };

    lua_State* main = nullptr;
    // The coroutine that runs now: what it makes native code call back runs on top of it.
    lua_State* running = nullptr;
    // How many calls of native functions are open.
    int depth = 0;
    LuaChunkFinder findChunk;
    std::shared_ptr<LuaFunctionPool> functions = std::make_shared<LuaFunctionPool>();
    std::map<std::string, LuaOverloads> overloads;
    // In the order of binding, base classes first.
    std::vector<ObjectClass> classes;
    std::unordered_map<const std::type_info*, int> metatables;

    static LuaContext& Of(lua_State* lua);

    // The stack for a call of a script, with the traceback handler on it: the function comes next.
    lua_State* BeginCall() const;
    // None for a type that no module binds.
    const ObjectClass* FindClass(const std::type_info& type) const;
};

namespace detail {
int RunGuarded(lua_State* lua, int (*body)(lua_State*));
void PrepareArrays(lua_State* lua);
void PrepareObjects(lua_State* lua);
}

// A C function for Lua with this body. What the body throws becomes a Lua error.
template <int (*Body)(lua_State*)>
int LuaGuarded(lua_State* lua) {
    const int results = detail::RunGuarded(lua, Body);
    // No C++ object is alive here: the error leaves by a long jump.
    return results >= 0 ? results : lua_error(lua);
}

}
