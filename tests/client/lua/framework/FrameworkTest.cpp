/*
 * Drives the framework's managers as components of one object: timers, socket messages, downloads,
 * pools, script updates and Lua packages. Time passes only when a test steps a frame, so work that
 * a manager leaves for later frames is waited for by stepping. Downloads also need
 * engine::Web::Update, and loops that wait for them give up when a Patience runs out. Results are
 * seen through messages caught by a Listener, files in the test's folders and the Lua calls
 * recorded.
 */
#include "client/lua/framework/ByteBuffer.h"
#include "client/lua/framework/GameManager.h"
#include "client/lua/framework/LuaResourceManager.h"
#include "client/lua/framework/NetworkManager.h"
#include "client/lua/framework/ObjectPoolManager.h"
#include "client/lua/framework/TimerManager.h"
#include "client/lua/host/AppConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "devserver/web/HttpServer.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"
#include "tests/support/Patience.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tests/support/resources/PackageWorld.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace Voltis;
using testing::ElementsAre;

namespace {

// The scene is cleared before the services end, so components are destroyed while the services are
// still there.
class FrameworkTest : public testing::Test {
protected:
    ~FrameworkTest() override {
        engine::ObjectWorld::ClearScene();
        engine::EndServices();
    }

    engine::LogCapture log;
    ScratchFolder m_folder;
    Ombrin::LuaCallRecorder lua;
    engine::Ref<engine::Object> m_place = engine::Object::Create("GameManager");
};

// Hears these messages.
struct Listener : Core::View {
    void OnMessage(const Core::Message& message) override { heard.push_back(message.Body.Text()); }
    std::vector<std::string> heard;
};

struct Ticker : ITimerBehaviour {
    void TimerUpdate() override { ++count; }
    int count = 0;
};

}

TEST_F(FrameworkTest, TimersTickTogetherUntilTheyAreStopped) {
    TimerManager& timers = *m_place->AddComponent<TimerManager>();
    Ticker ticker;
    const auto entry = std::make_shared<TimerInfo>(TimerInfo{"Ticker", ticker});
    timers.AddTimerEvent(entry);
    // Adding the same entry twice must not make it tick twice: 3 seconds give 3 ticks and not 6.
    timers.AddTimerEvent(entry);
    // Each second is four steps of 0.25, which is exact in binary, so no rounding shifts a tick
    // across the boundary.
    const auto ticksIn = [&](int seconds) {
        const int before = ticker.count;
        for (int i = 0; i < 4 * seconds; ++i)
            engine::Frame::Step(0.25);
        return ticker.count - before;
    };
    EXPECT_EQ(ticksIn(3), 3);
    timers.StopTimerEvent(entry);
    EXPECT_EQ(ticksIn(2), 0);
    timers.ResumeTimerEvent(entry);
    EXPECT_EQ(ticksIn(2), 2);
    timers.RemoveTimerEvent(entry);
    EXPECT_EQ(ticksIn(1), 0);
    // Stopping keeps the entry in the manager, removing does not, so this resume has no effect.
    timers.ResumeTimerEvent(entry);
    EXPECT_EQ(ticksIn(1), 0);
}

TEST_F(FrameworkTest, WritesTheBytesOfMessages) {
    ByteBuffer buffer;
    buffer.WriteShort(0x0102);
    buffer.WriteInt(-2);
    buffer.WriteFloat(1);
    buffer.WriteDouble(-2);
    buffer.WriteString("");
    buffer.WriteString("hi");
    buffer.WriteBuffer(ByteBuffer("b"));
    // Integers and lengths go low byte first, float and double high byte first. Strings carry a
    // two-byte length, buffers a four-byte one: 2 + 4 + 4 + 8 + 2 + 4 + 5 = 29. The size is given
    // because the text holds zero bytes.
    const std::string bytes("\2\1\xfe\xff\xff\xff\x3f\x80\0\0\xc0\0\0\0\0\0\0\0\0\0\2\0hi\1\0\0\0b", 29);
    EXPECT_EQ(buffer.ToBytes(), bytes);
    EXPECT_EQ(buffer.ReadShort(), 0x0102);
    EXPECT_EQ(buffer.ReadInt(), -2);
    EXPECT_EQ(buffer.ReadFloat(), 1);
    EXPECT_EQ(buffer.ReadDouble(), -2);
    EXPECT_EQ(buffer.ReadString(), "");
    EXPECT_EQ(buffer.ReadString(), "hi");
    EXPECT_EQ(buffer.ReadBuffer().ToBytes(), "b");
    EXPECT_THROW(buffer.ReadByte(), std::out_of_range);
}

TEST_F(FrameworkTest, HandsSocketMessagesOnInTheNextFrame) {
    Listener& listener = *m_place->AddComponent<Listener>();
    listener.RegisterMessage(listener, {Ombrin::NotiConst::DISPATCH_MESSAGE});
    m_place->AddComponent<NetworkManager>()->OnInit();
    // Events are queued and handed on by the next frame, also the one without a buffer.
    NetworkManager::AddEvent(7, std::make_shared<ByteBuffer>("a"));
    NetworkManager::AddEvent(8, nullptr);
    EXPECT_TRUE(listener.heard.empty());
    engine::Frame::Step(0.02);
    EXPECT_EQ(listener.heard.size(), 2u);
    m_place->DestroyNow();
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("Network.Start()", "Network.Unload()"));
}

TEST_F(FrameworkTest, DownloadsOneFileAfterTheOther) {
    ThreadManager& threads = *m_place->AddComponent<ThreadManager>();
    engine::ReplaceFile(m_folder / "server/a", "new");
    std::vector<std::string> reports;
    const ThreadManager::Callback report([&reports](const NotiData& data) {
        if (data.evName == Ombrin::NotiConst::UPDATE_DOWNLOAD)
            reports.push_back(data.evParam.Text());
    });
    // The file none does not exist. Its failure is reported as an empty text and must not keep a
    // from being fetched after it.
    for (const char* const name : {"none", "a"}) {
        const std::string address = "file://" + (m_folder / "server/") + name;
        threads.AddEvent({Ombrin::NotiConst::UPDATE_DOWNLOAD, {address, m_folder / "data/" + name}}, report);
    }
    int i = 0;
    for (Patience patience; reports.size() < 2 && patience.Lasts(); ++i) {
        engine::Frame::Step(0.02);
        // A file may be there some frames before its answer.
        if (i % 20 == 0)
            engine::Web::Update();
    }
    EXPECT_THAT(reports, ElementsAre("", m_folder / "data/a"));
    EXPECT_EQ(engine::ReadFile(m_folder / "data/a"), "new");
}

TEST_F(FrameworkTest, PoolsNeverGiveOneThingOutTwice) {
    ObjectPoolManager& pools = *m_place->AddComponent<ObjectPoolManager>();
    pools.CreatePool("lamps", 1, engine::Object::Create("lamp"));
    const auto lamp = pools.Get("lamps");
    ASSERT_TRUE(lamp && lamp->IsActiveInScene());
    EXPECT_FALSE(pools.Get("lamps"));
    // The second Release of the same lamp is ignored, or the pool of one would hand it out twice.
    pools.Release("lamps", lamp);
    pools.Release("lamps", lamp);
    EXPECT_FALSE(lamp->IsActive());
    EXPECT_EQ(pools.Get("lamps"), lamp);
    EXPECT_FALSE(pools.Get("lamps"));

    // The function runs at each Get, so number is 2 after it was given out twice. The last Get
    // finds nothing free and makes a new one, hence two active.
    ObjectPool<int> numbers([](int& number) { ++number; });
    const auto number = numbers.Get();
    numbers.Release(number);
    numbers.Release(number);
    EXPECT_EQ(numbers.countInactive(), 1);
    EXPECT_EQ(numbers.Get(), number);
    EXPECT_EQ(*number, 2);
    EXPECT_NE(numbers.Get(), number);
    EXPECT_EQ(numbers.countActive(), 2);
}

TEST_F(FrameworkTest, CopiesPackagedScriptsOutAndTouchesNothingElse) {
    const std::string packaged = Ombrin::ResourcePath::streamingBundlePath() + "/lua/";
    const std::string target = Ombrin::ResourcePath::persistentBundlePath();
    // After the copying, the old content of the lua folder is gone while models beside it stays.
    // The blank line and the path leading out of the folder leave no file behind.
    engine::ReplaceFile(packaged + "files.txt", "a/b.lua|x\n\n../c.lua|y\n");
    engine::ReplaceFile(packaged + "a/b.lua", "new");
    engine::ReplaceFile(target + "/lua/old.lua", "old");
    engine::ReplaceFile(target + "/models", "kept");
    m_place->AddComponent<GameManager>()->CheckExtractResource();
    for (int i = 0; i < 20; ++i)
        engine::Frame::Step(0.02);
    EXPECT_EQ(engine::ListAllFiles(target),
              (std::vector<std::string>{target + "/models", target + "/lua/files.txt", target + "/lua/a/b.lua"}));
}

TEST_F(FrameworkTest, UpdatesTheScriptsThatHaveChanged) {
    const std::string folder = Ombrin::ResourcePath::persistentBundlePath() + "/lua/";
    // Each file holds its own name, so same.lua matches its sum in the list and old.lua does not.
    for (const char* name : {"files.txt", "old.lua", "same.lua"})
        engine::ReplaceFile(folder + name, name);
    const std::string list = "old.lua|" + engine::Md5Of("new") + "\nsame.lua|" + engine::Md5Of("same.lua") +
                             "\n../outside|x\ndamaged.lua|" + engine::Md5Of("sound");
    std::vector<std::string> asked;
    // Captured by reference, so setting it to sound later mends the answer; until then its sum
    // differs from the list.
    std::string damaged = "new";
    const HttpServer server([&](const HttpRequest& request) {
        asked.push_back(request.path);
        return HttpAnswer{.body = request.path == "/files.txt" ? list : request.path == "/old.lua" ? "new" : damaged};
    });
    AppConst::UpdateMode = true;
    AppConst::WebUrl = server.Address() + "/";
    Listener& listener = *m_place->AddComponent<Listener>();
    listener.RegisterMessage(listener, {Ombrin::NotiConst::UPDATE_MESSAGE});
    GameManager& manager = *m_place->AddComponent<GameManager>();
    const auto update = [&] {
        listener.heard.clear();
        manager.CheckExtractResource();
        for (Patience patience; listener.heard.empty() && patience.Lasts();) {
            engine::Web::Update();
            engine::Frame::Step(0.02);
        }
        return listener.heard;
    };
    EXPECT_THAT(update(), ElementsAre("更新失败!>damaged.lua"));
    // same.lua is not asked for because its sum matches, nor is ../outside, which leads out of the
    // folder.
    EXPECT_THAT(asked, ElementsAre("/files.txt", "/old.lua", "/damaged.lua"));
    EXPECT_EQ(engine::ReadFile(folder + "old.lua"), "new");
    // The list is stored only when all files have arrived, so a failed update is tried again next
    // time.
    EXPECT_EQ(engine::ReadFile(folder + "files.txt"), "files.txt") << "not yet up to date";
    damaged = "sound";
    EXPECT_THAT(update(), ElementsAre("更新完成!!"));
    EXPECT_EQ(engine::ReadFile(folder + "files.txt"), list);

    manager.ResourceInitedEnd();
    EXPECT_TRUE(lua.Heard("Game.OnInitOK()"));
}

TEST(LuaResourceManager, OpensAPackageAfterThoseThatItNeeds) {
    PackageWorld world;
    world.WriteObject("lamp.bundle", {}, {"glass.bundle"});
    world.WriteObject("glass.bundle");
    world.WriteManifest();
    const std::string folder = Ombrin::ResourcePath::persistentBundlePath();
    engine::CopyFile(folder + "/DataAndroid", folder + "/StreamingAssets");
    Ombrin::LuaCallRecorder lua;
    const auto resources = engine::Object::Create("GameManager")->AddComponent<LuaResourceManager>();
    resources->Initialize();
    // "Lamp" opens lamp.bundle, and glass.bundle along with it. The asset missing is left out of
    // the list that the callback gets.
    resources->LoadPrefab("Lamp", {"main", "missing"}, lua.Function("loaded"));
    EXPECT_THAT(lua.TakeCalls(), ElementsAre("loaded({engine::ObjectTemplate \"main\"})"));
    EXPECT_TRUE(PackageWorld::IsOpen("glass.bundle"));
    // Destroying the manager's object closes both packages, also the one opened only as a
    // dependency.
    resources->GetObject().DestroyNow();
    EXPECT_FALSE(PackageWorld::IsOpen("lamp.bundle") || PackageWorld::IsOpen("glass.bundle"));
}
