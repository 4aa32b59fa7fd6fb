#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// A character's wings: on the ground they come and go, in the air they stay.
class WingModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    std::int32_t WingId() const { return 0; }
    // Which flying animations belong to them, and which animations hide them; -1 without wings.
    int ride_type() const { return -1; }
    int disable_type() const { return -1; }

    void ChangeWing(std::int32_t /*wingId*/, bool /*force*/) {}
    void ChangeSpeedWing(std::int32_t /*wingId*/) {}
    float GetFlySpeed() const { return 0; }
    float GetFlySkillSpeed() const { return 0; }
    float GetFlyGlidingSpeed() const { return 0; }

    void ShowWing(bool /*isShow*/) {}
    void TryShow(bool /*isShow*/) {}
    // Whether they come and go by themselves.
    void ChangeShowAlphaState(bool /*comesAndGoes*/, bool /*force*/) {}
    bool PlayAnim(const std::string& /*animName*/, float /*crossFadeTime*/, float /*speed*/, bool /*force*/) {
        return false;
    }
    void OnUpdate() {}
};

}
