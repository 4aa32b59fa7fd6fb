#include <csignal>
#include <iostream>

#include "devserver/all/LocalServers.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace {

// Ctrl-C ends the input as Ctrl-D does, and so does the end of the machine's day: the players are kept. Where it is
// ignored it stays so.
void EndInputWithSignals() {
    for (const int signal : {SIGINT, SIGTERM}) {
        struct sigaction action {};
        ::sigaction(signal, nullptr, &action);
        if (action.sa_handler == SIG_IGN)
            continue;
        action = {};
        action.sa_handler = [](int) {};
        ::sigaction(signal, &action, nullptr);
    }
}

}

// dev_server WORLD [PORT [STARTUP PACKAGES VERSION [PLAYERS]]]: plays the game server until its input ends, and with
// the start-up files and the newest packages the web servers too. PLAYERS is where it keeps its players until next
// time. Each line of the input is a command of GameServer.h, or "requests on" and "requests off" for what the web
// servers are asked.
int main(int argc, char** argv) {
    const auto port = argc > 2 ? engine::ParseInteger(argv[2]) : 30000;
    try {
        const DevServer::World world = ReadWorld(argc > 1 ? argv[1] : "content/server/world.txt", "content");
        GameServer server(world, static_cast<int>(port.value_or(0)),
                          ReadRulebook("content", world, argc > 5 ? argv[4] : ""));
        const std::string players = argc > 6 ? argv[6] : "";
        if (const DevServer::Players known = ReadPlayers(players); known.account_size() > 0)
            server.Recall(known);
        engine::LogInfo("The game server listens on port {0}", server.Port());
        std::optional<WebServers> web;
        if (argc > 5)
            web.emplace(server, argv[3], argv[4], engine::ParseInteger32(argv[5]).value_or(0));
        EndInputWithSignals();
        for (std::string line; std::getline(std::cin, line);) {
            if (web && (line == "requests on" || line == "requests off"))
                web->ShowRequests(line == "requests on");
            else if (!server.Tell(line))
                engine::LogWarning("There is no command \"{0}\"", line);
        }
        if (!players.empty())
            WritePlayers(players, server.Players());
    } catch (const std::exception& error) {
        engine::LogError("The servers end: {0}", error.what());
        return 1;
    }
}
