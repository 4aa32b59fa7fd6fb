/*
 * Turns the input of a frame into calls on handlers, and keeps the selection. Step runs in the
 * system that was enabled first: it forgets lifted pointers, hands each input event to a Take
 * overload, moves the pointers that are still there, and updates the selected object. Each pointer
 * keeps one PointerEvent that Press, Move and Release carry from press to click or drag. Keys go
 * to the selected object instead. Handlers may select, or disable this system, in the middle of
 * it, so state is mostly changed before they are told.
 */
#include "engine/ui/EventSystem.h"

#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/graphics/Graphics.h"

namespace engine {

namespace {

constexpr double ClickRowSeconds = 0.3;
constexpr float ClickRowPixels = 20;
constexpr float UsualHeight = 720;

struct DirectionKey {
    Key key;
    Vector2 direction;
};
constexpr DirectionKey Directions[] = {
    {Key::ArrowLeft, {-1, 0}}, {Key::ArrowRight, {1, 0}}, {Key::ArrowUp, {0, 1}}, {Key::ArrowDown, {0, -1}}};

// In the order of enabling. The first one works, and when it leaves, the next takes over.
std::vector<Ref<EventSystem>>& Working() {
    struct List {
        std::vector<Ref<EventSystem>> systems;
    };
    return Service<List>::Get().systems;
}

}

void EventSystem::Fields(FieldList& fields) {
    fields.Add("dragThreshold", &EventSystem::dragThreshold);
    fields.Add("firstSelected", &EventSystem::firstSelected);
}

Ref<EventSystem> EventSystem::Current() {
    return Working().empty() ? Ref<EventSystem>() : Working().front();
}

void EventSystem::Enabled() {
    Working().emplace_back(this);
    m_step.emplace(
        Phase::Input, [this] { Step(); }, 10);
}

void EventSystem::Disabled() {
    // Leaves the list first, so handlers told below no longer find this system as the current one.
    // The focus loss then ends open presses and drags, so widgets still hear of the release and
    // the exit.
    std::erase(Working(), Ref<EventSystem>(this));
    Take(FocusLoss());
    m_step.reset();
}

void EventSystem::Step() {
    if (Current().Get() != this)
        return;
    // Dropped one step after the lift, so later questions in the same frame still find the finger,
    // and no entry vanishes while a handler is being called for it.
    std::erase_if(m_pointers, [](const auto& entry) { return entry.second.isLifted; });
    m_tookKey = false;
    const std::vector<InputEvent> events = Input::Events();
    for (const InputEvent& event : events)
        std::visit([this](const auto& change) { Take(change); }, event);
    // Things move under a pointer that rests.
    for (auto& [number, pointer] : m_pointers) {
        if (!pointer.isLifted)
            Move(pointer);
    }
    PointerEvent event;
    Execute<&UpdateSelectedHandler::OnUpdateSelected>(m_selected, event);
    m_tookKey |= event.isUsed;
}

// Makes the pointer when it is new. A finger that returns in the frame of its lift starts blank,
// without the old press. References into the map stay valid when others are added.
EventSystem::Pointer& EventSystem::Find(int number) {
    Pointer& pointer = m_pointers[number];
    if (pointer.isLifted)
        pointer = {};
    pointer.event.pointer = number;
    return pointer;
}

void EventSystem::Take(const KeyChange& change) {
    // Shift is followed both down and up, so this has to stand before the return for released
    // keys.
    if (change.key == Key::LeftShift || change.key == Key::RightShift)
        m_isShiftHeld = change.isDown;
    if (!change.isDown)
        return;
    PointerEvent event;
    for (const auto& [key, direction] : Directions) {
        if (change.key == key)
            event.direction = direction;
    }
    if (change.key == Key::Tab)
        event.step = m_isShiftHeld ? -1 : 1;
    // Moving works on key repeats, so a held arrow goes on through the widgets. Submit and cancel
    // come after the test for repeats and happen once per press.
    if (event.step != 0 || event.direction != Vector2(0))
        MoveSelection(event);
    else if (change.isRepeat)
        return;
    else if (m_areKeysUsed && (change.key == Key::Return || change.key == Key::KeypadEnter || change.key == Key::Space))
        event.isUsed = Execute<&SubmitHandler::OnSubmit>(m_selected, event);
    else if (change.key == Key::Escape)
        Execute<&CancelHandler::OnCancel>(m_selected, event);
    m_tookKey |= event.isUsed;
}

void EventSystem::MoveSelection(PointerEvent event) {
    if (m_selected && m_selected->IsActiveInScene()) {
        // After a click an arrow key alone does not switch to the keys, but tab does. A widget
        // selected in another way than by the last press needs no tab.
        m_areKeysUsed |= event.step != 0 || m_selected != m_selectedByPress;
        Execute<&MoveHandler::OnMove>(m_selected, event);
    } else if (firstSelected) {
        // The first key only selects the starting widget; it does not also move on from it.
        m_areKeysUsed = true;
        Select(firstSelected);
    }
}

void EventSystem::Take(const MouseMove& move) {
    // Only stores the position. Several moves between two steps become one drag call with their
    // summed way, when Move runs at the next button change or at the end of the step.
    Find(Input::MouseFinger).event.position = move.position;
}

void EventSystem::Take(const MouseButton& change) {
    if (change.button != 0)
        return;
    Pointer& pointer = Find(Input::MouseFinger);
    // Brings the hit up to date before the press, and lets a last movement still count as a drag
    // before the release.
    Move(pointer);
    if (change.isDown)
        Press(pointer);
    else
        Release(pointer, true);
}

void EventSystem::Take(const WheelTurn& turn) {
    Pointer& pointer = Find(Input::MouseFinger);
    Look(pointer);
    pointer.event.scroll = turn.steps;
    ExecuteUpwards<&ScrollHandler::OnScroll>(pointer.event.hit.object, pointer.event);
    // The event lives as long as the pointer, so the turn would otherwise show up in later calls.
    pointer.event.scroll = Vector2(0);
}

void EventSystem::Take(const TouchChange& change) {
    const auto known = m_pointers.find(change.finger);
    const bool isDown = known != m_pointers.end() && !known->second.isLifted;
    // Drops a second beginning of a finger that is down, and moves or ends of one that is not.
    // After a focus loss, the rest of a touch is ignored this way.
    if (isDown == (change.phase == TouchPhase::Began))
        return;
    Pointer& pointer = Find(change.finger);
    pointer.event.position = change.position;
    if (change.phase == TouchPhase::Began) {
        // Otherwise the first step would measure a jump from the old position, or from zero for a
        // new finger.
        pointer.stepPosition = change.position;
        Move(pointer);
        Press(pointer);
    } else if (change.phase >= TouchPhase::Ended) {
        Move(pointer);
        // Only a true end clicks or drops; later phases just let go.
        Release(pointer, change.phase == TouchPhase::Ended);
        Enter(pointer, {});
        pointer.isLifted = true;
    }
}

void EventSystem::Take(const FocusLoss&) {
    // The release of the key may go to another window, which would leave shift stuck.
    m_isShiftHeld = false;
    for (auto& [number, pointer] : m_pointers) {
        Release(pointer, false);
        Enter(pointer, {});
        // A handler that ends this system runs with one of them.
        pointer.isLifted = true;
    }
}

void EventSystem::Look(Pointer& pointer) {
    const std::vector<PointerHit> hits = Raycaster::CastAll(pointer.event.position);
    pointer.event.hit = hits.empty() ? PointerHit() : hits.front();
}

// Compares the chains of parents before and now. Going from one button to another in the same
// panel exits the first and enters the second, while the panel hears nothing. The new chain is
// stored before handlers run, so a nested call starts from it.
void EventSystem::Enter(Pointer& pointer, const Ref<Object>& object) {
    std::vector<Ref<Object>> now;
    for (Transform* at = object ? &object->GetTransform() : nullptr; at; at = at->Parent())
        now.emplace_back(at->GetObject());
    const std::vector<Ref<Object>> before = std::exchange(pointer.entered, now);
    const auto isIn = [](const std::vector<Ref<Object>>& list, const Ref<Object>& one) {
        return std::ranges::find(list, one) != list.end();
    };
    for (const Ref<Object>& left : before) {
        if (!isIn(now, left))
            Execute<&PointerExitHandler::OnPointerExit>(left, pointer.event);
    }
    for (const Ref<Object>& entered : now) {
        if (!isIn(before, entered))
            Execute<&PointerEnterHandler::OnPointerEnter>(entered, pointer.event);
    }
}

void EventSystem::Press(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    event.pressPosition = event.position;
    event.pressTime = Clock::UnscaledTime();
    event.pressHit = event.hit;
    event.isDragging = false;
    event.usesThreshold = true;
    event.delta = Vector2(0);
    m_areKeysUsed = false;
    const Ref<Object> under = event.hit.object;
    // A press elsewhere, or on nothing, clears the selection. A press on the selected widget or a
    // child that leads to it keeps it.
    if (m_selected && FindHandler<SelectHandler>(under) != m_selected)
        Select({});
    event.clicked = FindHandler<PointerClickHandler>(under);
    event.dragged = FindHandler<DragHandler>(under);
    // Counted before OnPointerDown, so that handler can already tell a double press.
    event.clickCount = CountClicks(event);
    event.pressed = ExecuteUpwards<&PointerDownHandler::OnPointerDown>(under, event);
    // Read after OnPointerDown, where a widget may have selected itself. MoveSelection compares
    // with it.
    m_selectedByPress = m_selected;
    Execute<&PotentialDragHandler::OnPotentialDrag>(event.dragged, event);
}

int EventSystem::CountClicks(const PointerEvent& event) {
    const bool isInRow = event.clicked && event.clicked == m_lastClick.object &&
                         event.pressTime - m_lastClick.time < ClickRowSeconds &&
                         Distance(event.position, m_lastClick.position) < ClickRowPixels;
    m_lastClick = {event.clicked, event.position, event.pressTime, isInRow ? m_lastClick.count + 1 : 1};
    return m_lastClick.count;
}

void EventSystem::Move(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    event.delta = event.position - std::exchange(pointer.stepPosition, event.position);
    Look(pointer);
    Enter(pointer, event.hit.object);
    if (event.delta == Vector2(0) || !event.dragged)
        return;
    if (!event.isDragging) {
        const float way = Distance(event.position, event.pressPosition);
        // With the default of 8, a screen 1440 high needs 16 pixels of way. Screens below 720 stay
        // at 8.
        const float fineness = std::max(static_cast<float>(Screen::Height()) / UsualHeight, 1.0f);
        if (event.usesThreshold && way < dragThreshold * fineness)
            return;
        event.isDragging = true;
        Execute<&BeginDragHandler::OnBeginDrag>(event.dragged, event);
    }
    // The drag of another object takes the press and the click away.
    if (event.pressed != event.dragged)
        Execute<&PointerUpHandler::OnPointerUp>(std::exchange(event.pressed, {}), event);
    // An item inside a dragged container loses its click here; an object that is both clicked and
    // dragged keeps it.
    if (event.clicked != event.dragged)
        event.clicked = nullptr;
    Execute<&DragHandler::OnDrag>(event.dragged, event);
}

void EventSystem::Release(Pointer& pointer, bool isClick) {
    PointerEvent& event = pointer.event;
    const Ref<Object> under = event.hit.object;
    Execute<&PointerUpHandler::OnPointerUp>(event.pressed, event);
    // The handler is looked up again from what is under the pointer now, so ending on another
    // child of the same object still clicks. A drop is tried only when there was no click.
    if (isClick && event.clicked && FindHandler<PointerClickHandler>(under) == event.clicked)
        Execute<&PointerClickHandler::OnPointerClick>(event.clicked, event);
    else if (isClick && event.isDragging)
        ExecuteUpwards<&DropHandler::OnDrop>(under, event);
    if (event.isDragging)
        Execute<&EndDragHandler::OnEndDrag>(event.dragged, event);
    // Cleared after the calls, so handlers can still read who was pressed and dragged.
    event.pressed = event.clicked = event.dragged = nullptr;
    event.isDragging = false;
}

void EventSystem::Select(const Ref<Object>& object) {
    // A handler that selects something else while it is told has to wait its turn.
    if (m_selected == object || std::exchange(m_isSelecting, true))
        return;
    PointerEvent event;
    // The new object is stored before the old one hears of it. A call made from either handler
    // returns without effect and is not repeated later.
    const Ref<Object> before = std::exchange(m_selected, object);
    Execute<&DeselectHandler::OnDeselect>(before, event);
    Execute<&SelectHandler::OnSelect>(m_selected, event);
    m_isSelecting = false;
}

bool EventSystem::TookKey() {
    const Ref<EventSystem> events = Current();
    return events && events->m_tookKey;
}

bool EventSystem::IsOverInterface(int pointer) const {
    const auto found = m_pointers.find(pointer);
    // The object is tested too, as it may have been destroyed since the hit. BeganOnInterface
    // keeps its answer even then, because it reads just the flag of the press.
    return found != m_pointers.end() && found->second.event.hit.isInterface && found->second.event.hit.object;
}

bool EventSystem::BeganOnInterface(int pointer) const {
    const auto found = m_pointers.find(pointer);
    return found != m_pointers.end() && found->second.event.pressHit.isInterface;
}

}
