#include "client/characters/models/PlayerWeaponData.h"

#include "client/characters/effects/AttachedFxManager.h"

namespace Ombrin::Common {

using engine::Ref;

void PlayerWeaponData::Clear() {
    mEnable = true;
    weaponList.clear();
    weaponEffects.clear();
}

void PlayerWeaponData::SetWeaponActive(const Ref<CharacterInstance>& model, bool active) {
    if (std::exchange(mEnable, active) != active)
        RefreshWeaponActive(model);
}

void PlayerWeaponData::RefreshWeaponActive(const Ref<CharacterInstance>& model) {
    if (!model)
        return;
    for (const std::int32_t effect : weaponEffects)
        AttachedFxManager::GetInstance().SetEfectActive(effect, mEnable);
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
    for (const std::int32_t effect : std::exchange(weaponEffects, {}))
        AttachedFxManager::GetInstance().RemoveActorFxByRuntimeID(effect);
}

}
