#pragma once

#include "client/platform/sdk/SDKInterfaceAndroid.h"

namespace Ombrin {

// For a channel whose SDK lives in the Android activity: payments and role reports go there as JSON. Installed in place
// of the usual one where the client is published on that channel:
//
//     SdkServices::Install(std::make_unique<SDKInterfaceXiao7>());
class SDKInterfaceXiao7 : public SDKInterfaceAndroid {
public:
    // The channel operator's pages.
    static inline engine::Setting<std::string> s_agreementPage, s_privacyPage;

    void Init() override;
    void Login() override;
    bool Logout() override;
    // The operator's server has looked at the login.
    void securityPassBack(const std::string& result) override;

    void Pay(const ZkPayParams& data) override;
    void SubmitGameData(const ZkExtraGameData& data) override;

    bool SDKExit() override;
    bool IsSupportExit() override { return false; }

    std::string getPID() override;
    void OpenCustomer(const std::string& url, const std::string& se, const std::string& bg) override;
    void showUAgreement() override;
    void showPrivace() override;

    static std::string PayJson(const ZkPayParams& data, const std::string& userID);
    static std::string RoleJson(const ZkExtraGameData& data, const std::string& userID);

private:
    double lastEscapeTime = 0;
};

}
