/*
 * Checks the fading for this variant, which starts much farther from the edge: with a border of 12
 * on a screen of 1000 a name is full at 700, half faded at 794 and gone at 888.
 */
#include "app/screens/captions_selection/CaptionsScript.h"

#include <gtest/gtest.h>

using Corvane::Kelvara2::CaptionsScript;

TEST(CaptionsScript, NamesFadeTowardsTheEdgesOfTheScreen) {
    struct Case {
        float screen, place, border, alpha;
    };
    const Case cases[] = {
        {1000, 500, 12, 1}, {1000, 700, 12, 1}, {1000, 300, 12, 1}, {1000, 794, 12, 0.5f},
        {1000, 888, 12, 0}, {1000, 995, 12, 0}, {1000, 5, 12, 0},   {1000, -50, 12, 0},
        {50, 25, 12, 1},    {50, 36, 12, 0},    {0, 0, 12, 0},
    };
    for (const Case& c : cases)
        EXPECT_NEAR(CaptionsScript::CalculateAlphaFromScreenPosition(c.screen, c.place, c.border),
                    c.alpha, 1e-3)
            << c.place << " of " << c.screen;
}
