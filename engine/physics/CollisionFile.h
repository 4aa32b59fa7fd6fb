#pragma once

#include "engine/physics/CollisionMesh.h"

// How a collision mesh lies in a package, "terrace-collision.collision"; the packer makes it out of a model.
namespace engine {

std::string EncodeCollision(const CollisionMesh& mesh);
// Orders its triangles for searching too. Throws the reason when the bytes are damaged. For any thread.
std::unique_ptr<CollisionMesh> DecodeCollision(std::string_view bytes);

}
