#pragma once

#include <array>
#include <optional>
#include <stdexcept>
#include <string>

#include "astronomy/sgp4/DeepSpace.h"
#include "astronomy/sgp4/ElementSet.h"

namespace Corvane::Astronomy {

/// The orbit has no position at the asked time.
struct PropagationError : std::runtime_error {
    enum Code {
        Eccentricity = 1,           // The mean eccentricity left its range.
        MeanMotion = 2,             // The mean motion isn't positive.
        PerturbedEccentricity = 3,  // Sun and Moon pushed the eccentricity out of 0…1.
        SemiLatusRectum = 4,        // It is negative.
        Decayed = 6,                // The satellite is below the surface.
    };
    PropagationError(const std::string& satellite, Code code);
    Code code;
};

/// The path of an Earth satellite by SGP4 or, from a period of 225 minutes on, SDP4.
/// After Spacetrack Report No. 3 (Hoots and Roehrich, 1980) and its revision (Vallado, Crawford,
/// Hujsak and Kelso, 2006). One orbit must not be asked by two threads at once.
class SatelliteOrbit {
public:
    /// Equator and equinox of date; km and km/s.
    struct State {
        std::array<double, 3> position, velocity;
    };
    /// Radians and km.
    struct Geodetic {
        double latitude, longitude, altitude;
    };

    explicit SatelliteOrbit(ElementSet elements);

    double EpochJD() const { return elements_.epochJD; }
    double PeriodDays() const;
    /// In Earth radii of 6371 km.
    double SemiMajorAxis() const;
    double Eccentricity() const { return elements_.eccentricity; }
    /// How fast the Earth's flattening turns the orbit's plane, in radians a day.
    double NodeRate() const;
    std::string CatalogNumber() const { return std::to_string(elements_.catalogNumber); }

    State At(double minutesAfterEpoch) const;

    static Geodetic ToGeodetic(const State& state, double jd);

private:
    /// Terms of the drag, as powers of the time.
    struct Drag {
        bool simple = false;  // Only the first terms count for low perigees and in deep space.
        double c1 = 0, c4 = 0, c5 = 0, d2 = 0, d3 = 0, d4 = 0;
        double t2 = 0, t3 = 0, t4 = 0, t5 = 0;
        double eta = 0, perigee = 0, anomaly = 0, node = 0;
        double anomalyStart = 0, sinAnomaly = 0;
    };

    void FindRates();
    void FindDrag();
    State ToState(const MeanState& mean, double semiMajorAxis) const;

    ElementSet elements_;
    MeanState epoch_{};  // Mean motion freed of its short-period part
    double semiMajorAxis_ = 0;
    DeepSpace::Rates rates_{};
    Drag drag_;
    std::optional<DeepSpace> deepSpace_;
};

}  // namespace Corvane::Astronomy
