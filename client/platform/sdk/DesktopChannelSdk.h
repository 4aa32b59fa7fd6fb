#pragma once

#include "client/platform/sdk/ChannelSdk.h"
#include "engine/frame/Task.h"

namespace Ombrin {

// Stands in for a channel's SDK on a desktop and in tests. What it answers stands in "phone.json":
//
//     "channelSdk": {
//         "starts": true,
//         "logsIn": true, "account": {"userId": "1", "userName": "Ann", "token": "..."},
//         "checksToken": false,    the login ends only when the operator's server knows the token
//         "payment": "success",    or "failure" or "cancel"
//         "paymentsTo": "http://...",    who hears of what was paid
//         "channelType": 0, "hasExitDialog": false
//     }
class DesktopChannelSdk : public ChannelSdk {
public:
    void Init(engine::Ref<ChannelSdkListener> listener) override;
    void Login() override;
    void Logout() override;
    void Pay(const ChannelOrder& order, const ChannelRole& role) override;
    void CreateRole(const ChannelRole& role) override;
    void EnterGame(const ChannelRole& role) override;
    void UpdateRole(const ChannelRole& role) override;
    bool HasExitDialog() override;
    void Exit() override;
    void ExitGame() override;
    std::int32_t ChannelType() override;

private:
    // In the next frame.
    template <class... Args>
    void Answer(void (ChannelSdkListener::*answer)(Args...), std::decay_t<Args>... args);
    void LetIn();
    // As the channel's server would.
    engine::Task TellOperator(ChannelOrder order);
    void CheckToken(const std::string& token);
    void OnTokenChecked(const std::string& answer);
    void OnCheckTimedOut(float);

    engine::Ref<ChannelSdkListener> m_listener;
    bool m_isLoggedIn = false;
};

}
