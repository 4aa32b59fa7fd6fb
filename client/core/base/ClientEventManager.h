#pragma once

#include "client/core/base/ClientEventID.h"
#include "client/core/base/VessorSingleton.h"
#include "engine/life/Delegate.h"
#include "engine/life/Value.h"

namespace Ombrin::Common::ClientEvent {

// What the handlers of an event receive. Good for the time of the call.
class ClientEvent {
public:
    ClientEvent(std::int32_t eventID, float timeLock, engine::ValueList arguments)
        : m_eventID(eventID), m_timeLock(timeLock), m_eventParams(std::move(arguments)) {}

    std::int32_t eventID() const { return m_eventID; }
    // T's empty value when there is no such argument or it is of another kind. Numbers turn into one another: those of
    // scripts do not say which kind they are.
    template <class T>
    T GetParameter(int index) const {
        const auto place = static_cast<std::size_t>(index);
        return place < m_eventParams.size() ? m_eventParams[place].To<T>() : T();
    }
    // For whom an empty text says something else than none.
    const std::string* GetText(int index) const {
        const auto place = static_cast<std::size_t>(index);
        return place < m_eventParams.size() ? std::get_if<std::string>(&m_eventParams[place].Get()) : nullptr;
    }

private:
    friend class ClientEventManager;

    std::int32_t m_eventID;
    // Seconds still to wait.
    float m_timeLock;
    engine::ValueList m_eventParams;
};

using EventDelegate = engine::Delegate<void(const ClientEvent&)>;

// The bus on which native subsystems tell each other what happened. Scripts have one of their own.
class ClientEventManager : public VessorSingleton<ClientEventManager> {
public:
    // A handler that is there already is not added again.
    void RegisterEvent(std::int32_t eventID, EventDelegate handler);
    void UnRegisterEvent(std::int32_t eventID, const EventDelegate& handler);

    // The handlers have heard of it when this returns.
    static void Raise(std::int32_t eventID, engine::ValueList arguments = {});
    // They hear of it in the first Update after these seconds.
    static void RaiseLater(std::int32_t eventID, engine::ValueList arguments, float seconds = 0);
    // The same, but between two Updates only the first of an id counts.
    static void RaiseOnceLater(std::int32_t eventID, float seconds = 0);
    // On the bus of the scripts.
    static void RaiseInLua(std::int32_t eventID, const engine::ValueList& arguments = {});
    static void RaiseInLuaLater(std::int32_t eventID, const engine::ValueList& arguments = {});

    // The game root's main loop calls it once a frame. Events that are pushed meanwhile are reached too.
    void Update(float frameTime);

private:
    struct HandlerList {
        std::vector<EventDelegate> handlers;
        // Deliveries under way. Until they are over, removed handlers stay as blanks, so that nobody is skipped.
        int deliveries = 0;

        // Takes out the blanks, and handlers whose target has died.
        void Sweep();
    };

    void Deliver(const ClientEvent& event);

    std::unordered_map<std::int32_t, HandlerList> m_eventDelegateLists;
    std::vector<ClientEvent> m_processEventList;
    std::set<std::int32_t> m_curFrameCacheIDs;
};

}
