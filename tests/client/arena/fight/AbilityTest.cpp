/*
 * Puts abilities into the hands of an ArenaWorld's player and checks when they are ready, whom
 * they hurt, where they carry him and how he launches them. A test registers ability data by
 * number with Add, lets the player take it up with Launch or AddAbility, moves time on with
 * world.Pass and then reads hit points or positions. Both bounds of the random damage are zero in
 * the fixture, so an ability of 10 damage costs its target exactly 10.
 */
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;
using engine::Ref;
using engine::Vector3;
using enum _AbilityType;

namespace {

class AbilityTest : public testing::Test {
protected:
    // Somebody who always hits for whole numbers.
    AbilityTest() { world.manager->DamageFloatCeil = world.manager->DamageFloatFloor = 0; }

    // The cooldown of 1000 seconds outlasts each test, so an ability fires once unless a test
    // shortens it. The reference lets the caller change the data before the player takes it up.
    AbilityData& Add(int id, _AbilityType type) {
        AbilityData& ability = world.AddAbility(id);
        ability.type = type;
        ability.cooldown = 1000;
        ability.skillCDOnEnd = false;
        ability.aStats.damage = 10;
        return ability;
    }
    // The id has to be registered with Add first: for an unknown one AddAbility returns nothing,
    // and this would dereference it.
    void Launch(int id) { player.LaunchAbility(*player.AddAbility(id)); }

    // Has to stand before player, which is bound to a unit inside it while the members are
    // initialised in this order.
    ArenaWorld world;
    UnitPlayer& player = *world.player;
};

}

TEST_F(AbilityTest, TheCooldownMayWaitForTheVolley) {
    Effect quick;
    quick.skillCDMul = -0.5f;
    quick.ID = 1;
    quick.duration = -1;
    // The 8 of the first row equals 2 + 5 + 5 × 0.2, and the effect halves the whole sum, not just
    // the 2. Without skillCDOnEnd only the 2 counts, and neither enableCDMul = false nor a magnet
    // lets the effect in.
    const struct {
        const char* what;
        AbilityData data;
        float plain, quick;
    } cases[] = {
        {"with its volley", {.cooldown = 2, .bulletCount = 5, .bulletTime = 5, .emitInterval = 0.2f}, 8, 4},
        {"alone", {.cooldown = 2, .skillCDOnEnd = false}, 2, 1},
        {"whatever the owner's effects", {.cooldown = 2, .skillCDOnEnd = false, .enableCDMul = false}, 2, 2},
        {"a magnet", {.type = Collect, .cooldown = 2, .bulletCount = 5}, 2, 2},
    };
    for (const auto& row : cases) {
        Ability ability(row.data);
        ability.owner = player;
        // The effect of the row before has no end, and would otherwise spoil this row's plain
        // cooldown.
        player.ClearAllEffect();
        EXPECT_FLOAT_EQ(ability.GetCooldown(), row.plain) << row.what;
        player.ApplyEffect(quick, nullptr);
        EXPECT_FLOAT_EQ(ability.GetCooldown(), row.quick) << row.what;
    }
}

TEST_F(AbilityTest, IsReadyOnceItsCooldownIsOver) {
    Ability ability({.cooldown = 2, .skillCDOnEnd = false});
    ability.owner = player;
    EXPECT_TRUE(ability.IsCDOk()) << "never used";
    // The client may have run for days.
    for (const double start : {10.0, 1e6}) {
        // At 1e6 neighbouring floats lie 0.0625 apart, too coarse to tell 1.98 from 2.02 seconds,
        // so the late start shows whether the clock keeps its precision.
        world.manager->CurrTime = start;
        player.LaunchAbility(ability);
        world.Pass(1.98);
        EXPECT_FALSE(ability.IsCDOk()) << start;
        world.Pass(0.04);
        EXPECT_TRUE(ability.IsCDOk()) << start;
    }
}

TEST_F(AbilityTest, HurtsWhomItReaches) {
    const Ref<UnitAI> near = world.AddEnemy({3, 0, 0}), far = world.AddEnemy({40, 0, 0});
    const struct {
        _AbilityType type;
        int near, far, own;
    } cases[] = {{AOE, 90, 100, 100}, {AOESelf, 80, 100, 100}, {All, 70, 90, 100}, {Self, 70, 90, 90}};
    // Hit points run on from row to row, so each row shows the sum of all launches so far: near
    // goes 100, 90, 80, 70 and stays there, because Self hurts its owner alone. With a range of
    // 10, the enemy at 40 is reached by All only.
    int id = 0;
    for (const auto& row : cases) {
        Add(++id, row.type).range = 10;
        Launch(id);
        EXPECT_EQ(near->hitPoint, row.near) << id;
        EXPECT_EQ(far->hitPoint, row.far) << id;
        EXPECT_EQ(player.hitPoint, row.own) << id;
    }
}

TEST_F(AbilityTest, MovesItsOwner) {
    // He looks along x now. Blink and Dash go the full range ahead and ignore the given point,
    // while Teleport goes to the point itself, without its height and no farther than the range:
    // (0, 5, 25) becomes (0, 0, 10).
    player.GetTransform().SetRotation(engine::Euler(0, 90, 0));
    const struct {
        _MoveType type;
        Vector3 towards, to;
    } cases[] = {
        {_MoveType::Blink, {0, 0, 9}, {10, 0, 0}},
        {_MoveType::Teleport, {0, 5, 25}, {0, 0, 10}},
        {_MoveType::Teleport, {0, 5, 6}, {0, 0, 6}},
        {_MoveType::Dash, {0, 0, 9}, {10, 0, 0}},
    };
    for (const auto& row : cases) {
        player.GetTransform().SetPosition(Vector3(0));
        Ability ability({.type = Movement, .moveType = row.type, .range = 10});
        ability.Init(player);
        ability.Activate(row.towards, false);
        EXPECT_EQ(player.IsDashing(), row.type == _MoveType::Dash);
        world.Pass(0.3);
        EXPECT_LT(engine::Distance(player.GetTransform().Position(), row.to), 1e-3f) << static_cast<int>(row.type);
        EXPECT_FALSE(player.IsDashing());
    }
}

TEST_F(AbilityTest, AMagnetPullsForAMoment) {
    Add(1, Collect).range = 25;
    Launch(1);
    EXPECT_EQ(player.collectRangeSkill, 25);
    // The wider range is gone after 0.04 seconds, though the ability itself cools down for 1000.
    world.Pass(0.04);
    EXPECT_EQ(player.collectRangeSkill, 0);
}

TEST_F(AbilityTest, IsLaunchedByItsPlace) {
    Add(1, All);
    // Self would hurt the player, so it does no damage here.
    Add(2, Self).aStats.damage = 0;
    player.SetupAbility({}, true);
    // Places count from 0, so place 1 holds ability 2 and place 2 is empty. After that, -1 finds
    // only ability 1 ready, and a second -1 finds nothing, as both are cooling down.
    EXPECT_EQ(player.LaunchAbility(1)->ID, 2);
    EXPECT_FALSE(player.LaunchAbility(2));
    EXPECT_EQ(player.LaunchAbility(-1)->ID, 1) << "the first that is ready";
    EXPECT_FALSE(player.LaunchAbility(-1));
}

TEST_F(AbilityTest, UnitsFireWhatIsReady) {
    const Ref<UnitAI> enemy = world.AddEnemy({3, 0, 0}, 1000);
    AbilityData& again = Add(1, All);
    again.cooldown = 0.5f;
    Add(2, All).autoLaunchWhenGot = true;
    player.AddAbility(2);
    EXPECT_EQ(enemy->hitPoint, 990) << "at once, and never again";
    // Taking up an ability he already has gives back the same one and does not fire it again; the
    // 960 below would be lower otherwise.
    EXPECT_EQ(player.AddAbility(2), player.AddAbility(2));
    EXPECT_FALSE(player.AddAbility(9));
    player.AddAbility(1);
    world.Pass(1.1);
    EXPECT_EQ(enemy->hitPoint, 960) << "after 0, 0.52 and 1.04 seconds";
    player.RemAbility(1);
    world.Pass(1);
    EXPECT_EQ(enemy->hitPoint, 960);
}
