#pragma once

#include "client/characters/actors/ActorManager.h"

namespace Ombrin {

namespace Common::Config {
class CfgCreatureArtSheet;
class CfgCreatureSheet;
}

// The bodies of creatures, also where no entity stands behind them: in panels, in the mini-game, or for a player who
// takes a creature's form.
namespace CreatureBody {

const Common::Config::CfgCreatureArtSheet* ArtOf(const Common::Config::CfgCreatureSheet* sheet);

// The record itself; while its packages are still on their way, one of its kind that is always there. What is missing is
// added.
const Common::Config::CfgCreatureSheet* Present(const Common::Config::CfgCreatureSheet* sheet,
                                                std::vector<std::string>& missing);

// What its model is made of. `initialAnimation` is loaded with it.
std::shared_ptr<Common::SimpleCharacterResInfo> ModelOf(const Common::Config::CfgCreatureArtSheet& art,
                                                        const std::string& initialAnimation = {});

struct Wish {
    bool isFake = false;
    Common::EActorPriorityType priority = Common::EActorPriorityType::EActorPriority_Character;
    std::string initialAnimation;
    bool useBatch = false;
};
// None without a record of how it looks.
engine::Ref<Common::CharacterInstance> Create(const Common::Config::CfgCreatureSheet* sheet, const Wish& wish);

void Colour(Common::CharacterInstance& body, const Common::Config::CfgCreatureArtSheet& art);

}

}
