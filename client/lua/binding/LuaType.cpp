/*
 * Turns values on the Lua stack into engine::Value and back, and does the untemplated work for
 * 64-bit integers, vectors and the wording of errors. Reading goes from GetValue to GetList and,
 * for the entries of an array, back to GetValue, with the depth counted on the way. Pushing visits
 * what the value holds with ValuePusher. Two functions in the Lua registry, under slots named by
 * LuaContext, recognise and make 64-bit integers, so they must be in place before such integers
 * pass through here.
 */
#include "client/lua/binding/LuaType.h"

#include <cstring>

#include "client/lua/binding/LuaContext.h"

namespace Ombrin {

namespace {

// The largest whole number up to which doubles leave none out.
constexpr std::int64_t ExactLimit = std::int64_t(1) << 53;
// The outermost array has depth 0, so 51 arrays may lie in one another and the 52nd throws. A
// table that holds itself ends the same way instead of using up the C++ stack.
constexpr int DeepestTable = 50;

engine::Value GetValue(lua_State* lua, int index, int depth);

engine::ValueList GetList(lua_State* lua, int index, int depth) {
    if (depth > DeepestTable)
        throw std::runtime_error("a table is nested too deeply, or in itself");
    // Each level keeps its table and its current entry on the stack while the next is read, so
    // deep nesting needs more slots than Lua grants at first.
    lua_checkstack(lua, LUA_MINSTACK);
    engine::ValueList values;
    const detail::LuaEntries entries = detail::OpenArray(lua, index);
    for (int i = 0; i < entries.count; ++i) {
        lua_rawgeti(lua, -1, entries.first + i);
        // The place is absolute because nested reads push more values, after which -1 would mean
        // another one.
        values.push_back(GetValue(lua, lua_gettop(lua), depth + 1));
        lua_pop(lua, 1);
    }
    lua_pop(lua, 1);
    return values;
}

engine::Value GetValue(lua_State* lua, int index, int depth) {
    switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL:
        return {};
    case LUA_TBOOLEAN:
        return lua_toboolean(lua, index) != 0;
    case LUA_TSTRING:
        return LuaType<std::string>::Get(lua, index);
    case LUA_TNUMBER: {
        const double number = lua_tonumber(lua, index);
        const std::int64_t whole = engine::WholeNumber(number);
        // 3.0 becomes the integer 3, while 3.5 stays a double. So does NaN, which equals nothing.
        return static_cast<double>(whole) == number ? engine::Value(whole) : engine::Value(number);
    }
    default:
        break;
    }
    // A number of 0 means that the object holds no numbered thing, so its record is taken.
    if (const LuaObject* const object = LuaObject::At(lua, index))
        return object->thing.Number() != 0 ? engine::Value(object->thing) : engine::Value(object->record);
    if (detail::IsInteger64(lua, index))
        return detail::GetInteger(lua, index);
    if (LuaType<LuaFunction>::Fits(lua, index))
        return LuaFunction(lua, index);
    if (detail::IsArray(lua, index))
        return GetList(lua, index, depth);
    throw std::runtime_error("native code has no use for " + detail::Describe(lua, index));
}

struct ValuePusher {
    lua_State* lua;

    void operator()(std::monostate) const { lua_pushnil(lua); }
    void operator()(const engine::Value::Record& record) const {
        // The first match pushes its one value and ends the chain, so exactly one value lands on
        // the stack in either case.
        const bool isPushed = TryPush<LuaFunction>(record) || TryPush<engine::Vector3>(record) ||
                              TryPush<engine::Vector2>(record) || TryPush<engine::Vector4>(record) ||
                              TryPush<engine::Colour>(record);
        if (!isPushed)
            LuaObject::Push(lua, record);
    }
    void operator()(const auto& plain) const { LuaPush(lua, plain); }

    template <class T>
    bool TryPush(const engine::Value::Record& record) const {
        // Compares the exact type: a record of a derived class does not match and goes on as an
        // object.
        const bool isOne = *record.type == typeid(T);
        if (isOne)
            LuaPush(lua, *static_cast<const T*>(record.object.get()));
        return isOne;
    }
};

}

engine::Value LuaType<engine::Value>::Get(lua_State* lua, int index) {
    return GetValue(lua, index, 0);
}

void LuaType<engine::Value>::Push(lua_State* lua, const engine::Value& value) {
    std::visit(ValuePusher{lua}, value.Get());
}

namespace detail {

std::string Describe(lua_State* lua, int index) {
    if (const LuaObject* const object = LuaObject::At(lua, index))
        return object->Describe();
    const int type = lua_type(lua, index);
    return type == LUA_TNONE || type == LUA_TNIL ? "nil" : std::string("a ") + lua_typename(lua, type);
}

bool IsInteger64(lua_State* lua, int index) {
    if (lua_type(lua, index) != LuaNativeData)
        return false;
    lua_pushvalue(lua, index);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaContext::IsInteger);
    // lua_pcall wants the function below its argument. The argument was copied first because a
    // relative index would shift after a push.
    lua_insert(lua, -2);
    // lua_pcall leaves one value, the answer or the error message, so a single pop suits both.
    const bool isOne = lua_pcall(lua, 1, 1, 0) == 0 && lua_toboolean(lua, -1);
    lua_pop(lua, 1);
    return isOne;
}

std::int64_t GetInteger(lua_State* lua, int index) {
    if (lua_type(lua, index) == LUA_TNUMBER)
        return engine::WholeNumber(lua_tonumber(lua, index));
    // LuaJIT gives the address of the data itself.
    std::int64_t value = 0;
    // Callers must have checked with IsInteger64: eight bytes are read from whatever lies here.
    std::memcpy(&value, lua_topointer(lua, index), sizeof(value));
    return value;
}

void PushInteger64(lua_State* lua, std::int64_t value, bool isUnsigned) {
    // An unsigned value of 2^63 or more arrives as a negative one; the lower bound of 0 keeps it
    // from becoming a negative number.
    if (value <= ExactLimit && value >= (isUnsigned ? 0 : -ExactLimit)) {
        lua_pushnumber(lua, static_cast<lua_Number>(value));
        return;
    }
    lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaContext::MakeInteger);
    // Each half fits a double exactly where the whole may not: 9007199254740993, which is 2^53 +
    // 1, travels as 2097152 and 1.
    lua_pushnumber(lua, static_cast<lua_Number>(value >> 32));
    lua_pushnumber(lua, static_cast<lua_Number>(value & 0xFFFFFFFF));
    lua_pushboolean(lua, isUnsigned);
    lua_call(lua, 3, 1);
}

void PushFloats(lua_State* lua, std::string_view names, const float* values) {
    lua_createtable(lua, 0, static_cast<int>(names.size()));
    for (std::size_t i = 0; i < names.size(); ++i) {
        lua_pushlstring(lua, &names[i], 1);
        lua_pushnumber(lua, values[i]);
        lua_rawset(lua, -3);
    }
}

void GetFloats(lua_State* lua, int index, std::string_view names, float* values) {
    // With a copy on top the table is at -2 after each key, whether the given index was relative
    // or not.
    lua_pushvalue(lua, index);
    for (std::size_t i = 0; i < names.size(); ++i) {
        lua_pushlstring(lua, &names[i], 1);
        // A missing field reads as nil and then as 0, so {x = 1} gives a Vector3 of 1, 0, 0.
        // Metatables are not asked.
        lua_rawget(lua, -2);
        values[i] = static_cast<float>(lua_tonumber(lua, -1));
        lua_pop(lua, 1);
    }
    lua_pop(lua, 1);
}

}

}
