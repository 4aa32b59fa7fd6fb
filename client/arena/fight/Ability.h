#pragma once

#include "client/arena/fight/AttackStats.h"
#include "client/arena/fight/Effect.h"
#include "engine/base/Colour.h"

namespace Vortak {

class Bullet;
class ShootParticle;

enum class _AbilityType { AOE, AOESelf, All, Self, Movement, Bullet, Collect };
enum class _MoveType { Blink, Dash, Teleport };

// One skill. The table's are never fired: each unit has copies of its own, and their numbers are scaled by the sum of
// the effects on that unit.
class Ability : public Item, public engine::Mortal {
public:
    std::string desp;
    _AbilityType type = _AbilityType::AOE;
    bool autoLaunchWhenGot = false;
    _MoveType moveType = _MoveType::Blink;
    float duration = 0.2f;
    float cost = 0;
    float cooldown = 0.15f;
    AttackStats aStats;
    float range = 20;
    int effectID = -1;
    int bulletCount = 1;
    float bulletTime = 5, emitInterval = 0;
    int bulletHitNum = -1;
    engine::Ref<engine::Object> shootObject;
    engine::Colour hitColor{1, 1, 1, 1};
    int onHitSkill = 0;
    bool skillCDOnEnd = true, enableCDMul = true;
    bool enableskillSizeMul = true, enableskillSpeedMul = true, enableskillTimeMul = true, enablesIntervalMul = true;
    bool enableSkillBulletNumAdd = true, enableSkillRangeMul = true, enableSkillHitNumAdd = true;
    int launchSFX = -1;

    // The time of its last use; 0 before the first.
    float currentCD = 0;
    // Added by a bullet, and fired by bullets alone.
    bool isSubSkill = false;
    engine::Ref<ShootParticle> emiter;
    engine::Ref<Unit> owner;

    static void Fields(engine::FieldList& fields);

    Ability() = default;
    // A copy of its settings, without an owner and never used.
    Ability(const Ability& other);

    void Init(Unit& newOwner);
    // From a bullet it starts there, else at the owner.
    void Activate(engine::Vector3 place, bool useCostNCD, const engine::Ref<Bullet>& parentBullet);
    bool IsCDOk() const;
    float GetCooldown() const;
    float GetRange() const;
    float GetBulletTime() const;
    float GetBulletIntervalTime() const;
    int GetBulletCount() const;
    AttackStats GetRuntimeAttackStats() const;
    // Empty, or what is in the way.
    std::string IsReady() const;
    void DestroyEmiter();
    std::string Describe() const override { return "ability " + std::to_string(ID); }
};

class Ability_DB : public engine::Asset {
public:
    std::vector<Ability> abilityList;

    std::unique_ptr<Ability> CloneItem(int id) const;
    static void Fields(engine::FieldList& fields);
};

}
