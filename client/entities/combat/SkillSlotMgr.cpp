/*
 * Keeps a list of skills for each character and answers questions about them with copies, so a
 * caller's SkillSlot is not changed by a later list. The player's list comes from InitConfig;
 * another character's is made when GetSkillDataBySkillID first asks for it. Bans are kept apart
 * from the lists, as texts built from occupation and place, and only the lookup by place heeds
 * them.
 */
#include "client/entities/combat/SkillSlotMgr.h"

#include "client/config/RecordViews.h"
#include "client/config/SettingMgr.h"
#include "client/config/SheetCfgManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/resources/preload/PreloadResManager.h"
#include "engine/base/Text.h"
#include "schema/codec/Records.h"

namespace Ombrin {

using namespace Common::Config;
using Common::FindSheet;
using Common::ClientEvent::ClientEvent;
using Common::ClientEvent::ClientEventManager;

// The record is looked up once, here. An unknown id leaves it null, and GetSkillID then reads 0,
// not the id that was passed.
SkillSlot::SkillSlot(std::int32_t skill_id, int slot) : m_slot(slot), m_skill(FindSheet<CfgSkillSheet>(skill_id)) {}

const CfgSkillLogicSheet* SkillSlot::GetConfSkillLogic(int stage) const {
    // The number of stages is 0 without a record, so this check also guards the use of m_skill
    // below.
    if (stage < 0 || stage >= GetSkillStageNum())
        return nullptr;
    return FindSheet<CfgSkillLogicSheet>(m_skill->skill_stage(stage));
}

const ConfSkillUI* SkillSlot::GetConfSkillUI() const {
    return OMBRIN_PRESENT(m_skill, ui_info);
}

std::string SkillSlot::GetSkillName() const {
    return m_skill ? m_skill->ui_info().skillname() : std::string();
}

std::string SkillSlot::GetIcon() const {
    return m_skill ? m_skill->ui_info().icon() : std::string();
}

std::string SkillSlot::GetUIText() const {
    return m_skill ? m_skill->ui_info().ui_text() : std::string();
}

std::string SkillSlot::GetUITextBg() const {
    return m_skill ? m_skill->ui_info().ui_text_bg() : std::string();
}

std::int32_t SkillSlot::GetCDId() const {
    const CfgSkillLogicSheet* const first = GetConfSkillLogic(0);
    return first ? self_cdid(*first) : 0;
}

float SkillSlot::GetCDTime() const {
    const CfgSkillLogicSheet* const first = GetConfSkillLogic(0);
    return first ? show_cd_time(*first) : 0;
}

bool SkillSlot::IsCD() const {
    const UserEntity* const user = FindUser();
    // Asks the player's own cooldowns, whoever the slot belongs to; without a player nothing
    // counts as cooling down.
    return user && user->skillCDModule().IsInCDStatus(GetCDId());
}

void SkillSlotMgr::OnInit() {
    ClientEventManager::GetInstance().RegisterEvent(Common::ClientEvent::CE_TriggerSkillChange,
                                                    engine::Bind<&SkillSlotMgr::OnSkillTriggerChange>(this));
}

void SkillSlotMgr::InitConfig(const PBProto::PBSkillInfoList& list) {
    m_userSkillList.clear();
    for (const PBProto::PBUserSkillInfo& skill : list.skillinfo_list()) {
        if (Common::SettingMgr::GetInstance().preload_user_skill_fx())
            PreloadResManager::GetInstance().PreLoadSkillRes(skill.skill_id());
        m_userSkillList.emplace_back(skill.skill_id(), skill.skill_slot());
    }
    // Without a player's id only m_userSkillList is filled, and GetSkillDataBySlot finds nothing
    // from this list. The map holds its own copy, and the lists of other characters stay.
    if (const std::int32_t user = EntityManager::GetInstance().userEntityID())
        m_skillDataDic[user] = m_userSkillList;
}

std::optional<SkillSlot> SkillSlotMgr::GetSkillDataBySlot(std::int32_t entityID, int slot) const {
    const auto slots = m_skillDataDic.find(entityID);
    if (slots == m_skillDataDic.end() || Contains(m_banSkillSlot, GetSkillTriggerID(slot)))
        return {};
    const SkillSlot* const found = FindFirst(slots->second, &SkillSlot::GetSlot, slot);
    return found ? std::optional(*found) : std::nullopt;
}

std::optional<SkillSlot> SkillSlotMgr::GetSkillDataBySkillID(std::int32_t entityID, std::int32_t skillID) {
    const auto [slots, isNew] = m_skillDataDic.try_emplace(entityID);
    // The skill's id doubles as its place. A list that exists is never extended here: an entity
    // without one, asked for skill 7 and then for 8, gets 7 and then none.
    if (isNew)
        return slots->second.emplace_back(skillID, skillID);
    const SkillSlot* const found = FindFirst(slots->second, &SkillSlot::GetSkillID, skillID);
    return found ? std::optional(*found) : std::nullopt;
}

std::string SkillSlotMgr::GetSkillTriggerID(int slot) {
    const UserEntity* const user = FindUser();
    return user ? engine::Format("Skill_{0}_{1}", user->Occupation(), slot) : std::string();
}

void SkillSlotMgr::OnSkillTriggerChange(const ClientEvent& event) {
    const std::string* const banned = event.GetText(0);
    // Without a text or a player the earlier bans stay in force; a text replaces them all, and an
    // empty one lifts them.
    if (!banned || !FindUser())
        return;
    m_banSkillSlot.clear();
    for (const std::string_view trigger : engine::Split(*banned, ';')) {
        // "Skill_3_1;;Skill_3_2;" gives two bans. An empty entry would equal the id that
        // GetSkillTriggerID returns without a player, and so ban every place then.
        if (!trigger.empty())
            m_banSkillSlot.emplace_back(trigger);
    }
    // Raised last, so that whoever redraws the bar in answer already reads the new bans.
    ClientEventManager::Raise(Common::ClientEvent::CE_RefreshSkillBarViewPanel);
}

}
