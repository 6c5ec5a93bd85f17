#pragma once

#include <cstdint>
#include <string>

namespace Corvane::Kelvara2 {

enum class InfographicsItemType : int32_t { Image, Text };

/// One figure of an object: a picture or a row, with its words in the person's language and units.
struct InfographicsItemInfo {
    std::string Name;  // the key, such as "RADIUS"; also that of its picture
    InfographicsItemType Type = InfographicsItemType::Text;
    std::string LocalizedName;
    std::string LocalizedValue;
};

}  // namespace Corvane::Kelvara2
