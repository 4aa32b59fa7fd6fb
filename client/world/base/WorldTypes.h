#pragma once

namespace Ombrin {

// The component and asset types of the world.
void AddWorldTypes();

}
