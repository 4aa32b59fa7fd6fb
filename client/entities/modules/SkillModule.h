#pragma once

#include "client/entities/modules/BaseEntityModule.h"
#include "engine/base/Setting.h"
#include "schema/config/skill_express.pb.h"

namespace Ombrin {

// Shows a skill that a character casts: what its record lists, when its time has come.
class SkillModule : public BaseEntityModule {
public:
    // Skills may show something on the interface.
    static inline engine::Setting<bool> s_EnabelSkillUIEffect{true};

    using BaseEntityModule::BaseEntityModule;

    // 0 without a presentation.
    std::int32_t m_SkillLogicID = 0;
    bool isCastingSkill = false;
    // Of the last cast, also of one without a presentation; by the clock of the game.
    double startTime = 0;
    bool mAllowBreakByMove = false;

    // What flies from the caster once it is over; none for most skills.
    struct Cast {
        std::int32_t logicID = 0;
        double endTime = 0;
        const Common::Config::ConfFlyAnimationFxSet* flight = nullptr;
    };
    const Cast& cast() const { return m_cast; }
    void SetEntitySkillCast(std::int32_t logicId);

    void PlaySkillExpress(std::int32_t skillLogicId, std::int32_t skillExpressId, std::int32_t main_target_id);
    void OnUpdate(float deltaTime) override;
    // Whichever it is.
    void StopSkill(std::int32_t /*skillLogicId*/) { End(); }
    void EndSkill(std::int32_t /*skillLogicId*/) { End(); }
    // The caster is free; what is still to be seen goes on.
    void SetSkillEnd() { isCastingSkill = false; }
    // The player moves. True when that ends the cast.
    bool TryBreakSkillByMove();
    void SetZhanLiState() { Stand(false); }
    void Clear() override;

private:
    // What is still to come, in the order of the record.
    struct Tracks {
        std::vector<const Common::Config::CfgSExpressAni*> animations;
        std::vector<const Common::Config::CfgSExpressEffect*> effects;
        std::vector<const Common::Config::CfgSExpressAudio*> sounds;
        std::vector<const Common::Config::CfgSExpressSpec*> specials;
        std::vector<const Common::Config::CfgSExpressUIEffect*> screenEffects;
    };

    void Fill(const Common::Config::CfgSkillExpressSheet& expression);
    bool IsHeard(const Common::Config::CfgSExpressAudio& sound) const;
    // The first entry from `place` on whose time has come, taken out; `place` becomes the next one to look at.
    template <class Entry>
    const Entry* TakeDue(std::vector<const Entry*>& track, std::size_t& place) const;
    void PlayScreenEffects();
    float AngleToTarget() const;
    void Stand(bool force);
    void End();

    Cast m_cast;
    Tracks m_tracks;
    std::int32_t m_mainTargetID = 0;
    double runTime = 0;
    // When a player's look is made anew.
    std::optional<double> m_zhanHunRefTime;
};

}
