/*
 * Writes a mesh as one run of bytes behind a mark, and reads it back. The bytes carry no names or
 * offsets, so both functions must go through the parts in the same order: corner count, positions,
 * the optional corner data each behind a flag, then the sub-meshes. A change to one side needs the
 * same change on the other.
 */
#include "engine/graphics/MeshFile.h"

#include "engine/base/ByteFile.h"

namespace engine {

constexpr std::string_view Mark = "OMBMESH2";

std::string EncodeMesh(const Mesh& mesh) {
    ByteWriter writer(Mark);
    const auto corners = static_cast<std::size_t>(mesh.VertexCount());
    writer.Number(corners);
    writer.List(mesh.Positions());
    // Each part is there for every corner, or not at all.
    const auto add = [&](const auto& values) {
        // A list of another length counts as absent: 10 normals for 12 corners are not written.
        const bool isThere = values.size() == corners;
        writer.Number(isThere);
        if (isThere)
            writer.List(values);
    };
    add(mesh.Normals());
    add(mesh.Tangents());
    add(mesh.Colours());
    for (int set = 0; set < Mesh::UvSets; ++set)
        add(mesh.Uvs(set));
    writer.Number(static_cast<std::size_t>(mesh.SubMeshCount()));
    for (int i = 0; i < mesh.SubMeshCount(); ++i) {
        const Mesh::SubMesh& part = mesh.Part(i);
        writer.Number(static_cast<std::size_t>(part.topology));
        writer.Number(part.coarser.size());
        // Runs up to and including the count, because detail 0 is the full list: two coarser lists
        // make three in all.
        for (std::size_t detail = 0; detail <= part.coarser.size(); ++detail) {
            writer.Number(part.At(detail).size());
            writer.List(part.At(detail));
        }
    }
    // A member of a local object is not moved by itself on return; without the move the bytes
    // would be copied.
    return std::move(writer.bytes);
}

std::unique_ptr<Mesh> DecodeMesh(std::string_view bytes) {
    ByteReader reader(bytes, Mark, "mesh");
    auto mesh = std::make_unique<Mesh>();
    const std::uint32_t corners = reader.Number();
    mesh->SetPositions(reader.List<Vector3>(corners));
    if (reader.Number())
        mesh->SetNormals(reader.List<Vector3>(corners));
    if (reader.Number())
        mesh->SetTangents(reader.List<Vector4>(corners));
    if (reader.Number())
        mesh->SetColours(reader.List<Colour8>(corners));
    for (int set = 0; set < Mesh::UvSets; ++set) {
        if (reader.Number())
            mesh->SetUvs(set, reader.List<Vector4>(corners));
    }
    const auto readIndices = [&] {
        auto indices = reader.List<std::uint32_t>(reader.Number());
        // Refuses a bad index in the full and the coarser lists alike, so users of a decoded mesh
        // meet no corner beyond its positions.
        if (std::ranges::any_of(indices, [=](std::uint32_t index) { return index >= corners; }))
            throw std::runtime_error("the mesh joins corners that it does not have");
        return indices;
    };
    const std::uint32_t parts = reader.Number();
    for (std::uint32_t i = 0; i < parts; ++i) {
        const Topology topology = reader.Number() == 0 ? Topology::Triangles : Topology::Lines;
        std::uint32_t details = reader.Number();
        // Here i equals the number of sub-meshes so far, so this makes a new one. It also empties
        // the coarser lists, which is why they are set afterwards.
        mesh->SetIndices(static_cast<int>(i), readIndices(), topology);
        std::vector<std::vector<std::uint32_t>> coarser;
        for (; details > 0; --details)
            coarser.push_back(readIndices());
        mesh->SetCoarser(static_cast<int>(i), std::move(coarser));
    }
    return mesh;
}

}
