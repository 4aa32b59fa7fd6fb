#pragma once

#include "engine/assets/ObjectTemplate.h"
#include "engine/ui/Sprite.h"

namespace Vortak {

class Unit;

// What abilities and effects have in common.
struct Item {
    int ID = -1;
    std::string name;
    engine::Ref<engine::Sprite> icon;

    static void Fields(engine::FieldList& fields);
};

// A change to a unit, for a time or at once. A unit sums those in force on it into one record of the same kind.
// Effect.cpp says of each member whether it is cleared, copied and summed.
struct Effect : Item {
    std::string desp;
    bool showOnUI = true;
    float hitChance = 1;
    // 0 acts only at once, less than 0 never ends.
    float duration = 0;
    // A second.
    int restoreHitPoint = 0;
    float restoreEnergy = 0;
    float speedMul = 0;
    bool stun = false, frozen = false, invincible = false;
    // Came from an enemy's touch and ends with it.
    bool onContact = false;
    float addHpPercent = 0, addHpOnKill = 0;
    float expMul = 0, hpMul = 0, hpRestoreMul = 0;
    float skillCDMul = 0, skillSizeMul = 0, skillSpeedMul = 0, skillTimeMul = 0, skillIntervalMul = 0;
    int skillBulletNumAdd = 0;
    float skillRangeMul = 0;
    int skillHitNumAdd = 0;
    float beatBackMul = 0, damageMul = 0, critChanceMul = 0, critMultiplierMul = 0, pickRangeMul = 0;
    engine::Ref<engine::ObjectTemplate> triggerEffect;
    bool expired = false;
    engine::Ref<Unit> srcUnit;
    int srcAbility = 0;

    bool Applicable() const { return ID >= 0 && hitChance > 0; }
    // What can be summed; who it is stays.
    void Reset();
    // For a unit: it always takes hold there.
    Effect Clone() const;
    // A boss is neither stunned nor frozen.
    void Add(const Effect& other, bool toBoss);
    static void Fields(engine::FieldList& fields);
};

// The level's table. Whoever applies effects looks their places up once, when it starts.
class Effect_DB : public engine::Asset {
public:
    std::vector<Effect> effectList;

    // -1 when there is none.
    int GetEffectIndex(int id) const;
    // 0 outside the table.
    int GetEffectID(int index) const;
    // None for the first place, and for those outside.
    std::optional<Effect> CloneItem(int index) const;
    static void Fields(engine::FieldList& fields);
};

}
