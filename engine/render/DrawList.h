#pragma once

#include "engine/graphics/Backend.h"
#include "engine/object/Layers.h"

namespace engine {

// What holds for all that one renderer adds.
struct DrawGroup {
    int layer = 0;
    int sortingOrder = 0;
    bool receivesShadows = true;
    // Where it stands, for the distance to the camera and for the lights that reach it.
    Bounds bounds;
    const PropertyBlock* overrides = nullptr;
    std::optional<Property> keyword;
};

// What a camera is about to draw. Opaque things come from the front and joined by material, then what one sees through
// comes by sorting order, queue and distance; where these are equal the order of adding holds.
class DrawList {
public:
    struct Item {
        const Mesh* mesh;
        int subMesh;
        const Material* material;
        std::size_t firstPlace, placeCount;
        const PropertyBlock* values;
        std::size_t group;
    };

    void Begin(const DrawGroup& group);
    // The mesh and the material have to live until the camera is done. `values` holds for this item alone.
    void Add(const Mesh& mesh, int subMesh, const Material& material, const Matrix4& place,
             const PropertyBlock* values = nullptr) {
        Add(mesh, subMesh, material, std::span(&place, 1), values);
    }
    void Add(const Mesh& mesh, int subMesh, const Material& material, std::span<const Matrix4> places,
             const PropertyBlock* values = nullptr);

    void Clear();
    // As they were added.
    const std::vector<Item>& Items() const { return m_items; }
    // The items in the order in which they are drawn, as seen from a point along a direction.
    const std::vector<const Item*>& Sorted(Vector3 eye, std::optional<Vector3> direction);
    const DrawGroup& GroupOf(const Item& item) const { return m_groups[item.group]; }
    std::span<const Matrix4> PlacesOf(const Item& item) const { return {&m_places[item.firstPlace], item.placeCount}; }

private:
    std::vector<DrawGroup> m_groups;
    std::vector<Item> m_items;
    std::vector<Matrix4> m_places;
    std::vector<std::pair<std::uint64_t, std::uint32_t>> m_keys;
    std::vector<const Item*> m_sorted;
};

}
