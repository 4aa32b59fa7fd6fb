#pragma once

#include "client/lua/binding/LuaModule.h"
#include "client/ui/framework/binding/LuaPanels.h"

namespace Ombrin {

// An id or a place that a script is given; -1 stands for none.
struct LuaId {
    std::int32_t value = -1;
};
template <>
struct LuaType<LuaId> {
    static void Push(lua_State* lua, LuaId id) { LuaPush(lua, id.value); }
};

// A function about something in a panel, which scripts call in two forms: with the panel's id, and with the ids of the
// panel and of a part of it. The first parameters of the rule say what it is about:
//
//     {"SetTextValue", [](engine::Text& text, std::string value) { ... }}
//         a widget, by its id:    SetTextValue(panel, text, value)     SetTextValue(panel, part, text, value)
//     {"GetPanelComponent", [](PanelWidgets& panel, int kind, std::string_view place) { ... }}
//         the panel or part:      GetPanelComponent(panel, kind, place)
//     {"ButtonAddClick", [](PanelWidgets& panel, engine::Button& button, const LuaFunction& clicked) { ... }}
//         both
//     {"SetIcon", [](UIRenderTextureAtlasIcon& icon, std::string_view name, bool isGray) { ... }, {false}}
//         with defaults for the last arguments
//     {"OnChangeRemove", OfPanel([](PanelWidgets& panel, int widget, int kind) { ... })}
//         the first form alone; OfPart for the second
//     {"ShowPanel", [](const std::string& name, LuaSwitch isShown) { ... }}
//         about nothing of the kind: called as it stands
//
// Where the panel, the part or the widget is missing nothing happens, and a question has the default of the rule's
// result as its answer: 0, false, "", nil, or -1 for a LuaId.
struct PanelRow {
    LuaRows forms;

    template <class F>
    PanelRow(const char* name, F rule, const engine::ValueList& defaults = {});
};

// Rows for LuaModule::Add.
struct PanelRows : LuaRows {
    PanelRows(std::initializer_list<PanelRow> rows) {
        for (const PanelRow& row : rows)
            insert(end(), row.forms.begin(), row.forms.end());
    }
};

namespace detail {

using Voltis::PanelWidgets;

inline engine::Ref<PanelWidgets> FindPanel(int panel) {
    return LuaPanels::GetLuaBehaviourByID(panel);
}
inline engine::Ref<PanelWidgets> FindPart(int panel, int part) {
    const engine::Ref<PanelWidgets> found = FindPanel(panel);
    return found ? found->widgets.Get<Voltis::ControlLuaBehaviour>(part) : nullptr;
}

// A rule about a widget as one about its panel and an id.
template <class F, class... Args>
F ByPanel(F rule, std::tuple<PanelWidgets&, Args...>*) {
    return rule;
}
template <class F, class Widget, class... Args>
requires(WidgetCode<Widget> != 0) auto ByPanel(F, std::tuple<Widget&, Args...>*) {
    using R = typename Signature<F>::Result;
    return [](PanelWidgets& panel, int id, Args... args) -> R {
        if (const engine::Ref<Widget> widget = panel.widgets.Get<Widget>(id))
            return F()(*widget, std::forward<Args>(args)...);
        return R();
    };
}
template <class F, class Widget, class... Args>
requires(WidgetCode<Widget> != 0) auto ByPanel(F, std::tuple<PanelWidgets&, Widget&, Args...>*) {
    using R = typename Signature<F>::Result;
    return [](PanelWidgets& panel, int id, Args... args) -> R {
        if (const engine::Ref<Widget> widget = panel.widgets.Get<Widget>(id))
            return F()(panel, *widget, std::forward<Args>(args)...);
        return R();
    };
}

}

template <class F>
concept PanelRule = requires(F rule, typename detail::Signature<F>::Arguments arguments) {
    detail::ByPanel(rule, arguments);
};

template <PanelRule F>
auto OfPanel(F rule) {
    return LuaLookup<&detail::FindPanel>(detail::ByPanel(rule, typename detail::Signature<F>::Arguments()));
}
template <PanelRule F>
auto OfPart(F rule) {
    return LuaLookup<&detail::FindPart>(detail::ByPanel(rule, typename detail::Signature<F>::Arguments()));
}

template <class F>
PanelRow::PanelRow(const char* name, F rule, const engine::ValueList& defaults) {
    if constexpr (PanelRule<F>) {
        forms.emplace_back(name, OfPanel(rule), defaults);
        forms.emplace_back(name, OfPart(rule), defaults);
    } else {
        forms.emplace_back(name, std::move(rule), defaults);
    }
}

}
