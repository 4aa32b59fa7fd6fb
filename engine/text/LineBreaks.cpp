#include "engine/text/LineBreaks.h"

namespace engine {

namespace {

constexpr std::u32string_view NeverFirst = U"!%),.:;?]}’”…·、。〉》」』】〕〗！％），．：；？］｝～";
constexpr std::u32string_view NeverLast = U"([{‘“〈《「『【〔〖（［｛";
constexpr char32_t FirstWide = 0x2E80;

bool IsWide(char32_t character) {
    return character >= FirstWide;
}

}

bool IsBlank(char32_t character) {
    return character == ' ' || character == '\t' || character == 0x3000 || character == '\n' || character == '\r';
}

bool MayBreakBetween(char32_t before, char32_t after) {
    if (IsBlank(after))
        return false;
    if (IsBlank(before))
        return true;
    if (NeverFirst.find(after) != std::u32string_view::npos || NeverLast.find(before) != std::u32string_view::npos)
        return false;
    return IsWide(before) || IsWide(after) || before == '-';
}

}
