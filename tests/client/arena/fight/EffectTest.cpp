/*
 * Follows effects from their table to the unit they act on. The first tests look at Effect_DB and
 * at how an Effect is copied, reset and summed, without any arena. The later ones clone an effect
 * from the arena's table, apply it to the player and let time pass, to see what it changes, who
 * hears of it and when it ends.
 */
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;

TEST(EffectTable, FindsItsEffectsAndKeepsTheFirst) {
    Effect_DB table;
    // Entry 2 keeps the default id, and 7 stands there twice, so a search has to stop at entry 1.
    table.effectList.resize(4);
    table.effectList[0].ID = 5;
    table.effectList[1].ID = 7;
    table.effectList[3].ID = 7;
    EXPECT_EQ(table.GetEffectIndex(7), 1);
    EXPECT_EQ(table.GetEffectIndex(8), -1);
    EXPECT_EQ(table.GetEffectID(0), 5);
    EXPECT_EQ(table.GetEffectID(-1), 0);
    EXPECT_EQ(table.GetEffectID(4), 0);
    EXPECT_EQ(table.CloneItem(1)->ID, 7);
    // Index 0 counts as outside for CloneItem, although GetEffectID reads that entry.
    for (const int outside : {-1, 0, 4})
        EXPECT_FALSE(table.CloneItem(outside)) << outside;
}

TEST(Effect, ACopyAlwaysTakesHoldAndPushesAsHardAsItHits) {
    Effect effect;
    effect.ID = 3;
    effect.hitChance = 0.3f;
    effect.damageMul = 0.5f;
    effect.beatBackMul = 2;
    effect.onContact = true;
    effect.duration = 4;
    // The copy's beatBackMul is taken from damageMul, so the 2 gives way to 0.5. Its hitChance
    // becomes 1 and onContact is dropped, while the duration is kept.
    const Effect copy = effect.Clone();
    EXPECT_EQ(copy.hitChance, 1);
    EXPECT_EQ(copy.beatBackMul, 0.5f);
    EXPECT_EQ(copy.duration, 4);
    EXPECT_FALSE(copy.onContact);

    // Reset clears what the effect does, such as duration and damageMul, but leaves hitChance and
    // onContact, which say how it is passed on.
    effect.Reset();
    EXPECT_EQ(effect.hitChance, 0.3f);
    EXPECT_TRUE(effect.onContact);
    EXPECT_EQ(effect.duration, 0);
    EXPECT_EQ(effect.damageMul, 0);
}

TEST(Effect, SumsAllThatIsReadAnywhere) {
    Effect one;
    one.damageMul = one.skillIntervalMul = one.addHpOnKill = 0.5f;
    one.restoreEnergy = 2;
    one.skillHitNumAdd = 1;
    one.stun = one.invincible = true;
    // The second argument of Add says whether the sum is for a boss: a boss takes no stun, but
    // does become invincible.
    Effect sum, bossSum;
    for (int i = 0; i < 2; ++i) {
        sum.Add(one, false);
        bossSum.Add(one, true);
    }
    EXPECT_EQ(sum.damageMul, 1);
    EXPECT_EQ(sum.skillIntervalMul, 1);
    EXPECT_EQ(sum.addHpOnKill, 1);
    EXPECT_EQ(sum.restoreEnergy, 4);
    EXPECT_EQ(sum.skillHitNumAdd, 2);
    EXPECT_TRUE(sum.stun);
    EXPECT_FALSE(bossSum.stun);
    EXPECT_TRUE(bossSum.invincible);
}

namespace {

class EffectsInForceTest : public testing::Test {
protected:
    // An unknown id has index -1, for which CloneItem gives nothing, and ApplyEffect answers that
    // with false. The optional ability is the one the effect belongs to and leaves with.
    bool Apply(int id, const AbilityData* by = nullptr) {
        const Effect_DB& table = arena.Effects();
        return world.player->ApplyEffect(table.CloneItem(table.GetEffectIndex(id)), by);
    }

    ArenaWorld world;
    ArenaContext& arena = ArenaContext::Get();
};

}

TEST_F(EffectsInForceTest, OneActsAtOnceTheOtherForItsTime) {
    Effect& heal = world.AddEffect(1);
    // 0.255 of 100 is 25.5, cut to 25, so 10 becomes 35. With no duration set, the effect acts
    // once and is not kept.
    heal.addHpPercent = 0.255f;
    world.player->hitPoint = 10;
    EXPECT_TRUE(Apply(1));
    EXPECT_EQ(world.player->hitPoint, 35) << "toward zero";
    EXPECT_FALSE(world.player->HasEffect(1));

    Effect& haste = world.AddEffect(2);
    haste.duration = 1;
    haste.speedMul = 0.5f;
    Effect& ever = world.AddEffect(3);
    ever.duration = -1;
    ever.speedMul = 0.25f;
    Apply(2);
    Apply(3);
    // The effects in force are added before they multiply: 1 + 0.5 + 0.25. When haste ends, 1.25
    // remains.
    EXPECT_EQ(world.player->GetSpeedMultiplier(), 1.75f);
    world.manager->SetPasused(true);
    // Twice the duration of haste goes by, and it still holds, because a pause stops the
    // countdown.
    world.Pass(2);
    EXPECT_TRUE(world.player->HasEffect(2));
    world.manager->SetPasused(false);
    world.Pass(1.1);
    EXPECT_EQ(world.player->GetSpeedMultiplier(), 1.25f);
    EXPECT_FALSE(Apply(99));
}

TEST_F(EffectsInForceTest, SmallHealsAddUp) {
    Effect& slow = world.AddEffect(1);
    slow.duration = 2;
    // Three points come per second, so a single frame's share is less than one. The fractions have
    // to be collected, or cutting each share to a whole number would heal nothing.
    slow.restoreHitPoint = 3;
    slow.restoreEnergy = 2;
    world.player->hitPoint = 50;
    world.player->energy = 0;
    Apply(1);
    world.Pass(1.01);
    EXPECT_EQ(world.player->hitPoint, 53);
    EXPECT_EQ(world.player->energy, 2);
}

TEST_F(EffectsInForceTest, AStunRunsDownAndGoesWithItsAbility) {
    Effect& stun = world.AddEffect(1);
    stun.duration = 0.5f;
    stun.stun = true;
    Apply(1);
    EXPECT_TRUE(world.player->IsStunned());
    world.Pass(0.6);
    EXPECT_FALSE(world.player->IsStunned());

    // With a duration of -1 time never ends the stun, so only the removal of its ability can.
    stun.duration = -1;
    world.AddAbility(4).cooldown = 1000;
    AbilityData& skill = *world.player->AddAbility(4);
    Apply(1, &skill);
    world.player->RemAbility(4);
    EXPECT_FALSE(world.player->IsStunned());
}

TEST_F(EffectsInForceTest, WhoeverShowsThemHearsOfThemAndOfTheirEnd) {
    // The listener shares the very effect that is in force, and so can see expired turn true later
    // without a second event.
    std::vector<std::shared_ptr<const Effect>> shown;
    const auto heard = arena.events.onGainEffect.Subscribe(
        engine::Event<std::shared_ptr<const Effect>>::Handler([&](auto effect) { shown.push_back(effect); }));
    world.AddEffect(1).duration = 0.5f;
    Effect& hidden = world.AddEffect(2);
    hidden.duration = 1;
    hidden.showOnUI = false;
    Apply(1);
    Apply(2);
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_FALSE(shown[0]->expired);
    world.Pass(0.6);
    EXPECT_TRUE(shown[0]->expired);
}

TEST_F(EffectsInForceTest, OneSeesThemForAsLongAsTheyHold) {
    Effect& glow = world.AddEffect(1);
    glow.duration = 0.5f;
    glow.triggerEffect = ArenaWorld::Template(R"({"name": "glow"})");
    Apply(1);
    const engine::Transform& figure = world.player->GetTransform();
    ASSERT_EQ(figure.ChildCount(), 1);
    EXPECT_EQ(figure.Child(0).GetObject().Name(), "glow(Clone)");
    world.Pass(0.6);
    // The figure made from the template hangs below the player while the effect lasts, and goes
    // with it.
    EXPECT_EQ(figure.ChildCount(), 0);
}
