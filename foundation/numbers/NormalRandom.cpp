/*
 * Turns two uniform random numbers into a radius and an angle, returns the cosine part and keeps
 * both for the sine part of the next call, which may pass another variance.
 */
#include "foundation/numbers/NormalRandom.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace Corvane::MathLib {

NormalRandom::NormalRandom()
    : NormalRandom(Engine::Random::Range(0, std::numeric_limits<int>::max())) {}

double NormalRandom::Next(double variance) {
    if (hasSpare_) {
        hasSpare_ = false;
        return std::sqrt(rand1_ * variance) * std::sin(rand2_);
    }
    hasSpare_ = true;
    // The floor keeps the logarithm finite should the draw be 0.
    rand1_ = -2 * std::log(std::max(random_.NextDouble(), 1e-100));
    rand2_ = random_.NextDouble() * 2 * std::numbers::pi;
    return std::sqrt(rand1_ * variance) * std::cos(rand2_);
}

}  // namespace Corvane::MathLib
