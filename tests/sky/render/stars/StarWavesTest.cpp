#include "sky/render/stars/StarWaves.h"

#include <gtest/gtest.h>

namespace Corvane::Sky {

namespace {

using Lines = std::vector<StarWaves::Line>;

Lines Chain(int stars) {
    Lines lines;
    for (int i = 1; i < stars; ++i)
        lines.emplace_back(i - 1, i);
    return lines;
}

}  // namespace

TEST(StarWaves, LightUpFromTheFirstStarAlongTheLines) {
    struct Case {
        const char* name;
        int stars;
        Lines lines;
        int first;
        std::vector<int> waves;
    };
    const Case cases[] = {
        {"two stars", 2, {{0, 1}}, 1, {1, 0}},
        {"a chain from its middle", 5, Chain(5), 2, {3, 1, 0, 2, 4}},
        // Later stars of a wave stay behind the one before: each is a step of its own.
        {"rays", 5, {{4, 0}, {4, 1}, {4, 2}, {4, 3}}, 4, {1, 2, 3, 4, 0}},
        {"two parts", 5, {{3, 4}, {0, 1}, {1, 2}}, 0, {0, 1, 2, 3, 4}},
    };
    for (const Case& c : cases) {
        const StarWaves found = StarWaves::Find(c.stars, c.lines, c.first);
        EXPECT_EQ(found.waves, c.waves) << c.name;
        EXPECT_EQ(found.last, c.stars - 1) << c.name;
        EXPECT_EQ(found.sequence.front(), c.first) << c.name;
    }
}

TEST(StarWaves, LargeFiguresAppearInPairs) {
    // All stars hang on the first, so only the division into steps parts them.
    Lines rays;
    for (int i = 1; i < 17; ++i)
        rays.emplace_back(0, i);
    const StarWaves found = StarWaves::Find(17, rays, 0);
    EXPECT_EQ(found.waves, (std::vector<int>{0, 1, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7, 8}));
}

}  // namespace Corvane::Sky
