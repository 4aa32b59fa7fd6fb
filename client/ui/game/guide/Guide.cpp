/*
 * Shrinks a light around a control, measured in the local space of the object "Canvas10". Start
 * works out the target's centre and half sizes and a beginning that reaches past the canvas
 * corners; EachFrame eases the half sizes towards the target and writes them to the material. The
 * target has to be set before Start runs, otherwise nothing is measured. The end of a run switches
 * the object off, and PlayCyc starts the next one.
 */
#include "client/ui/game/guide/Guide.h"

#include "client/core/base/ClientEventManager.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using namespace engine;

namespace {

constexpr float SmoothSeconds = 0.2f;
// So near to its end the light counts as having come there.
constexpr float Near = 10;

const Property Center("_Center"), HalfWidth("_SilderX"), HalfHeight("_SilderY");

}

void Guide::PlayCyc() {
    // Switching the object on leads to Start through Enabled. An object that is already on gets no
    // such call, so Start is called directly.
    if (GetObject().IsActive())
        Start();
    else
        GetObject().SetActive(true);
}

void Guide::Enabled() {
    Start();
}

void Guide::Start() {
    is_play = false;
    const Ref<Object> canvas = Object::Find("Canvas10");
    const RectTransform* const space = canvas ? RectTransform::Of(&canvas->GetTransform()) : nullptr;
    const Ref<Graphic> own = GetComponent<Graphic>();
    if (!space || !target || !own)
        return;
    const auto toCanvas = [space](Vector3 point) { return Vector2(space->ToLocal(point)); };
    const std::array<Vector3, 4> corners = target->GetRectTransform().WorldCorners();
    const Vector2 low = toCanvas(corners[0]);
    // Corners 0 and 3 span the width, corners 0 and 1 the height. A control 200 wide gives a half
    // width of 100.
    offsetX = Distance(low, toCanvas(corners[3])) / 2;
    offsetY = Distance(low, toCanvas(corners[1])) / 2;
    const Vector2 center =
        toCanvas({(corners[0].x + corners[3].x) / 2, (corners[0].y + corners[1].y) / 2, corners[0].z});
    material = own->GetMaterial();
    if (material)
        material->Set(Center, Vector4(center, 0, 0));
    // It begins beyond all corners.
    const std::array<Vector3, 4> outer = space->WorldCorners();
    // Even corners set the half width and odd ones the half height, each keeping the largest
    // distance to the centre. The old value takes part too, so a restart never begins smaller than
    // the light is now.
    for (std::size_t i = 0; i < outer.size(); ++i) {
        float& radius = i % 2 == 0 ? currentX : currentY;
        radius = std::max(radius, Distance(toCanvas(outer[i]), center));
    }
    if (material) {
        material->Set(HalfWidth, currentX);
        material->Set(HalfHeight, currentY);
    }
}

void Guide::EachFrame() {
    if (!material)
        return;
    const float valueX = SmoothDamp(currentX, offsetX, xVelocity, SmoothSeconds, Clock::FrameTime());
    const float valueY = SmoothDamp(currentY, offsetY, yVelocity, SmoothSeconds, Clock::FrameTime());
    // With a final half width of 100, this fires when the light shrinks below 110. The flag is set
    // in the same test, so scripts hear it once in a run.
    if (std::abs(offsetX - valueX) < Near && !std::exchange(is_play, true))
        Common::ClientEvent::ClientEventManager::RaiseInLua(Common::ClientEvent::CE_Guide_Anim_End);
    // The width alone decides the end: once a step hardly changes it, the light switches off.
    if (Approximately(currentX, valueX)) {
        is_play = false;
        return GetObject().SetActive(false);
    }
    currentX = valueX;
    material->Set(HalfWidth, currentX);
    if (!Approximately(currentY, valueY)) {
        currentY = valueY;
        material->Set(HalfHeight, currentY);
    }
}

}
