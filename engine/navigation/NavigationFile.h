#pragma once

#include "engine/base/Math.h"

// How a navigation mesh lies in a package, "town.navigation"; the packer bakes it out of a model.
namespace engine {

// The measures that a mesh is baked with, and carved with.
struct Walker {
    // Nobody comes nearer to a wall than this.
    static constexpr float Radius = 0.4f;
    static constexpr float Height = 2;
    // The highest step that one takes.
    static constexpr float Step = 0.4f;
    static constexpr float SteepestSlope = 45;
    // The ground is cut into cells, and these into square tiles: small ones keep the mesh near to hilly ground, and are
    // quickly carved.
    static constexpr float CellSize = 0.2f;
    static constexpr float CellHeight = 0.1f;
    static constexpr int CellsInTile = 35;
    static constexpr float TileSize = CellSize * CellsInTile;
};

struct NavigationPlan {
    static constexpr std::size_t MostAreas = 16;

    // The lowest corner. Tiles are counted from it.
    Vector3 origin{0};
    // Cells of the first one have the area number 1.
    std::vector<std::string> areas;
    // Cells of one tile that lie beside one another, as the tile builder writes them.
    std::vector<std::string> layers;
};

std::string EncodeNavigation(const NavigationPlan& plan);
// Throws the reason when the bytes are damaged. For any thread.
NavigationPlan DecodeNavigation(std::string_view bytes);

}
