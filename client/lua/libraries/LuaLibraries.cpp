#include "client/lua/libraries/LuaLibraries.h"

#include "client/lua/libraries/LuaProto.h"

extern "C" {
int luaopen_lpeg(lua_State*);
int luaopen_socket_core(lua_State*);
int luaopen_mime_core(lua_State*);
int luaopen_cjson(lua_State*);
int luaopen_cjson_safe(lua_State*);

// cjson writes its numbers with this in place of its own function (cmake/Lua.cmake). That has at most 14 digits, and
// larger ids and sums of money lose their last.
int __wrap_fpconv_g_fmt(char* text, double number, int digits) {
    constexpr std::size_t Room = 32;
    constexpr int Most = 14;
    return std::snprintf(text, Room, "%.*g", digits == Most ? 16 : digits, number);
}
}

namespace Ombrin {

void OpenLuaLibraries(LuaState& lua) {
    OpenLuaProto(lua);
    lua.Open("lpeg", &luaopen_lpeg);
    lua.Open("bit", &luaopen_bit);
    lua.Open("socket.core", &luaopen_socket_core);
    lua.Open("cjson", &luaopen_cjson);
    lua.Open("cjson.safe", &luaopen_cjson_safe);
}

void OpenLuaSocket(LuaState& lua) {
    lua.Open("socket.core", &luaopen_socket_core);
    lua.Open("mime.core", &luaopen_mime_core);
}

}
