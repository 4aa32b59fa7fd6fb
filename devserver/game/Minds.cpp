/*
 * Decides what beings without a client do, one slice of time per call. Think sends a being to
 * ThinkAsVisitor or ThinkAsCreature; both keep their plans in the being itself, in foe and errand,
 * and share Attack, which either walks or casts. CareForCompany works beside this: it puts new
 * visitors into the line, and sends them off by changing errand.leaves, which takes effect when
 * ThinkAsVisitor next finds them at their goal.
 */
#include "devserver/game/Minds.h"

#include "devserver/game/Fights.h"
#include "devserver/game/Growth.h"
#include "devserver/game/Outfits.h"
#include "devserver/game/Walking.h"
#include "schema/protocol/common.pb.h"

using namespace PBProto;

namespace {

constexpr float WholeTurn = 6.2831853f;
constexpr std::int32_t VisitorsSkill = 100, VisitorsMount = 1;
constexpr float RidingPace = 9;

// Comes near enough, and strikes whenever it can.
void Attack(Line& line, Being& being, const Being& foe, std::int32_t skillId, float pace, double seconds) {
    const Rulebook::Skill* const skill = line.book().FindSkill(skillId, 0);
    if (!skill)
        return;
    // A little nearer than it has to, for a foe that steps back.
    constexpr float Margin = 0.35f;
    const float reach = Fights::Reach(being, *skill, foe);
    if (Distance(being.Place(), foe.Place()) > reach) {
        // Several come from several sides.
        constexpr float Apart = 0.6f;
        // Id % 3 - 1 is -1, 0 or 1, so ids 6, 7 and 8 aim 0.6 radians to one side, straight, and
        // 0.6 to the other. With a reach of 3 the goal lies 2.65 from the foe.
        const float side = Apart * static_cast<float>(being.Id() % 3 - 1);
        Walking::Walk(line, being,
                      MovedBy(foe.Place(), AngleTo(foe.Place(), being.Place()) + side, std::max(reach - Margin, 0.0f)),
                      pace, seconds);
        return;
    }
    Walking::Stand(line, being);
    Fights::Cast(line, being, *skill, foe.Id());
}

// Whoever has a noticedFrom still ahead is passed over. The pointers hold only until their beings
// are removed, so callers keep the id.
std::vector<const Being*> FoesAround(Line& line, const Being& being, float distance) {
    std::vector<const Being*> foes;
    for (const Being* const other : line.Around(being.Place(), distance)) {
        if (other->CanBeFought() && other->noticedFrom <= line.Now() && Fights::IsEnemy(being, *other))
            foes.push_back(other);
    }
    return foes;
}

const Being* Nearest(const Being& being, const std::vector<const Being*>& foes) {
    const auto nearest = std::min_element(foes.begin(), foes.end(), [&being](const Being* a, const Being* b) {
        return Distance(being.Place(), a->Place()) < Distance(being.Place(), b->Place());
    });
    return nearest == foes.end() ? nullptr : *nearest;
}

bool IsLord(Line& line, const Being& beast) {
    const Rulebook::CreatureKind* const kind = line.book().FindCreature(static_cast<int>(beast.record.sheet_id()));
    return kind && kind->monster_type() > 1;
}

// Walk returns true on arrival; then the next goal and a rest are drawn together. Arriving at 100
// with a rest of 4, the being stands until 104 and then sets out. The goal is measured from home
// and not from where it stands, so it doesn't drift away.
void Stroll(Line& line, Being& being, float radius, float pace, double seconds) {
    constexpr float ShortestRest = 2, LongestRest = 6;
    Being::Errand& errand = being.errand;
    if (line.Now() < errand.rest || radius <= 0)
        return;
    if (!Walking::Walk(line, being, errand.goal, pace, seconds))
        return;
    errand.goal = MovedBy(errand.home, line.Between(0, WholeTurn), line.Between(0, radius));
    errand.rest = line.Now() + line.Between(ShortestRest, LongestRest);
}

void ThinkAsCreature(Line& line, Being& beast, const Rulebook::CreatureKind& kind, double seconds) {
    // A forward_speed of 4000 is a pace of 4, and 1.4 when strolling.
    const float pace = static_cast<float>(kind.forward_speed()) / 1000, calmly = pace * 0.35f;
    Being::Errand& errand = beast.errand;
    // On its way home it looks for no foe and strikes none until Walk reports that it is there.
    if (errand.isGoingHome) {
        errand.isGoingHome = !Walking::Walk(line, beast, errand.home, pace, seconds);
        return;
    }
    // Other kinds don't look for a foe themselves; they hunt once foe has been set elsewhere.
    const bool isWild = kind.attack_type() == ECreatureAttack_Initiative;
    if (const Being* const near =
            beast.foe == 0 && isWild ? Nearest(beast, FoesAround(line, beast, kind.warn_radius())) : nullptr)
        beast.foe = near->Id();
    if (beast.foe == 0) {
        Stroll(line, beast, kind.patrol_radius(), calmly, seconds);
        return;
    }
    const Being* const foe = line.Find(beast.foe);
    // The chase is measured from home and not from the foe, so a foe close by doesn't keep it from
    // turning back.
    const bool givesUp = !foe || !foe->CanBeFought() || !Fights::IsEnemy(beast, *foe) ||
                         Distance(beast.Place(), errand.home) > kind.chase_radius();
    if (givesUp) {
        beast.foe = 0;
        errand.isGoingHome = true;
        errand.goal = errand.home;
    } else if (!kind.creature_skill().empty()) {
        Attack(line, beast, *foe, kind.creature_skill(0).skill_id(), pace, seconds);
    }
}

bool IsVisitor(const Being& being) {
    return being.Kind() == BeingKind::Player && !being.guest;
}

// Where no other visitor is or goes, if there is such a place, and beside who stands there.
PBPosition AnyWay(Line& line, const Being& visitor) {
    constexpr float Apart = 1.5f;
    const auto& all = line.scene().way();
    std::vector<PBPosition> ways(all.begin(), all.end());
    line.ForEach([&](const Being& other) {
        if (other.Id() != visitor.Id() && IsVisitor(other))
            std::erase_if(ways, [&](const PBPosition& way) { return Distance(way, other.errand.goal) < Apart; });
    });
    if (ways.empty())
        ways.assign(all.begin(), all.end());
    // With 4 places a draw of 2.7 takes index 2, and a draw of 4 is cut down to 3. The scene must
    // have at least one place, or size() - 1 wraps around; CareForCompany sees to that before it
    // invites.
    const auto any = static_cast<std::size_t>(line.Between(0, static_cast<float>(ways.size())));
    return line.FreePlace(ways[std::min(ways.size() - 1, any)], visitor.Id());
}

// The order counts: a foe comes before rest and travel, and a visitor is removed only at his goal,
// so he doesn't vanish in a fight or halfway.
void ThinkAsVisitor(Line& line, Being& visitor, double seconds) {
    constexpr float LooksAround = 12, FarWay = 14, Close = 2, Near = 0.5f;
    constexpr float ShortestRest = 1, LongestRest = 7, OftenFights = 40;
    Being::Errand& errand = visitor.errand;
    if (const Being* const foe = visitor.foe != 0 ? line.Find(visitor.foe) : nullptr; foe && foe->CanBeFought()) {
        Outfits::Ride(line, visitor, 0);
        Attack(line, visitor, *foe, VisitorsSkill, Growth::PlayersPace, seconds);
        return;
    }
    visitor.foe = 0;
    if (line.Now() < errand.rest || visitor.driver != 0)
        return;
    const float distance = Distance(visitor.Place(), errand.goal);
    // Between FarWay and Near the mount stays as it is: with 20 to go he mounts and rides to the
    // end, with 10 to go he walks.
    if (distance > FarWay)
        Outfits::Ride(line, visitor, VisitorsMount);
    if (distance > Near) {
        // Somebody may have come to stand there meanwhile.
        if (distance < Close)
            errand.goal = line.FreePlace(errand.goal, visitor.Id());
        Walking::Walk(line, visitor, errand.goal, visitor.record.mount_id() != 0 ? RidingPace : Growth::PlayersPace,
                      seconds);
        return;
    }
    Walking::Stand(line, visitor);
    Outfits::Ride(line, visitor, 0);
    if (line.Now() > errand.leaves) {
        // This ends the life of visitor, so nothing may touch it or errand afterwards.
        line.Remove(visitor.Id());
        return;
    }
    errand.rest = line.Now() + line.Between(ShortestRest, LongestRest);
    errand.goal = AnyWay(line, visitor);
    if (!line.Happens(OftenFights))
        return;
    // A lonely creature is left to the player, and so are lords.
    std::vector<const Being*> prey = FoesAround(line, visitor, LooksAround);
    std::erase_if(prey, [&line](const Being* beast) { return IsLord(line, *beast); });
    if (prey.size() > 1)
        visitor.foe = Nearest(visitor, prey)->Id();
}

void Invite(Line& line, const PBEntityData& record) {
    constexpr float ShortestStay = 60, LongestStay = 180;
    Being visitor;
    visitor.record = record;
    visitor.record.set_entity_type(static_cast<std::uint32_t>(BeingKind::Player));
    visitor.level = std::max(1, record.role_main_data().role_lv());
    visitor.Place() = AnyWay(line, visitor);
    visitor.errand.goal = AnyWay(line, visitor);
    visitor.errand.leaves = line.Now() + line.Between(ShortestStay, LongestStay);
    Fights::MakeWhole(visitor, Growth::LifeOfPlayer(visitor.level));
    line.Add(std::move(visitor));
}

}

// A visitor may be removed in here, so the caller must not use being afterwards.
void Minds::Think(Line& line, Being& being, double seconds) {
    if (!being.CanBeFought() || being.guest || Fights::IsHeld(line, being))
        return;
    if (IsVisitor(being))
        ThinkAsVisitor(line, being, seconds);
    else if (const Rulebook::CreatureKind* const kind =
                 line.book().FindCreature(static_cast<int>(being.record.sheet_id())))
        ThinkAsCreature(line, being, *kind, seconds);
}

void Minds::CareForCompany(Line& line) {
    constexpr float SoonestVisit = 8, LatestVisit = 30;
    if (line.PlayerCount() > 1) {
        // A leaves of 0 lies in the past, so they go when they next reach their goal.
        line.ForEach([&](Being& being) {
            if (IsVisitor(being))
                being.errand.leaves = 0;
        });
        return;
    }
    if (line.scene().way().empty() || line.Now() < line.nextVisit)
        return;
    line.nextVisit = line.Now() + line.Between(SoonestVisit, LatestVisit);
    // The first in the world's list who isn't here yet comes, one per call.
    for (const PBEntityData& visitor : line.world().visitor()) {
        if (!line.Find(visitor.entity_id())) {
            Invite(line, visitor);
            return;
        }
    }
}
