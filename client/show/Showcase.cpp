/*
 * Opens packages in their given order and shows the main asset of each. Show runs as a task: it
 * loads a scene and stops there, or hands an asset to Add, which shows an object, dresses the one
 * already shown, or plays a clip on it. LateInFrame measures the object and leads the camera round
 * it, by way of m_bounds and m_shownSince. With m_camera empty, as for panels and for scenes with
 * a main camera, it does nothing. The figure has to come before its parts and clips.
 */
#include "client/show/Showcase.h"

#include <cmath>

#include "engine/animation/ClipPlayer.h"
#include "engine/assets/PackageManifest.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Log.h"
#include "engine/files/Folders.h"
#include "engine/frame/Clock.h"
#include "engine/physics/Physics.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scenes/Scenes.h"
#include "engine/skin/SkinnedRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Raycaster.h"

namespace Ombrin {

using namespace engine;

namespace {

// What moves may take more room than it began with.
constexpr double SecondsToMeasure = 1;
// A full round takes 360 / 20 = 18 seconds.
constexpr float DegreesPerSecond = 20, FirstAngle = -25, Pitch = 12;

std::string PathOf(std::string_view package) {
    return Folders::Packaged() + "/DataAndroid/" + std::string(package);
}

// White words can be read on it, and so can dark ones.
constexpr Colour PanelGround{0.25f, 0.36f, 0.42f, 1}, Sky{0.62f, 0.68f, 0.74f, 1};

Ref<Object> MakeCamera(Colour ground) {
    const Ref<Object> object = Object::Create("camera");
    object->SetTag("MainCamera");
    const Ref<Camera> camera = object->AddComponent<Camera>();
    camera->clearMode = ClearMode::Colour;
    camera->clearColour = ground;
    camera->fieldOfView = 35;
    return object;
}

// Makes a flat disc of radius 1 and lets the object's scale give it its real size. Place 0 is the
// centre, places 1 to 48 are the rim.
void MakeFloor(const Bounds& bounds) {
    const Ref<Mesh> mesh = MakeAsset<Mesh>();
    constexpr int Corners = 48;
    std::vector<Vector3> places{Vector3(0)};
    std::vector<std::uint32_t> indices;
    for (std::uint32_t i = 0; i < Corners; ++i) {
        const float angle = 2 * Pi * static_cast<float>(i) / Corners;
        places.emplace_back(std::cos(angle), 0, std::sin(angle));
        // The remainder closes the ring: the first triangle is 0, 2, 1 and the last one 0, 1, 48.
        indices.insert(indices.end(), {0, (i + 1) % Corners + 1, i + 1});
    }
    mesh->SetPositions(places);
    mesh->SetIndices(0, indices);
    mesh->SetNormals(std::vector<Vector3>(places.size(), Up));
    const Ref<Material> material = MakeAsset<Material>(Shader::Find("Scene/Lit"));
    material->SetMainColour({0.5f, 0.54f, 0.56f, 1});
    const Ref<Object> floor = Object::Create("floor");
    // Lies at the lowest point of the bounds, with a radius of 1.6 times the greater half width:
    // half widths of 1 and 2 give 3.2.
    floor->GetTransform().SetLocalPlace({bounds.centre.x, bounds.Min().y, bounds.centre.z}, NoRotation,
                                        Vector3(std::max(bounds.extents.x, bounds.extents.z) * 1.6f));
    const Ref<MeshRenderer> renderer = floor->AddComponent<MeshRenderer>();
    renderer->SetMesh(mesh);
    renderer->SetMainMaterial(material);
}

}

Task Showcase::Show() {
    // Loading a scene would otherwise end this object, and the task with it.
    GetObject().Persist();
    const Ref<Package> index = PackageStore::Open(PathOf("DataAndroid"));
    const Ref<PackageManifest> manifest = index ? index->Load<PackageManifest>("manifest") : Ref<PackageManifest>();
    for (const std::string& name : packages) {
        // Empty when the manifest is missing as well as when it does not know the name. Either way
        // this package is passed over and the next one gets its turn.
        const auto needs = manifest ? manifest->AllNeedsOf(name) : std::nullopt;
        if (!needs) {
            LogError("There is no package \"{0}\"", name);
            continue;
        }
        // The needs are opened first, so that the main asset finds what it refers to when it is
        // loaded.
        for (const std::string& needed : *needs)
            PackageStore::Open(PathOf(needed));
        const Ref<Package> package = PackageStore::Open(PathOf(name));
        if (!package || package->FileNames().empty())
            continue;
        const std::string& main = package->FileNames().front();
        if (main.ends_with(".scene")) {
            // Scenes go by their name without the ending: "town.scene" is loaded as "town".
            const Pending<bool> arrival = Scenes::Load(main.substr(0, main.rfind('.')));
            co_await arrival;
            if (!Camera::Main())
                GoRoundScene();
            // A scene ends the list, and packages named after it are not opened.
            co_return;
        }
        if (const Ref<Asset> asset = package->Load<Asset>(main))
            Add(*asset);
    }
}

void Showcase::Add(Asset& asset) {
    if (const auto* const content = dynamic_cast<const ObjectTemplate*>(&asset)) {
        AddObject(*content);
        return;
    }
    auto* const clip = dynamic_cast<AnimationClip*>(&asset);
    // A clip needs something to move, so one that comes before any object is logged and left out.
    if (!clip || !m_shown) {
        LogError("{0} is nothing that can be shown", asset.Describe());
        return;
    }
    const Ref<ClipPlayer> player = m_shown->GetOrAddComponent<ClipPlayer>();
    player->AddClip(*clip, clip->Name());
    player->Play(clip->Name());
}

void Showcase::AddObject(const ObjectTemplate& content) {
    if (m_shown) {
        // Later objects become parts of the first. m_shown and the time it began stay as they are.
        SkinnedRenderer::Dress(*content.Copy(&m_shown->GetTransform()), m_shown->GetTransform());
        return;
    }
    m_shownSince = Clock::Time();
    // A root with a RectTransform is a piece of interface. It needs a canvas to be laid out, and
    // the raycaster and the event system to take input.
    if (RectTransform::Of(&content.Root()->GetTransform())) {
        const Ref<Object> canvas = Object::CreateWith<RectTransform>("canvas");
        canvas->AddComponent<Canvas>();
        canvas->AddComponent<CanvasScaler>()->mode = ScaleMode::ScaleWithScreenSize;
        canvas->AddComponent<CanvasRaycaster>();
        canvas->AddComponent<EventSystem>();
        // Not kept in m_camera, so LateInFrame does not lead this camera round.
        MakeCamera(PanelGround);
        m_shown = content.Copy(&canvas->GetTransform());
        return;
    }
    m_shown = content.Copy();
    m_camera = MakeCamera(Sky);
    Environment::Now().ambient = {0.5f, 0.52f, 0.58f, 1};
    // Hangs on the camera, so the light goes round with it and falls on the side that is seen.
    const Ref<Object> sun = Object::Create("sun", &m_camera->GetTransform());
    sun->AddComponent<Light>();
    sun->GetTransform().SetLocalEulerAngles({35, 30, 0});
}

// The game brings the camera of most scenes. This one looks at the middle, where it stands on the ground.
void Showcase::GoRoundScene() {
    constexpr float HighestGround = 200, Size = 8;
    // The ray goes from 200 above the middle down to 200 below it. If it meets no terrain, height
    // 0 counts as the ground.
    const auto ground = Physics::CastRay({Up * HighestGround, -Up}, 2 * HighestGround, LayerMask::Of({"Terrain"}));
    // A fixed size takes the place of measuring, which LateInFrame does just for m_shown, and that
    // is empty for a scene.
    m_bounds = {ground ? ground->point + Up * 2.0f : Up * 2.0f, Vector3(Size)};
    m_shownSince = Clock::Time();
    m_camera = MakeCamera(Sky);
    m_camera->GetComponent<Camera>()->clearMode = ClearMode::Sky;
}

void Showcase::LateInFrame() {
    if (!m_camera)
        return;
    // The bounds grow during the first second and then stay, so the camera keeps a steady distance
    // from something that moves.
    if (m_shown && Clock::Time() - m_shownSince <= SecondsToMeasure) {
        // Noted before the loop, so the floor is made once, in the first frame in which something
        // has a size.
        const bool isFirst = m_bounds.extents == Vector3(0);
        for (const Ref<Renderer>& renderer : m_shown->GetComponentsInChildren<Renderer>()) {
            const std::optional<Bounds> bounds = renderer->WorldBounds();
            if (!bounds)
                continue;
            // Extents of zero mean that nothing has been measured. The first bounds replace them,
            // for including them would stretch the box to the origin.
            if (m_bounds.extents == Vector3(0))
                m_bounds = *bounds;
            m_bounds.Include(bounds->Min());
            m_bounds.Include(bounds->Max());
        }
        if (isFirst && m_bounds.extents != Vector3(0))
            MakeFloor(m_bounds);
    }
    PlaceCamera();
}

void Showcase::PlaceCamera() {
    // The least size keeps the near plane and the distance above zero while nothing has been
    // measured.
    const float size = std::max(Length(m_bounds.extents), 0.1f);
    const Ref<Camera> camera = m_camera->GetComponent<Camera>();
    camera->nearPlane = size * 0.05f;
    camera->farPlane = size * 50;
    // The remainder is taken in double before the cast, so the turn stays smooth after a long run.
    // After 20 seconds 400 degrees become 40.
    const auto turn = static_cast<float>(std::fmod((Clock::Time() - m_shownSince) * DegreesPerSecond, 360));
    // The front of things looks along +z.
    const Quaternion view = Euler(Pitch, 180 + FirstAngle + turn, 0);
    // A sphere of this radius just fits into the angle of view: size 1 at 35 degrees gives 1 /
    // sin(17.5) = 3.33.
    float distance = size / std::sin(camera->fieldOfView / 2 * DegreesToRadians);
    // Hills would stand before it.
    if (const auto hit = Physics::CastRay({m_bounds.centre, -(view * Forward)}, distance))
        distance = hit->distance * 0.95f;
    // Stepping back from the centre along the line of sight keeps the centre in the middle of the
    // picture at every angle.
    m_camera->GetTransform().SetPosition(m_bounds.centre - view * Forward * distance);
    m_camera->GetTransform().SetRotation(view);
}

}
