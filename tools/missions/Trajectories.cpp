/*
 * Turns the rows of a plan into table files, kept by name. TablesOf first computes one course for
 * the whole plan, by the maker that the plan's keywords select, and then goes through the rows,
 * whose first word decides the table. Some tables are written straight from that course, while
 * those for legs and impactors build a tour from the plan's stops. A probe gets a small tour of
 * its own that starts on the course's ellipses.
 */
#include "tools/missions/Trajectories.h"

#include <fmt/format.h>

#include "engine/core/Errors.h"
#include "tools/missions/Course.h"

namespace Corvane::Missions {

namespace {

using Tables = std::map<std::string, std::string>;

Course CourseOf(const Plan& plan) {
    // The first keyword found wins, so the order decides for a plan that holds several of them. A
    // plan with none flies around the Sun.
    const std::pair<const char*, Course (*)(const Plan&)> kinds[] = {
        {"circles", AroundSmallBody}, {"moonpoint", ToMoonPoint}, {"towards", AroundEarth},
        {"moonflight", ToMoon},       {"moonloops", PastMoon},    {"sunpoint", ToSunPoint},
        {"homewards", Home}};
    for (const auto& [keyword, make] : kinds)
        if (plan.Find(keyword))
            return make(plan);
    return AroundSun(plan);
}

/// Two ellipses for each leg around the Sun, and one beside each planet between them.
std::vector<Ellipse> LegEllipses(const Tour& tour, double fromJD, double toJD) {
    constexpr double PlanetDays = 3, SmallBodyDays = 0.7;  // before and after it
    std::vector<Ellipse> ellipses;
    const Path path = [&](double date) { return tour.At(date); };
    // Place and speed may come from different dates: near a planet the path bends in a way that an
    // ellipse around the Sun can't follow.
    const auto add = [&](double jd, const Vector3D& place, double speedJD) {
        ellipses.push_back(EllipseAt(jd, {place, StateOn(path, speedJD, 0.05).v}, SunGravity));
    };
    const auto& stops = tour.Stops();
    // Only a table that starts exactly at the first stop begins beside its body. The speed is then
    // taken three days later.
    if (fromJD == stops[0].jd) {
        // Straight away from the planet: these curves don't bend around it.
        const Vector3D away = tour.Outgoing(0).normalized() * stops[0].distance;
        add(fromJD, stops[0].body->At(fromJD) + away, fromJD + PlanetDays);
    } else {
        add(fromJD, path(fromJD), fromJD);
    }
    for (size_t i = 1; i < stops.size(); ++i) {
        const double jd = stops[i].jd;
        // Stops on or outside the limits are left out, as the first and last ellipse already stand
        // at the limits.
        if (jd <= fromJD || jd >= toJD)
            continue;
        const bool isPlanet = stops[i].body->Gravity() > 0;
        const double days = isPlanet ? PlanetDays : SmallBodyDays;
        add(jd - days, path(jd - days), jd - days);
        // For a planet on day 100, the ellipses start on days 97, 100 and 103. The middle one
        // begins beside the planet but with the speed of day 97, before the bend. A small body
        // only gets days 99.3 and 100.7.
        if (isPlanet)
            add(jd, stops[i].body->At(jd) + tour.Beside(i), jd - days);
        add(jd + days, path(jd + days), jd + days);
    }
    add(toJD, path(toJD), toJD);
    return ellipses;
}

/// A craft that another one lets go, on its way to a moon of the planet that both circle.
std::string ProbeTable(const BarRow& row, const Plan& plan, const Course& course) {
    const Body moon(row.Text(2)), planet(plan.Stops().back().body->Name());
    std::vector<Stop> stops(2);
    stops[0].jd = row.Date(3);
    // Places from the planet's centre, as the tour below is one around this planet.
    stops[0].place = OnEllipses(course.ellipses, planet.Gravity(), stops[0].jd).r;
    stops[1].jd = row.Date(4);
    stops[1].body = moon;
    const Tour tour(stops, planet);
    // It sinks through the air by another way than this table, which only lasts as long.
    const Path path = [&](double jd) { return jd < stops[1].jd ? tour.At(jd) : moon.At(jd); };
    // After the arrival the path stays in the moon's centre until the table ends. The mark at the
    // arrival keeps a record at this break.
    return TrajectoryTable(path, [&](double jd) { return planet.At(jd); }, stops[0].jd, row.Date(5),
                           {planet}, {stops[1].jd});
}

/// Straight into the body that the other craft passes.
std::string ImpactorTable(const BarRow& row, const Plan& plan) {
    const Body body(row.Text(2));
    const Tour tour(plan.Stops());
    size_t stop = 0;
    // The row's date must lie within 0.01 days, or 14.4 minutes, of a stop: the search ends only
    // there. It can't be the first one, as the speed comes from the leg before it.
    while (std::abs(tour.Stops()[stop].jd - row.Date(4)) > 0.01)
        ++stop;
    const Vector3D speed = tour.Incoming(stop);
    const double endJD = row.Date(4);
    // A straight line relative to the body, so the centre stays at zero. At 10 km/s it is 432,000
    // km away half a day before the end, and at the end in the body's centre.
    return TrajectoryTable([=](double jd) { return speed * ((jd - endJD) * SecondsPerDay); },
                           [](double) { return Vector3D(); }, row.Date(3), endJD, {});
}

}  // namespace

Tables TablesOf(const Plan& plan) {
    const Course course = CourseOf(plan);
    Tables tables;
    // Rows with other words make no table. If two rows give the same file name, the later table
    // replaces the earlier one.
    for (const BarRow& row : plan.rows) {
        const std::string& word = row.Text(0);
        const auto name = [&](const char* ending) { return row.Text(1) + ending; };
        try {
            if (word == "table") {
                const Body centre(row.Text(2));
                tables[name(".bytes")] = TrajectoryTable(
                    course.path, [&](double jd) { return centre.At(jd); }, plan.Date(row, 3),
                    plan.Date(row, 4), course.neighbours, course.marks, course.finest);
            } else if (word == "ellipses") {
                tables[name(".txt")] = EllipseTable(course.ellipses);
            } else if (word == "moonorbit") {
                tables[name(".txt")] = EllipseTable(course.moonOrbit);
            } else if (word == "legs") {
                tables[name(".txt")] = EllipseTable(
                    LegEllipses(Tour(plan.Stops()), plan.Date(row, 2), plan.Date(row, 3)));
            } else if (word == "probe") {
                tables[name(".bytes")] = ProbeTable(row, plan, course);
            } else if (word == "impactor") {
                tables[name(".bytes")] = ImpactorTable(row, plan);
            }
        } catch (const Engine::ArgumentError& error) {
            // Ties the error to the row that caused it. Errors from computing the course arise
            // before the loop and go straight to the caller.
            row.Fail(error.what());
        }
    }
    return tables;
}

}  // namespace Corvane::Missions
