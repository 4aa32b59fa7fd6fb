/*
 * Checks how bullets are arranged, steered and ended: first the plain rules for bouncing, flying
 * back and spreading, then whole volleys in an arena. A volley test describes an ability through
 * Add, whose JSON fragments set the fields of the volley and of its bullets, starts it with Shoot
 * and lets some seconds pass. The result is read from the bullets in flight, the hit points of the
 * units or the number of objects. Without spread in the damage, and with a cooldown longer than
 * the test unless it is changed, the outcome of one shot can be given in exact numbers.
 */
#include "engine/object/ObjectWorld.h"
#include "engine/particles/ParticleTypes.h"
#include "engine/render/RenderTypes.h"
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;
using engine::Ref;
using engine::Vector3;

TEST(BulletRules, BounceOffTheEdgesOfThePicture) {
    const struct {
        const char* wall;
        Vector3 from, to;
    } cases[] = {
        {"r", {1, 0, 0}, {-1, 0, 0}},
        {"l", {-1, 0, 0}, {1, 0, 0}},
        {"t", {0, 0, 1}, {0, 0, -1}},
        {"b", {0.6f, 0, -0.8f}, {0.6f, 0, 0.8f}},
    };
    // Only the part of the direction that points at the wall is turned round: in the last row x
    // stays 0.6 while z goes from -0.8 to 0.8. The small distance allows for rounding.
    for (const auto& [wall, from, to] : cases)
        EXPECT_LT(engine::Distance(*Bounce(from, wall), to), 1e-5f) << wall;
    // A wall of another name gives no direction, so the result has to be tested before it is used.
    EXPECT_FALSE(Bounce({1, 0, 0}, "pillar"));
}

TEST(BulletRules, PingPongFliesBackFirst) {
    // For a flight of 4 the speed rises evenly from -1, is 0 after a quarter of the time and 1
    // after half of it, and is still 1 at the end.
    for (const auto& [elapsed, speed] : std::map<float, float>{{0, -1}, {0.5f, -0.5f}, {1, 0}, {2, 1}, {4, 1}})
        EXPECT_EQ(PingPongSpeed(elapsed, 4), speed) << elapsed;
}

TEST(BulletRules, ACircleTakesWholeDegrees) {
    // 360 / 7 is about 51.4 and is cut to 51, so the bullet lies at 10 + 306 = 316 degrees and not
    // at 318.6.
    EXPECT_EQ(CircleHeading(10, 6, 7), 10 + 6 * 51);
}

namespace {

class VolleyTest : public testing::Test {
protected:
    // With both limits of the spread at zero, a hit of 10 takes exactly 10 hit points.
    VolleyTest() { world.manager->DamageFloatCeil = world.manager->DamageFloatFloor = 0; }

    // Registers the ability under id 1, the one that Shoot and the RemAbility calls use. The
    // reference lets a test change more fields, which it has to do before Shoot. The cooldown of
    // 1000 keeps a second volley from mixing with the first.
    AbilityData& Add(const std::string& volley, const std::string& bullet, int count = 1, int children = 1) {
        AbilityData& ability = world.AddAbility(1);
        ability.type = _AbilityType::Bullet;
        ability.cooldown = 1000;
        ability.aStats.damage = 10;
        ability.bulletCount = count;
        ability.shootObject = ArenaWorld::Volley(children, volley, bullet);
        return ability;
    }
    void Shoot() { player.AddAbility(1); }
    // Bullets that have gone back to the pool are not found, so an empty list means that none is
    // in flight, even though their objects still exist.
    static std::vector<Ref<Bullet>> Flying() { return engine::Object::FindComponents<Bullet>(); }

    ArenaWorld world;
    UnitPlayer& player = *world.player;
};

}

TEST_F(VolleyTest, ArrangesItsBullets) {
    // The fan begins count / 2 steps below 0, in whole numbers: 2 steps of 10 degrees for five
    // bullets and also for four, so the four lack the one at 20. The circle puts 360 / 3 = 120
    // degrees between its bullets, beginning at the offset of 5.
    const struct {
        const char* volley;
        int count;
        std::vector<float> headings;
    } cases[] = {
        {R"("fixedArrange": true, "randomAngle": 10)", 5, {340, 350, 0, 10, 20}},
        {R"("fixedArrange": true, "randomAngle": 10)", 4, {340, 350, 0, 10}},
        {R"("initType": 2, "circleOffsetAngle": 5, "randomOffset": 0.001)", 3, {5, 125, 245}},
        {R"("initType": 8, "randomOffset": 0.001)", 2, {0, 180}},
    };
    for (const auto& row : cases) {
        world.manager->skills->abilityList.clear();
        Add(row.volley, R"("moveType": 2)", row.count);
        Shoot();
        world.Pass(0.04);
        std::vector<float> headings;
        for (const Ref<Bullet>& bullet : Flying())
            headings.push_back(std::round(bullet->GetTransform().EulerAngles().y));
        // A heading just below 360 is rounded up to 360, which is the same direction as 0.
        std::ranges::replace(headings, 360.0f, 0.0f);
        EXPECT_THAT(headings, testing::UnorderedElementsAreArray(row.headings)) << row.volley;
        player.RemAbility(1);
        EXPECT_TRUE(Flying().empty());
    }
}

TEST_F(VolleyTest, BeginsAnewWhereItsBulletsBelong) {
    Add(R"("fixedArrange": true)", R"("moveType": 2, "speed": 10)");
    // The third one is the first one's again.
    for (int volley = 0; volley < 3; ++volley) {
        Shoot();
        world.Pass(0.04);
        ASSERT_EQ(Flying().size(), 1u);
        // At speed 10 a new bullet gets about 0.4 away in 0.04 seconds. One that kept its place
        // from an earlier round would be more than 5 away.
        EXPECT_LT(engine::Length(Flying()[0]->GetTransform().Position()), 1) << volley;
        world.Pass(0.5);
        player.RemAbility(1);
    }
}

TEST_F(VolleyTest, HurtsTheOtherSideAsOftenAsItMay) {
    const Ref<UnitAI> enemy = world.AddEnemy({0, 0, 5}, [](UnitAI& unit) {
        unit.moveSpeed = 0;
        unit.hitPointFull = 100;
    });
    AbilityData& ability = Add("", R"("moveType": 2, "speed": 10)");
    ability.aStats.impactForce = 4;
    // The first hit uses the bullet up. At speed 10 it needs about half a second for the five
    // units, so it is gone well before the second is over.
    ability.bulletHitNum = 1;
    Shoot();
    world.Pass(1);
    EXPECT_EQ(enemy->hitPoint, 90);
    EXPECT_EQ(enemy->beatBack, 4);
    EXPECT_EQ(player.hitPoint, 100);
    EXPECT_TRUE(Flying().empty()) << "one hit was all it had";
}

TEST_F(VolleyTest, HitsAgainWhoStays) {
    const Ref<UnitAI> enemy = world.AddEnemy({0, 0, 0.2f}, [](UnitAI& unit) {
        unit.moveSpeed = 0;
        unit.hitPointFull = 100;
    });
    Add("", R"("moveType": 1, "hitCD": 0.5)");
    Shoot();
    // The first hit comes at once and the next ones 0.5 seconds apart, so about 0, 0.5 and 1.0
    // fall into this time: three times 10 off 100.
    world.Pass(1.4);
    EXPECT_EQ(enemy->hitPoint, 70);
    // The bullet still touches the enemy, but paused time must not bring the next hit nearer.
    world.manager->SetPasused(true);
    world.Pass(2);
    EXPECT_EQ(enemy->hitPoint, 70);
}

TEST_F(VolleyTest, FiresOneByOneAndGoesBack) {
    AbilityData& ability = Add("", R"("moveType": 2, "speed": 10)", 5);
    ability.emitInterval = 0.2f;
    ability.bulletTime = 2;
    Shoot();
    // Bullets leave at about 0, 0.2 and 0.4, which makes three by now. Those at 0.6 and 0.8 follow
    // during the next pass.
    world.Pass(0.5);
    EXPECT_EQ(Flying().size(), 3u);
    world.Pass(0.6);
    EXPECT_EQ(Flying().size(), 5u);
    world.Pass(2);
    EXPECT_TRUE(Flying().empty());
    // The volley's pool still has the two objects of its first spawn, so five bullets in a row
    // have not needed more volleys.
    EXPECT_EQ(ObjectPoolManager::GetTotalObjectCount(ObjectPoolManager::GetPoolID(ability.shootObject)), 2);
}

TEST_F(VolleyTest, NeedsSomebodyToAimAt) {
    Add(R"("initType": 6)", R"("moveType": 3, "speed": 10)");
    Shoot();
    world.Pass(0.1);
    EXPECT_TRUE(Flying().empty());
    // With its long cooldown the ability would not come round again by itself, so it is removed
    // and added anew once there is an enemy.
    player.RemAbility(1);
    const Ref<UnitAI> enemy = world.AddEnemy({-8, 0, 0}, [](UnitAI& unit) { unit.moveSpeed = 0; });
    Shoot();
    world.Pass(1);
    EXPECT_TRUE(enemy->IsDestroyed());
}

TEST_F(VolleyTest, RemovingAnAbilityEndsAllItsVolleys) {
    AbilityData& ability = Add("", R"("moveType": 2)");
    ability.cooldown = 0.1f;
    // The cooldown does not wait for the end of a volley, so a new one starts about every 0.1
    // seconds while the older ones still fly. The removal therefore has several volleys to find,
    // not just the last.
    ability.skillCDOnEnd = false;
    Shoot();
    world.Pass(0.5);
    EXPECT_GE(Flying().size(), 4u);
    player.RemAbility(1);
    EXPECT_TRUE(Flying().empty());
}

TEST_F(VolleyTest, EnemiesShootToo) {
    world.manager->Bullets = {
        ArenaWorld::Volley(1, R"("initType": 6, "range": 50, "lifeTime": 3)", R"("moveType": 2, "speed": 10)")};
    const Ref<UnitAI> archer = world.AddEnemy({12, 0, 0}, [](UnitAI& unit) {
        unit.moveSpeed = 0;
        unit.enableRangeAttack = true;
        unit.attackStats.damage = 25;
    });
    world.Pass(0.5);
    // At speed 10 the bullet needs more than a second for the 12 units, so it is still on its way
    // here. Its damage of 25 must not depend on the shooter being there when it hits.
    archer->GetObject().Destroy();
    world.Pass(1);
    EXPECT_EQ(player.hitPoint, 75) << "also when the archer is gone";
}

TEST_F(VolleyTest, NothingPilesUpWhileTheSameWaveComesAgain) {
    Effect& chill = world.AddEffect(3);
    chill.duration = 2;
    chill.triggerEffect = ArenaWorld::Template(R"({"name": "frost"})");
    AbilityData& ability = Add(R"("initType": 6)", R"("moveType": 3, "speed": 10)", 3);
    ability.cooldown = 0.3f;
    ability.aStats.effectID = 3;
    Shoot();
    // The most of each minute.
    std::array<int, 5> counts{};
    for (std::size_t second = 0; second < 300; ++second) {
        for (int i = 0; i < 4; ++i)
            world.AddEnemy({12, 0, 3.0f * static_cast<float>(i)}, 25);
        world.Pass(1, 0.05);
        // Dividing by 60 in whole numbers sorts the 300 seconds into minutes 0 to 4, and each
        // keeps its highest count.
        counts[second / 60] = std::max(counts[second / 60], static_cast<int>(engine::ObjectWorld::ObjectCount()));
    }
    // The first minute is left out, because the pools are still growing in it. After that the
    // waves should find their objects waiting; if just one object a second stayed behind, the last
    // minute would be about 180 above the second one.
    EXPECT_NEAR(counts[1], counts[4], 10);
}

TEST_F(VolleyTest, LaunchesOthersOnItsWay) {
    const Ref<UnitAI> enemy = world.AddEnemy({40, 0, 0}, [](UnitAI& unit) {
        unit.moveSpeed = 0;
        unit.hitPointFull = 100;
    });
    AbilityData& storm = world.AddAbility(2);
    storm.type = _AbilityType::All;
    storm.aStats.damage = 10;
    // The bullet's 1.3 seconds leave room for three launches of 10 each. The fourth would be due
    // at 1.7, when the bullet is already gone.
    Add("", R"("moveType": 2, "subSkill": 2, "firstSubSkill": 0.2, "subSkillCD": 0.5)").bulletTime = 1.3f;
    Shoot();
    world.Pass(3);
    EXPECT_EQ(enemy->hitPoint, 70) << "after 0.2, 0.7 and 1.2 seconds, and never without the bullet";
}

TEST_F(VolleyTest, TurnsToTheNextTarget) {
    // With 5 hit points the first enemy dies of one hit of 10. The second stands off the line
    // through the first, so the bullet reaches it only by turning.
    const Ref<UnitAI> first = world.AddEnemy({0, 0, 5}, 5), second = world.AddEnemy({6, 0, 5});
    first->moveSpeed = second->moveSpeed = 0;
    Add("", R"("moveType": 2, "speed": 20, "hitUnitReflect": true)").range = 30;
    Shoot();
    world.Pass(1);
    // The reference becomes empty once the object is gone, so it is tested before the unit is
    // asked; both cases count as dead.
    EXPECT_FALSE(first && !first->IsDestroyed());
    EXPECT_LT(second->hitPoint, 100);
}

TEST_F(VolleyTest, BeginsWhereItsTargetIs) {
    const Ref<UnitAI> near = world.AddEnemy({8, 0, 0}), far = world.AddEnemy({0, 0, -12});
    near->moveSpeed = far->moveSpeed = 0;
    const struct {
        const char* volley;
        std::vector<Vector3> places;
    } cases[] = {
        {R"("initType": 1)", {{0, 0, 0}}},
        {R"("initType": 4)", {{8, 0, 0}, {0, 0, -12}}},
        {R"("initType": 5)", {{8, 0, 0}}},
    };
    // The bullets get no speed, so they are still where they began. Type 1 starts at the player
    // and type 5 at the nearer enemy, 8 away and not 12, while type 4 may choose either of the
    // two.
    for (const auto& row : cases) {
        world.manager->skills->abilityList.clear();
        Add(row.volley, "");
        Shoot();
        world.Pass(0.04);
        ASSERT_EQ(Flying().size(), 1u);
        EXPECT_THAT(row.places, testing::Contains(Flying()[0]->GetTransform().Position())) << row.volley;
        player.RemAbility(1);
    }
}

TEST_F(VolleyTest, FollowsWhatBecomesOfItsOwner) {
    // A time of 9 keeps this one volley going through the whole test, so the changes below have to
    // reach a volley that is already running.
    Add(R"("synBulletPost": true)", "").bulletTime = 9;
    Shoot();
    world.Pass(0.5);
    EXPECT_EQ(Flying().size(), 1u);
    Effect growth;
    growth.ID = 1;
    growth.duration = -1;
    // The factor is added to 1, so a value of 1 doubles the size. In the same way the 2 further
    // bullets below join the one that is there and make three.
    growth.skillSizeMul = 1;
    player.ApplyEffect(growth, nullptr);
    world.Pass(1);
    EXPECT_EQ(Flying()[0]->GetTransform().LocalScale().x, 2);
    growth.skillBulletNumAdd = 2;
    player.ApplyEffect(growth, nullptr);
    world.Pass(1.1);
    EXPECT_EQ(Flying().size(), 3u);
}

TEST_F(VolleyTest, ABeamEndsAtItsFirstTargetOrGoesOn) {
    for (const bool goesThrough : {false, true}) {
        const Ref<UnitAI> first = world.AddEnemy({0, 0, 5}), second = world.AddEnemy({0, 0, 9});
        first->moveSpeed = second->moveSpeed = 0;
        world.manager->skills->abilityList.clear();
        Add("", "").shootObject = ArenaWorld::Template(
            R"({"name": "volley", "components": [{"type": "Vortak.ShootParticle"}], "children": [{"name": "bullet",
                "components": [{"type": "Vortak.Bullet"}, {"type": "engine.BoxCollider", "fields": {"trigger": true}},
                    {"type": "Vortak.BulletTrigger", "fields": {"isLaser": true, "shootThrough": )" +
            std::string(goesThrough ? "true" : "false") + "}}]}]}");
        Shoot();
        world.Pass(0.3);
        EXPECT_LT(first->hitPoint, 100);
        // The second enemy stands behind the first on the same line, so it is hurt only if the
        // beam goes on.
        EXPECT_EQ(second->hitPoint < 100, goesThrough);
        player.RemAbility(1);
        // Removed at once and not at a later frame, because the next round puts its own pair in
        // the same places.
        first->GetObject().DestroyNow();
        second->GetObject().DestroyNow();
    }
}

TEST_F(VolleyTest, ABeamIsSeenWhateverItsCollider) {
    // Has to come before the template below, whose text names the line renderer among its
    // components.
    engine::AddRenderTypes();
    Add("", "").shootObject = ArenaWorld::Template(R"({"name": "volley",
        "components": [{"type": "Vortak.ShootParticle"}], "children": [{"name": "bullet", "components": [
            {"type": "Vortak.Bullet"}, {"type": "engine.SphereCollider", "fields": {"trigger": true}},
            {"type": "Vortak.BulletTrigger", "fields": {"isLaser": true}}, {"type": "engine.LineRenderer"}]}]})");
    Shoot();
    world.Pass(0.3);
    const auto line = engine::Object::FindComponent<engine::LineRenderer>();
    ASSERT_TRUE(line);
    // The line begins at its own origin and runs forward for more than 1, although the collider is
    // a sphere and not a box.
    EXPECT_THAT(line->points, ElementsAre(Vector3(0), testing::Field(&Vector3::z, testing::Gt(1))));
}

TEST_F(VolleyTest, HitsAsFarAsItsParticleReaches) {
    engine::AddParticleTypes();
    const Ref<UnitAI> enemy = world.AddEnemy({3, 0, 0});
    enemy->moveSpeed = 0;
    Add("", "").shootObject = ArenaWorld::Template(R"({"name": "volley",
        "components": [{"type": "Vortak.ShootParticle"}], "children": [{"name": "bullet", "components": [
            {"type": "Vortak.Bullet"},
            {"type": "engine.BoxCollider", "fields": {"trigger": true}},
            {"type": "Vortak.BulletTrigger", "fields": {"synParticleSize": true}},
            {"type": "engine.ParticleSystem", "fields": {"plan": {"rate": 0, "bursts": [{"time": 0.5, "count": 1}],
                "speed": 0, "size": 8}}}]}]})");
    Shoot();
    // The only particle comes at 0.5 seconds, so until then the bullet has no size to hit with. At
    // size 8 it reaches 4 to each side, which takes in the enemy at 3.
    world.Pass(0.4);
    EXPECT_EQ(enemy->hitPoint, 100);
    world.Pass(0.3);
    EXPECT_EQ(enemy->hitPoint, 90);
}
