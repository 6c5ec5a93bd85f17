/*
 * Holds the parts of the 3D vector that need a square root, an angle or text. Angles and segment
 * distances come from the templates shared with Vector4D, so a change there affects both types.
 */
#include "foundation/numbers/Vector3D.h"

#include "foundation/numbers/VectorAlgorithms.h"
#include "foundation/texts/TupleText.h"

namespace Corvane::MathLib {

Vector3D Vector3D::normalized() const {
    const double length = magnitude();
    return length > 0 ? Vector3D{x / length, y / length, z / length} : *this;
}

Vector3D Vector3D::Normalize(const Vector3D& a) {
    const double length = a.magnitude();
    // Multiplies by the reciprocal where normalized() divides, so the two can differ in the last
    // digits.
    return length > 0 ? a * (1 / length) : a;
}

double Vector3D::Angle(const Vector3D& from, const Vector3D& to) {
    return VectorAlgorithms::Angle(from, to);
}

double Vector3D::SignedAngle(const Vector3D& from, const Vector3D& to, const Vector3D& axis) {
    // Rounded to single precision, which takes the noise around 0 for parallel vectors.
    const float side = static_cast<float>(Dot(axis, Cross(from, to)));
    // With the axis forward, right to up gives +π/2 and up to right −π/2. Parallel and opposite
    // vectors have side 0 and count as positive.
    return side >= 0 ? Angle(from, to) : -Angle(from, to);
}

double Vector3D::DistanceToSegment(const Vector3D& vert, const Vector3D& vert1,
                                   const Vector3D& vert2) {
    return VectorAlgorithms::DistanceToSegment(vert, vert1, vert2);
}

std::string Vector3D::ToString() const {
    return ToString("F4");
}

std::string Vector3D::ToString(const std::string& format) const {
    return TupleText(format, x, y, z);
}

}  // namespace Corvane::MathLib
