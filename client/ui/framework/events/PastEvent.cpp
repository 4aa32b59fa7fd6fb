/*
 * Lets a click go through a widget to the one below it, and hands clicks and drags of one object
 * to another. For the first, the pointer's hits are searched again for what comes after the widget
 * itself.
 */
#include "client/ui/framework/events/PastEvent.h"

#include "engine/ui/Raycaster.h"

namespace Ombrin {

using namespace engine;

// s_reached works as a stack: if the next widget is a PastEvent too, its own call adds to the list
// and then cuts it back to the length that it found.
void PastEvent::OnPointerClick(PointerEvent& event) {
    const std::size_t before = s_reached.size();
    s_reached.emplace_back(GetObject());
    onClick.Raise();
    PassEvent<&SubmitHandler::OnSubmit>(event);
    PassEvent<&PointerClickHandler::OnPointerClick>(event);
    s_reached.resize(before);
}

Ref<Object> PastEvent::FindNext(const PointerEvent& event) const {
    bool isBelow = false;
    for (const PointerHit& hit : Raycaster::CastAll(event.position)) {
        if (!hit.object)
            continue;
        const Transform& place = hit.object->GetTransform();
        // A hit on this object or on something inside it marks where the search begins; hits
        // before that are skipped.
        if (&place == &GetTransform() || place.IsBelow(GetTransform())) {
            isBelow = true;
            continue;
        }
        if (!isBelow)
            continue;
        if (!hit.isInterface)
            break;
        // If A, B and A again are hit and both pass clicks on, A passes to B, and B skips the
        // second A, which would otherwise send the click round without end.
        const Ref<Object> handler = FindHandler<PointerClickHandler>(hit.object);
        if (std::ranges::find(s_reached, handler) == s_reached.end())
            return handler;
    }
    return {};
}

template <auto Method>
void EventForward::Forward(PointerEvent& event) {
    if (Execute<Method>(Target, event))
        SuccessAction();
}

void EventForward::OnPointerClick(PointerEvent& event) {
    Forward<&PointerClickHandler::OnPointerClick>(event);
}

void EventForward::OnBeginDrag(PointerEvent& event) {
    Forward<&BeginDragHandler::OnBeginDrag>(event);
}

void EventForward::OnDrag(PointerEvent& event) {
    Forward<&DragHandler::OnDrag>(event);
}

}
