/*
 * Turns a row of designer data into an ability that a unit can use, and carries out its uses.
 * CloneItem copies a row, Init binds the copy to its owner and looks up its effects, and Activate
 * then branches by type into hitting, moving, shooting or collecting. The getters for cooldown,
 * range and bullets mix the stored numbers with the owner's effects at the moment of the call, so
 * results change as effects come and go. Fired volleys are remembered so that DestroyEmiter can
 * end them.
 */
#include "client/arena/fight/Ability.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/bullets/Bullet.h"
#include "client/arena/bullets/ShootParticle.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/UnitPlayer.h"
#include "client/arena/units/ZarnUtility.h"

namespace Vortak {

using engine::Ref;
using engine::Vector3;

namespace {

// Effects store a change around 0, not a multiplier: an addend of -0.3 yields a factor of 0.7. A
// switched-off effect gives 1, so callers can multiply without asking.
float Factor(bool isOn, float addend) {
    return isOn ? 1 + addend : 1;
}

}

void AbilityData::Fields(engine::FieldList& fields) {
    Item::Fields(fields);
    fields.Add("desp", &AbilityData::desp);
    fields.Add("type", &AbilityData::type, {"AOE", "AOESelf", "All", "Self", "Movement", "Bullet", "Collect"});
    fields.Add("autoLaunchWhenGot", &AbilityData::autoLaunchWhenGot);
    fields.Add("moveType", &AbilityData::moveType, {"Blink", "Dash", "Teleport"});
    fields.Add("duration", &AbilityData::duration);
    fields.Add("cost", &AbilityData::cost);
    fields.Add("cooldown", &AbilityData::cooldown);
    fields.Add("aStats", &AbilityData::aStats);
    fields.Add("range", &AbilityData::range);
    fields.Add("effectID", &AbilityData::effectID);
    fields.Add("bulletCount", &AbilityData::bulletCount);
    fields.Add("bulletTime", &AbilityData::bulletTime);
    fields.Add("emitInterval", &AbilityData::emitInterval);
    fields.Add("bulletHitNum", &AbilityData::bulletHitNum);
    fields.Add("shootObject", &AbilityData::shootObject);
    fields.Add("hitColor", &AbilityData::hitColor);
    fields.Add("onHitSkill", &AbilityData::onHitSkill);
    fields.Add("skillCDOnEnd", &AbilityData::skillCDOnEnd);
    fields.Add("enableCDMul", &AbilityData::enableCDMul);
    fields.Add("enableskillSizeMul", &AbilityData::enableskillSizeMul);
    fields.Add("enableskillSpeedMul", &AbilityData::enableskillSpeedMul);
    fields.Add("enableskillTimeMul", &AbilityData::enableskillTimeMul);
    fields.Add("enablesIntervalMul", &AbilityData::enablesIntervalMul);
    fields.Add("enableSkillBulletNumAdd", &AbilityData::enableSkillBulletNumAdd);
    fields.Add("enableSkillRangeMul", &AbilityData::enableSkillRangeMul);
    fields.Add("enableSkillHitNumAdd", &AbilityData::enableSkillHitNumAdd);
    fields.Add("launchSFX", &AbilityData::launchSFX);
}

void Ability::Init(Unit& newOwner) {
    owner = newOwner;
    currentCD = 0;
    aStats.Init();
    // Both lookups come before the launch below, because Activate already uses the places they
    // find.
    m_effectIdx = ArenaContext::Get().Effects().GetEffectIndex(effectID);
    // Launched with useCostNCD false, so currentCD stays 0 and the ability still counts as unused.
    if (autoLaunchWhenGot)
        Activate(newOwner.GetTransform().Position(), false);
}

const Effect& Ability::OwnersEffects() const {
    static const Effect none;
    return owner ? owner->GetAllEffect() : none;
}

bool Ability::IsCDOk() const {
    // 0 marks an ability that has not been used, which is ready at once. After that the wait must
    // be exceeded, not just reached. It is worked out anew here, so an effect gained meanwhile
    // changes a running cooldown.
    return currentCD == 0 || GetCooldown() < ArenaContext::Get().Time() - currentCD;
}

float Ability::GetCooldown() const {
    if (type == _AbilityType::Collect)
        return cooldown;
    // Time until the last bullet is gone: bulletTime 5, emitInterval 0.2 and 3 bullets give 5 +
    // 0.2 * 3 = 5.6. The type is not asked, so an area ability with skillCDOnEnd adds it as well.
    const float volley =
        skillCDOnEnd ? GetBulletTime() + GetBulletIntervalTime() * static_cast<float>(GetBulletCount()) : 0;
    // The cooldown effect scales the volley's time too: a cooldown of 1 with a volley of 5.6 and
    // skillCDMul -0.5 gives 6.6 * 0.5 = 3.3.
    return (cooldown + volley) * Factor(enableCDMul, OwnersEffects().skillCDMul);
}

float Ability::GetRange() const {
    return range * Factor(enableSkillRangeMul, OwnersEffects().skillRangeMul);
}

float Ability::GetBulletTime() const {
    return bulletTime * Factor(enableskillTimeMul, OwnersEffects().skillTimeMul);
}

float Ability::GetBulletIntervalTime() const {
    return emitInterval * Factor(enablesIntervalMul, OwnersEffects().skillIntervalMul);
}

int Ability::GetBulletCount() const {
    return bulletCount + (enableSkillBulletNumAdd ? OwnersEffects().skillBulletNumAdd : 0);
}

// Its switch does not count here.
int Ability::GetBulletHitNum() const {
    return bulletHitNum + OwnersEffects().skillHitNumAdd;
}

float Ability::GetBulletSpeedMul() const {
    return Factor(enableskillSpeedMul, OwnersEffects().skillSpeedMul);
}

float Ability::GetBulletScaleMul() const {
    return Factor(enableskillSizeMul, OwnersEffects().skillSizeMul);
}

// The target applies the owner's effects once more: what an ability hits feels them twice.
AttackStats Ability::GetRuntimeAttackStats() const {
    AttackStats stats = aStats;
    // The ability's own critical values count only without an owner; otherwise the owner's replace
    // them before his effects are applied.
    if (owner) {
        stats.critChance = owner->attackStats.critChance;
        stats.critMultiplier = owner->attackStats.critMultiplier;
    }
    return stats.With(OwnersEffects());
}

std::string Ability::IsReady() const {
    const Ref<UnitPlayer> player = ArenaContext::Get().Player();
    if (player && cost > static_cast<float>(player->energy))
        return "Insufficient Energy";
    return currentCD > 0 ? "Ability on Cooldown" : "";
}

std::string Ability::Describe() const {
    return "ability " + std::to_string(ID);
}

void Ability::Activate(Vector3 place, bool useCostNCD, const Ref<Bullet>& parentBullet) {
    if (!owner)
        return;
    if (useCostNCD)
        currentCD = ArenaContext::Get().Time();
    // The emitter plays it with its first bullet.
    if (type != _AbilityType::Bullet)
        PlayLaunchSound();
    switch (type) {
    case _AbilityType::AOE:
    case _AbilityType::AOESelf:
        return HitArea(place);
    case _AbilityType::All:
        return HitAll();
    case _AbilityType::Self:
        GiveOwnEffect(this);
        // Asked again because the effect just given may have removed the owner.
        if (owner)
            owner->ApplyAttack(NewAttack(), this);
        return;
    case _AbilityType::Movement:
        return MoveOwner(place);
    case _AbilityType::Bullet:
        return Shoot(parentBullet);
    case _AbilityType::Collect:
        GiveOwnEffect(nullptr);
        if (const Ref<UnitPlayer> player = owner.As<UnitPlayer>())
            player->PullPickUps(range);
        return;
    }
}

// Works the stats out now and stores them in the attack, so later changes to the owner's effects
// do not alter them.
AttackInstance Ability::NewAttack() const {
    return {owner, GetRuntimeAttackStats()};
}

void Ability::PlayLaunchSound() const {
    if (const auto& manager = ArenaContext::Get().manager)
        manager->PlaySkillSound(launchSFX);
}

void Ability::GiveOwnEffect(const Ability* from) const {
    if (m_effectIdx >= 0)
        owner->ApplyEffect(ArenaContext::Get().Effects().CloneItem(m_effectIdx), from);
}

void Ability::HitArea(Vector3 centre) const {
    for (const Ref<Unit>& unit : ZarnUtility::UnitsNear(centre, GetRange(), engine::LayerMask::All())) {
        if (!unit || unit == owner)
            continue;
        // A new attack for each unit, because the distance from the centre differs between them.
        AttackInstance attack = NewAttack();
        attack.isAOE = true;
        attack.aoeDistance = engine::Distance(centre, unit->GetTransform().Position());
        unit->ApplyAttack(attack, this);
    }
}

void Ability::HitAll() const {
    // Unlike HitArea, nothing here leaves out the owner.
    const auto units = ArenaContext::Get().units.GetAllUnitList();
    for (const Ref<Unit>& unit : units) {
        if (unit)
            unit->ApplyAttack(NewAttack(), this);
    }
}

void Ability::MoveOwner(Vector3 towards) const {
    engine::Transform& transform = owner->GetTransform();
    const Vector3 from = transform.Position();
    // Multiplying by (1, 0, 1) drops the height, so distance is measured on the ground plane and a
    // teleport keeps the owner's height.
    const Vector3 way = (towards - from) * Vector3(1, 0, 1);
    switch (moveType) {
    case _MoveType::Blink:
        return transform.SetPosition(transform.ToWorld(engine::Forward * range));
    case _MoveType::Dash:
        return owner->Dash(range, duration);
    case _MoveType::Teleport:
        // A target within range is reached exactly, a farther one is cut short: 30 away with range
        // 20 ends 20 along the way.
        return transform.SetPosition(from + (engine::Length(way) <= range ? way : engine::Normalized(way) * range));
    }
}

void Ability::Shoot(const Ref<Bullet>& parentBullet) {
    const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager;
    if (!manager || !shootObject)
        return;
    const engine::Transform& start = parentBullet ? parentBullet->GetTransform() : owner->GetTransform();
    // Hangs below the scene manager, where UIMiniGameScene::EndGame collects pooled objects when a
    // round ends.
    const Ref<engine::Object> object =
        ObjectPoolManager::Spawn(shootObject, start.Position(), start.Rotation(), -1, &manager->GetTransform());
    const Ref<ShootParticle> volley = object->GetComponent<ShootParticle>();
    if (!volley)
        return;
    // Taken before the ability's own effect is given, so that effect does not strengthen the
    // attack values of this volley.
    const AttackInstance attack = NewAttack();
    GiveOwnEffect(this);
    // Others may have them by now.
    std::erase_if(m_volleys, [this](const auto& earlier) { return !earlier || !earlier->IsOf(*this); });
    m_volleys.push_back(volley);
    volley->Shoot(*this, owner->GetObject().Layer(), attack, parentBullet);
}

void Ability::DestroyEmiter() {
    // The list is emptied before the first End, so a call that leads back here finds nothing to
    // end twice. Pooled emitters are reused, hence the IsOf test: one that now serves another
    // ability is left running.
    for (const Ref<ShootParticle>& volley : std::exchange(m_volleys, {})) {
        if (volley && volley->IsOf(*this))
            volley->End();
    }
}

std::shared_ptr<Ability> Ability_DB::CloneItem(int id) const {
    // With duplicate ids the first row wins. The copy has no owner yet, and Activate does nothing
    // until Init has set one.
    const auto found = std::ranges::find(abilityList, id, &AbilityData::ID);
    return found == abilityList.end() ? nullptr : std::make_shared<Ability>(*found);
}

void Ability_DB::Fields(engine::FieldList& fields) {
    fields.Add("abilityList", &Ability_DB::abilityList);
}

}
