/*
 * Lays out an equirectangular map as points on the unit sphere and converts between such points,
 * degrees and a flat plane around a centre. The constructor gives each pixel its place and starts
 * its pattern there, so later displacement leaves the place intact. HeightsOf copies the heights
 * out in the same row order.
 */
#include "tools/planetmaps/Globe.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Corvane::Maps {

using Engine::Vector3;

namespace {
constexpr float Degree = std::numbers::pi_v<float> / 180;
}

Globe::Globe(int width, float radius)
    : width(width), height(width / 2), radius(radius), spots(size_t(width) * height) {
    // Pixel centres are sampled, so no spot lands on a pole: with width 4 the first is at latitude
    // 45, longitude −135.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Spot& spot = At(x, y);
            spot.place = PlaceAt(90 - 180 * (y + 0.5f) / height, 360 * (x + 0.5f) / width - 180);
            spot.pattern = spot.place;
        }
}

HeightMap HeightsOf(const Globe& globe) {
    HeightMap heights{globe.width, globe.height, {}};
    heights.values.reserve(globe.spots.size());
    for (const Spot& spot : globe.spots)
        heights.values.push_back(spot.height);
    return heights;
}

Vector3 PlaceAt(float latitude, float longitude) {
    const float phi = latitude * Degree, lambda = longitude * Degree;
    return {std::cos(phi) * std::cos(lambda), std::sin(phi), std::cos(phi) * std::sin(lambda)};
}

Vector3 PlaceByChance(float a, float b) {
    // Slices of equal height have equal area on a sphere, so y is spread evenly, not latitude: a =
    // 0.75 gives y = 0.5, latitude 30.
    const float y = 2 * a - 1, angle = 360 * Degree * b, level = std::sqrt(1 - y * y);
    return {level * std::cos(angle), y, level * std::sin(angle)};
}

float LatitudeOf(const Vector3& place) {
    // Rounding can push the quotient just past 1, where asin returns NaN.
    return std::asin(std::clamp(place.y / place.Length(), -1.f, 1.f)) / Degree;
}

float LongitudeOf(const Vector3& place) {
    return std::atan2(place.z, place.x) / Degree;
}

LocalPlane::LocalPlane(const Vector3& centre) : centre_(centre) {
    // Near a pole the y axis is almost parallel to the centre and leaves nothing to normalise.
    const Vector3 pole = std::abs(centre.y) > 0.9999f ? Vector3{-1, 0, 0} : Vector3{0, 1, 0};
    north_ = (pole - centre * Vector3::Dot(pole, centre)).Normalized();
    east_ = Vector3::Cross(centre, north_);
}

LocalPlane::Offset LocalPlane::At(const Vector3& place) const {
    const float east = Vector3::Dot(place, east_), north = Vector3::Dot(place, north_);
    const float distance = std::atan2(std::hypot(east, north), Vector3::Dot(place, centre_));
    // At the centre this floor turns 0 / 0 into an offset of 0.
    const float length = std::max(std::hypot(east, north), 1e-9f);
    return {east / length * distance, north / length * distance, distance};
}

Vector3 LocalPlane::PlaceAt(float east, float north) const {
    const float distance = std::hypot(east, north);
    const Vector3 way = (east_ * east + north_ * north) / std::max(distance, 1e-9f);
    return centre_ * std::cos(distance) + way * std::sin(distance);
}

}  // namespace Corvane::Maps
