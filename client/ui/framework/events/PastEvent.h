#pragma once

#include "engine/ui/EventTrigger.h"

namespace Ombrin {

// Hears of a click without keeping it: the widget that lies below gets it too.
class PastEvent : public engine::EventTrigger {
public:
    engine::Event<> onClick;

    static PastEvent& Get(engine::Object& go) { return *go.GetOrAddComponent<PastEvent>(); }

    void OnPointerClick(engine::PointerEvent& event) override;

    // Runs one kind of handler of the next widget under the pointer that has not had this click yet:
    //
    //     PassEvent<&engine::SubmitHandler::OnSubmit>(event);
    template <auto Method>
    void PassEvent(engine::PointerEvent& event) {
        engine::Execute<Method>(FindNext(event), event);
    }

private:
    engine::Ref<engine::Object> FindNext(const engine::PointerEvent& event) const;

    // Those that the running click has reached: widgets of two trees may lie in turn on one another.
    static inline std::vector<engine::Ref<engine::Object>> s_reached;
};

// Hands the clicks and drags of its object to another one.
class EventForward : public engine::Component,
                     public engine::PointerClickHandler,
                     public engine::BeginDragHandler,
                     public engine::DragHandler {
public:
    engine::Ref<engine::Object> Target;
    // After the target has made use of an event.
    engine::Delegate<void()> SuccessAction;

    void OnPointerClick(engine::PointerEvent& event) override;
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;

private:
    template <auto Method>
    void Forward(engine::PointerEvent& event);
};

}
