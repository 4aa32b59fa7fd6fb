#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// How a character's death and its revival are shown. Whether it is dead, its entity state says.
class DeathModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // Tells everybody, and has it fall; at once for whoever came into sight dead.
    void SetDeathState(bool showDeadImmediately = false);
    // The fall alone.
    void OnDeath();
    void SetReviveState();
    // Its death has been shown, too.
    bool LiesDead() const;

    void OnUpdate(float deltaTime) override;
    void Clear() override;

    // The game goes on at a fifth of its speed for so many seconds of its normal time, whatever becomes of the entity.
    static void SlowMotion(float seconds);

private:
    void DelayPlayDeath(float elapsed);

    bool m_isShown = false;
};

}
