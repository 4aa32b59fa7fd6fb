/*
 * Turns a collision mesh into bytes and back. Each list follows its own count, points before
 * triangles, and both functions must keep to that order.
 */
#include "engine/physics/CollisionFile.h"

#include "engine/base/ByteFile.h"

namespace engine {

constexpr std::string_view Mark = "OMBCOLL1";

std::string EncodeCollision(const CollisionMesh& mesh) {
    ByteWriter writer(Mark);
    writer.Number(mesh.Points().size());
    writer.List(mesh.Points());
    writer.Number(mesh.Triangles().size());
    writer.List(mesh.Triangles());
    return std::move(writer.bytes);
}

std::unique_ptr<CollisionMesh> DecodeCollision(std::string_view bytes) {
    ByteReader reader(bytes, Mark, "collision mesh");
    auto points = reader.List<Vector3>(reader.Number());
    auto triangles = reader.List<int>(reader.Number());
    auto mesh = std::make_unique<CollisionMesh>(std::move(points), std::move(triangles));
    // The bytes hold only points and triangles, so this runs after each decoding.
    mesh->Order();
    return mesh;
}

}
