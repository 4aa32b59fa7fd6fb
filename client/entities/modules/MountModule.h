#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// The mount that a character rides: its model, the seat, and those who ride along.
class MountModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // Its model is there with the rider on it; and has finished loading.
    bool riding() const { return false; }
    bool realRiding() const { return false; }
    int rideType() const { return 0; }
    float moveSpeed() const { return 0; }
    std::int32_t zoneEffectID() const { return 0; }
    engine::Ref<Common::CharacterInstance> mountInstance() const { return {}; }

    // Mount 0 gets off.
    void SetRiding(std::int32_t /*mountId*/, bool /*silence*/, int /*seatId*/, int /*rideRoleCount*/) {}
    void OnUpdateMountRideNum(int /*rideRoleCount*/) {}
    // Takes the mount out of sight, and builds it again.
    void OnShowStateChange(bool /*disable*/) {}
    // In place of the movement's own height, while the owner rides.
    void OnUpdateMountHeight(float /*deltaTime*/) {}
    float GetMountScale() const { return 1; }
    engine::Vector3 GetHeadPosition() const { return engine::Vector3(0); }
    float GetMagicWeaponHeight() const { return 0; }
    float GetCurPlayAniSpeedRate(const std::string& /*aniName*/) { return 1; }
    void RelayAnim() {}

    // Who rides along, and on which bone.
    void MultiAttach(std::int32_t /*entityId*/, const std::string& /*stickBone*/) {}
    void MultiUnAttach(std::int32_t /*entityId*/) {}
};

}
