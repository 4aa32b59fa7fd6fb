/*
 * Works through the rules of movement with plain numbers and no entity or world around them:
 * cutting a step, catching up, flying, arcs, steps in the ground and limits of height. PrintTo and
 * IsPiece let a cut step be compared as a list, with a readable text on failure.
 */
#include "client/entities/modules/MoveRules.h"

namespace Ombrin::MoveRules {

using testing::ElementsAre;
using testing::FloatNear;

void PrintTo(const Piece& piece, std::ostream* out) {
    *out << piece.length << (piece.isReported ? ", then a report" : "");
}

// The lengths come from subtracting floats, so they are compared with a small tolerance.
MATCHER_P2(IsPiece, length, isReported, "") {
    return std::abs(arg.length - length) < 1e-4f && arg.isReported == isReported;
}

TEST(MoveRules, LongStepsAreCutSoThatTheServerSeesNoJump) {
    EXPECT_THAT(CutStep(0.5f, 2.19f), ElementsAre(IsPiece(0.5f, false)));
    // The second argument is what may still be gone before the next report: 1.19 fills it, a full
    // 2.19 follows, and the last 1.62 of the 5 goes without a report.
    EXPECT_THAT(CutStep(5, 2.19f - 1), ElementsAre(IsPiece(1.19f, true), IsPiece(2.19f, true), IsPiece(1.62f, false)));
    EXPECT_THAT(CutStep(25, 20),
                ElementsAre(IsPiece(20, true), IsPiece(2.19f, true), IsPiece(2.19f, true), IsPiece(0.62f, false)));
    // After a blink more has been gone than may be: nobody walks backwards.
    EXPECT_THAT(CutStep(1, 2.19f - 6), ElementsAre(IsPiece(0, true), IsPiece(1, false)));
}

TEST(MoveRules, WhoLagsBehindGainsOneStepAFrame) {
    const Vector3 east{1, 0, 0};
    const Pursuit behind = CatchUp({1, 0, 0}, {3, 0, 0}, east, 0.5f);
    EXPECT_FLOAT_EQ(behind.position.x, 1.5f);
    EXPECT_TRUE(behind.goesOn);

    // Here a step of 0.5 would lead from 2.6 past 3, so none is taken.
    const Pursuit there = CatchUp({2.6f, 0, 0}, {3, 0, 0}, east, 0.5f);
    EXPECT_FLOAT_EQ(there.position.x, 2.6f);
    EXPECT_FALSE(there.goesOn);

    // Ahead of the server: it waits for one frame.
    const Pursuit ahead = CatchUp({3.5f, 0, 0}, {1, 0, 0}, east, 0.5f);
    EXPECT_FLOAT_EQ(ahead.position.x, 3);
    EXPECT_FALSE(ahead.goesOn);
}

TEST(MoveRules, FlyersTurnOntoTheLineToTheirTargetAndStopThere) {
    // The step from the first point to the second is 1 long. It keeps that length but turns
    // upwards, which leads from height 5 to 6.
    const Vector3 side = FlyTowards({0, 5, 0}, {1, 5, 0}, {0, 9, 0});
    EXPECT_NEAR(engine::Distance(side, {0, 6, 0}), 0, 1e-5f);
    const Vector3 near = FlyTowards({0, 5, 0}, {1, 5, 0}, {0.4f, 5, 0});
    EXPECT_FLOAT_EQ(near.x, 0.4f);
}

TEST(MoveRules, WaysThroughTheAirPeakHalfwayAndTakeAKnockUpOver) {
    const Arc blow = Arc::From(0, 2);
    EXPECT_THAT((std::vector{blow.HeightAt(0), blow.HeightAt(1), blow.HeightAt(2), blow.HeightAt(2.5f)}),
                ElementsAre(0, FloatNear(0.5f, 1e-5f), FloatNear(0, 1e-5f), 0));
    const Arc fall = Arc::From(1.2f, 2);
    EXPECT_THAT((std::vector{fall.HeightAt(0), fall.HeightAt(1), fall.HeightAt(2)}),
                ElementsAre(1.2f, FloatNear(0.6f, 1e-5f), FloatNear(0, 1e-5f)));
}

TEST(MoveRules, ThePlayerGlidesOverStepsInTheGround) {
    EXPECT_FLOAT_EQ(FollowGround(1, 0, 1.0f / 60), 0.7f);
    EXPECT_FLOAT_EQ(FollowGround(1, 0, 1.0f / 20), 0.25f);
    EXPECT_FLOAT_EQ(FollowGround(1, 0, 0.5f), 0);
    // A frame of this length closes 0.3 of a gap, but a rest as small as 0.015 is closed at once.
    EXPECT_FLOAT_EQ(FollowGround(0.015f, 0, 1.0f / 60), 0);
}

TEST(MoveRules, FlyersStayWithinTheScenesHeights) {
    constexpr float None = -1;
    EXPECT_EQ(ClampFlyHeight(90, 5, 60, 0), 60);
    EXPECT_EQ(ClampFlyHeight(2, 5, 60, 0), 5);
    EXPECT_EQ(ClampFlyHeight(2, None, 60, 0), 2);
    EXPECT_EQ(ClampFlyHeight(2, None, 60, 7), 7);
}

}
