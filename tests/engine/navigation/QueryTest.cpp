/*
 * Checks the navigation queries (nearest point, path, reach, ray and edge) against a ground whose
 * measures are known, and then baking and the file format. Expected borders are worked out from
 * the ground's edges and Walker::Radius, since the mesh keeps that far away from them. Most tests
 * use the mesh the fixture provides; one bakes its own town and puts it on the fixture's surface,
 * and the file test needs no scene at all.
 */
#include "engine/navigation/NavigationReach.h"
#include "tests/support/navigation/Ground.h"
#include "engine/navigation/NavigationFile.h"

using QueryTest = NavigationTest;

namespace {

// Where the mesh may end: the walker's width off the edge, and what cells and contours cost.
constexpr float Slack = 0.3f;

// Starts at the second corner, so a path with one corner or none has length 0.
float LengthOf(const NavigationPath& path) {
    float length = 0;
    for (std::size_t i = 1; i < path.corners.size(); ++i)
        length += Distance(path.corners[i - 1], path.corners[i]);
    return length;
}

}

TEST_F(QueryTest, WhatIsOverTheMeshKeepsItsPlaceToTheLastBit) {
    for (const Vector3 point : {Vector3(5.123f, 0, -7.77f), Vector3(-9.2f, 0.9f, 9.2f), Vector3(12.01f, 0.3f, 0.007f),
                                Vector3(3.3f, Ground::Hill / 2, 15), Vector3(0.1f, Ground::Hill * 0.9f, 19)}) {
        // The exact comparisons below are what other tests rely on when they take an unchanged x
        // and z as proof that a point is over the mesh.
        const auto found = Navigation::Nearest(point, 1, ground);
        ASSERT_TRUE(found) << point.x << " " << point.z;
        EXPECT_EQ(found->x, point.x);
        EXPECT_EQ(found->z, point.z);
        EXPECT_NEAR(found->y, point.y, 1);
    }
}

TEST_F(QueryTest, NearestLooksAsFarAsItShould) {
    // The point lies inside the hole, 0.5 from its border at x = -2. The mesh begins
    // Walker::Radius further out, which is still within the reach of 1.5.
    const auto atEdge = Navigation::Nearest({-1.5f, 0, 0}, 1.5f, ground);
    ASSERT_TRUE(atEdge);
    EXPECT_NEAR(atEdge->x, -2 - Walker::Radius, Slack);
    // From the middle of the hole the mesh is at least 2 away, and in the next line the point
    // hangs 4 above it; both exceed 1.5.
    EXPECT_FALSE(Navigation::Nearest({0, 0, 0}, 1.5f, ground));
    EXPECT_FALSE(Navigation::Nearest({5, 4, 5}, 1.5f, ground));

    EXPECT_NEAR(Navigation::Nearest({0, 30, 0}, 1, everything)->y, 30, 0.2f);
    EXPECT_FALSE(Navigation::Nearest({0, 30, 0}, 1, ground));
    // The ground mask finds a point here, but Walkable alone does not, so this strip belongs to
    // another area.
    EXPECT_FALSE(Navigation::Nearest({12, 0.3f, 0}, 1, AreaMask::Of({"Walkable"})));
}

TEST_F(QueryTest, PathsLeadRoundHolesAndOverSteps) {
    const NavigationPath round = Navigation::FindPath({-5, 0, 0}, {5, 0, 0}, ground);
    EXPECT_TRUE(round.isComplete);
    EXPECT_EQ(round.corners.front(), Vector3(-5, round.corners.front().y, 0));
    EXPECT_EQ(round.corners.back(), Vector3(5, round.corners.back().y, 0));
    // Start, two bends at the hole's corners, and goal. The straight line would be 10 long, so the
    // detour costs between 1.5 and 2.1.
    EXPECT_EQ(round.corners.size(), 4);
    EXPECT_THAT(LengthOf(round), testing::AllOf(testing::Gt(11.5f), testing::Lt(12.1f)));

    EXPECT_TRUE(Navigation::FindPath({5, 0, 5}, {12, 0.3f, -5}, ground).isComplete);
    EXPECT_TRUE(Navigation::FindPath({5, 0, 5}, {-5, Ground::Hill * 0.9f, 19}, ground).isComplete);
    EXPECT_TRUE(Navigation::FindPath({-9, 31.5f, -9}, {9, 30, 9}, everything).isComplete);
    // Where start and goal coincide, the path is a single corner and not an empty list.
    EXPECT_EQ(Navigation::FindPath({5, 0, 5}, {5, 0, 5}, ground).corners.size(), 1);
}

TEST_F(QueryTest, PathsEndAsNearAsOneGets) {
    // The goal is on the mesh but can't be climbed to. The path then leads to the nearest border
    // and is marked incomplete, whereas a goal with no mesh near it, as in the loop below, gives
    // no corners at all.
    const NavigationPath tooHigh = Navigation::FindPath({5, 0, 5}, {16, 1.3f, 5}, ground);
    EXPECT_FALSE(tooHigh.isComplete);
    EXPECT_NEAR(tooHigh.corners.back().x, 14 - Walker::Radius, 2 * Slack);
    for (const Vector3 nowhere : {Vector3(0, 0, 0), Vector3(50, 0, 0), Vector3(5, 10, 5)}) {
        const NavigationPath none = Navigation::FindPath({5, 0, 5}, nowhere, ground);
        EXPECT_TRUE(!none.isComplete && none.corners.empty());
    }
}

TEST_F(QueryTest, WhatIsReachedIsWhatAPathLeadsTo) {
    const Vector3 start(-8, 0, 0);
    const NavigationReach reach(start, everything);
    // The goals mix reachable and unreachable ones, so an answer that is always the same would
    // fail.
    for (const Vector3 goal : {Vector3(8, 0, 0), Vector3(12, 0.3f, 0), Vector3(16, 1.3f, 0), Vector3(0, 30, 0), Vector3(60, 0, 0)})
        EXPECT_EQ(reach.Has(goal), Navigation::FindPath(start, goal, everything).isComplete) << goal.x << " " << goal.y;
    EXPECT_FALSE(NavigationReach(start, AreaMask::Of(0)).Has({12, 0.3f, 0})) << "another area";
}

TEST_F(QueryTest, RaysStopWhereTheMeshEnds) {
    const auto hole = Navigation::CastRay({-8, 0, 0.5f}, {8, 0, 0.5f}, ground);
    ASSERT_TRUE(hole);
    EXPECT_NEAR(hole->place.x, -2 - Walker::Radius, Slack);
    EXPECT_FLOAT_EQ(hole->place.z, 0.5f);
    EXPECT_NEAR(hole->normal.x, -1, 0.01f);
    // The ray starts at x = -8 and runs along x, so a hit at x = -2.4, say, means a distance of
    // 5.6.
    EXPECT_NEAR(hole->distance, 8 + hole->place.x, 0.2f);

    EXPECT_FALSE(Navigation::CastRay({-8, 0, 5}, {8, 0, 5}, ground));
    // The ground goes on here, but a border between areas ends a ray when the mask leaves out the
    // far side.
    EXPECT_TRUE(Navigation::CastRay({8, 0, 5}, {12, 0.3f, 5}, AreaMask::Of({"Walkable"})));
    // A ray that starts off the mesh counts as stopped at once, and not as free.
    EXPECT_EQ(Navigation::CastRay({50, 0, 5}, {8, 0, 5}, ground)->distance, 0);
}

TEST_F(QueryTest, EdgesPointIntoTheMesh) {
    const auto wall = Navigation::ClosestEdge({-9, 0, 1}, ground);
    ASSERT_TRUE(wall);
    EXPECT_NEAR(wall->distance, 1 - Walker::Radius, Slack);
    EXPECT_NEAR(wall->normal.x, 1, 0.01f);
    EXPECT_FALSE(Navigation::ClosestEdge({50, 0, 0}, ground));

    // A path bends on an edge, mostly at its end.
    const NavigationPath round = Navigation::FindPath({-5, 0, 0}, {5, 0, 0}, ground);
    // The first and last corners are left out because they are the given ends and not bends.
    for (std::size_t i = 1; i + 1 < round.corners.size(); ++i) {
        const auto edge = Navigation::ClosestEdge(round.corners[i], ground);
        ASSERT_TRUE(edge);
        EXPECT_LT(edge->distance, 0.01f);
        // A step of 0.3 along the normal must land on the mesh and away from the edge; a normal
        // pointing outwards would fail both checks.
        const Vector3 away = edge->place + edge->normal * 0.3f;
        EXPECT_EQ(Navigation::Nearest(away, 1, ground)->x, away.x);
        EXPECT_GT(Navigation::ClosestEdge(away, ground)->distance, 0.2f);
    }
}

TEST_F(QueryTest, HousesAreSolidAndRoomsUnderRoofsAreNot) {
    Ground town;
    town.Add({-10, 0, -10}, {20, 0, 0}, {0, 0, 20});
    town.Finish(0);
    // A house, sunk into the ground, and an awning.
    town.Add({-8, 5, -4}, {6, 0, 0}, {0, 0, 6});
    // The two sides are swapped compared with the roof, so this face looks down. Roof and floor
    // enclose the house, while the awning has no underside and leaves the ground below it
    // walkable.
    town.Add({-8, -1, -4}, {0, 0, 6}, {6, 0, 0});
    town.Add({2, 5, -4}, {6, 0, 0}, {0, 0, 6});
    town.Finish(1);
    surface->mesh = MakeAsset<NavigationMesh>(BakeNavigation(town.Done(), {"Walkable", "Not Walkable"}));
    EXPECT_FALSE(Navigation::Nearest({-5, 0, -1}, 1, everything));
    EXPECT_FALSE(Navigation::Nearest({-5, 5, -1}, 1, everything));
    EXPECT_TRUE(Navigation::Nearest({5, 0, -1}, 1, everything));
    // Area names are checked on baking, so a misspelt one throws.
    EXPECT_THROW(BakeNavigation(Ground::Model(), {"Walkable", "Walkabel", "Fly"}), std::exception);
}

TEST_F(QueryTest, WithoutAMeshNothingIsFound) {
    // A disabled surface withdraws its mesh, and the queries answer with empty results instead of
    // throwing.
    Object::FindComponent<NavigationSurface>()->SetEnabled(false);
    EXPECT_FALSE(Navigation::Nearest({5, 0, 5}, 1, everything));
    EXPECT_TRUE(Navigation::FindPath({5, 0, 5}, {6, 0, 6}, everything).corners.empty());
    EXPECT_FALSE(Navigation::CastRay({5, 0, 5}, {6, 0, 6}, everything));
    EXPECT_FALSE(Navigation::ClosestEdge({5, 0, 5}, everything));
}

TEST(NavigationFile, DamagedFilesAreRefused) {
    const std::string file = EncodeNavigation(Ground::Plan());
    // The whole file must load first, so that the failures below can come only from the cut.
    EXPECT_NO_THROW(NavigationMesh(DecodeNavigation(file)));
    for (const std::size_t size : {std::size_t(0), std::size_t(9), file.size() / 2, file.size() - 1})
        EXPECT_THROW(NavigationMesh(DecodeNavigation(file.substr(0, size))), std::exception) << size;
}
