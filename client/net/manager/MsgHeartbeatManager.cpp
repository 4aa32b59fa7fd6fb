/*
 * Sends a heartbeat every 5 seconds while the player is in the scene and raises LinkDead when the
 * link seems lost. OnUpdate drives both: it sends when due, then looks at the connection and at
 * the deadline that OnResponse keeps pushing forward. A return to the foreground shortens that
 * deadline and opens a brief window in which a dead link counts as recoverable. BeforeConnect
 * stops the heartbeat, so StartPingGameServer has to be called again after each connect.
 */
#include "client/net/manager/MsgHeartbeatManager.h"

#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/TimeManager.h"

namespace Ombrin {

using engine::Clock;

namespace {

constexpr double PING_INTERVAL = 5;
constexpr double PING_TIMEOUT = 120;
// After the return to the foreground: how soon the server has to answer, and how long a dead link is made anew.
constexpr double FocusTimeout = 5;
constexpr double BACKGROUND_GUARD = 10;
// Who was away for longer is asked.
constexpr double LongestAbsence = 1800;
// The connection itself is looked at in frames whose number is a multiple of this.
constexpr int LinkCheckFrames = 30;

bool IsInGame() {
    return ClientStateMgr::GetInstance().cur_stateType() == EGameStateType::Game;
}

void LogFocus(const char* operation) {
    engine::LogInfo("{0} {1} {2} -------------- time = {3}, unscaledTime = {4}", operation,
                    ClientStateMgr::GetInstance().cur_stateType(), NetManager::GetInstance().IsConnected(),
                    Clock::Time(), Clock::UnscaledTime());
}

}

void MsgHeartbeatManager::OnInit() {
    NetManager::GetInstance().BeforeConnect.Add(engine::Bind<&MsgHeartbeatManager::StopPingGameServer>(this));
}

void MsgHeartbeatManager::StartPingGameServer() {
    m_startPing = true;
    m_checkNet = true;
    // No deadline runs until the first response, or a return to the foreground, sets one.
    m_pingTimeout = NoDeadline;
}

void MsgHeartbeatManager::OnResponse() {
    // With a request every 5 seconds, about 24 in a row have to stay unanswered before the link
    // counts as dead.
    m_pingTimeout = Clock::Time() + PING_TIMEOUT;
}

void MsgHeartbeatManager::OnUpdate(float /*frameTime*/) {
    if (!m_startPing)
        return;
    TrySendPing();
    const bool isDown = Clock::Frame() % LinkCheckFrames == 0 && !NetManager::GetInstance().IsConnected();
    if (m_checkNet && (isDown || Clock::Time() >= m_pingTimeout))
        ReportDeadLink();
}

void MsgHeartbeatManager::TrySendPing() {
    if (Clock::Time() < m_lastPingTime + PING_INTERVAL)
        return;
    m_lastPingTime = Clock::Time();
    PBProto::PBMsgHeartbeatRequest request;
    request.set_key(TimeManager::GetCurServerTime());
    MsgHandle::HeartbeatMsgHandler::SendHeartbeatRequest(request);
}

void MsgHeartbeatManager::ReportDeadLink() {
    // Switched off first, so that one dead link is reported once and not again in each following
    // frame.
    m_checkNet = false;
    m_pingTimeout = NoDeadline;
    const bool isRecoverable = IsFocusAutoRecover();
    // A recoverable link is left to the listeners of LinkDead. Any other is closed silently before
    // they hear of it.
    if (!isRecoverable)
        NetManager::GetInstance().DisConnect(0, true);
    NetManager::GetInstance().LinkDead.Raise(isRecoverable);
}

bool MsgHeartbeatManager::IsFocusAutoRecover() const {
    // Both conditions must hold: the return was at most 10 seconds ago and the absence began less
    // than 1800 seconds ago. Who left at 1000 on the unscaled clock is asked from 2800 on.
    return Clock::Time() <= m_backGroundGuardTime && m_inBackgroundTime > 0 &&
           Clock::UnscaledTime() < m_inBackgroundTime + LongestAbsence;
}

void MsgHeartbeatManager::OnFocusCheckNet() {
    LogFocus("OnFocusCheckNet");
    if (!IsInGame())
        return;
    m_checkNet = true;
    m_backGroundGuardTime = Clock::Time() + BACKGROUND_GUARD;
    // Makes the next request due, so that TrySendPing doesn't wait for the rest of the 5 seconds.
    m_lastPingTime = 0;
    TrySendPing();
    // The 5 seconds end within the 10 of the guard: after a return at 200 a silent server is
    // noticed at 205, while recovery is possible until 210. A response in between moves the
    // deadline to 120 seconds after itself.
    m_pingTimeout = Clock::Time() + FocusTimeout;
}

void MsgHeartbeatManager::OnFocusLose() {
    LogFocus("OnFocusLose");
    if (IsInGame())
        m_inBackgroundTime = Clock::UnscaledTime();
}

void MsgHandle::HeartbeatMsgHandler::RegisterMsgHandler() {
    On<&HeartbeatMsgHandler::OnHeartbeat>(PBProto::MSGID_CORE_HEARTBEAT_RESPONSE);
}

void MsgHandle::HeartbeatMsgHandler::SendHeartbeatRequest(const PBProto::PBMsgHeartbeatRequest& request) {
    SendToServer(PBProto::MSGID_CORE_HEARTBEAT_REQUEST, request);
}

// The arrival alone counts. The content isn't read, so a message that could not be decoded, which
// comes as null, also proves that the server is there.
void MsgHandle::HeartbeatMsgHandler::OnHeartbeat(const PBProto::PBMsgHeartbeatResponse* /*response*/) {
    MsgHeartbeatManager::GetInstance().OnResponse();
}

}
