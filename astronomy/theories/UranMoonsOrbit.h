#pragma once

#include <memory>

#include "astronomy/orbits/CachingOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

/// The five large moons of Uranus by an abridged theory GUST86, in the equator of Uranus.
namespace UranMoonsOrbit {

struct Moon;

class UranianSatelliteOrbit : public CachingOrbit {
public:
    explicit UranianSatelliteOrbit(const Moon& moon) : moon_(moon) {}

    double getPeriod() const override;
    double getBoundingRadius() const override;

protected:
    MathLib::Vector3D computePosition(double jd) override;

private:
    const Moon& moon_;
};

/// 0 Miranda, 1 Ariel, 2 Umbriel, 3 Titania, 4 Oberon.
std::unique_ptr<UranianSatelliteOrbit> CreateUranianSatelliteOrbit(int n);

}  // namespace UranMoonsOrbit

}  // namespace Corvane::Astronomy::Planets::Theories
