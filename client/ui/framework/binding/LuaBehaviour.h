#pragma once

#include "client/core/framework/Facade.h"
#include "client/lua/binding/LuaFunction.h"
#include "client/ui/framework/binding/WidgetRegistry.h"
#include "engine/life/Event.h"

namespace engine {
class TweenAnimation;
}

namespace Voltis {

// What a script reaches of a panel or of a part of one: its widgets by their ids, and the functions that it gave them.
class PanelWidgets : public Core::View {
public:
    Ombrin::WidgetRegistry widgets;

    // The id that scripts have for this; -1 for none.
    int PanelId() const { return m_panelIndex; }

    // Calls the function with what is given here and what the event of a widget brings, until Forget. A widget has one
    // such function: throws when it has one already. Without an id or a function nothing happens.
    template <class... Args, class... Given>
    void Listen(engine::Mortal& widget, engine::Event<Args...>& event, const Ombrin::LuaFunction& function,
                const Given&... given) {
        if (PanelId() < 0 || !function)
            return;
        PlaceFor(widget) = event.Subscribe(typename engine::Event<Args...>::Handler(
            [function, given...](Args... args) { function.Notify(given..., args...); }));
    }
    void Forget(engine::Mortal& widget) { m_functions.erase(widget); }

protected:
    int m_panelIndex = -1;

    // The script has ended: lets go of its functions and widgets.
    void ClearWidgets();

private:
    engine::Subscription& PlaceFor(engine::Mortal& widget);

    std::map<engine::Ref<engine::Mortal>, engine::Subscription> m_functions;
};

// Tells a script of the life of its panel. The script is the module that is called like the panel, and has functions
// OnStart, with the panel's id, OnShow and OnClose, in turn, and at last OnRemove. Content can bind buttons to OnClick
// and OnClickEvent, which tell it, too.
class LuaBehaviour : public PanelWidgets {
public:
    // Starts the script now; otherwise that is done in the panel's first frame.
    void OnInit();
    // The panel is going. Its script is told once.
    void OnClear();
    // Whether the next showing or closing is one that the panel's owner asked for, and not that of something around it.
    bool normalActive = true;

    // Another panel takes its place and may bring it back: the script keeps what it needs for that.
    void AddBackspaceParams();

    void OnClick();
    // With the object at a place in the panel.
    void OnClickEvent(const std::string& place);
    static void Fields(engine::FieldList& fields);

    void Created() override;
    void Started() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

private:
    template <class... Args>
    void Tell(const char* function, const Args&... args);
    void Register();
    void Show();

    // What showing it may play: not what lies on pages that were hidden when its script got the id.
    std::vector<engine::Ref<engine::TweenAnimation>> m_tweens;
    bool m_inited = false;
    bool m_isShown = false;
    bool m_cleared = false;
};

// A part of a panel that has widget ids of its own: a row of a list, a copy of a template.
class ControlLuaBehaviour : public PanelWidgets {
public:
    // The ids of the panel around it and of this part.
    void Init(int panelId, int id) {
        m_parentIndex = panelId;
        m_panelIndex = id;
    }
    int ParentId() const { return m_parentIndex; }

    void Destroyed() override { ClearWidgets(); }

private:
    int m_parentIndex = -1;
};

}
