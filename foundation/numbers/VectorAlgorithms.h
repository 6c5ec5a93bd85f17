#pragma once

#include <algorithm>
#include <cmath>

/// What Vector3D and Vector4D compute in the same way.
namespace Corvane::MathLib::VectorAlgorithms {

template <class V>
double Angle(const V& from, const V& to) {
    const double fromLength = from.magnitude(), toLength = to.magnitude();
    if (fromLength == 0 || toLength == 0)
        return 0;
    const V a = from * (1 / fromLength), b = to * (1 / toLength);
    // The arc cosine of a product near 1 has lost its digits; the chord keeps them.
    const double chord = (a - b).magnitude();
    if (chord < 0.5)
        return 2 * std::asin(chord / 2);
    return std::acos(std::clamp(V::Dot(a, b), -1.0, 1.0));
}

template <class V>
double DistanceToSegment(const V& point, const V& start, const V& end) {
    const V toPoint = point - start, segment = end - start;
    const double along = V::Dot(toPoint, segment), whole = V::Dot(segment, segment);
    if (along >= whole)
        return (point - end).magnitude();
    if (along <= 0)
        return toPoint.magnitude();
    return (toPoint - segment * along * (1 / whole)).magnitude();
}

}  // namespace Corvane::MathLib::VectorAlgorithms
