/*
 * Downloads files from an HTTP server within the test and checks the file on disk, the failure
 * reported and the requests that the server saw. The server passes each request to Answer, which
 * notes the range asked for and replies with what the test has put into answer. Fetch starts a
 * download and waits for its end, while tests about running transfers hold the WebCall and poll
 * it. An unfinished download collects its bytes in the partial file, and path gets only the
 * finished one.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "devserver/web/HttpServer.h"
#include "engine/base/Text.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"
#include "engine/web/Web.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Download : public testing::Test {
protected:
    Download() {
        // Each number appended is the length so far, so the text differs from place to place and a
        // piece put at a wrong offset would show.
        while (content.size() < 300'000)
            content += std::to_string(content.size());
    }

    HttpAnswer Answer(const HttpRequest& request) {
        const auto range = request.headers.find("range");
        asked.push_back(range == request.headers.end() ? "all" : range->second);
        HttpAnswer next = answer;
        // An empty body means the whole content, so a case need only name what differs from a
        // plain answer.
        if (next.body.empty())
            next.body = content;
        return next;
    }

    WebResult Fetch(FileDownload download) {
        // Sets address and path itself, so callers give only sizes, digests and other options.
        download.address = server.Address() + "/package";
        download.path = path;
        return Web::Download(std::move(download)).Wait();
    }

    const ScratchFolder scratch;
    const std::string path = scratch / "data/new/package", partial = path + ".part";
    std::string content;
    HttpAnswer answer;
    std::vector<std::string> asked;
    // Declared last, so it is destroyed before the members that its handler uses.
    HttpServer server{[this](const HttpRequest& request) { return Answer(request); }};
};

}

TEST_F(Download, LandsWhatIsWholeAndSound) {
    const auto size = static_cast<std::int64_t>(content.size());
    // The digest is given in upper case and must match all the same. Nothing here has made the
    // folders of path, so the download has to.
    EXPECT_EQ(Fetch({.size = size, .md5 = ToUpper(Md5Of(content)), .crc32 = Crc32Of(content)}).error, "");
    EXPECT_TRUE(ReadFile(path) == content);
    EXPECT_THAT(ListAllFiles(scratch / "data"), ElementsAre(path));

    // A file already stands at the target, and each failed case below must leave it untouched.
    ASSERT_TRUE(ReplaceFile(path, "old"));
    // Wrong sizes are tried with and without a length from the server: hidden, the mismatch can
    // only be found by counting what arrives. A 304 is a failure too, as it brings no file.
    const struct {
        FileDownload expected;
        HttpAnswer answer;
        WebFailure failure;
    } cases[] = {
        {{.size = 5}, {}, WebFailure::Damaged},
        {{.size = 5}, {.hidesLength = true}, WebFailure::Damaged},
        {{.size = size + 1}, {.hidesLength = true}, WebFailure::Damaged},
        {{.md5 = Md5Of("other")}, {}, WebFailure::Damaged},
        {{.crc32 = 1}, {}, WebFailure::Damaged},
        {{.largest = size - 1}, {}, WebFailure::Damaged},
        {{.largest = size - 1}, {.hidesLength = true}, WebFailure::Damaged},
        {{}, {.cutAfter = 1000}, WebFailure::Network},
        {{}, {.status = 404, .body = "no such page"}, WebFailure::Status},
        {{}, {.status = 304}, WebFailure::Status},
        {{.stallTimeout = 0.05}, {.stallAfter = 1000}, WebFailure::TimedOut},
    };
    for (const auto& each : cases) {
        answer = each.answer;
        // The distance from the first case is printed as its index.
        EXPECT_EQ(Fetch(each.expected).failure, each.failure) << &each - cases;
        // These downloads do not resume, so no partial file may stay behind.
        EXPECT_THAT(ListAllFiles(scratch / "data"), ElementsAre(path)) << &each - cases;
    }
    EXPECT_EQ(ReadFile(path), "old");
}

TEST_F(Download, GoesOnWhereTheLastOneEnded) {
    answer.cutAfter = 100'000;
    EXPECT_EQ(Fetch({.resumes = true}).failure, WebFailure::Network);
    answer.cutAfter.reset();
    // The size is read from the file, since a broken connection may leave fewer bytes than the
    // server sent.
    const auto collected = FileSize(partial).value();
    ASSERT_GT(collected, 0);
    EXPECT_EQ(Fetch({.resumes = true, .md5 = Md5Of(content)}).error, "");
    EXPECT_TRUE(ReadFile(path) == content);
    // The second request starts at the first missing byte: with n bytes collected, at offset n.
    EXPECT_THAT(asked, ElementsAre("all", "bytes=" + std::to_string(collected) + "-"));
}

TEST_F(Download, StartsOverWhenItCannotGoOn) {
    const auto size = static_cast<std::int64_t>(content.size());
    const std::string half = content.substr(0, content.size() / 2);
    // The last column counts requests. An unusable answer to a range costs a second one for the
    // whole file. A partial file longer than the expected size is given up before asking, so one
    // is enough, and one that is complete and matches its digest needs none.
    const struct {
        const char* what;
        std::string there;
        FileDownload expected;
        HttpAnswer answer;
        std::size_t requests;
    } cases[] = {
        {"the server ignores ranges", half, {}, {.ignoresRange = true}, 1},
        {"it sends another range", half, {}, {.status = 206, .headers = {{"Content-Range", "bytes 5-9/10"}}}, 2},
        {"it has less than we", content + "more", {}, {}, 2},
        {"we have more than expected", content + "more", {.size = size}, {}, 1},
        {"it has no more to send", content, {}, {}, 1},
        {"we have all that is expected", content, {.size = size, .md5 = Md5Of(content)}, {}, 0},
    };
    for (const auto& each : cases) {
        // Removes the result of the case before. In the first round there is none, and DeleteFile
        // must still return true.
        ASSERT_TRUE(ReplaceFile(partial, each.there) && DeleteFile(path));
        answer = each.answer;
        asked.clear();
        FileDownload download = each.expected;
        download.resumes = true;
        const bool isStrange = answer.status == 206;
        // The second request asks for all, and a sound server answers it as such.
        HttpServer strange([&](const HttpRequest& request) {
            // Calls Answer in any case, so that both requests are counted in asked.
            HttpAnswer given = Answer(request);
            if (!request.headers.contains("range"))
                given = {.body = content};
            return given;
        });
        download.address = (isStrange ? strange : server).Address();
        download.path = path;
        EXPECT_EQ(Web::Download(download).Wait().error, "") << each.what;
        EXPECT_TRUE(ReadFile(path) == content) << each.what;
        EXPECT_EQ(asked.size(), each.requests) << each.what;
    }
}

TEST_F(Download, RefusesALengthThatNobodyCanHave) {
    ASSERT_TRUE(ReplaceFile(partial, content.substr(0, 1000)));
    // The length is the largest signed 64-bit number, so adding the 1000 bytes already there would
    // overflow. The download has to end as damaged.
    answer = {.status = 206,
              .headers = {{"Content-Range", "bytes 1000-2000/*"}, {"Content-Length", "9223372036854775807"}},
              .hidesLength = true};
    EXPECT_EQ(Fetch({.resumes = true}).failure, WebFailure::Damaged);
}

TEST_F(Download, WaitsUntilItMayTakeMore) {
    // Shared between the test and the download that calls mayTake, hence atomic.
    std::atomic<std::int64_t> allowed = 0;
    std::atomic<bool> isAsked = false;
    // The first bytes may take their time. What waits then may wait for longer than the server may.
    FileDownload download = {.address = server.Address(), .path = path, .stallTimeout = 1};
    download.mayTake = [&](std::size_t bytes) {
        isAsked = true;
        // Refuses a piece that is larger than what is left, and otherwise takes it off the
        // allowance.
        if (allowed < static_cast<std::int64_t>(bytes))
            return false;
        allowed -= static_cast<std::int64_t>(bytes);
        return true;
    };
    WebCall call = Web::Download(std::move(download));
    while (!isAsked)
        std::this_thread::yield();
    // Longer than the stallTimeout of one second: time spent waiting for permission must not count
    // as a stall.
    std::this_thread::sleep_for(std::chrono::milliseconds(1200));
    EXPECT_EQ(call.Received(), 0);
    EXPECT_FALSE(call.IsDone());
    // Enough to pass 50,000 but less than the 300,000 of the content, so the download cannot be
    // done at the next check.
    allowed = 100'000;
    while (call.Received() < 50'000)
        std::this_thread::yield();
    EXPECT_FALSE(call.IsDone());
    allowed = 1'000'000;
    EXPECT_EQ(call.Wait().error, "");
    EXPECT_TRUE(ReadFile(path) == content);
}

TEST_F(Download, TakesTurnsWithoutKeepingRequestsWaiting) {
    // Sends half of its ten bytes and then stalls, so a download that has begun stays unfinished
    // and keeps its turn.
    HttpServer slow([](const HttpRequest&) { return HttpAnswer{.body = "0123456789", .stallAfter = 5}; });
    std::vector<WebCall> calls;
    for (int number = 0; number < 60; ++number)
        calls.push_back(Web::Download({.address = slow.Address(), .path = path + std::to_string(number)}));
    const auto begun = [&] {
        return std::count_if(calls.begin(), calls.end(), [](const WebCall& call) { return call.Received() > 0; });
    };
    while (begun() < 40)
        std::this_thread::yield();
    // A plain request gets through although 40 downloads are stalled and 20 more are waiting.
    EXPECT_TRUE(Web::Fetch({server.Address()}).IsFine());
    EXPECT_EQ(begun(), 40);
    // Those that still wait can be dropped like any other, and make room.
    calls.erase(calls.begin() + 30, calls.begin() + 55);
    while (begun() < 35)
        std::this_thread::yield();
}

TEST_F(Download, HasOneWriter) {
    // Keeps the first download open, and with it its hold on the file.
    answer.stallAfter = 1000;
    WebCall first = Web::Download({.address = server.Address(), .path = path});
    while (first.Received() < 1000)
        std::this_thread::yield();
    // The first request already has its own copy of the answer and goes on stalling; only later
    // ones get the whole content.
    answer.stallAfter.reset();
    EXPECT_THAT(Fetch({}).error, testing::HasSubstr("another download"));
    // Assigning an empty call drops the first download.
    first = WebCall();
    WebResult second;
    // The file may not be free at once, so the test tries again for as long as that is the
    // failure.
    while ((second = Fetch({})).failure == WebFailure::File)
        std::this_thread::yield();
    EXPECT_EQ(second.error, "");
    EXPECT_TRUE(ReadFile(path) == content);
}
