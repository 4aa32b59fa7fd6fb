#pragma once

namespace Ombrin {

// The component types of this folder.
void AddHeadTypes();
// Tells the interface's own widgets where heads are.
void InstallHeads();

}
