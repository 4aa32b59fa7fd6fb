#pragma once

#include <span>

#include "engine/base/Colour.h"
#include "engine/graphics/GpuPart.h"
#include "engine/object/Asset.h"

namespace engine {

enum class Topology { Triangles, Lines };

// Corners and what they carry, and lists that join them. A part that is left out reads as its plain value: normals
// towards the viewer, white, zero. Setting copies into memory that is kept, so rebuilding each frame allocates nothing.
class Mesh : public Asset {
public:
    static constexpr int UvSets = 4;

    struct SubMesh {
        std::vector<std::uint32_t> indices;
        Topology topology = Topology::Triangles;
        // The same surface by fewer and fewer triangles, about half as many each time, for where it is seen small.
        std::vector<std::vector<std::uint32_t>> coarser;

        // 0 is all there is, 1 the first of the coarser lists.
        const std::vector<std::uint32_t>& At(std::size_t detail) const {
            return detail ? coarser[detail - 1] : indices;
        }
    };

    int VertexCount() const { return static_cast<int>(m_positions.size()); }
    const std::vector<Vector3>& Positions() const { return m_positions; }
    const std::vector<Vector3>& Normals() const { return m_normals; }
    // The fourth part says to which side the third axis points: 1 or -1.
    const std::vector<Vector4>& Tangents() const { return m_tangents; }
    const std::vector<Colour8>& Colours() const { return m_colours; }
    const std::vector<Vector4>& Uvs(int set = 0) const { return m_uvs[static_cast<std::size_t>(set)]; }

    void SetPositions(std::span<const Vector3> positions);
    void SetNormals(std::span<const Vector3> normals);
    void SetTangents(std::span<const Vector4> tangents);
    void SetColours(std::span<const Colour8> colours);
    void SetUvs(int set, std::span<const Vector4> uvs);
    void SetUvs(int set, std::span<const Vector2> uvs);

    int SubMeshCount() const { return static_cast<int>(m_subMeshes.size()); }
    // What lies beyond goes, what is new is empty.
    void SetSubMeshCount(int count);
    const SubMesh& Part(int subMesh) const { return m_subMeshes.at(static_cast<std::size_t>(subMesh)); }
    // Corners seen clockwise are in front. Makes the sub-mesh when it is the next one.
    void SetIndices(int subMesh, std::span<const std::uint32_t> indices, Topology topology = Topology::Triangles);
    // For the indices that are set.
    void SetCoarser(int subMesh, std::vector<std::vector<std::uint32_t>> coarser);
    // How many pixels across the mesh may be when its triangles were halved so many times.
    float LargestSize(std::size_t halvings) const;

    // Around all positions, unless they were set by hand.
    const Bounds& GetBounds() const;
    void SetBounds(Bounds bounds);

    // From the triangles: the mean of those that share a corner.
    void ComputeNormals();

    void Clear();
    // Will be rebuilt often: the memory is laid out for that.
    void MarkDynamic() { m_isDynamic = true; }
    bool IsDynamic() const { return m_isDynamic; }

    GpuSlot& Gpu() const { return m_gpu; }
    // For back ends: grows with every change of the corners, and of the lists.
    std::uint32_t VertexVersion() const { return m_vertexVersion; }
    std::uint32_t IndexVersion() const { return m_indexVersion; }

private:
    std::vector<Vector3> m_positions;
    std::vector<Vector3> m_normals;
    std::vector<Vector4> m_tangents;
    std::vector<Colour8> m_colours;
    std::array<std::vector<Vector4>, UvSets> m_uvs;
    std::vector<SubMesh> m_subMeshes;
    mutable std::optional<Bounds> m_bounds;
    bool m_hasOwnBounds = false;
    bool m_isDynamic = false;
    std::uint32_t m_vertexVersion = 1;
    std::uint32_t m_indexVersion = 1;
    mutable GpuSlot m_gpu;
};

}
