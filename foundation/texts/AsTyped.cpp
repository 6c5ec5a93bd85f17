/*
 * Folds text into a form for searching, one UTF-16 unit at a time: each is lowered, then replaced
 * through a table, a fixed offset or its canonical decomposition. Accents that are characters of
 * their own are dropped after a plain Latin letter.
 */
#include "foundation/texts/AsTyped.h"

#include <unicode/uchar.h>
#include <unicode/unorm2.h>

#include <iterator>

namespace Corvane {

namespace {

bool IsPlainLatin(char16_t c) {
    return c >= u'a' && c <= u'z';
}

bool IsAccent(char16_t c) {
    return c >= 0x300 && c < 0x370;
}

char16_t Plain(char16_t c) {
    // The two strings are matched by position and must stay equally long.
    constexpr std::u16string_view Whole = u"łøđħıŧ’ё\u3000", Typed = u"lodhit'е ";
    constexpr char16_t FirstWide = u'！', LastWide = u'～';  // in the order of ASCII
    if (c < 0x80)
        return c;
    // Full-width a is 0xFF41; minus 0xFF01 plus 0x21 gives 0x61, the plain a.
    if (c >= FirstWide && c <= LastWide)
        return c - FirstWide + u'!';
    if (const size_t at = Whole.find(c); at != std::u16string_view::npos)
        return Typed[at];
    UErrorCode status = U_ZERO_ERROR;
    UChar parts[8];
    const int32_t length = unorm2_getDecomposition(unorm2_getNFDInstance(&status), c, parts,
                                                   std::size(parts), &status);
    // é decomposes into e and an accent and gives e; й starts with a Cyrillic letter and stays
    // whole.
    return U_SUCCESS(status) && length > 0 && IsPlainLatin(parts[0]) ? parts[0] : c;
}

}  // namespace

std::u16string AsTyped(std::u16string_view text) {
    std::u16string typed;
    for (const char16_t c : text)
        if (c == u'ß')
            typed += u"ss";
        else if (!IsAccent(c) || typed.empty() || !IsPlainLatin(typed.back()))
            typed += Plain(static_cast<char16_t>(u_tolower(c)));
    return typed;
}

}  // namespace Corvane
