#pragma once

#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/panels/UIPanelBase.h"

namespace Ombrin {

// What scripts can ask the parts of the HUD for, by their names: to go out of sight and to come back.
struct IHudPanelStateChange {
    virtual ~IHudPanelStateChange() = default;
    virtual void ChangeHudState(const std::string& /*activeName*/, bool /*show*/) {}
};

// A part of the HUD. What happens to its children, and to the game while it is shown, stands in tables; a row whose
// child is missing is skipped.
class HudPanel : public Common::UIPanelBase, public IHudPanelStateChange {
protected:
    template <class Panel>
    struct Touch {
        const char* path;
        engine::Event<> EventTriggerListener::*happened;
        void (Panel::*handler)();
    };
    template <class Panel>
    void BindTouches(std::initializer_list<Touch<Panel>> rows) {
        for (const Touch<Panel>& row : rows) {
            if (const auto child = Child(row.path))
                (EventTriggerListener::Get(*child).*row.happened).Add(Handler(row.handler));
        }
    }

    template <class Panel>
    struct GameEvent {
        std::int32_t id;
        void (Panel::*handler)();
    };
    template <class Panel>
    void RegisterEvents(std::initializer_list<GameEvent<Panel>> rows) {
        for (const GameEvent<Panel>& row : rows)
            RegisterUIEvent(EUIEventType::UIEvent_Show, row.id,
                            engine::Bind(this, [handle = Handler(row.handler)](const auto&) { handle(); }));
    }

    engine::Ref<engine::Object> Child(std::string_view path) const {
        return ObjectCommonUtils::GetChild(GetObject(), path);
    }
    template <class T>
    engine::Ref<T> Child(std::string_view path) const {
        return ObjectCommonUtils::GetChildComponent<T>(GetObject(), path);
    }

private:
    template <class Panel>
    engine::Delegate<void()> Handler(void (Panel::*handler)()) {
        auto* const panel = static_cast<Panel*>(this);
        return engine::Bind(this, [panel, handler] { (panel->*handler)(); });
    }
};

}
