/*
 * Measures drawing 499 swaying figures as instances of one mesh, with their movement read from a
 * texture. CornerAt is the one source of the shape: MakePole takes frame 0 from it for the mesh,
 * and MakeBake writes all 30 frames into the picture. The material gets the picture with the two
 * numbers needed to read it, Reach and Corners, so these must agree with what MakeBake wrote.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "Pole.h"

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/render/Light.h"

using namespace engine;

namespace {

constexpr int Figures = 499, Rings = 15, Sides = 10, Corners = (Rings + 1) * Sides, Frames = 30;
// The greatest distance on an axis that the bake can hold. Corners stay within it: at most 1.8 up
// and 0.25 + 0.4 = 0.65 sideways.
constexpr float Reach = 2;

// Numbers run round a ring and then upwards: corner 25 is side 5 of ring 2. The sway grows with
// the height, so the foot stands still. Frame 30 would equal frame 0, so the movement closes.
Vector3 CornerAt(int frame, int corner) {
    const float height = static_cast<float>(corner / Sides) / Rings;
    const float angle = 2 * Pi * static_cast<float>(corner % Sides) / Sides;
    const float sway = 0.4f * height * std::sin(2 * Pi * static_cast<float>(frame) / Frames);
    return {0.25f * std::cos(angle) + sway, 1.8f * height, 0.25f * std::sin(angle)};
}

// 300 triangles.
Ref<Mesh> MakePole() {
    const Ref<Mesh> mesh = MakeAsset<Mesh>();
    std::vector<Vector3> places;
    for (int corner = 0; corner < Corners; ++corner)
        places.push_back(CornerAt(0, corner));
    mesh->SetPositions(places);
    // The steps divide 15 rings and 10 sides evenly, which gives lists of 300, 100 and 50
    // triangles. A step past the last ring would name corners that do not exist.
    Pole{Rings, Sides}.Join(*mesh, {{3, 1}, {3, 2}});
    return mesh;
}

Ref<Texture> MakeBake() {
    // Three pixels for each corner in each frame: 30 x 160 x 3 = 14,400, rounded up to 29 rows of
    // 512.
    Picture bake(512, (Frames * Corners * 3 + 511) / 512, {128, 128, 128, 255});
    std::size_t pixel = 0;
    for (int i = 0; i < Frames * Corners; ++i) {
        // Maps -Reach to Reach onto 0 to 65535. A height of 1.8 becomes 0.95 x 65535, rounded to
        // 62258, which is stored as high byte 243 and low byte 50.
        const glm::ivec3 parts = glm::round((CornerAt(i / Corners, i % Corners) / Reach * 0.5f + 0.5f) * 65535.0f);
        const auto bytes = [](glm::ivec3 all) {
            return Colour8{static_cast<std::uint8_t>(all.x), static_cast<std::uint8_t>(all.y),
                           static_cast<std::uint8_t>(all.z), 255};
        };
        bake.pixels[pixel++] = bytes(parts >> 8);
        bake.pixels[pixel++] = bytes(parts & 255);
        // The third pixel keeps the grey with which the picture was filled.
        ++pixel;
    }
    return MakeAsset<Texture2D>(std::move(bake));
}

// One drawing, seen from as far away as the game's camera is; the work of all processors.
void DrawCrowd(benchmark::State& state) {
    Graphics::Use(MakeOffscreenOpenGl());
    {
        // The block around this lets go of the mesh and the material before EndServices runs.
        const Ref<Mesh> mesh = MakePole();
        const Ref<Material> material = MakeAsset<Material>(Shader::Find("Scene/Crowd"));
        material->Set("_Bake", MakeBake());
        material->Set("_BakeSize", Reach);
        material->Set("_BakeCorners", static_cast<float>(Corners));
        const Ref<Object> eye = Object::Create("eye");
        eye->GetTransform().SetLocalPlace({0, 16, -22}, Euler(32, 0, 0));
        eye->AddComponent<Camera>();
        eye->AddComponent<Light>();
        std::vector<Matrix4> places;
        std::vector<float> begin, end;
        for (int i = 0; i < Figures; ++i) {
            places.push_back(
                Compose({static_cast<float>(i % 25) - 12, 0, static_cast<float>(i / 25) - 4}, NoRotation, Vector3(1)));
            begin.push_back(static_cast<float>(i % Frames));
            // The remainder leads from frame 29 back to frame 0.
            end.push_back(static_cast<float>((i + 1) % Frames));
        }
        for (auto _ : state) {
            // Filled anew in each round, since the call below moves it away.
            PropertyBlock values;
            values.Set("_AnimFrameBegin", begin);
            values.Set("_AnimFrameEnd", end);
            values.Set("_AnimTime", std::vector<float>(Figures, 0.5f));
            Drawing::DrawInstances(mesh, 0, material, places, std::move(values));
            Frame::Step(0.016);
            // One pixel is enough to make the round wait for the drawing, with hardly any copying.
            Screen::Frame().ReadPixels({0, 0, 1, 1});
        }
    }
    EndServices();
    state.SetLabel("target: 20 ms of processor time");
}
BENCHMARK(DrawCrowd)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

}
