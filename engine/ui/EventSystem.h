#pragma once

#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/ui/Raycaster.h"

namespace engine {

// Turns input into events for widgets and colliders, and knows which widget is selected. It works in the input phase,
// after the input itself.
//
// A release brings up, then click, then drop and the end of the drag. The click also comes at the end of a drag, when
// the drag was that of the pressed object.
class EventSystem : public Component {
public:
    // The one that works, the first of several; the others wait. It can be absent.
    static Ref<EventSystem> Current();

    // How far a pointer has to go before a drag begins, in pixels of a screen that is 720 high. A finger is no steadier
    // on a finer one.
    float dragThreshold = 8;
    // Where the keys begin while nothing is selected.
    Ref<Object> firstSelected;

    Ref<Object> Selected() const { return m_selected; }
    // Tells the old one and the new one.
    void Select(const Ref<Object>& object);
    // Whether the player goes from widget to widget with the keys, and not with a pointer. Only then do they press what
    // is selected. The tab key begins it; the arrow keys may mean the game, and don't lead away from what was clicked.
    bool AreKeysUsed() const { return m_areKeysUsed; }
    // Whether a widget made use of the keys that leave it, or press it, in this frame.
    static bool TookKey();
    // Whether this finger, or the mouse, is over something of the interface. A finger that was lifted counts for the
    // rest of its frame.
    bool IsOverInterface(int pointer = Input::MouseFinger) const;
    // Whether its press was on something of the interface, wherever it is now.
    bool BeganOnInterface(int pointer) const;

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    struct Pointer {
        PointerEvent event;
        // Where it was at the last step, and whom it entered, from the inside out.
        Vector2 stepPosition{0};
        std::vector<Ref<Object>> entered;
        bool isLifted = false;
    };
    // The last press, by any pointer: a finger is another one each time.
    struct Click {
        Ref<Object> object;
        Vector2 position{0};
        double time = -1;
        int count = 0;
    };

    void Step();
    void Take(const KeyChange& change);
    void Take(const TypedText&) {}
    void Take(const ComposedText&) {}
    void Take(const AttitudeChange&) {}
    void Take(const MouseMove& move);
    void Take(const MouseButton& change);
    void Take(const WheelTurn& turn);
    void Take(const TouchChange& change);
    void Take(const FocusLoss&);

    void MoveSelection(PointerEvent event);
    Pointer& Find(int number);
    void Look(Pointer& pointer);
    void Enter(Pointer& pointer, const Ref<Object>& object);
    void Press(Pointer& pointer);
    int CountClicks(const PointerEvent& event);
    void Move(Pointer& pointer);
    void Release(Pointer& pointer, bool isClick);

    std::map<int, Pointer> m_pointers;
    Click m_lastClick;
    Ref<Object> m_selected, m_selectedByPress;
    bool m_isSelecting = false;
    bool m_areKeysUsed = false;
    bool m_tookKey = false;
    bool m_isShiftHeld = false;
    std::optional<PhaseStep> m_step;
};

}
