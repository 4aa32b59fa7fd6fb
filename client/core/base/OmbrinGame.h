#pragma once

#include "client/core/framework/Facade.h"
#include "engine/base/Setting.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

// The game root, as the rest of the client sees it: a component on "GameManager" that takes the client from its first
// frame to the login and steps it from then on. Tasks that have to outlive their starter run on it.
class OmbrinGame : public Voltis::Core::Manager {
public:
    static constexpr int CLIENT_CODE_VERSION = 14;

    // False from the moment when the application begins to quit: clean-up that only matters in a running game is left
    // out.
    static inline engine::Setting<bool> is_playing{true};
    // The application has no focus.
    static inline engine::Setting<bool> is_background{false};
    // Set by the channel SDK once it is ready, and its icon's address.
    static inline engine::Setting<bool> s_SDKInitialized{false};
    static inline engine::Setting<std::string> s_appropriateURL;
    // The scripts know the start-up values.
    static inline engine::Setting<bool> s_IsLuaReady{false};
    // The main panels have been shown. Owned by the scripts' facade.
    static inline engine::Setting<bool> s_UIInitialized{false};
    // The packaged resources were copied out in this run.
    static inline engine::Setting<bool> s_IsInstallApp{false};
    static inline engine::Setting<int> m_quitCnt{0};

    // None before the root starts and after its end.
    static OmbrinGame* Instance() { return s_instance.Get(); }

    // The start-up configuration knows the channel, or has given up.
    virtual void StartGame() = 0;
    virtual void SetChannelUrl2Lua(const std::string& channel_path) = 0;
    // The application and its resources are up to date.
    virtual void OnUpdateEnd() = 0;
    // The channel SDK's answer to the quit key.
    virtual void OnQuitGame() = 0;
    virtual void AndroidCheckServiceRuning() = 0;
    virtual void SetAvatarLightStatus(bool show) = 0;

    // For the platform: the game's frame rate, the system's, and the one that the settings have for the background.
    static void SetFrameRate() { engine::Clock::SetTargetFrameRate(30); }
    static void ClearFrameRate() { engine::Clock::SetTargetFrameRate(0); }
    virtual void SetBackGroundFrameRate() = 0;

protected:
    static inline engine::Ref<OmbrinGame> s_instance;
};

}
