#pragma once

namespace Ombrin {

// Lets the core, the network and the platform, which stand below, ask for the channel and its servers.
void InstallServersForCore();

}
