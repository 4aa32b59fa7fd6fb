/*
 * Connects the fighting buttons with the player's character and redraws them when client events
 * tell of a change. OnStart finds the widgets by their paths and binds the touches,
 * OnRegisterUIEvent ties events to the refresh methods, and OnShow runs refreshes itself, so that
 * the bar is right before the first event comes. Methods that need the character ask FindUser
 * afresh and do without him when there is none. The names of the two attack icons are kept between
 * calls: InitOccuPuGong loads them, and ShowAttackSprite chooses one by the XP state.
 */
#include "client/ui/game/hud/UISkillBarPanel.h"

#include "client/characters/models/LingqiManager.h"
#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/config/XmlCfgManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/ui/framework/widgets/buttons/PressWidgets.h"
#include "client/ui/game/hud/SkillSlots.h"
#include "engine/frame/Clock.h"
#include "schema/config/xp.pb.h"

namespace Ombrin {

using namespace Common::ClientEvent;
using engine::Ref;

namespace {

// The attack, marry and XP paths serve the finger's touches as well as the events that press the
// same buttons, so an object renamed in the authored panel has to be renamed here too.
constexpr const char *AttackButton = "root/skill_root/item_skill_atk/Button",
                     *MarryButton = "root/skill_root/item_skill_marry/Button",
                     *XpSlider = "root/skill_root/item_skill_xp/Slider", *Ring = "root/skill_root/ak_root";

// The first four turn with the ring.
constexpr const char* Skills[UISkillBarPanel::m_SkillCount] = {
    "root/skill_root/ak_root/item_skill_0", "root/skill_root/ak_root/item_skill_1",
    "root/skill_root/ak_root/item_skill_2", "root/skill_root/ak_root/item_skill_3",
    "root/skill_root/item_skill_4",         "root/skill_root/item_skill_5"};

// Also false while there is no user, so callers then go on as with XP that isn't active.
bool IsXpActive() {
    return FindUser() && FindUser()->xp_status() == EXPStatusType::EXPStatus_Active;
}

// Keys and scripts press a button as a finger does, also one that is hidden: the player hears why he can't use it.
void PressButton(const Ref<engine::Object>& button) {
    if (!button)
        return;
    for (const auto& handler : button->GetComponents<engine::PointerClickHandler>()) {
        // Each handler gets an event of its own, so nothing that one of them changes in it reaches
        // the next.
        engine::PointerEvent click;
        click.pressTime = engine::Clock::UnscaledTime();
        handler.Get()->OnPointerClick(click);
    }
}

}

void UISkillBarPanel::Fields(engine::FieldList& fields) {
    // The names stand in the order of the UISkillBarType values, None before QQ.
    fields.Add("UIType", &UISkillBarPanel::UIType, {"None", "QQ"});
}

void UISkillBarPanel::OnStart() {
    InitOccuPuGong();
    InitSkills();
    InitXp();
    InitAuto();
    using Bar = UISkillBarPanel;
    using Listener = EventTriggerListener;
    // The six skill buttons are not in this table: their handlers need an index, so InitSkills
    // binds them one by one.
    BindTouches<Bar>({{AttackButton, &Listener::onClick, &Bar::OnSkillAttack_0},
                      {MarryButton, &Listener::onClick, &Bar::OnSkillMarry},
                      {"root/skill_root/item_change/Button", &Listener::onClick, &Bar::OnSkillChange},
                      {XpSlider, &Listener::onClick, &Bar::OnXpClick},
                      {"root/auto_btn", &Listener::onClick, &Bar::OnClickAutoBtn},
                      {"root/switch_btn", &Listener::onClick, &Bar::OnClickSwitchBtn}});
}

// Takes the icons of the god weapon's record, else those of the common settings. With neither, the
// names stay as they were, at first the defaults from the class.
void UISkillBarPanel::InitOccuPuGong() {
    // Generic, so that it takes either record as long as that has both icon fields.
    const auto take = [this](const auto& setting) {
        m_puGongNormal = setting.normal_attack();
        m_puGongXp = setting.xp_attack();
    };
    const Common::SettingMgr& settings = Common::SettingMgr::GetInstance();
    const UserEntity* const user = FindUser();
    if (const auto* const occupation = user ? settings.GetPogongBg(user->GodWeaponId()) : nullptr)
        take(*occupation);
    else if (const auto* const common = settings.common())
        take(*common);
}

void UISkillBarPanel::InitSkills() {
    for (int i = 0; i < m_SkillCount; ++i) {
        const std::string button = std::string(Skills[i]) + "/Button";
        // The item is fetched before the button is looked for, so a skill whose button is not
        // found still has its item and only goes without touches.
        m_uiSkillBarItems[static_cast<std::size_t>(i)] =
            ObjectCommonUtils::GetChildComponentOrAdd<UISkillBarItem>(GetObject(), Skills[i]);
        const Ref<Object> object = Child(button);
        if (!object)
            continue;
        EventTriggerListener& touches = EventTriggerListener::Get(*object);
        // The index is captured by value, as the handler runs long after the loop variable is
        // gone.
        touches.onClick.Add(engine::Bind(this, [this, i] { OnUseSkill(i); }));
        // The flag passed on says whether a long press asked for the tip. Hovering also needs the
        // exit bound, or the tip would stay when the mouse leaves the button.
        if (UIType == UISkillBarType::QQ) {
            touches.onEnter.Add(engine::Bind(this, [this, i] { ShowSkillTip(i, false); }));
            touches.onExit.Add(engine::Bind<&UISkillBarPanel::HideSkillTip>(this));
        } else {
            touches.onLongPress.Add(engine::Bind(this, [this, i] { ShowSkillTip(i, true); }));
        }
    }
    m_ring.Init(Child(Ring));
    m_arrowObj = Child("root/skill_root/bg");
    m_skillRollItem =
        ObjectCommonUtils::GetChildComponentOrAdd<UISkillBarItem>(GetObject(), "root/skill_root/item_skill_roll");
    m_skillMarryItem =
        ObjectCommonUtils::GetChildComponentOrAdd<UISkillBarItem>(GetObject(), "root/skill_root/item_skill_marry");
    m_roll.Init(Child("root/skill_root/item_skill_roll"));
    m_fly.Init(Child("root/skill_fly_root"));
}

void UISkillBarPanel::InitXp() {
    const Ref<engine::Object> slider = Child(XpSlider);
    m_skillXP = Child("root/skill_root/item_skill_xp");
    m_xpProgressSlider = Child<engine::Slider>(XpSlider);
    m_xpEffect = ObjectCommonUtils::GetChildComponent<UIFxController>(slider, "ui_effect");
    m_xpActiveEffect = ObjectCommonUtils::GetChildComponent<UIFxController>(slider, "active_effect");
    // Found before the early return below, so the attack icon can change even in a panel without
    // the XP slider.
    m_attackSprite = Child<RivexSprite>(AttackButton);
    if (!slider)
        return;
    EventTriggerListener& touches = EventTriggerListener::Get(*slider);
    if (UIType == UISkillBarType::QQ) {
        touches.onEnter.Add(engine::Bind(this, [this] { ShowXpTip(false); }));
        touches.onExit.Add(engine::Bind<&UISkillBarPanel::HideSkillTip>(this));
    } else {
        touches.onLongPress.Add(engine::Bind(this, [this] { ShowXpTip(true); }));
    }
}

void UISkillBarPanel::InitAuto() {
    const Ref<engine::Object> button = Child("root/auto_btn");
    m_autoBtn = button ? button->GetComponent<engine::Button>() : nullptr;
    // The order is that of the indices RefreshAutoBtn works out: 0 is "stop", 1 "active", 2
    // "pause". Change both together.
    constexpr std::array Faces = {"stop", "active", "pause"};
    for (std::size_t i = 0; i < Faces.size(); ++i)
        m_autoFaces[i] = ObjectCommonUtils::GetChildComponent<engine::Image>(button, Faces[i]);
}

void UISkillBarPanel::OnRegisterUIEvent() {
    using Bar = UISkillBarPanel;
    RegisterEvents<Bar>({{CE_User_AP_Change, &Bar::RefreshXp},
                         {CE_XPStatus_Change, &Bar::RefreshXpShow},
                         {CE_AutoState_Change, &Bar::RefreshAutoBtn},
                         {CE_FlyStatus_Change, &Bar::RefreshSkillFly},
                         {CE_RefreshSkillBarViewPanel, &Bar::RefreshSkill},
                         {GE_User_Level_Changed, &Bar::OnWingSkillRefresh},
                         {CE_SceneLoadFinished, &Bar::OnSceneLoaded},
                         {CE_RefreshSkillPuGong, &Bar::OnPuGongBgChange},
                         {CE_RefreshSkillChangeRota, &Bar::OnBaseSkillChange},
                         {CE_Active_Occu_Suc, &Bar::RefreshArrowBg},
                         {CE_Swim_Change, &Bar::OnFlySwimChange}});

    // Looks the button up once, at registration, and keeps the reference in the handler. For a
    // path that isn't found no event is registered.
    const auto press = [this](std::int32_t event, const std::string& path) {
        if (const Ref<engine::Object> button = Child(path))
            RegisterUIEvent(EUIEventType::UIEvent_Show, event,
                            engine::Bind(this, [button](const ClientEvent&) { PressButton(button); }));
    };
    press(CE_OnSkillAttack0, AttackButton);
    press(CE_OnXpClick, XpSlider);
    press(CE_OnSkillMarry, MarryButton);
    // Counts on consecutive event numbers: skill 0 answers to CE_OnSkillAttack1 and skill 5 to the
    // number five above it. An event put in between would press the wrong button.
    for (int i = 0; i < m_SkillCount; ++i)
        press(CE_OnSkillAttack1 + i, std::string(Skills[i]) + "/Button");
}

void UISkillBarPanel::OnShow() {
    RefreshSkill();
    RefreshAutoBtn();
    RefreshSkillFly();
    RefreshAutoBtnEnable();
    RefreshArrowBg();
    // Loads the icon names again, since the weapon they depend on may have changed after OnStart,
    // or there was no user then.
    OnPuGongBgChange();
    // Comes after RefreshSkill, which fills the ring.
    if (UIType != UISkillBarType::QQ)
        m_ring.HideSecond();
    OnFlySwimChange();
}

// One animation serves both ways: forward hides the bar, and backwards brings it back. The name of
// the state plays no part.
void UISkillBarPanel::ChangeHudState(const std::string&, bool show) {
    const auto hiding = Child<engine::TweenAnimation>("root");
    if (hiding && show)
        hiding->PlayBackwards();
    else if (hiding)
        hiding->PlayForward();
}

// Brings all skill slots up to date, then the roll, the marry skill and XP. Without a user the bar
// stays as it is.
void UISkillBarPanel::RefreshSkill() {
    const UserEntity* const user = FindUser();
    if (!user)
        return;
    for (int i = 0; i < m_SkillCount; ++i) {
        if (const auto& item = m_uiSkillBarItems[static_cast<std::size_t>(i)]) {
            // Slots count from 1 and the array from 0: item 0 takes slot 1, and item 5 takes slot
            // 6.
            item->TakeSlot(i + 1);
            if (i + 1 == LingqiManager::WingSkillSlotID())
                item->RefreshWingSkill();
        }
    }
    // With QQ the ring is left alone: it is not filled here, HideSecond is not called in OnShow,
    // and OnBaseSkillChange doesn't turn it.
    if (UIType != UISkillBarType::QQ)
        m_ring.Fill();
    if (m_skillRollItem) {
        // The slot is taken before HasSkill is asked, so that the visibility is decided after the
        // update. The roll shows only for a character who has the skill and neither flies nor is
        // transformed.
        m_skillRollItem->TakeSlot(HudSkills::Roll);
        ObjectCommonUtils::SetActive(m_skillRollItem,
                                     m_skillRollItem->HasSkill() && !user->isFlying() && !user->IsTransform());
    }
    if (m_skillMarryItem)
        m_skillMarryItem->TakeSlot(HudSkills::Marry);

    RefreshXpShow();
    // In both cases RefreshXpShow has just hidden the XP button, so its effects and slider need no
    // update.
    if (user->xp_status() == EXPStatusType::EXPStatus_Locked || user->IsTransform())
        return;
    if (m_xpActiveEffect && IsXpActive())
        m_xpActiveEffect->Play(true);
    else if (m_xpActiveEffect)
        m_xpActiveEffect->Stop();
    // Has to come before RefreshXp, which starts this effect again if the points suffice. The
    // other way round it would be stopped right after its start.
    if (m_xpEffect)
        m_xpEffect->Stop();
    RefreshXp();
}

// Changes only the visibility of the XP button. The scene, a transformation or a locked status can
// each hide it.
void UISkillBarPanel::RefreshXpShow() {
    const UserEntity* const user = FindUser();
    if (user)
        ObjectCommonUtils::SetActive(m_skillXP, !CurrentScene().forbid_use_xp() && !user->IsTransform() &&
                                                    user->xp_status() != EXPStatusType::EXPStatus_Locked);
}

void UISkillBarPanel::RefreshXp() {
    const UserEntity* const user = FindUser();
    // Without a user the maximum is 0, so the check that follows also guards the use of the user
    // below, besides the division.
    const int most = user ? user->propertyModule().maxAp() : 0;
    if (!m_xpProgressSlider || most <= 0)
        return;
    const int now = user->propertyModule().currentAp();
    // Both are made floats before the division: 30 of 120 points give 0.25, where whole numbers
    // would give 0.
    m_xpProgressSlider->SetValue(static_cast<float>(now) / static_cast<float>(most));
    ShowAttackSprite();
    const auto* const config =
        Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::ConfXP>("xp_config");
    // Shows that XP can be used: the points have reached the configured minimum and it isn't
    // running yet. The effect is only started here; RefreshSkill stops it.
    if (m_xpEffect && config && !IsXpActive() && now >= config->activexp_min_ap())
        m_xpEffect->Play(false);
}

// Without a user the names are loaded, but the picture on the button stays.
void UISkillBarPanel::OnPuGongBgChange() {
    InitOccuPuGong();
    if (FindUser())
        ShowAttackSprite();
}

void UISkillBarPanel::ShowAttackSprite() const {
    if (m_attackSprite)
        m_attackSprite->SetSprite(IsXpActive() ? m_puGongXp : m_puGongNormal);
}

void UISkillBarPanel::RefreshAutoBtn() {
    using enum UserEntity::AutoState;
    const UserEntity* const user = FindUser();
    // Needs all three faces. If one wasn't found, the button stays as authored rather than showing
    // no face in some state.
    if (!m_autoBtn || !user || std::ranges::count(m_autoFaces, nullptr) > 0)
        return;
    const UserEntity::AutoState state = user->autoState();
    // None gives face 0, following a task or fighting gives 1, and whatever other state there is
    // gives 2.
    const std::size_t shown = state == None ? 0 : state == AutoTaskTrack || state == AutoFight ? 1 : 2;
    for (std::size_t i = 0; i < m_autoFaces.size(); ++i)
        ObjectCommonUtils::SetActive(m_autoFaces[i], i == shown);
    // Keeps the button's graphic the same as the face that is visible.
    m_autoBtn->SetTargetGraphic(m_autoFaces[shown]);
}

void UISkillBarPanel::RefreshAutoBtnEnable() {
    ObjectCommonUtils::SetActive(m_autoBtn, !IsAutoFightClosed());
}

void UISkillBarPanel::RefreshSkillFly() {
    const UserEntity* const user = FindUser();
    if (!user)
        return;
    m_fly.Show(user->isFlying());
    // A roll without a skill is left alone here, as RefreshSkill has hidden it; landing must not
    // bring it back.
    if (m_skillRollItem && m_skillRollItem->HasSkill())
        ObjectCommonUtils::SetActive(m_skillRollItem, !user->isFlying() && !user->IsTransform());
}

void UISkillBarPanel::OnWingSkillRefresh() {
    const int slot = LingqiManager::WingSkillSlotID();
    // Slot 5 is item 4, while a slot such as 0 or 7 is not on the bar and gives an empty
    // reference. The choice yields a copy of the reference, which lives as long as the name bound
    // to it.
    const auto& item = slot >= 1 && slot <= m_SkillCount ? m_uiSkillBarItems[static_cast<std::size_t>(slot) - 1]
                                                         : Ref<UISkillBarItem>();
    if (item && FindUser()) {
        item->TakeSlot(slot);
        item->RefreshWingSkill();
    }
}

void UISkillBarPanel::OnBaseSkillChange() {
    if (UIType != UISkillBarType::QQ)
        m_ring.Turn(SkillDragEvent::m_RightFlag);
}

void UISkillBarPanel::RefreshArrowBg() {
    // The background shows from two active occupations on; with one there is nothing to change to.
    ObjectCommonUtils::SetActive(m_arrowObj, CallLuaMethodManager::GetUserActiveOccu() > 1);
}

// Asks again for what depends on the scene, such as whether XP is forbidden there, and resets the
// roll and releases the flying stick, so that no touch from before the change goes on.
void UISkillBarPanel::OnSceneLoaded() {
    RefreshAutoBtnEnable();
    RefreshXpShow();
    OnWingSkillRefresh();
    m_roll.Reset();
    m_fly.Release();
}

}
