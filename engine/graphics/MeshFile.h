#pragma once

#include "engine/graphics/Mesh.h"

// How a mesh lies in a package, "rock.mesh"; the packer makes it out of a model.
namespace engine {

std::string EncodeMesh(const Mesh& mesh);
// Throws the reason when the bytes are damaged. For any thread.
std::unique_ptr<Mesh> DecodeMesh(std::string_view bytes);

}
