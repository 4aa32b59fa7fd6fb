#pragma once

#include "client/platform/sdk/ZkSDKInterface.h"

namespace Ombrin {

// For a client without any SDK: it opens web pages, and says of everything else that it can't do it.
class SDKInterfaceDefault : public ZkSDKInterface {
public:
    void Login() override { Refuse("Login"); }
    void sdkLogin() override { Refuse("sdkLogin"); }
    bool Logout() override { return Refuse("Logout"); }
    void SwitchAccount() override { Refuse("SwitchAccount"); }
    bool ShowAccountCenter() override { return Refuse("ShowAccountCenter"); }
    bool IsSupportAccountCenter() override { return Refuse("IsSupportAccountCenter"); }
    bool IsSupportLogout() override { return Refuse("IsSupportLogout"); }
    std::int32_t UserAuthentic() override { return 2; }
    void Pay(const ZkPayParams&) override { Refuse("Pay"); }
    void SubmitGameData(const ZkExtraGameData&) override { Refuse("SubmitGameData"); }
    void SubmitStartGameData(const std::string&) override { Refuse("SubmitStartGameData"); }
    bool SDKExit() override { return Refuse("SDKExit"); }
    bool IsSupportExit() override { return Refuse("IsSupportExit"); }
    std::int32_t getAppID() override { return 0; }
    void OpenCustomer(const std::string& url, const std::string& se, const std::string& bg) override;
    void TakePhoto() override { Refuse("TakePhoto"); }
    void PickFromAlbum() override { Refuse("PickFromAlbum"); }

private:
    // Always false.
    static bool Refuse(const char* operation);
};

}
