#pragma once

#include <limits>

#include "client/core/base/BaseManager.h"
#include "client/net/manager/MsgHandlerBase.h"
#include "schema/protocol/core.pb.h"

namespace Ombrin {

// Proves to the scene server that the player is there, and notices when the server is not. What it finds goes to
// NetManager::LinkDead.
class MsgHeartbeatManager : public Singleton<MsgHeartbeatManager> {
public:
    // When the scene is entered. Each connect ends it.
    void StartPingGameServer();
    void StopPingGameServer() { m_startPing = false; }
    bool isStartPing() const { return m_startPing; }
    void OnResponse();

    // The client comes to the foreground and goes from it.
    void OnFocusCheckNet();
    void OnFocusLose();
    // The player has only just come back, from an absence that was not long: a dead link is made anew without a word.
    bool IsFocusAutoRecover() const;

    void OnUpdate(float frameTime) override;

protected:
    void OnInit() override;

private:
    static constexpr double NoDeadline = std::numeric_limits<double>::infinity();

    void TrySendPing();
    void ReportDeadLink();

    bool m_startPing = false;
    // Seconds of the game's clock: the last request, and by when a response has to come.
    double m_lastPingTime = -1;
    double m_pingTimeout = NoDeadline;
    // Off from when a dead link is found until the next start.
    bool m_checkNet = true;
    // On the clock that never stands still; 0 before the first time.
    double m_inBackgroundTime = 0;
    double m_backGroundGuardTime = 0;
};

namespace MsgHandle {

class HeartbeatMsgHandler : public MsgHandlerBase {
public:
    void RegisterMsgHandler() override;
    static void SendHeartbeatRequest(const PBProto::PBMsgHeartbeatRequest& request);

private:
    void OnHeartbeat(const PBProto::PBMsgHeartbeatResponse* response);
};

}

}
