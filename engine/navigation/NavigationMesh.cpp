#include "engine/navigation/NavigationMesh.h"

#include "engine/navigation/NavigationTiles.h"

namespace engine {

NavigationMesh::NavigationMesh(const NavigationPlan& plan) : m_tiles(std::make_unique<NavigationTiles>(plan)) {}

NavigationMesh::~NavigationMesh() = default;

}
