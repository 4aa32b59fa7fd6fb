#pragma once

#include "client/arena/fight/AttackStats.h"
#include "client/arena/fight/Effect.h"
#include "engine/base/Colour.h"

namespace Vortak {

class Bullet;
class ShootParticle;

enum class _AbilityType { AOE, AOESelf, All, Self, Movement, Bullet, Collect };
enum class _MoveType { Blink, Dash, Teleport };

// A skill as the level's designer fills it in.
struct AbilityData : Item {
    std::string desp;
    _AbilityType type = _AbilityType::AOE;
    // Once, instead of whenever it is ready.
    bool autoLaunchWhenGot = false;
    _MoveType moveType = _MoveType::Blink;
    // Of a dash.
    float duration = 0.2f;
    float cost = 0;
    float cooldown = 0.15f;
    AttackStats aStats;
    // Of an area, a move, the search for targets or the pull on pick-ups.
    float range = 20;
    // What the owner gets.
    int effectID = -1;
    int bulletCount = 1;
    float bulletTime = 5;
    // Between single bullets; 0 fires all at once.
    float emitInterval = 0;
    // 0 or less: no limit.
    int bulletHitNum = -1;
    engine::Ref<engine::ObjectTemplate> shootObject;
    engine::Colour hitColor{1, 1, 1, 1};
    int onHitSkill = 0;
    // The cooldown begins when the last bullet is gone.
    bool skillCDOnEnd = true;
    // Which of the owner's effects count for it.
    bool enableCDMul = true, enableskillSizeMul = true, enableskillSpeedMul = true, enableskillTimeMul = true;
    bool enablesIntervalMul = true, enableSkillBulletNumAdd = true, enableSkillRangeMul = true;
    bool enableSkillHitNumAdd = true;
    int launchSFX = -1;

    static void Fields(engine::FieldList& fields);
};

// A skill that a unit has. All numbers are as the owner's effects make them.
class Ability final : public AbilityData, public engine::Mortal {
public:
    // The arena's time of its last use; 0 before the first.
    double currentCD = 0;
    // Came with a bullet, and is fired by bullets alone.
    bool isSubSkill = false;
    engine::Ref<Unit> owner;

    explicit Ability(const AbilityData& data) : AbilityData(data) {}

    // Fires it, too, when it is one that is launched as soon as somebody has it.
    void Init(Unit& newOwner);
    // Bullets start at the bullet that launches them, if there is one, else at the owner.
    void Activate(engine::Vector3 place, bool useCostNCD, const engine::Ref<Bullet>& parentBullet = {});
    // Ends all that it has fired.
    void DestroyEmiter();

    bool IsCDOk() const;
    float GetCooldown() const;
    float GetCost() const { return cost; }
    float GetRange() const;
    float GetBulletTime() const;
    float GetBulletIntervalTime() const;
    int GetBulletCount() const;
    int GetBulletHitNum() const;
    float GetBulletSpeedMul() const;
    float GetBulletScaleMul() const;
    AttackStats GetRuntimeAttackStats() const;
    // Empty, or what is in the way.
    std::string IsReady() const;
    std::string Describe() const override;

private:
    const Effect& OwnersEffects() const;
    AttackInstance NewAttack() const;
    void PlayLaunchSound() const;
    void GiveOwnEffect(const Ability* from) const;
    void HitArea(engine::Vector3 centre) const;
    void HitAll() const;
    void MoveOwner(engine::Vector3 towards) const;
    void Shoot(const engine::Ref<Bullet>& parentBullet);

    int m_effectIdx = -1;
    std::vector<engine::Ref<ShootParticle>> m_volleys;
};

// The level's table.
class Ability_DB : public engine::Asset {
public:
    std::vector<AbilityData> abilityList;

    // None when there is no such id.
    std::shared_ptr<Ability> CloneItem(int id) const;
    static void Fields(engine::FieldList& fields);
};

}
