/*
 * Checks that flushed preferences survive a restart and that unzipping yields a whole first entry
 * or leaves the target alone. EndServices plays the end of the program here: the next use of
 * Preferences reads the file afresh, so values that were not flushed are gone. It also closes each
 * preferences test, to keep its values from the next one.
 */
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"
#include "engine/files/Preferences.h"
#include "engine/files/Zip.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;

TEST(Preferences, KeepWhatWasFlushed) {
    const ScratchFolder scratch;
    Preferences::SetText("USER", "玩家");
    // Needs more than 32 bits.
    Preferences::SetInteger("version", -5'000'000'000);
    Preferences::SetFloat("scale", 0.1f);
    Preferences::SetInteger("old", 1);
    Preferences::Delete("old");
    EXPECT_TRUE(Preferences::Flush());
    using enum std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(scratch / "data/client/preferences.json").permissions(),
              owner_read | owner_write);
    // Not flushed, so it must be lost: ending the services doesn't save.
    Preferences::SetText("USER", "lost");
    EndServices();

    EXPECT_EQ(Preferences::Text("USER"), "玩家");
    EXPECT_EQ(Preferences::Integer("version"), -5'000'000'000);
    EXPECT_EQ(Preferences::Float("scale"), 0.1f);
    EXPECT_FALSE(Preferences::Has("old"));
    EXPECT_EQ(Preferences::Integer("old", -1), -1);
    // A value of another kind gives the default, just like a missing one.
    EXPECT_EQ(Preferences::Integer("USER", 7), 7);
    EXPECT_EQ(Preferences::Text("version", "none"), "none");
    Preferences::SetFloat("level", 3);
    EXPECT_EQ(Preferences::Integer("level"), 3) << "scripts store every number as a float";
    EndServices();
}

TEST(Preferences, StartEmptyFromABrokenFileAndKeepIt) {
    const ScratchFolder scratch;
    const std::string path = scratch / "data/client/preferences.json";
    ASSERT_TRUE(ReplaceFile(path, "{\"USER\": \"a"));
    // Has to exist before the first use of Preferences, which reads the broken file and reports
    // it.
    LogCapture log;
    EXPECT_FALSE(Preferences::Has("USER"));
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    Preferences::SetInteger("a", 1);
    EXPECT_TRUE(Preferences::Flush());
    EndServices();
    EXPECT_EQ(Preferences::Integer("a"), 1);
    // The unreadable bytes moved to a second name, so the flush could write a new file without
    // losing them.
    EXPECT_EQ(ReadFile(path + ".broken"), "{\"USER\": \"a");
    EndServices();
}

TEST(Zip, WritesTheFirstEntryWhateverItsName) {
    const ScratchFolder scratch;
    std::string content;
    for (int number = 0; number < 100'000; ++number)
        content += std::to_string(number);
    // The name of the first entry leads out of the folder, but the caller's target path decides
    // where the content goes.
    const std::string archive = MakeZip({{"../../escape", content}, {"second", "x"}}).value();
    ASSERT_TRUE(ReplaceFile(scratch / "a.zip", archive));
    EXPECT_TRUE(UnzipFirst(scratch / "a.zip", scratch / "data/out"));
    EXPECT_EQ(ReadFile(scratch / "data/out"), content);
    // These are the archive and the output; the second entry leaves no file.
    EXPECT_EQ(ListAllFiles(scratch.Path()).size(), 2u);
    EXPECT_LT(archive.size(), content.size() / 2);
}

TEST(Zip, LeavesTheTargetWhenTheArchiveIsUnsound) {
    const ScratchFolder scratch;
    ASSERT_TRUE(ReplaceFile(scratch / "data/out", "old"));
    std::string content;
    while (content.size() < 100'000)
        content += std::to_string(content.size());
    // The last number appended may run past the wanted length.
    content.resize(100'000);
    const std::string sound = MakeZip({{"name", content}}).value();

    // The length stands as four bytes in the entry's own header and again in the list at the end.
    const auto declare = [&](std::uint32_t length) {
        std::string changed = sound;
        const std::size_t list = changed.find("PK\x01\x02");
        // 22 and 24 are the offsets of the uncompressed length in a ZIP local header and in a
        // central directory entry. Both change together, so the two still agree and only unpacking
        // can show that they are wrong.
        for (std::size_t at : {std::size_t(22), list + 24})
            changed.replace(at, 4, reinterpret_cast<const char*>(&length), 4);
        return changed;
    };
    std::string damaged = sound;
    // Forty bytes before the list lies compressed data, so the headers stay intact and the damage
    // shows only when the entry is unpacked or its checksum compared.
    damaged[sound.find("PK\x01\x02") - 40] ^= 0x55;
    // The archive without an entry is a bare end record of 22 bytes, 4 of signature and 18 zeros.
    const std::pair<const char*, std::string> cases[] = {
        {"longer than declared", declare(1000)},
        {"shorter than declared", declare(200'000)},
        {"damaged", damaged},
        {"cut off", sound.substr(0, sound.size() / 2)},
        {"an empty entry", *MakeZip({{"a", ""}})},
        {"no entry", "PK\x05\x06" + std::string(18, 0)},
        {"no archive", "text"},
    };
    for (const auto& [what, bytes] : cases) {
        ASSERT_TRUE(ReplaceFile(scratch / "a.zip", bytes));
        std::string error;
        EXPECT_FALSE(UnzipFirst(scratch / "a.zip", scratch / "data/out", &error)) << what;
        EXPECT_FALSE(error.empty()) << what;
    }
    EXPECT_EQ(ReadFile(scratch / "data/out"), "old");
    // The archive and the old target, with no half-written output beside them.
    EXPECT_EQ(ListAllFiles(scratch.Path()).size(), 2u);
}
