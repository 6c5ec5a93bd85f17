#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "ui/texts/bidi/BidiClass.h"

namespace Corvane {

/// Which brackets belong together.
class BidiBracketMap {
public:
    /// A record of the table has 3 bytes: a bracket, its partner and its type. Throws an IoError
    /// when the table isn't whole.
    BidiBracketMap(const std::string& name, std::string_view table);

    BracketType getBracketType(char16_t character) const;
    /// The character itself when it is no bracket.
    char16_t getPairedBracket(char16_t character) const;

    std::vector<BracketType> getBracketTypes(std::u16string_view text) const;
    /// Equal for the two brackets of a pair: the opening one.
    std::vector<char16_t> getBracketValues(std::u16string_view text) const;

private:
    struct Bracket {
        char16_t partner;
        BracketType type;
    };
    std::map<char16_t, Bracket> brackets_;
};

}  // namespace Corvane
