#include <gtest/gtest.h>

#include <dlfcn.h>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "client/resources/filelist/FileListFiles.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Preferences.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/update/ClientRun.h"

// Each change of the disk ends with one of these two calls: what is written takes its place by the first, what is
// deleted goes by the second. This program's own come before the system's, and end it after the wanted one.
namespace {

constexpr int Killed = 9;

std::atomic<int> s_stepsLeft = INT_MAX;

template <class Call, class... Args>
int Counted(const char* name, Args... args) {
    static const auto call = reinterpret_cast<Call>(::dlsym(RTLD_NEXT, name));
    const int result = call(args...);
    if (result == 0 && --s_stepsLeft == 0)
        ::_exit(Killed);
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

constexpr const char* StepsVariable = "KILL_TEST_STEPS";
constexpr const char* VersionVariable = "KILL_TEST_VERSION";

// Runs a start in a process of its own, which dies after so many steps. True when it got to its end before that: to the
// game, or to the installer of a new application, which the player accepts. A fork would inherit locks that the threads
// of the web server hold.
bool StartsWithin(const Installation& device, int steps) {
    std::string variables[] = {
        "OMBRIN_PACKAGED=" + engine::Folders::Packaged(),
        "OMBRIN_RESOURCES=" + engine::Folders::BuiltIn(),
        "OMBRIN_DATA=" + engine::Folders::Persistent(),
        "OMBRIN_TEMPORARY=" + engine::Folders::Temporary(),
        engine::Format("{0}={1}", StepsVariable, steps),
        engine::Format("{0}={1}", VersionVariable, device.applicationVersion),
    };
    std::vector<char*> environment;
    for (std::string& variable : variables)
        environment.push_back(variable.data());
    for (char** variable = environ; *variable; ++variable)
        environment.push_back(*variable);
    environment.push_back(nullptr);
    std::string words[] = {"start", "--gtest_also_run_disabled_tests", "--gtest_filter=KillTest.DISABLED_OneStart"};
    char* const arguments[] = {words[0].data(), words[1].data(), words[2].data(), nullptr};

    posix_spawn_file_actions_t silence;
    ::posix_spawn_file_actions_init(&silence);
    ::posix_spawn_file_actions_addopen(&silence, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
    pid_t child = 0;
    const int error = ::posix_spawn(&child, "/proc/self/exe", &silence, nullptr, arguments, environment.data());
    ::posix_spawn_file_actions_destroy(&silence);
    int status = 0;
    if (error != 0 || ::waitpid(child, &status, 0) != child) {
        ADD_FAILURE() << "no process: " << error;
        return false;
    }
    EXPECT_TRUE(WIFEXITED(status) && (WEXITSTATUS(status) == 0 || WEXITSTATUS(status) == Killed))
        << "after " << steps << " steps";
    return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

}

// What StartsWithin runs.
TEST(KillTest, DISABLED_OneStart) {
    const char* const steps = std::getenv(StepsVariable);
    if (!steps)
        GTEST_SKIP() << "part of the other tests";
    engine::SetLogSink([](engine::LogLevel, std::string_view) {});
    s_stepsLeft = std::atoi(steps);
    ClientRun client(std::getenv(VersionVariable));
    client.player->answers["Version 2.0.0 is out."] = true;
    ::_exit(client.ReachesTheGame() || !client.installed.empty() ? 0 : 1);
}

// A first start with old downloads in the way, then an update, each cut off after every single step.
TEST(KillTest, TheNextStartCompletesWhatWasCutOff) {
    const std::vector<std::string> names{"a.bundle", "b.bundle", "c.bundle"};
    const Release first = MakeTestRelease(names, 1);
    Release second = MakeTestRelease(names, 2);
    second.packages["d.bundle"] = PackageContent("d.bundle", 2);

    int kills = 0;
    for (int steps = 1;; ++steps) {
        Installation device(SourceFolder());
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
        Installation device(SourceFolder());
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
