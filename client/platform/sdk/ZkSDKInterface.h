#pragma once

#include "client/core/base/Account.h"
#include "client/core/neighbours/SdkServices.h"
#include "client/platform/sdk/SdkRecords.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// The one door to the channel's SDK and to the Android activity that hosts the game. Answers come later, as the events
// below or through ZkSDKCallback. What an implementation does not say otherwise does nothing and gives the base's
// value. Main thread only.
class ZkSDKInterface : public SdkServices {
public:
    using LoginSucHandler = engine::Delegate<void(const ZkLoginResult&)>;
    using LogoutHandler = engine::Delegate<void()>;
    using SwitchLogoutHandler = engine::Delegate<void()>;

    // An SDKInterfaceAndroid, unless something else was installed for SdkServices.
    static ZkSDKInterface& Instance();

    // One handler each. What it raises is logged.
    LoginSucHandler OnLoginSuc;
    LogoutHandler OnLogout;
    // The old account leaves because another one comes.
    SwitchLogoutHandler OnSwitchLogout;

    // As if the SDK had sent this JSON text.
    void TakeLoginSuc(const std::string& json);
    void TellLogin(const ZkLoginResult& result) const;

    // Its success sets OmbrinGame::s_SDKInitialized.
    virtual void Init();

    virtual void Login() = 0;
    virtual void sdkLogin() = 0;
    virtual bool Logout() = 0;
    virtual void SwitchAccount() = 0;
    virtual bool ShowAccountCenter() = 0;
    virtual bool IsSupportAccountCenter() = 0;
    virtual bool IsSupportLogout() = 0;
    virtual std::int32_t UserAuthentic() = 0;
    // "0" when the SDK does not ask for it.
    virtual std::string getLoginType() { return "0"; }
    // The server's answer about the token of a login.
    virtual void securityPassBack(const std::string& /*result*/) {}

    virtual void Pay(const ZkPayParams& data) = 0;
    virtual void SubmitGameData(const ZkExtraGameData& data) = 0;
    // Reports a named event.
    virtual void SubmitStartGameData(const std::string& eventName) = 0;

    virtual bool SDKExit() = 0;
    virtual bool IsSupportExit() = 0;
    // Asks the player; the answer is OmbrinGame::OnQuitGame.
    virtual void quitGame() {}
    virtual void LaunchGameCenter() {}

    // Channel and device.
    std::int32_t getAppID() override = 0;
    std::string getGID() override { return "0"; }
    std::string getPID() override { return "0"; }
    virtual std::string getRegion() { return m_region; }
    void setRegion(std::string region) { m_region = std::move(region); }
    // Milliseconds of rest and of motion in turn; the index is where it repeats, -1 for nowhere.
    virtual void triggerVibrate(const std::vector<std::int64_t>& /*pattern*/, int /*index*/) {}
    // "offset#width#height", or nothing without a notch.
    virtual std::string getNotchSize() { return {}; }

    // Pages and dialogs.
    virtual void OpenCustomer(const std::string& url, const std::string& se, const std::string& bg) = 0;
    virtual void ageAppropriate() {}
    virtual void showUAgreement() {}
    virtual void showPrivace() {}
    virtual void showQuestionnaire(const std::string& /*json*/) {}
    virtual void showSQPush(const std::string& /*json*/) {}
    virtual void TakePhoto() = 0;
    virtual void PickFromAlbum() = 0;
    virtual void ScreenShot(const std::string& /*path*/) {}
    virtual void showReview() {}
    virtual void showInterim() {}
    virtual void getBindState(int /*roleId*/, int /*serverId*/) {}
    virtual void getBindVerifyCode(int /*roleId*/, int /*serverId*/, const std::string& /*phoneNumber*/) {}
    virtual void bindPhone(int /*roleId*/, int /*serverId*/, const std::string& /*phoneNumber*/,
                           const std::string& /*captchaCode*/) {}

protected:
    // What names no buyer but an address is paid on that page. False for everything else.
    static bool OpenPayPage(const ZkPayParams& data);

private:
    std::string m_region = "USD";
};

}
