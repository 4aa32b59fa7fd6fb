#pragma once

#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"

namespace engine {

class Dropdown;

// One row of an open list. The template's row carries one.
class DropdownItem : public Selectable, public PointerClickHandler, public SubmitHandler, public CancelHandler {
public:
    // The mark is seen on the chosen row.
    void SetParts(Ref<Text> label, Ref<Graphic> mark);
    void Show(Dropdown& owner, int index, const std::string& text, bool isChosen);

    void OnPointerClick(PointerEvent&) override { Choose(); }
    void OnSubmit(PointerEvent&) override { Choose(); }
    void OnSelect(PointerEvent& event) override;
    // The arrow keys stay in the list; the tab key leaves it.
    void OnMove(PointerEvent& event) override;
    void OnCancel(PointerEvent& event) override;
    static void Fields(FieldList& fields);

private:
    void Choose();

    Ref<Text> m_label;
    Ref<Graphic> m_mark;
    Ref<Dropdown> m_owner;
    int m_index = 0;
};

// Shows one of several texts and lets the player choose another from a list. The list is a copy of an inactive template
// that holds one row; it closes with a choice, with a click beside it, and with the escape key.
class Dropdown : public Selectable, public PointerClickHandler, public SubmitHandler, public CancelHandler {
public:
    Event<int> changed;

    // What shows the choice, and the inactive template of the list.
    void SetParts(Ref<Text> caption, Ref<RectTransform> list);
    const std::vector<std::string>& Options() const { return m_options; }
    // What is chosen and shown stays as it is until the next value is set.
    void SetOptions(std::vector<std::string> options);
    int Value() const { return m_value; }
    void SetValue(int value);
    Ref<Text> Caption() const { return m_caption; }

    void Show();
    void Hide();
    bool IsOpen() const { return static_cast<bool>(m_list); }

    void OnPointerClick(PointerEvent&) override { Show(); }
    void OnSubmit(PointerEvent&) override { Show(); }
    void OnCancel(PointerEvent& event) override;
    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    void ShowCaption();
    void AddRows(RectTransform& list);
    void PlaceList(RectTransform& list, float height) const;

    std::vector<std::string> m_options;
    int m_value = 0;
    Ref<Text> m_caption;
    Ref<RectTransform> m_template;
    // While it is open: the list, and what catches clicks beside it.
    Ref<Object> m_list, m_screen;
};

}
