/*
 * Runs the program's start from the loading scene to the main one, with real scenes in a runtime
 * of its own for each test. The tests load a scene, step until a certain node appears or
 * disappears, and check what the user sees then: frame rate, splash, shortcuts or the message of a
 * failed start. Others check the lists of classes used at the start, and that repeated starts in
 * one process log the same and leave no objects alive. Time is simulated with a fixed frame
 * length, so a number of steps is also a span of time.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "app/core/startup/ServiceInitializer.h"
#include "app/core/startup/ShortcutInitializer.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Scenes.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/drawing/SpriteText.h"

using namespace Corvane::Initializer;

namespace {

// A frame is 0.02 seconds, so 100 steps are two seconds of the program's time.
Engine::Options Fixed() {
    Engine::Options options;
    options.frameTime = 0.02;
    options.offline = true;
    return options;
}

/// False when it doesn't come true within so many frames.
bool StepUntil(Engine::Runtime& runtime, int frames, const std::function<bool()>& isTrue) {
    // Tests before each step, so a condition that already holds costs no frame. The return tests
    // once more, after the last step.
    for (; frames > 0 && !isTrue(); --frames)
        runtime.Step();
    return isTrue();
}

}  // namespace

TEST(LoadingScene, GivesWayToTheMainScene) {
    Engine::Runtime runtime(Fixed());
    ASSERT_TRUE(Engine::Scenes::Load("Loading"));
    EXPECT_EQ(Engine::Time::TargetFrameRate(), 10);
    auto* shortcuts = ServiceInitializer::Instance<ShortcutInitializer>();
    ASSERT_TRUE(shortcuts);
    // One that comes too early only opens the program …
    shortcuts->OnShortcutActivated("com.corvane.kelvara2.early");
    // Nothing is kept of it, so it can't go off later when the main screen is there.
    EXPECT_EQ(shortcuts->ActiveShortcut(), "");

    ASSERT_TRUE(StepUntil(runtime, 100, [] { return Engine::Node::FindGlobal("SkyViewer"); }));
    EXPECT_EQ(Engine::Time::TargetFrameRate(), 60);
    // … and a later one waits for the main screen.
    shortcuts->OnShortcutActivated("com.corvane.kelvara2.late");
    EXPECT_EQ(shortcuts->ActiveShortcut(), "com.corvane.kelvara2.late");

    // The main scene is already there while the splash still covers it; it gets 300 frames, or six
    // seconds, to go.
    EXPECT_TRUE(Engine::Node::FindGlobal("LoadingControl"));
    EXPECT_TRUE(
        StepUntil(runtime, 300, [] { return !Engine::Node::FindGlobal("LoadingControl", true); }));
    EXPECT_FALSE(Engine::Node::FindGlobal("RunApplication", true));
    // The service outlives the change of scene, so a waiting shortcut isn't lost with the loading
    // scene.
    EXPECT_EQ(ServiceInitializer::Instance<ShortcutInitializer>(), shortcuts);
}

TEST(LoadingScene, LeavesTheSkyFreeAfterASecondOnSlowComputers) {
    Engine::Options slow = Fixed();
    slow.frameTime = 0.1;
    Engine::Runtime runtime(slow);
    ASSERT_TRUE(Engine::Scenes::Load("Loading"));
    const auto alpha = [](const char* node) {
        return Engine::Node::FindGlobal(node)->Get<Corvane::Interface::Control>()->alpha;
    };
    // Counting starts with the first frame in which the fade shows, so the time spent loading
    // doesn't matter.
    ASSERT_TRUE(StepUntil(runtime, 100, [&] { return alpha("LoadingControl") < 1; }));
    for (int i = 0; i < 4; ++i)
        runtime.Step();
    // After 4 steps of 0.1 seconds the splash is still fading; after 6 more, one second in all, it
    // has to be gone. A fade that counted long frames as shorter ones would still be visible then.
    EXPECT_GT(alpha("LoadingControl/Splash"), 0.3f);
    for (int i = 0; i < 6; ++i)
        runtime.Step();
    EXPECT_EQ(alpha("LoadingControl/Splash"), 0);
    EXPECT_EQ(alpha("LoadingControl/Message"), 0);
}

TEST(LoadingScene, SaysInTheWindowThatTheCatalogueIsMissing) {
    const TemporaryFolder folder;
    Engine::Runtime runtime(Fixed());
    // Builds one level of a content folder out of links to the real one and leaves out a single
    // entry, so the real files stay as they are.
    const auto linkAllBut = [&](const std::string& below, const char* missing) {
        std::filesystem::create_directories(folder / "content" / below);
        for (const auto& entry :
             std::filesystem::directory_iterator(Engine::Application::DataPath() / below))
            if (entry.path().filename() != missing)
                std::filesystem::create_symlink(
                    entry.path(), folder / "content" / below / entry.path().filename());
    };
    // The data folder is left out here because the next call makes a real one. If it were a link,
    // that call would work inside the real data folder.
    linkAllBut("", "data");
    linkAllBut("data", "catalogs");
    // Comes after both calls, which read the real folder from DataPath(), and before the scene is
    // loaded, which has to find the new one.
    Engine::Application::SetFolders({.content = folder / "content", .data = folder / "data"});
    Corvane::Localization::Install();

    const Engine::Log::Capture log;
    ASSERT_TRUE(Engine::Scenes::Load("Loading"));
    ASSERT_TRUE(StepUntil(runtime, 100, [] { return Engine::Node::FindGlobal("StartFailure"); }));
    for (int i = 0; i < 5; ++i)
        runtime.Step();
    EXPECT_FALSE(Engine::Node::FindGlobal("LoadingControl", true));
    const auto text = [](const char* node) {
        return Engine::Node::FindGlobal(node)->Get<Corvane::Interface::SpriteText>()->Text();
    };
    // The text has a typographic apostrophe; a plain one here wouldn't match.
    EXPECT_THAT(text("StartFailure/Sentence"), testing::HasSubstr("can’t start"));
    EXPECT_THAT(text("StartFailure/Reason"), testing::HasSubstr("objects.sqlite"));
}

TEST(LoadingScene, StepsEndTheOtherSplash) {
    Engine::Runtime runtime(Fixed());
    ASSERT_TRUE(Engine::Scenes::Load("LoadingSteps"));
    ASSERT_TRUE(StepUntil(runtime, 100, [] { return Engine::Node::FindGlobal("SkyViewer"); }));
    EXPECT_TRUE(Engine::Node::FindGlobal("LoadingCamera"));
    EXPECT_TRUE(StepUntil(runtime, 100, [] { return !Engine::Node::FindGlobal("LoadingCamera"); }));
    EXPECT_FALSE(Engine::Node::FindGlobal("RunApplication", true));
}

TEST(StartupGroups, NameOnlyClassesThatExist) {
    Engine::Runtime runtime(Fixed());
    // The groups name their classes as text, so the compiler doesn't notice when a class is
    // renamed or removed. A new group has to be added to this list to be checked.
    for (const char* name : {"Settings", "Services", "Platform"}) {
        const auto group =
            Engine::Resources::Load<InitializerGroup>("Startup/" + std::string(name));
        ASSERT_TRUE(group) << name;
        for (const std::string& className : group->classes)
            EXPECT_TRUE(ServiceInitializer::IsClassValid(className)) << className;
    }
}

TEST(LoadingScene, StartsTenTimesInOneProcessWithTheSameLogAndLeavesNothingBehind) {
    const auto run = [] {
        // Declared outside the inner block, so it also catches what is logged while the runtime
        // shuts down.
        const Engine::Log::Capture log;
        {
            Engine::Runtime runtime(Fixed());
            Engine::Scenes::Load("Loading");
            for (int i = 0; i < 60; ++i)
                runtime.Step();
        }
        std::vector<std::string> lines = log.Texts(Engine::LogLevel::Info);
        std::ranges::sort(lines);  // Some come from other threads.
        return lines;
    };
    run();  // The first start makes the copy of the catalogue.
    const auto first = run();
    // Counted after the second run, so what the first starts make once and keep is already
    // included. With the 8 runs below that makes ten starts.
    const int alive = Engine::Object::AliveCount();
    for (int i = 0; i < 8; ++i)
        EXPECT_EQ(run(), first);
    EXPECT_EQ(Engine::Object::AliveCount(), alive);
}
