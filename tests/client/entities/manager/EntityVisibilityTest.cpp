/*
 * Moves entities about in an EntityWorld and checks which of them turn fake, that is, are not
 * shown. The fixture sets the distances, announces the player and raises the scene change before a
 * test begins. Entities are then placed by OnlySetPosition, m_world.Pass lets time run, and
 * isUseFake gives the outcome. The last two tests look at what can be gathered and at the limit on
 * players.
 */
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "schema/config/client_setting.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using testing::ElementsAre;

// Shown up to 10 units, fake from 15 on.
class EntityVisibilityTest : public testing::Test {
protected:
    EntityVisibilityTest() {
        m_world.SetConfig<Common::Config::CfgClientSettingConfig>("client_setting",
                                                                  "opt_setting { show_dis: 10 delta_dis: 5 }");
        m_world.AnnounceUser();
        using namespace Common::ClientEvent;
        ClientEventManager::Raise(CE_Change_Scene);
    }
    // The answer depends on the calls before it, since between the two distances an entity keeps
    // the state it had.
    bool IsFakeAt(BaseEntity& entity, float distance) {
        entity.OnlySetPosition({distance, 0, 0});
        m_world.Pass(0.5);
        return entity.isUseFake();
    }
    PlayerEntity* AddPlayer(std::int32_t id) { return m_world.Announce<PlayerEntity>(id, EEntityType::Player); }
    std::vector<std::int32_t> Shown() {
        std::vector<std::int32_t> ids;
        m_world.entities().ForEach<PlayerEntity>([&](const PlayerEntity& player) {
            if (player.IsPlayer() && !player.isUseFake())
                ids.push_back(player.entityID());
        });
        return ids;
    }

    EntityWorld m_world;
};

TEST_F(EntityVisibilityTest, BetweenTheDistancesOneStaysAsOneIs) {
    NPCEntity* const wolf = m_world.AnnounceWolf(5, "pos { x: 12 }");
    EXPECT_TRUE(wolf->isUseFake()) << "too far to be shown at first";
    // At 12 the wolf stays fake, 10 makes it real, 14 keeps it real and 15, which is 10 + 5, makes
    // it fake again.
    EXPECT_TRUE(IsFakeAt(*wolf, 12));
    EXPECT_FALSE(IsFakeAt(*wolf, 10));
    EXPECT_FALSE(IsFakeAt(*wolf, 14));
    EXPECT_TRUE(IsFakeAt(*wolf, 15));
    UserTargetMgr::GetInstance().SetTargetForUserEntity(5);
    EXPECT_FALSE(IsFakeAt(*wolf, 50)) << "the player aims at it";
}

TEST_F(EntityVisibilityTest, WhomThePlayerAimsAtStaysWhenItsOwnerGoes) {
    const NPCEntity* const wolf = m_world.AnnounceWolf(5, "owner_id: 11");
    PlayerEntity* const owner = AddPlayer(11);
    m_world.Pass(0.5);
    UserTargetMgr::GetInstance().SetTargetForUserEntity(5);
    owner->OnlySetPosition({50, 0, 0});
    m_world.Pass(0.05);
    EXPECT_TRUE(owner->isUseFake());
    EXPECT_FALSE(wolf->isUseFake());
}

TEST_F(EntityVisibilityTest, WhatCanBeGatheredIsFoundAsSoonAsThePlayerIsThere) {
    constexpr float Radius = 2, Inner = 0;
    BaseEntity* const peony = m_world.AnnounceWolf(5, "pos { x: 9 }");
    peony->SetEntityLogicType(EEntityLogicType::EEntityLogic_GatherNpc);
    m_world.Pass(0.5);
    EXPECT_THAT(m_world.entities().UpdateUserEntityGatherNearby(Radius, Inner), testing::IsEmpty());
    // The peony at 9 comes within the radius of 2 once the player stands at 8. No time passes
    // before the next search, so it must use his new place.
    m_world.entities().userEntity()->ForceSetPostion({8, 0, 0});
    EXPECT_THAT(m_world.entities().UpdateUserEntityGatherNearby(Radius, Inner), ElementsAre(5));
}

TEST_F(EntityVisibilityTest, OnlySoManyPlayersAreShownAndEnemiesFirst) {
    EntityManager& entities = m_world.entities();
    entities.SetMaxPlayerCount(3);
    for (const std::int32_t id : {11, 12, 13, 14, 15})
        AddPlayer(id)->SetEntityLogicType(id == 15 ? EEntityLogicType::EEntityLogic_Enemy
                                                   : EEntityLogicType::EEntityLogic_Player);
    // The enemy 15 came when all three places were taken, and drives nobody out.
    EXPECT_THAT(Shown(), ElementsAre(11, 12, 13));
    // The limit takes effect at once in both directions, without any time passing.
    entities.SetMaxPlayerCount(1);
    EXPECT_THAT(Shown(), ElementsAre(13));
    entities.SetMaxPlayerCount(3);
    EXPECT_THAT(Shown(), ElementsAre(11, 12, 13));
    entities.RemoveEntity(12);
    m_world.Pass(0.5);
    // The place of 12 goes to 15 and not to 14, who came earlier but is no enemy.
    EXPECT_THAT(Shown(), ElementsAre(11, 13, 15));
    entities.RemoveAllEntityNoUser();
    EXPECT_EQ(entities.shown().realPlayers, 0);
}

}
