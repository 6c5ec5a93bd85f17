#pragma once

#include <vector>

#include "engine/math/Vector3.h"

namespace Corvane::MathLib {

/// Smooth random values in space, 0 at each whole-numbered point (K. Perlin's gradient noise of
/// 1985). It repeats every 256 units. Made on the main thread. Nothing in this program needs it.
class Noise3 {
public:
    Noise3() { InitNoise(); }

    float Value(const Engine::Vector3& vec) const;

private:
    void InitNoise();

    std::vector<Engine::Vector3> g_;  // gradients
    std::vector<int> p_;              // permutation of their numbers
};

}  // namespace Corvane::MathLib
