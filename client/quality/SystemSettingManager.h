#pragma once

#include "client/core/base/BaseManager.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// What the player chooses in the settings, as the scripts bring it.
class SystemSettingManager : public Singleton<SystemSettingManager> {
public:
    // The extras of a look, which are special effects, magic weapons, fashions and pets: hidden of other players, and
    // of everybody. The scene may hide effects and magic weapons, too, as long as one is in it.
    static inline engine::Setting<bool> s_DisableOtherFacade{false}, s_DisableAllFacade{false};
    static inline engine::Setting<bool> s_TmpDisablePlayerFacade{false}, s_TmpDisableUserFacade{false};
    static void DisableOtherFacade(bool disable);
    static void DisableAllFacade(bool disable);
    static void SetTmpDisablePlayerFacade(bool disable);
    static void SetTmpDisableUserFacade(bool disable);

    // Tells the scripts what suits the device.
    static void InitFixed();

    void OnReConnect() override { Clear(); }
};

}
