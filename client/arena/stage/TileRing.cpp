/*
 * Converts between places and the tiles of a grid, and picks from a weighted list.
 */
#include "client/arena/stage/TileRing.h"

namespace Vortak {

TileIndex TileIndex::At(engine::Vector3 place, engine::Vector2 tileSize) {
    // Halves go to the even number in the default rounding mode: with tiles 10 wide, 14 gives 1,
    // while 15 and 25 both give 2.
    const auto nearest = [](double along, double size) { return static_cast<int>(std::nearbyint(along / size)); };
    return {nearest(place.x, tileSize.x), nearest(place.z, tileSize.y)};
}

engine::Vector3 TileIndex::Place(engine::Vector2 tileSize) const {
    return {tileSize.x * static_cast<float>(x), 0, tileSize.y * static_cast<float>(z)};
}

std::array<TileIndex, 9> TileIndex::Ring() const {
    std::array<TileIndex, 9> ring;
    for (int i = 0; i < 9; ++i)
        ring[static_cast<std::size_t>(i)] = {x + i / 3 - 1, z + i % 3 - 1};
    return ring;
}

int DrawnPlace(const std::vector<int>& thresholds, int roll) {
    // Searches from the back: with 0, 50 and 80, a roll of 60 passes over 80 and stops at 50,
    // which is place 1.
    const auto found = std::find_if(thresholds.rbegin(), thresholds.rend(), [roll](int from) { return from <= roll; });
    return found == thresholds.rend() ? 0 : static_cast<int>(thresholds.rend() - found) - 1;
}

}
