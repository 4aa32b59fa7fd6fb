#include "engine/base/Service.h"

namespace engine {

namespace {

std::vector<void (*)()>& Ends() {
    static auto* ends = new std::vector<void (*)()>;
    return *ends;
}

}

void detail::OwnService(void (*end)()) {
    Ends().push_back(end);
}

void EndServices() {
    while (!Ends().empty()) {
        const auto end = Ends().back();
        Ends().pop_back();
        end();
    }
}

}
