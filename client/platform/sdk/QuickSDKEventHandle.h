#pragma once

#include "client/platform/sdk/ChannelSdk.h"

namespace Ombrin {

// Stands on the game root, starts the channel SDK and turns its answers into the events of ZkSDKInterface. It keeps the
// last login, so that the next wish to log in needs no dialog.
class QuickSDKEventHandle : public ChannelSdkListener {
public:
    // None before it has started.
    static engine::Ref<QuickSDKEventHandle> instance() { return s_instance; }

    // The game waits for the SDK. While it does not start the loading screen says so, and it is tried again.
    void StartSdk();
    // Nothing before the SDK has started and while its dialog is open.
    void login();

    void Started() override { s_instance = this; }
    void onInitSuccess() override;
    void onInitFailed(const std::string& error) override;
    void onLoginSuccess(const ChannelUser& user) override;
    void onSwitchAccountSuccess(const ChannelUser& user) override;
    void onLoginFailed(const std::string& error) override;
    void onLogoutSuccess() override;
    void onExitSuccess() override;
    void onPrivaceAgree() override;
    void onPrivaceRefuse() override;

private:
    void Retry(float);
    void SayThatItTakesLong(float);
    void Say(const std::string& text);
    void TellLogin() const;

    static inline engine::Ref<QuickSDKEventHandle> s_instance;

    bool m_isSdkInited = false;
    // On the loading screen.
    bool m_hasComplained = false;
    // The SDK's login dialog is open.
    bool m_isLogining = false;
    std::optional<ChannelUser> m_user;
};

}
