#include "client/platform/sdk/SDKInterfaceAndroid.h"

#include "client/core/base/OmbrinGame.h"
#include "client/platform/android/Android.h"
#include "client/platform/sdk/QuickSDKEventHandle.h"
#include "engine/base/Log.h"
#include "engine/device/Application.h"

namespace Ombrin {

namespace {

template <class... Args>
void TellActivity(const char* method, const Args&... args) {
    engine::Guarded(method, [&] { Android::Tell(Android::Activity, method, args...); });
}

std::string AskActivity(const char* method) {
    std::string answer;
    engine::Guarded(method, [&] { answer = Android::Ask<std::string>(Android::Activity, method); });
    return answer;
}

}

void SDKInterfaceAndroid::Init() {
    ZkSDKInterface::Init();
    OmbrinGame::Instance()->GetObject().AddComponent<QuickSDKEventHandle>()->StartSdk();
}

void SDKInterfaceAndroid::Login() {
    if (const auto handle = QuickSDKEventHandle::instance())
        handle->login();
}

bool SDKInterfaceAndroid::Logout() {
    ChannelSdk::Get().Logout();
    return true;
}

std::string SDKInterfaceAndroid::getLoginType() {
    const std::string type = AskActivity("getLoginType");
    engine::LogWarning("getLoginType : {0}", type);
    return type;
}

void SDKInterfaceAndroid::securityPassBack(const std::string& result) {
    engine::LogWarning("securityPassBack : ");
    TellActivity("securityPassBack", result);
}

void SDKInterfaceAndroid::Pay(const ZkPayParams& data) {
    if (OpenPayPage(data))
        return;
    ChannelOrder order;
    order.goodsId = order.cpOrderId = data.productId;
    order.goodsName = data.productName;
    order.goodsDescription = data.productDesc;
    order.unit = "个";
    order.extraParameters = data.extension;
    order.price = order.amount = data.price;
    order.count = 1;

    ChannelRole role;
    role.serverId = data.serverId;
    role.serverName = data.serverName;
    role.roleId = data.roleId;
    role.roleName = data.roleName;
    role.roleLevel = std::to_string(data.roleLevel);
    role.roleCreateTime = "-1";
    role.vipLevel = data.vip;
    ChannelSdk::Get().Pay(order, role);
}

void SDKInterfaceAndroid::SubmitGameData(const ZkExtraGameData& data) {
    ChannelRole role;
    role.serverId = data.serverID;
    role.serverName = data.serverName;
    role.roleId = data.roleID;
    role.roleName = data.roleName;
    role.roleLevel = data.roleLevel;
    role.roleCreateTime = data.roleCreateTime;
    role.balance = data.moneyNum;
    role.vipLevel = data.vip;
    engine::LogInfo("submitExtraData {0} gameRolePower:{1}", data.dataType, role.power);
    switch (data.dataType) {
    case ZkExtraGameData::TYPE_CREATE_ROLE:
        return ChannelSdk::Get().CreateRole(role);
    case ZkExtraGameData::TYPE_ENTER_GAME:
        return ChannelSdk::Get().EnterGame(role);
    case ZkExtraGameData::TYPE_LEVEL_UP:
        return ChannelSdk::Get().UpdateRole(role);
    }
}

void SDKInterfaceAndroid::SubmitStartGameData(const std::string& eventName) {
    ZkExtraGameData data;
    data.dataType = ZkExtraGameData::TYPE_EVENT;
    for (const auto number : {&ZkExtraGameData::roleID, &ZkExtraGameData::roleLevel, &ZkExtraGameData::serverID,
                              &ZkExtraGameData::moneyNum, &ZkExtraGameData::roleCreateTime,
                              &ZkExtraGameData::roleLevelUpTime, &ZkExtraGameData::vip, &ZkExtraGameData::totalCharge})
        data.*number = "0";
    data.eventName = eventName;
    SubmitGameData(data);
}

bool SDKInterfaceAndroid::SDKExit() {
    const double now = engine::Clock::RealTime();
    if (now > m_lastEscapeTime) {
        m_lastEscapeTime = now + 1;
        if (IsSupportExit())
            ChannelSdk::Get().Exit();
        else
            TellActivity("quitGame");
    }
    return true;
}

bool SDKInterfaceAndroid::IsSupportExit() {
    return ChannelSdk::Get().HasExitDialog();
}

std::string SDKInterfaceAndroid::getGID() {
    const std::string id = AskActivity("getGID");
    engine::LogWarning("getGID, {0}", id);
    return id;
}

std::string SDKInterfaceAndroid::getPID() {
    const std::string id = std::to_string(ChannelSdk::Get().ChannelType());
    engine::LogWarning("getPID, {0}", id);
    return id;
}

std::string SDKInterfaceAndroid::getNotchSize() {
    const std::string size = AskActivity("getNotchSize");
    engine::LogWarning("notch size : {0}", size);
    return size;
}

void SDKInterfaceAndroid::triggerVibrate(const std::vector<std::int64_t>& pattern, int index) {
    TellActivity("StartVibrator", engine::ValueList(pattern.begin(), pattern.end()), index);
}

void SDKInterfaceAndroid::OpenCustomer(const std::string& url, const std::string&, const std::string&) {
    engine::Application::OpenAddress(url);
}
void SDKInterfaceAndroid::ageAppropriate() {
    engine::Application::OpenAddress(s_webHost + "/public/res/age.html");
}
void SDKInterfaceAndroid::showUAgreement() {
    engine::Application::OpenAddress(s_staticHost + "/sdk/yhxy.txt");
}
void SDKInterfaceAndroid::showPrivace() {
    engine::Application::OpenAddress(s_staticHost + "/sdk/ysxy.txt");
}

void SDKInterfaceAndroid::TakePhoto() {
    TellActivity("TakePhoto");
}
void SDKInterfaceAndroid::PickFromAlbum() {
    TellActivity("PickFromAlbum");
}
void SDKInterfaceAndroid::ScreenShot(const std::string& path) {
    engine::LogWarning("ScreenShot : {0}", path);
    TellActivity("screenShot", path);
}
void SDKInterfaceAndroid::showReview() {
    TellActivity("showReview");
}

}
