/*
 * Checks the arithmetic of a single hit, with the two random numbers passed in so that each result
 * is fixed. DamageOf turns attack stats, armour and limits into a whole amount, and
 * AttackStats::With applies an attacker's effects beforehand.
 */
#include "client/arena/fight/AttackStats.h"

#include "client/arena/fight/Effect.h"

using namespace Vortak;

TEST(Damage, FollowsTheAttackTheArmourAndTheLevelsLimits) {
    constexpr float Middle = 0.5f;
    // A spread from 0 to 1 maps to 90 to 110 percent. A hit is critical only while chance is below
    // critChance, so 0.29 is and 0.3 is not. Fractions are cut: 10 less a quarter is 7.5, which
    // gives 7. The limit comes before the factor, 50 to 20 to 60, and a huge amount stops at the
    // largest int.
    const struct {
        const char* what;
        AttackStats stats;
        float reduce;
        DamageLimits limits;
        float chance, spread;
        int amount;
        bool isCritical = false;
    } cases[] = {
        {"as it is", {.damage = 10}, 0, {}, 0, Middle, 10},
        {"the weakest and the strongest chance", {.damage = 100}, 0, {}, 0, 0, 90},
        {"", {.damage = 100}, 0, {}, 0, 1, 110},
        {"toward zero", {.damage = 9.99f}, 0, {}, 0, Middle, 9},
        {"critical", {.damage = 10, .critChance = 0.3f}, 0, {}, 0.29f, Middle, 20, true},
        {"not critical", {.damage = 10, .critChance = 0.3f}, 0, {}, 0.3f, Middle, 10},
        {"armour", {.damage = 10}, 0.25f, {}, 0, Middle, 7},
        {"limited before the factor", {.damage = 50}, 0, {.max = 20, .factor = 3}, 0, Middle, 60},
        {"at least", {.damage = 1}, 0, {.min = 5}, 0, Middle, 5},
        {"more than a number holds", {.damage = 1e20f}, 0, {}, 0, Middle, 2147483647},
    };
    for (const auto& row : cases) {
        const Damage damage = DamageOf(row.stats, row.reduce, row.limits, row.chance, row.spread);
        EXPECT_EQ(damage.amount, row.amount) << row.what;
        EXPECT_EQ(damage.isCritical, row.isCritical) << row.what;
    }
}

TEST(Damage, AnAttackersEffectsMultiplyIt) {
    Effect effects;
    // The values are added to one, not used as factors: 10 × 1.5 is 15, 0.2 × 2 is 0.4, and the
    // default critical multiplier of 2 × 1.25 is 2.5.
    effects.damageMul = 0.5f;
    effects.critChanceMul = 1;
    effects.critMultiplierMul = 0.25f;
    const AttackStats stats = AttackStats{.damage = 10, .critChance = 0.2f}.With(effects);
    EXPECT_FLOAT_EQ(stats.damage, 15);
    EXPECT_FLOAT_EQ(stats.critChance, 0.4f);
    EXPECT_FLOAT_EQ(stats.critMultiplier, 2.5f);
}
