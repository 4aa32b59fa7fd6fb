#pragma once

#include "engine/object/Fields.h"

namespace Vortak {

class Effect_DB;
class Unit;

// How hard an attack hits, and what it sets off.
struct AttackStats {
    float damage = 0;
    float critChance = 0;
    float critMultiplier = 2;
    // Abilities and effects by their ids; the places in the table are found by `Init`.
    int onKillSkill = 0;
    float impactForce = 0;
    int effectID = -1, effectIdx = -1;
    int selfEffectID = -1, selfEffectIdx = -1;

    void Init(const Effect_DB& effects);
    static void Fields(engine::FieldList& fields);
};

// One attack on its way. What lands is a copy, so each hit has its own numbers.
struct AttackInstance {
    // None once it is gone: such an attack still hurts, and nobody is rewarded.
    engine::Ref<Unit> srcUnit;
    AttackStats aStats;
    bool isAOE = false;
    float aoeDistance = 0;
};

}
