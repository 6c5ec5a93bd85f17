/*
 * Puts satellites and stations on ellipses round the Earth from a small table of elements, after a
 * launch fitted to the ellipse. Most keep fixed elements. One station gets functions that let its
 * orbit sink and fall towards stopJD; another has a slowly rising pericentre, then a merge into a
 * second, lower ellipse. Those functions are set on the shared body before segments are made from
 * it.
 */
#include "sky/missions/builders/SputnikOrbitBuilder.h"

#include <cmath>
#include <numbers>

#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/MergeEllipseBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::MathEx::clamp01;
using Planets::Theories::EllipticalOrbit;

namespace {

constexpr int32_t Mir = 198601701, Tiangong = 201105301;

/// Days, km and degrees.
struct Elements {
    // Compared with mission.id in ElementsOf, so it must be unique: the first match wins.
    int32_t id;
    double period, eccentricity, pericentre, node, meanAnomaly, inclination, argOfPericentre;
};

/// By Kepler's third law; days for km.
double PeriodOf(double semiMajorAxis) {
    constexpr double EarthMass = 398600.4;  // with the gravitational constant, km³/s²
    // For a semi-major axis of 6726 km the root is about 873.7 s, which gives some 5490 s for a
    // revolution, or 0.0635 days.
    return std::sqrt(std::pow(semiMajorAxis, 3) / EarthMass) * 2 * std::numbers::pi / 86400;
}

// Tiangong-1 first flew between these distances from the Earth's centre.
constexpr double TiangongLow = 6706, TiangongHigh = 6746;  // km

// Values stand in the order of the fields of Elements, which is not the order in which
// EllipticalOrbit takes them. The last row derives its shape from the two distances: 40 / 13452
// gives an eccentricity of about 0.003.
const Elements Table[] = {
    {195700102, 0.06680555555555556, 0.05201, 6586, -20, 5, 65.1, 45},
    {195800101, 0.07972222222222222, 0.14, 6729, 51, -25, 33.24, 90},
    {Mir, 0.06194444444444445, 0.010650351234987537, 6549, 120, 20, 51.6, 45},
    {199703701, 0.06979166666666667, 0.00033524703515904554, 7156.5, 140, 40, 98.5, 0},
    {200900301, 0.06624305555555556, 0, 6900, -2, 65, 82.44, 0},
    {201006204, 0.06767361111111111, 0.002211284685070262, 6994, -100, 60, 71.9761, 0},
    {Tiangong, PeriodOf((TiangongLow + TiangongHigh) / 2),
     (TiangongHigh - TiangongLow) / (TiangongLow + TiangongHigh), TiangongLow, 235, 75, 42.7393, 0},
};

// The reference points into the static table, so it stays valid after the call. An id without a
// row throws.
const Elements& ElementsOf(int32_t id) {
    for (const Elements& row : Table)
        if (row.id == id)
            return row;
    throw Engine::ArgumentError("Unknown Sputnik");
}

/// The orbit sinks over the years, gets round during the last revolution and then falls.
void LetMirSink(DynamicEllipseBodyMath& body, const Elements& row, double launchJD, double stopJD) {
    constexpr double LastPericentre = 6421, LastNode = 250, LastMeanAnomaly = 90;
    // Runs from 0 at launch to 1 at stopJD and is not clamped, so dates outside that span
    // extrapolate. The two dates must differ.
    const auto share = [=](double jd) { return (jd - launchJD) / (stopJD - launchJD); };
    // Keeps the table's value until one period before stopJD, then falls evenly to 0; half a
    // period before the end it is half as large.
    body.GetEccentricity = [=](double jd) {
        return clamp01((stopJD - jd) / row.period) * row.eccentricity;
    };
    // From 120 degrees at launch to 250 at the end, so 185 midway.
    body.GetAscendingNode = [=](double jd) {
        return LastNode * share(jd) + row.node * (1 - share(jd));
    };
    body.GetMeanAnomalyInEpoch = [=](double jd) {
        return LastMeanAnomaly * share(jd) + row.meanAnomaly * (1 - share(jd));
    };
    // Holds 6549 km until a sixth of a period, about 15 minutes, before stopJD, then drops to
    // 6421. Halfway through the drop the sine is 0.707 and the pericentre about 6511.5 km.
    body.GetPericenter = [=](double jd) {
        const double s = std::sin(clamp01((stopJD - jd) * 6 / row.period) * std::numbers::pi / 2);
        return s * row.pericentre + (1 - s) * LastPericentre;
    };
}

// The later, lower orbit of Tiangong-1 and the way down to it
constexpr double TiangongMergeJD = 2457704, TiangongFinalJD = 2458196;

// Valid from TiangongFinalJD, where the merge ends, to stopJD.
std::shared_ptr<DynamicEllipseBodyMath> TiangongFinal(double stopJD) {
    constexpr double Epoch = 2458210.1715856483, Pericentre = 6591, LastPericentre = 6515;
    const EllipticalOrbit ellipse(LastPericentre, 0.0006135910415707931, 42.7393, 196.1141,
                                  335.0657, 25.0237, 0.060627370459118014, Epoch);
    auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EquatorFrame);
    body->SetMinValidDate(TiangongFinalJD);
    body->SetMaxValidDate(stopJD);
    // Starts level at 6591 km and falls ever faster to 6515 at Epoch, some 14 days later; halfway
    // there it is about 6568.7. Past Epoch the cosine turns negative, so the pericentre sinks
    // below 6515.
    body->GetPericenter = [](double jd) {
        const double c =
            std::cos((jd - TiangongFinalJD) * (std::numbers::pi / 2) / (Epoch - TiangongFinalJD));
        return c * Pericentre + (1 - c) * LastPericentre;
    };
    return body;
}

}  // namespace

OrbitBuilder::Orbits SputnikOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                       SolarObject*) {
    const Elements& row = ElementsOf(mission.id);
    SolarObject& earth = *Objects::earth();
    const double launchJD = mission.launchJD, stopJD = mission.stopJD;
    const double orbitJD = launchJD + LaunchBodyMath::LT;
    // The angles follow in the order inclination, node, argument of pericentre, mean anomaly. The
    // epoch is the launch date, not the later orbitJD at which the segment begins.
    const EllipticalOrbit ellipse(row.pericentre, row.eccentricity, row.inclination, row.node,
                                  row.argOfPericentre, row.meanAnomaly, row.period, launchJD);
    auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EquatorFrame);
    body->SetMaxValidDate(stopJD);
    if (row.id == Mir)
        LetMirSink(*body, row, launchJD, stopJD);
    // Climbs evenly from 6706 km at launch to 6731 at the merge date, with 6718.5 midway. The
    // function holds a copy of the row.
    if (row.id == Tiangong)
        body->GetPericenter = [=](double jd) {
            constexpr double LaterPericentre = 6731;
            const double t = (jd - launchJD) / (TiangongMergeJD - launchJD);
            return LaterPericentre * t + row.pericentre * (1 - t);
        };
    const bool isRegular = IsRegular(row.eccentricity);
    const Orbit geo = Segment(object.name + " geo", earth, SolarOrbit::Orbiting, body, orbitJD,
                              row.id == Tiangong ? TiangongMergeJD : stopJD, isRegular);
    const Orbit launch =
        Segment(object.name + " launch", earth, SolarOrbit::Orbiting,
                std::make_shared<LaunchBodyMath>(ModelOf(earth), body, launchJD, orbitJD,
                                                 LaunchLonLatAlt(mission), row.inclination),
                launchJD, orbitJD);
    if (row.id != Tiangong)
        return {launch, geo};

    // Made before the merge, which needs both ellipses; the list returned below is in order of
    // flight.
    const Orbit finish = Segment(object.name + " finish", earth, SolarOrbit::Orbiting,
                                 TiangongFinal(stopJD), TiangongFinalJD, stopJD, isRegular);
    const Orbit merge =
        Segment(object.name + " merge", earth, SolarOrbit::Orbiting,
                std::make_shared<MergeEllipseBodyMath>(ModelOf(earth), body, finish->bodyMath,
                                                       TiangongMergeJD, TiangongFinalJD),
                TiangongMergeJD, TiangongFinalJD, isRegular);
    return {launch, geo, merge, finish};
}

}  // namespace Corvane::Sky
