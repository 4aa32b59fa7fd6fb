/*
 * Runs the web client against an HTTP server started by the test itself and checks what is sent,
 * how failures are told apart, how local files are read, when callbacks come and how calls behave
 * across threads. Echo turns the request into the answer's body, so one string comparison covers
 * method, path, query, content type and payload. Fetch hands back a finished result, while Start
 * gives a WebCall that can be waited for, watched or cancelled and whose callback is expected
 * during Web::Update.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "devserver/web/HttpServer.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/web/Web.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

// Answers with what it was asked.
HttpAnswer Echo(const HttpRequest& request) {
    // A request without a content type leaves nothing between the blank and the bar, so a plain
    // GET of /3 comes back as "GET /3? |".
    const auto type = request.headers.find("content-type");
    return {.body = request.method + " " + request.path + "?" + request.query + " " +
                    (type == request.headers.end() ? "" : type->second) + "|" + request.body};
}

// Runs the callbacks until `isMet`, as frames would.
void UpdateUntil(const std::function<bool()>& isMet) {
    // The condition is checked before the first Update, so one that already holds runs no
    // callbacks. After ten seconds the assertion leaves only this helper; the test that called it
    // goes on.
    for (auto end = std::chrono::steady_clock::now() + 10s; !isMet(); std::this_thread::sleep_for(1ms)) {
        ASSERT_LT(std::chrono::steady_clock::now(), end);
        Web::Update();
    }
}

}

TEST(Web, SendsWhatItIsGiven) {
    HttpServer server(Echo);
    const auto body = [&](WebRequest request) {
        // The blank and the non-ASCII letter go in raw and are expected back raw, so any escaping
        // on the way has to cancel out.
        request.address = server.Address() + "/a b/玩?x=1";
        const WebResult result = Web::Fetch(std::move(request));
        EXPECT_EQ(result.error, "");
        return result.body;
    };
    // The method follows from the content unless it is named: nothing to send makes a GET, a body
    // makes a POST, and a named PUT stands although there is a body.
    EXPECT_EQ(body({}), "GET /a b/玩?x=1 |");
    EXPECT_EQ(body({.body = "bytes", .contentType = "text/plain"}), "POST /a b/玩?x=1 text/plain|bytes");
    // The length is given because a plain literal would end at the zero byte and send nothing.
    EXPECT_EQ(body({.method = "PUT", .body = std::string("\0x", 2)}), "PUT /a b/玩?x=1 |" + std::string("\0x", 2));
    EXPECT_EQ(body({.method = "POST"}), "POST /a b/玩?x=1 |");

    const std::string form = body({.form = {{"name", "value"}, {"file", "content", "a.mp4", "video/mp4"}}});
    EXPECT_THAT(form, testing::StartsWith("POST /a b/玩?x=1 multipart/form-data; boundary="));
    EXPECT_THAT(form, HasSubstr("form-data; name=\"name\"\r\n\r\nvalue\r\n"));
    EXPECT_THAT(form, HasSubstr("name=\"file\"; filename=\"a.mp4\"\r\nContent-Type: video/mp4\r\n\r\ncontent\r\n"));

    int pieces = 0;
    // Each call writes one byte, but the fourth returns 0, which ends the body. That leaves three
    // counted pieces, "xxx".
    const auto source = [&](char* buffer, std::size_t) { return *buffer = 'x', ++pieces < 4 ? 1u : 0u; };
    EXPECT_EQ(body({.source = source, .contentType = "a/b"}), "POST /a b/玩?x=1 a/b|xxx");
}

TEST(Web, TellsFailuresApart) {
    const ScratchFolder scratch;
    HttpServer server([](const HttpRequest& request) -> HttpAnswer {
        if (request.path == "/cut")
            return {.body = "12345", .cutAfter = 2};
        if (request.path == "/stall")
            return {.body = "12345", .stallAfter = 2};
        // Both answers hold 1000 bytes against a limit of 999 and then stall. One announces its
        // length and the other hides it, so the limit has to work on announced and on counted
        // bytes.
        if (request.path == "/large" || request.path == "/endless")
            return {.body = std::string(1000, 'x'), .hidesLength = request.path == "/endless", .stallAfter = 1000};
        // A redirect must not lead from the web to a local file, though Fetch reads such addresses
        // when given them directly.
        if (request.path == "/away")
            return {.status = 302, .headers = {{"Location", "file:///etc/passwd"}}};
        return {.status = 404, .body = "no such page"};
    });
    LogCapture log;
    // The temporary Listener is gone after this statement, so the port is a real one on which
    // nobody should answer.
    const std::string nobody = "http://127.0.0.1:" + std::to_string(Listener().Port());
    // The status is 200 even for broken transfers, because the headers came before the body
    // failed. It is 0 where no final answer arrived.
    const struct {
        WebRequest request;
        WebFailure failure;
        int status;
        const char* error;
    } cases[] = {
        {{server.Address() + "/missing?token=1"}, WebFailure::Status, 404, "HTTP status 404"},
        {{server.Address() + "/cut"}, WebFailure::Network, 200, "transfer closed"},
        {{server.Address() + "/away"}, WebFailure::Network, 0, "rotocol"},
        {{.address = server.Address() + "/stall", .timeout = 0.05}, WebFailure::TimedOut, 200, "timed out"},
        {{.address = server.Address() + "/stall", .stallTimeout = 0.05}, WebFailure::TimedOut, 200, "nothing came"},
        {{.address = server.Address() + "/large", .largest = 999}, WebFailure::Damaged, 200, "more than 999 bytes"},
        {{.address = server.Address() + "/endless", .largest = 999}, WebFailure::Damaged, 200, "more than 999 bytes"},
        {{nobody}, WebFailure::Network, 0, "connect"},
        {{"http://no.such.host.invalid/"}, WebFailure::Network, 0, "resolve"},
        {{"ftp://127.0.0.1/"}, WebFailure::Address, 0, "not an address"},
        {{""}, WebFailure::Address, 0, "not an address"},
        {{"../data/a"}, WebFailure::Address, 0, "not an address"},
        {{"/etc/passwd"}, WebFailure::Address, 0, "not an address"},
        {{"DataAndroid/missing"}, WebFailure::File, 0, "No such file"},
        {{"file://" + scratch / "data/missing"}, WebFailure::File, 0, "No such file"},
    };
    for (const auto& [request, failure, status, error] : cases) {
        WebResult result = Web::Fetch(request);
        // On a busy machine the time can be over before the answer has begun.
        for (WebRequest patient = request; result.status < status;) {
            // Doubling turns 0.05 into 0.1, 0.2 and so on until the status gets through. Cases
            // that expect status 0 do not enter the loop.
            patient.timeout *= 2;
            patient.stallTimeout *= 2;
            result = Web::Fetch(patient);
        }
        EXPECT_EQ(result.failure, failure) << request.address;
        EXPECT_EQ(result.status, status) << request.address;
        EXPECT_THAT(result.error, HasSubstr(error)) << request.address;
    }
    EXPECT_EQ(Web::Fetch({server.Address() + "/missing"}).body, "no such page");
    EXPECT_TRUE(log.Contains(server.Address() + "/missing: HTTP status 404"));
    // The first case asked for ?token=1, so the query has to be left out of the logged address.
    EXPECT_FALSE(log.Contains("token"));
}

TEST(Web, ReadsLocalFilesByTheSameCalls) {
    const ScratchFolder scratch;
    ASSERT_TRUE(ReplaceFile(scratch / "packaged/DataAndroid/list", "0123456789"));
    ASSERT_TRUE(ReplaceFile(scratch / "data/a b%20c", "local"));
    EXPECT_EQ(Web::Fetch({"DataAndroid/list"}).body, "0123456789");
    EXPECT_EQ(Web::Fetch({scratch / "packaged/DataAndroid/list"}).body, "0123456789");
    // Both spellings lead to the file whose name holds a real blank and a literal %20. Decoding
    // the first would ask for "a b c", which does not exist; in the second, %2520 stands for %20.
    EXPECT_EQ(Web::Fetch({"file://" + scratch / "data/a b%20c"}).body, "local");
    EXPECT_EQ(Web::Fetch({"file://" + scratch / "data/a%20b%2520c"}).body, "local");
    // Both ends are included, so 3 to 5 gives three bytes, with the status HTTP uses for partial
    // content.
    const WebResult part = Web::Fetch({.address = "DataAndroid/list", .from = 3, .to = 5});
    EXPECT_EQ(part.body, "345");
    EXPECT_EQ(part.status, 206);
    EXPECT_TRUE(Web::Download({.address = "DataAndroid/list", .path = scratch / "data/copy", .size = 10}).Wait().IsFine());
    EXPECT_EQ(ReadFile(scratch / "data/copy"), "0123456789");
}

TEST(Web, CallsBackOnceInUpdateUnlessTheCallIsDropped) {
    HttpServer server(Echo);
    std::string told;
    WebCall first, second, dropped;
    const auto note = [&](const WebResult& result) {
        // In "GET /1? |" the character at index 5 is the digit of the path, which tells the calls
        // apart.
        told += result.body.substr(5, 1);
        // Whoever is told may end the others, itself included.
        first = WebCall();
        dropped = WebCall();
    };
    first = Web::Start({server.Address() + "/1"}, note);
    // Wait finishes the transfer but does not call back, so nothing has been told before the first
    // Update.
    EXPECT_EQ(first.Wait().status, 200);
    EXPECT_EQ(told, "");
    dropped = Web::Start({server.Address() + "/2"}, note);
    // Now both calls are finished and due in the same Update. The first callback drops the other,
    // so only "1" may be told.
    dropped.Wait();
    Web::Update();
    EXPECT_EQ(told, "1");
    // An exception from a callback has to end in the log and leave the result readable.
    second = Web::Start({server.Address() + "/3"}, [](const WebResult&) { throw std::runtime_error("broken"); });
    LogCapture log;
    UpdateUntil([&] { return log.Contains("broken"); });
    EXPECT_EQ(second.Result().body, "GET /3? |");
    EXPECT_EQ(told, "1");
}

TEST(Web, ShowsHowFarItIs) {
    HttpServer server([](const HttpRequest& request) -> HttpAnswer {
        const bool isKnown = request.path == "/known";
        // The answer stops at 250 of 1000 bytes, so progress is at most 0.25 where the length is
        // known. Without a length it must still be above 0.
        return {.body = std::string(1000, 'x'), .hidesLength = !isKnown, .stallAfter = 250};
    });
    for (const char* path : {"/known", "/unknown"}) {
        WebCall call = Web::Start({server.Address() + path});
        UpdateUntil([&] { return call.Received() == 250; });
        EXPECT_FALSE(call.IsDone());
        EXPECT_EQ(call.Length(), std::string_view(path) == "/known" ? 1000 : -1);
        EXPECT_GT(call.Progress(), 0.0f);
        EXPECT_LE(call.Progress(), 0.25f);
        std::thread other([&] { call.Cancel(); });
        EXPECT_EQ(call.Wait().failure, WebFailure::Cancelled);
        EXPECT_EQ(call.Progress(), 1.0f);
        // Wait can return while Cancel is still running in the other thread, so that thread has to
        // end before the call is destroyed.
        other.join();
    }
}

TEST(Web, ServesManyThreadsAtOnce) {
    HttpServer server(Echo);
    std::atomic<int> right = 0;
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 8; ++thread) {
        threads.emplace_back([&, thread] {
            for (int turn = 0; turn < 20; ++turn) {
                // Each request has a path of its own, from /0 to /719, so an answer handed to the
                // wrong call shows up.
                const std::string path = "/" + std::to_string(thread * 100 + turn);
                right += Web::Fetch({server.Address() + path}).body == "GET " + path + "? |";
                // Dropped on the way, at whatever point it has reached.
                const WebCall dropped = Web::Start({server.Address() + path});
            }
        });
    }
    for (std::thread& thread : threads)
        thread.join();
    EXPECT_EQ(right, 160);
}
