/*
 * Tests what the program knows of its own version, and where it finds its folders and servers.
 * Start plays one launch: it resets the global state, points the folders into a temporary one and
 * writes versions.json, so calling it twice in a test stands for two launches. What the first
 * launch stored in the preferences is still there for the second, which is how a new version is
 * told from a known one.
 */
#include "foundation/device/Versions.h"

#include <gtest/gtest.h>

#include "engine/runtime/Application.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/Settings.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "tests/support/RecordingBridge.h"
#include "tests/support/TemporaryFolder.h"

using Engine::Application::RunResetActions;

class VersionsTest : public testing::Test {
protected:
    // The body runs before folder_ is destroyed, so the state is reset while its files still
    // exist.
    ~VersionsTest() override { RunResetActions(); }

    /// A start of the program with this versions.json.
    void Start(const std::string& json) {
        // Forgets what the last launch had read; otherwise the new file would go unseen.
        RunResetActions();
        Engine::Application::SetFolders({.content = folder_ / "content",
                                         .data = folder_ / "data",
                                         .config = folder_ / "config"});
        Utils::WriteAllText(folder_ / "content/data/versions.json", json);
    }

    TemporaryFolder folder_;
};

TEST_F(VersionsTest, ReadWhatTheBuildWrote) {
    struct Case {
        const char* json;
        const char* version;
        const char* hash;
        bool isInited;
    };
    // A field of the wrong kind costs just that field: a hash of 5 or a version of 2.5 without
    // quotes falls back to its default, and the file still counts as read. An array or broken JSON
    // leaves IsInited false. A version of two numbers stays at two, 2.5 and not 2.5.0.
    const Case cases[] = {
        {R"({"version": "2.5.1", "bundleId": "com.example"})", "2.5.1", "Unknown", true},
        {R"({"version": "2.5", "gitHash": "abc"})", "2.5", "abc", true},
        {R"({"version": "letters", "gitHash": 5})", "0.0.0", "Unknown", true},
        {R"({"version": 2.5})", "0.0.0", "Unknown", true},
        {R"(["version"])", "0.0.0", "Unknown", false},
        {"{\"version\": ", "0.0.0", "Unknown", false},
    };
    for (const Case& c : cases) {
        Start(c.json);
        EXPECT_EQ(Versions::Version().ToString(), c.version) << c.json;
        EXPECT_EQ(Versions::GitHash(), c.hash) << c.json;
        EXPECT_EQ(Versions::IsInited(), c.isInited) << c.json;
    }
}

TEST_F(VersionsTest, KnowTheFirstStartOfEachVersion) {
    Start(R"({"version": "0.0.0"})");
    EXPECT_TRUE(Versions::IsNewVersionLaunch()) << "0.0 isn't 0.0.0";
    EXPECT_TRUE(Versions::IsNewVersionLaunch()) << "the second one to ask";
    // The first launch stored 0.0.0, so the same version is now known.
    Start(R"({"version": "0.0.0"})");
    EXPECT_FALSE(Versions::IsNewVersionLaunch());
    Start(R"({"version": "1.2"})");
    EXPECT_TRUE(Versions::IsNewVersionLaunch());
    // The question has been asked, yet the previous version is still that of the launch before.
    EXPECT_EQ(Versions::PreviousVersion(), VersionNumber(0, 0, 0));
    Start(R"({"version": "1.2"})");
    // Written before the question, which reads the stored text; one that can't be parsed counts as
    // another version.
    Engine::Preferences::SetString("Version", "broken");
    EXPECT_TRUE(Versions::IsNewVersionLaunch());
}

TEST(VersionNumber, TakesTwoToFourNumbers) {
    for (const char* text : {"0.0", "1.2.3", "1.2.3.4", "10.20"})
        EXPECT_EQ(VersionNumber::Parse(text).value().ToString(), text);
    // Empty parts, signs, spaces, letters, a single number or five of them are refused, and so is
    // 99999999999, which is too large for 32 bits.
    for (const char* text :
         {"", "1", "1.", ".1", "1.2.", "1.-2", "1.2.3.4.5", "1.x", "1 .2", "99999999999.1"})
        EXPECT_FALSE(VersionNumber::Parse(text)) << text;
    // How many numbers there are is part of the value, and 9 sorts before 10 because numbers are
    // compared, not text.
    EXPECT_NE(VersionNumber(1, 2), VersionNumber(1, 2, 0));
    EXPECT_LT(VersionNumber(1, 9), VersionNumber(1, 10));
}

TEST_F(VersionsTest, FoldersAndServers) {
    Start("{}");
    Engine::Settings::Set("CouchServerURL", "https://example.org//");
    // Both closing slashes go.
    EXPECT_EQ(Paths::CouchServerURL(), "https://example.org");
    EXPECT_EQ(Paths::ServerURL(), "");
    // A service without its own setting falls back to ServerURL, which is still empty here.
    EXPECT_EQ(Paths::ServiceURL("NewsURL"), "");
    Engine::Settings::Set("ServerURL", "https://example.org/all/");
    EXPECT_EQ(Paths::ServiceURL("NewsURL"), "https://example.org/all");
    Engine::Settings::Set("NewsURL", "https://news.example.org/");
    EXPECT_EQ(Paths::ServiceURL("NewsURL"), "https://news.example.org");

    // A path set by hand survives the initialisation, which fills in the data path from the
    // application's folders.
    Paths::SetTemporaryCachePath("/mine");
    Paths::InitEngineApplicationPaths();
    EXPECT_EQ(Paths::TemporaryCachePath(), "/mine");
    EXPECT_EQ(Paths::PersistentDataPath(), folder_ / "data");

    // canonical throws for a missing folder, so this line also needs the data folder to exist by
    // now.
    EXPECT_EQ(Utils::persistentDataPath(), std::filesystem::canonical(folder_ / "data"));
    EXPECT_NE(Utils::otherPersistentDataPath(), Utils::persistentDataPath());
    EXPECT_EQ(Utils::GetAssetBundlesPath("x"), folder_ / "content/data/x.bundle");

    Start("{}");
    Engine::RecordingBridge device;
    // Without an external folder the path is the data folder just as it was set.
    device.activity.externalFilesDir = std::nullopt;
    EXPECT_EQ(Utils::persistentDataPath(), folder_ / "data");
}
