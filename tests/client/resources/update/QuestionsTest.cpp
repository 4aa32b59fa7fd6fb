/*
 * Checks which questions the player is asked while the client starts, and what happens after an
 * answer or without one. The device begins with an old release that the server offers too;
 * PublishNewer settles it there and then offers a newer one. Each test prepares faults or device
 * values and answers, starts a ClientRun and steps until the game or a question is reached.
 * Downloads and requests show what was really done.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/platform/android/DesktopAndroid.h"
#include "client/platform/android/PluginTool.h"
#include "client/resources/startup/ClientVersion.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/update/ClientRun.h"

using namespace Ombrin;
using testing::Each;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

constexpr int Packaged = 10000001, Newer = 10000002;

// What the player is asked while the client starts.
class QuestionsTest : public testing::Test {
protected:
    QuestionsTest() {
        device.Install(Old, "1.0.0");
        device.updates.Publish(Old, Packaged);
    }
    // The first run has to reach the game before the new release is published, or it would already
    // fetch that one.
    void PublishNewer() {
        ClientRun(device).ReachesTheGame();
        device.updates.Publish(New, Newer);
    }

    // Both releases have the same package names and differ in content, so comparing bytes tells
    // which one is on the device.
    const Release Old = MakeTestRelease({"a.bundle", "b.bundle"}, 1), New = MakeTestRelease({"a.bundle", "b.bundle"}, 2);
    Installation device{SourceFolder()};
};

}

TEST_F(QuestionsTest, WhatTheStartCannotDoWithoutIsAskedForAgain) {
    const struct {
        const char *file, *question;
    } cases[] = {{"serverlist/server_list.xml", "There is no network."}, {"platfrom_url.xml", "The update failed."}};
    // With the server failing, the start depends on the packaged files, of which each case removes
    // one.
    device.updates.faults.Add({.path = "/startup", .answer = {.status = 503}});
    for (const auto& [file, question] : cases) {
        const std::string path = device.folder / "packaged/" + file;
        const std::string content = engine::ReadFile(path).value();
        engine::DeleteFile(path);
        ClientRun client(device);
        client.player->answers[question] = true;
        client.Start();
        // Two equal questions show that the accepted retry failed and asked again.
        EXPECT_TRUE(ClientRun::StepUntil([&] { return client.player->questions.size() == 2; })) << file;
        EXPECT_THAT(client.player->questions, Each(question));
        // The file returns while the client is still running, so the next retry succeeds without a
        // new start.
        engine::ReplaceFile(path, content);
        EXPECT_TRUE(ClientRun::StepUntil([&] { return client.IsInTheGame(); })) << file;
    }
}

TEST_F(QuestionsTest, NothingIsDownloadedThatCostsOrHasNoRoom) {
    PublishNewer();
    // Lowers the limit so that even this update of 6KB leads to a question.
    device.updates.Answer("resources", "download_size_warn", 0);
    const struct {
        int network;
        std::int64_t freeBytes;
        // The first case has ample room, so only the network matters. In the second, 1000 bytes
        // are less than the 6KB needed.
        const char* question;
    } cases[] = {{1, 1'000'000'000, "This downloads 6KB over mobile data."}, {2, 1000, "There is not enough free space."}};
    for (const auto& [network, freeBytes, question] : cases) {
        for (const bool goesOn : {false, true}) {
            ClientRun client(device);
            engine::Device::Set("network", network);
            static_cast<DesktopAndroid&>(Android::Get())
                .Set(PluginTool::PluginName, "GetInstallAssetsSDCardSize", [freeBytes] { return freeBytes; });
            // Without an answer the start must wait at the question, so the game is not reached
            // within the 2000 steps and the old package stays.
            if (goesOn)
                client.player->answers[question] = true;
            client.Start();
            EXPECT_EQ(ClientRun::StepUntil([&] { return client.IsInTheGame(); }, 2000), goesOn) << question;
            EXPECT_THAT(client.player->questions, ElementsAre(StartsWith(question)));
            EXPECT_EQ(device.Downloaded("a.bundle") == New.packages.at("a.bundle"), goesOn);
        }
        // The accepted run has installed the new release. Going back to the old one gives the next
        // case an update to ask about.
        device.updates.Publish(Old, Packaged);
        ClientRun(device).ReachesTheGame();
        device.updates.Publish(New, Newer);
    }
}

TEST_F(QuestionsTest, ALostNetworkLeavesTheRestForTheNextStart) {
    PublishNewer();
    // The transfer of a.bundle is slow and breaks off after 2500 bytes, about a quarter of a
    // second at this rate. That leaves time for b.bundle to finish first.
    device.updates.faults.Add({.path = "/resources/DataAndroid/a.bundle", .answer = {.cutAfter = 2500, .bytesPerSecond = 10'000}});
    {
        ClientRun client(device);
        client.player->answers["There is no network."] = true;
        client.Start();
        ASSERT_TRUE(ClientRun::StepUntil([&] { return device.Downloaded("b.bundle") == New.packages.at("b.bundle"); }));
        engine::Device::Set("network", 0);
        EXPECT_TRUE(ClientRun::StepUntil([&] { return client.IsInTheGame(); }));
        EXPECT_THAT(client.player->questions, ElementsAre("There is no network."));
        // The game starts with the update incomplete, so the version must stay old for the next
        // start to continue.
        EXPECT_EQ(ClientVersion::resVersion(), Packaged);
    }
    device.updates.faults.Mend();
    // Empties the record, so that the counts below cover the second start alone.
    device.updates.TakeRequests();
    EXPECT_TRUE(ClientRun(device).ReachesTheGame());
    std::vector<std::string> requests = device.updates.TakeRequests();
    EXPECT_EQ(std::count(requests.begin(), requests.end(), "/resources/DataAndroid/a.bundle"), 1);
    // The finished package is kept and not requested again, though the version was never raised.
    EXPECT_EQ(std::count(requests.begin(), requests.end(), "/resources/DataAndroid/b.bundle"), 0);
}
