/*
 * Gradient noise on a lattice that wraps around, so that a picture made from it fits its own
 * edges. TileLayers adds up octaves of TileNoise and doubles the cell counts together with the
 * frequency, because each octave has to close over the same picture.
 */
#include "tools/skyart/TileNoise.h"

#include <cmath>
#include <numbers>

#include "foundation/numbers/MathEx.h"
#include "tools/maps/Noise.h"

namespace Corvane::Art {

using MathLib::MathEx::Remainder;

float TileNoise(float x, float y, int columns, int rows, uint32_t seed) {
    const int ix = static_cast<int>(std::floor(x)), iy = static_cast<int>(std::floor(y));
    const float fx = x - ix, fy = y - iy;
    const auto corner = [&](int dx, int dy) {
        // With 9 columns, corner 9 gets the angle of corner 0, which closes the seam.
        const float angle =
            2 * std::numbers::pi_v<float> *
            Maps::HashFraction(Remainder(ix + dx, columns), Remainder(iy + dy, rows), seed);
        return std::cos(angle) * (fx - dx) + std::sin(angle) * (fy - dy);
    };
    const float u = Maps::Fade(fx), v = Maps::Fade(fy);
    return 1.5f * std::lerp(std::lerp(corner(0, 0), corner(1, 0), u),
                            std::lerp(corner(0, 1), corner(1, 1), u), v);
}

float TileLayers(float u, float v, int columns, int rows, int octaves, uint32_t seed) {
    float sum = 0, strength = 1, all = 0;
    for (int i = 0; i < octaves; ++i) {
        sum += strength * TileNoise(u * columns, v * rows, columns, rows, seed + i);
        all += strength;
        strength *= 0.55f;
        columns *= 2;
        rows *= 2;
    }
    // Dividing by the summed strengths keeps the range from growing with the octaves.
    return sum / all * 1.5f;
}

}  // namespace Corvane::Art
