#pragma once

#include "engine/base/Log.h"
#include "engine/life/Delegate.h"
#include "engine/object/Object.h"

namespace engine {

class Camera;

// What lies under a point of the screen.
struct PointerHit {
    Ref<Object> object;
    // The one that sees it; none for what lies on the screen itself.
    Ref<Camera> camera;
    // Widgets are, colliders of the scene are not.
    bool isInterface = false;
    Vector3 worldPoint{0};

    // What decides who is on top, in this order; the higher one is. For widgets it is how they are drawn: by canvas,
    // of equal ones the later one, and within it by depth.
    float cameraOrder = 0;
    int sortingOrder = 0;
    float nearness = 0;
    int canvas = 0;
    int depth = 0;
};

// What a handler learns. One record follows a pointer from press to release; positions are screen pixels from the lower
// left corner. Events that come from keys have only the defaults.
struct PointerEvent {
    // The finger, or Input::MouseFinger.
    int pointer = -1;
    Vector2 position{0};
    // Since the last drag or move.
    Vector2 delta{0};
    Vector2 scroll{0};
    PointerHit hit;

    Vector2 pressPosition{0};
    double pressTime = 0; // unscaled
    PointerHit pressHit;
    Ref<Camera> PressCamera() const { return pressHit.camera; }
    // Who handled the press, and who would handle a click and a drag.
    Ref<Object> pressed, clicked, dragged;
    int clickCount = 0;
    bool isDragging = false;
    // A handler of the potential drag may clear it: then the drag begins with the first movement.
    bool usesThreshold = true;
    // Of a move with the keys: -1, 0 or 1 on each axis. The tab key gives a step instead, on, 1, or back, -1.
    Vector2 direction{0};
    int step = 0;
    // A handler that makes use of the keys says so: then they mean nothing more to the game.
    bool isUsed = false;
};

// Components that derive from one of these hear of what happens to their object, or to one below it that does not
// handle it itself. Enter and exit reach every object from the one under the pointer up to the root.
struct EventHandler {
    virtual ~EventHandler() = default;
};
struct PointerEnterHandler : EventHandler {
    virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct PointerExitHandler : EventHandler {
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct PointerDownHandler : EventHandler {
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler : EventHandler {
    virtual void OnPointerUp(PointerEvent& event) = 0;
};
struct PointerClickHandler : EventHandler {
    virtual void OnPointerClick(PointerEvent& event) = 0;
};
struct PotentialDragHandler : EventHandler {
    virtual void OnPotentialDrag(PointerEvent& event) = 0;
};
struct BeginDragHandler : EventHandler {
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
struct DragHandler : EventHandler {
    virtual void OnDrag(PointerEvent& event) = 0;
};
struct EndDragHandler : EventHandler {
    virtual void OnEndDrag(PointerEvent& event) = 0;
};
struct DropHandler : EventHandler {
    virtual void OnDrop(PointerEvent& event) = 0;
};
struct ScrollHandler : EventHandler {
    virtual void OnScroll(PointerEvent& event) = 0;
};
struct SelectHandler : EventHandler {
    virtual void OnSelect(PointerEvent& event) = 0;
};
struct DeselectHandler : EventHandler {
    virtual void OnDeselect(PointerEvent& event) = 0;
};
// Each frame while selected.
struct UpdateSelectedHandler : EventHandler {
    virtual void OnUpdateSelected(PointerEvent& event) = 0;
};
struct MoveHandler : EventHandler {
    virtual void OnMove(PointerEvent& event) = 0;
};
struct SubmitHandler : EventHandler {
    virtual void OnSubmit(PointerEvent& event) = 0;
};
struct CancelHandler : EventHandler {
    virtual void OnCancel(PointerEvent& event) = 0;
};

namespace detail {
template <class H>
H* WorkingHandler(const Ref<H>& handler) {
    const auto* const component = dynamic_cast<const Component*>(handler.Get());
    return component && component->IsWorking() ? handler.Get() : nullptr;
}
}

// Execute<&DragHandler::OnDrag>(object, event) runs the handlers of a kind on an object, as the event itself does.
// False when it has none that works. The object is kept here: a handler may change what the caller refers to.
template <auto Method>
bool Execute(Ref<Object> object, PointerEvent& event) {
    using Handler = typename detail::MethodTraits<decltype(Method)>::Target;
    if (!object || !object->IsActiveInScene())
        return false;
    bool isHandled = false;
    for (const Ref<Handler>& handler : object->template GetComponents<Handler>()) {
        if (!detail::WorkingHandler(handler))
            continue;
        isHandled = true;
        Guarded(object->Describe(), [&] { (handler.Get()->*Method)(event); });
    }
    return isHandled;
}

// The object itself or the nearest one above it that handles this kind; none when nobody does.
template <class Handler>
Ref<Object> FindHandler(const Ref<Object>& object) {
    for (Transform* at = object ? &object->GetTransform() : nullptr; at; at = at->Parent()) {
        for (const Ref<Handler>& handler : at->GetObject().template GetComponents<Handler>()) {
            if (detail::WorkingHandler(handler))
                return at->GetObject();
        }
    }
    return {};
}

// On the nearest one that handles it; gives that one.
template <auto Method>
Ref<Object> ExecuteUpwards(const Ref<Object>& object, PointerEvent& event) {
    const Ref<Object> found = FindHandler<typename detail::MethodTraits<decltype(Method)>::Target>(object);
    Execute<Method>(found, event);
    return found;
}

}
