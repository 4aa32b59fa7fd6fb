#pragma once

namespace Ombrin {

// What servers are told of the device.
class DeviceInfo {
public:
    static std::string deviceModel();
    static std::string GetDeviceIdentifier();
    // "WIFI", "45G" or "None".
    static std::string networkInfo();
    // "model###network###system"
    static std::string GetDeviceSystemInfo();
    static std::string getOSInfo() { return "unknown"; }
    static std::string getOSBit() { return "unknown"; }
};

}
