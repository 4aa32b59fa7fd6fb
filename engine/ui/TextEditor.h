#pragma once

#include "engine/input/Key.h"

namespace engine {

// A line of text that is being written in: a caret, a selection, and what keys do to them. Positions count characters.
class TextEditor {
public:
    const std::u32string& Characters() const { return m_text; }
    std::string GetText() const;
    // The caret goes to the end.
    void SetText(std::string_view text);
    // The most characters; 0 for no limit.
    void SetLimit(int limit);

    int Caret() const { return m_caret; }
    // The selection runs from the anchor to the caret; they are equal when nothing is selected.
    int Anchor() const { return m_anchor; }
    int SelectionBegin() const { return std::min(m_caret, m_anchor); }
    int SelectionEnd() const { return std::max(m_caret, m_anchor); }
    std::string Selection() const;
    void MoveTo(int position, bool selects);
    void SelectAll();
    void SelectWordAt(int position);

    // In place of the selection, as much as the limit allows. Line breaks and control characters are left out.
    void Insert(std::string_view text);
    // The selection, or else from the caret to that position.
    void EraseTo(int position);
    // The next place to the left, -1, or to the right, 1; by words it is the start of one.
    int Next(int direction, bool byWords) const;

    struct Modifiers {
        bool isShift = false, isControl = false;
    };
    // What moves, selects and deletes. False for other keys.
    bool Press(Key key, Modifiers modifiers);

private:
    int Length() const { return static_cast<int>(m_text.size()); }

    std::u32string m_text;
    int m_caret = 0, m_anchor = 0, m_limit = 0;
};

}
