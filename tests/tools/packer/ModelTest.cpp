/*
 * Reads glTF models, some made up in memory and some from the sample content, and checks the
 * meshes, collision meshes and navigation meshes that come of them. Most results go through their
 * encoder and decoder first, so a loss in the file format shows up as well. Triangle makes a model
 * small enough to work out each vertex by hand, and its parameters bend it into broken ones.
 */
#include "tools/packer/Model.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Json.h"
#include "engine/digest/Base64.h"
#include "engine/files/File.h"
#include "engine/graphics/MeshFile.h"
#include "engine/navigation/NavigationFile.h"
#include "engine/physics/CollisionFile.h"
#include "tests/support/folders/Folders.h"
#include "tools/packer/Convert.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// One triangle, seen from the front of a right-handed model, in two materials.
std::string Triangle(std::string_view node = "\"translation\": [5, 0, 0]", int lastIndex = 2) {
    const float positions[] = {0, 0, 0, 1, 0, 0, 0, 1, 0};
    // Two bytes for each corner and two to fill up, which is why the view has a stride of 4. As
    // normalized bytes, 255 stands for 1.
    const std::uint8_t uvs[] = {0, 0, 0, 0, 255, 0, 0, 0, 0, 255, 0, 0};
    const std::uint16_t indices[] = {0, 1, static_cast<std::uint16_t>(lastIndex)};
    std::string bytes(reinterpret_cast<const char*>(positions), sizeof(positions));
    bytes.append(reinterpret_cast<const char*>(uvs), sizeof(uvs));
    bytes.append(reinterpret_cast<const char*>(indices), sizeof(indices));
    // 36 bytes of positions, 12 of uvs and 6 of indices make the 54 of the buffer. The first
    // primitive has material 1 and indices, the second material 0 and none.
    return R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0, )" +
           std::string(node) + R"(}], "materials": [{}, {}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "TEXCOORD_0": 1}, "indices": 2, "material": 1},
                                   {"attributes": {"POSITION": 0}, "material": 0}]}],
        "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
                      {"bufferView": 1, "componentType": 5121, "normalized": true, "count": 3, "type": "VEC2"},
                      {"bufferView": 2, "componentType": 5123, "count": 3, "type": "SCALAR"}],
        "bufferViews": [{"buffer": 0, "byteOffset": 0, "byteLength": 36},
                        {"buffer": 0, "byteOffset": 36, "byteLength": 12, "byteStride": 4},
                        {"buffer": 0, "byteOffset": 48, "byteLength": 6}],
        "buffers": [{"byteLength": 54, "uri": "data:application/octet-stream;base64,)" +
           ToBase64(bytes) + "\"}]}";
}

}

TEST(Model, AModelIsMirroredIntoOurHand) {
    // A file of its own kind in between loses nothing.
    const std::unique_ptr<Mesh> mesh = DecodeMesh(EncodeMesh(*ReadModel(Triangle(), "")));
    ASSERT_EQ(mesh->SubMeshCount(), 2);
    // Parts are ordered by material, so the primitive with material 1 comes second and owns
    // vertices 3 to 5. Mirroring turns a triangle inside out; the reversed order of its corners
    // makes up for that.
    EXPECT_THAT(mesh->Part(1).indices, ElementsAre(5, 4, 3));
    // The first corner is at 0, the node moves it to 5, and the mirror makes that -5.
    EXPECT_EQ(mesh->Positions()[3], Vector3(-5, 0, 0));
    EXPECT_EQ(mesh->Positions()[4], Vector3(-6, 0, 0));
    // What faced the viewer still does.
    EXPECT_EQ(mesh->Normals()[4], Vector3(0, 0, 1));
    // v is counted from the other end here: the model's (0, 0) becomes (0, 1).
    EXPECT_EQ(mesh->Uvs()[3], Vector4(0, 1, 0, 0));
    EXPECT_EQ(mesh->Uvs()[4], Vector4(1, 1, 0, 0));
}

TEST(Model, ARealModelStandsAsItWasMade) {
    const std::string folder = SourceFolder() + "/content/packages/scenes/sample.bundle";
    const std::unique_ptr<Mesh> lantern = ReadModel(ReadFile(folder + "/lantern.glb").value(), folder);
    // Stone, and the flame inside.
    ASSERT_EQ(lantern->SubMeshCount(), 2);
    EXPECT_NEAR(lantern->GetBounds().Min().y, 0, 1e-3);
    EXPECT_NEAR(lantern->GetBounds().Max().y, 1.64, 1e-3);
    // Its fronts are outside: the triangles look the way of their normals.
    for (int part = 0; part < 2; ++part) {
        const std::vector<std::uint32_t>& indices = lantern->Part(part).indices;
        for (std::size_t i = 0; i < indices.size(); i += 3) {
            const Vector3 a = lantern->Positions()[indices[i]], b = lantern->Positions()[indices[i + 1]],
                          c = lantern->Positions()[indices[i + 2]];
            // The cross product follows the order of the corners, so one triangle wound the wrong
            // way gives a negative number. A triangle without any area would give 0 and fail too.
            ASSERT_GT(Dot(Cross(b - a, c - a), lantern->Normals()[indices[i]]), 0) << part << " " << i;
        }
    }
}

TEST(Model, AModelIsMadeOfFewerTrianglesForAfar) {
    const std::string folder = SourceFolder() + "/content/packages/scenes/sample.bundle";
    const auto boat = DecodeMesh(EncodeMesh(*ReadModel(ReadFile(folder + "/boat.glb").value(), folder)));
    const Mesh::SubMesh& hull = boat->Part(0);
    // Index 1 is the second of the coarser versions, so there have to be two of them.
    ASSERT_GE(hull.coarser.size(), 2u);
    // Starts inside out, so that the first corner sets both. This needs a boat whose coordinates
    // stay within 99 of the origin.
    Vector3 low(99), high(-99);
    for (const std::uint32_t index : hull.coarser[1]) {
        low = glm::min(low, boat->Positions()[index]);
        high = glm::max(high, boat->Positions()[index]);
    }
    // The coarser lists index the same vertices as the full one, so their lengths compare
    // directly: 400 indices should become some 100, and 60 to 140 will do.
    EXPECT_NEAR(static_cast<double>(hull.coarser[1].size()) / static_cast<double>(hull.indices.size()), 0.25, 0.1);
    // Fewer triangles must not make the hull lower. The extents are half sizes, hence the 2.
    EXPECT_NEAR(high.y - low.y, boat->GetBounds().extents.y * 2, 0.05);
}

TEST(Model, AModelCanBeSolid) {
    const std::string file = EncodeCollision(*ToCollision(*ReadModel(Triangle(), "")));
    const std::unique_ptr<CollisionMesh> solid = DecodeCollision(file);
    // Both triangles join the same three points.
    EXPECT_EQ(solid->Points().size(), 3u);
    // Three indices for each of the two triangles.
    EXPECT_EQ(solid->Triangles().size(), 6u);
    EXPECT_THROW(DecodeCollision(file.substr(0, file.size() - 1)), std::exception);
}

TEST(Model, BrokenModelsAreRefused) {
    const std::string sound = Triangle();
    std::string shortened = sound;
    // Hits the first accessor, the positions: nine of them would need 108 bytes of a view that has
    // 36. The 10 is the length of the text that is replaced.
    shortened.replace(shortened.find("\"count\": 3"), 10, "\"count\": 9");
    // The last two are a node that is its own child, which would be walked for ever, and an index
    // 7 where there are three vertices.
    for (const std::string& bytes : {std::string("no model"), std::string("glTF"), sound.substr(0, 200), shortened,
                                     Triangle("\"children\": [0]"), Triangle("\"x\": 0", 7)})
        EXPECT_THROW(ReadModel(bytes, ""), std::exception) << bytes.substr(0, 40);

    const std::string file = EncodeMesh(*ReadModel(sound, ""));
    for (const std::size_t size : {std::size_t(0), std::size_t(9), file.size() / 2, file.size() - 1})
        EXPECT_THROW(DecodeMesh(file.substr(0, size)), std::exception) << size;
    std::string wild = file;
    // The length of the file still fits, so only a comparison of the corner with the six vertices
    // can notice this.
    wild[wild.size() - 4] = 99; // The last corner.
    EXPECT_THROW(DecodeMesh(wild), std::exception);
}

TEST(Model, ANavigationMeshTakesItsAreasFromTheMaterials) {
    const std::string folder = SourceFolder() + "/content/packages/scenes/sample.bundle";
    // Every file is converted under the name "terrace-navigation", whatever it is called on disk.
    // So the second call below asks for navigation from a model made for collision.
    const auto convert = [&](const std::string& file) {
        return ConvertModel({"terrace-navigation", ReadFile(folder + "/" + file).value(), folder, {}});
    };
    const std::vector<PackageContent> made = convert("terrace-navigation.glb");
    ASSERT_EQ(made.size(), 1u);
    EXPECT_EQ(made[0].name, "terrace-navigation.navigation");
    EXPECT_THAT(DecodeNavigation(made[0].bytes).areas, ElementsAre("Walkable"));
    // Its material has another name.
    EXPECT_THROW(convert("terrace-collision.glb"), std::exception);
}
