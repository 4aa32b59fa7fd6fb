/*
 * Checks the arithmetic behind a stage without running an arena: tiles, draws by threshold,
 * formations, spawn places, shuffled draws and strength by power. Most tables pair an input with
 * its result and put inputs close to both sides of a border. Places go through ExpectNear, because
 * sines and roots leave small errors.
 */
#include "client/arena/stage/LevelTables.h"
#include "client/arena/stage/SpawnPlaces.h"
#include "client/arena/stage/SpawnerPoints.h"
#include "client/arena/stage/TileRing.h"

#include <gtest/gtest.h>

using namespace Vortak;
using engine::Vector3;

namespace {

// A failure is reported at this line and not at the caller's, so the place that came out is
// printed with it.
void ExpectNear(Vector3 place, Vector3 wanted) {
    EXPECT_LT(engine::Distance(place, wanted), 0.001f) << place.x << " " << place.y << " " << place.z;
}

}

TEST(ArenaStage, FindsTheTileOfAPlace) {
    // Tiles are centred on multiples of 50, and halves go to the even neighbour: 75 / 50 = 1.5
    // gives 2, and 125 / 50 = 2.5 gives 2 as well.
    const std::pair<float, int> places[] = {{0, 0},   {24, 0},  {26, 1},   {75, 2},
                                            {125, 2}, {126, 3}, {-75, -2}, {-125, -2}};
    for (const auto& [x, tile] : places)
        EXPECT_EQ(TileIndex::At({x, 0, 0}, {50, 20}).x, tile) << x;
    EXPECT_EQ(TileIndex::At({0, 0, 31}, {50, 20}).z, 2);
    ExpectNear(TileIndex{1, -2}.Place({50, 20}), {50, 0, -40});
}

TEST(ArenaStage, DrawsByRisingNumbers) {
    const std::vector<int> thresholds{0, 50, 80};
    const std::pair<int, int> rolls[] = {{0, 0}, {49, 0}, {50, 1}, {79, 1}, {80, 2}, {129, 2}};
    for (const auto& [roll, place] : rolls)
        EXPECT_EQ(DrawnPlace(thresholds, roll), place) << roll;
    // A roll below the first threshold still draws place 0.
    EXPECT_EQ(DrawnPlace({10, 20}, 3), 0);
}

TEST(ArenaStage, LaysFormationsOutInRings) {
    ExpectNear(MoveSpawnerPoints::PlaceOf(0), {0, 0, 0});
    ExpectNear(MoveSpawnerPoints::PlaceOf(1), {1, 0, 0});
    ExpectNear(MoveSpawnerPoints::PlaceOf(4), {2, 0, 0});
    // One step of 60 degrees along the ring of radius 2: 2 cos 60 = 1, and 2 sin 60 is the root of
    // 3.
    ExpectNear(MoveSpawnerPoints::PlaceOf(5), {1, 0, std::sqrt(3.0f)});
    // The ring of 15, whose steps of 24 degrees close it.
    EXPECT_NEAR(engine::Length(MoveSpawnerPoints::PlaceOf(20)), 4, 0.001);
    EXPECT_NEAR(engine::Length(MoveSpawnerPoints::PlaceOf(299)), 11, 0.001);
}

TEST(ArenaStage, LaysWavesOut) {
    ExpectNear(SpawnPlaces::OnCircle(0, 4), {40, 0, 0});
    ExpectNear(SpawnPlaces::OnCircle(1, 4), {0, 0, 40});
    ExpectNear(SpawnPlaces::OnCircle(3, 4), {0, 0, -40});
    ExpectNear(SpawnPlaces::InBlock(5), {10, 4, 0});
    // Rows of six, 2 apart: 7 = 6 + 1 is the second place of the second row.
    ExpectNear(SpawnPlaces::InBlock(7), {2, 4, 2});
    EXPECT_FLOAT_EQ(SpawnPlaces::TimeToPass(40, 5), -2);
}

TEST(ArenaStage, GivesEachOfABagOnceBeforeAnyComesAgain) {
    ShuffleBag<int> bag{{1, 2, 3, 4}};
    for (int round = 0; round < 5; ++round) {
        // Emptied for each round, as a number may well end one round and begin the next.
        std::set<int> drawn;
        for (int i = 0; i < 4; ++i)
            drawn.insert(*bag.Draw());
        EXPECT_EQ(drawn.size(), 4u);
    }
    EXPECT_FALSE(ShuffleBag<int>().Draw());
}

TEST(ArenaStage, StrengthensThePlayerByHisPower) {
    AvatarPowerDB table;
    table.powerAttack = {{0, 1, 1}, {100, 1.2f, 1.1f}, {300, 1.5f, 1.3f}};
    // 250 takes the row of 100 as it stands, with no blending towards 300.
    const std::tuple<int, float, float> powers[] = {{250, 1.2f, 1.1f}, {300, 1.5f, 1.3f}, {-5, 1, 1}};
    for (const auto& [power, attack, hitPoints] : powers) {
        EXPECT_FLOAT_EQ(table.At(power).AttackMul, attack) << power;
        EXPECT_FLOAT_EQ(table.At(power).HPMul, hitPoints) << power;
    }
}
