/*
 * Plays whole starts of the client against test servers and judges them by the files on the disk,
 * the stored versions, the requests the servers saw and the questions put to the player. The
 * fixture puts one small release into the application and on the servers; a test then publishes
 * another or adds faults and runs one client after another on the same device. Each run finds what
 * the last one left in the data folder, so a client has to be gone before the next is made.
 * Requests pile up until taken, so those of a preparing start are often thrown away.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>
#include <sys/resource.h>
#include <thread>

#include "client/core/base/OwnChannel.h"
#include "client/core/neighbours/SdkServices.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/update/ResEncryption.h"
#include "client/resources/update/UpdateController.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Zip.h"
#include "engine/frame/Frame.h"
#include "schema/codec/Codec.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/update/ClientRun.h"

using namespace Ombrin;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

constexpr int Packaged = 10000001, Newer = 10000002;

// While it lives no file can grow beyond a few kilobytes, as if the disk was full.
class FullDisk {
public:
    // Beyond the limit the system sends SIGXFSZ, which by default ends the process. When it is
    // ignored the write fails with an error instead, and the client has to deal with that. The
    // signal stays ignored after the object is gone.
    FullDisk() {
        ::signal(SIGXFSZ, SIG_IGN);
        ::getrlimit(RLIMIT_FSIZE, &m_before);
        // Only the soft limit drops, to 20,000 bytes. A lowered hard limit could not be raised
        // again without privileges, and the destructor could not restore the old state.
        const rlimit few{20'000, m_before.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &few);
    }
    ~FullDisk() { ::setrlimit(RLIMIT_FSIZE, &m_before); }

private:
    rlimit m_before;
};

// Starts of a client against its servers, judged by the files on the disk.
class StartTest : public testing::Test {
protected:
    // Application and servers begin with the same release, so a start without further changes has
    // no package to fetch.
    StartTest() {
        const Release release = MakeTestRelease(names, 1);
        device.Install(release, "1.0.0");
        device.updates.Publish(release, Packaged);
    }

    // Takes the requests since the last call and keeps those for packages: DataAndroid/ must be in
    // the path, newfilelist must not. The others are lost as well, so a call whose result is
    // ignored simply begins a new count. Sorting makes the result independent of the order in
    // which packages are asked for.
    std::vector<std::string> Downloads() {
        std::vector<std::string> requests = device.updates.TakeRequests();
        std::erase_if(requests, [](const std::string& path) {
            return path.find("DataAndroid/") == std::string::npos || path.find("newfilelist") != std::string::npos;
        });
        std::sort(requests.begin(), requests.end());
        return requests;
    }
    // Fifteen characters hold "configuration", a space and one digit, so this works for versions 1
    // to 9. It reads the unpacked file and not the zip.
    std::string Configuration() const { return device.Downloaded("config_dat/xml_config.dat").substr(0, 15); }

    const std::vector<std::string> names{"a.bundle", "scenes/b.bundle", "scenes/c.bundle"};
    Installation device{SourceFolder()};
    engine::LogCapture log;
};

}

TEST_F(StartTest, AFirstStartUsesWhatCameWithTheApplication) {
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    EXPECT_THAT(client.player->questions, IsEmpty());
    EXPECT_THAT(Downloads(), IsEmpty());
    EXPECT_EQ(Configuration(), "configuration 1");
    EXPECT_EQ(device.Downloaded("a.bundle"), "");
    const FileList list = LoadLocalFileList().value();
    ASSERT_EQ(list.List().size(), 4u);
    // The list has three bundles and the configuration's zip. Where stream is true the package is
    // still read from the application, which is why a.bundle has no file in the data folder. The
    // zip was taken out, so its entry says false.
    EXPECT_TRUE(list.GetBundleInfo("a.bundle")->stream);
    EXPECT_FALSE(list.GetBundleInfo("config_dat/xml_config_dat.zip")->stream);
    EXPECT_EQ(ClientVersion::resVersion(), Packaged);
    EXPECT_EQ(ClientVersion::clientVersion(), 10000);
    EXPECT_FALSE(MiniClientManager::GetInstance().isMiniClient());
    EXPECT_EQ(ServerManager::instance().ActiveServerName(), "Harbour");
}

// The channel SDK names game 12 and platform 5, and the channel list has an entry for them.
TEST_F(StartTest, AsksThePlacesOfItsChannel) {
    struct Channel : SdkServices {
        std::string getGID() override { return "12"; }
        std::string getPID() override { return "5"; }
    };
    const std::string addresses = "/startup/srvlist_url_release.xml";
    // The path names no server, so the fault hits both of them: two times three attempts make the
    // six requests below.
    device.updates.faults.Add({.path = addresses, .answer = {.status = 500}});
    ClientRun client(device);
    SdkServices::Install(std::make_unique<Channel>());
    ASSERT_TRUE(client.ReachesTheGame());
    const ServerManager& servers = ServerManager::instance();
    // Game 12, followed by platform 5 filled up to three digits.
    EXPECT_EQ(servers.m_channel, "12005");
    EXPECT_TRUE(servers.m_hasConfig);
    EXPECT_FALSE(OwnChannel().xjuser());
    const std::vector<std::string> requests = device.updates.TakeRequests();
    EXPECT_EQ(std::count(requests.begin(), requests.end(), addresses), 6) << "three attempts at each server";
    EXPECT_EQ(servers.ActiveServerName(), "Harbour") << "by the addresses that came with the application";
}

TEST_F(StartTest, ShowsAPlayerWhereHeHasPlayed) {
    {
        ClientRun client(device);
        ASSERT_TRUE(client.ReachesTheGame());
        StartUp::UserSrvRoleInfo role;
        role.set_m_rolename("Änne & Co.");
        // Three calls for two accounts, all on the same server, have to give one entry and not
        // three.
        for (const char* account : {"anna", "berta", "anna"})
            ServerManager::instance().RememberRole(account, role);
    }
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    const auto list = Decode<StartUp::ServerZoneList>(ServerManager::instance().GetServerListInfoBytes());
    const auto* const mine = FindFirst(list->m_zoneinfolist(), &StartUp::ZoneInfo::m_zonename, "My servers");
    ASSERT_EQ(mine->m_serverinfo_size(), 1);
    EXPECT_EQ(mine->m_serverinfo(0).m_servername(), "Harbour");
}

TEST_F(StartTest, WithNothingToDoNothingIsDone) {
    // The temporary client is destroyed at the end of this statement, before the next one is made.
    // It does the unpacking that the second start must not repeat.
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    const std::string list = device.Downloaded("newfilelist.txt");
    device.updates.TakeRequests();
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    EXPECT_THAT(client.player->texts, Not(Contains("Preparing the game")));
    EXPECT_THAT(Downloads(), IsEmpty());
    EXPECT_EQ(device.Downloaded("newfilelist.txt"), list);
}

TEST_F(StartTest, FetchesWhatChanged) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    // Built on version 1, so only what is replaced or added below differs. The two scenes keep
    // their content and must not be asked for.
    Release release = MakeTestRelease(names, 1);
    release.packages["a.bundle"] = PackageContent("a.bundle", 2);
    release.packages["d.bundle"] = PackageContent("d.bundle", 2);
    release.packages["config_dat/xml_config_dat.zip"] =
        MakeTestRelease({}, 2).packages["config_dat/xml_config_dat.zip"];
    device.updates.Publish(release, Newer);
    device.updates.TakeRequests();
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    EXPECT_THAT(Downloads(),
                ElementsAre("/resources/DataAndroid/a.bundle", "/resources/DataAndroid/config_dat/xml_config_dat.zip",
                            "/resources/DataAndroid/d.bundle"));
    EXPECT_EQ(device.Downloaded("a.bundle"), release.packages["a.bundle"]);
    EXPECT_EQ(device.Downloaded("d.bundle"), release.packages["d.bundle"]);
    EXPECT_EQ(Configuration(), "configuration 2");
    EXPECT_EQ(ClientVersion::resVersion(), Newer);
    EXPECT_FALSE(LoadLocalFileList()->GetBundleInfo("a.bundle")->stream);
    EXPECT_THAT(engine::ListAllFiles(device.folder / "data/temp"), IsEmpty());
}

TEST_F(StartTest, GoesOnWhereItWasClosed) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    std::vector<std::string> many;
    for (int number = 0; number < 30; ++number)
        many.push_back(engine::Format("{0}.bundle", number));
    // Thirty bundles and the configuration's zip make 31 packages. The fault's path is compared
    // with the beginning of a request's, so it stalls 1.bundle and 10.bundle to 19.bundle, eleven
    // in all, and 20 can finish.
    device.updates.Publish(MakeTestRelease(many, 2), Newer);
    // The others keep the client from ending.
    device.updates.faults.Add({.path = "/resources/DataAndroid/1", .answer = {.stallAfter = 100}});
    {
        ClientRun client(device);
        client.Start();
        // Leaving the block closes the client with 20 of 31 packages done. The floats may be
        // compared exactly because the same division gives the same value.
        ASSERT_TRUE(ClientRun::StepUntil([&] { return client.player->progress == 20.0f / 31; }));
    }
    device.updates.faults.Mend();
    Downloads();
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    // A request of the first run may reach the server late.
    const std::vector<std::string> again = Downloads();
    // The set counts a path once even if both runs asked for it. Had the 20 finished packages not
    // been kept, there would be 31.
    EXPECT_EQ(std::set(again.begin(), again.end()).size(), 11u) << "1, and 10 to 19";
}

TEST_F(StartTest, AWithdrawnReleaseLeavesNothingBehind) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    device.updates.Publish(MakeTestRelease(names, 2), Newer);
    device.updates.faults.Add({.path = "/resources/DataAndroid/scenes/c.bundle", .answer = {.stallAfter = 100}});
    // This package comes slowly, so that the list can be read while it is still missing. The
    // stalled c.bundle keeps the update from completing.
    device.updates.faults.Add({.path = "/resources/DataAndroid/a.bundle", .answer = {.bytesPerSecond = 10'000}});
    std::string list;
    {
        ClientRun client(device);
        client.Start();
        // The condition has a side effect: as long as a.bundle is missing it notes the current
        // list. Once the file is there the last note stands, and the steps go on until b.bundle
        // has come too.
        ASSERT_TRUE(ClientRun::StepUntil([&] {
            if (device.Downloaded("a.bundle").empty())
                list = device.Downloaded("newfilelist.txt");
            return !device.Downloaded("a.bundle").empty() && !device.Downloaded("scenes/b.bundle").empty();
        }));
    }
    // As if it had been killed: the list is the one from before the first package.
    engine::ReplaceFile(device.folder / "data/DataAndroid/newfilelist.txt", list);
    device.updates.faults.Mend();
    // Packages of version 2 now lie on the disk, the list does not know them, and the servers
    // offer version 1 again. The start has to notice that a.bundle has the wrong content and
    // replace it.
    const Release release = MakeTestRelease(names, 1);
    device.updates.Publish(release, Packaged);
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    EXPECT_EQ(device.Downloaded("a.bundle"), release.packages.at("a.bundle"));
    Downloads();
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    EXPECT_THAT(Downloads(), IsEmpty()) << "that is over";
}

// It is a package, but names none that the server has.
TEST_F(StartTest, AWrongListIsNotKept) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    const Release release = MakeTestRelease(names, 2);
    device.updates.Publish(release, Newer);
    for (const char* server : {"/resources", "/standby"})
        device.updates.faults.Add({.path = std::string(server) + "/DataAndroid/a.bundle", .answer = {.status = 404}});
    {
        ClientRun client(device);
        client.player->answers["The update failed."] = true;
        ASSERT_TRUE(client.ReachesTheGame());
    }
    device.updates.faults.Mend();
    device.updates.TakeRequests();
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    // Read directly, because Downloads would leave out requests for the list. Asking for it again
    // shows that the list of the failed update was not kept as the current one.
    EXPECT_THAT(device.updates.TakeRequests(), Contains("/resources/DataAndroid/newfilelist"));
}

TEST_F(StartTest, ADamagedPackageIsNeverTaken) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    const Release release = MakeTestRelease(names, 2);
    device.updates.Publish(release, Newer);
    // This fault stays in place. Together with the one added further down, both addresses then
    // deliver a damaged a.bundle and no source is left.
    device.updates.faults.Add({.path = "/resources/DataAndroid/a.bundle", .isDamaged = true});
    {
        ClientRun client(device);
        ASSERT_TRUE(client.ReachesTheGame());
        EXPECT_EQ(device.Downloaded("a.bundle"), release.packages.at("a.bundle")) << "comes from the standby address";
    }
    const Release newest = MakeTestRelease(names, 3);
    device.updates.Publish(newest, Newer + 1);
    device.updates.faults.Add({.path = "/standby/DataAndroid/a.bundle", .isDamaged = true});
    ClientRun client(device);
    client.player->answers["The update failed."] = true;
    ASSERT_TRUE(client.ReachesTheGame()) << "the player goes on with what is there";
    EXPECT_EQ(device.Downloaded("a.bundle"), release.packages.at("a.bundle"));
    // Sound packages of a failed update stay, so versions 2 and 3 lie side by side. The stored
    // version may not move on, because a.bundle is still the old one.
    EXPECT_EQ(device.Downloaded("scenes/b.bundle"), newest.packages.at("scenes/b.bundle"));
    EXPECT_EQ(ClientVersion::resVersion(), Newer);
}

TEST_F(StartTest, ADamagedListIsNeverTaken) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    const Release release = MakeTestRelease(names, 2);
    device.updates.Publish(release, Newer);
    device.updates.faults.Add({.path = "/resources/DataAndroid/newfilelist", .isDamaged = true});
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame()) << "the standby address has a sound one";
    EXPECT_EQ(device.Downloaded("a.bundle"), release.packages.at("a.bundle"));
}

// A run that is killed leaves packages that its list does not know yet.
TEST_F(StartTest, APackageOfUnknownVersionIsNotTakenForTheNewApplications) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    engine::ReplaceFile(device.folder / "data/DataAndroid/late.bundle", "of an update that was cut off");
    const Release release = MakeTestRelease({"a.bundle", "late.bundle"}, 2);
    // The filter chooses what comes inside the new application. Without late.bundle there, the
    // disk has a file of the right name and the wrong content, and the right one has to come from
    // the server.
    device.Install(release, "2.0.0", [](const std::string& name) { return name != "late.bundle"; });
    device.updates.Publish(release, Newer);
    device.updates.Answer("application", "enable_mini", false);
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    // Compared inside EXPECT_TRUE, because EXPECT_EQ would print both packages when it fails.
    EXPECT_TRUE(device.Downloaded("late.bundle") == release.packages.at("late.bundle"));
}

// The list that came with the application tells what there was once. It neither brings old packages back nor counts as
// an update.
TEST_F(StartTest, WithoutTheServersListTheNextStartTriesAgain) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    const Release installed = MakeTestRelease(names, 2);
    device.updates.Publish(installed, Newer);
    // The device now holds version 2 while the application still contains version 1. A fall back
    // to the packaged list would show in a.bundle and in the version.
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    device.updates.Publish(MakeTestRelease(names, 3), Newer + 1);
    device.updates.Answer("resources", "retry_times", 0);
    for (const char* server : {"/resources", "/standby"})
        device.updates.faults.Add(
            {.path = std::string(server) + "/DataAndroid/newfilelist", .answer = {.stallAfter = 100}});
    Downloads();
    ClientRun client(device);
    client.Start();
    // The time may run only once the request is out. Each check also takes the requests away, so
    // Downloads sees just what came afterwards.
    ASSERT_TRUE(ClientRun::StepUntil(
        [&] { return testing::Value(device.updates.TakeRequests(), Contains("/resources/DataAndroid/newfilelist")); }));
    // Two minutes go by.
    for (int half = 0; half < 242; ++half) {
        // 242 steps of half a second are 121 seconds for the game, but about a quarter of a second
        // at the least in reality. The sleep gives other threads their turn between the steps.
        engine::Frame::Step(0.5);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(ClientRun::StepUntil([&] { return client.IsInTheGame(); }));
    EXPECT_THAT(Downloads(), IsEmpty());
    EXPECT_EQ(device.Downloaded("a.bundle"), installed.packages.at("a.bundle"));
    EXPECT_EQ(ClientVersion::resVersion(), Newer);
}

TEST_F(StartTest, InstallsANewApplication) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    const std::string application = PackageContent("application", 2, 300'000);
    // The release holds nothing but the application. As it lies below DataAndroid, Downloads
    // counts it like a package.
    device.updates.Publish({{{"v2.apk", application}}}, Packaged);
    device.updates.Answer("application", "update_type", 1);
    device.updates.Answer("application", "client_version", 20000);
    device.updates.Answer("application", "copy_res", true);
    device.updates.Answer("application", "client_url", device.server.Address() + "/resources/DataAndroid/v2.apk");
    // The first attempt breaks off after 100,000 of 300,000 bytes. The fault works once, so the
    // attempt after the player's second yes gets through.
    device.updates.faults.Add({.path = "/resources/DataAndroid/v2.apk", .times = 1, .answer = {.cutAfter = 100'000}});
    const std::string file = device.folder / "data/App/v2.apk";
    {
        ClientRun client(device);
        client.player->answers["Version 2.0.0 is out."] = true;
        client.player->answers["The new version could not be downloaded"] = true;
        // Handing the package over for installation ends the start, so false is the success here.
        EXPECT_FALSE(client.ReachesTheGame());
        EXPECT_THAT(client.installed, ElementsAre(file));
        EXPECT_THAT(client.player->questions,
                    ElementsAre("Version 2.0.0 is out.", StartsWith("The new version could not be downloaded")));
        EXPECT_TRUE(engine::ReadFile(file) == application);
        EXPECT_EQ(device.Downloaded("a.bundle"), PackageContent("a.bundle", 1)) << "copied out before";
        EXPECT_TRUE(LoadLocalFileList()->IsComplete(device.folder / "data/DataAndroid"));
    }
    // The player did not install it. It is not downloaded again.
    device.updates.TakeRequests();
    ClientRun client(device);
    client.player->answers["Version 2.0.0 is out."] = true;
    EXPECT_FALSE(client.ReachesTheGame());
    EXPECT_THAT(client.installed, ElementsAre(file));
    EXPECT_THAT(Downloads(), IsEmpty());
}

TEST_F(StartTest, DownloadsANewApplicationWhileThePlayerPlays) {
    const std::string application = PackageContent("application", 2, 50'000);
    const std::string path = "/resources/DataAndroid/v2.apk";
    device.updates.Publish({{{"v2.apk", application}}}, Packaged);
    device.updates.Answer("application", "enable_update_app", true);
    device.updates.Answer("application", "real_latest_version", 20000);
    device.updates.Answer("application", "real_latest_client_url", device.server.Address() + path);
    // The first request stops after 20,000 of 50,000 bytes and later ones get everything, so the
    // two runs divide the file at a known place.
    device.updates.faults.Add({.path = path, .times = 1, .answer = {.stallAfter = 20'000}});
    {
        ClientRun client(device);
        ASSERT_TRUE(client.ReachesTheGame());
        // 1 is mobile data, on which the download has to wait; 2 is a network on which it may run.
        engine::Device::Set("network", 1);
        UpdateController::instance().CheckNeedBackgroundUpdateApp();
        int frames = 0;
        // This condition only counts frames, to give a download time to begin that must not begin.
        ClientRun::StepUntil([&] { return ++frames > 300; });
        EXPECT_THAT(Downloads(), IsEmpty()) << "mobile data costs";
        engine::Device::Set("network", 2);
        UpdateAppController::s_MaxReadStreamSize = 100'000;
        ASSERT_TRUE(ClientRun::StepUntil([&] { return device.updates.TakeRequests().size() == 1; }));
        ASSERT_TRUE(ClientRun::StepUntil([&] { return UpdateController::instance().curDownloadAppPos() >= 20'000; }));
        engine::Device::Set("network", 1);
        frames = 0;
        ClientRun::StepUntil([&] { return ++frames > 300; });
        EXPECT_EQ(UpdateController::instance().curDownloadAppPos(), 20'000) << "it rests";
        EXPECT_EQ(UpdateController::instance().totalDownloadAppSize(), static_cast<std::int64_t>(application.size()));
    }
    {
        ClientRun client(device);
        ASSERT_TRUE(client.ReachesTheGame());
        UpdateController::instance().CheckNeedBackgroundUpdateApp();
        // No frame has passed since the check, so this position comes from the file on the disk
        // and not from a new download.
        EXPECT_EQ(UpdateController::instance().curDownloadAppPos(), 20'000) << "what the first run has left";
        UpdateAppController::s_MaxReadStreamSize = 100'000;
        const std::string file = device.folder / "data/App/v2.apk";
        ASSERT_TRUE(ClientRun::StepUntil([&] { return engine::FileExists(file); }));
        ASSERT_TRUE(ClientRun::StepUntil([&] { return UpdateController::instance().totalDownloadAppSize() == 0; }));
        EXPECT_TRUE(engine::ReadFile(file) == application);
    }
    {
        ClientRun client(device);
        client.player->answers["Version 2.0.0"] = true;
        EXPECT_FALSE(client.ReachesTheGame());
        EXPECT_THAT(client.installed, ElementsAre(device.folder / "data/App/v2.apk"));
    }
    // As if the player had installed it. The package is of no more use then and has to vanish from
    // data/App.
    device.applicationVersion = "2.0.0";
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame()) << "it is not offered again";
    EXPECT_THAT(engine::ListFiles(device.folder / "data/App"), IsEmpty());
}

TEST_F(StartTest, NeverJoinsTheHalvesOfTwoApplications) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    const std::string path = "/resources/DataAndroid/latest.apk";
    device.updates.Answer("application", "update_type", 2);
    device.updates.Answer("application", "client_url", device.server.Address() + path);
    // Both versions have the same address. The first round leaves 100,000 bytes; going on from
    // there in the second would join them to the last 200,000 of version 3.
    for (const int version : {2, 3}) {
        const std::string application = PackageContent("application", version, 300'000);
        device.updates.Publish({{{"latest.apk", application}}}, Packaged);
        device.updates.Answer("application", "client_version", version * 10000);
        if (version == 2)
            device.updates.faults.Add({.path = path, .times = 1, .answer = {.cutAfter = 100'000}});
        ClientRun client(device);
        // This fits the offer of either version but not the question after a failed download, so
        // the first round ends without another attempt.
        client.player->answers["Version"] = true;
        EXPECT_FALSE(client.ReachesTheGame());
        EXPECT_EQ(client.installed.size(), version == 2 ? 0u : 1u);
        // Nothing is installed in the first round, and at(0) would throw on the empty list if the
        // left side did not decide first.
        EXPECT_TRUE(version == 2 || engine::ReadFile(client.installed.at(0)) == application);
    }
}

TEST_F(StartTest, WithoutANetworkTheInstalledGameStarts) {
    ASSERT_TRUE(ClientRun(device).ReachesTheGame());
    // Each path begins with a slash, so no request succeeds. The list of servers can only be the
    // one stored by the first start.
    device.updates.faults.Add({.path = "/", .answer = {.status = 503}});
    ClientRun client(device);
    EXPECT_TRUE(client.ReachesTheGame());
    EXPECT_EQ(ServerManager::instance().s_ServerSourceType, EFileSourceType::EFileSource_Cache);
    EXPECT_EQ(ClientVersion::resVersion(), Packaged);
}

// The next start has to do it all again, so no version may be stored.
TEST_F(StartTest, AFullDiskIsNoSuccess) {
    const auto releaseOf = [](int version) {
        Release release = MakeTestRelease({}, version);
        release.packages["a.bundle"] = PackageContent("a.bundle", version);
        // Unpacked, the configuration has 100,000 bytes, five times what FullDisk allows, so
        // writing it has to fail.
        release.packages["config_dat/xml_config_dat.zip"] =
            engine::MakeZip({{"xml_config.dat", PackageContent("configuration", version, 100'000)}}).value();
        return release;
    };
    device.Install(releaseOf(1), "1.0.0");
    device.updates.Publish(releaseOf(1), Packaged);
    // Version 1 is a first start and version 2 an update of a working installation, with the
    // resource versions Packaged and Packaged + 1.
    for (const int version : {1, 2}) {
        device.updates.Publish(releaseOf(version), Packaged + version - 1);
        {
            // Made before the client and so destroyed after it: the limit also holds while the
            // client closes.
            const FullDisk full;
            ClientRun client(device);
            client.player->answers["The update failed."] = true;
            EXPECT_TRUE(client.ReachesTheGame()) << "the player goes on with what is there";
            EXPECT_THAT(client.player->questions, ElementsAre("The update failed."));
        }
        ClientRun client(device);
        EXPECT_TRUE(client.ReachesTheGame());
        EXPECT_THAT(client.player->questions, IsEmpty());
        EXPECT_EQ(Configuration(), engine::Format("configuration {0}", version));
        EXPECT_EQ(ClientVersion::resVersion(), Packaged + version - 1);
    }
}

TEST_F(StartTest, AnEncipheredBuildIsPutRightWhenItIsInstalled) {
    Release release = MakeTestRelease(names, 1);
    device.updates.Publish(release, Packaged);
    // The right side of an assignment is evaluated first, so List() runs before the entry exists
    // and the list does not name itself.
    release.packages["newfilelist"] = MakeFileListPackage("newfilelist", release.List());
    engine::DeleteFolder(device.folder / "packaged/DataAndroid");
    std::string list;
    // The pair is a copy. Enciphering it leaves the release plain, and the end of the test
    // compares with that.
    for (auto [name, bytes] : release.packages) {
        // The length of the text so far serves as the file's name. It is 0 for the first package
        // and grows with each entry, so no name comes twice.
        const std::string file = std::to_string(list.size());
        const bool isEnciphered = name != "a.bundle";
        // DecryptBytes enciphers here. The test relies on the call undoing itself: what it makes
        // of plain bytes, the client turns back. One package stays plain, so that both kinds
        // occur.
        if (isEnciphered)
            ResEncryption::DecryptBytes(bytes);
        engine::ReplaceFile(device.folder / "packaged/res/" + file, bytes);
        // Doubled braces give single ones. If a.bundle comes first its entry is
        // {"file":"0","src_file":"a.bundle","encryption":false}.
        list += engine::Format("{0}{{\"file\":\"{1}\",\"src_file\":\"{2}\",\"encryption\":{3}}}",
                               list.empty() ? "" : ",", file, name, isEnciphered ? "true" : "false");
    }
    engine::ReplaceFile(device.folder / "packaged/res/res",
                        engine::MakePackage("res", {{"res.txt", "{\"mList\":[" + list + "]}"}}));
    ResEncryption::ResEncryptionEnable = true;
    {
        ClientRun client(device);
        EXPECT_TRUE(client.ReachesTheGame());
    }
    EXPECT_THAT(Downloads(), IsEmpty());
    for (const auto& [name, bytes] : release.packages)
        EXPECT_TRUE(device.Downloaded(name) == bytes) << name;
    EXPECT_EQ(Configuration(), "configuration 1");
}
