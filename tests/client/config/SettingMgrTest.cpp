/*
 * Checks what the client settings answer when their file is absent, when it is open but lacks a
 * block, and when values are stored. Further tests cover the stop codes of path finding, the
 * attack images of a weapon's occupation and the services handed to the core. Each OpenConfig
 * replaces the former configuration in the same manager, so a test walks through its situations in
 * a fixed order.
 */
#include "client/config/SettingMgr.h"

#include "TestPacks.h"
#include "client/config/ConfigForCore.h"
#include "client/config/CurrentScene.h"
#include "client/core/neighbours/ConfigServices.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/static_string.pb.h"

#include <cfloat>

using namespace Ombrin;
using namespace Ombrin::Common;
using namespace Ombrin::Common::Config;

using SettingMgrTest = TestPacks;

TEST_F(SettingMgrTest, StandsInForAMissingConfigurationAndForAMissingBlock) {
    const SettingMgr& setting = SettingMgr::GetInstance();
    // Wraps a getter so that bool, integer and float results fit one table as double. The member
    // pointer is copied into the inner lambda because the parameter is gone by the time the lambda
    // runs.
    const auto Value = [&](auto value) {
        return [&setting, value] { return static_cast<double>((setting.*value)()); };
    };
    // The first two expectations are separate because some getters tell a missing file from a
    // missing block: xp_auto_time gives 0 without a file but 1.5 without its block. Fractions such
    // as 0.2f keep their suffix, since a float widened to double does not equal the double 0.2.
    const struct {
        const char* name;
        std::function<double()> value;
        double withoutConfiguration, withoutBlock, stored;
    } cases[] = {
        {"use_server_random_name", Value(&SettingMgr::use_server_random_name), 0, 0, 1},
        {"limit_player", Value(&SettingMgr::limit_player), 200, 200, 30},
        {"limit_msg", Value(&SettingMgr::limit_msg), 100, 100, 100},
        {"user_fx_player_cnt", Value(&SettingMgr::user_fx_player_cnt), 5, 5, 0},
        {"recover_auto_time", Value(&SettingMgr::recover_auto_time), 0, 0, 7},
        {"max_buff_afx_cnt", Value(&SettingMgr::max_buff_afx_cnt), 4, 4, 0},
        {"flush_interval", Value(&SettingMgr::flush_interval), 0.2f, 0.2f, 0},
        {"head_hide_flush_interval", Value(&SettingMgr::head_hide_flush_interval), 0, 0, 3},
        {"xp_auto_time", Value(&SettingMgr::xp_auto_time), 0, 1.5, 0},
        {"hide_ui_root", Value(&SettingMgr::hide_ui_root), 1, 1, 0},
        {"fly_sync_force", Value(&SettingMgr::fly_sync_force), 0, 1, 0},
        {"enable_skill_break_skill", Value(&SettingMgr::enable_skill_break_skill), 0, 1, 0},
        {"role_name_length", Value(&SettingMgr::role_name_length), 12, 12, 12},
        {"drop_height_limit", Value(&SettingMgr::drop_height_limit), FLT_MAX, FLT_MAX, 0},
        {"force_exit_time", Value(&SettingMgr::force_exit_time), 5, 5, 2.5},
        {"first_point_offset", Value(&SettingMgr::first_point_offset), 1.5, 1.5, 0},
        {"point_offset", Value(&SettingMgr::point_offset), 0.1f, 0.1f, 0},
        {"recalc_distance", Value(&SettingMgr::recalc_distance), 2, 2, 0},
        {"sample_dis", Value(&SettingMgr::sample_dis), 1, 1, 0},
        {"iOS_decrypt_lua", Value(&SettingMgr::iOS_decrypt_lua), 1, 1, 0},
        {"updateAppRetryTimes", Value(&SettingMgr::updateAppRetryTimes), 1, 1, 0},
        {"updateAppReadStreamSize", Value(&SettingMgr::updateAppReadStreamSize), 256, 256, 0},
        {"updateAppNeedFreeSpaceSize", Value(&SettingMgr::updateAppNeedFreeSpaceSize), 200, 200, 9},
        {"private_chat_num", Value(&SettingMgr::private_chat_num), 100, 100, 0},
        {"max_screen_fx_cache_num", Value(&SettingMgr::max_screen_fx_cache_num), 100, 100, 0},
    };

    // This pass must run before the first OpenConfig, as no later step returns to having no
    // configuration.
    for (const auto& test : cases)
        EXPECT_EQ(test.value(), test.withoutConfiguration) << test.name << " without a configuration";
    ASSERT_TRUE(setting.common());
    EXPECT_EQ(setting.common()->attack_reset_time(), 5);

    // Empty text parses to a record with no fields set: the configuration is there, its blocks are
    // not.
    OpenConfig<CfgClientSettingConfig>("client_setting", "");
    for (const auto& test : cases)
        EXPECT_EQ(test.value(), test.withoutBlock) << test.name << " without its block";
    EXPECT_FALSE(setting.common());

    OpenConfig<CfgClientSettingConfig>("client_setting", R"(
        common { use_server_random_name: true limit_player_cnt: 30 limit_msg_cnt: -5 user_fx_player_cnt: 0
                 recover_auto_time: 7 }
        opt_setting {} headInfo { hide_flush_interval: 3 } navmesh_setting { force_exit_time: 2.5 }
        update_app_setting { extra_size: 9 } customer_str { h5_url: "pay" })");
    for (const auto& test : cases)
        EXPECT_EQ(test.value(), test.stored) << test.name << " as stored";
    EXPECT_EQ(setting.H5Charge_Url(), "pay");
}

TEST_F(SettingMgrTest, DecidesWhichStopsCountWhileAPathIsFound) {
    const SettingMgr& setting = SettingMgr::GetInstance();
    // Without a configuration no stop is shielded and none is pushed.
    EXPECT_FALSE(setting.Shield_Stop(1, true));
    EXPECT_FALSE(setting.CanPushStopResult(1, true));

    // The two push lists work in opposite directions: no_push_ai_codes names exceptions,
    // push_nav_codes names what is admitted. So code 1 is pushed when it comes from the path
    // finder, where only 3 is excluded, but not from the navigation, whose list is empty here.
    OpenConfig<CfgClientSettingConfig>("client_setting", R"(find_path {
        enable_shield_stop: true shield_ai_code: [1, 2] enable_push_stop: true no_push_ai_codes: 3 })");
    EXPECT_TRUE(setting.Shield_Stop(2, true));
    // The shield list holds for codes of the path finder only; the same code 2 from the navigation
    // is not shielded.
    EXPECT_FALSE(setting.Shield_Stop(2, false));
    EXPECT_TRUE(setting.CanPushStopResult(1, true)) << "the path finder reports what is not listed";
    EXPECT_FALSE(setting.CanPushStopResult(3, true));
    EXPECT_FALSE(setting.CanPushStopResult(1, false)) << "the navigation reports only what is listed";

    OpenConfig<CfgClientSettingConfig>("client_setting",
                                       "find_path { enable_push_stop: true push_scene_limit: 40 push_nav_codes: 1 }");
    // Code 1 is listed now, but push_scene_limit ties pushing to scene 40 and no scene is set yet.
    // The same call succeeds once that scene is current.
    EXPECT_FALSE(setting.CanPushStopResult(1, false));
    const auto scene = Parsed<CfgSceneSheet>("id: 40");
    SetCurrentScene(&scene);
    EXPECT_TRUE(setting.CanPushStopResult(1, false));
}

TEST_F(SettingMgrTest, PicksAttackImagesByTheWeaponsOccupation) {
    OpenSheet<CfgShenbing>({"id: 100 occu: 2"});
    // Occupation 2 appears twice, and the first entry must win.
    OpenConfig<CfgClientSettingConfig>("client_setting", R"(
        occu_pugong { occu: 1 } occu_pugong { occu: 2 normal_attack: "first" } occu_pugong { occu: 2 })");
    // Weapon 99 is not in the sheet, so there is no occupation to search by and the result is
    // null. Weapon 100 leads to occupation 2.
    EXPECT_FALSE(SettingMgr::GetInstance().GetPogongBg(99));
    ASSERT_TRUE(SettingMgr::GetInstance().GetPogongBg(100));
    EXPECT_EQ(SettingMgr::GetInstance().GetPogongBg(100)->normal_attack(), "first");
}

TEST_F(SettingMgrTest, ServesTheCore) {
    // Has to come before ConfigServices::Get, which the core uses to reach these settings.
    InstallConfigForCore();
    EXPECT_EQ(ConfigServices::Get().PrivateChatLines(), 100);
    OpenConfig<CfgStaticString>("static_string", R"(info { key: "hour" value: "{0} h" })");
    // The text was opened after the installation and is found all the same, so the service looks
    // it up at the time of the call. The placeholder {0} is returned unfilled.
    EXPECT_EQ(ConfigServices::Get().GetStaticString("hour"), "{0} h");
}
