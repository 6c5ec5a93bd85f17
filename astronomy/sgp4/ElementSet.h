#pragma once

#include <string>
#include <string_view>

#include "engine/core/Errors.h"

namespace Corvane::Astronomy {

/// A two-line element set that can't be read: says satellite, line, column and reason.
struct ElementSetError : Engine::FormatError {
    using Engine::FormatError::FormatError;
};

/// Mean elements of an Earth satellite, as its two-line element set gives them.
/// Angles in degrees, mean motion in revolutions a day, equator and equinox of date.
struct ElementSet {
    std::string name;
    int catalogNumber = 0;
    char classification = 'U';
    std::string designator;
    double epochJD = 0;  // UTC
    double meanMotion = 0;
    double eccentricity = 0;
    double inclination = 0;
    double node = 0;
    double perigee = 0;
    double meanAnomaly = 0;
    double bstar = 0;  // Drag term, 1/Earth radii

    /// Check digits aren't looked at: published lists hold lines with wrong ones.
    static ElementSet Parse(std::string_view name, std::string_view line1, std::string_view line2);
};

}  // namespace Corvane::Astronomy
