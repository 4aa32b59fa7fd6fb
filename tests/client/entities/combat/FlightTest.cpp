/*
 * Throws effects between wolves and follows their places over time. Throw registers a skill for
 * the wanted way of flying, plays it through SkillMgr and lets a moment pass. Sparks then reads
 * the positions from FxManager, and the tests compare them with points worked out from speed and
 * time. SkillFlyMgr is asked directly where a flight should not exist at all.
 */
#include "client/characters/effects/FxManager.h"
#include "client/entities/combat/SkillFlyMgr.h"
#include "client/entities/combat/SkillMgr.h"
#include "client/entities/kinds/NPCEntity.h"
#include "schema/config/skill_express.pb.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

// A wolf throws sparks at one that is 10 units to the east, and at one 10 units north of that. They need a second for
// 10 units.
class FlightTest : public FightWorld {
protected:
    static constexpr std::int32_t Thrower = 4, Near = 5, Far = 6;
    // The values are written into the sheet as flyType, so their order matters. Unknown is one for
    // which no flight is expected.
    enum Way { Straight, Arc, Chain, Waves, Unknown };

    FlightTest() {
        world.WriteObject("prefab/fx/spark.bundle");
        world.Start();
        world.AnnounceWolf(Thrower);
        near = world.AnnounceWolf(Near, "pos { x: 10 }");
        world.AnnounceWolf(Far, "pos { x: 10 z: 10 }");
        world.Pass(0.5);
    }
    // Uses a sheet id for each way, 50 + way, and puts the further settings inside the flight's
    // own block. The 0.05 seconds at the end count towards the flight: a later pass of 0.45 makes
    // half a second.
    void Throw(Way way, const std::string& more = {}) {
        const int skill = 50 + way;
        world.AddSheet<Common::Config::CfgSkillExpressSheet>(engine::Format(
            R"(id: {2} fly_animationFx {{ use: true flyType: {0} speed: 10 parabolaHeight: 3 {1}
               animationFx {{ effect_list {{ fx_Name: "spark" }} }} }})",
            static_cast<int>(way), more, skill));
        SkillMgr::GetInstance().PlayFlyAnimationFxByExpressionID(Thrower, {Near, Far}, skill);
        world.Pass(0.05);
    }
    std::vector<Vector3> Sparks() {
        std::vector<Vector3> places;
        for (const auto& effect : Common::FxManager::GetInstance().GetFxInstanceList(Common::EFxType::EFx_MonsterSkill))
            places.push_back(effect->GetTransform().Position());
        return places;
    }
    // The tolerance of 0.9 allows for the steps of time, yet is far less than the height of the
    // arc.
    static auto IsNear(Vector3 place) {
        return testing::Truly([place](Vector3 spark) { return engine::Distance(spark, place) < 0.9f; });
    }

    engine::Ref<NPCEntity> near;
};

TEST_F(FlightTest, EachWayLeadsToTheTarget) {
    // After half a second a spark has flown 5 units. That is the middle of the way to the near
    // wolf, where the arc is 3 high, but about a third of the 14.1 units to the far one, giving
    // 3.5 on both axes.
    const struct {
        Way way;
        Vector3 toNear, toFar;
    } cases[] = {{Straight, {5, 0, 0}, {3.5f, 0, 3.5f}}, {Arc, {5, 3, 0}, {3.5f, 2.5f, 3.5f}}};
    for (const auto& [way, toNear, toFar] : cases) {
        Throw(way);
        world.Pass(0.45);
        EXPECT_THAT(Sparks(), ElementsAre(IsNear(toNear), IsNear(toFar))) << way;
        world.Pass(1.2);
        EXPECT_THAT(Sparks(), IsEmpty()) << way;
    }
    Throw(Waves);
    float farthest = 0;
    // The 18 steps end at 0.95 seconds, just before the spark arrives, so there is still a first
    // one to look at.
    for (int i = 0; i < 18; ++i) {
        world.Pass(0.05);
        farthest = std::max(farthest, std::abs(Sparks().front().z));
    }
    EXPECT_GT(farthest, 0.8f) << "it swings to the side";
}

TEST_F(FlightTest, AChainGoesOnFromTargetToTarget) {
    Throw(Chain);
    world.Pass(0.45);
    EXPECT_THAT(Sparks(), ElementsAre(IsNear({5, 0, 0})));
    world.Pass(1);
    // A chain has one spark for both targets. It reaches the near wolf after one second and is
    // halfway to the far one at 1.5.
    EXPECT_THAT(Sparks(), ElementsAre(IsNear({10, 0, 5})));
}

TEST_F(FlightTest, ItFollowsItsTargetAndEndsWhereThatWasLast) {
    Throw(Straight, "onlyPlayForMainTarget: 1");
    near->OnlySetPosition({0, 0, 10});
    world.Pass(0.45);
    // The wolf moved right after the throw, and the spark lies on the straight line from the
    // thrower to its new place. Its position thus follows from progress and the target's present
    // place, not from the path flown so far.
    EXPECT_THAT(Sparks(), ElementsAre(IsNear({0, 0, 5})));
    world.entities().RemoveEntity(Near);
    world.Pass(0.4);
    // With the target gone the flight continues to its last known place, 9 of 10 units after 0.9
    // seconds.
    EXPECT_THAT(Sparks(), ElementsAre(IsNear({0, 0, 9})));
    world.Pass(0.3);
    EXPECT_THAT(Sparks(), IsEmpty());
}

TEST_F(FlightTest, WhatCantFlyIsForgotten) {
    Throw(Unknown);
    world.Pass(0.1);
    EXPECT_EQ(SkillFlyMgr::GetInstance().Count(), 0u);
    EXPECT_THAT(Sparks(), IsEmpty());
    near->OnChangeShowState(/*isFake=*/true);
    Throw(Straight, "onlyPlayForMainTarget: 1");
    EXPECT_EQ(SkillFlyMgr::GetInstance().Count(), 0u) << "nobody sees its target";
}

}
