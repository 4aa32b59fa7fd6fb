/*
 * Passes the client's network calls on to one SimpleClient and fixes the order in which a
 * connection is replaced. Connect announces the change, removes the old listener, drops what waits
 * and closes the old link before it opens the new one. OnUpdate drives the client once per update.
 * The reconnect methods only keep times and raise LinkDead; they open no connection themselves.
 */
#include "client/net/manager/NetManager.h"

#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/pipeline/SimpleClient.h"
#include "engine/base/Random.h"

namespace Ombrin {

using engine::Clock;

namespace {

constexpr int MsgRandomLimit = 30000;
constexpr double ReconnectWindow = 2;
constexpr double ReconnectCoolDown = 30;

}

NetManager::NetManager() : m_netClient(std::make_unique<Net::SimpleClient>()) {}

bool NetManager::HandleReturnCode(std::int32_t code, const engine::ValueList& arguments) {
    return CallLuaMethodManager::ParseReturnCode(code, arguments);
}

void NetManager::OnUpdate(float frameTime) {
    // Drawn anew before the client's update, so that whatever it handles in this update finds the
    // new value.
    Net::MessageProtocal::s_MsgRandom = static_cast<std::uint16_t>(engine::Random::Range(0, MsgRandomLimit));
    m_netClient->UpdateNetwork(frameTime);
}

void NetManager::Connect(const std::string& host, int port, engine::Delegate<void(bool)> onConnected) {
    BeforeConnect.Raise();
    // Removed before the link is closed, so that the listener of the old connection doesn't take
    // the change for a loss.
    RegisterDisconnectDelegate(nullptr);
    setMsgCount(0, true);
    m_netClient->DisConnect(0, true);
    m_netClient->Connect(host, port, std::move(onConnected));
}

void NetManager::DisConnect(int timeout, bool silence) {
    if (silence)
        RegisterDisconnectDelegate(nullptr);
    m_netClient->DisConnect(timeout, silence);
}

void NetManager::AutoReconnect() {
    // A repeated call moves the end of the window: called at 100 it ends at 102, called again at
    // 101 it ends at 103.
    if (m_autoReconnectFlag && Clock::Time() >= m_autoReconnectCD)
        m_autoReconnectTime = Clock::Time() + ReconnectWindow;
}

void NetManager::ReconnectStep() {
    if (!m_autoReconnectFlag || m_autoReconnectTime < 0)
        return;
    if (Clock::Time() > m_autoReconnectTime) {
        StopAutoReconnect();
    } else if (!IsConnected()) {
        m_autoReconnectCD = Clock::Time() + ReconnectCoolDown;
        LinkDead.Raise(true);
    }
}

}
