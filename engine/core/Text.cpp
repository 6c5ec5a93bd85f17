/*
 * Converts between UTF-8 and UTF-16 with the macros of ICU and puts U+FFFD in place of whatever is
 * malformed. Decode picks the encoding of raw bytes by their byte order mark and takes them for
 * UTF-8 when there is none. UTF-8 input is read through EachCharacter; UTF-16 goes through
 * FromUtf16, which builds its result with Append.
 */
#include "engine/core/Text.h"

#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace Engine::Text {

namespace {

constexpr char32_t Replacement = 0xFFFD;

/// Calls `use(character, begin, end)` for each character; -1 stands for what is none.
template <class Use>
void EachCharacter(std::string_view text, Use&& use) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = static_cast<int64_t>(text.size());
    for (int64_t i = 0; i < length;) {
        const int64_t begin = i;
        UChar32 character;
        // Moves `i` behind the character, or behind the malformed bytes, hence the saved `begin`.
        U8_NEXT(bytes, i, length, character);
        use(character, begin, i);
    }
}

std::string DecodeUtf8(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size());
    int64_t copied = 0;
    EachCharacter(bytes, [&](UChar32 character, int64_t begin, int64_t end) {
        if (character >= 0)
            return;
        // Good stretches are copied whole. For 'a', 0xFF, 'b' this adds "a", then the replacement,
        // and `copied` becomes 2; the "b" follows at the end.
        text.append(bytes, copied, begin - copied);
        Append(text, Replacement);
        copied = end;
    });
    return text.append(bytes, copied);
}

std::string DecodeUtf16(std::string_view bytes, bool bigEndian) {
    // An odd last byte is dropped: 5 bytes make 2 units.
    std::u16string units(bytes.size() / 2, 0);
    for (size_t i = 0; i < units.size(); ++i) {
        const auto first = static_cast<uint8_t>(bytes[2 * i]);
        const auto second = static_cast<uint8_t>(bytes[2 * i + 1]);
        // The bytes 0x41 0x00 are 'A' in little endian.
        units[i] = static_cast<char16_t>(bigEndian ? first << 8 | second : second << 8 | first);
    }
    return FromUtf16(units);
}

}  // namespace

std::string Decode(std::string_view bytes) {
    if (bytes.starts_with("\xFF\xFE"))
        return DecodeUtf16(bytes.substr(2), false);
    if (bytes.starts_with("\xFE\xFF"))
        return DecodeUtf16(bytes.substr(2), true);
    if (bytes.starts_with("\xEF\xBB\xBF"))
        bytes.remove_prefix(3);
    return DecodeUtf8(bytes);
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // Always enough: no character takes more units than it had bytes.
    units.reserve(text.size());
    EachCharacter(text, [&](UChar32 character, int64_t, int64_t) {
        if (character < 0)
            character = Replacement;
        // Needs a surrogate pair: U+1F600 becomes 0xD83D 0xDE00.
        if (character > 0xFFFF) {
            units += U16_LEAD(character);
            units += U16_TRAIL(character);
        } else {
            units += static_cast<char16_t>(character);
        }
    });
    return units;
}

std::string FromUtf16(std::u16string_view text) {
    std::string result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        UChar32 character;
        // A surrogate without its partner comes out as it is; Append replaces it.
        U16_NEXT(text, i, text.size(), character);
        Append(result, character);
    }
    return result;
}

void Append(std::string& text, char32_t character) {
    // The macro below checks nothing, so the value has to be valid before it gets there.
    if (character > 0x10FFFF || U_IS_SURROGATE(character))
        character = Replacement;
    uint8_t bytes[4];
    int length = 0;
    U8_APPEND_UNSAFE(bytes, length, character);
    text.append(reinterpret_cast<const char*>(bytes), length);
}

}  // namespace Engine::Text
