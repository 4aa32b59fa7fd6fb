#include "client/platform/sdk/QuickSDKEventHandle.h"

#include "client/core/neighbours/LoadingServices.h"
#include "client/platform/sdk/ZkSDKCallback.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/resources/startup/SystemTexts.h"
#include "engine/base/Log.h"
#include "engine/frame/Timers.h"

namespace Ombrin {

using engine::Bind;
using engine::Timers;

namespace {

constexpr double RetrySeconds = 3;
// It may be asking the player something, so it is not disturbed.
constexpr double LongStartSeconds = 15;

}

void QuickSDKEventHandle::StartSdk() {
    Timers::CancelAllOf(*this);
    Timers::After(LongStartSeconds, Bind<&QuickSDKEventHandle::SayThatItTakesLong>(this));
    try {
        ChannelSdk::Get().Init(this);
    } catch (...) {
        onInitFailed(engine::CurrentErrorText());
    }
}

void QuickSDKEventHandle::Retry(float) {
    StartSdk();
}

void QuickSDKEventHandle::Say(const std::string& text) {
    LoadingServices::Get().SetLoadingText(text);
    m_hasComplained = !text.empty();
}

void QuickSDKEventHandle::SayThatItTakesLong(float) {
    engine::LogWarning("The channel SDK takes long to start");
    Say(GetSystemStaticStrings("ChannelSdk_Slow"));
}

void QuickSDKEventHandle::onInitSuccess() {
    Timers::CancelAllOf(*this);
    if (m_hasComplained)
        Say("");
    m_isSdkInited = true;
    ZkSDKCallback::InitCallback().OnInitSuc();
}

void QuickSDKEventHandle::onInitFailed(const std::string& error) {
    m_user.reset();
    m_isSdkInited = false;
    engine::LogError("The channel SDK has not started: {0}", error);
    Say(GetSystemStaticStrings("ChannelSdk_Failed"));
    Timers::CancelAllOf(*this);
    Timers::After(RetrySeconds, Bind<&QuickSDKEventHandle::Retry>(this));
}

void QuickSDKEventHandle::login() {
    if (!m_isSdkInited || m_isLogining)
        return;
    if (m_user && !m_user->userId.empty() && !m_user->token.empty())
        return TellLogin();
    m_user.reset();
    m_isLogining = true;
    ChannelSdk::Get().Login();
}

void QuickSDKEventHandle::TellLogin() const {
    const auto& [userId, userName, token] = *m_user;
    ZkSDKInterface::Instance().TellLogin({.isSuc = true,
                                          .userID = userId,
                                          .sdkUserID = userId,
                                          .username = userName,
                                          .sdkUsername = userName,
                                          .token = token});
}

void QuickSDKEventHandle::onLoginSuccess(const ChannelUser& user) {
    m_isLogining = false;
    m_user = user;
    TellLogin();
}

void QuickSDKEventHandle::onSwitchAccountSuccess(const ChannelUser& user) {
    ZkSDKCallback::InitCallback().OnLogout();
    m_user = user;
    engine::LogInfo("onSwitchAccountSuccess-{0}", user.userId);
    TellLogin();
}

void QuickSDKEventHandle::onLoginFailed(const std::string& error) {
    engine::LogWarning("The channel's login failed: {0}", error);
    m_user.reset();
    m_isLogining = false;
    ZkSDKCallback::InitCallback().OnLoginFail();
}

void QuickSDKEventHandle::onLogoutSuccess() {
    m_user.reset();
    m_isLogining = false;
    ZkSDKCallback::InitCallback().OnLogout();
    login();
}

void QuickSDKEventHandle::onExitSuccess() {
    ChannelSdk::Get().ExitGame();
}

void QuickSDKEventHandle::onPrivaceAgree() {
    engine::LogError("onPrivaceAgree: not implemented");
}
void QuickSDKEventHandle::onPrivaceRefuse() {
    engine::LogError("onPrivaceRefuse: not implemented");
}

}
