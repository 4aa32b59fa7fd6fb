/*
 * Measures a whole frame with 40 skinned figures, drawn off screen and read back. Figure brings
 * its own mesh and bone values and hands both to the draw list, so that drawing is measured
 * without the work of animating. The backend and the size of the screen are set before the
 * material and the figures are made.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/Renderer.h"

using namespace engine;

namespace {

// A ball of 3,721 corners that one bone carries, as large as a game's figure.
class Figure : public Renderer {
public:
    Figure() {
        constexpr unsigned Side = 61;
        std::vector<Vector3> positions;
        std::vector<std::uint32_t> indices;
        for (unsigned i = 0; i < Side * Side; ++i) {
            // i / Side counts rows of 3 degrees from -90 to 90, and i % Side columns of 6 degrees
            // from 0 to 360. The last column lies on the first, so the ball closes without indices
            // that wrap round.
            positions.push_back(Euler(i / Side * 3.0f - 90, i % Side * 6.0f, 0) * Forward);
            if (i / Side + 1 < Side && i % Side + 1 < Side)
                indices.insert(indices.end(), {i, i + Side, i + 1, i + 1, i + Side, i + Side + 1});
        }
        m_mesh.SetPositions(positions);
        // On a ball of radius 1 round the origin, the place of a corner is also its normal.
        m_mesh.SetNormals(positions);
        // Set 2 holds the numbers of bones and set 3 their shares: each corner hangs wholly on
        // bone 0.
        m_mesh.SetUvs(2, std::vector<Vector4>(positions.size(), Vector4(0)));
        m_mesh.SetUvs(3, std::vector<Vector4>(positions.size(), Vector4(1, 0, 0, 0)));
        m_mesh.SetIndices(0, indices);
        // The three rows of an identity matrix, so the bone leaves the corners where they are.
        m_bones.Set("_Bones", std::vector<Vector4>{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}});
    }
    std::optional<Property> Keyword() const override { return "SKINNED"; }
    std::optional<Bounds> WorldBounds() const override { return {}; }
    void Draw(DrawList& list, const Camera*) override {
        list.Add(m_mesh, 0, *MainMaterial(), GetTransform().LocalToWorld(), &m_bones);
    }

private:
    Mesh m_mesh;
    PropertyBlock m_bones;
};

}

static void FortySkinnedFigures(benchmark::State& state) {
    Graphics::Use(MakeOffscreenOpenGl());
    Screen::SetSize(1280, 720);
    const Ref<Material> material = MakeAsset<Material>(Shader::Find("Scene/Character"));
    Object::Create("camera")->AddComponent<Camera>()->GetTransform().SetPosition({0, 0, -12});
    for (int i = 0; i < 40; ++i) {
        const Ref<Figure> figure = Object::Create("figure")->AddComponent<Figure>();
        figure->GetTransform().SetPosition({i % 8 * 2.5f - 8.75f, i / 8 * 2.5f - 5, 0});
        figure->SetMainMaterial(material);
    }
    // The first frames compile the shaders.
    for (int frame = 0; frame < 3; ++frame)
        Frame::Step(0.016);
    for (auto _ : state) {
        Frame::Step(0.016);
        // Reading the picture makes the round wait until the drawing is done.
        benchmark::DoNotOptimize(Screen::Frame().ReadPixels());
    }
    state.SetLabel("without a graphics card; target: 50 ms");
    EndServices();
}
BENCHMARK(FortySkinnedFigures)->Unit(benchmark::kMillisecond)->UseRealTime();
