#pragma once

namespace Corvane {

/// A place on a planet: degrees, north and east positive, and metres.
struct Location {
    double Latitude = 55;
    double Longitude = 83;
    double Altitude = 150;
};

}  // namespace Corvane
