#pragma once

#include "engine/object/Object.h"
#include "engine/ui/PointerEvent.h"

namespace Ombrin {

// Something on the screen that one finger holds: the first that takes it, until that lets go or the thing is hidden.
// Other fingers on it count for nothing meanwhile.
class HeldStick : public engine::Mortal {
    using Vector2 = engine::Vector2;

public:
    // A press may still become a click, a drag can't.
    enum class Taken { ByPress, ByDrag };
    explicit HeldStick(Taken by) : m_isTakenByPress(by == Taken::ByPress) {}

    // Where the finger came down, and how far it went since then or since the last step, in pixels of the screen.
    engine::Delegate<void(Vector2)> taken, moved;
    // By the finger, or because it was taken away from it.
    engine::Delegate<void(bool isByFinger)> released;

    // One more object on which it can be taken; none adds nothing.
    void Add(const engine::Ref<engine::Object>& part);
    bool IsHeld() const { return m_finger.has_value(); }
    // Takes it away from the finger.
    void Release() { End(false); }

private:
    friend class StickPart;
    void Take(const engine::PointerEvent& event, bool isPress);
    void Move(const engine::PointerEvent& event);
    void LetGo(const engine::PointerEvent& event, bool isPress);
    void End(bool isByFinger);

    const bool m_isTakenByPress;
    std::optional<int> m_finger;
    Vector2 m_place{0};
};

// What a finger does to one of its objects.
class StickPart : public engine::Component,
                  public engine::PointerDownHandler,
                  public engine::PointerUpHandler,
                  public engine::BeginDragHandler,
                  public engine::DragHandler,
                  public engine::EndDragHandler {
public:
    engine::Ref<HeldStick> stick;

    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;
    void Disabled() override;
};

// A stick whose base comes to the finger, and follows it when that goes farther than the knob can. Places are in units
// of the interface.
struct FloatingStick {
    engine::Vector2 finger{0}, base{0};

    void Take(engine::Vector2 place) { finger = base = place; }
    // Where the finger is from the base, before that follows.
    engine::Vector2 Move(engine::Vector2 by, float reach);
    // The knob's way from its rest.
    static engine::Vector2 Knob(engine::Vector2 offset, float reach);
};

}
