/*
 * Tests animators as things that are updated until they end, and the ways to nest them.
 */
#include "foundation/motion/Animator.h"

#include <gtest/gtest.h>

using namespace Corvane;

namespace {

// Asks before it updates, so an animator that has already ended counts 0 steps; one that doesn't
// end would keep the loop running for good.
int StepsUntilEnd(const std::shared_ptr<Animator>& animator, float deltaTime) {
    int steps = 0;
    for (; !animator->HasEnded(); ++steps)
        animator->Update(deltaTime);
    return steps;
}

}  // namespace

TEST(Animator, LerpDeliversItsLastValueExactly) {
    std::vector<float> values;
    const auto keep = [&](float value) { values.push_back(value); };
    // A way of 10 at speed 20 takes 0.5, so steps of 0.2 give 4, 8 and then 10, cut off where 12
    // would be.
    EXPECT_EQ(StepsUntilEnd(Animator::Lerp(0, 10, 20, keep), 0.2f), 3);
    ASSERT_EQ(values.size(), 3u);
    EXPECT_FLOAT_EQ(values[0], 4);
    EXPECT_FLOAT_EQ(values[1], 8);
    EXPECT_EQ(values[2], 10);
    EXPECT_TRUE(Animator::Lerp(5, 5, 1, keep)->HasEnded());
}

TEST(Animator, QueuesAndGroupsNest) {
    std::string trace;
    const auto write = [&](char letter) {
        // letter is copied because the parameter is gone once write returns.
        return Animator::Single([&, letter] { trace += letter; });
    };
    // A way of 1 at speed 0.5 takes two steps of 1, hence two dots before the c.
    const auto slow = Animator::Lerp(0, 1, 0.5f, [&](float) { trace += '.'; });
    const auto all = Animator::Queue(
        {write('a'), Animator::Parallel({write('b'), slow}), Animator::Queue({}), write('c')});
    EXPECT_EQ(StepsUntilEnd(all, 1), 5);
    EXPECT_EQ(trace, "ab..c");
}
