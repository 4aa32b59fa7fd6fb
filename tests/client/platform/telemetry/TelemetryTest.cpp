/*
 * Sends start-up milestones and events through StartUpLogUtil and EventPush, and checks the web
 * addresses that come of them. SentRequests stands in for the web services: it keeps each address
 * in a list instead of opening it, and the tests read that list through TakeSent and ValueOf. The
 * switch and the two push addresses in the channel settings decide what goes out and what waits,
 * so the order in which a test sets them is part of what it checks.
 */
#include "client/core/base/Account.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/ServerServices.h"
#include "client/core/neighbours/WebServices.h"
#include "client/platform/lobby/LaunchInfo.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Server : ServerServices {
    std::int32_t GatewayId() override { return 5; }
    std::uint32_t GameId() override { return 3; }
};

// The expectations run inside the call, so a request with another timeout or with a retry fails in
// the test that caused it.
struct SentRequests : WebServices {
    bool StartWebRequest(const std::string& url, Callback, int timeout, bool retryOnce) override {
        EXPECT_EQ(timeout, 10000);
        EXPECT_FALSE(retryOnce);
        addresses.push_back(url);
        return true;
    }
    // Keeps the callback before passing the request on, so that a test can end the request itself.
    // The address joins the same list as the others.
    bool StartWebQQPushRequest(const std::string& url, Callback done, int timeout, bool retryOnce) override {
        ended = done;
        return StartWebRequest(url, done, timeout, retryOnce);
    }
    void ClearQQWebRequest() override { ++cleared; }

    std::vector<std::string> addresses;
    Callback ended;
    int cleared = 0;
};

struct Player : EntityServices {
    std::optional<UserFacts> User() override { return UserFacts{.roleId = 9}; }
};

// One value of an address's query, as the receiver reads it.
std::string ValueOf(const std::string& address, std::string_view key) {
    // Without a question mark find gives npos, and npos + 1 is 0, so the whole text is then read
    // as the query.
    for (const std::string_view pair : engine::Split(std::string_view(address).substr(address.find('?') + 1), '&')) {
        // The equals sign belongs to the comparison: a search for "start" must not find
        // "start_time=2".
        if (pair.starts_with(std::string(key) + "="))
            return engine::DecodeComponent(pair.substr(key.size() + 1));
    }
    return "none";
}

class TelemetryTest : public testing::Test {
protected:
    ~TelemetryTest() override { engine::EndServices(); }

    // "receiver action" of each report since the last time.
    std::vector<std::string> TakeSent() {
        std::vector<std::string> sent;
        // The exchange empties the list while the loop reads the old one, so a report is never
        // seen twice.
        for (const std::string& address : std::exchange(web.addresses, {}))
            sent.push_back(address.substr(0, address.find('?')) + " " + ValueOf(address, "action_id"));
        return sent;
    }

    StartUp::ADIDConfig& channel = OwnChannel();
    SentRequests& web = WebServices::Install(std::make_unique<SentRequests>());
};

}

TEST_F(TelemetryTest, MilestonesWaitForTheirAddressAndKeepTheirOrder) {
    // Neither receiver has an address yet, so these milestones have to be kept.
    StartUpLogUtil::AddTavoLog("n00001");
    StartUpLogUtil::AddLog("Start");
    channel.set_openqqpush(true);
    StartUpLogUtil::AddTavoLog("n10001");
    StartUpLogUtil::AddLog("Next");
    EXPECT_THAT(TakeSent(), IsEmpty());

    // An address alone sends nothing. "Third" belongs to the platform, so it does not set the
    // publisher's waiting milestones going either; the next one of the publisher's own does, and
    // they leave oldest first.
    channel.set_tavopushurl("publisher");
    StartUpLogUtil::AddLog("Third");
    EXPECT_THAT(TakeSent(), IsEmpty());
    StartUpLogUtil::AddTavoLog("n10003");
    EXPECT_THAT(TakeSent(), ElementsAre("publisher n00001", "publisher n10001", "publisher n10003"));

    // This address ends in a question mark and the publisher's has none, yet TakeSent can cut both
    // at one. "Last" takes the three waiting milestones along, each with "new" before its name.
    channel.set_qq_pushurl("platform?");
    StartUpLogUtil::AddTavoLog("n10010");
    StartUpLogUtil::AddLog("Last");
    EXPECT_THAT(TakeSent(), ElementsAre("publisher n10010", "platform newStart", "platform newNext",
                                        "platform newThird", "platform newLast"));

    // The switch silences the platform only; the publisher still gets its report.
    channel.set_openqqpush(false);
    StartUpLogUtil::AddLog("Unwanted");
    StartUpLogUtil::AddTavoLog("n10013");
    EXPECT_THAT(TakeSent(), ElementsAre("publisher n10013"));
}

TEST_F(TelemetryTest, DurationsCountWithinTheirChannel) {
    channel.set_openqqpush(true);
    channel.set_qq_pushurl("platform?");
    channel.set_tavopushurl("publisher");
    // The steps of 2, 0.5 and 1 seconds put the three reports at 2, 2.5 and 3.5.
    engine::Frame::Step(2);
    StartUpLogUtil::AddTavoLog("a");
    engine::Frame::Step(0.5);
    StartUpLogUtil::AddLog("b");
    engine::Frame::Step(1);
    StartUpLogUtil::AddTavoLog("c");
    ASSERT_EQ(web.addresses.size(), 3u);
    // The duration reaches back to the last report of the same receiver: "c" at 3.5 follows "a" at
    // 2, which makes 1.5, and not "b" at 2.5. The first report of each receiver has 0.
    const struct {
        const char *mark, *start, *duration, *frame;
    } expected[] = {{"", "2", "0", "1"}, {"_", "2.5", "0", "2"}, {"", "3.5", "1.5", "3"}};
    const std::string run = ValueOf(web.addresses[0], "guid");
    EXPECT_THAT(run, testing::MatchesRegex("[0-9a-f]{32}"));
    for (std::size_t i = 0; i < 3; ++i) {
        const auto [mark, start, duration, frame] = expected[i];
        // The platform's keys carry an underscore, so its run is looked up as "_guid" and the
        // publisher's as "guid".
        const auto value = [&](const char* key) { return ValueOf(web.addresses[i], std::string(mark) + key); };
        EXPECT_EQ(value("guid"), run);
        EXPECT_EQ(value("start_time"), start);
        EXPECT_EQ(value("duration"), duration);
        EXPECT_EQ(value("frame"), frame);
    }
}

TEST_F(TelemetryTest, TheReceiverReadsEveryValueAsItWas) {
    // The blank, the ampersand and the equals sign would each break the query if they went out
    // unescaped.
    engine::Device::Set("identifier", "a b&c=d");
    // The 999 milliseconds are cut off, not rounded up: client_second stays 1700000000.
    engine::Clock::SetUnixMilliseconds(1'700'000'000'999);
    EntityServices::Install(std::make_unique<Player>());
    ServerServices::Install(std::make_unique<Server>());
    Account::Get().id = 8;
    QQGameMsg::QQGameInfo::Instance().openID = "f=1";
    channel.set_chid("7");
    // The extra key gets an underscore in front, "reason" becoming "_reason", and text is escaped
    // byte by byte, so that é turns into %C3%A9.
    EventPush::QQPush("_登录失败", "lobby?", {"reason"}, {"{\"n\":\"é&b c\"}"});
    EXPECT_THAT(
        web.addresses,
        ElementsAre("lobby?action_id=_%E7%99%BB%E5%BD%95%E5%A4%B1%E8%B4%A5&dev_identity=a%20b%26c%3Dd"
                    "&account_id=8&role_id=9&client_second=1700000000&game_id=3&gateway_id=5&ch_id=7&openid=f%3D1"
                    "&os=unknown&bit=unknown&_reason=%7B%22n%22%3A%22%C3%A9%26b%20c%22%7D"));
    QQGameMsg::QQGameInfo::Instance() = {};
    // Ends the kept request by hand. Its callback has to clear the web request even when the
    // answer is empty.
    web.ended("", false);
    EXPECT_EQ(web.cleared, 1);

    // Two lists of unequal length are reported in the log and do not throw. The capture has to
    // stand before the push to hear it.
    const engine::LogCapture log;
    EventPush::QQPush("lost", "lobby?", {}, {"a value without its key"});
    EXPECT_TRUE(log.Contains("QQPush + "));
}
