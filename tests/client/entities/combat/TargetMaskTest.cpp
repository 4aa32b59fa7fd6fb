/*
 * Builds a small crowd of entities and runs the same list of ids through the filters of
 * TargetMasks. Each mask has one bit for each value, so 1 << n lets through those whose value is
 * n. The relation comes from a Lua function, while the creature type and whether something can be
 * attacked come from the config sheets.
 */
#include "client/entities/combat/TargetMasks.h"
#include "client/entities/kinds/NPCEntity.h"
#include "schema/config/creature.pb.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

using namespace TargetMasks;

class TargetMaskTest : public FightWorld {};

TEST_F(TargetMaskTest, TargetsPassByTheirBits) {
    // No entity is announced under 99, so every filter has to drop an id that leads nowhere.
    constexpr std::int32_t Bear = 1, Friend = 2, Pet = 3, OwnPet = 4, Shielded = 5, Corpse = 6, Nobody = 99;
    using Common::Config::CfgCreatureSheet;
    world.AddSheet<CfgCreatureSheet>("id: 5 creature_type: 4");
    world.AddSheet<CfgCreatureSheet>("id: 6 creature_type: 1 can_attack: false client_info { art_id: 20 }");
    // Ids 1 and 5 get relation 2 and the others get 0.
    world.lua().Run("function CallMethodFromCS.GetUserRelationType(id) return (id == 1 or id == 5) and 2 or 0 end");
    world.AnnounceUser();
    world.Announce(Bear, EEntityType::NPC, "sheet_id: 5");
    world.Announce(Friend, EEntityType::Player, "role_main_data { role_id: 9 }");
    world.Announce(Pet, EEntityType::Pet, "pet_main_data { owner_role_id: 9 }");
    world.Announce(OwnPet, EEntityType::Pet, "pet_main_data { owner_role_id: 7 }");
    world.Announce(Shielded, EEntityType::NPC, "sheet_id: 6");
    world.Announce<NPCEntity>(Corpse, EEntityType::NPC, "sheet_id: 6")
        ->SetEntityState(EEntityStateType::EEntityState_Death);

    const Ids all{Bear, Friend, Pet, OwnPet, Shielded, Corpse, Nobody};
    // Shielded has relation 2 as well, but its sheet says can_attack: false, which leaves Bear
    // alone.
    EXPECT_EQ(GetEntityByRelationMask(1 << 2, all), (Ids{Bear}));
    EXPECT_EQ(GetEntityByRelationMask(1 << 0, all), (Ids{Friend, Pet, OwnPet, Corpse}));
    EXPECT_EQ(GetEntityByStatusMask(1 << 0, all), (Ids{Corpse}));
    EXPECT_EQ(GetEntityByEntityTypeMask(1 << 1, all), (Ids{Friend, Pet, OwnPet}));
    EXPECT_EQ(GetEntityByEntityTypeMask(1 << 3, all), (Ids{}));
    // Creature type 4 belongs to Bear. The player and the pets pass whatever the bit, while the
    // two with sheet 6 are of type 1 and fall out.
    EXPECT_EQ(GetEntityByCreatureTypeMask(1 << 4, all), (Ids{Bear, Friend, Pet, OwnPet}));
    // Without a mask the pets are the ones left out, along with the id that nobody has.
    EXPECT_EQ(GetEntityByEntityType(all), (Ids{Bear, Friend, Shielded, Corpse}));
}

}
