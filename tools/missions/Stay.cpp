/*
 * Describes how a craft stays around a body, from the rows of a plan to ellipses and back to
 * places. `ReadOrbits` gives sizes and inclinations, `ArrivalAttitude` the plane and the nearest
 * point that suit the way there, and `EllipsesOf` joins both into dated ellipses, turning the
 * plane with `Tilted`. `OnEllipses` goes the other way and finds place and velocity for a date
 * through `StateOf`. Lengths are in km, speeds in km/s, dates and periods in days.
 */
#include "tools/missions/Stay.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Missions {

using MathLib::MathEx::Deg2Rad;

namespace {

constexpr double Pi = std::numbers::pi;

/// A length from the centre in km, or a period in days as a negative number.
double ReadSize(const BarRow& row, size_t column, const Body& body) {
    // For a body with a radius of 6000 km, "200 km" gives 6200, "1.3 R" gives 7800 and "16 d"
    // gives -16.
    std::istringstream text(row.Text(column));
    double value = 0;
    std::string unit;
    text >> value >> unit;
    if (unit == "km")
        return body.Radius() + value;
    if (unit == "R")
        return body.Radius() * value;
    if (unit == "d")
        return -value;
    row.Fail("expected a size as in \"200 km\", \"1.3 R\" or \"16 d\", got \"" + row.Text(column) +
             "\"");
}

// Kepler's third law, solved for the semi-major axis.
double AxisOf(double days, double gravity) {
    return std::cbrt(gravity * std::pow(days * SecondsPerDay / (2 * Pi), 2));
}

}  // namespace

Orbit ReadOrbit(const Plan& plan, const BarRow& row, const Body& body) {
    const double nearest = ReadSize(row, 2, body), second = ReadSize(row, 3, body);
    // Distances of 6200 and 7800 km give an axis of 7000 km; a negative value is a period and goes
    // through `AxisOf`.
    const double axis = second < 0 ? AxisOf(-second, body.Gravity()) : (nearest + second) / 2;
    // A period in the first column is negative and fails here as well. A circle, with the axis
    // equal to the nearest distance, is allowed.
    if (!(nearest > 0 && axis >= nearest))
        row.Fail("the nearest point lies farther away than the farthest");
    return {plan.Date(row, 1), nearest, axis, row.Number(4)};
}

std::vector<Orbit> ReadOrbits(const Plan& plan, const Body& body) {
    std::vector<Orbit> orbits;
    for (const BarRow* row : plan.FindAll("orbit"))
        orbits.push_back(ReadOrbit(plan, *row, body));
    return orbits;
}

Attitude ArrivalAttitude(const Body& body, double jd, const Vector3D& incoming, double distance,
                         double inclination) {
    const double speed = incoming.magnitude();
    // `incoming` must not be zero, nor run along the body's pole, or there is no direction to
    // normalise.
    const Vector3D forward = incoming / speed, north = body.Pole(jd);
    const Vector3D level = north - forward * Vector3D::Dot(north, forward);
    // The plane holds the way there, so its pole lies on a circle around that.
    const double share = std::clamp(std::cos(inclination * Deg2Rad) / level.magnitude(), -1.0, 1.0);
    // The share along `level` sets the inclination, the rest only makes it a unit vector. If the
    // craft comes in at 30° to the equator and 0° is wanted, the share would be 1 / 0.866; it is
    // cut to 1 and the orbit gets 30°, the least possible.
    const Vector3D pole =
        level.normalized() * share +
        Vector3D::Cross(forward, level.normalized()) * std::sqrt(std::max(0.0, 1 - share * share));
    // The way in is a hyperbola. With distance · speed² / gravity = 1 the eccentricity is 2, and
    // the nearest point lies 120° on from the direction the craft comes from.
    const double eccentricity = 1 + distance * speed * speed / body.Gravity();
    const double angle = std::acos(-1 / eccentricity);
    const Vector3D from = -forward;
    return {from * std::cos(angle) + Vector3D::Cross(pole, from) * std::sin(angle), pole};
}

Attitude Tilted(const Attitude& attitude, const Vector3D& bodyPole, double inclination) {
    // pole · cos x + side · sin x turns about the apsis; its share along the body's pole is wanted.
    const Vector3D side = Vector3D::Cross(attitude.nearest, attitude.pole);
    // The wanted share is a · cos x + b · sin x, which equals hypot(a, b) · cos(x - middle). So
    // there are two solutions, `reach` to either side of `middle`; where the inclination can't be
    // had, the clamp gives the closest one.
    const double a = Vector3D::Dot(attitude.pole, bodyPole), b = Vector3D::Dot(side, bodyPole);
    const double middle = std::atan2(b, a);
    const double reach =
        std::acos(std::clamp(std::cos(inclination * Deg2Rad) / std::hypot(a, b), -1.0, 1.0));
    // The smaller turn wins. If both are equal, as with a = 1 and b = 0, it is the positive one.
    const double x =
        std::abs(middle - reach) < std::abs(middle + reach) ? middle - reach : middle + reach;
    return {attitude.nearest, attitude.pole * std::cos(x) + side * std::sin(x)};
}

State AtNearest(const Body& body, const Attitude& attitude, const Orbit& orbit) {
    // Minus gravity over the axis is twice the orbit's energy per mass, negative for a closed
    // orbit.
    return AtPericentre(attitude.nearest, attitude.pole, orbit.nearest,
                        -body.Gravity() / orbit.semiMajorAxis, body.Gravity());
}

std::vector<Ellipse> EllipsesOf(const Body& body, Attitude attitude, std::vector<Orbit> orbits,
                                double endJD, bool endsNearest) {
    constexpr double TurnShare = 0.02;  // of a revolution around the farthest point
    std::vector<Ellipse> lines;
    const auto add = [&](const Orbit& orbit, double jd, double meanAnomaly) {
        // The elements are worked out at the nearest point, and the mean anomaly is then replaced
        // by the one that belongs to `jd`.
        Ellipse line = EllipseAt(jd, AtNearest(body, attitude, orbit), body.Gravity());
        line.elements.meanAnomaly = meanAnomaly;
        lines.push_back(line);
    };
    double startJD = orbits.front().jd;  // a nearest point
    for (size_t i = 0; i < orbits.size(); ++i) {
        Orbit& orbit = orbits[i];
        const double period = PeriodOf(orbit.semiMajorAxis, body.Gravity()) / SecondsPerDay;
        const bool isLast = i + 1 == orbits.size();
        if (i == 0)
            attitude = Tilted(attitude, body.Pole(startJD), orbit.inclination);
        if (isLast && endsNearest) {
            // As many whole revolutions as fit
            const double revolutions = std::round((endJD - startJD) / period);
            orbit.semiMajorAxis *= std::pow((endJD - startJD) / revolutions / period, 2.0 / 3);
        }
        add(orbit, startJD, 0);
        if (isLast) {
            // `remainder` keeps the anomaly within half a turn: 10.7 revolutions leave -0.3, which
            // is -0.6 π.
            add(orbit, endJD,
                endsNearest ? 0 : 2 * Pi * std::remainder((endJD - startJD) / period, 1));
            break;
        }
        // The last farthest point before the change; there the plane turns about the long axis.
        const Orbit& next = orbits[i + 1];
        // Farthest points lie half a period after each nearest one. With a start at 100, a period
        // of 2 and a change at 106, the last one before it is at 105, and the next orbit starts
        // from the nearest point at 106. If the change comes sooner than the first farthest point,
        // that one is taken.
        const double revolutions = std::max(0.0, std::floor((next.jd - startJD) / period - 0.5));
        const double farJD = startJD + (revolutions + 0.5) * period;
        // The two lines stand 2% of a period before and after the farthest point, at mean
        // anomalies of 0.96 π and -0.96 π. They differ only in the plane, so the turn happens
        // between them.
        add(orbit, farJD - TurnShare * period, Pi * (1 - 2 * TurnShare));
        attitude = Tilted(attitude, body.Pole(farJD), next.inclination);
        add(orbit, farJD + TurnShare * period, -Pi * (1 - 2 * TurnShare));
        startJD = farJD + period / 2;
    }
    return lines;
}

State StateOf(const Elements& o, double gravity) {
    // From the far end, so that Newton's steps never overshoot.
    double E = o.meanAnomaly < 0 ? -Pi : Pi;
    // Solves Kepler's equation E - e · sin E = M. It holds for closed orbits and for a mean
    // anomaly within ±π.
    for (int i = 0; i < 60; ++i)
        E -=
            (E - o.eccentricity * std::sin(E) - o.meanAnomaly) / (1 - o.eccentricity * std::cos(E));
    const Vector3D toNode{std::cos(o.node), std::sin(o.node), 0};
    const Vector3D across{-std::sin(o.node) * std::cos(o.inclination),
                          std::cos(o.node) * std::cos(o.inclination), std::sin(o.inclination)};
    // `p` points to the nearest point and `q` a quarter turn ahead of it in the plane of the
    // orbit.
    const Vector3D p = toNode * std::cos(o.argOfPericentre) + across * std::sin(o.argOfPericentre);
    const Vector3D q = across * std::cos(o.argOfPericentre) - toNode * std::sin(o.argOfPericentre);
    const double flat = std::sqrt(1 - o.eccentricity * o.eccentricity);
    const double rate = std::sqrt(gravity / o.semiMajorAxis) / (1 - o.eccentricity * std::cos(E));
    return {(p * (std::cos(E) - o.eccentricity) + q * (flat * std::sin(E))) * o.semiMajorAxis,
            (q * (flat * std::cos(E)) - p * std::sin(E)) * rate};
}

State OnEllipses(const std::vector<Ellipse>& ellipses, double gravity, double jd) {
    const auto next = std::find_if(ellipses.begin(), ellipses.end(),
                                   [&](const Ellipse& ellipse) { return ellipse.epoch > jd; });
    // The last ellipse that has begun counts; before the first one, that is run backwards. The
    // list must not be empty and must be sorted by epoch.
    const Ellipse& ellipse = next == ellipses.begin() ? *next : *(next - 1);
    Elements elements = ellipse.elements;
    elements.meanAnomaly += 2 * Pi * (jd - ellipse.epoch) / ellipse.period;
    // `StateOf` starts from ±π, so whole turns have to go.
    elements.meanAnomaly = std::remainder(elements.meanAnomaly, 2 * Pi);
    return StateOf(elements, gravity);
}

}  // namespace Corvane::Missions
