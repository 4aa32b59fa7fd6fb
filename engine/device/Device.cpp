/*
 * Gives typed access to the named values in DeviceValues and hands on what the program sets.
 * Nothing is stored here: a getter fetches a Json by name and converts it. The awake flag and the
 * vibrator lie in the same shared object, but as plain members outside the lookup by name.
 */
#include "engine/device/Device.h"

#include "engine/device/DeviceValues.h"

namespace engine {

namespace {

std::string TextOf(std::string_view name) {
    return DeviceValues::Get().Value(name).Text();
}
int NumberOf(std::string_view name) {
    return static_cast<int>(DeviceValues::Get().Value(name).Integer());
}

}

std::string Device::Model() {
    return TextOf("model");
}
std::string Device::Identifier() {
    return TextOf("identifier");
}
std::string Device::System() {
    return TextOf("system");
}
std::string Device::Processor() {
    return TextOf("processor");
}
int Device::ProcessorMegahertz() {
    return NumberOf("processorMegahertz");
}
int Device::MemoryMegabytes() {
    return NumberOf("memoryMegabytes");
}
int Device::FreeMemoryMegabytes() {
    return NumberOf("freeMemoryMegabytes");
}
std::string Device::Graphics() {
    return TextOf("graphics");
}
void Device::SetGraphics(std::string_view name) {
    // Goes to the read values and not to the set ones, so a name given through Set still wins.
    DeviceValues::Get().SetRead("graphics", name);
}
int Device::GraphicsMegabytes() {
    return NumberOf("graphicsMegabytes");
}

Reachability Device::Network() {
    // A set value may be any number; the clamp keeps the cast within the enumerators, so 7 becomes
    // LocalNetwork.
    return static_cast<Reachability>(std::clamp(NumberOf("network"), 0, 2));
}

std::vector<NetworkInterface> Device::NetworkInterfaces() {
    const Json found = DeviceValues::Get().Value("interfaces");
    std::vector<NetworkInterface> interfaces;
    for (const Json& each : found.Items())
        interfaces.push_back({each["name"].Text(), each["hardwareAddress"].Text()});
    return interfaces;
}

float Device::BatteryLevel() {
    return std::clamp(static_cast<float>(DeviceValues::Get().Value("batteryLevel").Number(1)), 0.0f, 1.0f);
}
bool Device::IsCharging() {
    return DeviceValues::Get().Value("isCharging").Bool();
}

bool Device::KeepsAwake() {
    return DeviceValues::Get().keepsAwake;
}
void Device::SetKeepsAwake(bool keepsAwake) {
    DeviceValues::Get().keepsAwake = keepsAwake;
}

void Device::Vibrate() {
    // An empty std::function throws when called, so it is tested first.
    if (const auto& vibrate = DeviceValues::Get().vibrate)
        vibrate();
}
void Device::SetVibrator(std::function<void()> vibrate) {
    DeviceValues::Get().vibrate = std::move(vibrate);
}

void Device::Set(std::string_view name, Json value) {
    DeviceValues::Get().Set(name, std::move(value));
}

}
