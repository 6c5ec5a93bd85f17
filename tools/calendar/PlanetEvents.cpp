// What the planets do in the Earth's sky.

#include <algorithm>
#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "tools/calendar/Ephemeris.h"
#include "tools/calendar/Search.h"
#include "tools/calendar/SkyEvents.h"

namespace Corvane::Calendar {

using std::numbers::pi;

namespace {

// Searches two centuries for oppositions, greatest elongations, closest approaches, perihelia,
// meetings of planets and transits. The pattern is the same throughout: sample a quantity at even
// steps, let Root or Lowest sharpen the date in TT where the samples turn or change sign, build
// the event with Make, and keep it if its UTC start is in TwoCenturies. Sampling goes beyond both
// ends, so that events near the border are bracketed before that last test decides. Conjunctions
// builds one table of directions, which the searches for pairs and triples share. Events come out
// by group and body, not by date.
constexpr double Degree = pi / 180;
constexpr double AU = Astronomy::AstroConstants::KmPerAu;

double Rounded(double value, int decimals) {
    const double scale = std::pow(10, decimals);
    return std::round(value * scale) / scale;
}

std::string ObjectId(Body body) {
    if (body == Body::Pluto)
        return "2-91";  // "2-9" is the centre that it shares with Charon.
    // The numbers of Body become part of the ids, so renumbering that enum would change the
    // events.
    return "2-" + std::to_string(static_cast<int>(body));
}

/// Its id ends with the numbers of its objects.
Event Make(EventType kind, double tt, const std::vector<Body>& bodies, const std::string& name) {
    Event event;
    event.kind = kind;
    event.start = ToUtc(tt);
    for (const Body body : bodies) {
        event.objects.push_back(ObjectId(body));
        // Cuts off the kind and the dash: Pluto's 2-91 adds _91. The order of the bodies therefore
        // shapes the mark, and the first one is selected unless the caller changes it.
        event.mark += "_" + event.objects.back().substr(2);
    }
    event.selected = event.objects.front();
    event.name = "EVENT_" + name;
    event.text = event.name + "_TEXT";
    return event;
}

bool IsInCalendar(const Event& event) {
    // Only the start counts: a transit that begins before the end of the span stays, even if it
    // ends after it.
    return TwoCenturies.from <= event.start && event.start < TwoCenturies.to;
}

/// Calls `found` with each date at which the quantity is less than before and after.
template <class Found>
void ForEachLowest(const Quantity& quantity, double step, const Found& found) {
    // The step must be short enough that a dip can't pass between samples. Samples 5, 3, 3, 4 give
    // one date: the first 3 is below 5 and not above its neighbour, the second isn't below the
    // first. The search span is slightly wider than the two steps around the sample, so the lowest
    // point isn't right at its edge.
    const double first = TwoCenturies.from - 2 * step;
    double before = quantity(first - step), now = quantity(first);
    for (double tt = first; tt < TwoCenturies.to + 2 * step; tt += step) {
        const double next = quantity(tt + step);
        if (now < before && now <= next)
            found(Lowest(quantity, tt - 1.05 * step, tt + 1.05 * step));
        before = now;
        now = next;
    }
}

}  // namespace

Events Oppositions() {
    constexpr double Step = 15;  // days
    const Ephemeris sky;
    Events events;
    for (const Body body :
         {Body::Mars, Body::Jupiter, Body::Saturn, Body::Uranus, Body::Neptune, Body::Pluto}) {
        // Zero when Sun and planet are half a turn apart in longitude, negative before that and
        // positive after.
        const auto past = [&](double tt) {
            return Wrapped(sky.LongitudeBetween(Body::Sun, body, tt) - pi);
        };
        // One step ahead of the span and anew for each body, so the first comparison has a true
        // predecessor.
        double last = past(TwoCenturies.from - Step);
        for (double tt = TwoCenturies.from; tt < TwoCenturies.to + Step; tt += Step) {
            const double now = past(tt);
            // The Sun gains on the planet; where the angle jumps back, both stand together.
            if (last < 0 && now >= 0 && now - last < pi) {
                // The test above has just seen the sign change between these two dates, which is
                // what Root demands.
                const double moment = Root(past, tt - Step, tt);
                Event event = Make(EventType::Opposition, moment, {body}, "Opposition");
                event.values = FarDistance(sky.FromEarth(body, moment).magnitude());
                if (IsInCalendar(event))
                    events.push_back(event);
            }
            last = now;
        }
    }
    return events;
}

Events Elongations() {
    const Ephemeris sky;
    Events events;
    for (const Body body : {Body::Mercury, Body::Venus}) {
        // The greatest angle from the Sun is wanted, but the search finds minima: hence the minus,
        // which is taken back for the value. An angle of 0.4712 radians is given as 27.0 degrees.
        const auto nearness = [&](double tt) { return -sky.Angle(body, Body::Sun, tt); };
        ForEachLowest(nearness, body == Body::Mercury ? 3 : 8, [&](double tt) {
            // A planet ahead of the Sun in longitude stands east of it and sets after it.
            const bool isEvening = sky.LongitudeBetween(body, Body::Sun, tt) > 0;
            Event event = Make(EventType::Elongation, tt, {body},
                               isEvening ? "EveningElongation" : "MorningElongation");
            event.values = {Rounded(-nearness(tt) / Degree, 1)};
            if (IsInCalendar(event))
                events.push_back(event);
        });
    }
    return events;
}

Events ClosestApproaches() {
    const Ephemeris sky;
    Events events;
    for (const Body body : {Body::Venus, Body::Mars}) {
        // Sought on its own rather than taken from the oppositions: as the orbits are not circles,
        // Mars can be nearest some days before or after its opposition.
        const auto distance = [&](double tt) { return sky.FromEarth(body, tt).magnitude(); };
        ForEachLowest(distance, 10, [&](double tt) {
            Event event = Make(EventType::ClosestApproach, tt, {body}, "ClosestApproach");
            event.values = FarDistance(distance(tt));
            if (IsInCalendar(event))
                events.push_back(event);
        });
    }
    return events;
}

Events Perihelia() {
    const Ephemeris sky;
    Events events;
    for (const Body body : {Body::Earth, Body::Mars}) {
        // The same search as for the closest approaches, but measured from the Sun, which gives
        // one date in each revolution.
        const auto distance = [&](double tt) { return sky.FromSun(body, tt).magnitude(); };
        ForEachLowest(distance, 10, [&](double tt) {
            Event event = Make(EventType::Perihelion, tt, {body}, "Perihelion");
            event.values = FarDistance(distance(tt));
            if (IsInCalendar(event))
                events.push_back(event);
        });
    }
    return events;
}

namespace {

// The order matters: it runs outward from the Sun, the indices of Tracks refer to it, and the last
// object of a pair or triple, which gets selected, is the outermost.
constexpr Body Planets[] = {Body::Mercury, Body::Venus,  Body::Mars,   Body::Jupiter,
                            Body::Saturn,  Body::Uranus, Body::Neptune};

/// Directions of all planets in the Earth's sky at even steps, to find out where to look closely.
class Tracks {
public:
    static constexpr double Step = 2;  // days

    // Done once, so that 21 pairs and 35 triples can be compared without asking the ephemeris
    // again for each. The directions only tell which days are worth a look; dates and angles of
    // the events come from sky.Angle.
    Tracks(const Ephemeris& sky) {
        for (double tt = First; tt < TwoCenturies.to + 2 * Step; tt += Step) {
            const Vector3D earth = sky.FromSun(Body::Earth, tt);
            std::vector<Vector3D> directions;
            for (const Body body : Planets)
                directions.push_back((sky.FromSun(body, tt) - earth).normalized());
            days_.push_back(std::move(directions));
        }
    }

    // Sample number `day` belongs to First + day * Step. AddPairs and AddTriples turn indices back
    // into dates this way.
    static constexpr double First = TwoCenturies.from - 2 * Step;
    size_t Size() const { return days_.size(); }
    double Angle(size_t day, size_t a, size_t b) const {
        return Vector3D::Angle(days_[day][a], days_[day][b]);
    }

private:
    std::vector<std::vector<Vector3D>> days_;
};

/// Of the smallest circle around three places in the sky, from the angles between them.
double CircleAround(double a, double b, double c) {
    if (a < b)
        std::swap(a, b);
    if (a < c)
        std::swap(a, c);
    // With the widest angle in a, a right or obtuse triangle fits into the circle that has a as
    // its diameter: 3, 4, 5 gives 5. This also takes care of three places in a line, whose area
    // would be zero below.
    if (a * a >= b * b + c * c)
        return a;
    // Heron's formula for the area, then the diameter of the circle through all three corners.
    // Sides 2, 2, 2 give s = 3, an area of 1.732 and a diameter of 2.309. It is plane geometry,
    // good for the small angles that matter here.
    const double s = (a + b + c) / 2;
    return a * b * c / (2 * std::sqrt(s * (s - a) * (s - b) * (s - c)));
}

bool IsFarFromSun(const Ephemeris& sky, std::initializer_list<Body> bodies, double tt) {
    constexpr double Lost = 12 * Degree;  // in its light
    return std::ranges::all_of(bodies,
                               [&](Body body) { return sky.Angle(body, Body::Sun, tt) >= Lost; });
}

void AddPairs(const Ephemeris& sky, const Tracks& tracks, Events& events) {
    constexpr double Near = 2 * Degree;
    for (size_t a = 0; a < std::size(Planets); ++a)
        for (size_t b = a + 1; b < std::size(Planets); ++b)
            for (size_t day = 1; day + 1 < tracks.Size(); ++day) {
                const double now = tracks.Angle(day, a, b);
                // Samples are two days apart, so the limit is looser here than for the event. A
                // pair that passes at 1.5 degrees, moving 2 degrees a day, shows 2.5 a day off its
                // closest moment. The exact limit follows once the date is sharp.
                if (now > 3 * Near || now >= tracks.Angle(day - 1, a, b) ||
                    now > tracks.Angle(day + 1, a, b))
                    continue;
                const auto angle = [&](double tt) { return sky.Angle(Planets[a], Planets[b], tt); };
                const double middle = Tracks::First + day * Tracks::Step;
                const double tt =
                    Lowest(angle, middle - 1.1 * Tracks::Step, middle + 1.1 * Tracks::Step);
                if (angle(tt) >= Near || !IsFarFromSun(sky, {Planets[a], Planets[b]}, tt))
                    continue;
                Event event =
                    Make(EventType::Conjunction, tt, {Planets[a], Planets[b]}, "Conjunction");
                event.selected = event.objects.back();  // The staged view is as wide as its orbit.
                // A very close meeting would round to zero: 0.003 degrees is given as 0.01.
                event.values = {std::max(0.01, Rounded(angle(tt) / Degree, 2))};
                if (IsInCalendar(event))
                    events.push_back(event);
            }
}

/// The narrowest moment of each time that three planets stand together.
void AddTriples(const Ephemeris& sky, const Tracks& tracks, Events& events) {
    constexpr double Near = 5 * Degree;
    const auto add = [&](size_t a, size_t b, size_t c, size_t day) {
        const auto circle = [&](double tt) {
            return CircleAround(sky.Angle(Planets[a], Planets[b], tt),
                                sky.Angle(Planets[b], Planets[c], tt),
                                sky.Angle(Planets[a], Planets[c], tt));
        };
        // It has corners, where the widest pair changes: shrink the span, and don't ask for slopes.
        double from = Tracks::First + (day - 1.0) * Tracks::Step, to = from + 2 * Tracks::Step;
        // Each pass drops the third next to the worse of two inner points, so 4 days shrink below
        // 1e-4, about 9 seconds, in 27 passes. This counts on a single dip within the span.
        while (to - from > 1e-4) {
            const double third = (to - from) / 3;
            if (circle(from + third) < circle(to - third))
                to -= third;
            else
                from += third;
        }
        if (!IsFarFromSun(sky, {Planets[a], Planets[b], Planets[c]}, from))
            return;
        Event event = Make(EventType::Conjunction, from, {Planets[a], Planets[b], Planets[c]},
                           "TripleConjunction");
        event.selected = event.objects.back();
        event.values = {Rounded(circle(from) / Degree, 1)};
        if (IsInCalendar(event))
            events.push_back(event);
    };
    for (size_t a = 0; a < std::size(Planets); ++a)
        for (size_t b = a + 1; b < std::size(Planets); ++b)
            for (size_t c = b + 1; c < std::size(Planets); ++c) {
                double narrowest = Near;
                // Zero means that no meeting is open. It can't be mistaken for a day, since the
                // loop starts at 1.
                size_t best = 0;
                for (size_t day = 1; day + 1 < tracks.Size(); ++day) {
                    const double ab = tracks.Angle(day, a, b);
                    // The circle is never smaller than any of the three angles, so a wide first
                    // pair settles it without the other two.
                    const double circle = ab >= Near ? ab
                                                     : CircleAround(ab, tracks.Angle(day, b, c),
                                                                    tracks.Angle(day, a, c));
                    // Circles of 6, 4, 3, 4.5 and 5.2 degrees open a meeting at 4, move the best
                    // day to 3 and add the event at 5.2. Several dips without leaving the 5
                    // degrees in between count as one meeting.
                    if (circle < narrowest) {
                        narrowest = circle;
                        best = day;
                    } else if (circle >= Near && best != 0) {
                        add(a, b, c, best);
                        // Without this, the next meeting would have to be narrower than this one
                        // to be noticed.
                        narrowest = Near;
                        best = 0;
                    }
                }
            }
}

void AddTransits(const Ephemeris& sky, Events& events) {
    constexpr double SunRadius = 696000;  // km
    for (const auto& [body, radius] : {std::pair(Body::Mercury, 2439.7), {Body::Venus, 6051.8}}) {
        const auto angle = [&](double tt) { return sky.Angle(body, Body::Sun, tt); };
        // Outside the Sun's disc by
        const auto outside = [&](double tt) {
            // Zero when the two discs touch from outside, so its roots are the first and the last
            // contact. At a distance of 1 AU the Sun's part is about 0.27 degrees.
            return angle(tt) - std::asin(SunRadius / sky.Apparent(Body::Sun, tt).magnitude()) -
                   std::asin(radius / sky.Apparent(body, tt).magnitude());
        };
        ForEachLowest(angle, 4, [&](double middle) {
            // The angle is also least when the planet passes behind the Sun, but then it is more
            // than 1 AU away.
            const bool isBefore = sky.FromEarth(body, middle).magnitude() < 0.8 * AU;
            if (!isBefore || outside(middle) >= 0)
                return;
            // The discs overlap in the middle and are apart half a day earlier and later, as a
            // transit takes hours: each half has its change of sign.
            const double from = Root(outside, middle - 0.5, middle);
            const double to = Root(outside, middle, middle + 0.5);
            Event event = Make(EventType::Conjunction, from, {body, Body::Sun}, "Transit");
            event.end = ToUtc(to);
            event.middle = ToUtc(middle);
            event.values = {Rounded((to - from) * 24, 1)};
            if (IsInCalendar(event))
                events.push_back(event);
        });
    }
}

}  // namespace

Events Conjunctions() {
    const Ephemeris sky;
    const Tracks tracks(sky);
    Events events;
    AddPairs(sky, tracks, events);
    AddTriples(sky, tracks, events);
    AddTransits(sky, events);
    return events;
}

}  // namespace Corvane::Calendar
