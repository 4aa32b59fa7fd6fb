/*
 * Turns the engine's life-cycle calls into a panel's own hooks and ties event handlers and music
 * to them. Started runs OnStart, then OnRegisterUIEvent, and only then marks the panel as started;
 * Enabled and Disabled do nothing before that. Handlers of the UIEvent_Always kind stay until
 * Destroyed, the others are switched by Enabled and Disabled.
 */
#include "client/ui/framework/panels/UIPanelBase.h"

#include "client/core/base/OmbrinGame.h"
#include "client/world/scene/SceneMusic.h"

namespace Ombrin::Common {

using ClientEvent::ClientEventManager;

void UIPanelBase::Switch(const Handlers& handlers, bool isOn) {
    // The loop runs over a copy, so a change to the member's map in the meantime cannot upset it.
    for (const auto& [eventID, handler] : Handlers(handlers)) {
        if (isOn)
            ClientEventManager::GetInstance().RegisterEvent(eventID, handler);
        else
            ClientEventManager::GetInstance().UnRegisterEvent(eventID, handler);
    }
}

void UIPanelBase::RegisterUIEvent(EUIEventType eventType, std::int32_t eventID, EventDelegate fun) {
    Handlers& handlers = eventType == EUIEventType::UIEvent_Always ? m_alwaysUIEventList : m_showUIEventList;
    if (fun && handlers.emplace(eventID, fun).second)
        ClientEventManager::GetInstance().RegisterEvent(eventID, std::move(fun));
}

bool UIPanelBase::IsInited() const {
    // Without an animator or a controller there is no opening to wait for. At a normalizedTime of
    // 0.4 the panel is still opening, from 1 on it is ready.
    const bool isOpening = m_animator && m_animator->Controller() && m_animator->CurrentState().normalizedTime < 1;
    return m_isInited && !isOpening;
}

void UIPanelBase::Created() {
    m_animator = GetObject().GetComponentInChildren<engine::Animator>(engine::Search::WithInactive);
}

void UIPanelBase::Started() {
    OnStart();
    OnRegisterUIEvent();
    m_isInited = true;
    // An Enabled that came before this point returned at once, so it is made up for here.
    if (IsWorking())
        Enabled();
}

void UIPanelBase::Enabled() {
    if (!m_isInited)
        return;
    Switch(m_showUIEventList, true);
    OnShow();
    if (m_BgMusicID != 0)
        SceneMusic::Change(m_BgMusicID);
}

void UIPanelBase::Disabled() {
    if (!m_isInited || !OmbrinGame::is_playing)
        return;
    Switch(m_showUIEventList, false);
    OnClose();
    if (m_BgMusicID != 0)
        SceneMusic::Play();
}

void UIPanelBase::Destroyed() {
    if (!OmbrinGame::is_playing)
        return;
    StopTasks();
    Switch(std::exchange(m_alwaysUIEventList, {}), false);
    Switch(std::exchange(m_showUIEventList, {}), false);
    OnRemove();
}

}
