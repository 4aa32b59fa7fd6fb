#pragma once

#include "engine/frame/Task.h"

namespace engine {

// What the one who delivers writes to.
template <class T>
struct PendingState {
    bool isDone = false;
    float progress = 0;
    T result{};

    void Finish(T found) {
        result = std::move(found);
        isDone = true;
    }
};

// Something that arrives in a later frame:
//
//     const Pending<Ref<Package>> opening = PackageStore::OpenAsync(path);
//     co_await opening;
//     Ref<Package> package = opening.Result();
template <class T>
class Pending {
public:
    // Nothing was asked for: it is done, without a result.
    Pending() = default;
    explicit Pending(std::shared_ptr<PendingState<T>> state) : m_state(std::move(state)) {}

    bool IsDone() const { return !m_state || m_state->isDone; }
    // 0 to 1.
    float Progress() const { return IsDone() ? 1 : m_state->progress; }
    // Empty until it is done.
    const T& Result() const {
        static const T none{};
        return m_state ? m_state->result : none;
    }

private:
    std::shared_ptr<PendingState<T>> m_state;
};

}
