#include "astronomy/motion/SatelliteBodyMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

constexpr double MinutesPerDay = 1440;
constexpr int GoodDays = 365;  // How far from its epoch a set is trusted

const QuaternionD J2000EquatorFrameRot =
    QuaternionD::AngleAxis(-0.4090928022894658, Vector3D::right);

/// Eastwards about the Earth's axis.
Vector3D Turned(const Vector3D& place, double angle) {
    return QuaternionD::AngleAxis(-angle, J2000EquatorFrameRot * Vector3D::up) * place;
}

/// Sun and Moon hold those that stand over one place; their planes don't turn on.
double NodeRateOf(const SatelliteOrbit& orbit) {
    constexpr double SiderealDay = 0.99726957, Tolerance = 0.01;
    return std::abs(orbit.PeriodDays() / SiderealDay - 1) < Tolerance ? 0 : orbit.NodeRate();
}

}  // namespace

SatelliteBodyMath::SatelliteBodyMath(OrbitPtr orbit) : orbit_(std::move(orbit)) {
    minValidDate_ = orbit_->EpochJD() - GoodDays;
    orbitPeriod_ = orbit_->PeriodDays();
    orbitSize_ = orbit_->SemiMajorAxis();
    nodeRate_ = NodeRateOf(*orbit_);
    placeAtEpoch_ = Position(orbit_->EpochJD());  // Throws for a set that is of no use.
    first_ = FarthestRevolution(-GoodDays);
    last_ = FarthestRevolution(GoodDays);
}

/// The air brakes low satellites: within a year some come down, and there is no place after that.
/// Nor is there a sensible one long before the epoch, where the equations undo the braking.
SatelliteBodyMath::Revolution SatelliteBodyMath::FarthestRevolution(int days) const {
    if (const auto revolution = RevolutionFrom(days))
        return *revolution;
    int good = 0, bad = days;
    while (std::abs(bad - good) > 1) {
        const int middle = (good + bad) / 2;
        (RevolutionFrom(middle) ? good : bad) = middle;
    }
    return RevolutionFrom(good).value_or(Revolution{orbit_->EpochJD(), orbitPeriod_, {}});
}

/// None when the set doesn't reach that far from its epoch.
std::optional<SatelliteBodyMath::Revolution> SatelliteBodyMath::RevolutionFrom(int days) const try {
    constexpr double LargestChange = 0.2;  // share of the period; beyond it, places are nonsense
    const double start = orbit_->EpochJD() + days, period = PeriodAt(start);
    if (!(std::abs(period / orbitPeriod_ - 1) < LargestChange))
        return std::nullopt;
    // Where the air has shortened the way round, the epoch's period would leave a wide gap.
    Revolution revolution{start, std::abs(days) == GoodDays ? orbitPeriod_ : period, {}};
    revolution.gap = Turned(Position(start), nodeRate_ * revolution.period) -
                     Position(start + revolution.period);
    return revolution;
} catch (const PropagationError&) {
    return std::nullopt;
}

/// Days of the revolution that begins at a date, from the height and speed there.
double SatelliteBodyMath::PeriodAt(double jd) const {
    constexpr double GM = 398600.8;  // km³/s²
    const auto [position, velocity] = orbit_->At((jd - orbit_->EpochJD()) * MinutesPerDay);
    const auto length = [](const auto& v) { return std::hypot(v[0], v[1], v[2]); };
    const double axis = 1 / (2 / length(position) - std::pow(length(velocity), 2) / GM);
    return 2 * std::numbers::pi * std::sqrt(std::pow(axis, 3) / GM) / 86400;
}

const SatelliteOrbit& SatelliteBodyMath::OrbitAt(double jd) const {
    if (orbits_.empty())
        return *orbit_;
    const auto next = std::lower_bound(
        orbits_.begin(), orbits_.end(), jd,
        [](const OrbitPtr& orbit, double date) { return orbit->EpochJD() < date; });
    return next == orbits_.begin() ? **next : **std::prev(next);
}

Vector3D SatelliteBodyMath::Position(double jd) const {
    const SatelliteOrbit& orbit = OrbitAt(jd);
    const auto [x, y, z] = orbit.At((jd - orbit.EpochJD()) * MinutesPerDay).position;
    return J2000EquatorFrameRot * (Vector3D{-x, z, -y} * AstroConstants::kAU);
}

SatelliteBodyMath::Repetition SatelliteBodyMath::Repeated(double jd) const {
    if (jd >= first_.start && jd <= last_.start)
        return {jd, {}, 0};
    const Revolution& revolution = jd < first_.start ? first_ : last_;
    const double rest = MathLib::MathEx::Remainder(jd - revolution.start, revolution.period);
    const double date = revolution.start + rest;
    return {date, revolution.gap * (rest / revolution.period), nodeRate_ * (jd - date)};
}

Vector3D SatelliteBodyMath::GetPosition(double jd) try {
    const auto [date, move, turn] = Repeated(std::max(jd, minValidDate_));
    return Turned(Position(date) + move, turn);
} catch (const PropagationError&) {
    return placeAtEpoch_;  // A damaged set: its orbit leads through the ground.
}

SatelliteOrbit::Geodetic SatelliteBodyMath::GetCoordGeo(double jd) const {
    jd = MathLib::MathEx::clamp(jd, minValidDate_, maxValidDate_);
    // The place where it is shown, over the Earth as it stands on the date itself.
    const auto placeAt = [&](double date) {
        const SatelliteOrbit& orbit = OrbitAt(date);
        return SatelliteOrbit::ToGeodetic(orbit.At((date - orbit.EpochJD()) * MinutesPerDay), jd);
    };
    try {
        const Repetition shown = Repeated(jd);
        SatelliteOrbit::Geodetic place = placeAt(shown.date);
        place.longitude = std::remainder(place.longitude + shown.turn, 2 * std::numbers::pi);
        return place;
    } catch (const PropagationError&) {
        return placeAt(orbit_->EpochJD());
    }
}

void SatelliteBodyMath::AddTles(const std::vector<OrbitPtr>& orbits) {
    orbits_.insert(orbits_.end(), orbits.begin(), orbits.end());
    std::stable_sort(orbits_.begin(), orbits_.end(), [](const OrbitPtr& a, const OrbitPtr& b) {
        return a->EpochJD() < b->EpochJD();
    });
    if (!orbits_.empty())
        minValidDate_ = orbits_.front()->EpochJD();
}

QuaternionD SatelliteBodyMath::GetSpin(double) {
    throw Engine::ArgumentError("SatelliteBodyMath: a satellite has no rotation");
}

QuaternionD SatelliteBodyMath::GetEquatorOrientation(double) {
    throw Engine::ArgumentError("SatelliteBodyMath: a satellite has no rotation");
}

}  // namespace Corvane::Astronomy
