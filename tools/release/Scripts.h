#pragma once

#include "tools/release/Release.h"

// Puts the scripts of a folder into a release, in place of those that it has. The client looks for them so: a package
// for each folder, scrambled, and the list of the packages.
//
//     Beats.lua         Beats.lua.bytes of "jit_64_new/root.bundle"
//     Logic/Game.lua    Game.lua.bytes of "jit_64_new/logic.bundle"
//     a/B/c.lua         c.lua.bytes of "jit_64_new/a_b.bundle"
//
// False when a script is no Lua; the log then has a line for each, "file:line: reason".
bool AddScripts(Release& release, const std::string& folder);
