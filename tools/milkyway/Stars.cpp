/*
 * Adds up the light of the catalogue's faint stars in three colour grids, and their number in a
 * fourth. AddUpStars works out the rotation into the picture's frame once and hands it with the
 * sums to Add for each star.
 */
#include "tools/milkyway/Stars.h"

#include <fmt/format.h>

#include <cmath>

#include "app/core/scene/SkyCore.h"
#include "sky/model/SkyUtils.h"
#include "tools/tables/TychoStars.h"

namespace Corvane::MilkyWay {

using Catalog::TychoStar;
using MathLib::QuaternionD;

namespace {

/// Stars up to here are drawn one by one.
constexpr float FaintestSeen = 6.5f;

void Add(const TychoStar& star, const QuaternionD& toPicture, StarSums& sums) {
    if (star.magnitude < FaintestSeen)
        return;
    // Right ascension comes in degrees and is wanted in hours.
    const auto direction = toPicture * Sky::SkyUtils::RaDecToWorld(star.ra / 15, star.dec);
    const auto [x, y] = SkyGrid::CellOf(direction);
    // A cell at latitude 60 degrees covers half the sky of one at the equator, so its stars count
    // double. SkyGrid::Blurred relies on this.
    const float perAngle = 1 / std::cos(SkyGrid::Latitude(y));
    // Faint stars stand for the many around them that no list has.
    const auto light = [&](float magnitude) {
        // Magnitude 11 gives 1, and 13 or fainter gives about 0.33.
        return perAngle * std::pow(10.f, -0.24f * (std::min(magnitude, 13.f) - 11));
    };
    // Zero at a colour index of 0.7. At 1.7 the star counts as 0.25 magnitudes brighter in red and
    // 0.35 fainter in blue.
    const float warmth = std::clamp(star.bv, -0.3f, 2.f) - 0.7f;
    sums.light[0].At(x, y) += light(star.magnitude - 0.25f * warmth);
    sums.light[1].At(x, y) += light(star.magnitude);
    sums.light[2].At(x, y) += light(star.magnitude + 0.35f * warmth);
    sums.count.At(x, y) += perAngle;
}

}  // namespace

StarSums AddUpStars(const std::filesystem::path& folder) {
    const auto toPicture = QuaternionD::Inverse(QuaternionD(Kelvara2::SkyCore::GalaRotation()));
    StarSums sums;
    const int stars = Catalog::ForEachTychoStar(
        folder, [&](const TychoStar& star) { Add(star, toPicture, sums); });
    fmt::print("{} stars\n", stars);
    return sums;
}

}  // namespace Corvane::MilkyWay
