/*
 * Follows links from their text to what the main screen shows. The first test parses links without
 * a scene; the others hand them to the URL manager or to the launch options, run some frames, and
 * look at the selected object, the date, the open panels or the log. The last one goes through the
 * packaged news and checks that each of its links has a target.
 */
#include "app/screens/main_screen/LaunchLinks.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "app/calendar/CalendarProvider.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/LockObjectManager.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/screens/main_screen/LinkParameters.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "services/engagement/OpenURLManager.h"
#include "services/online/news/NewsFeedFormatter.h"
#include "services/online/news/NewsFeedProvider.h"
#include "tests/app/screens/main_screen/FakeRateCenter.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"

using namespace Corvane::Kelvara2;
using Corvane::OpenURLManager;

TEST(LinkParameters, AreReadAsTheyStand) {
    struct Case {
        const char* link;
        const char* command;  // null: not ours
        int64_t typeID, objectID;
        double jd;
    };
    // A select takes both ids, a date alone, or all three. A missing objectID or an unknown part
    // such as when=now leaves everything at 0. A foreign scheme, a digit in the command or a
    // missing "//" makes it no command at all.
    const Case cases[] = {
        {"kelvara2://select/typeID=2&objectID=6", "select", 2, 6, 0},
        {"kelvara2free://select/typeID=10&objectID=200600101&jd=2457217.98", "select", 10,
         200600101, 2457217.98},
        {"kelvara2edu://select/jd=2460409", "select", 0, 0, 2460409},
        {"kelvara2://select/typeID=2&objectID=6&when=now", "select", 0, 0, 0},
        {"kelvara2://select/typeID=2", "select", 0, 0, 0},
        {"kelvara2://Select", "Select", 0, 0, 0},
        {"kelvara2://select2/typeID=2&objectID=6", nullptr, 0, 0, 0},
        {"tessarin2://select/typeID=2&objectID=6", nullptr, 0, 0, 0},
        {"kelvara2:select", nullptr, 0, 0, 0},
    };
    for (const Case& c : cases) {
        const auto command = Links::Parse(c.link);
        ASSERT_EQ(command.has_value(), c.command != nullptr) << c.link;
        if (!command)
            continue;
        const Links::Object object = Links::ParseSelect(command->parameters);
        EXPECT_EQ(command->name, c.command);
        EXPECT_EQ(object.typeID, c.typeID) << c.link;
        EXPECT_EQ(object.objectID, c.objectID) << c.link;
        EXPECT_EQ(object.jd, c.jd) << c.link;
    }
    // Twenty digits don't fit into int64_t, which ends near 9.2e18; this has to throw and not wrap
    // to some other object.
    EXPECT_THROW(Links::ParseSelect("typeID=2&objectID=99999999999999999999"),
                 Engine::ArgumentError);
}

TEST(LaunchLinks, LeadToObjectsDatesAndExhibits) {
    MainScreenInTest scene;
    struct Case {
        const char *link, *selected;
        double jd;  // 0: now
    };
    const double now = KelvaraTimeManager::Instance().JD();
    // The order matters, since all cases run in one scene and a link that fails leaves the
    // selection of the one before. So Saturn stays after the lock on an unknown object, and
    // Jupiter stays once it is locked.
    const Case cases[] = {
        {"kelvara2://select/typeID=2&objectID=3&jd=2460409.2618", "Earth", 2460409.2618},
        {"kelvara2://select/jd=2451545.5", "Earth", 2451545.5},
        {"kelvara2://select/typeID=2&objectID=77777", "Earth", 0},
        {"kelvara2://select/", "Earth", 0},
        {"kelvara2://select/typeID=2&objectID=6", "Saturn", 0},
        {"kelvara2://lock/typeID=7&objectID=2099942", "Saturn", 0},
        {"kelvara2://lock/typeID=2&objectID=5", "Jupiter", 0},
        {"kelvara2://select/typeID=2&objectID=4", "Jupiter", 0},  // not in this exhibit
        {"kelvara2://lock/typeID=2&objectID=77777", "Jupiter", 0},
    };
    for (const Case& c : cases) {
        OpenURLManager::OnOpenedByURL(c.link);
        scene.Frames(60);
        EXPECT_EQ(SkyCore::selection->SelectedObject()->name, c.selected) << c.link;
        // The tolerance is in days, about 2.4 hours. A case without a date also checks that time
        // returns to the present: the third one follows a link to 2451545.5.
        EXPECT_NEAR(KelvaraTimeManager::Instance().JD(), c.jd ? c.jd : now, 0.1) << c.link;
    }
    // The last case, a lock on an unknown object, must not have undone the lock on Jupiter.
    EXPECT_EQ(LockObjectManager::LockObject()->name, "Jupiter");
    EXPECT_TRUE(LaunchLinks::Current()->externalLaunch);

    const auto& title = Corvane::Service::NewsFeed::NewsFeedFormatter::GetObjectNameByURL();
    EXPECT_EQ(title("self://select/typeID=2&objectID=6"), "Saturn");
    // A link to no object gives an empty name; the test of the packaged news builds on this.
    EXPECT_EQ(title("self://news/"), "");
}

/// Who opens a link wants to see what it leads to.
TEST(LaunchLinks, HaveTheScreenForThemselves) {
    // Declared before the scenes because the rate center keeps a reference to it.
    std::vector<Fake::RateCenter::Action> answers;
    Fake::RateCenter::Install("launch", answers);
    {
        // The inner block ends this scene before the next one starts. Here the rating is already
        // open when the link arrives, and the link has to close it.
        MainScreenInTest scene;
        EXPECT_TRUE(scene.screen->alertManager->IsAnyOpened()) << "it asks for a rating";
        OpenURLManager::OnOpenedByURL("kelvara2://news/");
        scene.Frames(40);
        EXPECT_FALSE(scene.screen->alertManager->IsAnyOpened());
        EXPECT_EQ(scene.OpenPanels(), std::vector<std::string>{"NewsFeedView"});
    }
    // An answer left from the first scene would keep the center silent, and the check below that
    // nobody was asked would prove nothing.
    answers.clear();
    Fake::RateCenter::Install("launch", answers);
    Engine::Options options = SceneInTest::Options();
    // This time the link is there before the scene is built, so the alert must not open in the
    // first place.
    options.launch.link = "kelvara2://news/";
    MainScreenInTest scene(options);
    EXPECT_FALSE(scene.screen->alertManager->IsAnyOpened());
    EXPECT_TRUE(answers.empty()) << "nobody was asked";
    States::shouldShowTutorial = true;
    scene.CloseAll();
    EXPECT_TRUE(scene.OpenPanels().empty()) << "the tutorial waits for another start";
}

TEST(LaunchLinks, ThatMeanNothingAreAnErrorLine) {
    MainScreenInTest scene;
    const Engine::Log::Capture log;
    for (const char* link : {"kelvara2://dance/", "kelvara2://select/typeID=2&objectID=1e99"}) {
        OpenURLManager::OnOpenedByURL(link);
        scene.Frames(5);
    }
    // Two links but one line: "dance" is reported, while the objectID 1e99 adds no error of its
    // own.
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error),
              std::vector<std::string>{"OpenedByURL: unknown command"});
}

TEST(LaunchLinks, OfPackagedNewsLeadSomewhere) {
    MainScreenInTest scene;
    const auto& title = Corvane::Service::NewsFeed::NewsFeedFormatter::GetObjectNameByURL();
    const CalendarEvents events = CalendarProvider::Instance().GetEvents();
    // An action that names no object has to end in the id of a calendar event, taken from behind
    // the last slash of its link.
    const auto isEvent = [&](const std::string& id) {
        return std::ranges::any_of(*events, [&](const auto& e) { return e->EventID() == id; });
    };
    const auto& items = Corvane::Service::NewsFeed::NewsFeedProvider::Instance()->Items();
    // Without a lower limit an empty feed would pass, as the loop would have nothing to check.
    EXPECT_GE(items.size(), 10u);
    for (const auto& item : items) {
        for (const char* size : {"_1280x720.webp", "_320x180.webp"})
            EXPECT_TRUE(std::filesystem::exists("content/data/Online/Gallery/" + item->ID + size))
                << item->ID;
        EXPECT_FALSE(item->Actions.empty()) << item->ID;
        for (const auto& action : item->Actions)
            EXPECT_TRUE(title(action.Url) != "" ||
                        isEvent(action.Url.substr(action.Url.rfind('/') + 1)))
                << action.Url;
    }
}
