/*
 * Holds the file list to its rules with small lists written by hand and real files in a scratch
 * folder. Two folders matter: downloads lie under the persistent path, packages carried by the
 * application under the streaming path, and an entry's stream flag says which of them to look in.
 * The difference functions compare two lists and also look at the disk, so the tests place their
 * files before they ask. The last tests cover the size report and which entries and addresses a
 * download accepts.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/filelist/PackageDownload.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "tests/support/ScratchFolder.h"

namespace Ombrin {

using testing::ElementsAre;
using testing::IsEmpty;

class FileListTest : public testing::Test {
protected:
    // The body runs before the members are destroyed, so the services end while the scratch folder
    // is still there.
    ~FileListTest() override { engine::EndServices(); }

    // The content is just the name and matches no crc in the lists: what counts is that the file
    // exists.
    static void Download(const std::string& name) {
        engine::ReplaceFile(ResourcePath::persistentBundlePath() + "/" + name, name);
    }
    static void Package(const std::string& name) {
        engine::ReplaceFile(ResourcePath::streamingBundlePath() + "/" + name, name);
    }
    // Keeps the order of the entries, so the ElementsAre checks cover the order as well.
    static std::vector<std::string> Names(const FileList::Entries& entries) {
        std::vector<std::string> names;
        for (const BundleInfo& info : entries)
            names.push_back(info.bundleName);
        return names;
    }

    ScratchFolder m_folder;
};

TEST_F(FileListTest, TheModeSaysWhichDifferencesCount) {
    const BundleInfo one{.crc = 1, .md5 = "a"}, otherCrc{.crc = 2, .md5 = "a"}, otherMd5{.crc = 1, .md5 = "b"},
        another{.crc = 2, .md5 = "b"};
    // The three flags tell whether a pair counts as equal when only the crc, only the md5, or both
    // differ. Update_CRCANDMD5 sees a difference only when both differ, while for Update_CRCORMD5
    // one is enough. Update_End and the unlisted 9 find everything equal.
    const struct {
        int mode;
        bool crc, md5, both;
    } same[] = {
        {Update_CRC, false, true, false},       {Update_MD5, true, false, false}, {Update_CRCANDMD5, true, true, false},
        {Update_CRCORMD5, false, false, false}, {Update_End, true, true, true},   {9, true, true, true},
    };
    for (const auto& row : same) {
        EXPECT_EQ(BundleInfo::Equals(row.mode, one, otherCrc), row.crc) << row.mode;
        EXPECT_EQ(BundleInfo::Equals(row.mode, one, otherMd5), row.md5) << row.mode;
        EXPECT_EQ(BundleInfo::Equals(row.mode, one, another), row.both) << row.mode;
    }
}

TEST_F(FileListTest, TheTextStaysAsOtherProgramsKnowIt) {
    // The crc is the largest unsigned 32-bit number and the size is beyond a signed one. The text
    // must come back byte for byte, so the order of the fields and the lack of spaces count too.
    const std::string text = R"({"m_FileList":[{"bundleName":"a","crc":4294967295,"size":4000000000,"md5":"x",)"
                             R"("stream":true},{"bundleName":"b","crc":0,"size":0,"md5":"","stream":false}]})";
    const FileList list = FileList::FromJson(text).value();
    EXPECT_EQ(list.ToJson(), text);
    // Twice 4,000,000,000 no longer fits 32 bits, so the sum has to be made in 64.
    EXPECT_EQ(FileList::GetListSize({list.List()[0], list.List()[0]}), 8'000'000'000);

    EXPECT_TRUE(SaveFileList(list));
    EXPECT_EQ(engine::ReadFile(LocalFileListPath()), text);
    // Fifty characters end just after the first crc, which leaves JSON that is not closed. Loading
    // then gives no list at all rather than half of one.
    engine::ReplaceFile(LocalFileListPath(), text.substr(0, 50));
    EXPECT_FALSE(LoadLocalFileList());
}

TEST_F(FileListTest, AnEntryKeepsItsPlaceAndItsCopy) {
    FileList list({{.bundleName = "a", .crc = 1, .stream = true}, {.bundleName = "b"}, {.bundleName = "a", .crc = 2}});
    EXPECT_EQ(list.GetBundleInfo("a")->crc, 1u) << "the first of two";
    // A known name is overwritten where it stands, the first of the two here. The crc becomes 3,
    // but stream stays true although the added entry does not set it.
    list.AddBundleInfo({.bundleName = "a", .crc = 3});
    EXPECT_EQ(list.List()[0].crc, 3u);
    EXPECT_TRUE(list.List()[0].stream);
    EXPECT_EQ(list.GetBundleInfo(""), nullptr);
}

TEST_F(FileListTest, DownloadsWhatDiffersOrIsNotWhereTheListSays) {
    FileListUtils::s_updateMode = Update_CRC;
    // "lost" has no file in either folder, and "elsewhere" is listed as packaged while its file
    // lies among the downloads.
    const FileList local({{.bundleName = "same"},
                          {.bundleName = "packaged", .stream = true},
                          {.bundleName = "changed", .crc = 1},
                          {.bundleName = "lost"},
                          {.bundleName = "elsewhere", .stream = true}});
    for (const char* name : {"same", "changed", "elsewhere", "unlisted"})
        Download(name);
    Package("packaged");
    const FileList server({{.bundleName = "same"},
                           {.bundleName = "packaged"},
                           {.bundleName = "changed", .crc = 2},
                           {.bundleName = "lost"},
                           {.bundleName = "elsewhere"},
                           {.bundleName = "unlisted"},
                           {.bundleName = "new"}});
    // The result follows the order of the server's list. "same" and "packaged" drop out because
    // their crc agrees and the file is where the local list says.
    EXPECT_THAT(Names(FileList::GetDiff(local, server)),
                ElementsAre("changed", "lost", "elsewhere", "unlisted", "new"));
    // "changed" and "unlisted" drop out here: a downloaded file is enough, whatever its crc and
    // even without a local entry. "elsewhere" stays, since its local entry points to the other
    // folder.
    EXPECT_THAT(Names(FileList::GetMiniDiff(local, server)), ElementsAre("lost", "elsewhere", "new"));
}

TEST_F(FileListTest, TheInstallTakesWhatTheApplicationCarries) {
    for (const char* name : {"used.bundle", "config.zip", "jit_64_new/code.bundle"})
        Package(name);
    const FileList packaged({{.bundleName = "used.bundle"},
                             {.bundleName = "config.zip"},
                             {.bundleName = "jit_64_new/code.bundle"},
                             {.bundleName = "known.bundle"},
                             {.bundleName = "unknown.bundle"}});
    FileList local({{.bundleName = "known.bundle", .crc = 7, .stream = true}});
    bool isPartial = false;
    // The call also changes local: "known.bundle" has no file in either folder, so its stream flag
    // is taken back while its crc stays 7. Being known already, it is not among the merged
    // entries.
    const FileList::Entries merged = FileList::GetStreamingAssetsDiff(local, packaged, isPartial);
    EXPECT_TRUE(isPartial);
    EXPECT_THAT(Names(merged), ElementsAre("used.bundle", "config.zip", "jit_64_new/code.bundle", "unknown.bundle"));
    // Only "used.bundle" is marked as used from the application. The zip and the code package are
    // carried too, yet stay unmarked like the absent "unknown.bundle".
    EXPECT_TRUE(merged[0].stream);
    for (std::size_t i = 1; i < merged.size(); ++i)
        EXPECT_FALSE(merged[i].stream) << merged[i].bundleName;
    EXPECT_FALSE(local.GetBundleInfo("known.bundle")->stream);
    EXPECT_EQ(local.GetBundleInfo("known.bundle")->crc, 7u);
}

TEST_F(FileListTest, TellsWhatANewReleaseCosts) {
    constexpr std::uint32_t Megabyte = 1 << 20;
    const FileList before({{.bundleName = "changed", .size = 1}, {.bundleName = "gone", .size = Megabyte / 2}});
    const FileList now(
        {{.bundleName = "changed", .crc = 1, .size = 2 * Megabyte}, {.bundleName = "new", .size = Megabyte}});
    // New and changed packages make up the total, 1.00 + 2.00 = 3.00. The 0.50 of the deleted one
    // is reported but not added.
    EXPECT_EQ(FileListDifferenceData::Compare(now, before, false, Update_CRC).strInfo(),
              "本地打包较上次需要更新3.00MB （增加：1.00MB，改变：2.00MB，删除：0.50MB）");
    EXPECT_THAT(FileListDifferenceData::Compare(now, before, true, Update_CRC).deleteList, IsEmpty());
}

// The list comes from the web.
TEST_F(FileListTest, RefusesEntriesThatAreNotSafe) {
    const auto isTaken = [](const BundleInfo& info) { return PackageDownload("http://a", info, "tmp").has_value(); };
    EXPECT_TRUE(isTaken({.bundleName = "scenes/a.bundle"}));
    EXPECT_FALSE(isTaken({.bundleName = "../preferences.json"}));
    EXPECT_FALSE(isTaken({.bundleName = "/etc/passwd"}));
    // A package in this folder needs an md5 to be accepted; the next line differs only in having
    // one.
    EXPECT_FALSE(isTaken({.bundleName = "jit_64_new/code.bundle"})) << "code without a check sum";
    EXPECT_TRUE(isTaken({.bundleName = "jit_64_new/code.bundle", .md5 = "x"}));
    EXPECT_FALSE(PackageDownload("file:///etc", {.bundleName = "a.bundle"}, "tmp"));
    // The slash inside the name stays a separator, while %, # and ? become %25, %23 and %3F, so
    // they cannot be read as parts of the address.
    EXPECT_EQ(PackageAddress("http://a/b", "icons/50%#1?.bundle"), "http://a/b/DataAndroid/icons/50%25%231%3F.bundle");
}

}
