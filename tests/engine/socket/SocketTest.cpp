/*
 * Tests Socket and Listener over real connections within one process. Typically a test opens a
 * Listener, connects a Socket to its port and takes the other end from Accept; then it either asks
 * the socket for bytes and state or lets SocketEvents report to a Witness. Blocking calls get a
 * time limit, usually Patience, so that a lost byte ends in a failed check and not in a hang.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>
#include <mutex>
#include <thread>

#include "engine/socket/Socket.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

// Long enough for a busy machine; nothing waits for it when all is well.
constexpr milliseconds Patience = 10s;

// Asks for no more than is still missing, so bytes beyond count stay in the socket for the next
// call. A receive of 0 ends the loop and leaves the result shorter than count: asking for 100
// yields the 6 bytes of "answer" once the other end has closed.
std::string ReceiveExactly(Socket& socket, std::size_t count) {
    std::string bytes;
    std::array<char, 1000> buffer;
    while (bytes.size() < count) {
        const std::size_t received =
            socket.Receive(buffer.data(), std::min(buffer.size(), count - bytes.size()), Patience);
        if (received == 0)
            break;
        bytes.append(buffer.data(), received);
    }
    return bytes;
}

// Writes down what happens to a socket.
class Witness {
public:
    // The handlers hold this, so a Witness must outlive the socket that calls them; the tests
    // declare it before the socket for that reason. An end other than Closed is noted as "failed".
    SocketEvents Events() {
        return {[this] { Note("connected"); }, [this](std::string_view bytes) { Note(std::string(bytes)); },
                [this](SocketState state) { Note(state == SocketState::Closed ? "closed" : "failed"); }};
    }
    // Compares the whole text, not a part of it, so one event too many fails as surely as a
    // missing one.
    bool Saw(std::string_view text) {
        for (auto end = std::chrono::steady_clock::now() + Patience; std::chrono::steady_clock::now() < end;
             std::this_thread::sleep_for(1ms)) {
            if (Text() == text)
                return true;
        }
        ADD_FAILURE() << "saw only " << Text();
        return false;
    }
    std::string Text() {
        std::lock_guard guard(m_lock);
        return m_text;
    }

private:
    // The bar ends each entry, so bytes that arrive in two pieces would read "ans|wer|" and not
    // "answer|". The lock is needed because a handler may run on another thread than Text.
    void Note(const std::string& text) {
        std::lock_guard guard(m_lock);
        m_text += text + "|";
    }
    std::mutex m_lock;
    std::string m_text;
};

}

TEST(Socket, AskedOnceAFrame) {
    Listener listener;
    Socket socket;
    EXPECT_EQ(socket.State(), SocketState::None);
    socket.Connect("127.0.0.1", listener.Port());
    ASSERT_TRUE(socket.WaitConnected(Patience));
    auto server = listener.Accept(Patience);
    ASSERT_TRUE(server);

    char buffer[100];
    // Without a time limit Receive returns at once. Its 0 can mean "nothing yet" as well as
    // "ended", and only the state tells these apart.
    EXPECT_EQ(socket.Receive(buffer, sizeof buffer), 0u);
    EXPECT_EQ(socket.State(), SocketState::Connected) << "nothing came yet";
    EXPECT_TRUE(socket.Send("question"));
    EXPECT_EQ(ReceiveExactly(*server, 8), "question");
    EXPECT_TRUE(server->Send("answer"));
    server->Close();
    EXPECT_EQ(ReceiveExactly(socket, 100), "answer");
    EXPECT_EQ(socket.State(), SocketState::Closed) << "shows only after the last byte";
    EXPECT_FALSE(socket.Send("more"));
}

TEST(Socket, TakesMoreThanTheSystemDoes) {
    Listener listener;
    Socket socket;
    // With such small system buffers two megabytes cannot be on their way at once, so the socket
    // has to keep the rest itself.
    socket.Connect("127.0.0.1", listener.Port(), {}, {.send = 32768, .receive = 32768});
    ASSERT_TRUE(socket.WaitConnected(Patience));
    auto server = listener.Accept(Patience);
    std::string sent;
    // Running numbers differ from place to place, so a lost or swapped block shows in the
    // comparison.
    for (int number = 0; sent.size() < 2'000'000; ++number)
        sent += std::to_string(number);
    EXPECT_TRUE(socket.Send(sent));
    EXPECT_TRUE(socket.Send("end"));
    EXPECT_GT(socket.Unsent(), 0u);
    EXPECT_FALSE(socket.WaitSent(1ms));
    // Reading has to come before the long WaitSent: while nobody reads, the rest cannot leave.
    EXPECT_TRUE(ReceiveExactly(*server, sent.size() + 3) == sent + "end");
    EXPECT_TRUE(socket.WaitSent(Patience));
}

TEST(Socket, TellsWhatHappens) {
    Listener listener;
    Witness client, other;
    Socket socket;
    // Resolves to more than one address on most machines; only one of them is served.
    socket.Connect("localhost", listener.Port(), client.Events());
    auto server = listener.Accept(Patience, other.Events());
    ASSERT_TRUE(server);
    ASSERT_TRUE(client.Saw("connected|"));
    socket.Send("question");
    ASSERT_TRUE(other.Saw("question|"));
    server->Send("answer");
    ASSERT_TRUE(client.Saw("connected|answer|"));
    server->Close();
    ASSERT_TRUE(client.Saw("connected|answer|closed|"));
    EXPECT_EQ(other.Text(), "question|") << "who closes is not told";
    EXPECT_EQ(socket.State(), SocketState::Closed);
}

TEST(Socket, TellsFailuresApart) {
    // The temporary Listener is gone at the end of this line, which leaves a port where nobody
    // listens.
    const int unused = Listener().Port();
    Socket socket;
    socket.Connect("127.0.0.1", unused);
    EXPECT_FALSE(socket.WaitConnected(Patience));
    EXPECT_EQ(socket.State(), SocketState::Failed);
    EXPECT_EQ(socket.Error(), "Connection refused");
    const Listener somebody;
    // Cut to 16 bits this number would be the port of somebody, and the connection would wrongly
    // succeed.
    socket.Connect("127.0.0.1", somebody.Port() + 65536);
    EXPECT_FALSE(socket.WaitConnected(Patience)) << "there is no such port";

    std::atomic<SocketState> end = SocketState::None;
    socket.Connect("no such host", 1,
                   {.connected = {}, .received = {}, .ended = [&](SocketState state) { end = state; }});
    EXPECT_FALSE(socket.WaitConnected(Patience));
    EXPECT_EQ(socket.State(), SocketState::NotFound);
    // Drops the connection while end still exists, since the handler writes to it by reference.
    // Whether the handler ran before that is a matter of timing, so the next check accepts both
    // outcomes.
    socket = Socket();
    EXPECT_TRUE(end == SocketState::NotFound || end == SocketState::None);
    EXPECT_TRUE(IsIpAddress("127.0.0.1") && IsIpAddress("::1"));
    EXPECT_FALSE(IsIpAddress("localhost") || IsIpAddress(""));
}

TEST(Socket, AnAbandonedConnectionTellsNothingMore) {
    Listener listener;
    for (int round = 0; round < 200; ++round) {
        Witness first, second;
        Socket socket;
        socket.Connect("127.0.0.1", listener.Port(), first.Events());
        // Even rounds drop the first connection while it may still be under way, odd ones after it
        // stands.
        if (round % 2) {
            socket.WaitConnected(Patience);
            listener.Accept(Patience)->Send("too late");
        }
        socket.Connect("127.0.0.1", listener.Port(), second.Events());
        const std::string before = first.Text();
        ASSERT_TRUE(second.Saw("connected|"));
        EXPECT_EQ(first.Text().find("closed"), std::string::npos) << before;
    }
}

TEST(Socket, MayBeClosedAndConnectedAgainFromItsOwnEvents) {
    Listener listener;
    Socket socket;
    std::atomic<int> connections = 0;
    SocketEvents events;
    events.connected = [&] {
        // The first two calls replace the very connection whose handler is running; the third
        // leaves its connection standing.
        if (++connections < 3)
            socket.Connect("127.0.0.1", listener.Port(), events);
    };
    socket.Connect("127.0.0.1", listener.Port(), events);
    std::vector<Socket> servers;
    while (servers.size() < 3)
        servers.push_back(listener.Accept(Patience).value());
    // Accept may return before the client's handler has run. The server ends stay in the vector
    // meanwhile, or the last connection would be closed.
    while (connections < 3)
        std::this_thread::yield();
    EXPECT_TRUE(socket.IsConnected());
}

TEST(Socket, AThousandNeedOneThread) {
    Listener listener;
    std::atomic<int> answers = 0;
    std::vector<Socket> servers, clients(1000);
    for (Socket& client : clients) {
        client.Connect("127.0.0.1", listener.Port());
        servers.push_back(listener.Accept(Patience).value());
        ASSERT_TRUE(client.WaitConnected(Patience));
    }
    for (Socket& client : clients)
        client.Send("x");
    char buffer[10];
    for (Socket& server : servers)
        answers += static_cast<int>(server.Receive(buffer, sizeof buffer, Patience));
    EXPECT_EQ(answers, 1000);
    // Linux lists one directory here for each thread of the process. A thread for each client
    // would give over 1000; the limit of 10 leaves room for a few others.
    const std::filesystem::directory_iterator threads("/proc/self/task"), none;
    EXPECT_LT(std::distance(threads, none), 10);
}
