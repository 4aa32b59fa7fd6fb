/*
 * Runs the path checks and file operations on real files in a scratch folder, including a write
 * that hits a size limit, a writer killed midway, threads that share a target and links that lead
 * outside. The rule behind the replacing tests is that a file holds its old content or its new
 * one, never a mixture, and that no helper file stays beside it. Failures show in the return
 * value, with the reason in the caller's error text if one is passed and in the log otherwise.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

TEST(Path, StaysInItsFolder) {
    // Dots inside a name are allowed, but a part that is just two dots is refused even where the
    // path would stay inside, as in a/../b. The last name is given with its length, because it
    // would otherwise end at its zero byte.
    const struct {
        std::string_view name;
        std::optional<std::string> path;
    } cases[] = {
        {"a.bundle", "/data/a.bundle"},
        {"prefab/ui//./bag.bundle", "/data/prefab/ui/bag.bundle"},
        {"a.zip?v=3", "/data/a.zip?v=3"},
        {"..a/b..", "/data/..a/b.."},
        {"", {}},
        {".", {}},
        {"./", {}},
        {"..", {}},
        {"a/../b", {}},
        {"../data/a", {}},
        {"/etc/passwd", {}},
        {"a\\..\\b", {}},
        {"C:/a", {}},
        {"a/C:", {}},
        {std::string_view("a\0b", 3), {}},
    };
    for (const auto& [name, path] : cases) {
        EXPECT_EQ(SafePath("/data", name), path) << name;
        // A slash at the end of the folder must not be doubled in the result.
        EXPECT_EQ(SafePath("/data/", name), path) << name;
    }
}

TEST(Folders, FollowTheEnvironmentUnlessTheyAreSet) {
    const ScratchFolder scratch;
    EXPECT_EQ(Folders::Persistent(), scratch / "data");
    ::setenv("OMBRIN_DATA", "/somewhere/else/../own/", 1);
    ::setenv("XDG_CACHE_HOME", "/cache", 1);
    // Use hands back the earlier paths so that they can be restored below. Folders left out here
    // follow the environment, with the path tidied: /somewhere/else/../own/ becomes
    // /somewhere/own.
    const FolderPaths set = Folders::Use({.packaged = "/set/"});
    EXPECT_EQ(Folders::Packaged(), "/set");
    EXPECT_EQ(Folders::Persistent(), "/somewhere/own");
    EXPECT_EQ(Folders::Temporary(), "/cache/ombrin");
    EXPECT_EQ(Folders::BuiltIn().substr(Folders::BuiltIn().rfind('/')), "/resources");
    Folders::Use(set);
    EXPECT_EQ(Folders::Persistent(), scratch / "data");
    ::unsetenv("OMBRIN_DATA");
    ::unsetenv("XDG_CACHE_HOME");
}

TEST(File, WritesReadsAndLists) {
    const ScratchFolder scratch;
    const std::string path = scratch / "data/a/b/file.txt";
    ASSERT_TRUE(ReplaceFile(path, "first"));
    const auto open = FileReader::Open(path);
    ASSERT_TRUE(ReplaceFile(path, "the second"));
    EXPECT_EQ(ReadFile(path), "the second");
    // Asks for 100 bytes from offset 1 and gets the four that remain.
    EXPECT_EQ(open->Read(1, 100), "irst") << "an open file keeps its content";

    EXPECT_TRUE(AppendToFile(path, " one"));
    EXPECT_EQ(ReadFile(path), "the second one");
    // Appending creates the file. The explicit length keeps the zero bytes in front of the x.
    EXPECT_TRUE(AppendToFile(scratch / "data/new", std::string_view("\0\0x", 3)));

    EXPECT_TRUE(CopyFile(path, scratch / "data/copy"));
    EXPECT_TRUE(MoveFile(path, scratch / "data/c/moved"));
    EXPECT_TRUE(SyncFolder(scratch / "data"));
    EXPECT_EQ(ReadFile(scratch / "data/copy"), ReadFile(scratch / "data/c/moved"));
    EXPECT_FALSE(FileExists(path));
    EXPECT_EQ(FileSize(scratch / "data/copy"), 14);
    EXPECT_EQ(Crc32OfFile(scratch / "data/new"), 0xA19F201Cu);

    EXPECT_THAT(ListFiles(scratch / "data"), UnorderedElementsAre(scratch / "data/new", scratch / "data/copy"));
    // The file in the subfolder comes after those that lie directly in the folder.
    EXPECT_EQ(ListAllFiles(scratch / "data").back(), scratch / "data/c/moved");
    EXPECT_THAT(ListAllFiles(scratch / "nowhere"), ElementsAre());
    // A folder that doesn't exist yet must still get an answer.
    EXPECT_GT(FreeBytes(scratch / "data/not/yet/made").value_or(0), 0);

    LogCapture log;
    EXPECT_EQ(ReadFile(path), std::nullopt);
    EXPECT_TRUE(log.Contains("cannot read " + path + ": No such file"));
    std::string error;
    EXPECT_FALSE(MoveFile(path, scratch / "data/new", &error));
    EXPECT_THAT(error, testing::HasSubstr("No such file"));
    // The one error is that of ReadFile; MoveFile put its reason into the text instead.
    EXPECT_EQ(log.Count(LogLevel::Error), 1u) << "who takes the reason logs it";
}

TEST(File, ReplacingIsAllOrNothingWhenTheDiskIsFull) {
    const ScratchFolder scratch;
    const std::string path = scratch / "data/list";
    ASSERT_TRUE(ReplaceFile(path, "old"));
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // By default this signal ends the process when a file grows past the limit. Ignored, it lets
    // the write fail with an error that ReplaceFile can report.
    signal(SIGXFSZ, SIG_IGN);
    const rlimit small{1000, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    std::string error;
    const bool replaced = ReplaceFile(path, std::string(5000, 'n'), &error);
    // The limit holds for the whole process, so it is lifted before anything else writes.
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_FALSE(replaced);
    EXPECT_THAT(error, testing::HasSubstr("File too large"));
    EXPECT_EQ(ReadFile(path), "old");
    EXPECT_THAT(ListFiles(scratch / "data"), ElementsAre(path)) << "nothing stays beside it";
}

TEST(File, ReplacingSurvivesAKill) {
    const ScratchFolder scratch;
    const std::string path = scratch / "data/list";
    // Length and letter both differ, so a cut or mixed file equals neither.
    const std::string contents[] = {std::string(300'000, 'a'), std::string(200'000, 'b')};
    ASSERT_TRUE(ReplaceFile(path, contents[0]));
    for (int round = 0; round < 20; ++round) {
        const pid_t writer = fork();
        if (writer == 0) {
            // The child never leaves this loop. Only the kill ends it.
            for (int turn = round;; ++turn)
                ReplaceFile(path, contents[turn % 2]);
        }
        // The delay grows from 500 to 8043 microseconds over the rounds, so the kills fall at
        // different moments of a write.
        std::this_thread::sleep_for(std::chrono::microseconds(500 + 397 * round));
        kill(writer, SIGKILL);
        // Once the child is gone, nothing can replace the file during the check.
        waitpid(writer, nullptr, 0);
        const auto found = ReadFile(path);
        ASSERT_TRUE(found == contents[0] || found == contents[1]) << "round " << round;
    }
    EXPECT_TRUE(ReplaceFile(path, "the next run goes on"));
    // Whatever the killed writers left half done has to be cleared away by now.
    EXPECT_THAT(ListFiles(scratch / "data"), ElementsAre(path));
}

TEST(File, ThreadsThatReplaceOneFileTakeTurns) {
    const ScratchFolder scratch;
    const std::string path = scratch / "data/shared";
    std::vector<std::thread> writers;
    for (char letter : {'a', 'b', 'c', 'd'}) {
        writers.emplace_back([&path, letter] {
            for (int turn = 0; turn < 25; ++turn)
                EXPECT_TRUE(ReplaceFile(path, std::string(static_cast<std::size_t>(letter) * 1000, letter)));
        });
    }
    for (std::thread& writer : writers)
        writer.join();
    const std::string found = ReadFile(path).value();
    // The first letter tells the length the file must have, such as 97,000 bytes for a, so
    // leftovers of another writer would show.
    EXPECT_EQ(found, std::string(static_cast<std::size_t>(found[0]) * 1000, found[0]));
}

TEST(File, DeletesFoldersOnlyInsideItsOwn) {
    const ScratchFolder scratch;
    for (const char* name : {"data/a/b/c", "data/keep", "outside/file"})
        ASSERT_TRUE(ReplaceFile(scratch / name, "x"));
    std::filesystem::create_symlink(scratch / "outside", scratch / "data/a/link");
    std::filesystem::create_symlink(scratch / "outside", scratch / "data/link");

    std::string error;
    // Refused are the data folder itself in several spellings, paths outside it and a path that
    // passes through a link. Names that are empty or begin with a slash are passed as they stand,
    // the others below the scratch folder.
    for (const char* name :
         {"outside", "data", "data/", "data/.", "data/a/..", "data/../outside", "data/link/x", "", "/"})
        EXPECT_FALSE(DeleteFolder(*name == '/' || !*name ? name : scratch / name, &error)) << name;
    EXPECT_TRUE(DeleteFolder(scratch / "data/a/"));
    EXPECT_TRUE(DeleteFolder(scratch / "data/link")) << "the link goes, not what it leads to";
    // A folder that isn't there counts as deleted.
    EXPECT_TRUE(DeleteFolder(scratch / "temporary/never there"));
    // The outside file is still there, although both links led to its folder.
    EXPECT_THAT(ListAllFiles(scratch.Path()), UnorderedElementsAre(scratch / "data/keep", scratch / "outside/file"));
}
