#pragma once

#include "client/arena/fight/Ability.h"
#include "client/arena/fight/ActiveEffects.h"
#include "client/characters/actors/CharacterInstance.h"
#include "engine/physics/Collider.h"

namespace Vortak {

class UnitAI;
class UnitAnimation;
class UnitPlayer;

// Somebody who fights in the arena. It hurts, is hurt, carries abilities and effects, and leaves something behind.
// It does not step by itself: the tracker steps the enemies, then the player, by the arena's clock.
class Unit : public engine::Component {
public:
    using DestroyCallback = engine::Delegate<void(Unit&)>;
    using Template = engine::Ref<engine::ObjectTemplate>;
    static constexpr int Boss = 3;

    int instanceID = 0;
    std::string unitName = "Unit", desp;
    engine::Ref<engine::Sprite> icon;
    bool hostileUnit = false, isPlayer = false;
    // Of the spawn entry.
    int avatarType = 0;
    int level = 1;
    int hitPointFull = 10, hitPoint = 10;
    bool startHitPointAtFull = true;
    // A part of the full hit points a second.
    float hpRegenRate = 0;
    int energyFull = 10, energy = 10;
    bool startEnergyAtFull = true;
    float hitReduce = 0, powerAttackMul = 1, powerHPMul = 1;
    float moveSpeed = 5, brakeRange = 0, rotateSpeed = 90;
    engine::Ref<Unit> target;
    engine::Ref<engine::Transform> tarTrans;

    bool enableRangeAttack = false;
    float range = 30, cooldown = 5, currentCD = 0.25f;
    // Which of the level's bullets.
    int bulletTyp = 0;
    AttackStats attackStats;
    bool enableContactAttack = false;
    float contactCooldown = 1, contactCurrentCD = 0;
    AttackStats contactAttackStats;
    // Places in the table of effects.
    std::vector<int> contactEffects;

    int bornEffectId = -1;
    engine::Ref<engine::Object> bornEffectObj, immuEffectObj;
    Template destroyedEffectObj;
    bool autoDestroyDObj = true;
    float dObjActiveDuration = 2;
    // Knocked back for so long, and so fast.
    float beatBackCD = -1, beatBack = 0;
    engine::Ref<engine::CapsuleCollider> chr;

    // Above 0 it has no body of its own: it is drawn with all others of its kind, between these frames.
    int avatarId = 0;
    int curFrame = 0, nextFrame = 0;
    float framePassed = 0;
    engine::Ref<Ombrin::Common::CharacterInstance> npcInstance;

    // Which of the level's pick-ups, and how much of it.
    int dropObject = -1;
    float dropChance = 0.5f, dropCount = 0;
    Template spawnUponDestroy;
    int spawnUponDestroyCount = 2;

    // It shows for so long that it was hit.
    float hitCD = 0;
    bool isHit = false;
    float hitAnimCd = 0;
    std::string defaultAnim = "run";
    // So many hits still do nothing.
    float spawnImmuHits = -1;
    engine::Ref<UnitAnimation> uAnimation;

    static void Fields(engine::FieldList& fields);

    virtual float GetRange() const { return range; }
    // Readies it for play, also after its death.
    virtual void DoStart();
    virtual void DoUpdate();
    virtual void DoPostUpdate() {}
    // Both tell what was missing before.
    virtual int GainHitPoint(int value);
    virtual int GainEnergy(int value);
    // Of the full ones.
    void GainPart(float part);
    virtual Damage CalDamage(const AttackInstance& attack);
    virtual void PlayAnimtion(const std::string& /*name*/, bool /*loop*/) {}
    virtual void Die();
    // Takes it out of the scene.
    virtual void DoDestroy();
    // False when it did not take hold.
    virtual bool ApplyEffect(std::optional<Effect> effect, const AbilityData* ability);
    virtual int GetFullHitPoint() const;
    virtual int GetFullEnergy() const { return energyFull; }
    virtual float GetHitPointRegen() const;
    virtual UnitPlayer* GetUnitPlayer() { return nullptr; }
    virtual UnitAI* GetUnitAI() { return nullptr; }
    virtual void Dash(float /*reach*/, float /*seconds*/) {}

    void SetDestroyCallback(DestroyCallback callback) { m_destroyCallbacks.push_back(std::move(callback)); }
    bool IsDestroyed() const { return m_isDestroyed; }
    bool IsBoss() const { return avatarType == Boss; }
    // Whether it hurt, or would have without protection.
    bool ApplyAttack(const AttackInstance& attack, const AbilityData* ability);

    // The sum of all that are in force on it.
    const Effect& GetAllEffect() const { return m_effects.Sum(); }
    float GetSpeedMultiplier() const { return 1 + GetAllEffect().speedMul; }
    bool IsStunned() const { return GetAllEffect().frozen || GetAllEffect().stun; }
    bool IsInvincible() const { return GetAllEffect().invincible; }
    bool HasEffect(int id) const { return m_effects.Has(id); }
    void ClearAllEffect() { m_effects.Clear(); }
    // Lets them act and run down, also while they stun it.
    void StepEffects(float seconds);

    // These ids, or the whole table.
    void SetupAbility(const std::vector<int>& ids, bool enableAll);
    // The one that it has already, or a new one; none when the table lacks it.
    engine::Ref<Ability> AddAbility(int id);
    void RemAbility(int id);
    void LaunchAbility(Ability& ability, const engine::Ref<Bullet>& parentBullet = {});
    // By its place among the unit's own; below 0 the first that is ready.
    engine::Ref<Ability> LaunchAbility(int index, const engine::Ref<Bullet>& parentBullet = {});
    // With a bullet it gets what it lacks. None when it can't be launched.
    engine::Ref<Ability> LaunchAbilityById(int id, const engine::Ref<Bullet>& parentBullet = {});

protected:
    bool m_isDestroyed = false;

    // Tells those who wait for its death.
    void TellDestroyed();

private:
    static constexpr float FlashSeconds = 0.3f, AttackAnimationSeconds = 0.6f;
    static constexpr float DropReach = 30;

    void ShootBullet();
    void TakeDamage(const Damage& damage, const AttackInstance& attack, const AbilityData* ability);
    static void RewardKill(const AttackInstance& attack);
    void LeaveUnits();
    void Drop();
    void ShowDestroyed() const;
    engine::Ref<Ability> TakeAbility(std::shared_ptr<Ability> ability);
    engine::Ref<Ability> FindAbility(int id) const;

    std::vector<DestroyCallback> m_destroyCallbacks;
    std::vector<std::shared_ptr<Ability>> m_abilities;
    ActiveEffects m_effects{*this};
    // What heals slowly adds up to whole points.
    float m_restoredHitPoint = 0, m_restoredEnergy = 0;
};

}
