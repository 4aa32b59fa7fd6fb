#pragma once

#include "engine/ui/PointerEvent.h"

namespace Ombrin {

// Fingers turn the figure that this stands on, and scripts hear of clicks on it. It needs a collider, and a camera with a
// ColliderRaycaster that sees it.
class ModelRotate : public engine::Component,
                    public engine::PointerDownHandler,
                    public engine::DragHandler,
                    public engine::PointerClickHandler {
public:
    // Degrees for ten pixels.
    float speed = 6;

    void OnPointerDown(engine::PointerEvent&) override { m_moved = 0; }
    void OnDrag(engine::PointerEvent& event) override { m_moved += event.delta.x; }
    void OnPointerClick(engine::PointerEvent&) override;
    void LateInFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("speed", &ModelRotate::speed); }

private:
    // Pixels in this frame.
    float m_moved = 0;
};

}
