#pragma once

#include "devserver/game/Line.h"

// How skills go, and what they do. Each stage of a skill says in its `target_action_info` whom it meets, and what
// happens to them once `delay_ms` has passed:
//
//     area_type                                      action_type
//     ""          the target                         "hurt#120"      120 % of the caster's strength
//     "there#3"   all within 3 of it                 "heal#20"       20 % of their full life
//     "around#5"  all within 5 of the caster         "state#1:3000"  for 3 seconds: a record of buff.txt
//     "self"      the caster                         "push#3:250"    3 units away, within 250 ms
//     "fly#1:18"  the target, once this record of    "leap#300"      the caster goes to the target, within 300 ms
//                 bullet.txt has flown there, 18     "roll#4:350"    or so far where it looks
//                 units a second
//
// Blows only meet enemies, and help only meets friends. A new word also gets its place in
// tools/references/ReferenceTable.h: the build refuses those that it doesn't know.
class Fights {
public:
    // What clients hear when a skill is refused.
    enum Refusal {
        Accepted = 0,
        NoSuchSkill = -5001,
        TooFar = -5002,
        NotYet = -5003,
        Fallen = -5004,
        TooWeak = -5005,
        Held = -5006
    };

    static Refusal Cast(Line& line, Being& caster, const Rulebook::Skill& skill, std::int32_t target);
    static bool IsEnemy(const Being& a, const Being& b);
    // From the caster's middle to the target's: what lies between their bodies is the skill's range.
    static float Reach(const Being& caster, const Rulebook::Skill& skill, const Being& target);
    // A state keeps it where it is.
    static bool IsHeld(const Line& line, const Being& being);

    static constexpr std::int64_t FullPower = 100;
    // Not by anybody's hand.
    static void Lose(Line& line, Being& being, std::int64_t life);
    // By this part of a full life.
    static void Heal(Line& line, Being& being, float share);
    // Who has died comes back whole.
    static void Revive(Line& line, Being& being);
    static void GiveState(Line& line, Being& being, std::int32_t sheet, double seconds, std::int32_t from);
    static void EndStates(Line& line, Being& being);
    // For players: what is missing to the next level is in the numbers that they are told.
    static void GiveExperience(Line& line, Being& player, std::int64_t experience);
    // How it fares, for all to see.
    static void TellNumbers(const Line& line, const Being& being);
    // Full life by its level, and the record says so.
    static void MakeWhole(Being& being, std::int64_t fullLife);
    // As he left his last fight, unless he fell in it.
    static void Resume(Being& player, std::int64_t life, std::int64_t power);
    // States end, and wounds heal in peace.
    static void Pass(Line& line, Being& being, double seconds);
};
