#pragma once

#include "engine/input/Input.h"
#include "engine/life/Event.h"

namespace Ombrin::Common {

// What keys and the mouse can do. The numbers are those of stored key maps.
enum class ECustomEvent {
    Zero,
    One,
    Two,
    Three,
    Four,
    Five,
    Six,
    CloseAllUI,
    UniqueZero,
    UniqueOne,
    UniqueTwo,
    UniqueThree,
    MoveUp,
    MoveDown,
    MoveLeft,
    MoveRight,
    W,
    S,
    A,
    D,
    SpeedUp,
    SpeedDown,
    Escape,
    LogShow,
    PackShow,
    RideMount,
    ShowEntity,
    PickItem,
    TabKey,
    TestKey,
    XPKey,
    CameraSensitivityUp,
    CameraSensitivityDown,
    JoystickInputScreen_ReciprocalUp,
    JoystickInputScreen_ReciprocalDown,
    HidePlayerEntity,
    HideNpcEntity,
    Reset,
    Mouse0,
    Count
};

// Keyboard and mouse: they move the player, use his skills, and send him to where he clicks.
class KeyInput : public engine::Mortal {
    using Vector3 = engine::Vector3;

public:
    // The first key of several that are held begins a move, and the last one that is released ends it. The direction
    // grows with each key of a frame.
    engine::Event<> OnMoveDirectionStartEvent, OnMoveDirectionEndEvent;
    engine::Event<Vector3> OnMoveDirectionEvent;
    // Faster or slower, by a tenth each time: an aid for development, which releases lack.
    engine::Event<float> OnSpeedModifer;

    KeyInput();

    // The key of a slot, and what it does; a later call takes the place of an earlier one.
    using Handler = void (KeyInput::*)(ECustomEvent);
    void SetCustomEvent(ECustomEvent slot, engine::Key key, Handler down);

    bool active() const { return m_isActive; }
    // Whoever runs stops. A key that is still held afterwards begins anew.
    void SetActive(bool isActive);
    bool IsMoveing() const;
    void OnUpdate();

private:
    struct Slot {
        engine::Key key = engine::Key::None;
        Handler down = nullptr;
        bool isHeld = false;
    };

    void UpdateMove(ECustomEvent slot, Slot& state);
    void ReleaseMoves();
    void MoveStartInput();
    void MoveKeyDownInput(ECustomEvent slot);
    void MoveEndInput();
    void UpdateMouse();
    void OnMouse0(engine::Vector2 place);
    void SkillKeyInpt(ECustomEvent slot);
    void SpeedUpInput(ECustomEvent) { OnSpeedModifer.Raise(0.1f); }
    void SpeedDownInput(ECustomEvent) { OnSpeedModifer.Raise(-0.1f); }

    std::array<Slot, static_cast<std::size_t>(ECustomEvent::Count)> m_slots;
    Vector3 m_desiredDir{0};
    bool m_isActive = true;
    // The button went down on the free ground.
    bool m_isGroundPressed = false;
};

}
