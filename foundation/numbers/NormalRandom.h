#pragma once

#include "engine/math/Random.h"

namespace Corvane::MathLib {

/// Normally distributed numbers around 0, two from each pair of even ones (Box and Muller, 1958).
class NormalRandom {
public:
    /// Other numbers in each run. Main thread.
    NormalRandom();
    /// Always the same ones.
    explicit NormalRandom(int seed) : random_(seed) {}

    double Next(double variance);

private:
    bool hasSpare_ = false;
    double rand1_ = 0;
    double rand2_ = 0;
    Engine::SeededRandom random_;
};

}  // namespace Corvane::MathLib
