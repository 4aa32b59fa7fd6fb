/*
 * Looks up rows of the rulebook's lists by their ids and hands out pointers to them, null where
 * nothing fits, so callers must check.
 */
#include "devserver/game/Rulebook.h"

#include "schema/codec/Records.h"

using Ombrin::FindFirst;

const Rulebook::Skill* Rulebook::FindSkill(std::int32_t skill, int stage) const {
    return FindFirst(skills,
                     [&](const Skill& each) { return each.skill_id() == skill && each.skill_stage() == stage; });
}

const Rulebook::CreatureKind* Rulebook::FindCreature(std::int32_t sheet) const {
    return FindFirst(creatures, &CreatureKind::id, sheet);
}

// A radius of 0.5 with a scale of 2 gives 1; a missing look or scale counts as 1.
float Rulebook::SizeOf(const CreatureKind& kind) const {
    const CreatureLook* const look = FindFirst(looks, &CreatureLook::id, kind.client_info().art_id());
    return kind.radius() * (look && look->scale() > 0 ? look->scale() : 1);
}

const Rulebook::State* Rulebook::FindState(std::int32_t sheet) const {
    return FindFirst(states, &State::id, sheet);
}
