#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

namespace Common::Config {
class CfgFabaoClientInfo;
class CfgFabaoSheet;
}

// The magic weapon that floats beside a player.
class MagicWeaponModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    std::int32_t MagicWeaponId() const { return m_state.id; }
    void ChangeMagicWeapon(std::int32_t id);
    // Out of sight for a while, whatever else holds.
    void ChangeShowState(bool show);
    // Also its owner may be out of sight, or the player may not want to see any.
    void UpdateShown();
    // Shows itself for so many seconds.
    void PlayFabaoAction(float time);
    void OnUpdate(float deltaTime) override;
    void Clear() override;

    // Where it goes in a frame: it stays near its place, chases it from further away, and jumps from too far.
    enum class Motion { Stay, Follow, Jump };
    static Motion MotionFor(const Common::Config::CfgFabaoClientInfo& info, float distance, bool isFollowing);

protected:
    void OnMiniResUpdateComplete(bool isSuccess) override;

private:
    struct State {
        std::int32_t id = 0;
        // Whose model is put aside since it was taken off.
        std::int32_t cachedId = 0;
        bool isPutAside = false;
        const Common::Config::CfgFabaoSheet* sheet = nullptr;
        engine::Ref<Common::CharacterInstance> body;

        bool isFollowing = false;
        engine::Vector3 ownerPosition{0};
        // For so long its owner has stood there in peace.
        float idleFor = 0;
        bool isIdle = false, isJustIdle = false;
        // Seconds that are left of showing itself.
        std::optional<float> show;
    };

    const Common::Config::CfgFabaoClientInfo& Info() const;
    bool IsShown() const;
    bool BuildMagicWeapon();
    void ReleaseMagicWeapon(std::int32_t nextId);
    void UpdateIdle(float deltaTime);
    void UpdatePosition(float deltaTime);
    void UpdateRotation(float deltaTime);
    void UpdateShow(float deltaTime);
    void Stand();

    State m_state;
};

}
