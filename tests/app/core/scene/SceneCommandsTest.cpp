/*
 * Runs a script given in the options that waits and then sets a speed, and checks after 790 frames
 * that the clock keeps 0.5 days a second within a tenth.
 */
#include <gtest/gtest.h>

#include "app/core/time/KelvaraTimeManager.h"
#include "engine/runtime/Files.h"
#include "tests/app/core/SceneInTest.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane::Kelvara2;

TEST(SceneCommands, SpeedCountsWhileTheRangeFollowsTheView) {
    const TemporaryFolder folder;
    Engine::Files::WriteAtomically(folder / "speed.script", "wait 700\nspeed 0.5\n");
    Engine::Options options = SceneInTest::Options();
    options.script = folder / "speed.script";
    SceneInTest scene([] {}, options);
    scene.Frames(790);
    EXPECT_NEAR(KelvaraTimeManager::Instance().JDspeed(), 0.5, 0.05);
}
