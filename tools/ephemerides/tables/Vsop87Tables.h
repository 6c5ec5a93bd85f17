#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace Corvane::EphemerisTables {

/// One term of VSOP87: A·cos(B + C·t), t in Julian millennia from J2000.
using Vsop87Row = std::array<double, 3>;

/// The series of one coordinate, by power of t.
using Vsop87Coordinate = std::vector<std::vector<Vsop87Row>>;

/// How many rows of each series are kept: 0 stands for one row of zeros.
struct Vsop87Cut {
    std::string_view planet;  // in lower case
    std::vector<int> longitude, latitude, radius;
};

/// The eight planets from Mercury to Neptune.
const std::vector<Vsop87Cut>& Vsop87Cuts();

/// The coordinate "L", "B" or "R" out of a file vsop87B*.js of the npm package astronomia.
Vsop87Coordinate ReadVsop87(const std::string& javaScript, const std::string& coordinate);

/// The first rows of each series in published order.
/// Throws when a series is missing or has fewer rows than its count.
Vsop87Coordinate CutVsop87(const Vsop87Coordinate& published, const std::vector<int>& counts);

/// The C++ source of one planet's table.
std::string WriteVsop87Source(const Vsop87Cut& cut, const std::string& javaScript);

}  // namespace Corvane::EphemerisTables
