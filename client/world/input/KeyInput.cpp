/*
 * Polls the keyboard and mouse once per frame and turns them into events, skill messages and
 * walks. Every action has a slot with its key; move slots are tracked as held or not, the others
 * fire once when their key goes down. OnUpdate drives all this, and the held flags decide which
 * key begins a move and which ends it. A short click on free ground takes another path, through a
 * ray cast to the controller that walks there.
 */
#include "client/world/input/KeyInput.h"

#include "client/config/CurrentScene.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/input/PointerRay.h"
#include "client/world/ways/AIController.h"
#include "client/world/ways/FlyManager.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"

namespace Ombrin::Common {

using engine::Input;
using engine::Key;
using engine::Vector3;

namespace {

// Relies on the digit keys having consecutive values: Digit(3) is three after Digit0.
constexpr Key Digit(int digit) {
    return static_cast<Key>(static_cast<int>(Key::Digit0) + digit);
}

// Must keep the order of the enumeration from MoveUp to D, since MoveKeyDownInput finds its row by
// subtraction: W is 16, MoveUp is 12, so W takes row 4.
constexpr struct {
    ECustomEvent slot;
    Key key;
    Vector3 direction;
} Moves[] = {
    {ECustomEvent::MoveUp, Key::ArrowUp, {0, 0, 1}},
    {ECustomEvent::MoveDown, Key::ArrowDown, {0, 0, -1}},
    {ECustomEvent::MoveLeft, Key::ArrowLeft, {-1, 0, 0}},
    {ECustomEvent::MoveRight, Key::ArrowRight, {1, 0, 0}},
    {ECustomEvent::W, Key::W, {0, 0, 1}},
    {ECustomEvent::S, Key::S, {0, 0, -1}},
    {ECustomEvent::A, Key::A, {-1, 0, 0}},
    {ECustomEvent::D, Key::D, {1, 0, 0}},
};

// What the bar of skills hears.
constexpr struct {
    ECustomEvent slot;
    Key key;
    ClientEvent::ClientEventID event;
} Skills[] = {
    {ECustomEvent::One, Digit(1), ClientEvent::CE_OnSkillAttack1},
    {ECustomEvent::Two, Digit(2), ClientEvent::CE_OnSkillAttack2},
    {ECustomEvent::Three, Digit(3), ClientEvent::CE_OnSkillAttack3},
    {ECustomEvent::Four, Digit(4), ClientEvent::CE_OnSkillAttack4},
    {ECustomEvent::Five, Digit(5), ClientEvent::CE_OnSkillAttack5},
    {ECustomEvent::Six, Digit(6), ClientEvent::CE_OnSkillAttack6},
    {ECustomEvent::Zero, Key::Space, ClientEvent::CE_OnSkillAttack0},
    {ECustomEvent::XPKey, Key('x'), ClientEvent::CE_OnXpClick},
};

// Holds only while the eight move slots stay adjacent in the enumeration.
bool IsMove(ECustomEvent slot) {
    return slot >= ECustomEvent::MoveUp && slot <= ECustomEvent::D;
}

bool IsTyping() {
    const engine::Ref<engine::EventSystem> events = engine::EventSystem::Current();
    const engine::Ref<engine::Object> selected = events ? events->Selected() : engine::Ref<engine::Object>();
    const auto field = selected ? selected->GetComponent<engine::InputField>() : engine::Ref<engine::InputField>();
    return field && field->IsWriting();
}

// Together with one of these a key is another one.
bool IsModified() {
    constexpr Key Modifiers[] = {Key::LeftShift,    Key::RightShift, Key::LeftControl,
                                 Key::RightControl, Key::LeftAlt,    Key::RightAlt};
    return std::ranges::any_of(Modifiers, &Input::IsHeld);
}

bool IsFlyDungeon() {
    return CurrentScene().client().map_type() == Config::EMap_FlyDungeon;
}

}

KeyInput::KeyInput() {
    // Moves get no handler, because OnUpdate sends their slots to UpdateMove instead.
    for (const auto& move : Moves)
        SetCustomEvent(move.slot, move.key, nullptr);
    for (const auto& skill : Skills)
        SetCustomEvent(skill.slot, skill.key, &KeyInput::SkillKeyInpt);
#ifndef NDEBUG
    // Where these aren't set, the slots keep Key::None and OnUpdate passes over them.
    SetCustomEvent(ECustomEvent::SpeedUp, Key::KeypadPlus, &KeyInput::SpeedUpInput);
    SetCustomEvent(ECustomEvent::SpeedDown, Key::KeypadMinus, &KeyInput::SpeedDownInput);
#endif
}

void KeyInput::SetCustomEvent(ECustomEvent slot, Key key, Handler down) {
    // The whole slot is replaced, so its held flag starts as false again. A slot outside the array
    // throws.
    m_slots.at(static_cast<std::size_t>(slot)) = {key, down};
}

bool KeyInput::IsMoveing() const {
    return std::ranges::any_of(
        Moves, [this](const auto& move) { return m_slots[static_cast<std::size_t>(move.slot)].isHeld; });
}

void KeyInput::OnUpdate() {
    // Starts from zero each frame, or directions would pile up from one frame to the next.
    m_desiredDir = Vector3(0);
    // While somebody types the keys are letters.
    if (!m_isActive || IsTyping()) {
        // Typing in the middle of a run ends it. Repeating this in later frames does nothing,
        // since no slot is held any more.
        ReleaseMoves();
        return;
    }
    const bool isPlain = !IsModified();
    // Applies to the one-shot keys alone: a move goes on with Shift held or when the interface
    // took the key.
    const bool isForGame = isPlain && !engine::EventSystem::TookKey();
    for (std::size_t i = 0; i < m_slots.size(); ++i) {
        const auto slot = static_cast<ECustomEvent>(i);
        if (m_slots[i].key == Key::None)
            continue;
        if (IsMove(slot))
            UpdateMove(slot, m_slots[i]);
        else if (isForGame && m_slots[i].down && Input::WentDown(m_slots[i].key))
            (this->*m_slots[i].down)(slot);
    }
    if (isPlain)
        UpdateMouse();
}

void KeyInput::UpdateMove(ECustomEvent slot, Slot& state) {
    // The frame in which a key goes down only begins the move; its direction follows from the next
    // frame on.
    const bool isHeld = Input::IsHeld(state.key);
    if (isHeld && state.isHeld) {
        MoveKeyDownInput(slot);
    } else if (isHeld) {
        // Comes before the flag is set, because MoveStartInput asks whether another key is already
        // held.
        MoveStartInput();
        state.isHeld = true;
    } else if (std::exchange(state.isHeld, false)) {
        MoveEndInput();
    }
}

void KeyInput::SetActive(bool isActive) {
    m_isActive = isActive;
    if (!isActive)
        ReleaseMoves();
}

void KeyInput::ReleaseMoves() {
    for (Slot& slot : m_slots) {
        // Each flag is cleared before the call. With W and D held, clearing W raises nothing as D
        // still counts, and clearing D raises the single end event.
        if (std::exchange(slot.isHeld, false))
            MoveEndInput();
    }
}

void KeyInput::MoveStartInput() {
    if (!IsMoveing())
        OnMoveDirectionStartEvent.Raise();
}

void KeyInput::MoveKeyDownInput(ECustomEvent slot) {
    // Listeners hear one event per held key, the last being the full sum: with W and D first (0,
    // 0, 1), then (1, 0, 1).
    m_desiredDir += Moves[static_cast<std::size_t>(slot) - static_cast<std::size_t>(ECustomEvent::MoveUp)].direction;
    // In a fly dungeon only the sideways part counts, and only its sign: the left arrow together
    // with A sums to -2 and is sent as -1.
    if (!IsFlyDungeon())
        OnMoveDirectionEvent.Raise(m_desiredDir);
    else if (m_desiredDir.x != 0)
        FlyManager::GetInstance().OnFlyDungeonDirChange({std::copysign(1.0f, m_desiredDir.x), 0, 0});
}

void KeyInput::MoveEndInput() {
    if (IsMoveing())
        return;
    // The zero vector tells the flight that no key steers it any more.
    if (IsFlyDungeon())
        FlyManager::GetInstance().OnFlyDungeonDirChange({});
    OnMoveDirectionEndEvent.Raise();
}

void KeyInput::UpdateMouse() {
    // Longer, or farther, is no click.
    constexpr double Seconds = 0.2;
    constexpr float Pixels = 11;
    // A new press is judged before its end is looked at, so one that begins and ends within a
    // single frame still works as a click.
    const engine::Touch* const press = Input::PointerPress();
    if (!press)
        return;
    // Whom it means has heard of it.
    if (press->isNew)
        m_isGroundPressed =
            !PointerRay::BeganOnInterface(press->finger) && PointerRay::FindCharacters(press->startPosition).empty();
    // The end of a press clears the flag even when it lasted too long or moved too far, so nothing
    // carries over to the next one.
    if (press->phase == engine::TouchPhase::Ended && std::exchange(m_isGroundPressed, false) &&
        Input::LeastDuration(*press) < Seconds && engine::Distance(press->startPosition, press->position) < Pixels)
        OnMouse0(press->position);
}

void KeyInput::OnMouse0(engine::Vector2 place) {
    AIController* const controller = AIControllerManager::UserController();
    if (!controller || !EntitiesForWorld::Get().User())
        return;
    const engine::LayerMask ground = engine::LayerMask::Of(LayerUtils::PointToObjectLayer) |
                                     engine::LayerMask::Of(LayerUtils::Ref_PointToObjectLayer) |
                                     engine::LayerMask::Of(LayerUtils::TerrainLayer);
    const std::vector<engine::RayHit> hits = PointerRay::Cast(place, ground);
    // Of surfaces above one another the highest is meant: hits at heights 2 and 5 give the one at
    // 5. Without hits this is the end iterator, and the click changes nothing.
    const auto highest = std::ranges::max_element(
        hits, [](const engine::RayHit& a, const engine::RayHit& b) { return a.point.y < b.point.y; });
    if (highest == hits.end())
        return;
    // The click overrides automatic walking, so that stops first, even if no destination is found
    // below.
    EntitiesForWorld::Get().StopTaskAutoTrack();
    CallLuaMethodManager::OnCallLuaMethod(ECLM_OnStopFindingPath);
    if (const std::optional<Vector3> destination = controller->FindTouchedPlace(highest->point))
        controller->DoMoveAction(*destination);
}

void KeyInput::SkillKeyInpt(ECustomEvent slot) {
    // One handler serves all the skill keys; the slot tells which event to raise.
    for (const auto& skill : Skills) {
        if (skill.slot == slot)
            ClientEvent::ClientEventManager::Raise(skill.event);
    }
}

}
