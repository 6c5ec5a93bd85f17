// Pictures of ways: orbits from above, distances and flights.

#include <algorithm>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tools/infographics/Pictures.h"
#include "tools/missions/Bodies.h"

namespace Corvane::Infographics {

using MathLib::Vector3D;
using Missions::Path;
using Sky::Objects;
using Sky::SolarObject;

namespace {

// A Julian date that stands for the present, so that the pictures don't depend on the day on which
// they are drawn.
constexpr double Now = 2461041.5;  // 2026
// The room for a drawing, 151 by 114 points: what a narrow cell shows, less a margin of 7 at the
// sides and 8 above and below.
constexpr double Narrow = Svg::Narrow - 14, High = Svg::Height - 16;

const std::vector<std::string> Planets{"Mercury", "Venus",  "Earth",   "Mars", "Jupiter",
                                       "Saturn",  "Uranus", "Neptune", "Pluto"};

/// Pluto swings around a point between itself and its moon.
const SolarObject& CarrierOf(const std::string& tag) {
    const SolarObject* body =
        Objects::Instance().SolarObjectByTag(tag == "Pluto" ? "PlutoSystem" : tag);
    // Callers get a reference and need no check of their own.
    if (!body)
        throw Engine::ArgumentError("there is no body " + tag);
    return *body;
}

Vector3D PlaceOf(const SolarObject& body, double jd) {
    // Relative to the Sun. Ways around another body come from subtracting two such places of the
    // same date.
    return Missions::FromScene(body.baseObject->GetHeliocentricEclipticPosition(jd, false));
}

/// Looks down on a plane: kilometres become points of the picture.
class Map {
public:
    /// With two directions that lie in the plane, at right angles.
    Map(const Vector3D& across, const Vector3D& up) : across_(across), up_(up) {}
    static Map OfEcliptic() { return {{1, 0, 0}, {0, 1, 0}}; }
    /// The plane in which a way runs.
    static Map Of(const Path& way, double jd, double period) {
        const Vector3D first = way(jd).normalized();
        // A quarter of a period lies between the two places, as half of one would give opposite
        // directions and no plane. The normal follows the motion, so the body starts at the right
        // and runs anticlockwise.
        const Vector3D normal = Vector3D::Cross(first, way(jd + period / 4)).normalized();
        return {first, Vector3D::Cross(normal, first)};
    }

    double scale = 1;  // points for a km
    Point middle;      // km that lie in the middle of the picture

    Point Flat(const Vector3D& place) const {
        // Drops the height above the plane. The second value is negated because y grows downwards
        // in the picture.
        return {Vector3D::Dot(place, across_), -Vector3D::Dot(place, up_)};
    }
    // Needs `scale` and `middle`, so both have to be set before anything is placed or drawn.
    Point At(const Vector3D& place) const { return Svg::Middle + (Flat(place) - middle) * scale; }
    std::vector<Point> Draw(const Path& way, double from, double to, int steps = 240) const {
        std::vector<Point> points;
        // Includes both ends, which gives 241 points by default and closes the curve when the time
        // is a whole period.
        for (int i = 0; i <= steps; ++i)
            points.push_back(At(way(from + (to - from) * i / steps)));
        return points;
    }
    /// Brings all of these into view.
    void Fit(const std::vector<Vector3D>& places) {
        // There must be at least one place.
        Point least = Flat(places.front()), most = least;
        for (const Vector3D& place : places) {
            const Point p = Flat(place);
            least = {std::min(least.x, p.x), std::min(least.y, p.y)};
            most = {std::max(most.x, p.x), std::max(most.y, p.y)};
        }
        middle = (least + most) * 0.5;
        // The tighter direction decides: 300 km by 100 km gives the smaller of 151 / 300 and 114 /
        // 100, about 0.5 points for a km. The places must differ in at least one direction.
        scale = std::min(Narrow / (most.x - least.x), High / (most.y - least.y));
    }

private:
    Vector3D across_, up_;
};

/// Itself and all that go round the same body at distances that one picture can show.
std::vector<std::string> NeighboursOf(const Figures::Body& body, const std::string& centre,
                                      const std::map<std::string, Figures::Body>& bodies) {
    constexpr double Near = 2.2, Tiny = 0.12;  // of its own distance
    const auto isShown = [&](const std::string& tag) {
        // Seen from the Earth, Mars at 1.52 times its distance is shown and Jupiter at 5.2 is not.
        // Both bodies need a known orbit here.
        const double share = *bodies.at(tag).orbit / *body.orbit;
        return tag != body.tag && share > Tiny && share < Near;
    };
    // The body itself comes first and without a test; isShown leaves it out so that it isn't
    // listed twice.
    std::vector<std::string> tags{body.tag};
    if (centre == "Sun") {
        std::ranges::copy_if(Planets, std::back_inserter(tags), isShown);
        return tags;
    }
    const SolarObject& planet = *Objects::Instance().SolarObjectByTag(centre);
    for (const auto& [tag, other] : bodies) {
        const SolarObject* moon = Objects::Instance().SolarObjectByTag(tag);
        // The distance is compared last, when the other is known to be a moon of this planet.
        if (moon->IsMoon && moon->baseObject->Parent(Now) == planet.baseObject.get() &&
            isShown(tag))
            tags.push_back(tag);
    }
    return tags;
}

std::string CentreOf(const std::string& tag) {
    if (tag == "Charon")
        return "Pluto";
    const SolarObject& body = CarrierOf(tag);
    // Pluto counts among the planets, whatever its carrier is marked as.
    return body.IsMoon && tag != "Pluto" ? body.baseObject->ParentName(Now) : "Sun";
}

}  // namespace

/// From above among those of its neighbours.
void Pictures::DrawOrbit(Svg& svg, const Figures::Body& body) {
    const std::string centre = CentreOf(body.tag);
    const SolarObject& middle = *Objects::Instance().SolarObjectByTag(centre);
    const auto wayOf = [&](const std::string& tag) -> Path {
        // Looks the body up once, when the way is made, and not again for each date.
        return [&middle, &other = CarrierOf(tag)](double jd) {
            return PlaceOf(other, jd) - PlaceOf(middle, jd);
        };
    };
    const auto periodOf = [](const std::string& tag) {
        return CarrierOf(tag).baseObject->Period(Now);
    };
    const auto tags = NeighboursOf(body, centre, bodies_);
    // Planets share the ecliptic. A moon is seen from straight above its own orbit, and its
    // neighbours are projected onto that plane.
    Map map =
        centre == "Sun" ? Map::OfEcliptic() : Map::Of(wayOf(body.tag), Now, periodOf(body.tag));
    // Sixty places along each orbit, spread over its own period, are enough to find the space that
    // all of them need.
    std::vector<Vector3D> places;
    for (const std::string& tag : tags)
        for (int i = 0; i < 60; ++i)
            places.push_back(wayOf(tag)(Now + periodOf(tag) * i / 60));
    map.Fit(places);
    // Ways are relative to the central body, so it lies at the origin, which need not be the
    // middle of the picture.
    const Point inside = map.At({});

    // The layers begin here: the neighbours' orbits, the body's own, the centre, the neighbours
    // and at last the body.
    for (const std::string& tag : tags)
        if (tag != body.tag)
            svg.Path(map.Draw(wayOf(tag), Now, Now + periodOf(tag)), Ink::Faint, 1.3);
    svg.Path(map.Draw(wayOf(body.tag), Now, Now + periodOf(body.tag)), Ink::Accent, 2.2);
    if (centre == "Sun")
        svg.Disc(inside, 7, "url(#glow)");
    else
        Portrait(svg, centre, inside, std::max(2.5, Body(centre).radius * map.scale));
    for (const std::string& tag : tags)
        if (tag != body.tag)
            svg.Disc(map.At(wayOf(tag)(Now)), 2.2, Ink::Muted);
    const Point place = map.At(wayOf(body.tag)(Now));
    // A disc in the colour of the ground leaves a gap of 1.5 points between the portrait and the
    // lines around it.
    svg.Disc(place, 7.5, Ink::Ground);
    Portrait(svg, body.tag, place, 6);
}

/// The Moon stands thirty Earths away, the Sun behind Venus and Mercury.
void Pictures::DrawWayToEarth(Svg& svg, const Figures::Body& body) {
    constexpr double X = Svg::Middle.x, Y = Svg::Middle.y, Half = Narrow / 2;
    if (body.tag == "Moon") {
        // The distance of the centres and both radii together fill the whole width, so the outer
        // rims touch its ends. With about 392,500 km on 151 points the Earth's radius is 2.5
        // points and the Moon's 0.7.
        const double scale = 2 * Half / (*body.orbit + Body("Earth").radius + body.radius);
        const double earth = Body("Earth").radius * scale, moon = body.radius * scale;
        const double from = X - Half + earth, to = X + Half - moon;
        // Empty Earths stand side by side, one diameter apart. The first touches the Earth, and
        // the last ends before the Moon's rim.
        for (double x = from + 2 * earth; x < to - moon - earth; x += 2 * earth)
            svg.Ring({x, Y}, earth - 0.4, Ink::Faint, 0.8);
        Portrait(svg, "Earth", {from, Y}, earth);
        Portrait(svg, "Moon", {to, Y}, moon);
        // Both once more, near enough to know them
        Portrait(svg, "Earth", {from + 14, Y - 34}, 17);
        // The enlarged Moon keeps its true size beside the enlarged Earth, about 4.6 points to 17.
        Portrait(svg, "Moon", {to - 8, Y - 34}, 17 * body.radius / Body("Earth").radius);
        svg.Line({from + 5, Y - 16}, {from, Y - earth - 2}, Ink::Muted, 1);
        svg.Line({to - 6, Y - 27}, {to, Y - moon - 2}, Ink::Muted, 1);
        // Two arrows that start in the middle make one with a head at either end.
        svg.Arrow({X, Y + 20}, {from, Y + 20}, Ink::Accent, 2);
        svg.Arrow({X, Y + 20}, {to, Y + 20}, Ink::Accent, 2);
        return;
    }
    const Point sun{X - Half + 14, Y};
    // The Earth's orbit gets 125 points. As the Sun stands 14 from the left edge, the Earth's
    // centre comes to 139 and its disc of 8 ends at 147, within the 151.
    const double scale = (2 * Half - 26) / *Body("Earth").orbit;
    for (const char* tag : {"Mercury", "Venus", "Earth"}) {
        const double distance = *Body(tag).orbit * scale;
        svg.Ring(sun, distance, Ink::Faint, 1.3);
    }
    Portrait(svg, "Sun", sun, 13);
    // Leaves 5 points free beside the Sun's disc and 3 before the Earth's.
    svg.Arrow(sun + Point{18, 0}, sun + Point{*Body("Earth").orbit * scale - 11, 0}, Ink::Accent,
              2.2);
    // Angles are in radians and, with y downwards, negative ones lie above the line to the Earth.
    // Mercury and Venus thus keep clear of the arrow.
    const auto show = [&](const char* tag, double angle, double radius) {
        const double distance = *Body(tag).orbit * scale;
        const Point place = sun + Point{distance * std::cos(angle), distance * std::sin(angle)};
        Portrait(svg, tag, place, radius);
    };
    show("Mercury", -0.7, 4);
    show("Venus", 0.45, 6);
    show("Earth", 0, 8);
}

// --- Flights ---

namespace {

const Sky::MissionSolarObject& FlightOf(const std::string& tag) {
    for (const auto* flight : Objects::Instance().missionObjects)
        if (flight->idString == tag)
            return *flight;
    throw Engine::ArgumentError("nobody flies as " + tag);
}

// A body that a flight comes to, with the date at which it is marked. `stays` tells DrawFlight
// that the way ends there and isn't drawn any further if this is the last one.
struct Meeting {
    const SolarObject* body;
    double jd;
    bool stays;
};

/// Bodies that it comes to, in their order.
std::vector<Meeting> MeetingsOf(const std::string& tag) {
    std::vector<Meeting> meetings;
    for (const Sky::MissionData& mission : Sky::MissionDataProvider::Instance().AllMissions()) {
        if (std::to_string(mission.RealID()) != tag)
            continue;
        for (const Sky::ObjectLink& link : mission.tagLinks)
            for (const SolarObject* body : Objects::Instance().solarObjects)
                if (body->objString == link.objID) {
                    // More than a day is a stay, dated by its beginning; anything shorter is a
                    // passage, dated by its middle. A link from 100 to 100.6 gives 100.3, one from
                    // 100 to 400 gives 100.
                    const bool stays = link.endJD - link.startJD > 1;
                    meetings.push_back(
                        {body, stays ? link.startJD : (link.startJD + link.endJD) / 2, stays});
                }
        // Some end in the moment in which they arrive.
        if (meetings.empty() && mission.OrbitData)
            meetings.push_back(
                {Objects::Instance().FindSolarObjectById(mission.OrbitData->ParentID),
                 mission.stopJD, true});
    }
    // What ends at a body has no stay there.
    std::ranges::sort(meetings, {}, &Meeting::jd);
    // DrawFlight relies on the order by date: it takes the last entry for the end of the way.
    return meetings;
}

}  // namespace

/// Its way among the planets, or around the Earth.
void Pictures::DrawFlight(Svg& svg, const Figures::Craft& craft) {
    const auto& flight = FlightOf(craft.tag);
    const auto meetings = MeetingsOf(craft.tag);
    const SolarObject& sun = *Objects::sun();
    const SolarObject& earth = *Objects::earth();
    const SolarObject& moon = *Objects::moon();
    // A mission that goes on longer is drawn up to the present.
    const double launch = flight.LaunchJD(), stop = std::min(flight.StopJD(), Now);
    // Also true without any meeting, which makes such a flight one around the Earth.
    const bool isAtHome = std::ranges::all_of(meetings, [&](const Meeting& meeting) {
        return meeting.body == &earth || meeting.body == &moon;
    });
    const SolarObject& centre = isAtHome ? earth : sun;
    const Path way = [&](double jd) {
        return Missions::FromScene(flight.baseObject->GetHeliocentricEclipticPosition(jd, false)) -
               PlaceOf(centre, jd);
    };
    const auto wayOf = [&](const SolarObject& body) -> Path {
        return [&](double jd) { return PlaceOf(body, jd) - PlaceOf(centre, jd); };
    };
    const bool goesToMoon = std::ranges::count(meetings, &moon, &Meeting::body) > 0;
    if (isAtHome && !goesToMoon) {
        // Without the way up and down
        const double from = launch + 0.015;
        // One turn, or less if the flight is shorter. The first 22 minutes and the last 29 are
        // left out.
        const double period = std::min(flight.baseObject->Period(from), stop - 0.02 - from);
        Map map = Map::Of(way, from, period);
        double reach = 0;
        for (int i = 0; i < 60; ++i)
            reach = std::max(reach, way(from + period * i / 60).magnitude());
        // The Earth has to stay in the middle, so only the scale is set and Fit isn't used. The
        // farthest place comes to lie 52 points from the centre.
        map.scale = (High / 2 - 5) / reach;
        Portrait(svg, "Earth", Svg::Middle, Body("Earth").radius * map.scale);
        svg.Path(map.Draw(way, from, from + period), Ink::Warm, 2);
        svg.Disc(map.At(way(from + period * 0.1)), 4, Ink::White);
        return;
    }

    double end = meetings.empty() ? stop : meetings.back().jd;
    constexpr int Steps = 1500;
    double reach = 0;
    // Begins with the origin, so that Fit keeps the central body in view. It isn't part of the
    // way.
    std::vector<Vector3D> places{{}};
    for (int i = 0; i <= Steps; ++i) {
        places.push_back(way(launch + (end - launch) * i / Steps));
        reach = std::max(reach, places.back().magnitude());
    }
    // Past its last body it flies on: for some years, or out of the picture.
    constexpr double Longest = 6 * 365.25, Step = 5, Away = 1.25;
    // Only after a passage. The limit is worked out once, before `end` moves: six years on, or the
    // stop if that comes first.
    if (!meetings.empty() && !meetings.back().stays)
        for (const double last = std::min(stop, end + Longest); end + Step < last; end += Step) {
            places.push_back(way(end + Step));
            // The place that crosses the limit stays in the list, so the view is fitted to it as
            // well.
            if (places.back().magnitude() > Away * reach)
                break;
        }
    Map map = Map::OfEcliptic();
    // Fitted to the flight and the central body alone; the orbits of planets may run out of the
    // picture.
    map.Fit(places);

    // Bodies whose orbits are drawn, each once even if it is met again. Moons appear only in
    // flights around the Earth.
    std::vector<const SolarObject*> shown;
    for (const Meeting& meeting : meetings)
        if (meeting.body != &centre && (!meeting.body->IsMoon || isAtHome) &&
            !std::ranges::count(shown, meeting.body))
            shown.push_back(meeting.body);
    // The flight starts here, even if it never comes back.
    if (!isAtHome && !std::ranges::count(shown, &earth))
        shown.push_back(&earth);
    for (const SolarObject* body : shown)
        svg.Path(map.Draw(wayOf(*body), launch, launch + body->baseObject->Period(launch)),
                 Ink::Faint, 1.2);
    std::vector<Point> points;
    // Skips the origin, which was there for Fit.
    for (size_t i = 1; i < places.size(); ++i)
        points.push_back(map.At(places[i]));
    svg.Path(points, Ink::Warm, 1.8);
    if (isAtHome)
        Portrait(svg, "Earth", map.At({}), 11);
    else
        svg.Disc(map.At({}), 6, "url(#glow)");
    // Marks where the body itself stood at that date. Those without a portrait, or small ones,
    // become a white dot.
    const auto dot = [&](const SolarObject& body, double jd) {
        const Point place = map.At(wayOf(body)(jd));
        const std::string tag = const_cast<SolarObject&>(body).tag();
        if (bodies_.contains(tag) && !bodies_.at(tag).isSmall)
            Portrait(svg, tag, place, body.IsMoon ? 8 : 6);
        else
            svg.Disc(place, 3.2, Ink::White);
    };
    if (!isAtHome)
        dot(earth, launch);
    // Here a body met twice gets two marks. The centre and moons left out above get none.
    for (const Meeting& meeting : meetings)
        if (std::ranges::count(shown, meeting.body))
            dot(*meeting.body, meeting.jd);
}

}  // namespace Corvane::Infographics
