#include "engine/runtime/Runtime.h"

#include <csignal>

#include <gtest/gtest.h>

#include "engine/assets/ObjectTemplate.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/render/Camera.h"
#include "engine/web/Web.h"
#include "engine/window/Window.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/display/VirtualDisplay.h"

using namespace engine;

namespace {

std::vector<std::string> s_diary;

// Ends the run in its third frame.
class Ender : public Component {
public:
    int frames = 0;
    Ref<Asset> held = MakeAsset<ObjectTemplate>();

    void EachFrame() override {
        if (++frames == 3)
            Runtime::Quit();
    }
    void Quitting() override { s_diary.push_back("quitting"); }
    void Destroyed() override { s_diary.push_back(held ? "destroyed with its asset" : "destroyed too late"); }
};

}

TEST(Runtime, RunsUntilSomebodyQuits) {
    s_diary.clear();
    for (int run = 0; run < 2; ++run) {
        Runtime runtime([] { Types::Add<Ender>(); });
        EXPECT_TRUE(Types::Find("(anonymous namespace).Ender"));
        EXPECT_TRUE(Types::Find("engine.BoxCollider"));
        const Ref<Object> object = Object::Create("ender");
        object->AddComponent<Ender>();
        object->Persist();
        runtime.Run();
        EXPECT_EQ(object->GetComponent<Ender>()->frames, 3);
        EXPECT_TRUE(runtime.End());
        EXPECT_FALSE(object);
        EXPECT_EQ(std::exchange(s_diary, {}), (std::vector<std::string>{"quitting", "destroyed with its asset"}));
    }
}

TEST(Runtime, TheSystemMayEndIt) {
    Runtime runtime;
    struct Killer : Component {
        void EachFrame() override { std::raise(SIGTERM); }
    };
    Object::Create("killer")->AddComponent<Killer>();
    runtime.Run();
    EXPECT_EQ(Clock::Frame(), 1);
}

TEST(Runtime, TakesAPictureWithoutADisplay) {
    const ScratchFolder folder;
    for (const std::string& file : {folder / "seen.png", folder.Path()}) {
        LogCapture log;
        Runtime runtime;
        runtime.TakePicture(file, 0.05);
        const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
        camera->clearMode = ClearMode::Colour;
        camera->clearColour = {0, 1, 0, 1};
        runtime.Run();
        const auto picture = DecodePicture(ReadFile(file).value_or(""));
        EXPECT_EQ(runtime.End(), picture.has_value());
        if (picture)
            EXPECT_EQ(picture->At(640, 360), (Colour8{0, 255, 0, 255}));
        else
            EXPECT_TRUE(log.Contains("cannot be written"));
    }
}

TEST(Runtime, EndsWhenThePlayerClosesTheWindow) {
    VirtualDisplay display;
    ASSERT_TRUE(display.IsThere());
    struct Closer : Component {
        VirtualDisplay* display = nullptr;
        void Started() override { display->CloseWindow(); }
    };
    Runtime runtime;
    ASSERT_TRUE(runtime.OpenWindow({.width = 320, .height = 200}));
    EXPECT_EQ(Screen::Width(), 320);
    const Ref<Object> object = Object::Create("closer");
    object->SetActive(false);
    object->AddComponent<Closer>()->display = &display;
    object->SetActive(true);
    runtime.Run();
    EXPECT_TRUE(runtime.End());
}

TEST(Runtime, OpensNoWindowWhereThereIsNoDisplay) {
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    const LogCapture log;
    Runtime runtime;
    EXPECT_FALSE(runtime.OpenWindow({}));
    EXPECT_TRUE(log.Contains("No display"));
}

TEST(Runtime, TellsWhatIsLeftOver) {
    LogCapture log;
    Runtime runtime;
    const TemplateObject kept = ObjectContent::Read(*Json::Parse(R"({"children":[{}]})"), {});
    EXPECT_FALSE(runtime.End());
    EXPECT_TRUE(log.Contains("2 objects"));
}

TEST(Runtime, WebResultsArriveInTheFrame) {
    const ScratchFolder folder;
    ASSERT_TRUE(ReplaceFile(folder / "list", "one"));
    Runtime runtime;
    std::string body;
    WebRequest request;
    request.address = "file://" + folder / "list";
    const WebCall call = Web::Start(request, [&](const WebResult& result) { body = result.body; });
    call.Wait();
    EXPECT_EQ(body, "");
    const auto start = std::chrono::steady_clock::now();
    while (body.empty() && std::chrono::steady_clock::now() - start < std::chrono::seconds(10))
        Frame::Step(0.01);
    EXPECT_EQ(body, "one");
}
