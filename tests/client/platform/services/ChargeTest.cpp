/*
 * Drives orders and payments from the client's request methods to a local web server, a recording
 * SDK and a recorder of Lua calls. The fixture points the charge addresses at that server and
 * keeps what it was asked, so a test starts an order, steps the frame and web loop until an effect
 * shows, and then compares the query, the SDK order or the script call. The singletons outlive a
 * single call, which is why lobby data changed by a test is put back at its end. Two tests check
 * parsing of server answers alone and need no stepping.
 */
#include "client/core/base/OwnChannel.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "client/platform/lobby/LaunchInfo.h"
#include "client/platform/sdk/SDKInterfaceDefault.h"
#include "client/platform/services/ChargeManager.h"
#include "client/platform/services/ChargeOrders.h"
#include "client/platform/services/CustomerService.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/web/WebRequestorManager.h"
#include "devserver/operator/PlayerServices.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/frame/Frame.h"
#include "tests/support/Browser.h"
#include "tests/support/entities/EntityWorld.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Takes the place of the payment SDK and keeps the orders it is handed, so that a test can count
// them and look at their fields.
struct Sdk : SDKInterfaceDefault {
    std::vector<ZkPayParams> orders;
    void Pay(const ZkPayParams& order) override { orders.push_back(order); }
};

// The members are declared in the order they need each other: the handler of web uses services,
// lock, asked and answer, so those have to be built before it and destroyed after it.
class ChargeTest : public testing::Test {
protected:
    // Members are complete before this body runs, so web already has its address here. The role id
    // 9, level 30, game id 2 and channel 77 set below come back in the expected queries.
    ChargeTest() {
        InstallEntities();
        world.AnnounceUser(R"(role_main_data { role_id: 9 role_name: "A&n=n" xiuwei_level: 30 })");
        ServerManager::instance().serverName = "East & West";
        ServerManager::instance().gameId = 2;
        const std::string server = web.Address().substr(std::string("http://").size());
        OwnChannel().set_chargeurl("http://{0}/charge_new_bill");
        OwnChannel().set_notifyurl("http://{0}/zk_charge_push");
        OwnChannel().set_chid("77");
        ChargeManager::GetInstance().SetChargeUrl(server, 1);
        ChargeManager::GetInstance().SetChargeUrl(server, 2);
    }

    // Runs frames and web requests for up to 2000 rounds with a pause of 2 ms, thus at least 4
    // seconds, before giving up. A condition that is never true uses up the whole time, which is
    // how the tests give an unwanted request the chance to appear.
    bool StepUntil(const std::function<bool()>& isMet) {
        for (int i = 0; i < 2000 && !isMet(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            engine::Frame::Step(0.002);
            WebRequestorManager::GetInstance().OnUpdate(0.002f);
        }
        // Asked once more because the last round may have met the condition just as the count ran
        // out.
        return isMet();
    }

    PlayerServices services;
    std::mutex lock;
    std::vector<HttpRequest> asked;
    // While this is set, it replaces the usual answer for whatever address is asked.
    std::optional<std::string> answer;
    // The guard is held until the answer is made, so requests are recorded and answered one after
    // the other, and a test that polls asked while requests may still come takes the same lock.
    HttpServer web{[this, usual = ByEndPoint(services.EndPoints())](const HttpRequest& request) {
        const std::lock_guard guard(lock);
        asked.push_back(request);
        return answer ? HttpAnswer{.body = *answer} : usual(request);
    }};
    engine::LogCapture log;
    EntityWorld world;
    Sdk& sdk = SdkServices::Install(std::make_unique<Sdk>());
    LuaCallRecorder& lua = world.lua();
};

}

TEST_F(ChargeTest, TheScriptsHearOfAnOrder) {
    ChargeOrders& orders = ChargeOrders::GetInstance();
    // The order's values reappear in the query below: charge 7, price 600, number 3. The & in the
    // product id would split the query if it were sent unescaped.
    orders.ChargeReadyRequest({7, "gems & more", 600, 3});
    ASSERT_TRUE(StepUntil([&] { return lua.Heard("CallMethodFromCS.ChargeReadySuc(0, \"bill-1\", 7)"); }));
    // The text is compared as a whole, so the order of the fields and the difference between
    // numbers and strings count too: ch_id is the string 77, while game_id is the number 2.
    EXPECT_EQ(ReadQuery(asked.at(0).query)["json_data"],
              R"({"account_id":0,"role_id":9,"game_id":2,"gateway_id":0,"product_price":600,"product_num":3,)"
              R"("product_id":"gems & more","charge_id":7,"currency":"RMB","role_level":30,"account_from":"",)"
              R"("ch_id":"77"})");
    EXPECT_FALSE(log.Contains("json_data")) << "queries are not logged";

    // One above the highest price makes the server refuse, and the scripts hear code 3 instead of
    // 0. Order 8 comes while order 7 still waits for its answer and is dropped, so the server has
    // seen two requests in total and not three.
    orders.ChargeReadyRequest({7, "gems", PlayerServices::HighestPrice + 1, 1});
    orders.ChargeReadyRequest({8, "gems", 1, 1});
    EXPECT_TRUE(StepUntil([&] { return lua.Heard("CallMethodFromCS.ChargeReadySuc(3, \"bill-2\", 7)"); }));
    EXPECT_EQ(asked.size(), 2u) << "one order at a time";

    // Without the player's entity no order goes out. Stepping through the full time shows that the
    // request is not merely late.
    world.entities().RemoveAllEntity();
    orders.ChargeReadyRequest({7, "gems", 600, 3});
    StepUntil([] { return false; });
    EXPECT_EQ(asked.size(), 2u);
}

TEST_F(ChargeTest, AnswersThatAreNone) {
    // An empty text, an array, an object without a charge_id and one whose charge_id is no number:
    // none of them yields a bill.
    for (const char* text : {"", "[]", R"({"return_code":0,"charge_bill_detail":"no error"})", R"({"charge_id":"x"})"})
        EXPECT_FALSE(PlatChargeBillCharging::Read(text)) << text;
    // A number may also come as text, here the return code 5, and fields that are left out do not
    // spoil the bill.
    const auto bill = PlatChargeBillCharging::Read(R"({"return_code":"5","charge_id":7,"qr_code":"q"})");
    ASSERT_TRUE(bill);
    EXPECT_EQ(bill->m_return_code, 5);
    EXPECT_EQ(bill->m_charge_id, 7);
    EXPECT_EQ(bill->m_qr_code, "q");
}

TEST_F(ChargeTest, ThePlatformsPageIsSigned) {
    OwnChannel().set_qh_payurl("http://pay/S{0}/{1}");
    QhGameMsg::QhGameInfo::Instance().uid = "123";
    // Calling PayInfo directly with fixed values makes the signature repeatable, so a change in
    // what is signed or in its order shows up here.
    EXPECT_THAT(ChargeOrders::PayInfo({.m_charge_id = 7}, 600, "123"), HasSubstr("47e2f68338e6f1040112a1f73a0f5e73"));
    ChargeOrders::GetInstance().ChargeReady360Request({7, "gems", 600, 1});
    ASSERT_TRUE(StepUntil([&] { return !sdk.orders.empty(); }));
    // The signed page travels in the notify address of the SDK order, with 0 in place of {0}; the
    // product id stays empty.
    EXPECT_THAT(sdk.orders[0].payNotifyUrl, testing::StartsWith("http://pay/S0/"));
    EXPECT_EQ(sdk.orders[0].productId, "");
    // The info is shared by the whole process, so the user id would otherwise reach the tests that
    // follow.
    QhGameMsg::QhGameInfo::Instance() = {};
}

TEST_F(ChargeTest, TheLobbysKeyComesFirst) {
    // Entries are split at semicolons and pair an id with a name. The one without a comma is
    // passed over, and pID 202 still finds union behind it.
    OwnChannel().set_qq_pflist("101,qqgame;broken;202,union");
    OwnChannel().set_qq_pfkey_url(web.Address() + "/key?openid={0}&openkey={1}&appid={2}&pf={3}");
    QQGameMsg::QQGameInfo& lobby = QQGameMsg::QQGameInfo::Instance();
    EXPECT_EQ(ChargeOrders::GetPf(), "qqgame");
    lobby = {.openID = "a&b", .openKey = "secret", .pID = "202"};
    EXPECT_EQ(ChargeOrders::GetPf(), "union");
    // Both requests of this test get this answer: first the one for the key, then the order, which
    // has to carry the pfkey found here.
    answer = R"({"ret":0,"pfkey":"platform-key"})";
    ChargeOrders::GetInstance().ChargeReadyQQRequest({7, "gems", 600, 3, "Gems", "Some {0}"});
    // The second request is itself the sign to wait for, and the server may be adding to the list
    // meanwhile, hence the lock.
    ASSERT_TRUE(StepUntil([&] {
        const std::lock_guard guard(lock);
        return asked.size() == 2;
    }));
    EXPECT_EQ(ReadQuery(asked[0].query)["openid"], "a&b");
    auto query = ReadQuery(asked[1].query);
    // Joined in one string, these show that the key came from the first answer, the name from the
    // list and the openkey from the lobby.
    EXPECT_EQ(query["pfkey"] + query["pf"] + query["openkey"], "platform-keyunionsecret");
    EXPECT_THAT(query["json_data"], HasSubstr(R"("payitem":"7*3*1","goodsmeta":"U29tZSBHZW1z")"));
    EXPECT_FALSE(log.Contains("secret") || log.Contains("platform-key"));
    lobby = {};
}

TEST_F(ChargeTest, OutsideTheLobbyItsDialogTakesTheOrder) {
    const ScratchFolder folder;
    const Browser opener(folder.Path());
    // The test's own program is set as the opener, so the address is recorded in the scratch
    // folder instead of being shown in a real browser.
    engine::Device::Set("addressOpener", opener.Program());
    OwnChannel().set_qq_canurl("http://pay/?appid={0}&{1}");
    ChargeManager::QQPC_AppId = "31";
    ChargeOrders::GetInstance().ChargeReadyQQRequest({7, "gems", 600, 3, "Gems", "Some {0}"});
    ASSERT_TRUE(StepUntil([&] { return !opener.Opened().empty(); }));
    // With no lobby data the order becomes an address for the lobby's dialog. The app id 31 fills
    // {0} and the order fills {1}, percent-encoded, so %7B is the opening brace of its JSON.
    EXPECT_THAT(opener.Opened(), testing::StartsWith("qqgameprotocol:///openembedwebdialog Caption=支付 Width=800 "
                                                     "Height=500 New=1 Url=http://pay/?appid=31&json_%7B"));
    EXPECT_THAT(opener.Opened(), HasSubstr("%22payitem%22%3A%227%2A3%2A1%22"));
}

TEST_F(ChargeTest, PaymentsNameTheBuyer) {
    const ChargeManager& charges = ChargeManager::GetInstance();
    // A charge id of 0 is no purchase and must not reach the SDK, so one order is expected from
    // these two calls.
    charges.Payment({.chargeId = 0});
    charges.Payment({.chargeId = 7, .amount = 60, .price = 6, .des = "Gems", .extension = "x", .productId = "p"});
    ASSERT_EQ(sdk.orders.size(), 1u);
    const ZkPayParams& order = sdk.orders[0];
    EXPECT_THAT((std::vector{order.productId, order.productName, order.productDesc, order.serverId, order.roleId}),
                ElementsAre("p", "Gems", "Gems", "0", "9"));
    // The amount of 60 does not become the number bought, which stays 1.
    EXPECT_EQ(order.buyNum, 1);
    EXPECT_EQ(order.payNotifyUrl, web.Address() + "/zk_charge_push");

    ChargeManager::NotifySignature = "0123456789abcdef0123456789abcdef";
    // This way goes to the notify address on the server instead of the SDK, so the test waits for
    // the server to count a payment. The price of 6 arrives as 6000, and the & in the extension
    // has to survive the query.
    charges.Paymentoff({.chargeId = 7, .price = 6, .extension = "a&b"});
    ASSERT_TRUE(StepUntil([&] { return services.Payments() == 1; }));
    auto query = ReadQuery(asked.back().query);
    EXPECT_EQ(query["money"] + " " + query["extension"] + " " + query["channelID"] + " " + query["roleID"],
              "6000 a&b 77 9");
    EXPECT_EQ(query["userID"], std::to_string(EntityWorld::User));
    // The key used for signing must not be written to the log.
    EXPECT_FALSE(log.Contains("0123456789abcdef"));
}

TEST(CustomerTest, ReadsWhatIsKnownOfAPlayer) {
    // Null is accepted for the money and the time of the last order, but not for the user id, as
    // the broken texts below show.
    const std::string whole = R"({"state":1,"msg":"ok","data":{"userId":5,"statisMoney":null,"lastOrderTime":null,)"
                              R"("lastOrderMoney":20}})";
    const auto customer = CustomerService::ReadCustomer(whole);
    ASSERT_TRUE(customer);
    EXPECT_EQ(customer->data().userid(), 5);
    EXPECT_EQ(customer->data().lastordermoney(), 20);
    // These lack the data or the user id, or hold a null or a word as user id, or an empty text
    // where the money should be. Each gives no customer at all rather than a half-filled one.
    for (const char* broken : {"", R"({"state":1})", R"({"data":{"lastOrderTime":"","lastOrderMoney":0}})",
                               R"({"data":{"userId":null,"statisMoney":0,"lastOrderTime":"","lastOrderMoney":0}})",
                               R"({"data":{"userId":"x","statisMoney":0,"lastOrderTime":"","lastOrderMoney":0}})",
                               R"({"data":{"userId":5,"statisMoney":"","lastOrderTime":"","lastOrderMoney":0}})"})
        EXPECT_FALSE(CustomerService::ReadCustomer(broken)) << broken;
    EXPECT_EQ(CustomerService::Signature("n", "1", "t", "k").size(), 40u);
    engine::EndServices();
}
