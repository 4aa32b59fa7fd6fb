#pragma once

#include "engine/assets/PackageFile.h"

struct ModelFile {
    // Without its ending.
    std::string name;
    std::string bytes;
    // Where it lies, and files that it names.
    std::string folder;
    // Whether its package has a file of this name.
    std::function<bool(std::string_view)> hasFile;
};

bool IsModel(std::string_view fileName);
// "-collision" for "engine.CollisionMesh"; empty for what is made in more than one way.
std::string_view EndOfModelsFor(std::string_view type);

// What becomes of a glTF 2.0 model goes by the end of its name:
//
//     hero-figure       an object tree with bones, and its skinned meshes       Figure.h
//     coat-part         skinned meshes for the bones of somebody else           Figure.h
//     run-loop          a clip that goes on for ever                            Clip.h
//     wave-clip         a clip                                                  Clip.h
//     hero-clips        a clip for each animation                               Clip.h
//     wolf-crowd        a figure with its clips, baked for many in one drawing  Crowd.h
//     terrace-collision the triangles alone, for mesh colliders                 Model.h
//     town-navigation   where one can walk; its materials are called like areas NavigationBake.h
//     rock              a mesh                                                  Model.h
//
// Throws the reason when it is broken.
std::vector<engine::PackageContent> ConvertModel(const ModelFile& model);
