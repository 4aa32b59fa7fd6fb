/*
 * Tells scripts what happens to a panel's object: OnStart once, OnShow and OnClose as it comes and
 * goes, OnRemove at the end. Three flags keep these in order, whichever of the engine's calls or
 * OnInit comes first. The widgets' subscriptions live beside them and are dropped when the panel
 * is cleared.
 */
#include "client/ui/framework/binding/LuaBehaviour.h"

#include "client/core/base/OmbrinGame.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/lua/calls/ScriptFunction.h"
#include "client/ui/framework/binding/LuaPanels.h"
#include "engine/motion/TweenAnimation.h"

namespace Voltis {

using Ombrin::OmbrinGame;

// Gives back a new, empty place for the caller to fill. A second request for the same widget
// throws, so that no function silently takes the place of another.
engine::Subscription& PanelWidgets::PlaceFor(engine::Mortal& widget) {
    const auto [place, isNew] = m_functions.try_emplace(widget);
    if (!isNew)
        throw std::runtime_error(widget.Describe() + " has a function already: take that one away first");
    return place->second;
}

void PanelWidgets::ClearWidgets() {
    m_functions.clear();
    widgets.PanelClear();
}

template <class... Args>
void LuaBehaviour::Tell(const char* function, const Args&... args) {
    // Scripts are addressed by the object's name at this moment, so renaming the object changes
    // who is told.
    Ombrin::TellScripts(GetObject().Name().c_str(), function, args...);
}

void LuaBehaviour::Register() {
    m_panelIndex = Ombrin::LuaPanels::AddLuaBehaviour(*this);
    m_tweens = GetObject().GetComponentsInChildren<engine::TweenAnimation>();
}

void LuaBehaviour::OnInit() {
    // The flag is set before the script is told, so a call that comes back from OnStart returns
    // here.
    if (std::exchange(m_inited, true))
        return;
    Register();
    Tell("OnStart", m_panelIndex);
}

void LuaBehaviour::Created() {
    // OnInit may have come earlier and registered already. A second time would add the panel
    // twice.
    if (!m_inited)
        Register();
}

void LuaBehaviour::Started() {
    if (m_inited)
        return;
    OnInit();
    // OnStart may have switched the object off. Then OnShow waits for Enabled, which stays silent
    // until m_inited is set.
    if (IsWorking())
        Show();
}

void LuaBehaviour::Enabled() {
    if (m_inited)
        Show();
}

void LuaBehaviour::Show() {
    if (m_cleared || std::exchange(m_isShown, true))
        return;
    // Good for one showing or closing: whoever wants a normal one has to set it anew each time.
    const bool isNormal = std::exchange(normalActive, false);
    Tell("OnShow", isNormal);
    // OnShow may have closed the panel again, and then no opening movement starts.
    if (!isNormal || !m_isShown)
        return;
    for (const auto& each : m_tweens) {
        if (each && each->id == "open")
            each->Restart();
    }
}

void LuaBehaviour::Disabled() {
    // When the game is not playing, the test stops at once: no script is told, and both flags stay
    // as they are.
    if (OmbrinGame::is_playing && std::exchange(m_isShown, false))
        Tell("OnClose", std::exchange(normalActive, false));
}

void LuaBehaviour::Destroyed() {
    if (OmbrinGame::is_playing)
        OnClear();
}

void LuaBehaviour::OnClear() {
    // Can be called before the object goes and again by Destroyed, but the work is done once.
    // OnRemove is told just to a panel that had its OnStart.
    if (std::exchange(m_cleared, true))
        return;
    if (m_inited)
        Tell("OnRemove");
    // Comes after OnRemove, so the script still finds its widgets there.
    ClearWidgets();
}

void LuaBehaviour::AddBackspaceParams() {
    Tell("AddBackspaceParams");
}

void LuaBehaviour::Fields(engine::FieldList& fields) {
    fields.Operation("OnClick", &LuaBehaviour::OnClick);
    fields.Operation("OnClickEvent", &LuaBehaviour::OnClickEvent);
}

void LuaBehaviour::OnClick() {
    Tell("OnClick");
}

void LuaBehaviour::OnClickEvent(const std::string& place) {
    // Reaches the same script function as OnClick, but with the child at that place as its
    // argument.
    Tell("OnClick", Ombrin::ObjectCommonUtils::GetChild(GetObject(), place));
}

}
