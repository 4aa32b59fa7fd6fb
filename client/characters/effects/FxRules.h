#pragma once

#include "client/characters/base/FxTypes.h"

// What holds for the effects of each category.
namespace Ombrin::Common::FxRules {

enum Rule : std::uint32_t {
    // It takes one of the places for others' effects, or for others' skills.
    CountsAsOther = 1 << 0,
    CountsAsSkill = 1 << 1,
    // It is fake when there is no such place left.
    NeedsOtherPlace = 1 << 2,
    NeedsSkillPlace = 1 << 3,
    NeverFake = 1 << 4,
    // A fake one would be of no use to anybody.
    NoneWhenFake = 1 << 5,
    // It shows as much in a crowd.
    NeverLowered = 1 << 6,
    // It stays when all effects are switched off; and the other switches that it hears.
    AlwaysShown = 1 << 7,
    OfPlayers = 1 << 8,
    OfWings = 1 << 9,
    OfMounts = 1 << 10,
    OfOwnFacade = 1 << 11,
    OfOtherFacades = 1 << 12,
};

inline constexpr std::uint32_t Of[] = {
    0,                                                                          // Unknown
    NeverLowered,                                                               // User
    CountsAsOther | NeedsOtherPlace | OfPlayers,                                // Player
    0,                                                                          // UserPet
    CountsAsOther | NeedsOtherPlace | OfPlayers,                                // PlayerPet
    CountsAsOther | NeedsOtherPlace,                                            // Monster
    NeverFake | NeverLowered | AlwaysShown,                                     // UI
    AlwaysShown,                                                                // Static
    0,                                                                          // Scene
    NeverLowered,                                                               // UserSkill
    CountsAsSkill | NeedsSkillPlace | NoneWhenFake | OfPlayers,                 // PlayerSkill
    0,                                                                          // UserPetSkill
    CountsAsOther | CountsAsSkill | NeedsSkillPlace | NoneWhenFake | OfPlayers, // PlayerPetSkill
    NoneWhenFake,                                                               // MonsterSkill
    NeverFake,                                                                  // TeleportFx
    NeverLowered,                                                               // UserHit
    OfMounts,                                                                   // UserMount
    CountsAsOther | OfPlayers | OfMounts,                                       // PlayerMount
    OfWings,                                                                    // UserChibang
    CountsAsOther | OfPlayers | OfWings,                                        // PlayerChibang
    OfOwnFacade,                                                                // UserFacade
    CountsAsOther | OfPlayers | OfOtherFacades,                                 // PlayerFacade
    0,                                                                          // Cinema
    0,                                                                          // Count
    NeverFake | AlwaysShown,                                                    // Preload
};

inline bool Has(EFxType type, std::uint32_t rule) {
    return (Of[static_cast<std::size_t>(type)] & rule) != 0;
}

}
