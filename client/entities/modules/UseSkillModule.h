#pragma once

#include "client/entities/combat/SkillSlotMgr.h"
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// How a skill is asked for that may not be cast, or not yet.
struct SkillManner {
    // It waits in place of another one that does.
    bool isForced = false;
    // The player hears why he may not.
    bool tellsWhy = false;
};

// How the player's character and its pet come to cast a skill: whether they may, at whom, and from where. The server
// decides what comes of it.
class UseSkillModule : public BaseEntityModule {
    using Skill = Common::Config::CfgSkillLogicSheet;

public:
    // Seconds between two casts.
    static constexpr float C_COMMON_CD_VAL = 0.2f;
    // The player himself asks for the skill that is being looked at.
    static inline engine::Setting<bool> s_ActiveUseSkill{false};

    using BaseEntityModule::BaseEntityModule;

    // The last cast that was shown before the server answered; 0 for none.
    std::int32_t m_PreShowSkillLogicID = 0;

    // A skill that only has to wait is cast as soon as it can be. One that is named by its place is always forced.
    bool UseSkillBySlot(int slot, SkillManner manner = {});
    bool UseSkillByID(std::int32_t skillID, SkillManner manner = {});
    // For skills without a place.
    bool UseNotSlotSkillByID(std::int32_t skillID, bool isForced = false);
    bool CanUseSkillBySlot(int slot);
    bool CheckUseSkillBySlot(int slot);
    // Without any check.
    void SendUseSkillRequestBySlot(int slot, std::int32_t targetID, int skillStage, float angle);

    // The best of the player's skills that can be cast now, and at whom; of the first place only, unless he fights by
    // himself.
    struct Choice {
        int slot = -1;
        std::int32_t target = 0;
    };
    Choice GetAutoSkillSlot(bool useSkill);

    // A skill used again within two seconds goes on with its next stage. -1 for a skill without any.
    int GetCurSkillStage(const SkillSlot& slot) const;
    // A cast is seen from now on.
    void SetClientShowInfo(const Skill& skill);

    void StartCommonCD();
    bool IsInCommonCDStaus() const;
    // While a cast keeps its caster busy.
    bool IsInClientShowCDStatus() const;
    void EndClientShowCD();
    // The server's list.
    void SetCDInfo(const google::protobuf::RepeatedPtrField<PBProto::PBSkillCDInfo>& cooldowns);

    void Clear() override;

private:
    // Of the present life.
    struct State {
        // Ends, by the clock of the game.
        double commonCD = 0, clientShowCD = 0;
        std::int32_t shownSkill = 0;
        int shownStage = 0;
        double shownAt = 0;
    };

    bool UseOrRecord(std::int32_t skillID, int skillStage, const Skill* skill, SkillManner manner);
    // What lasts, and what passes by itself.
    bool IsCanCastSkill(const Skill* skill, bool tellsWhy = false) const;
    bool IsCanCastSkillNow(const Skill& skill);
    bool IsInCDStatus(const Skill& skill) const;
    bool TryUseSkill(std::int32_t skillID, int skillStage, const Skill& skill);
    bool Approach(std::int32_t skillID, const Skill& skill, const CharacterEntity& target);
    void SendUseSkillRequest(std::int32_t skillID, std::int32_t targetID, int skillStage, float angle);
    void ShowSkillExpression(const Skill& skill, std::int32_t targetID);
    std::int32_t FindAutoTarget(const SkillSlot& slot);

    State m_state;
};

}
