#pragma once

#include "client/ui/game/figures/ModelPlace.h"
#include "client/ui/game/figures/StageEffect.h"
#include "client/ui/game/scenes/SceneGuest.h"
#include "engine/render/Camera.h"
#include "engine/ui/PointerEvent.h"

namespace Ombrin {

// One of the lights around a war soul. A click on it opens the panel for training.
class UIZhanhunPinItem : public engine::Component, public engine::PointerClickHandler {
public:
    void Show(const std::string& effect);
    // Lights up, and shows its effect in the end.
    void Upgrade(const std::string& activeEffect, const std::string& effect);
    void Hide();

    void OnPointerClick(engine::PointerEvent&) override;
    void EachFrame() override;
    void Destroyed() override { m_effect.Clear(); }

private:
    StageEffect m_effect;
    // While it lights up: what follows, and the seconds until then.
    std::string m_next;
    std::optional<float> m_left;
};

// A war soul, "zhanhun", on its stage: a creature at "instance" with ten lights around it, "pin_root/anim/pin_effect_0"
// and so on, of which as many burn as its grade says. How long its changes last stands in the configuration
// "zhanhun_config".
class UIZhanhunScene : public engine::Component, public SceneGuest {
public:
    void CreateInstance(std::int32_t npcId, std::int32_t afxId);
    void ShowPinEffect(int pinLv, const std::string& effect);
    // The last of them lights up, the others burn. Nothing when there are fewer.
    void PlayPinUpgradeEffect(int pinLv, const std::string& activeEffect, const std::string& effect);
    // The soul appears out of an effect.
    void PlayActiveEffect(const std::string& effect, std::int32_t npcId, std::int32_t afxId);
    // All lights go out; another soul appears, and its first light.
    void PlayUpgradeEffect(const std::string& effect, std::int32_t npcId, std::int32_t afxId,
                           const std::string& pinEffect, const std::string& pinActiveEffect);

    void Created() override;
    void Started() override;
    void EachFrame() override;
    void PanelsClosed() override;
    void Destroyed() override { PanelsClosed(); }

private:
    struct Soul {
        std::int32_t npcId, afxId;
        float left;
    };
    struct FirstPin {
        std::string effect, activeEffect;
        float left;
    };

    engine::Ref<engine::Transform> m_instanceRoot, m_upgradeEffectRoot;
    engine::Ref<engine::Camera> m_sceneCamera;
    // Absent ones keep their place.
    std::array<engine::Ref<UIZhanhunPinItem>, 10> m_pins;
    ModelPlace m_soul;
    StageEffect m_effect;
    std::optional<Soul> m_nextSoul;
    std::optional<FirstPin> m_nextPin;
};

}
