// Phases and distances of the Moon, and the seasons.

#include <cmath>
#include <numbers>

#include "tools/calendar/Ephemeris.h"
#include "tools/calendar/Search.h"
#include "tools/calendar/SkyEvents.h"

namespace Corvane::Calendar {

using std::numbers::pi;

namespace {

// Finds the Moon's phases, its nearest and farthest points, and the equinoxes and solstices. Each
// search starts from a rough date in TT, taken from a mean period or from daily samples, and Root
// or Lowest sharpens it against an Ephemeris. The Moon's events are cut to MoonYears only after
// the change to UTC, so the loops run a little past its end. The seasons go by a fixed count of
// quarters instead, from March 1900 to December 2100.
constexpr double Month = 29.530588861;  // days from new Moon to new Moon
constexpr const char *Earth = "2-3", *Moon = "2-31", *Sun = "2-0";

bool IsWithin(const Span& span, double utc) {
    return span.from <= utc && utc < span.to;
}

Event OfMoon(EventType kind, double utc, const char* name) {
    Event event;
    event.kind = kind;
    event.start = utc;
    event.selected = Moon;
    event.objects = {Moon};
    event.name = name;
    return event;
}

}  // namespace

double MeanNewMoon(int number) {
    return 2451550.09766 + Month * number;
}

double PhaseNear(double tt, int quarter) {
    const Ephemeris sky;
    const auto ahead = [&](double jd) {
        // The Moon gains about 12 degrees a day on the Sun, so this climbs from roughly -18 to +18
        // degrees over the three days. Root throws if the guess is so far off that the sign
        // doesn't change.
        return Wrapped(sky.LongitudeBetween(Body::Moon, Body::Sun, jd) - quarter * pi / 2);
    };
    return Root(ahead, tt - 1.5, tt + 1.5);
}

Events MoonPhases() {
    constexpr std::pair<EventType, const char*> Quarters[] = {
        {EventType::NewMoon, "NewMoon_NAME"},
        {EventType::FirstQuarterMoon, "FirstQuarterMoon_NAME"},
        {EventType::FullMoon, "FullMoon_NAME"},
        {EventType::LastQuarterMoon, "LastQuarterMoon_NAME"}};
    Events events;
    // Number -1 is the mean new Moon of December 1999. For number 0, quarter 2 is guessed at
    // 2451550.09766 + 14.76529 = 2451564.86295.
    for (int number = -1; MeanNewMoon(number) < MoonYears.to + 2; ++number)
        for (int quarter = 0; quarter < 4; ++quarter) {
            const double utc = ToUtc(PhaseNear(MeanNewMoon(number) + quarter * Month / 4, quarter));
            if (IsWithin(MoonYears, utc))
                events.push_back(OfMoon(Quarters[quarter].first, utc, Quarters[quarter].second));
        }
    return events;
}

Events MoonDistances() {
    const Ephemeris sky;
    const auto distance = [&](double tt) { return sky.FromEarth(Body::Moon, tt).magnitude(); };
    Events events;
    double before = distance(MoonYears.from - 3), now = distance(MoonYears.from - 2);
    for (double tt = MoonYears.from - 2; tt < MoonYears.to + 2; ++tt) {
        const double next = distance(tt + 1);
        // Strict on one side only, so two equal samples in a row give one event, not two or none.
        const bool isNear = now < before && now <= next, isFar = now > before && now >= next;
        before = now;
        now = next;
        if (!isNear && !isFar)
            continue;
        const double sign = isNear ? 1 : -1;
        // Lowest finds only minima, so the distance is negated for the farthest point. The turn
        // lies within a day of the sample; 0.1 is to spare.
        const double moment =
            Lowest([&](double jd) { return sign * distance(jd); }, tt - 1.1, tt + 1.1);
        if (!IsWithin(MoonYears, ToUtc(moment)))
            continue;
        Event event = isNear ? OfMoon(EventType::MoonAtPerigee, ToUtc(moment), "MoonAtPerigee_NAME")
                             : OfMoon(EventType::MoonAtApogee, ToUtc(moment), "MoonAtApogee_NAME");
        event.text = isNear ? "EVENT_MoonAtPerigee_TEXT" : "EVENT_MoonAtApogee_TEXT";
        event.values = {std::round(distance(moment))};
        events.push_back(event);
    }
    return events;
}

Events Seasons() {
    constexpr std::pair<EventType, const char*> Names[] = {
        {EventType::Equinox, "EVENT_MarchEquinox"},
        {EventType::Solstice, "EVENT_JuneSolstice"},
        {EventType::Equinox, "EVENT_SeptemberEquinox"},
        {EventType::Solstice, "EVENT_DecemberSolstice"}};
    constexpr double Year = 365.2422, MarchEquinox = 2451623.8;  // of 2000
    const Ephemeris sky;
    Events events;
    for (int quarter = -400; quarter < 404; ++quarter) {
        // Adding 400 keeps the remainder from being negative: quarter -1 gives 399 % 4 = 3, the
        // December solstice of 1999.
        const int season = (quarter + 400) % 4;
        const auto longitude = [&](double tt) {
            return Wrapped(Longitude(sky.Apparent(Body::Sun, tt)) - season * pi / 2);
        };
        const double near = MarchEquinox + quarter * Year / 4;
        Event event;
        event.kind = Names[season].first;
        event.start = ToUtc(Root(longitude, near - 5, near + 5));
        event.selected = Sun;
        event.objects = {Sun, Earth};
        event.name = Names[season].second;
        event.text = event.name + "_TEXT";
        events.push_back(event);
    }
    return events;
}

}  // namespace Corvane::Calendar
