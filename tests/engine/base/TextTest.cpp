/*
 * Feeds tables of awkward input to the formatting, character counting and number parsing helpers.
 * The tests share no state.
 */
#include <gtest/gtest.h>

#include "engine/base/Format.h"
#include "engine/base/Text.h"

using namespace engine;

// A missing argument leaves nothing behind, while braces without a usable number stay as written.
// Halves round away from zero, so 2.5 with F0 gives 3, and a result that rounds to zero drops its
// minus sign.
TEST(Format, FillsPlaceholdersAsTranslatorsWriteThem) {
    const struct {
        std::string text, expected;
    } cases[] = {
        {Format("{0} of {1}, {0}", 1, "b"), "1 of b, 1"},
        {Format("{{0}} {0:X02} {0:D4} {0:000}", 10), "{0} 0A 0010 010"},
        {Format("{0:F1} {0:F0} {0:0.00} {0:0.##} {0}", 2.5), "2.5 3 2.50 2.5 2.5"},
        {Format("{0:F2} {1:0.0#} {1:N0}", 0.125, 1234567.0), "0.13 1234567.0 1,234,567"},
        {Format("{0:F1}", -0.01), "0.0"},
        {Format("{0} {0:00}", -5), "-5 -05"},
        {Format("{0} is {1}", "missing"), "missing is "},
        {Format("a { b } {x} {0", 1), "a { b } {x} {0"},
        {Format("{0} {1}", true, 0.1f), "True 0.1"},
        {Format("{99999999999999999999}", 1), "{99999999999999999999}"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text, expected);
}

TEST(Text, ReadsBrokenUtf8WithoutLeavingTheText) {
    // Broken bytes count one by one: E4 B8 lacks its third byte and gives 2, the surrogate ED A0
    // 80 gives 3.
    const struct {
        std::string text;
        std::size_t characters;
    } cases[] = {{"abc", 3},      {"中文", 2},     {"\xF0\x9F\x98\x80", 1},
                 {"\xE4\xB8", 2}, {"\xC0\x80", 2}, {"\xED\xA0\x80", 3}};
    for (const auto& [text, characters] : cases)
        EXPECT_EQ(CountCharacters(text), characters) << text;
}

TEST(Text, ParsesWholeNumbersOnly) {
    EXPECT_EQ(ParseInteger(" +12 "), 12);
    EXPECT_EQ(ParseInteger("12a"), std::nullopt);
    EXPECT_EQ(ParseInteger("99999999999999999999"), std::nullopt);
    EXPECT_EQ(ParseInteger32("-2147483648"), -2147483648);
    // One above the largest 32-bit value is refused, not wrapped.
    EXPECT_EQ(ParseInteger32("2147483648"), std::nullopt);
    EXPECT_EQ(ParseNumber("-0.5"), -0.5);
    EXPECT_EQ(ParseNumber("0,5"), std::nullopt);
}
