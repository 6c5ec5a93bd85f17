/*
 * Walks through the screens of the program in 13 languages on each device profile and checks that
 * texts are translated, filled in and fit their room. LookAtScreens starts a fresh scene for a
 * language and a profile and passes it from one LookAt function to the next. These open a panel,
 * let frames pass until it has settled, call ExpectReadableTexts and close the panel again,
 * because the next one starts from the sky. The text "where" grows on the way and tells in a
 * failure which language, device and page it was.
 */
#include <gtest/gtest.h>

#include <regex>

#include "app/screens/info/InfoProvider.h"
#include "app/screens/tutorial/TutorialView.h"
#include "engine/runtime/DeviceProfile.h"
#include "foundation/device/SafeZones.h"
#include "services/engagement/ShareSheet.h"
#include "services/online/news/INewsPanel.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "tests/support/StepUntil.h"
#include "ui/menu/NewMenuView.h"
#include "ui/search/SearchView.h"
#include "ui/toolkit/drawing/ScrollingText.h"

using namespace Engine;
using Corvane::Interface::Control;
using Corvane::Interface::ScrollingText;
using Corvane::Interface::SpriteText;

namespace Corvane::Kelvara2 {
namespace {

/// What is wrong with a text that people see; empty: nothing.
std::string FaultOf(SpriteText& text) {
    // Finds an untranslated key, such as COMMON_OPEN by its "N_O", a placeholder in capitals
    // between percent signs, or a doubled percent sign. A plain "100%" passes.
    static const std::regex keyOrPlace("[A-Za-z]_[A-Za-z]|%[A-Z_]+%|%%");
    const std::string& shown = text.Text();
    if (std::regex_search(shown, keyOrPlace))
        return "isn't filled";
    // A text that scrolls may be longer than its room, so the checks of size don't apply. It must
    // still be filled, which is why this comes second.
    if (dynamic_cast<const ScrollingText*>(&text))
        return "";
    // Dots that belong to the text itself are in both strings and are no fault; dots in the
    // displayed string alone mean that its end was dropped.
    if (shown.ends_with("...") != text.DisplayString().ends_with("..."))
        return "is cut";
    const Vector2 room = text.Size(true);
    constexpr float Rounding = 1;  // points
    if (text.RealTextWidth() > room.x + Rounding || text.RealTextHeight() > room.y + Rounding)
        return "stands over";
    return "";
}

void ExpectReadableTexts(const std::string& where) {
    int count = 0;
    for (SpriteText* text : Node::FindAll<SpriteText>()) {
        // Hidden and empty texts are skipped, as nobody can read them.
        if (text->FinalAlpha() == 0 || text->Text().empty())
            continue;
        ++count;
        EXPECT_EQ(FaultOf(*text), "")
            << where << ": " << text->GetNode()->Name() << " \"" << text->Text() << '"';
    }
    // A page that failed to open would have no faults either. At least four visible texts are
    // required to count as a look at it.
    EXPECT_GT(count, 3) << where;
}

// From a position around the middle of the screen to a rectangle from its lower left corner. On
// 360 by 780, a control of 100 by 40 in the middle gets the corner 130, 370.
Rect RectOf(const Control& control) {
    const Vector2 corner = control.position - control.size / 2 +
                           Vector2(float(Screen::Width()), float(Screen::Height())) / 2;
    return {corner.x, corner.y, control.size.x, control.size.y};
}

void ExpectRoomForAll(const std::string& where) {
    const DeviceProfile& device = DeviceProfile::Current();
    const Insets unsafe = SafeZones::GetInterfaceSafeZoneInsets();
    std::vector<std::pair<std::string, Rect>> places;
    for (const char* name :
         {"TopBar/Row/BackButton", "TopBar/Row/TitleButton", "TopBar/Row/OrreryButton",
          "MainSafeZone/SpeedControl", "MainSafeZone/TextClock", "MainSafeZone/NowButton"}) {
        // A failure leaves this function, since the places can't be compared without the control;
        // the caller goes on with the other screens.
        ASSERT_TRUE(MainScreenInTest::IsShown(name)) << where << ": " << name;
        places.emplace_back(name, RectOf(MainScreenInTest::At(name)));
    }
    constexpr float Rounding = 1;  // pixel
    for (const auto& [name, r] : places) {
        EXPECT_GE(r.x, float(unsafe.left) - Rounding) << where << ": " << name;
        EXPECT_GE(r.y, float(unsafe.bottom) - Rounding) << where << ": " << name;
        EXPECT_LE(r.x + r.width, float(device.width - unsafe.right) + Rounding)
            << where << ": " << name;
        EXPECT_LE(r.y + r.height, float(device.height - unsafe.top) + Rounding)
            << where << ": " << name;
        // Comparing names takes each pair once and no control with itself. Two overlap when they
        // share more than a pixel in both directions: if one ends at 100.5 and the next begins at
        // 100, they only touch.
        for (const auto& [other, o] : places)
            EXPECT_FALSE(name < other && r.x + r.width > o.x + Rounding &&
                         o.x + o.width > r.x + Rounding && r.y + r.height > o.y + Rounding &&
                         o.y + o.height > r.y + Rounding)
                << where << ": " << name << " and " << other << " overlap";
    }
}

void LookAtInformation(MainScreenInTest& scene, const std::string& where) {
    scene.Arrive();
    scene.Tap("TopBar/Row/InfoButton");
    ASSERT_TRUE(scene.IsShown("Panels/InfoView/Menu")) << where;
    for (const std::string& section : InfoProvider::Instance().availableItems) {
        const std::string row = "Panels/InfoView/Menu/Rows/Menu" + section;
        // A tap on the section that is already open would close it, so that one is left as it is.
        if (InfoProvider::Instance().InfoMode() != "Menu" + section)
            scene.Tap(row);
        ExpectReadableTexts(where + section);
        // The second tap closes the section, and the rows are read again in their closed state.
        scene.Tap(row);
        ExpectReadableTexts(where + section + ", closed");
    }
    scene.Tap("TopBar/Row/InfoButton");
}

/// The tabs, the inside of a planet, and what is found.
void LookAtSearch(MainScreenInTest& scene, const std::string& where) {
    scene.screen->OpenSearch();
    scene.Frames(40);
    auto& view = dynamic_cast<Interface::SearchView&>(scene.At("Panels/SearchView"));
    Interface::ISearchProvider& provider = *view.SearchProvider();
    for (int tab = 0; tab < provider.NumTabs(); ++tab) {
        view.OpenTab(provider.GetTab(tab), true);
        scene.Frames(20);
        ExpectReadableTexts(where + provider.GetTab(tab).Title);
    }
    // Relies on the order of the first tab: the fifth entry of its first group must be one that
    // has children.
    view.OpenTab(*provider.GetTab(0)[0][4]->Children(), true);
    scene.Frames(20);
    ExpectReadableTexts(where + "a planet");
    view.Search("2");
    // The results don't come at once; until they are the current tab, the old texts would be read.
    EXPECT_TRUE(StepUntil([&] { return view.CurrentTab() == &provider.SearchResults(); }));
    scene.Frames(3);
    ExpectReadableTexts(where + "results");
    scene.CloseAll();
}

void LookAtMenu(MainScreenInTest& scene, const std::string& where) {
    scene.Tap("TopBar/Row/MenuButton");
    ExpectReadableTexts(where + "menu");
    // The tap above has to come first, as the panel is used without a check for null.
    auto& menu = *scene.screen->panelManager->GetPanel<Interface::Menu::NewMenuView>(false);
    for (const char* page : {"SETTINGS", "HOWTO_VIEW", "HOWTO_TIME", "HOWTO_FIND", "HELP_FAQ",
                             "menuGlossary", "HELP_CREDITS"}) {
        // Opens the pages by their keys instead of by taps, so it doesn't matter where in the menu
        // they stand.
        menu.OpenItem(page, {}, true, true);
        scene.Frames(2);
        ExpectReadableTexts(where + page);
    }
    scene.CloseAll();
}

void LookAtCalendar(MainScreenInTest& scene, const std::string& where) {
    const std::string pages = "Panels/CalendarView/SafeZone/", root = pages + "Root/";
    scene.Tap("MainSafeZone/NowButton");
    ExpectReadableTexts(where + "events");
    // Opens a row, reads its page and returns by the back button of that page. The list with the
    // row must be showing, which is why the tab is changed before the category.
    const auto look = [&](const std::string& row, const std::string& back) {
        scene.Tap(root + row);
        ExpectReadableTexts(where + row);
        scene.Tap(pages + back + "/TitleBar/BackButton");
    };
    look("EventList/event_2_LunarEclipse_2026-03-03", "Event");
    scene.Tap(root + "TabBar/SafeZone/Categories");
    look("CategoryList/category_2_10-201107001", "Category");
    // Leaves the calendar on its events, the list from which LookAtScreens later sets a date.
    scene.Tap(root + "TabBar/SafeZone/Events");
    scene.CloseAll();
}

/// The list, and a page with two buttons.
void LookAtNews(MainScreenInTest& scene, const std::string& where) {
    scene.screen->OpenNews();
    scene.Frames(40);
    ExpectReadableTexts(where + "list");
    dynamic_cast<Service::NewsFeed::INewsPanel&>(scene.At("Panels/NewsFeedView"))
        .SetItemIdToOpen("0006");
    scene.Frames(40);
    ExpectReadableTexts(where + "page");
    scene.CloseAll();
}

/// Each page of the first steps.
void LookAtTutorial(MainScreenInTest& scene, const std::string& where) {
    scene.screen->OpenTutorial();
    scene.Frames(40);
    auto& tutorial = dynamic_cast<TutorialView&>(scene.At("Panels/TutorialView"));
    for (int slide = 0; slide < tutorial.pageIndicator->PageCount(); ++slide) {
        tutorial.slideView->SetCurrentSlide(slide);
        scene.Frames(2);
        ExpectReadableTexts(where + std::to_string(slide + 1));
    }
    // Holds only after each slide was current for some frames, so it also shows that the loop
    // reached them all.
    EXPECT_TRUE(tutorial.HasSeenAll()) << where;
    scene.CloseAll();
}

/// The bar, and the sheets for a picture and for a text.
void LookAtSharing(MainScreenInTest& scene, const std::string& where) {
    scene.Arrive();
    scene.Tap("TopBar/Row/PanoramaButton");
    ASSERT_TRUE(scene.IsShown("ShareView/SafeZone/Share360")) << where;
    ExpectReadableTexts(where + "bar");
    scene.Tap("ShareView/SafeZone/Cancel");
    for (const char* picture : {"/home/somebody/Pictures/Kelvara 2/picture.png", ""}) {
        ASSERT_TRUE(Interface::ShareSheet::Show(*scene.screen->alertManager, "#kelvara2", picture));
        scene.Frames(30);
        ExpectReadableTexts(where + "sheet for " + picture);
        // Closes the sheet before the next round shows another one.
        scene.Tap("Alerts/ShareSheet/Box/ButtonOk");
    }
}

/// The sky, the first steps, the information about a planet, the search, the menu, the calendar,
/// the news, what is shared, and the question about a date outside a spacecraft's life.
void LookAtScreens(const std::string& language, const std::string& profile) {
    Options options = SceneInTest::Options();
    // Without a size of its own, the scene takes that of the profile.
    options.size.reset();
    options.profile = profile;
    options.locale = language;
    MainScreenInTest scene(options);
    const std::string where = language + " on " + profile;
    scene.Select("Jupiter");
    scene.Frames(20);
    ExpectReadableTexts(where + ", sky");
    ExpectRoomForAll(where);
    LookAtTutorial(scene, where + ", first steps: ");
    LookAtSharing(scene, where + ", sharing: ");
    LookAtInformation(scene, where + ", ");
    LookAtSearch(scene, where + ", search: ");
    LookAtMenu(scene, where + ", ");
    LookAtCalendar(scene, where + ", calendar: ");
    LookAtNews(scene, where + ", news: ");
    const auto lengthOfName = [](Sky::SkyObject* object) { return object->ShortTitle().size(); };
    // Takes the mission with the longest short title, the hardest case for the room in the panel
    // and the question. The list of missions must not be empty.
    scene.Selection().SetSelectedObject(
        std::ranges::max(Sky::Objects::Instance().missionObjects, {}, lengthOfName));
    scene.Tap("MainSafeZone/NowButton");
    scene.Tap("Panels/CalendarView/SafeZone/Root/EventList/TodayRow/SetDate");
    ExpectReadableTexts(where + ", date panel");
    scene.screen->HandleJDSelected(2400000, {});
    scene.Frames(20);
    // Makes sure that the question is open; otherwise the texts of the sky would be read in its
    // place.
    EXPECT_TRUE(scene.screen->alertManager->IsAlertOpened());
    ExpectReadableTexts(where + ", question");
}

class ScreenTexts : public testing::TestWithParam<const char*> {};

TEST_P(ScreenTexts, CanBeReadOnEveryScreen) {
    for (const std::string& profile : DeviceProfile::Names())
        LookAtScreens(GetParam(), profile);
}

// The last argument names each case after its language. Such names may hold only letters, digits
// and underscores, so "de_DE" works where "de-DE" would not.
INSTANTIATE_TEST_SUITE_P(, ScreenTexts,
                         testing::Values("en_US", "de_DE", "es_ES", "fr_FR", "it_IT", "ja_JP",
                                         "ko_KR", "ru_RU", "zh_CN", "zh_TW", "pt_BR", "hu_HU",
                                         "nl_NL"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
}  // namespace Corvane::Kelvara2
