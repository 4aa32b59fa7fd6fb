/*
 * Flies the player over a flat floor and checks his height, distance and flight state after set
 * stretches of time. The fixture loads the fly and wing config, enters a map with height limits,
 * announces the dressed player and gives him the speed of his wings before it lays the floor.
 * Tests bring him into the air by FlyAt or by a climb, then steer him through Flight(), the
 * FlyMovement of his move module, or through his own methods. The expected numbers follow from the
 * config in the constructor, so a change there means reckoning them anew.
 */
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/world/ways/FlyManager.h"
#include "engine/physics/Collider.h"
#include "schema/config/fly.pb.h"
#include "schema/config/wing.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Vector3;
using enum EFlyStateType;

// Over a floor of 10 units, with wings that carry him 4 units a second.
class FlyingTest : public testing::Test {
protected:
    static constexpr bool TellServer = false, Climb = true, Message = true;

    FlyingTest() {
        // The drop_speed is in thousandths, so 1000 is 1 unit a second, while drop_velocity is in
        // whole units and works as an acceleration.
        m_world.SetConfig<CfgFlyConfig>("fly_config", R"(drop_speed: 1000 drop_velocity: 10 force_exit_drop_time: 9
            drop_min_height: 3 battle_drop_height: 2 up_duration_1: 0.5 up_duration_2: 1 up_duration_3: 0.5
            up_accelerate_speed_1: 1 up_accelerate_speed_3: 2 enter_gliding_time: 1.5 gliding_duration: 1
            fly_skill_duration: 1 down_ground_height: 1 down_ground_time: 0.5)");
        m_world.AddSheet<CfgWingSheet>("id: 1 fly_speed: 4000 fly_skill_speed: 8000 fly_gliding_speed: 6000");
        m_world.Enter("fly_height_max: 60 fly_height_min: -1");
        m_user = m_world.AnnounceDressedUser();
        m_user->wingModule()->ChangeSpeedWing(1);
        const engine::Ref<engine::Object> floor = engine::Object::Create("floor");
        floor->SetLayer(LayerUtils::TerrainLayer);
        floor->GetTransform().SetPosition({0, -0.5f, 0});
        // One unit thick and centred at -0.5, so its top lies at height 0.
        floor->AddComponent<engine::BoxCollider>()->SetSize({100, 1, 100});
        m_world.Pass(0.1);
    }
    FlyMovement& Flight() { return m_user->moveModule().fly(); }
    // Skips the climb and sets him straight at the height, so that the time of a climb does not
    // enter a test's numbers.
    void FlyAt(float height) {
        m_user->SetFlyStatus(EFlyState_Fly, {TellServer, !Climb});
        m_user->ForceSetPostion({0, height, 0});
    }
    // A moment later.
    bool AreWingsSeen() {
        m_world.Pass(0.3);
        // A character body other than the player's own counts as wings, so a test that asks this
        // must bring in no other creature.
        const auto bodies = engine::Object::FindComponents<Common::CharacterInstance>();
        return std::ranges::any_of(bodies, [&](const auto& body) { return body != m_user->curInstance(); });
    }

    EntityWorld m_world;
    engine::Ref<UserEntity> m_user;
};

TEST_F(FlyingTest, HeFallsFasterAndFasterUntilHeIsOnTheGround) {
    EXPECT_FALSE(Flight().OnFlyingDrop(Message)) << "he does not fly";
    FlyAt(10);
    EXPECT_TRUE(Flight().OnFlyingDrop(Message));
    EXPECT_TRUE(m_user->isDroping());
    m_world.Pass(0.5);
    // He falls 1 * 0.5 = 0.5 by the starting speed and 10 * 0.5 * 0.5 / 2 = 1.25 by the
    // acceleration.
    EXPECT_NEAR(m_user->position().y, 10 - 0.5f - 1.25f, 0.3f);
    // All 10 units take about 1.3 seconds, well within the 2 that have then passed.
    m_world.Pass(1.5);
    EXPECT_FALSE(m_user->isFlying());
}

TEST_F(FlyingTest, HeDoesNotHoverBetweenFallAndGround) {
    FlyAt(3.5f);
    m_world.Pass(0.1);
    EXPECT_TRUE(Flight().OnFlyingDrop(Message));
    // A free fall from 3.5 takes about 0.74 seconds, so 0.9 leave hardly any time for a halt above
    // the ground.
    m_world.Pass(0.9, 1 / 60.0);
    EXPECT_FALSE(m_user->isFlying());
    EXPECT_NEAR(m_user->position().y, 0, 0.01f);
}

TEST_F(FlyingTest, HeTakesOffAsFarAsTheFlyersPlaneIsAway) {
    const engine::Ref<engine::Object> plane = engine::Object::Create("plane");
    plane->SetLayer(LayerUtils::FlyLayer);
    plane->GetTransform().SetPosition({0, 8.5f, 0});
    const auto box = plane->AddComponent<engine::BoxCollider>();
    box->SetSize({100, 1, 100});
    // A trigger does not block, so he can rise through the plane to his place above it.
    box->SetTrigger(true);
    m_user->SetFlyStatus(EFlyState_Fly, {TellServer, Climb});
    // The climb has stretches of 0.5, 1 and 0.5 seconds. The first gives 1 * 0.5 = 0.5 units, the
    // last 2 * 0.5 = 1, and the middle one the remaining 8, or 4 each half second. The second 9.5
    // shows that he stays there.
    for (const float height : {0.5f, 4.5f, 8.5f, 9.5f, 9.5f}) {
        m_world.Pass(0.5);
        EXPECT_NEAR(m_user->position().y, height, 0.01f);
    }
}

TEST_F(FlyingTest, HeStaysDownWhenHeLandsWhileHeStillRises) {
    m_user->SetFlyStatus(EFlyState_Fly, {TellServer, Climb});
    // He is still in the first stretch of the climb, and what is left of it must not lift him once
    // he drops.
    m_world.Pass(0.3);
    EXPECT_TRUE(Flight().OnFlyingDrop(Message));
    m_world.Pass(0.3);
    EXPECT_NEAR(m_user->position().y, 0, 0.02f);
}

TEST_F(FlyingTest, HisPetFliesBesideHimAndLandsWithHim) {
    const auto* const pet = m_world.Announce<UserPetEntity>(
        6, EEntityType::Pet,
        engine::Format("owner_id: {0} pet_main_data {{ owner_role_id: 7 }} pos {{ x: 3 }}", EntityWorld::User));
    FlyAt(10);
    m_world.Pass(3);
    EXPECT_TRUE(pet->isFlying());
    // The pet began on the floor 3 units to the side, so it has to rise and to close up.
    EXPECT_LT(engine::Distance(pet->position(), m_user->position()), 2);
    m_user->SetFlyStatus(EFlyState_Normal, {TellServer, !Climb});
    m_world.Pass(2);
    EXPECT_FALSE(pet->isFlying());
    EXPECT_NEAR(pet->position().y, 0, 0.02f);
}

TEST_F(FlyingTest, WhoFliesOnForAWhileGlidesFaster) {
    FlyAt(10);
    m_user->ChangeDirMove({0, 0, 1});
    // Gliding begins after 1.5 seconds and lasts 1: at 1.4 he still flies at 4 units a second, at
    // 1.6 he glides at 6, and at 2.6 it is over.
    m_world.Pass(1.4);
    EXPECT_NEAR(m_user->position().z, 4 * 1.4f, 0.3f);
    m_world.Pass(0.2);
    EXPECT_TRUE(m_user->isGliding());
    const float start = m_user->position().z;
    m_world.Pass(0.5);
    EXPECT_NEAR(m_user->position().z - start, 6 * 0.5f, 0.1f);
    m_world.Pass(0.5);
    EXPECT_FALSE(m_user->isGliding());
    EXPECT_TRUE(m_user->isFlyingNormal());
}

TEST_F(FlyingTest, ALeapThroughTheAirLeadsStraightOn) {
    constexpr bool Forced = false;
    Flight().UseSkillFly(Message, Forced);
    EXPECT_FALSE(m_user->isFlyingSkill()) << "he does not fly";
    FlyAt(10);
    m_user->SetForward({1, 0, 0});
    Flight().UseSkillFly(Message, Forced);
    EXPECT_TRUE(m_user->isFlyingSkill());
    // At 8 units a second he is 4 units on after half a second. The leap ends after 1 second, so
    // at 1.1 he is at 8 and goes no further.
    m_world.Pass(0.5);
    EXPECT_NEAR(m_user->position().x, 4, 0.5f);
    m_world.Pass(0.6);
    EXPECT_TRUE(m_user->isFlyingNormal());
    EXPECT_NEAR(m_user->position().x, 8, 0.5f);
}

TEST_F(FlyingTest, WingsAreNotSeenInTheWater) {
    // These wings have a prefab and so a body to look for; 99 seconds of show time keep them from
    // folding by themselves during the test.
    m_world.AddSheet<CfgWingSheet>(
        R"(id: 2 client_info { prefab_name: "wolf" scale: 1 min_show_time: 99 max_show_time: 99 })");
    m_user->wingModule()->ChangeWing(2);
    EXPECT_TRUE(AreWingsSeen());
    FlyManager::GetInstance().SetSwim(true);
    EXPECT_FALSE(AreWingsSeen());
    FlyManager::GetInstance().SetSwim(false);
    EXPECT_TRUE(AreWingsSeen());
}

TEST_F(FlyingTest, NobodyUnfoldsHisWingsWhenHeLiesDead) {
    m_world.AddSheet<CfgWingSheet>(R"(id: 2 client_info { prefab_name: "wolf" scale: 1
        min_show_time: 0.4 max_show_time: 0.4 min_hide_time: 0.5 max_hide_time: 0.5 disappear_anim_time: 0 })");
    m_user->wingModule()->ChangeWing(2);
    int moments = 0;
    // Each look takes 0.3 seconds. The bound of 10 ends the loop should the wings never fold.
    while (AreWingsSeen() && moments < 10)
        ++moments;
    EXPECT_THAT(moments, testing::AllOf(testing::Gt(0), testing::Lt(10))) << "they come and go";
    m_user->deathModule().SetDeathState();
    // Four looks span 1.2 seconds, more than the 0.5 for which wings stay folded in life, and
    // wings shown for 0.4 could not slip between two looks.
    for (int i = 0; i < 4; ++i)
        EXPECT_FALSE(AreWingsSeen());
}

TEST_F(FlyingTest, ADiveEndsOnTheGround) {
    m_user->OnFlyingMoveStart(-engine::Up);
    m_world.Pass(0.1);
    EXPECT_TRUE(m_world.lua().Heard("CallMethodFromCS.ParseMsgCode(50902, {})")) << "he does not fly";
    FlyAt(5);
    m_user->OnFlyingMoveStart(-engine::Up);
    m_world.Pass(0.5);
    // The dive covers 4 * 0.5 = 2 units, from 5 to 3. Once it is ended he must keep that height.
    EXPECT_NEAR(m_user->position().y, 3, 0.3f);
    m_user->OnFlyingMoveEnd();
    m_world.Pass(0.5);
    EXPECT_NEAR(m_user->position().y, 3, 0.3f);
    m_user->OnFlyingMoveStart(-engine::Up);
    m_world.Pass(1.5);
    EXPECT_FALSE(m_user->isFlying());
    EXPECT_NEAR(m_user->position().y, 0, 0.01f);
}

}
