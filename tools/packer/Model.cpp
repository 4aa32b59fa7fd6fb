/*
 * Loads a glTF model into one Mesh, and turns a Mesh into the bare points and triangles of a
 * CollisionMesh. ReadModel walks down from the top nodes, hands each mesh it meets with its place
 * to a MeshBuilder, and joins them once the walk is over. ToCollision takes a Mesh from anywhere.
 */
#include "tools/packer/Model.h"

#include <stdexcept>

#include "tools/packer/MeshBuilder.h"

using namespace engine;

namespace {

void AddBelow(MeshBuilder& builder, const tinygltf::Model& model, int index, const Matrix4& parent, int depth = 0) {
    if (depth > 64)
        throw std::runtime_error("the nodes hold one another");
    // A negative index becomes a huge one here, so at() throws for it too.
    const tinygltf::Node& node = model.nodes.at(static_cast<std::size_t>(index));
    const Matrix4 place = parent * PlaceOf(node);
    if (node.mesh >= 0)
        builder.Add(node.mesh, place);
    for (const int child : node.children)
        AddBelow(builder, model, child, place, depth + 1);
}

}

std::unique_ptr<Mesh> ReadModel(std::string_view bytes, const std::string& folder,
                                std::vector<std::string>* materialNames) {
    const GltfFile file(bytes, folder);
    MeshBuilder builder(file);
    for (const int node : file.TopNodes())
        AddBelow(builder, file.Content(), node, Matrix4(1));
    if (materialNames) {
        for (const int number : builder.Materials())
            materialNames->push_back(number >= 0 ? file.Content().materials.at(number).name : std::string());
    }
    return builder.Join();
}

std::unique_ptr<CollisionMesh> ToCollision(const Mesh& mesh) {
    // Corners that only differ in how they look are one point here.
    std::map<std::array<float, 3>, int> numbers;
    std::vector<Vector3> points;
    std::vector<int> triangles;
    for (int part = 0; part < mesh.SubMeshCount(); ++part) {
        for (const std::uint32_t index : mesh.Part(part).indices) {
            const Vector3 place = mesh.Positions()[index];
            // The size is taken before the insertion, so a new place gets the index that push_back
            // then gives it. A square of two triangles, six indices, ends as four points.
            const auto [point, isNew] =
                numbers.try_emplace({place.x, place.y, place.z}, static_cast<int>(numbers.size()));
            if (isNew)
                points.push_back(place);
            triangles.push_back(point->second);
        }
    }
    return std::make_unique<CollisionMesh>(std::move(points), std::move(triangles));
}
