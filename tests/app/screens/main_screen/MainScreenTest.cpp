/*
 * Taps the controls of the main screen in a running scene and reads what follows: which panels
 * open or give way, what is shown, and where the selection and the clock go. Most steps go through
 * MainScreenInTest; where a test needs other templates, it changes them in a ContentFolder before
 * it makes the scene. States, LockObjectManager and KelvaraTimeManager are global, so a step can
 * depend on what the steps before it have left there.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>

#include "app/core/state/LockObjectManager.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "engine/input/InputState.h"
#include "engine/input/Pointer.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/screens/main_screen/FakePanels.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace Corvane::Kelvara2 {
namespace {

// These paths start below "Interface". At, IsShown and Tap put that name in front; a direct call
// of FindGlobal has to do it itself.
constexpr const char* SearchButton = "MainSafeZone/SearchButton";
constexpr const char* CalendarButton = "MainSafeZone/NowButton";
constexpr const char* Clock = "MainSafeZone/TextClock";
constexpr const char* MenuButton = "TopBar/Row/MenuButton";
constexpr const char* InfoButton = "TopBar/Row/InfoButton";
constexpr const char* OrreryButton = "TopBar/Row/OrreryButton";
constexpr const char* PanoramaButton = "TopBar/Row/PanoramaButton";

/// Whatever a person touches works; what doesn't exist isn't shown.
TEST(MainScreen, ButtonsAppearWithTheirPanels) {
    {
        // The block ends the first scene and its folder before the second pair is made, so the
        // templates removed here are not missed there.
        const ContentFolder content{};
        for (const std::string panel :
             {"Menu/MenuView", "Search/SearchView", "Tutorial/TutorialView", "ShareView"})
            content.Remove("resources/Templates/Interface/" + panel + ".template.json");
        MainScreenInTest scene;
        for (const char* button : {PanoramaButton, MenuButton})
            EXPECT_FALSE(scene.IsShown(button)) << button;
        EXPECT_EQ(Node::FindGlobal(std::string("Interface/") + SearchButton, true), nullptr);
        scene.Tap(OrreryButton);
        EXPECT_TRUE(States::isOrreryMode) << "in the place of the missing menu button";
        scene.Tap(CalendarButton);
        EXPECT_THAT(scene.OpenPanels(), ElementsAre("CalendarGeneralView"));
        States::shouldShowTutorial = true;
        scene.Frames(2);
        EXPECT_TRUE(States::shouldShowTutorial) << "kept for the day when there is one";
    }
    ContentFolder content{};
    Fake::WriteTemplates(content);
    MainScreenInTest scene;
    for (const char* button : {InfoButton, PanoramaButton, MenuButton, SearchButton})
        EXPECT_TRUE(scene.IsShown(button)) << button;
    scene.Tap(CalendarButton);
    // The same button opened CalendarGeneralView in the first scene. With the fake templates
    // written, CalendarView takes its place.
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("CalendarView"));
}

TEST(MainScreen, WithoutASkySaysSo) {
    // A bare Runtime with two nodes stands in for MainScreenInTest, whose constructor already
    // needs a sky to arrive in.
    Runtime runtime;
    const Log::Capture log;
    const Node* other = Node::Create("Captions");
    Node::Create("Interface")->Add<InterfaceScript>();
    for (int i = 0; i < 5; ++i)
        runtime.Step();
    EXPECT_FALSE(other->ActiveSelf());
    EXPECT_THAT(log.Texts(LogLevel::Error).back(), HasSubstr("the scene has no SkyCore"));
}

TEST(MainScreen, ThePointerIsAHandOverWhateverAnswersAClick) {
    MainScreenInTest scene;
    // The event counts from the corner of the window and a control's position from its middle. 640
    // and 360 are half of 1280 by 720, so this helper fits that window size alone, while Tap asks
    // the screen. The point {-600, 0} becomes (40, 360), close to the left edge.
    const auto isHandAt = [&](Engine::Vector2 fromMiddle) {
        Engine::InputState::Current().Add(
            Engine::InputEvents::PointerMoved{fromMiddle + Engine::Vector2(640, 360)});
        scene.Frames(10);
        return Engine::Pointer::Shown() == Engine::Pointer::Shape::Hand;
    };
    EXPECT_TRUE(isHandAt(scene.At(Clock).position));
    EXPECT_TRUE(isHandAt(scene.At(OrreryButton).position));
    EXPECT_FALSE(isHandAt({-600, 0}));  // empty sky
    EXPECT_FALSE(isHandAt({0, 0}));     // the Sun, which is selected already

    // Beside a spacecraft the orrery button is grey: it takes the tap, and nothing happens.
    scene.Camera().NoAnimation = true;
    Sky::SkyObject* craft = Sky::Objects::Instance().MissionByName("Voyager 1");
    scene.Selection().SetSelectedObject(craft);
    scene.Frames(10);
    EXPECT_FALSE(isHandAt(scene.At(OrreryButton).position));
    scene.Tap(OrreryButton);
    EXPECT_FALSE(States::isOrreryMode);
    EXPECT_EQ(scene.Selection().SelectedObject(), craft);
    // A tap that fell through the grey button to the sky would have hidden the interface, as
    // OnClick does in ControlsSlideAndFadeIn.
    EXPECT_TRUE(scene.screen->IsInterfaceVisible);
}

TEST(MainScreen, ButtonsOpenPanelsAndCloseOthers) {
    const ContentFolder content{};
    Fake::WriteTemplates(content);
    MainScreenInTest scene;
    int menusMade = 0;
    // Replaced after the scene is made and before the first tap on the menu button, so that no
    // menu is made uncounted by a tap.
    MainScreenParts::Current().CreateMenu = [&](InterfaceScript&) { ++menusMade; };

    scene.Tap(SearchButton);
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("SearchView"));
    EXPECT_FALSE(scene.IsShown("TopBar"));
    scene.screen->OnClick({5, 300});
    EXPECT_TRUE(scene.screen->IsInterfaceVisible) << "taps on the sky do nothing behind a panel";
    scene.CloseAll();
    EXPECT_THAT(scene.OpenPanels(), IsEmpty());

    scene.Tap(InfoButton);
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("InfoView"));
    // The screen's CloseAll answers whether it closed something: false with InfoView alone, true
    // with the menu in front of it. The scene's CloseAll goes straight to the panel manager
    // instead.
    EXPECT_FALSE(scene.screen->CloseAll()) << "a touch on the sky leaves it open";
    scene.Tap(MenuButton);
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("NewMenuView"));
    EXPECT_TRUE(scene.screen->CloseAll());
    scene.Frames(60);
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("InfoView")) << "it comes back";
    scene.Tap(InfoButton);
    EXPECT_THAT(scene.OpenPanels(), IsEmpty());
    scene.Tap(MenuButton);
    // The menu button has been tapped twice by now, and one menu was made: the second opening uses
    // it again.
    EXPECT_EQ(menusMade, 1);
    scene.CloseAll();

    scene.Tap(PanoramaButton);
    // At 0 the view stands on the lower edge, and at -80 it has moved down by 80. The calendar
    // button has to rise by the same 80 to stay clear of it.
    EXPECT_EQ(scene.At("ShareView").BorderMin.y, 0);
    EXPECT_GE(scene.At(CalendarButton).BorderMin.y, 80) << "it makes room";
    dynamic_cast<Fake::ShareView&>(scene.At("ShareView")).OnShareClick.Raise();
    // No frames run between the click and this check, so the view has to be gone at once.
    EXPECT_EQ(scene.At("ShareView").BorderMin.y, -80);

    scene.Tap(InfoButton);
    scene.Tap(PanoramaButton);
    // ShareView doesn't count among the open panels. The list is empty while it is on the screen,
    // so IsShown has to be asked about it.
    EXPECT_THAT(scene.OpenPanels(), IsEmpty());
    EXPECT_FALSE(scene.screen->IsInfo) << "a picture is shared of the sky, and the title names it";
    EXPECT_TRUE(scene.IsShown("ShareView"));
    scene.Tap(InfoButton);
    EXPECT_THAT(scene.OpenPanels(), ElementsAre("InfoView"));
    EXPECT_FALSE(scene.IsShown("ShareView"));
}

TEST(MainScreen, ButtonsMoveThroughTheSky) {
    MainScreenInTest scene;
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    scene.Select("Jupiter");
    scene.Arrive();
    // Two selections in a row give BackButton a place to return to: from Europa to Jupiter.
    scene.Select("Europa");
    scene.Arrive();
    scene.Tap("TopBar/Row/BackButton");
    scene.Arrive();
    EXPECT_EQ(scene.Followed(), "Jupiter base");
    scene.Tap(OrreryButton);
    EXPECT_TRUE(States::isOrreryMode);
    EXPECT_EQ(Sky::Objects::Instance().FakeSizeProgress(), 1);
    EXPECT_FALSE(scene.IsShown("TopBar/Row/BackButton")) << "the way back is forgotten";
    scene.Tap(OrreryButton);
    EXPECT_FALSE(States::isOrreryMode);

    // The clock is put on a fixed date first, so that the tap has to bring it back to the present.
    clock.SetJD(2451545);
    scene.Tap(Clock);
    EXPECT_TRUE(clock.NowMode());
    scene.Tap("MainSafeZone/SpeedControl/PauseButton");
    EXPECT_EQ(clock.JDspeed(), 0);
}

/// What is shown, by the first letters of bar, search, logo, speed, clock, calendar (d: date).
std::string Shown(const InterfaceScript& screen) {
    // The letters are added in a fixed order, and the expected strings have to keep it: the logo
    // comes before the speed, as in "blvcd".
    std::string letters;
    const auto add = [&](char letter, bool isShown) {
        if (isShown)
            letters += letter;
    };
    add('b', screen.IsTopBarVisible());
    add('s', screen.IsSearchButtonVisible());
    add('l', screen.IsLockLogoVisible());
    add('v', screen.IsSpeedControlVisible());
    add('c', screen.IsTextClockVisible());
    add('d', screen.IsCalendarButtonVisible());
    return letters;
}

TEST(MainScreen, ShowsWhatFitsTheMoment) {
    const ContentFolder content{};
    Fake::WriteTemplates(content);
    MainScreenInTest scene;
    Interface::PanelManager& panels = *scene.screen->panelManager;
    auto& info = dynamic_cast<Fake::InfoView&>(*panels.GetPanel("InfoView", true));
    struct Case {
        const char* what;
        bool isVisible;
        const char* panel;
        bool isSliderAway, isRateViewOpen, areFactsOpen;
        const char* organization;  // null: no lock
        const char* shown;
    };
    // Read each string against "bsvcd", which is the screen at rest. Small information takes away
    // search and calendar and leaves "bvc"; large information leaves the bar alone, "b". A lock
    // takes away search, "bvcd", and the organization "Brennick" adds the logo to that, "blvcd".
    const Case cases[] = {
        {"in the flight at the start", false, "", true, false, false, nullptr, ""},
        {"at rest", true, "", true, false, false, nullptr, "bsvcd"},
        {"behind a panel", true, "SearchView", true, false, false, nullptr, ""},
        {"information, small", true, "InfoView", true, false, false, nullptr, "bvc"},
        {"information, large", true, "InfoView", false, false, false, nullptr, "b"},
        {"information with ratings", true, "InfoView", true, true, false, nullptr, "b"},
        {"information with facts", true, "InfoView", true, false, true, nullptr, "bv"},
        {"locked", true, "", true, false, false, "Somebody", "bvcd"},
        {"in an exhibit", true, "", true, false, false, "Brennick", "blvcd"},
    };
    for (const Case& c : cases) {
        scene.screen->IsInterfaceVisible = c.isVisible;
        // The fields are set before the panel is opened, so that it has the state of this case
        // from its first frame.
        info.isSliderAway = c.isSliderAway;
        info.isRateViewOpen = c.isRateViewOpen;
        info.areFactsOpen = c.areFactsOpen;
        if (*c.panel)
            panels.Open(c.panel);
        // Without an organization this lifts the lock, so that a locked case can't reach into one
        // that follows it.
        LockObjectManager::SetLockOrganization(c.organization ? c.organization : "");
        LockObjectManager::SetLockObject(c.organization ? &scene.Body("Earth") : nullptr);
        scene.Frames(40);
        EXPECT_EQ(Shown(*scene.screen), c.shown) << c.what;
        // Shown asks the screen what it intends. This asks the control itself, after 40 frames,
        // whether it has followed.
        EXPECT_EQ(scene.IsShown("LockLogo"), std::strchr(c.shown, 'l') != nullptr) << c.what;
        scene.CloseAll();
    }
}

TEST(MainScreen, ControlsSlideAndFadeIn) {
    MainScreenInTest scene;
    // A click on the sky with no panel open turns the interface off, and the next one turns it on
    // again.
    scene.screen->OnClick({5, 300});
    scene.Frames(30);
    EXPECT_FALSE(scene.IsShown("TopBar"));
    EXPECT_FALSE(scene.IsShown(Clock));
    scene.screen->OnClick({5, 300});
    scene.Frames(3);
    // At an even pace, 0.6 after three frames is 0.2 a frame, so the clock is full after five and
    // the check at six finds exactly 1. The bar is slower: after three frames it is still 0.76 of
    // its 44 away, which is 33.44, and it is checked in its place after thirteen.
    EXPECT_NEAR(scene.At(Clock).alpha, 0.6f, 1e-3);
    EXPECT_NEAR(scene.At("TopBar").BorderMax.y, -44 * 0.76f, 0.1);
    scene.Frames(3);
    EXPECT_EQ(scene.At(Clock).alpha, 1);
    scene.Frames(7);
    EXPECT_EQ(scene.At("TopBar").BorderMax.y, 0);
}

TEST(MainScreen, TimeCanBeSetInALowWindow) {
    Options options = SceneInTest::Options();
    options.size = {568, 250};
    MainScreenInTest scene(options);
    const auto& bar = MainScreenInTest::At("TopBar");
    const auto& button = MainScreenInTest::At("MainSafeZone/SpeedControl/UpperButton");
    const auto& calendar = MainScreenInTest::At(CalendarButton);
    const auto& lower = MainScreenInTest::At("MainSafeZone/SpeedControl/LowerButton");
    // The position is the middle of a control and y grows upwards, so adding half the height gives
    // the upper edge and subtracting it the lower one. The upper button must stay under the bar
    // and the lower one above the calendar button, with 1 allowed for rounding.
    EXPECT_LE(button.position.y + button.size.y / 2, bar.position.y - bar.size.y / 2 + 1);
    EXPECT_GE(lower.position.y - lower.size.y / 2, calendar.position.y + calendar.size.y / 2 - 1);
    scene.Tap(CalendarButton);
    scene.Tap("Panels/CalendarView/SafeZone/Root/EventList/TodayRow/SetDate");
    const auto& set =
        MainScreenInTest::At("Panels/CalendarView/SafeZone/CustomTime/TimePickView/Confirm");
    // The window is 250 high and y counts from its middle, so the lower edge lies at -125.
    EXPECT_GE(set.position.y - set.size.y / 2, -125) << "the lower edge";
}

TEST(MainScreen, ADateOutsideASpacecraftsLifeAsksFirst) {
    MainScreenInTest scene;
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    Interface::AlertManager& alerts = *scene.screen->alertManager;
    Sky::SolarObject& cassini = *Sky::Objects::Instance().MissionByName("Cassini");
    // Has to run again after an answer of OK, which leaves the Sun selected in place of Cassini.
    const auto prepare = [&] {
        scene.Selection().SetSelectedObject(&cassini);
        scene.Arrive();
        scene.Frames(20);
    };
    prepare();
    // The limits of the clock belong to the selected craft, so MinJD is read after prepare and
    // kept as a number.
    const double launch = clock.MinJD, before = launch - 1000;
    bool isDone = false;
    const auto set = [&](double jd) {
        isDone = false;
        scene.screen->HandleJDSelected(jd, [&] { isDone = true; });
        scene.Frames(20);
    };
    // Both ends belong to the permitted range: the launch itself and MaxJD are set without a
    // question.
    for (const double inside : {launch, launch + 100, clock.MaxJD}) {
        set(inside);
        EXPECT_TRUE(isDone);
        EXPECT_NEAR(clock.JD(), inside, 1);
    }

    set(before);
    EXPECT_FALSE(isDone);
    EXPECT_TRUE(alerts.IsAlertOpened());
    // Cancel keeps the craft and gives up the date. The clock goes to the nearest permitted one,
    // here from launch - 1000 to launch, and the callback still runs.
    alerts.OkCancel()->buttonCancel->OnClick({});
    scene.Frames(20);
    EXPECT_TRUE(isDone);
    EXPECT_NEAR(clock.JD(), launch, 1) << "as near as can be";
    EXPECT_EQ(scene.Selection().SelectedObject(), &cassini);

    set(before);
    // OK keeps the date and gives up the craft: the clock goes to launch - 1000 and the Sun is
    // selected.
    alerts.OkCancel()->buttonOk->OnClick({});
    scene.Frames(20);
    EXPECT_TRUE(isDone);
    EXPECT_NEAR(clock.JD(), before, 1);
    EXPECT_EQ(scene.Selection().SelectedObject(), Sky::Objects::sun());

    prepare();
    const double present = clock.JD();
    // While another alert is open the question can't be asked. The request is then dropped: the
    // clock stays where it was and the callback isn't called.
    alerts.ShowAlertOk("", "", "Another one", {});
    set(before);
    EXPECT_FALSE(isDone);
    EXPECT_NEAR(clock.JD(), present, 1);
}

TEST(MainScreen, WhoStaysWithALanderSeesIt) {
    MainScreenInTest scene;
    Sky::SolarObject* apollo = Sky::Objects::Instance().MissionByName("Apollo 11");
    scene.Selection().SetSelectedObject(apollo);
    scene.Arrive();
    scene.Frames(20);
    scene.screen->HandleNowSelected({});
    scene.Frames(20);
    // The present is long after this mission, so the same question comes up. Cancel stays with the
    // craft at a permitted date, and that has to be one at which the lander stands still.
    scene.screen->alertManager->OkCancel()->buttonCancel->OnClick({});
    scene.Frames(20);
    EXPECT_TRUE(SkyObjectExtensions::IsStationar(apollo)) << "the way home shows a dot";
}

TEST(MainScreen, AnExhibitReturnsToItsPlanetWhenNobodyIsThere) {
    Engine::Options options = SceneInTest::Options();
    // Four frames make a second. 4 * 119 frames are 119 seconds without a touch, and nothing may
    // happen yet; 40 more make 129, and by then the exhibit has returned. The limit lies between
    // the two.
    options.frameTime = 0.25;
    for (const std::string organization : {"Brennick", "Somebody"}) {
        MainScreenInTest scene(options);
        Sky::SolarObject& earth = scene.Body("Earth");
        Sky::SolarObject* left = Sky::Objects::Instance().MissionByName("Sputnik 1");
        LockObjectManager::SetLockOrganization(organization);
        LockObjectManager::SetLockObject(&earth);
        scene.Selection().SetSelectedObject(left);
        scene.Arrive();
        int selections = 0;
        // Added after the selection of Sputnik 1, so that the count starts at 0 and holds the
        // return alone. The subscription has to live as long as the counting.
        const Subscription count = scene.Selection().UpdateSelection.Add([&] { ++selections; });
        scene.Drag({5, 300}, {1, 0}, 1);  // Somebody is there.
        scene.Frames(4 * 119);
        EXPECT_EQ(selections, 0);
        scene.Frames(4 * 10);
        const bool returns = organization == "Brennick";
        EXPECT_EQ(selections, returns ? 1 : 0) << organization;
        EXPECT_EQ(scene.Selection().SelectedObject(), returns ? &earth : left);
        EXPECT_EQ(KelvaraTimeManager::Instance().NowMode(), returns);
        // The return goes from a spacecraft to the present, and it must do so without a question,
        // since nobody is there to answer.
        EXPECT_FALSE(scene.screen->alertManager->IsAlertOpened());
    }
}

TEST(MainScreen, ABrokenTemplateCostsOneLineAndItsOwnControl) {
    const ContentFolder content{};
    const std::pair<const char*, const char*> templates[] = {
        {"Interface/MainSafeZone", "{}"},
        {"Interface/TopBar", R"({ "components": [ { "class": "TopBar" } ] })"},
        {"Interface/TimeMachine/TextClock", R"({ "components": [ { "class": "TextClock" } ] })"},
        {"Interface/Buttons/NowButton", "{}"},
        {"CaptionText", "{}"}};
    for (const auto& [path, text] : templates)
        content.Write("resources/Templates/" + std::string(path) + ".template.json", text);
    // The capture starts before the scene is made, because templates are read, and their errors
    // logged, while it is built.
    const Log::Capture log;
    MainScreenInTest scene;
    scene.Select("Jupiter");
    scene.Arrive();
    // With the template of MainSafeZone broken, the speed control is found directly below
    // "Interface", hence the shorter path. It still has to work.
    scene.Tap("SpeedControl/PauseButton");
    EXPECT_EQ(KelvaraTimeManager::Instance().JDspeed(), 0);
    // ElementsAre wants exactly these five lines in this order, one for each broken template. An
    // error repeated in every frame would fail here.
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre(HasSubstr("MainSafeZone"), HasSubstr("TopBar has no child \"_title\""),
                            HasSubstr("TextClock has no child \"YearText\""),
                            HasSubstr("Buttons/NowButton"), HasSubstr("CaptionText")));
}

}  // namespace
}  // namespace Corvane::Kelvara2
