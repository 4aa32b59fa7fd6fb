/*
 * Checks how TextGenerator turns a string with marks into lines, characters and quads, and how the
 * pictures of letters share GlyphAtlas. TextTest holds one generator and one set of settings:
 * Generate stores extents and size, builds anew and overwrites the former result, and Shown writes
 * that result as a short string to compare. Other settings, such as isRich or pixelsPerUnit, keep
 * their value until the test changes them.
 */
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/base/Text.h"
#include "engine/text/TextGenerator.h"

using namespace engine;

namespace {

class TextTest : public testing::Test {
protected:
    ~TextTest() override { EndServices(); }

    // Returns the shared generator, so the next call changes what a caller still refers to. Values
    // needed later have to be copied first.
    const TextGenerator& Generate(std::string_view text, Vector2 extents = {1000, 1000}, int size = 20) {
        settings.extents = extents;
        settings.size = size;
        generator.Generate(text, settings);
        return generator;
    }

    // The characters that have a picture, line by line; "#" stands for the room of a <quad>.
    std::string Shown(std::string_view text) const {
        std::string shown;
        int line = 0;
        for (const TextQuad& quad : generator.Quads()) {
            const TextCharacter& character = generator.Characters()[static_cast<std::size_t>(quad.character)];
            EXPECT_EQ(&generator.Quads()[static_cast<std::size_t>(character.quad)], &quad);
            if (std::exchange(line, character.line) != character.line)
                shown += '|';
            std::size_t at = character.offset;
            AppendCharacter(shown, quad.uv.width == 0 ? U'#' : NextCharacter(text, at));
        }
        return shown;
    }

    TextGenerator generator;
    TextSettings settings;
};

}

TEST_F(TextTest, OnlyMarksThatArePairedAreMarks) {
    // A closing mark pairs with the nearest open one of its kind. Where bold closes while italic
    // is still open, bold counts and both italic marks become plain text. A colour that cannot be
    // read is still a mark and stays hidden, while a link without a target, or with a space in it,
    // is shown as written. The last case holds a zero width space, a variation selector, a control
    // character and a direction override, none of which gets a picture.
    constexpr struct {
        std::string_view text, shown;
    } cases[] = {
        {"a b\tc\nd", "abc|d"},
        {"<b>a</b><I>b</I>", "ab"},
        {"<color=red><size=30>a</size>b</color>", "ab"},
        {"<size=150%>a</size><material=2>b</material>", "ab"},
        {"<b>a", "<b>a"},
        {"a</b>", "a</b>"},
        {"<b><i>a</b></i>", "<i>a</i>"},
        {"<b>a<b>b</b>", "<b>ab"},
        {"1 < 2 <u>x</u> <<b>y</b>", "1<2<u>x</u><y"},
        {"<color=#12>a</color>", "a"},
        {"<b\n>a</b>", "<b|>a</b>"},
        {"a<quad name=smile size=20 width=1.5/>b", "a#b"},
        {"你<b>好</b>", "你好"},
        {"to <a href=place:3>the mill</a>", "tothemill"},
        {"<a href=>x</a><a href=a b>y</a>", "<ahref=>x</a><ahref=ab>y</a>"},
        {"a\u200B\uFE0F\x01\u202Eb", "ab"},
    };
    for (const auto& [text, shown] : cases) {
        Generate(text);
        EXPECT_EQ(Shown(text), shown) << text;
    }
    settings.isRich = false;
    Generate("<b>a</b>");
    EXPECT_EQ(Shown("<b>a</b>"), "<b>a</b>");
}

TEST_F(TextTest, MarksChangeTheLettersInside) {
    Generate("aa<size=40>a</size><color=#11223344>a</color><quad size=30 width=2/>");
    const auto& quads = generator.Quads();
    ASSERT_EQ(quads.size(), 5u);
    EXPECT_NEAR(quads[2].place.height, quads[0].place.height * 2, 1.5f);
    EXPECT_EQ(quads[3].colour, (Colour8{0x11, 0x22, 0x33, 0x44}));
    // The width of a quad is a factor of its size: 30 * 2 = 60 wide and 30 high.
    EXPECT_EQ(quads[4].place.Size(), Vector2(60, 30));
    // All on one baseline.
    EXPECT_EQ(quads[0].place.y, quads[2].place.y);
}

// A Chinese character at size 20 is 20 wide, so 65 holds three of them. Where a comma would come
// fourth, the character before it moves down too, which gives 2, 3 and 1 on the lines. Spaces at
// the end of a line may stick out, a word wider than the line is broken between letters, and a
// width of 0 means no wrapping at all.
TEST_F(TextTest, LinesWrapAtWordsAndBetweenChineseCharacters) {
    constexpr struct {
        std::string_view text;
        float width;
        std::string_view shown;
    } cases[] = {
        {"one two three", 80, "onetwo|three"},
        {"one two   ", 75, "onetwo"},
        {"incomprehensible", 60, "incom|prehe|nsible"},
        {"仙侠世界等你", 65, "仙侠世|界等你"},
        // No line begins with a comma or ends with an opening bracket.
        {"仙侠世，等你", 65, "仙侠|世，等|你"},
        {"仙侠（世界）", 65, "仙侠|（世|界）"},
        {"one two three", 0, "onetwothree"},
        // A hyphen ends a line, a minus does not.
        {"well-known", 60, "well-|known"},
        {"力 -500", 40, "力|-500"},
    };
    for (const auto& [text, width, shown] : cases) {
        Generate(text, {width, 1000});
        EXPECT_EQ(Shown(text), shown) << text;
    }
}

TEST_F(TextTest, CountsWhatFitsTheHeight) {
    const float line = generator.Measure("x", settings).y;
    settings.size = 14;
    constexpr std::string_view text = "ab\n<b>c</b>\nd";
    Generate(text, {100, line * 2 + 1}, 14);
    // Marks and line ends count as well: 2 letters, a line end, 3 + 1 + 4 for the bold letter with
    // its marks and another line end make 12. Only the "d" is left out.
    EXPECT_EQ(generator.FittingCharacters(), 12);
    EXPECT_EQ(Shown(text), "ab|c");
    settings.cutsHeight = false;
    Generate(text, {100, line}, 14);
    EXPECT_EQ(Shown(text), "ab|c|d");
}

TEST_F(TextTest, AMeasuredTextFitsItsMeasure) {
    for (const float pixelsPerUnit : {1.0f, 1.37f}) {
        settings.pixelsPerUnit = pixelsPerUnit;
        for (const std::string_view text :
             {"Strength 1024 力量", "a\nlonger line", "<b>bold</b> and <size=31>large</size>"}) {
            // Generate has left the former measure in the settings. Back at 0 the text is measured
            // without wrapping.
            settings.extents = Vector2(0);
            settings.size = 20;
            const Vector2 size = generator.Measure(text, settings);
            const auto lines = static_cast<std::size_t>(std::count(text.begin(), text.end(), '\n') + 1);
            Generate(text, size);
            // The measured width must hold each line exactly. If rounding at a scale of 1.37 made
            // the text a trace wider than its measure, a word would wrap and add a line.
            EXPECT_EQ(generator.Lines().size(), lines) << text;
        }
    }
}

// Lines must not break elsewhere, and labels not outgrow their place, because the window has another size.
TEST_F(TextTest, ATextTakesTheSameRoomAtEveryScale) {
    settings.size = 18;
    const Vector2 size = generator.Measure("力量 Strength 1024", settings);
    for (const float pixelsPerUnit : {0.58f, 0.625f, 0.8f, 1.5f, 2.0f, 20.0f}) {
        settings.pixelsPerUnit = pixelsPerUnit;
        const Vector2 scaled = generator.Measure("力量 Strength 1024", settings);
        // Both sizes are in units, not pixels. Rounding just one letter by half a pixel at scale
        // 0.58 would already shift the width by 0.86 units, far beyond the 0.1 allowed here.
        EXPECT_NEAR(scaled.x, size.x, 0.1f) << pixelsPerUnit;
        EXPECT_NEAR(scaled.y, size.y, 0.1f) << pixelsPerUnit;
    }
}

TEST_F(TextTest, AnchorsPutTheTextToASide) {
    const Vector2 size = [&] {
        settings.size = 20;
        return generator.Measure("H", settings);
    }();
    settings.pivot = {0.5f, 0.5f};
    for (int anchor = 0; anchor < 9; ++anchor) {
        settings.anchor = static_cast<TextAnchor>(anchor);
        Generate("H", {200, 100});
        const TextLine& line = generator.Lines()[0];
        // With the pivot in the middle, the place reaches from -100 to 100 and from -50 to 50,
        // with y upwards. Anchors count row by row from the upper left: anchor 5 is column 2 and
        // row 1, so the line starts at 100 - size.x and its top is at size.y / 2.
        const float left[] = {-100, -size.x / 2, 100 - size.x}, top[] = {50, size.y / 2, size.y - 50};
        EXPECT_NEAR(line.left, left[anchor % 3], 1) << anchor;
        EXPECT_NEAR(line.top, top[anchor / 3], 1) << anchor;
    }
}

TEST_F(TextTest, BytesLeadToCharacters) {
    Generate("你好a");
    EXPECT_EQ(generator.CharacterAt(0), 0);
    // Each of the two Chinese characters takes three bytes. A byte inside one leads to the
    // character it belongs to, so byte 2 is still character 0.
    EXPECT_EQ(generator.CharacterAt(2), 0);
    EXPECT_EQ(generator.CharacterAt(3), 1);
    EXPECT_EQ(generator.CharacterAt(6), 2);
}

// With an effort that grew faster than the text these would take hours.
TEST_F(TextTest, HostileTextsCostNoMoreThanOthers) {
    // None of these marks finds a partner. Searching the rest of the text for each opening would
    // take about 80 billion steps for 400,000 single brackets, so a slow search shows as a test
    // that does not end.
    for (const std::string_view part : {"<color=", "<b>", "</b>", "<b><i>", "<size=", "<quad ", "<b></i>", "<"}) {
        std::string text;
        while (text.size() < 400'000)
            text += part;
        std::vector<TextTag> tags;
        FindTags(text, tags);
        EXPECT_TRUE(tags.empty()) << part;
    }
    // Sizes that are huge, negative or not a number must not reach the geometry as infinity or
    // NaN.
    Generate("<size=99999>a</size><size=-5>b</size><size=nan>c</size><quad size=1e99 width=1e99/>");
    for (const TextQuad& quad : generator.Quads())
        EXPECT_TRUE(std::isfinite(quad.place.width) && std::isfinite(quad.place.x));
}

TEST_F(TextTest, MarksMakeNoGiants) {
    const auto height = [&](std::string_view text, int size = 20) {
        Generate(text, {1000, 1000}, size);
        return generator.Quads()[0].place.height;
    };
    const float largest = height("<size=80>永</size>");
    // At a text size of 20, a mark of 80 already gives the largest letter, and greater ones yield
    // the same height. The limit grows with the size of the text itself, as the last check shows
    // with 120.
    EXPECT_EQ(height("<size=1000>永</size>"), largest);
    EXPECT_EQ(height("<size=99999%>永</size>"), largest);
    EXPECT_GT(height("<size=1000>永</size>", 120), largest);
}

TEST_F(TextTest, AFullAtlasStartsAfresh) {
    // Adds up the opacity of the letter's pixels in the atlas, as a fingerprint of its picture.
    // One side serves for both directions, so the atlas has to be square, and a unit of the quad
    // has to be one pixel.
    const auto coverage = [&](const TextQuad& quad) {
        const Picture& pixels = GlyphAtlas::GetTexture()->Pixels();
        const auto side = static_cast<float>(pixels.width);
        int sum = 0;
        for (int y = 0; y < static_cast<int>(quad.place.height); ++y) {
            for (int x = 0; x < static_cast<int>(quad.place.width); ++x)
                sum += pixels.At(static_cast<int>(quad.uv.x * side) + x, static_cast<int>(quad.uv.y * side) + y).a;
        }
        return sum;
    };
    Generate("永");
    const int expected = coverage(generator.Quads()[0]);
    const std::uint32_t version = generator.AtlasVersion();
    // 196 sizes of 12 characters make 2352 different pictures, enough to fill the atlas more than
    // once.
    for (int size = 60; size < 256; ++size)
        Generate("天地玄黄宇宙洪荒日月盈昃", {10000, 1000}, size);
    EXPECT_GT(GlyphAtlas::Version(), version + 1);
    Generate("永");
    // After a fresh start, old texture coordinates would point at other letters. The text must
    // therefore have been built against the current version, and the equal sum shows that its
    // picture was drawn again.
    EXPECT_EQ(generator.AtlasVersion(), GlyphAtlas::Version());
    EXPECT_EQ(coverage(generator.Quads()[0]), expected);
}

TEST_F(TextTest, MoreLargeLettersThanFitAreDrawnCoarsely) {
    std::string text;
    for (char32_t character = U'一'; character < U'一' + 200; ++character)
        AppendCharacter(text, character);
    Generate(text, {10000, 1000}, 300);
    // The next frame finds all of them.
    const std::uint32_t version = GlyphAtlas::Version();
    // If the second pass emptied the atlas again, such a text would cause a fresh start in each
    // frame. The advance stays at about 300 even where the picture is coarser.
    Generate(text, {10000, 1000}, 300);
    EXPECT_EQ(GlyphAtlas::Version(), version);
    EXPECT_NEAR(generator.Characters()[0].advance, 300, 3);
}

TEST_F(TextTest, FontsComeFromFilesAndFallBack) {
    EXPECT_FALSE(Font::Decode("no font"));
    const GlyphPicture chinese = Font::BuiltIn()->Draw(U'好', 20, FontStyle::Plain);
    EXPECT_NEAR(chinese.advance, 20, 0.5f);
    const float plain = Font::BuiltIn()->Draw(U'a', 20, FontStyle::Plain).advance;
    EXPECT_GT(Font::BuiltIn()->Draw(U'a', 20, FontStyle::Bold).advance, plain);
}
