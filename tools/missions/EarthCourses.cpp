// Flights that begin or end at the Earth and don't get far from it.

#include <cmath>
#include <numbers>

#include "astronomy/motion/LagrangeBodyMath.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "tools/missions/Course.h"

namespace Corvane::Missions {

using MathLib::MathEx::Deg2Rad;

namespace {

constexpr double Pi = std::numbers::pi;
// The height above the ground from which ToMoon, PastMoon and ToSunPoint set out.
constexpr double ParkingHeight = 300;  // km

// Holds only for a v that is square to the pole, since the part along the pole is left out; the
// callers take both from the same state. Positive angles go the way that state moves.
Vector3D Turned(const Vector3D& v, const Vector3D& pole, double angle) {
    return v * std::cos(angle) + Vector3D::Cross(pole, v) * std::sin(angle);
}

/// The Moon around the Earth's centre.
State MoonState(double jd) {
    // Static, so that the two bodies are made once, though paths ask for this state at date after
    // date. StateOn gets the velocity from the place as a function of the date.
    static const Body earth("Earth"), moon("Moon");
    return StateOn([](double date) { return moon.At(date) - earth.At(date); }, jd);
}

// Seen from the tip of the pole, the motion is counterclockwise. r and v must not lie on one line,
// or they span no plane.
Vector3D PoleOf(const State& state) {
    return Vector3D::Cross(state.r, state.v).normalized();
}

}  // namespace

Course ToMoon(const Plan& plan) {
    const BarRow& row = plan.Row("moonflight");
    const Body earth("Earth"), moon("Moon");
    const double startJD = plan.Date(plan.Row("table"), 3), endJD = row.Date(1);
    const State target = MoonState(endJD);
    const Vector3D pole = PoleOf(target), towards = target.r.normalized();
    std::vector<Stop> stops(2);
    stops[0].jd = startJD;
    stops[1].body = moon;
    stops[1].jd = endJD;
    // Nearly half round the Earth, so that it leaves almost level but already climbs
    for (double angle = 179; angle > 90; angle -= 0.25) {
        // The minus puts the start behind the Moon's direction, so that the craft goes forwards by
        // this angle. At 180 degrees the two places would not fix a plane, hence 179 at first. The
        // first angle at which the speed has an outward part is kept; if there is none, the last
        // one tried, 90.25, stays.
        stops[0].place = Turned(towards, pole, -angle * Deg2Rad) * (earth.Radius() + ParkingHeight);
        const Transfer way =
            Lambert(stops[0].place, target.r, Seconds(startJD, endJD), earth.Gravity())[0];
        if (Vector3D::Dot(way.from, stops[0].place) > 0)
            break;
    }
    const Tour tour(stops, earth);
    // The same number as nearest distance and as semi-major axis makes this orbit a circle.
    const Orbit orbit{endJD, row.Number(2), row.Number(2), row.Number(3)};
    const Attitude attitude =
        ArrivalAttitude(moon, endJD, tour.Incoming(1), orbit.nearest, orbit.inclination);
    const Path way = [tour](double jd) { return tour.At(jd); };
    return {.path = Arrive(tour, way, attitude, orbit), .neighbours = {earth, moon}};
}

Course AroundEarth(const Plan& plan) {
    const Body earth("Earth");
    const BarRow& towards = plan.Row("towards");
    const Body target(towards.Text(1));
    const double targetJD = towards.Date(2);
    // From the target to the Earth, so that the far end, opposite the nearest point, lies towards
    // the target.
    const Vector3D nearest = (earth.At(targetJD) - target.At(targetJD)).normalized();
    const Vector3D north = earth.Pole(targetJD);
    // Of the planes that hold this line, this pole picks the one with the least tilt against the
    // Earth's equator.
    const Vector3D pole = (north - nearest * Vector3D::Dot(north, nearest)).normalized();
    const BarRow& end = plan.Row("end");
    // The path stays empty here, as the ellipses tell the whole flight; ToMoonPoint sets one
    // afterwards.
    Course course;
    course.ellipses =
        EllipsesOf(earth, {nearest, pole}, ReadOrbits(plan, earth), end.Date(1), end.Size() > 2);
    course.neighbours = {earth};
    return course;
}

namespace {

/// Loops around the point where the Moon's and the Earth's pulls are even, `distance` km behind the
/// Moon; as seen from it.
Path LoopsBesideMoon(double distance, double loopJD) {
    constexpr double LoopDays = 14.7, LoopSize = 30000;  // km
    return [=](double jd) {
        const State state = MoonState(jd);
        // Made anew for each date, so the loops turn with the Moon around the Earth.
        const Vector3D out = state.r.normalized(), pole = PoleOf(state);
        // Zero at loopJD, when the craft is farthest along the outward direction: with a distance
        // of 64500 km, 64500 + 9000 = 73500. A quarter of a turn later, after 3.675 days, it is
        // 30000 km to the side. The factor 1.05 below lets the swing across the plane drift, so
        // the loops don't repeat exactly.
        const double angle = (jd - loopJD) / LoopDays * 2 * Pi;
        return out * (distance + LoopSize * 0.3 * std::cos(angle)) +
               Vector3D::Cross(pole, out) * (LoopSize * std::sin(angle)) +
               pole * (LoopSize * 0.4 * std::sin(angle * 1.05));
    };
}

/// Away from the Earth, far out and back in one wide sweep; as seen from the Earth.
Path WideSweep(const State& start, double startJD, const State& loop, double loopJD) {
    std::vector<std::pair<double, State>> points{{startJD, start}};
    const Vector3D pole = PoleOf(loop);
    // share is a part of the flight's time, and angle says how many degrees the place lies behind
    // the loop's direction. In a flight of 100 days the second point comes on day 30, 250 degrees
    // back and 1.1 million km out. The angles fall towards zero, so the sweep goes round the way
    // the loop state moves.
    const auto waypoint = [&](double share, double angle, double km) {
        points.push_back({startJD + share * (loopJD - startJD),
                          {Turned(loop.r.normalized(), pole, -angle * Deg2Rad) * km, {}}});
    };
    waypoint(0.06, 330, 420000);
    waypoint(0.3, 250, 1100000);
    waypoint(0.6, 160, 1200000);
    waypoint(0.85, 60, 700000);
    points.push_back({loopJD, loop});
    // The points between get their speeds from the neighbours on both sides, so the whole list
    // must be there first. The two ends keep the speeds they came with, which lets the sweep join
    // smoothly to what lies before and after it.
    for (size_t i = 1; i + 1 < points.size(); ++i)
        points[i].second.v = (points[i + 1].second.r - points[i - 1].second.r) /
                             Seconds(points[i - 1].first, points[i + 1].first);
    return [=](double jd) {
        size_t i = 0;
        // Finds the last stretch that has begun. With six points i stops at 4, so that i + 1
        // exists.
        while (i + 2 < points.size() && points[i + 1].first <= jd)
            ++i;
        const auto& [fromJD, a] = points[i];
        const auto& [toJD, b] = points[i + 1];
        const double h = Seconds(fromJD, toJD), u = (jd - fromJD) / (toJD - fromJD), w = 1 - u;
        // The speeds are per second while u runs from 0 to 1, so they are multiplied by h.
        return a.r * ((1 + 2 * u) * w * w) + a.v * (h * u * w * w) + b.r * (u * u * (3 - 2 * u)) -
               b.v * (h * u * u * w);
    };
}

}  // namespace

Course ToMoonPoint(const Plan& plan) {
    Course course = AroundEarth(plan);
    const Body earth("Earth"), moon("Moon");
    const BarRow& row = plan.Row("moonpoint");
    const bool isBehind = row.Integer(1) == 2;
    const double startJD = plan.Row("end").Date(1), loopJD = row.Date(2), endJD = row.Date(3);
    // Counted outwards from the Moon: the negative one puts the loops on the side towards the
    // Earth.
    const double distance = isBehind ? 64500 : -58000;
    const Path besideMoon = LoopsBesideMoon(distance, loopJD);
    // The sweep counts from the Earth and the loops from the Moon, so the Moon's place is added
    // for the state in which they meet.
    const State loop = StateOn([=](double jd) { return MoonState(jd).r + besideMoon(jd); }, loopJD);
    const Path way = WithBody(
        earth,
        WideSweep(OnEllipses(course.ellipses, earth.Gravity(), startJD), startJD, loop, loopJD));

    // Down from the loops into the last orbit: half of a narrow ellipse
    const BarRow& last = plan.Row("moonorbit");
    const double nearest = last.Number(2), farthest = last.Number(3);
    // The far end of the fall is taken at the point's mean distance: 64500 km and a nearest
    // distance of 3000 give an axis of 33750. Half its period is the time to fall.
    const double far = std::abs(distance), fallAxis = (far + nearest) / 2;
    const double fallDays = PeriodOf(fallAxis, moon.Gravity()) / SecondsPerDay / 2;
    // Opposite the craft's place when the fall begins, as half an ellipse ends across the body
    // from its start.
    const Vector3D apsis = -besideMoon(endJD - fallDays).normalized();
    const Vector3D up = PoleOf(MoonState(endJD));
    const Attitude attitude{apsis, (up - apsis * Vector3D::Dot(up, apsis)).normalized()};
    const State fall = AtPericentre(attitude.nearest, attitude.pole, nearest,
                                    -moon.Gravity() / fallAxis, moon.Gravity());
    // Spread over three days around the start of the fall, since the loops fit the far end of the
    // ellipse only roughly.
    course.path = Switch(WithBody(moon, besideMoon), OnConic(moon, fall, endJD),
                         endJD - fallDays - 2.5, endJD - fallDays + 0.5);
    // A plain cut is enough at loopJD, because the sweep ends in the very state that the loops
    // have there.
    course.path = [=, loops = course.path](double jd) { return jd < loopJD ? way(jd) : loops(jd); };
    course.neighbours.push_back(moon);

    constexpr double OrbitDays = 3650;
    // The angle between the orbit's pole and the Moon's is the inclination, here in degrees.
    const Orbit orbit{endJD, nearest, (nearest + farthest) / 2,
                      std::acos(Vector3D::Dot(attitude.pole, moon.Pole(endJD))) / Deg2Rad};
    course.moonOrbit = EllipsesOf(moon, attitude, {orbit}, endJD + OrbitDays);
    return course;
}

Course PastMoon(const Plan& plan) {
    constexpr double UsualPeriod = 11.5;  // days
    const BarRow& row = plan.Row("moonloops");
    const Body earth("Earth");
    const double startJD = plan.Date(plan.Row("table"), 3), endJD = row.Date(1);
    const State moon = MoonState(endJD);
    const Vector3D pole = PoleOf(moon);

    // Whole ellipses and a half one, from near the ground to the Moon
    const double loops = std::round((endJD - startJD) / UsualPeriod - 0.5) + 0.5;
    // The half loop makes the flight end at a far end and not at a nearest point. For 40 days, 40
    // / 11.5 is about 3.48, which gives 3.5 loops of about 11.43 days each.
    const double period = (endJD - startJD) / loops;
    const double axis = std::cbrt(earth.Gravity() * std::pow(period * SecondsPerDay / (2 * Pi), 2));
    const double nearest = earth.Radius() + ParkingHeight;
    // The nearest point lies opposite the Moon's place at endJD, so the last far end points to it.
    // The flight begins 60 seconds after this point, already climbing.
    const State start = Propagate(
        AtPericentre(-moon.r.normalized(), pole, nearest, -earth.Gravity() / axis, earth.Gravity()),
        earth.Gravity(), 60);
    constexpr double PassDistance = 9000;  // km from the Moon's centre
    const Vector3D end = moon.r - moon.r.normalized() * PassDistance;
    // How far the plain ellipse misses the point near the Moon. It is added little by little over
    // the last third of a period and is there in full at endJD.
    const Vector3D gap = end - Propagate(start, earth.Gravity(), Seconds(startJD, endJD)).r;
    const auto loop = [=](double jd) {
        return Propagate(start, earth.Gravity(), Seconds(startJD, jd)).r +
               gap * Ease(jd, endJD - period / 3, endJD);
    };
    Course course{.path = WithBody(earth, loop), .neighbours = {earth, Body("Moon")}};

    // Around the Sun: first the ellipse that touches the Earth's orbit here, then a rounder one
    const double days = row.Number(2), eccentricity = row.Number(3),
                 ahead = row.Number(4) * Deg2Rad;
    const double sunAxis = std::cbrt(SunGravity * std::pow(days * SecondsPerDay / (2 * Pi), 2));
    const State place = StateOn(course.path, endJD);
    const double distance = place.r.magnitude();
    const Vector3D ecliptic{0, 0, 1}, out = place.r / distance;
    const double speed = std::sqrt(SunGravity * (2 / distance - 1 / sunAxis));
    // A speed square to the line from the Sun makes this place the nearest or the farthest point
    // of the orbit.
    const State first{place.r, Vector3D::Cross(ecliptic, out).normalized() * speed};
    course.ellipses.push_back(EllipseAt(endJD, first, SunGravity));
    // The direction of the perihelion. If the craft is farther out than the axis, it is at the
    // aphelion, and the perihelion lies half a turn away.
    const double apsis = std::atan2(out.y, out.x) + (distance > sunAxis ? Pi : 0);
    const double lastJD = plan.Row("end").Date(1);
    for (double jd = endJD + 365.25; jd < lastJD + 365; jd += 365.25) {
        const Vector3D home = earth.At(jd);
        const double years = (jd - endJD) / 365.25;
        // The mean anomaly is close enough to the angle.
        const double angle = std::atan2(home.y, home.x) + ahead * years - apsis;
        // The angle is the Earth's direction plus the row's lead for each year, counted from the
        // perihelion. Taking off 2e sin turns it into a mean anomaly: 90 degrees with an
        // eccentricity of 0.01 become about 88.85.
        course.ellipses.push_back(
            {jd,
             {sunAxis, eccentricity, 0, 0, std::remainder(apsis, 2 * Pi),
              std::remainder(angle - 2 * eccentricity * std::sin(angle), 2 * Pi)},
             days});
    }
    return course;
}

Course ToSunPoint(const Plan& plan) {
    const BarRow &row = plan.Row("sunpoint"), &table = plan.Row("table");
    const Body earth("Earth");
    const double startJD = plan.Date(table, 3), endJD = plan.Date(table, 4);

    // Exactly where the craft will swing around the point
    const auto bodyOf = [](Sky::SolarObject* object) {
        return object->baseObject->orbits().at(0)->bodyMath;
    };
    const auto point = std::make_shared<Astronomy::LagrangeBodyMath>(
        bodyOf(Sky::Objects::sun()), bodyOf(Sky::Objects::earth()),
        Astronomy::LagrangeBodyMath::EarthToSunMassRatio, row.Number(2), row.Integer(1));
    // Takes a plain pointer, because a shared one inside the point's own function would keep the
    // point alive for ever. The copy in swing owns it for as long as the path exists.
    point->GetDeviation = [=, phase = row.Number(3), p = point.get()](double jd) {
        return p->LissajoisDeviation(jd, endJD, 100, 25, phase, 1, 1, 0.2);
    };
    const auto swing = [=](double jd) { return FromScene(point->GetPosition(jd)) - earth.At(jd); };

    // Off in its direction with just the speed that reaches it, then gently into the swing
    const Vector3D target = swing(endJD), forward = target.normalized();
    const Vector3D north = earth.Pole(startJD);
    const Vector3D pole = (north - forward * Vector3D::Dot(north, forward)).normalized();
    const double nearest = earth.Radius() + ParkingHeight;
    // The squared speed is -gravity / axis, with half the sum of the nearest and the target's
    // distance as the axis, so the far end lies just as far out as the target.
    const State start = Propagate(
        AtPericentre(-forward, pole, nearest, -2 * earth.Gravity() / (nearest + target.magnitude()),
                     earth.Gravity()),
        earth.Gravity(), 60);
    return {
        .path = Switch(OnConic(earth, start, startJD), WithBody(earth, swing), startJD + 2, endJD),
        .neighbours = {earth}};
}

Course Home(const Plan& plan) {
    const BarRow &row = plan.Row("homewards"), &table = plan.Row("table");
    const Body earth("Earth");
    const double startJD = plan.Date(table, 3), endJD = plan.Date(table, 4);
    // On the far side of the Earth from the Sun, at the row's distance from the Earth's centre.
    const Vector3D start = earth.At(startJD).normalized() * row.Number(1);
    // Asks for the direction at the arrival's date, since the ground turns with the Earth during
    // the flight.
    const Vector3D ground = earth.Direction(endJD, row.Number(2), row.Number(3)) * earth.Radius();
    const Transfer way = Lambert(start, ground, Seconds(startJD, endJD), earth.Gravity())[0];
    return {.path = OnConic(earth, {start, way.from}, startJD), .neighbours = {earth}};
}

}  // namespace Corvane::Missions
