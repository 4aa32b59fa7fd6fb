#pragma once

#include "engine/base/Colour.h"

namespace engine {

// The marks of a rich text:
//
//     <b>bold</b> <i>slanted</i> <size=30>large</size> <size=150%>larger</size> <color=#16e249>green</color>
//     <material=1>ignored</material> <quad name=smile size=24 width=1.5/> <a href=item:5>a link</a>
//
// Letters become no larger than 80 by a mark, or than their text is anyway: each size is drawn anew for every reader.
// A mark whose partner is missing is text, and so is everything else in angle brackets: players write these texts.
enum class TagKind { Bold, Italic, Size, Colour, Material, Quad, Link };

struct TextTag {
    TagKind kind = TagKind::Bold;
    bool isEnd = false;
    // In bytes.
    std::size_t begin = 0, end = 0;
    // Of a size; of a quad its height. Negative for a share of the text's own size.
    float size = 0;
    // A quad's width, as a share of its height.
    float width = 1;
    // None where it could not be read.
    std::optional<Colour> colour;
    // Where in the text the name of a quad stands, or the target of a link.
    std::size_t nameBegin = 0, nameEnd = 0;

    std::string_view NameIn(std::string_view text) const { return text.substr(nameBegin, nameEnd - nameBegin); }
};

// In the order of the text. Takes time in proportion to its length, whatever it holds.
void FindTags(std::string_view text, std::vector<TextTag>& tags);

}
