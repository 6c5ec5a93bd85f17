/*
 * Checks when the calendar's notifications are due, what they say, and that they leave those of
 * others alone. Morning fixes the clock and the time zone, collects events, and writes them as
 * packaged files just before it hands out the provider. Each test therefore adds its events first
 * and asks for the calendar afterwards. Expected times are in UTC, while the rule they follow, ten
 * in the morning, is in local time.
 */
#include <gmock/gmock.h>

#include "app/calendar/CalendarProvider.h"
#include "app/core/state/States.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/Paths.h"
#include "sky/model/Objects.h"
#include "sky/model/TimeManager.h"
#include "tests/support/RecordingBridge.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {
namespace {

using testing::ElementsAre;

constexpr const char* Opposition = "9B7EF054-1CB8-E3C1-83B5-DD73100EF880";
constexpr const char* Conjunction = "42A43680-72F3-C465-8032-FC1940762696";
constexpr const char* Solstice = "0868946C-1D46-1634-8DBB-584B8F154EA3";
constexpr const char* FullMoon = "0E0630E6-BCA3-ED56-BE88-517FC647A4A4";
constexpr const char* Discovery = "7BC96B9F-7A7B-39CA-965A-2223DDAFE81D";
constexpr const char* Anniversary = "1EEABAED-9D26-FAE4-B921-4A13812D4C92";

/// At 9 o'clock UTC on 10 August 2026, which is 11 o'clock in Berlin.
struct Morning {
    explicit Morning(const std::string& timeZone = "Europe/Berlin") : runtime(Options(timeZone)) {
        Engine::Application::SetFolders({.content = {},
                                         .data = folder / "data",
                                         .cache = folder / "cache",
                                         .config = folder / "config"});
        Localization::Install();
        // The bodies have to be filled before the next line turns the path to the test's folder,
        // which holds nothing but the calendar.
        Sky::Objects::Instance().FillSolarObjects();
        Paths::SetStreamingAssetsPath(folder / "packaged");
        for (const char* type :
             {Opposition, Conjunction, Solstice, FullMoon, Discovery, Anniversary})
            types.push_back(
                {{"doc",
                  {{"_id", std::string("eventType_2_") + type}, {"data", {{"media", "m"}}}}}});
    }

    static Engine::Options Options(const std::string& timeZone) {
        Engine::Options options;
        options.now = Engine::DateTime(2026, 8, 10, 9, 0, 0, 0, Engine::DateTimeKind::Utc);
        options.timeZone = timeZone;
        options.locale = "en_US";
        options.frameTime = 0.02;
        return options;
    }
    /// The start is given in days and hours from now.
    void Add(double days, double hours, const char* type, std::vector<std::string> objects = {}) {
        // Julian dates count in days, so hours are divided by 24: 3 days and 3 hours from now is
        // noon UTC on 13 August.
        const double start = Sky::TimeManager::Instance().NowJD() + days + hours / 24;
        // Ids follow the order of adding, e0, e1 and so on; the expectations rely on that.
        const std::string id = "e" + std::to_string(events.size());
        events.push_back({{"doc",
                           {{"_id", id},
                            {"data",
                             {{"name", "Name " + id},
                              {"type", type},
                              {"startDate", start},
                              {"objects", objects},
                              {"selectedObject", objects.empty() ? "" : objects[0]}}}}}});
    }
    // Writes whatever has been added so far and only then asks for the provider. An event added
    // after this call is not in the files.
    CalendarProvider& Calendar() {
        const auto write = [&](const char* file, const Json& rows) {
            Engine::Files::WriteAtomically(folder / "packaged/calendar" / file,
                                           Json{{"rows", rows}}.dump());
        };
        write("events.txt", events);
        write("eventTypes.txt", types);
        return CalendarProvider::Instance();
    }

    // Members are destroyed in reverse order, so the runtime ends while the bridge and the folder
    // still exist.
    TemporaryFolder folder;
    Engine::RecordingBridge bridge{};
    Engine::Runtime runtime;
    std::vector<Json> types, events;
};

// Writes each planned notice as day, month, UTC time and event id, so that one string shows both
// when it comes and for which event.
std::vector<std::string> Plan(Morning& morning) {
    std::vector<std::string> plan;
    for (const LocalNotification& notice : morning.Calendar().PlanNotifications())
        plan.push_back(fmt::format("{:02}.{:02}. {:02}:{:02} {}", notice.FireDate.Day(),
                                   notice.FireDate.Month(), notice.FireDate.Hour(),
                                   notice.FireDate.Minute(),
                                   notice.UserInfo.at(CalendarProvider::CalendarEventIDKey)));
    return plan;
}

// Ten in Berlin is 8:00 UTC in summer. It is already 11:00 there, so today's ten o'clock has
// passed: that drops e0, and also e1, which begins before ten tomorrow and would have to be
// announced today. e3 and e6 share their days with the earlier e2 and e5. e4 begins at 8:00 on the
// 13th and is announced on the 12th.
TEST(CalendarNotifications, ComeAtTenForTheFirstEventOfTheDay) {
    Morning morning;
    morning.Add(0, 4, FullMoon);   // today at 15:00
    morning.Add(1, -2, FullMoon);  // tomorrow at 9:00
    morning.Add(1, 0, FullMoon);   // tomorrow at 11:00
    morning.Add(1, 5, FullMoon);   // the same day
    morning.Add(3, -3, FullMoon);  // at 8:00: announced the day before
    morning.Add(30, 0, FullMoon);
    morning.Add(30, 0.1, FullMoon);
    EXPECT_THAT(Plan(morning),
                ElementsAre("11.08. 08:00 e2", "12.08. 08:00 e4", "09.09. 08:00 e5"));
}

// The anniversary e0 is announced at ten local time on the 13th in every zone. The full moon e1 is
// at 13:00 UTC, which is 9:00 in New York and 6:00 in Los Angeles, so there it is announced a day
// earlier. In Auckland it falls at 1:00 on the 14th, whose notice would also come on the 13th,
// where e0 is first.
TEST(CalendarNotifications, OfAWholeDayComeOnThatDayEverywhere) {
    const std::pair<const char*, std::vector<std::string>> tens[] = {
        {"Europe/Berlin", {"13.08. 08:00 e0"}},
        {"America/New_York", {"12.08. 14:00 e1", "13.08. 14:00 e0"}},
        {"America/Los_Angeles", {"12.08. 17:00 e1", "13.08. 17:00 e0"}},
        {"Asia/Tokyo", {"13.08. 01:00 e0"}},
        {"Pacific/Auckland", {"12.08. 22:00 e0"}},
    };
    for (const auto& [timeZone, expected] : tens) {
        Morning morning(timeZone);
        morning.Add(3, 3, Anniversary);  // On 13 August at noon: known by its day alone.
        morning.Add(3, 4, FullMoon);     // In America before ten.
        EXPECT_EQ(Plan(morning), expected) << timeZone;
    }
}

TEST(CalendarNotifications, SayWhatComes) {
    Morning morning;
    struct Case {
        const char* type;
        std::vector<std::string> objects;
        const char* text;
    };
    const Case cases[] = {
        {FullMoon, {}, "Full Moon"},
        {Opposition, {"2-4"}, "Mars"},
        {Conjunction, {"2-4", "2-5"}, "Mars.*Jupiter"},
        {Conjunction, {"2-2", "2-4", "2-5"}, "Venus.*Mars.*Jupiter"},
        {Conjunction, {"2-777", "2-4", "2-5"}, "Mars.*Jupiter"},
        {Discovery, {}, "Name e5"},
        {Anniversary, {}, "^Name e6$"},
    };
    for (const Case& c : cases)
        morning.Add(1, 0, c.type, c.objects);
    // 50 days back is 21 June and 133 days ahead is 21 December. The list is in order of time, so
    // June comes first, December last, and the cases in between start at index 1.
    morning.Add(-50, 0, Solstice);
    morning.Add(133, 0, Solstice);
    const CalendarEvents events = morning.Calendar().GetEvents();
    ASSERT_EQ(events->size(), 9u);
    for (size_t i = 0; i < std::size(cases); ++i)
        EXPECT_THAT(CalendarProvider::AlertBody(*(*events)[i + 1]),
                    testing::ContainsRegex(cases[i].text));
    const std::string june = CalendarProvider::AlertBody(*events->front());
    EXPECT_NE(june, CalendarProvider::AlertBody(*events->back()));
    EXPECT_THAT(june, testing::HasSubstr("longest")) << "the northern summer";
}

TEST(CalendarNotifications, OnlyItsOwnAreReplacedAndTakenBack) {
    Morning morning;
    NotificationScript& device = *NotificationScript::Instance();
    const auto bodies = [&] {
        std::vector<std::string> texts;
        for (const LocalNotification& notice : device.ScheduledLocalNotifications())
            texts.push_back(notice.AlertBody);
        return texts;
    };
    // This notice has no event id in its UserInfo, unlike the calendar's own.
    device.ScheduleLocalNotifications({{.FireDate = TimeUtils::JDToUTC(2461270.5),
                                        .AlertBody = "of others",
                                        .Title = {},
                                        .UserInfo = {}}});
    morning.Add(2, 0, Anniversary);
    const CalendarProvider& calendar = morning.Calendar();
    // Asking for the provider has already scheduled its notice, without a call to update.
    EXPECT_THAT(bodies(), ElementsAre("of others", "Name e0"));
    // Switching on again replaces the calendar's notice instead of adding a second one.
    calendar.UpdateCalendarNotifications(true);
    EXPECT_THAT(bodies(), ElementsAre("of others", "Name e0"));
    calendar.UpdateCalendarNotifications(false);
    EXPECT_THAT(bodies(), ElementsAre("of others"));
}

}  // namespace
}  // namespace Corvane::Kelvara2
