#pragma once

#include "astronomy/orbits/CachingOrbit.h"

/// Planets by classical mean elements with the largest perturbations: heliocentric, ecliptic of
/// date. The live system uses VSOP87Orbits, which is far better.
namespace Corvane::Astronomy::Planets::Theories {

class ElementSeriesOrbit : public CachingOrbit {
public:
    /// Days and km.
    ElementSeriesOrbit(double period, double boundingRadius)
        : period_(period), boundingRadius_(boundingRadius) {}

    double getPeriod() const override { return period_; }
    double getBoundingRadius() const override { return boundingRadius_; }

protected:
    MathLib::Vector3D computePosition(double jd) override;
    /// Ecliptic longitude and latitude in radians, distance in km; t in Julian centuries from 1900.
    virtual void Coordinates(double t, double& longitude, double& latitude, double& distance) = 0;

private:
    double period_, boundingRadius_;
};

class MercuryOrbit : public ElementSeriesOrbit {
public:
    MercuryOrbit() : ElementSeriesOrbit(87.9522, 83760000) {}

protected:
    void Coordinates(double t, double& longitude, double& latitude, double& distance) override;
};

class VenusOrbit : public ElementSeriesOrbit {
public:
    VenusOrbit() : ElementSeriesOrbit(224.7018, 130680000) {}

protected:
    void Coordinates(double t, double& longitude, double& latitude, double& distance) override;
};

/// Always in the ecliptic.
class EarthOrbit : public ElementSeriesOrbit {
public:
    EarthOrbit() : ElementSeriesOrbit(365.25, 182400000) {}

protected:
    void Coordinates(double t, double& longitude, double& latitude, double& distance) override;
};

class MarsOrbit : public ElementSeriesOrbit {
public:
    MarsOrbit() : ElementSeriesOrbit(686.998725, 298800000) {}

protected:
    void Coordinates(double t, double& longitude, double& latitude, double& distance) override;
};

/// A mean ellipse without perturbations: between 1800 and 2200 the outer planets stand up to 1.2°
/// and 0.5 % of their distance out of place.
class MeanEllipseOrbit : public ElementSeriesOrbit {
public:
    MeanEllipseOrbit(Planet planet, double period, double boundingRadius)
        : ElementSeriesOrbit(period, boundingRadius), planet_(planet) {}

protected:
    void Coordinates(double t, double& longitude, double& latitude, double& distance) override;

private:
    Planet planet_;
};

class JupiterOrbit : public MeanEllipseOrbit {
public:
    JupiterOrbit() : MeanEllipseOrbit(Jupiter, 4332.66855, 979200000) {}
};

class SaturnOrbit : public MeanEllipseOrbit {
public:
    SaturnOrbit() : MeanEllipseOrbit(Saturn, 10759.42493, 1800000000) {}
};

class UranusOrbit : public MeanEllipseOrbit {
public:
    UranusOrbit() : MeanEllipseOrbit(Uranus, 30686.07698, 3612000000) {}
};

class NeptuneOrbit : public MeanEllipseOrbit {
public:
    NeptuneOrbit() : MeanEllipseOrbit(Neptune, 60190.64325, 5448000000) {}
};

class PlutoOrbit : public MeanEllipseOrbit {
public:
    PlutoOrbit() : MeanEllipseOrbit(Pluto, 90779.235, 8856000000) {}
};

}  // namespace Corvane::Astronomy::Planets::Theories
