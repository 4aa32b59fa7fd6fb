#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// The magic weapon that floats beside a player.
class MagicWeaponModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    std::int32_t MagicWeaponId() const { return 0; }
    void ChangeMagicWeapon(std::int32_t /*id*/) {}
    void ChangeShowState(bool /*show*/) {}
    void OnUpdate(double /*time*/, float /*deltaTime*/) {}
};

}
