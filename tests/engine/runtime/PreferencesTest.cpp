#include "engine/runtime/Preferences.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

namespace Engine {

class PreferencesTest : public testing::Test {
protected:
    PreferencesTest() { Restart(); }
    ~PreferencesTest() override { Application::RunResetActions(); }

    void Restart() {
        Application::RunResetActions();
        Application::SetFolders({.config = folder_.Path()});
    }
    std::filesystem::path File() const { return folder_ / "preferences.json"; }

    TemporaryFolder folder_;
};

TEST_F(PreferencesTest, KeepOneEntryOfOneTypeAKey) {
    Preferences::SetInt("a", 1);
    Preferences::SetFloat("b", 2);
    Preferences::SetString("c", "Märchen \xFF");
    Restart();
    EXPECT_EQ(Preferences::GetInt("a", 9), 1);
    EXPECT_EQ(Preferences::GetFloat("a", 9), 9);
    EXPECT_EQ(Preferences::GetFloat("b"), 2);
    EXPECT_EQ(Preferences::GetInt("b", 9), 9);
    EXPECT_EQ(Preferences::GetString("c"), "Märchen \xEF\xBF\xBD");
    EXPECT_EQ(Preferences::GetString("a", "none"), "none");
    EXPECT_FALSE(Preferences::FindString("d"));

    Preferences::SetString("a", "");
    EXPECT_EQ(Preferences::GetInt("a", 9), 9);
    EXPECT_EQ(Preferences::FindString("a"), "");
    Preferences::DeleteKey("a");
    EXPECT_FALSE(Preferences::HasKey("a"));
    Preferences::DeleteAll();
    Restart();
    EXPECT_FALSE(Preferences::HasKey("b"));
}

TEST_F(PreferencesTest, StartEmptyFromADamagedFileAndKeepIt) {
    const std::string nested(100'000, '[');
    for (const char* content : {"{\"a\": 1", "[1]", "", "\xFF\xFE", nested.c_str()}) {
        Files::WriteAtomically(File(), content);
        Restart();
        Log::Capture capture;
        EXPECT_FALSE(Preferences::HasKey("a")) << content;
        EXPECT_TRUE(capture.Contains(LogLevel::Error, "preferences.json: damaged")) << content;
        EXPECT_EQ(Files::Read(folder_ / "preferences.json.damaged"), content);
        Preferences::SetInt("a", 2);
        Preferences::Save();
        EXPECT_NE(Files::Read(File()).find("\"a\": 2"), std::string::npos);
    }
}

TEST_F(PreferencesTest, SurviveAStopBetweenWritingAndRenaming) {
    Preferences::SetInt("a", 1);
    Preferences::Save();
    // What is left when the program is stopped there.
    Files::WriteAtomically(File().string() + ".1-1.tmp", "{\"a\": 2");
    Restart();
    EXPECT_EQ(Preferences::GetInt("a"), 1);
}

TEST_F(PreferencesTest, AreWrittenAtAPauseAndAtTheEnd) {
    {
        Runtime runtime;
        Preferences::SetInt("a", 1);
        runtime.SetPaused(true);
        EXPECT_NE(Files::Read(File()).find("\"a\": 1"), std::string::npos);
        Preferences::SetInt("a", 2);
    }
    EXPECT_NE(Files::Read(File()).find("\"a\": 2"), std::string::npos);
}

TEST_F(PreferencesTest, AreOnTheDiskSecondsAfterAChange) {
    Runtime runtime;
    Preferences::SetInt("a", 1);
    const auto isWritten = [this] {
        return Files::TryRead(File()).value_or("").find("\"a\": 1") != std::string::npos;
    };
    EXPECT_TRUE(StepUntil(isWritten));
}

TEST_F(PreferencesTest, LeaveAFileAloneThatCantBeRead) {
    // Root may read everything, but no link to itself.
    std::filesystem::create_symlink("preferences.json", File());
    Restart();
    Log::Capture capture;
    Preferences::SetInt("a", 1);
    Preferences::Save();
    EXPECT_TRUE(capture.Contains(LogLevel::Error, "can't be read"));
    EXPECT_TRUE(std::filesystem::is_symlink(File()));

    std::filesystem::remove(File());
    Files::WriteAtomically(File(), R"({"a": 5, "b": 6})");
    Restart();
    EXPECT_EQ(Preferences::GetInt("a"), 1);
    EXPECT_EQ(Preferences::GetInt("b"), 6);
}

TEST_F(PreferencesTest, ReportAFolderThatCantBeWritten) {
    std::filesystem::remove_all(folder_.Path());
    Files::WriteAtomically(folder_.Path(), "a file where the folder should be");
    Log::Capture capture;
    Preferences::SetInt("a", 1);
    Preferences::Save();
    EXPECT_TRUE(capture.Contains(LogLevel::Error, "can't be written"));
    EXPECT_EQ(Preferences::GetInt("a"), 1);
    Preferences::DeleteAll();
    std::filesystem::remove(folder_.Path());
}

}  // namespace Engine
