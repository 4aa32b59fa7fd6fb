#pragma once

namespace engine {

// The types of this folder. Controllers are .data files, and clips are that or .clip files.
void AddAnimationTypes();

}
