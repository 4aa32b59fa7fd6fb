#pragma once

#include "client/resources/typed/SceneNodes.h"
#include "schema/config/device.pb.h"

namespace Ombrin {

// What the configuration says about devices, and about what each level of them gets. Nothing where it is silent.
class AdapterConfigManager {
public:
    static const Common::Config::CfgAdapter& cfgAdapter();
    static const Common::Config::CfgDeviceAdjust* cfgDeviceAdjust();

    // A special id without an entry of its own has that of id 0.
    static const Common::Config::CfgAdapterInfo* GetAdapterInfo(EDeviceLevel level, int specialId);
    static const Common::Config::CfgAdapterFixedSetting* GetAdapterFixed(EDeviceLevel level, int specialId);
    static const Common::Config::CfgAdapterGraphicSetting* GetAdapterGrapic(EDeviceLevel level, int specialId);
    // How far each render layer is seen; empty without a configuration.
    static std::vector<float> LayerCullDistances(EDeviceLevel level);
};

}
