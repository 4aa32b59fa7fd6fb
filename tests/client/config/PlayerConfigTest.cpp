/*
 * Checks how player configuration is looked up: state machines built on other machines, weapon and
 * wing visibility, role templates, select and create entries, and XP skills by scene. Each test
 * writes protobuf text into a pack through the fixture, has the shared manager load it, and then
 * asks the lookups. Some tests ask once before any pack is open; those lines pin down the fallback
 * answers and must stay ahead of the first OpenConfig.
 */
#include "TestPacks.h"
#include "client/config/CfgPlayerExtensions.h"
#include "client/config/ConfFSMUtils.h"
#include "client/config/CurrentScene.h"
#include "client/config/PlayerConfigManager.h"
#include "schema/config/creature.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/xp.pb.h"

using namespace Ombrin;
using namespace Ombrin::Common;
using namespace Ombrin::Common::Config;

using StateMachineTest = TestPacks;
using PlayerConfigTest = TestPacks;

TEST_F(StateMachineTest, InheritsTheStatesThatItLacksFromLowerIds) {
    // Machine 5 follows basic id 3, and 3 follows 2. The ids 7, 0, -1 and 5 test what must be
    // passed over: a higher id, two that name no record, and the machine itself. Since ids only go
    // down, a chain cannot run in a circle.
    OpenSheet<ConfFSMInfo>({
        R"(id: 2 stateList { stateType: 1 animation: "2" } stateList { stateType: 4 animation: "2" })",
        R"(id: 3 basic_ids: 2 stateList { stateType: 1 animation: "3" } stateList { stateType: 3 animation: "3" })",
        R"(id: 5 basic_ids: [3, 7, 0, -1, 5] stateList { stateType: 3 animation: "5" })",
        R"(id: 7 stateList { stateType: 9 animation: "7" })",
    });
    const StateMachinePtr machine = ConfFSMUtils::GetConFsmInfo(5);
    ASSERT_TRUE(machine);
    std::map<std::int32_t, std::string> animations;
    for (const auto& [type, state] : machine->stateInfoMap())
        animations[type] = state->animation();
    // State 3 is machine 5's own and wins over the one in 3. State 1 comes from 3, which had
    // already covered the one in 2, and state 4 arrives from 2 over two steps. A state 9 here
    // would mean that 7 had been followed.
    EXPECT_EQ(animations, (std::map<std::int32_t, std::string>{{1, "3"}, {3, "5"}, {4, "2"}}));
    // States gathered from other machines written back into the shared record would make this 3
    // instead of 1.
    EXPECT_EQ(SheetCfgManager::GetInstance().GetSheetConfigByID<ConfFSMInfo>(5)->statelist_size(), 1)
        << "the stored record stays as it is";
    EXPECT_FALSE(ConfFSMUtils::GetConFsmInfo(6));
}

TEST_F(StateMachineTest, LaysOverOnlyWhatTheOtherMachineSets) {
    // Machine 2 spells out an empty animation, a speed of 1.0 and allowBrk false, yet none of
    // these may displace the values of machine 1. Only its audio, level, optionalStateType and
    // fly_animation get through.
    OpenSheet<ConfFSMInfo>({
        R"(id: 1 stateList { stateType: 1 animation: "run" ani_speed: 1.2 audio: 5 audio_weight: 30 allowBrk: true
                             optionalStateType: [1, 2] ride_animations: "a" })",
        R"(id: 2 stateList { stateType: 1 animation: "" ani_speed: 1.0 audio: 6 allowBrk: false level: 3
                             optionalStateType: 7 fly_animation: "swim" }
                 stateList { stateType: 8 animation: "dropped" })",
    });
    const StateMachinePtr machine = ConfFSMUtils::GetConFsmInfo(1);
    const StateMachinePtr swimming = ConfFSMUtils::MergeConfFSMInfo(machine, 2);
    // State 8 exists only in machine 2, so it is left out: the overlay changes states that the
    // base has and adds none.
    ASSERT_EQ(swimming->Info().statelist_size(), 1);
    // The list [1, 2] becomes 7 alone, so a repeated field is replaced and not appended to, while
    // ride_animations, which machine 2 leaves empty, keeps its entry. Comparing encoded records
    // covers the whole state, not just the fields one remembers to name.
    EXPECT_EQ(Encode(swimming->Info().statelist(0)),
              Encode(Parsed<ConfFSMStateInfo>(
                  R"(stateType: 1 animation: "run" ani_speed: 1.2 audio: 6 audio_weight: 30 allowBrk: true level: 3
                     optionalStateType: 7 ride_animations: "a" fly_animation: "swim")")));
    // The base keeps audio 5, so the merge worked on a copy and other users of the machine see no
    // change.
    EXPECT_EQ(machine->Info().statelist(0).audio(), 5);
    // With no machine 3 to lay over it, the very same pointer comes back. Without a base the
    // result is null, even though machine 2 exists.
    EXPECT_EQ(ConfFSMUtils::MergeConfFSMInfo(machine, 3), machine);
    EXPECT_FALSE(ConfFSMUtils::MergeConfFSMInfo(nullptr, 2));
}

TEST_F(StateMachineTest, ReplacesStatesByTheStateMap) {
    // A state passes through unchanged at each kind of miss: no configuration yet, no entry for
    // state 6 in map 1, and no map 2 at all.
    EXPECT_EQ(ConfFSMUtils::GetModifyState(1, 5), 5);
    OpenConfig<CfgStateMapConfig>("state_map_config", "state_map { id: 1 state { state_type: 5 target_type: 50 } }");
    EXPECT_EQ(ConfFSMUtils::GetModifyState(1, 5), 50);
    EXPECT_EQ(ConfFSMUtils::GetModifyState(1, 6), 6);
    EXPECT_EQ(ConfFSMUtils::GetModifyState(2, 5), 5);
}

TEST_F(PlayerConfigTest, HidesWeaponsAndWingsDuringTheirAnimations) {
    const PlayerConfigManager& players = PlayerConfigManager::GetInstance();
    // Before a configuration is open, weapons and wings count as shown.
    EXPECT_TRUE(players.GetWeaponActive(1, false, "sit"));
    EXPECT_TRUE(players.GetWingActive(1, "sit"));

    // The second entry for occupation 1 is a deliberate duplicate. The first one found decides, so
    // "jump" hides nothing.
    OpenConfig<CfgPlayerTempleteConfig>("role_templete_cfg", R"(
        hide_weapon_ani: "sit" ani_info { weapon_occu: 1 animation: "dance" xp_animation: "roar" }
        ani_info { weapon_occu: 1 animation: "jump" })");
    // "sit" hides weapon 2 although it has no ani_info, because hide_weapon_ani holds for each
    // weapon. The isXp flag selects the field to compare: for weapon 1 "dance" hides only without
    // it, and "roar" hides with it.
    const struct {
        std::int32_t weapon;
        bool isXp;
        const char* animation;
        bool isShown;
    } cases[] = {{2, false, "sit", false}, {1, false, "dance", false}, {1, true, "dance", true},
                 {1, true, "roar", false}, {2, false, "dance", true},  {1, false, "jump", true}};
    for (const auto& test : cases)
        EXPECT_EQ(players.GetWeaponActive(test.weapon, test.isXp, test.animation), test.isShown) << test.animation;

    OpenConfig<CfgAniDisableWing>("ani_disable_wing", R"(info { disable_type: 1 ani: "sit" })");
    // Type and animation must both match an entry; the next two lines change one of them at a
    // time.
    EXPECT_FALSE(players.GetWingActive(1, "sit"));
    EXPECT_TRUE(players.GetWingActive(1, "run"));
    EXPECT_TRUE(players.GetWingActive(2, "sit"));
}

TEST_F(PlayerConfigTest, FindsTheTemplateAndTheIdleAnimationOfAStyle) {
    const PlayerConfigManager& players = PlayerConfigManager::GetInstance();
    // "stand" is the built-in answer when no template can be found.
    EXPECT_EQ(players.GetPlayerUISceneDefaultAnim(3, 100), "stand");
    OpenSheet<CfgShenbing>({"id: 100 occu: 2", "id: 101 occu: 4"});
    OpenConfig<CfgPlayerTempleteConfig>("role_templete_cfg", R"(
        player_info { style: 3 default_weapon_occ: 1 gender_info { weapon_occu: 1 ui_scene_default_anim: "bow" }
                      gender_info { weapon_occu: 2 ui_scene_default_anim: "wave" } }
        born_fashions { fashion { id: 8 pos: 1 } fashion { id: 9 } })");
    // 0x103 holds 3 in its low byte and 1 above it, and still finds style 3, so the upper bits
    // take no part in the search.
    ASSERT_TRUE(players.GetCfgPlayerTemplate(0x103));
    EXPECT_EQ(players.GetCfgPlayerTemplate(0x103)->style(), 3);
    // Weapon 100 has occupation 2, hence "wave". Weapon 999 is not in the sheet, so
    // default_weapon_occ 1 steps in and gives "bow". Weapon 101 is known, but its occupation 4 has
    // no gender_info; it gets "stand" and not the default weapon's animation.
    EXPECT_EQ(players.GetPlayerUISceneDefaultAnim(3, 100), "wave");
    EXPECT_EQ(players.GetPlayerUISceneDefaultAnim(3, 999), "bow");
    EXPECT_EQ(players.GetPlayerUISceneDefaultAnim(3, 101), "stand");
    // Only the ids are carried over, in stored order; pos is dropped.
    EXPECT_EQ(players.GetPBRoleFashionView().ShortDebugString(), "show_data { id: 8 } show_data { id: 9 }");
}

TEST_F(PlayerConfigTest, FindsRolesToSelectAndToCreate) {
    const PlayerConfigManager& players = PlayerConfigManager::GetInstance();
    OpenSheet<CfgShenbing>({"id: 100 occu: 2", "id: 101 occu: 4"});
    OpenConfig<CfgCreatePlayerConfig>("chuangjue", R"(
        select_info { occu: 1 gender: 2 fsm_id: 10 ani_info { weapon_occu: 2 fsm_id: 20 } }
        create_info { occu: 1 gender: 2 style_info { style: 5 } }
        create_info { occu: 1 gender: 2 style_info { style: 6 } })");
    // Weapon 100 leads to occupation 2 and so to the special fsm_id 20. Occupation 4 of weapon 101
    // has no ani_info and falls back to the role's own 10. An unknown weapon gives 0 rather than
    // 10, as does a gender without an entry.
    EXPECT_EQ(players.GetSelectFsmID(1, 2, 100), 20);
    EXPECT_EQ(players.GetSelectFsmID(1, 2, 101), 10);
    EXPECT_EQ(players.GetSelectFsmID(1, 2, 999), 0);
    EXPECT_EQ(players.GetSelectFsmID(1, 1, 100), 0);
    EXPECT_TRUE(players.GetCreatePlayerStyleInfo(1, 2, 5));
    EXPECT_FALSE(players.GetCreatePlayerStyleInfo(1, 2, 6)) << "only the first entry of a role counts";
}

TEST_F(PlayerConfigTest, PicksTheXpSkillByScene) {
    const auto xp = Parsed<ConfXP>(R"(
        xp_skill { scene_type: 1 skill { occu: 1 active_skill: 10 } }
        xp_skill { scene_type: 1 skill { occu: 2 active_skill: 20 } }
        xp_skill { scene_type: 5 skill { occu: 1 active_skill: 50 } }
        default_skill { occu: 2 active_skill: 99 })");
    // Asked before a scene is set, so scene type 1 applies. The skill sits in the second block of
    // that type, which shows that the search goes on past the first.
    EXPECT_EQ(CfgPlayerExtensions::GetXpSkill(&xp, 2), 20);
    const auto scene = Parsed<CfgSceneSheet>("scene_type: 5");
    // The address of a local is handed over, so the record has to live until the last lookup
    // below.
    SetCurrentScene(&scene);
    EXPECT_EQ(CfgPlayerExtensions::GetXpSkill(&xp, 1), 50);
    // Scene type 5 lists nothing for occupation 2, so default_skill answers with 99 and not the 20
    // of scene type 1. Occupation 3 is in neither place and gives 0, like a null record.
    EXPECT_EQ(CfgPlayerExtensions::GetXpSkill(&xp, 2), 99);
    EXPECT_EQ(CfgPlayerExtensions::GetXpSkill(&xp, 3), 0);
    EXPECT_EQ(CfgPlayerExtensions::GetXpSkill(nullptr, 2), 0);
}
