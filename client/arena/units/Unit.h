#pragma once

#include "client/arena/fight/Ability.h"
#include "engine/object/Component.h"
#include "engine/physics/Collider.h"

namespace Vortak {

class UnitAI;
class UnitAnimation;
class UnitPlayer;

// Somebody who fights in the arena. It hurts, is hurt, carries abilities and effects, and leaves something behind.
// It does not step by itself: the tracker steps the enemies, then the player, by the arena's own clock.
class Unit : public engine::Component {
public:
    using DestroyCallback = engine::Delegate<void(Unit&)>;
    static constexpr int Boss = 3;

    int instanceID = 0;
    std::string unitName = "Unit";
    bool hostileUnit = false, isPlayer = false;
    int avatarType = 0;
    int level = 1;
    int hitPointFull = 10, hitPoint = 10;
    bool startHitPointAtFull = true;
    float hpRegenRate = 0;
    int energyFull = 10, energy = 10;
    bool startEnergyAtFull = true;
    float hitReduce = 0, powerAttackMul = 1, powerHPMul = 1;
    float moveSpeed = 5, brakeRange = 0, rotateSpeed = 90;
    engine::Ref<Unit> target;
    engine::Ref<engine::Transform> tarTrans;

    bool enableRangeAttack = false;
    float range = 30, cooldown = 5, currentCD = 0.25f;
    int bulletTyp = 0;
    std::optional<AttackStats> attackStats;
    bool enableContactAttack = false;
    float contactCooldown = 1, contactCurrentCD = 0;
    std::optional<AttackStats> contactAttackStats;
    std::vector<int> contactEffects;

    int bornEffectId = -1;
    engine::Ref<engine::Object> bornEffectObj, immuEffectObj, destroyedEffectObj;
    bool autoDestroyDObj = true;
    float dObjActiveDuration = 2;
    float beatBackCD = -1, beatBack = 0;
    engine::Ref<engine::CapsuleCollider> chr;

    // Above 0 it is drawn with all others of its kind, from these frames.
    int avatarId = 0;
    int curFrame = 0, nextFrame = 0;
    float framePassed = 0;

    int dropObject = -1;
    float dropChance = 0.5f, dropCount = 0;
    engine::Ref<Unit> spawnUponDestroy;
    int spawnUponDestroyCount = 2;

    float hitCD = 0, hitAnimCd = 0;
    bool isHit = false;
    std::string defaultAnim = "run";
    // So many hits still do nothing.
    float spawnImmuHits = -1;
    engine::Ref<UnitAnimation> uAnimation;

    static void Fields(engine::FieldList& fields);
    void Created() override;

    virtual float GetRange() const { return range; }
    virtual void DoStart();
    virtual void DoUpdate();
    virtual void DoPostUpdate() {}
    // What was missing before.
    virtual int GainHitPoint(int value);
    virtual int GainEnergy(int value);
    virtual int CalDamage(const AttackInstance& attack, bool& critical);
    virtual void PlayAnimtion(const std::string& /*name*/, bool /*loop*/) {}
    virtual void Die();
    virtual void DoDestroy();
    // Whether it took hold.
    virtual bool ApplyEffect(Effect effect, const Ability* ability);
    virtual int GetFullHitPoint() const;
    virtual int GetFullEnergy() const { return energyFull; }
    virtual float GetHitPointRegen() const;
    virtual UnitPlayer* GetUnitPlayer() { return nullptr; }
    virtual UnitAI* GetUnitAI() { return nullptr; }
    virtual void Dash(float /*range*/, float /*seconds*/) {}

    void SetDestroyCallback(DestroyCallback callback) { m_destroyCallbacks.push_back(std::move(callback)); }
    bool IsDestroyed() const { return m_isDestroyed; }
    // Whether it was hurt, or would have been without its protection.
    bool ApplyAttack(const AttackInstance& attack, const Ability* ability);

    const Effect& GetAllEffect() const { return m_activeEffect; }
    float GetSpeedMultiplier() const { return 1 + m_activeEffect.speedMul; }
    bool IsStunned() const { return m_activeEffect.frozen || m_activeEffect.stun; }
    bool IsInvincible() const { return m_activeEffect.invincible; }
    bool HasEffect(int id) const;
    void ClearAllEffect();
    void UpdateActiveEffect();
    // Lets the effects run down, also while it is stunned.
    void StepEffects(float seconds);

    void SetupAbility(const std::vector<int>& ids, bool enableAll);
    Ability* AddAbility(int id);
    void RemAbility(int id);
    void LaunchAbility(Ability& ability, const engine::Ref<Bullet>& parentBullet = {});
    Ability* LaunchAbilityById(int id, const engine::Ref<Bullet>& parentBullet = {});

    AttackStats ModifyAttackStatsToExistingEffect(AttackStats stats) const;
    void ClearUnit(bool showDestroyEffect);

protected:
    bool m_isDestroyed = false;

private:
    void ShootBullet();
    void LeaveThingsBehind();
    void DestroyedEffect(engine::Vector3 place) const;

    std::vector<DestroyCallback> m_destroyCallbacks;
    std::vector<std::unique_ptr<Ability>> m_abilities;
    std::vector<Effect> m_effects;
    Effect m_activeEffect;
};

}
