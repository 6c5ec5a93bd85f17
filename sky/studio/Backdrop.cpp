/*
 * Searches for a date and a view in which one body stands before another, both well lit. Find
 * tries 240 dates and, for each, 72 directions around the line from `body` to `behind`. It scores
 * each pair by the light and by how large `behind` looks, and keeps the lowest score.
 */
#include "sky/studio/Backdrop.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr int Moments = 240;
constexpr int Directions = 72;

/// How a body of this size is placed in the picture; all in radians.
struct Placement {
    double fromCentre;  // its middle
    double tilt;        // to the side, from straight below
};

// With half a field of 20°, a radius of 30° puts the centre 36° off, so the edge passes 6° from
// the picture's middle. A radius of 60° gives 62° and leaves 2°.
Placement PlacementOf(double radius, double fieldOfView) {
    const double half = fieldOfView / 2;
    if (radius < half / 2)
        return {half * 1.15, 1.1};
    if (radius < half * 2)
        return {radius + half * 0.3, 0.7};
    return {radius + half * 0.1, 0.2};
}

Vector3D AnyAcross(const Vector3D& v) {
    // A vector near the y axis is crossed with another one, because the product with a parallel
    // vector has no direction.
    const Vector3D other = std::abs(v.y) < 0.9 ? Vector3D::up : Vector3D::right;
    return Vector3D::Cross(v, other).normalized();
}

/// The part of `v` that stands upright on `axis`.
Vector3D Across(const Vector3D& v, const Vector3D& axis) {
    return (v - Vector3D::Dot(v, axis) * axis).normalized();
}

double Angle(const Vector3D& a, const Vector3D& b) {
    // Rounding can push the product of two unit vectors just past 1, where acos gives NaN.
    return std::acos(std::clamp(Vector3D::Dot(a, b), -1.0, 1.0));
}

}  // namespace

Backdrop Backdrop::Find(SolarObject& body, SolarObject& behind, double JD, double days,
                        double fieldOfView) {
    constexpr double BestPhase = 0.8, BestHeight = 0.6;  // of the Sun, at the body and at the limb
    Backdrop best;
    double bestScore = 1e9;
    for (int moment = 0; moment < Moments; ++moment) {
        const double date = JD + days * moment / Moments;
        const auto place = [&](SolarObject& object) {
            return object.baseObject->GetHeliocentricEclipticPosition(date, false);
        };
        const Vector3D way = place(behind) - place(body);
        const Vector3D there = way.normalized(), sun = -place(body).normalized();
        const double radius = std::asin(std::min(1.0, behind.baseObject->Radius / way.magnitude()));
        const auto [fromCentre, tilt] = PlacementOf(radius, fieldOfView * MathEx::Deg2Rad);
        const Vector3D right = AnyAcross(there), up = Vector3D::Cross(there, right);
        for (int i = 0; i < Directions; ++i) {
            const double turn = 2 * std::numbers::pi * i / Directions;
            const Vector3D aside = std::cos(turn) * right + std::sin(turn) * up;
            const Vector3D view = std::cos(fromCentre) * there + std::sin(fromCentre) * aside;
            const Vector3D limb = std::cos(radius) * aside - std::sin(radius) * there;
            // An angle of 1.0 to the Sun, a height of 0.5 and a radius of 0.3 give 0.2 + 0.2 - 0.3
            // = 0.1. Heights above BestHeight cost nothing.
            const double score = std::abs(Angle(-view, sun) - BestPhase) +
                                 2 * std::max(0.0, BestHeight - Vector3D::Dot(limb, sun)) -
                                 std::min(radius, 1.0);
            if (score >= bestScore)
                continue;
            bestScore = score;
            // Points away from `behind` and upright on the view, so without the tilt that body
            // would lie straight below.
            const Vector3D above = Across(-there, view);
            best = {date, -view,
                    std::cos(tilt) * above + std::sin(tilt) * Vector3D::Cross(view, above)};
        }
    }
    return best;
}

}  // namespace Corvane::Sky
