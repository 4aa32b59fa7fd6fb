#pragma once

#include "engine/base/Json.h"

namespace engine {

enum class Reachability { None = 0, Mobile = 1, LocalNetwork = 2 };

struct NetworkInterface {
    std::string name;
    // Upper-case hexadecimal digits without marks; empty when it has none.
    std::string hardwareAddress;
};

// What this program runs on. Main thread only.
//
// Everything is read from the system, unless Set or the file "client/device.json" in the persistent folder says
// otherwise:
//
//     {
//         "model": "...", "identifier": "...", "system": "...",
//         "processor": "...", "processorMegahertz": 2600, "memoryMegabytes": 4096, "freeMemoryMegabytes": 2048,
//         "graphics": "...", "graphicsMegabytes": 1024,
//         "network": 2, "interfaces": [{"name": "eth0", "hardwareAddress": "001122334455"}],
//         "batteryLevel": 0.5, "isCharging": true,
//         "applicationVersion": "1.0.0", "applicationIdentifier": "...",
//         "commandLine": ["program", "uid:5"], "addressOpener": "xdg-open"
//     }
class Device {
public:
    static std::string Model();
    // The same in every run, another on every device.
    static std::string Identifier();
    static std::string System();
    static std::string Processor();
    static int ProcessorMegahertz();
    static int MemoryMegabytes();
    // Of them: what programs can still get.
    static int FreeMemoryMegabytes();
    static std::string Graphics();
    // The system does not tell; whoever draws does.
    static void SetGraphics(std::string_view name);
    static int GraphicsMegabytes();

    static Reachability Network();
    // In the order of the system.
    static std::vector<NetworkInterface> NetworkInterfaces();
    // 0 to 1; full where there is no battery.
    static float BatteryLevel();
    static bool IsCharging();

    // Whether the screen stays on while nobody touches the device. The window sees to it.
    static bool KeepsAwake();
    static void SetKeepsAwake(bool keepsAwake);
    // A short one. Nothing happens without somebody who can do it.
    static void Vibrate();
    static void SetVibrator(std::function<void()> vibrate);

    // One of the names above; none restores what the system says.
    static void Set(std::string_view name, Json value);
};

}
