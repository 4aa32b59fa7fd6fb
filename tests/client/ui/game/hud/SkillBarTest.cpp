/*
 * Drives the skill bar, its ring of old skills and the main window as a player, the server and
 * scripts would. Input comes as fingers, as a mouse or as client events, and the results are read
 * from three places: the skill that the user began, the Lua calls that were recorded, and which
 * parts are active. The bar looks things up when it starts or when an event tells it to, so a test
 * changes the data first and then raises the event.
 */
#include "HudFixture.h"
#include "client/config/CurrentScene.h"
#include "client/entities/combat/SkillSlotMgr.h"
#include "client/entities/modules/SkillCDModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/net/manager/MsgCodeDefine.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "client/ui/game/hud/SkillSlots.h"
#include "client/ui/game/hud/UIMainWindowPanel.h"
#include "client/ui/game/hud/UISkillBarPanel.h"
#include "engine/frame/Frame.h"
#include "engine/ui/Text.h"
#include "schema/config/client_setting.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

using namespace Common::ClientEvent;
using namespace Common::Config;
using engine::TouchPhase;

// A bar with the attack (skill 10), the skills 11 and 12 in the first two places, and the roll. Skill 11 has to wait
// for two seconds when it was used.
class SkillBarTest : public HudTest {
protected:
    static constexpr const char *First = "root/skill_root/ak_root/item_skill_0/Button",
                                *Second = "root/skill_root/ak_root/item_skill_1/Button",
                                *Third = "root/skill_root/ak_root/item_skill_2/Button";

    // The parts of the bar, the sheets, the user and the skills are all made before the bar itself
    // starts at the end.
    explicit SkillBarTest(UISkillBarType type = UISkillBarType::None) {
        // Skill and logic share one id, so a logic id can be compared with a skill's number. Each
        // skill triggers only its own wait of 2000 ms. Doubled braces are plain ones after Format.
        for (const int id : {10, 11, 12, 13, 14}) {
            world.AddSheet<CfgSkillSheet>(engine::Format("id: {0} skill_stage: {0} ui_info {{ icon: 'a' }}", id));
            world.AddSheet<CfgSkillLogicSheet>(engine::Format(
                "id: {0} skill_id: {0} immediate_show: true cd_info {{ need_cdinfo {{ self_cd_id: {0} }} "
                "trigger_cdinfo {{ self_cd_id: {0} self_cd_ms: 2000 }} }}",
                id));
        }
        attack = MakeButton("root/skill_root/item_skill_atk/Button", {1100, 0, 100, 100})->AddComponent<RivexSprite>();
        attack->m_SpriteAtlas = engine::MakeAsset<SpriteAsset>();
        // The attack's picture is chosen from this atlas by name, so the names must match those in
        // the settings of the weapon test.
        for (const char* const name : {"strike", "fan"}) {
            const auto picture = engine::MakeAsset<engine::Sprite>(engine::Texture2D::White());
            picture->SetName(name);
            attack->m_SpriteAtlas->sprites.push_back(picture);
        }
        MakeButton(First, {100, 0, 90, 90});
        MakeButton(Second, {200, 0, 90, 90});
        MakeButton(Third, {300, 0, 90, 90});
        // The shade and the seconds lie on top of the button. If they took hits, a tap at {150,
        // 40} would end at them.
        Make(std::string(First) + "/cd_image")->AddComponent<engine::Image>()->SetTakesHits(false);
        Make(std::string(First) + "/cd_time")->AddComponent<engine::Text>()->SetTakesHits(false);
        MakeButton("root/skill_root/item_skill_roll/Button", {800, 0, 90, 90});
        Make("root/skill_root/item_skill_roll/joycon", {0, 0, 90, 90});
        Make("root/skill_root/ak_root/item_skill_ot_2");
        MakeButton("root/skill_root/item_skill_marry/Button", {400, 0, 90, 90});
        MakeButton("root/skill_root/item_skill_xp/Slider", {500, 0, 90, 90});
        MakeButton("root/switch_btn", {600, 0, 90, 90});
        MakeButton("root/auto_btn", {700, 0, 90, 90})->AddComponent<engine::Button>();
        for (const char* const face : {"stop", "active", "pause"})
            Make(std::string("root/auto_btn/") + face)->AddComponent<engine::Image>()->SetTakesHits(false);

        user = world.AnnounceUser();
        PBProto::PBSkillInfoList skills;
        // Slot 0 is the attack, and slot n belongs to item_skill_(n - 1). Slot 3 stays empty, so
        // the third button is hidden at first.
        for (const auto& [id, slot] :
             {std::pair(10, 0), {11, 1}, {12, 2}, {13, HudSkills::Roll}, {14, HudSkills::Marry}}) {
            PBProto::PBUserSkillInfo& skill = *skills.add_skillinfo_list();
            skill.set_skill_id(id);
            skill.set_skill_slot(slot);
        }
        SkillSlotMgr::GetInstance().InitConfig(skills);
        CallLuaMethodManager::Register(ECLM_UseSkillBySlot, true);
        // The panel is off while the component is added, so UIType is set before the bar wakes.
        panel->SetActive(false);
        panel->AddComponent<UISkillBarPanel>()->UIType = type;
        panel->SetActive(true);
        world.Pass(0.1);
        // Drops the calls that starting up has made, so that a test hears only its own.
        world.lua().TakeCalls();
    }

    // Make() creates a path that is missing, so a misspelt path would be answered for a new
    // object.
    bool IsShown(const std::string& path) const { return Make(path)->IsActiveInScene(); }
    // The skill that the player has just begun; 0 for none.
    std::int32_t Used() {
        // Gives the press time to become a skill, then resets the field, so that each call tells
        // only of what began since the last one.
        world.Pass(0.3);
        return std::exchange(user->useSkillModule()->m_PreShowSkillLogicID, 0);
    }

    engine::Ref<UserEntity> user;
    engine::Ref<RivexSprite> attack;
};

TEST_F(SkillBarTest, TheAttackLooksAsTheWeaponDoes) {
    world.AddSheet<CfgShenbing>("id: 100 occu: 2");
    world.SetConfig<CfgClientSettingConfig>(
        "client_setting", "common { normal_attack: 'strike' } occu_pugong { occu: 2 normal_attack: 'fan' }");
    // Weapon 0 has no sheet, so the common picture is used. Weapon 100 belongs to occu 2, whose
    // own entry goes before the common one.
    for (const auto& [weapon, picture] : {std::pair(0, "strike"), {100, "fan"}}) {
        user->pbEntityData()->mutable_role_main_data()->set_shenbing_id(weapon);
        ClientEventManager::Raise(CE_RefreshSkillPuGong);
        ASSERT_TRUE(attack->GetImage()->GetSprite());
        EXPECT_EQ(attack->GetImage()->GetSprite()->Name(), picture);
    }
}

TEST_F(SkillBarTest, KeysAndFingersPressTheSameButtons) {
    EXPECT_TRUE(IsShown(First));
    EXPECT_FALSE(IsShown(Third));
    // The button covers x from 100 to 190, so this finger hits it. The events below stand for keys
    // and count the places from 1, with 0 for the attack.
    Tap({150, 40});
    EXPECT_EQ(Used(), 11);
    EXPECT_TRUE(world.lua().Heard("CallMethodFromCS.UseSkillBySlot()"));
    ClientEventManager::Raise(CE_OnSkillAttack2);
    EXPECT_EQ(Used(), 12);
    ClientEventManager::Raise(CE_OnSkillAttack0);
    EXPECT_EQ(Used(), 10);
    // Nothing is in its place.
    ClientEventManager::Raise(CE_OnSkillAttack3);
    EXPECT_EQ(Used(), 0);
    // Without manual operation, even a skill that has just worked does not start.
    user->m_EnableManualOperation = false;
    ClientEventManager::Raise(CE_OnSkillAttack0);
    EXPECT_EQ(Used(), 0);
}

TEST_F(SkillBarTest, ANewSkillIsShownOnce) {
    PBProto::PBSkillInfoList skills;
    PBProto::PBUserSkillInfo& skill = *skills.add_skillinfo_list();
    // The new list replaces the old one, and skill 12 moves from slot 2 to slot 3, the third
    // button.
    skill.set_skill_id(12);
    skill.set_skill_slot(3);
    SkillSlotMgr::GetInstance().InitConfig(skills);
    ClientEventManager::Raise(CE_RefreshSkillBarViewPanel);
    EXPECT_TRUE(IsShown(Third));
    EXPECT_FALSE(IsShown("root/skill_root/ak_root/item_skill_ot_2")) << "the ring does not turn";
}

TEST_F(SkillBarTest, OtherButtonsHaveTheirOwnUse) {
    // At x 440 is the marry button and at 640 the switch. The first passes the id of the skill in
    // its slot, 14.
    Tap({440, 40});
    Tap({640, 40});
    EXPECT_TRUE(world.lua().Heard("CallMethodFromCS.TryUseMarrySkill(14)"));
    EXPECT_TRUE(world.lua().Heard("CallMethodFromCS.SwitchOccu()"));
    Common::Config::CfgSceneSheet calm;
    calm.set_forbid_use_xp(true);
    SetCurrentScene(&calm);
    // The bar looks at the scene's rules when this event comes, so the scene has to be set before.
    ClientEventManager::Raise(CE_SceneLoadFinished);
    EXPECT_FALSE(IsShown("root/skill_root/item_skill_xp"));
    // The key still works while the button is hidden, and the player is told why nothing happens.
    ClientEventManager::Raise(CE_OnXpClick);
    EXPECT_TRUE(world.lua().Heard(engine::Format("CallMethodFromCS.ParseMsgCode({0}, {{}})", FORBID_XP)));
    // The same button starts and ends the automatic fight, and its face changes with the state.
    for (const bool isFighting : {true, false}) {
        Tap({740, 40});
        EXPECT_EQ(user->autoState() != UserEntity::AutoState::None, isFighting);
        EXPECT_EQ(IsShown("root/auto_btn/active"), isFighting);
        EXPECT_EQ(IsShown("root/auto_btn/stop"), !isFighting);
    }
    user->m_EnableManualOperation = false;
    Tap({740, 40});
    EXPECT_EQ(user->autoState(), UserEntity::AutoState::None);
}

TEST_F(SkillBarTest, WhoPressesLongReadsAboutASkill) {
    Finger(1, TouchPhase::Began, {250, 40});
    world.Pass(1.2);
    EXPECT_TRUE(world.lua().Heard("CallMethodFromCS.OnLongPressSkill(12)"));
    Finger(1, TouchPhase::Ended, {250, 40});
    // Longer than the wait of two seconds, and Used() then clears whatever the finger began, so
    // the next check is about the key alone.
    world.Pass(2.5);
    Used();
    ClientEventManager::Raise(CE_OnSkillAttack2);
    EXPECT_EQ(Used(), 12) << "a key is never pressed long";
    world.lua().TakeCalls();
    // The third button has no skill and is not shown, so holding a finger there tells nothing.
    Finger(1, TouchPhase::Began, {350, 40});
    world.Pass(1.2);
    EXPECT_THAT(world.lua().TakeCalls(), testing::Not(testing::Contains(testing::HasSubstr("OnLongPressSkill"))));
}

class MouseSkillBarTest : public SkillBarTest {
protected:
    // The type has to go through the base constructor, because the bar starts in there.
    MouseSkillBarTest() : SkillBarTest(UISkillBarType::QQ) {}
};

TEST_F(MouseSkillBarTest, WhoHoversReadsAboutASkill) {
    // Onto the second skill, off it, onto the XP slider and off again. The slider has no skill in
    // its slot, so it reports 0.
    for (const Vector2 place : {Vector2(250, 40), {250, 300}, {540, 40}, {540, 300}}) {
        engine::Input::Feed(engine::MouseMove{place});
        world.Pass(0.02, 0.02);
    }
    std::vector<std::string> told = world.lua().TakeCalls();
    // Keeps the calls whose method ends in Skill; others may come in between.
    std::erase_if(told, [](const std::string& call) { return call.find("Skill(") == call.npos; });
    EXPECT_THAT(told, testing::ElementsAre("CallMethodFromCS.OnEnterSkill(12)", "CallMethodFromCS.OnExitSkill()",
                                           "CallMethodFromCS.OnEnterSkill(0)", "CallMethodFromCS.OnExitSkill()"));
}

TEST_F(SkillBarTest, ASkillShowsHowLongThePlayerHasToWait) {
    const auto shade = Make(std::string(First) + "/cd_image")->GetComponent<engine::Image>();
    const auto seconds = Make(std::string(First) + "/cd_time")->GetComponent<engine::Text>();
    // After 0.5 of 2 seconds, 1.5 are left: the shade is filled to 0.75 and the text shows whole
    // seconds, "2".
    user->skillCDModule().SetSkillCD(11, 2000);
    world.Pass(0.5, 0.01);
    EXPECT_NEAR(shade->FillAmount(), 0.75f, 0.02f);
    EXPECT_EQ(seconds->GetText(), "2");
    Tap({150, 40});
    EXPECT_EQ(Used(), 0);
    // With the tap and the 0.3 seconds of Used(), about 1.34 seconds have gone. Below one second
    // the text shows decimals.
    world.Pass(0.5, 0.01);
    EXPECT_THAT(seconds->GetText(), testing::StartsWith("0."));
    // Now about 2.14 seconds have gone, so the wait is over and the next tap works.
    world.Pass(0.8, 0.01);
    EXPECT_FALSE(shade->GetObject().IsActive());
    EXPECT_EQ(seconds->GetText(), "");
    Tap({150, 40});
    EXPECT_EQ(Used(), 11);
}

TEST_F(SkillBarTest, ARollThatIsHiddenMeanwhileIsNotUsed) {
    const std::string stick = "root/skill_root/item_skill_roll/joycon";
    EXPECT_FALSE(IsShown(stick));
    Finger(1, TouchPhase::Began, {840, 40});
    EXPECT_TRUE(IsShown(stick));
    Finger(1, TouchPhase::Moved, {1000, 300});
    // Loading a scene hides the stick while finger 1 is still down. The roll must let go of that
    // finger too, so that its late end finds nothing to finish.
    ClientEventManager::Raise(CE_SceneLoadFinished);
    EXPECT_FALSE(IsShown(stick));
    Finger(1, TouchPhase::Ended, {1000, 300});
    // Somebody else's finger can take it again.
    Finger(2, TouchPhase::Began, {840, 40});
    EXPECT_TRUE(IsShown(stick));
}

TEST_F(SkillBarTest, WingsThatAreStillToComeShowTheirSkill) {
    // Slot 3 holds no skill of the player, so the button can only come from this entry: from level
    // 5 on it shows skill 10 as locked.
    world.SetConfig<CfgWingConfig>("wing_config",
                                   "skill_slot_id: 3 skill_open_lv: 5 lock_skill_id: 10 lock_msg_code: 777");
    const auto refresh = [this](int level) {
        // The level is asked from Lua, so the function is replaced there; the event then makes the
        // bar ask again.
        world.lua().Run(engine::Format("CallMethodFromCS.GetUserLevel = function() return {0} end", level));
        ClientEventManager::Raise(GE_User_Level_Changed);
    };
    refresh(4);
    EXPECT_FALSE(IsShown(Third));
    refresh(5);
    EXPECT_TRUE(IsShown(Third));
    // A locked skill answers with its message and is not used.
    Tap({350, 40});
    EXPECT_EQ(Used(), 0);
    EXPECT_TRUE(world.lua().Heard("CallMethodFromCS.ParseMsgCode(777, {})"));
    Common::Config::CfgSceneSheet low;
    low.set_forbid_wing_skill(true);
    SetCurrentScene(&low);
    // The scene's ban goes before the level, which would be high enough.
    refresh(6);
    EXPECT_FALSE(IsShown(Third));
}

TEST(SkillRingTest, TheOldSkillsTurnAway) {
    const engine::Ref<engine::Object> object = engine::Object::Create("ak_root");
    for (int i = 0; i < SkillRing::m_SkillCountOt; ++i)
        engine::Object::Create("item_skill_ot_" + std::to_string(i), &object->GetTransform());
    const auto turning = object->AddComponent<engine::TweenAnimation>();
    // The animation must not play by itself, as the ring decides when to start it.
    turning->kind = engine::TweenKind::LocalRotate;
    turning->playsOnCreation = false;
    SkillRing ring;
    ring.Init(object);
    const auto angle = [&] { return object->GetTransform().LocalEulerAngles().z; };
    ring.Turn(0);
    EXPECT_EQ(angle(), 0);
    // The ring first jumps half around, within the same call, and then turns back to 0 over the
    // next frames.
    ring.Turn(1);
    EXPECT_NEAR(angle(), 180, 0.01f);
    engine::Frame::Step(0.3);
    EXPECT_LT(angle(), 170) << "to the right, as the finger went";
    // Turns the other way: the angle climbs from 180 towards 360 where it fell towards 0 before.
    ring.Turn(2);
    engine::Frame::Step(0.3);
    EXPECT_GT(angle(), 190);
    engine::Frame::Step(1);
    // The end may read as 0 or as just under 360; remainder() maps both to near 0.
    EXPECT_NEAR(std::remainder(angle(), 360), 0, 0.01f);
}

class MainWindowTest : public HudTest {};

TEST_F(MainWindowTest, ScriptsShowAndHideItsParts) {
    const auto stick = Make("PRo_Rocker"), skills = Make("skillbar_panel"), battery = Make("battery_panel");
    panel->AddComponent<UIMainWindowPanel>();
    world.Pass(0.1);
    skills->SetActive(false);
    // Parts are split at semicolons and then into name and value. Empty parts, a name without a
    // value, three values and unknown names are skipped without stopping the rest; spaces and case
    // do not matter in " TRUE ".
    ClientEventManager::Raise(CE_HUDActiveChange,
                              {"PRo_Rocker,false;;battery_panel;a,b,c;nobody,true;skillbar_panel, TRUE "});
    EXPECT_FALSE(stick->IsActive());
    EXPECT_TRUE(skills->IsActive());
    EXPECT_TRUE(battery->IsActive());
    // Also while it is closed.
    panel->SetActive(false);
    // The window listens even while it is inactive. "yes" is not "true", so it hides the battery.
    // IsActive() asks for the part's own state, which a closed panel does not change.
    ClientEventManager::Raise(CE_HUDActiveChange, {"PRo_Rocker,true;battery_panel,yes"});
    EXPECT_TRUE(stick->IsActive());
    EXPECT_FALSE(battery->IsActive());
}

TEST_F(MainWindowTest, TheSkillBarMovesAwayAndBack) {
    const auto bar = Make("skillbar_panel/root");
    const auto hiding = bar->AddComponent<engine::TweenAnimation>();
    // The animation holds only the way out, to x 300; coming back has to restore the place from
    // before it.
    hiding->kind = engine::TweenKind::LocalMove;
    hiding->endVector = {300, 0, 0};
    hiding->playsOnCreation = false;
    panel->AddComponent<UIMainWindowPanel>();
    world.Pass(0.1);
    const float place = bar->GetTransform().LocalPosition().x;
    for (const bool isShown : {false, true}) {
        // A name that the window does not know must leave the bar alone.
        ClientEventManager::Raise(CE_HUDStateChange, {"nobody", isShown});
        ClientEventManager::Raise(CE_HUDStateChange, {"skillbar_panel", isShown});
        world.Pass(1.2);
        EXPECT_EQ(bar->GetTransform().LocalPosition().x, isShown ? place : 300);
    }
}

TEST_F(MainWindowTest, TheScreenGlowsWhileThePlayerIsStrong) {
    const auto glow = Make("xp_status_effect");
    glow->SetActive(false);
    UserEntity* const user = world.AnnounceUser();
    panel->AddComponent<UIMainWindowPanel>();
    world.Pass(0.1);
    for (const auto status : {EXPStatusType::EXPStatus_Active, EXPStatusType::EXPStatus_Normal}) {
        user->SetXpStatus(status);
        // Setting the status alone does not touch the glow while the window is open; the event
        // does.
        ClientEventManager::Raise(CE_XPStatus_Change);
        EXPECT_EQ(glow->IsActive(), status == EXPStatusType::EXPStatus_Active);
    }
    // The status changes while the panel is closed, and no event is raised. Opening has to read it
    // afresh.
    panel->SetActive(false);
    user->SetXpStatus(EXPStatusType::EXPStatus_Active);
    panel->SetActive(true);
    EXPECT_TRUE(glow->IsActive()) << "behind a window it began";
    // The new user begins without the status, and the window notices the change of user by itself.
    world.AnnounceUser();
    world.Pass(0.1);
    EXPECT_FALSE(glow->IsActive()) << "another role";
}

}
