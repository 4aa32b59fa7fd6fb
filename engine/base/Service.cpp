/*
 * Keeps the list of services to end and of settings to reset, and runs both in EndServices.
 */
#include "engine/base/Service.h"

#include "engine/base/Setting.h"

namespace engine {

namespace {

std::vector<void (*)()>& Ends() {
    static auto* ends = new std::vector<void (*)()>;
    return *ends;
}

std::vector<std::function<void()>>& Resets() {
    static auto* resets = new std::vector<std::function<void()>>;
    return *resets;
}

}

void detail::OwnService(void (*end)()) {
    Ends().push_back(end);
}

void detail::WhenServicesEnd(std::function<void()> reset) {
    Resets().push_back(std::move(reset));
}

void EndServices() {
    while (!Ends().empty()) {
        // Taken off before the call, so that a service made by a destructor is ended too.
        const auto end = Ends().back();
        Ends().pop_back();
        end();
    }
    // Resets stay listed for the next end.
    for (const auto& reset : Resets())
        reset();
}

}
