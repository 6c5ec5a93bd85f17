#pragma once

#include <string>
#include <string_view>

/// Figures as people read them, in their language and with localized unit words.
namespace Corvane::Sky::FormatUtils {

constexpr double PC2LY = 3.26163344;

std::string HourToString(double hours);
std::string DegreeToString(double degrees, bool withPlus);
/// A longitude or latitude with one of two suffixes; precision 1 to 3: down to degrees, minutes or
/// seconds.
std::string FormatLonLat(double value, const std::string& positive, const std::string& negative,
                         int precision);

/// In miles where the person wants them.
std::string FormatKM(double km);
std::string FormatDistanceAU(double au);
/// "-" when it isn't known.
std::string FormatDistanceLY(double lightYears);
std::string FormatDistancePC(double parsecs);
std::string FormatSpeed(float kmPerSecond);
std::string FormatValue(double value);
std::string FormatYears(double years);
/// Of days: in years or, below one, in days.
std::string FormatOrbitPeriod(double days);
/// Of days: in years, hours or minutes.
std::string FormatPeriod(double days);

/// Whether a figure says that nobody knows it: empty, "-" or "---".
bool IsUnknown(std::string_view value);

/// Days after 1 January of this year.
std::string FormatDay(int day);
/// Local time; "-" for 0, which stands for no event.
std::string FormatTime(double JD, bool shortTime);
std::string FormatDateAndTime(double JD);

}  // namespace Corvane::Sky::FormatUtils
