/*
 * Checks what reaches the program from outside as JSON or as a launch option: accepted pushes,
 * shortcuts, and what the Android activity is opened with. Each test hands these over as the
 * platform would, runs frames, and compares the selected object or the open panels; the log shows
 * how often a shortcut was handled and what couldn't be parsed.
 */
#include "app/screens/main_screen/LaunchMessages.h"

#include <gtest/gtest.h>

#include "app/core/selection/SelectionScript.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "services/engagement/ExternalActivity.h"
#include "services/engagement/NotificationScript.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;

TEST(LaunchMessages, LeadToObjectsAndDates) {
    MainScreenInTest scene;
    struct Case {
        const char *message, *selected;
    };
    // The cases build on each other. An objectID may be a number or a string of digits; "six" or
    // none at all must leave Saturn from the first case selected.
    const Case cases[] = {
        {R"({"typeID": 2, "objectID": "6", "jd": 2460409})", "Saturn"},
        {R"({"typeID": 2, "objectID": "six"})", "Saturn"},
        {R"({"typeID": 2})", "Saturn"},
        {R"({"typeID": 2, "objectID": 4, "pushID": "spring"})", "Mars"},
    };
    for (const Case& c : cases) {
        NotificationScript::OnRemotePushAccepted(Json::parse(c.message));
        scene.Frames(60);
        EXPECT_EQ(SkyCore::selection->SelectedObject()->name, c.selected) << c.message;
    }
}

TEST(LaunchMessages, ShortcutsOfThisProgramOpenTheSunTheEarthAndTheSearch) {
    MainScreenInTest scene;
    const Engine::Log::Capture log;
    const std::string own = Engine::Application::BundleId();
    ExternalActivity::OnShortcutHandler(Json{{"type", own + ".Search"}}.dump());
    scene.Frames(40);
    EXPECT_EQ(scene.OpenPanels(), std::vector<std::string>{"SearchView"});
    // The type has to begin with this program's own id. The second case carries a foreign one, so
    // the Sun stays selected.
    const std::pair<std::string, const char*> cases[] = {
        {own + ".Sun", "Sun"}, {"com.example.Earth", "Sun"}, {own + ".Earth", "Earth"}};
    for (const auto& [type, selected] : cases) {
        ExternalActivity::OnShortcutHandler(Json{{"type", type}}.dump());
        scene.Frames(60);
        EXPECT_EQ(SkyCore::selection->SelectedObject()->name, selected) << type;
        // For the first case this also means that the search opened above has been closed.
        EXPECT_TRUE(scene.OpenPanels().empty()) << "they would hide it";
    }
    // The first isn't an object, the second lacks a type; each has an error line of its own.
    ExternalActivity::OnShortcutHandler("[]");
    ExternalActivity::OnShortcutHandler("{}");
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "can't parse userInfo"));
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "can't parse type"));
}

TEST(LaunchMessages, WhatOpenedTheProgramComesOnce) {
    const std::string own = Engine::Application::BundleId();
    const Engine::Log::Capture log;
    // Counts the log lines of the shortcut handler, which shows a second handling even when the
    // screen looks the same.
    const auto calls = [&] {
        return std::ranges::count_if(log.Lines(), [](const auto& line) {
            return line.text.starts_with("InterfaceScript.OnShortcutCall");
        });
    };
    Engine::Options options = SceneInTest::Options();
    options.launch.shortcut = own + ".Search";
    MainScreenInTest scene(options);
    EXPECT_EQ(scene.OpenPanels(), std::vector<std::string>{"SearchView"});
    EXPECT_EQ(calls(), 1);

    Engine::Android::Activity& activity = Engine::Bridge::Current().Activity();
    activity.Open({"", own + ".Earth", ""});
    // Opened again with nothing, the activity must not repeat the shortcut before it: the count
    // below is 2, one from the launch and one for the Earth.
    activity.Open({});
    scene.Frames(60);
    EXPECT_EQ(SkyCore::selection->SelectedObject()->name, "Earth");
    EXPECT_EQ(calls(), 2);
    // A message goes into the third field, a shortcut into the second. The event's id in it opens
    // the calendar.
    activity.Open({"", "", R"({"KLV2_CalendarEventID": "event_2_SolarEclipse_2027-08-02"})"});
    scene.Frames(60);
    EXPECT_EQ(scene.OpenPanels(), std::vector<std::string>{"CalendarGeneralView"});
}
