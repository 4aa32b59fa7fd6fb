#pragma once

namespace Ombrin {

// Lets those who stand below, most of all the login, ask for preloads and missing packages.
void InstallResourcesForCore();

}
