#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/navigation/NavigationFile.h"

// Makes a navigation mesh out of the surfaces that one walks on, and what stands in the way. Each sub-mesh is an area,
// by name. "Not Walkable" is none: it takes the place from the ground close below it, and a closed body is solid
// inside. What is too steep or too low to pass is left out, whatever it is called.
engine::NavigationPlan BakeNavigation(const engine::Mesh& mesh, const std::vector<std::string>& areas);
