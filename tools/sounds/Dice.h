#pragma once

#include <random>

namespace Sounds {

/// The same numbers on every machine, which the distributions of the standard library don't
/// promise.
class Dice {
public:
    explicit Dice(unsigned seed) : engine_(seed) {}
    double Between(double low, double high) {
        return low + (high - low) * engine_() / 4294967296.0;
    }
    int Below(int count) { return static_cast<int>(Between(0, count)); }

private:
    std::mt19937 engine_;
};

}  // namespace Sounds
