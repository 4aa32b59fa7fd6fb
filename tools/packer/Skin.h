#pragma once

#include "engine/skin/SkinnedMesh.h"
#include "tools/packer/Skeleton.h"

// What one node of a figure shows, as its bones carry it.
struct Skin {
    std::unique_ptr<engine::Mesh> mesh;
    // Without the mesh.
    engine::SkinnedMesh bones;
    // Of each of these bones, its place in the skeleton.
    std::vector<std::size_t> places;
    // Of each sub-mesh, its number in the model, or -1.
    std::vector<int> materials;
};

// `place` is that of the node in the skeleton. Throws when more bones carry it than can.
Skin ReadSkin(const GltfFile& file, const Skeleton& skeleton, std::size_t place);
