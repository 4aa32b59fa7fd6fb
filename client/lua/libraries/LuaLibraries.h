#pragma once

#include "client/lua/binding/LuaState.h"

namespace Ombrin {

// Opens the native libraries that scripts expect: pb, protobuf_c, lpeg, bit, socket.core, cjson and cjson.safe.
void OpenLuaLibraries(LuaState& lua);
// "socket.core" and "mime.core", which debugging tools use.
void OpenLuaSocket(LuaState& lua);

}
