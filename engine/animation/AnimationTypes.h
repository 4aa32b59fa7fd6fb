#pragma once

namespace engine {

// The types of this folder. Clips and controllers are .data files.
void AddAnimationTypes();

}
