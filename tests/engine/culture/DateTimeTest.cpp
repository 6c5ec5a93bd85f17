#include "engine/culture/DateTime.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/culture/TimeZone.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"

namespace Engine {

using namespace std::chrono_literals;
using Kind = DateTimeKind;

TEST(DateTime, KnowsTheCalendar) {
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), 621'355'968'000'000'000);
    EXPECT_EQ(DateTime(2026, 12, 25).DayOfWeek(), 5);
    EXPECT_EQ(DateTime(1, 1, 1).DayOfWeek(), 1);
    EXPECT_EQ(DateTime(2024, 12, 31).DayOfYear(), 366);
    EXPECT_EQ(DateTime(2024, 1, 31).AddMonths(1), DateTime(2024, 2, 29));
    EXPECT_EQ(DateTime(2024, 3, 31).AddMonths(-13), DateTime(2023, 2, 28));
    EXPECT_EQ(DateTime(1999, 12, 31, 23, 59, 59, 999) + 1ms, DateTime(2000, 1, 1));
    const DateTime time(2024, 2, 29, 13, 14, 15, 167);
    EXPECT_EQ(DateTime(time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute(),
                       time.Second(), time.Millisecond()),
              time);
}

TEST(DateTime, RefusesDatesThatDontExist) {
    for (const auto& [year, month, day] : {std::array{0, 1, 1},
                                           {10000, 1, 1},
                                           {2023, 2, 29},
                                           {1900, 2, 29},
                                           {2024, 13, 1},
                                           {2024, 1, 0}})
        EXPECT_THROW(DateTime(year, month, day), ArgumentError)
            << year << " " << month << " " << day;
    EXPECT_THROW(DateTime(2024, 1, 1, 24, 0, 0), ArgumentError);
    EXPECT_THROW(DateTime(9999, 12, 31) + 24h, ArgumentError);
    EXPECT_THROW(DateTime().AddDays(-1), ArgumentError);
    EXPECT_THROW(DateTime().AddMonths(-1), ArgumentError);
    EXPECT_THROW(DateTime().AddDays(std::numeric_limits<double>::quiet_NaN()), ArgumentError);
}

TEST(DateTime, ReadsWhatFilesAndServersWrite) {
    const DateTime noon(2026, 3, 1, 12, 0, 0, 0, Kind::Utc);
    for (const char* text :
         {"2026-03-01T12:00:00Z", "2026-03-01 14:00+02:00", "2026-03-01T10:30:00-0130",
          "2026-03-01T12:00:00.000+00", "Sun, 01 Mar 2026 12:00:00 GMT"}) {
        const auto time = DateTime::Parse(text);
        ASSERT_TRUE(time) << text;
        EXPECT_EQ(*time, noon) << text;
        EXPECT_EQ(time->GetKind(), Kind::Utc) << text;
    }
    EXPECT_EQ(DateTime::Parse("2026-03-01")->GetKind(), Kind::Unspecified);
    EXPECT_EQ(DateTime::Parse("2026-03-01T00:00:00.25")->Millisecond(), 250);
    for (const char* text :
         {"", "2026", "2026-02-30", "2026-03-01T", "2026-03-01T12", "2026-03-01x",
          "2026-03-01T25:00", "0001-01-01T00:00+02:00", "Sun, 01 Foo 2026 12:00:00 GMT"})
        EXPECT_FALSE(DateTime::Parse(text)) << text;
    EXPECT_EQ(noon.Rfc1123(), "Sun, 01 Mar 2026 12:00:00 GMT");
    EXPECT_EQ(noon.Iso8601(), "2026-03-01T12:00:00Z");
    EXPECT_EQ(noon.UnixSeconds(), 1772366400);
    EXPECT_EQ(DateTime::FromUnix(1772366400), noon);
}

TEST(DateTime, GoesThroughTheZoneOfTheDevice) {
    DeviceProfile::Current().timeZone = "Europe/Berlin";
    const std::pair<DateTime, DateTime> cases[] = {
        {{2026, 1, 1, 12, 0, 0, 0, Kind::Utc}, {2026, 1, 1, 13, 0, 0}},
        {{2026, 7, 1, 12, 0, 0, 0, Kind::Utc}, {2026, 7, 1, 14, 0, 0}},
        // The hour that comes twice counts as standard time.
        {{2026, 10, 25, 1, 30, 0, 0, Kind::Utc}, {2026, 10, 25, 2, 30, 0}},
    };
    for (const auto& [utc, local] : cases) {
        EXPECT_EQ(utc.ToLocal(), local) << utc.Iso8601();
        EXPECT_EQ(utc.ToLocal().GetKind(), Kind::Local);
        EXPECT_EQ(local.WithKind(Kind::Local).ToUtc(), utc) << utc.Iso8601();
        EXPECT_EQ(local.ToUtc(), utc) << utc.Iso8601();
    }
    Application::RunResetActions();
}

TEST(TimeZone, KnowsOffsets) {
    const TimeZone india = TimeZone::Find("Asia/Kolkata").value();
    EXPECT_EQ(india.BaseOffset(), 330min);
    const TimeZone york = TimeZone::Find("America/New_York").value();
    EXPECT_EQ(york.BaseOffset(), -5h);
    EXPECT_EQ(york.OffsetAt(DateTime(2026, 7, 1)), -4h);
    EXPECT_EQ(york.OffsetAt(1772366400000ms), -5h);
    EXPECT_FALSE(TimeZone::Find("Mars/Olympus"));
}

}  // namespace Engine
