/*
 * Runs AddScripts on small folders of Lua files and checks the packages it puts into a Release,
 * and the errors it logs when a script does not compile.
 */
#include "tools/release/Scripts.h"

#include "engine/assets/PackageFile.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "tests/support/ScratchFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;
using testing::Pair;

TEST(Scripts, AreOnePackageForEachFolder) {
    const ScratchFolder folder;
    for (const char* const name : {"Beats.lua", "Logic/Game.lua", "a/B/c.lua", "a/B/d.lua", "a/B/notes.txt"})
        engine::ReplaceFile(folder / name, "return true");
    Release release{{{"jit_64_new/old.bundle", ""}, {"panel.bundle", ""}}};
    EXPECT_TRUE(AddScripts(release, folder.Path()));
    // The order is that of the keys: a_b comes before ab_files, as '_' sorts before 'b'.
    EXPECT_THAT(release.packages, ElementsAre(Pair("jit_64_new/a_b.bundle", testing::_),
                                              Pair("jit_64_new/ab_files.txt", "a_b\nlogic\nroot"),
                                              Pair("jit_64_new/logic.bundle", testing::_),
                                              Pair("jit_64_new/root.bundle", testing::_), Pair("panel.bundle", "")));
    const auto package = engine::PackageFile::FromBytes(release.packages["jit_64_new/a_b.bundle"]);
    EXPECT_THAT(package->FileNames(), testing::UnorderedElementsAre("c.lua.bytes", "d.lua.bytes"));
}

// One broken script does not hide another: both are reported, each with its own line.
TEST(Scripts, MistakesAreFoundWhenTheyArePacked) {
    const ScratchFolder folder;
    const engine::LogCapture log;
    engine::ReplaceFile(folder / "Beats.lua", "local x\nx = = 1");
    engine::ReplaceFile(folder / "Logic/Game.lua", "if");
    Release release;
    EXPECT_FALSE(AddScripts(release, folder.Path()));
    EXPECT_THAT(log.Lines(engine::LogLevel::Error),
                testing::UnorderedElementsAre(folder / "Beats.lua:2: unexpected symbol near '='",
                                              folder / "Logic/Game.lua:1: unexpected symbol near '<eof>'"));
}
