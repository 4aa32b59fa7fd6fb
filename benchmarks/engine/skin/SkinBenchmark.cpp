/*
 * Measures 40 animated figures, once without a camera on a backend that keeps nothing, and once
 * drawn off screen. Crowd makes one material, one skinned mesh and one clip, which the figures
 * share, while each figure has its own tree of 60 bones, a renderer and a player. Names tie these
 * together: the mesh lists its bones by name, the clip by path, and AddFigure must build the tree
 * to match. The backend is chosen before Crowd is made, and Crowd ends the services when it is
 * destroyed.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "Pole.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/opengl/OpenGl.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/skin/SkinnedRenderer.h"

using namespace engine;

namespace {

// 40 figures of 60 bones and 4,200 triangles that run, as a crowded square has them: each bone turns and moves.
class Crowd {
public:
    static constexpr int Figures = 40, Bones = 60, Rings = 70, Sides = 30;

    // Mesh and clip are filled before the first figure uses them. The three frames at the end keep
    // the work of a first frame out of the measurement. Without an eye there is no camera to draw
    // for, which leaves the animation.
    explicit Crowd(bool isSeen) {
        m_material->SetMainColour({0.8f, 0.7f, 0.6f, 1});
        MakeMesh();
        MakeClip();
        for (int i = 0; i < Figures; ++i)
            AddFigure({static_cast<float>(i % 10) * 1.5f - 7, 0, static_cast<float>(i / 10) * 3});
        if (isSeen) {
            const Ref<Object> eye = Object::Create("eye");
            // As far away as the game's camera is.
            eye->GetTransform().SetLocalPlace({0, 10, -14}, Euler(32, 0, 0));
            eye->AddComponent<Camera>();
            eye->AddComponent<Light>();
        }
        for (int i = 0; i < 3; ++i)
            Frame::Step(0.016);
    }
    ~Crowd() { EndServices(); }

private:
    // A pole whose rings hang on two bones each.
    void MakeMesh() {
        std::vector<Vector3> places;
        std::vector<Vector4> numbers, shares;
        for (int ring = 0; ring <= Rings; ++ring) {
            const float height = 1.8f * static_cast<float>(ring) / Rings;
            // The place along the bones, from 0 at the foot. The cap of 58.999 keeps the upper of
            // the two bones at 59, the last one, where the top ring would otherwise ask for bone
            // 60.
            const float bone = std::min(height / 1.8f * Bones, Bones - 1.001f);
            for (int side = 0; side < Sides; ++side) {
                const float angle = 2 * Pi * static_cast<float>(side) / Sides;
                places.emplace_back(0.25f * std::cos(angle), height, 0.25f * std::sin(angle));
                numbers.emplace_back(std::floor(bone), std::floor(bone) + 1, 0, 0);
                // The two shares add up to 1. Ring 7 lies at 6 and hangs on bone 6 alone, while
                // ring 1 lies at about 0.857 and gives bone 0 a share of 0.143 and bone 1 the
                // rest.
                shares.emplace_back(1 - bone + std::floor(bone), bone - std::floor(bone), 0, 0);
            }
        }
        const Ref<Mesh> mesh = MakeAsset<Mesh>();
        mesh->SetPositions(places);
        mesh->SetUvs(SkinnedMesh::NumbersSet, numbers);
        mesh->SetUvs(SkinnedMesh::SharesSet, shares);
        // Each step divides 70 rings or 30 sides evenly, so the coarser lists also close and end
        // at the top ring. From 4,200 triangles they go down to 2,100, 1,050, 420 and 168.
        Pole{Rings, Sides}.Join(*mesh, {{2, 1}, {2, 2}, {5, 2}, {5, 5}});
        mesh->ComputeNormals();
        m_skin->mesh = mesh;
        for (int i = 0; i < Bones; ++i) {
            m_skin->boneNames.push_back("bone" + std::to_string(i));
            // Takes the height of a bone away from a corner, so that the corner is given relative
            // to the bone: 0.9 for bone 30.
            m_skin->toBones.push_back(Compose({0, -1.8f * static_cast<float>(i) / Bones, 0}, NoRotation, Vector3(1)));
        }
    }

    // Four chains, as limbs are, so that the tree is as deep as that of a figure.
    static std::string PathOf(int bone) {
        std::string path = "bone" + std::to_string(bone);
        // bone / 15 * 15 rounds down to the first bone of the chain. Bone 17 gives
        // bone15/bone16/bone17.
        for (int above = bone - 1; above >= bone / 15 * 15; --above)
            path = "bone" + std::to_string(above) + "/" + path;
        return path;
    }

    void MakeClip() {
        // The clip is one second long, so it has to loop to keep the figures busy over many
        // frames.
        m_clip->loops = true;
        for (int i = 0; i < Bones; ++i) {
            for (const char* const part :
                 {"localRotation.x", "localRotation.y", "localRotation.z", "localRotation.w"}) {
                // 25 keys of the same value: the player has a curve with many keys to read, though
                // the pose stays the same.
                std::vector<Curve::Key> keys;
                for (int frame = 0; frame <= 24; ++frame)
                    keys.push_back(
                        {static_cast<float>(frame) / 24, std::string_view(part).back() == 'w' ? 1.0f : 0.01f});
                m_clip->SetCurve({PathOf(i), part, Curve(std::move(keys))});
            }
            // Position and scale are constant curves. With the four of the rotation they make 10
            // curves for a bone and 600 for the clip.
            for (const char* const part : {"localPosition.x", "localPosition.y", "localPosition.z"})
                m_clip->SetCurve({PathOf(i), part, Curve::Constant(std::string_view(part).back() == 'y' ? 0.03f : 0)});
            for (const char* const part : {"localScale.x", "localScale.y", "localScale.z"})
                m_clip->SetCurve({PathOf(i), part, Curve::Constant(1)});
        }
    }

    void AddFigure(Vector3 place) {
        const Ref<Object> figure = Object::Create("figure");
        figure->GetTransform().SetPosition(place);
        Transform* above = nullptr;
        for (int i = 0; i < Bones; ++i) {
            // Every fifteenth bone hangs on the figure itself and the others on the bone before,
            // which is the tree that PathOf describes.
            if (i % 15 == 0)
                above = &figure->GetTransform();
            above = &Object::Create("bone" + std::to_string(i), above)->GetTransform();
        }
        const Ref<SkinnedRenderer> renderer = figure->AddComponent<SkinnedRenderer>();
        renderer->SetMesh(m_skin);
        renderer->SetMainMaterial(m_material);
        // Comes after the bones are made and the mesh is set, since it looks below the figure for
        // the bones that the mesh names.
        renderer->FindBones(figure->GetTransform());
        const Ref<ClipPlayer> player = figure->AddComponent<ClipPlayer>();
        player->AddClip(m_clip, "run");
        player->Play("run");
    }

    // These three are made before the body of the constructor runs, which fills them and hands
    // them to the figures.
    Ref<Material> m_material = MakeAsset<Material>(Shader::Find("Scene/Character"));
    Ref<SkinnedMesh> m_skin = MakeAsset<SkinnedMesh>();
    Ref<AnimationClip> m_clip = MakeAsset<AnimationClip>();
};

void AnimateFigures(benchmark::State& state) {
    // Drawing commands are not kept, so that they do not pile up over the iterations.
    RecordingBackend::Use().KeepNothing();
    const Crowd crowd(false);
    for (auto _ : state)
        Frame::Step(0.016);
    state.SetLabel("target: 1 ms");
}
BENCHMARK(AnimateFigures)->Unit(benchmark::kMillisecond);

// The work of all processors.
void DrawFigures(benchmark::State& state) {
    Graphics::Use(MakeOffscreenOpenGl());
    const Crowd crowd(true);
    for (auto _ : state) {
        Frame::Step(0.016);
        // Waits for the drawing to be done, at the price of copying one pixel.
        Screen::Frame().ReadPixels({0, 0, 1, 1});
    }
    state.SetLabel("target: 20 ms of processor time");
}
BENCHMARK(DrawFigures)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

}
