/*
 * These tests drive ZkSDKInterface through start, login, payment and exit against a desktop
 * channel whose answers are read from a phone.json in a scratch folder. Answer rewrites that file,
 * Start begins the SDK, and Steps runs the frames in which replies arrive, so most checks come a
 * frame after the request. What the game hears is collected in told, what the scripts hear in lua,
 * and what the channel was asked in NotedSdk.
 */
#include "client/core/base/OmbrinGame.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/platform/android/DesktopAndroid.h"
#include "client/platform/sdk/DesktopChannelSdk.h"
#include "client/platform/sdk/QuickSDKEventHandle.h"
#include "client/platform/sdk/ZkSDKCallback.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "engine/assets/AssetTypes.h"
#include "engine/base/Service.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Frame.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Makes itself the game's instance, so that code asking for the game reaches this stub. Quitting
// is counted and nothing is closed.
struct Root : OmbrinGame {
    Root() { s_instance = this; }
    void StartGame() override {}
    void SetChannelUrl2Lua(const std::string&) override {}
    void OnUpdateEnd() override {}
    void OnQuitGame() override { ++quits; }
    void AndroidCheckServiceRuning() override {}
    void SetAvatarLightStatus(bool) override {}
    void SetBackGroundFrameRate() override {}

    int quits = 0;
};

struct LoadingScreen : LoadingServices {
    void SetLoadingText(const std::string& shown) override { text = shown; }
    std::string text;
};

// Writes down what it is asked for.
struct NotedSdk : DesktopChannelSdk {
    void Init(engine::Ref<ChannelSdkListener> listener) override {
        // A silent channel is counted as started but never gets its listener, so neither success
        // nor failure is reported.
        ++starts;
        if (!isSilent)
            DesktopChannelSdk::Init(listener);
    }
    void Login() override {
        ++logins;
        DesktopChannelSdk::Login();
    }
    void Pay(const ChannelOrder& asked, const ChannelRole& payer) override {
        order = asked;
        role = payer;
        DesktopChannelSdk::Pay(asked, payer);
    }
    // The three role reports are written down and not handed on to the desktop channel.
    void CreateRole(const ChannelRole& told) override { Report("created", told); }
    void EnterGame(const ChannelRole& told) override { Report("entered", told); }
    void UpdateRole(const ChannelRole& told) override { Report("changed", told); }
    void Exit() override {
        ++exits;
        DesktopChannelSdk::Exit();
    }
    void ExitGame() override { ++ends; }
    void Report(const char* what, const ChannelRole& told) {
        role = told;
        reports.push_back(what);
    }

    bool isSilent = false;
    int starts = 0, logins = 0, exits = 0, ends = 0;
    ChannelOrder order;
    ChannelRole role;
    std::vector<std::string> reports;
};

class SdkTest : public testing::Test {
protected:
    SdkTest() {
        engine::Folders::Use({{}, m_folder / "resources", m_folder / "data", {}});
        engine::AddAssetTypes();
        engine::CopyFile(SourceFolder() + "/content/resources/system_static_string.txt",
                         m_folder / "resources/system_static_string.txt");
        Answer("{}");
        // The parts are joined by single spaces, so a login without name and token leaves "in " or
        // "refused " with one more space behind it.
        sdk.OnLoginSuc = engine::Delegate<void(const ZkLoginResult&)>([this](const ZkLoginResult& result) {
            told.push_back((result.isSuc ? "in " : "refused ") + result.username + " " + result.token);
        });
        sdk.OnLogout = engine::Delegate<void()>([this] { told.push_back("out"); });
        sdk.OnSwitchLogout = engine::Delegate<void()>([this] { told.push_back("switch"); });
    }
    ~SdkTest() override {
        // The services end before the folders are reset, and the scratch folder, being a member,
        // goes after both.
        engine::EndServices();
        engine::Folders::Use({});
    }

    // How the channel SDK answers from now on.
    void Answer(const std::string& channelSdk) {
        // The text is pasted in as a JSON value, so it has to be valid JSON itself: "{}" sets
        // nothing special.
        engine::ReplaceFile(m_folder / "data/client/phone.json", "{\"channelSdk\": " + channelSdk + "}");
    }
    void Start() {
        sdk.Init();
        Steps(2);
    }
    static void Steps(int count) {
        while (count-- > 0)
            engine::Frame::Step(0.02);
    }
    void Send(const char* message, const std::string& text = {}) {
        Android::Send(message, text);
        Steps(1);
    }
    // Empties the list, so each check sees just what came since the one before.
    std::vector<std::string> TakeTold() { return std::exchange(told, {}); }

    ScratchFolder m_folder;
    LuaCallRecorder lua;
    Root& root = *engine::Object::Create("GameManager")->AddComponent<Root>();
    LoadingScreen& screen = LoadingServices::Install(std::make_unique<LoadingScreen>());
    NotedSdk& channel = ChannelSdk::Install(std::make_unique<NotedSdk>());
    ZkSDKInterface& sdk = ZkSDKInterface::Instance();
    std::vector<std::string> told;
};

constexpr const char* Ann = R"({"account": {"userId": "7", "userName": "Ann", "token": "t"}})";

}

TEST_F(SdkTest, AFailedStartIsSaidAndTriedAgain) {
    Answer(R"({"starts": false})");
    Start();
    EXPECT_FALSE(OmbrinGame::s_SDKInitialized);
    EXPECT_NE(screen.text, "");
    Answer("{}");
    // One long frame brings on the second try, which reads the new answer. Its success also takes
    // the message off the screen.
    engine::Frame::Step(3);
    Steps(1);
    EXPECT_TRUE(OmbrinGame::s_SDKInitialized);
    EXPECT_EQ(screen.text, "");
    EXPECT_EQ(channel.starts, 2);
}

TEST_F(SdkTest, AStartThatTakesLongIsSaid) {
    channel.isSilent = true;
    Start();
    EXPECT_EQ(screen.text, "");
    // After 15 seconds without a reply the player is told, but the channel isn't started a second
    // time.
    engine::Frame::Step(15);
    EXPECT_NE(screen.text, "");
    EXPECT_EQ(channel.starts, 1);
}

TEST_F(SdkTest, ALoginIsKeptUntilTheLogout) {
    Answer(Ann);
    // A login before the start doesn't reach the channel and isn't made up for later.
    sdk.Login();
    EXPECT_EQ(channel.logins, 0);
    Start();
    sdk.Login();
    // The second call finds a login under way and adds no other, so a single result arrives.
    sdk.Login();
    EXPECT_EQ(channel.logins, 1);
    Steps(1);
    EXPECT_THAT(TakeTold(), ElementsAre("in Ann t"));
    // With an account at hand, the kept result is told again at once and the channel isn't asked.
    sdk.SwitchAccount();
    EXPECT_THAT(TakeTold(), ElementsAre("in Ann t"));
    EXPECT_EQ(channel.logins, 1);

    sdk.Logout();
    Steps(1);
    EXPECT_THAT(TakeTold(), ElementsAre("out"));
    // The channel asks for the next account at once.
    EXPECT_EQ(channel.logins, 2);
    Steps(1);
    EXPECT_THAT(TakeTold(), ElementsAre("in Ann t"));
}

TEST_F(SdkTest, AnotherAccountTakesThePlaceOfTheFirst) {
    Answer(Ann);
    Start();
    sdk.Login();
    Steps(1);
    TakeTold();
    QuickSDKEventHandle::instance()->onSwitchAccountSuccess({"8", "Bob", "u"});
    // The old account leaves before the new one enters, both within the call. The new one is then
    // the kept result for a later Login.
    EXPECT_THAT(TakeTold(), ElementsAre("out", "in Bob u"));
    sdk.Login();
    EXPECT_THAT(TakeTold(), ElementsAre("in Bob u"));
    EXPECT_EQ(channel.logins, 1);
}

TEST_F(SdkTest, AFailingHandlerDoesNotHoldUpTheNextLogin) {
    Answer(Ann);
    Start();
    sdk.Login();
    Steps(1);
    // The handler throws in the middle of the logout, and the channel must still be asked for the
    // next account.
    sdk.OnLogout = engine::Delegate<void()>([] { throw std::runtime_error("broken"); });
    sdk.Logout();
    Steps(1);
    EXPECT_EQ(channel.logins, 2);
}

TEST_F(SdkTest, AFailedLoginIsToldToTheScripts) {
    Answer(R"({"logsIn": false})");
    Start();
    sdk.Login();
    Steps(5);
    // A refused login reaches the scripts as one event and isn't repeated by itself, even after
    // five frames. A later Login starts afresh.
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.PushClientEvent(2018, true, 0, {false, \"\"})"));
    EXPECT_EQ(channel.logins, 1);
    Answer(Ann);
    sdk.Login();
    Steps(1);
    EXPECT_THAT(TakeTold(), ElementsAre("in Ann t"));
}

TEST_F(SdkTest, ALoginFailsWhenNobodyChecksItsToken) {
    Answer(R"({"checksToken": true, "account": {"userId": "7", "userName": "Ann", "token": "t"}})");
    Start();
    sdk.Login();
    // After 19 seconds the check of the token is still being waited for; two more and it counts as
    // a failed login, with the same event as a refusal and no call of OnLoginSuc.
    engine::Frame::Step(19);
    EXPECT_THAT(lua.TakeCalls(), IsEmpty());
    engine::Frame::Step(2);
    Steps(1);
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("CallMethodFromCS.PushClientEvent(2018, true, 0, {false, \"\"})"));
    EXPECT_THAT(TakeTold(), IsEmpty());
}

TEST_F(SdkTest, ReadsTheLoginsOfTheAndroidSide) {
    sdk.Init();
    const struct {
        const char* json;
        std::vector<std::string> told;
    } cases[] = {
        {R"({"isSuc": true, "username": "Ann", "token": 12})", {"in Ann 12"}},
        {R"({"isSuc": "TRUE", "username": "Ann"})", {"in Ann "}},
        {"{}", {"refused  "}},
        {R"({"isSuc": 1, "username": "Ann"})", {}},
        {"[]", {}},
        {"token", {}},
    };
    // An empty expectation means that the handler wasn't called at all, which differs from being
    // told of a refusal.
    for (const auto& [json, expected] : cases) {
        Send("OnLoginSuc", json);
        EXPECT_EQ(TakeTold(), expected) << json;
    }
}

TEST_F(SdkTest, PassesMessagesOn) {
    sdk.Init();
    ZkSDKCallback& callback = ZkSDKCallback::InitCallback();
    callback.OnVideoChosen = engine::Delegate<void(const std::string&)>(
        [this](const std::string& path) { told.push_back("video " + path); });
    callback.OnPhotoTaken = engine::Delegate<void()>([this] { told.push_back("photo"); });
    const struct {
        const char *message, *text;
        std::vector<std::string> told, calls;
    } cases[] = {
        {"onBindState", "1", {}, {"CallMethodFromCS.OnBindStateBack(1, 0)"}},
        {"onPhoneBind", "1", {}, {"CallMethodFromCS.OnBindStateBack(1, 1)"}},
        {"onPhoneBind", "2", {}, {"CallMethodFromCS.OnBindStateBack(0, 0)"}},
        {"onBindState", "", {}, {}},
        {"PicCallFunc", "a.mp4", {"video a.mp4"}, {}},
        {"PicCallFunc", "", {}, {}},
        {"HeadImageCallBack", "", {"photo"}, {}},
        {"HeadImageCallBack", "{}", {}, {}},
        {"HeadImageUploadCallback", "done", {}, {"CallMethodFromCS.OnCustomHeadUploaded()"}},
        {"OnSwitchLogin", "", {"switch", "out"}, {}},
    };
    for (const auto& [message, text, expected, calls] : cases) {
        Send(message, text);
        EXPECT_EQ(TakeTold(), expected) << message << " " << text;
        EXPECT_EQ(lua.TakeCalls(), calls) << message << " " << text;
    }
    EXPECT_EQ(sdk.getRegion(), "USD");
    // Text that isn't a JSON object leaves the region as it was.
    Send("SetRegion", "EUR");
    EXPECT_EQ(sdk.getRegion(), "USD");
    Send("SetRegion", R"({"region": "EUR"})");
    EXPECT_EQ(sdk.getRegion(), "EUR");
    Send("AppropriateCallBack", "http://game.test/age");
    // An empty address doesn't wipe out the one received before.
    Send("AppropriateCallBack");
    EXPECT_EQ(OmbrinGame::s_appropriateURL.Get(), "http://game.test/age");
}

TEST_F(SdkTest, ThePhoneVibrates) {
    int felt = 0;
    engine::Device::SetVibrator([&] { ++felt; });
    sdk.triggerVibrate({0, 15}, -1);
    EXPECT_EQ(felt, 1);
}

TEST_F(SdkTest, AnOrderNamesTheProductTwice) {
    // The price is passed as it stands: buying 3 at 6.5 gives an amount of 6.5 and a count of 1,
    // not 19.5. The level turns into text, and a creation time that wasn't given becomes "-1".
    sdk.Pay({.productId = "gem", .productName = "Gem", .price = 6.5, .buyNum = 3, .roleName = "Ann", .roleLevel = 12});
    EXPECT_EQ(channel.order.goodsId, "gem");
    EXPECT_EQ(channel.order.cpOrderId, "gem");
    EXPECT_EQ(channel.order.price, 6.5);
    EXPECT_EQ(channel.order.amount, 6.5);
    EXPECT_EQ(channel.order.count, 1);
    EXPECT_EQ(channel.role.roleLevel, "12");
    EXPECT_EQ(channel.role.roleCreateTime, "-1");

    sdk.Pay({.price = 2, .roleId = "9", .payNotifyUrl = "http://notices"});
    EXPECT_EQ(channel.order.price, 2) << "some channels know their goods by the price alone";
}

TEST_F(SdkTest, APaymentSucceedsFailsOrIsCancelled) {
    struct Purse : QuickSDKEventHandle {
        void onPaySuccess(const ChannelPayResult& result) override {
            heard.push_back("paid " + result.extraParameters);
        }
        void onPayFailed(const ChannelPayResult& result) override { heard.push_back("failed " + result.cpOrderId); }
        void onPayCancel(const ChannelPayResult& result) override { heard.push_back("cancelled " + result.cpOrderId); }
        std::vector<std::string> heard;
    };
    const auto purse = root.GetObject().AddComponent<Purse>();
    // The purse is started as a handler before the first payment, so that it hears the results.
    purse->StartSdk();
    for (const char* const payment : {"success", "failure", "cancel"}) {
        Answer(std::string("{\"payment\": \"") + payment + "\"}");
        // All three payments are made within one frame and still end differently, so the answer is
        // read when Pay is called, while the result is told in the next frame.
        sdk.Pay({.productId = "gem", .extension = "order 7"});
    }
    EXPECT_THAT(purse->heard, IsEmpty());
    Steps(1);
    EXPECT_THAT(purse->heard, ElementsAre("paid order 7", "failed gem", "cancelled gem"));
}

TEST_F(SdkTest, ReportsRolesThatAppearEnterAndRise) {
    // Six kinds of data lead to three reports, in this order. The other kinds, and the start data
    // below, add nothing.
    for (int type = 1; type <= 6; ++type)
        sdk.SubmitGameData({.dataType = type, .roleName = "Ann", .moneyNum = "50"});
    sdk.SubmitStartGameData("level_60");
    EXPECT_THAT(channel.reports, ElementsAre("created", "entered", "changed"));
    EXPECT_EQ(channel.role.balance, "50");
}

TEST_F(SdkTest, LeavesOnceASecond) {
    Answer(R"({"hasExitDialog": true})");
    Start();
    engine::Frame::Step(0.1);
    sdk.quitGame();
    // This is 0.9 seconds after the first request, so the channel isn't asked again, though
    // SDKExit still returns true. After 0.2 more, 1.1 in total, the next request gets through.
    engine::Frame::Step(0.9);
    EXPECT_TRUE(sdk.SDKExit());
    EXPECT_EQ(channel.exits, 1);
    engine::Frame::Step(0.2);
    sdk.SDKExit();
    EXPECT_EQ(channel.exits, 2);
    Steps(1);
    EXPECT_EQ(channel.ends, 2) << "whom the channel asks says yes";
    // Without a dialog of the channel the activity sees to it, and the game hears of it.
    Answer("{}");
    // Waits out the one-second limit, which would otherwise swallow the request below.
    engine::Frame::Step(2);
    sdk.SDKExit();
    Steps(1);
    EXPECT_EQ(root.quits, 1);
}
