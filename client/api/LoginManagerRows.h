#pragma once

#include "client/lua/binding/LuaModule.h"

namespace Ombrin {

/* Gives the rows that AddNetworkToScripts registers for the script class "LoginManager". */
LuaRows LoginManagerRows();

}
