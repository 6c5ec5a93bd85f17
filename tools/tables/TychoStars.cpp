/*
 * Goes through the numbered parts of the Tycho-2 catalogue, from 00 until one can't be read, and
 * hands each usable star to a callback. Read picks position and the two magnitudes from a line by
 * field number and converts them to V and B-V. Lines without a position or without both magnitudes
 * are passed over and not counted.
 */
#include "tools/tables/TychoStars.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <optional>
#include <string_view>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"

namespace Corvane::Catalog {

namespace {

/// The field of this number, from 0; fields end in "|".
std::optional<float> Field(std::string_view line, int number) {
    for (; number > 0; --number) {
        const size_t bar = line.find('|');
        if (bar == std::string_view::npos)
            return std::nullopt;
        line.remove_prefix(bar + 1);
    }
    // from_chars doesn't skip blanks. An empty field now begins with its bar, which doesn't parse
    // and gives nullopt.
    line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
    float value;
    const auto [end, error] = std::from_chars(line.data(), line.data() + line.size(), value);
    return error == std::errc() ? std::optional(value) : std::nullopt;
}

std::optional<TychoStar> Read(std::string_view line) {
    const auto ra = Field(line, 24), dec = Field(line, 25);
    auto BT = Field(line, 17), VT = Field(line, 19);
    if (!ra || !dec || (!BT && !VT))
        return std::nullopt;
    // A star without one of the two is taken for a yellow one.
    if (!VT)
        VT = *BT - 0.8f;
    // BT 10 alone gives VT 9.2, and VT 9.2 alone leads to the same star: the difference is 0.8, V
    // is 9.2 - 0.072 = 9.128 and B-V is 0.68.
    const float difference = BT ? *BT - *VT : 0.8f;
    return TychoStar{*ra, *dec, *VT - 0.09f * difference, 0.85f * difference};
}

}  // namespace

int ForEachTychoStar(const std::filesystem::path& folder,
                     const std::function<void(const TychoStar&)>& use) {
    int stars = 0;
    for (int part = 0;; ++part) {
        const auto text = Engine::Files::TryRead(folder / fmt::format("tyc2.dat.{:02}", part));
        if (!text)
            break;
        for (std::string_view rest = *text; !rest.empty();) {
            const size_t end = std::min(rest.find('\n'), rest.size() - 1);
            if (const auto star = Read(rest.substr(0, end))) {
                use(*star);
                ++stars;
            }
            rest.remove_prefix(end + 1);
        }
    }
    if (!stars)
        throw Engine::IoError(folder.string() + ": expected the files tyc2.dat.00 and so on");
    return stars;
}

}  // namespace Corvane::Catalog
