#pragma once

namespace Ombrin {

// Gives those below what the game interface does for them, and content its types.
void InstallGameInterface();
void AddGameInterfaceTypes();

}
