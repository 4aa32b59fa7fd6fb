/*
 * Runs a text field: takes the frame's input events, passes them to the editor and shows the
 * result in a label, with a caret mesh behind it. The editor holds text, caret and selection;
 * m_text is the copy that is shown and told to listeners, and TextEdited brings it up to date
 * after an edit. BeginWriting and EndWriting bracket the session with the system's text input, and
 * input is taken only in between. Text being composed is kept apart from the editor and only mixed
 * in for display. Every change of text, caret or blink ends in ShowCaret, which also scrolls the
 * label.
 */
#include "engine/ui/InputField.h"

#include <cmath>

#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/TextInput.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Raycaster.h"

namespace engine {

namespace {

// One phase, seen or unseen; a whole blink takes twice as long.
constexpr double BlinkSeconds = 0.55;
constexpr float CaretWidth = 2;
// Of the font size.
constexpr float LineHeight = 1.2f;
constexpr Colour SelectionColour{0.25f, 0.5f, 0.95f, 0.55f};
constexpr std::string_view Hidden = "•";

bool IsEitherHeld(Key a, Key b) {
    return Input::IsHeld(a) || Input::IsHeld(b);
}

}

void InputField::Fields(FieldList& fields) {
    Selectable::Fields(fields);
    fields.Add("text", &InputField::m_text);
    fields.Add("characterLimit", &InputField::m_limit);
    fields.Add("kind", &InputField::m_kind, {"standard", "autoCorrected", "password"});
    fields.Add("label", &InputField::m_label);
    fields.Add("placeholder", &InputField::m_placeholder);
    fields.Add("sender", &InputField::sender);
}

void InputField::Enabled() {
    Selectable::Enabled();
    // Fields write to m_limit and m_text directly, so the editor learns of them here, the limit
    // before the text that it applies to.
    m_editor.SetLimit(m_limit);
    m_editor.SetText(m_text);
    ShowText();
}

void InputField::Disabled() {
    // Closes the text input and raises `ended` before the base is disabled; does nothing when
    // nobody was writing.
    EndWriting();
    Selectable::Disabled();
}

void InputField::SetParts(Ref<Text> label, Ref<Graphic> placeholder) {
    m_label = std::move(label);
    m_placeholder = std::move(placeholder);
    ShowText();
}

void InputField::SetText(std::string_view text) {
    m_editor.SetText(text);
    TextEdited();
}

void InputField::SetCharacterLimit(int limit) {
    m_limit = std::max(limit, 0);
    m_editor.SetLimit(m_limit);
    TextEdited();
}

void InputField::SetKind(InputKind kind) {
    m_kind = kind;
    ShowText();
}

void InputField::TextEdited() {
    std::string text = m_editor.GetText();
    // Compared before the move. The display is refreshed either way, since the caret may have
    // moved alone, but `changed` comes only with another text, and last, so that listeners find
    // label and text up to date.
    const bool isNew = text != m_text;
    m_text = std::move(text);
    ShowText();
    if (isNew)
        changed.Raise(m_text);
}

std::string InputField::ShownText() const {
    std::string text = m_text;
    if (m_kind == InputKind::Password) {
        text.clear();
        // One dot for each character, not each byte, so that places counted in characters fit the
        // dots too.
        for (std::size_t i = 0; i < m_editor.Characters().size(); ++i)
            text += Hidden;
    }
    if (!m_composed.empty()) {
        std::size_t at = 0;
        // The caret counts characters while insert wants bytes: behind "éa" the caret is 2 and the
        // offset 3.
        for (int i = 0; i < m_editor.Caret(); ++i)
            NextCharacter(text, at);
        text.insert(at, m_composed);
    }
    return text;
}

void InputField::ShowText() {
    const std::string text = ShownText();
    if (m_label) {
        m_label->SetRich(false);
        m_label->SetWraps(false);
        m_label->SetCutsHeight(false);
        m_label->SetText(text);
    }
    // The text includes what is being composed, so the placeholder goes with the first composed
    // letter. The tint hides it without a new mesh.
    if (m_placeholder)
        m_placeholder->SetTint({1, 1, 1, text.empty() ? 1.0f : 0.0f});
    ShowCaret();
}

void InputField::ShowCaret() {
    // The caret object is made at the first writing. Once it exists this goes on after writing,
    // too, to empty its mesh and bring the label home.
    if (!m_label || (!m_isWriting && !m_caret))
        return;
    const RectTransform& label = m_label->GetRectTransform();
    if (!m_caret) {
        const Ref<Object> object = Object::CreateWith<RectTransform>("Caret", label.Parent());
        // Takes the label's place among the siblings, so the label comes after it and is drawn
        // over it.
        object->GetTransform().SetSiblingIndex(label.SiblingIndex());
        m_caret = object->AddComponent<MeshGraphic>();
        m_caret->SetTakesHits(false);
    }
    VertexList mesh;
    if (m_isWriting) {
        // PlaceOf and DrawCaret read the generator, which must have laid out the text that was
        // just set.
        m_label->Generate();
        DrawCaret(mesh);
    }
    // Must come before the offsets are copied below, or the caret would stay behind when the
    // letters move.
    ScrollLabel();
    // Its mesh is made in the space of the letters.
    RectTransform& rect = m_caret->GetRectTransform();
    rect.SetPivot(label.Pivot());
    rect.SetAnchors(label.AnchorMin(), label.AnchorMax());
    rect.SetOffsets(label.OffsetMin(), label.OffsetMax());
    m_caret->SetMesh(std::move(mesh));
}

float InputField::PlaceOf(int character) const {
    const auto& characters = m_label->Generator().Characters();
    if (characters.empty())
        return m_label->GetRectTransform().GetRect().x;
    const auto index = static_cast<std::size_t>(character);
    // An index past the last letter means its right edge, where the caret stands at the end of the
    // text.
    return index < characters.size() ? characters[index].x : characters.back().x + characters.back().advance;
}

void InputField::DrawCaret(VertexList& mesh) {
    const std::vector<TextLine>& lines = m_label->Generator().Lines();
    const float height = static_cast<float>(m_label->FontSize()) * LineHeight;
    const float bottom =
        lines.empty() ? m_label->GetRectTransform().GetRect().Centre().y - height / 2 : lines[0].top - lines[0].height;
    // Here `high` is a height above `low`, while `from` and `to` are both places.
    const auto add = [&](float from, float to, float low, float high, Colour colour) {
        mesh.AddQuad({from, low, to - from, high}, {0, 0, 1, 1}, colour.To8());
    };
    const Colour ink = m_label->GetColour();
    const int caret = m_editor.Caret();
    // Composed text is underlined in place of a selection. It starts at the caret, and the
    // composing cursor counts from there.
    if (!m_composed.empty())
        add(PlaceOf(caret), PlaceOf(caret + static_cast<int>(CountCharacters(m_composed))), bottom - 1, 1, ink);
    else if (m_editor.SelectionBegin() != m_editor.SelectionEnd())
        add(PlaceOf(m_editor.SelectionBegin()), PlaceOf(m_editor.SelectionEnd()), bottom, height, SelectionColour);
    m_isCaretShown = IsBlinkOn();
    const float x = PlaceOf(caret + m_composedCursor);
    if (m_isCaretShown)
        add(x, x + CaretWidth, bottom, height, ink);
}

// While writing the caret is seen, and no room stays empty behind a long text; otherwise its beginning is.
void InputField::ScrollLabel() {
    RectTransform& rect = m_label->GetRectTransform();
    const RectTransform* const view = RectTransform::Of(rect.Parent());
    if (!view)
        return;
    // Where the label would be without scrolling; the places below are measured from it, so that
    // the old scroll does not count twice.
    const float home = rect.LocalPosition().x - m_scroll;
    const float first = view->GetRect().x, last = view->GetRect().Right() - CaretWidth;
    const float end = home + PlaceOf(static_cast<int>(m_label->Generator().Characters().size()));
    const float caret = home + PlaceOf(m_editor.Caret() + m_composedCursor);
    float scroll = 0;
    // Only a text wider than the view scrolls. In a view from 0 to 98, a text from 0 to 150 with
    // the caret at its end scrolls to -52. The caret can then go back to 52 without any movement,
    // and further left it pulls the text along. If the text shrinks to 120, the outer bound of
    // last - end gives -22 and closes the gap.
    if (m_isWriting && end - home - PlaceOf(0) > last - first)
        scroll = std::max(std::min(std::max(m_scroll, first - caret), last - caret), last - end);
    // Adds only the difference from the last scroll, so the label's own position is kept.
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector2(scroll - std::exchange(m_scroll, scroll), 0));
}

bool InputField::IsBlinkOn() const {
    // Counted from the last action, so the caret is seen right after each key or click: after 0.6
    // seconds it is off, after 1.2 on again.
    return std::fmod(Clock::UnscaledTime() - m_caretSince, BlinkSeconds * 2) < BlinkSeconds;
}

int InputField::CharacterAt(const PointerEvent& event) const {
    const auto point =
        m_label ? ScreenToLocal(m_label->GetRectTransform(), event.position, event.PressCamera().Get()) : std::nullopt;
    if (!point)
        return 0;
    const auto& characters = m_label->Generator().Characters();
    // The middle of a letter decides: one at 10 with an advance of 8 takes points before 14, later
    // ones go to the next. Behind the last letter the result is the number of characters.
    const auto after = std::ranges::find_if(
        characters, [&](const TextCharacter& character) { return point->x < character.x + character.advance / 2; });
    return static_cast<int>(after - characters.begin());
}

void InputField::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (IsSelected())
        BeginWriting();
    if (!m_isWriting)
        return;
    // Comes after BeginWriting, which selects everything; a single click replaces that with a
    // caret.
    const int character = CharacterAt(event);
    if (event.clickCount == 2)
        m_editor.SelectWordAt(character);
    else if (event.clickCount > 2)
        m_editor.SelectAll();
    else
        m_editor.MoveTo(character, IsEitherHeld(Key::LeftShift, Key::RightShift));
    m_caretSince = Clock::UnscaledTime();
    ShowCaret();
}

void InputField::OnDrag(PointerEvent& event) {
    if (!m_isWriting)
        return;
    m_editor.MoveTo(CharacterAt(event), true);
    ShowCaret();
}

void InputField::OnSelect(PointerEvent& event) {
    Selectable::OnSelect(event);
    BeginWriting();
}

void InputField::BeginWriting() {
    // Both selecting and pressing lead here, so a second call must not overwrite m_textBefore or
    // select everything again.
    if (m_isWriting || !IsUsable())
        return;
    m_isWriting = true;
    // Modifiers pressed before the writing began send no further event, so their present state is
    // read once.
    m_modifiers = {IsEitherHeld(Key::LeftShift, Key::RightShift), IsEitherHeld(Key::LeftControl, Key::RightControl)};
    m_textBefore = m_text;
    m_caretSince = Clock::UnscaledTime();
    m_editor.SelectAll();
    const Canvas* const canvas = FindCanvas();
    const auto corners = GetRectTransform().WorldCorners();
    const Vector2 low = WorldToScreen(corners[0], canvas ? canvas->EventCamera() : nullptr);
    const Vector2 high = WorldToScreen(corners[2], canvas ? canvas->EventCamera() : nullptr);
    TextInput::Get().Begin({low.x, low.y, high.x - low.x, high.y - low.y});
    ShowCaret();
}

void InputField::OnDeselect(PointerEvent& event) {
    Selectable::OnDeselect(event);
    EndWriting();
}

void InputField::EndWriting() {
    // The flag falls first, so that the end is handled once, and ShowText below draws no caret.
    if (!std::exchange(m_isWriting, false))
        return;
    TextInput::Get().End();
    // Dropped before ShowText, or the label would keep letters that never reached the text.
    m_composed.clear();
    m_composedCursor = 0;
    m_editor.MoveTo(m_editor.Caret(), false);
    ShowText();
    ended.Raise(m_text);
}

// The arrow keys to the side move the caret.
void InputField::OnMove(PointerEvent& event) {
    if (event.direction.x == 0)
        Selectable::OnMove(event);
}

void InputField::OnSubmit(PointerEvent&) {
    // Only noted here: OnUpdateSelected begins the writing after it has passed over the frame's
    // events, so the key that asked for it is not typed.
    m_wantsToWrite = !m_isWriting;
}

void InputField::OnCancel(PointerEvent& event) {
    event.isUsed |= m_isWriting;
    // During composition the key is used up, but belongs to the input method: text and writing
    // stay as they are.
    if (!m_isWriting || !m_composed.empty())
        return;
    // Put back before leaving, so that `ended` reports the old text.
    SetText(m_textBefore);
    Deselect();
}

void InputField::OnUpdateSelected(PointerEvent& event) {
    event.isUsed |= m_isWriting;
    TakeInput();
    if (std::exchange(m_wantsToWrite, false))
        BeginWriting();
    // Redraws for blinking only when the phase flips, not in each frame.
    if (m_isWriting && IsBlinkOn() != m_isCaretShown)
        ShowCaret();
}

void InputField::TakeInput() {
    const std::vector<InputEvent> events = Input::Events();
    for (const InputEvent& event : events) {
        // Asked for each event, because a key among them may end the writing; what follows is then
        // no text for this field.
        if (!m_isWriting)
            return;
        if (const auto* const key = std::get_if<KeyChange>(&event)) {
            Take(*key);
        } else if (const auto* const typed = std::get_if<TypedText>(&event)) {
            // Finished text takes the place of the composed one, which would otherwise be shown
            // beside it.
            m_composed.clear();
            m_composedCursor = 0;
            m_editor.Insert(typed->text);
            m_caretSince = Clock::UnscaledTime();
            TextEdited();
        } else if (const auto* const composed = std::get_if<ComposedText>(&event)) {
            m_composed = composed->text;
            m_composedCursor = composed->cursor;
            ShowText();
        } else if (std::holds_alternative<FocusLoss>(event)) {
            // The release of a held key may go elsewhere now, and a modifier would seem stuck.
            m_modifiers = {};
            // The input method forgets what was not chosen.
            m_composed.clear();
            m_composedCursor = 0;
            ShowText();
        }
    }
}

void InputField::Take(const KeyChange& change) {
    // Modifiers are followed before the return below, so that releases and keys during composition
    // count too.
    if (change.key == Key::LeftShift || change.key == Key::RightShift)
        m_modifiers.isShift = change.isDown;
    else if (change.key == Key::LeftControl || change.key == Key::RightControl)
        m_modifiers.isControl = change.isDown;
    // While something is composed the keys belong to the input method.
    if (!change.isDown || !m_composed.empty())
        return;
    m_caretSince = Clock::UnscaledTime();
    if (change.key == Key::Return || change.key == Key::KeypadEnter) {
        // Listeners get the text first, then the field is left, and the sender is clicked last.
        submitted.Raise(m_text);
        Deselect();
        PointerEvent click;
        Execute<&PointerClickHandler::OnPointerClick>(sender, click);
    } else if (m_editor.Press(change.key, m_modifiers)) {
        // Also reached when a key only moved the caret: the display follows, but `changed` stays
        // silent.
        TextEdited();
    } else if (m_modifiers.isControl) {
        UseClipboard(change.key);
    }
}

void InputField::UseClipboard(Key key) {
    if (key == Key::V) {
        m_editor.Insert(TextInput::Get().Clipboard());
        // Caret and anchor differ only while something is selected, so without a selection copying
        // leaves the clipboard alone.
        TextEdited();
    } else if ((key == Key::C || key == Key::X) && m_editor.Caret() != m_editor.Anchor()) {
        // Cutting from a password still erases the selection, but copies nothing.
        if (m_kind != InputKind::Password)
            TextInput::Get().SetClipboard(m_editor.Selection());
        if (key == Key::X)
            m_editor.EraseTo(m_editor.Caret());
        TextEdited();
    }
}

}
