/*
 * Keeps a line of text as whole characters with a caret and an anchor, and converts from and to
 * UTF-8 at its borders. Press turns keys into calls of MoveTo, EraseTo and SelectAll. Typing and
 * erasing both end in Insert, which replaces the selection and leaves the caret behind what was
 * added. Caret and anchor stay between 0 and the length, which the indexing relies on.
 */
#include "engine/ui/TextEditor.h"

#include "engine/base/Text.h"

namespace engine {

namespace {

// NextCharacter moves the position on, so the loop has no step of its own. "a", a tab and "b"
// become "ab".
std::u32string Decode(std::string_view text) {
    std::u32string characters;
    for (std::size_t at = 0; at < text.size();) {
        const char32_t character = NextCharacter(text, at);
        if (character >= ' ' && character != 0x7F)
            characters += character;
    }
    return characters;
}

std::string Encode(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters)
        AppendCharacter(text, character);
    return text;
}

// The first test also keeps large values from std::isalnum, which is defined just for those that
// fit an unsigned char. A run of Chinese letters therefore counts as one word.
bool IsWordPart(char32_t character) {
    return character > 0x7F || std::isalnum(static_cast<int>(character)) || character == '_';
}

}

std::string TextEditor::GetText() const {
    return Encode(m_text);
}

void TextEditor::SetText(std::string_view text) {
    m_text = Decode(text);
    if (m_limit > 0 && Length() > m_limit)
        m_text.resize(static_cast<std::size_t>(m_limit));
    m_caret = m_anchor = Length();
}

// A negative limit becomes 0, which means none. When text is cut, caret and anchor are pulled back
// to the new end.
void TextEditor::SetLimit(int limit) {
    m_limit = std::max(limit, 0);
    if (m_limit > 0 && Length() > m_limit) {
        m_text.resize(static_cast<std::size_t>(m_limit));
        m_caret = std::min(m_caret, Length());
        m_anchor = std::min(m_anchor, Length());
    }
}

std::string TextEditor::Selection() const {
    return Encode(std::u32string_view(m_text).substr(static_cast<std::size_t>(SelectionBegin()),
                                                     static_cast<std::size_t>(SelectionEnd() - SelectionBegin())));
}

void TextEditor::MoveTo(int position, bool selects) {
    m_caret = std::clamp(position, 0, Length());
    if (!selects)
        m_anchor = m_caret;
}

void TextEditor::SelectAll() {
    m_anchor = 0;
    m_caret = Length();
}

// Grows both ways from the position: in "ab cd", 1 selects 0 to 2. So does 2, just behind the
// word. Between two blanks the selection stays empty.
void TextEditor::SelectWordAt(int position) {
    m_anchor = m_caret = std::clamp(position, 0, Length());
    while (m_anchor > 0 && IsWordPart(m_text[static_cast<std::size_t>(m_anchor - 1)]))
        --m_anchor;
    while (m_caret < Length() && IsWordPart(m_text[static_cast<std::size_t>(m_caret)]))
        ++m_caret;
}

void TextEditor::Insert(std::string_view text) {
    std::u32string added = Decode(text);
    const int selected = SelectionEnd() - SelectionBegin();
    // The selected characters make room, since they are about to go: limit 5, length 4 and 2
    // selected leave room for 3. The rest of the added text is dropped.
    if (m_limit > 0)
        added.resize(std::min(added.size(), static_cast<std::size_t>(std::max(m_limit - Length() + selected, 0))));
    m_text.replace(static_cast<std::size_t>(SelectionBegin()), static_cast<std::size_t>(selected), added);
    // Caret and anchor have not moved yet, so SelectionBegin is still where the new text starts.
    MoveTo(SelectionBegin() + static_cast<int>(added.size()), false);
}

// Without a selection it first makes one up to the position, then inserts nothing in its place. At
// either end of the text the position may equal the caret, and nothing is erased.
void TextEditor::EraseTo(int position) {
    if (m_caret == m_anchor)
        MoveTo(position, true);
    Insert("");
}

int TextEditor::Next(int direction, bool byWords) const {
    const auto isWordPart = [this](int at) { return IsWordPart(m_text[static_cast<std::size_t>(at)]); };
    int at = m_caret;
    if (!byWords)
        return std::clamp(at + direction, 0, Length());
    // To the left, blanks go first and then the word: in "one two", 7 leads to 4. To the right it
    // is the word and then the blanks, so 0 leads to 4 as well.
    if (direction < 0) {
        while (at > 0 && !isWordPart(at - 1))
            --at;
        while (at > 0 && isWordPart(at - 1))
            --at;
        return at;
    }
    while (at < Length() && isWordPart(at))
        ++at;
    while (at < Length() && !isWordPart(at))
        ++at;
    return at;
}

bool TextEditor::Press(Key key, Modifiers modifiers) {
    const bool isLeft = key == Key::ArrowLeft;
    if (isLeft || key == Key::ArrowRight) {
        // Without shift the caret leaves a selection at its side.
        if (m_caret != m_anchor && !modifiers.isShift && !modifiers.isControl)
            MoveTo(isLeft ? SelectionBegin() : SelectionEnd(), false);
        else
            MoveTo(Next(isLeft ? -1 : 1, modifiers.isControl), modifiers.isShift);
        return true;
    }
    if (key == Key::Home || key == Key::End) {
        MoveTo(key == Key::Home ? 0 : Length(), modifiers.isShift);
        return true;
    }
    // With a selection, the place that Next finds is ignored and the selection goes.
    if (key == Key::Backspace || key == Key::Delete) {
        EraseTo(Next(key == Key::Backspace ? -1 : 1, modifiers.isControl));
        return true;
    }
    if (key == Key::A && modifiers.isControl) {
        SelectAll();
        return true;
    }
    return false;
}

}
