#pragma once

namespace Ombrin::Common {

// Lets the core, which stands below the configuration, read the few values that it needs.
void InstallConfigForCore();

}
