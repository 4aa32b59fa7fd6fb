/*
 * Checks what the client keeps on disk or in preferences: settings, chat logs, copied folders,
 * checksums, unpacked archives, encrypted texts and XML records. The tests work in a scratch
 * folder whose "data" part is the client's own. Role id and chat limit come from small fake
 * services, and a test that needs them installs them first. Several checks prove that a refused or
 * failed operation leaves the earlier content as it was.
 */
#include <gmock/gmock.h>

#include "client/core/neighbours/ConfigServices.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/core/storage/CompressUtility.h"
#include "client/core/storage/DES.h"
#include "client/core/storage/FileRWHelp.h"
#include "client/core/storage/FileUtils.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Preferences.h"
#include "engine/files/Zip.h"
#include "engine/object/Object.h"
#include "tests/support/ScratchFolder.h"

using namespace Ombrin;

namespace {

struct Role : EntityServices {
    // The negative id shows that the sign is kept in keys and folder names.
    std::optional<UserFacts> User() override { return UserFacts{.roleId = -7}; }
};
struct ThreeLines : ConfigServices {
    int PrivateChatLines() override { return 3; }
};

struct Note {
    std::string text;
    std::vector<int> pages;
    engine::Ref<engine::Object> desk;

    // The names given here become the XML tags in the last test.
    static void Fields(engine::FieldList& fields) {
        fields.Add("text", &Note::text);
        fields.Add("pages", &Note::pages);
        fields.Add("desk", &Note::desk);
    }
};

class StoredValuesTest : public testing::Test {
protected:
    // The destructor's body runs before the members are destroyed, so the services end while
    // m_folder still exists.
    ~StoredValuesTest() override { engine::EndServices(); }

    ScratchFolder m_folder;
};

}

TEST_F(StoredValuesTest, PreferencesKeepTheirKindUnderTheComposedKey) {
    using Prefs = PlayerPrefsManager;
    Prefs::SaveLocalDatabase("USER", "Ann");
    // An empty text is not stored, so the first value stays.
    Prefs::SaveLocalDatabase("USER", "");
    Prefs::SaveLocalDatabase("scale", 0.5f);
    Prefs::SaveLocalDatabase("count", 2);
    // The last argument ties the key to the role. No user is installed yet, so the key gets no
    // suffix and the plain read below finds the value.
    Prefs::SaveLocalDatabase("seen", true, true);
    EXPECT_EQ(Prefs::ReadLocalDatabase("USER", "nobody"), "Ann");
    EXPECT_EQ(Prefs::ReadLocalDatabase("scale", 1.0f), 0.5f);
    EXPECT_EQ(Prefs::ReadLocalDatabase("count", 0), 2);
    // A stored 2 does not read as true, and the default is not used either, because the key
    // exists.
    EXPECT_FALSE(Prefs::ReadLocalDatabase("count", true));
    EXPECT_TRUE(Prefs::ReadLocalDatabase("seen", false));
    // HasKey takes the complete key and does not add the prefix itself.
    EXPECT_FALSE(Prefs::HasKey("USER"));
    EXPECT_TRUE(Prefs::HasKey("Qf.Xj.USER"));

    EntityServices::Install(std::make_unique<Role>());
    EXPECT_EQ(Prefs::GetKey("seen", true), "Qf.Xj.seen_-7");
    // With a role the key ends in "_-7", under which nothing was saved, so the default comes back.
    EXPECT_FALSE(Prefs::ReadLocalDatabase("seen", false, true));

    Prefs::SaveLocalDatabaseList("ids", {3, -1, 20});
    // Like an empty text, an empty list does not overwrite what is stored.
    Prefs::SaveLocalDatabaseList("ids", {});
    EXPECT_EQ(engine::Preferences::Text("Qf.Xj.ids"), "3,-1,20");
    EXPECT_EQ(PlayerPrefsUtils::GetInts("Qf.Xj.ids"), (std::vector<std::int32_t>{3, -1, 20}));

    const engine::LogCapture log;
    EXPECT_EQ(Prefs::GetKey(""), "");
    EXPECT_TRUE(log.Contains("local data key is null"));
}

TEST_F(StoredValuesTest, AChatLogKeepsTheNewestLinesAndStaysInItsFolder) {
    // The log's folder is named after the role, so without a user nothing is saved.
    FileRWHelp::SaveChat("12", "lost");
    EXPECT_EQ(FileRWHelp::ReadChat("12"), "");

    EntityServices::Install(std::make_unique<Role>());
    ConfigServices::Install(std::make_unique<ThreeLines>());
    FileRWHelp::SaveChat("12", "a\nb");
    FileRWHelp::SaveChat("12", "c\nd");
    // The two saves make four lines; the limit of three drops the oldest, "a".
    EXPECT_EQ(engine::ReadFile(m_folder / "data/chatlog/ChatInfo/-7/12.txt"), "b\nc\nd");
    // The limit also holds within a single save: of five lines the last three stay.
    FileRWHelp::SaveChat("12", "1\n2\n3\n4\n5");
    EXPECT_EQ(FileRWHelp::ReadChat("12"), "3\n4\n5");
    FileRWHelp::ClearChatInfo("12");
    EXPECT_EQ(FileRWHelp::ReadChat("12"), "");
    FileRWHelp::DeleteFile("12");
    EXPECT_TRUE(FileUtils::GetAllFileList(m_folder / "data").empty());

    // Whoever wrote the lines before.
    FileRWHelp::WriteFile(m_folder / "data/chatlog/ChatInfo/-7/13.txt", "a\r\nb\r\n");
    // The file written above has Windows line ends and a final one. Both are evened out, so no
    // empty line stands before the new text.
    FileRWHelp::SaveChat("13", "c");
    EXPECT_EQ(FileRWHelp::ReadChat("13"), "a\nb\nc");

    // Taken literally, the name would climb from the role's folder to data/stolen.txt; no such
    // file may appear.
    FileRWHelp::SaveChat("../../../stolen", "x");
    EXPECT_FALSE(engine::FileExists(m_folder / "data/stolen.txt"));
}

TEST_F(StoredValuesTest, FoldersAreCopiedWithoutWhatOnlyEditorsNeedAndDeletedOnlyInTheClientsOwn) {
    // Names are compared whole: the .git folder and the .meta file are left out, but .gitignore is
    // copied.
    for (const char* name : {"from/a.txt", "from/a.txt.meta", "from/.git/config", "from/.gitignore", "from/deep/b.txt"})
        FileUtils::WriteFileSafely(m_folder / name, name);
    EXPECT_TRUE(FileUtils::CopyDirectory(m_folder / "from/", m_folder / "data/to"));
    EXPECT_THAT(FileUtils::GetAllFileList(m_folder / "data/to"),
                testing::UnorderedElementsAre(m_folder / "data/to/a.txt", m_folder / "data/to/.gitignore",
                                              m_folder / "data/to/deep/b.txt"));

    const engine::LogCapture log;
    // This folder lies outside "data", so the deletion is refused and logged.
    EXPECT_FALSE(FileUtils::DeleteDirectory(m_folder / "from"));
    EXPECT_TRUE(log.Contains("该目录无法删除 ： "));
    EXPECT_TRUE(engine::FileExists(m_folder / "from/a.txt"));
    // Clearing empties the folder but keeps the folder itself, as the next checks show.
    EXPECT_TRUE(FileUtils::ClearDirectory(m_folder / "data/to"));
    EXPECT_TRUE(engine::FolderExists(m_folder / "data/to"));
    EXPECT_TRUE(FileUtils::GetAllFileList(m_folder / "data/to").empty());
}

TEST_F(StoredValuesTest, PathsComeApart) {
    EXPECT_EQ(FileUtils::GetFileDir("a\\b\\c.txt"), "a/b/");
    // A text without any slash is taken as a folder and just gets one at its end.
    EXPECT_EQ(FileUtils::GetFileDir("c.txt"), "c.txt/");
    EXPECT_EQ(FileUtils::GetFileDir(""), "");
    // The name ends at its first dot, so both suffixes go.
    EXPECT_EQ(FileUtils::GetFileName("dir/x.tar.gz"), "x");
    EXPECT_EQ(FileUtils::GetFileNameWithSuffix("dir/"), "");
    EXPECT_EQ(FileUtils::GetLowerFileNameWithSuffix("Dir\\X.TXT"), "x.txt");
    EXPECT_EQ(FileUtils::GetLowerFileName("Dir\\X.TXT"), "x");
}

TEST_F(StoredValuesTest, CheckSumsAreUpperCaseWithoutLeadingZeros) {
    FileUtils::WriteFileSafely(m_folder / "nine", "123456789");
    // Its sum begins with a zero digit.
    FileUtils::WriteFileSafely(m_folder / "short", "lamp51");
    FileUtils::WriteFileSafely(m_folder / "empty", "");
    // This is the standard check value of CRC-32 for the digits 1 to 9.
    EXPECT_EQ(FileCRC32::GetStrCrc(m_folder / "nine"), "CBF43926");
    // Seven digits: the sum is 04F4B57D, written without its zero.
    EXPECT_EQ(FileCRC32::GetStrCrc(m_folder / "short"), "4F4B57D");
    // An empty file gives the same empty text as a missing one, so callers can't tell them apart.
    EXPECT_EQ(FileCRC32::GetStrCrc(m_folder / "empty"), "");
    EXPECT_EQ(FileCRC32::GetStrCrc(m_folder / "missing"), "");
}

TEST_F(StoredValuesTest, TheFirstEntryOfAnArchiveReplacesTheTarget) {
    FileUtils::WriteFileSafely(m_folder / "a.zip", *engine::MakeZip({{"x", "new"}, {"y", "other"}}));
    FileUtils::WriteFileSafely(m_folder / "none.zip", *engine::MakeZip({{"x", ""}}));
    // The old content is longer than the new, so any rest left behind would show up in the
    // comparison.
    FileUtils::WriteFileSafely(m_folder / "target", "much longer old content");
    EXPECT_TRUE(CompressUtility::DecompressFile(m_folder / "a.zip", m_folder / "target"));
    EXPECT_EQ(engine::ReadFile(m_folder / "target"), "new");
    // A first entry without content counts as failure, and the target keeps what it had.
    EXPECT_FALSE(CompressUtility::DecompressFile(m_folder / "none.zip", m_folder / "target"));
    EXPECT_FALSE(CompressUtility::DecompressFile(m_folder / "missing.zip", m_folder / "target"));
    EXPECT_EQ(engine::ReadFile(m_folder / "target"), "new");
}

TEST_F(StoredValuesTest, StoredTextsAreReadBackAndForeignOnesLeftAlone) {
    DES::SetKey("0123456789");
    // The 8 bytes of the word fill one block and padding adds another: 16 bytes, which Base64
    // writes as 24 characters.
    EXPECT_EQ(DES::EncryptDES("password").size(), 24u);
    for (const char* text : {"", "a", "password", "密码"})
        EXPECT_EQ(DES::DecryptDES(DES::EncryptDES(text)), text);
    // The space is no Base64 character, so the text comes back unchanged.
    EXPECT_EQ(DES::DecryptDES("plain text"), "plain text");
    // This is valid Base64 but stands for three bytes, less than one block, so it too is returned
    // as it was.
    EXPECT_EQ(DES::DecryptDES("YWJj"), "YWJj");

    std::string bytes = "print('hello')";
    DES::EncryptBytes(bytes);
    // Bytes are combined with the key by exclusive or. Position 7 meets the key's '7' and position
    // 8 its '0' again, so the first eight characters of the key repeat.
    EXPECT_EQ(bytes.substr(7, 2), (std::string{'h' ^ '7', 'e' ^ '0'}));
    DES::DecryptBytes(bytes);
    EXPECT_EQ(bytes, "print('hello')");
}

TEST_F(StoredValuesTest, ARecordBecomesAnXmlDocument) {
    EXPECT_TRUE(
        FileUtils::WriteXmlToFile(Note{"a < b & c", {1, 2}, engine::Object::Create("desk")}, m_folder / "note.xml"));
    // Markup characters are escaped, list entries become item elements, and an object is written
    // as its quoted name.
    EXPECT_EQ(engine::ReadFile(m_folder / "note.xml"), "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
                                                       "<Note>\n"
                                                       "  <text>a &lt; b &amp; c</text>\n"
                                                       "  <pages>\n"
                                                       "    <item>1</item>\n"
                                                       "    <item>2</item>\n"
                                                       "  </pages>\n"
                                                       "  <desk>\"desk\"</desk>\n"
                                                       "</Note>\n");
}
