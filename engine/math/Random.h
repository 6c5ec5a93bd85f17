#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/math/Quaternion.h"

namespace Engine {

/// Random numbers of its own: the same seed gives the same ones on every run and machine.
class SeededRandom {
public:
    using State = std::array<uint64_t, 4>;

    explicit SeededRandom(int64_t seed);

    /// 0 to count - 1; 0 when there is nothing to choose from.
    int Next(int count);
    /// From 0 to below 1.
    double NextDouble();

    /// 64 random bits.
    uint64_t NextBits();

    const State& GetState() const { return state_; }
    void SetState(const State& state) { state_ = state; }

private:
    State state_;
};

/// The random numbers that all of the program shares. Main thread, but for `Guid`.
/// They differ from run to run until somebody sets a seed.
namespace Random {

/// From 0 to 1, both ends included.
float Value();
/// Both ends included.
float Range(float a, float b);
/// a to b - 1.
int Range(int a, int b);
/// Every orientation is equally likely.
Quaternion Rotation();

void Seed(int seed);
/// To go on later where the numbers stopped.
SeededRandom::State State();
void SetState(const SeededRandom::State& state);

/// A name that nobody else has: 36 characters, lower case. No seed changes it. Any thread.
std::string Guid();

}  // namespace Random

}  // namespace Engine
