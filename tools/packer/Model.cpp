#include "tools/packer/Model.h"

#include <stdexcept>

#include <glm/gtc/type_ptr.hpp>

#include "engine/base/Json.h"
#include "tools/packer/GltfFile.h"

using namespace engine;

namespace {

// Everything that one material shows.
struct Part {
    std::vector<Vector3> positions, normals;
    std::vector<Vector2> uvs;
    std::vector<Colour8> colours;
    std::vector<std::uint32_t> indices;
};

Vector3 Mirrored(Vector3 vector) {
    return {-vector.x, vector.y, vector.z};
}

class ModelReader {
public:
    explicit ModelReader(const GltfFile& file) : m_file(file), m_model(file.Content()) {}

    std::unique_ptr<Mesh> Read() {
        const int scene = std::max(m_model.defaultScene, 0);
        if (static_cast<std::size_t>(scene) >= m_model.scenes.size())
            throw std::runtime_error("the model has no scene");
        for (const int node : m_model.scenes[static_cast<std::size_t>(scene)].nodes)
            Visit(node, Matrix4(1), 0);
        return Join();
    }

private:
    void Visit(int index, const Matrix4& parent, int depth) {
        if (depth > 64)
            throw std::runtime_error("the nodes hold one another");
        const tinygltf::Node& node = m_model.nodes.at(static_cast<std::size_t>(index));
        const Matrix4 place = parent * PlaceOf(node);
        if (node.mesh >= 0) {
            for (const tinygltf::Primitive& primitive :
                 m_model.meshes.at(static_cast<std::size_t>(node.mesh)).primitives)
                Add(primitive, place);
        }
        for (const int child : node.children)
            Visit(child, place, depth + 1);
    }

    static Matrix4 PlaceOf(const tinygltf::Node& node) {
        if (node.matrix.size() == 16)
            return Matrix4(glm::make_mat4(node.matrix.data()));
        const auto& t = node.translation;
        const auto& r = node.rotation;
        const auto& s = node.scale;
        return Compose(t.size() == 3 ? Vector3(t[0], t[1], t[2]) : Vector3(0),
                       r.size() == 4 ? Quaternion(glm::dquat(r[3], r[0], r[1], r[2])) : NoRotation,
                       s.size() == 3 ? Vector3(s[0], s[1], s[2]) : Vector3(1));
    }

    void Add(const tinygltf::Primitive& primitive, const Matrix4& place) {
        if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1)
            return;
        Part& part = m_parts[primitive.material];
        const auto first = static_cast<std::uint32_t>(part.positions.size());
        const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
        const std::vector<Vector4> positions = Values(primitive, "POSITION");
        const std::vector<Vector4> normals = Values(primitive, "NORMAL", positions.size());
        const std::vector<Vector4> uvs = Values(primitive, "TEXCOORD_0", positions.size());
        const std::vector<Vector4> colours = Values(primitive, "COLOR_0", positions.size());
        for (std::size_t i = 0; i < positions.size(); ++i) {
            part.positions.push_back(Mirrored(TransformPoint(place, Vector3(positions[i]))));
            part.normals.push_back(normals.empty() ? Vector3(0) : Mirrored(Normalized(turn * Vector3(normals[i]))));
            // The picture's origin is its upper left corner there.
            part.uvs.push_back(uvs.empty() ? Vector2(0) : Vector2(uvs[i].x, 1 - uvs[i].y));
            const Vector4 colour = colours.empty() ? Vector4(1) : colours[i];
            part.colours.push_back(Colour{colour.r, colour.g, colour.b, colour.a}.To8());
        }
        m_hasNormals &= !normals.empty();
        m_hasColours |= !colours.empty();

        // The front is seen counter-clockwise there, and clockwise here. A place that mirrors turns it once more.
        std::vector<std::uint32_t> indices = Indices(primitive, positions.size());
        if (glm::determinant(glm::mat3(place)) > 0)
            std::reverse(indices.begin(), indices.end());
        for (const std::uint32_t index : indices)
            part.indices.push_back(first + index);
    }

    const tinygltf::Accessor* Find(const tinygltf::Primitive& primitive, const char* name) const {
        const auto found = primitive.attributes.find(name);
        return found == primitive.attributes.end() ? nullptr : &m_file.AccessorAt(found->second);
    }

    // Up to four numbers for each corner; nothing when the model leaves them out.
    std::vector<Vector4> Values(const tinygltf::Primitive& primitive, const char* name,
                                std::optional<std::size_t> expected = {}) const {
        const tinygltf::Accessor* const accessor = Find(primitive, name);
        if (!accessor)
            return {};
        if (expected && accessor->count != *expected)
            throw std::runtime_error(std::string(name) + " does not fit the corners");
        return m_file.Numbers(*accessor);
    }

    std::vector<std::uint32_t> Indices(const tinygltf::Primitive& primitive, std::size_t corners) const {
        std::vector<std::uint32_t> indices;
        if (primitive.indices < 0) {
            for (std::uint32_t i = 0; i < corners; ++i)
                indices.push_back(i);
            return indices;
        }
        indices = m_file.Indices(m_file.AccessorAt(primitive.indices));
        if (std::any_of(indices.begin(), indices.end(), [=](std::uint32_t index) { return index >= corners; }))
            throw std::runtime_error("the model joins corners that it does not have");
        return indices;
    }

    std::unique_ptr<Mesh> Join() const {
        Part all;
        auto mesh = std::make_unique<Mesh>();
        for (const auto& [material, part] : m_parts) {
            const auto first = static_cast<std::uint32_t>(all.positions.size());
            std::vector<std::uint32_t> indices = part.indices;
            for (std::uint32_t& index : indices)
                index += first;
            mesh->SetIndices(mesh->SubMeshCount(), indices);
            const auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
            append(all.positions, part.positions);
            append(all.normals, part.normals);
            append(all.uvs, part.uvs);
            append(all.colours, part.colours);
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
        return mesh;
    }

    const GltfFile& m_file;
    const tinygltf::Model& m_model;
    // By the number of the material; what has none comes first.
    std::map<int, Part> m_parts;
    bool m_hasNormals = true, m_hasColours = false;
};

}

std::unique_ptr<Mesh> ReadModel(std::string_view bytes, const std::string& folder) {
    return ModelReader(GltfFile(bytes, folder)).Read();
}

bool IsModel(std::string_view fileName) {
    return fileName.ends_with(".glb") || fileName.ends_with(".gltf");
}

std::string DescribeCollision(const Mesh& mesh) {
    // Corners that only differ in how they look are one point here.
    std::map<std::array<float, 3>, int> numbers;
    Json points{Json::List()}, triangles{Json::List()};
    for (int part = 0; part < mesh.SubMeshCount(); ++part) {
        for (const std::uint32_t index : mesh.Part(part).indices) {
            const Vector3 place = mesh.Positions()[index];
            const auto [point, isNew] =
                numbers.try_emplace({place.x, place.y, place.z}, static_cast<int>(numbers.size()));
            if (isNew)
                points.Add(Json::List{place.x, place.y, place.z});
            triangles.Add(point->second);
        }
    }
    const Json fields{Json::Members{{"points", points}, {"triangles", triangles}}};
    return Json(Json::Members{{"type", "engine.CollisionMesh"}, {"fields", fields}}).Dump();
}
