#pragma once

#include <vector>

#include "engine/navigation/NavigationMesh.h"
#include "schema/config/buff.pb.h"
#include "schema/config/creature.pb.h"
#include "schema/config/item.pb.h"
#include "schema/config/scene_portal.pb.h"
#include "schema/config/skill.pb.h"

// What the server reads of creatures, skills, states, things and portals: the same records that clients have.
struct Rulebook {
    using Skill = Ombrin::Common::Config::CfgSkillLogicSheet;
    using CreatureKind = Ombrin::Common::Config::CfgCreatureSheet;
    using CreatureLook = Ombrin::Common::Config::CfgCreatureArtSheet;
    using State = Ombrin::Common::Config::CfgBuffSheet;
    using Thing = Ombrin::Common::Config::CfgItemSheet;

    std::vector<Skill> skills{};
    std::vector<CreatureKind> creatures{};
    std::vector<CreatureLook> looks{};
    std::vector<State> states{};
    std::vector<Thing> things{};
    Ombrin::Common::Config::CfgScenePortalConfig portals{};
    // Where one can walk, by scene. Without one that is everywhere.
    std::map<std::int32_t, std::shared_ptr<const engine::NavigationMesh>> grounds{};

    // None when there is no such record.
    const Skill* FindSkill(std::int32_t skill, int stage) const;
    const CreatureKind* FindCreature(std::int32_t sheet) const;
    // From its middle to where its body ends.
    float SizeOf(const CreatureKind& kind) const;
    const State* FindState(std::int32_t sheet) const;
};
