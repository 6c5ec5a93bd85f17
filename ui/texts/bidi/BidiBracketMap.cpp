/*
 * Reads a packed table of brackets into a map and answers from it for single characters or whole
 * texts. The answers for a text have one entry per UTF-16 unit, so BidiParagraph can use them by
 * the same index as the character classes.
 */
#include "ui/texts/bidi/BidiBracketMap.h"

#include "engine/core/Errors.h"

namespace Corvane {

namespace {

constexpr size_t RecordSize = 3;

}  // namespace

BidiBracketMap::BidiBracketMap(const std::string& name, std::string_view table) {
    if (table.empty() || table.size() % RecordSize != 0)
        throw Engine::IoError(fmt::format("{}: expected records of {} bytes, got {} bytes", name,
                                          RecordSize, table.size()));
    for (size_t at = 0; at < table.size(); at += RecordSize) {
        // The type's number becomes a BracketType directly, so anything but 1 and 2 is refused
        // here. A second record for the same bracket replaces the first.
        const auto type = static_cast<BracketType>(table[at + 2]);
        if (type != BracketType::Opening && type != BracketType::Closing)
            throw Engine::IoError(
                fmt::format("{}: expected a type 1 or 2 for {}", name, table[at]));
        brackets_[table[at]] = {static_cast<uint8_t>(table[at + 1]), type};
    }
}

BracketType BidiBracketMap::getBracketType(char16_t character) const {
    const auto bracket = brackets_.find(character);
    return bracket == brackets_.end() ? BracketType::None : bracket->second.type;
}

char16_t BidiBracketMap::getPairedBracket(char16_t character) const {
    const auto bracket = brackets_.find(character);
    return bracket == brackets_.end() ? character : bracket->second.partner;
}

std::vector<BracketType> BidiBracketMap::getBracketTypes(std::u16string_view text) const {
    std::vector<BracketType> types;
    for (const char16_t character : text)
        types.push_back(getBracketType(character));
    return types;
}

// "(" and ")" both give "(", so two brackets match when their values are equal. This is how
// BidiParagraph finds pairs without knowing partners.
std::vector<char16_t> BidiBracketMap::getBracketValues(std::u16string_view text) const {
    std::vector<char16_t> values;
    for (const char16_t character : text)
        values.push_back(getBracketType(character) == BracketType::Closing
                             ? getPairedBracket(character)
                             : character);
    return values;
}

}  // namespace Corvane
