/*
 * Opens the program's own menu with real taps and checks its pages, the settings behind its rows
 * and the way out of it to other panels. MenuInTest taps the menu button when it is made and then
 * works on the present page: it finds a row, scrolls to it and taps it. What leaves the program is
 * read from a RecordingBridge, and what is stored is read from the files on disk. Settings outlive
 * a scene, so the tests that store them delete them at the end.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "app/core/state/States.h"
#include "app/screens/main_screen/MenuController.h"
#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/Settings.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "tests/support/RecordingBridge.h"
#include "ui/menu/NewMenuList.h"
#include "ui/menu/NewMenuView.h"
#include "ui/toolkit/alerts/AlertServices.h"

namespace Corvane::Kelvara2 {
namespace {

using Interface::Menu::NewMenuList;
using Interface::Menu::NewMenuView;

/// The program's own menu, by real taps.
struct MenuInTest : MainScreenInTest {
    MenuInTest() { Tap("TopBar/Row/MenuButton"); }

    // Takes the panel for granted, so the menu must have been opened before. The constructor sees
    // to that.
    NewMenuView& Menu() { return *screen->panelManager->GetPanel<NewMenuView>(false); }
    std::string Page() { return Menu().CurrentTab() ? Menu().CurrentTab()->Name() : "none"; }
    NewMenuList& List() {
        return *Menu().CurrentTab()->GetNode()->GetInChildren<NewMenuList>(true);
    }
    /// "Sound" or "Sound/Right", on the present page, which scrolls there first.
    void TapRow(const std::string& row) {
        // The part before the slash names the row to scroll to, and the whole text goes into the
        // path. "Sound/Right" scrolls to "Sound" and taps its child "Right"; without a slash both
        // are the same. For a row that doesn't exist nothing scrolls, and At throws.
        const auto& sections = List().Sections();
        for (size_t s = 0; s < sections.size(); ++s)
            for (size_t i = 0; i < sections[s].Items.size(); ++i)
                if (sections[s].Items[i]->Name() == row.substr(0, row.find('/')))
                    List().ScrollToItem(int(s), int(i), false);
        Frames(2);
        Tap("Panels/MenuView/SafeZone/" + Page() + "/Content/" + row);
    }
    std::vector<std::string> VisibleRows() {
        std::vector<std::string> names;
        for (const auto& section : List().Sections())
            for (const auto& row : section.Items)
                if (row->Space() != 0)
                    names.push_back(row->Name());
        return names;
    }
};

// Reads the files and not Engine::Preferences, so that a value which is still waiting in memory to
// be written doesn't pass as stored.
Json StoredPreferences() {
    Json all;
    for (const auto& file : std::filesystem::directory_iterator(Engine::Application::ConfigPath()))
        if (file.path().extension() == ".json")
            all.update(Json::parse(std::ifstream(file.path())));
    return all;
}

TEST(MenuScreen, EachSettingCountsAtOnceAndIsStoredAtOnce) {
    struct Setting {
        const char* tapped;  // in the row
        // A reference, so that state reads the present value after each tap. The vector "chosen"
        // has to copy the values, because States::Load writes to the same variables later.
        bool& state;
        const char* key;
    };
    const Setting settings[] = {
        {"Orbits/Right", States::isOrbits, "Orbits"},
        {"ArtificialObjects/Right", States::isArtificialObjects, "ArtificialObjects"},
        {"Captions/Right", States::isCaptions, "Captions"},
        {"StarsSelectable/Right", States::isStarsSelectable, "StarsSelectable"},
        {"VisualEffects/Right", States::isVisualEffects, "VisualEffects"},
        {"Sound/Right", States::isSounds, "Sounds"},
        {"Music/Right", States::isMusic, "Music"},
        {"PlanetSound/Right", States::isPlanetSounds, "PlanetSounds"},
        {"Imperial/Tabs/Boxes/Imperial", States::isImperial, "Imperial"},
        {"Fahrenheit/Tabs/Boxes/Fahrenheit", States::isFahrenheit, "Fahrenheit"}};
    std::vector<bool> chosen;
    {
        MenuInTest scene;
        scene.TapRow("SETTINGS");
        for (const Setting& setting : settings) {
            const bool before = setting.state;
            scene.TapRow(setting.tapped);
            EXPECT_NE(setting.state, before) << setting.key;
            EXPECT_EQ(StoredPreferences()[setting.key], int(setting.state)) << setting.key;
            chosen.push_back(setting.state);
        }
    }
    const Engine::Runtime restarted(SceneInTest::Options());
    States::Load();
    for (size_t i = 0; i < std::size(settings); ++i)
        EXPECT_EQ(settings[i].state, chosen[i]) << settings[i].key << " after a restart";
    Engine::Preferences::DeleteAll();  // Other tests want the defaults.
}

TEST(MenuScreen, LightEffectsComeBackAfterAStartOnASlowDevice) {
    Engine::Options options = SceneInTest::Options();
    // The start at quality 2 turns the effects off but must not store that, or the third start, at
    // 8 again, would find them off.
    for (const int quality : {8, 2, 8}) {
        options.quality = quality;
        const Engine::Runtime restarted(options);
        States::Load();
        EXPECT_EQ(States::isVisualEffects, quality == 8);
    }
    Engine::Preferences::DeleteAll();
}

TEST(MenuScreen, LightEffectsReadOffWhileTheComputerIsTooSlowForThem) {
    MenuInTest scene;
    auto& menu = *scene.Menu().GetNode()->Get<MenuController>();
    EXPECT_TRUE(menu.GetBoolean("VisualEffects"));
    // The quality changes while the menu is open, so GetBoolean has to look at it whenever it is
    // asked.
    Engine::DeviceProfile::Current().quality = 2;
    EXPECT_FALSE(menu.GetBoolean("VisualEffects"));
    EXPECT_TRUE(States::isVisualEffects) << "the choice stays";
}

TEST(MenuScreen, EachRowLeadsSomewhere) {
    Engine::RecordingBridge bridge;
    MenuInTest scene;
    int pages = 0;
    // Walks the menu depth first: a row that leaves the page as it was must have sent out a web
    // address, and one that opens a page is followed, walked and left again by the back button. It
    // is a std::function because it calls itself.
    const std::function<void()> tapAll = [&] {
        const std::string page = scene.Page();
        ++pages;
        for (const std::string& row : scene.VisibleRows()) {
            // News, tutorial and sharing lead out of the menu and would break off the walk, so
            // they are tried after it. The pages named here are counted, but their rows aren't
            // tapped.
            if (row == "Copyright" || row == "MENU_TUTORIAL" || row == "MENU_NEWS" ||
                row == "MENU_SHARE" || page == "SETTINGS" || page.starts_with("HOWTO") ||
                page == "menuGlossary" || page == "HELP_FAQ" || page == "HELP_LICENCES")
                continue;
            // Empties the record, so that a call from an earlier row can't count for this one.
            bridge.TakeCalls();
            scene.TapRow(row);
            if (scene.Page() == page) {
                EXPECT_THAT(bridge.TakeCalls(), testing::Contains(testing::HasSubstr("https://")))
                    << page << ": " << row;
                continue;
            }
            EXPECT_FALSE(scene.VisibleRows().empty()) << row;
            tapAll();
            scene.Menu().OnBackButtonPressed();
            scene.Frames(20);
            // The walk goes on from this page, so a failure here has to end the loop. ASSERT_EQ
            // leaves the present call of tapAll and not the whole test.
            ASSERT_EQ(scene.Page(), page);
        }
    };
    tapAll();
    EXPECT_EQ(pages, 9)
        << "menu, settings, three of how-to, questions, glossary, credits, licences";
    for (const auto& [row, panel] :
         {std::pair("MENU_NEWS", "NewsFeedView"), std::pair("MENU_TUTORIAL", "TutorialView")}) {
        scene.CloseAll();
        scene.Tap("TopBar/Row/MenuButton");
        scene.TapRow(row);
        EXPECT_THAT(scene.OpenPanels(), testing::ElementsAre(panel));
    }
    scene.CloseAll();
    scene.Tap("TopBar/Row/MenuButton");
    scene.TapRow("MENU_SHARE");
    scene.Frames(40);
    EXPECT_THAT(scene.OpenPanels(), testing::IsEmpty());
    EXPECT_TRUE(scene.IsShown("ShareView"));
}

TEST(MenuScreen, WhoWantsToWriteToUsLearnsTheAddress) {
    auto& services = Interface::AlertServices::Current();
    MenuInTest scene;
    // With sending permitted, the missing address is the one reason left for hiding the row.
    services.CanShareEmail = [] { return true; };
    const auto canWrite = [&] {
        // The menu is closed and opened again, so that the rows are read after the change of the
        // setting.
        scene.CloseAll();
        scene.Tap("TopBar/Row/MenuButton");
        return std::ranges::count(scene.VisibleRows(), "MENU_FEEDBACK") > 0;
    };
    EXPECT_FALSE(canWrite()) << "there is no address";
    Engine::Settings::Set("SupportAddress", "help@example.org");
    ASSERT_TRUE(canWrite());
    services.ShareEmail = [&](auto&&...) {
        services.SharingFinished.Raise(Interface::SharingMode::Email,
                                       Interface::SharingResult::Error);
    };
    scene.TapRow("MENU_FEEDBACK");
    EXPECT_TRUE(scene.screen->alertManager->IsAlertOpened());
}

TEST(MenuScreen, PagesMakeRoomForAlerts) {
    Engine::RecordingBridge bridge;
    MenuInTest scene;
    scene.Menu().OpenItem("HELP_LICENCES", {}, true, true);
    scene.Frames(2);
    bridge.TakeCalls();
    scene.screen->alertManager->ShowAlertOk("", "", "", [](const std::string&) {});
    scene.Frames(20);
    // The page is told to give way by a call whose last argument is false, and to return by one
    // that ends with true. The calls are taken before the alert opens, so the ones from opening
    // the page don't count.
    EXPECT_THAT(bridge.TakeCalls(), testing::Contains(testing::EndsWith(", false)")));
    scene.screen->alertManager->OnBackButtonPressed();
    scene.Frames(20);
    EXPECT_THAT(bridge.TakeCalls(), testing::Contains(testing::EndsWith(", true)")));
}

}  // namespace
}  // namespace Corvane::Kelvara2
