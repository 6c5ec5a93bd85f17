/*
 * Builds matrices for column vectors, so that a translation sits in column 3, and reads position,
 * rotation and scale back out of them.
 */
#include "foundation/numbers/Matrix4x4Extensions.h"

#include <cmath>

namespace Corvane::MathLib::Matrix4x4Extensions {

using Engine::Matrix4x4;
using Engine::Vector3;

Matrix4x4 Rotation(const Engine::Quaternion& q) {
    return Matrix4x4::TRS(Vector3::Zero, q, Vector3::One);
}

Matrix4x4 Translation(const Vector3& xyz) {
    Matrix4x4 m = Matrix4x4::Identity;
    m.m03 = xyz.x;
    m.m13 = xyz.y;
    m.m23 = xyz.z;
    return m;
}

Matrix4x4 Scaling(float xyz) {
    return Scaling(Vector3{xyz, xyz, xyz});
}

Matrix4x4 Scaling(const Vector3& xyz) {
    Matrix4x4 m = Matrix4x4::Identity;
    m.m00 = xyz.x;
    m.m11 = xyz.y;
    m.m22 = xyz.z;
    return m;
}

Matrix4x4 ShearingZ(float x, float y) {
    Matrix4x4 m = Matrix4x4::Identity;
    m.m20 = x;
    m.m21 = y;
    return m;
}

// The camera looks along −z, and m32 puts −z into w for the division by depth. After that division
// z = −near becomes −1 and z = −far becomes 1. The two bounds of each pair must differ, as must
// near and far.
Matrix4x4 PerspectiveOffCenter(float left, float right, float bottom, float top, float near,
                               float far) {
    Matrix4x4 m;
    m.m00 = 2 * near / (right - left);
    m.m02 = (left + right) / (right - left);
    m.m11 = 2 * near / (top - bottom);
    m.m12 = (bottom + top) / (top - bottom);
    m.m22 = -(near + far) / (far - near);
    m.m23 = -(2 * far * near) / (far - near);
    m.m32 = -1;
    return m;
}

Vector3 CalcPosition(const Matrix4x4& matrix) {
    return matrix.Column(3).XYZ();
}

// The trace plus 1 is 4w², and each difference across the diagonal is 4w times one part. A quarter
// turn about z has trace 1, so w is √2 / 2, about 0.707.
Engine::Quaternion CalcRotation(const Matrix4x4& matrix) {
    const float w = std::sqrt(matrix.m00 + 1 + matrix.m11 + matrix.m22) / 2;
    return {(matrix.m21 - matrix.m12) / (4 * w), (matrix.m02 - matrix.m20) / (4 * w),
            (matrix.m10 - matrix.m01) / (4 * w), w};
}

Vector3 CalcScale(const Matrix4x4& m) {
    return {m.Row(0).XYZ().Length(), m.Row(1).XYZ().Length(), m.Row(2).XYZ().Length()};
}

}  // namespace Corvane::MathLib::Matrix4x4Extensions
