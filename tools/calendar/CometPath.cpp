/*
 * Integrates comets from pericentre to pericentre and fits their orbits to published dates.
 * PlanetTracks tabulates the planets once, because the integration asks for them four times a
 * step. CometPath walks from one return to the next, Follow chains these walks into a list, and
 * FitToDays repeats Follow with slightly changed orbits to learn how the dates respond.
 * CometReturnsFile runs this for each row of the table and writes the result. Lengths are AU and
 * times days; angles are degrees in a CometReturn and radians in the elements.
 */
#include "tools/calendar/CometPath.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/time/DateText.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "tools/calendar/Masses.h"
#include "tools/missions/Stay.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Calendar {

using MathLib::MathEx::Deg2Rad, MathLib::MathEx::Rad2Deg;
using Sky::CometReturn;

// --- Planets ---

namespace {

// At reads two places before the one at or below its date and three after it, so a track must
// reach beyond both ends of the span.
constexpr int Margin = 3;  // places before and after the span

}  // namespace

PlanetTracks::PlanetTracks(double from, double to) : from_(from) {
    const Ephemeris sky;
    // The track's first place lies Margin steps before the span, which is why Pull adds Margin to
    // its index.
    const auto add = [&](const PlanetMass& planet, double step) {
        Track track{planet.share * SunGravity, step, {}};
        for (double jd = from - Margin * step; jd < to + (Margin + 1) * step; jd += step)
            track.places.push_back(sky.PlanetFromSun(planet.planet, jd) /
                                   Astronomy::AstroConstants::KmPerAu);
        tracks_.push_back(std::move(track));
    };
    // The inner planets turn faster, so their places must lie closer together for the same
    // polynomial to follow them.
    for (const PlanetMass& planet : InnerPlanets)
        add(planet, 2);
    for (const PlanetMass& planet : Giants)
        add(planet, 8);
}

/// Lagrange's polynomial through the six places around it.
Vector3D PlanetTracks::Track::At(double steps) const {
    // For a step of 2 days, day 5 of the span is index 5.5: whole is 5, share 0.5, and the places
    // used are 3 to 8, those of days 0 to 10.
    const double whole = std::floor(steps), share = steps - whole;
    Vector3D place;
    for (int i = 1 - Margin; i <= Margin; ++i) {
        double weight = 1;
        for (int k = 1 - Margin; k <= Margin; ++k)
            if (k != i)
                weight *= (share - k) / (i - k);
        // Dates too far outside the span make at() throw rather than give a wrong place.
        place += places.at(static_cast<size_t>(whole + i)) * weight;
    }
    return place;
}

// Places count from the Sun, which isn't at rest. What acts on the body is therefore the
// difference between a planet's pull on it and the same planet's pull on the Sun.
Vector3D PlanetTracks::Pull(const Vector3D& place, double jd) const {
    Vector3D sum;
    for (const Track& track : tracks_) {
        const Vector3D planet = track.At((jd - from_) / track.step + Margin), way = planet - place;
        sum += (way / std::pow(way.magnitude(), 3) -  // The Sun is pulled as well.
                planet / std::pow(planet.magnitude(), 3)) *
               track.mass;
    }
    return sum;
}

// --- Comets ---

namespace {

/// How strongly water ice turns into gas: 1 at 1 AU. B. Marsden, Z. Sekanina, D. Yeomans,
/// Astronomical Journal 78 (1973), 211.
double Outgassing(double distance) {
    const double x = distance / 2.808;
    // Well inside 2.808 AU this falls roughly with the power -2.15 of the distance; far outside,
    // both factors together fall with about -25.65, so the push almost vanishes there.
    return 0.111262 * std::pow(x, -2.15) * std::pow(1 + std::pow(x, 5.093), -4.6142);
}

Missions::State StateAt(const CometReturn& comet) {
    return Missions::StateOf({comet.pericentre / (1 - comet.eccentricity), comet.eccentricity,
                              comet.inclination * Deg2Rad, comet.ascendingNode * Deg2Rad,
                              comet.argOfPericentre * Deg2Rad, 0},
                             SunGravity);
}

double Degrees(double radians) {
    return MathLib::MathEx::Remainder(radians * Rad2Deg, 360);
}

}  // namespace

Vector3D CometPath::Acceleration(const State& state, double jd) const {
    const double distance = state.r.magnitude();
    const Vector3D pole = Vector3D::Cross(state.r, state.v);
    // The cross product of pole and place lies in the orbit's plane, at right angles to the Sun's
    // direction and forward along the motion. A positive push thus lengthens the orbit, a negative
    // one shortens it.
    return state.r * (-SunGravity / std::pow(distance, 3)) + planets_.Pull(state.r, jd) +
           Vector3D::Cross(pole, state.r).normalized() * (push_ * Outgassing(distance));
}

/// Runge and Kutta's of fourth order.
CometPath::State CometPath::Step(const State& state, double jd, double days) const {
    // A slope is a State as well: its r holds the velocity and its v the acceleration. Negative
    // days work too and lead back in time.
    const auto slope = [&](const State& at, double share) {
        return State{at.v, Acceleration(at, jd + days * share)};
    };
    const auto after = [&](const State& change, double share) {
        return State{state.r + change.r * (days * share), state.v + change.v * (days * share)};
    };
    const State a = slope(state, 0), b = slope(after(a, 0.5), 0.5), c = slope(after(b, 0.5), 0.5),
                d = slope(after(c, 1), 1);
    return after(a + b + b + c + c + d, 1.0 / 6);
}

// Walks out to the far side and in again until the pericentre is just passed, then closes in on
// it. Direction 1 leads to the next return, -1 to the one before.
CometReturn CometPath::Neighbour(const CometReturn& from, int direction) const {
    State state = StateAt(from);
    double jd = from.jd;
    const auto go = [&](double days) {
        state = Step(state, jd, days);
        jd += days;
    };
    // Place times velocity is negative while the comet nears the Sun; backwards in time the sign
    // turns round.
    const auto isInbound = [&] { return direction * Vector3D::Dot(state.r, state.v) < 0; };
    // The stride shrinks near the Sun, where the path bends most: 0.4 days at 1 AU, 3.2 at 4 AU.
    // That is about 1/900 of a circular orbit's period at the same distance.
    const auto stride = [&] { return direction * 0.4 * std::pow(state.r.magnitude(), 1.5); };
    // The first step comes before the test: at the pericentre the product is about 0, and rounding
    // could make the comet seem inbound and end the walk where it began.
    do
        go(stride());
    while (!isInbound());
    while (isInbound())
        go(stride());

    Missions::Elements ellipse;
    for (int i = 0; i < 4; ++i) {  // Each time what is left shrinks to a small part.
        ellipse = Missions::ElementsOf(state, SunGravity);
        // The remainder lies between -π and π, so it tells the shorter way to the pericentre, with
        // its sign. An anomaly of 0.001 in an orbit of 10000 days leads 1.59 days back. The
        // ellipse ignores planets and push, hence the repetition.
        const double past = std::remainder(ellipse.meanAnomaly, 2 * std::numbers::pi);
        go(-past / (2 * std::numbers::pi) * Missions::PeriodOf(ellipse.semiMajorAxis, SunGravity));
    }
    return {from.comet,
            jd,
            ellipse.Pericentre(),
            ellipse.eccentricity,
            Degrees(ellipse.inclination),
            Degrees(ellipse.node),
            Degrees(ellipse.argOfPericentre)};
}

// --- The table ---

namespace {

/// From here on a return is to come: `small-bodies.tsv` has it.
constexpr double Present = 2461406.5;  // 1 January 2027

/// A row of comets.tsv.
struct Observed {
    CometReturn start;
    std::vector<double> days;  // noon where the hour isn't known

    explicit Observed(const Catalog::TextTable::Row& row)
        : start{row.Integer("id"),       row.Number("pericentreTime"), row.Number("q"),
                row.Number("e"),         row.Number("inclination"),    row.Number("node"),
                row.Number("pericentre")} {
        std::istringstream list(row.Text("days"));
        for (std::string day; list >> day;)
            days.push_back(Astronomy::ParseDate(day) + (day.find('T') == day.npos ? 0.5 : 0));
        // Follow needs a first day, and the fit pairs the days with the returns by index, so an
        // empty or unsorted list can't be used.
        if (days.empty() || !std::ranges::is_sorted(days))
            row.Fail("expected days in rising order, such as 1986-02-09 2061-07-28");
    }
};

/// What the fit finds.
struct Fit {
    double size = 0;  // how much longer the ellipse is, in shares of 10⁻⁴
    double push = 0;  // 10⁻⁹ AU a day²
};

std::vector<CometReturn> Follow(const PlanetTracks& planets, const Observed& comet,
                                const Fit& fit) {
    const CometPath path(planets, fit.push * 1e-9);
    CometReturn start = comet.start;
    // With the pericentre kept, dividing 1 - e by a factor makes the semi-major axis longer by
    // that factor. For e = 0.967 and size 1, 0.033 / 1.0001 gives an axis longer by one part in
    // 10000.
    start.eccentricity = 1 - (1 - start.eccentricity) / (1 + fit.size * 1e-4);
    std::vector<CometReturn> returns{start};
    // The orbit given may belong to a later return than the first listed day. Going back ends once
    // the front is no more than 100 days after that day, so that index 0 of both lists means the
    // same return.
    while (returns.front().jd > comet.days.front() + 100)
        returns.insert(returns.begin(), path.Previous(returns.front()));
    // Each listed day gets a partner, and the list reaches at least one return that is still to
    // come.
    while (returns.size() < comet.days.size() || returns.back().jd < Present)
        returns.push_back(path.Next(returns.back()));
    return returns;
}

/// Least squares of the days between what is computed and what was published.
Fit FitToDays(const PlanetTracks& planets, const Observed& comet) {
    // The units of Fit bring both unknowns to a similar scale, so one Change and one Damping serve
    // for both.
    constexpr double Change = 0.01, Damping = 1e-3;
    Fit fit;
    for (int i = 0; i < 8; ++i) {
        // Two more runs, each with one unknown changed, give the days by which each return shifts
        // per unit. All three lists have at least as many returns as there are days.
        const auto now = Follow(planets, comet, fit);
        const auto larger = Follow(planets, comet, {fit.size + Change, fit.push});
        const auto pushed = Follow(planets, comet, {fit.size, fit.push + Change});
        // These are the sums of the normal equations for two unknowns. Damping keeps the
        // determinant above 0 even with a single day, which alone can't tell size from push.
        double aa = Damping, ab = 0, bb = Damping, a = 0, b = 0;
        for (size_t k = 0; k < comet.days.size(); ++k) {
            const double off = comet.days[k] - now[k].jd;
            const double bySize = (larger[k].jd - now[k].jd) / Change;
            const double byPush = (pushed[k].jd - now[k].jd) / Change;
            aa += bySize * bySize;
            ab += bySize * byPush;
            bb += byPush * byPush;
            a += bySize * off;
            b += byPush * off;
        }
        const double determinant = aa * bb - ab * ab;
        // If a day is 2 late, size shifts it by 10 a unit and push not at all, then size grows by
        // 20 / 100.001, about 0.2.
        fit.size += (a * bb - b * ab) / determinant;
        fit.push += (b * aa - a * ab) / determinant;
    }
    return fit;
}

}  // namespace

std::string CometReturnsFile(const std::filesystem::path& content) {
    // The span must cover the returns that Follow computes, and the trial runs of the fit as well.
    const PlanetTracks planets(2415020.5, 2489000.5);  // from 1900 until 2102
    const auto table = Catalog::TextTable::Read(content / "catalog/comets.tsv");
    std::string text =
        "// `build/release/calendar comets` makes this of content/catalog/comets.tsv: returns of "
        "comets, as the\n"
        "// planets pull them. Columns as in CometReturns.h. Those to come stand in "
        "content/catalog/small-bodies.tsv.\n";
    for (size_t i = 0; i < table.Size(); ++i) {
        const Observed comet(table[i]);
        text += fmt::format("// {}\n", table[i].Text("name"));
        const auto returns = Follow(planets, comet, FitToDays(planets, comet));
        for (size_t k = 0; k < returns.size(); ++k) {
            const CometReturn& at = returns[k];
            // The first return to come is written as a comment line, for comparison, and ends the
            // comet's list.
            const bool isToCome = at.jd >= Present;
            text +=
                fmt::format("{}{{{}, {:.2f}, {:.6f}, {:.6f}, {:.4f}, {:.4f}, {:.4f}}},  // {}\n",
                            isToCome ? "// " : "", at.comet, at.jd, at.pericentre, at.eccentricity,
                            at.inclination, at.ascendingNode, at.argOfPericentre,
                            Astronomy::DateText(at.jd).substr(0, 10));
            // A fit that misses a listed day by more than one day is reported against its row of
            // the table.
            if (k < comet.days.size() && std::abs(at.jd - comet.days[k]) > 1)
                table[i].Fail(fmt::format("it comes {:.1f} days after the {}. of its days",
                                          at.jd - comet.days[k], k + 1));
            if (isToCome)
                break;
        }
    }
    return text;
}

}  // namespace Corvane::Calendar
