/*
 * Gathers triangles of a glTF model by material and joins them into one engine mesh. Each Add
 * appends corners to the Part of its material, already placed, mirrored and filled up with
 * defaults, so that the lists of a Part stay equally long. Join strings the parts together, one
 * sub-mesh each, and lets AddCoarser derive the simpler index lists at the end. Join and Materials
 * walk the same sorted map, which keeps sub-meshes and material numbers in step.
 */
#include "tools/packer/MeshBuilder.h"

#include <stdexcept>

#include <meshoptimizer.h>

#include "engine/skin/SkinnedMesh.h"

using namespace engine;

void AddCoarser(Mesh& mesh) {
    constexpr std::size_t MostLists = 4, FewestTriangles = 40;
    constexpr float PixelsAside = 1.5f;
    const std::vector<Vector3>& places = mesh.Positions();
    for (int part = 0; part < mesh.SubMeshCount(); ++part) {
        const std::vector<std::uint32_t>& all = mesh.Part(part).indices;
        std::vector<std::vector<std::uint32_t>> lists;
        // Six indices are two triangles, so this is half of them. From 600 indices the targets are
        // 100 and 50 triangles; 25 is below the least and ends the loop.
        std::size_t triangles = all.size() / 6;
        for (; triangles >= FewestTriangles && lists.size() < MostLists; triangles /= 2) {
            // The simplifier takes its error as a share of the mesh's extent: a largest size of
            // 150 allows 1.5 / 150 = 0.01.
            const float error = PixelsAside / mesh.LargestSize(lists.size() + 1);
            std::vector<std::uint32_t> coarser(all.size());
            // Each list is made from the full one, so errors do not add up from level to level.
            // The buffer has the full size because the simplifier may need that much before it is
            // cut to the result.
            coarser.resize(meshopt_simplify(coarser.data(), all.data(), all.size(), &places[0].x, places.size(),
                                            sizeof(Vector3), triangles * 3, error));
            // The error bound can stop the simplifier early. A list more than half again as long
            // as its target saves too little: for 100 triangles the limit is 450 indices.
            if (coarser.size() > triangles * 3 * 3 / 2)
                break;
            lists.push_back(std::move(coarser));
        }
        mesh.SetCoarser(part, std::move(lists));
    }
}

Vector3 Mirrored(Vector3 vector) {
    return {-vector.x, vector.y, vector.z};
}

Matrix4 Mirrored(const Matrix4& matrix) {
    Matrix4 mirrored = matrix;
    // This flips x before and after the matrix. The first row and column change their sign, while
    // their common corner would change twice and stays. A shift of (2, 3, 4) becomes (-2, 3, 4).
    for (int i = 1; i < 4; ++i) {
        mirrored[0][i] = -matrix[0][i];
        mirrored[i][0] = -matrix[i][0];
    }
    return mirrored;
}

void MeshBuilder::Add(int mesh, const Matrix4& place) {
    for (const tinygltf::Primitive& primitive : m_file.Content().meshes.at(static_cast<std::size_t>(mesh)).primitives)
        Add(primitive, place);
}

std::vector<int> MeshBuilder::Materials() const {
    std::vector<int> numbers;
    for (const auto& [number, part] : m_parts)
        numbers.push_back(number);
    return numbers;
}

void MeshBuilder::Add(const tinygltf::Primitive& primitive, const Matrix4& place) {
    // A mode of -1 means that none is set, and triangles are the default. This stands before the
    // part is looked up, since the lookup creates it and would leave an empty sub-mesh for lines
    // or points.
    if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1)
        return;
    Part& part = m_parts[primitive.material];
    const auto first = static_cast<std::uint32_t>(part.positions.size());
    // Normals need the inverse transpose to stay upright under uneven scale. With x doubled, (1,
    // 1, 0) becomes (0.5, 1, 0), still at right angles to the stretched surface direction (2, -1,
    // 0).
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
    const std::vector<Vector4> positions = Values(primitive, "POSITION");
    const std::vector<Vector4> normals = Values(primitive, "NORMAL", positions.size());
    const std::vector<Vector4> uvs = Values(primitive, "TEXCOORD_0", positions.size());
    const std::vector<Vector4> colours = Values(primitive, "COLOR_0", positions.size());
    const std::vector<Vector4> bones = Values(primitive, "JOINTS_0", positions.size());
    const std::vector<Vector4> shares = Values(primitive, "WEIGHTS_0", positions.size());
    for (std::size_t i = 0; i < positions.size(); ++i) {
        part.positions.push_back(Mirrored(TransformPoint(place, Vector3(positions[i]))));
        part.normals.push_back(normals.empty() ? Vector3(0) : Mirrored(Normalized(turn * Vector3(normals[i]))));
        // The picture's origin is its upper left corner there.
        part.uvs.push_back(uvs.empty() ? Vector2(0) : Vector2(uvs[i].x, 1 - uvs[i].y));
        const Vector4 colour = colours.empty() ? Vector4(1) : colours[i];
        part.colours.push_back(Colour{colour.r, colour.g, colour.b, colour.a}.To8());
        const float sum = shares.empty() ? 0 : glm::dot(shares[i], Vector4(1));
        part.bones.push_back(bones.empty() ? Vector4(0) : bones[i]);
        // The shares are brought to a sum of 1: (2, 1, 1, 0) becomes (0.5, 0.25, 0.25, 0). Without
        // any, the first bone carries the corner whole.
        part.shares.push_back(sum > 0 ? shares[i] / sum : Vector4(1, 0, 0, 0));
    }
    // One primitive without normals is enough to have them computed for the whole mesh, whereas
    // one with colours or bones is enough to keep those; the others then use the defaults above.
    m_hasNormals &= !normals.empty();
    m_hasColours |= !colours.empty();
    m_hasBones |= !bones.empty();

    // The front is seen counter-clockwise there, and clockwise here. A place that mirrors turns it once more.
    std::vector<std::uint32_t> indices = Indices(primitive, positions.size());
    // Reversing the whole list turns each triangle round: 0 1 2 3 4 5 becomes 5 4 3 2 1 0.
    if (glm::determinant(glm::mat3(place)) > 0)
        std::reverse(indices.begin(), indices.end());
    for (const std::uint32_t index : indices)
        part.indices.push_back(first + index);
}

// Up to four numbers for each corner; nothing when the model leaves them out.
std::vector<Vector4> MeshBuilder::Values(const tinygltf::Primitive& primitive, const char* name,
                                         std::optional<std::size_t> expected) const {
    const auto found = primitive.attributes.find(name);
    if (found == primitive.attributes.end())
        return {};
    const tinygltf::Accessor& accessor = m_file.AccessorAt(found->second);
    // Add reads all lists with the number of the position, so a shorter one would be read past its
    // end.
    if (expected && accessor.count != *expected)
        throw std::runtime_error(std::string(name) + " does not fit the corners");
    return m_file.Numbers(accessor);
}

std::vector<std::uint32_t> MeshBuilder::Indices(const tinygltf::Primitive& primitive, std::size_t corners) const {
    std::vector<std::uint32_t> indices;
    if (primitive.indices < 0) {
        for (std::uint32_t i = 0; i < corners; ++i)
            indices.push_back(i);
        return indices;
    }
    indices = m_file.Indices(m_file.AccessorAt(primitive.indices));
    // Checked before Add shifts the indices, after which a wrong one could point at corners of
    // another primitive.
    if (std::any_of(indices.begin(), indices.end(), [=](std::uint32_t index) { return index >= corners; }))
        throw std::runtime_error("the model joins corners that it does not have");
    return indices;
}

std::unique_ptr<Mesh> MeshBuilder::Join() const {
    Part all;
    auto mesh = std::make_unique<Mesh>();
    for (const auto& [material, part] : m_parts) {
        const auto first = static_cast<std::uint32_t>(all.positions.size());
        std::vector<std::uint32_t> indices = part.indices;
        // Indices count within their part until now. Behind a part of 4 corners, index 2 becomes
        // 6. The list is a copy, so Join leaves the builder as it was.
        for (std::uint32_t& index : indices)
            index += first;
        mesh->SetIndices(mesh->SubMeshCount(), indices);
        const auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
        append(all.positions, part.positions);
        append(all.normals, part.normals);
        append(all.uvs, part.uvs);
        append(all.colours, part.colours);
        append(all.bones, part.bones);
        append(all.shares, part.shares);
    }
    if (all.positions.empty())
        throw std::runtime_error("the model shows nothing");
    mesh->SetPositions(all.positions);
    mesh->SetUvs(0, all.uvs);
    if (m_hasNormals)
        mesh->SetNormals(all.normals);
    else
        mesh->ComputeNormals();
    if (m_hasColours)
        mesh->SetColours(all.colours);
    if (m_hasBones) {
        // Bone numbers and shares travel as two further sets of texture coordinates.
        mesh->SetUvs(SkinnedMesh::NumbersSet, all.bones);
        mesh->SetUvs(SkinnedMesh::SharesSet, all.shares);
    }
    // This comes last because it reads the positions and the index lists of the mesh.
    AddCoarser(*mesh);
    return mesh;
}
