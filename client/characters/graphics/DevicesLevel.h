#pragma once

#include "client/resources/typed/SceneNodes.h"
#include "engine/base/Setting.h"

namespace Ombrin {

namespace Common::Config {
class CfgDeviceAdjust;
}

// What a device says of itself. Megabytes and megahertz.
struct DeviceFacts {
    std::string model, processor, graphics;
    int memory = 0;
    int processorSpeed = 0;
    int graphicsMemory = 0;
};

struct DeviceRating {
    EDeviceLevel level = EDeviceLevel::Gao;
    // Names a variant of the level's settings; 0 for the usual ones.
    int specialId = 0;
    // How it was decided.
    std::string track;
};

// By its model, else by the name of its processor, else of its graphics, as the configuration knows them; and for a
// device that it doesn't know by what was measured.
DeviceRating RateDevice(const DeviceFacts& device, const Common::Config::CfgDeviceAdjust* known);

// How much this device can carry. All that the player may choose later starts from here.
class DevicesLevel {
public:
    static inline engine::Setting<int> s_speial_id{0};
    static inline engine::Setting<EDeviceLevel> mCurrentHardWareLevel{EDeviceLevel::Gao};
    static inline engine::Setting<std::string> s_CalculateTrack{"Empty"};

    static void Init();
    static EDeviceLevel level() { return mCurrentHardWareLevel; }
    // "Gao"; a number for a level that has no name.
    static std::string NameOf(EDeviceLevel level);
};

}
