/*
 * Checks distances over the ground between two points and the change between decimal degrees and
 * degrees, minutes and seconds.
 */
#include "foundation/numbers/Location.h"

#include <gtest/gtest.h>

#include <numbers>

using Corvane::Location;

TEST(Location, MeasuresTheShorterWayRoundTheEarth) {
    constexpr double Degree = 6378137 * std::numbers::pi / 180;
    struct Case {
        Location from, to;
        double metres;
    };
    // Latitude comes first: at 60 degrees a step of longitude shrinks by cos 60 = 0.5.
    const Case cases[] = {{{0, 179, 0}, {0, -179, 0}, 2 * Degree},
                          {{60, 10, 0}, {60, 11, 0}, Degree / 2},
                          {{90, 0, 0}, {90, 90, 0}, 0}};
    for (const Case& c : cases)
        EXPECT_NEAR(Location::Distance(c.from, c.to), c.metres, 1) << c.to.Longitude;
}

TEST(Location, TellsAnglesInMinutesAndSeconds) {
    // 0.01 degrees is 36 seconds; -190 comes out as 170 with the fourth field 1.
    const std::pair<double, Location::Angle> cases[] = {
        {55.5, {55, 30, 0, 0}}, {55.01, {55, 0, 36, 0}}, {-190, {170, 0, 0, 1}}};
    for (const auto& [degrees, expected] : cases)
        EXPECT_EQ(Location::DecToDeg(degrees), expected) << degrees;
    EXPECT_DOUBLE_EQ(Location::DegToDec(-12, 30, 36), -12.51);
}
