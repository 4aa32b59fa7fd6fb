#pragma once

namespace Ombrin {

// Gives those below what the game interface does for them, and content its types.
void InstallGameInterface();
void AddGameInterfaceTypes();

// What is there from the start of the game: the main interface, and what it shows of others.
void OpenFirstPanels();

}
