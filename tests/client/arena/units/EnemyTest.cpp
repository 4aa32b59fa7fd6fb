/*
 * Puts enemies near the player of a test arena, lets time pass and checks how they move, touch,
 * explode and go. The function given to AddEnemy sets up a unit; a moveSpeed of 0 keeps the
 * distance fixed where touch is what counts. Death shows in two steps: IsDestroyed turns true
 * first, and the reference becomes empty once the unit has been removed.
 */
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;
using engine::Ref;
using engine::Vector3;

namespace {

class EnemyTest : public testing::Test {
protected:
    ArenaWorld world;
    // Bound to the world above, which therefore has to be declared first.
    UnitPlayer& player = *world.player;
};

}

TEST_F(EnemyTest, ComesOverTheGroundAndStopsBeforeOthers) {
    const Ref<UnitAI> first = world.AddEnemy({3, 0.5f, 0}), second = world.AddEnemy({5, 0.5f, 0});
    world.Pass(2);
    const Vector3 place = first->GetTransform().Position();
    EXPECT_LT(engine::Length(place), 1.01f);
    EXPECT_NEAR(place.y, 0, 0.01f);
    // The second has the same goal but must stop short of the first, while it still faces the
    // player.
    EXPECT_GT(engine::Distance(second->GetTransform().Position(), place), 0.5f);
    EXPECT_GT(engine::Dot(second->GetTransform().Forward(), {-1, 0, 0}), 0.9f);
}

TEST_F(EnemyTest, StandsWhileItIsStunned) {
    const Ref<UnitAI> enemy = world.AddEnemy({20, 0, 0});
    Effect stun;
    stun.ID = 1;
    stun.duration = 1;
    stun.frozen = true;
    enemy->ApplyEffect(stun, nullptr);
    const auto distance = [&] { return engine::Length(enemy->GetTransform().Position()); };
    world.Pass(0.9);
    EXPECT_NEAR(distance(), 20, 0.01f);
    world.Pass(1.2);
    // 2.1 seconds less 1 of stun leave 1.1 for walking: 20 - 14.5 = 5.5, a speed of about 5.
    EXPECT_NEAR(distance(), 14.5f, 0.6f);
}

TEST_F(EnemyTest, HurtsByTouchAgainAndAgainButNotDuringAPause) {
    // Without this the player's own wait after a hit would swallow some of the touches.
    player.DamageCd = 0;
    const Ref<UnitAI> enemy = world.AddEnemy({0.5f, 0, 0}, [](UnitAI& unit) {
        unit.enableContactAttack = true;
        unit.contactAttackStats.damage = 10;
        unit.contactCooldown = 0.5f;
        unit.moveSpeed = 0;
    });
    world.manager->SetPasused(true);
    world.Pass(1);
    EXPECT_EQ(player.hitPoint, 100);
    world.manager->SetPasused(false);
    world.Pass(1.2);
    // Touches at about 0, 0.5 and 1 second take 10 each: 100 - 30 = 70. The second spent in the
    // pause adds none.
    EXPECT_EQ(player.hitPoint, 70);
}

TEST_F(EnemyTest, TouchesThePlayerAndNotWhatIsAroundHim) {
    const auto around =
        engine::Object::Create("around", &player.GetTransform())->AddComponent<engine::SphereCollider>();
    around->SetTrigger(true);
    // The enemy at 5 stands inside this radius of 8 but away from the player's body. It would
    // explode if the trigger counted as a touch.
    around->SetRadius(8);
    const Ref<UnitAI> enemy = world.AddEnemy({5, 0, 0}, [](UnitAI& unit) {
        unit.explodeDamage = 10;
        unit.moveSpeed = 0;
    });
    world.Pass(0.2);
    EXPECT_FALSE(enemy->IsDestroyed());
    EXPECT_EQ(player.hitPoint, 100);
}

TEST_F(EnemyTest, ItsTouchHoldsWhileItIsNear) {
    Effect& slow = world.AddEffect(4);
    // With -1 no time runs out for the effect in this test, so it is the lost touch that ends it.
    // The multiplier is 1 - 0.5 = 0.5 until then.
    slow.duration = -1;
    slow.speedMul = -0.5f;
    const Ref<UnitAI> enemy = world.AddEnemy({0.5f, 0, 0}, [](UnitAI& unit) {
        unit.contactEffects = {1};
        unit.moveSpeed = 0;
    });
    world.Pass(0.1);
    EXPECT_EQ(player.GetSpeedMultiplier(), 0.5f);
    enemy->GetTransform().SetPosition({1.6f, 0, 0});
    world.Pass(0.1);
    EXPECT_EQ(player.GetSpeedMultiplier(), 1);
}

TEST_F(EnemyTest, ABombHurtsTwice) {
    const Ref<UnitAI> bomb = world.AddEnemy({0.5f, 0, 0}, [](UnitAI& unit) {
        unit.explodeDamage = 20;
        unit.moveSpeed = 0;
    });
    world.Pass(0.1);
    EXPECT_TRUE(bomb->IsDestroyed());
    // DamageCd is left as it is here, and still both blows of 20 count: 100 - 20 - 20 = 60.
    EXPECT_EQ(player.hitPoint, 60) << "directly, and by the explosion beside him";
    world.Pass(0.4);
    EXPECT_FALSE(bomb);
}

TEST_F(EnemyTest, GoesAlsoWhenTheArenaWasHiddenMeanwhile) {
    const Ref<UnitAI> enemy = world.AddEnemy({9, 0, 0});
    enemy->Die();
    world.Pass(0.1);
    // Hidden after its death but before its removal. What is left of that must be taken up when it
    // is shown again, or the unit would stay in the arena's count.
    enemy->GetObject().SetActive(false);
    world.Pass(0.5);
    enemy->GetObject().SetActive(true);
    world.Pass(0.4);
    EXPECT_FALSE(enemy);
    EXPECT_EQ(world.arena.units.GetUnitCount(), 0);
}

TEST_F(EnemyTest, LivesAndWaitsByTheArenasClock) {
    const Ref<UnitAI> fly = world.AddEnemy({50, 0, 0}, [](UnitAI& unit) { unit.liftTime = 1; });
    world.manager->SetPasused(true);
    world.Pass(2);
    world.manager->SetPasused(false);
    // 0.9 seconds of its life of 1 are used up; the 2 in the pause do not count.
    world.Pass(0.9);
    EXPECT_FALSE(fly->IsDestroyed());
    world.Pass(0.2);
    EXPECT_TRUE(fly->IsDestroyed());

    for (const bool isRandom : {false, true}) {
        const Ref<UnitAI> shooter = world.AddEnemy({50, 0, 0}, [&](UnitAI& unit) {
            unit.randFirstAttackDelay = isRandom;
            unit.firstAttackDelay = 2;
        });
        // Read directly after AddEnemy, so the setup has been taken into account by the time it
        // returns. The random delay is merely required not to be negative.
        EXPECT_EQ(shooter->currentCD == 2, !isRandom);
        EXPECT_GE(shooter->currentCD, 0);
    }
}
