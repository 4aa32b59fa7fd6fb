#include "client/platform/sdk/DesktopChannelSdk.h"

#include "client/platform/android/DesktopAndroid.h"
#include "client/platform/android/PhoneFile.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Timers.h"
#include "engine/runtime/Runtime.h"
#include "engine/web/Web.h"

namespace Ombrin {

using engine::Bind;
using engine::Json;
using engine::Timers;

namespace {

// Longer than the client tries to reach the server.
constexpr double TokenCheckSeconds = 20;
constexpr double PaymentNoticeSeconds = 10;

Json Answers() {
    return PhoneAnswers("channelSdk");
}

ChannelUser Account() {
    const Json account = Answers()["account"];
    return {account["userId"].Text(), account["userName"].Text(), account["token"].Text()};
}

void LogReport(const char* what, const ChannelRole& role) {
    engine::LogInfo("The channel SDK hears: {0}: {1}, level {2}, on {3}", what, role.roleName, role.roleLevel,
                    role.serverName);
}

}

std::unique_ptr<ChannelSdk> ChannelSdk::Default() {
    return std::make_unique<DesktopChannelSdk>();
}

template <class... Args>
void DesktopChannelSdk::Answer(void (ChannelSdkListener::*answer)(Args...), std::decay_t<Args>... args) {
    engine::MainThread::Post([listener = m_listener, answer, ... args = std::move(args)] {
        if (ChannelSdkListener* const present = listener.Get())
            (present->*answer)(args...);
    });
}

void DesktopChannelSdk::Init(engine::Ref<ChannelSdkListener> listener) {
    m_listener = std::move(listener);
    if (Answers()["starts"].Bool(true))
        Answer(&ChannelSdkListener::onInitSuccess);
    else
        Answer(&ChannelSdkListener::onInitFailed, "phone.json says so");
}

void DesktopChannelSdk::Login() {
    const Json answers = Answers();
    if (!answers["logsIn"].Bool(true))
        Answer(&ChannelSdkListener::onLoginFailed, "phone.json says so");
    else if (answers["checksToken"].Bool())
        CheckToken(Account().token);
    else
        LetIn();
}

void DesktopChannelSdk::LetIn() {
    m_isLoggedIn = true;
    Answer(&ChannelSdkListener::onLoginSuccess, Account());
}

void DesktopChannelSdk::CheckToken(const std::string& token) {
    if (auto* const android = dynamic_cast<DesktopAndroid*>(&Android::Get())) {
        const engine::Delegate<void(const std::string&)> checked = Bind<&DesktopChannelSdk::OnTokenChecked>(this);
        android->Set(Android::Activity, "securityPassBack",
                     [checked](const engine::ValueList& answer) { checked(answer.at(0).To<std::string>()); });
    }
    Android::Send("OnLoginSecurity", Json(Json::Members{{"token", token}}).Dump());
    Timers::After(TokenCheckSeconds, Bind<&DesktopChannelSdk::OnCheckTimedOut>(this));
}

void DesktopChannelSdk::OnTokenChecked(const std::string& answer) {
    Timers::Cancel(Bind<&DesktopChannelSdk::OnCheckTimedOut>(this));
    constexpr int Unreadable = -1;
    const Json checked = Json::Parse(answer).value_or(Json());
    if (checked["return_code"].Integer(Unreadable) == 0)
        LetIn();
    else
        Answer(&ChannelSdkListener::onLoginFailed, "the server does not know the token");
}

void DesktopChannelSdk::OnCheckTimedOut(float) {
    Answer(&ChannelSdkListener::onLoginFailed, "the token was not checked");
}

void DesktopChannelSdk::Logout() {
    if (std::exchange(m_isLoggedIn, false))
        Answer(&ChannelSdkListener::onLogoutSuccess);
}

void DesktopChannelSdk::Pay(const ChannelOrder& order, const ChannelRole&) {
    const std::string result = Answers()["payment"].Text("success");
    engine::LogInfo("The channel SDK is to take {0} for {1}: {2}", order.price, order.goodsName, result);
    const ChannelPayResult paid{"order-" + order.cpOrderId, order.cpOrderId, order.extraParameters};
    Answer(result == "success"  ? &ChannelSdkListener::onPaySuccess
           : result == "cancel" ? &ChannelSdkListener::onPayCancel
                                : &ChannelSdkListener::onPayFailed,
           paid);
    if (result == "success")
        engine::StartTask(*this, TellOperator(order));
}

engine::Task DesktopChannelSdk::TellOperator(ChannelOrder order) {
    const std::string operators = Answers()["paymentsTo"].Text();
    if (operators.empty())
        co_return;
    engine::WebRequest notice{.address = operators + "?productID=" + engine::EncodeComponent(order.goodsId) +
                                         "&extension=" + engine::EncodeComponent(order.extraParameters),
                              .timeout = PaymentNoticeSeconds};
    const engine::WebCall call = engine::Web::Start(std::move(notice));
    co_await call;
    if (!call.Result().IsFine() || call.Result().body != "SUCCESS")
        engine::LogError("The operator does not take the payment: {0}", call.Result().error);
}

void DesktopChannelSdk::CreateRole(const ChannelRole& role) {
    LogReport("a new role", role);
}
void DesktopChannelSdk::EnterGame(const ChannelRole& role) {
    LogReport("a role enters the game", role);
}
void DesktopChannelSdk::UpdateRole(const ChannelRole& role) {
    LogReport("a role has changed", role);
}

bool DesktopChannelSdk::HasExitDialog() {
    return Answers()["hasExitDialog"].Bool();
}
void DesktopChannelSdk::Exit() {
    Answer(&ChannelSdkListener::onExitSuccess);
}
void DesktopChannelSdk::ExitGame() {
    engine::Runtime::Quit();
}

std::int32_t DesktopChannelSdk::ChannelType() {
    return static_cast<std::int32_t>(Answers()["channelType"].Integer());
}

}
