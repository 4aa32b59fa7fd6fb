#pragma once

#include <lua.hpp>

#include "client/lua/binding/LuaError.h"
#include "client/lua/binding/LuaObject.h"
#include "engine/base/Colour.h"
#include "engine/base/Text.h"
#include "engine/life/Value.h"

namespace Ombrin {

// How a C++ type travels to and from scripts.
//
//     numbers, enumerations       a number; a whole-number type drops the fraction
//     64-bit integers             a number as long as that is exact, else LuaJIT's int64_t
//     bool                        a boolean and nothing else
//     LuaSwitch                   a number of which exactly 1 means on
//     std::string, string_view    a string, zero bytes included; nil reads as empty
//     std::vector<T>              an array object, entries [0] to [Length - 1]; a table [1] to [n] is taken too
//     Vector2, 3, 4 and Colour    a table with x, y, z, w or r, g, b, a
//     engine::Value               whatever it holds
//     std::optional<T>            a T or nil
//     std::tuple<T...>            several results
//     LuaFunction, Delegate       a function or nil (LuaFunction.h)
//     T*, Ref<T>, shared_ptr<T>   an object or nil
//     T&                          an object that lives
//     T                           a record of the script's own
//
// Each has Kind, what an error calls it; Fits and Get for the value at a place on the stack; and Push. What has no
// row of its own is an object.
template <class T>
struct LuaType {
    static constexpr bool isObject = true;

    static std::string Kind() { return "a " + engine::ReadableTypeName(typeid(T)); }
    static bool Fits(lua_State* lua, int index) { return LuaObjectAt<T>(lua, index) != nullptr; }
    static T& Get(lua_State* lua, int index) { return *LuaObjectAt<T>(lua, index); }
    static void Push(lua_State* lua, const T& value) {
        if constexpr (std::is_base_of_v<engine::Mortal, T>)
            LuaObject::Push(lua, const_cast<T*>(&value));
        else
            LuaObject::Push(lua, std::make_shared<T>(value));
    }
};

// Bytes for a script: a Lua string of the same bytes.
using LuaByteBuffer = std::string;

template <class T>
void LuaPush(lua_State* lua, const T& value) {
    LuaType<std::decay_t<const T>>::Push(lua, value);
}

// Thrown for an argument of the wrong kind; whoever catches it knows the function's name.
struct LuaMismatch {
    int index;
    std::string wanted;
    std::string given;
};

namespace detail {

// What LuaJIT answers for its 64-bit integers and other native data.
constexpr int LuaNativeData = 10;

// "a string", "nil", "a destroyed Lamp".
std::string Describe(lua_State* lua, int index);

bool IsInteger64(lua_State* lua, int index);
std::int64_t GetInteger(lua_State* lua, int index);
void PushInteger64(lua_State* lua, std::int64_t value, bool isUnsigned);

// Pushes the table that holds an array's entries, from `first` on.
struct LuaEntries {
    int first;
    int count;
};
bool IsArray(lua_State* lua, int index);
LuaEntries OpenArray(lua_State* lua, int index);
// Makes an array object of the table of `count` entries, [0] and on, that lies on the stack.
void CloseArray(lua_State* lua, int count);
[[noreturn]] void ThrowWrongEntry(lua_State* lua, int number, const std::string& kind);

void PushFloats(lua_State* lua, std::string_view names, const float* values);
void GetFloats(lua_State* lua, int index, std::string_view names, float* values);

template <class T>
concept LuaNumber = (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T>;

template <class T>
constexpr bool IsVector = std::is_same_v<T, engine::Vector2> || std::is_same_v<T, engine::Vector3> ||
                          std::is_same_v<T, engine::Vector4> || std::is_same_v<T, engine::Colour>;

}

template <detail::LuaNumber T>
struct LuaType<T> {
    static std::string Kind() { return "a number"; }
    static bool Fits(lua_State* lua, int index) {
        return lua_type(lua, index) == LUA_TNUMBER || detail::IsInteger64(lua, index);
    }
    static T Get(lua_State* lua, int index) {
        if constexpr (std::is_floating_point_v<T>)
            return lua_type(lua, index) == LUA_TNUMBER ? static_cast<T>(lua_tonumber(lua, index))
                                                       : static_cast<T>(detail::GetInteger(lua, index));
        else
            return static_cast<T>(detail::GetInteger(lua, index));
    }
    static void Push(lua_State* lua, T value) {
        if constexpr (std::is_integral_v<T> && sizeof(T) == 8)
            detail::PushInteger64(lua, static_cast<std::int64_t>(value), std::is_unsigned_v<T>);
        else
            lua_pushnumber(lua, static_cast<lua_Number>(value));
    }
};

template <>
struct LuaType<bool> {
    static std::string Kind() { return "a boolean"; }
    static bool Fits(lua_State* lua, int index) { return lua_isboolean(lua, index); }
    static bool Get(lua_State* lua, int index) { return lua_toboolean(lua, index) != 0; }
    static void Push(lua_State* lua, bool value) { lua_pushboolean(lua, value); }
};

// Many scripts switch things with numbers: 1 is on, every other number off.
struct LuaSwitch {
    bool isOn = false;

    LuaSwitch() = default;
    LuaSwitch(bool on) : isOn(on) {}
    operator bool() const { return isOn; }
};
template <>
struct LuaType<LuaSwitch> {
    static std::string Kind() { return "a number"; }
    static bool Fits(lua_State* lua, int index) { return LuaType<int>::Fits(lua, index); }
    static LuaSwitch Get(lua_State* lua, int index) { return LuaType<int>::Get(lua, index) == 1; }
    static void Push(lua_State* lua, LuaSwitch value) { lua_pushnumber(lua, value ? 1 : 0); }
};

template <>
struct LuaType<std::string_view> {
    static std::string Kind() { return "a string"; }
    static bool Fits(lua_State* lua, int index) {
        return lua_type(lua, index) == LUA_TSTRING || lua_isnoneornil(lua, index);
    }
    static std::string_view Get(lua_State* lua, int index) {
        std::size_t size = 0;
        const char* const text = lua_tolstring(lua, index, &size);
        return text ? std::string_view(text, size) : std::string_view();
    }
    static void Push(lua_State* lua, std::string_view value) { lua_pushlstring(lua, value.data(), value.size()); }
};
template <>
struct LuaType<std::string> : LuaType<std::string_view> {
    static std::string Get(lua_State* lua, int index) {
        return std::string(LuaType<std::string_view>::Get(lua, index));
    }
};
template <>
struct LuaType<const char*> {
    static void Push(lua_State* lua, const char* value) { lua_pushstring(lua, value); }
};

template <>
struct LuaType<std::nullptr_t> {
    static void Push(lua_State* lua, std::nullptr_t) { lua_pushnil(lua); }
};

template <class T>
struct LuaType<std::optional<T>> {
    static std::string Kind() { return LuaType<T>::Kind() + " or nil"; }
    static bool Fits(lua_State* lua, int index) { return lua_isnoneornil(lua, index) || LuaType<T>::Fits(lua, index); }
    static std::optional<T> Get(lua_State* lua, int index) {
        if (lua_isnoneornil(lua, index))
            return std::nullopt;
        return LuaType<T>::Get(lua, index);
    }
    static void Push(lua_State* lua, const std::optional<T>& value) {
        if (value)
            LuaPush(lua, *value);
        else
            lua_pushnil(lua);
    }
};

template <class T>
struct LuaType<std::vector<T>> {
    static std::string Kind() { return "an array"; }
    static bool Fits(lua_State* lua, int index) { return lua_isnoneornil(lua, index) || detail::IsArray(lua, index); }
    static std::vector<T> Get(lua_State* lua, int index) {
        std::vector<T> values;
        if (lua_isnoneornil(lua, index))
            return values;
        const detail::LuaEntries entries = detail::OpenArray(lua, index);
        values.reserve(static_cast<std::size_t>(entries.count));
        for (int i = 0; i < entries.count; ++i) {
            lua_rawgeti(lua, -1, entries.first + i);
            if (!LuaType<T>::Fits(lua, -1))
                detail::ThrowWrongEntry(lua, i, LuaType<T>::Kind());
            values.push_back(LuaType<T>::Get(lua, -1));
            lua_pop(lua, 1);
        }
        lua_pop(lua, 1);
        return values;
    }
    static void Push(lua_State* lua, const std::vector<T>& values) {
        const int count = static_cast<int>(values.size());
        lua_createtable(lua, count, 0);
        for (int i = 0; i < count; ++i) {
            LuaType<T>::Push(lua, values[static_cast<std::size_t>(i)]);
            lua_rawseti(lua, -2, i);
        }
        detail::CloseArray(lua, count);
    }
};

template <class T>
requires detail::IsVector<T>
struct LuaType<T> {
    static constexpr std::string_view Names =
        std::string_view(std::is_same_v<T, engine::Colour> ? "rgba" : "xyzw").substr(0, sizeof(T) / sizeof(float));

    static std::string Kind() { return "a table with " + std::string(Names); }
    static bool Fits(lua_State* lua, int index) { return lua_istable(lua, index); }
    static T Get(lua_State* lua, int index) {
        T value;
        detail::GetFloats(lua, index, Names, reinterpret_cast<float*>(&value));
        return value;
    }
    static void Push(lua_State* lua, const T& value) {
        detail::PushFloats(lua, Names, reinterpret_cast<const float*>(&value));
    }
};

template <class T>
requires std::is_class_v<T>
struct LuaType<T*> {
    static std::string Kind() { return LuaType<std::remove_const_t<T>>::Kind() + " or nil"; }
    // A destroyed object counts as none, as everywhere.
    static bool Fits(lua_State* lua, int index) {
        if (lua_isnoneornil(lua, index))
            return true;
        const LuaObject* const object = LuaObject::At(lua, index);
        return object && (object->As<std::remove_const_t<T>>() || (!object->thing && !object->record.type));
    }
    static T* Get(lua_State* lua, int index) { return LuaObjectAt<T>(lua, index); }
    static void Push(lua_State* lua, T* value) {
        static_assert(std::is_base_of_v<engine::Mortal, T>, "hand out a record by value or by shared_ptr");
        LuaObject::Push(lua, const_cast<std::remove_const_t<T>*>(value));
    }
};
template <class T>
struct LuaType<engine::Ref<T>> : LuaType<T*> {
    static void Push(lua_State* lua, const engine::Ref<T>& value) {
        LuaObject::Push(lua, value.template As<engine::Mortal>().Get());
    }
};
template <class T>
struct LuaType<std::shared_ptr<T>> : LuaType<T*> {
    static std::shared_ptr<T> Get(lua_State* lua, int index) {
        T* const found = LuaObjectAt<T>(lua, index);
        return found ? std::shared_ptr<T>(LuaObject::At(lua, index)->record.object, found) : nullptr;
    }
    static void Push(lua_State* lua, const std::shared_ptr<T>& value) { LuaObject::Push(lua, value); }
};

// A value that stays where it is on the stack, for functions that read or build tables themselves.
struct LuaPlace {
    lua_State* lua = nullptr;
    int index = 0;

    template <class T>
    T As() const {
        if (!LuaType<T>::Fits(lua, index))
            throw LuaMismatch{index, LuaType<T>::Kind(), detail::Describe(lua, index)};
        return LuaType<T>::Get(lua, index);
    }
};
template <>
struct LuaType<LuaPlace> {
    static std::string Kind() { return "any value"; }
    static bool Fits(lua_State*, int) { return true; }
    static LuaPlace Get(lua_State* lua, int index) { return {lua, index}; }
    static void Push(lua_State* lua, LuaPlace value) { lua_pushvalue(lua, value.index); }
};

template <>
struct LuaType<engine::Value> {
    static std::string Kind() { return "any value"; }
    static bool Fits(lua_State*, int) { return true; }
    static engine::Value Get(lua_State* lua, int index);
    static void Push(lua_State* lua, const engine::Value& value);
};

}
