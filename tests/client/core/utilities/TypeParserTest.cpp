/*
 * Runs tables of texts through the vector and colour parsers; an empty optional marks a text that
 * must be refused.
 */
#include <gtest/gtest.h>

#include "client/core/utilities/TypeParser.h"

using namespace Ombrin::Common::Config;
using engine::Vector3;

TEST(TypeParser, ReadsVectors) {
    // Spaces around numbers are allowed, but not before an opening bracket.
    const struct {
        const char* text;
        std::optional<Vector3> vector;
    } cases[] = {
        {"[1,2,3]", Vector3(1, 2, 3)},
        {"1, -2.5 ,3e1", Vector3(1, -2.5f, 30)},
        {" 1,2,3 ", Vector3(1, 2, 3)},
        {"", {}},
        {"[1,2]", {}},
        {"[1,2,3,4]", {}},
        {" [1,2,3]", {}},
        {"[1,,3]", {}},
        {"1,2,nan", {}},
    };
    for (const auto& [text, vector] : cases)
        EXPECT_EQ(TypeParser::ParseVector3(text), vector) << text;
}

TEST(TypeParser, ReadsColours) {
    // A missing alpha becomes FF. List values keep their low byte: 300 is 0x12C and gives 2C, -1
    // gives FF. "1,2,34" is as long as a six-digit colour, yet its commas make it a list.
    const struct {
        const char* text;
        std::optional<std::uint32_t> rgba;
    } cases[] = {
        {"FF000080", 0xFF000080},
        {"ff0000", 0xFF0000FF},
        {"[255,0,0]", 0xFF0000FF},
        {"[255, 0, 0, 0]", 0xFF000000},
        {"[300,-1,0]", 0x2CFF00FF},
        {"#FF0000", {}},
        {"[1,2]", {}},
        {"[1,2,x]", {}},
        {"[1,2,99999999999]", {}},
        {"", {}},
        {"1,2,34", 0x010222FF},
    };
    for (const auto& [text, rgba] : cases) {
        const auto read = TypeParser::ParseColor2Int(text);
        // The parser returns a signed number, so it is cast before the comparison with values
        // above 0x7FFFFFFF.
        EXPECT_EQ(read ? std::optional(static_cast<std::uint32_t>(*read)) : std::nullopt, rgba) << text;
    }
}
