#pragma once

#include "engine/base/Json.h"

namespace engine {

struct SystemValue {
    std::string_view name;
    Json (*read)();
    // Read anew each time; the others stay as they are for the whole run.
    bool changes = false;
};

// None for a name that no value has.
const SystemValue* FindSystemValue(std::string_view name);

}
