#include <google/protobuf/text_format.h>

#include <iostream>

#include "devserver/game/GameServer.h"
#include "devserver/operator/OperatorServices.h"
#include "devserver/operator/PlayerServices.h"
#include "devserver/updates/UpdateServices.h"
#include "devserver/voice/VoiceRelay.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "tools/config/SourceText.h"

namespace {

// The web servers that a client asks on its way to the login. They say what they refuse, and on demand all that they
// are asked.
class WebServers {
public:
    WebServers(const std::string& startUpFiles, const std::string& packages, std::int32_t version)
        : m_updates(startUpFiles) {
        // It takes a while, and clients ask at once.
        m_updates.Publish(Release::FromFolder(packages), version);
        std::vector<EndPoint> endPoints = m_updates.EndPoints();
        for (EndPoint& endPoint : m_operator.EndPoints())
            endPoints.push_back(std::move(endPoint));
        for (EndPoint& endPoint : m_players.EndPoints())
            endPoints.push_back(std::move(endPoint));
        m_answer = ByEndPoint(std::move(endPoints));
        m_server.emplace([this](const HttpRequest& request) { return Answer(request); }, Port);
        m_updates.SetAddress(m_server->Address());
        engine::LogInfo("The web servers answer at {0}, with version {1} of the resources", m_server->Address(),
                        version);
    }
    void ShowRequests(bool show) { m_showsRequests = show; }

private:
    HttpAnswer Answer(const HttpRequest& request) const {
        HttpAnswer answer = m_answer(request);
        if (answer.status >= 400)
            engine::LogWarning("The web servers refuse {0}: {1}", request.path, answer.status);
        else if (m_showsRequests)
            // The rest of a query may be a secret.
            engine::LogInfo("{0} {1}", request.path, ReadQuery(request.query)["action_id"]);
        return answer;
    }

    static constexpr int Port = 8090, VoicePort = 8091;
    std::atomic<bool> m_showsRequests = false;
    OperatorServices m_operator{{"sample-token"}};
    PlayerServices m_players;
    UpdateServices m_updates;
    HttpServer::Handler m_answer;
    std::optional<HttpServer> m_server;
    // The names that the channel record gives the client.
    VoiceRelay m_voices{"lake-garden", "sample-voices", VoicePort};
};

template <class Record>
std::vector<Record> ReadSheet(const std::string& name) {
    std::vector<Record> records;
    for (const auto& [record, line] :
         Ombrin::Tools::ReadRecords("content/config/sheet_config/" + name + ".txt", Record::descriptor()))
        records.push_back(static_cast<const Record&>(*record));
    return records;
}

Rulebook ReadRulebook() {
    return {.skills = ReadSheet<Rulebook::Skill>("skill_logic"),
            .creatures = ReadSheet<Rulebook::CreatureKind>("creature"),
            .states = ReadSheet<Rulebook::State>("buff")};
}

}

// dev_server WORLD [PORT [STARTUP PACKAGES VERSION]]: plays the game server until its input ends, and with the
// start-up files and the newest packages the web servers too. Each line of the input is a command of GameServer.h, or
// "requests on" and "requests off" for what the web servers are asked.
int main(int argc, char** argv) {
    DevServer::World world;
    const std::string path = argc > 1 ? argv[1] : "content/server/world.txt";
    const auto text = engine::ReadFile(path);
    if (!text || !google::protobuf::TextFormat::ParseFromString(*text, &world)) {
        engine::LogError("{0} describes no world", path);
        return 1;
    }
    const auto port = argc > 2 ? engine::ParseInteger(argv[2]) : 30000;
    try {
        GameServer server(std::move(world), static_cast<int>(port.value_or(0)), ReadRulebook());
        engine::LogInfo("The game server listens on port {0}", server.Port());
        std::optional<WebServers> web;
        if (argc > 5)
            web.emplace(argv[3], argv[4], static_cast<std::int32_t>(engine::ParseInteger(argv[5]).value_or(0)));
        for (std::string line; std::getline(std::cin, line);) {
            if (web && (line == "requests on" || line == "requests off"))
                web->ShowRequests(line == "requests on");
            else if (!server.Tell(line))
                engine::LogWarning("There is no command \"{0}\"", line);
        }
    } catch (const std::exception& error) {
        engine::LogError("The servers end: {0}", error.what());
        return 1;
    }
}
