#pragma once

#include "engine/life/Event.h"

namespace engine {

// The system's memory.
class Memory {
public:
    // Told on the main thread when it runs short: who keeps what can be had again lets go of it. Once, until there is
    // enough again.
    static Event<>& RunsLow();

private:
    struct Watch;
};

}
