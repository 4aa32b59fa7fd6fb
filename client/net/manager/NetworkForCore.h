#pragma once

namespace Ombrin {

// Gives the core what it wants of the network.
void InstallNetworkForCore();

}
