#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// Items of menus. Each binds the parts of an object by the names of its children; what is missing stays empty.
namespace Vortak_UI {

// Tells others of the pointer over its object.
class UIItemCallback final : public engine::Component,
                             public engine::PointerEnterHandler,
                             public engine::PointerExitHandler,
                             public engine::PointerDownHandler,
                             public engine::PointerUpHandler {
public:
    using Callback = engine::Delegate<void(engine::Object&)>;
    // With the pointer's number.
    using CallbackInputDependent = engine::Delegate<void(engine::Object&, int)>;

    Callback enterCB, exitCB;
    CallbackInputDependent downCB, upCB;

    void OnPointerEnter(engine::PointerEvent&) override { enterCB(GetObject()); }
    void OnPointerExit(engine::PointerEvent&) override { exitCB(GetObject()); }
    void OnPointerDown(engine::PointerEvent& event) override { downCB(GetObject(), event.pointer); }
    void OnPointerUp(engine::PointerEvent& event) override { upCB(GetObject(), event.pointer); }
};

class UIObject {
public:
    engine::Ref<engine::Object> rootObj;
    engine::Ref<engine::Image> imgRoot, imgIcon;
    engine::Ref<engine::Text> label;

    explicit UIObject(const engine::Ref<engine::Object>& root);
    void SetCallback(UIItemCallback::Callback enter, UIItemCallback::Callback exit,
                     UIItemCallback::CallbackInputDependent down, UIItemCallback::CallbackInputDependent up) const;

protected:
    template <class T>
    engine::Ref<T> Find(std::string_view name) const {
        const engine::Ref<engine::Transform> child = rootObj->GetTransform().Find(name);
        return child ? child->GetComponent<T>() : nullptr;
    }
};

class UIButton : public UIObject {
public:
    engine::Ref<engine::Text> labelAlt, labelAlt2;
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Image> imgHoverHighlight, imgDisHighlight, imgHighlight;

    explicit UIButton(const engine::Ref<engine::Object>& root);
    void SetActive(bool isActive) const;
};

// Its button may be a part of it.
class UISelectItem final : public UIButton {
public:
    engine::Ref<engine::Transform> selectHighlight;

    explicit UISelectItem(const engine::Ref<engine::Object>& root);
};

class UIPerkItem final : public UIButton {
public:
    int perkID = -1;
    engine::Ref<engine::Transform> selectHighlight, purchasedHighlight, unavailableHighlight;
    // To the item that it depends on; it lies below all items.
    engine::Ref<engine::Transform> connector, connectorBG;

    explicit UIPerkItem(const engine::Ref<engine::Object>& root);
};

}
