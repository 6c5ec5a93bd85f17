#pragma once

#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"

namespace Engine {

/// Elements are named row, column and stored column by column, as graphics interfaces read them.
/// Vectors are columns, so the translation is m03 m13 m23. Starts as all zeros.
struct Matrix4x4 {
    float m00 = 0, m10 = 0, m20 = 0, m30 = 0;
    float m01 = 0, m11 = 0, m21 = 0, m31 = 0;
    float m02 = 0, m12 = 0, m22 = 0, m32 = 0;
    float m03 = 0, m13 = 0, m23 = 0, m33 = 0;

    static const Matrix4x4 Identity;

    constexpr bool operator==(const Matrix4x4&) const = default;

    /// 16 floats, column by column.
    float* Data() { return &m00; }
    const float* Data() const { return &m00; }

    float& At(int row, int column) { return Data()[column * 4 + row]; }
    float At(int row, int column) const { return Data()[column * 4 + row]; }
    Vector4 Row(int row) const { return {At(row, 0), At(row, 1), At(row, 2), At(row, 3)}; }
    void SetRow(int row, const Vector4& value);
    Vector4 Column(int column) const;
    void SetColumn(int column, const Vector4& value);

    /// Scales first, then rotates, then moves.
    static Matrix4x4 TRS(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
    /// Clip depth −1…1, for a camera that looks along its own −z.
    static Matrix4x4 Perspective(float fovDegrees, float aspect, float near, float far);
    static Matrix4x4 Ortho(float left, float right, float bottom, float top, float near, float far);

    /// All zeros when there is none.
    Matrix4x4 Inverse() const;
    /// False and all zeros when there is none.
    bool TryInverse(Matrix4x4& out) const;
    Matrix4x4 Transpose() const;

    /// With the division by w, for projections.
    Vector3 Project(const Vector3& point) const;
    /// Without it, for transforms.
    Vector3 TransformPoint(const Vector3& point) const;
    /// Leaves out the translation.
    Vector3 TransformVector(const Vector3& vector) const;
};

inline constexpr Matrix4x4 Matrix4x4::Identity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

constexpr Vector4 operator*(const Matrix4x4& m, const Vector4& v) {
    return {m.m00 * v.x + m.m01 * v.y + m.m02 * v.z + m.m03 * v.w,
            m.m10 * v.x + m.m11 * v.y + m.m12 * v.z + m.m13 * v.w,
            m.m20 * v.x + m.m21 * v.y + m.m22 * v.z + m.m23 * v.w,
            m.m30 * v.x + m.m31 * v.y + m.m32 * v.z + m.m33 * v.w};
}

/// The right factor acts first.
constexpr Matrix4x4 operator*(const Matrix4x4& a, const Matrix4x4& b) {
    const Vector4 c0 = a * Vector4{b.m00, b.m10, b.m20, b.m30};
    const Vector4 c1 = a * Vector4{b.m01, b.m11, b.m21, b.m31};
    const Vector4 c2 = a * Vector4{b.m02, b.m12, b.m22, b.m32};
    const Vector4 c3 = a * Vector4{b.m03, b.m13, b.m23, b.m33};
    return {c0.x, c0.y, c0.z, c0.w, c1.x, c1.y, c1.z, c1.w,
            c2.x, c2.y, c2.z, c2.w, c3.x, c3.y, c3.z, c3.w};
}

inline Vector3 Matrix4x4::TransformPoint(const Vector3& point) const {
    return (*this * Vector4{point.x, point.y, point.z, 1}).XYZ();
}

inline Vector3 Matrix4x4::TransformVector(const Vector3& vector) const {
    return (*this * Vector4{vector.x, vector.y, vector.z, 0}).XYZ();
}

}  // namespace Engine
