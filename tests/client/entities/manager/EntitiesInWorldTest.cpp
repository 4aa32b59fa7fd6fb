/*
 * Plays out scenes in a simulated world and checks how the player and his surroundings act on each
 * other: flight, scene changes, automatic fighting, lookups of creatures, camera bodies, ground
 * heights and touches. The fixture supplies flight settings and a wing, then announces a dressed
 * user. The tests enter a scene or announce wolves, give an order, let time run with Pass, and
 * read back positions, the target or the calls made to Lua. Several managers are reached through
 * GetInstance or Get, so the tests and the world work on the same state.
 */
#include "client/entities/manager/EntitiesInWorld.h"

#include "client/characters/actors/CharacterInstance.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/world/ways/FlyManager.h"
#include "engine/physics/Collider.h"
#include "schema/config/fly.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/scene.pb.h"
#include "schema/config/wing.pb.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Vector3;
using testing::ElementsAre;

// What the world does with the player, and he with it.
class EntitiesInWorldTest : public FightWorld {
protected:
    // The wing sheet goes in before ChangeSpeedWing(1), which names it by its id.
    EntitiesInWorldTest() {
        world.SetConfig<CfgFlyConfig>("fly_config", R"(fly_sky_path_distance: 5 auto_fly_skill_distance: 10
            fly_skill_delay_time: 0.2 fly_skill_duration: 1 battle_drop_height: 20 enter_gliding_time: 99
            fly_dungeon_dir_rate: 0.5)");
        world.AddSheet<CfgWingSheet>("id: 1 fly_speed: 8000 fly_skill_speed: 12000");
        user = world.AnnounceDressedUser();
        user->moveModule().moveSpeed = 5;
        user->wingModule()->ChangeSpeedWing(1);
    }

    engine::Ref<UserEntity> user;
};

// The wolf stands at x 40 and sheet 9 sets a talking distance of 2, so he should stop near 40 - 2
// = 38. The two passes give him 7 in all; at his moveSpeed of 5 that makes 35, so walking alone
// would not bring him there.
TEST_F(EntitiesInWorldTest, HeFliesToFarPlacesByHimselfAndLandsForATalk) {
    world.Enter("fly_height_max: 60 fly_height_min: -1");
    const engine::Ref<engine::Object> floor = engine::Object::Create("floor");
    floor->SetLayer(LayerUtils::TerrainLayer);
    // The box is 1 high and centred at -0.5, which puts its top at y 0.
    floor->GetTransform().SetPosition({0, -0.5f, 0});
    floor->AddComponent<engine::BoxCollider>()->SetSize({120, 1, 120});
    world.lua().Run("CallMethodFromCS.CanAutoFly = function() return true end");
    world.AddSheet<CfgCreatureSheet>("id: 9 interview_distance: 2");
    world.AnnounceWolf(5, "pos { x: 40 }");
    user->aiController()->DoNpcTalkAction(7, /*entityID=*/5, /*npcID=*/9, /*funcID=*/3, {});
    EXPECT_TRUE(user->isFlying());
    world.Pass(1);
    // With a delay of 0.2 and a duration of 1 the flight skill would last until about 1.2, so the
    // check at 1 still falls within it.
    EXPECT_TRUE(user->isFlyingSkill()) << "it is far";
    world.Pass(6);
    EXPECT_FALSE(user->isFlying());
    EXPECT_NEAR(user->position().x, 38, 0.8f);
    EXPECT_TRUE(world.lua().Heard("CallMethodFromCS.OpenNPCFunc(9, 3)"));
}

TEST_F(EntitiesInWorldTest, TheCorridorOfFlyersLeadsHimOn) {
    world.Enter("fly_height_max: 60 client { map_type: 13 }");
    const auto piece = engine::Object::Create("piece");
    piece->AddComponent<FlyDungeonMoveHandler>();
    FlyManager& flight = FlyManager::GetInstance();
    flight.OnFlyDungeonStateChange(true);
    user->SetFlyStatus(EFlyStateType::EFlyState_Fly, {.markServer = false, .climbs = false});
    world.Pass(2);
    // Nobody steers him, yet he is carried along z at 5 a second, which gives 10 after 2 seconds.
    EXPECT_NEAR(user->position().z, 10, 0.5f);
    EXPECT_NEAR(user->position().x, 0, 0.1f);
    flight.OnFlyDungeonDirChange({1, 0, 0});
    world.Pass(2);
    // The bound is loose on purpose of the check: it shows that the new direction has taken hold,
    // not how fast he turns.
    EXPECT_GT(user->position().x, 3);
    // This sets him well past the piece, which was created at the origin and now has to move ahead
    // of him, to exactly 100.
    user->ForceSetPostion({0, 0, 51});
    world.Pass(0.1);
    EXPECT_EQ(piece->GetTransform().Position().z, 100) << "it lies before him again";
    flight.OnFlyDungeonStateChange(false);
    world.Pass(0.1);
    // The position is taken one step after the corridor is switched off, so the comparison below
    // concerns movement that would go on later.
    const Vector3 end = user->position();
    world.Pass(0.5);
    EXPECT_EQ(user->position(), end);
}

TEST_F(EntitiesInWorldTest, InAnotherSceneHeNoLongerFights) {
    user->SetAutoAttack(true);
    user->skillModule().isCastingSkill = true;
    GameSceneManager::GetInstance().LoadScene(/*id=*/7, {}, {});
    // Both flags have to be cleared; either one left standing fails the check.
    EXPECT_FALSE(user->IsAutoAttack() || user->skillModule().isCastingSkill);
}

TEST_F(EntitiesInWorldTest, DungeonsRememberWhoFoughtByHimself) {
    for (const bool fights : {true, false}) {
        world.Enter("scene_type: 1");
        fights ? user->StartAutoFight() : user->StopAutoFight();
        // Two dungeons in a row matter: he does not fight by himself in the first, and entering
        // the second must not store that as his choice from outside.
        for (int dungeon = 0; dungeon < 2; ++dungeon) {
            world.Enter("scene_type: 3");
            EXPECT_FALSE(user->IsAutoFight());
        }
        world.Enter("scene_type: 1");
        EXPECT_EQ(user->IsAutoFight(), fights);
    }
}

TEST_F(EntitiesInWorldTest, ACreatureIsFoundInEveryScene) {
    world.AddSheet<CfgSceneSheet>("id: 8 creatures { creature { sheet_id: 9 born_pos { x: 3 y: 4 z: 5 } } }");
    world.Enter("creatures { creature { sheet_id: 9 born_pos { x: 6 y: 7 z: 8 } } }");
    world.AnnounceWolf(5, "pos { x: 1 }");
    constexpr int Here = 7, There = 8;
    const auto find = [](int scene, int sheet) { return EntitiesInWorld::GetTrackPosition(scene, sheet, true); };
    // A living wolf is announced here, so its own position is the answer.
    EXPECT_EQ(find(Here, EntityWorld::Wolf)->x, 1);
    // The lookup that met a living entity leaves it as the target too.
    EXPECT_EQ(UserTargetMgr::GetInstance().GetTargetID(), 5);
    // No entity with sheet 9 has been announced, so the place comes from the creature list of the
    // current scene.
    EXPECT_EQ(find(Here, 9)->x, 6);
    EXPECT_EQ(find(There, 9), Vector3(3, 4, 5));
    world.lua().TakeCalls();
    EXPECT_FALSE(find(There, EntityWorld::Wolf));
    EXPECT_FALSE(find(99, 9));
    // The failures differ: scene 8 has a sheet without a wolf in it, while scene 99 has no sheet,
    // and that message carries its number.
    EXPECT_THAT(world.lua().TakeCalls(),
                ElementsAre("CallMethodFromCS.ParseMsgCode(80019, {})", "CallMethodFromCS.ParseMsgCode(80018, {99})"));
}

TEST_F(EntitiesInWorldTest, HeFightsWhereAWalkHasLedHim) {
    user->StartAutoFight();
    user->aiController()->DoMoveAction(/*sceneID=*/99, /*lineID=*/1, {});
    // He must still be on his way here, or the test would not show that FightHere takes the spot
    // he has reached.
    ASSERT_TRUE(user->aiController()->IsFindingPath());
    user->ForceSetPostion({3, 0, 4});
    EntitiesForWorld::Get().FightHere(/*sheetId=*/0);
    EXPECT_EQ(user->HangupPos(), Vector3(3, 0, 4));
}

TEST_F(EntitiesInWorldTest, ACameraForRidersHangsOnWhoeverWalks) {
    using Body = EntitiesForWorld::Body;
    world.AddSheet<CfgMountSheet>(R"(id: 1 client_info { prefab_name: "wolf" scale: 1 })");
    world.entities().mountCacheSwtich = true;
    const auto body = [](Body kind) { return EntitiesForWorld::Get().BodyOf(kind); };
    // The second 0 checks that the camera's body goes back to the player after a ride, not just
    // that it starts there.
    for (const std::int32_t mount : {0, 1, 0}) {
        user->mountModule().SetRiding(mount);
        world.Pass(0.5);
        // Two missing bodies would compare equal below, so this has to hold first.
        ASSERT_TRUE(body(Body::Mount));
        EXPECT_EQ(body(Body::Mount) == body(Body::Player), mount == 0);
    }
}

TEST_F(EntitiesInWorldTest, WhoFliesIsReachedInTheAir) {
    const engine::Ref<engine::Object> floor = engine::Object::Create("floor");
    floor->SetLayer(LayerUtils::TerrainLayer);
    floor->AddComponent<engine::BoxCollider>()->SetSize({120, 0, 120});
    world.AnnounceWolf(5, "pos { y: 1 }");
    world.AnnounceWolf(6, "pos { y: 20 } fly_state: 1");
    // Announced at y 1, the walking wolf is put down on the floor at 0, while the one with
    // fly_state 1 keeps its height of 20.
    EXPECT_NEAR(EntitiesForWorld::Get().Find(5)->place.y, 0, 0.1f);
    EXPECT_NEAR(EntitiesForWorld::Get().Find(6)->place.y, 20, 0.1f);
}

TEST_F(EntitiesInWorldTest, WhoTouchesSeveralIsAskedWhomHeMeant) {
    world.AnnounceWolf(5);
    world.AnnounceWolf(6);
    world.lua().TakeCalls();
    // Nobody has id 70, so 5 and 6 remain and the panel opens without a target being chosen.
    EntitiesForWorld::Get().ResolveTouch({5, 6, 70});
    EXPECT_THAT(world.lua().TakeCalls(), ElementsAre("CallMethodFromCS.OpenClickSelectPanel()"));
    EXPECT_EQ(UserTargetMgr::GetInstance().GetTargetID(), 0);
    // Here the unknown id leaves 6 as the one candidate, which is targeted directly.
    EntitiesForWorld::Get().ResolveTouch({70, 6});
    EXPECT_EQ(UserTargetMgr::GetInstance().GetTargetID(), 6);
    EXPECT_TRUE(world.lua().Heard("CallMethodFromCS.HandleTouchEntity(6, false)"));
}

}
