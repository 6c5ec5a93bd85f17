/*
 * The 4D counterpart of the vector functions, with w as a full fourth component in lengths and
 * distances. Angle and DistanceToSegment use the same templates as Vector3D.
 */
#include "foundation/numbers/Vector4D.h"

#include "foundation/numbers/VectorAlgorithms.h"
#include "foundation/texts/TupleText.h"

namespace Corvane::MathLib {

Vector4D Vector4D::Normalize(const Vector4D& a) {
    const double length = a.magnitude();
    // The test keeps a zero vector from being divided by 0; (3, 0, 0, 4) has length 5 and becomes
    // (0.6, 0, 0, 0.8).
    return length > 0 ? a * (1 / length) : a;
}

double Vector4D::Distance(const Vector4D& a, const Vector4D& b) {
    return (a - b).magnitude();
}

double Vector4D::Angle(const Vector4D& from, const Vector4D& to) {
    return VectorAlgorithms::Angle(from, to);
}

double Vector4D::DistanceToSegment(const Vector4D& vert, const Vector4D& vert1,
                                   const Vector4D& vert2) {
    return VectorAlgorithms::DistanceToSegment(vert, vert1, vert2);
}

std::string Vector4D::ToString() const {
    return ToString("F4");
}

std::string Vector4D::ToString(const std::string& format) const {
    return TupleText(format, x, y, z, w);
}

}  // namespace Corvane::MathLib
