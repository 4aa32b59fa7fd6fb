#pragma once

namespace engine {

// The types of this folder. Skinned meshes are .skin files.
void AddSkinTypes();

}
