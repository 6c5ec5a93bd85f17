/*
 * Turns the rows of a plan into a flight: a function from a Julian date to a place from the Sun,
 * with ellipses, neighbours and dates of encounters beside it. AroundSun starts with the path of a
 * tour, and each further row wraps the path so far in one that takes over later, so the order of
 * these steps matters. Switch blends one path into the next. AroundSmallBody instead adds up a
 * table of angles and reads its path from that. The paths keep copies of what they use, since they
 * outlive the locals of the functions that build them.
 */
#include "tools/missions/Course.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Missions {

using Astronomy::AstroConstants::KmPerAu;
using MathLib::MathEx::Deg2Rad;

namespace {

constexpr double Pi = std::numbers::pi;

/// The cubic curve between two states.
Vector3D Between(const State& a, const State& b, double seconds, double t) {
    // Both t and seconds count from a. At t = 0 the sum is a.r and at t = seconds it is b.r, with
    // the speeds a.v and b.v there, so curves that share a state join without a jump in place or
    // speed.
    const double u = t / seconds, w = 1 - u;
    return a.r * ((1 + 2 * u) * w * w) + a.v * (t * w * w) + b.r * (u * u * (3 - 2 * u)) -
           b.v * (seconds * u * u * w);
}

/// From moon to moon of a planet, and at last into it.
Path AmongMoons(const Plan& plan, const Body& planet, const Vector3D& start, double startJD,
                std::vector<double>& marks) {
    constexpr double Height = 1000;  // km above each moon
    const BarRow& bounds = plan.Row("corridor");
    const double R = planet.Radius();
    // The first stop is a bare place without a body; the moons and the ground follow it.
    std::vector<Stop> stops(1);
    stops[0].place = start;
    stops[0].jd = startJD;
    for (const BarRow* row : plan.FindAll("moon")) {
        Stop& stop = stops.emplace_back();
        stop.body.emplace(row->Text(1));
        stop.jd = row->Date(2);
        stop.distance = stop.body->Radius() + Height;
        marks.push_back(stop.jd);
        // A fourth cell makes this stop's leg a Return, with the nearest distance given in radii
        // of the planet.
        if (row->Size() > 3) {
            stop.leg.kind = LegPlan::Return;
            stop.leg.nearest = row->Number(3) * R;
        }
    }
    // Down on the side that the last orbit comes back to
    const Stop& last = stops.back();
    // The last stop must have a body here, so the plan needs at least one moon row. The reference
    // to it has to be used before the next push_back, which may move the stops.
    const Vector3D moon = (last.body->At(last.jd) - planet.At(last.jd)).normalized();
    const double turn = 200 * Deg2Rad;
    Stop end;
    end.jd = plan.Row("fall").Date(1);
    // Turns the moon's direction by 200 degrees around the pole, 20 past the opposite side. If the
    // moon is off the equator, the sum is shorter than one, so it is normalized before it is put
    // on the surface.
    end.place =
        (moon * std::cos(turn) + Vector3D::Cross(planet.Pole(last.jd), moon) * std::sin(turn))
            .normalized() *
        R;
    stops.push_back(end);
    const Tour tour(stops, planet,
                    Corridor{bounds.Number(1) * R, bounds.Number(2) * R, bounds.Number(3) * R});
    return [tour](double jd) { return tour.At(jd); };
}

/// Into an orbit that is given by its elements, by wider ones with the same nearest point.
Path Narrow(const Plan& plan, const Tour& tour, Path path) {
    const Stop& target = tour.Stops().back();
    const Body& body = *target.body;
    const BarRow &last = plan.Row("last"), &narrowing = plan.Row("narrowing");
    const double eccentricity = last.Number(3), nearest = last.Number(2);
    // Nearest distance and eccentricity give the axis: 2000 km and 0.5 make 4000 km. The mean
    // anomaly is zero, so the state made from these elements is the one at the nearest point.
    const Elements elements{nearest / (1 - eccentricity), eccentricity,
                            last.Number(4) * Deg2Rad,     last.Number(5) * Deg2Rad,
                            last.Number(6) * Deg2Rad,     0};
    const double period = PeriodOf(elements.semiMajorAxis, body.Gravity()) / SecondsPerDay;
    // The row gives the mean anomaly at a date. Going back by that share of a turn finds a passage
    // of the nearest point: 90 degrees with a period of 8 days is 2 days earlier.
    const double passJD = last.Number(1) - last.Number(7) / 360 * period;
    const State final = StateOf(elements, body.Gravity());
    const Attitude attitude{final.r.normalized(), Vector3D::Cross(final.r, final.v).normalized()};

    // The wider orbits must end at a nearest point of the last one.
    std::vector<double> periods;
    double days = 0;
    // Each period is the one before times a factor, which must be below 1 for the loop to end.
    // From 100 days with 0.5 and a last period of 10, the orbits take 100, 50 and 25 days; 12.5 is
    // no longer above 15.
    for (double p = narrowing.Number(1); p > 1.5 * period; p *= narrowing.Number(2)) {
        periods.push_back(p);
        days += p;
    }
    // Moves the end of the wider orbits to the closest passage of the last orbit's nearest point,
    // at most half a period away. Without wider orbits nothing can absorb this shift, so the
    // arrival itself moves.
    const double finalJD = passJD + std::round((target.jd + days - passJD) / period) * period;
    const double arrivalJD = periods.empty() ? finalJD : target.jd;

    const double speed = tour.Incoming(tour.Stops().size() - 1).magnitude();
    const double reach = body.Sphere(target.jd) / speed / SecondsPerDay;
    // The squared speed far away picks the conic: positive for the hyperbola of the arrival,
    // negative, as -gravity / axis, for an ellipse. They share one nearest point, which is where
    // each hands over to the next.
    const auto conic = [&](double squaredSpeed, double jd) {
        return OnConic(
            body,
            AtPericentre(attitude.nearest, attitude.pole, nearest, squaredSpeed, body.Gravity()),
            jd);
    };
    path = Switch(path, conic(speed * speed, arrivalJD), arrivalJD - reach, arrivalJD - reach / 2);
    double jd = arrivalJD;
    for (const double p : periods) {
        // Stretches the periods so that together they end exactly at finalJD: if 175 days must
        // fill 178.5, each grows by 2 percent.
        const double scaled = p * (finalJD - arrivalJD) / days;
        const double axis =
            std::cbrt(body.Gravity() * std::pow(scaled * SecondsPerDay / (2 * Pi), 2));
        path = Switch(path, conic(-body.Gravity() / axis, jd), jd - BrakeDays, jd + BrakeDays);
        jd += scaled;
    }
    return Switch(path, OnConic(body, final, finalJD), finalJD - BrakeDays, finalJD + BrakeDays);
}

/// Past a small body, then beside it and back.
Path Beside(const BarRow& row, const Tour& tour, Path path) {
    const Stop& target = tour.Stops().back();
    const Body& body = *target.body;
    const double passJD = target.jd, brakedJD = row.Date(1), backJD = row.Date(2);
    const Vector3D speed = tour.Incoming(tour.Stops().size() - 1);
    const Vector3D sunwards = -body.At(passJD).normalized(), forward = speed.normalized();
    // The part of the sunward direction that is square to the flight, so the craft passes on the
    // side nearer the Sun.
    const Vector3D side = (sunwards - forward * Vector3D::Dot(sunwards, forward)).normalized();
    const State pass{side * row.Number(3), speed};
    // At rest after 0.4 of the way that the unbraked speed would cover: 0.5 km/s for 10 days is
    // 432000 km, so it stops 172800 km beyond the pass.
    const State braked{pass.r + speed * (Seconds(passJD, brakedJD) * 0.4), {}};
    const State back{side * row.Number(4), {}};
    return [=](double jd) {
        // Over the last four days the path is moved sideways, from nothing to the whole of pass.r
        // at the pass, where the cubic curves take over.
        if (jd < passJD)
            return path(jd) + pass.r * (1 - Ease(passJD - jd, 0, 4));
        const Vector3D offset =
            jd < brakedJD ? Between(pass, braked, Seconds(passJD, brakedJD), Seconds(passJD, jd))
                          : Between(braked, back, Seconds(brakedJD, backJD), Seconds(brakedJD, jd));
        return body.At(jd) + offset;
    };
}

/// Around the Sun through a point in a steep plane, southwards, to a perihelion at a date.
State PolarState(const Vector3D& place, double jd, const BarRow& row) {
    const double perihelion = row.Number(2) * KmPerAu, seconds = Seconds(jd, row.Date(3));
    const double distance = place.magnitude();
    const auto speeds = [&](double axis) {
        // Follows from the angular momentum, which is the same here as at the perihelion. What
        // remains of the speed points inwards, hence the minus below; on the narrowest orbit
        // nothing remains, and rounding could push the difference below zero.
        const double across =
            std::sqrt(SunGravity * perihelion * (2 - perihelion / axis)) / distance;
        const double whole = SunGravity * (2 / distance - 1 / axis);
        return std::pair(across, -std::sqrt(std::max(0.0, whole - across * across)));
    };
    const auto untilPerihelion = [&](double axis) {
        const auto [across, away] = speeds(axis);
        const Elements o = ElementsOf({{distance, 0, 0}, {away, across, 0}}, SunGravity);
        const double period = PeriodOf(axis, SunGravity);
        // The remainder brings the mean anomaly between -Pi and Pi, negative before the
        // perihelion: -Pi / 2 means that a quarter of the period is still to go.
        return -std::remainder(o.meanAnomaly, 2 * Pi) / (2 * Pi) * period;
    };
    // The wider the orbit, the sooner the craft falls back.
    double low = (distance + perihelion) / 2 * (1 + 1e-9), high = low * 1.2;
    // Low begins a hair above the narrowest axis, on which the place would be the farthest point
    // and the sign of the anomaly could flip. A date that no axis in the range can meet ends up at
    // one of its bounds.
    for (int i = 0; i < 100; ++i) {
        const double middle = (low + high) / 2;
        (untilPerihelion(middle) > seconds ? low : high) = middle;
    }
    const auto [across, away] = speeds((low + high) / 2);
    const Vector3D up = place / distance;
    // For a place on the x axis, east is y and south is -z, so an inclination of 90 degrees turns
    // the whole sideways speed south.
    const Vector3D east = Vector3D::Cross({0, 0, 1}, up).normalized();
    const Vector3D south = Vector3D::Cross(east, up).normalized();
    const double inclination = row.Number(4) * Deg2Rad;
    return {place,
            up * away + (east * std::cos(inclination) + south * std::sin(inclination)) * across};
}

}  // namespace

// Both paths must count from the same origin, and both are called between the two dates. With
// equal dates it is a plain cut, and Ease is never reached.
Path Switch(Path before, Path after, double fromJD, double toJD) {
    return [=, before = std::move(before), after = std::move(after)](double jd) {
        if (jd <= fromJD)
            return before(jd);
        if (jd >= toJD)
            return after(jd);
        const double share = Ease(jd, fromJD, toJD);
        return before(jd) * (1 - share) + after(jd) * share;
    };
}

Path WithBody(const Body& body, Path around) {
    return [=, around = std::move(around)](double jd) { return body.At(jd) + around(jd); };
}

// The state belongs to jd, but earlier dates work too, with negative seconds: so a conic set up at
// its nearest point also describes the way in.
Path OnConic(const Body& body, const State& state, double jd) {
    return WithBody(body, [=, gravity = body.Gravity()](double date) {
        return Propagate(state, gravity, Seconds(jd, date)).r;
    });
}

Path Arrive(const Tour& tour, Path path, const Attitude& attitude, const Orbit& orbit) {
    const Stop& target = tour.Stops().back();
    const Body& body = *target.body;
    const double speed = tour.Incoming(tour.Stops().size() - 1).magnitude();
    // A sphere of 900000 km at 10 km/s takes 90000 s, so reach is about 1.04 days and the
    // hyperbola has fully taken over about 0.52 days before the arrival.
    const double reach = body.Sphere(target.jd) / speed / SecondsPerDay;
    path = Switch(path,
                  OnConic(body,
                          AtPericentre(attitude.nearest, attitude.pole, orbit.nearest,
                                       speed * speed, body.Gravity()),
                          target.jd),
                  target.jd - reach, target.jd - reach / 2);
    // Hyperbola and orbit meet at the nearest point, so the change is kept to BrakeDays, 216
    // seconds, on either side of it.
    return Switch(path, OnConic(body, AtNearest(body, attitude, orbit), target.jd),
                  target.jd - BrakeDays, target.jd + BrakeDays);
}

Course AroundSun(const Plan& plan) {
    const Tour tour(plan.Stops());
    Course course;
    for (const Stop& stop : tour.Stops()) {
        course.marks.push_back(stop.jd);
        if (stop.body)
            course.neighbours.push_back(*stop.body);
    }
    course.path = [tour](double jd) { return tour.At(jd); };
    const Stop& last = tour.Stops().back();

    // Each row that is present wraps the path that the ones above have left. All of them need a
    // body at the last stop.
    if (plan.Find("last"))
        course.path = Narrow(plan, tour, course.path);
    if (const BarRow* beside = plan.Find("beside"))
        course.path = Beside(*beside, tour, course.path);
    if (const BarRow* polar = plan.Find("polar")) {
        constexpr double BendDays = 6;
        const Vector3D planet = last.body->At(last.jd);
        // The row counts in thousands of km, outwards from the planet's centre on the side away
        // from the Sun.
        const State start =
            PolarState(planet + planet.normalized() * (polar->Number(1) * 1000), last.jd, *polar);
        const Path orbit = [=](double jd) {
            return Propagate(start, SunGravity, Seconds(last.jd, jd)).r;
        };
        course.path = Switch(course.path, orbit, last.jd - BendDays, last.jd);
        const double endJD = plan.Row("end").Date(1);
        for (const double jd : {last.jd, endJD})
            course.ellipses.push_back(
                EllipseAt(jd, Propagate(start, SunGravity, Seconds(last.jd, jd)), SunGravity));
    }
    if (plan.Find("orbit")) {
        const auto orbits = ReadOrbits(plan, *last.body);
        const Attitude attitude =
            ArrivalAttitude(*last.body, last.jd, tour.Incoming(tour.Stops().size() - 1),
                            orbits[0].nearest, orbits[0].inclination);
        course.path = Arrive(tour, course.path, attitude, orbits[0]);
        if (plan.Find("moon")) {
            // From the far end of the first orbit on
            constexpr double BendDays = 4;
            const Orbit& first = orbits[0];
            const double farJD =
                last.jd + PeriodOf(first.semiMajorAxis, last.body->Gravity()) / SecondsPerDay / 2;
            // The far end is 2 * axis - nearest away, on the opposite side: 1 and 10 give -19
            // along the direction of the nearest point.
            const Vector3D far = attitude.nearest * (first.nearest - 2 * first.semiMajorAxis);
            course.path =
                Switch(course.path, AmongMoons(plan, *last.body, far, farJD, course.marks),
                       farJD - BendDays, farJD + BendDays);
            for (const char* moon : {"Io", "Europa", "Ganymede", "Callisto"})
                course.neighbours.emplace_back(moon);
        } else {
            const BarRow& end = plan.Row("end");
            course.ellipses =
                EllipsesOf(*last.body, attitude, orbits, plan.Date(end, 1), end.Size() > 2);
        }
    }
    return course;
}

Course AroundSmallBody(const Plan& plan) {
    struct Circle {
        double jd, radius, changeDays;
    };
    const Body body(plan.Row("circles").Text(1));
    // At least one circle is needed, in the order of their dates, as each changes the radius that
    // the earlier ones have left.
    std::vector<Circle> circles;
    for (const BarRow* row : plan.FindAll("circle"))
        circles.push_back({row->Date(1), row->Number(2), row->Number(3)});
    // A new radius is reached at the circle's date. From 100 km to 50 km in 2 days, it is 100
    // until two days before the date and 50 from the date on.
    const auto radius = [circles](double jd) {
        double r = circles[0].radius;
        for (const Circle& circle : circles)
            if (circle.changeDays > 0)
                r += (circle.radius - r) * Ease(jd, circle.jd - circle.changeDays, circle.jd);
        return r;
    };

    // How far it has turned, by Kepler's third law for each moment's radius
    constexpr double Step = 0.01, Before = 2;  // days
    const double startJD = circles[0].jd - Before;
    std::vector<double> angles{0};
    for (double jd = startJD; jd < circles.back().jd + Before; jd += Step)
        angles.push_back(angles.back() +
                         std::sqrt(body.Gravity() / std::pow(radius(jd + Step / 2), 3)) * Step *
                             SecondsPerDay);
    const auto angle = [=](double jd) {
        // Stays short of the last entry so that i + 1 exists: with 401 entries, place is at most
        // 399.999. Before startJD the angle remains zero.
        const double place = std::clamp((jd - startJD) / Step, 0.0, angles.size() - 1.001);
        const size_t i = static_cast<size_t>(place);
        return std::lerp(angles[i], angles[i + 1], place - static_cast<double>(i));
    };

    // Over both poles, along the line between day and night at the beginning
    const Vector3D north = body.Pole(startJD), sun = -body.At(startJD).normalized();
    // The Sun's direction made square to the body's axis: the orbit's plane then holds the axis
    // and faces the Sun.
    const Vector3D pole = (sun - north * Vector3D::Dot(sun, north)).normalized();
    const Vector3D across = Vector3D::Cross(pole, north);
    const auto around = [=](double jd) {
        return (north * std::cos(angle(jd)) + across * std::sin(angle(jd))) * radius(jd);
    };

    Course course{.path = WithBody(body, around), .neighbours = {body}, .finest = 3e-3};
    if (plan.Find("orbit")) {
        const auto orbits = ReadOrbits(plan, body);
        course.marks.push_back(orbits[0].jd);
        // The craft's own direction at the first orbit's date becomes that of the nearest point,
        // so the ellipses go on from where the circles have brought it.
        course.ellipses = EllipsesOf(body, {around(orbits[0].jd).normalized(), pole}, orbits,
                                     plan.Date(plan.Row("end"), 1));
    }
    return course;
}

}  // namespace Corvane::Missions
