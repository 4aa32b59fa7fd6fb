#pragma once

#include "client/characters/actors/ActorManager.h"
#include "client/characters/base/FxTypes.h"

namespace Ombrin::Common {

// The weapons that a player carries: models in the hands, or a part of the body's own model, with their effects.
struct PlayerWeaponData : engine::Mortal {
    bool mEnable = true;
    // Of the weapon, which may be another than the player's.
    int occu = 0;
    std::vector<engine::Ref<ItemInstance>> weaponList;
    std::vector<std::int32_t> weaponEffects;

    // In sight again, without weapons. Their models stay.
    void Clear();
    void SetWeaponActive(const engine::Ref<CharacterInstance>& model, bool active);
    // Shows or hides what was added meanwhile, too.
    void RefreshWeaponActive(const engine::Ref<CharacterInstance>& model);
    // As long as the weapons are in sight.
    void ShowEffects(bool isShown) const;
    // Plays it on the model; on a fake one once that becomes real.
    void AddWeaponEffect(const engine::Ref<ActorInstance>& model, std::int32_t effectID, EFxType fxType);
    void RemoveWeapon();
    void RemoveWeaponEffect();

private:
    std::vector<engine::Subscription> m_waitingEffects;
};

}
