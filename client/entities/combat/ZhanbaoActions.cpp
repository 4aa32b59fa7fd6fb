/*
 * Turns the entries of a fight report into steps that change characters and show the fight.
 * MakeAction finds an entry's type in a table and builds the step, whose constructor copies the
 * numbers out. Join then lets it set or read the skill shared by the report, and Play does most of
 * the visible work later. Steps keep ids and look the character up anew each time, since it may be
 * gone by then. Some effects don't wait for Play: hit points are recorded and moves without a time
 * are made during construction.
 */
#include "client/entities/combat/ZhanbaoActions.h"

#include "client/config/RecordViews.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/FightDisplay.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/combat/AnimationFxManager.h"
#include "client/entities/combat/SkillMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/input/PowerSaving.h"
#include "client/world/navigation/NavMeshManager.h"

namespace Ombrin::Zhanbao {

using namespace Common::Config;
using namespace PBProto;
using Common::FindSheet;
using engine::Vector3;

namespace {

const CfgSkillLogicSheet* SkillOf(std::int32_t logicId) {
    return FindSheet<CfgSkillLogicSheet>(logicId);
}

void PutAt(CharacterEntity& entity, Vector3 position) {
    entity.SetPosition(position);
    entity.moveModule().OnStand();
}

class CastStart final : public Action {
public:
    explicit CastStart(const Parameters& p) : m_caster(p.Actor()), m_skill(p.Int(0)), m_mainTarget(p.Int(1)) {}

    // The shared context is overwritten, so a Damage step joined afterwards takes its hit effects
    // from this skill.
    void Join(Context* context) override {
        if (!context)
            return;
        *context = {m_caster, m_skill};
        CharacterEntity* const caster = FindCharacter(m_caster);
        if (caster && !caster->NeedPreLoad(m_skill))
            caster->skillModule().SetEntitySkillCast(m_skill);
    }

    void Play() override {
        if (const CharacterEntity* const caster = FindCharacter(m_caster)) {
            // The player has seen his own cast already.
            if (caster->IsUser() && caster->NeedPreLoad(m_skill))
                return;
            const CfgSkillLogicSheet* const skill = SkillOf(m_skill);
            if (skill && caster->useSkillModule())
                caster->useSkillModule()->SetClientShowInfo(*skill);
        }
        // Ending comes before playing, or it could end the cast just begun. Both calls take the id
        // and are made even if no caster was found.
        SkillMgr::GetInstance().EndSkill(m_caster, 0);
        SkillMgr::GetInstance().PlayCastSkill(m_caster, m_skill, m_mainTarget);
    }

private:
    std::int32_t m_caster, m_skill, m_mainTarget;
};

// Closes a cast by the kind of its skill, which only the sheet tells. Without a sheet nothing is
// done, and the casting flag stays as it is.
class CastEnd final : public Action {
public:
    explicit CastEnd(const Parameters& p) : m_caster(p.Actor()), m_skill(p.Int(0)) {}

    void Play() override {
        const CfgSkillLogicSheet* const skill = SkillOf(m_skill);
        if (!skill)
            return;
        if (SkillMgr::GetSkillType(skill) == ESuibianSkillType::ESuibianSkill_CastNow)
            SkillMgr::GetInstance().SetSkillOver(m_caster);
        else
            SkillMgr::GetInstance().EndSkill(m_caster, m_skill);
        if (const CharacterEntity* const caster = FindCharacter(m_caster))
            caster->skillModule().isCastingSkill = false;
    }

private:
    std::int32_t m_caster, m_skill;
};

class Abort final : public Action {
public:
    explicit Abort(const Parameters& p) : m_caster(p.Actor()), m_skill(p.Int(0)) {}
    void Play() override { SkillMgr::GetInstance().StopSkill(m_caster, m_skill); }

private:
    std::int32_t m_caster, m_skill;
};

// Applies one hit, heal, miss or immunity. Join keeps the skill from which ShowHit picks the
// effects; Play sets the hit points, shows the outcome and reacts if the player was attacked.
class Damage final : public Action {
public:
    // The count is asked where a missing number must not pass for 0. Three numbers ending in 250
    // show 250 and leave the target's hit points alone; a fourth of 900 also sets them to 900.
    explicit Damage(const Parameters& p)
        : m_source(p.Actor()), m_target(p.Int(0)), m_type(p.Count() > 1 ? p.Int(1) : EFightDamage_Normal),
          m_hurt(p.Long(2)), m_hitPoints(p.Long(3)), m_knowsHitPoints(p.Count() > 3) {}

    // The id is copied, not the pointer, because the context lives only while the report is
    // parsed.
    void Join(Context* context) override { m_skill = context ? context->skill_id : 0; }

    void Play() override {
        CharacterEntity* const target = FindCharacter(m_target);
        if (!target)
            return;
        if (m_type == EFightDamage_Miss || m_type == EFightDamage_Immune) {
            if (IsShownMiss())
                ShowNumber({});
        } else {
            if (m_knowsHitPoints)
                target->propertyModule().SetCurHp(m_hitPoints);
            // Power saving drops only the display; the hit points above are set regardless, or
            // they would go stale.
            if (!PowerSaving::IsPowerSaving())
                ShowHit(*target);
        }
        // A miss counts as an attack too; a heal or harm done to oneself does not.
        if (target->IsUser() && !IsHeal() && m_source != m_target)
            AnswerAttack();
    }

private:
    static EntityManager& Entities() { return EntityManager::GetInstance(); }
    bool IsHeal() const { return m_type == EFightDamage_Heal; }
    bool IsPlayersBusiness() const {
        return Entities().IsUserOrUserPet(m_source) || Entities().IsUserOrUserPet(m_target) ||
               Entities().IsUserTotem(m_source);
    }
    bool IsShownMiss() const { return IsPlayersBusiness() || Entities().IsShowDamageText(m_source); }
    void ShowNumber(const std::string& screenEffect) const {
        FightDisplay::Get().ShowHeadInfo({m_source, m_target, m_type, m_hurt, screenEffect});
    }

    // Empty for a pet's hits: only the player himself and his totem bring a screen effect.
    std::string ScreenEffect(const CfgSkillExpressSheet* expression) const {
        const bool isOwn = Entities().IsUserEntity(m_source) || Entities().IsUserTotem(m_source);
        return expression && isOwn && SkillModule::s_EnabelSkillUIEffect ? expression->hit_screen_effect()
                                                                         : std::string();
    }

    void ShowHit(CharacterEntity& target) {
        constexpr std::int32_t UsualHit = 12;
        const CfgSkillExpressSheet* const expression = SkillMgr::GetSkillExpressConfig(m_skill);
        // A heal of 0 shows no number, but a hit of 0 does and still counts as an attack.
        if (!IsHeal() || m_hurt != 0) {
            if (IsPlayersBusiness())
                ShowNumber(ScreenEffect(expression));
            if (m_source != 0 && Entities().IsUserEntity(m_source) && !IsHeal())
                FightDisplay::Get().AddAttackCount();
        }
        if (Entities().IsUserOrUserPet(m_source))
            target.ShowHeadInfo();
        if (!target.IsShow())
            return;
        if (expression && !IsHeal() && expression->hurt_hit_time() > 0)
            target.PlayHitBlinkEffect(real_hurt_hit_color(*expression), expression->hurt_hit_time());
        const ConfAnimationFxSet* effects = OMBRIN_PRESENT(expression, hit_animationfx);
        // Hits without effects of their own fall back to the usual set; heals without any show
        // none.
        if (!effects && !IsHeal())
            effects = FindSheet<ConfAnimationFxSet>(UsualHit);
        if (effects) {
            AnimationFxManager::GetInstance().AddAnimationFxSet(
                m_target, *effects, 0, {.isReplayed = !IsHeal(), .cause = Common::FxCause::Hit});
        }
    }

    // Somebody attacks the player.
    void AnswerAttack() const {
        using namespace Common::ClientEvent;
        const CharacterEntity* const source = FindCharacter(m_source);
        if (!source || (!source->IsPlayer() && !source->IsPet()))
            return;
        ClientEventManager::RaiseInLua(CE_User_HpChange, {FightDisplay::Get().IsOnShowFullScreen()});
        // The scripts may have removed him.
        const CharacterEntity* const attacker = FindCharacter(m_source);
        // A pet's attack raises the event above but is not added for fighting back.
        if (attacker && attacker->IsPlayer() && UserTargetMgr::GetInstance().enable_fight_back())
            UserTargetMgr::GetInstance().AddFightBackPlayer(*attacker);
    }

    std::int32_t m_source, m_target;
    int m_type;
    std::int64_t m_hurt, m_hitPoints;
    bool m_knowsHitPoints;
    std::int32_t m_skill = 0;
};

// Serves new and changed buffs alike, as two types in the table lead here. The holder is the first
// number, whereas BuffRemove takes the holder from the actor.
class BuffAdd final : public Action {
public:
    explicit BuffAdd(const Parameters& p) : m_target(p.Int(0)) {
        m_notice.buffID = p.Int(1);
        m_notice.buffConfID = p.Int(2);
        m_notice.actorID = p.Actor();
        m_notice.remainTime = p.Int(3);
        m_notice.allTime = p.Int(4);
        m_notice.count = p.Int(5);
        // Any number but 1 means inactive, a missing one included.
        m_notice.isActive = p.Int(6) == 1;
        m_notice.jifeiTime = p.Int(7);
        m_notice.jifeiUpTime = p.Int(8);
        m_notice.jifeiHeight = p.Units(9);
        m_notice.jifeiHeight2 = p.Units(10);
    }

    void Play() override {
        if (const CharacterEntity* const target = FindCharacter(m_target))
            target->buffModule().AddBuff(m_notice);
    }

private:
    std::int32_t m_target;
    BuffModule::Notice m_notice;
};

class BuffRemove final : public Action {
public:
    explicit BuffRemove(const Parameters& p) : m_entity(p.Actor()), m_buff(p.Int(0)) {}

    void Play() override {
        if (const CharacterEntity* const entity = FindCharacter(m_entity))
            entity->buffModule().RemoveBuff(m_buff);
    }

private:
    std::int32_t m_entity, m_buff;
};

// Rushes somewhere, at its own height.
class Charge final : public Action {
public:
    // A position takes three numbers, so the time follows at place 3, where 1500 becomes 1.5
    // seconds.
    explicit Charge(const Parameters& p) : m_entity(p.Actor()), m_position(p.Position(0)), m_time(p.Seconds(3)) {}

    void Play() override {
        if (CharacterEntity* const entity = FindCharacter(m_entity))
            entity->ForceMove2Position({m_position.x, entity->position().y, m_position.z}, std::max(m_time, 0.0f));
    }

private:
    std::int32_t m_entity;
    Vector3 m_position;
    float m_time;
};

// Unlike Charge, takes the reported height as well, and without a time puts the entity there at
// once.
class Blink final : public Action {
public:
    explicit Blink(const Parameters& p) : m_entity(p.Actor()), m_position(p.Position(0)), m_time(p.Seconds(3)) {}

    void Play() override {
        CharacterEntity* const entity = FindCharacter(m_entity);
        if (entity && m_time != 0)
            entity->ForceMove2Position(m_position, m_time);
        else if (entity)
            PutAt(*entity, m_position);
    }

private:
    std::int32_t m_entity;
    Vector3 m_position;
    float m_time;
};

// Pushed or drawn; without a time at once, before anything else of the report is played.
class ChangePosition final : public Action {
public:
    // The moved entity is the first number, not the actor, so the position starts at 1 and the
    // time stands at 4. All members are set before the body runs, which lets it call Move.
    explicit ChangePosition(const Parameters& p)
        : m_entity(p.Int(0)), m_position(p.Position(1)), m_time(p.Seconds(4)), m_ease(p.Int(5)), m_move(p.Int(6)) {
        if (m_time == 0)
            Move();
    }

    void Play() override {
        // The opposite of the constructor's test, so that the move is made once.
        if (m_time != 0)
            Move();
    }

private:
    void Move() const {
        CharacterEntity* const entity = FindCharacter(m_entity);
        if (!entity)
            return;
        Vector3 target = m_position;
        // Only the player is kept to passable places, except when he flies there over some time.
        // If none is near, the reported place stays.
        if (entity->IsUser() && (m_time == 0 || !entity->isFlying()))
            target = NavMeshManager::GetNearbyPassablePosition(target, entity->pathLayer()).value_or(target);
        // The ground's height is used only for a player who is not flying and moves over some
        // time. It is computed after the correction above, as it belongs to the corrected place.
        // Otherwise the entity keeps its own height.
        const bool isOnGround = entity->IsUser() && !entity->isFlying() && m_time != 0;
        target.y = isOnGround ? Utils::ComputePosHeight(target) : entity->position().y;
        if (m_time == 0)
            PutAt(*entity, target);
        else
            entity->ForceMove2Position(target, m_time, m_move, m_ease);
    }

    std::int32_t m_entity;
    Vector3 m_position;
    float m_time;
    int m_ease, m_move;
};

// The server's hit points are known at once, and shown when the step is played.
class HitPoints : public Action {
public:
    HitPoints(std::int32_t entity, std::int64_t hitPoints) : m_entity(entity), m_hitPoints(hitPoints) {
        if (const CharacterEntity* const known = FindCharacter(entity))
            known->propertyModule().SetCurActualHp(hitPoints);
    }

    // Show changes the displayed values, then RevertCurActualHp follows up on what the constructor
    // recorded. Being final, it keeps derived steps from leaving out that second part.
    void Play() final {
        const CharacterEntity* const entity = FindCharacter(m_entity);
        if (!entity)
            return;
        Show(entity->propertyModule());
        // Looked up again, since the entity may have gone while Show ran.
        if (const CharacterEntity* const left = FindCharacter(m_entity))
            left->propertyModule().RevertCurActualHp();
    }

protected:
    virtual void Show(PropertyModule& values) = 0;

    std::int32_t m_entity;
    std::int64_t m_hitPoints;
};

class Medicine final : public HitPoints {
public:
    explicit Medicine(const Parameters& p) : HitPoints(p.Actor(), p.Long(2)), m_heal(p.Long(1)) {}

private:
    void Show(PropertyModule& values) override {
        if (m_heal == 0)
            return;
        // The sign chooses the direction: 40 heals, -40 takes 40 away and appears as normal
        // damage. Negating cannot overflow, because Long never returns the least 64-bit value.
        if (m_heal > 0)
            values.AddHp(m_heal);
        else
            values.ReduceHp(-m_heal);
        FightDisplay::Get().ShowHeadInfo(
            {m_entity, m_entity, m_heal > 0 ? EFightDamage_Heal : EFightDamage_Normal, m_heal});
    }

    std::int64_t m_heal;
};

class Restore final : public HitPoints {
public:
    explicit Restore(const Parameters& p) : HitPoints(p.Actor(), p.Long(1)) {}

private:
    void Show(PropertyModule& values) override {
        // A rise is capped at the maximum and a fall stops at 0. With 500 of 800 now, a report of
        // 900 sets 800 and one of -5 sets 0.
        const bool isMore = m_hitPoints > values.GetCurrentHp();
        values.SetCurHp(isMore ? std::min(m_hitPoints, values.maxHp()) : std::max<std::int64_t>(m_hitPoints, 0));
    }
};

class HitPointChange final : public HitPoints {
public:
    // The maximum changes as soon as the report comes, while the current value waits for Play.
    explicit HitPointChange(const Parameters& p) : HitPoints(p.Actor(), p.Long(0)) {
        if (const CharacterEntity* const entity = FindCharacter(m_entity))
            entity->propertyModule().SetMaxHp(p.Long(1));
    }

private:
    void Show(PropertyModule& values) override { values.SetCurHp(m_hitPoints); }
};

class Talk final : public Action {
public:
    explicit Talk(const Parameters& p) : m_speaker(p.Int(0)), m_bubble(p.Int(1)) {}

    void Play() override {
        if (m_speaker > 0 && m_bubble > 0)
            CallLuaMethodManager::ShowTalkAlone(m_speaker, m_bubble);
    }

private:
    std::int32_t m_speaker, m_bubble;
};

// A constructor has no address, so this gives the table a plain function for each step.
template <class T>
std::unique_ptr<Action> Make(const Parameters& parameters) {
    return std::make_unique<T>(parameters);
}

struct Kind {
    EFightActionType type;
    std::unique_ptr<Action> (*make)(const Parameters&);
    // With fewer numbers it says nothing.
    int leastParameters = 0;
};
// Types not listed yield no step. The least counts guard the steps that record hit points on
// construction: an HpRestore entry with one number would otherwise record 0.
constexpr Kind Kinds[] = {
    {EFightAction_CastSkillBegin, &Make<CastStart>},
    {EFightAction_CastSkillEnd, &Make<CastEnd>},
    {EFightAction_Damage, &Make<Damage>},
    {EFightAction_Charge, &Make<Charge>},
    {EFightAction_BuffAdd, &Make<BuffAdd>},
    {EFightAction_BuffRemove, &Make<BuffRemove>},
    {EFightAction_ChangePosition, &Make<ChangePosition>},
    {EFightAction_Blink, &Make<Blink>},
    {EFightAction_AbortSkill, &Make<Abort>},
    {EFightAction_TakeMedicine, &Make<Medicine>, 3},
    {EFightAction_HpRestore, &Make<Restore>, 2},
    {EFightAction_HpChange, &Make<HitPointChange>, 2},
    {EFightAction_BuffChange, &Make<BuffAdd>},
    {EFightAction_Show, &Make<Talk>},
};

}

// Parameters only refers to the entry, but the steps copy their numbers while being constructed,
// so the entry need not outlive this call.
std::unique_ptr<Action> MakeAction(const PBFightAction& entry) {
    const auto kind = std::ranges::find_if(Kinds, [&](const Kind& k) { return k.type == entry.action_type(); });
    if (kind == std::end(Kinds) || entry.action_param_size() < kind->leastParameters)
        return nullptr;
    return kind->make(Parameters(entry));
}

}
