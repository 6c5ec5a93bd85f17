// The calendar's panel under a person's fingers.

#include <gmock/gmock.h>

#include "app/calendar/info/InfoCalendarInfoList.h"
#include "app/calendar/screens/CalendarEventView.h"
#include "app/calendar/screens/CalendarGeneralEventList.h"
#include "app/calendar/screens/CalendarGeneralView.h"
#include "app/calendar/screens/CalendarTimePickView.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "engine/runtime/Screen.h"
#include "services/engagement/OpenURLManager.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Kelvara2 {
namespace {

// Declarators of one statement are initialised from left to right, so Pages is ready when Root is
// built from it.
const std::string Pages = "Panels/CalendarView/SafeZone/", Root = Pages + "Root/";

// Opens the calendar as a person would, by a tap, and then looks the panel up by its node path.
// The cast gives null when the node there is of another type, so a wrong path or type shows at the
// first use of panel.
struct OpenCalendar : MainScreenInTest {
    explicit OpenCalendar(const Engine::Options& options = Options()) : MainScreenInTest(options) {
        Tap("MainSafeZone/NowButton");
        panel = dynamic_cast<CalendarGeneralView*>(&At("Panels/CalendarView"));
    }
    // The id must exist: the result of the search is dereferenced without a comparison with the
    // end. The list is kept in a local while the search runs, and the caller gets a shared pointer
    // of its own.
    std::shared_ptr<CalendarEvent> Event(const std::string& id) const {
        const auto events = CalendarProvider::Instance().GetEvents();
        return *std::ranges::find(*events, id, [](const auto& event) { return event->EventID(); });
    }
    // The page on top is the last one in the navigation stack; the first page lies at the front.
    CalendarSubview* Top() const { return panel->NavigationStack().back().Get(); }

    CalendarGeneralView* panel = nullptr;
};

TEST(CalendarScreens, WhileAPageSlidesNothingElseMoves) {
    OpenCalendar scene;
    auto& page = *scene.panel->GetCalendarSubview<CalendarEventView>();
    const auto eclipse = scene.Event("event_2_LunarEclipse_2026-03-03");
    const auto fullMoon = scene.Event("event_2_FullMoon_2026-03-03");
    CalendarEventView::PresentEventViewAnimated(*scene.panel, eclipse);
    scene.Frames(5);
    // Five frames must leave the page in mid-slide, or the three refusals below would prove
    // nothing.
    ASSERT_TRUE(scene.panel->IsSliding());
    CalendarEventView::PresentEventViewAnimated(*scene.panel, fullMoon);
    EXPECT_FALSE(scene.panel->DismissAnimated());
    EXPECT_FALSE(scene.panel->ShowEventInfo(fullMoon));
    scene.Frames(20);
    // The first page and the eclipse make two. A request made during the slide is dropped and not
    // kept for later: twenty frames on, the full moon has still not come.
    EXPECT_EQ(scene.panel->NavigationStack().size(), 2u);
    EXPECT_EQ(page.Event(), eclipse);
    // Back takes the event's page off. What remains is the first page, and that refuses to be
    // dismissed even though nothing slides any more.
    scene.screen->panelManager->OnBackButtonPressed();
    scene.Frames(20);
    EXPECT_FALSE(scene.panel->DismissAnimated()) << "the first page stays";
}

TEST(CalendarScreens, AnEventFromOutsideLiesOnTheFirstPage) {
    OpenCalendar scene;
    // Puts the page for choosing a date on the first page. The stack of two further down shows
    // that the event takes its place; lying upon it, the event would make three.
    scene.Tap(Root + "EventList/TodayRow/SetDate");
    EXPECT_FALSE(scene.panel->ShowEventInfo(nullptr));
    EXPECT_TRUE(scene.panel->ShowEventInfo(scene.Event("event_2_SolarEclipse_2026-08-12")));
    EXPECT_EQ(scene.panel->NavigationStack().size(), 2u);
    EXPECT_TRUE(dynamic_cast<CalendarEventView*>(scene.Top()));
    // What comes from a server meanwhile changes nothing for who reads.
    scene.panel->UpdateData();
    scene.Frames(5);
    EXPECT_TRUE(dynamic_cast<CalendarEventView*>(scene.Top()));
}

/// Else it would stay over the calendar, unseen, and take every click.
TEST(CalendarScreens, APictureOnTheWholeScreenGoesWithItsPage) {
    OpenCalendar scene;
    // Two ways of leaving the page: one link selects an object in the sky, the other opens a
    // different event of the calendar itself.
    for (const char* link : {"kelvara2://select/typeID=2&objectID=3",
                             "kelvara2://openCalendar/event_2_LunarEclipse_2026-03-03"}) {
        EXPECT_TRUE(scene.panel->ShowEventInfo(scene.Event("event_2_SolarEclipse_2026-08-12")));
        scene.Frames(40);
        scene.Tap(Pages + "Event/InfoList(Clone)/PictureRow/Fullscreen");
        // The picture must really be open, else the last check of the round would hold without
        // anything having been closed.
        ASSERT_TRUE(scene.IsShown(Pages + "Event/BigGallery(Clone)")) << link;
        OpenURLManager::OnOpenedByURL(link);
        scene.Frames(60);
        // Waits for the end of a flight, should the link have begun one, before the calendar is
        // opened once more. A picture left behind on the page would then be in view again.
        scene.Arrive();
        scene.screen->OpenCalendar();
        scene.Frames(40);
        EXPECT_FALSE(scene.IsShown(Pages + "Event/BigGallery(Clone)")) << link;
    }
}

/// As a tapped notice does it: the event stands there before anybody has seen the list.
TEST(CalendarScreens, BehindAnEventFromOutsideTheListStandsAtToday) {
    Engine::Options options = SceneInTest::Options();
    options.profile = "phone";
    MainScreenInTest scene(options);
    const auto events = CalendarProvider::Instance().GetEvents();
    scene.screen->OpenCalendar();
    auto& panel = dynamic_cast<CalendarGeneralView&>(MainScreenInTest::At("Panels/CalendarView"));
    // No frame has run since the calendar was opened, so the event is shown before the list has
    // had a chance to scroll to today.
    ASSERT_TRUE(panel.ShowEventInfo(events->front()));
    // The panel's width times the pixel scale gives pixels, the measure that the thumbnails' width
    // is compared in. The factor 0.9 leaves a tenth for margins.
    EXPECT_GE(CalendarProvider::Instance().ImageProvider()->targetThumbWidth,
              panel.PanelWidth() * panel.PixelScale() * 0.9f)
        << "the picture is as wide as the page";
    scene.Frames(40);
    scene.screen->panelManager->OnBackButtonPressed();
    scene.Frames(40);
    auto& list = dynamic_cast<CalendarGeneralEventList&>(MainScreenInTest::At(Root + "EventList"));
    const int today = CalendarProvider::FindTodayIndex(list.Events());
    // Today's row need not be the uppermost one, so the first visible row may lie up to 20 rows
    // away from it.
    EXPECT_NEAR(list.FirstVisibleItem().second, today, 20);
}

TEST(CalendarScreens, IconsStaySharpWhenTheWindowGrows) {
    OpenCalendar scene;
    // Twice the 1280 by 720 of SceneInTest::Options, which is why the icons are expected from the
    // material whose name ends in @2.
    Engine::Screen::SetSize(2560, 1440);
    scene.Frames(3);
    const auto& list = dynamic_cast<CalendarList&>(scene.At(Root + "EventList"));
    const Engine::Node* icon =
        list.VisibleItems().begin()->second->GetNode()->FindDescendant("Icon");
    EXPECT_EQ(icon->Get<Interface::Sprite>()->material->Name(), "CalendarIcons@2");
}

TEST(CalendarScreens, TheRowForTodayStaysInSight) {
    OpenCalendar scene;
    auto& list = dynamic_cast<CalendarGeneralEventList&>(scene.At(Root + "EventList"));
    // Scrolls the given row to the upper edge of the list, lets two frames lay things out, and
    // tells where the upper edge of today's row has come to lie.
    const auto top = [&](int row) {
        list.ScrollToItem(0, row, false);
        scene.Frames(2);
        return scene.At(Root + "EventList/TodayRow").BorderMax.y;
    };
    const int today = CalendarProvider::FindTodayIndex(list.Events());
    const float lowest = list.Size(true).y - scene.At(Root + "EventList/TodayRow").DesignSize.y;
    // At row 0 today is far below, so its row clings to the bottom, at the list's height less its
    // own. Three rows before today it lies in its natural place, three item heights down. Once
    // today has been scrolled past, by one row or by 500, it clings to the top at 0.
    const std::pair<int, float> cases[] = {
        {0, lowest}, {today - 3, 3 * CalendarList::ITEM_HEIGHT}, {today + 1, 0}, {today + 500, 0}};
    for (const auto& [row, expected] : cases)
        EXPECT_NEAR(top(row), expected, 0.5) << row - today;
}

TEST(CalendarScreens, TheRowForTodayGoesOnWithTime) {
    Engine::Options options = SceneInTest::Options();
    options.now = Engine::DateTime(2026, 3, 3, 11, 37, 40);  // The Moon is full at 11:37:53.
    OpenCalendar scene(options);
    const auto& list = dynamic_cast<CalendarGeneralEventList&>(scene.At(Root + "EventList"));
    // Works out today's index afresh at each call and asks whether the list has its placeholder at
    // that very index. A list built for an earlier moment would have it elsewhere.
    const auto isToday = [&] {
        const int today = CalendarProvider::FindTodayIndex(list.Events());
        return list.GetItem(0, today)->GetNode()->Name() == "DummyRow";
    };
    EXPECT_TRUE(isToday());
    scene.screen->panelManager->OnBackButtonPressed();
    // 1000 frames of 0.02 s are 20 s, so the clock goes from 11:37:40 to about 11:38:00 and passes
    // the full moon while the calendar is closed.
    scene.Frames(1000);
    scene.Tap("MainSafeZone/NowButton");
    EXPECT_TRUE(isToday());
}

TEST(CalendarScreens, BothButtonsForTodayFitIntoASmallWindow) {
    Engine::Options options = SceneInTest::Options();
    options.size = {200, 160};
    OpenCalendar scene(options);
    const Interface::Control &now = scene.At(Root + "EventList/TodayRow/Now"),
                             &date = scene.At(Root + "EventList/TodayRow/SetDate");
    // Positions are the middles of the buttons: the right edge of one must lie left of the left
    // edge of the other.
    EXPECT_LT(now.position.x + now.size.x / 2, date.position.x - date.size.x / 2);
}

TEST(CalendarScreens, ARefreshWithoutNewsLeavesTheListWherePeopleRead) {
    OpenCalendar scene;
    auto& list = dynamic_cast<CalendarGeneralEventList&>(scene.At(Root + "EventList"));
    list.ScrollToItem(0, 20, false);
    scene.panel->UpdateData();
    scene.Frames(5);
    EXPECT_EQ(list.FirstVisibleItem().second, 20);
}

TEST(CalendarScreens, ADateOutsideACraftsLifeKeepsThePageUntilPeopleAnswer) {
    OpenCalendar scene;
    scene.CloseAll();
    scene.Selection().SetSelectedObject(Sky::Objects::Instance().MissionByName("Cassini"));
    scene.Arrive();
    scene.Frames(20);
    scene.Tap("MainSafeZone/NowButton");
    scene.Tap(Root + "EventList/TodayRow/SetDate");
    auto& page = *scene.panel->GetCalendarSubview<CalendarTimePickView>();
    // Long before Cassini was launched, so confirming has to ask first.
    page.TimePicker().timePicker->SetTime({1980, 1, 1, 12, 0});
    scene.Tap(Pages + "CustomTime/TimePickView/Confirm");
    EXPECT_TRUE(scene.screen->alertManager->IsAlertOpened());
    EXPECT_EQ(scene.Top(), &page);
    scene.Tap("Alerts/OkCancel(Clone)/Box/ButtonOk");
    EXPECT_NE(scene.Top(), &page);
    // Noon on 1 January 1980 is Julian day 2444240.0; the tolerance of 0.1 is 2.4 hours.
    EXPECT_NEAR(KelvaraTimeManager::Instance().JD(), 2444240, 0.1);
}

TEST(CalendarScreens, TextOfAnObjectsEventCoversItsPictureUpToTheMiddle) {
    const MainScreenInTest scene;
    auto& list = *Interface::UIUtils::MakeStyled<InfoCalendarInfoList>(
        "Templates/Interface/Info/CalendarInfoList");
    list.GetNode()->SetParent(Engine::Node::FindGlobal("Interface"), false);
    list.SetTitleAndDate("Title", "Date");
    list.SetPictureHeight(2000);
    // Long enough, together with the tall picture, for the list to have a way to scroll.
    list.SetText(std::string(3000, 'x') + " end");
    for (int i = 0; i < 3; ++i)
        list.Layout(list.parent());
    EXPECT_EQ(list.fakeOffset(), 0);
    // Far beyond the end, so the list stops at its lowest position. No frames run in this test;
    // the list is laid out by hand after each change that needs it.
    list.ScrollToPos(1e6, false, false);
    list.Layout(list.parent());
    EXPECT_EQ(list.fakeOffset(), 1);
    list.SetPictureHeight(0);
    EXPECT_EQ(list.fakeOffset(), 1) << "no picture";
}

}  // namespace
}  // namespace Corvane::Kelvara2
