/*
 * Looks for ways of a flyer in a small world of boxes and a walkable mesh, and compares each way
 * as a line of text. FlyRoutes may answer with a straight line, a descent to the ground, a
 * crossing over the flyers' plane, or nothing.
 */
#include "client/world/ways/FlyRoute.h"

#include "client/core/utilities/LayerUtils.h"
#include "engine/physics/Physics.h"
#include "tests/support/navigation/Ground.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

// A wall as high as the sky stands between west and east, and a flyers' plane lies 30 above the ground.
class FlyRouteTest : public WorldFixture {
protected:
    FlyRouteTest() {
        engine::AddPhysicsTypes();
        engine::Layers::SetNames({{"Default", 0}, {"Terrain", 13}, {"Building", 14}, {"Fly", 19}});
        Object::Create("ground")->AddComponent<engine::NavigationSurface>()->mesh =
            engine::MakeAsset<engine::NavigationMesh>(Ground::Plan());
        // The wall is 1 thick and reaches from -10 to 110 in height and 150 to either side, too
        // far to fly around.
        AddBox(LayerUtils::BuildingLayer, {0, 50, 0}, {1, 120, 300});
        AddBox(LayerUtils::TerrainLayer, {0, -0.5f, 0}, {40, 1, 40});
        AddBox(LayerUtils::FlyLayer, {0, 30.5f, 0}, {20, 1, 20});
    }
    static void AddBox(int layer, Vector3 centre, Vector3 size) {
        const Ref<Object> box = Object::Create("box");
        box->SetLayer(layer);
        box->GetTransform().SetPosition(centre);
        box->AddComponent<engine::BoxCollider>()->SetSize(size);
    }
    // Corners are rounded to whole numbers, so -1.5 reads as -2. A height to be reached first
    // follows as "after".
    static std::string Find(Vector3 from, Vector3 to) {
        const auto route = FlyRoutes({from, engine::Forward, engine::AreaMask::All()}, to, {}).Find();
        if (!route)
            return "none";
        std::string text;
        for (const Vector3 corner : route->corners)
            text += engine::Format("({0:F0} {1:F0} {2:F0})", corner.x, corner.y, corner.z);
        return route->climbTo ? engine::Format("{0} after {1:F0}", text, route->climbTo->y) : text;
    }
};

TEST_F(FlyRouteTest, EachPlaceIsReachedAsWellAsItCanBe) {
    const struct {
        const char* what;
        Vector3 from, to;
        const char* route;
    } cases[] = {
        {"straight", {-8, 5, 0}, {-8, 9, 8}, "(-8 5 0)(-8 9 8)"},
        {"down to the ground, and around the hole in it",
         {-8, 5, 0},
         {8, 0, 0},
         "(-8 0 0)(-2 0 -3)(2 0 -3)(8 0 0) after 0"},
        {"over the plane", {-8, 5, 0}, {8, 30, 0}, "(-8 30 0)(8 30 0) after 30"},
        {"first away from the hole", {-1.5f, 5, 0}, {8, 0, 0}, "(-2 5 0)(-2 5 3)(-2 0 3)(4 0 3)(8 0 0)"},
        {"up from below", {-8, 0, 0}, {8, 12, 0}, "(-8 0 0)(-2 0 -3)(2 0 -3)(8 0 0)(8 12 0)"},
        {"nowhere", {-8, 5, 0}, {300, 5, 0}, "none"},
    };
    // The ways on the ground cross x 0 at z -3 although the wall stands there: it stops straight
    // flight, while the mesh knows only its hole.
    for (const auto& [what, from, to, route] : cases)
        EXPECT_EQ(Find(from, to), route) << what;
}

}
