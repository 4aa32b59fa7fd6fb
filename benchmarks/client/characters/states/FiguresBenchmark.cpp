/*
 * Times figures in four ways: a hundred animated at once, one changing clothes, 300 effects kept
 * alive, and thirty drawn with their shadows. Each benchmark builds a Square, which holds the
 * content world, a camera and a light, and fills it with Walkers whose actors come from
 * ActorManager. FigureWorld first loads what was asked for and then steps frames, so loading stays
 * out of the timed passes.
 */
#include <benchmark/benchmark.h>

#include "client/characters/actors/ActorAssembleManager.h"
#include "client/characters/effects/FxManager.h"
#include "client/characters/shadows/SimpleShadow.h"
#include "client/characters/states/StateManager.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/content/ContentWorld.h"

using namespace Ombrin;
using namespace Ombrin::Common;
using engine::Object;
using engine::Ref;

namespace {

// Somebody who walks about, as an entity tells it.
struct Walker : engine::Mortal, AnimatedEntity {
    std::int32_t EntityID() const override { return 1; }
    engine::Vector3 LogicPosition() const override { return actor->GetTransform().Position(); }
    engine::Quaternion Rotation() const override { return engine::NoRotation; }
    Ref<ActorInstance> Actor() const override { return actor; }
    bool IsDead() const override { return false; }
    bool IsUser() const override { return false; }
    bool IsClientMoving() const override { return true; }
    ERideState RideState() const override { return ERideState::OnFoot; }
    int RideType() const override { return 0; }
    void SetJiFeiHeight(float) override {}
    bool PlayAnimation(const StateAnimations& animations, const Playing& playing) override {
        return actor->PlayAnimation(animations.body, playing);
    }
    bool IsAnimationPlaying(const std::string& animation, int times) const override {
        return actor->IsAnimationPlaying(animation, times);
    }

    // Null until Fill assigns it; the methods above that use the actor may run only after that.
    Ref<CharacterInstance> actor;
    // Bound to this very Walker, which is why Square holds walkers by pointer: their addresses
    // stay the same while the vector grows.
    StateManager states{*this};
};

// Where many walk about.
class Square {
public:
    Square() {
        const Ref<Object> eye = Object::Create("eye");
        eye->GetTransform().SetLocalPlace({0, 8, -9}, engine::Euler(32, 0, 0));
        eye->AddComponent<engine::Camera>();
        eye->AddComponent<engine::Light>();
    }

    // Bones and animator are shared by all the clothes; only the body's name changes, so
    // \"lake_silk\" gives \"woman_lake_silk\".
    static std::shared_ptr<CharacterResInfo> Dressed(const std::string& clothes) {
        auto info = std::make_shared<CharacterResInfo>();
        info->m_ActorBone = info->m_ActorAnimator = "woman";
        info->m_ActorAnimationList = {"stand", "run"};
        info->AddActorElementInfo(EActorElementType::EActorElement_Body, "woman_" + clothes);
        info->AddActorElementInfo(EActorElementType::EActorElement_Weapon, "sword");
        return info;
    }

    void Fill(int count) {
        const char* const clothes[] = {"lake_silk", "traveller", "guard"};
        for (int i = 0; i < count; ++i) {
            auto walker = std::make_unique<Walker>();
            // The first is the player; others wear simpler meshes.
            walker->actor = ActorManager::GetInstance().GetCharacterInstance(
                Dressed(clothes[i % 3] + std::string(i ? "_mid" : "")));
            // Rows of ten, 1.6 apart and centred on x = 0, with 2.5 between rows: walker 23 stands
            // at x = 3 * 1.6 - 7.2 = -2.4 and z = 5.
            walker->actor->GetTransform().SetPosition(
                {static_cast<float>(i % 10) * 1.6f - 7.2f, 0, static_cast<float>(i / 10) * 2.5f});
            walkers.push_back(std::move(walker));
        }
        // All actors are requested before this, so one wait serves them all, and the animation
        // below starts on figures that have had their time to load.
        FigureWorld::Load(100);
        for (const auto& walker : walkers)
            walker->actor->PlayAnimation("run");
    }

    std::vector<std::unique_ptr<Walker>> walkers;

private:
    // Built before the constructor's body runs, so the camera and the light are created in a world
    // that is already set up.
    ContentWorld m_world;
};

void AnimateAHundred(benchmark::State& state) {
    state.SetLabel("target: 2 ms");
    Square square;
    square.Fill(100);
    for (auto _ : state) {
        // The states are updated by hand, as no entity manager runs here; the frame after them
        // does the rest of the work.
        for (const auto& walker : square.walkers)
            walker->states.OnUpdate();
        FigureWorld::Frame(0.016);
    }
}
BENCHMARK(AnimateAHundred)->Unit(benchmark::kMillisecond);

// Its packages are open already.
void DressOne(benchmark::State& state) {
    state.SetLabel("target: 0.5 ms");
    Square square;
    square.Fill(3);
    CharacterInstance& figure = *square.walkers[0]->actor;
    int turn = 0;
    for (auto _ : state) {
        // The turn's parity alternates the clothes, traveller on odd turns and guard on even ones,
        // so each pass asks for a real change.
        figure.ChangeActorRes(Square::Dressed(++turn % 2 ? "traveller" : "guard"));
        // Updates the assembler directly, which leaves the rest of a frame out of the figure.
        Resource::ActorAssembleManager::GetInstance().DoUpdate(1);
    }
}
BENCHMARK(DressOne)->Unit(benchmark::kMillisecond);

// Beside what their particles cost.
void KeepEffects(benchmark::State& state) {
    state.SetLabel("target: 1 ms for 300, beside their particles");
    Square square;
    // Both limits must stay above the 300 effects played below.
    FxManager::s_MaxActiveEffect = FxManager::s_MaxSkillEffect = 1000;
    std::vector<Ref<FxInstance>> effects;
    for (int i = 0; i < 300; ++i) {
        effects.push_back(FxManager::GetInstance().GetFxInstance("blessing", EFxType::EFx_User));
        effects.back()->Play();
    }
    FigureWorld::Load(60);
    for (const Ref<FxInstance>& effect : effects) {
        // The particle object is needed below, and a run with fewer effects would give too good a
        // figure.
        if (!effect->particleObj())
            return state.SkipWithError("an effect is missing");
        // The effects go on while their particle objects are off, so the frames leave out the
        // particles' cost.
        effect->particleObj()->SetActive(false);
    }
    for (auto _ : state)
        FigureWorld::Frame(0.016);
}
BENCHMARK(KeepEffects)->Unit(benchmark::kMillisecond);

// 30 of them with round shadows, and one with a real one, on the software renderer.
void DrawThirty(benchmark::State& state) {
    state.SetLabel("target: 20 ms of processor time more than without them");
    Square square;
    engine::Graphics::Use(engine::MakeOffscreenOpenGl());
    square.Fill(static_cast<int>(state.range(0)));
    // Sized once, before Init, so no shadow moves in memory after it was set up.
    std::vector<SimpleShadow> shadows(square.walkers.size());
    for (std::size_t i = 0; i < shadows.size(); ++i)
        shadows[i].Init(square.walkers[i]->actor->GetTransform());
    const auto draw = [&] {
        for (SimpleShadow& shadow : shadows)
            shadow.OnUpdate();
        FigureWorld::Frame(0.016);
        // Reading a single pixel forces the renderer to finish the frame, so its drawing is paid
        // for within the pass.
        engine::Screen::Frame().ReadPixels({0, 0, 1, 1});
    };
    // Ten frames beforehand keep first-time work, such as preparing shaders, out of the figure.
    for (int frame = 0; frame < 10; ++frame)
        draw();
    for (auto _ : state)
        draw();
}
// The run with 0 draws the empty scene, and the target is the difference between the two.
// Processor time covers the whole process, so the renderer's own threads count too.
BENCHMARK(DrawThirty)->Arg(0)->Arg(30)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

}
