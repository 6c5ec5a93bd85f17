/*
 * Adds to a satellite's mean elements what the Sun and Moon do to a high orbit, and the pull of
 * the Earth's uneven field on orbits of about one day or half a day. The constructor describes
 * both bodies' orbits, lets MakePerturber reduce each to coefficients, sums their steady rates and
 * picks the resonance terms by mean motion. AddSecular then applies the steady drift and, in
 * resonance, integrates longitude and mean motion; AddPeriodic adds the swings that come and go.
 * Times are minutes from the epoch and angles are radians. AddSecular is const but moves the
 * stored integrator last_, so concurrent calls on one object need a lock.
 */
#include "astronomy/sgp4/DeepSpace.h"

#include <cmath>
#include <numbers>

#include "astronomy/sgp4/Gravity.h"

namespace Corvane::Astronomy {

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double TwoPi = 2 * Pi;
constexpr double EarthRotation = 4.37526908801129966e-3;  // radians a minute
// This is 3°, and MakePerturber applies it at both ends, near 0° and near 180°.
constexpr double SmallestNodeTilt = 5.2359877e-2;         // Below, the node has no rate of its own.
// About 11.5°. AddPeriodic divides by the sine of the inclination from here upwards, which
// multiplies the node's swing by about 5 at the limit.
constexpr double SmallTilt = 0.2;                         // Below, node and perigee swing as one.
// Half a day. The integrator stops at whole multiples of this step from the epoch, which is what
// lets AddResonance resume from a stored state.
constexpr double IntegrationStep = 720;                   // minutes

double Square(double x) {
    return x * x;
}

}  // namespace

/// Where the disturbing body's orbit lies: sines and cosines of its perigee, inclination and node,
/// the node counted from the satellite's.
struct DeepSpace::Geometry {
    // Kept as sines and cosines because the Moon's values are derived in that form. H is the
    // satellite's node minus the body's.
    double cosG, sinG, cosI, sinI, cosH, sinH;
    double strength;  // C
    // The rate is in radians a minute and the anomaly is that at the satellite's epoch; SwingOf
    // combines them as anomaly + rate * time.
    double rate, eccentricity, meanAnomaly;
};

// Periodic offsets for one body at one moment. The node's offset is still multiplied by the sine
// of the satellite's inclination; AddPeriodic either divides that out or works with the product.
struct DeepSpace::Swing {
    double eccentricity, inclination, anomaly, perigee, node;
};

// Projects the body's orbit on the satellite's, then forms steady rates and the coefficients that
// SwingOf needs. The eccentricity must be below 1 and the mean motion nonzero, since both end up
// in divisors.
DeepSpace::Perturber DeepSpace::MakePerturber(const MeanState& epoch, const Geometry& p) {
    const double e = epoch.eccentricity, e2 = e * e;
    const double cosI = std::cos(epoch.inclination), sinI = std::sin(epoch.inclination);
    const double cosW = std::cos(epoch.perigee), sinW = std::sin(epoch.perigee);

    // a1, a7 and a8 are the components of the direction to the body's perigee, on axes set by the
    // satellite's node; a3, a9 and a10 are those of the direction 90° further along the body's
    // orbit. With G and H both 0, the first is (1, 0, 0) and the second (0, cosI, sinI).
    const double a1 = p.cosG * p.cosH + p.sinG * p.cosI * p.sinH;
    const double a3 = -p.sinG * p.cosH + p.cosG * p.cosI * p.sinH;
    const double a7 = -p.cosG * p.sinH + p.sinG * p.cosI * p.cosH;
    const double a8 = p.sinG * p.sinI;
    const double a9 = p.sinG * p.sinH + p.cosG * p.cosI * p.cosH;
    const double a10 = p.cosG * p.sinI;
    // Turning by the satellite's inclination splits both directions into a part in its orbital
    // plane, a2 and a4, and a part along the normal, a5 and a6. If the body moves in that same
    // plane, a5 and a6 are 0, and so are z11 to z23: inclination and node are then left alone.
    const double a2 = cosI * a7 + sinI * a8;
    const double a4 = cosI * a9 + sinI * a10;
    const double a5 = -sinI * a7 + cosI * a8;
    const double a6 = -sinI * a9 + cosI * a10;

    // A further turn by the perigee refers the in-plane parts to the satellite's own perigee.
    const double x1 = a1 * cosW + a2 * sinW;
    const double x2 = a3 * cosW + a4 * sinW;
    const double x3 = -a1 * sinW + a2 * cosW;
    const double x4 = -a3 * sinW + a4 * cosW;
    const double x5 = a5 * sinW;
    const double x6 = a6 * sinW;
    const double x7 = a5 * cosW;
    const double x8 = a6 * cosW;

    const double z31 = 12 * x1 * x1 - 3 * x3 * x3;
    const double z32 = 24 * x1 * x2 - 6 * x3 * x4;
    const double z33 = 12 * x2 * x2 - 3 * x4 * x4;
    const double z11 = -6 * a1 * a5 + e2 * (-24 * x1 * x7 - 6 * x3 * x5);
    const double z12 =
        -6 * (a1 * a6 + a3 * a5) + e2 * (-24 * (x2 * x7 + x1 * x8) - 6 * (x3 * x6 + x4 * x5));
    const double z13 = -6 * a3 * a6 + e2 * (-24 * x2 * x8 - 6 * x4 * x6);
    const double z21 = 6 * a2 * a5 + e2 * (24 * x1 * x5 - 6 * x3 * x7);
    const double z22 =
        6 * (a4 * a5 + a2 * a6) + e2 * (24 * (x2 * x5 + x1 * x6) - 6 * (x4 * x7 + x3 * x8));
    const double z23 = 6 * a4 * a6 + e2 * (24 * x2 * x6 - 6 * x4 * x8);
    const double beta2 = 1 - e2;
    // z31 to z33 must be ready first, as they enter here twice, weighted by e² and by 1 - e².
    const double z1 = 2 * (3 * (a1 * a1 + a2 * a2) + z31 * e2) + beta2 * z31;
    const double z2 = 2 * (6 * (a1 * a3 + a2 * a4) + z32 * e2) + beta2 * z32;
    const double z3 = 2 * (3 * (a3 * a3 + a4 * a4) + z33 * e2) + beta2 * z33;

    // The strength is divided by the mean motion, so slower, higher satellites are disturbed more.
    // s1 carries the factor e, so a circular orbit gets no change of eccentricity from this body.
    const double s3 = p.strength / epoch.meanMotion;
    const double s2 = -0.5 * s3 / std::sqrt(beta2);
    const double s4 = s3 * std::sqrt(beta2);
    const double s1 = -15 * e * s4;
    const double s5 = x1 * x3 + x2 * x4;
    const double s6 = x2 * x3 + x1 * x4;
    const double s7 = x2 * x4 - x1 * x3;

    Perturber body{};
    body.rate = p.rate;
    body.eccentricity = p.eccentricity;
    body.meanAnomaly = p.meanAnomaly;
    // The digit names the factor in SwingOf: 2 goes with f2, 3 with f3 and 4 with sinF. The terms
    // ending in 4 scale with the body's own eccentricity.
    body.e2 = 2 * s1 * s6;
    body.e3 = 2 * s1 * s7;
    body.i2 = 2 * s2 * z12;
    body.i3 = 2 * s2 * (z13 - z11);
    body.l2 = -2 * s3 * z2;
    body.l3 = -2 * s3 * (z3 - z1);
    body.l4 = -2 * s3 * (-21 - 9 * e2) * p.eccentricity;
    body.g2 = 2 * s4 * z32;
    body.g3 = 2 * s4 * (z33 - z31);
    body.g4 = -18 * s4 * p.eccentricity;
    body.h2 = -2 * s2 * z22;
    body.h3 = -2 * s2 * (z23 - z21);

    const double tilt = epoch.inclination;
    // The node's rate is divided by the sine of the inclination, which grows without bound towards
    // the equator: at 2° the factor is already about 29. Within 3° of it, in either direction of
    // motion, the rate is set to 0.
    const bool flat = tilt < SmallestNodeTilt || tilt > Pi - SmallestNodeTilt;
    body.eccentricityRate = s1 * p.rate * s5;
    body.inclinationRate = s2 * p.rate * (z11 + z13);
    body.anomalyRate = -p.rate * s3 * (z1 + z3 - 14 - 6 * e2);
    body.nodeRate = flat || sinI == 0 ? 0 : -p.rate * s2 * (z21 + z23) / sinI;
    // Needs the finished node rate, because a moving node shifts the point from which the perigee
    // is counted.
    body.perigeeRate = s4 * p.rate * (z31 + z33 - 6) - cosI * body.nodeRate;
    return body;
}

DeepSpace::DeepSpace(const MeanState& epoch, const Rates& rates, double epochJD,
                     double siderealTime)
    : epoch_(epoch), rates_(rates), siderealTime_(siderealTime) {
    // J2000, Julian date 2451545, gives 36525 here.
    const double day = epochJD - 2415020;  // since noon of 31 December 1899
    const double cosNode = std::cos(epoch.node), sinNode = std::sin(epoch.node);

    // The Sun's path is held fixed and its node is the zero of right ascension, so H is simply the
    // satellite's node. The rate matches the anomaly's daily growth: 1.19459e-5 * 1440 is about
    // 0.0172020.
    Geometry sun{.cosG = 0.1945905,
                 .sinG = -0.98088458,
                 .cosI = 0.91744867,
                 .sinI = 0.39785416,
                 .cosH = cosNode,
                 .sinH = sinNode,
                 .strength = 2.9864797e-6,
                 .rate = 1.19459e-5,
                 .eccentricity = 0.01675,
                 .meanAnomaly = std::fmod(6.2565837 + 0.017201977 * day, TwoPi)};
    sun_ = MakePerturber(epoch, sun);

    // The Moon's orbit against the equator, from its node on the ecliptic.
    const double moonNode = std::fmod(4.5236020 - 9.2422029e-4 * day, TwoPi);
    // The cosine runs from about 0.878 to 0.949, a tilt between 28.6° and 18.3°, as the node goes
    // round. sinI therefore stays well away from 0 and may be divided by; sinH stays small enough
    // for the positive root in cosH to be the right one.
    const double cosI = 0.91375164 - 0.03568096 * std::cos(moonNode);
    const double sinI = std::sqrt(1 - cosI * cosI);
    const double sinH = 0.089683511 * std::sin(moonNode) / sinI;
    const double cosH = std::sqrt(1 - sinH * sinH);
    // The Moon's perigee longitude, which itself advances. Its daily rate is taken off the Moon's
    // own in the anomaly below: 0.2299715 - 0.0019444 is 0.2280271, which is 1.5835218e-4 a minute
    // times 1440.
    const double gamma = 5.8351514 + 0.0019443680 * day;
    // Moves the perigee's origin from the node on the ecliptic to the node on the equator. With
    // moonNode at 0 the atan2 term vanishes and the argument is gamma itself.
    const double argument =
        gamma - moonNode +
        std::atan2(0.39785416 * std::sin(moonNode) / sinI,
                   cosH * std::cos(moonNode) + 0.91744867 * sinH * std::sin(moonNode));
    Geometry moon{.cosG = std::cos(argument),
                  .sinG = std::sin(argument),
                  .cosI = cosI,
                  .sinI = sinI,
                  .cosH = cosH * cosNode + sinH * sinNode,
                  .sinH = sinNode * cosH - cosNode * sinH,
                  .strength = 4.7968065e-7,
                  .rate = 1.5835218e-4,
                  .eccentricity = 0.05490,
                  .meanAnomaly = std::fmod(4.7199672 + 0.22997150 * day - gamma, TwoPi)};
    moon_ = MakePerturber(epoch, moon);

    // These sums have to be complete before the resonance terms are found, because longitudeRate_
    // includes them.
    eccentricityRate_ = sun_.eccentricityRate + moon_.eccentricityRate;
    inclinationRate_ = sun_.inclinationRate + moon_.inclinationRate;
    anomalyRate_ = sun_.anomalyRate + moon_.anomalyRate;
    perigeeRate_ = sun_.perigeeRate + moon_.perigeeRate;
    nodeRate_ = sun_.nodeRate + moon_.nodeRate;

    const double n = epoch.meanMotion;
    // By Kepler's third law this is the inverse of the semi-major axis, in Earth radii.
    const double aonv = std::pow(n / Gravity::Xke, 2.0 / 3.0);
    // The limits are 0.8 and 1.2 revolutions a day, and below about 1.89 and 2.12. A near-circular
    // half-day orbit fails the eccentricity test and gets no resonance terms.
    if (n > 0.0034906585 && n < 0.0052359877)
        FindDayTerms(aonv, siderealTime);
    else if (n >= 8.26e-3 && n <= 9.24e-3 && epoch.eccentricity >= 0.5)
        FindHalfDayTerms(aonv, siderealTime);
    // Comes last because the terms' methods set longitudeAtEpoch_. A time of 0 makes the first
    // AddResonance start from the epoch.
    last_ = {0, longitudeAtEpoch_, n};
}

void DeepSpace::FindDayTerms(double aonv, double theta) {
    resonance_ = Resonance::Day;
    const double e2 = Square(epoch_.eccentricity), n = epoch_.meanMotion;
    const double cosI = std::cos(epoch_.inclination), sinI = std::sin(epoch_.inclination);
    const double g200 = 1 + e2 * (-2.5 + 0.8125 * e2);
    const double g310 = 1 + 2 * e2;
    const double g300 = 1 + e2 * (-6 + 6.60937 * e2);
    const double f220 = 0.75 * Square(1 + cosI);
    const double f311 = 0.9375 * sinI * sinI * (1 + 3 * cosI) - 0.75 * (1 + cosI);
    const double f330 = 1.875 * std::pow(1 + cosI, 3);
    const double base = 3 * n * n * aonv * aonv;
    // A row holds amplitude, multiple of the perigee, multiple of the longitude, and phase. The
    // phase is multiplied out in advance because AddResonance subtracts it from the multiplied
    // longitude: 2 * (x - 2.8843198) becomes 2 * x - 5.7686396.
    terms_ = {{base * f311 * g310 * 2.1460748e-6 * aonv, 0, 1, 0.13130908},
              {2 * base * f220 * g200 * 1.7891679e-6, 0, 2, 2 * 2.8843198},
              {3 * base * f330 * g300 * 2.2123015e-7 * aonv, 0, 3, 3 * 0.37448087}};
    // The satellite's mean longitude over the turning Earth, which changes slowly when one
    // revolution takes about a day.
    longitudeAtEpoch_ = std::fmod(epoch_.meanAnomaly + epoch_.node + epoch_.perigee - theta, TwoPi);
    // n is taken off because AddResonance adds the integrated mean motion back in its place.
    longitudeRate_ = rates_.meanAnomaly + rates_.perigee + rates_.node - EarthRotation +
                     anomalyRate_ + perigeeRate_ + nodeRate_ - n;
}

void DeepSpace::FindHalfDayTerms(double aonv, double theta) {
    resonance_ = Resonance::HalfDay;
    const double e = epoch_.eccentricity, n = epoch_.meanMotion;
    // Polynomials in the eccentricity: constant, e, e², e³.
    const auto polynomial = [e](double c0, double c1, double c2, double c3) {
        return c0 + e * (c1 + e * (c2 + e * c3));
    };
    // The fits change at eccentricities of 0.65, 0.7 and 0.715, each with its own side for
    // equality. At exactly 0.7, g520 takes its middle fit and g533, g521 and g532 take their upper
    // ones.
    const bool round = e <= 0.65;
    const double g201 = -0.306 - (e - 0.64) * 0.440;
    const double g211 = round ? polynomial(3.616, -13.2470, 16.2900, 0)
                              : polynomial(-72.099, 331.819, -508.738, 266.724);
    const double g310 = round ? polynomial(-19.302, 117.3900, -228.4190, 156.5910)
                              : polynomial(-346.844, 1582.851, -2415.925, 1246.113);
    const double g322 = round ? polynomial(-18.9068, 109.7927, -214.6334, 146.5816)
                              : polynomial(-342.585, 1554.908, -2366.899, 1215.972);
    const double g410 = round ? polynomial(-41.122, 242.6940, -471.0940, 313.9530)
                              : polynomial(-1052.797, 4758.686, -7193.992, 3651.957);
    const double g422 = round ? polynomial(-146.407, 841.8800, -1629.014, 1083.4350)
                              : polynomial(-3581.690, 16178.110, -24462.770, 12422.520);
    const double g520 = round       ? polynomial(-532.114, 3017.977, -5740.032, 3708.2760)
                        : e > 0.715 ? polynomial(-5149.66, 29936.92, -54087.36, 31324.56)
                                    : polynomial(1464.74, -4664.75, 3763.64, 0);
    const bool below = e < 0.7;
    const double g533 = below ? polynomial(-919.22770, 4988.6100, -9064.7700, 5542.21)
                              : polynomial(-37995.780, 161616.52, -229838.20, 109377.94);
    const double g521 = below ? polynomial(-822.71072, 4568.6173, -8491.4146, 5337.524)
                              : polynomial(-51752.104, 218913.95, -309468.16, 146349.42);
    const double g532 = below ? polynomial(-853.66600, 4690.2500, -8624.7700, 5341.4)
                              : polynomial(-40023.880, 170470.89, -242699.48, 115605.82);

    // Functions of the inclination alone. At 0° the sine removes all but f220, which is then 0.75
    // * 4 = 3.
    const double c = std::cos(epoch_.inclination), s = std::sin(epoch_.inclination);
    const double c2 = c * c, s2 = s * s;
    const double f220 = 0.75 * (1 + 2 * c + c2);
    const double f221 = 1.5 * s2;
    const double f321 = 1.875 * s * (1 - 2 * c - 3 * c2);
    const double f322 = -1.875 * s * (1 + 2 * c - 3 * c2);
    const double f441 = 35 * s2 * f220;
    const double f442 = 39.3750 * s2 * s2;
    const double f522 =
        9.84375 * s * (s2 * (1 - 2 * c - 5 * c2) + 0.33333333 * (-2 + 4 * c + 6 * c2));
    const double f523 =
        s * (4.92187512 * s2 * (-2 - 4 * c + 10 * c2) + 6.56250012 * (1 + 2 * c - 3 * c2));
    const double f542 = 29.53125 * s * (2 - 8 * c + c2 * (-12 + 8 * c + 10 * c2));
    const double f543 = 29.53125 * s * (-2 - 8 * c + c2 * (12 + 8 * c - 10 * c2));

    constexpr double Phase22 = 5.7686396, Phase32 = 0.95240898, Phase44 = 1.8014998,
                     Phase52 = 1.0508330, Phase54 = 4.4108898;
    // Every further power of aonv weakens a term with distance. The factor 2 in r44 and r54 goes
    // with the longitude multiple of 2 in their rows.
    const double base2 = 3 * n * n * aonv * aonv;
    const double base3 = base2 * aonv, base4 = base3 * aonv, base5 = base4 * aonv;
    const double r22 = base2 * 1.7891679e-6, r32 = base3 * 3.7393792e-7;
    const double r44 = 2 * base4 * 7.3636953e-9;
    const double r52 = base5 * 1.1428639e-7, r54 = 2 * base5 * 2.1765803e-9;
    terms_ = {{r22 * f220 * g201, 2, 1, Phase22}, {r22 * f221 * g211, 0, 1, Phase22},
              {r32 * f321 * g310, 1, 1, Phase32}, {r32 * f322 * g322, -1, 1, Phase32},
              {r44 * f441 * g410, 2, 2, Phase44}, {r44 * f442 * g422, 0, 2, Phase44},
              {r52 * f522 * g520, 1, 1, Phase52}, {r52 * f523 * g532, -1, 1, Phase52},
              {r54 * f542 * g521, 1, 2, Phase54}, {r54 * f543 * g533, -1, 2, Phase54}};
    // The node and the Earth's angle count twice because the satellite goes round twice a day. The
    // perigee is left out here and enters through the rows' perigee multiples instead.
    longitudeAtEpoch_ = std::fmod(epoch_.meanAnomaly + 2 * epoch_.node - 2 * theta, TwoPi);
    longitudeRate_ =
        rates_.meanAnomaly + anomalyRate_ + 2 * (rates_.node + nodeRate_ - EarthRotation) - n;
}

// Perigee and node must be brought up to date before the resonance step, which derives the mean
// anomaly from them. In resonance that step replaces the mean anomaly and mean motion outright,
// including the drift added here.
void DeepSpace::AddSecular(MeanState& state, double time) const {
    state.eccentricity += eccentricityRate_ * time;
    state.inclination += inclinationRate_ * time;
    state.perigee += perigeeRate_ * time;
    state.node += nodeRate_ * time;
    state.meanAnomaly += anomalyRate_ * time;
    if (resonance_ != Resonance::None)
        AddResonance(state, time, std::fmod(siderealTime_ + time * EarthRotation, TwoPi));
}

void DeepSpace::AddResonance(MeanState& state, double time, double theta) const {
    Integrator at = last_;
    // Starts again from the epoch if the stored state is on the other side of it or further out
    // than the time asked for. With a state at 1440, a call for 2000 goes on from there, while
    // 1000 or -100 restarts. The answer thus doesn't depend on the order of calls.
    if (at.time * time <= 0 || std::abs(time) < std::abs(at.time))
        at = {0, longitudeAtEpoch_, epoch_.meanMotion};

    double longitudeRate = 0, motionRate = 0, motionCurve = 0;
    // Reads at by reference, so it must run again after each step. It takes the perigee from the
    // epoch and its plain rate, not from the caller's state.
    const auto findRates = [&] {
        const double perigee = epoch_.perigee + rates_.perigee * at.time;
        longitudeRate = at.meanMotion + longitudeRate_;
        motionRate = motionCurve = 0;
        for (const ResonanceTerm& term : terms_) {
            const double angle =
                term.perigeeMultiple * perigee + term.longitudeMultiple * at.longitude - term.phase;
            motionRate += term.amplitude * std::sin(angle);
            motionCurve += term.amplitude * term.longitudeMultiple * std::cos(angle);
        }
        // The chain rule: the cosine sum is the slope against longitude, and the longitude's rate
        // makes it a slope against time.
        motionCurve *= longitudeRate;
    };

    const double step = time > 0 ? IntegrationStep : -IntegrationStep;
    findRates();
    // A second-order Taylor step with the rates from the step's start. For 2000 minutes it stops
    // at 1440 and leaves 560; for -1000 it stops at -720 and leaves -280.
    while (std::abs(time - at.time) >= IntegrationStep) {
        at.longitude += longitudeRate * step + motionRate * step * step / 2;
        at.meanMotion += motionRate * step + motionCurve * step * step / 2;
        at.time += step;
        findRates();
    }
    // Stored before the remainder is applied, so the saved state stays on a whole step.
    last_ = at;

    const double rest = time - at.time;
    state.meanMotion = at.meanMotion + motionRate * rest + motionCurve * rest * rest / 2;
    const double longitude = at.longitude + longitudeRate * rest + motionRate * rest * rest / 2;
    // Undoes the definition of longitude in FindDayTerms or FindHalfDayTerms, so a change there
    // must be mirrored here.
    state.meanAnomaly = resonance_ == Resonance::Day
                            ? longitude - state.node - state.perigee + theta
                            : longitude - 2 * state.node + 2 * theta;
}

DeepSpace::Swing DeepSpace::SwingOf(const Perturber& body, double time) {
    const double m = body.meanAnomaly + body.rate * time;
    // The true anomaly to first order in the eccentricity. For the Moon the correction reaches
    // 0.1098 radians, about 6.3°.
    const double f = m + 2 * body.eccentricity * std::sin(m);
    const double sinF = std::sin(f);
    // f2 equals -cos(2f) / 4 and f3 equals -sin(2f) / 4, so these terms swing twice in one
    // revolution of the body, while those in sinF swing once.
    const double f2 = 0.5 * sinF * sinF - 0.25;
    const double f3 = -0.5 * sinF * std::cos(f);
    return {body.e2 * f2 + body.e3 * f3, body.i2 * f2 + body.i3 * f3,
            body.l2 * f2 + body.l3 * f3 + body.l4 * sinF,
            body.g2 * f2 + body.g3 * f3 + body.g4 * sinF, body.h2 * f2 + body.h3 * f3};
}

void DeepSpace::AddPeriodic(MeanState& state, double time) const {
    const Swing sun = SwingOf(sun_, time), moon = SwingOf(moon_, time);
    const double inclination = sun.inclination + moon.inclination;
    const double anomaly = sun.anomaly + moon.anomaly;
    const double perigee = sun.perigee + moon.perigee;
    const double node = sun.node + moon.node;

    state.eccentricity += sun.eccentricity + moon.eccentricity;
    state.inclination += inclination;
    // Taken after the inclination has swung, since both branches below use the new angle.
    const double cosI = std::cos(state.inclination), sinI = std::sin(state.inclination);
    if (state.inclination >= SmallTilt) {
        state.perigee += perigee - cosI * node / sinI;
        state.node += node / sinI;
        state.meanAnomaly += anomaly;
        return;
    }

    // Lyddane's form: close to the equator node and perigee aren't told apart, their sum is.
    const double sinN = std::sin(state.node), cosN = std::cos(state.node);
    // Sine and cosine of the node, both scaled by sinI and shifted to first order. The node's
    // swing already carries that factor, so nothing is divided by a sine that may be near 0.
    const double alpha = sinI * sinN + node * cosN + inclination * cosI * sinN;
    const double beta = sinI * cosN - node * sinN + inclination * cosI * cosN;
    state.node = std::fmod(state.node, TwoPi);
    // Gathers the combined angle while state.node still holds the old value.
    const double sum = state.meanAnomaly + state.perigee + cosI * state.node + anomaly + perigee -
                       inclination * state.node * sinI;
    const double before = state.node;
    state.node = std::atan2(alpha, beta);
    // atan2 answers between -π and π, so the node may seem to jump a whole turn. From 6.20 to
    // -0.08 the gap exceeds π, and adding 2π gives 6.20 again.
    if (std::abs(before - state.node) > Pi)
        state.node += state.node < before ? TwoPi : -TwoPi;
    state.meanAnomaly += anomaly;
    // The perigee takes what is left of the sum, so the new anomaly and node must both be set
    // first.
    state.perigee = sum - state.meanAnomaly - cosI * state.node;
}

}  // namespace Corvane::Astronomy
