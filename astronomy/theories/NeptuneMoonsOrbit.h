#pragma once

#include <span>

#include "astronomy/orbits/CachingOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

namespace NeptuneMoonsOrbit {

/// A circle tilted with Neptune's pole, in the J2000 equator: the orbit of A. W. Harris (1984), as
/// the Explanatory Supplement to the Astronomical Almanac (1992) gives it.
class TritonOrbit : public CachingOrbit {
public:
    double getPeriod() const override { return 5.877; }
    double getBoundingRadius() const override { return 425760; }

protected:
    MathLib::Vector3D computePosition(double jd) override;
};

/// Frequencies in radians per day and phases in radians.
struct HTC20Angles {
    double nu1, nu2, nu3, lambda, phi1, phi2, phi3, theta;
};
constexpr HTC20Angles HeleneAngles{2.29427177, -0.00802443, 2.29714724, 2.29571726,
                                   3.27342548, 1.30770422,  0.77232982, 3.07410251};
constexpr HTC20Angles TelestoAngles{3.32489098, -0.00948045, 3.33170385, 3.32830561,
                                    6.2423359,  4.62624497,  0.04769409, 3.24465053};
constexpr HTC20Angles CalypsoAngles{-3.32489617, 0.00946761, -3.33170262, 3.32830561,
                                    5.4138476,   1.36874776, 5.64157287,  3.2507488};

/// A moon near a Lagrange point of Saturn and another moon, by a trigonometric series.
class HTC20Orbit : public CachingOrbit {
public:
    struct Term {
        bool sine;
        int k1, k2, k3, k4;  // multiples of the four angles
        double x, y, z;      // amplitudes in AU
    };

    /// The terms must outlive the orbit; the period is in days.
    HTC20Orbit(std::span<const Term> terms, const HTC20Angles& angles, double period)
        : terms_(terms), angles_(angles), period_(period) {}

    double getPeriod() const override { return period_; }
    double getBoundingRadius() const override { return 425760; }

protected:
    MathLib::Vector3D computePosition(double jd) override;

private:
    std::span<const Term> terms_;
    HTC20Angles angles_;
    double period_;
};

}  // namespace NeptuneMoonsOrbit

}  // namespace Corvane::Astronomy::Planets::Theories
