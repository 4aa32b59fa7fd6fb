/*
 * Connects scripts to drag items: the callbacks for the start, the movement and the end of a drag,
 * and a switch for passing drags on to a scroll view. The item and the rectangle that its places
 * are measured in may belong to different panels or parts, so each has an owner looked up for
 * itself.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/framework/widgets/drag/UIDragComponent.h"

namespace Ombrin {

using engine::Object;
using engine::RectTransform;
using engine::Ref;
using engine::Vector3;
using Voltis::PanelWidgets;

namespace {

using Began = engine::Delegate<void()>;
using Dragged = UIDragItem::Callback;

constexpr auto InitDragItem = [](UIDragItem& item, Began began, Dragged dragged, Dragged ended) {
    item.Init(std::move(began), std::move(dragged), std::move(ended));
};

// A part below 0 stands for the panel itself.
Ref<PanelWidgets> FindOwner(int panel, int part) {
    // With part -1 the panel itself is the owner; part 0 is already looked up as a part.
    return part < 0 ? detail::FindPanel(panel) : detail::FindPart(panel, part);
}

// Tells places on the screen as places in a rectangle, where there is one.
Dragged InSpaceOf(const Ref<RectTransform>& rect, const Dragged& dragged) {
    // Both are captured by value, because the callback is kept by the item after this call has
    // ended.
    return Dragged([rect, dragged](float x, float y) {
        // The camera is checked on each call, not at set-up. Without a rectangle or a camera the
        // script gets the screen coordinates unchanged.
        if (!rect || !RivexCamera::uiCamera)
            return dragged(x, y);
        const Vector3 point = rect->ToLocal(RivexCamera::uiCamera->ScreenToWorld({x, y, 0}));
        dragged(point.x, point.y);
    });
}

void InitDragItemIn(int panelId, int part, int itemId, int rootPanel, int rootPart, int rootId, Began began,
                    const Dragged& dragged, const Dragged& ended) {
    const Ref<PanelWidgets> owner = FindOwner(panelId, part), rootOwner = FindOwner(rootPanel, rootPart);
    const auto item = owner ? owner->widgets.Get<UIDragItem>(itemId) : Ref<UIDragItem>();
    const auto root = rootOwner ? rootOwner->widgets.Get<RectTransform>(rootId) : Ref<RectTransform>();
    // A missing root doesn't stop the set-up. The start callback carries no place, so it needs no
    // conversion.
    if (item)
        item->Init(std::move(began), InSpaceOf(root, dragged), InSpaceOf(root, ended));
}

void SetDragScroll(int panelId, int part, int objectId, LuaSwitch enabled) {
    const Ref<PanelWidgets> owner = FindOwner(panelId, part);
    const auto object = owner ? owner->widgets.Get<Object>(objectId) : Ref<Object>();
    // A missing owner, object or component ends the chain quietly.
    if (const auto forwarder = object ? object->GetComponent<UIDragScrollRect>() : Ref<UIDragScrollRect>())
        forwarder->SetEnabled(enabled);
}

}

PanelRows DragFunctions() {
    return {
        {"InitUIDragItem", InitDragItem},
        {"InitUIDragItemInverse", &InitDragItemIn},
        {"SetUIDragScrollRectEnabled", &SetDragScroll},
    };
}

}
