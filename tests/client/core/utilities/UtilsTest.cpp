/*
 * Compares the distance, angle, colour, random and height helpers with worked values. The height
 * tests put box colliders on different layers and check which surface a lookup finds and how far
 * above it the result lies. GroundTest ends the engine's services after a test, since the floors
 * are not removed one by one.
 */
#include <gtest/gtest.h>

#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "engine/base/Service.h"
#include "engine/physics/Collider.h"

using namespace Ombrin;
using engine::Vector3;

namespace {

class GroundTest : public testing::Test {
protected:
    ~GroundTest() override { engine::EndServices(); }

    // A floor whose surface is at this height.
    static void AddFloor(float height, int layer, const char* tag = "Untagged", float x = 0) {
        const auto floor = engine::Object::Create("floor");
        floor->SetLayer(layer);
        floor->SetTag(tag);
        // The box is 1 high and placed by its middle, so a floor of height 5 sits at 4.5 and
        // reaches from 4 to 5. It extends 5 units to either side of x.
        floor->GetTransform().SetPosition({x, height - 0.5f, 0});
        floor->AddComponent<engine::BoxCollider>()->SetSize({10, 1, 10});
    }
};

}

TEST(Utils, MeasuresOnTheGround) {
    EXPECT_FLOAT_EQ(Utils::GetDistance({0, 0, 0}, {3, 100, 4}), 5);
    EXPECT_FLOAT_EQ(Utils::GetDistanceEx({0, 0, 0}, {3, 100, -4}), 4);
    EXPECT_FLOAT_EQ(Utils::fastApproxDistance(0, 0, 3, 4), 5.26f);
    EXPECT_TRUE(Utils::IsXZEqual({1, 5, 1}, {1, 9, 1}));
    EXPECT_TRUE(Utils::IsEqualEx({0, 0, 0}, Vector3(0.00005f)));
    EXPECT_FALSE(Utils::IsEqualEx({0, 0, 0}, {0, 0.0002f, 0}));
    // The bounds are reversed here: 5 is below the lower bound 10, which wins over the upper bound
    // 0.
    EXPECT_EQ(Utils::Clamp(5, 10, 0), 10);
    EXPECT_FLOAT_EQ(Utils::Vector3ToAngle({0, 0, -1}), Utils::ONE_HALF_PI);
    EXPECT_FLOAT_EQ(Utils::Vector3ToAngle({1, 0, 0}), 0);
    // The comparison is made in double because the float nearest to a full turn is slightly larger
    // than it, so an angle rounded up to that float fails.
    EXPECT_LT(double(Utils::Vector3ToAngle({1, 0, -1e-12f})), 2 * std::numbers::pi) << "it lies within the circle";
    EXPECT_EQ(Utils::RadianToVector3(0), Vector3(1, 0, 0));
    EXPECT_EQ(Utils::str2Color(""), (engine::Colour8{255, 255, 255, 255}));
    EXPECT_EQ(Utils::str2Color("blue"), (engine::Colour8{0, 0, 0, 0}));
}

TEST(Utils, ChanceGoesInARoundOf120) {
    std::vector<int> draws;
    for (int i = 0; i < 240; ++i)
        draws.push_back(Utils::RandomInt(100));
    // Comparing each draw with the one 120 later holds wherever in the round the first draw
    // happens to fall.
    EXPECT_TRUE(std::equal(draws.begin(), draws.begin() + 120, draws.begin() + 120));
    EXPECT_GE(*std::min_element(draws.begin(), draws.end()), 0);
    EXPECT_LT(*std::max_element(draws.begin(), draws.end()), 100);
}

TEST_F(GroundTest, HeightsComeFromTheSurfacesOfTheirLayers) {
    engine::Layers::SetNames({{"Terrain", 13}, {"Water", 4}, {"Fly", 19}, {"Building", 14}, {"PointToObject", 17}});
    AddFloor(5, LayerUtils::TerrainLayer, "Grass");
    AddFloor(8, LayerUtils::WatersLayer);
    AddFloor(7, LayerUtils::BuildingLayer);
    AddFloor(50, LayerUtils::FlyLayer);

    std::string tag;
    int layer = 0;
    // Terrain at 5 and the building at 7 count as ground here, while water at 8 does not. This
    // overload adds 0.001 to the surface, the one with a tag 0.01.
    EXPECT_FLOAT_EQ(Utils::ComputePosHeight({0, 20, 0}), 7.001f);
    EXPECT_FLOAT_EQ(Utils::ComputePosHeight({0, 20, 0}, tag), 7.01f);
    EXPECT_EQ(tag, "Untagged");
    EXPECT_FLOAT_EQ(MathGUtils::ComputePosHeight({0, 20, 0}), 7.01f);
    EXPECT_FLOAT_EQ(Utils::ComputeSpecialNPCPosHeight({0, 20, 0}), 5.01f);
    EXPECT_FLOAT_EQ(Utils::ComputeFlyGroundHeight({0, 20, 0}), 8.01f);
    EXPECT_FLOAT_EQ(MathGUtils::ComputeFlyGroundHeight({0, 20, 0}, layer), 8.01f);
    EXPECT_EQ(layer, 4);
    // The flying ceiling is hit from below.
    EXPECT_FLOAT_EQ(Utils::GetRayCastPoint2Fly({0, 20, 0}), 49);

    // Under the ground the second look comes from above.
    EXPECT_FLOAT_EQ(Utils::ComputePosHeight({0, -20, 0}), 7.001f);
    // From 12, a reach of 3 ends at 9 and misses the surface at 7, so the point keeps its own
    // height. A reach of 6 finds it.
    EXPECT_FLOAT_EQ(Utils::ComputePosHeight({0, 12, 0}, 3, tag), 12);
    EXPECT_FLOAT_EQ(Utils::ComputePosHeight({0, 12, 0}, 6, tag), 7.01f);
    // Beside the floors.
    EXPECT_FLOAT_EQ(Utils::ComputePosHeight({100, 12, 0}, tag), 12);
    EXPECT_EQ(tag, "");
    // A miss gives 0 here, whereas the ground lookup above returns the point's own height.
    EXPECT_FLOAT_EQ(Utils::GetRayCastPoint2Fly({100, 12, 0}), 0);
}
