/*
 * Gives each UTF-16 unit of a text its bidirectional class, from a table of runs that is unpacked
 * into two parallel lists. A lookup is a binary search for the run that holds the character. The
 * remaining functions print characters and classes for debugging.
 */
#include "ui/texts/bidi/BidiCharmap.h"

#include <ostream>

#include "engine/core/Errors.h"

namespace Corvane {

namespace {

constexpr size_t RecordSize = 5;
constexpr const char* Names[] = {"L",  "LRE", "LRO", "R",   "AL",  "RLE", "RLO", "PDF",
                                 "EN", "ES",  "ET",  "AN",  "CS",  "NSM", "BN",  "B",
                                 "S",  "WS",  "ON",  "LRI", "RLI", "FSI", "PDI"};

}  // namespace

// The records must come in ascending order of their first code point, as the binary search relies
// on it and nothing here sorts them. Messages use `name_`, since `name` has been moved from.
BidiCharmap::BidiCharmap(std::string name, std::string_view table) : name_(std::move(name)) {
    if (table.empty() || table.size() % RecordSize != 0)
        throw Engine::IoError(fmt::format("{}: expected records of {} bytes, got {} bytes", name_,
                                          RecordSize, table.size()));
    for (size_t at = 0; at < table.size(); at += RecordSize) {
        uint32_t start = 0;
        // Bytes 0x90 0x05 0 0 give 0x90 | 0x05 << 8 = 0x590. The cast to uint8_t comes first, so
        // that a byte from 0x80 on can't spread its sign over the higher ones.
        for (size_t byte = 0; byte < 4; ++byte)
            start |= static_cast<uint32_t>(static_cast<uint8_t>(table[at + byte])) << (8 * byte);
        const auto code = static_cast<uint8_t>(table[at + 4]);
        // Keeps each stored class within Names, which dumpCodes indexes without a test.
        if (code >= std::size(Names))
            throw Engine::IoError(fmt::format("{}: there is no class {}", name_, code));
        starts_.push_back(static_cast<int32_t>(start));
        classes_.push_back(static_cast<BidiClass>(code));
    }
}

BidiClass BidiCharmap::ClassOf(char16_t character) const {
    // Finds the first run that starts after the character; the one before it holds the character.
    // With starts 0 and 0x590, 0x5D0 finds the end of the list, so index 1 is taken.
    const auto next = std::ranges::upper_bound(starts_, static_cast<int32_t>(character));
    return next == starts_.begin() ? BidiClass::L : classes_[next - starts_.begin() - 1];
}

std::vector<BidiClass> BidiCharmap::getCodes(std::u16string_view text) const {
    std::vector<BidiClass> codes;
    codes.reserve(text.size());
    for (const char16_t character : text)
        codes.push_back(ClassOf(character));
    return codes;
}

void BidiCharmap::dumpInfo(std::ostream& out, std::u16string_view text) const {
    for (const char16_t character : text)
        dumpChar(out, character);
    out << ' ';
    dumpCodes(out, getCodes(text));
}

void BidiCharmap::dumpCodes(std::ostream& out, const std::vector<BidiClass>& codes) {
    const char* between = "";
    out << '[';
    for (const BidiClass code : codes) {
        const auto number = static_cast<int>(code);
        out << std::exchange(between, ", ") << number << ' ' << Names[number];
    }
    out << ']';
}

void BidiCharmap::dumpChar(std::ostream& out, char16_t character) {
    if (character == u' ')
        out << "[space]";
    else if (character == u'-')
        out << "[hyphen]";
    else if (character == u',')
        out << "[comma]";
    else if (character > u' ' && character < 0x7F)
        out << static_cast<char>(character);
    else
        out << fmt::format("0x{:x}", static_cast<int>(character));
}

}  // namespace Corvane
