#include <gtest/gtest.h>

#include <dlfcn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "client/resources/filelist/FileListFiles.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Preferences.h"
#include "tests/support/update/ClientRun.h"

// Each change of the disk ends with one of these two calls: what is written takes its place by the first, what is
// deleted goes by the second. This program's own come before the system's, and end it after the wanted one.
namespace {

std::atomic<int> s_stepsLeft = INT_MAX;

template <class Call, class... Args>
int Counted(const char* name, Args... args) {
    static const auto call = reinterpret_cast<Call>(::dlsym(RTLD_NEXT, name));
    const int result = call(args...);
    if (result == 0 && --s_stepsLeft == 0)
        ::_exit(9);
    return result;
}

}

extern "C" int rename(const char* from, const char* to) noexcept {
    return Counted<int (*)(const char*, const char*)>("rename", from, to);
}

extern "C" int unlink(const char* path) noexcept {
    return Counted<int (*)(const char*)>("unlink", path);
}

using namespace Ombrin;

namespace {

constexpr int Packaged = 10000001, Newer = 10000002;

// Runs a start in a process of its own, which dies after so many steps. True when it got to its end before that: to the
// game, or to the installer of a new application, which the player accepts.
bool StartsWithin(const Installation& device, int steps) {
    const pid_t child = ::fork();
    if (child == 0) {
        engine::SetLogSink([](engine::LogLevel, std::string_view) {});
        s_stepsLeft = steps;
        ClientRun client(device);
        client.player->answers["Version 2.0.0 is out."] = true;
        ::_exit(client.ReachesTheGame() || !client.installed.empty() ? 0 : 1);
    }
    int status = 0;
    ::waitpid(child, &status, 0);
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) != 1) << "after " << steps << " steps";
    return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

}

// A first start with old downloads in the way, then an update, each cut off after every single step.
TEST(KillTest, TheNextStartCompletesWhatWasCutOff) {
    const std::vector<std::string> names{"a.bundle", "b.bundle", "c.bundle"};
    const Release first = MakeTestRelease(names, 1);
    Release second = MakeTestRelease(names, 2);
    second.packages["d.bundle"] = PackageContent("d.bundle", 2);

    int kills = 0;
    for (int steps = 1;; ++steps) {
        Installation device(OMBRIN_SOURCE_FOLDER);
        device.Install(first, "1.0.0");
        device.updates.Publish(second, Newer);
        engine::ReplaceFile(device.folder / "data/DataAndroid/a.bundle", "an old download");
        const bool isWhole = StartsWithin(device, steps);
        kills += isWhole ? 0 : 1;
        ASSERT_TRUE(StartsWithin(device, INT_MAX)) << "after " << steps << " steps";

        const FileList list = LoadLocalFileList().value_or(FileList());
        EXPECT_EQ(list.List().size(), second.packages.size()) << "after " << steps << " steps";
        for (const auto& [name, bytes] : second.packages)
            EXPECT_TRUE(device.Downloaded(name) == bytes) << name << " after " << steps << " steps";
        EXPECT_TRUE(device.Downloaded("config_dat/xml_config.dat").starts_with("configuration 2"))
            << "after " << steps << " steps";
        EXPECT_EQ(engine::Preferences::Integer("ResVersionKey_sample"), Newer) << "after " << steps << " steps";
        EXPECT_EQ(engine::Preferences::Integer("ClientVersionKey_sample"), 10000) << "after " << steps << " steps";
        engine::EndServices();
        if (isWhole || HasFailure())
            break;
    }
    EXPECT_GT(kills, 15);
}

// The packages are copied out before another application comes, and that is cut off after every single step.
TEST(KillTest, NoPackageIsLostWhileTheyAreCopiedOut) {
    const Release release = MakeTestRelease({"a.bundle", "b.bundle", "c.bundle"}, 1);
    int kills = 0;
    for (int steps = 1;; ++steps) {
        Installation device(OMBRIN_SOURCE_FOLDER);
        device.Install(release, "1.0.0");
        Release server = release;
        server.packages["v2.apk"] = PackageContent("application", 2);
        device.updates.Publish(server, Packaged);
        ASSERT_TRUE(StartsWithin(device, INT_MAX));
        device.updates.Answer("application", "update_type", 1);
        device.updates.Answer("application", "client_version", 20000);
        device.updates.Answer("application", "copy_res", true);
        device.updates.Answer("application", "client_url", device.server.Address() + "/resources/DataAndroid/v2.apk");
        const bool isWhole = StartsWithin(device, steps);
        kills += isWhole ? 0 : 1;

        device.updates.Answer("application", "update_type", 0);
        ASSERT_TRUE(StartsWithin(device, INT_MAX)) << "after " << steps << " steps";
        const FileList list = LoadLocalFileList().value_or(FileList());
        for (const auto& [name, bytes] : release.packages) {
            const BundleInfo* const info = list.GetBundleInfo(name);
            ASSERT_TRUE(info) << name << " after " << steps << " steps";
            EXPECT_TRUE(info->stream || device.Downloaded(name) == bytes) << name << " after " << steps << " steps";
        }
        engine::EndServices();
        if (isWhole || HasFailure())
            break;
    }
    EXPECT_GT(kills, 5);
}
