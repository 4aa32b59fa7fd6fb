/*
 * A small web server plays the operator and keeps the last request, so that the test can read what
 * PCReportManager sent. The helper after sets the next answer, makes a report, and keeps the
 * client running until that answer has been read. The reports build on one another: the start
 * yields the visit's sid, the login yields the user id, and later requests carry them, so their
 * order matters.
 */
#include "client/core/base/OwnChannel.h"
#include "client/platform/reports/PCReportManager.h"
#include "devserver/web/HttpServer.h"
#include "engine/device/Device.h"
#include "engine/digest/Digest.h"
#include "engine/web/Web.h"
#include "tests/support/entities/EntityWorld.h"

using namespace Ombrin;
using testing::HasSubstr;

TEST(PCReportTest, ReportsAreSignedAndRememberTheVisit) {
    // Guards both strings, which the server's handler uses while the test runs.
    std::mutex lock;
    std::string answer, asked;
    const HttpServer web([&](const HttpRequest& request) {
        const std::lock_guard guard(lock);
        asked = request.path + "?" + request.query;
        return HttpAnswer{.body = answer};
    });
    EntityWorld world;
    OwnChannel().set_pc_appkey("secret");
    OwnChannel().set_pc_reporturl(web.Address() + "/");
    // What the operator is asked, once the client has read his answer.
    const auto after = [&](const std::string& said, const std::function<void()>& report) {
        const engine::LogCapture log;
        {
            // The lock is given back before the report is made, because the handler needs it to
            // answer.
            const std::lock_guard guard(lock);
            answer = said;
        }
        report();
        // Waits for the log line that follows a read answer, as the next report may need what was
        // in it. After 5000 rounds it gives up, and the expectation on the request decides.
        for (int i = 0; i < 5000 && !log.Contains("return_code ++"); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::Web::Update();
            world.Step(1, 0.001);
        }
        const std::lock_guard guard(lock);
        // Emptied on return, so a report that sends nothing can't pass with the request before it.
        return std::exchange(asked, {});
    };
    const engine::Json loop = engine::Json::Members{{"name", "lo"}, {"hardwareAddress", "000000000000"}};
    const engine::Json card = engine::Json::Members{{"name", "eth0"}, {"hardwareAddress", "00112233AABB"}};
    engine::Device::Set("interfaces", engine::Json::List{loop, card});

    PCReportManager& reports = PCReportManager::GetInstance();
    EXPECT_THAT(after(R"({"code":0,"data":{"sid":"visit & more"}})", [&] { reports.OpenGame(); }),
                HasSubstr("micro/data/startup?appID=1&channelID=1&deviceID=00112233AABB&deviceOS=5"));
    // With the card gone, the address can come only from what was remembered at the start.
    engine::Device::Set("interfaces", engine::Json::List{loop});
    const std::string login = after(R"({"data":{"userId":"55"}})", [&] { reports.UserLogin(); });
    EXPECT_THAT(login, HasSubstr("&deviceID=00112233AABB&")) << "still the same device";
    EXPECT_THAT(login, HasSubstr("&sid=visit%20%26%20more&time="));
    const std::string query = login.substr(login.find('?') + 1);
    std::string toSign = query.substr(0, query.find("sign="));
    // The signature covers the plain sid, although the address carries it encoded; 18 is the
    // length of the encoded form. The text ends with the "&" before "sign=", so "key=secret"
    // follows as one more parameter.
    toSign.replace(toSign.find("visit%20%26%20more"), 18, "visit & more");
    EXPECT_EQ(query.substr(query.find("sign=") + 5), engine::Md5Of(toSign + "key=secret"));

    EXPECT_THAT(after("{}", [&] { reports.UpdateUserEx(3, 9, "A&nn", 2, 30); }),
                HasSubstr("&dataType=3&userID=55&serverID=0&serverName=&roleID=9&roleName=A%26nn&roleLevel=30"
                          "&roleCareer=2"));
    world.AnnounceUser(R"(role_main_data { role_id: 9 role_name: "Ann" xiuwei_level: 30 occup_type: 2 })");
    // Level 0 means the level from the role's own data, here 30, while another number such as 31
    // replaces it.
    EXPECT_THAT(after("{}", [&] { reports.UpdateUser(4, 0); }),
                HasSubstr("&dataType=4&userID=55&serverID=0&serverName=&roleID=9&roleName=Ann&roleLevel=30"
                          "&roleCareer=EOccupation_2"));
    EXPECT_THAT(after("{}", [&] { reports.UpdateUser(4, 31); }), HasSubstr("&roleLevel=31&"));
}
