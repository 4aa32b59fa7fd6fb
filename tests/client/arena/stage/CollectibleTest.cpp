/*
 * Lays things on the ground near the player and checks when they come to him, what they give and
 * what a pooled copy remembers. Both forms of Lay spawn through ObjectPoolManager, which keeps the
 * objects for reuse. A thing that has been collected or has ended is inactive rather than
 * destroyed, so LiesThere can ask it afterwards.
 */
#include "client/arena/stage/Collectible.h"

#include "tests/support/arena/ArenaWorld.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gtest/gtest.h>

using namespace Vortak;
using engine::Vector3;

namespace {

class CollectibleTest : public testing::Test {
protected:
    // Builds a new template from the fields, which have to be a JSON object. A test that wants the
    // same object back from the pool makes its template once and uses the other form.
    static engine::Ref<Collectible> Lay(const std::string& fields, Vector3 place) {
        return Lay(
            ArenaWorld::Template(R"({"name": "pick-up", "components": [{"type": "Vortak.Collectible", "fields": )" +
                                 fields + R"(}], "children": [{"name": "look"}]})"),
            place);
    }
    static engine::Ref<Collectible> Lay(const ObjectPoolManager::Template& thing, Vector3 place) {
        return ObjectPoolManager::Spawn(thing, place)->GetComponent<Collectible>();
    }
    static bool LiesThere(const engine::Ref<Collectible>& thing) { return thing->GetObject().IsActive(); }

    // Stands before world and so is destroyed after it, which lets it record calls until the arena
    // is gone.
    Ombrin::LuaCallRecorder lua;
    ArenaWorld world;
};

}

TEST_F(CollectibleTest, ComesFlyingWhenItGivesExperience) {
    world.player->collectRange = 4;
    // One on each side of the collect range of 4. The near one must not move during the pause, and
    // the far one never comes.
    const auto far = Lay(R"({"exp": 3})", {4.5f, 0, 0}), near = Lay(R"({"exp": 3})", {3.5f, 0, 0});
    world.manager->SetPasused(true);
    world.Pass(1);
    EXPECT_TRUE(LiesThere(near));
    world.manager->SetPasused(false);
    world.Pass(0.3);
    EXPECT_FALSE(LiesThere(near));
    EXPECT_TRUE(LiesThere(far));
    EXPECT_EQ(world.player->currExp, 3);
}

TEST_F(CollectibleTest, WaitsWhenItHeals) {
    world.player->hitPoint = 10;
    world.player->collectRange = 10;
    const auto peach = Lay(R"({"hpPercent": 0.305})", {2, 0, 0});
    world.Pass(1);
    EXPECT_TRUE(LiesThere(peach));
    // It lies within the collect range but does not fly, so he has to walk up to it; half a unit
    // away is near enough. 0.305 of 100 is 30.5, cut to 30, and makes 40 of 10.
    world.player->GetTransform().SetPosition({1.5f, 0, 0});
    world.Pass(0.1);
    EXPECT_FALSE(LiesThere(peach));
    EXPECT_EQ(world.player->hitPoint, 40);
}

TEST_F(CollectibleTest, PausesWithABoxAndTellsWhereItIs) {
    std::vector<bool> told;
    world.arena.events.onRewardBoxChange.Add(
        engine::Delegate<void(bool, engine::Object&)>([&](bool isThere, engine::Object&) { told.push_back(isThere); }));
    Lay(R"({"isBox": true})", {0.5f, 0, 0});
    world.Pass(0.1);
    EXPECT_TRUE(world.manager->Pasused());
    // Told once when the box appears and once when it is taken, in this order.
    EXPECT_EQ(told, (std::vector{true, false}));
}

TEST_F(CollectibleTest, KeepsNothingOfItsLastLife) {
    // It ends after 1 second and blinks for the last 0.95, so the blinking starts at 0.05. The
    // same template serves all copies, which brings the first one back from the pool.
    const auto thing =
        ArenaWorld::Template(R"({"name": "shard", "components": [{"type": "Vortak.Collectible", "fields": {
        "exp": 1, "selfDestruct": true, "selfDestructDuration": 1, "blinkBeforeDestroy": true, "blinkDuration": 0.95,
        "blinkObj": "look"}}], "children": [{"name": "look"}]})");
    const auto first = Lay(thing, {50, 0, 0});
    first->exp = 20;
    // It blinks, and is dark at this moment.
    world.Pass(0.12);
    EXPECT_FALSE(first->blinkObj->IsActive());
    // Being switched off and on is not a new life, so the changed exp of 20 stays. Only a new
    // spawn puts back the 1 of the template.
    first->GetObject().SetActive(false);
    first->GetObject().SetActive(true);
    EXPECT_EQ(first->exp, 20) << "it was only hidden";
    ObjectPoolManager::Unspawn(first->GetObject());
    // The other copy of the pool comes first.
    Lay(thing, {50, 0, 0});
    const auto again = Lay(thing, {50, 0, 0});
    // The checks after this mean something only if the pool has really returned the same object.
    ASSERT_EQ(again, first);
    EXPECT_TRUE(again->blinkObj->IsActive());
    EXPECT_EQ(again->exp, 1);
    // Nor does its first end come for it.
    world.Pass(0.95);
    EXPECT_TRUE(LiesThere(again));
    world.Pass(0.1);
    EXPECT_FALSE(LiesThere(again));
}
