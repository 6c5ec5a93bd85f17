/*
 * Checks the seeded generator and the shared Random built on static calls. Equal seeds or a
 * restored state must repeat the same numbers, ranges must be filled up to their limits, and
 * rotations must favour no direction. Guids are the exception and must differ even after the same
 * seed.
 */
#include "engine/math/Random.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/runtime/Application.h"

namespace Engine {

TEST(Random, GivesTheSameNumbersForTheSameSeed) {
    // The first outputs for the state 1, 2, 3, 4, as other implementations of the method give them.
    SeededRandom known(0);
    known.SetState({1, 2, 3, 4});
    EXPECT_EQ(known.NextBits(), 41943041u);
    EXPECT_EQ(known.NextBits(), 58720359u);
    EXPECT_EQ(known.NextBits(), 3588806011781223u);

    Random::Seed(7);
    const float first = Random::Value();
    const auto state = Random::State();
    const int next = Random::Range(0, 1'000'000);
    Random::SetState(state);
    EXPECT_EQ(Random::Range(0, 1'000'000), next);
    Random::Seed(7);
    EXPECT_EQ(Random::Value(), first);
    // Seeding with 7 and drawing one value has brought back the saved state, so a difference now
    // must come from the reset actions.
    Application::RunResetActions();
    EXPECT_NE(Random::State(), state);
}

TEST(Random, StaysInsideItsRangesAndFillsThem) {
    SeededRandom random(1);
    std::set<int> numbers;
    for (int i = 0; i < 1000; ++i) {
        const float value = Random::Range(-2.0f, 3.0f);
        EXPECT_TRUE(value >= -2 && value <= 3) << value;
        // The upper end of an integer range is left out: 3 must not turn up in the set.
        numbers.insert(Random::Range(-3, 3));
        numbers.insert(100 + random.Next(2));
    }
    EXPECT_EQ(numbers, (std::set<int>{-3, -2, -1, 0, 1, 2, 100, 101}));
    // Empty ranges give their lower end.
    EXPECT_EQ(Random::Range(5, 5), 5);
    EXPECT_EQ(random.Next(0), 0);
}

TEST(Random, TurnsEvenly) {
    Random::Seed(1);
    Vector3 sum;
    constexpr int Count = 20000;
    for (int i = 0; i < Count; ++i)
        sum = sum + Random::Rotation() * Vector3{0, 0, 1};
    // Unit vectors that are spread evenly nearly cancel out: the mean of 20000 is about 0.007
    // long.
    EXPECT_LT(sum.Length() / Count, 0.03f);
}

TEST(Random, GivesNamesThatAreNeverTheSame) {
    Random::Seed(1);
    const std::string first = Random::Guid();
    Random::Seed(1);
    EXPECT_NE(Random::Guid(), first);
    EXPECT_EQ(first.size(), 36u);
    EXPECT_EQ(first.find_first_not_of("0123456789abcdef-"), std::string::npos);
}

}  // namespace Engine
