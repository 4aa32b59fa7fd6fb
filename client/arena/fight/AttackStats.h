#pragma once

#include "engine/object/Fields.h"

namespace Vortak {

struct Effect;
class Unit;

// How hard an attack hits, and what it sets off.
struct AttackStats {
    float damage = 0;
    float critChance = 0;
    float critMultiplier = 2;
    int onKillSkill = 0;
    float impactForce = 0;
    // What the target gets, and what the attacker gets from his own bullet. The places in the level's table are found
    // by `Init`.
    int effectID = -1, effectIdx = -1;
    int selfEffectID = -1, selfEffectIdx = -1;

    void Init();
    // As an attacker with these effects has them.
    AttackStats With(const Effect& effects) const;
    static void Fields(engine::FieldList& fields);
};

// One attack on its way.
struct AttackInstance {
    // None once it is gone: such an attack still hurts, and nobody is rewarded.
    engine::Ref<Unit> srcUnit;
    AttackStats aStats;
    bool isAOE = false;
    float aoeDistance = 0;
};

// What the level allows a hit to do.
struct DamageLimits {
    float min = 0, max = std::numeric_limits<float>::max();
    // After these two.
    float factor = 1;
    // How far chance lowers and raises a hit.
    float floor = -0.1f, ceil = 0.1f;
};

struct Damage {
    int amount = 0;
    bool isCritical = false;
};

// `chance` decides whether it is critical, `spread` how strong it is; both are 0 to 1.
Damage DamageOf(const AttackStats& stats, float hitReduce, const DamageLimits& limits, float chance, float spread);

}
