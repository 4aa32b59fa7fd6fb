/*
 * Runs the managers for web requests, packages, files and pictures against a web server inside the
 * test, and checks who is told what and how often the server was asked. A test sets the answer,
 * starts requests and lets StepUntil run frames until the callbacks have come. The callbacks write
 * down the client's side and the server's handler the other. The managers are shared instances, so
 * what they keep can outlast a single step of a test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/core/base/BaseManager.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/resources/web/AssetBundleRequestorManager.h"
#include "client/resources/web/DownLoadMgr.h"
#include "client/resources/web/WebRequestorManager.h"
#include "devserver/web/HttpServer.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Preferences.h"
#include "engine/frame/Frame.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/Patience.h"
#include "tests/support/ScratchFolder.h"

using namespace Ombrin;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

class RequestorsTest : public testing::Test {
protected:
    // The server may call this while the test reads the list, hence the lock. The query is noted
    // too, because tests tell addresses apart by it.
    HttpAnswer Answer(const HttpRequest& request) {
        const std::lock_guard guard(lock);
        asked.push_back(request.path + (request.query.empty() ? "" : "?" + request.query));
        return answer;
    }
    // Leaves the list empty, so each call reports only the requests since the last one.
    std::vector<std::string> Asked() {
        const std::lock_guard guard(lock);
        return std::exchange(asked, {});
    }
    std::string Url(const std::string& path) const { return server.Address() + path; }
    // Writes down who is told what.
    WebServices::Callback Note(const std::string& name) {
        // Gives "first: text" for a success and "first failed: ..." for a failure.
        return WebServices::Callback([this, name](const std::string& text, bool isFine) {
            told.push_back(name + (isFine ? ": " : " failed: ") + text);
        });
    }
    // The game's time passes no faster than that of the server.
    bool StepUntil(const std::function<bool()>& isTrue, double frame = 0.0002) {
        // In each frame the engine comes first and the managers second. The condition is checked
        // before every step and once more at the end, so it has to bear being called again after
        // it was true. When the patience runs out, that last check decides.
        for (Patience patience(std::chrono::microseconds(100)); !isTrue() && patience.Lasts();) {
            engine::Frame::Step(frame);
            BaseManager::UpdateAll(static_cast<float>(frame));
        }
        return isTrue();
    }

    ScratchFolder folder;
    std::mutex lock;
    HttpAnswer answer{.body = "text"};
    std::vector<std::string> asked;
    // Declared after the lock, the answer and the list, and so destroyed before them: the handler
    // must not outlive what it uses.
    HttpServer server{[this](const HttpRequest& request) { return Answer(request); }};
    engine::Runtime runtime;
    engine::LogCapture log;
    std::vector<std::string> told;
    WebRequestorManager& requests = WebRequestorManager::GetInstance();
};

}

TEST_F(RequestorsTest, EverybodyWhoAsksForOneAddressIsToldOnce) {
    struct Panel : engine::Mortal {
        void OnText(const std::string& text, bool) { texts.push_back(text); }
        std::vector<std::string> texts;
    } panel;
    // One bound method, handed over twice below. It counts as a single listener, while the two
    // notes for the same address are told separately.
    const auto again = engine::Bind<&Panel::OnText>(&panel);
    EXPECT_TRUE(requests.StartWebRequest(Url("/a?k=1"), Note("first"), 5000, false));
    EXPECT_TRUE(requests.StartWebRequest(Url("/a?k=1"), Note("second"), 5000, false));
    EXPECT_TRUE(requests.StartWebRequest(Url("/a?k=1"), again, 5000, false));
    EXPECT_TRUE(requests.StartWebRequest(Url("/a?k=1"), again, 5000, false));
    EXPECT_TRUE(requests.StartWebRequest(Url("/a?k=2"), Note("other"), 5000, false));
    // Refused while other requests run, and never told. At the end of the test, when they are
    // over, the same call is accepted.
    EXPECT_FALSE(requests.StartWebRequestByReadyCharge(Url("/a?k=3"), Note("charge"), 5000, false));
    EXPECT_FALSE(requests.StartWebRequest("", Note("nobody"), 5000, false));
    ASSERT_TRUE(StepUntil([&] { return told.size() == 3; }));
    EXPECT_THAT(told, testing::UnorderedElementsAre("first: text", "second: text", "other: text"));
    EXPECT_THAT(panel.texts, ElementsAre("text"));
    EXPECT_THAT(Asked(), testing::UnorderedElementsAre("/a?k=1", "/a?k=2"));
    EXPECT_TRUE(requests.StartWebRequestByReadyCharge(Url("/a?k=3"), Note("charge"), 5000, false));
    EXPECT_FALSE(log.Contains("k=1"));
}

TEST_F(RequestorsTest, AFailureIsToldOnceAfterAllAttempts) {
    answer.status = 500;
    // The last argument allows further attempts: with true the server is asked three times before
    // the one failure is told.
    requests.StartWebRequest(Url("/broken"), Note("text"), 5000, true);
    ASSERT_TRUE(StepUntil([&] { return !told.empty(); }));
    EXPECT_THAT(told, ElementsAre(StartsWith("text failed: error : ")));
    EXPECT_THAT(Asked(), testing::SizeIs(3));

    // Assigning the whole answer also removes the status 500. Only one byte of the body is sent,
    // so the request cannot end by itself and runs into its limit of 300.
    answer = {.body = "late", .stallAfter = 1};
    told.clear();
    requests.StartWebRequest(Url("/silent"), Note("text"), 300, false);
    ASSERT_TRUE(StepUntil([&] { return !told.empty(); }));
    EXPECT_THAT(told, ElementsAre("text failed: error : web request time out!"));
}

TEST_F(RequestorsTest, TheCacheBusterIsTheSameForTheWholeRun) {
    requests.StartWebRequestEx(Url("/a"), Note("a"), 5000, false);
    requests.StartWebRequestEx(Url("/b?k=1"), Note("b"), 5000, false);
    ASSERT_TRUE(StepUntil([&] { return told.size() == 2; }));
    std::vector<std::string> paths = Asked();
    std::sort(paths.begin(), paths.end());
    // The first path is /a? and the buster, so cutting three characters leaves the buster alone.
    // An address that already has a query gets it after an ampersand.
    const std::string buster = paths[0].substr(3);
    EXPECT_THAT(buster, testing::MatchesRegex("t=6[0-9]+"));
    EXPECT_EQ(paths[1], "/b?k=1&" + buster);
}

TEST_F(RequestorsTest, OnlyTwoPushesRunAtATime) {
    const auto push = [this](const std::string& name) {
        EXPECT_TRUE(requests.StartWebQQPushRequest(Url("/push/" + name), Note(name), 5000, false));
    };
    for (const char* name : {"a", "b", "c"})
        push(name);
    ASSERT_TRUE(StepUntil([&] { return told.size() == 2; }));
    int frames = 0;
    // An ended push keeps its place until ClearQQWebRequest is called. So c is still waiting after
    // these frames, although a and b are done.
    StepUntil([&] { return ++frames > 50; });
    EXPECT_EQ(told.size(), 2u) << "until somebody clears the ended ones";
    requests.ClearQQWebRequest();
    push("d");
    EXPECT_TRUE(StepUntil([&] { return told.size() == 4; }));
    std::string started;
    for (const std::string& line : log.Lines(engine::LogLevel::Info)) {
        // The character before the dashes is the last one of the address and thus the push's name,
        // as long as names have one letter.
        if (line.starts_with("QQ StartWebRequest"))
            started += line[line.find(" --- ") - 1];
    }
    EXPECT_EQ(started, "abcd") << "nobody overtakes those who wait";
}

TEST_F(RequestorsTest, PackagesComeOpenOrWithACode) {
    std::vector<int> codes;
    std::vector<float> progress;
    const AssetBundleRequestor::ResponseDelegate note([&](const engine::Ref<engine::Package>& package, int code) {
        codes.push_back(code);
        EXPECT_EQ(package != nullptr, code == 0);
    });
    // Loads once and returns the codes of this load alone. If no answer comes in time the result
    // is empty, and the comparison fails.
    const auto load = [&](AssetBundleRequestor::Request request) {
        codes.clear();
        request.url = Url("/list");
        AssetBundleRequestorManager::GetInstance().StartWWWRequest(
            request, note,
            AssetBundleRequestor::UpdateProgressDelegate([&](float value) { progress.push_back(value); }));
        StepUntil([&] { return !codes.empty(); });
        return codes;
    };
    for (const char* const address : {"", "file:///etc/passwd", "ftp://a/list"})
        EXPECT_FALSE(AssetBundleRequestorManager::GetInstance().StartWWWRequest({.url = address}, note)) << address;
    answer.body = engine::MakePackage("list", {{"a.txt", std::string(5000, 'a')}});
    EXPECT_THAT(load({}), ElementsAre(0));
    EXPECT_EQ(progress.back(), 1);

    // The first load under a version asks the server and leaves a copy, which the second one uses.
    // A new version needs a new copy and removes the old one.
    AssetBundleRequestorManager::s_ResVersion = 7;
    EXPECT_THAT(load({.useCache = true}), ElementsAre(0));
    Asked();
    EXPECT_THAT(load({.useCache = true}), ElementsAre(0));
    EXPECT_THAT(Asked(), IsEmpty()) << "the version's copy is there";
    AssetBundleRequestorManager::s_ResVersion = 8;
    EXPECT_THAT(load({.useCache = true}), ElementsAre(0));
    EXPECT_THAT(Asked(), testing::SizeIs(1));
    const std::vector<std::string> copies = engine::ListFiles(engine::Folders::Temporary() + "/packages");
    ASSERT_THAT(copies, testing::SizeIs(1)) << "nobody wants 7";
    engine::ReplaceFile(copies[0], "damaged");
    EXPECT_THAT(load({.useCache = true}), ElementsAre(0));
    EXPECT_THAT(Asked(), testing::SizeIs(1)) << "the server has a sound one";
    // Under version 8 the good copy would be used, so damage can only show under a new number.
    // Flipping the same bit again restores the body.
    AssetBundleRequestorManager::s_ResVersion = 9;
    answer.body.back() ^= 1;
    EXPECT_THAT(load({.useCache = true}), ElementsAre(-3)) << "only a file in it is damaged";
    answer.body.back() ^= 1;
    EXPECT_THAT(load({.useCache = true}), ElementsAre(0)) << "no damaged copy is kept";
    // The version is static and would otherwise stay at 9 for later tests.
    AssetBundleRequestorManager::s_ResVersion = 0;

    Asked();
    answer.status = 404;
    // One retry makes two requests.
    EXPECT_THAT(load({.retryTimes = 1}), ElementsAre(-3));
    EXPECT_THAT(Asked(), testing::SizeIs(2));
    answer = {.body = "no package"};
    EXPECT_THAT(load({}), ElementsAre(-3));
    // 500 of 5000 bytes are a tenth, less than the rate of 0.5, when the time is up. The logged
    // text shows both as 0.1 and 0.5.
    answer = {.body = std::string(5000, 'a'), .stallAfter = 500};
    EXPECT_THAT(load({.timeout = 1, .timeoutRate = 0.5f}), ElementsAre(-2));
    EXPECT_TRUE(log.Contains("ABRTimeout_2_0.1_0.5"));
}

TEST_F(RequestorsTest, FilesAreFetchedOncePerVersion) {
    std::vector<bool> answers;
    const engine::Delegate<void(bool)> note([&](bool isThere) { answers.push_back(isThere); });
    const auto download = [&](const std::string& path, int version, int type = 1) {
        answers.clear();
        DownLoadMgr::instance().DownLoad(type, Url(path), version, note);
        StepUntil([&] { return !answers.empty(); });
        return answers;
    };
    EXPECT_THAT(download("/files/a.zip?v=3", 3), ElementsAre(true));
    // The file is named after the last part of the address, query included.
    EXPECT_EQ(engine::ReadFile(folder / "data/a.zip?v=3"), "text");
    // The test records the version itself. With this entry and the file in place, version 3 needs
    // no request.
    PlayerPrefsManager::SaveLocalDatabase("a.zip?v=3", 3);
    Asked();
    EXPECT_THAT(download("/files/a.zip?v=3", 3), ElementsAre(true));
    EXPECT_THAT(Asked(), IsEmpty());
    // An empty answer counts as a failure and must not replace the file that is there.
    answer.body.clear();
    EXPECT_THAT(download("/files/a.zip?v=3", 4), ElementsAre(false));
    EXPECT_EQ(engine::ReadFile(folder / "data/a.zip?v=3"), "text");
    // The last part of this address would name the parent folder and not a file.
    EXPECT_THAT(download("/files/..", 1), ElementsAre(false));
    answer.body.assign(65 << 20, 'a');
    EXPECT_THAT(download("/files/film", 1), ElementsAre(true)) << "however large";

    PlayerPrefsManager::SaveLocalDatabase("name", 5);
    // Flushing puts the preferences on the disk first. The download of the same name has to end up
    // elsewhere and leave them as they are.
    engine::Preferences::Flush();
    answer.body = "{}";
    EXPECT_THAT(download("/files/preferences.json", 1), ElementsAre(true));
    EXPECT_THAT(engine::ReadFile(engine::Folders::Own() + "/preferences.json").value(), testing::HasSubstr("name"));
}

TEST_F(RequestorsTest, PicturesOfServersHaveALimit) {
    std::vector<int> widths;
    const auto load = [&](int side) {
        answer.body = engine::EncodePng(engine::Picture(side, 1));
        // The widths of both loads stay in the list, so the wait is for one more than before. A
        // refused picture is noted as 0.
        const std::size_t count = widths.size();
        DownLoadMgr::instance().DownloadImage(Url("/head.png"),
                                              engine::Delegate<void(bool, const engine::Ref<engine::Texture2D>&)>(
                                                  [&](bool isThere, const engine::Ref<engine::Texture2D>& texture) {
                                                      widths.push_back(isThere ? texture->Width() : 0);
                                                  }));
        StepUntil([&] { return widths.size() > count; });
    };
    load(2048);
    load(2049);
    EXPECT_THAT(widths, ElementsAre(2048, 0));
}
