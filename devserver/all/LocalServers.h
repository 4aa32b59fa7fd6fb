#pragma once

#include "devserver/game/GameServer.h"
#include "devserver/operator/OperatorServices.h"
#include "devserver/operator/PlayerServices.h"
#include "devserver/updates/UpdateServices.h"
#include "devserver/voice/VoiceRelay.h"

// The world of content/server/world.txt. Throws when the file describes none, or names what the configuration lacks.
DevServer::World ReadWorld(const std::string& path, const std::string& contentFolder);
// Who has played before: nobody when there is no such file.
DevServer::Players ReadPlayers(const std::string& path);
void WritePlayers(const std::string& path, const DevServer::Players& players);
// By which rules it is played: records of the configuration's source and, out of packages where there are some, the
// grounds of the world's scenes.
Rulebook ReadRulebook(const std::string& contentFolder, const DevServer::World& world, const std::string& packages);

// The web servers that a client asks on its way to the login, and the rooms for voices. They say what they refuse, on
// demand all that they are asked, at /checkout in which folder they run, and at /input which file they have their
// commands from.
class WebServers {
public:
    static constexpr int Port = 8090, VoicePort = 8091;

    // With the newest packages, for the players of that game. Port 0 takes any that is free.
    WebServers(GameServer& game, const std::string& startUpFiles, const std::string& packages, std::int32_t version,
               int port = Port, int voicePort = VoicePort);

    std::string Address() const { return m_server->Address(); }
    int PortOfVoices() const { return m_voices.Port(); }
    UpdateServices& Updates() { return m_updates; }
    void ShowRequests(bool show) { m_showsRequests = show; }

private:
    HttpAnswer Answer(const HttpRequest& request) const;

    std::atomic<bool> m_showsRequests = false;
    OperatorServices m_operator{{"sample-token"}};
    PlayerServices m_players;
    UpdateServices m_updates;
    HttpServer::Handler m_answer;
    std::optional<HttpServer> m_server;
    VoiceRelay m_voices;
};
