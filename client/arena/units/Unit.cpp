/*
 * Holds what fighters share: health, energy, shots, abilities, effects and death. An attack enters
 * through ApplyAttack, which works out the damage, spends protection and passes the rest to
 * TakeDamage; at 0 hit points or less that calls Die. GainHitPoint changes health directly and may
 * end in Die too. Die leaves units and pick-ups, clears the effects, tells the callbacks and ends
 * in DoDestroy, which a subclass can replace. The sum of the active effects feeds the full hit
 * points, the damage and the regeneration, so these shift as effects come and go.
 */
#include "client/arena/units/Unit.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/bullets/ShootParticle.h"
#include "client/arena/stage/Collectible.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/UnitAI.h"
#include "client/arena/units/UnitAnimation.h"
#include "client/arena/units/UnitPlayer.h"
#include "client/arena/units/ZarnUtility.h"
#include "client/core/base/ClientEventManager.h"
#include "engine/base/Random.h"
#include "engine/particles/ParticleSystem.h"

namespace Vortak {

using engine::Ref;
using engine::Vector3;
using Ombrin::Common::ClientEvent::ClientEventManager;

// m_isDestroyed is cleared here, so a unit can live again. A subclass that calls this first, as
// UnitAI does, has onNewUnit raised before its own setup.
void Unit::DoStart() {
    ArenaContext& arena = ArenaContext::Get();
    if (startHitPointAtFull)
        hitPoint = GetFullHitPoint();
    energy = startEnergyAtFull ? energyFull : std::clamp(energy, 0, energyFull);
    currentCD = 0;
    m_isDestroyed = false;
    hitCD = 0;
    isHit = false;
    attackStats.Init();
    contactAttackStats.Init();
    if (destroyedEffectObj)
        ObjectPoolManager::New(destroyedEffectObj, ObjectPoolManager::FirstCopies);
    instanceID = arena.control ? arena.control->GetUnitInstanceID() : -1;
    if (!isPlayer)
        arena.units.AddUnit(*this);
    arena.events.onNewUnit.Raise(*this);
}

void Unit::DoUpdate() {
    // Nothing in this class counts currentCD down; UnitAI::DoUpdate does so before it calls this.
    if (enableRangeAttack && currentCD <= 0)
        ShootBullet();
    // Launching may add abilities and take some away.
    for (std::size_t i = 0; i < m_abilities.size(); ++i) {
        // The copy keeps the ability alive if its own launch takes it off the list; the size is
        // read anew each turn for the same reason.
        const std::shared_ptr<Ability> ability = m_abilities[i];
        if (!ability->isSubSkill && !ability->autoLaunchWhenGot && ability->IsCDOk())
            LaunchAbility(*ability);
    }
}

void Unit::ShootBullet() {
    if (bulletTyp < 0)
        return;
    // Set before the bullet is looked up, so a level without that bullet makes the unit wait as
    // well, instead of trying each frame.
    currentCD = cooldown;
    if (uAnimation)
        uAnimation->AttackRange();
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    const Template bullet = manager ? ZarnSceneManager::At(manager->Bullets, bulletTyp) : nullptr;
    if (!bullet)
        return;
    const Ref<engine::Object> object =
        ObjectPoolManager::Spawn(bullet, GetTransform().Position(), engine::NoRotation, -1, &manager->GetTransform());
    if (const Ref<ShootParticle> volley = object->GetComponent<ShootParticle>())
        volley->Shoot(GetObject().Layer(), {*this, attackStats.With(GetAllEffect())});
}

Damage Unit::CalDamage(const AttackInstance& attack) {
    const AttackStats stats = attack.srcUnit ? attack.aStats.With(attack.srcUnit->GetAllEffect()) : attack.aStats;
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    // Drawn in a statement of its own, since C++ leaves the order in which arguments are evaluated
    // open and the two draws could change places.
    const float chance = engine::Random::Value();
    return DamageOf(stats, hitReduce, manager ? manager->Limits() : DamageLimits(), chance, engine::Random::Value());
}

bool Unit::ApplyAttack(const AttackInstance& attack, const AbilityData* ability) {
    if (m_isDestroyed)
        return false;
    Damage damage = CalDamage(attack);
    if (damage.amount > 0) {
        // With spawnImmuHits at 2, two damaging hits are absorbed and the third one hurts. The
        // count then runs on below 0, which changes nothing here, as 1 is the least that protects.
        const bool isProtected = spawnImmuHits >= 1;
        spawnImmuHits -= 1;
        if (!isProtected) {
            if (attack.srcUnit)
                damage.amount = static_cast<int>(attack.srcUnit->powerAttackMul * static_cast<float>(damage.amount));
            TakeDamage(damage, attack, ability);
        }
    }
    if (hitPoint >= 1 && attack.aStats.effectIdx >= 0)
        ApplyEffect(ArenaContext::Get().Effects().CloneItem(attack.aStats.effectIdx), nullptr);
    return damage.amount > 0;
}

void Unit::TakeDamage(const Damage& damage, const AttackInstance& attack, const AbilityData* ability) {
    ArenaContext& arena = ArenaContext::Get();
    // The first hit that gets through takes the protection's effect off; the emptied handle keeps
    // later hits from returning the same object twice.
    ObjectPoolManager::Unspawn(std::exchange(immuEffectObj, nullptr));
    if (isPlayer) {
        arena.events.onPlayerDamaged.Raise(static_cast<float>(damage.amount));
    } else {
        constexpr engine::Colour White{1, 1, 1, 1};
        ClientEventManager::RaiseLater(Ombrin::Common::ClientEvent::MiniGame_Damage_HUD,
                                       {GetTransform().Position(), 1, 1, 3, std::to_string(damage.amount), "",
                                        ability ? ability->hitColor : White, damage.isCritical});
    }
    // Must come before Die: DoDestroy clears isHit for a boss, and setting it afterwards would
    // undo that.
    hitCD = FlashSeconds;
    isHit = true;
    hitPoint -= damage.amount;
    if (hitPoint <= 0) {
        // Deaths that come from GainHitPoint or a direct Die reward nobody; this path has the
        // attack and so knows the killer.
        Die();
        RewardKill(attack);
    }
    const Ref<Unit>& source = attack.srcUnit;
    if (source && source->hitAnimCd < 0) {
        source->PlayAnimtion("attack01", true);
        source->hitAnimCd = AttackAnimationSeconds;
    }
    if (avatarType != 0 && arena.manager)
        arena.manager->PlayHitSound();
    if (hitPoint >= 1 && uAnimation)
        uAnimation->Hit();
}

void Unit::RewardKill(const AttackInstance& attack) {
    const Ref<Unit>& killer = attack.srcUnit;
    if (killer && killer->GetAllEffect().addHpOnKill > 0)
        killer->GainPart(killer->GetAllEffect().addHpOnKill);
    // No bullet is passed, so the skill starts only if the killer has it already.
    if (killer && attack.aStats.onKillSkill >= 1)
        killer->LaunchAbilityById(attack.aStats.onKillSkill);
}

// With 100 as the full measure, 80 and a gain of 30 make 100. At 120 a gain changes nothing, while
// a loss of 5 takes the larger step down to 100. The positive case is kept apart because
// std::clamp needs its lower bound not above the upper one.
int Unit::GainHitPoint(int value) {
    const int missing = GetFullHitPoint() - hitPoint;
    // He may have more than the full measure: that has shrunk since.
    hitPoint += value > 0 ? std::clamp(missing, 0, value) : std::min(value, missing);
    if (value < 0 && GetObject().Layer() == ArenaLayer::Player)
        ArenaContext::Get().events.onPlayerDamaged.Raise(static_cast<float>(value));
    if (hitPoint <= 0)
        Die();
    return missing;
}

void Unit::GainPart(float part) {
    // Below the largest int, as turning a float beyond that range into an int is undefined. NaN
    // would pass through std::clamp, so it is turned away separately.
    constexpr float Most = 1e9f;
    const float points = part * static_cast<float>(GetFullHitPoint());
    if (!std::isnan(points))
        GainHitPoint(static_cast<int>(std::clamp(points, -Most, Most)));
}

int Unit::GainEnergy(int value) {
    const int missing = GetFullEnergy() - energy;
    energy += std::min(value, missing);
    return missing;
}

// A hitPointFull of 100 with hpMul 0.25 and powerHPMul 2 gives 250. Nothing is stored, so an
// effect that ends lowers this at once and leaves hitPoint as it is.
int Unit::GetFullHitPoint() const {
    return static_cast<int>(powerHPMul * ((1 + GetAllEffect().hpMul) * static_cast<float>(hitPointFull)));
}

float Unit::GetHitPointRegen() const {
    return hpRegenRate * (1 + GetAllEffect().hpRestoreMul);
}

bool Unit::ApplyEffect(std::optional<Effect> effect, const AbilityData* ability) {
    if (!effect || !effect->Applicable() || engine::Random::Value() > effect->hitChance)
        return false;
    if (effect->addHpPercent > 0)
        GainPart(effect->addHpPercent);
    // An effect without duration is finished after its healing: it doesn't enter the list and
    // raises no event.
    if (effect->duration == 0)
        return true;
    if (ability)
        effect->srcAbility = ability->ID;
    const std::shared_ptr<const Effect> added = m_effects.Add(std::move(*effect));
    if (isPlayer && added->showOnUI)
        ArenaContext::Get().events.onGainEffect.Raise(added);
    return true;
}

// Whole points are paid out and the fraction is kept: at 2 points a second and steps of 0.25,
// every second step gives one. Casting cuts toward 0, so losses add up the same way.
void Unit::StepEffects(float seconds) {
    if (m_effects.IsEmpty())
        return;
    m_restoredHitPoint += seconds * static_cast<float>(GetAllEffect().restoreHitPoint);
    m_restoredEnergy += seconds * GetAllEffect().restoreEnergy;
    const int points = static_cast<int>(m_restoredHitPoint), energyPoints = static_cast<int>(m_restoredEnergy);
    m_restoredHitPoint -= static_cast<float>(points);
    m_restoredEnergy -= static_cast<float>(energyPoints);
    if (points != 0)
        GainHitPoint(points);
    if (energyPoints != 0)
        GainEnergy(energyPoints);
    // Last, so that an effect still gives its share for the step in which it runs out.
    m_effects.Step(seconds);
}

// Replaces the whole set; ids that the table lacks are passed over by TakeAbility.
void Unit::SetupAbility(const std::vector<int>& ids, bool enableAll) {
    for (const auto& ability : std::exchange(m_abilities, {}))
        ability->DestroyEmiter();
    if (enableAll) {
        for (const AbilityData& data : ArenaContext::Get().Abilities().abilityList)
            TakeAbility(std::make_shared<Ability>(data));
    } else {
        for (const int id : ids)
            TakeAbility(ArenaContext::Get().Abilities().CloneItem(id));
    }
}

Ref<Ability> Unit::TakeAbility(std::shared_ptr<Ability> ability) {
    if (!ability)
        return {};
    m_abilities.push_back(ability);
    ability->Init(*this);
    return *ability;
}

Ref<Ability> Unit::FindAbility(int id) const {
    const auto found = std::ranges::find(m_abilities, id, [](const auto& ability) { return ability->ID; });
    return found == m_abilities.end() ? nullptr : found->get();
}

Ref<Ability> Unit::AddAbility(int id) {
    const Ref<Ability> present = FindAbility(id);
    return present ? present : TakeAbility(ArenaContext::Get().Abilities().CloneItem(id));
}

void Unit::RemAbility(int id) {
    const auto found = std::ranges::find(m_abilities, id, [](const auto& ability) { return ability->ID; });
    if (found == m_abilities.end())
        return;
    // Holds the ability past the erase, which drops the list's pointer and makes `found` invalid.
    const std::shared_ptr<Ability> ability = *found;
    m_abilities.erase(found);
    ability->DestroyEmiter();
    m_effects.RemoveOf(id);
}

void Unit::LaunchAbility(Ability& ability, const Ref<Bullet>& parentBullet) {
    ability.Activate(GetTransform().Position(), true, parentBullet);
}

Ref<Ability> Unit::LaunchAbility(int index, const Ref<Bullet>& parentBullet) {
    // With three abilities, index 7 is cut to 3, which is the end and launches nothing.
    const auto found = index < 0 ? std::ranges::find_if(m_abilities, [](const auto& one) { return one->IsCDOk(); })
                                 : m_abilities.begin() + std::min<std::ptrdiff_t>(index, std::ssize(m_abilities));
    if (found == m_abilities.end())
        return {};
    const std::shared_ptr<Ability> ability = *found;
    LaunchAbility(*ability, parentBullet);
    return *ability;
}

Ref<Ability> Unit::LaunchAbilityById(int id, const Ref<Bullet>& parentBullet) {
    const Ref<Ability> ability = parentBullet ? AddAbility(id) : FindAbility(id);
    if (!ability)
        return {};
    // Marks it so that DoUpdate doesn't launch it by itself any more, also when the unit had it
    // before. A launch without a bullet keeps the mark.
    ability->isSubSkill |= parentBullet != nullptr;
    LaunchAbility(*ability, parentBullet);
    return ability;
}

void Unit::Die() {
    // Explode and the callbacks could lead back here; the flag is up before they run, so a second
    // call ends at once.
    if (std::exchange(m_isDestroyed, true))
        return;
    if (ArenaContext::Get().isInZarnGame) {
        LeaveUnits();
        Drop();
        if (UnitAI* const enemy = GetUnitAI())
            enemy->Explode();
    }
    m_effects.Clear();
    TellDestroyed();
    if (destroyedEffectObj && ArenaContext::Get().isInZarnGame)
        ShowDestroyed();
    DoDestroy();
}

void Unit::LeaveUnits() {
    if (!spawnUponDestroy)
        return;
    const engine::Transform& place = GetTransform();
    const Ref<UnitPlayer> player = ArenaContext::Get().Player();
    for (int i = 0; i < spawnUponDestroyCount; ++i) {
        const Ref<engine::Object> copy =
            ObjectPoolManager::Spawn(spawnUponDestroy, place.Position(), place.Rotation(), -1, place.Parent());
        copy->SetLayer(GetObject().Layer());
        const Ref<Unit> unit = copy->GetComponent<Unit>();
        if (!unit)
            continue;
        // Set before DoStart, which announces the unit. UnitAI moves by tarTrans and doesn't fill
        // it itself, so without a player the copy stands still.
        unit->target = player;
        unit->tarTrans = player ? &player->GetTransform() : nullptr;
        unit->DoStart();
    }
}

void Unit::Drop() {
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    if (dropObject < 0 || !manager || engine::Random::Value() >= dropChance)
        return;
    const Vector3 place = GetTransform().Position();
    const Template pickUp = manager->GetCollect(dropObject);
    if (!pickUp)
        return;
    const Ref<engine::Object> copy =
        ObjectPoolManager::Spawn(pickUp, ZarnUtility::GroundBelow(place, DropReach).value_or(place), engine::NoRotation,
                                 -1, &manager->GetTransform());
    const Ref<Collectible> collectible = copy->GetComponent<Collectible>();
    if (!collectible)
        return;
    // The first two are experience, the third one heals; what others give is their own.
    if (dropObject <= 1)
        collectible->exp = static_cast<int>(dropCount);
    else if (dropObject == 2)
        collectible->hitPoint = static_cast<int>(dropCount);
}

void Unit::TellDestroyed() {
    // A copy, since a callback may register another one and so move the vector's storage. The list
    // isn't emptied: after a new DoStart the same callbacks hear of the next death.
    const auto callbacks = m_destroyCallbacks;
    for (const DestroyCallback& callback : callbacks)
        callback(*this);
}

void Unit::ShowDestroyed() const {
    // Has no parent given, so the UnspawnBelow in DoDestroy doesn't take it away with the unit.
    const Ref<engine::Object> effect =
        ObjectPoolManager::Spawn(destroyedEffectObj, GetTransform().Position() + engine::Up * 0.1f,
                                 GetTransform().Rotation(), autoDestroyDObj ? dObjActiveDuration : -1);
    if (const auto particles = effect->GetComponentInChildren<engine::ParticleSystem>())
        particles->Play();
}

void Unit::DoDestroy() {
    // Comes first, so that pooled objects below the unit go back to the pool instead of being
    // destroyed with it.
    ObjectPoolManager::UnspawnBelow(GetTransform());
    GetObject().Destroy();
}

void Unit::Fields(engine::FieldList& fields) {
    fields.Add("unitName", &Unit::unitName);
    fields.Add("desp", &Unit::desp);
    fields.Add("icon", &Unit::icon);
    fields.Add("avatarType", &Unit::avatarType);
    fields.Add("level", &Unit::level);
    fields.Add("hitPointFull", &Unit::hitPointFull);
    fields.Add("hitPoint", &Unit::hitPoint);
    fields.Add("startHitPointAtFull", &Unit::startHitPointAtFull);
    fields.Add("hpRegenRate", &Unit::hpRegenRate);
    fields.Add("energyFull", &Unit::energyFull);
    fields.Add("energy", &Unit::energy);
    fields.Add("startEnergyAtFull", &Unit::startEnergyAtFull);
    fields.Add("hitReduce", &Unit::hitReduce);
    fields.Add("moveSpeed", &Unit::moveSpeed);
    fields.Add("brakeRange", &Unit::brakeRange);
    fields.Add("rotateSpeed", &Unit::rotateSpeed);
    fields.Add("enableRangeAttack", &Unit::enableRangeAttack);
    fields.Add("range", &Unit::range);
    fields.Add("cooldown", &Unit::cooldown);
    fields.Add("bulletTyp", &Unit::bulletTyp);
    fields.Add("attackStats", &Unit::attackStats);
    fields.Add("enableContactAttack", &Unit::enableContactAttack);
    fields.Add("contactCooldown", &Unit::contactCooldown);
    fields.Add("contactAttackStats", &Unit::contactAttackStats);
    fields.Add("contactEffects", &Unit::contactEffects);
    fields.Add("bornEffectId", &Unit::bornEffectId);
    fields.Add("destroyedEffectObj", &Unit::destroyedEffectObj);
    fields.Add("autoDestroyDObj", &Unit::autoDestroyDObj);
    fields.Add("dObjActiveDuration", &Unit::dObjActiveDuration);
    fields.Add("chr", &Unit::chr);
    fields.Add("avatarId", &Unit::avatarId);
    fields.Add("dropObject", &Unit::dropObject);
    fields.Add("dropChance", &Unit::dropChance);
    fields.Add("dropCount", &Unit::dropCount);
    fields.Add("spawnUponDestroy", &Unit::spawnUponDestroy);
    fields.Add("spawnUponDestroyCount", &Unit::spawnUponDestroyCount);
    fields.Add("hitAnimCd", &Unit::hitAnimCd);
    fields.Add("defaultAnim", &Unit::defaultAnim);
    fields.Add("spawnImmuHits", &Unit::spawnImmuHits);
}

}
