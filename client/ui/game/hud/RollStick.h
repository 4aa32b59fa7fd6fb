#pragma once

#include "client/ui/game/hud/HeldStick.h"

namespace Ombrin {

// Aims the player's roll. He holds its button, pulls to where he wants to go, and lets go. A ring around him shows the
// way meanwhile.
class RollStick : public engine::Mortal {
public:
    // The child "item_skill_roll" of the bar.
    void Init(const engine::Ref<engine::Object>& roll);
    void Update() const;
    // He does not roll after all.
    void Reset() { m_finger.Release(); }

    // Where it leads on the ground, as the camera sees it.
    static engine::Vector3 Direction(engine::Vector2 pull, engine::Quaternion view);

private:
    void OnSkillRollPressDown(engine::Vector2 place);
    void OnSkillRollDrag(engine::Vector2 movement);
    void OnSkillRollPressUp(bool isByFinger);
    void ShowJoyCon(bool isShown) const;
    void PlaceTouch(engine::Vector2 place) const;

    HeldStick m_finger{HeldStick::Taken::ByPress};
    engine::Ref<engine::Object> m_rollJoyConObj;
    engine::Ref<engine::Transform> m_rollJoyConTouch;
    float m_rollJoyConMaxDistance = 0;
    engine::Vector2 m_rollJoyConDragDelta{0};
    // While the button is held and the skill can be used.
    bool m_canUseRollSkill = false;
    std::vector<std::int32_t> m_rollEffectIDList;
};

}
