/*
 * Checks uploads, downloads and the choice of a video through the one DongbuManager, against a
 * local web server. The fixture's server records requests and replies with a changeable answer,
 * while callbacks append their results to a list. Since transfers finish during later steps, a
 * test starts one, steps until the list or the server shows progress, and then compares results,
 * files and the number of requests. That number tells whether something was fetched again, retried
 * or refused before reaching the network.
 */
#include "client/core/neighbours/ServerServices.h"
#include "client/platform/share/DongbuManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "devserver/web/HttpServer.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "tests/support/ScratchFolder.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The web handler uses lock, asked and answer, so these are declared before it and outlive it.
class FilesTest : public testing::Test {
protected:
    // The services end in the destructor's body, while the server, the log and the list that
    // callbacks write to still exist.
    ~FilesTest() override { engine::EndServices(); }

    // Gives up after 5000 rounds with a pause of 1 ms, at least 5 seconds, and then asks the
    // condition a last time.
    bool StepUntil(const std::function<bool()>& isMet) {
        for (int i = 0; i < 5000 && !isMet(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::Frame::Step(0.001);
            engine::Web::Update();
        }
        return isMet();
    }
    // Builds a callback that notes the id and then the code, so a success for m1 reads "m1 0".
    DongbuManager::DownloadCallback Tell() {
        return DongbuManager::DownloadCallback(
            [this](int code, const std::string& id) { told.push_back(id + " " + std::to_string(code)); });
    }

    const ScratchFolder folder;
    std::mutex lock;
    std::vector<HttpRequest> asked;
    HttpAnswer answer{.body = "thanks"};
    HttpServer web{[this](const HttpRequest& request) {
        const std::lock_guard guard(lock);
        asked.push_back(request);
        return answer;
    }};
    engine::LogCapture log;
    std::vector<std::string> told;
    DongbuManager& videos = DongbuManager::GetInstance();
};

}

TEST_F(FilesTest, AFormIsSentAsTheServerReadsIt) {
    const std::string video(100000, 'v'), path = folder / "a\"b.mp4";
    engine::ReplaceFile(path, video);
    // Names and values are paired by position. The empty name is left out together with its value
    // x, and the fourth value has no name and is ignored, so two fields remain.
    const UploadForm form{web.Address() + "/upload", "file", path, {"id", "", "name"}, {"7", "x", "Ann", "more"}};
    std::string result;
    videos.OnRequestUploadFile(form, DongbuManager::TextCallback([&](const std::string& text) { result = text; }));
    ASSERT_TRUE(StepUntil([&] { return !result.empty(); }));
    EXPECT_EQ(result, "thanks");
    EXPECT_EQ(videos.GetUploadFileProgress(), 1);

    const std::string type = asked.at(0).headers["content-type"];
    const std::string boundary = type.substr(type.find("boundary=") + 9), separator = "\r\n--" + boundary + "\r\n";
    // The boundary itself starts with 27 dashes, and the two that mark a part come on top of them.
    EXPECT_EQ(boundary.find_first_not_of('-'), 27u);
    // The body is compared byte for byte: the first part also starts with a line break, the file
    // comes after the fields, and the quote in its name is sent as %22 because a bare one would
    // end the name early.
    EXPECT_EQ(asked[0].body, separator + "Content-Disposition: form-data; name=\"id\"\r\n\r\n7" + separator +
                                 "Content-Disposition: form-data; name=\"name\"\r\n\r\nAnn" + separator +
                                 "Content-Disposition: form-data; name=\"file\"; filename=\"" + (folder / "a%22b.mp4") +
                                 "\"\r\nContent-Type: multipart/form-data\r\n\r\n" + video + "\r\n--" + boundary +
                                 "--\r\n");
    // A refusal by the server gives an empty text, unlike a failure to send, which gives JSON with
    // code -1.
    answer.status = 500;
    EXPECT_EQ(videos.RequestUploadFile(form), "") << "the file has arrived, and the server does not want it";
}

TEST_F(FilesTest, WhatCannotBeSentSaysWhy) {
    // The address is good but the file does not exist, so this fails before anything is sent. The
    // next two forms have a file and fail because of their address.
    UploadForm form{web.Address(), "file", folder / "none", {}, {}};
    EXPECT_THAT(videos.RequestUploadFile(form), testing::StartsWith(R"({"code": -1, "info": ")"));
    engine::ReplaceFile(form.filePath, "x");
    form.url = "file:///etc/passwd";
    EXPECT_THAT(videos.RequestUploadFile(form), HasSubstr("no web address"));
    form.url = "http://127.0.0.1:1/";
    EXPECT_THAT(videos.RequestUploadFile(form), HasSubstr("\"code\": -1"));
    // Double quotes turn into single ones, while a line break and a backslash are escaped, so the
    // message cannot break the JSON around it.
    EXPECT_EQ(FileUploader::Exception2Json("a \"b\"\n\\"), R"({"code": -1, "info": "a 'b'\n\\"})");
    EXPECT_TRUE(asked.empty());
}

TEST_F(FilesTest, AMotionIsFetchedOnce) {
    videos.CheckDongbuAnimExit("m1", web.Address() + "/m1", Tell());
    ASSERT_TRUE(StepUntil([&] { return !told.empty(); }));
    const std::string file = ResourcePath::persistentBundlePath() + "/dongbu/m1.anim";
    EXPECT_EQ(engine::ReadFile(file), "thanks");
    // The file is there now, so 0 is told within the call and without a request. The next two are
    // turned down with -2, one for an id that leads out of the folder and one for an empty
    // address. The list is therefore compared without further steps.
    videos.CheckDongbuAnimExit("m1", web.Address() + "/m1", Tell());
    videos.CheckDongbuAnimExit("../m1", web.Address() + "/m1", Tell());
    videos.CheckDongbuAnimExit("m2", "", Tell());
    EXPECT_THAT(told, ElementsAre("m1 0", "m1 0", "../m1 -2", "m2 -2"));
    EXPECT_EQ(asked.size(), 1u);
}

TEST_F(FilesTest, TheSameFileCanBeWantedAgainWhileItComes) {
    // For a motion both callers are told when it arrives. For a video the later request takes
    // over, so the pair below adds one entry and not two.
    for (int times = 0; times < 2; ++times)
        videos.CheckDongbuAnimExit("m", web.Address() + "/m", Tell());
    ASSERT_TRUE(StepUntil([&] { return told.size() == 2; }));
    for (int times = 0; times < 2; ++times)
        videos.DownloadDongbuVideo("v", web.Address() + "/v", Tell());
    ASSERT_TRUE(StepUntil([&] { return told.size() == 3; }));
    EXPECT_THAT(told, ElementsAre("m 0", "m 0", "v 0"));
}

TEST_F(FilesTest, ThePlayerChoosesAVideo) {
    const DongbuManager::TextCallback chosen([this](const std::string& path) { told.push_back(path); });
    videos.OpenDialogSelVideo(chosen);
    // The choice is delivered during a step. Without the phone.json written below nothing has been
    // chosen, and the callback is not called.
    engine::Frame::Step(0.1);
    EXPECT_THAT(told, ElementsAre()) << "none";
    engine::ReplaceFile(engine::Folders::Own() + "/phone.json", R"({"chosen": {"video": "/videos/dance.mp4"}})");
    videos.OpenDialogSelVideo(chosen);
    engine::Frame::Step(0.1);
    EXPECT_THAT(told, ElementsAre("/videos/dance.mp4"));
}

TEST_F(FilesTest, AFailedDownloadIsTriedThreeTimes) {
    // With this setting a failing video is requested three times before -3 is told. With 0,
    // further down, a single request is made and -1 is told, which brings the total to four.
    engine::Device::Set("network", 2);
    answer.status = 500;
    videos.DownloadDongbuVideo("v", web.Address() + "/v", Tell());
    ASSERT_TRUE(StepUntil([&] { return !told.empty(); }));
    EXPECT_EQ(asked.size(), 3u);

    engine::Device::Set("network", 0);
    videos.DownloadDongbuVideo("v", web.Address() + "/v", Tell());
    ASSERT_TRUE(StepUntil([&] { return told.size() == 2; }));
    EXPECT_EQ(asked.size(), 4u);
    EXPECT_THAT(told, ElementsAre("v -3", "v -1"));

    engine::Device::Set("network", 2);
    // The server holds back the body, so download a is still under way when b is asked for.
    answer = {.body = "film", .stallAfter = 0};
    videos.DownloadDongbuVideo("a", web.Address() + "/a", Tell());
    // The fifth request must have arrived before the answer is changed; otherwise a could receive
    // the complete film and finish.
    ASSERT_TRUE(StepUntil([&] {
        const std::lock_guard guard(lock);
        return asked.size() == 5;
    }));
    answer = {.body = "film"};
    videos.DownloadDongbuVideo("b", web.Address() + "/b", Tell());
    ASSERT_TRUE(StepUntil([&] { return told.size() == 3; }));
    EXPECT_EQ(told.back(), "b 0") << "the second one takes the place of the first";
    EXPECT_TRUE(videos.CheckDongbuVideoExit("b"));
    EXPECT_EQ(videos.GetCurDownloadDongbuVideoProgress(), 1);
}
