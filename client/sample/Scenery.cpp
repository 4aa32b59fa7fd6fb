/*
 * Draws shadows and petals, both late in the frame. ShadowThrower keeps an orthographic camera
 * that draws the casters into a texture, and hands texture and matrix to the shaders as globals.
 * Petals works out each place from the clock and the petal's number, keeps nothing from frame to
 * frame, and draws the lot at once.
 */
#include "client/sample/Scenery.h"

#include <cmath>

#include "engine/frame/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"

namespace Ombrin::Sample {

using namespace engine;

namespace {

// From clip space to a texture's own, 0 to 1.
const Matrix4 OnTexture = Compose(Vector3(0.5f), NoRotation, Vector3(0.5f));

// The eye is an object of its own and no child of the thrower. Therefore it has to be placed by
// hand in each frame, and RemoveEye has to destroy it.
Ref<Camera> AddEye(std::string name, const TargetShape& shape) {
    const Ref<Camera> eye = Object::Create(std::move(name))->AddComponent<Camera>();
    eye->target = MakeAsset<RenderTexture>(shape);
    return eye;
}

void RemoveEye(Ref<Camera>& eye) {
    if (eye)
        eye->GetObject().Destroy();
    eye = nullptr;
}

}

void ShadowThrower::Enabled() {
    m_eye = AddEye("Shadow eye", {512, 512});
    // Cameras draw by rising order, so the map is ready before those with a higher number use it.
    m_eye->order = -100;
    m_eye->clearMode = ClearMode::Colour;
    m_eye->clearColour = {1, 1, 1, 1};
    m_eye->isOrthographic = true;
    // A near plane behind the eye is possible without perspective. Casters up to 100 units behind
    // the thrower are drawn too, so it need not stand above them.
    m_eye->nearPlane = -100;
    m_eye->farPlane = 100;
    m_eye->drawsShadowMap = true;
    m_eye->SetReplacement(Shader::Find("Xj/System/CommandShadowDepth"), "RenderType");
    Graphics::SetKeyword("SCENE_SHADOWS", true);
}

void ShadowThrower::Disabled() {
    // The keyword goes off before the texture is given up. Keyword and globals are shared by all
    // drawing, so they serve one thrower at a time.
    Graphics::SetKeyword("SCENE_SHADOWS", false);
    RemoveEye(m_eye);
}

void ShadowThrower::LateInFrame() {
    // Every second frame is enough, in turn with the mirror.
    m_eye->SetEnabled(Clock::Frame() % 2 != 0 || !m_eye->target->Exists());
    m_eye->layers = casters;
    m_eye->orthographicSize = reach;
    m_eye->GetTransform().SetPosition(GetTransform().Position());
    m_eye->GetTransform().SetRotation(GetTransform().Rotation());
    PropertyBlock& globals = Graphics::Globals();
    globals.Set("_SceneShadowTex", Ref<Texture>(m_eye->target));
    // Read from the right: world to view, view to clip, clip to texture. There -1 becomes -1 * 0.5
    // + 0.5 = 0, and 1 stays 1.
    globals.Set("_SceneShadowView", OnTexture * m_eye->Projection() * m_eye->View());
    globals.Set("_SceneShadowAltitude", highest);
    globals.Set("_SceneShadowLight", light);
}

void ShadowThrower::Fields(FieldList& fields) {
    fields.Add("casters", &ShadowThrower::casters);
    fields.Add("reach", &ShadowThrower::reach);
    fields.Add("highest", &ShadowThrower::highest);
    fields.Add("light", &ShadowThrower::light);
}

void Petals::LateInFrame() {
    const auto seconds = static_cast<float>(Clock::Time());
    const Ref<Camera> camera = Camera::Main();
    std::vector<Matrix4> places;
    for (int i = 0; i < count; ++i) {
        const auto number = static_cast<float>(i);
        // Numbers that never repeat spread them evenly over the box, and over the ways to turn.
        const Vector3 start(number * 0.7549f, number * 0.5698f, number * 0.6180f);
        const float sway = 0.02f * std::sin(seconds * 1.3f + number);
        // The whole part is dropped, so a petal that leaves the box on one side comes in on the
        // other. Petal 0 after 4 seconds with the default wind and size: -0.7 * 4 / 8 = -0.35 in
        // height, which becomes 0.65.
        const Vector3 part = glm::fract(start + wind * seconds / size + Vector3(sway, 0, sway));
        // The box is centred on the object sideways but hangs below it: with the default size it
        // reaches 8 units to each side and 8 down.
        const Vector3 place = GetTransform().Position() + (part - Vector3(0.5f, 1, 0.5f)) * size;
        // Each petal has a speed from 60 to under 150 degrees a second. Petal 3 gets 60 + 111 mod
        // 90 = 81, and begins at 150 degrees.
        const float turn = seconds * (60 + std::fmod(number * 37, 90.0f)) + number * 50;
        // Before the eye one would hide the world.
        constexpr float Nearest = 1.5f, Whole = 5;
        const float distance = camera ? Distance(place, camera->GetTransform().Position()) : Whole;
        // Nothing is left at 1.5 units, half the size at 3.25, all of it from 5 on. Without a
        // camera the distance counts as 5, so petals keep their full size.
        const float scale = std::clamp((distance - Nearest) / (Whole - Nearest), 0.0f, 1.0f);
        places.push_back(Compose(place, Euler({turn, turn * 0.7f, number * 20}), Vector3(scale)));
    }
    Drawing::DrawInstances(mesh, 0, material, places);
}

void Petals::Fields(FieldList& fields) {
    fields.Add("mesh", &Petals::mesh);
    fields.Add("material", &Petals::material);
    fields.Add("count", &Petals::count);
    fields.Add("size", &Petals::size);
    fields.Add("wind", &Petals::wind);
}

}
