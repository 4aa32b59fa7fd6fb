#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/InterfaceComponent.h"
#include "engine/ui/PointerEvent.h"

namespace Vortak_UI {

// The knob of a stick that goes to the finger. Its base comes along; `value` is how far the knob is from it.
class ZarnJoystick final : public engine::InterfaceComponent,
                           public engine::PointerDownHandler,
                           public engine::PointerUpHandler,
                           public engine::DragHandler,
                           public engine::BeginDragHandler {
public:
    // In pixels of the screen.
    int limit = 50;
    engine::Ref<engine::Transform> move;
    engine::Ref<engine::Camera> canvasCamera;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Disabled() override { Release(); }

    engine::Vector2 GetValue() const { return m_value; }
    float GetMagnitude() const { return engine::Length(m_value); }

    void OnPointerDown(engine::PointerEvent&) override {}
    void OnPointerUp(engine::PointerEvent&) override { Release(); }
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;

private:
    void Release();

    // Of the knob at rest, on the screen.
    engine::Vector2 m_screenPos{0};
    engine::Vector2 m_value{0};
    engine::Vector3 m_initialPos{0};
};

}
