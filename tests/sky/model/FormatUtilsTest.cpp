#include "sky/model/FormatUtils.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/culture/Culture.h"
#include "engine/runtime/Runtime.h"

using namespace Corvane::Sky::FormatUtils;

TEST(FormatUtils, WritesFiguresInTheCultureOfTheReader) {
    Engine::Runtime runtime;
    const auto in = [](const char* culture, const std::function<std::string()>& format) {
        Engine::Culture::SetCurrent(Engine::Culture::Named(culture));
        return format();
    };
    const std::tuple<const char*, std::function<std::string()>, std::string> cases[] = {
        {"en", [] { return HourToString(5.5); }, "5shour 30sminute 00ssecond"},
        {"en", [] { return DegreeToString(-0.5, true); }, "-0° 30' 0.00\""},
        {"de", [] { return DegreeToString(0.004, true); }, "+0° 00' 14,40\""},
        {"en", [] { return DegreeToString(-4.1f, true); }, "-4° 06' 0.00\""},
        {"en", [] { return FormatLonLat(190, "E", "W", 3); }, "170° 00' 00\"W"},
        {"en", [] { return FormatLonLat(-10, "N", "S", 2); }, "10° 00'S"},
        {"de", [] { return FormatDistancePC(1500); }, "1,5 skparsec"},
        {"en", [] { return FormatDistanceLY(INFINITY); }, "-"},
        {"en", [] { return FormatOrbitPeriod(0.3189); }, "0.32 days"},
        {"en", [] { return FormatOrbitPeriod(730.5); }, "2 julianyears"},
        {"en", [] { return FormatPeriod(730.5); }, "2 julianyears"},
        {"en", [] { return FormatPeriod(365.26); }, "1 julianyear"},
        {"ru", [] { return FormatYears(21); }, "21 julianyear"},
        {"ru", [] { return FormatYears(75.999); }, "76 manyjulianyears"},
        {"ru", [] { return FormatYears(11.86); }, "11,86 julianyears"},
        {"en", [] { return FormatPeriod(0.5); }, "12 shour"},
        {"en", [] { return FormatPeriod(0.01); }, "14.4 sminute"},
        {"en", [] { return FormatSpeed(41.5f); }, "41.5 kmeter/ssecond"},
        {"de", [] { return FormatDay(31); }, "1 Februar"},
        {"en", [] { return FormatTime(0, true); }, "-"},
    };
    for (const auto& [culture, format, expected] : cases)
        EXPECT_EQ(in(culture, format), expected);
}
