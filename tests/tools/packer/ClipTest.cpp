/*
 * Builds a tiny glTF animation in memory, reads it into a clip and plays it on a tree of objects,
 * checking values half way and at the end. Wave makes the model text, and its parameters also
 * produce the broken variants that ReadClip has to refuse. Clips are sent through EncodeClip and
 * DecodeClip as well, so the file format is tested along with the reader.
 */
#include "tools/packer/Clip.h"

#include <gtest/gtest.h>

#include "engine/animation/ClipFile.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/base/Format.h"
#include "engine/base/Service.h"
#include "engine/digest/Base64.h"
#include "engine/frame/Frame.h"

using namespace engine;

namespace {

// An arm that moves by 2 and turns by 90 degrees about its y axis in a second, with one key for each end.
std::string Wave(std::string_view interpolation = "LINEAR", int times = 2) {
    // Sine and cosine of 45 degrees, which is what a quaternion holds for a turn by 90.
    const float half = std::sqrt(0.5f);
    // The second rotation is the other one of its pair.
    const float numbers[] = {0, 1, 0, 0, 0, 2, 0, 0, 0, 0, 0, 1, 0, -half, 0, -half};
    // 16 floats make 64 bytes: two times at 0, two translations at 8 and two rotations at 32. The
    // buffer views below repeat these offsets, so a change to the numbers has to be made there
    // too.
    const std::string bytes(reinterpret_cast<const char*>(numbers), sizeof(numbers));
    // Doubled braces come out as single ones; only {0}, {1} and {2} are filled in. The rotation
    // names no interpolation, and glTF then means LINEAR.
    return Format(R"({{"asset": {{"version": "2.0"}}, "scene": 0, "scenes": [{{"nodes": [0]}}],
        "nodes": [{{"name": "body", "children": [1]}}, {{"name": "arm"}}],
        "animations": [{{"samplers": [{{"input": 0, "output": 1, "interpolation": "{0}"}}, {{"input": 0, "output": 2}}],
            "channels": [{{"sampler": 0, "target": {{"node": 1, "path": "translation"}}}},
                         {{"sampler": 1, "target": {{"node": 1, "path": "rotation"}}}}]}}],
        "accessors": [{{"bufferView": 0, "componentType": 5126, "count": {1}, "type": "SCALAR"}},
                      {{"bufferView": 1, "componentType": 5126, "count": 2, "type": "VEC3"}},
                      {{"bufferView": 2, "componentType": 5126, "count": 2, "type": "VEC4"}}],
        "bufferViews": [{{"buffer": 0, "byteOffset": 0, "byteLength": 8}}, {{"buffer": 0, "byteOffset": 8, "byteLength": 24}},
                        {{"buffer": 0, "byteOffset": 32, "byteLength": 32}}],
        "buffers": [{{"byteLength": 64, "uri": "data:application/octet-stream;base64,{2}"}}]}})",
                  interpolation, times, ToBase64(bytes));
}

}

TEST(Clip, AnAnimationMovesObjectsInOurHand) {
    // Half way from 0 to 2 is 1, and mirroring x makes it -1. STEP holds the first key until the
    // next one, hence 0.
    for (const auto& [interpolation, halfWay] : {std::pair("LINEAR", -1.0f), std::pair("STEP", 0.0f)}) {
        // A file of its own kind in between loses nothing.
        const Ref<AnimationClip> clip =
            static_cast<AnimationClip&>(Assets::Keep(DecodeClip(EncodeClip(*ReadClip(Wave(interpolation), "")))));
        const Ref<Object> model = Object::Create("model");
        // The names and the nesting follow the nodes of the model, body above arm, because the
        // clip has to find what it moves.
        const Ref<Object> body = Object::Create("body", &model->GetTransform());
        const Ref<Object> arm = Object::Create("arm", &body->GetTransform());
        const Ref<ClipPlayer> player = model->AddComponent<ClipPlayer>();
        player->AddClip(clip, "wave");
        ASSERT_TRUE(player->Play("wave"));
        Frame::Step(0.5);
        EXPECT_FLOAT_EQ(arm->GetTransform().LocalPosition().x, halfWay);
        // Mirroring turns 90 degrees about y into -90, which reads as 270, and half of it is 315.
        // The second key has the opposite sign of its twin, so this holds only if the blend takes
        // the short way round.
        EXPECT_NEAR(arm->GetTransform().LocalEulerAngles().y, 315, 0.1f);
        Frame::Step(0.5);
        EXPECT_FLOAT_EQ(arm->GetTransform().LocalPosition().x, -2);
        EXPECT_NEAR(arm->GetTransform().LocalEulerAngles().y, 270, 0.1f);
        // Ends the services within the loop, so that the second round starts afresh.
        EndServices();
    }
}

TEST(Clip, BrokenAnimationsAndFilesAreRefused) {
    // One time is too few for two keys, and nine would need 36 bytes from a view that has 8.
    for (const std::string& bytes :
         {std::string("no model"), Wave("CUBICSPLINE"), Wave("LINEAR", 1), Wave("LINEAR", 9)})
        EXPECT_THROW(ReadClip(bytes, ""), std::exception) << bytes.substr(0, 40);
    const std::string file = EncodeClip(*ReadClip(Wave(), ""));
    // Nothing at all, a bare beginning, half a file and a file without its last byte: a cut must
    // be noticed wherever it falls.
    for (const std::size_t size : {std::size_t(0), std::size_t(9), file.size() / 2, file.size() - 1})
        EXPECT_THROW(DecodeClip(file.substr(0, size)), std::exception) << size;
}
