/*
 * Checks that a start with a script hides the tutorial for that run alone.
 */
#include "app/core/state/States.h"

#include <gtest/gtest.h>

#include "engine/runtime/Files.h"
#include "engine/runtime/Preferences.h"
#include "tests/app/core/SceneInTest.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane::Kelvara2;

TEST(States, AScriptedRunLeavesTheTutorialForTheNextStart) {
    const TemporaryFolder folder;
    Engine::Files::WriteAtomically(folder / "a.script", "wait 1\n");
    Engine::Options options = SceneInTest::Options();
    // The scripted run has to come first: had it stored its false, the plain run after it would
    // load that and fail.
    for (const bool isScripted : {true, false}) {
        options.script = isScripted ? folder / "a.script" : "";
        const Engine::Runtime run(options);
        States::Load();
        EXPECT_EQ(States::shouldShowTutorial, !isScripted);
    }
    Engine::Preferences::DeleteAll();  // Other tests want the defaults.
}
