/*
 * Wraps menu objects so that code can reach their parts without searching again. Constructors run
 * from UIObject down to the special items, each looking up further children by name, so a renamed
 * child is simply not bound. Pointer events reach the callbacks through a UIItemCallback on the
 * object itself.
 */
#include "client/arena/ui/ItemWidgets.h"

namespace Vortak_UI {

using engine::Image;
using engine::Object;
using engine::Ref;
using engine::Text;
using engine::Transform;

UIObject::UIObject(const Ref<Object>& root)
    : rootObj(root), imgRoot(root->GetComponent<Image>()), imgIcon(Find<Image>("Image")), label(Find<Text>("Text")) {}

void UIObject::SetCallback(UIItemCallback::Callback enter, UIItemCallback::Callback exit,
                           UIItemCallback::CallbackInputDependent down,
                           UIItemCallback::CallbackInputDependent up) const {
    // Adds a relay instead of looking for an existing one, so call this once per item.
    const Ref<UIItemCallback> relay = rootObj->AddComponent<UIItemCallback>();
    relay->enterCB = std::move(enter);
    relay->exitCB = std::move(exit);
    relay->downCB = std::move(down);
    relay->upCB = std::move(up);
}

UIButton::UIButton(const Ref<Object>& root)
    : UIObject(root), labelAlt(Find<Text>("TextAlt")), labelAlt2(Find<Text>("TextAlt2")),
      button(root->GetComponent<engine::Button>()), imgHoverHighlight(Find<Image>("HoverHighlight")),
      imgDisHighlight(Find<Image>("DisableHighlight")), imgHighlight(Find<Image>("Highlight")) {}

void UIButton::SetActive(bool isActive) const {
    // A highlight left on when the item was hidden must not show as it returns.
    for (const Ref<Image>& highlight : {imgHoverHighlight, imgDisHighlight}) {
        if (highlight && isActive)
            highlight->GetObject().SetActive(false);
    }
    rootObj->SetActive(isActive);
}

UISelectItem::UISelectItem(const Ref<Object>& root) : UIButton(root), selectHighlight(Find<Transform>("ImageSelect")) {
    // Takes the place of the root's button, which UIButton has bound; without such a child that
    // one stays.
    if (const Ref<engine::Button> part = Find<engine::Button>("ButtonSelect"))
        button = part;
}

UIPerkItem::UIPerkItem(const Ref<Object>& root)
    : UIButton(root), selectHighlight(Find<Transform>("SelectHighlight")),
      purchasedHighlight(Find<Transform>("PurchasedHighlight")),
      unavailableHighlight(Find<Transform>("UnavailableHighlight")), connector(Find<Transform>("Connector")),
      connectorBG(Find<Transform>("ConnectorBG")) {
    if (selectHighlight)
        selectHighlight->GetObject().SetActive(false);
    if (!connector || !connectorBG)
        return;
    // The connector goes below its background first, so that moving the background out beside the
    // item takes both along. They were looked up before, while still below the root.
    connector->SetParent(connectorBG.Get());
    connectorBG->SetParent(root->GetTransform().Parent());
    connector->GetObject().SetActive(false);
}

}
