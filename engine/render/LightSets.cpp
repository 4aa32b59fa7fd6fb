/*
 * Copies the working lights into lamps once a frame, then finds for a thing to be drawn which of
 * them reach its bounds. Begin must come before For, as it sets the lamps' numbers and the frame
 * count. For packs the numbers of the reaching lamps into a key, and Fill turns a key back into
 * shader values, at most once a frame for the same key.
 */
#include "engine/render/LightSets.h"

#include "engine/render/Light.h"

namespace engine {

namespace {

// A lamp's number must fit in a byte and 0 ends a key, so numbers run from 1 to 255.
constexpr std::size_t MostLamps = 255;
constexpr float BouncedPart = 0.1f;

// 0 inside.
float DistanceTo(const Bounds& bounds, Vector3 point) {
    return Length(glm::max(glm::abs(point - bounds.centre) - bounds.extents, Vector3(0)));
}

}

void LightSets::Begin(const std::vector<Light*>& lights) {
    m_lamps.clear();
    for (const Light* const one : lights) {
        if (!one || m_lamps.size() == MostLamps)
            continue;
        const Light& light = *one;
        const Transform& transform = light.GetTransform();
        const bool isPoint = light.kind == LightKind::Point;
        // A range of 0 would break 1 / range and make a point light count as directional.
        const float range = std::max(light.range, 1e-3f);
        m_lamps.push_back({isPoint ? Vector4(transform.Position(), 1 / range) : Vector4(-transform.Forward(), 0),
                           Vector4(light.colour) * light.intensity, light.bounceIntensity * BouncedPart,
                           isPoint ? range : 0, light.layers});
    }
    // The first ones are worked out at each pixel: the sun, then what is bright.
    const auto weight = [](const Lamp& lamp) {
        return std::pair(lamp.range > 0, -(lamp.colour.r + lamp.colour.g + lamp.colour.b));
    };
    std::ranges::stable_sort(m_lamps, [&](const Lamp& a, const Lamp& b) { return weight(a) < weight(b); });
    ++m_frame;
    std::erase_if(m_sets, [this](const auto& set) { return m_frame - set.second.frame > 100; });
}

const PropertyBlock& LightSets::For(int layer, const Bounds& bounds) {
    m_reaching.clear();
    for (std::size_t i = 0; i < m_lamps.size(); ++i) {
        const Lamp& lamp = m_lamps[i];
        // For a directional lamp -1 is below its range of 0, so it passes however far away the
        // thing is.
        const float distance = lamp.range > 0 ? DistanceTo(bounds, Vector3(lamp.place)) : -1;
        if (lamp.layers.Has(layer) && distance < lamp.range)
            m_reaching.emplace_back(distance, static_cast<std::uint8_t>(i + 1));
    }
    if (m_reaching.size() > MostLights) {
        // Directional ones come first, then the nearest.
        std::ranges::sort(m_reaching);
        // Eight numbers of one byte each just fill the 64-bit key.
        m_reaching.resize(MostLights);
        // Back in the order of their numbers, so that the same lamps give the same key.
        std::ranges::sort(m_reaching, [](auto& a, auto& b) { return a.second < b.second; });
    }
    // Lamps 1 and 3 give 3 << 8 | 1 = 0x301, from which Fill takes 1 first.
    std::uint64_t key = 0;
    for (auto lamp = m_reaching.rbegin(); lamp != m_reaching.rend(); ++lamp)
        key = key << 8 | lamp->second;
    Set& set = m_sets[key];
    // The numbers can mean other lamps in the next frame, so a set from an earlier frame is filled
    // again. A new one has frame 0, which Begin has already passed.
    if (std::exchange(set.frame, m_frame) != m_frame)
        Fill(set.values, key);
    return set.values;
}

void LightSets::Fill(PropertyBlock& values, std::uint64_t key) const {
    static const Property Count = "_LightCount", Places = "_LightPlaces", Colours = "_LightColours", Bounce = "_Bounce";
    std::vector<Vector4> places, colours;
    Vector4 bounce(0);
    for (; key != 0; key >>= 8) {
        const Lamp& lamp = m_lamps[(key & 0xff) - 1];
        places.push_back(lamp.place);
        colours.push_back(lamp.colour);
        bounce += lamp.colour * lamp.bounce;
    }
    values.Set(Count, static_cast<float>(places.size()));
    values.Set(Places, std::move(places));
    values.Set(Colours, std::move(colours));
    values.Set(Bounce, bounce);
}

}
