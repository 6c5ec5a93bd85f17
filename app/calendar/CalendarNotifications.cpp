// What the calendar announces: see `CalendarProvider::PlanNotifications`.

#include <fmt/format.h>

#include <cmath>
#include <map>
#include <ranges>

#include "app/calendar/CalendarProvider.h"
#include "app/core/time/TimeStruct.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/core/Log.h"
#include "foundation/texts/StringExtensions.h"
#include "sky/model/SkyObject.h"
#include "sky/model/TimeManager.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

namespace {

// Julian dates count in days, so ten hours are 10/24, about 0.417.
constexpr double TenOClock = 10.0 / 24;  // days
// Measured from now to the start of the event, not to its notice.
constexpr double DaysAhead = 30;

/// The last ten o'clock that wasn't later, in the device's time zone.
double TenOClockBefore(double jd) {
    // Going back ten hours first puts times before ten into the day before: 09:00 becomes 23:00
    // yesterday and gives yesterday's ten o'clock, while 10:00 becomes midnight and gives today's.
    return TimeUtils::StartOfDay(jd - TenOClock) + TenOClock;
}

/// When people are told of an event.
double NoticeTime(const CalendarEvent& event) {
    constexpr double Noon = 0.5;
    // A moment is announced at the last ten o'clock before it: one at 21:00 on the same day, one
    // at 03:00 on the day before.
    if (!event.IsWholeDay())
        return TenOClockBefore(event.Start());
    // On its own day everywhere: noon UTC may be earlier than ten.
    return event.Start() - Noon + TenOClock - TimeUtils::LocalZoneHour(event.Start()) / 24;
}

std::string Template(const std::string& kind) {
    // The kind completes the key, so "Equinox" reads "event_push_alert_Equinox" from the table
    // "events".
    return Localization::Localize("event_push_alert_" + kind, "events");
}

std::string Fill(std::string text, const std::string& place, const std::string& word) {
    StringExtensions::ReplaceAll(text, place, word);
    return text;
}

std::string AboutObject(const char* kind, CalendarEvent& event) {
    Sky::SkyObject* object = event.SelectedObject();
    // The object is looked up while planning, and its title is then fixed in the notification.
    return Fill(Template(kind), "%object%", object ? object->Title() : "");
}

std::string AboutEvent(const std::string& name) {
    return Fill(Template("Default0"), "%event%", name);
}

std::string AboutConjunction(const CalendarEvent& event) {
    // Exactly three objects have a text of their own; other counts share the general one.
    std::string text = Template(event.Objects().size() == 3 ? "Conjunction3" : "Conjunction");
    int number = 0;
    for (const std::string& id : event.Objects())
        if (Sky::SkyObject* object = CalendarProvider::GetSkyObjectByObjectId(id))
            text = Fill(text, fmt::format("%object{}%", ++number), object->Title());
    return text;
}

}  // namespace

std::string CalendarProvider::AlertBody(CalendarEvent& event) {
    // Some kinds have a name in the main texts, which goes into the general sentence in place of
    // %event%.
    const auto main = [](const char* key) { return AboutEvent(Localization::Localize(key)); };
    switch (event.Kind()) {
        case EventType::Anniversary:
        case EventType::AstronautBirthday:
        case EventType::AstronomerBirthday:
        case EventType::InternationalAstronomyHolidays:
            // These names serve as the whole message, without a sentence around them.
            return event.Name();
        case EventType::Equinox:
            return Template("Equinox");
        case EventType::MoonAtPerigee:
            return Template("Perigee");
        case EventType::MoonAtApogee:
            return Template("Apogee");
        case EventType::Solstice:
            // The month of the start decides: 6 is the June solstice, and other months are taken
            // for December.
            return Template(TimeStruct(event.Start()).Month == 6 ? "SolsticeJune"
                                                                 : "SolsticeDecember");
        case EventType::Occultation:
            return AboutObject("Occultation", event);
        case EventType::Opposition:
            return AboutObject("Opposition", event);
        case EventType::ClosestApproach:
            return AboutObject("ClosestApproach", event);
        case EventType::Elongation:
            return AboutObject("Elongation", event);
        case EventType::Perihelion:
            return AboutObject("Perihelion", event);
        case EventType::Conjunction:
            return AboutConjunction(event);
        case EventType::NewMoon:
            return main("NewMoon");
        case EventType::FirstQuarterMoon:
            return main("MoonFirstQuarter");
        case EventType::FullMoon:
            return main("FullMoon");
        case EventType::LastQuarterMoon:
            return main("MoonLastQuarter");
        case EventType::LunarEclipse:
            return main("LunarEclipse");
        case EventType::SolarEclipse:
            return main("SolarEclipse");
        default:
            // Kinds without a sentence of their own, such as meteor showers and launches, put the
            // event's name into the general one.
            return AboutEvent(event.Name());
    }
}

std::vector<LocalNotification> CalendarProvider::PlanNotifications() const {
    const double now = Sky::TimeManager::Instance().NowJD();
    const double last = TenOClockBefore(now);
    // By days from the last ten o'clock. They don't come in order: noon UTC, where a whole day
    // stands among the events, is earlier than ten in America.
    std::map<long, LocalNotification> notifications;
    for (size_t i = FindIndex(last, events_); i < events_->size(); ++i) {
        CalendarEvent& event = *(*events_)[i];
        // Leaving the loop here relies on events_ being ordered by start; in a list without order,
        // later events within the 30 days would be lost.
        if (event.Start() - now > DaysAhead)
            break;
        const double time = NoticeTime(event);
        // Both times are ten o'clock, so they lie whole days apart except for an hour when the
        // clocks change; rounding removes that hour.
        const long day = std::lround(time - last);
        // Day 0 is the ten o'clock that has passed. Each day gets one notification, for the first
        // event found: at 09:00, events at 21:00 today and 03:00 tomorrow both fall on day 1, and
        // the earlier one is announced.
        if (day <= 0 || notifications.contains(day))
            continue;
        notifications[day] = {.FireDate = TimeUtils::JDToUTC(time),
                              .AlertBody = AlertBody(event),
                              .Title = "Kelvara 2",
                              .UserInfo = {{CalendarEventIDKey, event.EventID()}}};
    }
    // The map is sorted by day, so the list runs from the nearest notice to the furthest.
    const auto inOrder = notifications | std::views::values;
    return {inOrder.begin(), inOrder.end()};
}

void CalendarProvider::UpdateCalendarNotifications(bool on) const {
    try {
        NotificationScript& device = *NotificationScript::Instance();
        std::vector<LocalNotification> old = device.ScheduledLocalNotifications();
        // Drops those without the calendar's key from the list, so that notifications of other
        // parts of the app aren't cancelled.
        std::erase_if(old, [](const LocalNotification& notification) {
            return !notification.UserInfo.contains(CalendarEventIDKey);
        });
        // Cancelling comes before scheduling and also when `on` is false: otherwise a second
        // update would announce events twice, and switching off would leave old notices waiting.
        device.CancelLocalNotifications(old);
        if (on)
            device.ScheduleLocalNotifications(PlanNotifications());
    } catch (const std::exception& error) {
        // Failures end here in the log and don't reach the menu that asked for the update.
        Engine::Log::Exception("CalendarProvider.UpdateCalendarNotifications", error);
    }
}

}  // namespace Corvane::Kelvara2
