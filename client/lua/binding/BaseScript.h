#pragma once

namespace Ombrin {

// What each Lua machine runs first: the parts of the binding that are easier said in Lua.
extern const char* const LuaBaseScript;

}
