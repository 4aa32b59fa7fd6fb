#pragma once

#include "engine/base/Math.h"

namespace Vortak {

// Which tile of an endless floor, counted from the middle one.
struct TileIndex {
    int x = 0, z = 0;
    friend auto operator<=>(const TileIndex&, const TileIndex&) = default;

    // The nearest to a place; of two that are equally near the even one.
    static TileIndex At(engine::Vector3 place, engine::Vector2 tileSize);
    engine::Vector3 Place(engine::Vector2 tileSize) const;
    // Itself and the eight around it.
    std::array<TileIndex, 9> Ring() const;
};

// Content says with rising numbers how likely each place of a list is: it is drawn from its own number on, up to the
// next one. 0 below the first.
int DrawnPlace(const std::vector<int>& thresholds, int roll);

}
