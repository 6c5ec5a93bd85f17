/*
 * Turns the 64-bit words of a generator into integers, fractions and rotations. A SeededRandom
 * owns its state, while the functions of namespace Random draw from one shared instance, made at
 * first use. Each draw moves that state on, so an added or dropped call changes the numbers after
 * it. Guid takes its bits straight from the system and leaves the state alone.
 */
#include "engine/math/Random.h"

#include <fmt/format.h>

#include <bit>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <random>

#include "engine/runtime/Application.h"

namespace Engine {

// The generator is xoshiro256++, seeded by SplitMix64, both by David Blackman and Sebastiano Vigna.

SeededRandom::SeededRandom(int64_t seed) {
    uint64_t x = seed;
    // The mixing is one to one and x differs each time, so at most one word is 0. A state of four
    // zeros would yield 0 for ever.
    for (uint64_t& word : state_) {
        uint64_t z = x += 0x9e3779b97f4a7c15;
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
        z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
        word = z ^ (z >> 31);
    }
}

uint64_t SeededRandom::NextBits() {
    State& s = state_;
    const uint64_t result = std::rotl(s[0] + s[3], 23) + s[0];
    const uint64_t t = s[1] << 17;
    s[2] ^= s[0];
    s[3] ^= s[1];
    s[1] ^= s[2];
    s[0] ^= s[3];
    s[2] ^= t;
    s[3] = std::rotl(s[3], 45);
    return result;
}

int SeededRandom::Next(int count) {
    // Drawn before `count` is looked at, so the state moves on even when there is no choice.
    const uint64_t bits = NextBits() >> 32;
    // Scales 32 bits down without a division: half of their range times 6 gives 3.
    return count > 0 ? static_cast<int>(bits * count >> 32) : 0;
}

double SeededRandom::NextDouble() {
    // 53 bits fit a double exactly, so the largest result stays below 1.
    return static_cast<double>(NextBits() >> 11) * 0x1p-53;
}

namespace Random {

namespace {

int64_t Entropy() {
    std::random_device device;
    return int64_t{device()} << 32 | device();
}

SeededRandom& Shared() {
    static SeededRandom random(Entropy());
    // A static, so that the callback is registered once. A reset replaces the generator and with
    // it any seed set before.
    static const bool reset =
        (Application::OnReset([] { random = SeededRandom(Entropy()); }), true);
    (void)reset;
    return random;
}

}  // namespace

float Value() {
    constexpr uint64_t Steps = (1 << 24) - 1;  // All of them have an exact float.
    // Dividing by the largest 24-bit number, not by 2^24, is what lets 1 come up.
    return static_cast<float>(Shared().NextBits() >> 40) / Steps;
}

float Range(float a, float b) {
    return std::lerp(a, b, Value());
}

int Range(int a, int b) {
    // In 64 bits, as b - a can exceed an int.
    const int64_t count = int64_t{b} - a;
    const uint64_t bits = Shared().NextBits() >> 32;
    const auto step = static_cast<int64_t>(bits * std::abs(count) >> 32);
    // With b below a it counts down: Range(5, 2) gives 5, 4 or 3. Equal ends give a.
    return static_cast<int>(a + (count < 0 ? -step : step));
}

Quaternion Rotation() {
    // Shoemake, "Uniform random rotations", Graphics Gems III.
    const double split = Shared().NextDouble();
    const double a = 2 * std::numbers::pi * Shared().NextDouble();
    const double b = 2 * std::numbers::pi * Shared().NextDouble();
    // The squares of r and s add up to 1, so the result has unit length without normalising.
    const double r = std::sqrt(1 - split);
    const double s = std::sqrt(split);
    return {static_cast<float>(r * std::sin(a)), static_cast<float>(r * std::cos(a)),
            static_cast<float>(s * std::sin(b)), static_cast<float>(s * std::cos(b))};
}

void Seed(int seed) {
    Shared() = SeededRandom(seed);
}

SeededRandom::State State() {
    return Shared().GetState();
}

void SetState(const SeededRandom::State& state) {
    Shared().SetState(state);
}

std::string Guid() {
    const uint64_t high = (Entropy() & ~0xF000ull) | 0x4000;          // Version 4: random.
    const uint64_t low = (Entropy() & ~(3ull << 62)) | (2ull << 62);  // Its variant.
    return fmt::format("{:08x}-{:04x}-{:04x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xFFFF,
                       high & 0xFFFF, low >> 48, low & 0xFFFF'FFFF'FFFF);
}

}  // namespace Random

}  // namespace Engine
