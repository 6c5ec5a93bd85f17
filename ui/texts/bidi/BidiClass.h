#pragma once

#include <cstdint>

namespace Corvane {

/// How a character behaves among others that run the other way (UAX #9), numbered as in the table
/// of characters.
enum class BidiClass : uint8_t {
    L,
    LRE,
    LRO,
    R,
    AL,
    RLE,
    RLO,
    PDF,
    EN,
    ES,
    ET,
    AN,
    CS,
    NSM,
    BN,
    B,
    S,
    WS,
    ON,
    LRI,
    RLI,
    FSI,
    PDI
};

enum class BracketType : uint8_t { None, Opening, Closing };

}  // namespace Corvane
