#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "tools/maps/Picture.h"

namespace Corvane::Maps {

/// One pixel of a map while it is painted.
struct Spot {
    Engine::Vector3 place;    // On the unit sphere: y north, x longitude 0, z longitude 90° east
    Engine::Vector3 pattern;  // Where patterns are looked up: winds and storms displace it.
    Engine::Vector3 colour;   // 0 to 1
    float height = 0;         // In units of the globe's radius
    bool hidden = false;      // Under a mask: what is painted here won't be seen
};

/// A whole map in the making, equirectangular, north up, longitude 0 in the middle.
struct Globe {
    Globe(int width, float radius);

    int width, height;
    float radius;  // km
    std::vector<Spot> spots;

    Spot& At(int x, int y) { return spots[size_t(y) * width + x]; }
};

HeightMap HeightsOf(const Globe& globe);

/// The point of the unit sphere at a latitude and an east longitude, in degrees.
Engine::Vector3 PlaceAt(float latitude, float longitude);
/// The place that two fractions from 0 to 1 choose, evenly over the whole sphere.
Engine::Vector3 PlaceByChance(float a, float b);
float LatitudeOf(const Engine::Vector3& place);   // degrees
float LongitudeOf(const Engine::Vector3& place);  // degrees, −180 to 180

/// Plane coordinates around a centre, in radians: x east, y north, right in distance and direction.
class LocalPlane {
public:
    explicit LocalPlane(const Engine::Vector3& centre);
    struct Offset {
        float east, north, distance;
    };
    Offset At(const Engine::Vector3& place) const;
    const Engine::Vector3& Centre() const { return centre_; }
    Engine::Vector3 PlaceAt(float east, float north) const;

private:
    Engine::Vector3 centre_, east_, north_;
};

}  // namespace Corvane::Maps
