#pragma once

#include <memory>
#include <string>
#include <vector>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/sgp4/SatelliteOrbit.h"

namespace Corvane::Astronomy {

/// An Earth satellite by its element set. Good for a year on both sides of its epoch; after that it
/// repeats its last revolution.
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
    SatelliteOrbit::Geodetic GetCoordGeo(double jd) const;

    /// Element sets of other epochs; the latest one before a date is used.
    void AddTles(const std::vector<OrbitPtr>& orbits);

    std::string NoradId() const { return orbit_->CatalogNumber(); }
    double Eccentricity() const { return orbit_->Eccentricity(); }

private:
    void FindCycle();
    double PeriodAt(double jd) const;
    const SatelliteOrbit& OrbitAt(double jd) const;

    OrbitPtr orbit_;
    std::vector<OrbitPtr> orbits_;
    double cycleJD_;                     // From here on the orbit repeats itself …
    double cyclePeriod_;                 // … after as many days.
    MathLib::Vector3D cycleCorrection_;  // The gap that one revolution leaves open there
};

}  // namespace Corvane::Astronomy
