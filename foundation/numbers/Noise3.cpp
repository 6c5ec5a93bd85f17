/*
 * Blends eight random slopes, one for each corner of the unit cube around a point, into a smooth
 * value. InitNoise fills the two tables once, from the constructor; Value only reads them, so the
 * same point gives the same result for the life of the object. Neighbours finds the corners and
 * sCurve shapes the weights.
 */
#include "foundation/numbers/Noise3.h"

#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "foundation/numbers/ListExtension.h"

namespace Corvane::MathLib {

using Engine::Vector3;

namespace {

constexpr int B = 256;  // gradients
constexpr int BM = 255;
constexpr int N = 4096;  // keeps coordinates positive, so that cutting rounds down

/// The two lattice planes around a coordinate, and the way to it from each.
struct Neighbours {
    int b0, b1;
    float r0, r1;

    // N is a multiple of B, so the shift leaves the pattern in place. −0.25 becomes 4095.75:
    // planes 255 and 0, ways 0.75 and −0.25. Coordinates must not lie below −N.
    explicit Neighbours(float coordinate) {
        const float t = coordinate + N;
        const int i = static_cast<int>(t);
        b0 = i & BM;
        b1 = (i + 1) & BM;
        r0 = t - static_cast<float>(i);
        r1 = r0 - 1;
    }
};

// The slope is 0 at both ends, so neighbouring cubes join without a kink.
float sCurve(float t) {
    return t * t * (3 - 2 * t);
}

}  // namespace

void Noise3::InitNoise() {
    const auto coordinate = [] { return 2 * Engine::Random::Value() - 1; };
    for (int i = 0; i < B; ++i) {
        const float x = coordinate(), y = coordinate(), z = coordinate();
        g_.push_back(Vector3{x, y, z}.Normalized());
        p_.push_back(i);
    }
    // Must come before the copying, so that entry 256 + i equals entry i.
    ListExtension::Shuffle(p_);
    // Repeated, so that sums of two indices stay inside.
    for (int i = 0; i < B + 2; ++i) {
        g_.push_back(g_[static_cast<size_t>(i)]);
        p_.push_back(p_[static_cast<size_t>(i)]);
    }
}

float Noise3::Value(const Vector3& vec) const {
    const Neighbours x(vec.x), y(vec.y), z(vec.z);
    const float sx = sCurve(x.r0), sy = sCurve(y.r0), sz = sCurve(z.r0);

    const auto corner = [&](int bx, int by, int bz, float rx, float ry, float rz) {
        // Both lookups reach at most 255 + 255 = 510, within the 514 entries.
        const int index = p_[static_cast<size_t>(p_[static_cast<size_t>(bx)] + by)] + bz;
        return Vector3::Dot(g_[static_cast<size_t>(index)], {rx, ry, rz});
    };
    const auto layer = [&](int bz, float rz) {
        const float near = Engine::Math::Lerp(corner(x.b0, y.b0, bz, x.r0, y.r0, rz),
                                              corner(x.b1, y.b0, bz, x.r1, y.r0, rz), sx);
        const float far = Engine::Math::Lerp(corner(x.b0, y.b1, bz, x.r0, y.r1, rz),
                                             corner(x.b1, y.b1, bz, x.r1, y.r1, rz), sx);
        return Engine::Math::Lerp(near, far, sy);
    };
    return Engine::Math::Lerp(layer(z.b0, z.r0), layer(z.b1, z.r1), sz);
}

}  // namespace Corvane::MathLib
