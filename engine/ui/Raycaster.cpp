/*
 * Finds what lies under a screen point and sorts it from the top down. Working raycasters stand in
 * a shared list; CastAll lets each append its hits and orders them with IsAbove. Canvases test
 * their elements with ScreenToLocal, while colliders are found by a ray from the camera. Both fill
 * the same ranking fields, so their hits can be compared directly.
 */
#include "engine/ui/Raycaster.h"

#include <cmath>
#include <limits>

#include "engine/base/Service.h"
#include "engine/physics/Physics.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Interface.h"

namespace engine {

namespace {

std::vector<Ref<Raycaster>>& Working() {
    struct List {
        std::vector<Ref<Raycaster>> raycasters;
    };
    return Service<List>::Get().raycasters;
}

// Compares field by field, and a later one counts only if all before it are equal. At equal camera
// order a widget beats a collider at whatever distance, and a canvas with sorting order 1 at
// distance 50 beats one with 0 at distance 10.
bool IsAbove(const PointerHit& a, const PointerHit& b) {
    const auto rank = [](const PointerHit& hit) {
        return std::tuple(hit.cameraOrder, hit.isInterface, hit.sortingOrder, hit.nearness, hit.canvas, hit.depth);
    };
    return rank(a) > rank(b);
}

// A single filter that refuses is enough. Without filters the graphic takes the hit.
bool IsLetThrough(const Graphic& graphic, Vector2 screenPoint, const Camera* camera) {
    const auto filters = graphic.GetObject().GetComponents<HitFilter>();
    return std::ranges::any_of(filters,
                               [&](const Ref<HitFilter>& filter) { return !filter->TakesHit(screenPoint, camera); });
}

}

void Raycaster::Enabled() {
    Working().emplace_back(this);
}

void Raycaster::Disabled() {
    std::erase(Working(), Ref<Raycaster>(this));
}

std::vector<PointerHit> Raycaster::CastAll(Vector2 screenPoint) {
    std::vector<PointerHit> hits;
    // A copy, because a cast may enable or disable raycasters and so change the list. The check
    // below skips those destroyed meanwhile.
    const std::vector<Ref<Raycaster>> raycasters = Working();
    for (const Ref<Raycaster>& raycaster : raycasters) {
        if (raycaster)
            Guarded(raycaster->Describe(), [&] { raycaster->Cast(screenPoint, hits); });
    }
    // Stable, so hits of equal rank keep the order in which they were appended.
    std::ranges::stable_sort(hits, IsAbove);
    return hits;
}

void CanvasRaycaster::Cast(Vector2 screenPoint, std::vector<PointerHit>& hits) {
    const Ref<Canvas> canvas = GetComponent<Canvas>();
    // Widgets of a canvas that belongs to another one are found there.
    if (!canvas || !canvas->IsWorking() || !canvas->DrawsItself())
        return;
    const Camera* const camera = canvas->EventCamera();
    const std::vector<Canvas*>& canvases = Interface::Canvases();
    // The place in the list of canvases settles ties: the one enabled later is on top.
    const auto number = std::ranges::find(canvases, canvas.Get()) - canvases.begin();
    // Measured once to the centre of the canvas, so that all its widgets are equally near and
    // depth decides between them.
    const float distance = camera ? Distance(canvas->WorldBounds()->centre, camera->GetTransform().Position()) : 0;
    const std::vector<CanvasElement>& elements = canvas->Elements();
    // Counts down without the unsigned index wrapping below 0: three elements give 2, 1, 0.
    for (std::size_t i = elements.size(); i-- > 0;) {
        const CanvasElement& element = elements[i];
        const Graphic* const graphic = element.graphic.Get();
        if (!graphic || !graphic->TakesHits() || !element.takesHits || !canvas->IsInsideClip(element, screenPoint))
            continue;
        const RectTransform& rect = graphic->GetRectTransform();
        const std::optional<Vector2> local = ScreenToLocal(rect, screenPoint, camera);
        // The rectangle is tested before the filters, so these are asked only about points inside
        // it.
        if (!local || !rect.GetRect().Contains(*local) || IsLetThrough(*graphic, screenPoint, camera))
            continue;
        PointerHit& hit = hits.emplace_back();
        hit.object = graphic->GetObject();
        hit.camera = const_cast<Camera*>(camera);
        hit.isInterface = true;
        hit.worldPoint = rect.ToWorld({*local, 0});
        // Without a camera the canvas lies on the screen itself and ranks above what cameras see.
        hit.cameraOrder = camera ? camera->order : std::numeric_limits<float>::max();
        hit.sortingOrder = canvas->SortingOrder();
        // Negated because greater ranks higher: -10 lies above -50.
        hit.nearness = -distance;
        hit.canvas = static_cast<int>(number);
        hit.depth = static_cast<int>(i);
    }
}

void ColliderRaycaster::Cast(Vector2 screenPoint, std::vector<PointerHit>& hits) {
    const Ref<Camera> camera = GetComponent<Camera>();
    if (!camera || !camera->IsWorking() || !camera->PixelRect().Contains(screenPoint))
        return;
    // A layer has to be in both masks: 0110 and 0011 leave 0010.
    const LayerMask seen{layers.bits & camera->layers.bits};
    // These hits keep the defaults for isInterface, sorting order, canvas and depth, so between
    // colliders of one camera only the distance counts.
    for (const RayHit& found : Physics::CastRayThrough(camera->ScreenRay(screenPoint), camera->farPlane, seen)) {
        PointerHit& hit = hits.emplace_back();
        hit.object = found.object;
        hit.camera = camera;
        hit.worldPoint = found.point;
        hit.cameraOrder = camera->order;
        hit.nearness = -found.distance;
    }
}

std::optional<Vector2> ScreenToLocal(const RectTransform& rect, Vector2 screenPoint, const Camera* camera) {
    // Without a camera, screen pixels already are world coordinates at depth 0.
    Vector3 world(screenPoint, 0);
    if (camera) {
        const Ray ray = camera->ScreenRay(screenPoint);
        const Vector3 normal = rect.Forward();
        const float slope = Dot(ray.direction, normal);
        // The ray runs almost along the plane, and dividing by so small a slope would give a
        // useless distance.
        if (std::abs(slope) < 1e-6f)
            return std::nullopt;
        // The distance to the plane along its normal, divided by how much of each step goes that
        // way. For a plane 10 ahead and a direction of (0, 0.6, 0.8) it is 10 / 0.8 = 12.5. A
        // negative result means that the plane lies behind the ray's origin.
        const float distance = Dot(rect.Position() - ray.origin, normal) / slope;
        if (distance < 0)
            return std::nullopt;
        world = ray.At(distance);
    }
    return Vector2(rect.ToLocal(world));
}

bool ContainsScreenPoint(const RectTransform& rect, Vector2 screenPoint, const Camera* camera) {
    const std::optional<Vector2> local = ScreenToLocal(rect, screenPoint, camera);
    // A plane that the ray misses counts as not containing the point.
    return local && rect.GetRect().Contains(*local);
}

Vector2 WorldToScreen(Vector3 point, const Camera* camera) {
    // Without a camera only the depth is dropped, which matches ScreenToLocal.
    return Vector2(camera ? camera->WorldToScreen(point) : point);
}

}
