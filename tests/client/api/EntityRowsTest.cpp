/*
 * Tests the script functions that read, change and command entities, against a small world with a
 * wolf, the player and sometimes a pet. One test calls a long list of functions just to see that
 * none raises an error, whether or not the entity exists. The others check values: positions and
 * speeds, buffs, pet skills, the place of a head on the interface, and the errands that send the
 * player walking. Entities are announced to the world first, then scripts address them by id.
 */
#include "client/api/ClientApi.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/manager/EntitiesForCore.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/world/ways/AIController.h"
#include "engine/base/Log.h"
#include "schema/config/buff.pb.h"
#include "schema/config/pet.pb.h"
#include "schema/config/scene.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

// Scripts call each function by the id of a wolf, of the player, and of nobody.
class EntityRowsTest : public testing::Test {
protected:
    EntityRowsTest() {
        AddClientToScripts(m_scripts);
        // Both tables become globals once here, so the scripts of all tests can use the short
        // names.
        m_scripts.Run({"Call, Entities = Voltis.CallCorvaneFromLua, Voltis.EntityManagerToLua"}, "=test");
    }
    template <class R = void>
    R Run(const std::string& text) {
        return m_scripts.Run<R>({text}, "=test");
    }

    engine::LogCapture m_log;
    EntityWorld m_world;
    // Members are destroyed in reverse order, so the scripts go before the world that their
    // functions reach into.
    LuaState m_scripts;
};

TEST_F(EntityRowsTest, EachFunctionWorksWithAndWithoutItsEntity) {
    // {id} stands for the entity's.
    const char* const calls[] = {
        "Call.GetEntityPos({id})",
        "Call.GetEntityPosition({id}, nil, nil, nil)",
        "Call.GetUserEntityFightStatue({id})",
        "Call.GetUserEntityPVEStatue({id})",
        "Call.GetUserIsXPStatus()",
        "Call.IsAutoFight()",
        "Call.GetUserAutoState(nil)",
        "Call.EnableUserAuto(nil)",
        "Call.UseSkillByID(1)",
        "Call.OnUpdateFightMode({id}, 1)",
        "Call.SetFightMode({id}, 0)",
        "Call.LuaSetTarget({id})",
        "Call.LuaClearFightBack(0, false)",
        "Call.SetFightBackLock(15)",
        "Call.SetUserPetActiveSkill(1)",
        "Call.OnEntityStateChange({id}, 0)",
        "Call.OnEntityLogicTypeChange({id}, 20)",
        "Call.OnEntityCurHpChange({id}, 50)",
        "Call.OnEntityRevive({id})",
        "Call.SetEntityState({id}, 5, true, 4, 0, false, 1, 0)",
        "Call.ResetEntityState({id})",
        "Call.SetDongzuoControl({id}, false)",
        "Call.SetDongzuoData({id}, 0, 0, 0)",
        "Call.SetDongzuoFlyState({id}, -1, -1, -1, -1)",
        "Call.SetStateMapID({id}, 0)",
        "Call.LookAtTarget({id}, 5)",
        "Call.LookAtPoint({id}, 1, 0, 1)",
        "Call.SetEntityAlwaysVisibility({id}, true)",
        "Call.SetEntityMoveSpeed({id}, 6000)",
        "Call.SetUserGatherState(false)",
        "Call.SetTaskAutoTrack(false)",
        "Call.SetUserAutoState(3)",
        "Call.OnWingChange({id}, 1)",
        "Call.SetUserFlySpeedWing(1)",
        "Call.OnMagicWeaponChange({id}, 1)",
        "Call.PlayFabaoAction({id}, 1)",
        "Call.OnHuoyueduChange({id}, 1)",
        "Call.OnJianpoChange({id}, 1)",
        "Call.OnEntityFashionChange({id}, 1, 2)",
        "Call.EntityAttach({id}, 5, 'head', '')",
        "Call.EntityUnAttach({id})",
        "Call.SetAttachBoneParam({id}, 'head', 0, 0, 0, 0, 0, 0, 1, 1, 1)",
        "Call.OnEntityPetChange({id}, 1)",
        "Call.PlayPartnerAction(1, 1)",
        "Call.PartnerActionShowEnd()",
        "Call.OnEntityMountUpdate({id}, 1)",
        "Call.OnEntityMountUpdate({id}, 0, 0, true)",
        "Call.OnEntityMountUpdateEx({id}, 0, 0, true, 2)",
        "Call.OnEntityMountRideNumUpdate({id}, 2)",
        "Call.PlayMountAction({id}, 1)",
        "Call.RideMultiMount(5, {id}, 'seat')",
        "Call.RestMultiMount(5, {id})",
        "Call.ClearMultiMountAttachData({id})",
        "Call.OnEntityFlyStateChange({id}, 0, false, false)",
        "Call.UseFlySkill(false)",
        "Call.ForceUseFlySkill(false)",
        "Call.ForceStopFlySkill()",
        "Entities.GetServerIndex({id})",
        "Entities.GetNpcShowName(2)",
        "Entities.InNearestDigRange(0, 0)",
        "Entities.GetNearbyPlayerRoleId()",
        "Entities.UpdateUserEntityGatherNearby(nil)",
        "Entities.GetNeaybyNpcEntityID()",
        "Entities.UserUseSkillBySlot(1)",
        "Entities.GetShowBuffCount()",
        "Entities.GetUserBuffInfo(0)",
        "Entities.GetUserBuffInfos()",
        "Entities.GetEntityBuffInfosById({id})",
        "Entities.IsUserClientMoving()",
        "Entities.StartAutoFight()",
        "Entities.StopAutoFight()",
        "Entities.CheckUserBattle2Ground()",
        "Entities.IsEnableManualOperation(nil)",
        "Entities.EnableManualOperation(true)",
        "Entities.SetEnableAutoTaskTrack(true)",
        "Entities.OnStartDialog()",
        "Entities.StopUserAI(0)",
        "Entities.GetFindPathState()",
        "Entities.ForceSetEntityPosition({id}, 1, 0, 1)",
        "Entities.SetEntityOnStand({id})",
        "Entities.AddTaskEffect({id}, 1)",
        "Entities.RemoveTaskFx({id})",
        "Entities.AddAttachFx({id}, 1)",
        "Entities.RemoveAttachFx({id}, 1)",
        "Entities.RemoveAttachFxByName({id}, 1)",
        "Entities.SetEntityState({id}, 1, 'ZhanLi')",
        "Entities.PlayGatherState({id}, 2)",
        "Entities.PlaySpecialEffect({id}, 1)",
        "Entities.GodWeaponSwitch({id}, 1)",
        "Call.IsClientEntityBuyEntityId({id})",
        "Call.GetSheetIdBuyEntityId({id})",
        "Entities.InitClientEntity(2, true, 1, 0, 0, 0, 0)",
        "Entities.CreateClientEntity(3, 1, 0, 0, 0, 0)",
        "Entities.UpdateClientEntity(2, false)",
        "Entities.ResetClientEntity(2, 1, 0, 0, 0, 0)",
        "Call.GetClientEntityDistance(2)",
        "Entities.DestoryClientEntity(2)",
        "Entities.DestoryClientEntity(3)",
        "Entities.SendChangeFightModeRequest(1)",
    };
    // Calls run in the order of the list, and some lean on earlier ones: client entities 2 and 3
    // are created, then updated, reset and measured, and destroyed near the end. A new call that
    // needs one of them belongs in between.
    const auto callAll = [&](std::int32_t id) {
        for (const std::string call : calls) {
            // Only the first {id} is replaced, and 4 is its length, so a call may hold it once.
            // Calls without it run unchanged in each round.
            const std::size_t place = call.find("{id}");
            const std::string text =
                place == std::string::npos ? call : std::string(call).replace(place, 4, std::to_string(id));
            EXPECT_NO_THROW(Run(text)) << text;
        }
        // Time passes after the whole round, so work that the calls left for later frames runs
        // too, while the entities are still there.
        m_world.Pass(0.1);
    };
    constexpr std::int32_t Nobody = 99;
    // This round comes before anyone is announced, so the calls that take no id and mean the
    // player also run without a player.
    callAll(Nobody);
    m_world.AnnounceWolf(5);
    m_world.AnnounceUser();
    callAll(5);
    // The rounds share one world, so this one starts from whatever the round for the wolf left
    // behind.
    callAll(EntityWorld::User);
}

TEST_F(EntityRowsTest, WhatScriptsReadAndSet) {
    NPCEntity* const wolf = m_world.AnnounceWolf(5, "pos { x: 3 y: 0 z: 4 }");
    // The numbers are joined without a separator, so 3, 0 and 4 read "304". For an unknown entity
    // this function gives three zeros, while GetEntityPos gives nil; scripts can tell a missing
    // entity from one at the origin only by the latter.
    EXPECT_EQ(Run<std::string>("local x, y, z = Call.GetEntityPosition(5, nil, nil, nil) return x .. y .. z"), "304");
    EXPECT_EQ(Run<std::string>("local x, y, z = Call.GetEntityPosition(99, nil, nil, nil) return x .. y .. z"), "000");
    // The position is indexed from 0, so [2] is z.
    EXPECT_TRUE(Run<bool>("return Call.GetEntityPos(99) == nil and Call.GetEntityPos(5)[2] == 4"));
    // Scripts give the speed in thousandths: 6000 becomes 6 units.
    Run("Call.SetEntityMoveSpeed(5, 6000)");
    EXPECT_FLOAT_EQ(wolf->moveModule().moveSpeed, 6);
    // The 2 is not the entity's id, which is 5 for this wolf.
    EXPECT_EQ(Run<std::string>("return Entities.GetNpcShowName(2)"), "Wolf");

    UserEntity* const user = m_world.AnnounceUser();
    Run("Call.SetUserAutoState(3)");
    EXPECT_EQ(user->autoState(), UserEntity::AutoState::ManualFromTrack);
    // The two points differ by 0.1 in one coordinate and lie on either side of the limit, so a
    // small change of the range shows up here.
    EXPECT_EQ(Run<int>("return Entities.InNearestDigRange(0.9, 0.2)"), 1);
    EXPECT_EQ(Run<int>("return Entities.InNearestDigRange(0.9, 0.3)"), 0);
    // With no other player about the result is an empty array, not nil, so a script may read
    // Length without a check.
    EXPECT_EQ(Run<int>("return Entities.GetNearbyPlayerRoleId().Length"), 0);
    // The unknown state name is what raises the error: the same function accepts 'ZhanLi' for the
    // player in the list of calls above.
    EXPECT_THROW(Run("Entities.SetEntityState(" + std::to_string(EntityWorld::User) + ", 1, 'Dances')"), LuaError);
}

TEST_F(EntityRowsTest, BuffsAndThePetOfThePlayer) {
    m_world.AddSheet<Common::Config::CfgBuffSheet>("id: 10 buff_ui_show: 1");
    UserEntity* const user = m_world.AnnounceUser();
    // Without buffs the whole array is nil, so scripts have to check it before indexing.
    EXPECT_TRUE(Run<bool>("return Entities.GetUserBuffInfos() == nil"));
    // Times are kept in milliseconds and reach scripts as whole seconds, rounded down: 12'345
    // becomes 12 and 20'000 becomes 20. The buffID that scripts see is the sheet's id, 10, and not
    // the 1 of this buff.
    user->buffModule().AddBuff({.buffID = 1, .buffConfID = 10, .remainTime = 12'345, .allTime = 20'000, .count = 3});
    EXPECT_EQ(
        Run<std::string>("local buff = Entities.GetUserBuffInfo(0) "
                         "return table.concat({buff.buffID, buff.buffEndTime, buff.buffCtn, buff.buffAllTime}, ' ')"),
        "10 12 3 20");
    // Indices start at 0, and one outside the range gives nil on either side instead of an error.
    EXPECT_TRUE(Run<bool>("return Entities.GetUserBuffInfos()[0] == Entities.GetUserBuffInfo(0) and "
                          "Entities.GetUserBuffInfo(1) == nil and Entities.GetUserBuffInfo(-1) == nil"));

    m_world.AddSheet<Common::Config::CfgPetSheet>(
        R"(id: 3 pet_client { prefab_name: "wolf" } pet_skill { skill_id: 30 } pet_skill { skill_id: 31 })");
    m_world.AddSheet<Common::Config::CfgPetSheet>(
        R"(id: 4 pet_client { prefab_name: "wolf" } pet_skill { skill_id: 40 })");
    // The owner makes this the player's pet, which SetUserPetActiveSkill finds without being given
    // an id. Doubled braces come out of Format as single ones; only {0} is filled in.
    const auto* const pet = m_world.Announce<UserPetEntity>(
        6, EEntityType::Pet,
        engine::Format("owner_id: {0} pet_main_data {{ pet_sheet_id: 3 owner_role_id: 7 }}", EntityWorld::User));
    ASSERT_TRUE(pet);
    // Skills are counted from 1, so 2 picks 31, the second of sheet 3. There is no third, and
    // asking for it leaves 31 active.
    Run("Call.SetUserPetActiveSkill(2) Call.SetUserPetActiveSkill(3)");
    EXPECT_EQ(pet->ActiveSkill(), 31);
    // The pet with entity id 6 changes to sheet 4, and the same call now picks from that sheet's
    // skills: the first is 40.
    Run("Call.OnEntityPetChange(6, 4) Call.SetUserPetActiveSkill(1)");
    EXPECT_EQ(pet->ActiveSkill(), 40);
}

TEST_F(EntityRowsTest, TheInterfaceFindsHeads) {
    engine::Screen::SetSize(1000, 500);
    NPCEntity* const wolf = m_world.AnnounceWolf(5, "pos { x: 2 }");
    m_world.Pass(0.5);
    const auto lookAt = [](const char* name, engine::Vector3 place, float halfHeight) {
        const auto camera = engine::Object::Create(name)->AddComponent<engine::Camera>();
        // The camera stands one unit behind the place, so that the place lies in front of it and
        // in the middle of its view.
        camera->GetTransform().SetPosition(place - engine::Forward);
        camera->isOrthographic = true;
        camera->orthographicSize = halfHeight;
        return camera;
    };
    // The world camera is at the height of the head, which therefore falls on the middle line of
    // the screen. That is why the second number expected below is 0.
    lookAt("world", {0, wolf->GetHeadPosition().y, 0}, 5)->GetObject().SetTag("MainCamera");
    RivexCamera::uiCamera = lookAt("interface", {100, 0, 0}, 250);
    // The world camera shows 10 units to each side over 500 pixels, so the wolf at x 2 is 100
    // pixels right of the middle. The interface camera shows one unit per pixel and is centred on
    // x 100, which gives 100 + 100 = 200.
    EXPECT_EQ(Run<std::string>("local p = Call.EntityWorldPosToScreemPos(5) return ('%.0f %.0f'):format(p[0], p[1])"),
              "200 0");
}

TEST_F(EntityRowsTest, ErrandsOfThePlayer) {
    InstallEntities();
    m_world.AddSheet<Common::Config::CfgSceneSheet>("id: 1");
    GameSceneManager::GetInstance().LoadSceneDirect(1);
    m_world.AnnounceWolf(5, "pos { z: 30 }");
    UserEntity* const user = m_world.AnnounceUser();
    user->moveModule().moveSpeed = 5;
    // Until the scene is there.
    m_world.Pass(3);
    // For the place only x is compared, since the rows give it different heights. The wolf's
    // position is compared whole; its z of 30 keeps it well apart from the place.
    constexpr const char *AtPlace = "(9.00, ", *AtWolf = "(0.00, 0.00, 30.00)";
    // Each row holds a call, the kind of action it should start and a piece of the text that
    // describes the destination. Some rows name the wolf by its entity id, 5, others only by 2,
    // and both kinds have to lead to the same spot.
    const struct {
        const char* call;
        EAIActionType type;
        const char* place;
    } cases[] = {
        {"Entities.MoveToPosition(1, 9, 0, 8, true, 0, 0)", EAIAction_YiDong, AtPlace},
        {"Entities.MoveToPosition(1, 2, 9, 0, 8, true, 0, 0)", EAIAction_YiDong, AtPlace},
        {"Entities.MoveToGroundPostion(1, 2, 9, 0, 8, true, 0, 0)", EAIAction_YiDong, AtPlace},
        {"Entities.MoveToEntityPos(1, 5, true)", EAIAction_YiDong, AtWolf},
        {"Entities.ExecuteTaskMoveAction(1, 9, 0, 8, true)", EAIAction_YiDong, AtPlace},
        {"Entities.ItemFindPath(1, 9, 0, 8)", EAIAction_YiDong, AtPlace},
        {"Entities.ExecuteTaskBeginAction(1, 2, 7, true)", EAIAction_Dialog, AtWolf},
        {"Entities.ExecuteTaskTalkAction(1, 2, 7, true)", EAIAction_NpcTalk, AtWolf},
        {"Call.NpcTalk(1, 2)", EAIAction_NpcTalk, AtWolf},
        {"Call.DoMove2NpcTalk(1, 5, 2)", EAIAction_NpcTalk, AtWolf},
        {"Entities.ExecuteTaskStoryAction(1, 2, 7, true)", EAIAction_Cutscene, AtWolf},
        {"Entities.ExecuteTaskStory2Action(1, 9, 1, 8, 7, true)", EAIAction_Cutscene, AtPlace},
        {"Entities.ExecuteTaskAttackAction(1, 2, true, false)", EAIAction_FightAuto, AtWolf},
        {"Entities.ExecuteGatherAction(1, 2, true)", EAIAction_Collect, AtWolf},
        {"Entities.ExecuteGatherActionByPos(1, 2, true, 9, 0, 8)", EAIAction_Collect, AtPlace},
        {"Entities.ExecuteTaskUseItemAction(1, 9, 1, 8, 7, true)", EAIAction_Item, AtPlace},
        {"Entities.ExecuteTaskSoloAction(1, 2, 9, 2, 7, true)", EAIAction_FB, AtWolf},
        {"Entities.ExecuteTaskCommitItemAction(1, 2, 1, 7, true)", EAIAction_CommitItem, AtWolf},
        {"Entities.ExecuteTaskDungeonAction(1, 9, 1, 8, 9, 2, true)", EAIAction_Dungeon, AtPlace},
    };
    for (const auto& [call, type, place] : cases) {
        Run(call);
        EXPECT_EQ(user->aiController()->curExecuteActionType(), type) << call;
        EXPECT_THAT(user->aiController()->GetFindInfo(), testing::HasSubstr(place)) << call;
        // Without this the next row could pass on what is left of the previous one, as several
        // neighbouring rows expect the same action and place.
        user->aiController()->Stop(10);
    }
    Run("Entities.MoveToPosition(1, 9, 0, 8, true, 0, 0)");
    // The path is indexed from 0, so Length - 1 is its last point, the destination.
    EXPECT_TRUE(Run<bool>("return Call.IsFindingPath() and Call.GetPathList()[Call.GetPathList().Length - 1].z == 8"));
    // From the origin the way is about 12 units long, the root of 81 + 64. At the speed of 5 set
    // above that takes some 2.4 seconds, so 3 are enough; a slower player would need a longer
    // pass.
    m_world.Pass(3);
    // After arrival the path is nil, not an empty list.
    EXPECT_TRUE(Run<bool>("return not Call.IsFindingPath() and Call.GetPathList() == nil"));
    EXPECT_LT(engine::Distance(user->position(), {9, 0, 8}), 0.1f);
}

}
