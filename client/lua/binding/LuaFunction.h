#pragma once

#include <mutex>

#include "client/lua/binding/LuaInvocation.h"
#include "engine/base/Log.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

struct LuaContext;

// Where dropped functions wait until the scripts' state frees them.
struct LuaFunctionPool {
    std::mutex lock;
    std::vector<int> dropped;
    // None once the scripts have ended.
    LuaContext* scripts = nullptr;

    void Drop(int slot);
};

// A script's function, or a table that can be called, held by native code. Copies share it. Dropping it is safe from
// any thread and after the end of the scripts; calling it is for the main thread.
class LuaFunction {
public:
    LuaFunction() = default;
    LuaFunction(std::nullptr_t) {}
    // Takes the value at that place of the stack.
    LuaFunction(lua_State* lua, int index);

    // False for none, after Dispose and after the end of the scripts.
    bool IsAlive() const { return m_reference && m_reference->slot > 0 && m_reference->pool->scripts; }
    explicit operator bool() const { return IsAlive(); }
    friend bool operator==(const LuaFunction& function, std::nullptr_t) { return !function.IsAlive(); }

    // Throws what the script raises, and "LuaFunction has been disposed" when there is nothing to call.
    template <class... Args>
    void Call(const Args&... args) const {
        Invoke<void>(args...);
    }
    template <class R, class... Args>
    R Invoke(const Args&... args) const {
        return Begin().Run<R>(args...);
    }
    // For callbacks: skips a function that is gone, and logs what the script raises.
    template <class... Args>
    void Notify(const Args&... args) const {
        if (IsAlive())
            engine::Guarded("Lua callback", [&] { Call(args...); });
    }
    // Lets go of the function for all copies of this.
    void Dispose();

    // Call in two steps: LuaInvocation takes the arguments.
    LuaInvocation Begin() const;
    void Push(lua_State* lua) const;

private:
    struct Reference {
        std::shared_ptr<LuaFunctionPool> pool;
        int slot;

        ~Reference() { pool->Drop(slot); }
    };

    std::shared_ptr<Reference> m_reference;
};

template <>
struct LuaType<LuaFunction> {
    static std::string Kind() { return "a function"; }
    static bool Fits(lua_State* lua, int index);
    static LuaFunction Get(lua_State* lua, int index) {
        return lua_isnoneornil(lua, index) ? LuaFunction() : LuaFunction(lua, index);
    }
    static void Push(lua_State* lua, const LuaFunction& value) { value.Push(lua); }
};

// Takes a function as well as a native callback that a script was given; calling one whose function is gone does
// nothing. What a function raises from which nothing is expected is logged: it stops nobody who calls back.
template <class R, class... Args>
struct LuaType<engine::Delegate<R(Args...)>> {
    using Callback = engine::Delegate<R(Args...)>;

    static std::string Kind() { return "a function"; }
    static bool Fits(lua_State* lua, int index) {
        return LuaType<LuaFunction>::Fits(lua, index) || LuaObjectAt<Callback>(lua, index);
    }
    static Callback Get(lua_State* lua, int index) {
        if (const Callback* const given = LuaObjectAt<Callback>(lua, index))
            return *given;
        if (lua_isnoneornil(lua, index))
            return nullptr;
        return Callback([function = LuaFunction(lua, index)](Args... args) -> R {
            if constexpr (std::is_void_v<R>)
                function.Notify(args...);
            else
                return function ? function.template Invoke<R>(args...) : R();
        });
    }
    static void Push(lua_State* lua, const Callback& value) { LuaObject::Push(lua, std::make_shared<Callback>(value)); }
};

}
