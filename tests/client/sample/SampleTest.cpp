#include "client/sample/Sample.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/runtime/Runtime.h"
#include "engine/scenes/Scenes.h"
#include "tests/support/ScratchFolder.h"
#include "tools/packer/Packer.h"

using namespace engine;

// From the sources in content/ to a world that moves, and to its end.
TEST(Sample, TheWorldIsPackedLoadedMovedAndTakenDown) {
    const ScratchFolder folder;
    LogCapture log;
    ASSERT_TRUE(Packer(OMBRIN_SOURCE_FOLDER "/content").Pack(Folders::Packaged() + "/DataAndroid", Folders::BuiltIn()));
    Runtime runtime(Ombrin::Sample::AddSampleTypes);
    Layers::SetNames({{"Water", 4}, {"Terrain", 13}, {"Building", 14}, {"Object", 16}});
    Object::Create("GameManager")->AddComponent<Ombrin::Sample::Journey>()->scene = "sample";
    for (int frame = 0; frame < 600; ++frame)
        Frame::Step(1.0 / 60);

    EXPECT_EQ(Scenes::Current(), "sample");
    EXPECT_TRUE(Object::Find("GameManager"));
    EXPECT_GT(Object::Find("Ferry")->GetTransform().Position().x, -10);
    EXPECT_GT(Object::Find("Lotus")->GetTransform().Position().x, -2.2f);
    EXPECT_NE(Object::Find("Blade")->GetTransform().LocalPosition().y, 0);
    EXPECT_GT(Object::FindComponent<Ombrin::Sample::Counter>()->count, 2);
    // The first ball lies on the terrace, which is solid as its model says.
    EXPECT_NEAR(Object::Find("Ball(Clone)")->GetTransform().Position().y, 0.75f, 0.1f);
    EXPECT_TRUE(runtime.End());
    for (const LogLevel level : {LogLevel::Warning, LogLevel::Error})
        EXPECT_EQ(log.Lines(level), std::vector<std::string>());
}
