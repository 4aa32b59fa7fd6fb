#include "client/platform/sdk/ZkSDKInterface.h"

#include "client/platform/sdk/SDKInterfaceAndroid.h"
#include "client/platform/sdk/ZkSDKCallback.h"
#include "engine/base/Log.h"
#include "engine/device/Application.h"

namespace Ombrin {

ZkSDKInterface& ZkSDKInterface::Instance() {
    if (auto* const installed = dynamic_cast<ZkSDKInterface*>(&SdkServices::Get()))
        return *installed;
    return SdkServices::Install(std::make_unique<SDKInterfaceAndroid>());
}

void ZkSDKInterface::TakeLoginSuc(const std::string& json) {
    ZkSDKCallback::InitCallback().OnLoginSuc(json);
}

void ZkSDKInterface::TellLogin(const ZkLoginResult& result) const {
    engine::Guarded("login", [handler = OnLoginSuc, &result] { handler(result); });
}

void ZkSDKInterface::Init() {
    ZkSDKCallback::InitCallback();
}

bool ZkSDKInterface::OpenPayPage(const ZkPayParams& data) {
    const bool isPage = data.roleId.empty() && !data.payNotifyUrl.empty();
    if (isPage)
        engine::Application::OpenAddress(data.payNotifyUrl);
    return isPage;
}

}
