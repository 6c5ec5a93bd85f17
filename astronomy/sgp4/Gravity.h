#pragma once

/// The Earth's field of WGS-72, with which all published element sets are made.
namespace Corvane::Astronomy::Gravity {

constexpr double EarthRadius = 6378.135;  // km
constexpr double Flattening = 1 / 298.26;
constexpr double Xke = 0.07436691613317342;  // √(GM), Earth radii^1.5 a minute
constexpr double J2 = 0.001082616;
constexpr double J3 = -0.00000253881;
constexpr double J4 = -0.00000165597;

}  // namespace Corvane::Astronomy::Gravity
