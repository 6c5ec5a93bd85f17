#pragma once

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>
#include <numbers>

/// Single-precision helpers. Angles are radians unless a name says degrees.
namespace Engine::Math {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float DegToRad = std::numbers::pi_v<float> / 180;
constexpr float RadToDeg = 180 / std::numbers::pi_v<float>;

template <class T>
constexpr T Clamp(T value, T min, T max) {
    return value < min ? min : value > max ? max : value;
}

constexpr float Clamp01(float value) {
    return Clamp(value, 0.0f, 1.0f);
}

constexpr float LerpUnclamped(float a, float b, float t) {
    return a + (b - a) * t;
}

/// The weight is clamped to 0…1.
constexpr float Lerp(float a, float b, float t) {
    return LerpUnclamped(a, b, Clamp01(t));
}

/// Where `value` lies between a and b, clamped to 0…1; 0 when a equals b.
constexpr float InverseLerp(float a, float b, float value) {
    return a == b ? 0 : Clamp01((value - a) / (b - a));
}

/// From a to b with slope 0 at both ends.
constexpr float SmoothStep(float a, float b, float t) {
    t = Clamp01(t);
    return LerpUnclamped(a, b, t * t * (3 - 2 * t));
}

/// Wraps t into [0, length).
inline float Repeat(float t, float length) {
    const float wrapped = t - std::floor(t / length) * length;
    // Rounding may reach the length itself for a tiny negative t.
    return wrapped >= length || wrapped < 0 ? 0 : wrapped;
}

/// Runs from 0 up to length and back.
inline float PingPong(float t, float length) {
    return length - std::abs(Repeat(t, 2 * length) - length);
}

/// Halves go to the even neighbour.
inline int RoundToInt(float value) {
    return static_cast<int>(std::nearbyint(value));
}

inline bool Approximately(float a, float b) {
    return std::abs(a - b) <= 1e-6f * std::max(std::abs(a), std::abs(b));
}

/// The smallest power of two that isn't below `value`; 1 for everything below 2.
constexpr int NextPowerOfTwo(int value) {
    return value < 2 ? 1 : static_cast<int>(std::bit_ceil(static_cast<uint32_t>(value)));
}

/// The nearest power of two, the larger one when both are equally near.
constexpr int ClosestPowerOfTwo(int value) {
    const int above = NextPowerOfTwo(value);
    const int below = above / 2;
    return value > 1 && value - below < above - value ? below : above;
}

/// One step of a critically damped spring from `current` to `target`, which it never passes.
/// `speed` is kept between the calls; `time` is about how long the whole way takes.
inline float SmoothDamp(float current, float target, float& speed, float time, float dt) {
    if (dt <= 0)
        return current;
    const float omega = 2 / std::max(time, 1e-4f);
    const float decay = std::exp(-omega * dt);
    const float offset = current - target;
    const float drive = (speed + omega * offset) * dt;
    const float next = target + (offset + drive) * decay;
    if ((next - target) * offset <= 0) {
        speed = 0;
        return target;
    }
    speed = (speed - omega * drive) * decay;
    return next;
}

}  // namespace Engine::Math
