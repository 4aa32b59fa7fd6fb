#pragma once

#include "client/characters/models/RoleStage.h"
#include "engine/ui/PointerEvent.h"

namespace Ombrin {

// Fingers turn what this stands on. It needs a collider, and a camera with a ColliderRaycaster that sees it.
class TurnedByFingers : public engine::Component, public engine::PointerDownHandler, public engine::DragHandler {
public:
    // Degrees for ten pixels.
    float speed = 6;

    void OnPointerDown(engine::PointerEvent&) override { m_moved = 0; }
    void OnDrag(engine::PointerEvent& event) override { m_moved += event.delta.x; }
    void LateInFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("speed", &TurnedByFingers::speed); }

private:
    // Pixels in this frame.
    float m_moved = 0;
};

// On a figure: scripts hear of clicks on it, too.
class ModelRotate : public TurnedByFingers, public engine::PointerClickHandler {
public:
    void OnPointerClick(engine::PointerEvent&) override;
};

// Where the role stands that is chosen among those of an account.
class SelectRotateModel : public TurnedByFingers {
public:
    // It may come before its scene.
    static void AttachObj(const engine::Ref<engine::Transform>& role, const Common::RolePlace& place);

    void Created() override;
    void Destroyed() override { s_waiting = {}; }

private:
    struct Guest {
        engine::Ref<engine::Transform> role;
        Common::RolePlace place;
    };
    void Take(const Guest& guest);

    static inline engine::Ref<SelectRotateModel> instance;
    static inline Guest s_waiting;
};

}
