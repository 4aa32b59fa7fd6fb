#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/physics/CollisionMesh.h"

// Reads a glTF 2.0 model, "rock.glb" or "rock.gltf", for the package's "rock.mesh". All that its scene shows becomes
// one mesh with a sub-mesh for each material, in the order of the model's materials; their looks come from material
// assets.
//
// glTF is right-handed: here it is mirrored, once for everybody. Its front looks along +z, as ours does.
//
// Throws the reason when the model is broken. `folder` is where files lie that the model names.
std::unique_ptr<engine::Mesh> ReadModel(std::string_view bytes, const std::string& folder,
                                        std::vector<std::string>* materialNames = nullptr);

// The triangles alone, for mesh colliders.
std::unique_ptr<engine::CollisionMesh> ToCollision(const engine::Mesh& mesh);
