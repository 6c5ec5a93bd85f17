#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <span>

#include "astronomy/theories/LunarOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

/// The Moon around the Earth by the full lunar theory ELP 2000-82B, J2000 ecliptic.
///
/// The series is evaluated at points one hour apart; between them the coordinates are linear.
///
/// It is stored as a program for a stack of angles, each kept as cosine and sine, that starts with
/// the angle 0. Bytes 255: the end. 254: drop the top. Any other byte a, with the next one b: push
/// the top turned by pair (a mod 16)·256 + b of the cosine table; then follow a div 16 bytes, each
/// naming an accumulator that gains C·cos + S·sin of the new top, with the next pair (C, S) of the
/// coefficients. Terms with common arguments so share their products.
class LunarElp82Orbit : public LunarOrbit {
public:
    /// Longitude, latitude (radians, mean ecliptic of date) and distance (AU).
    using Spherical = std::array<double, 3>;

    /// The theory itself; t in Julian centuries from J2000. No shared state.
    static Spherical GetElp82bSphericalCoor(double t);

    /// Fills the table of cos kλ, sin kλ, cos kλ, −sin kλ for each argument λ and k from 1 to its
    /// highest multiple.
    static void PrepareElp82bLambdaArray(std::span<const int> max_lambda_factor,
                                         std::span<const double> lambda,
                                         std::span<double> cos_sin_lambda);
    /// Runs the program; `sp` holds the stack of 17 levels.
    static void AccumulateElp82bTerms(std::span<const uint8_t> instructions,
                                      std::span<const double> coefficients,
                                      std::span<const double> cos_sin_lambda,
                                      std::span<double> accu, std::span<double> sp);

protected:
    MathLib::Vector3D computePosition(double jd) override;

private:
    /// An exact evaluation; without one its time is not a number.
    struct Sample {
        double t = std::numeric_limits<double>::quiet_NaN();
        Spherical r{};
        bool IsComputed() const { return t == t; }
    };
    Spherical CalcInterpolatedElements(double t);

    Sample before_, middle_, after_;
};

}  // namespace Corvane::Astronomy::Planets::Theories
