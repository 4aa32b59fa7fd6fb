/*
 * Gives scripts array objects with a fixed length and lets native code read them and plain tables
 * alike. CloseArray turns a filled table into such an object, and OpenArray gives back the entries
 * with their first index and count. PrepareArrays has to run first, since CloseArray takes the
 * shared metatable from the registry.
 */
#include "client/lua/binding/LuaContext.h"

// Array objects: the entries lie in the object's environment table, from [0] on, so that an array keeps its length
// when entries are nil.
namespace Ombrin::detail {

namespace {

struct LuaArray {
    const void* mark;
    int count;
};
constexpr char Mark = 0;

const LuaArray* ArrayAt(lua_State* lua, int index) {
    // Type and size are checked before the mark is read, because a userdata of another kind may be
    // smaller than LuaArray. The address of Mark then tells arrays from others of equal size.
    if (lua_type(lua, index) != LUA_TUSERDATA || lua_objlen(lua, index) != sizeof(LuaArray))
        return nullptr;
    const auto* const array = static_cast<const LuaArray*>(lua_touserdata(lua, index));
    return array->mark == &Mark ? array : nullptr;
}

// array:ToTable(): the entries as a table, from [1] on.
int ToTable(lua_State* lua) {
    const LuaArray* const array = ArrayAt(lua, 1);
    if (!array)
        throw std::runtime_error("ToTable has to be called on an array, with a colon");
    lua_createtable(lua, array->count, 0);
    lua_getfenv(lua, 1);
    for (int i = 0; i < array->count; ++i) {
        lua_rawgeti(lua, -1, i);
        // The stack holds the value, the environment and the new table, hence -3. With a count of
        // 3, entries 0 to 2 land in 1 to 3.
        lua_rawseti(lua, -3, i + 1);
    }
    lua_pop(lua, 1);
    return 1;
}

int GetEntry(lua_State* lua) {
    if (lua_type(lua, 2) == LUA_TNUMBER) {
        lua_getfenv(lua, 1);
        lua_rawgeti(lua, -1, static_cast<int>(engine::WholeNumber(lua_tonumber(lua, 2))));
        return 1;
    }
    const auto name = LuaType<std::string_view>::Get(lua, 2);
    if (name == "Length")
        LuaPush(lua, ArrayAt(lua, 1)->count);
    else if (name == "ToTable")
        lua_pushcfunction(lua, &LuaGuarded<&ToTable>);
    else
        lua_pushnil(lua);
    return 1;
}

int GetLength(lua_State* lua) {
    LuaPush(lua, ArrayAt(lua, 1)->count);
    return 1;
}

}

void PrepareArrays(lua_State* lua) {
    lua_createtable(lua, 0, 3);
    lua_pushcfunction(lua, &GetEntry);
    lua_setfield(lua, -2, "__index");
    lua_pushcfunction(lua, &GetLength);
    lua_setfield(lua, -2, "__len");
    // With this field set, getmetatable gives scripts the text "array", and their setmetatable
    // raises an error.
    lua_pushliteral(lua, "array");
    lua_setfield(lua, -2, "__metatable");
    lua_rawseti(lua, LUA_REGISTRYINDEX, LuaContext::ArrayClass);
}

bool IsArray(lua_State* lua, int index) {
    return lua_istable(lua, index) || ArrayAt(lua, index);
}

LuaEntries OpenArray(lua_State* lua, int index) {
    if (const LuaArray* const array = ArrayAt(lua, index)) {
        lua_getfenv(lua, index);
        return {0, array->count};
    }
    // The table is pushed again so that both branches leave the entries on top of the stack.
    lua_pushvalue(lua, index);
    return {1, static_cast<int>(lua_objlen(lua, -1))};
}

// Expects the table of entries, counted from 0, on top of the stack and leaves the array object in
// its place.
void CloseArray(lua_State* lua, int count) {
    new (lua_newuserdata(lua, sizeof(LuaArray))) LuaArray{&Mark, count};
    lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaContext::ArrayClass);
    lua_setmetatable(lua, -2);
    lua_insert(lua, -2);
    lua_setfenv(lua, -2);
}

void ThrowWrongEntry(lua_State* lua, int number, const std::string& kind) {
    throw std::runtime_error("entry " + std::to_string(number + 1) + " of an array has to be " + kind + ", not " +
                             Describe(lua, -1));
}

}
