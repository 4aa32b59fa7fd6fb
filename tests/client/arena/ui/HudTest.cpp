/*
 * Checks two calculations of the HUD by tables, without an arena or a canvas.
 */
#include "client/arena/ui/UIHUD.h"

#include <gtest/gtest.h>

using Vortak_UI::UIHUD;
using engine::Vector2;

TEST(ArenaHud, WritesTheTimeThatIsLeft) {
    const std::pair<float, const char*> times[] = {
        {65.5f, "Time Left: 1:05"}, {9.9f, "Time Left: 0:09"}, {600, "Time Left: 10:00"}, {0, "Time Left: 0:00"}};
    for (const auto& [seconds, text] : times)
        EXPECT_EQ(UIHUD::TimeText(seconds), text);
}

TEST(ArenaHud, PointsAtWhatIsOutOfSight) {
    const Vector2 screen{200, 100};
    // The screen reaches from -100 to 100 and from -50 to 50. Towards (200, 200) the upper edge
    // comes first, after 50 / 200 of the way, hence (50, 50). A box in sight gives nothing.
    const std::pair<Vector2, std::optional<Vector2>> boxes[] = {
        {{90, 40}, {}}, {{200, 0}, Vector2(100, 0)}, {{0, -80}, Vector2(0, -50)}, {{-200, 50}, Vector2(-100, 25)},
        {{200, 200}, Vector2(50, 50)}};
    for (const auto& [box, edge] : boxes)
        EXPECT_EQ(UIHUD::LeavesAt({0, 0}, box, screen), edge) << box.x << " " << box.y;
    // From somewhere else than the middle.
    EXPECT_EQ(UIHUD::LeavesAt({50, 0}, {150, 50}, screen), Vector2(100, 25));
}
