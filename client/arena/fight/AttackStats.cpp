/*
 * Scales an attack's numbers by its attacker's effects and turns them into one hit's damage, with
 * chance passed in so that equal input gives equal damage.
 */
#include "client/arena/fight/AttackStats.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/fight/Effect.h"

namespace Vortak {

void AttackStats::Init() {
    const Effect_DB& effects = ArenaContext::Get().Effects();
    effectIdx = effects.GetEffectIndex(effectID);
    selfEffectIdx = effects.GetEffectIndex(selfEffectID);
}

AttackStats AttackStats::With(const Effect& effects) const {
    // Works on a copy, so repeated calls on the stored stats do not pile up.
    AttackStats stats = *this;
    stats.damage *= 1 + effects.damageMul;
    stats.critChance *= 1 + effects.critChanceMul;
    stats.critMultiplier *= 1 + effects.critMultiplierMul;
    return stats;
}

void AttackStats::Fields(engine::FieldList& fields) {
    fields.Add("damage", &AttackStats::damage);
    fields.Add("critChance", &AttackStats::critChance);
    fields.Add("critMultiplier", &AttackStats::critMultiplier);
    fields.Add("onKillSkill", &AttackStats::onKillSkill);
    fields.Add("impactForce", &AttackStats::impactForce);
    fields.Add("effectID", &AttackStats::effectID);
    fields.Add("selfEffectID", &AttackStats::selfEffectID);
}

Damage DamageOf(const AttackStats& stats, float hitReduce, const DamageLimits& limits, float chance, float spread) {
    const bool isCritical = chance < stats.critChance;
    // Damage 10, a critical multiplier of 2, hitReduce 0.25 and spread 0.5 with the default limits
    // give 10 * 2 * 0.75 * 1 = 15.
    const float hit = stats.damage * (isCritical ? stats.critMultiplier : 1) * (1 - hitReduce) *
                      engine::Lerp(1 + limits.floor, 1 + limits.ceil, spread);
    // A level may allow more than a whole number can hold.
    const double amount = std::clamp<double>(hit, limits.min, limits.max) * limits.factor;
    // Converting a number outside the range of int is undefined, hence the second clamp. The
    // fraction is cut off.
    return {
        static_cast<int>(std::clamp<double>(amount, std::numeric_limits<int>::min(), std::numeric_limits<int>::max())),
        isCritical};
}

}
