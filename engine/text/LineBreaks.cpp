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

bool IsInvisible(char32_t character) {
    constexpr std::pair<char32_t, char32_t> spans[] = {{0, 0x1F},        {0x7F, 0x9F},      {0x200B, 0x200F},
                                                       {0x2028, 0x202E}, {0x2060, 0x206F},  {0xFE00, 0xFE0F},
                                                       {0xFEFF, 0xFEFF}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(
        spans, [character](const auto& span) { return character >= span.first && character <= span.second; });
}

bool MayBreakBetween(char32_t before, char32_t after) {
    if (IsBlank(after))
        return false;
    if (IsBlank(before))
        return true;
    if (NeverFirst.find(after) != std::u32string_view::npos || NeverLast.find(before) != std::u32string_view::npos)
        return false;
    const bool isDigit = after >= '0' && after <= '9';
    return IsWide(before) || IsWide(after) || (before == '-' && !isDigit);
}

}
