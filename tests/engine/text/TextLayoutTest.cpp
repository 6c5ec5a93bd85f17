/*
 * Checks how text is broken into lines, measured and aligned, and how combining characters and
 * rich text tags count. The helpers supply a style, the width of a text on a single line, and a
 * printout of the line breaks. Expected widths are mostly measured with the same font, so the
 * tests depend little on its actual numbers. Indices count code points, including tags and accents
 * that take up no width.
 */
#include "engine/text/TextLayout.h"

#include <gtest/gtest.h>

#include "engine/runtime/DeviceProfile.h"
#include "engine/text/CodePoints.h"
#include "tests/support/Fonts.h"

namespace Engine {
namespace {

TextStyle StyleOf(int size) {
    TextStyle style;
    style.Font = SansFont();
    style.FontSize = size;
    return style;
}

// The cursor behind the last character gives the width, which holds because the text is
// left-aligned and kept on one line. It counts blanks at the end too. The style is a copy, so the
// caller's wrapping and alignment stay as they are.
float WidthOf(std::string_view text, TextStyle style) {
    style.WordWrap = false;
    style.FixedWidth = 0;
    style.Align = Alignment::MiddleLeft;
    const TextLayout layout(text, style);
    return layout.Cursor(layout.Length()).x;
}

/// The text with "|" where a new line begins.
std::string Lines(std::string_view text, const TextLayout& layout) {
    const std::u32string characters = Text::ToCodePoints(text);
    std::u32string result;
    for (int i = 0; i < layout.Length(); ++i) {
        // Compares neighbouring characters, so an empty last line leaves no mark here; that is why
        // the cases also state the number of lines.
        if (i > 0 && layout.LineOf(i) != layout.LineOf(i - 1))
            result += U'|';
        result += characters[i];
    }
    return Text::FromCodePoints(result);
}

TEST(TextLayout, BreaksLines) {
    struct Case {
        const char* text;
        const char* asWideAs;
        const char* lines;
        int count;
    };
    // Blanks at a break stay on the upper line, however many there are. A final line feed opens
    // one more line, so "one\ntwo\n" has 3. A word wider than the box is not cut, a no-break space
    // holds "100" and "km" together, and Han characters may part anywhere. The full stop "。" must
    // not begin a line, so "す" moves down with it although it would fit.
    const Case cases[] = {
        {"", "x", "", 1},
        {"one two three", "one two", "one two |three", 2},
        {"one two   three", "one two", "one two   |three", 2},
        {"one two", "one two", "one two", 1},
        {"one\ntwo\n", "one two", "one\n|two\n", 3},
        {"a Kirchhoff crater", "a Kir", "a |Kirchhoff |crater", 3},
        {"Kirchhoff", "Kir", "Kirchhoff", 1},
        {"100\u00A0km away", "100 k", "100\u00A0km |away", 2},
        {"<b>one</b> <i>two</i>", "one t", "<b>one</b> |<i>two</i>", 2},
        {"火星は太陽系の惑星", "火星は太", "火星は太|陽系の惑|星", 3},
        {"火星です。はい", "火星です", "火星で|す。はい", 2},
    };
    for (const Case& c : cases) {
        TextStyle style = StyleOf(20);
        // The box is exactly as wide as the sample, so a line that just fills it must still fit.
        style.FixedWidth = WidthOf(c.asWideAs, style);
        style.WordWrap = style.RichText = true;
        const TextLayout layout(c.text, style);
        EXPECT_EQ(Lines(c.text, layout), c.lines);
        EXPECT_EQ(layout.LineCount(), c.count) << c.text;
        EXPECT_EQ(layout.Height(), static_cast<float>(c.count) * layout.LineHeight());
    }
}

// The advances that the file of Noto Sans states, in thousandths of an em.
TEST(TextLayout, MeasuresInFractionsOfPixels) {
    const TextLayout layout("Hx", StyleOf(10));
    // Cursor places keep their fractions (0.741 and 0.529 ems at size 10), while the size of the
    // whole goes from 12.7 to 13.
    EXPECT_NEAR(layout.Cursor(1).x, 7.41, 1e-4);
    EXPECT_NEAR(layout.Cursor(2).x, 7.41 + 5.29, 1e-4);
    EXPECT_EQ(layout.Size().x, 13);
    EXPECT_EQ(layout.LineHeight(), 14);  // 1.069 + 0.293 ems
}

TEST(TextLayout, HangingBlanksTakeNoRoom) {
    TextStyle style = StyleOf(20);
    const float word = WidthOf("Mars", style);
    style.WordWrap = true;
    style.FixedWidth = word;
    style.Align = Alignment::MiddleRight;
    const TextLayout layout("Mars  Io", style);
    // If the two blanks counted, right alignment would push "Mars" to the left of 0. Instead, the
    // second blank already lies outside the box.
    EXPECT_NEAR(layout.Cursor(0).x, 0, 0.01);
    EXPECT_GT(layout.Cursor(5).x, word);
    // Character 6 is the "I", which begins the second line and is aligned without regard to the
    // blanks above.
    EXPECT_NEAR(layout.Cursor(6).x, word - WidthOf("Io", style), 0.01);
    EXPECT_EQ(layout.Cursor(6).y, layout.LineHeight());
}

TEST(TextLayout, CharactersOfSeveralCodePointsHaveOnePlace) {
    const TextStyle style = StyleOf(20);
    const TextLayout accents("xe\u0301\u0323H", style);
    EXPECT_EQ(accents.Length(), 5);
    // The e with its two accents fills the indices 1 to 3, and a cursor must not stand inside it.
    // The H at index 4 comes after the width of a plain "xe".
    EXPECT_EQ(accents.Cursor(2).x, accents.Cursor(1).x);
    EXPECT_EQ(accents.Cursor(3).x, accents.Cursor(1).x);
    EXPECT_NEAR(accents.Cursor(4).x, WidthOf("xe", style), 0.01);
    // From the accent at 2, the start goes back to the e at 1; the end is the index behind the
    // accent, 3.
    EXPECT_EQ(Text::GraphemeStart(U"xe\u0301y", 2), 1);
    EXPECT_EQ(Text::GraphemeEnd(U"xe\u0301y", 1), 3);
}

/// A stranger's text may hold any number of them, and each would take longer than the one before.
TEST(TextLayout, PilesOfAccentsEndSomewhere) {
    const TextLayout layout(std::u32string(U"a") + std::u32string(20'000, U'\u0301'), StyleOf(20));
    float highest = 0;
    for (const TextLayout::PlacedGlyph& glyph : layout.Glyphs())
        highest = std::max(highest, glyph.rise);
    // Some accents must still be stacked, but the pile ends below 640 pixels, while the length
    // goes on counting them all.
    EXPECT_GT(highest, 0);
    EXPECT_LT(highest, 32 * 20);
    EXPECT_EQ(layout.Length(), 20'001);
}

TEST(TextLayout, TagsTakeNoRoom) {
    struct Case {
        const char* text;
        const char* visible;
        const char* tags;  // "x": this character is part of a tag.
    };
    // What is not a valid tag stays visible text: a closing tag without its opening one, a size
    // that is no number, or a lone "<". An unclosed tag holds to the end, and quad and material
    // are hidden without any effect on the width.
    const Case cases[] = {
        {"<b>a", "a", "xxx."},  // Holds to the end.
        {"a</b>", "a</b>", "....."},
        {"<b>a</i>", "a</i>", "xxx....."},
        {"a < b", "a < b", "....."},
        {"<size=x>a", "<size=x>a", "........."},
        {"<color=#ff0000>a</color>", "a", "xxxxxxxxxxxxxxx.xxxxxxxx"},
        {"a<quad x/><material=1>b", "ab", ".xxxxxxxxxxxxxxxxxxxxx."},
    };
    for (const Case& c : cases) {
        TextStyle style = StyleOf(20);
        style.RichText = true;
        const TextLayout layout(c.text, style);
        std::string tags;
        for (int i = 0; i < layout.Length(); ++i)
            tags += layout.IsTag(i) ? 'x' : '.';
        EXPECT_EQ(tags, c.tags) << c.text;
        // These cases show bold letters, so the plain text has to be measured in bold as well.
        if (std::string_view(c.text).starts_with("<b>"))
            style.Style = FontStyle::Bold;
        // Leftovers such as "</i>" must be measured as ordinary characters.
        style.RichText = false;
        EXPECT_NEAR(layout.Cursor(layout.Length()).x, WidthOf(c.visible, style), 0.01) << c.text;
    }
}

TEST(TextLayout, TagsChangeSizeAndStyleInsideALine) {
    TextStyle style = StyleOf(20);
    style.RichText = true;
    const TextLayout layout("a<size=40>b<b>c</b></size>d", style);
    TextStyle bold = StyleOf(40);
    bold.Style = FontStyle::Bold;
    EXPECT_NEAR(layout.Cursor(layout.Length()).x,
                WidthOf("ad", style) + WidthOf("b", StyleOf(40)) + WidthOf("c", bold), 0.01);
    // The larger letters widen the line but do not raise it: the height follows the size of the
    // style.
    EXPECT_EQ(layout.Height(), TextLayout("a", style).Height());
}

TEST(TextLayout, WithoutAFontEverythingIsZero) {
    // An empty style has no font. The characters still count, so their indices stay valid, but
    // nothing takes up room.
    const TextLayout layout("ab", {});
    EXPECT_EQ(layout.Length(), 2);
    EXPECT_EQ(layout.Size().x, 0);
    EXPECT_EQ(layout.Height(), 0);
    EXPECT_EQ(layout.Cursor(2).x, 0);
}

}  // namespace
}  // namespace Engine
