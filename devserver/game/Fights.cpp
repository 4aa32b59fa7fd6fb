#include "devserver/game/GameWorld.h"

#include <cmath>

#include "schema/codec/Records.h"

using namespace PBProto;
using namespace std::chrono_literals;
using Ombrin::FindFirst;
using Ombrin::Common::Config::CfgSkillLogicSheet;

namespace {

constexpr std::int32_t NoSuchSkill = -5, TooFar = -6;
constexpr int Life = 100, Hurt = 20;
constexpr auto Absence = 10s;

void Add(PBFightReport& report, EFightActionType type, std::int32_t actor,
         std::initializer_list<std::int64_t> numbers) {
    PBFightAction& action = *report.add_fight_action();
    action.set_action_type(type);
    action.set_actor_id(actor);
    action.mutable_action_param()->Add(numbers.begin(), numbers.end());
}

// Clients and this server know places a little differently.
bool IsNear(const PBPosition& a, const PBPosition& b, float range) {
    constexpr float Tolerance = 2;
    return std::hypot(a.x() - b.x(), a.z() - b.z()) <= range + Tolerance;
}

}

PBSkillInfoList GameWorld::KnownSkills() const {
    PBSkillInfoList known;
    for (const CfgSkillLogicSheet& skill : m_skills) {
        if (skill.skill_stage() != 0)
            continue;
        PBUserSkillInfo& info = *known.add_skillinfo_list();
        info.set_skill_id(skill.skill_id());
        info.set_skill_slot(known.skillinfo_list_size() - 1);
    }
    return known;
}

PBMsgUseSkillResponse GameWorld::OnUseSkill(Guest& guest, const PBMsgUseSkillRequest& request) {
    PBMsgUseSkillResponse reply;
    reply.set_actor_id(request.actor_id());
    reply.set_target_id(request.target_id());
    reply.set_skill_id(request.skill_id());
    reply.set_skill_stage(request.skill_stage());
    const CfgSkillLogicSheet* const skill = FindFirst(m_skills, [&](const CfgSkillLogicSheet& stage) {
        return stage.skill_id() == request.skill_id() && stage.skill_stage() == request.skill_stage();
    });
    if (!skill || !guest.line) {
        reply.set_return_code(NoSuchSkill);
        return reply;
    }
    Line& line = *guest.line;
    const std::int32_t actor = guest.entity.entity_id(), target = request.target_id();
    const PBEntityData* const creature = FindFirst(line.scene->entity(), &PBEntityData::entity_id, target);
    if (creature && !IsNear(guest.entity.pos(), creature->pos(), skill->max_range())) {
        reply.set_return_code(TooFar);
        return reply;
    }

    PBFightReport report;
    Add(report, EFightAction_CastSkillBegin, actor, {skill->id(), target});
    Line::Wounds* const wounds =
        creature ? &line.wounds.try_emplace(target, Line::Wounds{Life}).first->second : nullptr;
    const bool isHit = wounds && wounds->life > 0;
    if (isHit) {
        wounds->life = std::max(0, wounds->life - Hurt);
        Add(report, EFightAction_ApplySkill, actor, {skill->id()});
        Add(report, EFightAction_Damage, actor, {target, EFightDamage_Normal, Hurt, wounds->life});
    }
    Add(report, EFightAction_CastSkillEnd, actor, {skill->id()});
    TellAll(line, MSGID_FIGHT_REPORT_NOTIFY, report);

    const auto& started = skill->cd_info().trigger_cdinfo();
    PBMsgSkillCDNotify waits;
    PBSkillCDInfo& wait = *waits.add_skill_cd_info();
    wait.set_cd_key(started.self_cd_id());
    wait.set_left_ms(started.self_cd_ms());
    guest.tell(MSGID_FIGHT_SKILLCD_NOTIFY, waits);

    if (isHit && wounds->life == 0) {
        wounds->back = std::chrono::steady_clock::now() + Absence;
        PBMsgSceneEntityOutEyeshotNotify notice;
        notice.add_entity_id(target);
        TellAll(line, MSGID_SCENE_ENTITY_OUT_EYESHOT_NOTIFY, notice);
    }
    return reply;
}

void GameWorld::Pass() {
    const auto now = std::chrono::steady_clock::now();
    for (const auto& known : m_lines) {
        const std::shared_ptr<Line> line = known.lock();
        if (!line)
            continue;
        PBMsgSceneEntityInEyeshotNotify notice;
        std::erase_if(line->wounds, [&](const auto& wounded) {
            const bool isBack = wounded.second.life == 0 && wounded.second.back <= now;
            if (isBack)
                *notice.add_entity_list() = *FindFirst(line->scene->entity(), &PBEntityData::entity_id, wounded.first);
            return isBack;
        });
        if (!notice.entity_list().empty())
            TellAll(*line, MSGID_SCENE_ENTITY_IN_EYESHOT_NOTIFY, notice);
    }
}

void GameWorld::TellAll(const Line& line, std::int32_t messageId, const google::protobuf::Message& notice) {
    for (const Guest* const player : line.players)
        player->tell(messageId, notice);
}
