/*
 * Takes connections on one port, cuts what they send into requests, has the world answer them, and
 * spoils or delays answers as commands ask. One thread accepts connections, sends answers that
 * have fallen due, moves the world on and drops connections that are over, while bytes and ends
 * come in as events of the sockets. Both take m_lock before they touch the world. A request goes
 * from OnReceived through Answer, where a fault may catch it, to AnswerWell, which runs its rule.
 */
#include "devserver/game/GameServer.h"

#include "client/net/codec/MessageProtocal.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

using namespace Ombrin::Net;
using namespace PBProto;
using google::protobuf::Message;
using SteadyClock = std::chrono::steady_clock;

// Stays at one address on the heap, because the events of its socket and the functions of its
// guest refer to it. Greet moves just the pointer.
struct GameServer::Connection {
    FrameCutter requests{HEAD_UP_TOTAL_SIZE, MessageProtocal::SEND_BUFFER_SIZE, RequestHead::LengthAt};
    Guest guest;
    bool isGreeted = false, isOver = false;
    // Notices that come while its request is answered follow the answer.
    std::optional<std::string> behind;

    struct Delayed {
        SteadyClock::time_point due;
        // Points into the table of Messages, which lasts as long as the program.
        const GameMessage* request;
        std::string body;
    };
    std::vector<Delayed> delayed;

    // The first to go: none of its events runs afterwards.
    engine::Socket socket;
};

// A request or report, and the rule that answers it.
struct GameMessage {
    std::string name;
    std::int32_t id;
    // None for a report. The response's id comes after that of its request.
    const Message* response;
    std::function<std::unique_ptr<Message>(GameWorld&, Guest&, const std::string& body)> rule;
};

namespace {

// The thread looks at the clock once a turn, so steps aren't exactly 50 ms: with turns that end at
// 20, 40 and 60 ms, the world first moves on at 60, by 0.06 seconds.
constexpr std::chrono::milliseconds Turn(20), Step(50);
constexpr int ClosedPort = 1;

// The length counts the head as well as the body. One that is passed in replaces the number alone,
// not the bytes that follow.
std::string Frame(std::int32_t messageId, std::string_view body, std::optional<std::int32_t> length = {}) {
    std::string frame;
    MessageUtils::Append(frame, length.value_or(static_cast<std::int32_t>(HEAD_DOWN_TOTAL_SIZE + body.size())));
    MessageUtils::Append(frame, messageId);
    return frame.append(body);
}

std::string Frame(std::int32_t messageId, const Message& message) {
    return Frame(messageId, Ombrin::Encode(message));
}

// The types come from the rule's signature. A body that can't be decoded becomes a request without
// content, so rules must bear empty fields. The default instance is the pattern from which Refusal
// makes its response.
template <class Response, class Request>
GameMessage Row(const char* name, std::int32_t id, Response (GameWorld::*rule)(Guest&, const Request&)) {
    return {name, id, &Response::default_instance(), [rule](GameWorld& world, Guest& guest, const std::string& body) {
                const Request request = Ombrin::Decode<Request>(body).value_or(Request());
                return std::make_unique<Response>((world.*rule)(guest, request));
            }};
}

template <class Report>
GameMessage Row(const char* name, std::int32_t id, void (GameWorld::*rule)(Guest&, const Report&)) {
    return {name, id, nullptr, [rule](GameWorld& world, Guest& guest, const std::string& body) {
                (world.*rule)(guest, Ombrin::Decode<Report>(body).value_or(Report()));
                return nullptr;
            }};
}

// Built at the first call and constant from then on, so pointers to rows may be kept. Names must
// differ, as faults and counts go by them, and so must the ids.
const std::vector<GameMessage>& Messages() {
    static const std::vector<GameMessage> rows = {
        Row("login", MSGID_CORE_LOGIN_DATA_REQUEST, &GameWorld::OnLogin),
        Row("create", MSGID_CORE_NEW_ROLE_REQUEST, &GameWorld::OnNewRole),
        Row("remove", MSGID_CORE_REMOVE_ROLE_REQUEST, &GameWorld::OnRemoveRole),
        Row("recover", MSGID_CORE_RECOVER_ROLE_REQUEST, &GameWorld::OnRecoverRole),
        Row("name", MSGID_CORE_ROLE_RANDOM_NAME_REQUEST, &GameWorld::OnRandomName),
        Row("join", MSGID_CORE_ADDIN_GAME_REQUEST, &GameWorld::OnJoin),
        Row("enter", MSGID_CORE_ENTER_GAMESCENE_REQUEST, &GameWorld::OnEnter),
        Row("heartbeat", MSGID_CORE_HEARTBEAT_REQUEST, &GameWorld::OnHeartbeat),
        Row("ready", MSGID_SCENE_ENTER_READY_REQUEST, &GameWorld::OnReady),
        Row("skill", MSGID_FIGHT_USESKILL_REQUEST, &GameWorld::OnUseSkill),
        Row("pick", MSGID_SCENE_PICKUP_ITEM_REQUEST, &GameWorld::OnPickUp),
        Row("revive", MSGID_SCEEN_REVIVE_REQUEST, &GameWorld::OnRevive),
        Row("fly", MSGID_FLY_CHANGE_STATE_REQUEST, &GameWorld::OnFly),
        Row("mode", MSGID_SCENE_SWITCH_FIGHT_MODE_REQUEST, &GameWorld::OnFightMode),
        Row("dress", MSGID_FASHION_DRESS_REQUEST, &GameWorld::OnDress),
        Row("chat", MSGID_CHAT_CHAT_REQUEST, &GameWorld::OnChat),
        Row("memory", MSGID_CORE_FRONT_DATA_REPORT, &GameWorld::OnFrontData),
        Row("move", MSGID_SCENE_ENTITY_MOVE_REPORT, &GameWorld::OnMove),
        Row("travel", MSGID_SCENE_SWITCH_SCENE_REQ_REPORT, &GameWorld::OnSwitchScene),
        Row("stay", MSGID_SCENE_TELEPORT_LAST_POSTION_REPORT, &GameWorld::OnStay),
        Row("line", MSGID_SCENE_SWITCH_LINE_REQUEST, &GameWorld::OnSwitchLine),
        Row("dungeon", MSGID_DUNGEON_ENTER_REQUEST, &GameWorld::OnEnterDungeon),
        Row("out", MSGID_DUNGEON_LEAVE_REQUEST, &GameWorld::OnLeaveDungeon),
        Row("way", MSGID_SCENE_HELP_FIND_PATH_REQUEST, &GameWorld::OnHelpFindPath),
    };
    return rows;
}

// Makes an empty response of the request's own type and sets the code by the field's name, so that
// type must have an int32 called return_code. Reports have no response to start from, and Obey
// keeps them away from here.
std::string Refusal(const GameMessage& request, int code) {
    const std::unique_ptr<Message> response(request.response->New());
    response->GetReflection()->SetInt32(response.get(), response->GetDescriptor()->FindFieldByName("return_code"),
                                        code);
    return Frame(request.id + 1, *response);
}

// Makes its bytes from the row alone. The rule doesn't run, so a refused "create" makes no role.
struct BadAnswer {
    std::string_view name;
    std::string (*bytes)(const GameMessage& request, int number);
};

// What comes in place of an answer.
constexpr BadAnswer BadAnswers[] = {
    {"refuse", &Refusal},
    {"silence", [](const GameMessage&, int) { return std::string(); }},
    {"empty", [](const GameMessage& request, int) { return Frame(request.id + 1, ""); }},
    {"garble", [](const GameMessage& request, int) { return Frame(request.id + 1, "\xFF"); }},
    {"damage", [](const GameMessage& request, int) { return Frame(request.id + 1, "", 3); }},
    {"oversize", [](const GameMessage& request, int) { return Frame(request.id + 1, "", 1'000'000); }},
};

const BadAnswer* FindBadAnswer(std::string_view name) {
    const auto found = std::ranges::find(BadAnswers, name, &BadAnswer::name);
    return found == std::end(BadAnswers) ? nullptr : found;
}

// Fills up to three with empty words, so callers may read words 1 and 2 without counting. They are
// views into the command, which has to outlive them.
std::vector<std::string_view> WordsOf(std::string_view command) {
    std::vector<std::string_view> words = engine::Split(engine::Trim(command), ' ');
    words.resize(std::max<std::size_t>(words.size(), 3));
    return words;
}

int NumberOf(std::string_view text) {
    return engine::ParseInteger32(text).value_or(0);
}

}

// The world learns its port before the thread starts, while nobody else can touch it, so this
// needs no lock.
GameServer::GameServer(DevServer::World world, int port, Rulebook book)
    : m_listener(port), m_world(std::move(world), std::move(book)) {
    m_world.scenePort = Port();
    m_thread = std::thread([this] { Run(); });
}

// Joined before the lock is taken: the thread needs the lock in its turns, so joining under it
// could wait forever.
GameServer::~GameServer() {
    m_isEnding = true;
    m_thread.join();
    // All leave before the first one goes: they tell one another.
    const std::lock_guard lock(m_lock);
    for (const auto& connection : m_connections)
        Close(*connection);
}

void GameServer::Run() {
    auto passed = SteadyClock::now();
    while (!m_isEnding) {
        // Made before a client is there, since the events need somewhere to go as soon as a socket
        // exists. If nobody comes, it goes at the end of the turn.
        auto next = std::make_unique<Connection>();
        Connection* const connection = next.get();
        auto socket = m_listener.Accept(Turn, {.received = [=, this](auto bytes) { OnReceived(*connection, bytes); },
                                               .ended = [=, this](auto) { OnEnded(*connection); }});
        // They end outside the lock: one of their events may wait for it.
        std::vector<std::unique_ptr<Connection>> over;
        const std::lock_guard lock(m_lock);
        if (socket)
            Greet(std::move(next), std::move(*socket));
        for (const auto& known : m_connections)
            AnswerDelayed(*known);
        // The exchange gives the time of the last step and sets the new one, so no time is lost or
        // counted twice.
        if (const auto now = SteadyClock::now(); now - passed >= Step)
            m_world.Pass(std::chrono::duration<double>(now - std::exchange(passed, now)).count());
        for (auto& known : m_connections) {
            if (known->isOver)
                over.push_back(std::move(known));
        }
        std::erase(m_connections, nullptr);
    }
}

void GameServer::Greet(std::unique_ptr<Connection> next, engine::Socket socket) {
    Connection& connection = *next;
    connection.socket = std::move(socket);
    // While AnswerWell works for this client, notices gather in behind. Otherwise they go out at
    // once, such as when another player's request concerns him.
    connection.guest.tell = [&connection](std::int32_t messageId, const Message& notice) {
        if (connection.behind)
            *connection.behind += Frame(messageId, notice);
        else
            connection.socket.Send(Frame(messageId, notice));
    };
    connection.guest.sendAway = [this, &connection](int code) {
        PBMsgDisconnectNotify notice;
        notice.set_return_code(code);
        connection.guest.tell(MSGID_CORE_DISCONNECT_NOTIFY, notice);
        Close(connection);
    };
    connection.isGreeted = true;
    m_connections.push_back(std::move(next));
    // Events of several connections may wait for this one signal, so all are woken and look at
    // their own flags.
    m_greeted.notify_all();
}

// One reading of the clock serves both the loop and the erase. With two, a request that fell due
// in between would be erased without an answer.
void GameServer::AnswerDelayed(Connection& to) {
    const auto isDue = [now = SteadyClock::now()](const auto& delayed) { return delayed.due <= now; };
    for (const auto& delayed : to.delayed) {
        if (isDue(delayed) && !to.isOver)
            AnswerWell(to, *delayed.request, delayed.body);
    }
    std::erase_if(to.delayed, isDue);
}

// Bytes may come before the thread has given the connection its socket and guest functions. The
// wait gives up the lock meanwhile, or Greet could never get it.
void GameServer::OnReceived(Connection& from, std::string_view bytes) {
    std::unique_lock lock(m_lock);
    m_greeted.wait(lock, [&] { return from.isGreeted; });
    from.requests.Append(bytes);
    // An answer may have been to close it.
    while (const auto frame = from.isOver ? std::nullopt : from.requests.Next()) {
        const auto id = MessageUtils::Read<std::int32_t>(*frame, RequestHead::IdAt);
        const std::string body(frame->substr(HEAD_UP_TOTAL_SIZE));
        if (const GameMessage* const request = Ombrin::FindFirst(Messages(), [&](auto& row) { return row.id == id; }))
            Answer(from, *request, body);
        else if (id == MSGID_CORE_GM_CMD_REPORT)
            Hear(from, Ombrin::Decode<PBMsgGMCmdReport>(body).value_or(PBMsgGMCmdReport()).command());
    }
    if (from.requests.BadLength())
        Close(from);
}

// May come after Close or even before Greet. After Close the guest has no line, so leaving again
// changes nothing. Before Greet, isOver stays set, and the thread drops the connection in the turn
// that greets it.
void GameServer::OnEnded(Connection& connection) {
    const std::lock_guard lock(m_lock);
    m_world.Leave(connection.guest);
    connection.isOver = true;
}

// Passes over those who have logged in but are in no scene. The call may close a connection, since
// Close marks it and leaves the list as it is.
void GameServer::ForPlayers(const std::function<void(Connection&)>& call) {
    for (const auto& connection : m_connections) {
        if (!connection->isOver && connection->guest.line)
            call(*connection);
    }
}

void GameServer::Close(Connection& connection) {
    connection.socket.Close();
    m_world.Leave(connection.guest);
    connection.isOver = true;
}

// Requests count even when a fault catches them. Faults go in the order in which they were asked
// for, one a request: after "refuse join -5" and "delay join 3" the first join is refused, the
// second waits 3 seconds and the third goes well.
void GameServer::Answer(Connection& from, const GameMessage& request, const std::string& body) {
    ++m_counts[request.name];
    std::deque<Fault>& faults = m_faults[request.name];
    if (faults.empty()) {
        AnswerWell(from, request, body);
        return;
    }
    const Fault fault = faults.front();
    faults.pop_front();
    engine::LogInfo("{0} {1} {2}", fault.kind, request.name, fault.number);
    if (const BadAnswer* const bad = FindBadAnswer(fault.kind)) {
        from.socket.Send(bad->bytes(request, fault.number));
    } else if (fault.kind == "close") {
        Close(from);
    } else {
        // Just "queue" and "delay" are left here. The number is both the place in the queue and
        // the seconds to wait, and the rule runs on the world as it is after them.
        if (fault.kind == "queue") {
            PBMsgLoginQueueResponse notice;
            notice.set_queue_pos(fault.number);
            from.guest.tell(MSGID_CORE_LOGIN_QUEUE_RESPONSE, notice);
        }
        from.delayed.push_back({SteadyClock::now() + std::chrono::seconds(fault.number), &request, body});
    }
}

// The client gets the response before the notices that its rule caused, in one sending. Filling
// behind starts the gathering and the exchange ends it, so later notices go out directly. A report
// gets the notices alone.
void GameServer::AnswerWell(Connection& to, const GameMessage& request, const std::string& body) {
    to.behind.emplace();
    const std::unique_ptr<Message> response = request.rule(m_world, to.guest, body);
    const std::string notices = *std::exchange(to.behind, {});
    to.socket.Send((response ? Frame(request.id + 1, *response) : std::string()) + notices);
}

DevServer::Players GameServer::Players() {
    const std::lock_guard lock(m_lock);
    return m_world.Players();
}

void GameServer::Recall(const DevServer::Players& players) {
    const std::lock_guard lock(m_lock);
    m_world.Recall(players);
}

// For callers without the lock. Hear goes to Obey instead, since OnReceived already holds the lock
// and a std::mutex can't be taken twice by one thread.
bool GameServer::Tell(std::string_view command) {
    const std::lock_guard lock(m_lock);
    return Obey(command);
}

void GameServer::Hear(Connection& from, std::string_view command) {
    const std::vector<std::string_view> words = WordsOf(command);
    if (!m_world.OnWish(from.guest, words[0], NumberOf(words[1])))
        Obey(command);
}

bool GameServer::Obey(std::string_view command) {
    const std::vector<std::string_view> words = WordsOf(command);
    const std::string_view verb = words[0];
    if (verb == "kick") {
        ForPlayers([&](Connection& player) { player.guest.sendAway(NumberOf(words[1])); });
    } else if (verb == "switch") {
        ForPlayers([this](Connection& player) { m_world.SwitchServer(player.guest); });
    } else if (verb == "leap") {
        PBPosition place;
        place.set_x(static_cast<float>(NumberOf(words[1])));
        place.set_z(static_cast<float>(NumberOf(words[2])));
        ForPlayers([&](Connection& player) { GameWorld::Teleport(player.guest, place); });
    } else if (verb == "cinema") {
        PBMsgSceneCinemaPlayNotify notice;
        notice.set_cinema_type(NumberOf(words[1]));
        notice.set_cinema_id(NumberOf(words[2]));
        if (words.size() > 3)
            notice.set_param(std::string(words[3]));
        ForPlayers([&](Connection& player) { player.guest.tell(MSGID_SCENE_CINEMA_PLAY_NOTIFY, notice); });
    } else if (verb == "scene") {
        // Whatever isn't "closed" or "deaf" leads back to this server. It counts for later joins
        // and switches, and those in a scene stay there.
        m_world.scenePort = words[1] == "closed" ? ClosedPort : words[1] == "deaf" ? m_deafPort.Number() : Port();
    } else if (FindBadAnswer(verb) || Ombrin::Contains(std::array{"close", "delay", "queue"}, verb)) {
        const auto* const request =
            Ombrin::FindFirst(Messages(), [&](const GameMessage& row) { return row.name == words[1]; });
        // Of a report nothing but its effect can fail to come.
        if (!request || (FindBadAnswer(verb) && !request->response && verb != "silence"))
            return false;
        m_faults[std::string(words[1])].push_back({std::string(verb), NumberOf(words[2])});
    } else {
        // Tried with each player, as |= doesn't stop at the first success. One grant is enough for
        // true, and with nobody in a scene the answer is false.
        bool isGranted = false;
        ForPlayers([&](Connection& player) { isGranted |= m_world.OnWish(player.guest, verb, NumberOf(words[1])); });
        return isGranted;
    }
    return true;
}

// If nobody plays the role now, present stays null, and the world adds the ingots without telling
// anybody.
void GameServer::GiveIngots(std::int32_t roleId, std::int32_t count) {
    const std::lock_guard lock(m_lock);
    Guest* present = nullptr;
    ForPlayers([&](Connection& player) {
        if (player.guest.being()->record.role_main_data().role_id() == roleId)
            present = &player.guest;
    });
    m_world.GiveIngots(roleId, count, present);
}

int GameServer::Count(std::string_view request) const {
    const std::lock_guard lock(m_lock);
    const auto found = m_counts.find(request);
    return found == m_counts.end() ? 0 : found->second;
}

int GameServer::PlayerCount() const {
    const std::lock_guard lock(m_lock);
    return static_cast<int>(std::ranges::count_if(
        m_connections, [](const auto& connection) { return !connection->isOver && connection->guest.line; }));
}
