#include "client/platform/lobby/MsgHandler.h"

#include "client/platform/lobby/LaunchValues.h"

namespace QQGameMsg {

using namespace std::chrono_literals;

namespace {

constexpr auto ConnectLimit = 5000ms;
constexpr auto LastEventLimit = 2s;

}

MsgHandler::MsgHandler(LobbyHost host, std::span<const std::string> arguments)
    : m_host(std::move(host)), m_pipe(m_host.openPipe) {
    m_pipe.OnReceiveMsg = [this](std::int32_t command, const std::string& data) { OnReceiveMsg(command, data); };
    m_pipe.OnConnectionBroken = [this] { m_host.quit(); };

    Start(arguments);
}

void MsgHandler::Start(std::span<const std::string> arguments) {
    if (arguments.size() < 2)
        return Fail("The game has to be started by the lobby: its launch arguments are missing");
    QQGameInfo& info = QQGameInfo::Instance();
    Ombrin::ReadLobbyValues(arguments[1], info);
    if (!info.modelID.empty())
        m_host.setModelID(info.modelID);
    if (arguments.size() > 2)
        push_event_url = arguments[2];
    Push("BootGame");
    if (info.openID.empty() || info.openKey.empty() || info.pipeName.empty()) {
        Push("BootArgsError", {"openkey", "pipename"}, {info.openKey.empty() ? "missing" : "present", info.pipeName});
        return Fail("The lobby's launch arguments lack the player or the pipe");
    }
    if (!m_pipe.Connect(info.pipeName, ConnectLimit)) {
        Push("BootConnectQQError", {"pipename"}, {info.pipeName});
        return Fail("跟大厅建立管道连接失败");
    }
    Push("BootConnectQQSuccess");
    m_host.log("openID ++ " + info.openID + " pipeName ++ " + info.pipeName, false);
}

void MsgHandler::Push(const std::string& event, const std::vector<std::string>& keys,
                      const std::vector<std::string>& values) {
    if (!push_event_url.empty())
        m_host.push(event, push_event_url, keys, values);
}

void MsgHandler::Fail(const std::string& reason) {
    m_host.log(reason, true);
    m_isQuitting = true;
    m_quitTime = std::chrono::steady_clock::now() + LastEventLimit;
}

void MsgHandler::Update() {
    m_pipe.UpdateMsg();
    if (m_isQuitting && (!m_host.isPushing() || std::chrono::steady_clock::now() >= m_quitTime)) {
        m_isQuitting = false;
        m_host.quit();
    }
}

void MsgHandler::GameExit() {
    m_pipe.SendMsg(Exit);
    m_pipe.Disconnect();
}

void MsgHandler::OnReceiveMsg(std::int32_t command, const std::string& data) {
    // The boss key has no effect here.
    if (command != NewConnection)
        return;
    // The name ends with one character more.
    Push("GameAcceptedConnectFromQQ", {"newpipename"}, {data.size() > 1 ? data.substr(0, data.size() - 1) : data});
}

}
