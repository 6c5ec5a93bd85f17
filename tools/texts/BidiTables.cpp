/*
 * Builds two binary tables from ICU's character data: runs of characters with one direction class,
 * and the paired brackets of ASCII. MakeBidiTables returns the bytes by file name and leaves the
 * writing to its caller.
 */
#include "tools/texts/BidiTables.h"

#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include <optional>

#include "ui/texts/bidi/BidiClass.h"

namespace Corvane::Texts {

namespace {

BidiClass ClassOf(UChar32 character) {
    using enum BidiClass;
    // In the order of ICU's classes
    constexpr BidiClass Classes[] = {L,   R,  EN,  ES,  ET,  AN,  CS, B,   S,   WS,  ON, LRE,
                                     LRO, AL, RLE, RLO, PDF, NSM, BN, FSI, LRI, RLI, PDI};
    // Half of a picture, most likely
    return U_IS_SURROGATE(character) ? ON : Classes[u_charDirection(character)];
}

/// A record for each run of characters of one class.
std::string MakeCharacters() {
    constexpr UChar32 Last = 0xFFFF;
    std::string table;
    std::optional<BidiClass> before;
    for (UChar32 c = 0; c <= Last; ++c) {
        const BidiClass own = ClassOf(c);
        // exchange stores the new class and hands back the former one. At character 0 there is
        // none, which equals no class, so the first record is written there.
        if (std::exchange(before, own) == own)
            continue;
        // A record has five bytes: the run's first character, lowest byte first, then the class. A
        // start at U+0590 is 90 05 00 00.
        for (int byte = 0; byte < 4; ++byte)
            table += static_cast<char>(c >> (8 * byte));
        table += static_cast<char>(own);
    }
    return table;
}

std::string MakeBrackets() {
    constexpr UChar32 LastAscii = 0x7F;
    std::string table;
    for (UChar32 c = 0; c <= LastAscii; ++c)
        if (const int type = u_getIntPropertyValue(c, UCHAR_BIDI_PAIRED_BRACKET_TYPE)) {
            // Three bytes for a bracket: itself, its partner and its type, so "(" gives 28 29 and
            // Opening.
            table += static_cast<char>(c);
            table += static_cast<char>(u_getBidiPairedBracket(c));
            table +=
                static_cast<char>(type == U_BPT_OPEN ? BracketType::Opening : BracketType::Closing);
        }
    return table;
}

}  // namespace

std::map<std::string, std::string> MakeBidiTables() {
    return {{"data/unicodesym.txt", MakeCharacters()}, {"data/unicodebra.txt", MakeBrackets()}};
}

}  // namespace Corvane::Texts
