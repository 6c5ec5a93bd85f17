/*
 * Replaces Arabic letters by the characters for their joined shapes, and turns single shapes back
 * into letters. One pass over the UTF-16 text remembers only whether the letter before joins to
 * the current one, and looks past marks for the letter that follows. The two answers give an
 * ArType, whose number is the offset from the letter's isolated shape. Those isolated shapes are
 * computed at compile time from the order of the letters.
 */
#include "ui/texts/bidi/Arabic.h"

#include "engine/core/Text.h"

namespace Corvane::Arabic {

namespace {

constexpr char16_t FirstLetter = 0x621, LastLetter = 0x64A;
constexpr char16_t FirstShape = 0xFE80, LastShape = 0xFEF4;
constexpr char16_t FirstLamAlef = 0xFEF5, LastLamAlef = 0xFEFC;
constexpr char16_t Lam = 0x644, Tatweel = 0x640, AlefMaksura = 0x649;
constexpr std::u16string_view Alefs = u"\u0622\u0623\u0625\u0627";  // as their ligatures follow
constexpr std::u16string_view JoiningBefore =
    u"\u0622\u0623\u0624\u0625\u0627\u0629\u062F\u0630\u0631\u0632\u0648";

// False for U+063B to U+0640, tatweel included. They lie among the letters but have no place in
// the row of shapes.
constexpr bool HasShapes(char16_t letter) {
    return letter < 0x63B || letter > Tatweel;
}

/// How many shapes a letter has among those from U+FE80 on.
constexpr int CountShapes(char16_t letter) {
    if (!HasShapes(letter))
        return 0;
    if (letter == FirstLetter)
        return 1;
    // Two shapes are isolated and final; four add initial and medial, in the order of ArType.
    return letter == AlefMaksura || JoiningBefore.find(letter) != std::u16string_view::npos ? 2 : 4;
}

/// The shapes follow each other as the letters do.
constexpr auto IsolatedShapes = [] {
    // Each letter starts where the shapes of the one before end: U+0627 has two from U+FE8D on, so
    // U+0628 starts at U+FE8F. Letters without shapes stand for themselves and take no room.
    std::array<char16_t, LastLetter - FirstLetter + 1> shapes{};
    char16_t shape = FirstShape;
    for (char16_t letter = FirstLetter; letter <= LastLetter; ++letter) {
        shapes[letter - FirstLetter] = HasShapes(letter) ? shape : letter;
        shape += static_cast<char16_t>(CountShapes(letter));
    }
    return shapes;
}();
// A wrong count for one letter would move all that follow; the last letter, with its four shapes,
// must end exactly at the last shape.
static_assert(IsolatedShapes.back() + 3 == LastShape);

/// The next character that isn't a mark; the text's length when there is none.
size_t FindNext(std::u16string_view text, size_t after) {
    do
        ++after;
    while (after < text.size() && isTransparentChar(text[after]));
    return after;
}

constexpr ArType TypeOf(bool joinsBefore, bool joinsAfter) {
    if (joinsAfter)
        return joinsBefore ? ArType::MEDIAL : ArType::INITIAL;
    return joinsBefore ? ArType::FINAL : ArType::ISOLATED;
}

}  // namespace

std::string process(const std::string& text) {
    const std::u16string letters = Engine::Text::ToUtf16(text);
    std::u16string shaped;
    bool joins = false;  // the letter before, to this one
    for (size_t i = 0; i < letters.size(); ++i) {
        const char16_t c = letters[i];
        if (isTransparentChar(c)) {
            shaped += c;
            continue;
        }
        const size_t next = FindNext(letters, i);
        if (isLamChar(c) && next < letters.size() && isAlefChar(letters[next])) {
            // Alef never joins to what follows, so only the isolated and the final ligature occur,
            // and the next letter starts unjoined.
            shaped += linkLamAlef(letters[next], TypeOf(joins, false));
            joins = false;
            i = next;
            continue;
        }
        // Three times U+0628 gives initial U+FE91, medial U+FE92 and final U+FE90.
        const bool joinsAfter =
            isLinkableAfter(c) && next < letters.size() && isLinkableBefore(letters[next]);
        shaped += linkChar(c, TypeOf(joins && isLinkableBefore(c), joinsAfter));
        joins = joinsAfter || c == Tatweel;
    }
    return Engine::Text::FromUtf16(shaped);
}

bool isAlefChar(char16_t c) {
    return Alefs.find(c) != std::u16string_view::npos;
}

bool isLamChar(char16_t c) {
    return c == Lam;
}

bool isLamAlefChar(char16_t c) {
    return c >= FirstLamAlef && c <= LastLamAlef;
}

bool isTransparentChar(char16_t c) {
    return c >= 0x64B && c <= 0x65E;
}

bool inLinkRange(char16_t c) {
    return c >= FirstLetter && c <= LastLetter;
}

bool inUnlinkRange(char16_t c) {
    return c >= FirstShape && c <= LastShape;
}

bool isLinkableBefore(char16_t c) {
    return getCharLinkType(c) != Position::NONE;
}

bool isLinkableAfter(char16_t c) {
    const Position type = getCharLinkType(c);
    return type == Position::DUAL || type == Position::CAUSING;
}

Position getCharLinkType(char16_t c) {
    // Tested first, as HasShapes is false for tatweel and the next test would give NONE.
    if (c == Tatweel)
        return Position::CAUSING;
    if (!inLinkRange(c) || c == FirstLetter || !HasShapes(c))
        return Position::NONE;
    return JoiningBefore.find(c) != std::u16string_view::npos ? Position::BEFORE : Position::DUAL;
}

// The type must fit the letter. Alef maksura has two shapes in the row, so adding 2 for INITIAL to
// its U+FEEF would give U+FEF1, which belongs to the next letter.
char16_t linkChar(char16_t letter, ArType type) {
    if (!inLinkRange(letter) || !HasShapes(letter))
        return letter;
    // Its other shapes were added later, at another place.
    if (letter == AlefMaksura && type == ArType::INITIAL)
        return 0xFBE8;
    if (letter == AlefMaksura && type == ArType::MEDIAL)
        return 0xFBE9;
    return static_cast<char16_t>(IsolatedShapes[letter - FirstLetter] + static_cast<int>(type));
}

// `alef` must be one of Alefs. U+0627 is number 3 there: U+FEF5 + 6 = U+FEFB, or U+FEFC when
// final.
char16_t linkLamAlef(char16_t alef, ArType type) {
    const auto number = static_cast<int>(Alefs.find(alef));
    return static_cast<char16_t>(FirstLamAlef + 2 * number + (type == ArType::FINAL ? 1 : 0));
}

char16_t unlinkChar(char16_t shape) {
    if (shape == 0xFBE8 || shape == 0xFBE9)
        return AlefMaksura;
    if (!inUnlinkRange(shape))
        return shape;
    char16_t letter = LastLetter;
    // Goes down to the last letter whose shapes start at or before this one: U+FE92 passes U+0629,
    // which starts at U+FE93, and stops at U+0628. Letters without shapes must be skipped, as
    // their own small values would stop the search too early.
    while (!HasShapes(letter) || IsolatedShapes[letter - FirstLetter] > shape)
        --letter;
    return letter;
}

char16_t unlinkLamAlef(char16_t shape) {
    return isLamAlefChar(shape) ? Alefs[(shape - FirstLamAlef) / 2] : shape;
}

}  // namespace Corvane::Arabic
