/*
 * Lets scripts look up widgets of different kinds by a kind code and a place, and then work on
 * them by code and id. Register finds a widget below a root object and stores it in the panel's
 * widgets; the id it returns is what the later calls send back along with the same code. Looking
 * up comes first, since an id that leads to no widget makes the other calls do nothing. AddPart is
 * the step for objects that become parts with a script behaviour of their own.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Slider.h"

namespace Ombrin {

using engine::Mortal;
using engine::Object;
using engine::Ref;
using Voltis::PanelWidgets;

namespace {

// What scripts mean by a code; none for one that means nothing to them.
const WidgetKind* FindKind(int code) {
    // A kind without a find function counts as unknown too, so callers may call find on whatever
    // comes back non-null.
    const WidgetKind* const kind = WidgetKind::Of(code);
    return kind && kind->find ? kind : nullptr;
}
Ref<Mortal> FindWidget(const PanelWidgets& panel, int id, int code) {
    return FindKind(code) ? panel.widgets.Get(code, id) : Ref<Mortal>();
}

// Gives the widget at a place below an object its id.
LuaId Register(PanelWidgets& panel, Object& root, int code, std::string_view place) {
    const WidgetKind* const kind = FindKind(code);
    const Ref<Mortal> widget = kind ? kind->find(root, place) : Ref<Mortal>();
    if (!widget)
        return {};
    // A behaviour is not merely stored: AddPart must also tell it its panel and its id.
    if (code == WidgetCode<Voltis::ControlLuaBehaviour>)
        return AddPart(panel, *ObjectOf(widget.Get()));
    return {panel.widgets.Add(code, widget)};
}

// The object of a widget that is of this very kind.
Object* FindObject(PanelWidgets& panel, int id, int code) {
    const Ref<Mortal> widget = FindWidget(panel, id, code);
    // Of(code) can be dereferenced here because FindWidget gives a widget only when FindKind knew
    // the code.
    return widget && WidgetKind::Of(code)->isOne(*widget) ? ObjectOf(widget.Get()) : nullptr;
}

constexpr auto SetActive = [](PanelWidgets& panel, int id, int code, LuaSwitch active) {
    if (Object* const object = FindObject(panel, id, code))
        object->SetActive(active);
};

constexpr auto ActiveSelf = [](PanelWidgets& panel, int id, int code) -> LuaSwitch {
    const Object* const object = FindObject(panel, id, code);
    // A missing widget reads as inactive, so a script can't tell the two cases apart by this
    // answer.
    return object && object->IsActive();
};

constexpr auto SetEnabled = [](PanelWidgets& panel, int id, int code, LuaSwitch enabled) {
    const auto widget = FindWidget(panel, id, code).As<engine::Component>();
    // A place has no switch.
    if (widget && !widget.As<engine::Transform>())
        widget->SetEnabled(enabled);
};

constexpr auto DestroyGameObject = [](PanelWidgets& panel, std::string_view place) {
    if (const auto found = ObjectCommonUtils::GetTransChild(panel.GetTransform(), place))
        found->GetObject().Destroy();
};

constexpr auto OnChangeValue = [](PanelWidgets& panel, int id, int code, const LuaFunction& changed) {
    // The listener is chosen by the widget's real type, not by the code; a widget that is none of
    // the three is left without one.
    const Ref<Mortal> widget = panel.widgets.Get(code, id);
    if (const auto toggle = widget.As<engine::Toggle>())
        panel.Listen(*toggle, toggle->changed, changed);
    else if (const auto slider = widget.As<engine::Slider>())
        panel.Listen(*slider, slider->changed, changed);
    else if (const auto dropdown = widget.As<engine::Dropdown>())
        panel.Listen(*dropdown, dropdown->changed, changed);
};

constexpr auto OnChangeRemove = [](PanelWidgets& panel, int id, int code) {
    constexpr int changing[] = {WidgetCode<engine::Toggle>, WidgetCode<engine::Slider>, WidgetCode<engine::Dropdown>};
    const Ref<Mortal> widget = panel.widgets.Get(code, id);
    // Here the code decides. Button clicks go through the same Listen and Forget, so a button's
    // code must not get as far as Forget.
    if (widget && std::ranges::find(changing, code) != std::end(changing))
        panel.Forget(*widget);
};

}

LuaId AddPart(PanelWidgets& panel, Object& object) {
    const auto part = object.GetOrAddComponent<Voltis::ControlLuaBehaviour>();
    // The id has to exist before Init, which hands it to the behaviour. An object that already has
    // the behaviour keeps it and is initialised again.
    const LuaId id{panel.widgets.Add(part)};
    part->Init(panel.PanelId(), id.value);
    return id;
}

PanelRows AnyWidgetFunctions() {
    // The first two rows differ only in the root they search from; either way the id belongs to
    // the panel's widgets.
    return {
        {"GetPanelComponent", [](PanelWidgets& panel, int code,
                                 std::string_view place) { return Register(panel, panel.GetObject(), code, place); }},
        {"GetChildComponent", [](PanelWidgets& panel, Object& parent, int code,
                                 std::string_view place) { return Register(panel, parent, code, place); }},
        {"SetActive", SetActive},
        {"ActiveSelf", ActiveSelf},
        {"SetEnabled", SetEnabled},
        {"DestroyGameObject", DestroyGameObject},
        {"OnChangeValue", OfPanel(OnChangeValue)},
        {"OnChangeRemove", OfPanel(OnChangeRemove)},
    };
}

}
