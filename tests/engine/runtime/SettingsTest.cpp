#include "engine/runtime/Settings.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "tests/support/Environment.h"
#include "tests/support/TemporaryFolder.h"

namespace Engine {

TEST(Settings, AreLookedForInFourPlaces) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "content/settings.json",
                           R"({"A": "content", "B": "content", "C": "content", "D": "content",
                               "Pi": 3.5, "Yes": true, "List": ["x"]})");
    Files::WriteAtomically(folder / "config/settings.json",
                           R"({"A": "config", "B": "config", "C": "config"})");
    Application::SetFolders({.content = folder / "content", .config = folder / "config"});
    const Environment a("KELVARA2_SET_A", "environment"), b("KELVARA2_SET_B", "environment");
    Settings::Set("A", "option");

    EXPECT_EQ(Settings::Text("A"), "option");
    EXPECT_EQ(Settings::Text("B"), "environment");
    EXPECT_EQ(Settings::Text("C"), "config");
    EXPECT_EQ(Settings::Text("D"), "content");
    EXPECT_EQ(Settings::Text("E", "missing"), "missing");
    EXPECT_EQ(Settings::Number("Pi"), 3.5);
    EXPECT_TRUE(Settings::Flag("Yes"));
    EXPECT_EQ(Settings::Text("List"), R"(["x"])");

    Application::RunResetActions();
    EXPECT_EQ(Settings::Text("A"), "environment");
}

TEST(Settings, GoOnWithBadFilesAndValues) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "settings.json", "{\n\"A\": 1,\n oops }");
    Application::SetFolders({.content = folder.Path(), .config = folder / "empty"});
    Settings::Set("Word", "many");
    Log::Capture capture;
    EXPECT_EQ(Settings::Text("A", "missing"), "missing");
    EXPECT_TRUE(capture.Contains(LogLevel::Error, "settings.json"));
    EXPECT_TRUE(capture.Contains(LogLevel::Error, "line 3"));
    EXPECT_EQ(Settings::Number("Word", 5), 5);
    EXPECT_TRUE(Settings::Flag("Word", true));
    EXPECT_EQ(capture.Texts(LogLevel::Error).size(), 3u);
    Application::RunResetActions();
}

}  // namespace Engine
