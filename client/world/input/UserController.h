#pragma once

#include "engine/base/Math.h"
#include "engine/input/Gestures.h"
#include "engine/life/Delegate.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Turns input into what the player's character does: it goes where the stick points as the camera sees it, and touches
// whom the player taps. The character owns one while it lives.
class UserController : public engine::Mortal {
    using Vector3 = engine::Vector3;

public:
    engine::Delegate<void()> moveStartHandler, moveEndHandler, clickHandler;
    // Level, and no longer than 1.
    engine::Delegate<void(Vector3)> moveHandler;
    // A place on the ground.
    engine::Delegate<void(Vector3)> touchMoveHandler;

    UserController();
    ~UserController() override;

    void SetActive(bool isActive) { m_active = isActive; }
    // The camera looks at this body, so high over its feet.
    void SetPivotTran(const engine::Ref<engine::Transform>& body, float height);
    // Once a frame, by the character.
    void Update();

    // One decimal of each part; none of what is too short.
    static Vector3 DisposeResolution(Vector3 dir);

private:
    void On_JoystickMoveStart() { moveStartHandler(); }
    void On_JoystickMove(Vector3 dir);
    void On_JoystickMoveEnd() { moveEndHandler(); }
    void On_JoystickClick() { clickHandler(); }
    void OnTapped(const engine::Gesture& gesture);
    void Raycast(engine::Vector2 place) const;

    bool m_active = true;
    // Below the body.
    engine::Ref<engine::Object> m_pivot;
};

}
