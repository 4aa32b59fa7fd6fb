#include <google/protobuf/text_format.h>

#include <iostream>

#include "devserver/game/GameServer.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"

// dev_server WORLD [PORT]: plays the game server until its input ends. Each line of the input is a command of
// GameServer.h.
int main(int argc, char** argv) {
    DevServer::World world;
    const auto text = engine::ReadFile(argc > 1 ? argv[1] : "content/server/world.txt");
    if (!text || !google::protobuf::TextFormat::ParseFromString(*text, &world))
        return 1;
    const auto port = argc > 2 ? engine::ParseInteger(argv[2]) : 30000;
    try {
        GameServer server(std::move(world), static_cast<int>(port.value_or(0)));
        engine::LogInfo("The game server listens on port {0}", server.Port());
        for (std::string line; std::getline(std::cin, line);) {
            if (!server.Tell(line))
                engine::LogWarning("There is no command \"{0}\"", line);
        }
    } catch (const std::exception& error) {
        engine::LogError("The game server ends: {0}", error.what());
        return 1;
    }
}
