#pragma once

#include "engine/base/Json.h"

namespace engine {

// The values of the device and the application by name: what somebody has set, else what the system says.
class DeviceValues {
public:
    DeviceValues();
    static DeviceValues& Get();

    Json Value(std::string_view name);
    void Set(std::string_view name, Json value);
    // In place of reading it from the system.
    void SetRead(std::string_view name, Json value) { m_read.insert_or_assign(std::string(name), std::move(value)); }

    bool keepsAwake = false;
    std::function<void()> vibrate;

private:
    std::map<std::string, Json, std::less<>> m_set, m_read;
};

}
