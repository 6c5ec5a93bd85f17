/*
 * Checks how FitText wraps a text and cuts it with "..." to fit a room, first with fixed cases,
 * then against a slow reference. The reference, PlainCut, takes the wrapped text from FitText
 * itself, shortens it step by step and lays it out anew each time. Both must draw the same for
 * random texts. Wrapping as such is therefore covered by the fixed cases alone.
 */
#include "ui/toolkit/drawing/TextFitting.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/text/CodePoints.h"
#include "tests/support/Fonts.h"

using namespace Engine;

namespace Corvane::Interface {
namespace {

// A width of 0 turns wrapping off. BreakWords lets a word that is wider than a whole line go on in
// the next one.
TextStyle StyleOf(float wrapWidth) {
    TextStyle style;
    style.Font = SansFont();
    style.FontSize = 16;
    style.RichText = true;
    style.WordWrap = wrapWidth > 0;
    style.FixedWidth = wrapWidth;
    style.BreakWords = true;
    return style;
}

float WidthOf(std::string_view text) {
    return TextLayout(text, StyleOf(0)).Width();
}

constexpr float LineHeight = 22;  // (1.069 + 0.293) × 16, each rounded to whole pixels

TEST(TextFitting, BreaksAndCuts) {
    struct Case {
        const char* text;
        // Widths are given as sample texts and measured in the test font, so the cases hold no
        // pixel numbers.
        const char* asWideAs;
        bool wraps;
        int lines;  // 0: no limit
        const char* drawn;
    };
    const Case cases[] = {
        {"one two three", "one two", true, 0, "one two\nthree"},
        {"one\ntwo three", "one two", true, 0, "one\ntwo\nthree"},
        {"one two three", "one two three", false, 0, "one two three"},
        {"one two three", "one two...", false, 0, "one two..."},
        // The next word fills up the last line.
        {"one two four five", "one two f...", true, 1, "one two f..."},
        {"one two four five", "one two", true, 2, "one two\nfour fi..."},
        // A word wider than its line goes on in the next one, with what follows.
        {"a Kirchhoff in", "Kirchh", true, 0, "a\nKirchh\noff in"},
        {"a Kirchhoff in", "Kirch...", true, 2, "a\nKirch..."},
        {"<b>one</b> two", "<b>one</b>...", false, 0, "<b>one</b>..."},
        {"one <i>two</i>", "one", true, 0, "one<i>\ntwo</i>"},
        {"火星は太陽系", "火星は", true, 0, "火星は\n太陽系"},
        // An accent and a family stay with what they belong to.
        {"xxe\u0301xxxxxx", "xxe...", false, 0, "xxe\u0301..."},
        {"x👨‍👩‍👧xxxxxxxxxx", "x👨‍👩‍👧...", false, 0,
         "x👨‍👩‍👧..."},
        {"", "x", true, 1, ""},
    };
    for (const Case& c : cases) {
        // The extra pixel lets the sample text itself fit in spite of rounding.
        const float width = WidthOf(c.asWideAs) + 1;
        // Two lines make a height of 44; 0 lines make a height of 0, which sets no limit.
        const TextRoom room{width, static_cast<float>(c.lines) * LineHeight};
        const FittedText fitted =
            FitText(Text::ToCodePoints(c.text), StyleOf(c.wraps ? width : 0), room);
        EXPECT_EQ(Text::FromCodePoints(fitted.display), c.drawn);
        EXPECT_EQ(fitted.isCut, std::string_view(c.drawn).ends_with("...")) << c.drawn;
    }
}

/// Cuts in the plainest way: takes one character after the other off and measures everything.
class PlainCut {
public:
    // Keeps a reference to the text, which has to outlive this object.
    PlainCut(const std::u32string& text, const TextStyle& style, const TextRoom& room)
        : text_(text), style_(style), layout_(text, style), room_(room) {}

    // Starts from the text wrapped without limits and drops all that follows the first word that
    // is too wide. Fits measures only the end of the last line, so a line further up that is too
    // wide would otherwise go unnoticed.
    std::u32string Cut() {
        FittedText fitted = FitText(text_, style_, {});
        // Up to where the first word that is too long leaves the room.
        const auto size = static_cast<int>(text_.size());
        // The last character before i that is not a tag is kept in last. A space may stick out of
        // the room, so a cursor right behind one does not count.
        for (int i = 0, last = -1; i <= size; last = i < size && layout_.IsTag(i) ? last : i, ++i) {
            if (!room_.IsTooWide(layout_.Cursor(i).x) || (last >= 0 && iswspace(text_[last])))
                continue;
            // A negative source marks a character that wrapping put in, which has no place in the
            // text. The character that crossed the edge has a source below i and stays for now;
            // the other Cut takes it off.
            while (!fitted.source.empty() &&
                   (fitted.source.back() < 0 || fitted.source.back() >= i))
                fitted.source.pop_back();
            fitted.display.resize(fitted.source.size());
            break;
        }
        return Cut(std::move(fitted));
    }

private:
    std::u32string Cut(FittedText fitted) {
        // Strip runs before each check, so no tag or added line break stands right before the
        // dots.
        while (Strip(fitted), fitted.display.size() >= 2 && !Fits(fitted.display)) {
            do {
                fitted.display.pop_back();
                fitted.source.pop_back();
            } while (!fitted.source.empty() && fitted.source.back() >= 0 &&
                     Text::GraphemeEnd(text_, fitted.source.back()) != fitted.source.back() + 1);
        }
        // Fills up the last line from the unwrapped text. Wrapping turns "one two four" into "one
        // two" and "four"; starting behind the last kept source brings back the space and then as
        // much of "four" as fits, which gives "one two f...".
        int next = fitted.source.empty() ? 0 : fitted.source.back() + 1;
        while (next < static_cast<int>(text_.size()) - 1) {
            const int end = layout_.IsTag(next) ? next + 1 : Text::GraphemeEnd(text_, next);
            const std::u32string longer = fitted.display + text_.substr(next, end - next);
            // Tags take no room and are added unmeasured. The last character of the text is never
            // added, since the result has to remain a cut one.
            if (!layout_.IsTag(next) && (end >= static_cast<int>(text_.size()) || !Fits(longer)))
                break;
            fitted.display = longer;
            next = end;
        }
        return fitted.display + U"...";
    }

    void Strip(FittedText& fitted) const {
        while (!fitted.source.empty() &&
               (fitted.source.back() < 0 || layout_.IsTag(fitted.source.back()))) {
            fitted.display.pop_back();
            fitted.source.pop_back();
        }
    }

    // Lays out without wrapping, because the line breaks are already in the text and a second
    // wrapping would hide a line that is too wide.
    bool Fits(const std::u32string& drawn) const {
        const TextLayout layout(drawn + U"...", StyleOf(0));
        return !room_.IsTooHigh(layout.Height()) &&
               !room_.IsTooWide(layout.Cursor(layout.Length()).x);
    }

    const std::u32string& text_;
    const TextStyle style_;
    const TextLayout layout_;
    const TextRoom room_;
};

// Joins up to 39 pieces. Single spaces are listed three times to give more places to wrap, and
// tags may come without a partner or in the wrong order.
std::u32string RandomText(std::mt19937& random) {
    static const std::u32string pieces[] = {
        U"a",   U"W",    U"AV",  U"fi",      U"word",
        U" ",   U" ",    U" ",   U"  ",      U"\n",
        U"。",  U"火星", U"é",   U"e\u0301", U"👨‍👩‍👧",
        U"<b>", U"</b>", U"<i>", U"</i>",    U"long-word",
        U"."};
    std::u32string text;
    const auto count = random() % 40;
    for (unsigned i = 0; i < count; ++i)
        text += pieces[random() % std::size(pieces)];
    return text;
}

TEST(TextFitting, CutsLikeThePlainLoop) {
    // A fixed seed gives the same 3000 texts in each run, so a failure can be repeated.
    std::mt19937 random(7);
    int cut = 0;
    for (int i = 0; i < 3000; ++i) {
        const std::u32string text = RandomText(random);
        // Widths run from 20 to 199 and heights are 0, 22, 44 or 66, where 0 means no limit.
        // Braces fix the order in which the two numbers are drawn.
        const TextRoom room{static_cast<float>(20 + random() % 180),
                            static_cast<float>(random() % 4) * LineHeight};
        const TextStyle style = StyleOf(random() % 4 ? room.width : 0);
        const FittedText fitted = FitText(text, style, room);
        if (!fitted.isCut)
            continue;
        ++cut;
        ASSERT_EQ(Text::FromCodePoints(fitted.display),
                  Text::FromCodePoints(PlainCut(text, style, room).Cut()))
            << "text: " << Text::FromCodePoints(text) << "\nwidth: " << room.width
            << " height: " << room.height << " wraps: " << style.WordWrap;
    }
    // Uncut texts are skipped above, so this makes sure that enough comparisons took place.
    EXPECT_GT(cut, 500);
}

}  // namespace
}  // namespace Corvane::Interface
