#pragma once

#include "engine/base/Setting.h"
#include "engine/ui/EventTrigger.h"

namespace Ombrin {

// What a finger means by what it does on an object: clicks, double clicks, long presses and drags.
class EventTriggerListener : public engine::EventTrigger {
public:
    using VoidDelegate = engine::Delegate<void(engine::Object& go)>;
    using VectorDelegate = engine::Delegate<void(engine::Object& go, engine::Vector2 delta)>;
    using DragDelegate = engine::Delegate<void(engine::PointerEvent& event)>;

    // Seconds within which a second click makes a double click.
    static inline engine::Setting<float> s_DoubleClickInterval{0.25f};

    // The object's own; added when it has none.
    static EventTriggerListener& Get(engine::Object& go);

    // For as many as want to hear.
    engine::Event<> onClick, onDoubleClick, onLongPress, onDown, onUp, onEnter, onExit;

    // For one each.
    VoidDelegate onBeginDrag, onEndDrag, onDrop, onSelect, onUpdateSelect, onDeselect, onCancel;
    // The movement since the last step, and where the press was.
    VectorDelegate onDrag, onBeginDrag_Pos;
    DragDelegate onBeginDrag1, onDrag1, onEndDrag1;
    // For the guide, which waits for the player to do what it shows.
    VoidDelegate onGuideClick, onGuideDoubleClick, onGuideDragClick, onGuidePressClick;

    // Whether the click that ends a drag is dropped.
    void SetLockClick(bool lockClick) { m_isLockClick = lockClick; }
    // Whether a double click takes the place of its clicks; a single one then waits until there can be no second.
    void EnableClickExclusion(bool enableClickExclusion) { m_enableClickExclusion = enableClickExclusion; }
    // Begins or ends the wait for a long press, as if the finger had just come down.
    void LongPress(bool start);

    void OnPointerEnter(engine::PointerEvent&) override { onEnter.Raise(); }
    void OnPointerExit(engine::PointerEvent&) override { onExit.Raise(); }
    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnPointerClick(engine::PointerEvent& event) override;
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;
    void OnDrop(engine::PointerEvent&) override { onDrop(GetObject()); }
    void OnSelect(engine::PointerEvent&) override { onSelect(GetObject()); }
    void OnUpdateSelected(engine::PointerEvent&) override { onUpdateSelect(GetObject()); }
    void OnDeselect(engine::PointerEvent&) override { onDeselect(GetObject()); }
    void OnCancel(engine::PointerEvent&) override { onCancel(GetObject()); }

    void EachFrame() override;
    void Disabled() override;

private:
    void Click();
    void DoubleClick();

    bool m_isLockClick = false;
    bool m_enableClickExclusion = false;

    bool m_isDragging = false;
    // The press may still become a long one, or has become one.
    bool m_checkLongPress = false;
    bool m_isLongPress = false;
    double m_staPressedTime = 0;
    // A single click waits for a second one.
    bool m_checkClickEvent = false;
    double m_lastClickTime = -1;
};

}
