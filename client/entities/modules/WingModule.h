#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

namespace Common::Config {
class CfgWingClientInfo;
class CfgWingSheet;
}

// A character's wings: on the ground they come and go, in the air they stay.
class WingModule : public BaseEntityModule {
public:
    // The settings hide them on the ground: the player's, and those of others.
    static inline engine::Setting<bool> s_TmpDisableUserFacade{false};
    static inline engine::Setting<bool> s_TmpDisablePlayerFacade{false};

    using BaseEntityModule::BaseEntityModule;

    std::int32_t WingId() const { return m_state.id; }
    // Which flying animations belong to them, and which animations hide them; -1 without wings.
    int ride_type() const;
    int disable_type() const;

    void ChangeWing(std::int32_t wingId);
    // The wings by which it flies, which may be others than those that are seen. Units a second.
    void ChangeSpeedWing(std::int32_t wingId);
    float GetFlySpeed() const;
    float GetFlySkillSpeed() const;
    float GetFlyGlidingSpeed() const;

    void ShowWing(bool isShow);
    void TryShow(bool isShow);
    // Whether they come and go by themselves.
    void ChangeShowAlphaState(bool comesAndGoes);
    // They begin anew with it.
    void ResetShowAlphaState(bool comesAndGoes);
    bool PlayAnim(const std::string& animName, const Common::Playing& playing = {});
    // Around a change of the owner's body.
    void Attach();
    void UnAttach();

    void OnUpdate(float deltaTime) override;
    void Clear() override;

protected:
    void OnMiniResUpdateComplete(bool isSuccess) override;

private:
    struct Fade {
        bool isAppearing;
        float seconds = 0;
    };
    struct State {
        std::int32_t id = 0;
        const Common::Config::CfgWingSheet* sheet = nullptr;
        const Common::Config::CfgWingSheet* speedSheet = nullptr;
        engine::Ref<Common::CharacterInstance> body;
        std::vector<std::int32_t> effects;

        bool comesAndGoes = true;
        // On the ground they are there for a while, and away for a while.
        bool isThere = false;
        float seconds = 0, thereFor = 0, awayFor = 0;
        std::optional<Fade> fade;
        // The appearing animation plays; it can't be over in the frame in which it began.
        bool isBeingBorn = false, isJustBorn = false;
    };

    bool BuildWing();
    void ReleaseWing();
    void ResetAnim();
    void LoadedCallBack(bool success);
    bool IsHiddenOnGround() const;
    const Common::Config::CfgWingClientInfo& Info() const;
    void UpdatePhase(float frameTime);
    void UpdateFade(float frameTime);
    void UpdateBirth();

    State m_state;
};

}
