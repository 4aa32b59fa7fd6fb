#pragma once

namespace Ombrin {

// Lets the core start, load and end the scripts.
void InstallLuaForCore();

}
