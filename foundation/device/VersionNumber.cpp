/*
 * Turns a version text into numbers and back; parts that weren't written stay `Absent` and are
 * left out again.
 */
#include "foundation/device/VersionNumber.h"

#include <charconv>

std::optional<VersionNumber> VersionNumber::Parse(std::string_view text) {
    std::array<int, 4> parts{Absent, Absent, Absent, Absent};
    const char* at = text.data();
    const char* end = at + text.size();
    for (size_t i = 0; i < parts.size(); ++i) {
        const auto [next, error] = std::from_chars(at, end, parts[i]);
        // from_chars accepts a minus, and "-0" would pass as 0. Empty text already fails with an
        // error, so `*at` isn't read then.
        if (error != std::errc() || *at == '-')
            return std::nullopt;
        if (next == end)
            return i == 0 ? std::nullopt
                          : std::optional(VersionNumber(parts[0], parts[1], parts[2], parts[3]));
        if (*next != '.')
            return std::nullopt;
        at = next + 1;
    }
    // Reached when a dot follows the fourth number.
    return std::nullopt;
}

std::string VersionNumber::ToString() const {
    std::string text = std::to_string(parts_[0]);
    for (size_t i = 1; i < parts_.size() && parts_[i] != Absent; ++i)
        text += "." + std::to_string(parts_[i]);
    return text;
}
