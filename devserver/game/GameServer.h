#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "devserver/game/DeafPort.h"
#include "devserver/game/GameWorld.h"
#include "engine/socket/Socket.h"

struct GameMessage;

// Plays the login server and the scene server for clients of this machine, on one port.
//
// It can be told to misbehave. These change its answer to the next request of a kind, such as "login", "create",
// "join", "enter" or "heartbeat" (all are in GameServer.cpp):
//
//     refuse join -5     answers with this return code
//     silence join       does not answer; a report has no effect
//     delay join 3       answers after so many seconds
//     queue login 3      the same, and says that others come first
//     empty join         answers without any content
//     garble join        answers with bytes that are no message
//     close join         closes the connection
//     damage join        sends a frame whose length cannot be
//     oversize join      sends a frame that is too large
//
// And these are for everybody at once:
//
//     kick -16110        sends all players away with this code
//     switch             has all players go to another server
//     go 1003            takes all players to this scene; a second one meets those who are still on their way
//     leap 12 -8         has them stand at this x and z of their scene
//     cinema 1 2 a#b     plays them this kind of cutscene, film or effect, with its number and what else it wants
//     ride 1             has them ride this mount, or none with 0. The same with "wings", "weapon", "magic" and "pet";
//                        "state 3" lays a state on them, "hurt 50" takes half of their life, "heal 50" gives it back,
//                        "learn 100" gives experience, and "portrait 3" names a picture of them. "away 1" has nobody
//                        harm them, nor them anybody, until "away 0", and "buy 6" takes the price of a record of
//                        item.txt from them. A player's scripts may wish for these, for him alone, and with the id of
//                        an entity for "gather", and for "join" to ride with somebody
//     scene closed       from now on leads players to a scene server that refuses them; "deaf" is one that never
//                        answers, and "open" is this one again
class GameServer {
public:
    explicit GameServer(DevServer::World world, int port = 0, Rulebook book = {});
    ~GameServer();
    GameServer(const GameServer&) = delete;
    GameServer& operator=(const GameServer&) = delete;

    int Port() const { return m_listener.Port(); }
    // Who has played so far, to be recalled before anybody comes the next time.
    DevServer::Players Players();
    void Recall(const DevServer::Players& players);
    // False when there is no such command.
    bool Tell(std::string_view command);
    // How many requests of a kind have come.
    int Count(std::string_view request) const;
    int PlayerCount() const;
    // Hands out what a role has paid for.
    void GiveIngots(std::int32_t roleId, std::int32_t count);

private:
    struct Connection;
    // What happens to a request.
    struct Fault {
        std::string kind;
        int number = 0;
    };

    void Run();
    void OnReceived(Connection& from, std::string_view bytes);
    void OnEnded(Connection& connection);

    // These want the lock.
    void Greet(std::unique_ptr<Connection> next, engine::Socket socket);
    void Close(Connection& connection);
    void ForPlayers(const std::function<void(Connection&)>& call);
    void AnswerDelayed(Connection& to);
    void Answer(Connection& from, const GameMessage& request, const std::string& body);
    void AnswerWell(Connection& to, const GameMessage& request, const std::string& body);
    // What a player asks for is done for him, where it can be.
    void Hear(Connection& from, std::string_view command);
    bool Obey(std::string_view command);

    engine::Listener m_listener;
    DeafPort m_deafPort;

    mutable std::mutex m_lock;
    std::condition_variable m_greeted;
    GameWorld m_world;
    std::vector<std::unique_ptr<Connection>> m_connections;
    // By the name of the request.
    std::map<std::string, std::deque<Fault>, std::less<>> m_faults;
    std::map<std::string, int, std::less<>> m_counts;

    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;
};
