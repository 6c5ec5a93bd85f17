/*
 * Writes flights in two forms: a path as a binary table of cubic curves, and ellipses as text in
 * fixed columns. `TrajectoryTable` first walks along the path and sets records as far apart as the
 * curve between them stays close enough, then turns each into numbers in Earth radii and days.
 * `EllipseAt` makes the ellipses from a state, and `EllipseTable` lists them in degrees, AU and
 * days.
 */
#include "tools/missions/TableFiles.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"

namespace Corvane::Missions {

using Astronomy::AstroConstants::EarthRadiusKM;
using Astronomy::AstroConstants::KmPerAu;

namespace {

constexpr double LargestMiss = 1000;   // km, however far away the nearest body is
constexpr double ShortestStep = 1e-4;  // days
constexpr double LeastAngle = 0.01;    // a day; else a body at rest would never come round

// The velocity is per day so that it can be multiplied by differences of dates.
struct Record {
    double jd;
    State state;  // km, km a day
};

/// Position on the cubic curve between two records; `t` is the share of the way.
Vector3D OnCurve(const Record& a, const Record& b, double t) {
    // The curve meets place and velocity of both records. At t = 0 only `a.state.r` is left, at t
    // = 1 only `b.state.r`.
    const double h = b.jd - a.jd, u = 1 - t;
    return a.state.r * ((1 + 2 * t) * u * u) + a.state.v * (h * t * u * u) +
           b.state.r * (t * t * (3 - 2 * t)) - b.state.v * (h * t * t * u);
}

}  // namespace

std::string TrajectoryTable(const Path& path, const Path& centre, double fromJD, double toJD,
                            const Neighbours& neighbours, std::vector<double> marks,
                            double finest) {
    // Each mark becomes the date of a record, so no curve runs across it. The end is added as the
    // last mark, so that the search below finds one for as long as the walk goes on.
    std::erase_if(marks, [&](double jd) { return jd <= fromJD || jd >= toJD; });
    marks.push_back(toJD);
    std::sort(marks.begin(), marks.end());
    const auto around = [&](double jd) { return path(jd) - centre(jd); };
    const auto record = [&](double jd, double step) {
        State state = StateOn(around, jd, std::min(step / 50, 0.05));
        state.v = state.v * SecondsPerDay;
        return Record{jd, state};
    };
    const auto allowed = [&](double jd) {
        // The error may be a share of the distance to the nearest body, counting the origin as
        // one. With `finest` at 0.001, 50,000 km away allow 50 km, and 2 million km allow the
        // limit of 1000 rather than 2000.
        const Vector3D place = path(jd);
        double nearest = place.magnitude();
        for (const Body& body : neighbours)
            nearest = std::min(nearest, Vector3D::Distance(place, body.At(jd)));
        return std::min(LargestMiss, std::max(1e-4, nearest * finest));
    };

    std::vector<Record> records{record(fromJD, ShortestStep)};
    double step = ShortestStep;
    while (records.back().jd < toJD) {
        const double from = records.back().jd;
        const double mark = *std::upper_bound(marks.begin(), marks.end(), from);
        // Each step first tries three times the last length and then shrinks by a quarter until it
        // fits, so the records follow the path closely near a body and lie far apart elsewhere.
        for (step *= 3;; step *= 0.75) {
            // No crumb before a mark
            const double left = mark - from;
            // With 10 days left and a step of 8 it goes only 5, which leaves the other 5 for the
            // next step. A step that reaches the mark lands exactly on it.
            const double to = step > left * 0.999 ? mark : from + std::min(step, left / 2);
            const Record next = record(to, to - from);
            double excess = 0;
            for (const double t : {0.12, 0.3, 0.5, 0.7, 0.88}) {
                const double jd = from + t * (to - from);
                excess = std::max(
                    excess,
                    Vector3D::Distance(OnCurve(records.back(), next, t), around(jd)) / allowed(jd));
            }
            // A step below the shortest is taken whatever its error, or the loop might not end at
            // a jump in the path.
            if (excess <= 1 || step < ShortestStep) {
                records.push_back(next);
                break;
            }
        }
    }

    std::vector<double> numbers;
    double wholeAngle = 0, size = 0;
    for (size_t i = 0; i < records.size(); ++i) {
        const Record& a = records[i];
        const bool isLast = i + 1 == records.size();
        Vector3D cubic, square;
        // Each record has 14 numbers, so this is the period of the record before. The last record
        // keeps it, having no step of its own.
        double period = numbers.empty() ? 0 : numbers[numbers.size() - 13];
        if (!isLast) {
            const Record& b = records[i + 1];
            const double h = b.jd - a.jd, angle = Vector3D::Angle(a.state.r, b.state.r);
            // Place = cubic · s³ + square · s² + v · s + r, with s in days since the record. It is
            // the same curve as in `OnCurve`. For the last record both stay zero, which leaves a
            // straight line.
            cubic = (a.state.v + b.state.v) / (h * h) + 2 * (a.state.r - b.state.r) / (h * h * h);
            square = 3 * (b.state.r - a.state.r) / (h * h) - b.state.v / h - 2 * a.state.v / h;
            // The time for a full turn at the pace of this step: a quarter turn in 10 days gives
            // 40.
            period = h * 2 * std::numbers::pi / std::max(LeastAngle * std::min(h, 1.0), angle);
            wholeAngle += angle;
        }
        numbers.insert(numbers.end(), {a.jd, period});
        // The order is from the highest power down to the place. A change of it or of the count
        // also moves the index of the period above.
        for (const Vector3D& v : {cubic, square, a.state.v, a.state.r})
            for (const double value : {v.x, v.y, v.z})
                numbers.push_back(value / EarthRadiusKM);
        size = std::max(size, a.state.r.magnitude() / EarthRadiusKM);
    }
    // After the last record follow the angle covered in all, in radians, and the largest distance
    // from the centre among the records.
    numbers.insert(numbers.end(), {wholeAngle, size});
    for (const double number : numbers)
        if (!std::isfinite(number))
            throw Engine::ArgumentError("the path leads nowhere");
    std::string bytes(numbers.size() * sizeof(double), '\0');
    std::memcpy(bytes.data(), numbers.data(), bytes.size());
    return bytes;
}

Ellipse EllipseAt(double jd, const State& state, double gravity) {
    const Elements elements = ElementsOf(state, gravity);
    return {jd, elements, PeriodOf(elements.semiMajorAxis, gravity) / SecondsPerDay};
}

std::string EllipseTable(const std::vector<Ellipse>& ellipses) {
    constexpr double Degrees = 180 / std::numbers::pi;
    // Only the named columns are read; the others keep the places of the usual listing.
    constexpr size_t Width = 337;
    std::string text;
    for (const Ellipse& ellipse : ellipses) {
        const Elements& o = ellipse.elements;
        std::string line(Width, ' ');
        const auto put = [&](size_t column, double value) {
            // With 15 digits a number takes at most 22 characters. The columns lie at least 24
            // apart and the last has 22 left, so none runs into the next or makes the line longer.
            const std::string number = fmt::format("{:.15g}", value);
            line.replace(column, number.size(), number);
        };
        const std::string epoch = fmt::format("{:.9f}", ellipse.epoch);
        line.replace(0, epoch.size(), epoch);
        put(51, o.eccentricity);
        put(99, o.inclination * Degrees);
        put(123, o.node * Degrees);
        put(147, o.argOfPericentre * Degrees);
        put(219, o.meanAnomaly * Degrees);
        put(267, o.semiMajorAxis / KmPerAu);
        put(315, ellipse.period);
        text += line + "\n";
    }
    return text;
}

}  // namespace Corvane::Missions
