#pragma once

#include <lua.hpp>

#include "engine/life/Value.h"

namespace Ombrin {

// An object in a script's hands. What can die is referred to and reads as missing after its death; a record is owned
// together with whoever else holds it.
struct LuaObject {
    engine::Ref<engine::Mortal> thing;
    engine::Value::Record record{};

    // None when there is anything else at that place of the stack.
    static LuaObject* At(lua_State* lua, int index);
    // The same object stays the same Lua value, so that it can be a table's key. None is nil.
    static void Push(lua_State* lua, engine::Mortal* thing, std::shared_ptr<void> owner = nullptr);
    static void Push(lua_State* lua, engine::Value::Record record);
    template <class T>
    static void Push(lua_State* lua, std::shared_ptr<T> object) {
        if constexpr (std::is_base_of_v<engine::Mortal, T>)
            Push(lua, object.get(), object);
        else
            Push(lua, engine::Value::Record{object, &typeid(T)});
    }

    // "a Lamp", "a destroyed object".
    std::string Describe() const;
    // This as a T, or none.
    template <class T>
    T* As() const {
        // Mostly it is just a T, which is quicker to see than whether it derives from T.
        if constexpr (requires(engine::Mortal* mortal) { static_cast<T*>(mortal); }) {
            if (engine::Mortal* const mortal = thing.Get(); mortal && typeid(*mortal) == typeid(T))
                return static_cast<T*>(mortal);
        }
        if constexpr (std::is_polymorphic_v<T>) {
            if (auto* const found = dynamic_cast<T*>(thing.Get()))
                return found;
        }
        if constexpr (!std::is_base_of_v<engine::Mortal, T>) {
            if (record.type && *record.type == typeid(T))
                return static_cast<T*>(record.object.get());
        }
        return nullptr;
    }
};

template <class T>
T* LuaObjectAt(lua_State* lua, int index) {
    const LuaObject* const object = LuaObject::At(lua, index);
    return object ? object->As<std::remove_const_t<T>>() : nullptr;
}

}
