/*
 * Calls SDKInterfaceXiao7 over an activity that notes the names of the methods and answers "7" to
 * each. It then checks the JSON built for payments and roles, and which login answers reach the
 * game.
 */
#include "client/platform/xiao7/SDKInterfaceXiao7.h"
#include "client/platform/android/Android.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Activity : Android {
    std::vector<std::string> calls;

    engine::Value Call(const std::string&, const std::string& method, const engine::ValueList&) override {
        calls.push_back(method);
        return std::string("7");
    }
};

}

TEST(Xiao7Test, SpeaksWithTheActivity) {
    Activity& activity = Android::Install(std::make_unique<Activity>());
    SDKInterfaceXiao7& sdk = SdkServices::Install(std::make_unique<SDKInterfaceXiao7>());
    engine::Frame::Step(2);
    sdk.Init();
    sdk.Login();
    sdk.Pay({.productId = "gems"});
    sdk.SubmitGameData({});
    // Both ask for the exit in the same frame, so only the first gets through to the activity.
    sdk.SDKExit();
    sdk.quitGame();
    EXPECT_EQ(sdk.getPID(), "7");
    // Dropped without a call, because it is no web address; the single OpenURL comes from the next
    // line.
    sdk.OpenCustomer("file:///etc/passwd", "", "");
    sdk.OpenCustomer("https://help.test", "", "");
    sdk.Logout();
    EXPECT_THAT(activity.calls, ElementsAre("InitXiaoQ", "LoginXiaoQ", "PayXiaoQ", "ReportRoleXiaoQ", "ExitXiaoQ", "getPID",
                                            "OpenURL", "LogoutXiaoQ"))
        << "one exit a second, and web pages only";

    // Price and level are numbers here and strings in the JSON, and the product's id goes out as
    // the order's.
    EXPECT_EQ(SDKInterfaceXiao7::PayJson({.productId = "p", .productDesc = "d", .price = 6, .roleLevel = 3}, "u"),
              R"({"extends":"","serverId":"","roleLevel":"3","orderId":"p","price":"6","roleId":"","roleName":"",)"
              R"("uid":"u","desc":"d"})");
    EXPECT_THAT(SDKInterfaceXiao7::RoleJson({}, "u"), HasSubstr(R"("totalCharge":"0","guildName":"","guildId":0)"));

    std::vector<std::string> logins;
    sdk.OnLoginSuc = ZkSDKInterface::LoginSucHandler(
        [&](const ZkLoginResult& login) { logins.push_back(login.userID + login.username + login.token); });
    // Only this one counts: the others have another code, no token, or no JSON at all. The numeric
    // uid 5 arrives as text.
    sdk.securityPassBack(R"({"code":0,"uid":5,"username":"ann","token":"t"})");
    sdk.securityPassBack(R"({"code":1,"uid":5,"username":"ann","token":"t"})");
    sdk.securityPassBack(R"({"code":0,"uid":5,"username":"ann"})");
    sdk.securityPassBack("no");
    EXPECT_THAT(logins, ElementsAre("5annt"));
    engine::EndServices();
}
