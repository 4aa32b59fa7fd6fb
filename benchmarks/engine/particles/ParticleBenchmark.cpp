/*
 * Measures 50 particle systems: first moving them and building their meshes alone, then whole
 * frames. Effects builds the scene, runs it in, and ends the services when it is destroyed. So a
 * benchmark that draws must choose its backend before it makes Effects. Both report how many
 * particles there are at the end, since the time means little without that number.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/opengl/OpenGl.h"
#include "engine/particles/ParticleRenderer.h"
#include "engine/render/Camera.h"

using namespace engine;

namespace {

constexpr int SystemCount = 50, Each = 100;

struct Effects {
    // Bare pointers do here, since the objects stay in the world until the destructor ends the
    // services.
    std::vector<ParticleSystem*> systems;
    std::vector<ParticleRenderer*> renderers;
    // Initialised before the body of the constructor runs, so the camera is there from the first
    // run-in frame.
    Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();

    Effects() {
        const Ref<Material> material = MakeAsset<Material>(Shader::Find("Effect/Additive"));
        for (int i = 0; i < SystemCount; ++i) {
            const Ref<Object> object = Object::Create("effect");
            object->GetTransform().SetPosition({i % 10 * 3 - 13.5f, i / 10 * 3 - 7.5f, 25});
            const Ref<ParticleSystem> system = object->AddComponent<ParticleSystem>();
            // A full start and a rate as high as the greatest number are meant to keep a system
            // near its 100 particles, 5,000 in all.
            system->plan = {.beginsFull = true,
                            .most = Each,
                            .lifetime = {1, 2},
                            .speed = {1, 2},
                            .size = {0.1f, 0.4f},
                            .turn = {0, 360},
                            .colour = {1, 0.5f, 0.2f, 0.3f},
                            .rate = Each,
                            .gravity = 0.1f,
                            .sizeOverLife = Curve::Line(0, 0, 1, 1),
                            .colourOverLife = Gradient({{0, {1, 1, 1, 0}}, {0.3f, {}}, {1, {1, 0, 0, 0}}})};
            const Ref<ParticleRenderer> renderer = object->AddComponent<ParticleRenderer>();
            renderer->SetMainMaterial(material);
            systems.push_back(system.Get());
            renderers.push_back(renderer.Get());
        }
        // 200 frames of 0.02 are 4 seconds, twice the longest life, so the particles of the start
        // have given way to others of mixed age.
        for (int i = 0; i < 200; ++i)
            Frame::Step(0.02);
    }
    ~Effects() { EndServices(); }

    int Count() const {
        std::size_t count = 0;
        for (const ParticleSystem* const system : systems)
            count += system->Particles().size();
        return static_cast<int>(count);
    }
};

}

// All particles move, and the meshes for one camera are built.
static void MoveParticles(benchmark::State& state) {
    Effects effects;
    DrawList list;
    for (auto _ : state) {
        for (std::size_t i = 0; i < effects.systems.size(); ++i) {
            // Called by hand in place of a frame, so that the other work of a frame is not timed.
            effects.systems[i]->LateInFrame();
            list.Begin(effects.renderers[i]->Group());
            effects.renderers[i]->Draw(list, effects.camera.Get());
        }
        // Emptied in each round, or the list would grow with the number of iterations.
        list.Clear();
    }
    state.counters["particles"] = effects.Count();
}
BENCHMARK(MoveParticles)->Unit(benchmark::kMicrosecond);

// A whole frame at 1280 x 720.
static void DrawParticles(benchmark::State& state) {
    Graphics::Use(MakeOffscreenOpenGl());
    Screen::SetSize(1280, 720);
    Effects effects;
    for (auto _ : state)
        Frame::Step(0.02);
    state.counters["particles"] = effects.Count();
}
// Takes the processor time of the whole process, so that work on other threads counts too.
BENCHMARK(DrawParticles)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
