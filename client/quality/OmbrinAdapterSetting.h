#pragma once

#include "client/resources/typed/SceneNodes.h"
#include "engine/base/Setting.h"
#include "schema/config/device.pb.h"

namespace Ombrin {

// Brings the settings that the configuration has for a device of this level to those who keep them: once at the start
// how much is loaded, kept and done at a time, and with each choice of the player how much is drawn.
class OmbrinAdapterSetting {
public:
    // What the level chosen last shows of effects. The login, the role screens and the game begin with it.
    static inline engine::Setting<int> s_fx_special_level{2};

    static void Init();
    // What Init found; none where the configuration has nothing for this device.
    static const Common::Config::CfgAdapterFixedSetting* s_HardQuality();
    // The height of the picture that suits the device.
    static int s_DefaultRes();

    // The weakest devices keep their own level where the player picks the lowest one that there is to pick.
    static void SetCurLevel(EDeviceLevel level);
    // Nothing changes without a whole row for the level.
    static void SetGraphicLevel(EDeviceLevel level);
    static void SetQuality(const Common::Config::CfgAdapterFixedSetting& row);
};

}
