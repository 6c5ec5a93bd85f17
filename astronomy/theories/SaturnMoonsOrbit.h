#pragma once

#include "astronomy/orbits/CachingOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

/// Saturn's moons by the method of J. Meeus, Astronomical Algorithms, in Saturn's equator.
/// Angles are in degrees.
namespace SaturnMoonsOrbit {

constexpr double SatAscendingNode = 168.8112;  // of Saturn's equator on the ecliptic
constexpr double SatTilt = 28.0817;            // between the two
constexpr double SaturnRadius = 60330;         // km

/// Times t1 to t11 and angles W0 to W8 of the method, at the index of their name.
struct SaturnianElements {
    double t[12];
    double W[9];
};
SaturnianElements ComputeSaturnianElements(double jd);

/// In km, from longitude, inclination and node in Saturn's equator and the distance in its radii.
MathLib::Vector3D SaturnMoonPosition(double lam, double gam, double Om, double r);
/// From elements in the ecliptic: semi-major axis in Saturn's radii, mean anomaly M, mean longitude
/// lam_.
void OuterSaturnMoonParams(double a, double e, double i, double Om_, double M, double lam_,
                           double& lam, double& gam, double& r, double& w);

class SaturnMoonOrbit : public CachingOrbit {
public:
    /// Days and km.
    SaturnMoonOrbit(double period, double boundingRadius)
        : period_(period), boundingRadius_(boundingRadius) {}

    double getPeriod() const override { return period_; }
    double getBoundingRadius() const override { return boundingRadius_; }

private:
    double period_, boundingRadius_;
};

class MimasOrbit : public SaturnMoonOrbit {
public:
    MimasOrbit() : SaturnMoonOrbit(0.9424218, 226800) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class EnceladusOrbit : public SaturnMoonOrbit {
public:
    EnceladusOrbit() : SaturnMoonOrbit(1.370218, 286800) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class TethysOrbit : public SaturnMoonOrbit {
public:
    TethysOrbit() : SaturnMoonOrbit(1.887802, 354000) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class DioneOrbit : public SaturnMoonOrbit {
public:
    DioneOrbit() : SaturnMoonOrbit(2.736915, 453600) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class RheaOrbit : public SaturnMoonOrbit {
public:
    RheaOrbit() : SaturnMoonOrbit(4.5175, 633600) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class TitanOrbit : public SaturnMoonOrbit {
public:
    TitanOrbit() : SaturnMoonOrbit(15.94544758, 1512000) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class HyperionOrbit : public SaturnMoonOrbit {
public:
    HyperionOrbit() : SaturnMoonOrbit(21.276609, 1968000) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class IapetusOrbit : public SaturnMoonOrbit {
public:
    IapetusOrbit() : SaturnMoonOrbit(79.330183, 4392000) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

class PhoebeOrbit : public SaturnMoonOrbit {
public:
    PhoebeOrbit() : SaturnMoonOrbit(548.212279, 18120000) {}

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

}  // namespace SaturnMoonsOrbit

}  // namespace Corvane::Astronomy::Planets::Theories
