#include "astronomy/motion/SatelliteBodyMath.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"
#include "foundation/MathEx.h"

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

constexpr double MinutesPerDay = 1440;
constexpr int GoodDays = 365;  // How far from its epoch a set is trusted

const QuaternionD J2000EquatorFrameRot =
    QuaternionD::AngleAxis(-0.4090928022894658, Vector3D::right);

}  // namespace

SatelliteBodyMath::SatelliteBodyMath(OrbitPtr orbit) : orbit_(std::move(orbit)) {
    minValidDate_ = orbit_->EpochJD() - GoodDays;
    orbitPeriod_ = orbit_->PeriodDays();
    orbitSize_ = orbit_->SemiMajorAxis();
    FindCycle();
}

/// The air brakes low satellites: within a year some come down, and there is no place after that.
/// Such a one repeats its last good revolution instead, which is shorter than those at its epoch.
void SatelliteBodyMath::FindCycle() {
    const auto works = [this](int day) {
        cycleJD_ = orbit_->EpochJD() + day;
        try {
            cyclePeriod_ = day == GoodDays ? orbitPeriod_ : PeriodAt(cycleJD_);
            cycleCorrection_ = Position(cycleJD_) - Position(cycleJD_ + cyclePeriod_);
            return true;
        } catch (const PropagationError&) {
            return false;
        }
    };
    if (works(GoodDays))
        return;
    int good = 0, bad = GoodDays;
    while (bad - good > 1) {
        const int middle = (good + bad) / 2;
        (works(middle) ? good : bad) = middle;
    }
    if (!works(good))
        orbit_->At(orbitPeriod_ * MinutesPerDay);  // Throws: it doesn't last for one revolution.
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

Vector3D SatelliteBodyMath::GetPosition(double jd) {
    jd = std::max(jd, minValidDate_);
    if (jd <= cycleJD_)
        return Position(jd);
    const double rest = MathLib::MathEx::Remainder(jd - cycleJD_, cyclePeriod_);
    return Position(cycleJD_ + rest) + cycleCorrection_ * (rest / cyclePeriod_);
}

SatelliteOrbit::Geodetic SatelliteBodyMath::GetCoordGeo(double jd) const {
    jd = MathLib::MathEx::clamp(jd, minValidDate_, maxValidDate_);
    const SatelliteOrbit& orbit = OrbitAt(jd);
    const auto placeAt = [&](double date) {
        return SatelliteOrbit::ToGeodetic(orbit.At((date - orbit.EpochJD()) * MinutesPerDay), jd);
    };
    try {
        return placeAt(jd);
    } catch (const PropagationError&) {
        // It has come down by the elements, but is still shown on its last good revolution.
        return placeAt(cycleJD_ + MathLib::MathEx::Remainder(jd - cycleJD_, cyclePeriod_));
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
