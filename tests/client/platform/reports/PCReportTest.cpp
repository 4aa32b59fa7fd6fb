#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/ServerServices.h"
#include "client/core/neighbours/WebServices.h"
#include "client/platform/reports/PCReportManager.h"
#include "engine/device/Device.h"
#include "engine/digest/Digest.h"
#include "schema/protocol/common.pb.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using testing::HasSubstr;

TEST(PCReportTest, ReportsAreSignedAndRememberTheVisit) {
    struct Servers : ServerServices {
        StartUp::ADIDConfig record;
        const StartUp::ADIDConfig* Channel() override { return &record; }
    };
    struct Web : WebServices {
        std::string answer, asked;
        bool StartWebRequest(const std::string& url, Callback callback, int, bool) override {
            asked = url;
            callback(answer, true);
            return true;
        }
    };
    ServerServices::Install(std::make_unique<Servers>()).record.set_pc_appkey("secret");
    Web& web = WebServices::Install(std::make_unique<Web>());
    const engine::Json loop = engine::Json::Members{{"name", "lo"}, {"hardwareAddress", "000000000000"}};
    const engine::Json card = engine::Json::Members{{"name", "eth0"}, {"hardwareAddress", "00112233AABB"}};
    engine::Device::Set("interfaces", engine::Json::List{loop, card});

    PCReportManager& reports = PCReportManager::GetInstance();
    web.answer = R"({"code":0,"data":{"sid":"visit & more"}})";
    reports.OpenGame();
    EXPECT_THAT(web.asked, HasSubstr("micro/data/startup?appID=1&channelID=1&deviceID=00112233AABB&deviceOS=5"));
    web.answer = R"({"data":{"userId":"55"}})";
    engine::Device::Set("interfaces", engine::Json::List{loop});
    reports.UserLogin();
    EXPECT_THAT(web.asked, HasSubstr("&deviceID=00112233AABB&")) << "still the same device";
    EXPECT_THAT(web.asked, HasSubstr("&sid=visit%20%26%20more&time="));
    const std::string query = web.asked.substr(web.asked.find('?') + 1);
    std::string toSign = query.substr(0, query.find("sign="));
    toSign.replace(toSign.find("visit%20%26%20more"), 18, "visit & more");
    EXPECT_EQ(query.substr(query.find("sign=") + 5), engine::Md5Of(toSign + "key=secret"));
    reports.UpdateUserEx(3, 9, "A&nn", 2, 30);
    EXPECT_THAT(web.asked, HasSubstr("&dataType=3&userID=55&serverID=0&serverName=&roleID=9&roleName=A%26nn&roleLevel=30"
                                     "&roleCareer=2"));

    struct Game : EntityServices {
        std::optional<UserFacts> User() override {
            return UserFacts{.roleId = 9, .roleName = "Ann", .roleLevel = 30, .occupation = PBProto::EOccupation_2};
        }
    };
    EntityServices::Install(std::make_unique<Game>());
    reports.UpdateUser(4, 0);
    EXPECT_THAT(web.asked, HasSubstr("&dataType=4&userID=55&serverID=0&serverName=&roleID=9&roleName=Ann&roleLevel=30"
                                     "&roleCareer=EOccupation_2"));
    reports.UpdateUser(4, 31);
    EXPECT_THAT(web.asked, HasSubstr("&roleLevel=31&"));
    engine::EndServices();
}
