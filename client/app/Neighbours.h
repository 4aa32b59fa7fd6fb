#pragma once

namespace Ombrin {

// Gives the core and the network the services of the subsystems above them. What is not built yet has a stand-in, which
// the log names: what its operations would call back is called back in the next frame, as if there had been nothing to
// do; what nobody can pretend, a login at the channel SDK or a download, is refused; all else does nothing. Whoever
// builds a subsystem takes its stand-in out.
void InstallNeighbours();

}
