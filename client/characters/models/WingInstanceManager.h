#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/core/base/SingleManager.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

// The wings of the figure in an interface scene: they are shown for a while, fade, and come back.
class WingInstanceManager : public BaseSingle<WingInstanceManager> {
    using Wing = engine::Ref<Common::CharacterInstance>;

public:
    // Where the wings are gone for longer than this, they come back at once and opaque.
    static constexpr float MostSecondsAway = 5;

    // Nothing moves without the record's part for the client.
    void InitAnim(const Wing& wingInstance, const Common::Config::CfgWingSheet* cfgWingSheet);
    // While it is off they stay.
    void ChangeShowAlphaState(bool comesAndGoes);

    void OnInit() override { isInited = true; }
    void DoUpdate(float frameTime) override;
    // Removes the model, too.
    void Clear() override;

private:
    struct Fade {
        bool isAppearing;
        float seconds = 0;
    };

    void StepPhase(float seconds);
    void StepFade(float seconds);
    void StepBirth();
    float PhaseLength() const;
    void ResetAnim();
    void ShowWing(bool isShown);
    void Play(const std::string& animation, bool restart);

    Wing m_wing;
    const Common::Config::CfgWingClientInfo* m_info = nullptr;
    bool m_comesAndGoes = true;
    bool m_isShown = false;
    float m_phaseLeft = 0;
    std::optional<Fade> m_fade;
    // The appearing animation plays; it can't be over in the frame in which it began.
    bool m_isBeingBorn = false, m_isJustBorn = false;
    // Until it is forced back; 0 while it is not away.
    float m_awayLeft = 0;
};

}
