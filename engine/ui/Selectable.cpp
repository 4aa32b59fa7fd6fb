/*
 * Keeps the state of a usable widget, shows it as a tint and passes the selection on. Pointer and
 * selection events set three flags, and ShowState turns these, together with IsUsable, into one
 * colour. Select only asks the event system; the widget's own flag changes in OnSelect and
 * OnDeselect. OnMove looks for the next widget among the usable ones, by direction or by tree
 * order, and scrolls it into view.
 */
#include "engine/ui/Selectable.h"

#include "engine/ui/CanvasParts.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/ScrollView.h"

namespace engine {

namespace {

// The centre of the rectangle, not the pivot, so that widgets with different pivots compare
// fairly.
Vector3 MiddleOf(const Selectable& one) {
    const RectTransform& rect = one.GetRectTransform();
    return rect.ToWorld({rect.GetRect().Centre(), 0});
}

std::vector<Ref<Selectable>> UsableOnes() {
    std::vector<Ref<Selectable>> all = Object::FindComponents<Selectable>();
    std::erase_if(all, [](const Ref<Selectable>& one) { return !one->IsWorking() || !one->IsUsable(); });
    return all;
}

// The nearest one that way; one that is off to the side counts as farther.
Ref<Selectable> Neighbour(const Selectable& from, Vector2 direction) {
    const Vector3 start = MiddleOf(from);
    // Turned with the widget, so that directions follow its own axes.
    const Vector3 way = from.GetTransform().Rotation() * Vector3(direction, 0);
    Ref<Selectable> best;
    float shortest = 1e30f;
    for (const Ref<Selectable>& other : UsableOnes()) {
        const Vector3 distance = MiddleOf(*other) - start;
        const float ahead = Dot(distance, way);
        // The distance divided by the cosine of the angle, for a direction of length 1. Of two
        // widgets 100 away, one straight ahead counts as 100, one 60 ahead and 80 aside as about
        // 167.
        const float length = SquaredLength(distance) / std::max(ahead, 1e-3f);
        // Drops what is beside or behind, and the widget itself, whose distance is 0.
        if (ahead > 1e-3f && length < shortest) {
            shortest = length;
            best = other;
        }
    }
    return best;
}

// In the order of the tree, and round at its ends.
Ref<Selectable> Successor(const Selectable& from, int step) {
    const std::vector<Ref<Selectable>> all = UsableOnes();
    const auto mine = std::ranges::find_if(all, [&](const auto& one) { return one.Get() == &from; });
    const auto count = static_cast<std::ptrdiff_t>(all.size());
    // Adding the count keeps a step back from the first from going below zero: with five widgets,
    // (0 - 1 + 5) % 5 is 4, the last. A widget that is not usable itself has no successor.
    return mine == all.end() ? Ref<Selectable>()
                             : all[static_cast<std::size_t>((mine - all.begin() + step + count) % count)];
}

}

void StateColours::Fields(FieldList& fields) {
    fields.Add("normal", &StateColours::normal);
    fields.Add("highlighted", &StateColours::highlighted);
    fields.Add("pressed", &StateColours::pressed);
    fields.Add("disabled", &StateColours::disabled);
    fields.Add("fadeSeconds", &StateColours::fadeSeconds);
}

void Selectable::Fields(FieldList& fields) {
    fields.Add("interactive", &Selectable::m_isInteractive);
    fields.Add("targetGraphic", &Selectable::m_targetGraphic);
    fields.Add("colours", &Selectable::colours);
}

void Selectable::SetInteractive(bool isInteractive) {
    m_isInteractive = isInteractive;
    ShowState();
}

bool Selectable::IsUsable() const {
    return m_isInteractive && CanvasGroup::AllowUse(GetRectTransform());
}

Ref<Graphic> Selectable::TargetGraphic() const {
    return m_targetGraphic ? m_targetGraphic : GetComponent<Graphic>();
}

void Selectable::SetTargetGraphic(Ref<Graphic> graphic) {
    m_targetGraphic = std::move(graphic);
    // The new graphic takes the present state without a fade.
    ShowState(true);
}

void Selectable::Select() {
    if (const Ref<EventSystem> events = EventSystem::Current())
        events->Select(GetObject());
}

void Selectable::Deselect() {
    const Ref<EventSystem> events = EventSystem::Current();
    // Clears the selection only while this object holds it, so another widget does not lose it.
    if (events && events->Selected().Get() == &GetObject())
        events->Select({});
}

void Selectable::ShowState(bool isAtOnce) {
    const Ref<Graphic> graphic = TargetGraphic();
    if (!graphic)
        return;
    // Who clicks sees what he does; who uses keys has to see where he is.
    const Ref<EventSystem> events = EventSystem::Current();
    const bool isLit = m_isOver || (m_isSelected && events && events->AreKeysUsed());
    // The order decides when several states hold: a pressed widget under the pointer shows the
    // pressed colour, and an unusable one the disabled colour whatever its flags say.
    const Colour& colour = !IsUsable()   ? colours.disabled
                           : m_isPressed ? colours.pressed
                           : isLit       ? colours.highlighted
                                         : colours.normal;
    graphic->FadeTint(colour, isAtOnce ? 0 : colours.fadeSeconds);
}

void Selectable::Disabled() {
    // Enabled shows the state but resets nothing; flags left set would bring the widget back lit
    // or pressed.
    m_isOver = m_isPressed = m_isSelected = false;
    Deselect();
    ShowState(true);
}

void Selectable::OnPointerEnter(PointerEvent&) {
    m_isOver = true;
    ShowState();
}

void Selectable::OnPointerExit(PointerEvent&) {
    m_isOver = false;
    ShowState();
}

void Selectable::OnPointerDown(PointerEvent&) {
    if (!IsUsable())
        return;
    // Set before Select, so that a state shown on the way already has the pressed colour.
    m_isPressed = true;
    Select();
    ShowState();
}

// Does not ask IsUsable: a widget switched off while held must still let go.
void Selectable::OnPointerUp(PointerEvent&) {
    m_isPressed = false;
    ShowState();
}

void Selectable::OnSelect(PointerEvent&) {
    m_isSelected = true;
    ShowState();
}

void Selectable::OnDeselect(PointerEvent&) {
    m_isSelected = false;
    ShowState();
}

void Selectable::OnMove(PointerEvent& event) {
    const Ref<EventSystem> events = EventSystem::Current();
    if (events && !events->AreKeysUsed())
        return;
    // A step goes through the tree order and wins over a direction.
    const Ref<Selectable> next = event.step != 0 ? Successor(*this, event.step) : Neighbour(*this, event.direction);
    if (!next)
        return;
    next->Select();
    const Ref<ScrollView> view = next ? next->GetObject().GetComponentInParents<ScrollView>() : Ref<ScrollView>();
    if (view)
        view->BringIntoView(next->GetRectTransform());
}

}
