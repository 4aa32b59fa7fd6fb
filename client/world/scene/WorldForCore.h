#pragma once

namespace Ombrin {

// Lets those below hide the world, and hear of it.
void InstallWorldForCore();

}
