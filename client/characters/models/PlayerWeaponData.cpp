/*
 * Keeps track of a carried weapon's pieces and effects and switches them together. `mEnable` is
 * the shared state: new effects start with it, and RefreshWeaponActive applies it to all that is
 * recorded. Pieces added after a switch need that refresh, as SetWeaponActive does nothing when
 * the value stays the same.
 */
#include "client/characters/models/PlayerWeaponData.h"

#include "client/characters/effects/AttachedFxManager.h"

namespace Ombrin::Common {

using engine::Ref;

void PlayerWeaponData::Clear() {
    mEnable = true;
    weaponList.clear();
    weaponEffects.clear();
    m_waitingEffects.clear();
}

void PlayerWeaponData::AddWeaponEffect(const Ref<ActorInstance>& model, std::int32_t effectID, EFxType fxType) {
    // On a fake model the same call is repeated once it becomes real, so the effect then gets the
    // `mEnable` and the layer of that moment.
    if (model->isFake()) {
        m_waitingEffects.push_back(
            model->becomesReal.Subscribe(engine::Bind(this, [=, this] { AddWeaponEffect(model, effectID, fxType); })));
        return;
    }
    // Holds the runtime ids that the manager gives out, not `effectID`; showing and removing need
    // these.
    weaponEffects.push_back(
        AttachedFxManager::GetInstance().AddFxByEffectID4Actor(effectID, model, {fxType, model->GetObject().Layer()}));
    AttachedFxManager::GetInstance().SetEfectActive(weaponEffects.back(), mEnable);
}

void PlayerWeaponData::SetWeaponActive(const Ref<CharacterInstance>& model, bool active) {
    if (std::exchange(mEnable, active) != active)
        RefreshWeaponActive(model);
}

void PlayerWeaponData::ShowEffects(bool isShown) const {
    for (const std::int32_t effect : weaponEffects)
        AttachedFxManager::GetInstance().SetEfectActive(effect, isShown && mEnable);
}

void PlayerWeaponData::RefreshWeaponActive(const Ref<CharacterInstance>& model) {
    if (!model)
        return;
    ShowEffects(true);
    // Without pieces the weapon is taken to be part of the body's mesh and is switched there.
    if (weaponList.empty())
        model->SetElementActive(EActorElementType::EActorElement_Weapon, mEnable);
    for (const Ref<ItemInstance>& weapon : weaponList) {
        if (weapon)
            weapon->GetObject().SetActive(mEnable);
    }
}

void PlayerWeaponData::RemoveWeapon() {
    for (const Ref<ItemInstance>& weapon : std::exchange(weaponList, {}))
        ActorManager::GetInstance().RemoveActorInstance(weapon);
    RemoveWeaponEffect();
}

void PlayerWeaponData::RemoveWeaponEffect() {
    m_waitingEffects.clear();
    for (const std::int32_t effect : std::exchange(weaponEffects, {}))
        AttachedFxManager::GetInstance().RemoveActorFxByRuntimeID(effect);
}

}
