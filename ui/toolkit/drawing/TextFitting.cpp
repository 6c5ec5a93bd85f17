/*
 * Turns a laid out text into the characters to draw, with line feeds where the layout wraps and
 * dots at the end when room is lacking. `Fit` first copies the text up to the first place without
 * room. `Cut` then works backwards on that copy until the dots fit, and fills the last line up
 * again. Both work on `fitted_`, whose `display` and `source` must stay equally long, since
 * `source` leads from a drawn character back to the text.
 */
#include "ui/toolkit/drawing/TextFitting.h"

#include <unicode/uchar.h>

#include "engine/text/CodePoints.h"

namespace Corvane::Interface {

namespace {

constexpr std::u32string_view Dots = U"...";

class Fitter {
public:
    Fitter(const std::u32string& text, const Engine::TextStyle& style, const TextRoom& room)
        : text_(text),
          layout_(text, style),
          starts_(Engine::Text::GraphemeStarts(text)),
          style_(style),
          room_(room) {
        // Candidates of a cut are measured as they would be drawn.
        style_.WordWrap = false;
        // Without wrapping, the cursor behind the last character gives the width of the whole
        // line. `layout_` was made before with the caller's style and still wraps.
        style_.FixedWidth = 0;
        style_.Align = Engine::Alignment::MiddleLeft;
    }

    FittedText Fit() {
        if (!BreakLines() || room_.IsTooHigh(HeightOf(fitted_.display)))
            Cut();
        return std::move(fitted_);
    }

private:
    int Length() const { return static_cast<int>(text_.size()); }

    /// False when it met a place that has no room.
    bool BreakLines() {
        int lastDrawn = -1;  // In the drawn text; tags aside
        // The cursor at `i` stands before character `i`, so a character is measured one round
        // after it was appended, the last one at `Length()`. One that stands over is already in
        // the copy, and `Cut` has to take it off.
        for (int i = 0; i <= Length(); ++i) {
            const Engine::Vector2 place = layout_.Cursor(i);
            // A blank may stand over the edge, because a wrap behind it removes it.
            const bool afterBlank = lastDrawn >= 0 && IsBlank(fitted_.display[lastDrawn]);
            if ((room_.IsTooWide(place.x) && !afterBlank) || room_.IsTooHigh(place.y))
                return false;
            if (i == Length())
                return true;
            if (!layout_.IsTag(i)) {
                // A line feed of the text breaks the line by itself; a second one would add an
                // empty line.
                if (lastDrawn >= 0 && fitted_.display[lastDrawn] != U'\n' &&
                    layout_.LineOf(i) != layout_.LineOf(fitted_.source[lastDrawn]))
                    BreakBehind(lastDrawn, afterBlank);
                lastDrawn = static_cast<int>(fitted_.display.size());
            }
            Append(i);
        }
        return true;
    }

    static bool IsBlank(char32_t c) { return u_isWhitespace(static_cast<UChar32>(c)); }

    void BreakBehind(int lastDrawn, bool removeIt) {
        if (removeIt) {
            // When "ab cd" wraps before "c", the blank at 2 goes and the result is "ab\ncd" with
            // the sources 0, 1, -1, 3, 4.
            fitted_.display.erase(lastDrawn, 1);
            fitted_.source.erase(fitted_.source.begin() + lastDrawn);
        }
        fitted_.display += U'\n';
        fitted_.source.push_back(-1);
    }

    void Append(int i) {
        fitted_.display += text_[i];
        fitted_.source.push_back(i);
    }

    void RemoveFrom(size_t length) {
        fitted_.display.resize(length);
        fitted_.source.resize(length);
    }

    // --- Cutting ---

    void Cut() {
        fitted_.isCut = true;
        RemoveLowLines();
        RemoveTagsAndBreaks();
        // Ends below two characters, so a single one is kept even if the dots have no room beside
        // it.
        while (fitted_.display.size() >= 2 && !HasRoomForDots(fitted_.display)) {
            RemoveLastCharacter();
            RemoveTagsAndBreaks();
        }
        FillLine();
        fitted_.display += Dots;
        fitted_.source.resize(fitted_.display.size(), -1);
    }

    /// Lines that would all be taken off, character by character.
    void RemoveLowLines() {
        // With lines of 20 and a height of 50, four lines (80) become three (60) and then two
        // (40). The first line stays, however low the room is.
        while (room_.IsTooHigh(HeightOf(fitted_.display))) {
            const size_t lineFeed = fitted_.display.rfind(U'\n');
            if (lineFeed == std::u32string::npos || lineFeed == 0)
                return;
            RemoveFrom(lineFeed);
        }
    }

    void RemoveTagsAndBreaks() {
        size_t length = fitted_.display.size();
        while (length > 0 &&
               (fitted_.source[length - 1] < 0 || layout_.IsTag(fitted_.source[length - 1])))
            --length;
        RemoveFrom(length);
    }

    void RemoveLastCharacter() {
        size_t length = fitted_.display.size() - 1;
        // Goes back to where the character begins, so that a letter doesn't lose just its accent.
        // Tags and breaks at the end must be gone before, since a source of -1 has no entry in
        // `starts_`.
        while (length > 0 && !starts_[fitted_.source[length]] && fitted_.source[length - 1] >= 0)
            --length;
        RemoveFrom(length);
    }

    /// What had wrapped to the next line may still begin on this one.
    void FillLine() {
        // If "ab" is left of "ab cdef", this begins at 2, and the blank and "c" come back as long
        // as "ab c..." has room.
        int next = fitted_.source.empty() ? 0 : fitted_.source.back() + 1;
        while (next < Length() - 1) {
            if (layout_.IsTag(next)) {
                // Tags are taken over without measuring.
                Append(next++);
                continue;
            }
            int end = next + 1;
            while (end < Length() && !starts_[end])
                ++end;
            // The last character of the text is never put back, since the dots stand for something
            // left out.
            if (end >= Length() ||
                !HasRoomForDots(fitted_.display + text_.substr(next, end - next)))
                return;
            while (next < end)
                Append(next++);
        }
    }

    float HeightOf(const std::u32string& drawn) const {
        const auto lines = 1 + std::count(drawn.begin(), drawn.end(), U'\n');
        return static_cast<float>(lines) * layout_.LineHeight();
    }

    /// Only the last line matters for the width, with the tags before it.
    bool HasRoomForDots(const std::u32string& drawn) const {
        if (room_.IsTooHigh(HeightOf(drawn)))
            return false;
        const size_t lineFeed = drawn.rfind(U'\n');
        const size_t start = lineFeed == std::u32string::npos ? 0 : lineFeed + 1;
        std::u32string line;
        // A style opened on an earlier line may still hold on the last one and change its width.
        for (size_t i = 0; i < start && style_.RichText; ++i) {
            if (fitted_.source[i] >= 0 && layout_.IsTag(fitted_.source[i]))
                line += drawn[i];
        }
        line.append(drawn, start).append(Dots);
        const Engine::TextLayout layout(line, style_);
        return !room_.IsTooWide(layout.Cursor(layout.Length()).x);
    }

    const std::u32string& text_;
    const Engine::TextLayout layout_;
    const std::vector<bool> starts_;
    Engine::TextStyle style_;
    const TextRoom room_;
    FittedText fitted_;
};

}  // namespace

FittedText FitText(const std::u32string& text, const Engine::TextStyle& style,
                   const TextRoom& room) {
    return Fitter(text, style, room).Fit();
}

}  // namespace Corvane::Interface
