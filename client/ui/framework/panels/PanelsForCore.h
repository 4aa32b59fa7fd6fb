#pragma once

namespace Ombrin {

// Lets the core, the network and preloading, which stand below, open panels.
void InstallPanelsForCore();

}
