#pragma once

#include <utility>
#include <vector>

namespace Corvane::Sky {

/// When the stars of a figure light up: from the first one along its lines, a few at a time. Stars
/// are numbered from 0.
struct StarWaves {
    using Line = std::pair<int, int>;

    std::vector<int> sequence;  // the stars in the order of their waves
    std::vector<int> waves;     // by star, from 0
    int last = 0;

    static StarWaves Find(int stars, const std::vector<Line>& lines, int first);

private:
    void Spread(const std::vector<Line>& lines, int first);
    /// So that no wave has too many stars.
    void Divide();
};

}  // namespace Corvane::Sky
