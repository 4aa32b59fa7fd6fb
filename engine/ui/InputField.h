#pragma once

#include "engine/input/InputEvent.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextEditor.h"

namespace engine {

enum class InputKind {
    Standard,
    AutoCorrected, // where the system's keyboard does that
    Password,      // shows a dot for each character and gives nothing to the clipboard
};

// A line of text that the player writes, from the keyboard or composed by an input method. The text it shows lies below
// a mask and moves so that the caret stays in sight.
class InputField : public Selectable,
                   public PointerClickHandler,
                   public PotentialDragHandler,
                   public DragHandler,
                   public UpdateSelectedHandler,
                   public SubmitHandler,
                   public CancelHandler {
public:
    // With the new text. `submitted` comes with the enter key, `ended` whenever the writing is over.
    Event<const std::string&> changed, submitted, ended;
    // The enter key clicks this, too: what sends the text.
    Ref<Object> sender;

    // What shows the text, and what is seen while there is none.
    void SetParts(Ref<Text> label, Ref<Graphic> placeholder);
    const std::string& GetText() const { return m_text; }
    void SetText(std::string_view text);
    // In characters; 0 for none.
    void SetCharacterLimit(int limit);
    InputKind Kind() const { return m_kind; }
    void SetKind(InputKind kind);
    // Selected and open for typing: keys mean letters then.
    bool IsWriting() const { return m_isWriting; }
    const TextEditor& Editor() const { return m_editor; }

    void OnPointerDown(PointerEvent& event) override;
    // Takes the click, so that nothing below the field does.
    void OnPointerClick(PointerEvent&) override {}
    void OnPotentialDrag(PointerEvent& event) override { event.usesThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnSelect(PointerEvent& event) override;
    void OnDeselect(PointerEvent& event) override;
    void OnMove(PointerEvent& event) override;
    void OnUpdateSelected(PointerEvent& event) override;
    void OnSubmit(PointerEvent& event) override;
    void OnCancel(PointerEvent& event) override;

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    void BeginWriting();
    void EndWriting();
    void TakeInput();
    void Take(const KeyChange& change);
    void UseClipboard(Key key);
    // Tells the editor's text when it is another one.
    void TextEdited();
    // What is seen: stars for a password, and what is being composed at its place.
    std::string ShownText() const;
    void ShowText();
    void ShowCaret();
    void DrawCaret(VertexList& mesh);
    // Moves the text under its mask.
    void ScrollLabel();
    bool IsBlinkOn() const;
    // The left edge of a character, in the label's space.
    float PlaceOf(int character) const;
    int CharacterAt(const PointerEvent& event) const;

    std::string m_text;
    int m_limit = 0;
    InputKind m_kind = InputKind::Standard;
    Ref<Text> m_label;
    Ref<Graphic> m_placeholder;

    TextEditor m_editor;
    // As of the key that is taken: several may go down and up in one frame.
    TextEditor::Modifiers m_modifiers;
    std::string m_composed;
    int m_composedCursor = 0;
    bool m_isWriting = false;
    // From the next frame on: the key that asks for it is no text.
    bool m_wantsToWrite = false;
    std::string m_textBefore;
    // Draws the caret and the selection behind the letters.
    Ref<MeshGraphic> m_caret;
    // How far the label is from its own place.
    float m_scroll = 0;
    double m_caretSince = 0;
    bool m_isCaretShown = false;
};

}
