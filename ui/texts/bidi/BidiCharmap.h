#pragma once

#include <iosfwd>
#include <string>
#include <string_view>
#include <vector>

#include "ui/texts/bidi/BidiClass.h"

namespace Corvane {

/// The class of each character, in runs of equal ones.
class BidiCharmap {
public:
    /// A record of the table has 5 bytes: the run's first code point, little-endian, and its class.
    /// Throws an IoError when the table isn't whole.
    BidiCharmap(std::string name, std::string_view table);

    const std::string& name() const { return name_; }
    /// For each UTF-16 unit. What lies before the first run is L.
    std::vector<BidiClass> getCodes(std::u16string_view text) const;

    // To look at while debugging

    /// The characters, then their classes.
    void dumpInfo(std::ostream& out, std::u16string_view text) const;
    /// "[3 R, 17 WS]"
    static void dumpCodes(std::ostream& out, const std::vector<BidiClass>& codes);
    /// "a", "[space]", "0x5d0"
    static void dumpChar(std::ostream& out, char16_t character);

private:
    BidiClass ClassOf(char16_t character) const;

    std::string name_;
    std::vector<int32_t> starts_;
    std::vector<BidiClass> classes_;
};

}  // namespace Corvane
