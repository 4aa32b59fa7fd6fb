#pragma once

namespace Ombrin {

// Gives each subsystem the services of those above it.
void InstallNeighbours();

}
