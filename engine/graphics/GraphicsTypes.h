#pragma once

namespace engine {

// What this folder makes of the files in packages.
void AddGraphicsTypes();

}
