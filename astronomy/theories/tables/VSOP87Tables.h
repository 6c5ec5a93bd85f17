#pragma once

#include <span>

namespace Corvane::Astronomy::Planets::Theories {

/// A flat list of terms, three numbers each: A, B, C for A·cos(B + C·t), t in Julian millennia from
/// J2000. A is in radians, for distances in astronomical units.
struct VSOPSeries {
    std::span<const double> terms;
};

/// The series of one coordinate; element k is multiplied by t^k.
using VSOPSeriesList = std::span<const VSOPSeries>;

// The series themselves are generated: see VSOP87OrbitsMercury.cpp and its neighbours.

struct VSOP87OrbitsMercury {
    static const VSOPSeriesList mercury_L, mercury_B, mercury_R;
};
struct VSOP87OrbitsVenus {
    static const VSOPSeriesList venus_L, venus_B, venus_R;
};
struct VSOP87OrbitsEarth {
    static const VSOPSeriesList earth_L, earth_B, earth_R;
};
struct VSOP87OrbitsMars {
    static const VSOPSeriesList mars_L, mars_B, mars_R;
};
struct VSOP87OrbitsJupiter {
    static const VSOPSeriesList jupiter_L, jupiter_B, jupiter_R;
};
struct VSOP87OrbitsSaturn {
    static const VSOPSeriesList saturn_L, saturn_B, saturn_R;
};
struct VSOP87OrbitsUranus {
    static const VSOPSeriesList uranus_L, uranus_B, uranus_R;
};
struct VSOP87OrbitsNeptune {
    static const VSOPSeriesList neptune_L, neptune_B, neptune_R;
};

}  // namespace Corvane::Astronomy::Planets::Theories
