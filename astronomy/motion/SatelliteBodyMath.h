#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/sgp4/SatelliteOrbit.h"

namespace Corvane::Astronomy {

/// An Earth satellite by its element set. Good for a year on both sides of its epoch, or as far as
/// the elements hold; after that it repeats its last revolution, while the orbit's plane goes on
/// turning. So height, tilt and node stay true, and only the place along the orbit is a guess.
class SatelliteBodyMath : public BaseBodyMath {
public:
    using OrbitPtr = std::shared_ptr<const SatelliteOrbit>;

    /// Throws a PropagationError when the set fails at its own epoch.
    explicit SatelliteBodyMath(OrbitPtr orbit);

    MathLib::Vector3D GetPosition(double jd) override;
    /// Never asked: a satellite has no rotation of its own.
    MathLib::QuaternionD GetSpin(double jd) override;
    MathLib::QuaternionD GetEquatorOrientation(double jd) override;

    /// Without the repetition.
    MathLib::Vector3D Position(double jd) const;
    /// Over which point of the Earth it is shown, and how high.
    SatelliteOrbit::Geodetic GetCoordGeo(double jd) const;

    /// Element sets of other epochs; the latest one before a date is used.
    void AddTles(const std::vector<OrbitPtr>& orbits);

    std::string NoradId() const { return orbit_->CatalogNumber(); }
    double Eccentricity() const { return orbit_->Eccentricity(); }

private:
    /// One that is flown again and again.
    struct Revolution {
        double start, period;   // Julian date, days
        MathLib::Vector3D gap;  // What it lacks to end where the next one begins
    };
    /// What is shown on a date: the place of another one, moved and turned about the Earth's axis.
    struct Repetition {
        double date;
        MathLib::Vector3D move;
        double turn;  // radians
    };

    Revolution FarthestRevolution(int days) const;
    std::optional<Revolution> RevolutionFrom(int days) const;
    double PeriodAt(double jd) const;
    Repetition Repeated(double jd) const;
    const SatelliteOrbit& OrbitAt(double jd) const;

    OrbitPtr orbit_;
    std::vector<OrbitPtr> orbits_;
    double nodeRate_;          // radians a day
    Revolution first_, last_;  // Repeated before and after the time for which the elements hold
    MathLib::Vector3D placeAtEpoch_;
};

}  // namespace Corvane::Astronomy
