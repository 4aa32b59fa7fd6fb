#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"
#include "engine/base/Setting.h"
#include "schema/config/skill.pb.h"
#include "schema/protocol/fight.pb.h"

namespace Ombrin {

// A skill that a character can use, and its place on the bar. What the configuration lacks reads as 0 or empty.
class SkillSlot {
public:
    SkillSlot(std::int32_t skill_id, int slot);

    int GetSlot() const { return m_slot; }
    std::int32_t GetSkillID() const { return m_skill ? m_skill->id() : 0; }
    int GetSkillStageNum() const { return m_skill ? m_skill->skill_stage_size() : 0; }
    const Common::Config::CfgSkillSheet* GetConfSkill() const { return m_skill; }
    const Common::Config::CfgSkillLogicSheet* GetConfSkillLogic(int stage) const;

    const Common::Config::ConfSkillUI* GetConfSkillUI() const;
    std::string GetSkillName() const;
    std::string GetIcon() const;
    std::string GetUIText() const;
    std::string GetUITextBg() const;
    bool IsShowSkillIcon() const { return GetConfSkillUI() != nullptr; }

    // The cooldown of its first stage: its id, its length in milliseconds, and whether the player has to wait for it.
    std::int32_t GetCDId() const;
    float GetCDTime() const;
    bool IsCD() const;

private:
    int m_slot;
    const Common::Config::CfgSkillSheet* m_skill;
};

// The skills that characters have, and which of the player's the scripts have banned from their places.
class SkillSlotMgr : public Singleton<SkillSlotMgr> {
public:
    using Slots = std::vector<SkillSlot>;

    // So many places are tried by who fights by himself.
    static inline engine::Setting<int> SKILL_COUNT{6};

    // The server's list of the player's skills.
    void InitConfig(const PBProto::PBSkillInfoList& list);
    const Slots& userSkillList() const { return m_userSkillList; }

    // None for a place that is empty or banned.
    std::optional<SkillSlot> GetSkillDataBySlot(std::int32_t entityID, int slot) const;
    // Whoever has no list yet gets one with just this skill.
    std::optional<SkillSlot> GetSkillDataBySkillID(std::int32_t entityID, std::int32_t skillID);
    // "Skill_3_2": occupation and place; empty without a player.
    static std::string GetSkillTriggerID(int slot);

protected:
    void OnInit() override;

private:
    void OnSkillTriggerChange(const Common::ClientEvent::ClientEvent& event);

    Slots m_userSkillList;
    std::unordered_map<std::int32_t, Slots> m_skillDataDic;
    std::vector<std::string> m_banSkillSlot;
};

}
