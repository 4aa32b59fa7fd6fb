/*
 * Plays skills by their records, and keeps the life, power, states and experience of beings. Cast
 * checks the caster, spends his power and sets a timer for each stage; a stage goes to Meet at
 * once, or by way of Shoot when something flies first. Meet lets an Effect gather the deeds of the
 * stage in one report, after which the states are given and the fallen die. Timers keep ids and
 * look beings up again, since these may have left or fallen meanwhile. Pass does what comes with
 * time: states that end, and recovery after a fight.
 */
#include "devserver/game/Fights.h"

#include <cmath>

#include "devserver/game/Drops.h"
#include "devserver/game/Growth.h"
#include "devserver/game/Walking.h"
#include "engine/base/Text.h"
#include "schema/codec/Records.h"
#include "schema/protocol/common.pb.h"
#include "schema/protocol/message_ids.pb.h"
#include "schema/protocol/player.pb.h"

using namespace PBProto;
using Ombrin::Common::Config::CfgSkillTargetActionInfo;

namespace {

// Seconds: without a blow until a fight counts as over, until a body is cleared away, and until a
// player without a guest gets up again.
constexpr double Peace = 6, BodyLies = 4, VisitorRests = 8;

// The numbers have no names: their meaning follows from the type and their order, so each caller
// must keep the order of its type.
void Add(PBFightReport& report, EFightActionType type, std::int32_t actor,
         std::initializer_list<std::int64_t> numbers) {
    PBFightAction& action = *report.add_fight_action();
    action.set_action_type(type);
    action.set_actor_id(actor);
    action.mutable_action_param()->Add(numbers.begin(), numbers.end());
}

// An empty report isn't sent, so callers such as Pass may build one without knowing whether
// anything will happen.
void Tell(const Line& line, const PBFightReport& report) {
    if (!report.fight_action().empty())
        line.Tell(MSGID_FIGHT_REPORT_NOTIFY, report);
}

// Reports have places in hundredths.
std::int64_t Hundredths(float number) {
    // Rounded, not cut: 1.999 becomes 200.
    return std::lround(number * 100);
}

std::int64_t Milliseconds(double seconds) {
    return std::llround(seconds * 1000);
}

// "push#3:250": a name and up to two numbers.
struct Deed {
    // Points into the text it was read from, so a Deed must not outlive that text.
    std::string_view name;
    float first = 0, second = 0;

    // "push#3:250" gives the name push, 3 and 250. Numbers that are left out or can't be read are
    // 0, so "self" has a name and two zeros.
    explicit Deed(std::string_view text) {
        const std::vector<std::string_view> parts = engine::Split(text, '#');
        name = parts.front();
        if (parts.size() < 2)
            return;
        const std::vector<std::string_view> numbers = engine::Split(parts[1], ':');
        first = static_cast<float>(engine::ParseNumber(numbers.front()).value_or(0));
        second = numbers.size() < 2 ? 0 : static_cast<float>(engine::ParseNumber(numbers[1]).value_or(0));
    }
};

// Every blow and every Pass comes through here; clients hear of it only when the mode really
// changes.
void TellMode(const Line& line, Being& being, bool fights) {
    if ((being.record.modes() != 0) == fights)
        return;
    being.record.set_modes(fights ? 1 << EEntityMode_Pve : 0);
    PBMsgSceneEntityModeChangeNotify notice;
    notice.set_entity_id(being.Id());
    notice.set_modes(being.record.modes());
    line.Tell(MSGID_SCENE_ENTITY_MODE_CHANGE_NOTIFYT, notice);
}

void TellState(const Line& line, Being& being, EEntityStateType state) {
    being.record.set_state(state);
    PBMsgSceneActorStateNotify notice;
    notice.set_entity_id(being.Id());
    notice.set_state(state);
    line.Tell(MSGID_SCENE_ACTOR_STATE_NOTIFY, notice);
}

// Copies life, full life and level into the record that clients get. Whoever changes one of them
// has to call this, or TellNumbers sends old values.
void Write(Being& being) {
    being.record.clear_view_prop();
    // The level is widened because the list needs pairs of one type, and the other two hold 64
    // bits.
    for (const auto& [type, value] :
         {std::pair(EViewProp_CurHp, being.life), std::pair(EViewProp_MaxHp, being.fullLife),
          std::pair(EViewProp_CurLevel, std::int64_t(being.level))}) {
        PBViewProp& number = *being.record.add_view_prop();
        number.set_prop_type(type);
        number.set_prop_value(value);
    }
}

// Keeps life between 0 and full: 30 less 50 is 0. It neither tells anybody nor lets the being die;
// both are up to the caller.
void SetLife(Being& being, std::int64_t life) {
    being.life = std::clamp<std::int64_t>(life, 0, being.fullLife);
    Write(being);
}

// The power stays between 0 and FullPower, and its owner hears of it only if it is another than
// before: a blow at full power sends nothing.
void ChangePower(Being& being, std::int64_t change) {
    const std::int64_t power = std::clamp<std::int64_t>(being.power + change, 0, Fights::FullPower);
    if (std::exchange(being.power, power) == power)
        return;
    PBMsgAPChangedNotify notice;
    notice.set_cur_ap(power);
    Line::TellOne(being, MSGID_FIGHT_APCHANGED_NOTIFY, notice);
}

// It comes again where it belongs.
void ComeAgain(Line& line, Being being) {
    // This is a copy of the dead body, so what death and the fight left on it has to be undone
    // before it is added.
    being.record.set_state(EEntityState_Normal);
    being.record.set_create(true);
    being.record.set_modes(0);
    being.Place() = being.errand.home;
    being.foe = 0;
    being.waits.clear();
    being.errand.rest = 0;
    Fights::MakeWhole(being, being.fullLife);
    line.Add(std::move(being));
}

// There are three ways on from here. Somebody with a guest stays down until he is revived from
// elsewhere; a player without one gets up by a timer; all others leave experience and drops, are
// cleared away and come again later.
void Die(Line& line, Being& dead, std::int32_t killer) {
    Fights::EndStates(line, dead);
    dead.foe = 0;
    Walking::Stand(line, dead);
    TellState(line, dead, EEntityState_Death);
    TellMode(line, dead, false);
    const std::int32_t id = dead.Id();
    if (dead.guest)
        return;
    if (dead.Kind() == BeingKind::Player) {
        line.After(VisitorRests, [&line, id] {
            if (Being* const visitor = line.Find(id))
                Fights::Revive(line, *visitor);
        });
        return;
    }
    line.TellMoment(dead, /*isEnd=*/true);
    // A creature whose kind the rulebook lacks still comes again, after the rest of type 0, but
    // yields neither experience nor drops.
    double rests = Growth::RestOf(0);
    if (const Rulebook::CreatureKind* const kind = line.book().FindCreature(static_cast<int>(dead.record.sheet_id()))) {
        rests = Growth::RestOf(kind->monster_type());
        if (Being* const player = line.Find(killer))
            Fights::GiveExperience(line, *player, Growth::ExperienceOf(dead.level, kind->monster_type()));
        Drops::Leave(line, dead, kind->pickup_drop_id(), killer);
    }
    line.After(BodyLies, [&line, id, rests] {
        const Being* const body = line.Find(id);
        if (!body)
            return;
        // The copy has to be made before Remove, which ends what body points to. The rest counts
        // from here: with a rest of 20 the creature is back 24 seconds after its death.
        line.After(rests, [&line, being = *body] { ComeAgain(line, being); });
        line.Remove(id);
    });
}

// Reports what was really gained: at 950 of 1000, a share of 0.1 asks for 100 but reports 50.
void AddHelp(PBFightReport& report, std::int32_t from, Being& target, float share) {
    const std::int64_t before = target.life;
    SetLife(target, target.life + std::llround(static_cast<float>(target.fullLife) * share));
    Add(report, EFightAction_Damage, from, {target.Id(), EFightDamage_Heal, target.life - before, target.life});
}

// One blow, or one help, of a stage that has met somebody.
class Effect {
public:
    // The report starts with the skill itself, so it is sent even when nobody was met.
    Effect(Line& line, Being& caster, const Rulebook::Skill& skill) : m_line(line), m_caster(caster) {
        Add(m_report, EFightAction_ApplySkill, caster.Id(), {skill.id()});
    }

    // Hurt and heal are in percent, "hurt#120" being a share of 1.2. A state has its sheet and
    // milliseconds, push and roll a distance and milliseconds. A leap takes its milliseconds from
    // the second number, or from the first if the second is 0. Unknown names do nothing.
    void Do(const Deed& deed, Being& target) {
        if (deed.name == "hurt")
            Hurt(target, deed.first / 100);
        else if (deed.name == "heal")
            AddHelp(m_report, m_caster.Id(), target, deed.first / 100);
        else if (deed.name == "state")
            m_states.push_back({target.Id(), static_cast<std::int32_t>(deed.first), deed.second / 1000});
        else if (deed.name == "push")
            Push(target, deed.first, deed.second);
        else if (deed.name == "leap")
            Leap(target, deed.second != 0 ? deed.second : deed.first);
        else if (deed.name == "roll")
            Move(m_caster, m_caster.record.angle(), deed.first, deed.second);
    }

    // The blows are reported before the states and deaths that they bring. Who fell in this same
    // stage gets no state any more.
    void End() {
        Tell(m_line, m_report);
        for (const auto& [id, sheet, seconds] : m_states) {
            Being* const being = m_line.Find(id);
            if (being && being->CanBeFought())
                Fights::GiveState(m_line, *being, sheet, seconds, m_caster.Id());
        }
        const std::int32_t killer = m_caster.Id();
        for (const std::int32_t id : m_dead) {
            if (Being* const dead = m_line.Find(id))
                Die(m_line, *dead, killer);
        }
    }

private:
    void Hurt(Being& target, float share) {
        constexpr float Misses = 4, Lucky = 12;
        constexpr std::int64_t PowerOfBlow = 6, PowerOfWound = 4;
        // Reads the life at the time of the call, so it has to be called after SetLife. Unlike
        // help, a blow is reported in full, even where less life was left.
        const auto report = [&](EFightDamageType type, std::int64_t hurt) {
            Add(m_report, EFightAction_Damage, m_caster.Id(), {target.Id(), type, hurt, target.life});
        };
        // Even a miss counts as a blow: it starts the fight and puts off the recovery of both.
        target.lastBlow = m_caster.lastBlow = m_line.Now();
        TellMode(m_line, target, true);
        TellMode(m_line, m_caster, true);
        // The first to strike becomes the foe; later attackers don't replace him here.
        if (target.foe == 0) {
            target.foe = m_caster.Id();
            if (m_caster.guest)
                m_line.TellMoment(target, /*isEnd=*/false);
        }
        if (m_line.Happens(Misses)) {
            report(EFightDamage_Miss, 0);
            return;
        }
        ChangePower(m_caster, PowerOfBlow);
        ChangePower(target, PowerOfWound);
        const bool isLucky = m_line.Happens(Lucky);
        // With a strength of 100 and a share of 1.2 the blow is 102 to 138, and a lucky one 204 to
        // 276.
        const float blow =
            Growth::StrengthOf(m_caster.level) * share * m_line.Between(0.85f, 1.15f) * (isLucky ? 2 : 1);
        // However weak the blow, a hit takes at least 1.
        const std::int64_t hurt = std::max<std::int64_t>(1, std::llround(blow));
        SetLife(target, target.life - hurt);
        report(isLucky ? EFightDamage_Crit : EFightDamage_Normal, hurt);
        // Meet gives no more deeds to somebody without life, so nobody is noted twice.
        if (target.life == 0)
            m_dead.push_back(target.Id());
    }

    void Push(Being& target, float distance, float milliseconds) {
        Move(target, AngleTo(m_caster.Place(), target.Place()), distance, milliseconds);
    }

    // To an arm's length before it.
    void Leap(const Being& target, float milliseconds) {
        constexpr float ArmsLength = 0.8f;
        // Distances are between middles: towards a beast of radius 1 that is 6 away, the leap is
        // 4.2 long.
        const float way = Distance(m_caster.Place(), target.Place()) - target.radius - ArmsLength;
        Move(m_caster, AngleTo(m_caster.Place(), target.Place()), way, milliseconds);
    }

    void Move(Being& being, float angle, float distance, float milliseconds) {
        constexpr int SlowsDown = 6, OnTheGround = 0;
        // What Walk returns is the place that is kept and reported, so clients and server agree
        // even where the whole way wasn't possible.
        const PBPosition place = m_line.Walk(being.Place(), MovedBy(being.Place(), angle, distance));
        being.Place() = place;
        Add(m_report, EFightAction_ChangePosition, m_caster.Id(),
            {being.Id(), Hundredths(place.x()), Hundredths(place.y()), Hundredths(place.z()), std::lround(milliseconds),
             SlowsDown, OnTheGround});
    }

    struct Given {
        std::int32_t being, sheet;
        double seconds;
    };

    Line& m_line;
    Being& m_caster;
    PBFightReport m_report;
    std::vector<std::int32_t> m_dead;
    std::vector<Given> m_states;
};

// "self" and "around" need no target; the others meet nobody once the target has left. A name not
// listed here, "fly" among them, means the target alone. Friends and foes are not told apart yet:
// Meet does that.
std::vector<Being*> WhomItMeets(Line& line, Being& caster, const Deed& area, std::int32_t targetId) {
    if (area.name == "self")
        return {&caster};
    if (area.name == "around")
        return line.Around(caster.Place(), area.first);
    Being* const target = line.Find(targetId);
    if (!target)
        return {};
    return area.name == "there" ? line.Around(target->Place(), area.first) : std::vector<Being*>{target};
}

// Runs some time after the cast: if the caster has left or fallen by then, the stage comes to
// nothing.
void Meet(Line& line, std::int32_t casterId, const Rulebook::Skill& skill, const CfgSkillTargetActionInfo& info,
          std::int32_t targetId) {
    Being* const caster = line.Find(casterId);
    if (!caster || !caster->CanBeFought())
        return;
    Effect effect(line, *caster, skill);
    const Deed area(info.area_type());
    // A count of 0 sets no limit.
    int left = info.max_target_cnt() > 0 ? info.max_target_cnt() : std::numeric_limits<int>::max();
    for (Being* const target : WhomItMeets(line, *caster, area, targetId)) {
        if (!target->CanBeFought())
            continue;
        bool isMet = false;
        for (const auto& action : info.action_info()) {
            const Deed deed(action.action_type());
            // Help is for those who are no enemies, all else for enemies. With the area "self"
            // every deed counts as help, since nobody is his own enemy; otherwise one couldn't
            // roll or give oneself a state.
            const bool isForFriends = deed.name == "heal" || area.name == "self";
            // Life is asked again before each deed, because the one before may have killed.
            if (left > 0 && target->CanBeFought() && isForFriends != Fights::IsEnemy(*caster, *target)) {
                effect.Do(deed, *target);
                isMet = true;
            }
        }
        // Counts beings and not deeds: with a limit of 3, the third still gets all its deeds and
        // the fourth none.
        left -= isMet;
    }
    effect.End();
}

// Something flies to the target first, at so many units a second.
void Shoot(Line& line, std::int32_t casterId, const Rulebook::Skill& skill, const CfgSkillTargetActionInfo& info,
           std::int32_t targetId) {
    // The first number is the sheet of what flies, the second its speed. Without a speed above 0
    // nothing flies, and the division below relies on that.
    const Deed flight(info.area_type());
    const Being* const caster = line.Find(casterId);
    const Being* const target = line.Find(targetId);
    if (!caster || !target || flight.second <= 0)
        return;
    Being bullet;
    bullet.record.set_entity_id(line.NewId());
    bullet.record.set_entity_type(static_cast<std::uint32_t>(BeingKind::Bullet));
    bullet.record.set_sheet_id(static_cast<std::int32_t>(flight.first));
    bullet.record.set_angle(AngleTo(caster->Place(), target->Place()));
    bullet.Place() = caster->Place();
    // Fixed at the start, wherever the target goes meanwhile: 12 units at a speed of 8 take 1.5
    // seconds.
    const double seconds = Distance(caster->Place(), target->Place()) / flight.second;

    PBMsgSceneEntityPosUpdateNotify news;
    const std::int32_t id = line.Add(std::move(bullet)).Id();
    news.set_entity_id(id);
    *news.mutable_pos() = line.Find(id)->Place();
    news.set_angle(line.Find(id)->record.angle());
    news.set_speed(flight.second);
    line.Tell(MSGID_SCENE_ENTITY_UPDATE_POS_NOTIFY, news);
    // The skill and its stage are held by reference, here as in Cast, so the records have to
    // outlive the timers.
    line.After(seconds, [&line, &skill, &info, id, casterId, targetId] {
        PBMsgBulletDestroyNotify end;
        end.set_entity_id(id);
        line.Tell(MSGID_SCENE_BULLET_DESTROY_NOTIFY, end);
        line.Remove(id);
        Meet(line, casterId, skill, info, targetId);
    });
}

// The wait is kept under the id that the record names, not that of the skill: skills that name the
// same id wait for each other.
void StartWaits(Line& line, Being& caster, const Rulebook::Skill& skill) {
    const auto& started = skill.cd_info().trigger_cdinfo();
    if (started.self_cd_ms() <= 0)
        return;
    caster.waits[started.self_cd_id()] = line.Now() + started.self_cd_ms() / 1000.0;
    PBMsgSkillCDNotify notice;
    PBSkillCDInfo& wait = *notice.add_skill_cd_info();
    wait.set_cd_key(started.self_cd_id());
    wait.set_left_ms(started.self_cd_ms());
    Line::TellOne(caster, MSGID_FIGHT_SKILLCD_NOTIFY, notice);
}

}

// Beasts are enemies of all who aren't beasts, but not of each other. Among the rest, pets
// included, it is enough that one of the two is in the mode to kill. The order of the two makes no
// difference.
bool Fights::IsEnemy(const Being& a, const Being& b) {
    const auto isWild = [](const Being& being) { return being.Kind() == BeingKind::Creature; };
    const auto wantsAll = [](const Being& being) { return being.record.fight_mode() == EFightMode_Kill; };
    if (a.Id() == b.Id() || a.isAway || b.isAway)
        return false;
    return isWild(a) != isWild(b) || (!isWild(a) && (wantsAll(a) || wantsAll(b)));
}

bool Fights::IsHeld(const Line& line, const Being& being) {
    // Effects up to the seventh keep one where one is, but for the fourth.
    constexpr int Holds = 4, Last = 7, Harmless = 4;
    return std::ranges::any_of(being.states, [&](const Being::State& state) {
        const Rulebook::State* const sheet = line.book().FindState(state.sheet);
        // The parameter is an effect only in sheets of the holding type; other sheets, and unknown
        // ones, count as 0 and hold nobody.
        const int effect = sheet && sheet->buff_type() == Holds ? sheet->buff_param().buff_param1() : 0;
        return effect > 0 && effect <= Last && effect != Harmless;
    });
}

// From middle to middle, so both bodies count: radii of 1 and 2 and a range of 5 make 8, and Cast
// allows 10.
float Fights::Reach(const Being& caster, const Rulebook::Skill& skill, const Being& target) {
    return caster.radius + skill.max_range() + target.radius;
}

// All refusals come before the first change, so a refused skill costs neither power nor a wait.
Fights::Refusal Fights::Cast(Line& line, Being& caster, const Rulebook::Skill& skill, std::int32_t targetId) {
    // Clients and this server know places and times a little differently.
    constexpr float NearEnough = 2;
    constexpr double SoonEnough = 0.15;
    if (!caster.CanBeFought())
        return Fallen;
    if (IsHeld(line, caster))
        return Held;
    const Being* const target = line.Find(targetId);
    // A missing target is no reason to refuse: skills around oneself or for oneself have none.
    if (target && Distance(caster.Place(), target->Place()) > Reach(caster, skill, *target) + NearEnough)
        return TooFar;
    const auto wait = caster.waits.find(skill.cd_info().need_cdinfo().self_cd_id());
    // A wait that ends at 10.1 no longer hinders a cast at 10.0.
    if (wait != caster.waits.end() && wait->second > line.Now() + SoonEnough)
        return NotYet;
    if (caster.power < skill.costap())
        return TooWeak;
    ChangePower(caster, -skill.costap());

    const std::int32_t id = caster.Id();
    if (target && target != &caster)
        caster.record.set_angle(AngleTo(caster.Place(), target->Place()));
    PBFightReport begin;
    Add(begin, EFightAction_CastSkillBegin, id, {skill.id(), targetId});
    ::Tell(line, begin);
    // Each delay counts from the cast and not from the stage before: 300 and 800 ms come after 0.3
    // and 0.8 seconds.
    for (const CfgSkillTargetActionInfo& info : skill.target_action_info())
        line.After(info.delay_ms() / 1000.0,
                   [&line, &skill, &info, id, targetId, act = Deed(info.area_type()).name == "fly" ? &Shoot : &Meet] {
                       act(line, id, skill, info, targetId);
                   });
    // Sent even if the caster has fallen or left by then, since it needs nothing but his id.
    line.After(skill.cast_time() / 1000.0, [&line, &skill, id] {
        PBFightReport end;
        Add(end, EFightAction_CastSkillEnd, id, {skill.id()});
        ::Tell(line, end);
    });
    StartWaits(line, caster, skill);
    return Accepted;
}

// There is one state for each sheet. Given again, it keeps its id and gets a new end, even an
// earlier one: with 8 seconds left, a new gift of 5 ends it in 5.
void Fights::GiveState(Line& line, Being& being, std::int32_t sheet, double seconds, std::int32_t from) {
    auto known = std::ranges::find(being.states, sheet, &Being::State::sheet);
    const bool isNew = known == being.states.end();
    // Inserting may move the states in memory, so the iterator is taken anew from insert.
    if (isNew)
        known = being.states.insert(known, {line.NewId(), sheet, 0});
    known->end = line.Now() + seconds;
    // Asked after the state was added, so that a new hold stops the being at once.
    if (IsHeld(line, being))
        Walking::Stand(line, being);
    constexpr int Once = 1, IsActive = 1;
    PBFightReport report;
    Add(report, isNew ? EFightAction_BuffAdd : EFightAction_BuffChange, from,
        {being.Id(), known->id, sheet, Milliseconds(seconds), Milliseconds(seconds), Once, IsActive});
    ::Tell(line, report);
}

void Fights::EndStates(Line& line, Being& being) {
    PBFightReport report;
    // The ids have to be reported before the states are cleared.
    for (const Being::State& state : being.states)
        Add(report, EFightAction_BuffRemove, being.Id(), {state.id});
    being.states.clear();
    ::Tell(line, report);
}

void Fights::TellNumbers(const Line& line, const Being& being) {
    PBMsgSceneViewPropNotify notice;
    notice.set_entity_id(being.Id());
    *notice.mutable_view_prop() = being.record.view_prop();
    line.Tell(MSGID_SCENE_ENTITY_VIEW_PROPERTY_NOTIFY, notice);
    // Clients show blows a little later than they hear of them; the last one must not have the last word.
    PBFightReport report;
    Add(report, EFightAction_HpChange, being.Id(), {being.life, being.fullLife});
    ::Tell(line, report);
}

// Also gives life to the fallen, but tells nobody; the caller has to do that.
void Fights::MakeWhole(Being& being, std::int64_t fullLife) {
    being.life = being.fullLife = fullLife;
    Write(being);
}

// A life of 0 leaves the present one as it is. The full life has to be set before, since SetLife
// cuts off what is above it; the power is added to what is there.
void Fights::Resume(Being& player, std::int64_t life, std::int64_t power) {
    if (life > 0)
        SetLife(player, life);
    ChangePower(player, power);
}

// For harm without an attacker: the being itself stands as actor and as killer. It puts off
// recovery as a blow does.
void Fights::Lose(Line& line, Being& being, std::int64_t life) {
    if (!being.CanBeFought())
        return;
    being.lastBlow = line.Now();
    SetLife(being, being.life - life);
    PBFightReport report;
    Add(report, EFightAction_Damage, being.Id(), {being.Id(), EFightDamage_Normal, life, being.life});
    ::Tell(line, report);
    if (being.life == 0)
        Die(line, being, being.Id());
}

// Doesn't raise the fallen; that takes Revive.
void Fights::Heal(Line& line, Being& being, float share) {
    if (!being.CanBeFought())
        return;
    PBFightReport report;
    AddHelp(report, being.Id(), being, share);
    ::Tell(line, report);
}

void Fights::Revive(Line& line, Being& being) {
    if (being.CanBeFought())
        return;
    // Comes first because TellNumbers sends what the record holds.
    MakeWhole(being, being.fullLife);
    TellState(line, being, EEntityState_Normal);
    TellNumbers(line, being);
    PBMsgSceneReviveNotify notice;
    notice.set_entity_id(being.Id());
    line.Tell(MSGID_SCENE_REVIVE_NOTIFY, notice);
}

// Beings without a guest gain nothing, so callers needn't ask who made the kill.
void Fights::GiveExperience(Line& line, Being& player, std::int64_t experience) {
    if (!player.guest)
        return;
    player.experience += experience;
    const int before = player.level;
    // One gain may bring several levels, each paid at the price of the level that is left. If
    // levels 1 and 2 cost 100 and 200, then 350 lead from level 1 to level 3 with 50 over. At the
    // highest level experience only adds up.
    while (player.level < Growth::HighestLevel && player.experience >= Growth::ExperienceFor(player.level))
        player.experience -= Growth::ExperienceFor(player.level++);
    PBMsgPlayerNumericalDataNotify notice;
    notice.mutable_num_data()->set_cur_exp(player.experience);
    notice.mutable_num_data()->set_max_exp(Growth::ExperienceFor(player.level));
    Line::TellOne(player, MSGID_PLAYER_NUMERICAL_DATA_NOTIFY, notice);
    if (player.level == before)
        return;
    PBRoleMainData& facts = *player.record.mutable_role_main_data();
    facts.set_role_lv(player.level);
    facts.set_xiuwei_level(player.level);
    facts.set_role_power(Growth::PowerOf(player.level));
    PBMsgPlayerPowerNotify power;
    power.set_role_power(facts.role_power());
    Line::TellOne(player, MSGID_PLAYER_POWER_NOTIFY, power);
    // Who has fallen still has to get up.
    const bool hasFallen = !player.CanBeFought();
    MakeWhole(player, Growth::LifeOfPlayer(player.level));
    if (hasFallen)
        SetLife(player, 0);
    TellNumbers(line, player);
}

// Expects the seconds since the last call. States that end and life that returns go out in one
// report.
void Fights::Pass(Line& line, Being& being, double seconds) {
    PBFightReport report;
    std::erase_if(being.states, [&](const Being::State& state) {
        if (state.end > line.Now())
            return false;
        Add(report, EFightAction_BuffRemove, being.Id(), {state.id});
        return true;
    });
    if (being.CanBeFought() && line.Now() - being.lastBlow > Peace) {
        TellMode(line, being, false);
        constexpr double WholeIn = 12;
        constexpr std::int64_t Unused = 0;
        // Time adds up until a second is full, and what is over is kept: calls 0.4 apart make 1.2
        // at the third, which heals once and leaves 0.2. At full life the count starts anew.
        being.healing = being.life < being.fullLife ? being.healing + seconds : 0;
        if (being.healing >= 1) {
            being.healing -= 1;
            // One step is a twelfth of the full life, 100 of 1200, and one call makes at most one
            // step.
            SetLife(being, being.life + std::llround(static_cast<double>(being.fullLife) / WholeIn));
            Add(report, EFightAction_HpRestore, being.Id(), {Unused, being.life});
        }
    }
    ::Tell(line, report);
}
