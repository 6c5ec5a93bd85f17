// Joins the calendar with the scene, the main screen, the information panel and the menu.

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/screens/CalendarView.h"
#include "app/core/scene/SceneLinks.h"
#include "app/screens/info/InfoPanelParts.h"
#include "app/screens/main_screen/MainScreenParts.h"
#include "engine/runtime/Runtime.h"
#include "ui/menu/MenuLinks.h"

namespace Corvane::Kelvara2 {

namespace {

// Initializing this constant registers the function that sets the links at start; its value isn't
// read. The links ask for the provider when they are called, not when they are set.
[[maybe_unused]] const bool installed = Engine::Runtime::AtStart([](const Engine::Options&) {
    SceneLinks::Current().ConnectCalendar = [](SceneLinks::ShowEvent show) {
        CalendarProvider& calendar = CalendarProvider::Instance();
        // The handler is in place before UpdateData runs.
        calendar.OnShowEvent = std::move(show);
        calendar.UpdateData();
    };
    InfoPanelParts::Current().CalendarEvents = [](Sky::IInfoObject& object) {
        return *CalendarProvider::Instance().GetEvents(object);
    };
    // The second flag has no effect on the calendar.
    Interface::Menu::MenuLinks::Current().UpdateCalendarNotifications = [](bool on, bool) {
        CalendarProvider::Instance().UpdateCalendarNotifications(on);
    };
    MainScreenParts::Current().PanelLoaded["CalendarGeneralView"] = [](InterfaceScript&,
                                                                       Interface::Panel& panel) {
        // The cast is to a reference, so a panel of another class under this name throws
        // std::bad_cast instead of giving null.
        dynamic_cast<CalendarView&>(panel).SetProvider(CalendarProvider::Instance());
    };
});

}  // namespace

}  // namespace Corvane::Kelvara2
