#pragma once

#include <span>
#include <vector>

#include "client/platform/lobby/LaunchInfo.h"
#include "client/platform/lobby/NamedPipeClient.h"

namespace QQGameMsg {

// What the link to the lobby needs of the game around it.
struct LobbyHost {
    OpenPipe openPipe;
    std::function<void()> quit;
    std::function<void(const std::string& text, bool isError)> log;
    // An event for the lobby's address, with pairs of keys and values.
    std::function<void(const std::string& event, const std::string& url, const std::vector<std::string>& keys,
                       const std::vector<std::string>& values)>
        push;
    // Whether one of them is still on its way.
    std::function<bool()> isPushing;
    std::function<void(const std::string& modelID)> setModelID;
};

// The game's side of the lobby that started it: takes over the player's identity, and ends the game when the lobby is
// gone. Make it once the channel record is there, which the events need.
class MsgHandler {
public:
    // The program's path comes first.
    MsgHandler(LobbyHost host, std::span<const std::string> arguments);

    // Once a frame.
    void Update();
    void ReqestNewConnection() { m_pipe.SendMsg(NewConnection); }
    void RequestCharge(std::string_view url_params) { m_pipe.SendMsg(Charge, url_params); }
    // The game ends with the link.
    void GameExit();

private:
    enum Command { Exit = 1, BossKey = 3, Charge = 6, NewConnection = 11 };

    void Start(std::span<const std::string> arguments);
    void OnReceiveMsg(std::int32_t command, const std::string& data);
    void Push(const std::string& event, const std::vector<std::string>& keys = {},
              const std::vector<std::string>& values = {});
    // Leaves the last event a little time to get away.
    void Fail(const std::string& reason);

    LobbyHost m_host;
    NamedPipeClient m_pipe;
    std::string push_event_url;
    bool m_isQuitting = false;
    std::chrono::steady_clock::time_point m_quitTime;
};

}
