#pragma once

#include <string>

#include "ui/texts/bidi/BidiBracketMap.h"
#include "ui/texts/bidi/BidiCharmap.h"

namespace Corvane {

/// Puts texts with Hebrew or Arabic words in the order in which their characters stand on a line,
/// for what draws strictly from left to right. `Arabic` gives the letters their shapes before. No
/// language of this program needs it yet.
class BidiConvert {
public:
    /// Made at its first use of the two tables in the packaged data. Throws an IoError when one is
    /// missing or damaged.
    static BidiConvert& Instance();
    BidiConvert(BidiCharmap charmap, BidiBracketMap brackets);

    /// Each line by itself; its first letter tells from which side it is read.
    std::string Convert(const std::string& text) const;
    /// One line. Throws an ArgumentError when another sign than the end of a line parts it.
    std::string ConvertParagraph(const std::string& text) const;

private:
    BidiCharmap charmap_;
    BidiBracketMap brackets_;
};

}  // namespace Corvane
