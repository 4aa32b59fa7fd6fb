/*
 * Runs the Lua host on packages and plain scripts that the tests write into a scratch folder, and
 * judges it by what the scripts note and what is logged. Files have to be placed first, because
 * Start brings the manager up and loads Beats at once. Beats defines callable tables that append
 * to a global list, so the order of calls within a frame becomes a text, which Notes hands over
 * and empties. The last tests call helper functions directly and need no scripts.
 */
#include "client/core/framework/ManagerName.h"
#include "client/core/storage/DES.h"
#include "client/lua/host/AppConst.h"
#include "client/lua/host/LuaManager.h"
#include "client/lua/host/Util.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/ScratchFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Ombrin;
using testing::ElementsAre;
using Voltis::LuaManager;

namespace {

// Each beat notes its name and the number of arguments it got, not counting the table itself: a
// call with two arguments gives update2.
constexpr const char* Beats = R"(
    notes = {}
    function Note(text) notes[#notes + 1] = tostring(text) end
    function Notes() return table.concat(notes, ' ') end
    local function Beat(name)
        return setmetatable({}, {__call = function(_, ...) Note(name .. select('#', ...)) end})
    end
    UpdateBeat, LateUpdateBeat, FixedUpdateBeat = Beat 'update', Beat 'late', Beat 'fixed'
)";

class HostTest : public testing::Test {
protected:
    // The members already exist here, so the runtime is up before an object is made. The key has
    // to be set before Package encrypts anything.
    HostTest() {
        DES::SetKey("8 letters and more");
        engine::Object::Create("GameManager");
    }

    static std::string Package(const std::string& name, std::vector<engine::PackageContent> scripts) {
        // The list came by value, so encrypting in place leaves the caller's scripts alone.
        for (engine::PackageContent& script : scripts)
            DES::EncryptBytes(script.bytes);
        return engine::MakePackage(name, scripts);
    }
    // Puts the package into the scripts' folder.
    static void Place(const std::string& name, std::vector<engine::PackageContent> scripts) {
        engine::ReplaceFile(ResourcePath::persistentLuaPath() + "/" + name + ".bundle",
                            Package(name, std::move(scripts)));
    }
    static void PlaceList(const std::string& lines) {
        engine::ReplaceFile(ResourcePath::persistentLuaPath() + "/ab_files.txt", lines);
    }
    static void Start() {
        engine::Service<Voltis::Core::Facade>::Get().AddManager<LuaManager>(Voltis::ManagerName::Lua);
        LuaManager::Instance()->InitStart();
        // The start of the client may pause here.
        engine::Frame::Step(0.02);
        // Without packages there is no Beats, and Start still has to return. The frame above ran
        // before the beats existed, so it leaves no notes.
        engine::Guarded("the first script", [] { LuaManager::Instance()->RequireFile("Beats"); });
    }
    // What the scripts noted since the last time.
    static std::string Notes() {
        // Fetched before the list is replaced, so that no note is lost or seen twice.
        const auto notes = Voltis::Util::Invoke<std::string>("_G", "Notes");
        LuaManager::Instance()->LoadLuaContent("notes = {}", "=test");
        return notes;
    }

    // Members are built in this order, so the log listens before the runtime starts, and the
    // runtime is gone before the folder.
    engine::LogCapture log;
    ScratchFolder m_folder;
    engine::Runtime m_runtime;
};

}

TEST_F(HostTest, FindsScriptsInTheListedPackages) {
    Place("root", {{"Beats.lua.bytes", Beats}, {"Main.lua.bytes", "Note('main')"}});
    // The path a/B/c leads to script c in package a_b: its folders are joined by an underscore and
    // put in lower case.
    Place("logic", {{"Game.lua.bytes", "Note('game') require 'a/B/c' dofile 'Main.lua'"}});
    Place("a_b", {{"c.lua.bytes", "Note('c')"}});
    Place("unlisted", {{"x.lua.bytes", "Note('x')"}});
    // A carriage return is part of the name, and there is nothing outside the folder.
    PlaceList("root\nLogic\nA_B\n\nunlisted\r\n../root\n");
    Start();
    LuaManager::Instance()->RequireFile("Logic/Game");
    EXPECT_EQ(Notes(), "game c main");
    // The package is on the disk, but the carriage return makes its line name another one.
    EXPECT_THROW(LuaManager::Instance()->RequireFile("unlisted/x"), LuaError);
}

TEST_F(HostTest, FindsScriptsInTheirFolderWhileTheyAreWritten) {
    // Has to come before Start, which already loads Beats from the plain file.
    Voltis::AppConst::LuaBundleMode = false;
    const std::string folder = ResourcePath::persistentLuaPath();
    engine::ReplaceFile(folder + "/Beats.lua", Beats);
    engine::ReplaceFile(folder + "/Main.lua", "function Main() Note(require 'Logic/Game') end");
    engine::ReplaceFile(folder + "/Logic/Game.lua", "return 'game'");
    // The file does exist, so the error below is about the path and not about a missing script.
    engine::ReplaceFile(folder + "/../outside.lua", "return 'outside'");
    Start();
    LuaManager& scripts = *LuaManager::Instance();
    scripts.StartMain();
    EXPECT_EQ(Notes(), "game");
    EXPECT_THROW(scripts.RequireFile("../outside"), LuaError);
    scripts.OpenLuaSocket();
    scripts.LoadLuaContent("Note(require 'mime.core'.b64 'abc')", "=test");
    EXPECT_EQ(Notes(), "YWJj") << "what debugging tools need";
}

TEST_F(HostTest, PrefersBuiltInPackages) {
    const std::string folder = m_folder / "resources/DataAndroid/lua/";
    // Neither the ending, the capital and the carriage returns nor a package that does not exist
    // may keep Beats from loading.
    engine::ReplaceFile(folder + "ab_files.txt", "Root.bundle\r\nmissing\r\n");
    engine::ReplaceFile(folder + "root.bundle.bytes", Package("root", {{"Beats.lua.bytes", Beats}}));
    // If this one were loaded, Note would never be defined and the test would fail.
    Place("root", {{"Beats.lua.bytes", "error 'the wrong one'"}});
    PlaceList("root");
    engine::ReplaceFile(m_folder / "resources/fix_lua.bytes", "Note('corrected')");
    Start();
    LuaManager::Instance()->LoadFixLua();
    EXPECT_EQ(Notes(), "corrected");
}

TEST_F(HostTest, BeatsWithTheFrames) {
    Place("root", {{"Beats.lua.bytes", Beats}});
    PlaceList("root");
    Start();
    // A second start must not hook the beats again, or the frame below would be noted twice.
    LuaManager::Instance()->InitStart();
    engine::Frame::Step(0.02);
    EXPECT_EQ(Notes(), "fixed1 update2 late0");

    LuaManager::Instance()->LoadLuaContent(R"(
        coroutine.start(function() coroutine.step() Note('resumed') error 'in a coroutine' end)
        getmetatable(UpdateBeat).__call = function() local nothing = nil; nothing.field = 1 end
    )",
                                           "=broken");
    for (int i = 0; i < 2; ++i)
        engine::Frame::Step(0.02);
    // The coroutine resumes between fixed and late. UpdateBeat fails in both frames without a
    // note, yet late still follows.
    EXPECT_EQ(Notes(), "fixed1 resumed late0 fixed1 late0");
    EXPECT_TRUE(log.Contains("broken:3: attempt to index local 'nothing' (a nil value)\nstack traceback:"));
    EXPECT_TRUE(log.Contains("broken:2: in a coroutine\nstack traceback:"));
}

TEST_F(HostTest, GoesOnWithoutAnyScripts) {
    Start();
    engine::Frame::Step(0.02);
    engine::Frame::Step(0.02);
    EXPECT_TRUE(log.Contains("root.bundle - Exists = False"));
    EXPECT_TRUE(log.Contains("Lua table UpdateBeat not exists"));
    // Three frames have passed, counting the one in Start. One error for each of the three beats
    // in each frame would already make nine.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 3u);
    LuaManager::Instance()->LoadFixLua();
}

TEST_F(HostTest, RunsByteCodeFromPackagesOnly) {
    Place("root", {{"Beats.lua.bytes", Beats}});
    PlaceList("root");
    Start();
    LuaManager& scripts = *LuaManager::Instance();
    const std::string code = "\x1bLJ\x02";
    EXPECT_THROW(scripts.LoadLuaContent(code, "=test"), LuaError);
    // Pasted between quotes into Lua source, this text would end the literal and call error. The
    // global has to hold it unchanged.
    scripts.OpenZbsDebugger("'..error()..'");
    scripts.LoadLuaContent("Note(DebugServerIp)", "=test");
    EXPECT_EQ(Notes(), "'..error()..'");
}

TEST_F(HostTest, StaysClosed) {
    Place("root", {{"Beats.lua.bytes", Beats}});
    PlaceList("root");
    Start();
    engine::Frame::Step(0.02);
    EXPECT_EQ(LuaManager::Instance()->Invoke<std::string>("_G.Notes"), "fixed1 update2 late0");
    EXPECT_EQ(LuaManager::Instance()->Invoke<std::string>("Notes"), "fixed1 update2 late0");
    LuaManager::Instance()->Close();
    engine::Frame::Step(0.02);
    // A closed manager gives the empty default. Nothing below may open it again, since the missing
    // Logic/Game and the call of error would then throw.
    EXPECT_EQ(LuaManager::Instance()->Invoke<std::string>("_G.Notes"), "");
    LuaManager::Instance()->InitStart();
    LuaManager::Instance()->RequireFile("Logic/Game");
    LuaManager::Instance()->LoadLuaContent("error 'runs'", "=test");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0u);
}

TEST_F(HostTest, UtilitiesOfTheScripts) {
    namespace Util = Voltis::Util;
    EXPECT_EQ(Util::Uid("role_12_345"), "345");
    EXPECT_EQ(Util::Uid("role"), "role");
    // Two decimals are kept. 0.125 is exact in binary, and its 12.5 hundredths become 12, not 13.
    EXPECT_EQ(Util::Float(0.125), 0.12f);
    EXPECT_EQ(Util::Float("-2.5"), -2.5f);
    // This is 2^53 + 1, which no double can hold, so the text must not pass through one.
    EXPECT_EQ(Util::Long("9007199254740993"), 9007199254740993);
    EXPECT_EQ(Util::Int(12.9), 12);
    EXPECT_EQ(Util::md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_THROW(Util::md5file(m_folder / "none"), std::runtime_error);
    for (const auto& [name, isRight] : {std::pair("Ann_7", true), {"", false}, {"Ann 7", false}, {"Änn", false}})
        EXPECT_EQ(Util::CheckAcountRight(name), isRight) << name;
    EXPECT_TRUE(Util::PBDataPath().ends_with("/DataAndroid/config_dat/"));
}

TEST_F(HostTest, UtilitiesFindAndReplaceComponents) {
    namespace Util = Voltis::Util;
    struct Lamp : engine::Component {};
    const auto house = engine::Object::Create("house");
    const auto room = engine::Object::Create("room", &house->GetTransform());
    const auto first = room->AddComponent<Lamp>();
    EXPECT_EQ(Util::Get<Lamp>(&house->GetTransform(), "room"), first);
    EXPECT_FALSE(Util::Get<Lamp>(&house->GetTransform(), "cellar"));
    room->AddComponent<Lamp>();
    // Room has two lamps by now, and Add has to replace both with a new one. The frame that
    // follows gives a delayed removal time to happen.
    const auto only = Util::Add<Lamp>(room.Get());
    engine::Frame::Step(0.02);
    EXPECT_THAT(Util::GetComponents<Lamp>(&house->GetTransform(), "room"), ElementsAre(only));
    EXPECT_FALSE(Util::Add<Lamp>(nullptr));
}
