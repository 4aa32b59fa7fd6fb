#pragma once

#include "client/ui/game/hud/HeldStick.h"
#include "client/ui/game/hud/SkillButtons.h"

namespace Ombrin {

// The button of the flying skill. Pulled up or down it takes the player there.
class FlyStick : public engine::Mortal {
public:
    // The child "skill_fly_root" of the bar.
    void Init(const engine::Ref<engine::Object>& root);
    // Only who flies sees it.
    void Show(bool isFlying) const;
    // Air and water have their own icons.
    void ShowIcon() const;
    void Release() { m_finger.Release(); }

private:
    void OnFlySkill() const;
    void OnFlySkillDragStart(engine::Vector2 place);
    void OnFlySkillDrag(engine::Vector2 movement);
    void OnFlySkillDragEnd(bool isByFinger);
    void OnFlyingMoveStart(engine::Vector3 direction);
    void PlaceButton(float height) const;

    HeldStick m_finger{HeldStick::Taken::ByDrag};
    engine::Ref<engine::Object> m_flyRoot;
    engine::Ref<UIFlySkillItem> m_flySkillBtn;
    engine::Ref<RivexSprite> m_flySkillSprite;
    engine::Vector3 m_flyJoystickRestPos{0};
    float m_flyJoystickMaxDistance = 0;
    float m_flySkillDragDelta = 0;
    // The player hears once in a drag that he can't.
    bool m_canShowFlyMsgCode = true;
};

}
