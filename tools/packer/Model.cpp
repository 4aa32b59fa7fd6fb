#include "tools/packer/Model.h"

#include <stdexcept>

#include "engine/base/Json.h"
#include "tools/packer/MeshBuilder.h"

using namespace engine;

namespace {

void AddBelow(MeshBuilder& builder, const tinygltf::Model& model, int index, const Matrix4& parent, int depth = 0) {
    if (depth > 64)
        throw std::runtime_error("the nodes hold one another");
    const tinygltf::Node& node = model.nodes.at(static_cast<std::size_t>(index));
    const Matrix4 place = parent * PlaceOf(node);
    if (node.mesh >= 0)
        builder.Add(node.mesh, place);
    for (const int child : node.children)
        AddBelow(builder, model, child, place, depth + 1);
}

}

std::unique_ptr<Mesh> ReadModel(std::string_view bytes, const std::string& folder) {
    const GltfFile file(bytes, folder);
    MeshBuilder builder(file);
    for (const int node : file.TopNodes())
        AddBelow(builder, file.Content(), node, Matrix4(1));
    return builder.Join();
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
