/*
 * Passes logins, payments, role reports and exits on to methods of the Android activity. These
 * calls bring nothing back, except for getPID; the outcome of a login arrives separately in
 * securityPassBack, which checks it and hands it to TellLogin. Pay and SubmitGameData add the
 * user's id from the account's channel login, so that login has to be stored before they can send
 * one.
 */
#include "client/platform/xiao7/SDKInterfaceXiao7.h"

#include "client/core/base/Account.h"
#include "client/core/utilities/JsonText.h"
#include "client/platform/android/Android.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/device/Application.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Json;
using engine::LogWarning;

namespace {

// The method's name serves twice: as the label for Guarded and as what is called on the activity.
template <class... Args>
void TellActivity(const char* method, const Args&... args) {
    engine::Guarded(method, [&] { Android::Tell(Android::Activity, method, args...); });
}

// Looked up at each call, and empty while the account has no channel login.
std::string UserID() {
    const auto& login = Account::Get().channelUser;
    return login ? login->userID : "";
}

}

void SDKInterfaceXiao7::Init() {
    // Names ZkSDKInterface outright, so any Init of SDKInterfaceAndroid's own is passed over.
    ZkSDKInterface::Init();
    TellActivity("InitXiaoQ", "0");
}

void SDKInterfaceXiao7::Login() {
    TellActivity("LoginXiaoQ");
}

bool SDKInterfaceXiao7::Logout() {
    TellActivity("LogoutXiaoQ");
    // Says only that the request was made; the activity's logout is not waited for.
    return true;
}

void SDKInterfaceXiao7::securityPassBack(const std::string& result) {
    LogWarning("securityPassBack : ");
    const std::optional<Json> answer = ParseObject(result);
    // All four fields have to be there before one is read. Otherwise the answer is dropped, and
    // TellLogin is not called.
    if (!answer || !answer->Has("code") || !answer->Has("uid") || !answer->Has("username") || !answer->Has("token"))
        return;
    // The code is compared as text. Anything but "0" is logged and ends here, again without
    // TellLogin.
    if (const std::string code = TextOf((*answer)["code"]); code != "0") {
        LogWarning("securrity failed : {0}", code);
        return;
    }
    if (!OnLoginSuc)
        return;
    LogWarning("login suc");
    ZkLoginResult login;
    login.isSuc = true;
    // The answer has one id and one name, and each fills both the plain field and the SDK's.
    login.userID = login.sdkUserID = TextOf((*answer)["uid"]);
    login.username = login.sdkUsername = TextOf((*answer)["username"]);
    login.token = TextOf((*answer)["token"]);
    TellLogin(login);
}

// Builds the text from its arguments alone, without looking at the account. The level and the
// price are turned into text first, so level 35 is sent as "35".
std::string SDKInterfaceXiao7::PayJson(const ZkPayParams& data, const std::string& userID) {
    return Json(Json::Members{{"extends", data.extension},
                              {"serverId", data.serverId},
                              {"roleLevel", std::to_string(data.roleLevel)},
                              {"orderId", data.productId},
                              {"price", engine::Format("{0}", data.price)},
                              {"roleId", data.roleId},
                              {"roleName", data.roleName},
                              {"uid", userID},
                              {"desc", data.productDesc}})
        .Dump();
}

// An empty charge is sent as "0", so the field always has a value. guildId is the number 0 for
// everybody; of the guild only the name comes from data.
std::string SDKInterfaceXiao7::RoleJson(const ZkExtraGameData& data, const std::string& userID) {
    return Json(Json::Members{{"uid", userID},
                              {"serverName", data.serverName},
                              {"serverId", data.serverID},
                              {"roleId", data.roleID},
                              {"roleName", data.roleName},
                              {"roleLevel", data.roleLevel},
                              {"roleCTime", data.roleCreateTime},
                              {"totalCharge", data.totalCharge.empty() ? "0" : data.totalCharge},
                              {"guildName", data.partyName},
                              {"guildId", 0},
                              {"vipLevel", data.vip},
                              {"fightPower", data.fightPower}})
        .Dump();
}

void SDKInterfaceXiao7::Pay(const ZkPayParams& data) {
    // When this returns true the activity is not asked, so one payment does not go both ways.
    if (OpenPayPage(data))
        return;
    const std::string order = PayJson(data, UserID());
    LogWarning("pay {0}", order);
    TellActivity("PayXiaoQ", order);
}

void SDKInterfaceXiao7::SubmitGameData(const ZkExtraGameData& data) {
    const std::string role = RoleJson(data, UserID());
    LogWarning("submitExtraData {0}", role);
    TellActivity("ReportRoleXiaoQ", role);
}

bool SDKInterfaceXiao7::SDKExit() {
    const double now = engine::Clock::RealTime();
    // lastEscapeTime holds the end of a pause, not the last press. A press at 10.0 sets it to
    // 11.0; one at 10.5 is dropped without making the pause longer, and one at 11.2 reaches the
    // activity. The result is true in each case.
    if (now > lastEscapeTime) {
        lastEscapeTime = now + 1;
        TellActivity("ExitXiaoQ");
    }
    return true;
}

std::string SDKInterfaceXiao7::getPID() {
    std::string id;
    // The id is assigned inside the guarded block, so it stays empty when the block ends before
    // the answer is there.
    engine::Guarded("getPID", [&] { id = Android::Ask<std::string>(Android::Activity, "getPID"); });
    LogWarning("getPID, {0}", id);
    return id;
}

void SDKInterfaceXiao7::OpenCustomer(const std::string& url, const std::string& se, const std::string& bg) {
    // Anything that is not a web address is dropped without a word and never reaches the activity.
    if (engine::IsWebAddress(url))
        TellActivity("OpenURL", url, se, bg);
}

void SDKInterfaceXiao7::showUAgreement() {
    engine::Application::OpenAddress(s_agreementPage);
}

void SDKInterfaceXiao7::showPrivace() {
    engine::Application::OpenAddress(s_privacyPage);
}

}
