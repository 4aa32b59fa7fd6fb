#pragma once

#include "client/platform/sdk/ZkSDKInterface.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// Login, payment, role reports and exit go to the channel SDK, everything else to the Android activity. What fails
// there is logged, and a text that was asked for is empty.
class SDKInterfaceAndroid : public ZkSDKInterface {
public:
    // Where the operator's pages lie: "https://..." without a path.
    static inline engine::Setting<std::string> s_webHost, s_staticHost;

    void Init() override;

    void Login() override;
    void sdkLogin() override { Login(); }
    bool Logout() override;
    void SwitchAccount() override { Login(); }
    bool ShowAccountCenter() override { return true; }
    bool IsSupportAccountCenter() override { return false; }
    bool IsSupportLogout() override { return true; }
    std::int32_t UserAuthentic() override { return 2; }
    std::string getLoginType() override;
    void securityPassBack(const std::string& result) override;

    void Pay(const ZkPayParams& data) override;
    void SubmitGameData(const ZkExtraGameData& data) override;
    void SubmitStartGameData(const std::string& eventName) override;

    // At most once a second.
    bool SDKExit() override;
    void quitGame() override { SDKExit(); }
    bool IsSupportExit() override;

    std::int32_t getAppID() override { return 0; }
    std::string getGID() override;
    std::string getPID() override;
    std::string getNotchSize() override;
    void triggerVibrate(const std::vector<std::int64_t>& pattern, int index) override;

    void OpenCustomer(const std::string& url, const std::string& se, const std::string& bg) override;
    void ageAppropriate() override;
    void showUAgreement() override;
    void showPrivace() override;
    void TakePhoto() override;
    void PickFromAlbum() override;
    void ScreenShot(const std::string& path) override;
    void showReview() override;

private:
    // No exit before this time.
    double m_lastEscapeTime = 0;
};

}
