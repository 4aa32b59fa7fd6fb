#pragma once

#include "client/core/base/SingleManager.h"
#include "client/world/input/KeyInput.h"
#include "engine/input/Gestures.h"

namespace Ombrin {

// The stick and the mount button on the screen: whoever shows them raises these.
struct JoystickEvents {
    engine::Event<> moveStarted, moveEnded, mountClicked;
    engine::Event<engine::Vector3> moved;

    static JoystickEvents& Get() { return engine::Service<JoystickEvents>::Get(); }
};

// Fingers turn the game camera and bring it nearer, while it shows the world. A swipe that begins on the interface
// never does.
class JoystickInput : public engine::Mortal {
public:
    JoystickInput();

    // Where a finger came down, whatever else is off.
    engine::Event<engine::Vector3> OnTouchDownEvent;
    bool active = true;
    // How far a swipe turns, by the screen's height.
    void ModifyScreen_Reciprocal(float change, bool reset);
    void UpdateWheel() const;

private:
    void On_Pinch(const engine::Gesture& gesture, float sign) const;
    void On_SwipeStart(const engine::Gesture& gesture);
    void On_Swipe(const engine::Gesture& gesture) const;
    void On_SwipeEnd(const engine::Gesture& gesture) { m_swipeList.erase(gesture.finger); }
    bool IsListening() const;
    // It is not on the interface, and means the world.
    bool HearsFinger(int finger) const;

    std::set<int> m_swipeList;
    std::optional<float> m_screen_Reciprocal;
};

// Where raw input becomes movement. Listeners hear the stick on the screen and, on a desktop, the keys.
class CustomManager : public BaseSingle<CustomManager> {
public:
    enum class EInputState { Enable, Disable, Unknown };

    void OnInit() override;
    void DoUpdate(float frameTime) override;

    using MoveHandler = engine::Delegate<void(engine::Vector3)>;
    using Handler = engine::Delegate<void()>;
    void BindMoveStart(const Handler& handler);
    void BindMove(const MoveHandler& handler);
    void BindMoveEnd(const Handler& handler);
    void BindMountClick(const Handler& handler) { JoystickEvents::Get().mountClicked.Add(handler); }
    // By the keys alone.
    void BindSpeedModifer(const engine::Delegate<void(float)>& handler);
    void UnBindSpeedModifer(const engine::Delegate<void(float)>& handler);
    void UnBindMoveStart(const Handler& handler);
    void UnBindMove(const MoveHandler& handler);
    void UnBindMoveEnd(const Handler& handler);
    void UnBindMountClick(const Handler& handler) { JoystickEvents::Get().mountClicked.Remove(handler); }

    // Something else than the world hears the player: nothing that he does moves his character or the camera.
    void Rest(bool isResting);
    bool IsResting() const { return m_isResting; }
    // Whether fingers reach the camera.
    void EnterState(EInputState state);
    bool activeMove() const { return m_activeMove; }
    // None on a phone.
    Common::KeyInput* mCustomKeyInput() const { return m_keys.get(); }
    JoystickInput& touches();

private:
    void beginMove() { m_activeMove = true; }
    void endMove() { m_activeMove = false; }

    std::unique_ptr<Common::KeyInput> m_keys;
    std::unique_ptr<JoystickInput> m_touches;
    bool m_activeMove = false;
    bool m_isResting = false;
};

}
