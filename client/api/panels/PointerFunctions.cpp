/*
 * Connects touches on a panel's objects to script functions. Most rules fetch the object's
 * EventTriggerListener and add a handler to one of its events; held buttons and PastEvent have
 * events of their own. OnRegisterEvent reaches the listener's events by number, through two tables
 * whose order is part of what scripts depend on.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/events/PastEvent.h"
#include "client/ui/framework/widgets/buttons/PressWidgets.h"

namespace Ombrin {

using engine::Object;
using Listener = Ombrin::EventTriggerListener;

namespace {

using Handler = engine::Event<>::Handler;

// Without a function nothing changes: an object that hears of touches takes them from what lies around it.
template <class Hearer, engine::Event<> Hearer::*event>
constexpr auto Hear = [](Object& object, Handler heard) {
    // The check has to come before Get, so that a call without a function does not touch the
    // object.
    if (heard)
        (Hearer::Get(object).*event).Add(std::move(heard));
};

constexpr auto OnDoubleClick = [](Object& object, LuaSwitch clickExclusion, Handler clicked) {
    if (!clicked)
        return;
    // Without a function this is not reached, so the click exclusion stays unchanged as well.
    Listener::Get(object).onDoubleClick.Add(std::move(clicked));
    Listener::Get(object).EnableClickExclusion(clickExclusion);
};

// Of a button that is held. Another object has no such event.
template <engine::Event<> RivexRepeatButton::*event>
constexpr auto HearHeld = [](Object& object, Handler heard) {
    // The button is only looked for, never added.
    if (const auto button = object.GetComponent<RivexRepeatButton>())
        ((*button).*event).Add(std::move(heard));
};

// What happens to an object, by the numbers that scripts have for it. The first ones take any number of functions, the
// others keep the last.
constexpr engine::Event<> Listener::*ManyHear[] = {
    &Listener::onClick, &Listener::onDoubleClick, &Listener::onDown,      &Listener::onEnter,
    &Listener::onExit,  &Listener::onUp,          &Listener::onLongPress,
};
// BeginDrag must stay one above the size of ManyHear, as it is the number of the first slot in
// OneHears. Adding an event to the first table shifts both constants.
constexpr int BeginDrag = 8, Drag = 9;
// The slots stand for events 8 to 15. The null one is 9, Drag, whose delegate has another type
// because it also carries the movement.
constexpr Listener::VoidDelegate Listener::*OneHears[] = {
    &Listener::onBeginDrag, nullptr,
    &Listener::onDrop,      &Listener::onEndDrag,
    &Listener::onSelect,    &Listener::onUpdateSelect,
    &Listener::onDeselect,  &Listener::onCancel,
};

constexpr auto OnRegisterEvent = [](Object& object, int eventType, const LuaFunction& heard) {
    if (!heard || eventType < 1)
        return;
    Listener& listener = Listener::Get(object);
    // Scripts count from 1 and the tables from 0. Event 3 has index 2, onDown; event 10 has index
    // 9, and 9 - 7 = 2 is onDrop in OneHears. Event 16 would be slot 8, past the end, and is
    // ignored.
    const auto index = static_cast<std::size_t>(eventType - 1);
    if (index < std::size(ManyHear))
        (listener.*ManyHear[index]).Add(Handler([heard] { heard.Notify(); }));
    else if (eventType == Drag)
        listener.onDrag =
            Listener::VectorDelegate([heard](Object& dragged, engine::Vector2 delta) { heard.Notify(dragged, delta); });
    else if (index - std::size(ManyHear) < std::size(OneHears))
        listener.*OneHears[eventType - BeginDrag] =
            Listener::VoidDelegate([heard](Object& touched) { heard.Notify(touched); });
};

}

// SetDoubleClickInterval writes a static member, so it holds for all listeners and takes no panel
// or object.
PanelRows PointerFunctions() {
    return {
        {"SetEventListener", Hear<Listener, &Listener::onClick>},
        {"SetDoubleClickEventListener", OnDoubleClick},
        {"SetLongPressEventListener", Hear<Listener, &Listener::onLongPress>},
        {"SetPastEventListener", Hear<PastEvent, &PastEvent::onClick>},
        {"SetOnPressEventListener", HearHeld<&RivexRepeatButton::onPress>},
        {"SetOnReleaseEventListener", HearHeld<&RivexRepeatButton::onRelease>},
        {"SetEventListenerLock", [](Object& object, bool isLocked) { Listener::Get(object).SetLockClick(isLocked); }},
        {"SetEventListenerClickExclusion",
         [](Object& object, LuaSwitch exclusion) { Listener::Get(object).EnableClickExclusion(exclusion); }},
        {"OnRegisterEvent", OnRegisterEvent},
        {"SetDoubleClickInterval", [](float seconds) { Listener::s_DoubleClickInterval = seconds; }},
    };
}

}
