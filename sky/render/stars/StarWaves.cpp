/*
 * Numbers the stars by their distance in lines from the first one, sorts them by that, then splits
 * large groups into smaller waves. Find keeps this order of steps, because Divide needs the sorted
 * sequence.
 */
#include "sky/render/stars/StarWaves.h"

#include <algorithm>
#include <numeric>

namespace Corvane::Sky {

namespace {

constexpr int NotYet = -1;
constexpr int MostSteps = 8;

}  // namespace

StarWaves StarWaves::Find(int stars, const std::vector<Line>& lines, int first) {
    StarWaves result;
    if (stars == 0)
        return result;
    result.waves.assign(stars, NotYet);
    result.Spread(lines, first);
    result.sequence.resize(stars);
    std::iota(result.sequence.begin(), result.sequence.end(), 0);
    std::ranges::stable_sort(result.sequence, {}, [&](int star) { return result.waves[star]; });
    result.Divide();
    return result;
}

void StarWaves::Spread(const std::vector<Line>& lines, int first) {
    waves[first] = 0;
    for (int wave = 1; std::ranges::find(waves, NotYet) != waves.end(); ++wave) {
        bool hasGrown = false;
        const auto reach = [&](int from, int to) {
            // A star reached in this round has waves[from] == wave and passes nothing on until the
            // next, whatever the order of the lines.
            if (waves[from] == NotYet || waves[from] >= wave || waves[to] != NotYet)
                return;
            waves[to] = wave;
            hasGrown = true;
        };
        for (const auto& [a, b] : lines) {
            reach(a, b);
            reach(b, a);
        }
        // Another part of the figure begins.
        if (!hasGrown)
            *std::ranges::find(waves, NotYet) = wave;
    }
}

void StarWaves::Divide() {
    const int lastStar = int(sequence.size()) - 1, steps = std::min(MostSteps, lastStar);
    int before = 0;
    for (int k = 0; k <= lastStar; ++k) {
        int& wave = waves[sequence[k]];
        // Of 17 stars, position 4 gives 4 * 8 / 16 = 2, so a wave still at 1 ends there.
        const bool isNext = wave > before || (lastStar > 0 && k * steps / lastStar > last);
        // Taken before the old number is overwritten, as the next star is compared with it.
        before = wave;
        wave = last += isNext;
    }
}

}  // namespace Corvane::Sky
