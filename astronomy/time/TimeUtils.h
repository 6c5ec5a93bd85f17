#pragma once

#include <string>

#include "astronomy/time/AstronomyTimeZoneInfo.h"
#include "engine/culture/DateTime.h"

/// The clock of the whole system: Julian dates on the UTC scale, and what a calendar says of them.
/// The usable range is 1356538.5 to 3912514.5, the years −998 to 6000.
namespace Corvane::TimeUtils {

double GetNowJD();

/// 0, with an error line, for the ten days that the change of calendars left out in October 1582.
/// Before them the date counts as Julian.
double UTCtoJD(const Engine::DateTime& time);
/// To the nearest second; Julian before 15 October 1582. A civil date has no years below 1: they
/// come out as their magnitude, and whoever shows them adds the era.
Engine::DateTime JDToUTC(double jd);
/// The same, with the date taken as TDB.
Engine::DateTime UtcTime(double jd);

// In a time zone; the device's own unless another is given

float LocalZoneHour(double jd, const AstronomyTimeZoneInfo& zone = AstronomyTimeZoneInfo::Local());
Engine::DateTime LocalDate(double jd,
                           const AstronomyTimeZoneInfo& zone = AstronomyTimeZoneInfo::Local());
/// The true moment at which the local day began.
double StartOfDay(double jd, const AstronomyTimeZoneInfo& zone = AstronomyTimeZoneInfo::Local());
double StartOfHour(double jd, const AstronomyTimeZoneInfo& zone = AstronomyTimeZoneInfo::Local());
/// Midnight of the local date's first day, read as UTC; so is the next one.
double StartOfMonth(double jd, const AstronomyTimeZoneInfo& zone = AstronomyTimeZoneInfo::Local());
double StartOfYear(double jd, const AstronomyTimeZoneInfo& zone = AstronomyTimeZoneInfo::Local());
/// For a zone that is `timeShift` days ahead of UTC.
double StartOfDay(double jd, double timeShift);
double StartOfToday();
/// Whole hours since the local midnight.
int GetNowHour();

/// The same day and time some years and months later; both may be negative.
double AddRoundInterval(double jd, int years, int months);

/// Whole seconds.
double ConvertToUnixTimestamp(const Engine::DateTime& time);
Engine::DateTime ConvertFromUnixTimestamp(double seconds);

/// "Europe/Berlin", empty when it is unknown.
std::string CurrentTimeZoneName();

// An earlier pair, on the TDB scale
double GetNowJD_Old();
Engine::DateTime LocalDate_Old(double jd);

/// Seconds as a civil date has them: an inserted leap second counts as the one before it.
int CivilSecond(double seconds);

}  // namespace Corvane::TimeUtils
