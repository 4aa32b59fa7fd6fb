#pragma once

#include "engine/graphics/Mesh.h"
#include "tools/packer/GltfFile.h"

// Joins meshes of a model into one, with a sub-mesh for each material, in the order of the model's materials. It is
// mirrored from the right hand to the left.
class MeshBuilder {
public:
    explicit MeshBuilder(const GltfFile& file) : m_file(file) {}

    void Add(int mesh, const engine::Matrix4& place);
    // Throws when nothing was added.
    std::unique_ptr<engine::Mesh> Join() const;
    // The number of each sub-mesh's material in the model, or -1.
    std::vector<int> Materials() const;

private:
    // Everything that one material shows.
    struct Part {
        std::vector<engine::Vector3> positions, normals;
        std::vector<engine::Vector2> uvs;
        std::vector<engine::Colour8> colours;
        // As the model's skin counts them, and how much each of them carries.
        std::vector<engine::Vector4> bones, shares;
        std::vector<std::uint32_t> indices;
    };

    void Add(const tinygltf::Primitive& primitive, const engine::Matrix4& place);
    std::vector<engine::Vector4> Values(const tinygltf::Primitive& primitive, const char* name,
                                        std::optional<std::size_t> expected = {}) const;
    std::vector<std::uint32_t> Indices(const tinygltf::Primitive& primitive, std::size_t corners) const;

    const GltfFile& m_file;
    // By the number of the material; what has none comes first.
    std::map<int, Part> m_parts;
    bool m_hasNormals = true, m_hasColours = false, m_hasBones = false;
};

// Each list has half as many triangles as the one before, as long as nobody sees the difference where it is shown.
void AddCoarser(engine::Mesh& mesh);

// From one hand to the other.
engine::Vector3 Mirrored(engine::Vector3 vector);
engine::Matrix4 Mirrored(const engine::Matrix4& matrix);
