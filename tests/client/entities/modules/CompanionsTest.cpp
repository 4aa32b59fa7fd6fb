#include "client/characters/actors/CharacterInstance.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/modules/LogicUserPetAIState.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "engine/physics/Collider.h"
#include "schema/config/fly.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/pet.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Vector3;

class CompanionsTest : public testing::Test {
protected:
    EntityWorld m_world;
};

TEST_F(CompanionsTest, SomeSeatsLieElsewhereForSomeNumbersOfRiders) {
    CfgMountSeatInfo seats;
    CfgMountSeat& second = *seats.add_seat();
    second.set_seat_id(2);
    second.set_stick_bone("back");
    second.add_show_info()->set_ride_role_num(3);
    second.mutable_show_info(0)->set_stick_bone("tail");
    EXPECT_EQ(MountModule::SeatBone(seats, 2, 3), "tail");
    EXPECT_EQ(MountModule::SeatBone(seats, 2, 2), "back");
    EXPECT_EQ(MountModule::SeatBone(seats, 4, 2), "");
}

TEST_F(CompanionsTest, ARiderSitsOnHisMountAndKeepsHisSize) {
    m_world.AddSheet<CfgMountSheet>(
        R"(id: 1 move_speed: 9000 client_info { prefab_name: "wolf" scale: 2 ride_type: 3 })");
    NPCEntity* const rider = m_world.AnnounceWolf(5);
    m_world.Pass(0.5);
    const engine::Ref<Common::ActorInstance> body = rider->entityDisplay().ActorInstance();
    rider->SetRiding(1);
    m_world.Pass(0.5);
    ASSERT_TRUE(rider->isRealRiding());
    EXPECT_FLOAT_EQ(rider->moveModule().GetMoveSpeed(), 9);
    EXPECT_EQ(rider->rideType(), 3);
    EXPECT_TRUE(rider->mountModule().mountInstance()->IsInstanceAttach(body));
    EXPECT_FLOAT_EQ(rider->mountModule().GetMountScale(), 0.5f);

    rider->SetRiding(0);
    m_world.Pass(0.1);
    EXPECT_FALSE(rider->isRiding());
    EXPECT_TRUE(body) << "the rider stays when the mount goes";
    EXPECT_FALSE(rider->mountModule().mountInstance());
}

TEST_F(CompanionsTest, ThePlayersPetRunsAfterHimAndStrollsAroundHim) {
    m_world.SetConfig<CfgPetConfig>("pet_config", R"(max_follow_dis: 20 min_follow_dis: 2 force_follow_dis: 6
        follow_offset: 1 patrol_radius: 3 patrol_interal_min: 1 patrol_interal_max: 2)");
    m_world.AddSheet<CfgPetSheet>(R"(id: 3 pet_client { prefab_name: "wolf" })");
    m_world.AnnounceUser();
    auto* const pet = m_world.Announce<UserPetEntity>(
        6, EEntityType::Pet,
        engine::Format("owner_id: {0} pet_main_data {{ pet_sheet_id: 3 owner_role_id: 7 }} pos {{ x: 10 }}",
                       EntityWorld::User));
    ASSERT_TRUE(pet);
    pet->moveModule().moveSpeed = 5;
    m_world.Pass(3);
    EXPECT_LT(pet->position().x, 5);
    m_world.Pass(5);
    EXPECT_LT(engine::Length(pet->position()), 6);
    EXPECT_TRUE(pet->entityDisplay().isReady());

    // Never on top of him.
    const Vector3 near = LogicUserPetAIState::PatrolPoint({1, 0, 1}, {0.01f, 0, -0.01f}, 3);
    EXPECT_EQ(near, Vector3(1.5f, 0, 0.5f));
}

TEST_F(CompanionsTest, AFlyerFallsFasterAndFasterUntilHeIsOnTheGround) {
    m_world.SetConfig<CfgFlyConfig>("fly_config", R"(drop_speed: 1000 drop_velocity: 10 force_exit_drop_time: 9
        drop_min_height: 3 battle_drop_height: 2 up_duration_1: 0.5 up_duration_2: 1 up_duration_3: 0.5
        up_accelerate_speed_1: 1 up_accelerate_speed_3: 2 enter_gliding_time: 99)");
    const engine::Ref<engine::Object> floor = engine::Object::Create("floor");
    floor->SetLayer(LayerUtils::TerrainLayer);
    floor->GetTransform().SetPosition({0, -0.5f, 0});
    floor->AddComponent<engine::BoxCollider>()->SetSize({10, 1, 10});
    UserEntity* const user = m_world.AnnounceUser();
    m_world.Pass(0.1);
    EXPECT_FALSE(user->moveModule().fly().OnFlyingDrop(true)) << "he does not fly";
    constexpr bool TellServer = false, Climb = false;
    user->SetFlyStatus(EFlyStateType::EFlyState_Fly, TellServer, Climb);
    user->OnlySetPosition({0, 10, 0});
    EXPECT_TRUE(user->moveModule().fly().OnFlyingDrop(true));
    EXPECT_TRUE(user->isDroping());
    m_world.Pass(0.5);
    EXPECT_NEAR(user->position().y, 10 - 0.5f - 1.25f, 0.3f);
    m_world.Pass(1.5);
    EXPECT_FALSE(user->isFlying());

    CfgFlyConfig config;
    config.set_up_duration_1(0.5f);
    config.set_up_duration_2(1);
    config.set_up_accelerate_speed_1(1);
    EXPECT_FLOAT_EQ(FlyMovement::HeightAfter(config, 0.4f, 9), 0.4f);
    EXPECT_FLOAT_EQ(FlyMovement::HeightAfter(config, 1, 9), 5);
    EXPECT_FLOAT_EQ(FlyMovement::HeightAfter(config, 5, 9), 9.5f);
}

}
