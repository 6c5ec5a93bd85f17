/*
 * Covers matrix building and decomposition, a seeded normal distribution, shuffling and
 * gradient-like noise. Matrices are judged by where they send a point, and the parts taken out are
 * compared with what was put in. The random helpers are judged by statistics, with limits wide
 * enough for chance.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "foundation/numbers/ListExtension.h"
#include "foundation/numbers/Matrix4x4Extensions.h"
#include "foundation/numbers/Noise3.h"
#include "foundation/numbers/NormalRandom.h"

using namespace Corvane::MathLib;
using Engine::Vector3;

TEST(Matrix4x4Extensions, BuildsAndTakesApart) {
    namespace M = Matrix4x4Extensions;
    const Engine::Quaternion q = Engine::Quaternion::Euler(20, 60, -40);
    const struct {
        Engine::Matrix4x4 matrix;
        Vector3 from, to;
    } cases[] = {{M::Translation({1, 2, 3}), {0, 0, 0}, {1, 2, 3}},
                 {M::Scaling({2, 3, 4}), {1, 1, 1}, {2, 3, 4}},
                 {M::Scaling(2), {1, 1, 1}, {2, 2, 2}},
                 {M::ShearingZ(1, 0), {1, 0, 0}, {1, 0, 1}},
                 {M::Rotation(q), {1, 2, 3}, q * Vector3{1, 2, 3}}};
    for (const auto& [matrix, from, to] : cases)
        EXPECT_EQ(matrix.TransformPoint(from), to) << to.x << " " << to.y << " " << to.z;

    // This asks for the same sign too: -q is the same rotation but would give -1.
    EXPECT_GT(Engine::Quaternion::Dot(M::CalcRotation(M::Rotation(q)), q), 0.999999f);
    EXPECT_EQ(M::CalcPosition(M::Translation({1, 2, 3})), (Vector3{1, 2, 3}));
    // A scaling on the left multiplies the rows of the rotation, so 2, 3, 4 are the lengths of
    // rows, not of columns.
    EXPECT_EQ(M::CalcScale(M::Scaling({2, 3, 4}) * M::Rotation(q)), (Vector3{2, 3, 4}));
    // A symmetric frustum is the common perspective.
    const auto frustum = M::PerspectiveOffCenter(-2, 2, -1, 1, 1, 10);
    // At depth 10 the half width is 2 * 10 = 20 and the half height 10, so this is the far corner.
    EXPECT_EQ(frustum.Project({20, 10, -10}), (Vector3{1, 1, 1}));
}

TEST(NormalRandom, HasTheVarianceThatItIsAsked) {
    NormalRandom random(5), same(5);
    double sum = 0, squares = 0;
    constexpr int Count = 20000;
    for (int i = 0; i < Count; ++i) {
        // The argument is the variance: 4 means a deviation of 2. Equal seeds must give equal
        // sequences.
        const double value = random.Next(4);
        EXPECT_EQ(value, same.Next(4));
        sum += value;
        squares += value * value;
    }
    // The mean of 20000 values strays by about 2 / sqrt(20000) = 0.014, well inside the limit.
    EXPECT_NEAR(sum / Count, 0, 0.06);
    EXPECT_NEAR(squares / Count, 4, 0.2);
    EXPECT_EQ(random.Next(0), 0);
}

TEST(ListExtension, ShufflesToEveryOrder) {
    std::set<std::string> orders;
    for (int i = 0; i < 300; ++i) {
        std::string letters = "abc";
        ListExtension::Shuffle(letters);
        orders.insert(letters);
    }
    EXPECT_EQ(orders.size(), 6u);
    std::vector<int> none;
    // An empty list has no last index, so size - 1 must not be used unchecked.
    ListExtension::Shuffle(none);
}

TEST(Noise3, IsSmoothAndZeroAtWholePoints) {
    const Noise3 noise;
    float largest = 0;
    for (float x = -3; x < 3; x += 0.01f) {
        const Vector3 at{x, 0.4f * x, 0.7f};
        EXPECT_NEAR(noise.Value(at), noise.Value(at + Vector3{0.01f, 0, 0}), 0.06f);
        largest = std::max(largest, std::abs(noise.Value(at)));
    }
    // Without this, a noise that is zero everywhere would pass.
    EXPECT_GT(largest, 0.05f);
    EXPECT_EQ(noise.Value({-3, 2, 250}), 0);
}
