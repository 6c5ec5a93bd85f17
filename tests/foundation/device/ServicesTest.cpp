/*
 * Tests the services that talk to the device against a bridge that records calls and plays back
 * answers. A test sets the state of the bridge, calls the service and then reads what the bridge
 * was asked or what came back. Answers from another thread need a step of the runtime before they
 * arrive. TakeCalls empties the record, so a check sees just the calls since the one before.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/MainThread.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/AlternateIcons.h"
#include "foundation/device/AndroidPermissions.h"
#include "foundation/device/ApplicationExtensions.h"
#include "foundation/device/PlayerPrefsEx.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/RecordingBridge.h"

using namespace Corvane;
using testing::ElementsAre;
using testing::IsEmpty;

struct ServicesTest : testing::Test {
    // Declared first, so the runtime is built before the bridge and outlives it.
    Engine::Runtime runtime;
    Engine::RecordingBridge device;
};

TEST_F(ServicesTest, PermissionAnswersComeOnTheMainThread) {
    Dispatcher::Instance()->Ensure();
    device.permissions.granted = {"android.permission.READ_EXTERNAL_STORAGE"};
    // STORAGE needs more than the read permission, so granting that one alone isn't enough.
    EXPECT_FALSE(AndroidPermissions::HasPermissions(AndroidPermissions::STORAGE));
    EXPECT_TRUE(AndroidPermissions::HasPermissions(AndroidPermissions::READ_STORAGE));

    std::string answers;
    const auto subscription = AndroidPermissions::OnPermissionResult().Add(
        [&](AndroidPermissions::RequestCode code, AndroidPermissions::Result result) {
            EXPECT_TRUE(Engine::MainThread::IsCurrent());
            EXPECT_EQ(code, AndroidPermissions::RequestCode::STORAGE);
            answers += result == AndroidPermissions::Result::Denied ? "denied " : "other ";
        });
    AndroidPermissions::RequestPermissions(AndroidPermissions::STORAGE,
                                           AndroidPermissions::RequestCode::STORAGE);
    device.permissions.results.AnswerFromAnotherThread(Engine::Android::Permissions::Denied);
    // The other thread has answered, but the handler waits for Step, which runs it on the main
    // thread.
    EXPECT_EQ(answers, "");
    runtime.Step();
    EXPECT_EQ(answers, "denied ");
}

TEST_F(ServicesTest, QuitAsksUntilSomebodyObjects) {
    using namespace ApplicationExtensions;
    bool mayQuit = false;
    int asked = 0;
    // Checks are asked in the order they were added and the first objection ends the round, so
    // asked stays 0 while mayQuit is false.
    AddCanQuitCheck([&] { return mayQuit; });
    AddCanQuitCheck([&] { return ++asked > 0; });
    // Had this one stayed, it would object to the second Quit too.
    const int removed = AddCanQuitCheck([] { return false; });
    RemoveCanQuitCheck(removed);
    Quit();
    EXPECT_EQ(asked, 0);
    EXPECT_THAT(device.TakeCalls(), IsEmpty());
    mayQuit = true;
    Quit();
    EXPECT_EQ(asked, 1);
    EXPECT_THAT(device.TakeCalls(), ElementsAre("Activity.MoveTaskToBack(true)"));
    mayQuit = false;
    Quit();  // Nobody is asked any more.
    EXPECT_THAT(device.TakeCalls(), ElementsAre("Activity.MoveTaskToBack(true)"));
}

TEST_F(ServicesTest, PreferencesWithoutAContainerLieInTheOneStore) {
    using namespace PlayerPrefsEx;
    SetBool("flag", true);
    EXPECT_EQ(Engine::Preferences::GetInt("flag"), 1);
    // A flag is stored as the integer 1, and a 2 doesn't read as true.
    Engine::Preferences::SetInt("flag", 2);
    EXPECT_FALSE(GetBool("flag"));
    EXPECT_TRUE(GetBool("none", true));
    EXPECT_EQ(GetString("none"), "");
    EXPECT_EQ(FindString("none"), std::nullopt);
    SetFloat("float", 1.5f);
    EXPECT_EQ(GetFloat("float"), 1.5f);
    EXPECT_THAT(device.TakeCalls(), IsEmpty());

    SetBool("flag", true, "box");
    EXPECT_TRUE(GetBool("flag", false, "box"));
    // The one store still holds the 2 from above, untouched by the write to the box.
    EXPECT_FALSE(GetBool("flag"));
    DeleteKey("flag", "box");
    EXPECT_FALSE(HasKey("flag", "box"));
    // Writing and deleting in a container are each committed at once; the reads leave nothing in
    // the record.
    EXPECT_THAT(
        device.TakeCalls(),
        ElementsAre("PreferenceFiles.PutBool(box, flag, true)", "PreferenceFiles.Commit(box)",
                    "PreferenceFiles.Remove(box, flag)", "PreferenceFiles.Commit(box)"));
    DeleteAll();
    EXPECT_FALSE(Engine::Preferences::HasKey("float"));
}

TEST(AlternateIcons, StayAsTheyAreOnThisPlatform) {
    AlternateIcons icons({"red", "blue"}, "red");
    // The icon in use is not on offer, nor is one missing from the list.
    EXPECT_FALSE(icons.IsAvaliable("red"));
    EXPECT_FALSE(icons.IsAvaliable("green"));
    EXPECT_TRUE(icons.IsAvaliable("blue"));
    // A handler that answers false takes back what the list allows; SetIcon then refuses and the
    // current icon stays.
    const auto subscription =
        icons.AvaliableIconEvent.Add([](const std::string&) { return false; });
    EXPECT_FALSE(icons.IsAvaliable("blue"));
    EXPECT_FALSE(icons.SetIcon("blue"));
    EXPECT_EQ(icons.CurrentIcon(), "red");
}
