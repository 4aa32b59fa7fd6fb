#pragma once

#include <span>

#include "engine/base/Colour.h"
#include "engine/base/Math.h"

namespace engine {

// One corner of an interface mesh with all that it can carry.
struct UiVertex {
    Vector3 position{0};
    Vector3 normal{0, 0, -1};
    Vector4 tangent{1, 0, 0, -1};
    Colour8 colour;
    std::array<Vector4, 4> uv{Vector4(0), Vector4(0), Vector4(0), Vector4(0)};
};

// The mesh of a graphic while it is built: corners, and triangles that join them. Most meshes carry no more than a
// place, a colour and one pair of texture coordinates, so the rest takes memory only once somebody sets it.
class VertexList {
public:
    struct Extra {
        Vector3 normal;
        Vector4 tangent;
        std::array<Vector4, 3> uv;

        friend bool operator==(const Extra&, const Extra&) = default;
    };
    static const Extra& PlainExtra();

    int VertexCount() const { return static_cast<int>(m_positions.size()); }
    UiVertex Get(int index) const;
    void Set(int index, const UiVertex& vertex);
    void Add(const UiVertex& vertex);
    void Add(Vector3 position, Colour8 colour, Vector2 uv);
    // False, and nothing is added, when it names a corner that is not there.
    bool AddTriangle(int a, int b, int c);
    // Lower left, upper left, upper right, lower right.
    void AddQuad(const Rect& place, const Rect& uv, Colour8 colour);
    void Clear();

    // Three corners a triangle, six a quad, in order.
    std::vector<UiVertex> Triangles() const;
    // Replaces all; corners that make no whole triangle are added but not drawn.
    void SetTriangles(std::span<const UiVertex> corners);

    const std::vector<Vector3>& Positions() const { return m_positions; }
    const std::vector<Colour8>& Colours() const { return m_colours; }
    const std::vector<Vector4>& Uvs() const { return m_uvs; }
    // Empty, or one for each corner.
    const std::vector<Extra>& Extras() const { return m_extras; }
    const std::vector<std::uint32_t>& Indices() const { return m_indices; }

private:
    std::vector<Vector3> m_positions;
    std::vector<Colour8> m_colours;
    std::vector<Vector4> m_uvs;
    std::vector<Extra> m_extras;
    std::vector<std::uint32_t> m_indices;
};

}
