#include "client/core/base/ClientEventManager.h"

#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/base/Log.h"

namespace Ombrin::Common::ClientEvent {

void ClientEventManager::RegisterEvent(std::int32_t eventID, EventDelegate handler) {
    HandlerList& list = m_eventDelegateLists[eventID];
    list.Sweep();
    if (handler && std::ranges::find(list.handlers, handler) == list.handlers.end())
        list.handlers.push_back(std::move(handler));
}

void ClientEventManager::HandlerList::Sweep() {
    if (deliveries == 0)
        std::erase_if(handlers, [](const EventDelegate& handler) { return !handler; });
}

void ClientEventManager::UnRegisterEvent(std::int32_t eventID, const EventDelegate& handler) {
    HandlerList& list = m_eventDelegateLists[eventID];
    const auto found = std::ranges::find(list.handlers, handler);
    if (found == list.handlers.end())
        return;
    *found = nullptr;
    list.Sweep();
}

void ClientEventManager::Raise(std::int32_t eventID, engine::ValueList arguments) {
    GetInstance().Deliver(ClientEvent(eventID, 0, std::move(arguments)));
}

void ClientEventManager::RaiseLater(std::int32_t eventID, engine::ValueList arguments, float seconds) {
    GetInstance().m_processEventList.emplace_back(eventID, seconds, std::move(arguments));
}

void ClientEventManager::RaiseOnceLater(std::int32_t eventID, float seconds) {
    if (GetInstance().m_curFrameCacheIDs.insert(eventID).second)
        RaiseLater(eventID, {}, seconds);
}

void ClientEventManager::RaiseInLua(std::int32_t eventID, const engine::ValueList& arguments) {
    CallLuaMethodManager::PushClientEvent(eventID, true, 0, arguments);
}

void ClientEventManager::RaiseInLuaLater(std::int32_t eventID, const engine::ValueList& arguments) {
    CallLuaMethodManager::PushClientEvent(eventID, false, 0, arguments);
}

void ClientEventManager::Update(float frameTime) {
    m_curFrameCacheIDs.clear();
    std::size_t waiting = 0;
    for (std::size_t i = 0; i < m_processEventList.size(); ++i) {
        // Handlers may push, which moves the list.
        ClientEvent event = std::move(m_processEventList[i]);
        event.m_timeLock -= frameTime;
        if (event.m_timeLock > 0)
            m_processEventList[waiting++] = std::move(event);
        else
            Deliver(event);
    }
    m_processEventList.erase(m_processEventList.begin() + static_cast<std::ptrdiff_t>(waiting),
                             m_processEventList.end());
}

void ClientEventManager::Deliver(const ClientEvent& event) {
    HandlerList& list = m_eventDelegateLists[event.eventID()];
    ++list.deliveries;
    for (std::size_t i = 0; i < list.handlers.size(); ++i) {
        const EventDelegate handler = list.handlers[i];
        try {
            handler(event);
        } catch (...) {
            const engine::Mortal* const target = handler.Target();
            engine::LogError("{0} ---- {1} ---- {2} ---- {3}", event.eventID(),
                             target ? target->Describe() : std::string("null"), handler.Name(),
                             engine::CurrentErrorText());
        }
    }
    --list.deliveries;
    list.Sweep();
}

}
