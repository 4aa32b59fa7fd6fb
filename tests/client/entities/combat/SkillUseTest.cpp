/*
 * Lets the player use a staged skill and choose targets, as input would. Skill use goes through
 * UseSkillModule, which picks the stage and may refuse, and a refused request waits in
 * SkillAutoUseModule. UserTargetMgr keeps the chosen target and shows its circle as an effect. The
 * fixture adds the sheets before it gives the player his skill list, which fills the slots.
 */
#include "client/characters/effects/FxManager.h"
#include "client/entities/combat/SkillSlotMgr.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/modules/SkillAutoUseModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/effect.pb.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

using namespace Common::Config;

// The player has one skill with three stages, 101 to 103, that is shown as soon as it is used.
class SkillUseTest : public FightWorld {
protected:
    static constexpr std::int32_t Skill = 7;

    // Stages count from 0 and their logic ids from 101, so stage 2 is 103. The single skill of the
    // list can then be used through slot 0.
    SkillUseTest() {
        world.AddSheet<CfgSkillSheet>("id: 7 skill_stage: [101, 102, 103]");
        for (int stage = 0; stage < 3; ++stage)
            world.AddSheet<CfgSkillLogicSheet>(engine::Format(
                "id: {0} skill_id: 7 skill_stage: {1} immediate_show: true is_need_target: true max_range: 3",
                101 + stage, stage));
        user = world.AnnounceUser();
        PBProto::PBSkillInfoList skills;
        skills.add_skillinfo_list()->set_skill_id(Skill);
        SkillSlotMgr::GetInstance().InitConfig(skills);
    }
    bool Use() { return user->useSkillModule()->UseSkillByID(Skill); }
    std::int32_t Shown() { return user->useSkillModule()->m_PreShowSkillLogicID; }

    engine::Ref<UserEntity> user;
};

TEST_F(SkillUseTest, ASkillGoesOnWithItsNextStageForTwoSeconds) {
    // After 103 the skill starts over with 101. Half a second between uses is enough for the next
    // one to be accepted and short enough to continue the series.
    for (const std::int32_t stage : {101, 102, 103, 101}) {
        EXPECT_TRUE(Use());
        EXPECT_EQ(Shown(), stage);
        world.Pass(0.5);
    }
    // Together with the last half second this makes 2.1, just over the limit, so 101 comes again
    // instead of 102.
    world.Pass(1.6);
    EXPECT_TRUE(Use());
    EXPECT_EQ(Shown(), 101);
}

TEST_F(SkillUseTest, WhatIsAskedForTooEarlyIsDoneAsSoonAsItCanBe) {
    EXPECT_TRUE(Use());
    EXPECT_FALSE(Use());
    EXPECT_EQ(Shown(), 101);
    EXPECT_TRUE(user->skillAutoUseModule()->HasTargetSkill());
    // Nobody asks again during this time. The remembered request is carried out by itself, moves
    // on to stage 102 and is then forgotten.
    world.Pass(0.4);
    EXPECT_EQ(Shown(), 102);
    EXPECT_FALSE(user->skillAutoUseModule()->HasTargetSkill());
}

TEST_F(SkillUseTest, ScriptsMayForbidTheSkillsOfSlots) {
    constexpr int Slot = 0;
    const auto forbid = [](const engine::ValueList& slots) {
        using namespace Common::ClientEvent;
        ClientEventManager::Raise(CE_TriggerSkillChange, slots);
    };
    // The names are separated by semicolons, and "Skill_0_0" is the one that blocks slot 0.
    forbid({"Skill_0_1;Skill_0_0;"});
    EXPECT_FALSE(user->useSkillModule()->UseSkillBySlot(Slot));
    // An event without values keeps the earlier ban. The next one replaces the list, and slot 0 is
    // free as it is no longer named.
    forbid({});
    EXPECT_FALSE(user->useSkillModule()->UseSkillBySlot(Slot)) << "nothing was said";
    forbid({"Skill_0_1"});
    EXPECT_TRUE(user->useSkillModule()->UseSkillBySlot(Slot));
}

TEST_F(SkillUseTest, ThePlayerGoesThroughHisTargets) {
    world.AnnounceWolf(6, "pos { x: 5 y: 0 z: 0 }");
    world.AnnounceWolf(5, "pos { x: 3 y: 0 z: 0 }");
    world.AnnounceWolf(8, "pos { x: 50 y: 0 z: 0 }");
    UserTargetMgr& targets = UserTargetMgr::GetInstance();
    // The nearest wolf comes first although it was announced second. After the one at 5 units it
    // goes back to the first, as the one at 50 is not chosen.
    for (const std::int32_t next : {5, 6, 5}) {
        targets.ChangeTarget();
        EXPECT_EQ(targets.GetTargetID(), next);
    }
    world.entities().GetEntity<NPCEntity>(5)->SetEntityState(EEntityStateType::EEntityState_Death);
    targets.OnEntityDie(5);
    // The choice is cleared and does not pass to the wolf that is still near.
    EXPECT_EQ(targets.GetTargetID(), 0);
}

TEST_F(SkillUseTest, ATargetStandsInTheCircleOfItsKind) {
    world.AddSheet<ConfEffect>(R"(id: 3 fx_Name: "spark" fx_RepeatMode: 1)");
    // An entry for the target's own kind overrides the general circle, and -1 means no circle. The
    // wolf counts as kind 0 here, so the entry for kind 9 changes nothing.
    const struct {
        const char* settings;
        std::size_t circles;
    } cases[] = {{"enemy_circle_id: 3", 1},
                 {"enemy_circle_id: 3 circle_ids { figure_type: 9 enemy_circle_id: -1 }", 1},
                 {"enemy_circle_id: 3 circle_ids { figure_type: 0 enemy_circle_id: -1 }", 0},
                 {"enemy_circle_id: -1 circle_ids { figure_type: 0 enemy_circle_id: 3 }", 1}};
    world.AnnounceWolf(5);
    world.Pass(0.2);
    for (const auto& [settings, circles] : cases) {
        world.SetConfig<CfgClientSettingConfig>("client_setting", engine::Format("common { {0} }", settings));
        UserTargetMgr::GetInstance().SetTargetForUserEntity(5);
        world.Pass(0.1);
        EXPECT_EQ(Common::FxManager::GetInstance().GetFxInstanceList(Common::EFxType::EFx_Monster).size(), circles)
            << settings;
        // Takes the circle away, so that the next case chooses the target anew under its own
        // settings.
        UserTargetMgr::GetInstance().SetTargetForUserEntity(0);
        world.Pass(0.1);
    }
}

}
