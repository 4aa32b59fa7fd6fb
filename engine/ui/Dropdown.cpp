/*
 * Opens a list of choices over the rest of the interface and takes the choice back into the
 * widget. Show makes a clear object that fills the root canvas and a copy of the template, fills
 * one row for each option, places the list and selects the chosen row. The rows refer to their
 * owner and hand choice, cancel and tab back to it. Whether m_list is set decides what counts as
 * open, and Hide takes both objects away again.
 */
#include "engine/ui/Dropdown.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Raycaster.h"
#include "engine/ui/ScrollView.h"

namespace engine {

namespace {

// Above every panel.
constexpr int ListOrder = 30000;

// Gives the object a sorting order of its own, whatever its place in the tree. A canvas or
// raycaster that the template already carries is used again.
void PutAbove(const Ref<Object>& object, int order) {
    const Ref<Canvas> canvas = object->GetOrAddComponent<Canvas>();
    canvas->SetOverridesSorting(true);
    canvas->SetSortingOrder(order);
    object->GetOrAddComponent<CanvasRaycaster>();
}

}

void DropdownItem::Fields(FieldList& fields) {
    Selectable::Fields(fields);
    fields.Add("label", &DropdownItem::m_label);
    fields.Add("mark", &DropdownItem::m_mark);
}

void DropdownItem::SetParts(Ref<Text> label, Ref<Graphic> mark) {
    m_label = std::move(label);
    m_mark = std::move(mark);
}

void DropdownItem::Show(Dropdown& owner, int index, const std::string& text, bool isChosen) {
    m_owner = owner;
    m_index = index;
    if (m_label)
        m_label->SetText(text);
    // An unchosen row hides its mark with a tint of alpha 0; the object of the mark stays active.
    if (m_mark)
        m_mark->SetTint({1, 1, 1, isChosen ? 1.0f : 0.0f});
}

void DropdownItem::Choose() {
    if (!m_owner || !IsUsable())
        return;
    // SetValue tells listeners, who may destroy the widget or this row. The local reference does
    // not depend on the row, and is tested again before Hide.
    const Ref<Dropdown> owner = m_owner;
    owner->SetValue(m_index);
    if (owner)
        owner->Hide();
}

// Runs for the arrow keys and also when AddRows selects the chosen row, so a long list opens
// scrolled to the choice.
void DropdownItem::OnSelect(PointerEvent& event) {
    Selectable::OnSelect(event);
    if (const Ref<ScrollView> view = GetObject().GetComponentInParents<ScrollView>())
        view->BringIntoView(GetRectTransform());
}

void DropdownItem::OnMove(PointerEvent& event) {
    const Transform* const rows = GetTransform().Parent();
    // Up is +1 in y but rows count downwards, so up from row 3 leads to row 2. Up from row 0 gives
    // -1 and is ignored.
    const int next = GetTransform().SiblingIndex() - static_cast<int>(event.direction.y);
    if (event.step != 0 && m_owner) {
        // Hide destroys this row, so the owner is held in a local reference. Hiding first also
        // returns the selection to the widget, and the tab step goes on from there.
        const Ref<Dropdown> owner = m_owner;
        owner->Hide();
        if (owner)
            owner->OnMove(event);
    } else if (rows && next >= 0 && next < rows->ChildCount()) {
        if (const Ref<DropdownItem> row = rows->Child(next).GetObject().GetComponent<DropdownItem>())
            row->Select();
    }
}

// While the list is open a row is selected, so the cancel key arrives here and has to be passed
// on.
void DropdownItem::OnCancel(PointerEvent& event) {
    if (m_owner)
        m_owner->OnCancel(event);
}

void Dropdown::Fields(FieldList& fields) {
    Selectable::Fields(fields);
    fields.Add("options", &Dropdown::m_options);
    fields.Add("value", &Dropdown::m_value);
    fields.Add("caption", &Dropdown::m_caption);
    fields.Add("template", &Dropdown::m_template);
}

void Dropdown::Enabled() {
    Selectable::Enabled();
    ShowCaption();
}

void Dropdown::Disabled() {
    // The screen that catches clicks hangs below the root canvas, not below this widget, and would
    // stay behind without this.
    Hide();
    Selectable::Disabled();
}

void Dropdown::SetParts(Ref<Text> caption, Ref<RectTransform> list) {
    m_caption = std::move(caption);
    m_template = std::move(list);
    ShowCaption();
}

void Dropdown::SetOptions(std::vector<std::string> options) {
    m_options = std::move(options);
}

void Dropdown::SetValue(int value) {
    // Of three options, 7 becomes 2 and -1 becomes 0. Without options the inner max keeps the
    // upper limit at 0, as clamp needs limits in order.
    value = std::clamp(value, 0, std::max(static_cast<int>(m_options.size()) - 1, 0));
    const bool isNew = std::exchange(m_value, value) != value;
    // Also runs when the number is the same, because SetOptions may have put another text behind
    // it.
    ShowCaption();
    if (isNew)
        changed.Raise(value);
}

void Dropdown::ShowCaption() {
    // A negative value turns into a huge index here, so it shows an empty caption just like one
    // past the end.
    const auto index = static_cast<std::size_t>(m_value);
    if (m_caption)
        m_caption->SetText(index < m_options.size() ? m_options[index] : "");
}

void Dropdown::Show() {
    const Canvas* const canvas = FindCanvas();
    // The canvas is required here because PlaceList uses it without another test.
    if (!IsUsable() || IsOpen() || !m_template || m_options.empty() || !canvas)
        return;
    m_screen = Object::CreateWith<RectTransform>("Screen", &canvas->Root().GetTransform());
    auto& screen = static_cast<RectTransform&>(m_screen->GetTransform());
    screen.Fill();
    m_screen->SetLayer(GetObject().Layer());
    m_screen->AddComponent<Graphic>()->SetColour({1, 1, 1, 0});
    m_screen->AddComponent<EventTrigger>()->On(TriggerKind::Click).Add(Bind(this, [this](PointerEvent&) { Hide(); }));
    // One below the list: clicks on a row reach the row, and clicks beside the list land on the
    // screen.
    PutAbove(m_screen, ListOrder - 1);

    // The copy gets the parent of the template, so it starts at the same place; PlaceList measures
    // the gap to the widget from that.
    m_list = m_template->GetObject().Copy(m_template->Parent());
    PutAbove(m_list, ListOrder);
    m_list->SetActive(true);
    AddRows(static_cast<RectTransform&>(m_list->GetTransform()));
}

// The row of the template serves option 0 and is copied for the others. Show then sets owner,
// index, text and mark anew on each of them, so nothing carried over from the first row remains.
void Dropdown::AddRows(RectTransform& list) {
    const Ref<DropdownItem> first = m_list->GetComponentInChildren<DropdownItem>(Search::WithInactive);
    if (!first)
        return;
    RectTransform& firstRect = first->GetRectTransform();
    const float height = firstRect.Size().y;
    RectTransform* const content = RectTransform::Of(firstRect.Parent());
    Ref<DropdownItem> chosen;
    for (std::size_t i = 0; i < m_options.size(); ++i) {
        const Ref<DropdownItem> item = i == 0 ? first : first->GetObject().Copy(content)->GetComponent<DropdownItem>();
        item->GetRectTransform().Attach(Edge::OnTop, static_cast<float>(i) * height, height);
        item->Show(*this, static_cast<int>(i), m_options[i], static_cast<int>(i) == m_value);
        if (static_cast<int>(i) == m_value)
            chosen = item;
    }
    const float wanted = height * static_cast<float>(m_options.size());
    const Ref<ScrollView> view = m_list->GetComponent<ScrollView>();
    // What the list needs around its viewport. Ten rows of 30 want 300; a list of 110 with a
    // viewport of 100 adds 10, so 310 is asked for.
    const float frame = view ? list.Size().y - view->Viewport().Size().y : 0;
    if (content && content != &list)
        content->SetSize(Axis::Vertical, wanted);
    // Comes before the selection, because selecting scrolls the row into view and that depends on
    // the final height.
    PlaceList(list, wanted + frame);
    if (chosen)
        chosen->Select();
}

// As far from the widget as the template is: below it, or above where there is more room. What does not fit scrolls.
void Dropdown::PlaceList(RectTransform& list, float height) const {
    // Heights are compared in the space of the list's parent, where its size and position are set
    // too. Corner 0 is a lower one, corner 1 an upper one.
    const auto heightOf = [&list](const Vector3& corner) { return list.Parent()->ToLocal(corner).y; };
    const auto screen = static_cast<const RectTransform&>(FindCanvas()->Root().GetTransform()).WorldCorners();
    const auto own = GetRectTransform().WorldCorners();
    // Has to be measured before the list is resized or moved, while it still lies where the
    // template does.
    const float gap = heightOf(own[0]) - heightOf(list.WorldCorners()[1]);
    const float below = heightOf(own[0]) - heightOf(screen[0]) - gap;
    const float above = heightOf(screen[1]) - heightOf(own[1]) - gap;
    height = std::min(height, list.Size().y);
    // On a screen from 0 to 720 with the widget from 200 to 230 and a gap of 2, there is room for
    // 198 below and 488 above. A list of 300 opens upwards, with its top at 532.
    const bool opensUp = height > below && above > below;
    height = std::min(height, std::max(opensUp ? above : below, 0.0f));
    list.SetSize(Axis::Vertical, height);
    const float top = opensUp ? heightOf(own[1]) + gap + height : heightOf(own[0]) - gap;
    // The corner is read again after the resize, which may have moved the top edge. Shifting by
    // the difference works for any pivot.
    list.SetAnchoredPosition(list.AnchoredPosition() + Vector2(0, top - heightOf(list.WorldCorners()[1])));
}

void Dropdown::OnCancel(PointerEvent& event) {
    // Has to come before Hide, which makes IsOpen false. A closed dropdown leaves the event
    // unused, so the key stays free for others.
    event.isUsed |= IsOpen();
    Hide();
}

void Dropdown::Hide() {
    const bool wasOpen = IsOpen();
    for (Ref<Object>* const part : {&m_list, &m_screen}) {
        if (*part) {
            (*part)->SetActive(false);
            (*part)->Destroy();
        }
        *part = nullptr;
    }
    // The selected row is gone, so the selection returns to the widget. Hiding a closed dropdown
    // does not take the selection from another one.
    if (wasOpen && IsWorking())
        Select();
}

}
