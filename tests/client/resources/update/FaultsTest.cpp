/*
 * Puts an installation through random starts that are broken off while servers fail and versions
 * change, then demands that one undisturbed start repairs it. The draws come from one seeded
 * generator, and all runs of a test share the same device, so damage can pile up. At the end each
 * package of the last release is compared byte by byte.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "client/resources/filelist/FileListFiles.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/update/ClientRun.h"

using namespace Ombrin;

namespace {

constexpr const char* Places[] = {
    "/",
    "/startup/",
    "/update/application",
    "/update/resources",
    "/resources/",
    "/standby/",
    "/resources/DataAndroid/newfilelist",
    "/resources/DataAndroid/config_dat/",
};
// Templates without a place or a count, which BreakSomething fills in on a copy.
const Faults::Fault Breaks[] = {
    {.answer = {.status = 503}},   {.answer = {.status = 404}},
    {.answer = {.cutAfter = 200}}, {.answer = {.hidesLength = true, .cutAfter = 200}},
    {.isDamaged = true},
};

// Runs that end anywhere, while the servers fail and publish new resources, and new applications come that carry a part
// of them.
class FaultsTest : public testing::TestWithParam<unsigned> {
protected:
    // Gives 0 to count - 1, so count must be at least 1.
    int Pick(int count) { return std::uniform_int_distribution(0, count - 1)(random); }

    void PublishNewResources() {
        std::vector<std::string> names{"jit_64_new/code.bundle"};
        // Draws may repeat, so the set of packages varies in size as well as in content from
        // release to release.
        for (int i = 0; i < 25; ++i)
            names.push_back(engine::Format("{0}.bundle", Pick(60)));
        // The version is raised here first and used again below: the first release is number 1 and
        // is published as 10000001.
        release = MakeTestRelease(names, ++version);
        device.updates.Publish(release, 10000000 + version);
    }

    void BreakSomething() {
        Faults::Fault fault = Breaks[Pick(std::size(Breaks))];
        fault.path = Places[Pick(std::size(Places))];
        fault.times = 1 + Pick(20);
        device.updates.faults.Add(fault);
    }

    // Adding, removing or reordering calls of Pick changes everything a seed does after that
    // point.
    std::mt19937 random{GetParam()};
    engine::LogCapture log;
    Installation device{SourceFolder()};
    Release release;
    int version = 0;
};

}

TEST_P(FaultsTest, OneSoundStartMendsWhateverWentWrong) {
    PublishNewResources();
    device.Install(release, "1.0.0");
    for (int run = 0; run < 12; ++run) {
        if (Pick(3) == 0)
            PublishNewResources();
        // The new application carries about half of the packages; the rest must be downloaded.
        // Configuration is always included.
        if (Pick(8) == 0)
            device.Install(release, engine::Format("1.0.{0}", run),
                           [this](const std::string& name) { return Pick(2) == 0 || name.starts_with("config_dat/"); });
        device.updates.Answer("resources", "retry_times", Pick(2));
        device.updates.Answer("application", "enable_mini", Pick(2) == 0);
        for (int faults = Pick(5); faults > 0; --faults)
            BreakSomething();
        ClientRun client(device);
        client.player->answers[""] = Pick(3) > 0;
        client.Start();
        // Ends the run after a random number of checks: a draw of 0 stops at the first one, 499 at
        // the five hundredth.
        ClientRun::StepUntil([left = Pick(500)]() mutable { return --left < 0; });
        // Faults not used up would otherwise reach into the next run, and after the last one into
        // the sound start.
        device.updates.faults.Mend();
    }
    device.updates.Answer("application", "enable_mini", false);
    ClientRun client(device);
    ASSERT_TRUE(client.ReachesTheGame());
    EXPECT_THAT(client.player->questions, testing::IsEmpty());
    const FileList list = LoadLocalFileList().value();
    for (const auto& [name, bytes] : release.packages) {
        const BundleInfo* const info = list.GetBundleInfo(name);
        ASSERT_TRUE(info) << name;
        // A package may lie in the application or among the downloads, and the local list has to
        // name the right place.
        const std::string folder = info->stream ? "packaged/DataAndroid/" : "data/DataAndroid/";
        EXPECT_TRUE(engine::ReadFile(device.folder / folder + name) == bytes) << name;
    }
}

INSTANTIATE_TEST_SUITE_P(Chances, FaultsTest, testing::Values(1u, 7u, 69u));
