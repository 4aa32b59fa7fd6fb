#pragma once

#include "engine/graphics/Mesh.h"

// A figure as simple as can be: rings of corners above one another.
struct Pole {
    std::uint32_t rings, sides;

    // With all of its triangles and, as the packer makes them, fewer for afar: those that join only each so many-th
    // ring and side.
    void Join(engine::Mesh& mesh, std::initializer_list<std::pair<std::uint32_t, std::uint32_t>> coarser) const {
        mesh.SetIndices(0, Triangles(1, 1));
        std::vector<std::vector<std::uint32_t>> lists;
        for (const auto& [ring, side] : coarser)
            lists.push_back(Triangles(ring, side));
        mesh.SetCoarser(0, std::move(lists));
    }

private:
    std::vector<std::uint32_t> Triangles(std::uint32_t ringStep, std::uint32_t sideStep) const {
        std::vector<std::uint32_t> indices;
        for (std::uint32_t ring = 0; ring < rings; ring += ringStep) {
            for (std::uint32_t side = 0; side < sides; side += sideStep) {
                const std::uint32_t a = ring * sides + side, b = ring * sides + (side + sideStep) % sides;
                const std::uint32_t up = ringStep * sides;
                indices.insert(indices.end(), {a, a + up, b, b, a + up, b + up});
            }
        }
        return indices;
    }
};
