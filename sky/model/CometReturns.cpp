/*
 * Looks up a comet's passages in a table and turns one into an ellipse.
 */
#include "sky/model/CometReturns.h"

#include <algorithm>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"

namespace Corvane::Sky {

namespace {

constexpr CometReturn Returns[] = {
    {},
#include "sky/model/CometReturns.inc"
};

}  // namespace

Astronomy::Planets::Theories::EllipticalOrbit CometReturn::EllipseAt(double meanAnomaly) const {
    constexpr double GaussYear = 365.2568983;  // days, of a body at 1 AU
    // Pericentre 1 and eccentricity 0.75 give a semi-major axis of 4 AU and thus 8 Gauss years.
    const double period = GaussYear * std::pow(pericentre / (1 - eccentricity), 1.5);
    return {pericentre * Astronomy::AstroConstants::KmPerAu,
            eccentricity,
            inclination,
            ascendingNode,
            argOfPericentre,
            meanAnomaly,
            period,
            jd + meanAnomaly / 360 * period};
}

std::span<const CometReturn> EarlierReturns(int32_t comet) {
    // Needs the table sorted by comet; an unknown number gives an empty span.
    return std::ranges::equal_range(Returns, comet, {}, &CometReturn::comet);
}

}  // namespace Corvane::Sky
