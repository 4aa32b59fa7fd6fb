#pragma once

#include "engine/graphics/Mesh.h"

// Reads a glTF 2.0 model, "rock.glb" or "rock.gltf", for the package's "rock.mesh". All that its scene shows becomes
// one mesh with a sub-mesh for each material, in the order of the model's materials; their looks come from material
// assets.
//
// glTF is right-handed: here it is mirrored, once for everybody. Its front looks along +z, as ours does.
//
// Throws the reason when the model is broken. `folder` is where files lie that the model names.
std::unique_ptr<engine::Mesh> ReadModel(std::string_view bytes, const std::string& folder);

// The triangles alone, as an engine.CollisionMesh for mesh colliders. It becomes of models whose name ends in
// "-collision".
std::string DescribeCollision(const engine::Mesh& mesh);
