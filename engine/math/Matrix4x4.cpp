/*
 * Builds transform and projection matrices, and inverts, transposes and applies them. Brace lists
 * fill the sixteen floats column by column, while the names and At take the row first, so the two
 * orders must not be mixed. TryInverse does the work for Inverse, and Transpose goes through the
 * row and column accessors.
 */
#include "engine/math/Matrix4x4.h"

#include <cmath>
#include <numbers>

namespace Engine {

// At also steps from m00 across the other members, so padding between them would make it reach the
// wrong element.
static_assert(sizeof(Matrix4x4) == 16 * sizeof(float), "Data() counts on it");

void Matrix4x4::SetRow(int row, const Vector4& value) {
    At(row, 0) = value.x;
    At(row, 1) = value.y;
    At(row, 2) = value.z;
    At(row, 3) = value.w;
}

Vector4 Matrix4x4::Column(int column) const {
    return {At(0, column), At(1, column), At(2, column), At(3, column)};
}

void Matrix4x4::SetColumn(int column, const Vector4& value) {
    At(0, column) = value.x;
    At(1, column) = value.y;
    At(2, column) = value.z;
    At(3, column) = value.w;
}

Matrix4x4 Matrix4x4::TRS(const Vector3& position, const Quaternion& rotation,
                         const Vector3& scale) {
    const Vector3 x = rotation * Vector3{scale.x, 0, 0};
    const Vector3 y = rotation * Vector3{0, scale.y, 0};
    const Vector3 z = rotation * Vector3{0, 0, scale.z};
    // The first three groups of four are the scaled and rotated axes, the last is the position.
    // With position (5, 0, 0), no rotation and scale 2, the point (1, 0, 0) lands on (7, 0, 0).
    return {x.x, x.y, x.z, 0, y.x,        y.y,        y.z,        0,
            z.x, z.y, z.z, 0, position.x, position.y, position.z, 1};
}

Matrix4x4 Matrix4x4::Perspective(float fovDegrees, float aspect, float near, float far) {
    // The division by 360 halves the full vertical angle and turns it into radians at once: 90
    // degrees give 1 / tan 45° = 1.
    const float scale = static_cast<float>(1 / std::tan(fovDegrees * std::numbers::pi / 360));
    Matrix4x4 m;
    m.m00 = scale / aspect;
    m.m11 = scale;
    // With near 1 and far 3 this is -2 and m23 is -3. Then z = -1 gives -1 / 1 = -1, and z = -3
    // gives 3 / 3 = 1.
    m.m22 = (near + far) / (near - far);
    m.m23 = 2 * near * far / (near - far);
    // Makes w equal to -z, the distance ahead of the camera, so that the later division shrinks
    // what is far away.
    m.m32 = -1;
    return m;
}

Matrix4x4 Matrix4x4::Ortho(float left, float right, float bottom, float top, float near,
                           float far) {
    Matrix4x4 m;
    // Left 0 and right 800 give 0.0025 here and -1 in m03, so x = 0 goes to -1 and x = 800 to 1.
    m.m00 = 2 / (right - left);
    m.m11 = 2 / (top - bottom);
    m.m22 = -2 / (far - near);
    m.m03 = -(right + left) / (right - left);
    m.m13 = -(top + bottom) / (top - bottom);
    m.m23 = -(far + near) / (far - near);
    m.m33 = 1;
    return m;
}

Matrix4x4 Matrix4x4::Inverse() const {
    Matrix4x4 inverse;
    // The result can be dropped, for a failure leaves the zeros to be returned.
    TryInverse(inverse);
    return inverse;
}

bool Matrix4x4::TryInverse(Matrix4x4& out) const {
    // In double precision: the determinant of a tiny scale leaves the range of floats.
    const Matrix4x4 m = *this;
    // Cleared after the copy is made, so `out` may be this very matrix.
    out = {};
    const auto minor = [](double a, double b, double c, double d) { return a * d - b * c; };
    // 2×2 minors of the upper two rows and of the lower two.
    const double s0 = minor(m.m00, m.m01, m.m10, m.m11), s1 = minor(m.m00, m.m02, m.m10, m.m12);
    const double s2 = minor(m.m00, m.m03, m.m10, m.m13), s3 = minor(m.m01, m.m02, m.m11, m.m12);
    const double s4 = minor(m.m01, m.m03, m.m11, m.m13), s5 = minor(m.m02, m.m03, m.m12, m.m13);
    const double c0 = minor(m.m20, m.m21, m.m30, m.m31), c1 = minor(m.m20, m.m22, m.m30, m.m32);
    const double c2 = minor(m.m20, m.m23, m.m30, m.m33), c3 = minor(m.m21, m.m22, m.m31, m.m32);
    const double c4 = minor(m.m21, m.m23, m.m31, m.m33), c5 = minor(m.m22, m.m23, m.m32, m.m33);
    const double determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    // An infinite or NaN element ends here too. A matrix that is merely close to singular still
    // gets an inverse, with large elements.
    if (determinant == 0 || !std::isfinite(determinant))
        return false;
    const double f = 1 / determinant;
    // One cofactor over the determinant: three elements against three minors. The minus before
    // half of the calls below makes the chequered signs.
    const auto element = [f](double a, double x, double b, double y, double c, double z) {
        return static_cast<float>((a * x - b * y + c * z) * f);
    };
    out.m00 = element(m.m11, c5, m.m12, c4, m.m13, c3);
    out.m01 = -element(m.m01, c5, m.m02, c4, m.m03, c3);
    out.m02 = element(m.m31, s5, m.m32, s4, m.m33, s3);
    out.m03 = -element(m.m21, s5, m.m22, s4, m.m23, s3);
    out.m10 = -element(m.m10, c5, m.m12, c2, m.m13, c1);
    out.m11 = element(m.m00, c5, m.m02, c2, m.m03, c1);
    out.m12 = -element(m.m30, s5, m.m32, s2, m.m33, s1);
    out.m13 = element(m.m20, s5, m.m22, s2, m.m23, s1);
    out.m20 = element(m.m10, c4, m.m11, c2, m.m13, c0);
    out.m21 = -element(m.m00, c4, m.m01, c2, m.m03, c0);
    out.m22 = element(m.m30, s4, m.m31, s2, m.m33, s0);
    out.m23 = -element(m.m20, s4, m.m21, s2, m.m23, s0);
    out.m30 = -element(m.m10, c3, m.m11, c1, m.m12, c0);
    out.m31 = element(m.m00, c3, m.m01, c1, m.m02, c0);
    out.m32 = -element(m.m30, s3, m.m31, s1, m.m32, s0);
    out.m33 = element(m.m20, s3, m.m21, s1, m.m22, s0);
    return true;
}

Matrix4x4 Matrix4x4::Transpose() const {
    Matrix4x4 transposed;
    for (int i = 0; i < 4; ++i)
        transposed.SetRow(i, Column(i));
    return transposed;
}

Vector3 Matrix4x4::Project(const Vector3& point) const {
    // The w of 1 lets the translation act. The resulting w must not be 0, as it is under
    // Perspective for points at the camera's own depth.
    const Vector4 projected = *this * Vector4{point.x, point.y, point.z, 1};
    return projected.XYZ() / projected.w;
}

}  // namespace Engine
