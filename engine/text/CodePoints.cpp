/*
 * Converts texts between UTF-8 and code points and finds the borders of what people take for one
 * character. `GraphemeStarts` does the finding: simple texts are answered at once, others go
 * through ICU. `GraphemeStart` and `GraphemeEnd` each build those flags for the whole text and
 * walk them from `i`, so a caller with many positions does better to keep one list of flags.
 */
#include "engine/text/CodePoints.h"

#include <unicode/brkiter.h>
#include <unicode/unistr.h>

#include "engine/core/Errors.h"

namespace Engine::Text {

namespace {

icu::UnicodeString ToIcu(std::u32string_view text) {
    return icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(text.data()),
                                         static_cast<int32_t>(text.size()));
}

/// Below U+0300 nothing joins the character before it, but for a line feed behind its return.
bool IsSimple(std::u32string_view text) {
    return std::all_of(text.begin(), text.end(),
                       [](char32_t c) { return c < 0x300 && c != U'\r'; });
}

}  // namespace

std::u32string ToCodePoints(std::string_view text) {
    std::u32string result;
    result.reserve(text.size());
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = static_cast<int32_t>(text.size());
    for (int32_t i = 0; i < length;) {
        UChar32 c;
        // Moves `i` past the bytes it has read, which is why the loop has no step of its own.
        U8_NEXT_OR_FFFD(bytes, i, length, c);
        result.push_back(static_cast<char32_t>(c));
    }
    return result;
}

std::string FromCodePoints(std::u32string_view text) {
    std::string result;
    result.reserve(text.size());
    for (char32_t c : text) {
        // UTF-8 has no form for these, and U8_APPEND_UNSAFE doesn't check.
        if (c > 0x10FFFF || U_IS_SURROGATE(c))
            c = 0xFFFD;
        char bytes[U8_MAX_LENGTH];
        int32_t length = 0;
        U8_APPEND_UNSAFE(bytes, length, c);
        result.append(bytes, length);
    }
    return result;
}

std::vector<bool> GraphemeStarts(std::u32string_view text) {
    if (IsSimple(text))
        return std::vector<bool>(text.size(), true);

    // An iterator holds a text and a position, so each thread has its own.
    static thread_local const std::unique_ptr<icu::BreakIterator> characters = [] {
        UErrorCode status = U_ZERO_ERROR;
        std::unique_ptr<icu::BreakIterator> iterator(
            icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
        if (U_FAILURE(status))
            throw IoError(std::string("ICU has no character rules: ") + u_errorName(status));
        return iterator;
    }();
    const icu::UnicodeString units = ToIcu(text);
    characters->setText(units);
    std::vector<bool> starts(text.size());
    int32_t unit = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        starts[i] = characters->isBoundary(unit);
        // ICU counts UTF-16 units. Behind one code point above U+FFFF, index 1 is unit 2.
        unit += U16_LENGTH(text[i]);
    }
    return starts;
}

int GraphemeStart(std::u32string_view text, int i) {
    const auto starts = GraphemeStarts(text);
    i = std::clamp(i, 0, static_cast<int>(text.size()));
    while (i > 0 && i < static_cast<int>(text.size()) && !starts[i])
        --i;
    return i;
}

int GraphemeEnd(std::u32string_view text, int i) {
    const auto starts = GraphemeStarts(text);
    const int length = static_cast<int>(text.size());
    i = std::clamp(i, 0, length);
    // At least one step, or a position at a start would stay there. For an e with a separate
    // accent, 0 and 1 both give 2.
    if (i < length)
        ++i;
    while (i < length && !starts[i])
        ++i;
    return i;
}

}  // namespace Engine::Text
