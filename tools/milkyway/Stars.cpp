#include "tools/milkyway/Stars.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>

#include "app/core/scene/SkyCore.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "sky/model/SkyUtils.h"

namespace Corvane::MilkyWay {

using MathLib::QuaternionD;

namespace {

/// Stars up to here are drawn one by one.
constexpr float FaintestSeen = 6.5f;

struct Row {
    float ra, dec;  // degrees
    float V, color;
};

/// The field of this number, from 0; fields end in "|".
std::optional<float> Field(std::string_view line, int number) {
    for (; number > 0; --number) {
        const size_t bar = line.find('|');
        if (bar == std::string_view::npos)
            return std::nullopt;
        line.remove_prefix(bar + 1);
    }
    line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
    float value;
    const auto [end, error] = std::from_chars(line.data(), line.data() + line.size(), value);
    return error == std::errc() ? std::optional(value) : std::nullopt;
}

std::optional<Row> Read(std::string_view line) {
    const auto ra = Field(line, 24), dec = Field(line, 25);
    auto BT = Field(line, 17), VT = Field(line, 19);
    if (!ra || !dec || (!BT && !VT))
        return std::nullopt;
    // A star without one of the two is taken for a yellow one.
    if (!VT)
        VT = *BT - 0.8f;
    const float difference = BT ? *BT - *VT : 0.8f;
    return Row{*ra, *dec, *VT - 0.09f * difference, 0.85f * difference};
}

void Add(const Row& star, const QuaternionD& toPicture, StarSums& sums) {
    if (star.V < FaintestSeen)
        return;
    const auto direction = toPicture * Sky::SkyUtils::RaDecToWorld(star.ra / 15, star.dec);
    const auto [x, y] = SkyGrid::CellOf(direction);
    const float perAngle = 1 / std::cos(SkyGrid::Latitude(y));
    // Faint stars stand for the many around them that no list has.
    const auto light = [&](float magnitude) {
        return perAngle * std::pow(10.f, -0.24f * (std::min(magnitude, 13.f) - 11));
    };
    const float warmth = std::clamp(star.color, -0.3f, 2.f) - 0.7f;
    sums.light[0].At(x, y) += light(star.V - 0.25f * warmth);
    sums.light[1].At(x, y) += light(star.V);
    sums.light[2].At(x, y) += light(star.V + 0.35f * warmth);
    sums.count.At(x, y) += perAngle;
}

}  // namespace

StarSums AddUpStars(const std::filesystem::path& folder) {
    const auto toPicture = QuaternionD::Inverse(QuaternionD(Kelvara2::SkyCore::GalaRotation()));
    StarSums sums;
    int stars = 0;
    for (int part = 0;; ++part) {
        const auto text = Engine::Files::TryRead(folder / fmt::format("tyc2.dat.{:02}", part));
        if (!text)
            break;
        for (std::string_view rest = *text; !rest.empty();) {
            const size_t end = std::min(rest.find('\n'), rest.size() - 1);
            if (const auto star = Read(rest.substr(0, end))) {
                Add(*star, toPicture, sums);
                ++stars;
            }
            rest.remove_prefix(end + 1);
        }
    }
    if (!stars)
        throw Engine::IoError(folder.string() + ": expected the files tyc2.dat.00 and so on");
    fmt::print("{} stars\n", stars);
    return sums;
}

}  // namespace Corvane::MilkyWay
