#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/startup/ClientVersion.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Preferences.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tests/support/update/ClientRun.h"

using namespace Ombrin;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int Version = 10000001;
constexpr int Packages = 100;

std::string Name(int number) {
    return engine::Format("scenes/{0:D3}.bundle", number);
}

// An application that carries a tenth of its packages.
class PartialClientTest : public testing::Test {
protected:
    PartialClientTest() {
        std::vector<std::string> names;
        for (int number = 0; number < Packages; ++number)
            names.push_back(Name(number));
        release = MakeTestRelease(names, 1);
        device.Install(release, "1.0.0", [](const std::string& name) {
            return !name.starts_with("scenes/") || name.ends_with("0.bundle");
        });
        device.updates.Publish(release, Version);
        HttpDownloadFile::s_MaxReadStreamSize = 100'000;
    }
    ~PartialClientTest() override { HttpDownloadFile::s_MaxReadStreamSize = 512; }

    // As the game root does once it is ready.
    static void StartPlaying() {
        MiniClientManager::GetInstance().StartupUpdate();
        MiniClientManager::GetInstance().PauseUpdate(false);
    }
    MiniUpdateDelegate::ResUpdateComplete Note(const std::string& name) {
        return MiniUpdateDelegate::ResUpdateComplete([this, name](bool isThere, const engine::ValueList&) {
            told.push_back(name + (isThere ? "" : " failed"));
        });
    }
    std::vector<std::string> Fetched() {
        std::vector<std::string> paths = device.updates.TakeRequests();
        std::erase_if(paths, [](const std::string& path) { return path.find("/scenes/") == std::string::npos; });
        for (std::string& path : paths)
            path.erase(0, path.find("scenes/"));
        return paths;
    }

    Installation device{OMBRIN_SOURCE_FOLDER};
    Release release;
    std::vector<std::string> told;
    engine::LogCapture log;
};

}

TEST_F(PartialClientTest, StartsWithATenthAndGetsTheRestWhileItRuns) {
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    MiniClientManager& mini = MiniClientManager::GetInstance();
    ASSERT_TRUE(mini.isMiniClient());
    std::vector<std::string> missing;
    EXPECT_TRUE(mini.CheckResExistByPath(Name(10), missing, false));
    EXPECT_FALSE(mini.CheckResExistByPath(Name(11), missing, false));
    EXPECT_FALSE(mini.CheckResExistByPath(Name(11), missing, false));
    EXPECT_THAT(missing, ElementsAre(Name(11)));
    EXPECT_EQ(mini.needDownloadSize(), 90 * static_cast<std::int64_t>(release.packages.at(Name(1)).size()));

    EXPECT_EQ(mini.RegisterResUpdateDel({Name(10)}, Note("there already")), -1);
    EXPECT_GT(mini.RegisterResUpdateDel({Name(95), Name(97), Name(10)}, Note("group")), 0);
    mini.UnRegisterResUpdateDel(mini.RegisterResUpdateDel({Name(95)}, Note("cancelled")));
    for (int number = 0; number < Packages; ++number)
        mini.RegisterResUpdateDel({Name(number)}, Note(Name(number)));
    mini.RaiseResPriority({Name(52), Name(51)});
    mini.ForceDownloadRes({Name(95), Name(97)});
    Fetched();
    StartPlaying();
    ASSERT_TRUE(ClientRun::StepUntil([&] { return !mini.isMiniClient(); }));
    const std::vector<std::string> fetched = Fetched();
    ASSERT_EQ(fetched.size(), 90u);
    EXPECT_THAT(std::vector(fetched.begin(), fetched.begin() + 5),
                ElementsAre(Name(97), Name(95), Name(51), Name(52), Name(1)));
    EXPECT_EQ(told.size(), 91u);
    EXPECT_EQ(told[1], "group");
    for (const auto& [name, bytes] : release.packages) {
        const bool isFetched = name.starts_with("scenes/") && !name.ends_with("0.bundle");
        EXPECT_TRUE(!isFetched || device.Downloaded(name) == bytes) << name;
    }
    EXPECT_EQ(ClientVersion::resVersion(), Version);
    EXPECT_EQ(engine::Preferences::Integer("MiniClient", -1), 0);
    EXPECT_TRUE(LoadLocalFileList()->IsComplete(device.folder / "data/DataAndroid"));
    EXPECT_THAT(lua.TakeCalls(), Contains("CallMethodFromCS.OnMiniClientUpdateEnd()"));
}

TEST_F(PartialClientTest, WhatTheServerRefusesIsTriedAgainInTheNextRun) {
    const std::string refused = "/resources/DataAndroid/" + Name(42);
    {
        LuaCallRecorder lua;
        ClientRun client(device);
        ASSERT_TRUE(client.ReachesTheGame());
        device.updates.Add({.path = refused, .answer = {.status = 404}});
        MiniClientManager& mini = MiniClientManager::GetInstance();
        mini.RegisterResUpdateDel({Name(42), Name(43)}, Note("group"));
        mini.StartupUpdate();
        ASSERT_TRUE(mini.ForceDownloadAllRes(Note("all")));
        ASSERT_TRUE(ClientRun::StepUntil([&] { return told.size() == 2; }));
        EXPECT_THAT(told, ElementsAre("group failed", "all failed"));
        mini.RegisterResUpdateDel({Name(42)}, Note("late"));
        EXPECT_TRUE(ClientRun::StepUntil([&] { return told.size() == 3; }));
        EXPECT_EQ(told.back(), "late failed");
        EXPECT_TRUE(mini.isMiniClient());
        EXPECT_EQ(ClientVersion::resVersion(), 0);
        EXPECT_EQ(LoadLocalFileList()->GetBundleInfo(Name(43))->stream, false);
    }
    device.updates.Mend();
    Fetched();
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    StartPlaying();
    EXPECT_TRUE(ClientRun::StepUntil([&] { return !MiniClientManager::GetInstance().isMiniClient(); }));
    EXPECT_THAT(Fetched(), ElementsAre(Name(42)));
}

TEST_F(PartialClientTest, MobileDataPausesTheDownload) {
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    MiniClientManager& mini = MiniClientManager::GetInstance();
    StartPlaying();
    engine::Device::Set("network", 1);
    ASSERT_TRUE(ClientRun::StepUntil([&] { return mini.IsPauseUpdate(); }));
    ASSERT_TRUE(mini.isMiniClient());
    const std::int64_t left = mini.needDownloadSize();
    int frames = 0;
    ClientRun::StepUntil([&] { return ++frames > 200; });
    EXPECT_GE(mini.needDownloadSize(), left - 4000) << "but for the one on its way";
    EXPECT_THAT(lua.TakeCalls(), Contains("CallMethodFromCS.OnMiniClientNetStateChange(1)"));
    engine::Device::Set("network", 2);
    EXPECT_TRUE(ClientRun::StepUntil([&] { return !mini.isMiniClient(); }));
}
