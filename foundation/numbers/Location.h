#pragma once

#include <cstdint>
#include <string>

namespace Corvane {

/// A place on a planet: degrees, north and east positive, and metres.
struct Location {
    enum class Type : int32_t { Default = 0, User = 1, GPS = 2 };

    double Latitude = 55;
    double Longitude = 83;
    double Altitude = 150;
    Type type = Type::Default;

    // Of places in a catalogue; -1 for others.
    int id = -1;
    std::string Name{}, Search{}, TimeZone{}, Country{};
    int Population = 0;
    int AirportType = 0;

    /// Metres along the Earth's ellipsoid; good for places that aren't far apart.
    static double Distance(const Location& loc1, const Location& loc2);
    /// Whether they are nearer than that, in metres.
    bool Equals(const Location& other, double precisionDistance) const {
        return Distance(*this, other) < precisionDistance;
    }

    struct Angle {
        int degrees, minutes, seconds;
        int signIndex;  // 0: north or east, 1: south or west

        bool operator==(const Angle&) const = default;
    };
    /// Longitudes may run on behind 180°, to the other side.
    static Angle DecToDeg(double dec);
    static double DegToDec(int degrees, double minutes, double seconds);
    /// "55° 30'N 83° 00'E", with seconds when it is long, in the program's language.
    std::string ToString(bool isLong = false) const;
    std::string ToStringLatitude(bool isLong) const;
    std::string ToStringLongitude(bool isLong) const;

    /// Texts don't count.
    bool operator==(const Location& other) const;
};

}  // namespace Corvane
