/*
 * Makes the events of one object available to listeners without a new handler type. The event
 * system calls the handler methods, and each raises the entry of m_events that belongs to its
 * kind. Listeners get the sender's own PointerEvent by reference, so what they change in it, such
 * as isUsed, is seen by the sender.
 */
#pragma once

#include "engine/life/Event.h"
#include "engine/ui/PointerEvent.h"

namespace engine {

// The values are indices into m_events, so they have to run from 0 without gaps, and Count has to
// stay last to give the size.
enum class TriggerKind {
    Enter,
    Exit,
    Press,
    Release,
    Click,
    PotentialDrag,
    BeginDrag,
    Drag,
    EndDrag,
    Drop,
    Scroll,
    Select,
    Deselect,
    UpdateSelected,
    Move,
    Submit,
    Cancel,
    Count
};

// Hears of everything that happens to its object and tells whoever listens to that kind. Types that extend it override
// what they want to do themselves.
class EventTrigger : public Component,
                     public PointerEnterHandler,
                     public PointerExitHandler,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public PointerClickHandler,
                     public PotentialDragHandler,
                     public BeginDragHandler,
                     public DragHandler,
                     public EndDragHandler,
                     public DropHandler,
                     public ScrollHandler,
                     public SelectHandler,
                     public DeselectHandler,
                     public UpdateSelectedHandler,
                     public MoveHandler,
                     public SubmitHandler,
                     public CancelHandler {
public:
    // Gives out the event itself, to add listeners to or to raise. Count is no kind and would
    // reach past the end of the array.
    Event<PointerEvent&>& On(TriggerKind kind) { return m_events[static_cast<std::size_t>(kind)]; }

    // An override replaces the call to the listeners; a type that still wants them told has to
    // call the method of this class too.
    void OnPointerEnter(PointerEvent& event) override { On(TriggerKind::Enter).Raise(event); }
    void OnPointerExit(PointerEvent& event) override { On(TriggerKind::Exit).Raise(event); }
    void OnPointerDown(PointerEvent& event) override { On(TriggerKind::Press).Raise(event); }
    // Also comes before the real release, when the drag of another object takes the press away.
    void OnPointerUp(PointerEvent& event) override { On(TriggerKind::Release).Raise(event); }
    // The object counts as a handler of clicks even while nobody listens, so a press on a child
    // can find it as the one to click.
    void OnPointerClick(PointerEvent& event) override { On(TriggerKind::Click).Raise(event); }
    // Comes with the press, before any movement. A listener can clear usesThreshold here to let
    // the drag begin at once.
    void OnPotentialDrag(PointerEvent& event) override { On(TriggerKind::PotentialDrag).Raise(event); }
    void OnBeginDrag(PointerEvent& event) override { On(TriggerKind::BeginDrag).Raise(event); }
    void OnDrag(PointerEvent& event) override { On(TriggerKind::Drag).Raise(event); }
    void OnEndDrag(PointerEvent& event) override { On(TriggerKind::EndDrag).Raise(event); }
    void OnDrop(PointerEvent& event) override { On(TriggerKind::Drop).Raise(event); }
    void OnScroll(PointerEvent& event) override { On(TriggerKind::Scroll).Raise(event); }
    // The event system makes a fresh event for this and for Deselect, so it carries no pointer
    // position or hit.
    void OnSelect(PointerEvent& event) override { On(TriggerKind::Select).Raise(event); }
    void OnDeselect(PointerEvent& event) override { On(TriggerKind::Deselect).Raise(event); }
    // Raised in each step of the event system while the object is selected, not just on a change.
    void OnUpdateSelected(PointerEvent& event) override { On(TriggerKind::UpdateSelected).Raise(event); }
    void OnMove(PointerEvent& event) override { On(TriggerKind::Move).Raise(event); }
    void OnSubmit(PointerEvent& event) override { On(TriggerKind::Submit).Raise(event); }
    void OnCancel(PointerEvent& event) override { On(TriggerKind::Cancel).Raise(event); }

private:
    std::array<Event<PointerEvent&>, static_cast<std::size_t>(TriggerKind::Count)> m_events;
};

}
