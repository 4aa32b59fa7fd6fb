/*
 * Serves HTTP from one listening thread and one thread for each connection. Listen() accepts
 * sockets; Serve() then reads requests in turn, calls the handler and lets Reply() write the
 * answer, with its range and its ordered faults. A connection's loop ends when the Reader has no
 * further request. The list of connections belongs to the listening thread until the destructor
 * has joined it.
 */
#include "devserver/web/HttpServer.h"

#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

// How long a closed or silent connection may go unnoticed.
constexpr milliseconds Look = 10ms;

// Reads one request after the other; bytes that came too early stay for the next.
class Reader {
public:
    explicit Reader(Socket& socket) : m_socket(socket) {}

    // Empty when the connection ends or the first line does not have exactly three parts; either
    // ends the loop in Serve().
    std::optional<HttpRequest> Next() {
        HttpRequest request;
        const std::string first = Line().value_or("");
        const auto parts = Split(first, ' ');
        if (parts.size() != 3)
            return std::nullopt;
        request.method = parts[0];
        const std::string_view target = parts[1];
        const std::size_t query = target.find('?');
        // The query is cut off before decoding, so an encoded question mark stays part of the
        // path.
        request.path = DecodeComponent(target.substr(0, query));
        request.query = query == std::string_view::npos ? "" : std::string(target.substr(query + 1));
        while (true) {
            const auto line = Line();
            if (!line)
                return std::nullopt;
            if (line->empty())
                break;
            const std::size_t colon = line->find(':');
            if (colon != std::string::npos)
                request.headers[ToLower(line->substr(0, colon))] = Trim(std::string_view(*line).substr(colon + 1));
        }
        // Such a client holds its body back until it gets this interim answer, so it has to go out
        // before ReadBody() waits for the body.
        if (request.headers["expect"] == "100-continue")
            m_socket.Send("HTTP/1.1 100 Continue\r\n\r\n");
        return ReadBody(request) ? std::optional(std::move(request)) : std::nullopt;
    }

private:
    // A chunked body comes as a line with a hexadecimal size, that many bytes and a line end,
    // until a chunk of size 0: "1A" announces 26 bytes. Without either header the length is 0 and
    // the body stays empty.
    bool ReadBody(HttpRequest& request) {
        if (request.headers["transfer-encoding"] != "chunked")
            return Take(std::strtoul(request.headers["content-length"].c_str(), nullptr, 10), request.body);
        while (true) {
            const auto length = Line();
            const std::size_t size = length ? std::strtoul(length->c_str(), nullptr, 16) : 0;
            if (!length || !Take(size, request.body) || !Line())
                return false;
            if (size == 0)
                return true;
        }
    }

    // Waits in turns of Look, so that a closed socket is noticed soon. Silence alone does not end
    // it; false means that the connection is gone.
    bool More() {
        std::array<char, 16384> buffer;
        while (m_socket.IsConnected()) {
            const std::size_t count = m_socket.Receive(buffer.data(), buffer.size(), Look);
            m_bytes.append(buffer.data(), count);
            if (count)
                return true;
        }
        return false;
    }

    std::optional<std::string> Line() {
        std::size_t end;
        while ((end = m_bytes.find("\r\n")) == std::string::npos) {
            if (!More())
                return std::nullopt;
        }
        std::string line = m_bytes.substr(0, end);
        m_bytes.erase(0, end + 2);
        return line;
    }

    // Appends to what is there, which is how the chunks of one body add up.
    bool Take(std::size_t count, std::string& to) {
        while (m_bytes.size() < count) {
            if (!More())
                return false;
        }
        to.append(m_bytes, 0, count);
        m_bytes.erase(0, count);
        return true;
    }

    Socket& m_socket;
    std::string m_bytes;
};

// Cuts the answer to the range "bytes=5-" or "bytes=5-9".
void CutRange(const std::string& range, HttpAnswer& answer) {
    const std::size_t equals = range.find('='), dash = range.find('-');
    if (answer.status != 200 || answer.ignoresRange || equals == std::string::npos || dash == std::string::npos)
        return;
    const std::size_t total = answer.body.size();
    const std::size_t from = std::strtoul(range.c_str() + equals + 1, nullptr, 10);
    // This also holds for an empty body, where even "bytes=0-" gets 416.
    if (from >= total) {
        answer.status = 416;
        answer.headers.emplace_back("Content-Range", Format("bytes */{0}", total));
        answer.body.clear();
        return;
    }
    // The last position is inclusive and is capped at the end. Of 8 bytes, "bytes=5-9" gives
    // min(10, 8) - 5 = 3 bytes, sent as "bytes 5-7/8"; an open "bytes=5-" gives the same.
    const std::size_t last = dash + 1 < range.size() ? std::strtoul(range.c_str() + dash + 1, nullptr, 10) : total;
    const std::size_t count = std::min(last + 1, total) - from;
    answer.status = 206;
    answer.headers.emplace_back("Content-Range", Format("bytes {0}-{1}/{2}", from, from + count - 1, total));
    answer.body = answer.body.substr(from, count);
}

}

// The thread is the last member declared, so all that Listen() uses exists before it starts.
HttpServer::HttpServer(Handler handler, int port)
    : m_handler(std::move(handler)), m_listener(port), m_thread([this] { Listen(); }) {}

// The order matters: once the listening thread is joined, no connection can be added. Closing all
// the sockets then wakes the threads that wait for bytes, and only after that can they be joined.
// A handler that is still at work is waited for.
HttpServer::~HttpServer() {
    m_isEnding = true;
    m_thread.join();
    for (const auto& connection : m_connections)
        connection->socket.Close();
    for (const auto& connection : m_connections)
        connection->thread.join();
}

std::string HttpServer::Address() const {
    return "http://127.0.0.1:" + std::to_string(m_listener.Port());
}

void HttpServer::Listen() {
    while (!m_isEnding) {
        std::erase_if(m_connections, [](const auto& connection) {
            if (connection->isOver)
                connection->thread.join();
            return connection->isOver.load();
        });
        auto socket = m_listener.Accept(Look);
        if (!socket)
            continue;
        // Each connection lives on the heap, because its thread keeps a reference to it while the
        // vector grows and moves its elements.
        auto& connection = *m_connections.emplace_back(new Connection{std::move(*socket), {}});
        connection.thread = std::thread([this, &connection] {
            Serve(connection.socket);
            connection.isOver = true;
        });
    }
}

void HttpServer::Serve(Socket& socket) {
    Reader reader(socket);
    while (const auto request = reader.Next()) {
        // Stands if the handler does not get as far as giving an answer.
        HttpAnswer answer = {.status = 500};
        Guarded(request->path, [&] { answer = m_handler(*request); });
        Reply(socket, *request, std::move(answer));
    }
}

void HttpServer::Reply(Socket& socket, const HttpRequest& request, HttpAnswer answer) {
    const auto range = request.headers.find("range");
    if (range != request.headers.end())
        CutRange(range->second, answer);
    // These statuses have no body in HTTP. A client would take the bytes for the start of the next
    // answer.
    if (answer.status == 204 || answer.status == 304)
        answer.body.clear();
    std::string head = Format("HTTP/1.1 {0} -\r\n", answer.status);
    for (const auto& [name, value] : answer.headers)
        head += Format("{0}: {1}\r\n", name, value);
    // Without a length the client knows the end of the body only by the close, which follows at
    // the end of this method.
    if (answer.hidesLength)
        head += "Connection: close\r\n";
    else
        head += Format("Content-Length: {0}\r\n", answer.body.size());
    socket.Send(head + "\r\n");

    // The head has already promised the whole body, so a cut shows: with 500 bytes and a cutAfter
    // of 100, the client reads a length of 500 and gets 100.
    const std::size_t end = std::min({answer.body.size(), answer.cutAfter.value_or(answer.body.size()),
                                      answer.stallAfter.value_or(answer.body.size())});
    // A hundredth of the rate goes out every 10 ms: 1000 bytes per second are slices of 10. At
    // least 1, or the loop would not move on.
    const std::size_t slice = answer.bytesPerSecond ? std::max<std::size_t>(answer.bytesPerSecond / 100, 1) : end;
    for (std::size_t at = 0; at < end && socket.IsConnected(); at += slice) {
        socket.Send(std::string_view(answer.body).substr(at, std::min(slice, end - at)));
        if (answer.bytesPerSecond)
            std::this_thread::sleep_for(10ms);
    }
    // Lets queued bytes leave before the socket may be closed below.
    while (socket.IsConnected() && !socket.WaitSent(Look) && socket.Unsent()) {
    }
    char ignored;
    // Holds the connection open without sending, and drops what the client still says, until the
    // connection ends.
    while (answer.stallAfter && socket.IsConnected())
        socket.Receive(&ignored, 1, Look);
    if (answer.cutAfter || answer.hidesLength)
        socket.Close();
}
