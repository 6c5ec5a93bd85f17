/*
 * Checks the order in which a body's queue of surface changes is worked off, how opposite changes
 * are reduced, and how a running change is turned round. Actions go in through Enqueue,
 * UpdatePriority separates older from newer ones, Optimize drops the needless ones and Launch
 * starts the next.
 */
#include "sky/render/bodies/SurfaceActionQueue.h"

#include <gtest/gtest.h>

#include "tests/sky/render/bodies/BodyInTest.h"

namespace Corvane::Sky {

TEST(SurfaceActionQueue, PlaysOlderChangesFirstAndClosesBeforeItOpens) {
    BodyInTest test({"Earth"});
    SurfaceActionQueue queue(test.body);
    queue.Enqueue({"Atlas", true});
    queue.Enqueue({"Earth", true});
    queue.Enqueue({"Ring", false});
    // Splits the queue in two batches. Within each, closes come before opens; the main surface
    // opens before the others but closes after them.
    queue.UpdatePriority();
    queue.Enqueue({"Interior", true});  // counts as a main surface of every body
    queue.Enqueue({"Earth", false});
    queue.Enqueue({"Atlas", false});
    EXPECT_EQ(queue.Description(),
              "/ Ring False // Earth True // Atlas True /"
              "/ Atlas False // Earth False // Interior True /");
}

TEST(SurfaceActionQueue, OppositeActionsCancelEachOther) {
    struct Case {
        bool isOpen;
        std::vector<bool> opens;
        std::string left;
    };
    const Case cases[] = {
        {false, {true, false}, ""},
        {true, {true, false}, "/ Atlas False /"},
        {true, {false, true}, ""},
        {false, {true, false, true}, "/ Atlas True /"},
        {true, {false, true, false, true, false}, "/ Atlas False /"},
    };
    BodyInTest test({"Earth"});
    test.body->AddSurface("Atlas", false);
    for (const auto& [isOpen, opens, left] : cases) {
        test.Layer("Atlas").GetNode()->SetActive(isOpen);
        SurfaceActionQueue queue(test.body);
        for (const bool open : opens) {
            // Gives each action a batch of its own; in one shared batch the closes would be sorted
            // ahead of the opens.
            queue.UpdatePriority();
            queue.Enqueue({"Atlas", open});
        }
        queue.Optimize(0);
        EXPECT_EQ(queue.Description(), left) << "open " << isOpen << ", " << opens.size();
    }
}

TEST(SurfaceActionQueue, ACountermandedActionIsReversedOnItsWay) {
    BodyInTest test({"Earth"});
    test.body->AddSurface("Atlas", true);
    SurfaceActionQueue& queue = *test.body->actionQueue;
    // A slow layer stays under way until Finish is called, which keeps currentAction set.
    LayerInTest::isSlow = true;
    queue.Enqueue({"Atlas", false});
    queue.Launch();
    queue.Enqueue({"Earth", true});
    queue.Launch();  // One is under way: nothing happens.
    ASSERT_TRUE(queue.currentAction);
    EXPECT_EQ(*queue.currentAction, SurfaceAction("Atlas", false));

    // Drops the waiting Earth action; the running one is held apart in currentAction.
    queue.q.clear();
    queue.Enqueue({"Atlas", true});
    queue.Optimize(0);
    EXPECT_EQ(*queue.currentAction, SurfaceAction("Atlas", true));
    test.Layer("Atlas").Finish();
    EXPECT_FALSE(queue.currentAction);
    EXPECT_EQ(test.Open(), "Atlas Earth");
}

}  // namespace Corvane::Sky
