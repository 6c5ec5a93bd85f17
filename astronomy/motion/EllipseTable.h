#pragma once

#include <string_view>
#include <vector>

#include "astronomy/orbits/EllipticalOrbit.h"

namespace Corvane::Astronomy {

/// Reads osculating elements as JPL's Horizons service lists them: one ellipse a line in columns of
/// fixed width, in rising order of epoch, without a head line. `name` stands in error messages.
std::vector<Planets::Theories::EllipticalOrbit> ReadEllipseTable(std::string_view text,
                                                                 std::string_view name);

}  // namespace Corvane::Astronomy
