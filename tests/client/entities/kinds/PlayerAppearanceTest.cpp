#include "client/characters/actors/CharacterInstance.h"
#include "client/entities/kinds/UserEntity.h"
#include "schema/config/fashion.pb.h"
#include "schema/config/model.pb.h"
#include "schema/config/player_template.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Ref;

class PlayerAppearanceTest : public testing::Test {
protected:
    PlayerAppearanceTest() {
        m_world.SetConfig<CfgPlayerTempleteConfig>(
            "role_templete_cfg",
            R"(player_info { style: 1 default_weapon_occ: 1 gender_info { weapon_occu: 1 bone: "hero" animator: "hero" }
               ani_info { name: "stand" } })");
        m_world.AddSheet<CfgFashionSheet>(
            R"(id: 10 base_info { fashion_pos: 1 } client_info { model_info { occupation: 1 model_id: 100 } })");
        m_world.AddSheet<CfgModelSheet>(R"(id: 100 mesh: "robe" mesh_mid: "robe")");
    }

    EntityWorld m_world;
};

TEST_F(PlayerAppearanceTest, APlayerStandsThereInHisClothesAndTakesACreaturesFormForAWhile) {
    UserEntity* const user = m_world.Announce<UserEntity>(
        EntityWorld::User, EEntityType::User,
        "role_main_data { role_id: 7 occup_type: 1 } fashion_view { show_data { id: 10 } } pos { x: 3 }");
    const Ref<Common::ActorInstance> own = user->entityDisplay().ActorInstance();
    ASSERT_TRUE(own);
    m_world.Pass(1);
    EXPECT_TRUE(own->actorObj());
    EXPECT_EQ(own->m_EntityID, EntityWorld::User);
    EXPECT_FLOAT_EQ(own->GetTransform().Position().x, 3);

    user->Transform2Npc(EntityWorld::Wolf, 0);
    user->Transform2Npc(EntityWorld::Wolf, 0);
    EXPECT_TRUE(user->IsTransform());
    EXPECT_FALSE(user->entityDisplay().ActorInstance() == own);
    EXPECT_FALSE(own->GetObject().IsActive());

    user->RevertTransform();
    EXPECT_FALSE(user->IsTransform());
    EXPECT_TRUE(user->entityDisplay().ActorInstance() == own);
    EXPECT_TRUE(own->GetObject().IsActive());
}

TEST_F(PlayerAppearanceTest, WithoutClothesThereIsNobodyToSee) {
    EXPECT_FALSE(m_world.AnnounceUser()->entityDisplay().isReady());
}

TEST_F(PlayerAppearanceTest, ACopyForATalkHasAnIdOfItsOwn) {
    const UserEntity* const user = m_world.AnnounceUser();
    const BaseEntity* const copy = user->CloneDialogEntity();
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->entityID(), EntityWorld::User - 50'000'000);
    EXPECT_EQ(copy->entityType(), EEntityType::Dialog_Player);
}

}
