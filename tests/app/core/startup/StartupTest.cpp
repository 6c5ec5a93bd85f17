/*
 * Steps the start's components against a recorded device, whose permissions and files the tests
 * change between the steps. What a component asks of the device is read with TakeCalls, and
 * whether the start may go on with IsReady. The shortcut test needs no steps, as it calls its
 * object directly.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/startup/ObbInitializer.h"
#include "app/core/startup/ServiceInitializer.h"
#include "app/core/startup/ShortcutInitializer.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/RecordingBridge.h"

using namespace Corvane::Initializer;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

const std::string Read = "android.permission.READ_EXTERNAL_STORAGE";
const std::string Write = "android.permission.WRITE_EXTERNAL_STORAGE";

struct StartupTest : testing::Test {
    Engine::Runtime runtime;
    Engine::RecordingBridge device;

    void Steps(int count) {
        while (count-- > 0)
            runtime.Step();
    }
};

}  // namespace

TEST_F(StartupTest, WaitsForPermissionsAndAsksForEachOnce) {
    auto* expansion = Engine::Node::Create("Expansion")->Add<ObbInitializer>();
    // More steps than calls expected below: a request repeated in each step would show.
    Steps(5);
    EXPECT_FALSE(expansion->IsReady());
    EXPECT_THAT(device.TakeCalls(),
                ElementsAre("StoragePermission.GetInstance()",
                            "StoragePermission.CheckPermissionsAndShowAlert()"));

    // With one of the two granted it goes on waiting, but now asks the system itself, again once
    // in five steps.
    device.permissions.granted = {Read};
    Steps(5);
    EXPECT_FALSE(expansion->IsReady());
    EXPECT_THAT(device.TakeCalls(), ElementsAre(HasSubstr("Permissions.Request")));

    device.permissions.granted = {Read, Write};
    Steps(2);
    EXPECT_TRUE(expansion->IsReady());
    // Being ready isn't final: it is lost one step after a permission goes and is back one step
    // after it returns, without a new request.
    device.permissions.granted = {Read};
    Steps(1);
    EXPECT_FALSE(expansion->IsReady());
    device.permissions.granted = {Read, Write};
    Steps(1);
    EXPECT_TRUE(expansion->IsReady());
    EXPECT_THAT(device.TakeCalls(), testing::IsEmpty());
}

TEST_F(StartupTest, FetchesAMissingArchive) {
    device.permissions.granted = {Read, Write};
    // Taken away before the component exists, so that it meets the missing file in its first step.
    device.expansionFiles.mainFile.reset();
    auto* expansion = Engine::Node::Create("Expansion")->Add<ObbInitializer>();
    Steps(5);
    EXPECT_FALSE(expansion->IsReady());
    EXPECT_THAT(device.TakeCalls(), ElementsAre(HasSubstr("StartDownload")));
    device.expansionFiles.mainFile = "/expansion/main.obb";
    Steps(1);
    EXPECT_TRUE(expansion->IsReady());
}

TEST_F(StartupTest, ShortcutsOfOtherProgramsAreLeftAlone) {
    ShortcutInitializer shortcuts;
    std::vector<std::string> received;
    const auto subscription =
        shortcuts.ShortcutReceived.Add([&](const std::string& type) { received.push_back(type); });
    // The foreign identifier never arrives. The program's own arrives twice, though three calls
    // could report it, the activation and the two checks; ResetShortcut stands before the last
    // one.
    shortcuts.OnShortcutActivated("com.other.calendar");
    shortcuts.OnShortcutActivated("com.corvane.kelvara2.calendar");
    shortcuts.CheckShortcut();
    shortcuts.ResetShortcut();
    shortcuts.CheckShortcut();
    EXPECT_THAT(received,
                ElementsAre("com.corvane.kelvara2.calendar", "com.corvane.kelvara2.calendar"));
}
