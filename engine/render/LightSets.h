#pragma once

#include "engine/graphics/Properties.h"
#include "engine/object/Object.h"

namespace engine {

class Light;

// Which lights reach what, as values for the shaders. Things that the same lights reach share one block.
class LightSets {
public:
    // As many as lighting.glsl takes.
    static constexpr std::size_t MostLights = 8;

    // Once a frame, with the working lights.
    void Begin(const std::vector<Light*>& lights);
    const PropertyBlock& For(int layer, const Bounds& bounds);

private:
    struct Lamp {
        // The way to a directional light; the place of a point light, and 1 / its range.
        Vector4 place;
        Vector4 colour;
        float bounce;
        float range; // 0 for a directional one
        LayerMask layers;
    };
    struct Set {
        PropertyBlock values;
        std::uint32_t frame = 0;
    };

    void Fill(PropertyBlock& values, std::uint64_t key) const;

    std::vector<Lamp> m_lamps;
    // By the numbers of the lamps, one a byte, counted from 1; the lowest one is the first.
    std::unordered_map<std::uint64_t, Set> m_sets;
    std::vector<std::pair<float, std::uint8_t>> m_reaching;
    std::uint32_t m_frame = 0;
};

}
