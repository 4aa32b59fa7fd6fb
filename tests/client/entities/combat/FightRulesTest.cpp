/*
 * Checks the pure calculations behind fights, without a world or entities: the order of targets,
 * whether one is within reach, and the points on a flight's path. Ranks, reaches and waves are
 * plain values handed to the functions, so each result can be worked out by hand.
 */
#include <gmock/gmock.h>

#include "client/entities/combat/FlightPaths.h"
#include "client/entities/combat/TargetRules.h"

using namespace Ombrin;
using engine::Vector3;

TEST(FightRulesTest, TargetsComeByWeightAndThenByDistance) {
    const TargetRules::Rank best{.fightType = 2, .weight = 9, .distance = 8};
    const TargetRules::Rank near{.fightType = 4, .weight = 5, .distance = 3};
    const TargetRules::Rank far{.fightType = 4, .weight = 5, .distance = 4};
    const TargetRules::Rank peaceful{.fightType = 0, .weight = 99, .distance = 1};
    // Listed from first to last. Weight 9 wins although it is farther away, equal weights go by
    // distance, and fight type 0 comes last despite weight 99.
    const TargetRules::Rank* const order[] = {&best, &near, &far, &peaceful};
    for (int i = 0; i < 4; ++i) {
        for (int k = 0; k < 4; ++k)
            EXPECT_EQ(TargetRules::ComesBefore(*order[i], *order[k]), i < k) << i << " and " << k;
    }
}

TEST(FightRulesTest, AHeightCountsOnlyInTheAir) {
    const TargetRules::Reach onGround{.range = 3.5f, .height = 4}, inAir{.range = 3.5f, .height = 4, .isFlying = true};
    // On the ground the distance is 2.5 and the height 3 is compared separately. In the air both
    // make one distance, about 3.9.
    const Vector3 above(2.5f, 3, 0);
    EXPECT_TRUE(TargetRules::IsWithin(onGround, Vector3(0), above));
    EXPECT_FALSE(TargetRules::IsWithin(inAir, Vector3(0), above)) << "3.9 away";
    EXPECT_FALSE(TargetRules::IsWithin({.range = 3.5f, .height = 2}, Vector3(0), above)) << "too high";
    EXPECT_FALSE(TargetRules::IsWithin(onGround, Vector3(0), {3.5f, 0, 0})) << "just out of reach";
}

TEST(FightRulesTest, FlightsLeaveTheirLineAndArrive) {
    const Vector3 from(0), to(20, 10, 0);
    EXPECT_EQ(FlightPaths::Line(from, to, 0.5f), Vector3(10, 5, 0));
    EXPECT_EQ(FlightPaths::Parabola(from, to, 3, 0.5f), Vector3(10, 8, 0));

    const FlightPaths::Wave wave{.halfWaves = 1, .side = 2, .height = 1, .sideShift = 0, .heightShift = 1};
    const float size = engine::Distance(from, to) / 10;
    const Vector3 middle = FlightPaths::Along(wave, from, to, 0.5f);
    EXPECT_NEAR(middle.z, 2 * size, 1e-4f);
    // The size is about 2.24 for a flight of 22.4 units. Shifting the height by one half wave
    // turns its peak into a trough, so it is taken off the line's 5.
    EXPECT_NEAR(middle.y, 5 - size, 1e-4f) << "shifted by half a wave";
    EXPECT_EQ(FlightPaths::Along(wave, from, {0, 5, 0}, 0.5f), Vector3(0, 2.5f, 0)) << "nothing is beside a fall";

    // Progress beyond 1 stays at the target.
    EXPECT_EQ(FlightPaths::Line(from, to, 1.5f), to);
    EXPECT_EQ(FlightPaths::Parabola(from, to, 3, 1.5f), to);
    EXPECT_EQ(FlightPaths::Along(wave, from, to, 1.5f), to);
}
