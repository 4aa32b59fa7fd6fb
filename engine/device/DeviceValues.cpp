/*
 * Finds a value by name in three steps: what was set, what was read before, and then the system
 * itself. The constructor fills the set values from an optional file, through the same Set that
 * serves later callers.
 */
#include "engine/device/DeviceValues.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/device/SystemValues.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"

namespace engine {

DeviceValues& DeviceValues::Get() {
    return Service<DeviceValues>::Get();
}

DeviceValues::DeviceValues() {
    const std::string path = Folders::Own() + "/device.json";
    if (!FileExists(path))
        return;
    std::string error;
    const auto text = ReadFile(path, &error);
    const auto values = text ? Json::Parse(*text, &error) : std::nullopt;
    if (!values)
        LogError("{0} is not used: {1}", path, error);
    else
        for (const auto& [name, value] : values->Fields())
            Set(name, value);
}

// The name has to be one that FindSystemValue knows, since its result is used without a test.
Json DeviceValues::Value(std::string_view name) {
    for (const auto* values : {&m_set, &m_read}) {
        const auto found = values->find(name);
        if (found != values->end())
            return found->second;
    }
    const SystemValue& value = *FindSystemValue(name);
    Json read = value.read();
    if (!value.changes)
        m_read.emplace(name, read);
    return read;
}

// None erases the entry, so that Value goes on to the read value again.
void DeviceValues::Set(std::string_view name, Json value) {
    if (!FindSystemValue(name))
        LogWarning("The device has no value \"{0}\"", name);
    else if (value.IsNone())
        m_set.erase(std::string(name));
    else
        m_set.insert_or_assign(std::string(name), std::move(value));
}

}
