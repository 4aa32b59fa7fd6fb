#pragma once

#include "engine/base/Log.h"
#include "engine/life/Delegate.h"

namespace engine {

// Keeps a handler subscribed while it lives.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::function<void()> end) : m_end(std::move(end)) {}
    Subscription(Subscription&& other) noexcept : m_end(std::exchange(other.m_end, nullptr)) {}
    Subscription& operator=(Subscription&& other) noexcept {
        End();
        m_end = std::exchange(other.m_end, nullptr);
        return *this;
    }
    ~Subscription() { End(); }

    void End() {
        if (const auto end = std::exchange(m_end, nullptr))
            end();
    }

private:
    std::function<void()> m_end;
};

// An ordered list of handlers. One that is added twice is called twice; one that fails is logged and the next goes on.
// A delivery finishes with the handlers that it began with, however the list changes meanwhile.
template <class... Args>
class Event {
public:
    using Handler = Delegate<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    void Add(Handler handler) { Writable().push_back(std::move(handler)); }
    [[nodiscard]] Subscription Subscribe(Handler handler) {
        Add(handler);
        return Subscription([list = std::weak_ptr<Shared>(m_shared), handler] {
            if (const auto shared = list.lock())
                Erase(*shared, handler);
        });
    }
    // Takes out the first equal handler.
    void Remove(const Handler& handler) { Erase(*m_shared, handler); }
    void Clear() { Writable().clear(); }
    bool Has(const Handler& handler) const {
        return std::find(m_shared->handlers->begin(), m_shared->handlers->end(), handler) != m_shared->handlers->end();
    }
    bool IsEmpty() const { return m_shared->handlers->empty(); }
    std::size_t Size() const { return m_shared->handlers->size(); }

    void Raise(Args... args) const {
        const auto handlers = m_shared->handlers;
        for (const Handler& handler : *handlers) {
            try {
                handler(args...);
            } catch (...) {
                LogError("{0}: {1}", handler.Name(), CurrentErrorText());
            }
        }
    }

private:
    using List = std::vector<Handler>;
    // A delivery holds the list it walks; a change meanwhile goes to a new one.
    struct Shared {
        std::shared_ptr<List> handlers = std::make_shared<List>();
    };

    static List& Writable(Shared& shared) {
        if (shared.handlers.use_count() > 1)
            shared.handlers = std::make_shared<List>(*shared.handlers);
        return *shared.handlers;
    }
    List& Writable() { return Writable(*m_shared); }
    static void Erase(Shared& shared, const Handler& handler) {
        List& list = Writable(shared);
        const auto found = std::find(list.begin(), list.end(), handler);
        if (found != list.end())
            list.erase(found);
    }

    std::shared_ptr<Shared> m_shared = std::make_shared<Shared>();
};

}
