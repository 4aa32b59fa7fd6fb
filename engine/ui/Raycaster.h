#pragma once

#include "engine/ui/PointerEvent.h"

namespace engine {

class RectTransform;

// Says what lies under a point of the screen. The event system asks all that work.
class Raycaster : public Component {
public:
    virtual void Cast(Vector2 screenPoint, std::vector<PointerHit>& hits) = 0;

    void Enabled() override;
    void Disabled() override;

    // Everything under the point, from the top.
    static std::vector<PointerHit> CastAll(Vector2 screenPoint);
};

// Lets pointers reach the widgets of the canvas on its object.
class CanvasRaycaster : public Raycaster {
public:
    void Cast(Vector2 screenPoint, std::vector<PointerHit>& hits) override;
};

// Lets pointers reach colliders of the scene, as the camera on its object sees them. Triggers take no hits.
class ColliderRaycaster : public Raycaster {
public:
    LayerMask layers = LayerMask::All();

    void Cast(Vector2 screenPoint, std::vector<PointerHit>& hits) override;
    static void Fields(FieldList& fields) { fields.Add("layers", &ColliderRaycaster::layers); }
};

// Where a point of the screen meets the plane of a rectangle, in its own space. Without a camera the rectangle lies on
// the screen itself. None when the camera looks past the plane.
std::optional<Vector2> ScreenToLocal(const RectTransform& rect, Vector2 screenPoint, const Camera* camera);
bool ContainsScreenPoint(const RectTransform& rect, Vector2 screenPoint, const Camera* camera);
Vector2 WorldToScreen(Vector3 point, const Camera* camera);

}
