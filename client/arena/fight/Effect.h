#pragma once

#include "engine/object/Asset.h"
#include "engine/object/Object.h"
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
// `EffectMembers` in Effect.cpp says of each member whether it is reset, copied and summed.
struct Effect : Item {
    std::string desp;
    bool showOnUI = true;
    float hitChance = 1;
    // 0 acts only at once, less than 0 never ends.
    float duration = 0;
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
    engine::Ref<engine::Object> triggerEffect;
    bool expired = false;
    engine::Ref<Unit> srcUnit;
    int srcAbility = 0;

    bool Applicable() const { return ID >= 0 && hitChance > 0; }
    void Reset();
    Effect Clone() const;
    // A boss is neither stunned nor frozen.
    void Sum(const Effect& other, bool isBoss);
    static void Fields(engine::FieldList& fields);
};

// The level's table of effects. Ids become places in it once, when their owner starts.
class Effect_DB : public engine::Asset {
public:
    std::vector<Effect> effectList;

    // -1 when there is none.
    int GetEffectIndex(int id) const;
    int GetEffectID(int index) const;
    // None for the first place and for those outside.
    std::optional<Effect> CloneItem(int index) const;
    static void Fields(engine::FieldList& fields);
};

}
