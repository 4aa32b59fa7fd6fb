#pragma once

#include "tools/packer/Convert.h"

// Bakes a figure with its clips, "wolf-crowd.glb", for the shader Scene/Crowd, which draws hundreds of them at once:
// the description of the clips, which is called like the file, the mesh, its material and the picture that holds the
// places of all corners in all frames. The parts have the plain colours of the model's materials; a picture of the
// package that is called like the first of them lies over all.
//
// Throws the reason when the model is broken.
std::vector<engine::PackageContent> BakeCrowd(const ModelFile& model);
