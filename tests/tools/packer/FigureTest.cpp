/*
 * Writes glTF figures and JSON descriptions into a scratch content folder, packs them and opens
 * the packages as a game would, to check bones, clips, inherited objects and complaints.
 * SmallFigure supplies the same three-bone model to most tests, which makes the expected positions
 * easy to work out by hand: x changes its sign on the way in. The fixture registers the types
 * first, since both packing and loading need them. The crowd test skips the packages and reads the
 * baked picture directly.
 */
#include <cmath>

#include <gtest/gtest.h>

#include "engine/animation/AnimationTypes.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/assets/AssetTypes.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/digest/Base64.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/GraphicsTypes.h"
#include "engine/graphics/Picture.h"
#include "engine/skin/Follower.h"
#include "engine/skin/SkinTypes.h"
#include "engine/skin/SkinnedRenderer.h"
#include "tests/support/ScratchFolder.h"
#include "tools/packer/Crowd.h"
#include "tools/packer/Packer.h"

using namespace engine;

namespace {

// A figure as exporters write it: an object that only holds the bones "hip", "arm" and "socket", one unit from each
// other along x, and a triangle that the first two carry. "wave" turns the arm by a quarter and drags the socket along;
// "stand-loop" moves nothing but the hip.
std::string SmallFigure() {
    std::string bytes, accessors, views;
    int count = 0;
    // Appends one array to the buffer and describes it with a view and an accessor, which share a
    // number because each array gets one of both. The array comes by reference so that sizeof
    // gives all its bytes; items counts the elements, not the numbers in them. The answer is the
    // accessor's index as text, ready to be put into the JSON.
    const auto add = [&](const auto& values, std::string_view type, int kind, std::size_t items) {
        const std::string comma = count > 0 ? "," : "";
        views += comma + R"({"buffer": 0, "byteOffset": )" + std::to_string(bytes.size()) + R"(, "byteLength": )" +
                 std::to_string(sizeof(values)) + "}";
        accessors += comma + R"({"bufferView": )" + std::to_string(count) + R"(, "componentType": )" +
                     std::to_string(kind) + R"(, "count": )" + std::to_string(items) + R"(, "type": ")" +
                     std::string(type) + "\"}";
        bytes.append(reinterpret_cast<const char*>(&values), sizeof(values));
        return std::to_string(count++);
    };
    constexpr int Float = 5126, Byte = 5121;
    constexpr float Half = 0.70710678f;
    const float places[3][3] = {{0, 1, 0}, {1, 1, 0}, {2, 1, 0}};
    // Each corner names up to four bones, as indices into the skin's joints and not into the
    // nodes. Corners 0 and 1 hang on the hip, corner 2 on the arm, and none on the socket.
    const std::uint8_t bones[3][4] = {{0}, {0}, {1}};
    const float shares[3][4] = {{1}, {1}, {1}};
    // Each matrix takes a point from the model into the space of its bone. glTF stores columns
    // first, so the shift is in the last four numbers: the arm rests at (1, 1, 0) and gets (-1,
    // -1, 0).
    const float toBones[3][16] = {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, -1, 0, 1},
                                  {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1},
                                  {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -2, -1, 0, 1}};
    const float times[2] = {0, 1};
    // From no turn to 90 degrees about z.
    const float turn[2][4] = {{0, 0, 0, 1}, {0, 0, Half, Half}};
    // Moves the socket from 1 to 9 units away from the arm, far enough that a clip which kept this
    // track could not be overlooked.
    const float drag[2][3] = {{1, 0, 0}, {9, 0, 0}};
    const float stand[2][3] = {{0, 1, 0}, {0, 1, 0}};

    // The order of the calls decides the indices, 0 for the places up to 7 for the stand keys, and
    // where the bytes lie. Every array here is a multiple of four bytes long, so the floats stay
    // aligned.
    const std::string place = add(places, "VEC3", Float, 3), bone = add(bones, "VEC4", Byte, 3),
                      share = add(shares, "VEC4", Float, 3), inverse = add(toBones, "MAT4", Float, 3),
                      time = add(times, "SCALAR", Float, 2), turns = add(turn, "VEC4", Float, 2),
                      drags = add(drag, "VEC3", Float, 2), stands = add(stand, "VEC3", Float, 2);
    // Nodes are counted from 0 in the order listed: the hip is 1, the arm 2, the socket 3 and the
    // body 4. The joints and the channels refer to these numbers.
    return R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}],
        "nodes": [{"name": "armature", "children": [4, 1]},
                  {"name": "hip", "translation": [0, 1, 0], "children": [2]},
                  {"name": "arm", "translation": [1, 0, 0], "children": [3]},
                  {"name": "socket", "translation": [1, 0, 0]},
                  {"name": "body", "mesh": 0, "skin": 0}],
        "skins": [{"joints": [1, 2, 3], "inverseBindMatrices": )" +
           inverse + R"(}], "materials": [{"name": "cloth"}],
        "meshes": [{"primitives": [{"material": 0, "attributes": {"POSITION": )" +
           place + R"(, "JOINTS_0": )" + bone + R"(, "WEIGHTS_0": )" + share + R"(}}]}],
        "animations": [{"name": "wave", "samplers": [{"input": )" +
           time + R"(, "output": )" + turns + R"(}, {"input": )" + time + R"(, "output": )" + drags + R"(}],
                        "channels": [{"sampler": 0, "target": {"node": 2, "path": "rotation"}},
                                     {"sampler": 1, "target": {"node": 3, "path": "translation"}}]},
                       {"name": "stand-loop", "samplers": [{"input": )" +
           time + R"(, "output": )" + stands + R"(}],
                        "channels": [{"sampler": 0, "target": {"node": 1, "path": "translation"}}]}],
        "accessors": [)" +
           accessors + R"(], "bufferViews": [)" + views + R"(], "buffers": [{"byteLength": )" +
           std::to_string(bytes.size()) + R"(, "uri": "data:application/octet-stream;base64,)" + ToBase64(bytes) +
           "\"}]}";
}

class FigureTest : public testing::Test {
protected:
    // The cloth has the name of the figure's material and lies in the same package, where the
    // packed figure finds it.
    FigureTest() {
        AddAssetTypes();
        AddGraphicsTypes();
        AddAnimationTypes();
        AddSkinTypes();
        Write("hero.bundle/hero-figure.gltf", SmallFigure());
        Write("hero.bundle/cloth.data", R"({"type": "engine.Material", "fields": {"shader": "Scene/Lit"}})");
    }
    ~FigureTest() override { EndServices(); }

    void Write(const std::string& name, const std::string& text) {
        // A failed ASSERT leaves only this function; the test that called it goes on.
        ASSERT_TRUE(ReplaceFile(folder / ("content/packages/" + name), text));
    }
    bool Pack() {
        Packer packer(folder / "content");
        // With this set, the packer is expected to know the types registered above and to complain
        // of unknown components, fields and shaders.
        packer.knowsTypes = true;
        return packer.Pack(folder / "out/DataAndroid", folder / "out/resources");
    }
    Ref<Package> Open(const std::string& name) { return PackageStore::Open(folder / ("out/DataAndroid/" + name)); }

    static void ExpectNear(Vector3 a, Vector3 b) {
        EXPECT_LT(Distance(a, b), 1e-4f) << a.x << " " << a.y << " " << a.z;
    }

    ScratchFolder folder;
};

}

TEST_F(FigureTest, AModelBecomesAFigureThatItsClipsMove) {
    // The description begins with the imported figure and changes it by paths. "body" already has
    // a renderer, so naming that component again only sets its sortingOrder; the mesh and the
    // material stay. The paths begin below "armature", which has become the root itself.
    Write("hero.bundle/hero.object", R"({
        "from": ":hero-figure", "tag": "Player",
        "at": {"body": {"components": [{"type": "engine.SkinnedRenderer", "fields": {"sortingOrder": 3}}]},
               "hip/arm/socket": {"children": [{"name": "sword"}]}}})");
    Write("animation/hero-clips.gltf", SmallFigure());
    // This package has no cloth of its own and must be packed all the same.
    Write("coat.bundle/coat-part.gltf", SmallFigure());
    ASSERT_TRUE(Pack());

    const Ref<Object> hero = Open("hero.bundle")->Load<ObjectTemplate>("hero")->Copy();
    EXPECT_EQ(hero->Tag(), "Player");
    const Ref<Transform> socket = hero->GetTransform().Find("hip/arm/socket");
    ASSERT_TRUE(socket && socket->Find("sword"));
    // The socket rests at x = 0 + 1 + 1 = 2 in the model, which is -2 here.
    ExpectNear(socket->Position(), {-2, 1, 0});
    const Ref<SkinnedRenderer> body = hero->GetComponentInChildren<SkinnedRenderer>();
    // A bone that carries nothing is none of the mesh's.
    EXPECT_EQ(body->GetMesh()->boneNames, (std::vector<std::string>{"hip", "arm"}));
    EXPECT_EQ(body->MainMaterial()->Name(), "cloth");
    EXPECT_EQ(body->SortingOrder(), 3);
    ExpectNear(body->WorldBounds()->Min(), {-2, 1, 0});

    // Each animation of hero-clips.gltf gets a package of its own in animation/hero. "stand-loop"
    // loses its ending there and becomes a clip that loops.
    const Ref<AnimationClip> wave = Open("animation/hero/wave.bundle")->Load<AnimationClip>("wave");
    const Ref<AnimationClip> stand = Open("animation/hero/stand.bundle")->Load<AnimationClip>("stand");
    EXPECT_TRUE(stand->loops);
    EXPECT_FALSE(wave->loops);
    const Ref<ClipPlayer> player = hero->AddComponent<ClipPlayer>();
    player->AddClip(wave, "wave");
    player->AddClip(stand, "stand");
    // Whoever puts a socket somewhere keeps it there.
    socket->SetLocalPosition({-0.5f, 0, 0});
    player->Play("wave");
    Frame::Step(1);
    // After a second the arm, at (-1, 1, 0), has turned by a quarter, and the corner that was one
    // unit beside it stands one above, at (-1, 2, 0). The largest x is 0, from the corner at the
    // hip.
    ExpectNear(body->WorldBounds()->Max(), {0, 2, 0});
    // The socket's own half unit turns with the arm, from (-1.5, 1, 0) to (-1, 1.5, 0). Had the
    // clip kept the drag, it would be 9 units from the arm.
    ExpectNear(socket->Position(), {-1, 1.5f, 0});
    // The other clip says nothing of the arm, and brings it back.
    player->Play("stand");
    Frame::Step(0.1);
    ExpectNear(body->WorldBounds()->Max(), {0, 1, 0});

    // The coat comes without bones, so its renderer has to be given the hero's. Once FindBones has
    // matched them by name, both meshes have the same bounds in any pose.
    const Ref<Object> coat = Open("coat.bundle")->Load<ObjectTemplate>("coat-part")->Copy(&hero->GetTransform());
    EXPECT_FALSE(coat->GetTransform().Find("hip"));
    const Ref<SkinnedRenderer> worn = coat->GetComponentInChildren<SkinnedRenderer>();
    worn->FindBones(hero->GetTransform());
    ExpectNear(worn->WorldBounds()->Min(), body->WorldBounds()->Min());
}

// "second" repeats the Follower that it has from the button. The two are merged field by field:
// turns becomes true and the offset of 2 stays. Children are added to the inherited ones, so icon
// and lock are both there.
TEST_F(FigureTest, AnyObjectInATreeCanBeginWithAnother) {
    Write("bar.bundle/button.object", R"({"name": "button", "components": [{"type": "engine.Follower", "fields": {
        "turns": false, "offset": [0, 2, 0]}}], "children": [{"name": "icon"}]})");
    Write("bar.bundle/bar.object", R"({"name": "bar", "children": [{"name": "row", "children": [
        {"from": ":button", "name": "first"},
        {"from": ":button", "name": "second", "components": [{"type": "engine.Follower", "fields": {"turns": true}}],
         "children": [{"name": "lock"}]}]}]})");
    ASSERT_TRUE(Pack());
    const Ref<Object> bar = Open("bar.bundle")->Load<ObjectTemplate>("bar")->Copy();
    EXPECT_TRUE(bar->GetTransform().Find("row/first/icon"));
    const Ref<Transform> second = bar->GetTransform().Find("row/second");
    ASSERT_TRUE(second && second->Find("icon") && second->Find("lock"));
    const auto follower = second->GetComponent<Follower>();
    EXPECT_TRUE(follower->turns);
    EXPECT_EQ(follower->offset.y, 2);
}

TEST_F(FigureTest, FaultsOfDescriptionsAreNamedByFileAndLine) {
    const struct {
        std::string name, text, complaint;
    } faults[] = {
        {"a.object", "{\n\"from\": \":gone\"}", "a.object:2: there is no object \":gone\" to begin with"},
        {"b.object", "{\"from\": \":c\"}", "begins with itself"},
        {"c.object", "{\"from\": \":b\"}", ""},
        {"d.object", "{\"from\": \":hero-figure\", \"at\": {\n\"hip/leg\": {}}}",
         "d.object:2: \":hero-figure\" has no object \"hip/leg\""},
        {"e.object", "{\"components\": [\n{\"type\": \"engine.Txt\"}]}",
         "e.object:2: \"\" wants the unknown component"},
        {"f.object", "{\"components\": [{\"type\": \"engine.Follower\", \"fields\": {\n\n\"turn\": 1}}]}",
         "f.object:3: there is no field \"turn\""},
        {"g.object",
         "// Left\n{\"components\": [{\"type\": \"engine.Follower\", \"fields\": {\"target\":\n \"hand\"}}]}",
         "g.object:2: the field \"target\" cannot be \"hand\"; it holds the path of an object with a component, "
         "engine.Transform"},
        {"h.data", "{\"type\":\n\"engine.Matrial\"}", "h.data:1: there is no data of the type \"engine.Matrial\""},
        {"i.data", "{\"type\": \"engine.Material\", \"fields\": {\"shader\": 3}}", "i.data:1: the field \"shader\""},
        {"j.object", "{\"positon\": [0, 0, 0]}", "j.object:1: objects have no \"positon\""},
        {"k.object",
         "{\"from\": \":hero-figure\", \"at\": {\"body\": {\"components\": [{\"type\": "
         "\"engine.SkinnedRenderer\",\n\"fields\": {\n\"material\": [\":cloth\"]}}]}}}",
         "k.object:3: there is no field \"material\""},
        {"l.object", "{\"components\": [{\"type\": \"engine.SkinnedRenderer\",\n\"fields\": {\"mesh\": \":cloth\"}}]}",
         "l.object:2: the field \"mesh\" cannot be \":cloth\""},
        {"m.data", "{\"type\": \"engine.Material\", \"fields\": {\n\"shader\": \"Scene/Lid\"}}",
         "m.data:2: there is no shader \"Scene/Lid\""},
        {"n.data",
         "{\"type\": \"engine.Material\", \"fields\": {\"shader\": \"Scene/Lit\", \"values\": {\n\"_Glos\": 3,\n"
         "\"_MainTex\": \":gone\"}}}",
         "n.data:2: the shader \"Scene/Lit\" has no value \"_Glos\""},
        {"o.scene", "{}", "o.scene:1: nobody can walk here"},
        {"p.shader", "name Stone\ncull upwards", "p.shader:2: what does \"cull upwards\" mean?"},
    };
    for (const auto& fault : faults)
        Write("hero.bundle/" + fault.name, fault.text);
    LogCapture log;
    // All the files lie there at once, so the packer has to go on after a fault and report the
    // others in the same run.
    EXPECT_FALSE(Pack());
    for (const auto& fault : faults)
        EXPECT_TRUE(log.Contains(fault.complaint)) << fault.complaint;
    // The second fault of n.data: "_MainTex" is a proper value of the shader, and only the file it
    // points to is missing.
    EXPECT_TRUE(log.Contains("n.data:3: hero.bundle has no file \"gone\""));
    EXPECT_FALSE(log.Contains("_MainTex")) << "its value is blamed for a file that is missing";
    EXPECT_FALSE(FolderExists(folder / "out"));
}

TEST_F(FigureTest, ACrowdIsBakedFrameByFrame) {
    // Four contents come back, and three are looked at here: the clips at 0, the material at 1 and
    // the picture at 3.
    const auto contents = BakeCrowd({"wolf-crowd", SmallFigure(), "", [](std::string_view) { return false; }});
    ASSERT_EQ(contents.size(), 4u);
    const Json clips = Json::Parse(contents[0].bytes)->operator[]("fields")["clips"];
    EXPECT_EQ(clips[0]["name"].Text(), "wave");
    // One second gives 30 frames. The clips lie one behind the other in the picture, so the second
    // begins at frame 30.
    EXPECT_EQ(clips[0]["frameCount"].Integer(), 30);
    EXPECT_FALSE(clips[0]["loop"].Bool());
    EXPECT_EQ(clips[1]["frameBegin"].Integer(), 30);
    EXPECT_TRUE(clips[1]["loop"].Bool());

    const Json values = Json::Parse(contents[1].bytes)->operator[]("fields")["values"];
    EXPECT_EQ(values["_BakeCorners"].Integer(), 3);
    const Picture bake = DecodePicture(contents[3].bytes).value();
    // Takes a corner's place out of the picture. Each frame has three corners and each corner
    // three pixels, so frame 15, corner 2 starts at pixel (15 * 3 + 2) * 3 = 141. The first pixel
    // has the high bytes of x, y and z and the second the low ones. The result, 0 to 65535, is
    // spread over -1 to 1 and multiplied by _BakeSize, so high 128 and low 0 mean almost exactly
    // 0.
    const auto baked = [&](std::size_t frame, std::size_t corner) {
        const Colour8 high = bake.pixels.at((frame * 3 + corner) * 3),
                      low = bake.pixels.at((frame * 3 + corner) * 3 + 1);
        const Vector3 parts = Vector3(high.r, high.g, high.b) * 256.0f + Vector3(low.r, low.g, low.b);
        return (parts / 65535.0f * 2.0f - 1.0f) * static_cast<float>(values["_BakeSize"].Number());
    };
    ExpectNear(baked(0, 2), {-2, 1, 0});
    // Half a quarter of a turn, and back again in the other clip.
    ExpectNear(baked(15, 2), {-1 - std::sqrt(0.5f), 1 + std::sqrt(0.5f), 0});
    ExpectNear(baked(30, 2), {-2, 1, 0});
}
