/*
 * Checks how a deep-space object passes from a point of light to a drawn body while it grows past
 * its least size.
 */
#include "sky/render/stars/DeepSpaceSceneObject.h"

#include <gtest/gtest.h>

namespace Corvane::Sky {

TEST(DeepSpaceSceneObject, PointHandsOverToBodyAsItGrows) {
    constexpr float Least = 20, Rate = 4;
    struct Case {
        float sizes;  // least ones
        float opacity;
        bool isBusy;
        float excess, body, point;
    };
    // The expected numbers fit an excess of sizes - 5 and fades over Rate: at 7 sizes the excess
    // is 2, so the body has 2 / 4 = 0.5. Being busy lifts the point from 0.5 to 1, and opacity
    // dims the body but not the point.
    const Case cases[] = {{1, 1, false, -4, 0, 0},   {3, 1, false, -2, 0, 0.5f},
                          {3, 1, true, -2, 0, 1},    {5, 1, false, 0, 0, 1},
                          {7, 1, false, 2, 0.5f, 1}, {9, 0.25f, false, 4, 0.25f, 1},
                          {30, 1, true, 25, 1, 1}};
    for (const Case& c : cases) {
        const auto fade =
            DeepSpaceSceneObject::FadeAt(c.sizes * Least, Least, Rate, Rate, c.opacity, c.isBusy);
        EXPECT_FLOAT_EQ(fade.excess, c.excess) << c.sizes;
        EXPECT_FLOAT_EQ(fade.body, c.body) << c.sizes;
        EXPECT_FLOAT_EQ(fade.point, c.point) << c.sizes;
    }
}

}  // namespace Corvane::Sky
