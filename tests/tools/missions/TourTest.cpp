/*
 * Builds tours from the dates of two flights past the outer planets and checks how near they must
 * have passed to each planet on the way. Only bodies and dates go in; the distances follow from
 * the legs between them.
 */
#include "tools/missions/Tour.h"

#include <gtest/gtest.h>

#include "astronomy/time/DateText.h"
#include "tools/missions/Flights.h"

using namespace Corvane::Missions;
using Corvane::Astronomy::ParseDate;

TEST(Tour, LegsAloneGiveThePublishedFlybys) {
    const Registry registry;
    const struct {
        std::vector<std::pair<const char*, const char*>> stops;
        std::vector<double> published;  // thousand km from the centres of those between the ends
    } flights[] = {{{{"Earth", "1977-08-20T15:41"},
                     {"Jupiter", "1979-07-09T22:29"},
                     {"Saturn", "1981-08-26T03:24"},
                     {"Uranus", "1986-01-24T17:59"},
                     {"Neptune", "1989-08-25T03:56"}},
                    {722, 161, 107}},
                   {{{"Earth", "1977-09-05T14:08"},
                     {"Jupiter", "1979-03-05T12:05"},
                     {"Saturn", "1980-11-12T23:46"}},
                    {349}}};
    for (const auto& [names, published] : flights) {
        std::vector<Stop> stops;
        for (const auto& [name, date] : names) {
            // The reference is used up before the next stop is added, which may move the earlier
            // ones.
            Stop& stop = stops.emplace_back();
            stop.body.emplace(name);
            stop.jd = ParseDate(date);
        }
        const Tour tour(stops);
        // Stop 0 is the start, so published[0] belongs to stop 1. Within 5 percent, 722 allows
        // about 686 to 758 thousand km.
        for (size_t i = 0; i < published.size(); ++i)
            EXPECT_NEAR(tour.ImpliedDistance(i + 1) / 1000 / published[i], 1, 0.05)
                << names[i + 1].first;
    }
}
