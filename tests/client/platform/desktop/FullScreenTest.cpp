/*
 * Checks when a changed window size is stored as the player's own choice, by running the tool
 * through five frames of 0.6 seconds with a size for each.
 */
#include "client/platform/desktop/FullScreenTool.h"
#include "engine/base/Service.h"
#include "engine/files/Preferences.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/object/Object.h"

#include <gtest/gtest.h>

using namespace Ombrin;
using engine::Preferences;

namespace {

// Starts, changes the window's size while it gets its place and afterwards, and gives what is stored then.
std::int64_t StoredAfter(std::optional<int> stored) {
    Preferences::Delete("full_screen");
    if (stored)
        Preferences::SetInteger("full_screen", *stored);
    engine::Types::Add<FullScreenTool>();
    engine::Object::Create("Buttons")->AddComponent<FullScreenTool>();
    // The early changes fall into the time in which the window is being placed; the step from 1900
    // to 900 comes after it.
    for (const int width : {800, 1900, 1900, 900, 900}) {
        engine::Screen::SetSize(width, 600);
        engine::Frame::Step(0.6);
    }
    // Read before the services end, so that the value is taken while they still run.
    const std::int64_t kept = Preferences::Integer("full_screen");
    engine::EndServices();
    return kept;
}

}

TEST(FullScreenTest, AChangedSizeIsThePlayersChoice) {
    EXPECT_EQ(StoredAfter({}), 3) << "the first start";
    // The late change turns a stored 3 into 1, while a first start ends with 3.
    EXPECT_EQ(StoredAfter(3), 1);
    EXPECT_EQ(StoredAfter(1), 1);
}
