/*
 * Enters the packed sample world, runs 600 frames of 1/60 s, which is ten seconds, and then checks
 * that its scene is current, that its objects have moved and that it ends well.
 */
#include "client/sample/Sample.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/scenes/Scenes.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/sample/SampleWorld.h"

using namespace engine;

// From the sources in content/ to a world that moves, and to its end.
TEST(Sample, TheWorldIsPackedLoadedMovedAndTakenDown) {
    // Stands before the world, so it also hears what packing and loading report.
    LogCapture log;
    SampleWorld world(SourceFolder() + "/content");
    ASSERT_TRUE(world.IsPacked());
    world.Enter();
    for (int frame = 0; frame < 600; ++frame)
        Frame::Step(1.0 / 60);

    EXPECT_EQ(Scenes::Current(), "sample");
    EXPECT_TRUE(Object::Find("GameManager"));
    EXPECT_GT(Object::Find("Ferry")->GetTransform().Position().x, -10);
    EXPECT_GT(Object::Find("Lotus")->GetTransform().Position().x, -2.2f);
    EXPECT_NE(Object::Find("Blade")->GetTransform().LocalPosition().y, 0);
    EXPECT_TRUE(world.End());
    // Read after the end, so warnings from taking the world down count too.
    for (const LogLevel level : {LogLevel::Warning, LogLevel::Error})
        EXPECT_EQ(log.Lines(level), std::vector<std::string>());
}
