/*
 * Tests the desktop's answers to the calls that the Android platform serves on a phone. The Bridge
 * reads its answers from Settings, the DeviceProfile, environment variables and files, so each
 * test prepares those and then asks. The fixture keeps all files in a temporary folder. Some
 * answers come from other threads or programs; the tests wait for them with a promise or by
 * polling for a file.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <future>
#include <thread>

#include "engine/bridge/Bridge.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "tests/support/Environment.h"
#include "tests/support/TemporaryFolder.h"

namespace Engine {

using testing::Contains;
using testing::Not;

class DesktopBridge : public testing::Test {
protected:
    DesktopBridge() {
        Application::SetFolders({.data = folder_ / "data", .config = folder_ / "config"});
    }
    ~DesktopBridge() override {
        // Tasks in the pool may still use the folders and the state that is reset next, so they
        // have to finish first. folder_ itself is destroyed after this body.
        ThreadPool::Join();
        Application::RunResetActions();
    }

    TemporaryFolder folder_;
    Bridge& bridge_ = Bridge::Current();
};

TEST_F(DesktopBridge, AnswersPermissionsOnAnotherThread) {
    const std::string camera = "android.permission.CAMERA";
    const std::string contacts = "android.permission.READ_CONTACTS";
    // A list separated by commas, with spaces allowed. What isn't listed counts as granted.
    Settings::Set("DeniedPermissions", contacts + ", android.permission.RECORD_AUDIO");
    EXPECT_TRUE(bridge_.Permissions().Has({camera}));
    // One denied permission is enough to make Has false for the whole set.
    EXPECT_FALSE(bridge_.Permissions().Has({camera, contacts}));

    const std::pair<std::string, int> cases[] = {{camera, Android::Permissions::Granted},
                                                 {contacts, Android::Permissions::Denied}};
    for (const auto& [name, expected] : cases) {
        // The callback refers to this local promise, so the loop must wait for the answer before
        // it leaves the round. The 7 is the caller's own code and comes back unchanged.
        std::promise<std::pair<int, std::thread::id>> answer;
        bridge_.Permissions().Request({name}, 7, [&](int code, int result) {
            EXPECT_EQ(code, 7);
            answer.set_value({result, std::this_thread::get_id()});
        });
        const auto [result, thread] = answer.get_future().get();
        EXPECT_EQ(result, expected) << name;
        EXPECT_NE(thread, std::this_thread::get_id()) << name;
    }
}

TEST_F(DesktopBridge, KeepsEachContainerInAFileOfItsOwn) {
    Android::PreferenceFiles& files = bridge_.PreferenceFiles();
    files.PutBool("first", "key", true);
    files.PutFloat("second", "key", 1.5f);
    EXPECT_TRUE(files.Commit("first"));
    EXPECT_TRUE(files.Commit("second"));

    // A second object has nothing in memory from the first, so it can only read what Commit wrote
    // to the files.
    Android::PreferenceFiles again;
    EXPECT_TRUE(again.GetBool("first", "key", false));
    EXPECT_EQ(again.GetFloat("second", "key", 0), 1.5f);
    EXPECT_FALSE(again.GetString("first", "none", std::nullopt));
    // The container's name becomes part of a file name; one that leads out of the folder is
    // refused.
    EXPECT_THROW(again.PutInt("../preferences", "key", 1), ArgumentError);
}

TEST_F(DesktopBridge, CopiesTheExpansionFileFromAConfiguredPlace) {
    Android::ExpansionFiles& files = bridge_.ExpansionFiles();
    const std::string folder = folder_ / "expansion";
    Settings::Set("ExpansionFolder", folder);
    // A configured folder is reported only once it exists.
    EXPECT_FALSE(files.Folder());
    std::filesystem::create_directory(folder);
    EXPECT_EQ(files.Folder(), folder);
    EXPECT_FALSE(files.MainFile(folder));

    Log::Capture capture;
    // Without a source the call doesn't throw; it logs the name of the setting that is missing.
    files.StartDownload();
    EXPECT_TRUE(capture.Contains(LogLevel::Error, "ExpansionSource"));
    Files::WriteAtomically(folder_ / "server/main", "content");
    Settings::Set("ExpansionSource", folder_ / "server/main");
    Settings::Set("ExpansionFile", "main.obb");
    files.StartDownload();
    // The copy may arrive after StartDownload has returned. Reading right after this loop relies
    // on MainFile giving a path only when the content is complete.
    while (!files.MainFile(folder))
        std::this_thread::yield();
    EXPECT_EQ(Files::Read(files.MainFile(folder).value()), "content");
}

TEST_F(DesktopBridge, FindsOurProgramsAmongTheInstalledOnes) {
    for (const char* name : {"com.corvane.stars", "org.example.other"})
        Files::WriteAtomically(folder_ / "share/applications" / (name + std::string(".desktop")),
                               "");
    // The programs are read from the applications folder below each entry; an entry that doesn't
    // exist, like the first, is passed over.
    const Environment shares("XDG_DATA_DIRS", ("/nowhere:" + (folder_ / "share").string()).c_str());
    const auto installed = bridge_.Packages().Installed();
    EXPECT_THAT(installed, Contains("com.corvane.stars"));
    // This program is in the list although no file was written for it.
    EXPECT_THAT(installed, Contains(Application::BundleId()));
    EXPECT_THAT(installed, Not(Contains("org.example.other")));
}

TEST_F(DesktopBridge, OpensOnlyWebAndMailAddressesAndWithoutAShell) {
    // Stands in for the desktop's program and writes down what it gets.
    Files::WriteAtomically(
        folder_ / "bin/xdg-open",
        "#!/bin/sh\nprintf '%s|' \"$#\" \"$@\" > \"$0.part\"; mv \"$0.part\" \"$0.out\"\n");
    // The script must be executable to be found as a program. It writes the number of arguments
    // and then each one, every item followed by a bar, and renames the finished file, so that the
    // loop below never reads half of it.
    std::filesystem::permissions(folder_ / "bin/xdg-open", std::filesystem::perms::owner_all);
    // The folder goes in front of the old path, which stays because the script itself needs mv.
    const Environment path("PATH",
                           ((folder_ / "bin").string() + ":" + std::getenv("PATH")).c_str());

    Log::Capture capture;
    for (const char* address : {"file:///etc/passwd", "--help", "", "javascript:alert(1)",
                                "https://example.org/ --evil", "http://a\nb", "kelvara2://x"})
        EXPECT_FALSE(bridge_.Addresses().Open(address)) << address;
    // Each of the seven refusals leaves a warning.
    EXPECT_EQ(capture.Texts(LogLevel::Warning).size(), 7u);

    // The scheme may be written in capitals and is passed on as given. The other characters would
    // mean something to a shell and have to arrive literally.
    const std::string address = "HTTPS://example.org/?q=$(id)&a='b';touch${IFS}x";
    // Of a mail address's fields only subject and body are passed on here. "%61ttach" is "attach"
    // with an encoded letter and is dropped too, so names are compared decoded, while
    // "Subject=x%26y" keeps its encoding. If no field remains, the question mark goes as well.
    const std::pair<std::string, std::string> cases[] = {
        {address, address},
        {"MailTo:a@b.c?attach=/etc/passwd", "MailTo:a@b.c"},
        {"mailto:a@b.c?Subject=x%26y&%61ttach=/etc/passwd&bcc=d@e.f&body=z=&attachment=g",
         "mailto:a@b.c?Subject=x%26y&body=z="},
    };
    for (const auto& [given, opened] : cases) {
        EXPECT_TRUE(bridge_.Addresses().Open(given));
        while (!std::filesystem::exists(folder_ / "bin/xdg-open.out"))
            std::this_thread::yield();
        // The leading 1 shows that the address came as a single argument.
        EXPECT_EQ(Files::Read(folder_ / "bin/xdg-open.out"), "1|" + opened + "|");
        // Otherwise the next round would find this output at once and not wait for its own.
        std::filesystem::remove(folder_ / "bin/xdg-open.out");
    }

    const Environment nowhere("PATH", "/nowhere");
    // Open reports failure when there is no program to start.
    EXPECT_FALSE(bridge_.Addresses().Open("https://example.org"));
}

TEST_F(DesktopBridge, TellsWhatTheProfileSays) {
    DeviceProfile& profile = DeviceProfile::Current();
    profile.UseScreenOf("phone");
    profile.SetLocale("en_US");
    profile.timeZone = "Asia/Kolkata";
    EXPECT_EQ(bridge_.Activity().WidthPixels(), 1080);
    EXPECT_EQ(bridge_.Activity().Density(), 2.5f);
    EXPECT_FALSE(bridge_.SystemInfo().Is24HourFormat());
    // The language en_US brings the 12-hour clock; this setting overrides it.
    profile.clock24 = true;
    EXPECT_TRUE(bridge_.SystemInfo().Is24HourFormat());
    EXPECT_EQ(bridge_.SystemInfo().DefaultZone(), "Asia/Kolkata");
    // Milliseconds: 5.5 hours * 3,600,000 = 19,800,000. An unknown zone counts as 0 and doesn't
    // throw.
    EXPECT_EQ(bridge_.SystemInfo().ZoneRawOffset("Asia/Kolkata"), 19'800'000);
    EXPECT_EQ(bridge_.SystemInfo().ZoneOffset("Mars/Olympus", 0), 0);
    EXPECT_NE(bridge_.Activity().ExternalFilesDir(), bridge_.Activity().FilesDir());
}

TEST_F(DesktopBridge, GivesTheLinkThatOpenedTheProgramAndEndsItInsteadOfHidingIt) {
    Options options;
    options.launch.link = "kelvara2://moon";
    // The link reaches the bridge through the start of the Runtime. It stays readable until it is
    // cleared, so the reader has to clear it to avoid handling it twice.
    Runtime runtime(options);
    EXPECT_EQ(bridge_.Activity().IntentData(), "kelvara2://moon");
    bridge_.Activity().ClearIntentData();
    EXPECT_EQ(bridge_.Activity().IntentData(), "");
    // There is no background to go to, so this ends the main loop's Running state.
    bridge_.Activity().MoveTaskToBack(true);
    EXPECT_FALSE(runtime.Running());
}

TEST_F(DesktopBridge, PretendsNothing) {
    EXPECT_FALSE(bridge_.Activity().OpenAppSettings());
    EXPECT_FALSE(bridge_.Sharing().OpenSharePanel("text", "", "text/plain"));
    EXPECT_FALSE(bridge_.LocalNotifications().AreEnabled());
    EXPECT_FALSE(bridge_.SpeechRecognition().Available());
    // The answer comes through a callback that must run in any case: get would otherwise wait
    // forever.
    std::promise<std::string> status;
    bridge_.CloudBackend().CheckDependencies(
        [&](const std::string& text) { status.set_value(text); });
    EXPECT_NE(status.get_future().get(), "available");
}

}  // namespace Engine
