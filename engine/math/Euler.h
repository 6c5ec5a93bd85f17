#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

/// Euler angles of unit quaternions, for all quaternion types: angles in radians, in the order
/// pitch (about x), yaw (about y), roll (about z). A vector is rolled first, then pitched, then
/// turned: q = Y·X·Z. Both ways compute in double precision, since near a pitch of 90° single
/// precision loses whole degrees.
namespace Engine::Euler {

/// Components x, y, z, w.
template <class T>
std::array<T, 4> ToQuaternion(T pitch, T yaw, T roll) {
    const double sp = std::sin(pitch / 2.0), cp = std::cos(pitch / 2.0);
    const double sy = std::sin(yaw / 2.0), cy = std::cos(yaw / 2.0);
    const double sr = std::sin(roll / 2.0), cr = std::cos(roll / 2.0);
    const double x = sr * cp * sy + cr * sp * cy;
    const double y = cr * cp * sy - sr * sp * cy;
    const double z = sr * cp * cy - cr * sp * sy;
    const double w = sr * sp * sy + cr * cp * cy;
    const double scale = 1 / std::sqrt(w * w + x * x + y * y + z * z);
    return {T(x * scale), T(y * scale), T(z * scale), T(w * scale)};
}

/// Pitch in [−π/2, π/2], yaw and roll in [−π, π].
template <class T>
std::array<T, 3> FromQuaternion(T qx, T qy, T qz, T qw) {
    const double x = qx, y = qy, z = qz, w = qw;
    const double sinPitch = std::clamp(2 * (x * w - z * y), -1.0, 1.0);
    const double pitch = std::asin(sinPitch);
    const double forwardX = 2 * (z * x + y * w), forwardZ = 1 - 2 * (x * x + y * y);
    // Straight up or down, yaw and roll turn about the same axis: all of the turn counts as yaw.
    constexpr double Pole = 1e-14;  // square of the cosine of the pitch
    if (forwardX * forwardX + forwardZ * forwardZ < Pole)
        return {T(pitch), T(std::remainder(2 * std::atan2(y, w), 2 * std::numbers::pi)), T(0)};
    return {T(pitch), T(std::atan2(forwardX, forwardZ)),
            T(std::atan2(2 * (x * y + z * w), 1 - 2 * (z * z + x * x)))};
}

}  // namespace Engine::Euler
