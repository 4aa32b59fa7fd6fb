#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/entities/modules/LookModule.h"

namespace Ombrin {

namespace Common::Config {
class CfgAniSpeedSheet;
class CfgMountClientInfo;
class CfgMountSeatInfo;
class CfgMountSheet;
}

// How a mount comes, or goes.
struct RideManner {
    // Without the effects.
    bool isSilent = false;
    // Some seats lie elsewhere for some numbers of riders.
    int seat = 0, riders = 0;
};

// What a character rides: a mount of its own, or a seat on somebody else's. It brings the mount and says where its
// rider sits; LookModule puts him there.
class MountModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    // Mount 0 gets off.
    void SetRiding(std::int32_t mountId, RideManner manner = {});
    void OnUpdateMountRideNum(int rideRoleCount);
    // With somebody whose mount has more than one seat, as soon as he rides and until he is left. The driver is noted
    // as his own.
    void RideWith(std::int32_t driver, const std::string& stickBone);
    void LeaveDriver();
    std::int32_t driverEntityID() const { return m_state.driver; }

    // Its own mount's model is there; and has finished loading.
    bool riding() const { return static_cast<bool>(m_state.body); }
    bool realRiding() const { return riding() && m_state.isLoaded; }
    // On whosever mount.
    bool IsRiding() const { return Under() != nullptr; }
    bool IsPassenger() const { return IsRiding() && Under() != this; }
    // There is a driver, who rides; it may be himself.
    bool IsSharing() const { return m_state.driver != 0 && IsRiding(); }
    int RideType() const;

    // These are 0 without a mount of its own.
    float moveSpeed() const;
    std::int32_t zoneEffectID() const;
    engine::Ref<Common::CharacterInstance> mountInstance() const { return m_state.body; }

    // In place of the movement's own height, while the owner rides.
    void OnUpdateMountHeight(float deltaTime);
    engine::Vector3 GetHeadPosition() const;
    // On somebody else's mount each has his own place.
    engine::Vector3 GetMultiHeadPosition() const;
    float GetMagicWeaponHeight() const;
    // For a rider, who keeps his size on a mount of any scale.
    float GetMountScale() const;
    // Its feet keep up with the ground.
    float GetCurPlayAniSpeedRate(const std::string& aniName) const;
    void PlayMountAction() const;

    // For LookModule: what became of the mount, whose riders have yet to change places.
    struct Change {
        engine::Ref<Common::CharacterInstance> left;
        const Common::Config::CfgMountSheet* leftSheet = nullptr;
        std::int32_t leftId = 0;
        bool hasCome = false;
        explicit operator bool() const { return left || hasCome; }
    };
    Change Update();
    LookModule::Seat FindSeat() const;
    void UpdateRiders();
    void Finish(const Change& change);

    void Clear() override;

    // The bone of a seat; empty when there is no such seat.
    static std::string SeatBone(const Common::Config::CfgMountSeatInfo& seats, int seatId, int riders);

protected:
    void OnMiniResUpdateComplete(bool isSuccess) override;

private:
    // A model that was put aside when its rider got off.
    struct Cached {
        std::int32_t id = 0;
        const Common::Config::CfgMountSheet* sheet = nullptr;
        engine::Ref<Common::CharacterInstance> body;
    };
    struct State {
        // What it should ride, and what is there: nobody brings the mount of who is out of sight.
        std::int32_t id = 0, shownId = 0;
        RideManner manner;
        bool isLoaded = false;
        const Common::Config::CfgMountSheet* sheet = nullptr;
        engine::Ref<Common::CharacterInstance> body;
        Cached cached;
        std::int32_t driver = 0;
        std::string driversBone;
    };

    // Whose mount carries it; none on foot.
    const MountModule* Under() const;
    template <class Function>
    void ForEachRider(Function function) const;
    // Also without a mount, when it is empty.
    const Common::Config::CfgMountClientInfo& Info() const;
    std::string GetStickBone() const;
    bool Build();
    bool MakeBody();
    void LoadedCallBack(bool success);

    State m_state;
};

}
