#pragma once

#include "client/entities/combat/SkillSlotMgr.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "client/ui/framework/widgets/icons/UIRenderTextureAtlasIcon.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// The shade that turns over a skill that has to wait, and its seconds.
class CooldownFace {
public:
    CooldownFace() = default;
    CooldownFace(engine::Ref<engine::Image> image, engine::Ref<engine::Text> text)
        : m_image(std::move(image)), m_text(std::move(text)) {}

    // True while the player's cooldown runs. `seconds` is its whole length.
    bool Follow(std::int32_t cooldown, float seconds, bool writesText) const;
    void Hide() const;

    // "12" and, in the last second, "0.7".
    static std::string TextOf(double seconds);

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_text;
};

// One place on the bar of skills: what is in it, and whether the player has to wait for it.
class UISkillBarItem : public engine::Component {
public:
    // The game's time until which it takes no press.
    float m_PressTime = 0;

    bool HasSkill() const { return m_skillData.has_value(); }
    // Takes the player's skill of this place, and shows it. Without one it is hidden.
    void TakeSlot(int slot);
    // Of wings: hidden where the scene forbids it, and seen before there is one.
    void RefreshWingSkill();

    // With a word to the player.
    bool IsLocked() const;
    bool IsInCD() const;

    void Created() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("m_PressTime", &UISkillBarItem::m_PressTime); }

private:
    void Refresh();
    void ShowIcon(const std::string& icon) const;
    void HideCDShow();

    std::optional<SkillSlot> m_skillData;
    engine::Ref<engine::Object> m_skillBtnObj;
    engine::Ref<UIRenderTextureAtlasIcon> m_icon;
    engine::Ref<engine::Image> m_lockImage;
    engine::Ref<engine::Text> m_lockLevel, m_uiText;
    engine::Ref<RivexSprite> m_uiTextBg;
    engine::Ref<UIFxController> m_uiParticleController;
    CooldownFace m_cooldown;
    std::int32_t m_cd_ID = 0;
    float m_cooldownSeconds = 0;
    bool m_isNeedPlayCDEffect = false;
};

// The button of the flying skill.
class UIFlySkillItem : public engine::Component {
public:
    void SetCD(std::int32_t id, float seconds);

    void Created() override;
    void EachFrame() override;

private:
    CooldownFace m_cooldown;
    std::int32_t m_cdId = 0;
    float m_maxCDTime = 0;
    bool m_isNeedPlayCDEffect = false;
};

}
