#pragma once

#include <atomic>
#include <thread>

#include "engine/socket/Socket.h"

struct HttpRequest {
    std::string method;
    // Decoded, with the "/" at its start.
    std::string path;
    // As it came, without the "?".
    std::string query;
    // By lower-case name.
    std::map<std::string, std::string> headers;
    std::string body;
};

struct HttpAnswer {
    int status = 200;
    // The whole file: the server cuts out the range that was asked for.
    std::string body;
    std::vector<std::pair<std::string, std::string>> headers;

    // Faults to test with.
    bool ignoresRange = false;
    bool hidesLength = false;
    // After that many bytes of the body the connection closes, or nothing more comes for as long as the client waits.
    std::optional<std::size_t> cutAfter, stallAfter;
    // 0 is as fast as it goes.
    std::size_t bytesPerSecond = 0;
};

// A small web server for this machine. Each connection has a thread, so a handler may take its time.
class HttpServer {
public:
    using Handler = std::function<HttpAnswer(const HttpRequest&)>;

    // Port 0 takes any that is free. The handler is called from many threads.
    explicit HttpServer(Handler handler, int port = 0);
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;
    HttpServer& operator=(const HttpServer&) = delete;

    // "http://127.0.0.1:8080"
    std::string Address() const;

private:
    struct Connection {
        engine::Socket socket;
        std::thread thread;
        std::atomic<bool> isOver = false;
    };

    void Listen();
    void Serve(engine::Socket& socket);
    void Reply(engine::Socket& socket, const HttpRequest& request, HttpAnswer answer);

    Handler m_handler;
    engine::Listener m_listener;
    std::atomic<bool> m_isEnding = false;
    std::vector<std::unique_ptr<Connection>> m_connections;
    std::thread m_thread;
};
