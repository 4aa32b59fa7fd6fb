#pragma once

#include "client/lua/binding/LuaState.h"

namespace Ombrin {

// Gives a Lua machine every name of the client that its scripts count on:
//
//     NetManagerToLua, LoginManager, ...    the client's services
//     engine                                the application, and what stands in the scene
//     Voltis                                the toolbox, the framework's managers, and the facades of the game
//     Ombrin.Common                         the configuration
//     System                                callbacks for native code
void AddClientToScripts(LuaState& lua);

}
