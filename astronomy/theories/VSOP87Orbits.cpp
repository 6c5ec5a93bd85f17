#include "astronomy/theories/VSOP87Orbits.h"

#include <cmath>
#include <cstdint>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/orbits/MixedOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::Vector3D;

namespace {

// Cosines are nearly all that a position costs; two at a time take half as long as std::cos.
typedef double Pair __attribute__((vector_size(16)));
typedef int64_t PairBits __attribute__((vector_size(16)));

/// To the last digit or two for angles below 10⁷ radians.
inline Pair Cosine(Pair x) {
    // Added to a number, this rounds it to a whole one, whose lowest bit is the sum's lowest bit.
    constexpr double Rounder = 0x1.8p52;
    // π in two parts, the first so short that its multiples are exact.
    constexpr double PiHigh = 0x1.921fb54p+1, PiLow = 0x1.10b4611a62633p-29;
    const Pair shifted = x * (1 / std::numbers::pi) + Rounder, halfTurns = shifted - Rounder;
    const Pair r = (x - halfTurns * PiHigh) - halfTurns * PiLow;

    // The power series of the cosine within ±π/2; odd half turns change the sign.
    const Pair z = r * r;
    Pair c = z * (1 / 2432902008176640000.0) - 1 / 6402373705728000.0;
    for (const double factorial : {20922789888000.0, -87178291200.0, 479001600.0, -3628800.0,
                                   40320.0, -720.0, 24.0, -2.0, 1.0})
        c = c * z + 1 / factorial;
    return (Pair)((PairBits)c ^ ((PairBits)shifted << 63));
}

double SumPowers(VSOPSeriesList series, double t) {
    double sum = 0, power = 1;
    for (const VSOPSeries& one : series) {
        sum += power * VSOP87Orbits::SumSeries(one, t);
        power *= t;
    }
    return sum;
}

double Millennia(double jd) {
    return (jd - AstroConstants::J2000) / 365250;
}

struct Planet {
    std::string_view name;
    const VSOPSeriesList &L, &B, &R;
    double years, boundingRadius;  // Julian years, km
};

const Planet ThePlanets[] = {
    {"vsop87-mercury", VSOP87OrbitsMercury::mercury_L, VSOP87OrbitsMercury::mercury_B,
     VSOP87OrbitsMercury::mercury_R, 0.2408, 60e6},
    {"vsop87-venus", VSOP87OrbitsVenus::venus_L, VSOP87OrbitsVenus::venus_B,
     VSOP87OrbitsVenus::venus_R, 0.6152, 100e6},
    {"vsop87-earth", VSOP87OrbitsEarth::earth_L, VSOP87OrbitsEarth::earth_B,
     VSOP87OrbitsEarth::earth_R, 1, 160e6},
    {"vsop87-mars", VSOP87OrbitsMars::mars_L, VSOP87OrbitsMars::mars_B, VSOP87OrbitsMars::mars_R,
     1.8809, 240e6},
    {"vsop87-jupiter", VSOP87OrbitsJupiter::jupiter_L, VSOP87OrbitsJupiter::jupiter_B,
     VSOP87OrbitsJupiter::jupiter_R, 11.86, 800e6},
    {"vsop87-saturn", VSOP87OrbitsSaturn::saturn_L, VSOP87OrbitsSaturn::saturn_B,
     VSOP87OrbitsSaturn::saturn_R, 29.4577, 1500e6},
    {"vsop87-uranus", VSOP87OrbitsUranus::uranus_L, VSOP87OrbitsUranus::uranus_B,
     VSOP87OrbitsUranus::uranus_R, 84.0139, 3000e6},
    {"vsop87-neptune", VSOP87OrbitsNeptune::neptune_L, VSOP87OrbitsNeptune::neptune_B,
     VSOP87OrbitsNeptune::neptune_R, 164.793, 4700e6},
};

}  // namespace

double VSOP87Orbits::SumSeries(const VSOPSeries& series, double t) {
    const double* term = series.terms.data();
    size_t left = series.terms.size() / 3;
    double sum = 0;
    for (; left >= 2; left -= 2, term += 6) {
        const Pair c = Cosine(Pair{term[1], term[4]} + Pair{term[2], term[5]} * t);
        sum += term[0] * c[0];
        sum += term[3] * c[1];
    }
    if (left == 1)
        sum += term[0] * std::cos(term[1] + term[2] * t);
    return sum;
}

Vector3D VSOP87Orbit::computePosition(double jd) {
    const double t = Millennia(jd);
    const double L = SumPowers(vsL_, t), B = SumPowers(vsB_, t);
    const double r = SumPowers(vsR_, t) * AstroConstants::KmPerAu;
    return {r * std::cos(B) * std::cos(L), r * std::sin(B), -r * std::cos(B) * std::sin(L)};
}

Vector3D VSOP87OrbitRect::computePosition(double jd) {
    const double t = Millennia(jd);
    return Vector3D(SumPowers(vsX_, t), SumPowers(vsZ_, t), -SumPowers(vsY_, t)) *
           AstroConstants::KmPerAu;
}

std::unique_ptr<Orbit> VSOP87Orbits::CreateVSOP87Orbit(std::string_view name) {
    for (const Planet& planet : ThePlanets)
        if (planet.name == name)
            return std::make_unique<MixedOrbit>(
                std::make_unique<VSOP87Orbit>(planet.L, planet.B, planet.R, planet.years * 365.25,
                                              planet.boundingRadius),
                AstroConstants::YearToJD(-4000), AstroConstants::YearToJD(4000),
                AstroConstants::SolarMass);
    return nullptr;
}

}  // namespace Corvane::Astronomy::Planets::Theories
