/*
 * Watches over the steps of the login with a table that gives each one its time limit, its failure
 * and perhaps a retry. Await starts the limit for one step, Arrived ends it, and OnTimeout either
 * runs the retry or drops the connection and calls Fail. Fail reports the failure, tells the
 * player and leads back to the login screen where needed. The other stretches of the login call
 * the same functions, so m_awaited and the timer have to change together.
 */
#include "client/net/login/LoginManager.h"

#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/neighbours/PanelConst.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/net/manager/NetManager.h"
#include "client/platform/telemetry/EventPush.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "engine/frame/Timers.h"

namespace Ombrin {

using engine::Timers;

namespace {

// Seconds.
constexpr double DEF_TIMEOUT = 10, DEF_LOGIN_TIMEOUT = 10, DEF_CONNECT_TIMEOUT = 8;

}

struct LoginManager::StepRow {
    LoginStep step;
    double seconds;
    // When they are over without what has to come.
    LoginFailure failure;
    // Tries again in place of giving up. False when that has been done often enough.
    bool (LoginManager::*retry)() = nullptr;
};

const LoginManager::StepRow LoginManager::Steps[] = {
    {LoginStep::ConnectLogin, DEF_CONNECT_TIMEOUT, {"登录连接超时", LoginFailure::AtLogin, LOGIN_CONNECT_TIMEOUT}},
    {LoginStep::LoginData, DEF_LOGIN_TIMEOUT, {"登录消息超时"}, &LoginManager::RetryLogin},
    {LoginStep::CreateRole,
     DEF_TIMEOUT,
     {nullptr, LoginFailure::AtLogin, NEW_ROLE_TIMEOUT, ReturnReason::CreateRoleTimeout},
     &LoginManager::RetryCreateRole},
    {LoginStep::JoinGame,
     DEF_TIMEOUT,
     {"OnJoinGame消息超时", LoginFailure::AtLogin, JOIN_GAME_TIMEOUT, ReturnReason::JoinTimeout}},
    {LoginStep::ConnectScene,
     DEF_CONNECT_TIMEOUT,
     {"OnConnectGame超时", LoginFailure::AtScene, CONNECT_GAME_TIMEOUT, ReturnReason::ConnectSceneTimeout},
     &LoginManager::RetryConnectScene},
    {LoginStep::EnterScene,
     DEF_TIMEOUT,
     {"OnEnterGameScene超时", LoginFailure::AtScene, ENTER_GAME_TIMEOUT, ReturnReason::EnterTimeout, true}},
};

// Only the loss of the link is bound here; the server's answers are bound in
// LoginMsgHandler::RegisterMsgHandler.
LoginManager::LoginManager() {
    NetManager::GetInstance().LinkDead.Add(engine::Bind<&LoginManager::OnLinkDead>(this));
}

void LoginManager::Await(LoginStep step) {
    StopWaiting();
    m_awaited = std::ranges::find(Steps, step, &StepRow::step);
    Timers::After(m_awaited->seconds, engine::Bind<&LoginManager::OnTimeout>(this));
}

// An answer to a step that is no longer awaited leaves the limit of the present step running.
void LoginManager::Arrived(LoginStep step) {
    if (m_awaited && m_awaited->step == step)
        StopWaiting();
}

void LoginManager::StopWaiting() {
    m_awaited = nullptr;
    // Cancels by object, not by timer: any other timer bound to this manager would go too.
    Timers::CancelAllOf(*this);
}

void LoginManager::OnTimeout(float /*elapsed*/) {
    // Not null here, because StopWaiting clears the pointer and cancels the timer together. It is
    // emptied before the retry, since the retry may call Await and set it anew.
    const StepRow& missed = *std::exchange(m_awaited, nullptr);
    if (missed.retry && (this->*missed.retry)()) {
        Report(missed.failure);
        return;
    }
    NetManager::GetInstance().DisConnect(0, true);
    Fail(missed.failure);
}

// A return code of 12 is shown as 12; with 0 the failure's own message is shown. With isShownThere
// the message waits until after the return to the login, otherwise it comes first. A failure
// without a reason leaves only a running game.
void LoginManager::Fail(const LoginFailure& failure, std::int32_t returnCode) {
    Report(failure, returnCode);
    ShowConnecting(false);
    const std::int32_t message = returnCode != 0 ? returnCode : failure.message;
    if (!failure.isShownThere)
        NetManager::HandleReturnCode(message);
    if (failure.reason)
        Return2Login(*failure.reason);
    else
        LeaveLostGame();
    if (failure.isShownThere)
        NetManager::HandleReturnCode(message);
}

void LoginManager::LeaveLostGame() {
    if (ClientStateMgr::GetInstance().cur_stateType() == EGameStateType::Game)
        Return2Login(ReturnReason::EnterRefused);
}

// The code is added to the text only when it is not 0: "return_code=" with 12 is reported as
// "return_code=12".
void LoginManager::Report(const LoginFailure& failure, std::int32_t returnCode) const {
    if (failure.report)
        ReportLoginException(failure.report + (returnCode != 0 ? std::to_string(returnCode) : std::string()),
                             failure.server == LoginFailure::AtLogin);
}

void LoginManager::ReportLoginException(const std::string& reason, bool isLoginIp, const std::string& message,
                                        const std::string& title) const {
    if (!title.empty())
        return;
    static constexpr const char* periods[] = {"[00:00-05:59] ", "[06:00-11:59] ", "[12:00-17:59] ", "[18:00-23:59] "};
    // The hour runs from 0 to 23, so hour / 6 stays within the four periods: 13 gives 2,
    // "[12:00-17:59] ". The second event names the single hour, "[13:00 - 13:59]".
    const int hour = engine::Clock::LocalDate().tm_hour;
    const std::string address = isLoginIp ? engine::Format("[{0}:{1}] ", m_serverIPStr, m_serverPortVal)
                                          : engine::Format("[{0}:{1}] ", m_retryIP, m_retryPort);
    EventPush::QQPush("_登录失败", {reason}, {periods[hour / 6] + address + message});
    EventPush::QQPush("_登录失败（时间）", {reason}, {engine::Format("[{0}:00 - {0}:59]", hour) + message});
}

bool LoginManager::UsesOwnAccounts() {
    return OwnChannel().xjuser();
}

void LoginManager::ShowConnecting(bool isConnecting) {
    PanelCoreManager::GetInstance().ShowUIPanel(PanelConst::Panel_Connecting, isConnecting);
}

}
