/*
 * Builds a flight to the Moon's surface and back from one row of each of two tables. The row
 * becomes a set of Julian dates, and every segment takes its limits from these, so neighbours
 * share the same moment. The way there is made first, because it also creates the orbit around the
 * Moon that a returning crew enters again. After the stay on the ground the path splits: a crew
 * climbs into that orbit and then leaves for the Earth, a sample flies straight home.
 */
#include "sky/missions/builders/ApolloOrbitBuilder.h"

#include <algorithm>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/ApolloTwoPointBodyMath.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/LandingBodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;
using Planets::Theories::EllipticalOrbit;

namespace {

/// Days after the launch with a crew, else Julian dates; but the first one always counts from the
/// launch.
struct Dates {
    int32_t id;
    // In order of time. Where no orbit precedes the way home, `transearth` repeats `backLaunch`.
    double translunar, insertion, moonLanding, backLaunch, transearth, entry, finish;
};

struct Ways {
    double apocelene, pericelene, inclination, period, epochJD;  // km above the ground, degrees
    double earthLongitude, earthLatitude;                        // of the landing
    // Added to the dates of the same name by `FlightOf`; they may be negative, which moves the
    // event forward in time.
    double translunarCorrection, insertionCorrection, transearthCorrection;  // days
    // Three revolutions in each row, for example 3 * 0.0825 = 0.2475, so it has to change along
    // with `period`.
    double landingLead;  // Days before the landing from which the descent may begin
    double geometry;     // of the way to the Moon
};

struct ApolloData : Dates, Ways {};

// 15 / 1440 of a day. It places the entry of two flights before their finish.
constexpr double QuarterHour = 0.010416666666666666;

// clang-format off
constexpr Dates FlightDates[] = {
    {196905903, 0.11820636574074075,  3.159610763888889, 4.281711805555556,  5.181953587962963,  5.641461574074074,               8.127149305555555,  8.137905092592593},
    {196909903, 0.12030023148148149, 3.4759648148148146, 4.605974537037037,  5.919303009259259,  7.185611226851853,              10.182165393518519,  10.19195601851852},
    {197100803, 0.10732916666666667, 3.4143599537037037, 4.510524305555555,  5.906712962962963,  6.191693287037038,               8.991496527777779,  9.001366898148149},
    {197106303, 0.12226400462962964, 3.2720682870370372,  4.36283912037037, 7.1509629629629625,  9.325530555555556,               12.29091087962963,  12.29991898148148},
    {197203103, 0.11074560185185185,  3.103100347222222, 4.353877314814815, 7.3137488425925925,  8.348299421296296,              11.067719907407408, 11.077141203703704},
    {197209603, 0.13793564814814815, 3.5933171296296296, 4.598587962962963,  7.723344907407407,   9.75149513888889,              12.568495370370371, 12.577766203703703},
    {197007201, 0.04861111111111111,  2440846.609722222, 2440849.720833333, 2440850.8215277777, 2440850.8215277777,               2440853.715277778,  2440853.726388889},
    {197200701,                   0,          2441365.5, 2441369.304861111,  2441370.456944444,  2441370.456944444, 2441373.304861111 - QuarterHour,  2441373.304861111},
    {197608101,                   0, 2443004.4659722224,       2443008.775, 2443009.7256944445, 2443009.7256944445, 2443013.246527778 - QuarterHour,  2443013.246527778},
};

// In the same order
constexpr Ways FlightWays[] = {
    {111, 106,  178.7, 0.08333333333333333,  2440850.4, -169.15,  13.32, 0.003,   0.03,      0,                0.25,   1},
    {111, 109,  165.6, 0.08333333333333333, 2440546.25, -165.15, -15.78, 0.005, -0.007,  -0.02,                0.25,   1},
    {114, 104,    166, 0.08222222222222222, 2440989.36, -172.65, -27.02, 0.004, -0.015,  0.037, 0.24666666666666667,   1},
    {123, 103, 151.28, 0.08333333333333333,  2441166.3, -158.13,  26.12, 0.004, -0.025,   0.03,                0.25,   1},
    {126,  96,  169.3,              0.0825, 2441431.64, -156.22,  -0.72, 0.003,  0.037,  0.018,              0.2475,   1},
    {126,  96,  159.9,              0.0825, 2441666.54, -166.11, -17.88, 0.003, -0.003, -0.035,              0.2475,   1},
    {111, 111,     70, 0.08263888888888889,  2440846.5,      68,     47, 0.009,   0.04,  0.014, 0.24791666666666667, 0.6},
    {100, 100,     65, 0.08263888888888889,  2441365.5,      67,     48, 0.055, -0.017,  0.014, 0.24791666666666667, 0.7},
    {115, 115,    120, 0.08263888888888889,  2443004.5,      75,     60, 0.058,  0.012,  0.014, 0.24791666666666667, 0.8},
};
// clang-format on

constexpr bool HasCrew(int32_t id) {
    // Decides two things at once: whether the dates of a row count from the launch, and which way
    // home is built. A new row with Julian dates must be added here, or the launch date would be
    // added to them a second time.
    return id != 197007201 && id != 197200701 && id != 197608101;
}

/// All dates as Julian dates, with their corrections.
ApolloData FlightOf(const MissionData& mission) {
    for (size_t i = 0; i < std::size(FlightDates); ++i) {
        if (FlightDates[i].id != mission.id)
            continue;
        // Both tables are read with one index, so a row inserted in one needs its partner at the
        // same place in the other.
        ApolloData flight{FlightDates[i], FlightWays[i]};
        // Done for every flight, since this date counts from the launch even in rows that
        // otherwise hold Julian dates.
        flight.translunar += mission.launchJD;
        if (HasCrew(flight.id))
            for (double* date : {&flight.insertion, &flight.moonLanding, &flight.backLaunch,
                                 &flight.transearth, &flight.entry, &flight.finish})
                *date += mission.launchJD;
        // The corrections come last and apply to both kinds of rows. For 196905903 the insertion
        // is launch + 3.1596 + 0.03 = launch + 3.1896.
        flight.translunar += flight.translunarCorrection;
        flight.insertion += flight.insertionCorrection;
        flight.transearth += flight.transearthCorrection;
        return flight;
    }
    // Reached when no row has the mission's id; such a flight cannot be built at all.
    throw Engine::ArgumentError("Unknown Apollo Lander");
}

/// The ways there and back.
class Flight {
public:
    using Body = OrbitBuilder::Body;
    using Orbit = OrbitBuilder::Orbit;
    using Orbits = OrbitBuilder::Orbits;

    // `surface_` is computed from `dates_`, so `dates_` must stay declared before it: members are
    // initialised in the order of their declaration, not of this list.
    Flight(const std::string& name, const MissionData& mission, SolarObject& ground)
        : name_(name),
          dates_(FlightOf(mission)),
          surface_(OrbitBuilder::CreateStationary(mission, ground, dates_.moonLanding,
                                                  dates_.backLaunch)) {}

    /// Up to the stay on the ground.
    Orbits There(const MissionData& mission);
    /// Into the orbit around the Moon again, and home.
    Orbits BackWithCrew() const;
    /// Straight home.
    Orbits BackWithSample() const;

private:
    Orbit Around(const char* suffix, SolarObject& body, Body model, double from, double to) const {
        return OrbitBuilder::Segment(name_ + suffix, body, SolarOrbit::Orbiting, std::move(model),
                                     from, to);
    }
    Orbit Between(const char* suffix, SolarObject& body, Body model, double from, double to) const {
        return OrbitBuilder::Segment(name_ + suffix, body, SolarOrbit::Passing, std::move(model),
                                     from, to);
    }
    Orbit MoonOrbit() const;
    // The Moon's place seen from the Earth, turned round and cut to length 1: the direction in
    // which a craft coming from the Moon travels at the entry date.
    Vector3D ToEarth() const { return -moonBody_->GetPosition(dates_.entry).normalized(); }

    std::string name_;
    ApolloData dates_;
    // `moonOrbit_` stays empty until `There` has run, and `BackWithCrew` dereferences it.
    Orbit surface_, moonOrbit_;
    SolarObject &earth_ = *Objects::earth(), &moon_ = *Objects::moon();
    const Body &earthBody_ = OrbitBuilder::ModelOf(earth_),
               &moonBody_ = OrbitBuilder::ModelOf(moon_);
};

/// Until the craft leaves it for the ground.
OrbitBuilder::Orbit Flight::MoonOrbit() const {
    const double radius = moon_.baseObject->Radius * AstroConstants::EarthRadiusKM;
    const double low = radius + dates_.pericelene, high = radius + dates_.apocelene;
    // The same as (high - low) / (high + low). Heights of 111 and 106 km over a radius of about
    // 1737 km give 5 / 3691 = 0.0014, and equal heights give 0.
    const double eccentricity = 2 / (low / high + 1) - 1;
    const EllipticalOrbit ellipse(low, eccentricity,
                                  ApolloOrbitBuilder::StartInclination(dates_.inclination), 0, 0, 0,
                                  dates_.period, dates_.epochJD);
    auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    // Takes the place of the ellipse's fixed inclination. The turn back ends at `transearth`, long
    // after this segment is over, because `BackWithCrew` uses the same body until then.
    body->GetInclination = ApolloOrbitBuilder::TurningInclination(
        dates_.inclination, dates_.period, dates_.insertion, dates_.transearth);
    // The descent never begins before the craft has reached its orbit, even if the lead were
    // longer than the time between insertion and landing.
    const double descentJD = std::max(dates_.insertion, dates_.moonLanding - dates_.landingLead);
    return OrbitBuilder::Segment(name_ + " seleno1", moon_, SolarOrbit::Orbiting, std::move(body),
                                 dates_.insertion, descentJD,
                                 OrbitBuilder::IsRegular(eccentricity));
}

// Must run before `BackWithCrew`, as it fills `moonOrbit_`. The spline is made after both the
// launch and the orbit because it runs from one to the other, though it stands between them in the
// result.
OrbitBuilder::Orbits Flight::There(const MissionData& mission) {
    const Orbit launch = OrbitBuilder::CreateDirectLaunch(
        mission, dates_.translunar, OrbitBuilder::LaunchInclination(mission.launchSiteID),
        moonBody_.get());
    launch->name = name_ + " launch1";
    moonOrbit_ = MoonOrbit();
    // Read back from the segment, so that the landing starts exactly where the orbit stops.
    const double descentJD = moonOrbit_->finishJD;
    const Orbit landing =
        Around(" landing1", moon_,
               std::make_shared<LandingBodyMath>(moonBody_, moonOrbit_->bodyMath,
                                                 surface_->bodyMath, descentJD, dates_.moonLanding),
               descentJD, dates_.moonLanding);
    const Orbit way = Between(" spline1", earth_,
                              std::make_shared<ApolloTwoPointBodyMath>(
                                  earthBody_, launch->bodyMath, moonOrbit_->bodyMath,
                                  dates_.translunar, dates_.insertion, dates_.geometry),
                              dates_.translunar, dates_.insertion);
    return {launch, way, moonOrbit_, landing, surface_};
}

OrbitBuilder::Orbits Flight::BackWithCrew() const {
    const Body& lunar = moonOrbit_->bodyMath;
    // The ascent takes three revolutions unless the departure comes earlier. For 196905903 it ends
    // at 5.182 + 0.25 = 5.432 days after the launch, before the departure at 5.641. If the
    // departure cuts it short, the orbit that follows has no length.
    const double ascentEndJD = std::min(dates_.transearth, dates_.backLaunch + 3 * dates_.period);
    // Starts out from the first orbit's segment under a new name; its dates still belong to the
    // way there and are replaced below.
    const auto orbit = std::make_shared<SolarOrbit>(name_ + " seleno2", *moonOrbit_);
    orbit->startJD = ascentEndJD;
    orbit->finishJD = dates_.transearth;
    const Orbit launch =
        Around(" launch2", moon_,
               std::make_shared<LaunchBodyMath>(moonBody_, surface_->bodyMath, lunar,
                                                dates_.backLaunch, ascentEndJD),
               dates_.backLaunch, ascentEndJD);
    const Orbit landing =
        Around(" landing2", earth_,
               std::make_shared<LandingBodyMath>(
                   earthBody_, Vector3D{dates_.earthLongitude, dates_.earthLatitude, 1}, ToEarth(),
                   dates_.entry, dates_.finish),
               dates_.entry, dates_.finish);
    // Needs the landing's body as its goal, so the landing is made first although it is flown
    // last.
    const Orbit way =
        Between(" spline2", earth_,
                std::make_shared<ApolloTwoPointBodyMath>(earthBody_, lunar, landing->bodyMath,
                                                         dates_.transearth, dates_.entry, 1),
                dates_.transearth, dates_.entry);
    return {launch, orbit, way, landing};
}

// Uses neither the orbit around the Moon nor a landing segment of its own: a short climb leads to
// one spline that goes on down to the ground.
OrbitBuilder::Orbits Flight::BackWithSample() const {
    constexpr double ClimbDays = 0.1;
    const double climbEndJD = dates_.backLaunch + ClimbDays;
    const Vector3D place = surface_->bodyMath->GetPosition(dates_.backLaunch);
    // The landing place turned with the Earth to where it is at the finish. Taken at another date,
    // the craft would come down at a different longitude.
    const Vector3D field =
        LaunchBodyMath::LocalRotation(*earthBody_, dates_.finish) *
        MathLib::MathEx::LonLatDegToDecart(dates_.earthLongitude, dates_.earthLatitude) *
        OrbitBuilder::MagicStationaryLift;
    // All four vectors are multiples of `place`, which counts from the Moon's centre, so the craft
    // rises straight up from where it stood.
    const Orbit launch =
        Between(" launch2", moon_,
                std::make_shared<TwoPointSplineBodyMath>(moonBody_, place, place, 1.5 * place,
                                                         10 * place, dates_.backLaunch, climbEndJD),
                dates_.backLaunch, climbEndJD);
    // The last vector blends the direction of flight from the Moon with -field, which points down
    // at the landing place, so the path ends steeply towards the ground.
    auto home = std::make_shared<ApolloTwoPointBodyMath>(earthBody_, launch->bodyMath, field,
                                                         10 * ToEarth() - 5 * field, climbEndJD,
                                                         dates_.finish, 1);
    home->SetMaxValidDate(dates_.finish);
    return {launch, Between(" spline2", earth_, std::move(home), climbEndJD, dates_.finish)};
}

}  // namespace

std::function<double(double)> ApolloOrbitBuilder::TurningInclination(double inclination,
                                                                     double period,
                                                                     double insertionJD,
                                                                     double departureJD) {
    // Everything is captured by value, since the function is kept by a body that outlives this
    // call.
    return [=, start = StartInclination(inclination)](double jd) {
        // The nearer end of the stay counts. Before the insertion or after the departure the
        // number is negative and the clamp makes it 0, which gives the start inclination. With an
        // infinite departure only the first turn happens. For an inclination of 178.7 the start is
        // 185.145, and a weight of 0.5 gives 181.92.
        const double days = std::min(jd - insertionJD, departureJD - jd);
        const double weight = MotionMath::Blend(MathLib::MathEx::clamp01(days / period));
        return inclination * weight + start * (1 - weight);
    };
}

OrbitBuilder::Orbits ApolloOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                      SolarObject* parent) {
    Flight flight(object.name, mission, *parent);
    // Has to precede the way back, which relies on the orbit stored in `flight`.
    Orbits orbits = flight.There(mission);
    const Orbits back = HasCrew(mission.id) ? flight.BackWithCrew() : flight.BackWithSample();
    orbits.insert(orbits.end(), back.begin(), back.end());
    return orbits;
}

}  // namespace Corvane::Sky
