#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Corvane::Maps {

/// A named place on a world.
struct Placemark {
    std::string name;
    std::string role;           // "c" crater, "a" sea, "m" mountain, "v" valley, "o" other
    float size;                 // km across; 0 when it isn't known
    float latitude, longitude;  // degrees, east
    std::string description;
};

/// Those of a file in the form of marble's "moonterrain.kml". Throws a FormatError with the place's
/// number when one has no name or no coordinates.
std::vector<Placemark> ReadPlacemarks(const std::filesystem::path& file);

}  // namespace Corvane::Maps
