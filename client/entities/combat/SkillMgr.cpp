/*
 * Turns ids into characters and records, and hands the work to the caster's SkillModule or, for
 * what flies, to SkillFlyMgr. An id that finds nothing ends the call quietly. PlayCastSkill
 * prepares the caster and his target before the module starts the show; the stopping calls go
 * straight to the module. Both ways of launching effects meet in Fly, and differ in where the
 * record and the delay come from.
 */
#include "client/entities/combat/SkillMgr.h"

#include "client/characters/actors/ClientCommon.h"
#include "client/config/SheetCfgManager.h"
#include "client/entities/combat/SkillFlyMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/SkillModule.h"
#include "engine/frame/Clock.h"
#include "schema/config/skill.pb.h"
#include "schema/config/skill_express.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::FindSheet;

namespace {

// Has the value of Chain in the FlyType of SkillFlyMgr.cpp; the two must stay equal, or chains
// would be timed as one kind of flight and drawn as another.
constexpr int FromTargetToTarget = 2;

}

void SkillMgr::OnInit() {
    Common::ClientEvent::ClientEventManager::GetInstance().RegisterEvent(
        Common::ClientEvent::CE_SceneLoadFinished, engine::Bind<&SkillMgr::OnSceneLoadFinished>(this));
}

void SkillMgr::OnSceneLoadFinished(const Common::ClientEvent::ClientEvent& /*event*/) {
    StopSkill(EntityManager::GetInstance().userEntityID(), 0);
}

void SkillMgr::PlayCastSkill(std::int32_t entityId, std::int32_t skillLogicId, std::int32_t main_target_id) {
    CharacterEntity* const caster = FindCharacter(entityId);
    const auto* const skill = FindSheet<CfgSkillLogicSheet>(skillLogicId);
    if (!caster || !caster->IsShow() || !skill)
        return;
    auto* const user = dynamic_cast<UserEntity*>(caster);
    if (user && skill->use_auto_fight() && !user->IsAutoFight())
        user->SetAutoAttack(true);
    // Comes after the switch to automatic attack, so a skill that shows nothing still turns that
    // on, but sets no target and turns nobody.
    if (!GetSkillExpressConfig(skillLogicId))
        return;
    // With 0 or the caster himself as the target there is nobody to aim at or turn to; the id
    // still reaches the module below.
    if (main_target_id != 0 && main_target_id != entityId) {
        if (user)
            UserTargetMgr::GetInstance().SetTargetForUserEntity(main_target_id);
        if (caster->IsMyEntity())
            caster->LookAtTarget(main_target_id);
        if (user)
            user->CheckBattle2Ground();
    }
    caster->skillModule().PlaySkillExpress(skillLogicId, skill->skill_show_id(), main_target_id);
}

void SkillMgr::StopSkill(std::int32_t entityId, std::int32_t skillLogicId) {
    if (const CharacterEntity* const caster = FindCharacter(entityId))
        caster->skillModule().StopSkill(skillLogicId);
}

void SkillMgr::EndSkill(std::int32_t entityId, std::int32_t skillLogicId) {
    if (const CharacterEntity* const caster = FindCharacter(entityId))
        caster->skillModule().EndSkill(skillLogicId);
}

void SkillMgr::SetSkillOver(std::int32_t entityId) {
    if (const CharacterEntity* const caster = FindCharacter(entityId))
        caster->skillModule().SetSkillEnd();
}

// A chant takes precedence: a skill with a sing_ms of 1500 and a loop_cnt of 3 counts as
// SingSkill, not CircleSkill.
ESuibianSkillType SkillMgr::GetSkillType(const CfgSkillLogicSheet* skill) {
    using enum ESuibianSkillType;
    if (!skill)
        return ESuibianSkill_Unknown;
    if (skill->sing_ms() > 0)
        return ESuibianSkill_SingSkill;
    return skill->loop_cnt() > 0 ? ESuibianSkill_CircleSkill : ESuibianSkill_CastNow;
}

const CfgSkillExpressSheet* SkillMgr::GetSkillExpressConfig(std::int32_t skillLogicId) {
    const auto* const skill = FindSheet<CfgSkillLogicSheet>(skillLogicId);
    // Null both when the logic sheet is unknown and when its skill_show_id leads to no sheet.
    return skill ? FindSheet<CfgSkillExpressSheet>(skill->skill_show_id()) : nullptr;
}

void SkillMgr::PlayFlyAnimationFx(std::int32_t entityId, const Ids& targets, std::int32_t skillLogicId) {
    const CharacterEntity* const caster = FindCharacter(entityId);
    if (!caster || !caster->IsShow())
        return;
    const SkillModule::Cast& cast = caster->skillModule().cast();
    // Launches only if the module's current cast is of this very skill and has a flight. The delay
    // is the rest of the cast: one that ends at 12.5, asked about at 12.0, gives 0.5, and one
    // already past its end gives 0 rather than a negative delay.
    if (cast.flight && cast.logicID == skillLogicId)
        Fly(entityId, targets, *cast.flight, static_cast<float>(std::max(0.0, cast.endTime - engine::Clock::Time())));
}

void SkillMgr::PlayFlyAnimationFxByExpressionID(std::int32_t entityId, const Ids& targets, std::int32_t expression_id) {
    const CharacterEntity* const caster = FindCharacter(entityId);
    const auto* const expression = FindSheet<CfgSkillExpressSheet>(expression_id);
    // No cast is consulted here, so the record itself must say that its flight is in use, and
    // there is no end to wait for.
    if (caster && caster->IsShow() && expression && expression->fly_animationfx().use())
        Fly(entityId, targets, expression->fly_animationfx(), 0);
}

void SkillMgr::Fly(std::int32_t entityId, const Ids& targets, const ConfFlyAnimationFxSet& effects, float delay) {
    const float speed = effects.speed() == 0 ? Common::ClientCommon::Default_FlySpeed : effects.speed();
    const bool isChain = effects.flytype() == FromTargetToTarget;
    std::int32_t from = entityId;
    for (const std::int32_t target : targets) {
        SkillFlyMgr::GetInstance().Add(from, target, effects, delay);
        // Each leg of a chain starts where the last one ended and waits for it. With caster 1,
        // targets 7 and 8 and a first leg of 0.5 seconds, 1 to 7 leaves after the delay and 7 to 8
        // half a second later. The exchange yields the old origin while it stores the new one.
        // Other flights all leave the caster together, and onlyplayformaintarget stops after the
        // first target.
        if (isChain)
            delay += Common::ClientCommon::ComputeFlyTime(std::exchange(from, target), target, speed);
        else if (effects.onlyplayformaintarget() != 0)
            break;
    }
}

}
