#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

namespace Common::Config {
class CfgAniSpeedSheet;
class CfgMountClientInfo;
class CfgMountSeatInfo;
class CfgMountSheet;
}

// What a character rides: the mount's model with the rider on its seat, and those who ride along.
class MountModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // Its model is there with the rider on it; and has finished loading.
    bool riding() const { return m_state.isRiding; }
    bool realRiding() const { return m_state.isRiding && m_state.isLoaded; }
    // These are 0 without a mount.
    int rideType() const;
    float moveSpeed() const;
    std::int32_t zoneEffectID() const;
    engine::Ref<Common::CharacterInstance> mountInstance() const { return m_state.body; }

    // Mount 0 gets off. Silence leaves the effects out.
    void SetRiding(std::int32_t mountId, bool silence, int seatId, int rideRoleCount);
    void OnUpdateMountRideNum(int rideRoleCount);
    // Takes the mount out of sight, and builds it again.
    void OnShowStateChange(bool disable);
    // In place of the movement's own height, while the owner rides.
    void OnUpdateMountHeight(float deltaTime);
    // For the rider, who keeps his size on a mount of any scale.
    float GetMountScale() const;
    engine::Vector3 GetHeadPosition() const;
    float GetMagicWeaponHeight() const;
    // Its feet keep up with the ground.
    float GetCurPlayAniSpeedRate(const std::string& aniName) const;
    void PlayMountAction() const;
    void RelayAnim();

    // Who rides along, and on which bone.
    void MultiAttach(std::int32_t entityId, const std::string& stickBone);
    void MultiUnAttach(std::int32_t entityId);

    void Clear() override;

    // The bone of a seat. Some seats lie elsewhere for some numbers of riders; empty when there is no such seat.
    static std::string SeatBone(const Common::Config::CfgMountSeatInfo& seats, int seatId, int riders);

protected:
    void OnMiniResUpdateComplete(bool isSuccess) override;

private:
    struct Passenger {
        std::int32_t entity;
        std::string bone;
    };
    struct State {
        std::int32_t id = 0;
        // Whose model is put aside since its rider got off.
        std::int32_t cachedId = 0;
        int seat = 0, riders = 0;
        bool isSilent = false;
        bool isRiding = false, isLoaded = false;
        const Common::Config::CfgMountSheet* sheet = nullptr;
        engine::Ref<Common::CharacterInstance> body;
        std::vector<Passenger> passengers;
    };

    // Also without a mount, when it is empty.
    const Common::Config::CfgMountClientInfo& Info() const;
    std::string GetStickBone() const;
    bool BuildMount();
    void ReleaseMount(bool mayCache);
    bool MakeBody();
    void TakeSeat();
    void LoadedCallBack(bool success);
    void FollowWithCamera();
    void ForEachPassenger(void (*act)(CharacterEntity& passenger, std::int32_t driver, const std::string& bone));

    State m_state;
};

}
