/*
 * Reads model, identifier, network and system from the engine's device layer and gives them as
 * texts, singly or joined into one line.
 */
#include "client/core/utilities/DeviceInfo.h"

#include "engine/base/Format.h"
#include "engine/device/Device.h"

namespace Ombrin {

using engine::Device;

std::string DeviceInfo::deviceModel() {
    return Device::Model();
}

std::string DeviceInfo::GetDeviceIdentifier() {
    return Device::Identifier();
}

std::string DeviceInfo::networkInfo() {
    switch (Device::Network()) {
    case engine::Reachability::LocalNetwork:
        return "WIFI";
    case engine::Reachability::Mobile:
        return "45G";
    // Every state but the two above ends here, so the text is never empty.
    default:
        return "None";
    }
}

std::string DeviceInfo::GetDeviceSystemInfo() {
    // The order is fixed, and a part that itself held "###" would blur the borders between the
    // fields.
    return engine::Format("{0}###{1}###{2}", deviceModel(), networkInfo(), Device::System());
}

}
