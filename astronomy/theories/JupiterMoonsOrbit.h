#pragma once

#include "astronomy/orbits/CachingOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

/// The Galilean moons by Lieske's theory E5, in Jupiter's equator.
namespace JupiterMoonsOrbit {

constexpr double JupAscendingNode = 0.387515453820301;  // radians, 22.203°
constexpr double LPEJ = 0.23509484;      // radians, longitude of Jupiter's perihelion
constexpr double JupiterRadius = 71398;  // km

/// Radians: mean longitudes l, longitudes of perijoves p and nodes w of the four moons from Io
/// outwards; phi, the libration; psi, the node of Jupiter's equator; G and Gp, the mean anomalies
/// of Jupiter and Saturn; gamma, an inequality of G.
struct GalileanElements {
    double l[4], p[4], w[4], gamma, phi, psi, G, Gp;
};
/// t in days from JD 2443000.5.
GalileanElements ComputeGalileanElements(double t);

struct Moon;

class GalileanOrbit : public CachingOrbit {
public:
    explicit GalileanOrbit(const Moon& moon) : moon_(moon) {}

    double getPeriod() const override;
    double getBoundingRadius() const override;

protected:
    MathLib::Vector3D computePosition(double jd) override;

private:
    const Moon& moon_;
};

struct IoOrbit : GalileanOrbit {
    IoOrbit();
};
struct EuropaOrbit : GalileanOrbit {
    EuropaOrbit();
};
struct GanymedeOrbit : GalileanOrbit {
    GanymedeOrbit();
};
struct CallistoOrbit : GalileanOrbit {
    CallistoOrbit();
};

}  // namespace JupiterMoonsOrbit

}  // namespace Corvane::Astronomy::Planets::Theories
