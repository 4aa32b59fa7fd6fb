#include <google/protobuf/text_format.h>

#include <iostream>

#include "devserver/game/GameServer.h"
#include "devserver/operator/OperatorServices.h"
#include "devserver/updates/UpdateServices.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"

namespace {

// The web servers that a client asks on its way to the login.
struct WebServers {
    WebServers(const std::string& startUpFiles, const std::string& packages, std::int64_t version) {
        updates = std::make_unique<UpdateServices>(startUpFiles);
        // It takes a while, and clients ask at once.
        updates->Publish(Release::FromFolder(packages), static_cast<std::int32_t>(version));
        std::vector<EndPoint> endPoints = updates->EndPoints();
        for (EndPoint& endPoint : events.EndPoints())
            endPoints.push_back(std::move(endPoint));
        server = std::make_unique<HttpServer>(ByEndPoint(std::move(endPoints)), Port);
        updates->SetAddress(server->Address());
        engine::LogInfo("The web servers answer at {0}", server->Address());
    }

    static constexpr int Port = 8090;
    OperatorServices events{{"sample-token"}};
    std::unique_ptr<UpdateServices> updates;
    std::unique_ptr<HttpServer> server;
};

}

// dev_server WORLD [PORT [STARTUP PACKAGES VERSION]]: plays the game server until its input ends, and with the
// start-up files and the newest packages the web servers too. Each line of the input is a command of GameServer.h.
int main(int argc, char** argv) {
    DevServer::World world;
    const auto text = engine::ReadFile(argc > 1 ? argv[1] : "content/server/world.txt");
    if (!text || !google::protobuf::TextFormat::ParseFromString(*text, &world))
        return 1;
    const auto port = argc > 2 ? engine::ParseInteger(argv[2]) : 30000;
    try {
        GameServer server(std::move(world), static_cast<int>(port.value_or(0)));
        engine::LogInfo("The game server listens on port {0}", server.Port());
        std::optional<WebServers> web;
        if (argc > 5)
            web.emplace(argv[3], argv[4], engine::ParseInteger(argv[5]).value_or(0));
        for (std::string line; std::getline(std::cin, line);) {
            if (!server.Tell(line))
                engine::LogWarning("There is no command \"{0}\"", line);
        }
    } catch (const std::exception& error) {
        engine::LogError("The game server ends: {0}", error.what());
        return 1;
    }
}
