/*
 * Measures the way between two places and converts coordinates between decimal degrees and
 * degrees, minutes and seconds. The texts are built on DecToDeg, whose sign index picks the letter
 * for the hemisphere, which is then translated.
 */
#include "foundation/numbers/Location.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "foundation/device/LaterServices.h"

namespace Corvane {

namespace {

constexpr double EquatorRadius = 6378137, PolarRadius = 6356752.3141;  // metres
constexpr double Radians = std::numbers::pi / 180;

std::string ToStringCoordinate(double coordinate, const char* positive, const char* negative,
                               bool isLong) {
    const auto [degrees, minutes, seconds, signIndex] = Location::DecToDeg(coordinate);
    const std::string letter =
        LaterServices::Current().Localize(signIndex ? negative : positive, "common");
    return isLong ? fmt::format("{}° {:02}' {:02}''{}", degrees, minutes, seconds, letter)
                  : fmt::format("{}° {:02}'{}", degrees, minutes, letter);
}

}  // namespace

double Location::Distance(const Location& loc1, const Location& loc2) {
    // Takes the shorter way round: from 179° to -179° is 2°, not -358°.
    const double eastward = std::remainder(loc2.Longitude - loc1.Longitude, 360);
    const double from = std::clamp(loc1.Latitude, -90.0, 90.0);
    const double to = std::clamp(loc2.Latitude, -90.0, 90.0);
    // Circles of latitude shrink towards the poles. With the smaller one, a difference in
    // longitude counts for almost nothing when either place is at a pole.
    const double nearerPole = std::abs(from) > std::abs(to) ? from : to;
    return std::hypot((to - from) * PolarRadius * Radians,
                      eastward * std::cos(nearerPole * Radians) * EquatorRadius * Radians);
}

Location::Angle Location::DecToDeg(double dec) {
    constexpr double Trifle = 1e-10;  // 55.5° has 30 minutes, not 29.
    const double given = std::abs(dec);
    // 190 becomes 170 with sign index 1, which reads as 170° west.
    double rest = given > 180 ? 360 - given : given;
    const int degrees = int(rest + Trifle);
    rest = (rest - degrees) * 60;
    const int minutes = int(rest + Trifle);
    return {degrees, minutes, int((rest - minutes) * 60 + Trifle), dec < 0 || given > 180};
}

double Location::DegToDec(int degrees, double minutes, double seconds) {
    // The sign comes from the degrees alone; minutes and seconds are given as positive amounts:
    // -12, 30, 0 makes -12.5.
    return std::copysign(std::abs(degrees) + minutes / 60 + seconds / 3600, degrees);
}

std::string Location::ToStringLatitude(bool isLong) const {
    return ToStringCoordinate(Latitude, "COMMON_NORTH_LETTER", "COMMON_SOUTH_LETTER", isLong);
}

std::string Location::ToStringLongitude(bool isLong) const {
    return ToStringCoordinate(Longitude, "COMMON_EAST_LETTER", "COMMON_WEST_LETTER", isLong);
}

std::string Location::ToString(bool isLong) const {
    return ToStringLatitude(isLong) + " " + ToStringLongitude(isLong);
}

// Numbers are compared exactly; Equals is the one with a tolerance. Population and AirportType
// don't count either.
bool Location::operator==(const Location& other) const {
    return id == other.id && type == other.type && Latitude == other.Latitude &&
           Longitude == other.Longitude && Altitude == other.Altitude;
}

}  // namespace Corvane
