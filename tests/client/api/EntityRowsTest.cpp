#include "client/api/ClientApi.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/modules/MoveModule.h"
#include "engine/base/Log.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

// Scripts call each function by the id of a wolf, of the player, and of nobody.
class EntityRowsTest : public testing::Test {
protected:
    EntityRowsTest() {
        AddClientToScripts(m_scripts);
        m_scripts.Run({"Call, Entities = Voltis.CallCorvaneFromLua, Voltis.EntityManagerToLua"}, "=test");
    }
    template <class R = void>
    R Run(const std::string& text) {
        return m_scripts.Run<R>({text}, "=test");
    }

    engine::LogCapture m_log;
    EntityWorld m_world;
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
    const auto callAll = [&](std::int32_t id) {
        for (const std::string call : calls) {
            const std::size_t place = call.find("{id}");
            const std::string text =
                place == std::string::npos ? call : std::string(call).replace(place, 4, std::to_string(id));
            EXPECT_NO_THROW(Run(text)) << text;
        }
        m_world.Pass(0.1);
    };
    constexpr std::int32_t Nobody = 99;
    callAll(Nobody);
    m_world.AnnounceWolf(5);
    m_world.AnnounceUser();
    callAll(5);
    callAll(EntityWorld::User);
}

TEST_F(EntityRowsTest, WhatScriptsReadAndSet) {
    NPCEntity* const wolf = m_world.AnnounceWolf(5, "pos { x: 3 y: 0 z: 4 }");
    EXPECT_EQ(Run<std::string>("local x, y, z = Call.GetEntityPosition(5, nil, nil, nil) return x .. y .. z"), "304");
    EXPECT_EQ(Run<std::string>("local x, y, z = Call.GetEntityPosition(99, nil, nil, nil) return x .. y .. z"), "000");
    EXPECT_TRUE(Run<bool>("return Call.GetEntityPos(99) == nil and Call.GetEntityPos(5)[2] == 4"));
    Run("Call.SetEntityMoveSpeed(5, 6000)");
    EXPECT_FLOAT_EQ(wolf->moveModule().moveSpeed, 6);
    EXPECT_EQ(Run<std::string>("return Entities.GetNpcShowName(2)"), "Wolf");

    UserEntity* const user = m_world.AnnounceUser();
    Run("Call.SetUserAutoState(3)");
    EXPECT_EQ(user->autoState(), UserEntity::AutoState::ManualFromTrack);
    EXPECT_EQ(Run<int>("return Entities.InNearestDigRange(0.9, 0.2)"), 1);
    EXPECT_EQ(Run<int>("return Entities.InNearestDigRange(0.9, 0.3)"), 0);
    EXPECT_EQ(Run<int>("return Entities.GetNearbyPlayerRoleId().Length"), 0);
    EXPECT_THROW(Run("Entities.SetEntityState(" + std::to_string(EntityWorld::User) + ", 1, 'Dances')"), LuaError);
}

}
