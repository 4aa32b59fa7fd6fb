/*
 * Plays through a client that was installed with ten of its hundred scene packages and fetches the
 * others while the game runs. The fixture publishes a release on a test server, and ClientRun
 * starts the client against it and steps it until a condition holds. MiniClientManager downloads
 * in the background, or for a waiting player once the configuration is loaded, and reports through
 * the registered callbacks. Faults on the server, the network, the disk space and the local list
 * are then disturbed one at a time. Once nothing is missing the client stops being partial and
 * takes on the version of the release.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/partial/MiniUpdateController.h"
#include "client/resources/startup/ClientVersion.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Preferences.h"
#include "engine/frame/Frame.h"
#include "schema/config/creature.pb.h"
#include "schema/config/pet.pb.h"
#include "schema/config/shenbing.pb.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tests/support/update/ClientRun.h"
#include "tools/config/ConfigPacker.h"

using namespace Ombrin;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int Version = 10000001;
constexpr int Packages = 100;

// The number has three digits, as in scenes/007.bundle, so the text order is also the order of the
// numbers.
std::string Name(int number) {
    return engine::Format("scenes/{0:D3}.bundle", number);
}

// An application that carries a tenth of its packages.
class PartialClientTest : public testing::Test {
protected:
    PartialClientTest() {
        release = ReleaseOf(1);
        // Everything outside scenes/ is installed, and of the scenes the numbers ending in 0. That
        // makes 10 carried and 90 missing. The server offers the whole release.
        device.Install(release, "1.0.0", [](const std::string& name) {
            return !name.starts_with("scenes/") || name.ends_with("0.bundle");
        });
        device.updates.Publish(release, Version);
        // More than a whole package, so one read can take it all. A test that wants a slow
        // download lowers this.
        HttpDownloadFile::s_MaxReadStreamSize = 100'000;
    }

    static Release ReleaseOf(int version) {
        std::vector<std::string> names;
        for (int number = 0; number < Packages; ++number)
            names.push_back(Name(number));
        return MakeTestRelease(names, version);
    }
    // As the game root does once it is ready.
    static void StartPlaying() {
        // StartupUpdate alone is enough for forced packages; the rest follows when the pause is
        // lifted. Tests that want only forced ones leave the second call out.
        MiniClientManager::GetInstance().StartupUpdate();
        MiniClientManager::GetInstance().PauseUpdate(false);
    }
    // Writes the configuration as text, packs it and has both managers read the result. Until a
    // test calls this, ForceDownloadAllRes works through the background download; with the default
    // setting it uses the one the player waits for.
    void Configure(const std::string& client = "download_all_new: true") const {
        const std::string folder = device.folder / "configuration/";
        engine::ReplaceFile(folder + "manifest.xml", R"(<ConfigGroups><XmlConfigGroup group="config_dat/xml_config.dat">
            <XmlConfig xml_type="Ombrin.Common.Config.CfgMiniClientConfig" path="mini_client_config.txt"/></XmlConfigGroup>
            <SheetConfigGroup group="config_dat/sheet_config.dat"><Sheet sheet_name="sheet_name_default_key_int">
            <SheetConfig sheet_type_id="1" sheet_type="Ombrin.Common.Config.CfgCreatureSheet" path="creature.txt"/>
            <SheetConfig sheet_type_id="2" sheet_type="Ombrin.Common.Config.CfgShenbing" path="weapon.txt"/>
            <SheetConfig sheet_type_id="3" sheet_type="Ombrin.Common.Config.CfgPetSheet" path="pet.txt"/>
            </Sheet></SheetConfigGroup></ConfigGroups>)");
        // Each id named here has its record in one of the sheets below: pet 7, weapon 31,
        // creatures 5 and 6.
        engine::ReplaceFile(folder + "mini_client_config.txt", client + R"( def_pet_id: 7
            def_weapon { occu: 3 id: 31 }
            def_npcs { def_npc_id: 5 npc { creature_type: 2 monster_type: 1 id: 6 } })");
        engine::ReplaceFile(folder + "creature.txt", "record { id: 5 } record { id: 6 }");
        engine::ReplaceFile(folder + "weapon.txt", "record { id: 31 }");
        engine::ReplaceFile(folder + "pet.txt", "record { id: 7 }");
        // Packing reads the files written above, and the managers read what it puts out, so this
        // order has to stay.
        Tools::PackConfiguration(folder + "manifest.xml", folder + "out");
        Common::XmlCfgManager::GetInstance().OnInit(folder + "out");
        Common::SheetCfgManager::GetInstance().OnInit(folder + "out");
    }
    // The callback adds the name when the resources are there and the name with " failed" when
    // they are not. The order in told is the order of the calls.
    MiniUpdateDelegate::ResUpdateComplete Note(const std::string& name) {
        return MiniUpdateDelegate::ResUpdateComplete([this, name](bool isThere, const engine::ValueList&) {
            told.push_back(name + (isThere ? "" : " failed"));
        });
    }
    // Returns the scene packages requested since the last call, in order and without the server's
    // part of the path. It empties the record, so a call whose result is not used just clears it.
    std::vector<std::string> Fetched() {
        std::vector<std::string> paths = device.updates.TakeRequests();
        std::erase_if(paths, [](const std::string& path) { return path.find("/scenes/") == std::string::npos; });
        for (std::string& path : paths)
            path.erase(0, path.find("scenes/"));
        return paths;
    }

    Installation device{SourceFolder()};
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
    // Asked for twice, but the missing name is collected once. The carried package before it adds
    // nothing.
    EXPECT_FALSE(mini.CheckResExistByPath(Name(11), missing, false));
    EXPECT_FALSE(mini.CheckResExistByPath(Name(11), missing, false));
    EXPECT_THAT(missing, ElementsAre(Name(11)));
    // The 90 missing packages are all of one size, so one of them gives the sum.
    EXPECT_EQ(mini.needDownloadSize(), 90 * static_cast<std::int64_t>(release.packages.at(Name(1)).size()));

    // Nothing is missing, so there is nothing to wait for: no id is given and the callback never
    // comes.
    EXPECT_EQ(mini.RegisterResUpdateDel({Name(10)}, Note("there already")), -1);
    // The carried package in the group does not hold it up; only 95 and 97 are waited for.
    EXPECT_GT(mini.RegisterResUpdateDel({Name(95), Name(97), Name(10)}, Note("group")), 0);
    mini.UnRegisterResUpdateDel(mini.RegisterResUpdateDel({Name(95)}, Note("cancelled")));
    // Ten of these hundred are carried and register nothing, which leaves 90 single callbacks.
    for (int number = 0; number < Packages; ++number)
        mini.RegisterResUpdateDel({Name(number)}, Note(Name(number)));
    // In both calls the last name given is fetched first, and forced packages go before raised
    // ones. Hence 97, 95, 51, 52 and then the usual order from 1.
    mini.RaiseResPriority({Name(52), Name(51)});
    mini.ForceDownloadRes({Name(95), Name(97)});
    // Drops the requests made while starting, so that only the background download is counted.
    Fetched();
    StartPlaying();
    ASSERT_TRUE(ClientRun::StepUntil([&] { return !mini.isMiniClient(); }));
    const std::vector<std::string> fetched = Fetched();
    ASSERT_EQ(fetched.size(), 90u);
    EXPECT_THAT(std::vector(fetched.begin(), fetched.begin() + 5),
                ElementsAre(Name(97), Name(95), Name(51), Name(52), Name(1)));
    // 90 single callbacks and the group. The carried, the cancelled and the already present ones
    // are not told.
    EXPECT_EQ(told.size(), 91u);
    // The group is complete with its second package, 95. It was registered before the single
    // callback for 95 and so is told before it.
    EXPECT_EQ(told[1], "group");
    for (const auto& [name, bytes] : release.packages) {
        // Only fetched packages are compared with the release; the others pass unchecked.
        const bool isFetched = name.starts_with("scenes/") && !name.ends_with("0.bundle");
        EXPECT_TRUE(!isFetched || device.Downloaded(name) == bytes) << name;
    }
    // The version is taken on only at the end; until then it reads 0, as the tests with failures
    // show.
    EXPECT_EQ(ClientVersion::resVersion(), Version);
    EXPECT_EQ(engine::Preferences::Integer("MiniClient", -1), 0);
    EXPECT_TRUE(LoadLocalFileList()->IsComplete(device.folder / "data/DataAndroid"));
    EXPECT_THAT(lua.TakeCalls(), Contains("CallMethodFromCS.OnMiniClientUpdateEnd()"));
}

TEST_F(PartialClientTest, WhatTheServerRefusesIsTriedAgainInTheNextRun) {
    const std::string refused = "/resources/DataAndroid/" + Name(42);
    {
        // The block ends the first client before the second one starts on the same device.
        LuaCallRecorder lua;
        ClientRun client(device);
        ASSERT_TRUE(client.ReachesTheGame());
        // Added after the game is reached, so the start is not disturbed. Without a number of
        // times the refusal lasts until Mend.
        device.updates.faults.Add({.path = refused, .answer = {.status = 404}});
        MiniClientManager& mini = MiniClientManager::GetInstance();
        mini.RegisterResUpdateDel({Name(42), Name(43)}, Note("group"));
        mini.StartupUpdate();
        ASSERT_TRUE(mini.ForceDownloadAllRes(Note("all")));
        ASSERT_TRUE(ClientRun::StepUntil([&] { return told.size() == 2; }));
        // The group fails with its one refused package, though 43 arrives. The request for
        // everything fails only once the others are through.
        EXPECT_THAT(told, ElementsAre("group failed", "all failed"));
        // Registered after the refusal was known: the callback must still come and not wait for
        // good.
        mini.RegisterResUpdateDel({Name(42)}, Note("late"));
        EXPECT_TRUE(ClientRun::StepUntil([&] { return told.size() == 3; }));
        EXPECT_EQ(told.back(), "late failed");
        ASSERT_TRUE(mini.ForceDownloadAllRes(Note("all again")));
        EXPECT_TRUE(ClientRun::StepUntil([&] { return told.size() == 4; }));
        EXPECT_EQ(told.back(), "all again failed");
        EXPECT_TRUE(mini.isMiniClient());
        EXPECT_EQ(ClientVersion::resVersion(), 0);
        // What did arrive is already in the saved list as downloaded, which is why the next run
        // need not fetch it again.
        EXPECT_EQ(LoadLocalFileList()->GetBundleInfo(Name(43))->stream, false);
    }
    device.updates.faults.Mend();
    // Forgets the first run's requests; in the second run 42 alone may be asked for.
    Fetched();
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    StartPlaying();
    EXPECT_TRUE(ClientRun::StepUntil([&] { return !MiniClientManager::GetInstance().isMiniClient(); }));
    EXPECT_THAT(Fetched(), ElementsAre(Name(42)));
}

TEST_F(PartialClientTest, WithoutAPlaceForItsListTheDownloadIsNoSuccess) {
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    MiniClientManager& mini = MiniClientManager::GetInstance();
    StartPlaying();
    const std::int64_t all = mini.needDownloadSize();
    // Waits for a first package, so the list is spoiled in the middle of the download and not
    // before it.
    ASSERT_TRUE(ClientRun::StepUntil([&] { return mini.needDownloadSize() < all; }));
    engine::DeleteFile(LocalFileListPath());
    // Puts a folder where the list file belongs, so the list can no longer be saved. Everything
    // can be fetched, but without the list the client stays partial and its version 0.
    engine::ReplaceFile(LocalFileListPath() + "/in the way", "");
    ASSERT_TRUE(ClientRun::StepUntil([&] { return log.Contains("MiniClient update failed!"); }));
    EXPECT_TRUE(mini.isMiniClient());
    EXPECT_EQ(ClientVersion::resVersion(), 0);
}

TEST_F(PartialClientTest, LeavesAServerThatHangs) {
    // No repeats, so one request that runs out of time is enough to leave the server.
    device.updates.Answer("resources", "retry_times", 0);
    device.updates.faults.Add({.path = "/resources", .answer = {.stallAfter = 0}});
    LuaCallRecorder lua;
    ClientRun client(device);
    client.Start();
    // Longer than any list is waited for.
    constexpr double Patience = 31;
    // Once a request has gone to the hanging server, one frame jumps 31 seconds ahead and its
    // waiting time is over. Other frames run as usual.
    ASSERT_TRUE(ClientRun::StepUntil([&] {
        const std::vector<std::string> asked = device.updates.TakeRequests();
        if (std::ranges::any_of(asked, [](const auto& path) { return path.starts_with("/resources/"); }))
            engine::Frame::Step(Patience);
        return client.IsInTheGame();
    }));
    StartPlaying();
    // The first server still hangs, so all this has come from another one.
    EXPECT_TRUE(ClientRun::StepUntil([&] { return !MiniClientManager::GetInstance().isMiniClient(); }));
}

TEST_F(PartialClientTest, MobileDataPausesTheDownload) {
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    MiniClientManager& mini = MiniClientManager::GetInstance();
    // A package takes a few frames.
    HttpDownloadFile::s_MaxReadStreamSize = 50;
    StartPlaying();
    engine::Device::Set("network", 1);
    ASSERT_TRUE(ClientRun::StepUntil([&] { return mini.IsPauseUpdate(); }));
    ASSERT_TRUE(mini.isMiniClient());
    // Taken after the pause has set in, as packages may still arrive before it.
    const std::int64_t left = mini.needDownloadSize();
    int frames = 0;
    // The condition only counts, which lets 200 frames pass; its result does not matter.
    ClientRun::StepUntil([&] { return ++frames > 200; });
    // A package that was under way may still be finished, and 4000 bytes leave room for one but
    // not for two.
    EXPECT_GE(mini.needDownloadSize(), left - 4000) << "but for the one on its way";
    EXPECT_THAT(lua.TakeCalls(), Contains("CallMethodFromCS.OnMiniClientNetStateChange(1)"));
    engine::Device::Set("network", 2);
    EXPECT_TRUE(ClientRun::StepUntil([&] { return !mini.isMiniClient(); }));
}

// The background download has fetched some, which only its own list knows, when the update's download takes over.
TEST_F(PartialClientTest, FetchesTheRestWhileThePlayerWaits) {
    // Published before the client starts, so the device still has the first release and has to
    // come to the second.
    release = ReleaseOf(2);
    device.updates.Publish(release, Version + 1);
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    Configure();
    MiniClientManager& mini = MiniClientManager::GetInstance();
    StartPlaying();
    const std::int64_t all = mini.needDownloadSize();
    // More than a tenth has arrived. Multiplying before dividing keeps the fraction from being cut
    // off.
    ASSERT_TRUE(ClientRun::StepUntil([&] { return mini.needDownloadSize() < all * 9 / 10; }));
    mini.RegisterResUpdateDel({Name(98), Name(99)}, Note("group"));
    // Three refusals on each server are enough for the foreground download to give up 97. They are
    // then used up, so the background download can get it later.
    device.updates.faults.Add({.path = "/resources/DataAndroid/" + Name(97), .times = 3, .answer = {.status = 503}});
    device.updates.faults.Add({.path = "/standby/DataAndroid/" + Name(97), .times = 3, .answer = {.status = 503}});
    ASSERT_TRUE(mini.ForceDownloadAllRes(Note("all")));
    ASSERT_TRUE(ClientRun::StepUntil([&] { return told.size() == 2; }));
    // The group does not contain 97 and succeeds, while the request for everything fails because
    // of it.
    EXPECT_THAT(told, ElementsAre("group", "all failed"));
    EXPECT_EQ(mini.needDownloadSize(), static_cast<std::int64_t>(release.packages.at(Name(97)).size()));
    ASSERT_TRUE(ClientRun::StepUntil([&] { return !mini.isMiniClient(); })) << "the background download goes on";
    EXPECT_THAT(FileList::GetDiff(LoadLocalFileList().value(), release.List()), IsEmpty());
}

TEST_F(PartialClientTest, FetchesWhatWasRefusedWhenThePlayerWaitsForIt) {
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    MiniClientManager& mini = MiniClientManager::GetInstance();
    device.updates.faults.Add({.path = "/resources/DataAndroid/" + Name(42), .answer = {.status = 404}});
    StartPlaying();
    // No configuration has been read yet, so this goes through the background download and meets
    // the refusal.
    ASSERT_TRUE(mini.ForceDownloadAllRes(Note("background")));
    ASSERT_TRUE(ClientRun::StepUntil([&] { return !told.empty(); }));
    device.updates.faults.Mend();
    Configure();
    // With the configuration read, the download the player waits for takes over. It must ask again
    // for 42, which the background download had given up.
    ASSERT_TRUE(mini.ForceDownloadAllRes(Note("foreground")));
    EXPECT_TRUE(ClientRun::StepUntil([&] { return !mini.isMiniClient(); }));
    EXPECT_THAT(told, ElementsAre("background failed", "foreground"));
    EXPECT_EQ(ClientVersion::resVersion(), Version);
}

TEST_F(PartialClientTest, AForcedPackageIsGivenUpButFetchedLater) {
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    MiniClientManager& mini = MiniClientManager::GetInstance();
    // Two refusals are enough to give up a forced package, and after them the server would deliver
    // it.
    device.updates.faults.Add({.path = "/resources/DataAndroid/" + Name(95), .times = 2, .answer = {.status = 503}});
    mini.RegisterResUpdateDel({Name(95), Name(96)}, Note("group"));
    mini.ForceDownloadRes({Name(95)});
    mini.StartupUpdate();
    // Waits until the first request is out, so that 96 is forced while 95 is being worked on.
    ClientRun::StepUntil([&] { return !Fetched().empty(); });
    mini.ForceDownloadRes({Name(96)});
    ASSERT_TRUE(ClientRun::StepUntil([&] { return !told.empty(); }));
    // One package given up fails the whole group.
    EXPECT_EQ(told[0], "group failed");
    // Lifting the pause starts the ordinary download, which also fetches the package that was
    // given up.
    mini.PauseUpdate(false);
    EXPECT_TRUE(ClientRun::StepUntil([&] { return !mini.isMiniClient(); }));
}

TEST_F(PartialClientTest, WhoIsCancelledByAnotherIsNotTold) {
    MiniUpdateDelegate& waiting = MiniUpdateDelegate::GetInstance();
    // Declared ahead and captured by reference, since the first callback is made before the id it
    // removes exists.
    std::int64_t second = 0;
    waiting.AddResUpdateDelegate({"a"}, MiniUpdateDelegate::ResUpdateComplete([&](bool, const engine::ValueList&) {
                                     told.push_back("first");
                                     waiting.RemoveResUpdateDelegate(second);
                                 }),
                                 {});
    second = waiting.AddResUpdateDelegate({"a"}, Note("second"), {});
    waiting.AddResUpdateDelegate({"a"}, Note("third"), {});
    // The first callback removes the second while the waiting ones are being gone through. The
    // second must be passed over and the third still reached.
    waiting.OnResDownloaded("a", true);
    EXPECT_THAT(told, ElementsAre("first", "third"));
    // There is no client in this test, so it ends the service itself, while the captured id is
    // still alive.
    engine::EndServices();
}

TEST_F(PartialClientTest, KnowsWhatToShowInstead) {
    ClientRun client(device);
    Configure();
    MiniClientResManager& instead = MiniClientResManager::GetInstance();
    EXPECT_EQ(instead.GetDefaultWeapon(3)->id(), 31);
    // A weapon is found only by its exact occu; there is none to fall back on.
    EXPECT_EQ(instead.GetDefaultWeapon(4), nullptr);
    EXPECT_EQ(instead.GetDefNPCRes(2, 1)->id(), 6);
    // No entry fits both types, so the general creature 5 is used instead of 6.
    EXPECT_EQ(instead.GetDefNPCRes(2, 2)->id(), 5);
    EXPECT_EQ(instead.GetDefPetRes()->id(), 7);
    // The configuration names no mount, which gives null.
    EXPECT_EQ(instead.GetDefMountRes(), nullptr);
}

TEST_F(PartialClientTest, TheWholeDownloadIsSeenWhileThePlayerWaits) {
    LuaCallRecorder lua;
    lua.Run("CallMethodFromCS = {GetMiniDownloadAllTip = function() return '{0} of {1}' end}");
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    // Takes the place of the default setting, so download_all_new is not set here.
    Configure("download_all_lv: 30");
    EXPECT_EQ(MiniClientResManager::GetInstance().download_all_lv(), 30);
    EXPECT_FALSE(MiniClientResManager::GetInstance().CheckFxRes("spark", true));
    MiniClientManager& mini = MiniClientManager::GetInstance();
    mini.StartupUpdate();
    // What fails once comes after the others.
    device.updates.faults.Add({.path = "/resources/DataAndroid/" + Name(1), .times = 1, .answer = {.status = 503}});
    // Stops after 1000 bytes each time, so the progress stands still at 51 and can be read.
    device.updates.faults.Add({.path = "/resources/DataAndroid/" + Name(51), .answer = {.stallAfter = 1000}});
    Fetched();
    ASSERT_TRUE(mini.ForceDownloadAllRes(Note("all")));
    client.player->texts.clear();
    EXPECT_TRUE(ClientRun::StepUntil([&] {
        mini.DoUpdate(0);
        // The ten carried packages count as well. With 3000 bytes each, the whole is 300,000 bytes
        // or 293KB. There are 10 carried, 44 fetched before 51 without the failed first, and 1000
        // bytes of 51: 163,000 bytes or 159KB.
        return testing::Value(client.player->texts, Contains("159KB of 293KB"));
    })) << client.player->texts.back();
    // Package 1 has not been asked for again yet: its second try would come after 51.
    EXPECT_EQ(Fetched().back(), Name(51));
}

TEST_F(PartialClientTest, WithoutRoomTheDownloadRests) {
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    MiniClientManager& mini = MiniClientManager::GetInstance();
    StartPlaying();
    // More room than a disk has, so the next look at the free space pauses the download. The cast
    // comes first because an int cannot be shifted that far.
    MiniClientManager::s_NeedFreeSpaceSize = std::int64_t(1) << 60;
    ASSERT_TRUE(ClientRun::StepUntil([&] { return mini.IsPauseUpdate(); }));
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.MiniClientLocalSpaceNotEnough(0)"));
    // Asking to go on does not help while room is lacking. The pause stays, and the script hears 1
    // this time instead of the 0 of a pause that came by itself.
    mini.PauseUpdate(false);
    EXPECT_TRUE(mini.IsPauseUpdate());
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.MiniClientLocalSpaceNotEnough(1)"));
    MiniClientManager::s_NeedFreeSpaceSize = 0;
    mini.PauseUpdate(false);
    EXPECT_TRUE(ClientRun::StepUntil([&] { return !mini.isMiniClient(); }));
}

TEST_F(PartialClientTest, NothingCanBeFetchedWithoutTheListOfWhatIsMissing) {
    // Both servers refuse the list, so changing to the other one does not help.
    for (const char* server : {"/resources", "/standby"})
        device.updates.faults.Add(
            {.path = std::string(server) + "/DataAndroid/newfilelist1", .answer = {.status = 404}});
    const std::string first = "The list of missing files could not be downloaded.",
                      later = "The rest of the game cannot be downloaded now.";
    ClientRun client(device);
    // Set before the start, which asks this question on the way; agreeing lets the game begin
    // without the list.
    client.player->answers[first] = true;
    ASSERT_TRUE(client.ReachesTheGame());
    // The refusal is told by the result and a message to the player, and the callback is never
    // called.
    EXPECT_FALSE(MiniClientManager::GetInstance().ForceDownloadAllRes(Note("all")));
    EXPECT_THAT(client.player->questions, ElementsAre(first, testing::StartsWith(later)));
    EXPECT_THAT(told, IsEmpty());
}

TEST_F(PartialClientTest, ShowsTheProgressOfWhatAPlayerWaitsFor) {
    LuaCallRecorder lua;
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    MiniClientManager& mini = MiniClientManager::GetInstance();
    FileList::Entries packages;
    // Gives the size of what is missing and fills in its entries; the carried package counts in
    // neither.
    const std::int64_t size = mini.GetMiniBundleSizeByPaths({Name(1), Name(2), Name(10)}, &packages);
    ASSERT_EQ(packages.size(), 2u) << "the third is there";
    // The pattern takes the finished and total number of packages, then the loaded and total size.
    mini.SetForceDownloadInfo(packages, size, "{0} of {1}, {2} of {3}");
    mini.ForceDownloadRes({Name(1), Name(2)});
    mini.StartupUpdate();
    // Stops once in the middle of package 1. As the last one forced goes first, package 2 is
    // complete by then.
    device.updates.faults.Add(
        {.path = "/resources/DataAndroid/" + Name(1), .times = 1, .answer = {.stallAfter = 1500}});
    client.player->texts.clear();
    const auto shows = [&](const std::string& text) {
        return ClientRun::StepUntil([&] {
            mini.DoUpdate(0);
            return !client.player->texts.empty() && client.player->texts.back() == text;
        });
    };
    // With 3000 bytes each, 3000 + 1500 of 6000 bytes are there, shown as 4KB of 6KB, and the
    // progress is 0.75.
    EXPECT_TRUE(shows("1 of 2, 4KB of 6KB")) << client.player->texts.back();
    EXPECT_GT(client.player->progress, 0.7f);
    EXPECT_LT(client.player->progress, 0.8f);
    mini.ClearForceDownloadInfo();
    client.player->texts.clear();
    // The counter lives in the lambda, which therefore has to be mutable. Sixty frames pass, and
    // with the information cleared none of them may show a text.
    ClientRun::StepUntil([&, frames = 0]() mutable { return mini.DoUpdate(0), ++frames > 60; });
    EXPECT_THAT(client.player->texts, IsEmpty());
}
