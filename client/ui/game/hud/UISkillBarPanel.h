#pragma once

#include "client/ui/game/hud/FlyStick.h"
#include "client/ui/game/hud/HudPanel.h"
#include "client/ui/game/hud/RollStick.h"
#include "client/ui/game/hud/SkillRing.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"

namespace Ombrin {

// With a mouse the player hovers over skills, and on a touch screen he presses long, to read about them.
enum class UISkillBarType { None, QQ };

// What the player fights with: his attack, the skills around it, the roll, flying, and fighting by himself. It keeps
// nothing of the game: it shows what the player's character has, and asks that to act.
class UISkillBarPanel : public HudPanel {
public:
    static constexpr int m_SkillCount = 6;

    UISkillBarType UIType = UISkillBarType::None;

    void ChangeHudState(const std::string& activeName, bool show) override;
    void EachFrame() override { m_roll.Update(); }
    static void Fields(engine::FieldList& fields);

protected:
    void OnStart() override;
    void OnRegisterUIEvent() override;
    void OnShow() override;
    void OnClose() override {}
    void OnRemove() override {}

private:
    template <class T>
    using Ref = engine::Ref<T>;
    using Object = engine::Object;

    // The places of the authored panel.
    void InitOccuPuGong();
    void InitSkills();
    void InitXp();
    void InitAuto();

    // SkillBarUse.cpp: what the buttons do.
    void OnSkillAttack_0();
    void OnUseSkill(int index);
    void OnSkillMarry();
    void OnSkillChange();
    void OnXpClick();
    void OnClickAutoBtn();
    void OnClickSwitchBtn();
    void ShowSkillTip(int index, bool isLongPress);
    void ShowXpTip(bool isLongPress);
    void HideSkillTip();

    // What the bar shows.
    void RefreshSkill();
    void RefreshXpShow();
    void RefreshXp();
    void OnPuGongBgChange();
    void ShowAttackSprite() const;
    void RefreshAutoBtn();
    void RefreshAutoBtnEnable();
    void RefreshSkillFly();
    void OnFlySwimChange() { m_fly.ShowIcon(); }
    void OnWingSkillRefresh();
    void OnBaseSkillChange();
    void RefreshArrowBg();
    void OnSceneLoaded();

    std::array<Ref<UISkillBarItem>, m_SkillCount> m_uiSkillBarItems;
    SkillRing m_ring;
    Ref<UISkillBarItem> m_skillRollItem, m_skillMarryItem;
    RollStick m_roll;
    FlyStick m_fly;
    Ref<Object> m_arrowObj;

    Ref<Object> m_skillXP;
    Ref<engine::Slider> m_xpProgressSlider;
    Ref<UIFxController> m_xpEffect, m_xpActiveEffect;
    Ref<RivexSprite> m_attackSprite;
    std::string m_puGongNormal = "hud_putong", m_puGongXp = "hud_putong1";

    Ref<engine::Button> m_autoBtn;
    // By what the player does by himself: nothing, something, or something that his hand interrupts.
    std::array<Ref<engine::Image>, 3> m_autoFaces;
};

}
