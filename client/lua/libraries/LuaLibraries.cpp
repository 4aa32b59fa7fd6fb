#include "client/lua/libraries/LuaLibraries.h"

#include "client/lua/libraries/LuaProto.h"

extern "C" {
int luaopen_lpeg(lua_State*);
int luaopen_socket_core(lua_State*);
int luaopen_mime_core(lua_State*);
int luaopen_cjson(lua_State*);
int luaopen_cjson_safe(lua_State*);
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
