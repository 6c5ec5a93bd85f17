/*
 * Turns mean elements into a position and velocity at a given time. The constructor does the work
 * that doesn't depend on time: it converts the units, corrects the mean motion, and finds the
 * rates and the drag terms, then sets up Sun and Moon for long periods. At() starts from the
 * epoch's elements on each call, adds drift, drag and the pull of Sun and Moon, and hands the
 * result to ToState(), which solves Kepler's equation and adds the short swings. ToGeodetic()
 * takes such a state to latitude, longitude and height.
 */
#include "astronomy/sgp4/SatelliteOrbit.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "astronomy/sgp4/Gravity.h"

namespace Corvane::Astronomy {

using namespace Gravity;

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double TwoPi = 2 * Pi;
constexpr double Degree = Pi / 180;
constexpr double MinutesPerDay = 1440;
constexpr double DeepSpacePeriod = 225;  // minutes
constexpr double SystemEarthRadius = 6371;
constexpr double J3OverJ2 = J3 / J2;

double Square(double x) {
    return x * x;
}

double Cube(double x) {
    return x * x * x;
}

/// Greenwich mean sidereal time of 1982, in radians, with UTC for UT1.
double SiderealTime(double jd) {
    const double t = (jd - 2451545) / 36525;
    const double seconds = 67310.54841 + (876600.0 * 3600 + 8640184.812866) * t + 0.093104 * t * t -
                           6.2e-6 * t * t * t;
    // A degree is 240 seconds of time. fmod keeps the sign of its first argument, so dates well
    // before 2000 come out negative and need a turn added.
    const double angle = std::fmod(seconds * Degree / 240, TwoPi);
    return angle < 0 ? angle + TwoPi : angle;
}

/// Long-period terms of the inclination: they move the anomaly and the eccentricity's vector.
double LongitudeTerm(double cosI, double sinI) {
    constexpr double SmallestDivisor = 1.5e-12;  // An orbit of 180° would divide by zero.
    const double divisor = std::abs(1 + cosI) > SmallestDivisor ? 1 + cosI : SmallestDivisor;
    return -0.25 * J3OverJ2 * sinI * (3 + 5 * cosI) / divisor;
}

/// Kepler's equation in the elements that stay defined for a circle; answers E + ω.
double SolveKepler(double u, double axn, double ayn) {
    // Newton's method, starting at u. For a circle axn and ayn are zero, the first step is zero
    // and u itself comes back. The clamp keeps a small divisor at high eccentricity from throwing
    // the angle far off. After ten rounds the last value is returned, settled or not.
    constexpr double LargestStep = 0.95;
    double e = u;
    for (int i = 0; i < 10; ++i) {
        const double sinE = std::sin(e), cosE = std::cos(e);
        const double step = (u - ayn * cosE + axn * sinE - e) / (1 - cosE * axn - sinE * ayn);
        e += std::clamp(step, -LargestStep, LargestStep);
        if (std::abs(step) < 1e-12)
            break;
    }
    return e;
}

const char* Reason(PropagationError::Code code) {
    switch (code) {
        case PropagationError::Eccentricity:
            return "the mean eccentricity left its range";
        case PropagationError::MeanMotion:
            return "the mean motion isn't positive";
        case PropagationError::PerturbedEccentricity:
            return "the eccentricity left its range";
        case PropagationError::SemiLatusRectum:
            return "the semi-latus rectum is negative";
        case PropagationError::Decayed:
            return "the satellite is below the surface";
    }
    return "unknown";
}

}  // namespace

PropagationError::PropagationError(const std::string& satellite, Code code)
    : std::runtime_error(fmt::format("{}: {}", satellite, Reason(code))), code(code) {}

SatelliteOrbit::SatelliteOrbit(ElementSet elements) : elements_(std::move(elements)) {
    // The order is that of MeanState's members. Revolutions a day become radians a minute: 15.5
    // gives about 0.0676.
    epoch_ = {elements_.meanMotion * TwoPi / MinutesPerDay,
              elements_.eccentricity,
              elements_.inclination * Degree,
              elements_.node * Degree,
              elements_.perigee * Degree,
              elements_.meanAnomaly * Degree};
    // The order matters: FindRates() replaces the epoch's mean motion and sets the axis that
    // FindDrag() reads, and the test of the period and DeepSpace take the corrected mean motion
    // too.
    FindRates();
    FindDrag();
    if (TwoPi / epoch_.meanMotion >= DeepSpacePeriod)
        deepSpace_.emplace(epoch_, rates_, elements_.epochJD, SiderealTime(elements_.epochJD));
}

double SatelliteOrbit::PeriodDays() const {
    return TwoPi / epoch_.meanMotion / MinutesPerDay;
}

double SatelliteOrbit::NodeRate() const {
    return rates_.node * MinutesPerDay;
}

double SatelliteOrbit::SemiMajorAxis() const {
    return semiMajorAxis_ * EarthRadius / SystemEarthRadius;
}

/// Frees the published mean motion of its short-period part and finds what the Earth's shape does
/// to node, perigee and anomaly.
void SatelliteOrbit::FindRates() {
    const double cosI = std::cos(epoch_.inclination), c2 = cosI * cosI, c4 = c2 * c2;
    const double beta2 = 1 - Square(epoch_.eccentricity), beta = std::sqrt(beta2);

    // Kepler's third law gives a first axis from the published mean motion. `delta` is the share
    // of the mean motion due to J2; it is worked out once with this axis and again with the
    // corrected one, and then divided out. The final axis comes from the freed mean motion, so
    // that the two agree.
    const double published = std::pow(Xke / epoch_.meanMotion, 2.0 / 3.0);
    const double shape = 0.75 * J2 * (3 * c2 - 1) / (beta * beta2);
    double delta = shape / Square(published);
    const double corrected =
        published * (1 - delta * delta - delta * (1.0 / 3 + 134 * delta * delta / 81));
    delta = shape / Square(corrected);
    epoch_.meanMotion /= 1 + delta;
    semiMajorAxis_ = std::pow(Xke / epoch_.meanMotion, 2.0 / 3.0);

    const double n = epoch_.meanMotion;
    // p2 is one over the square of the semi-latus rectum. t1 carries the first order of J2, t2 its
    // square and t3 J4.
    const double p2 = 1 / Square(semiMajorAxis_ * beta2);
    const double t1 = 1.5 * J2 * p2 * n;
    const double t2 = 0.5 * t1 * J2 * p2;
    const double t3 = -0.46875 * J4 * p2 * p2 * n;
    rates_.meanAnomaly =
        n + 0.5 * t1 * beta * (3 * c2 - 1) + 0.0625 * t2 * beta * (13 - 78 * c2 + 137 * c4);
    // To first order the perigee stands still where 5 · cos² i = 1, at about 63.4°.
    rates_.perigee = -0.5 * t1 * (1 - 5 * c2) + 0.0625 * t2 * (7 - 114 * c2 + 395 * c4) +
                     t3 * (3 - 36 * c2 + 49 * c4);
    // The factor cosI makes the node of a polar orbit stand still; below 90° the leading term −t1
    // turns it westward.
    rates_.node = (-t1 + 0.5 * t2 * (4 - 19 * c2) + 2 * t3 * (3 - 7 * c2)) * cosI;
}

void SatelliteOrbit::FindDrag() {
    const double e = epoch_.eccentricity, n = epoch_.meanMotion, a = semiMajorAxis_;
    const double cosI = std::cos(epoch_.inclination), sinI = std::sin(epoch_.inclination);
    const double beta2 = 1 - e * e;

    // The air's density falls with the fourth power of the height above s, which low perigees bring
    // down; q0 = 120 km.
    const double perigeeHeight = (a * (1 - e) - 1) * EarthRadius;
    // The three cases join without a jump: 156 − 78 = 78 and 98 − 78 = 20. A perigee at 120 km
    // gives s = 42 km and a density of (78 / 6378.135)⁴. Below, s turns from a height into a
    // distance from the Earth's centre in Earth radii.
    double s = 78;
    if (perigeeHeight < 98)
        s = 20;
    else if (perigeeHeight < 156)
        s = perigeeHeight - 78;
    const double density = std::pow((120 - s) / EarthRadius, 4);
    s = s / EarthRadius + 1;

    const double xi = 1 / (a - s);
    const double eta = a * e * xi, eta2 = eta * eta, eeta = e * eta;
    // eta passes 1 when the perigee lies below s. Without the absolute value, the power of 3.5
    // would then be taken of a negative number and give NaN.
    const double psi2 = std::abs(1 - eta2);
    const double coef = density * std::pow(xi, 4);
    const double coef1 = coef / std::pow(psi2, 3.5);
    const double x3thm1 = 3 * cosI * cosI - 1, x1mth2 = 1 - cosI * cosI;
    const double c2 = coef1 * n *
                      (a * (1 + 1.5 * eta2 + eeta * (4 + eta2)) +
                       0.375 * J2 * xi / psi2 * x3thm1 * (8 + 3 * eta2 * (8 + eta2)));
    const double c1 = elements_.bstar * c2;
    // c3 and the anomaly's term divide by the eccentricity, so both are dropped for orbits that
    // are nearly circles.
    const bool eccentric = e > 1e-4;
    const double c3 = eccentric ? -2 * coef * xi * J3OverJ2 * n * sinI / e : 0;

    Drag& d = drag_;
    // The test of the period must match the constructor's, so that orbits with a DeepSpace part
    // leave out the higher terms.
    d.simple = a * (1 - e) < 220 / EarthRadius + 1 || TwoPi / n >= DeepSpacePeriod;
    d.c1 = c1;
    d.c4 = 2 * n * coef1 * a * beta2 *
           (eta * (2 + 0.5 * eta2) + e * (0.5 + 2 * eta2) -
            J2 * xi / (a * psi2) *
                (-3 * x3thm1 * (1 - 2 * eeta + eta2 * (1.5 - 0.5 * eeta)) +
                 0.75 * x1mth2 * (2 * eta2 - eeta * (1 + eta2)) * std::cos(2 * epoch_.perigee)));
    d.c5 = 2 * coef1 * a * beta2 * (1 + 2.75 * (eta2 + eeta) + eeta * eta2);
    d.eta = eta;
    d.perigee = elements_.bstar * c3 * std::cos(epoch_.perigee);
    d.anomaly = eccentric ? -2.0 / 3 * coef * elements_.bstar / eeta : 0;
    // The values at the epoch, which At() subtracts so that these swings start from zero.
    d.anomalyStart = Cube(1 + eta * std::cos(epoch_.meanAnomaly));
    d.sinAnomaly = std::sin(epoch_.meanAnomaly);
    const double nodeByJ2 = -1.5 * J2 / Square(a * beta2) * n * cosI;
    d.node = 3.5 * beta2 * nodeByJ2 * c1;
    // At() shrinks the axis by (1 − c1·t)², so the mean motion grows as (1 − c1·t)⁻³, about 1 +
    // 3·c1·t, and its integral gains 1.5·c1·t². t3 to t5 carry the same expansion further with d2
    // to d4.
    d.t2 = 1.5 * c1;
    // The terms below keep their zeros, and At() doesn't read them when `simple` is set.
    if (d.simple)
        return;
    d.d2 = 4 * a * xi * c1 * c1;
    const double step = d.d2 * xi * c1 / 3;
    d.d3 = (17 * a + s) * step;
    d.d4 = 0.5 * step * a * xi * (221 * a + 31 * s) * c1;
    d.t3 = d.d2 + 2 * c1 * c1;
    d.t4 = 0.25 * (3 * d.d3 + c1 * (12 * d.d2 + 10 * c1 * c1));
    d.t5 =
        0.2 * (3 * d.d4 + 12 * c1 * d.d3 + 6 * d.d2 * d.d2 + 15 * c1 * c1 * (2 * d.d2 + c1 * c1));
}

SatelliteOrbit::State SatelliteOrbit::At(double t) const {
    const Drag& d = drag_;
    MeanState mean = epoch_;
    mean.meanAnomaly += rates_.meanAnomaly * t;
    mean.perigee += rates_.perigee * t;
    mean.node += rates_.node * t + d.node * t * t;

    double axisFactor = 1 - d.c1 * t;
    double eccentricityLoss = elements_.bstar * d.c4 * t;
    double longitudeGain = d.t2 * t * t;
    if (!d.simple) {
        // The shift comes from the anomaly before it is moved, and the sine below from the anomaly
        // after. Anomaly and perigee move by opposite amounts, so their sum stays as it was.
        const double shift =
            d.perigee * t +
            d.anomaly * (Cube(1 + d.eta * std::cos(mean.meanAnomaly)) - d.anomalyStart);
        mean.meanAnomaly += shift;
        mean.perigee -= shift;
        axisFactor -= t * t * (d.d2 + t * (d.d3 + t * d.d4));
        eccentricityLoss += elements_.bstar * d.c5 * (std::sin(mean.meanAnomaly) - d.sinAnomaly);
        longitudeGain += t * t * t * (d.t3 + t * (d.t4 + t * d.t5));
    }
    // Must come before the axis is worked out, because the mean motion is part of what is handed
    // over and the axis follows from it.
    if (deepSpace_)
        deepSpace_->AddSecular(mean, t);

    // Written as a negation so that NaN fails as well. The power below needs a positive number.
    if (!(mean.meanMotion > 0))
        throw PropagationError(elements_.name, PropagationError::MeanMotion);
    const double axis = std::pow(Xke / mean.meanMotion, 2.0 / 3.0) * axisFactor * axisFactor;
    // Drag has shrunk the axis, so the mean motion is derived anew to keep Kepler's third law.
    mean.meanMotion = Xke / std::pow(axis, 1.5);
    mean.eccentricity -= eccentricityLoss;
    if (!(mean.eccentricity < 1 && mean.eccentricity >= -0.001))
        throw PropagationError(elements_.name, PropagationError::Eccentricity);
    // Drag may carry a nearly round orbit slightly below zero; down to −0.001 that is accepted and
    // raised to a tiny positive value.
    mean.eccentricity = std::max(mean.eccentricity, 1e-6);
    mean.meanAnomaly += epoch_.meanMotion * longitudeGain;

    // Each angle is brought back to one turn, and the anomaly takes up the difference.
    const double longitude = std::fmod(mean.meanAnomaly + mean.perigee + mean.node, TwoPi);
    mean.node = std::fmod(mean.node, TwoPi);
    mean.perigee = std::fmod(mean.perigee, TwoPi);
    mean.meanAnomaly = std::fmod(longitude - mean.perigee - mean.node, TwoPi);

    if (deepSpace_) {
        deepSpace_->AddPeriodic(mean, t);
        // A negative inclination is the same plane with its node on the other side. Half a turn
        // goes onto the node and off the perigee, so their sum is kept.
        if (mean.inclination < 0) {
            mean.inclination = -mean.inclination;
            mean.node += Pi;
            mean.perigee -= Pi;
        }
        if (!(mean.eccentricity >= 0 && mean.eccentricity <= 1))
            throw PropagationError(elements_.name, PropagationError::PerturbedEccentricity);
    }
    return ToState(mean, axis);
}

/// Long- and short-period terms of the Earth's shape, then position and velocity.
SatelliteOrbit::State SatelliteOrbit::ToState(const MeanState& mean, double a) const {
    const double cosI = std::cos(mean.inclination), sinI = std::sin(mean.inclination);
    const double e = mean.eccentricity;
    const double longPeriod = 1 / (a * (1 - e * e));
    // The eccentricity as a vector, along the node and across it, which stays defined when the
    // orbit is a circle and has no perigee. J3 shifts the part across the node.
    const double axn = e * std::cos(mean.perigee);
    const double ayn = e * std::sin(mean.perigee) - longPeriod * 0.5 * J3OverJ2 * sinI;
    const double u = std::fmod(
        mean.meanAnomaly + mean.perigee + longPeriod * LongitudeTerm(cosI, sinI) * axn, TwoPi);

    const double anomaly = SolveKepler(u, axn, ayn);
    const double sinE = std::sin(anomaly), cosE = std::cos(anomaly);
    const double eCosE = axn * cosE + ayn * sinE;
    const double eSinE = axn * sinE - ayn * cosE;
    const double e2 = axn * axn + ayn * ayn;
    const double pl = a * (1 - e2);
    // The J3 term can lift e2 above 1 even if the mean eccentricity is below it. The check has to
    // come before the square roots of pl and 1 − e2.
    if (pl < 0)
        throw PropagationError(elements_.name, PropagationError::SemiLatusRectum);

    const double r = a * (1 - eCosE);
    const double radialSpeed = std::sqrt(a) * eSinE / r;
    const double transverseSpeed = std::sqrt(pl) / r;
    const double beta = std::sqrt(1 - e2);
    const double part = eSinE / (1 + beta);
    // Sine and cosine of the angle from the node to the satellite, straight from the eccentric
    // anomaly, without passing through the true anomaly or the perigee.
    const double sinU = a / r * (sinE - ayn - axn * part);
    const double cosU = a / r * (cosE - axn + ayn * part);
    const double sin2U = 2 * sinU * cosU, cos2U = 1 - 2 * sinU * sinU;

    const double k1 = 0.5 * J2 / pl, k2 = k1 / pl;
    const double x3thm1 = 3 * cosI * cosI - 1, x1mth2 = 1 - cosI * cosI;
    const double radius = r * (1 - 1.5 * k2 * beta * x3thm1) + 0.5 * k1 * x1mth2 * cos2U;
    const double argument = std::atan2(sinU, cosU) - 0.25 * k2 * (7 * cosI * cosI - 1) * sin2U;
    const double node = mean.node + 1.5 * k2 * cosI * sin2U;
    const double inclination = mean.inclination + 1.5 * k2 * cosI * sinI * cos2U;
    // Divided by Xke to match the two speeds above, which are in units where GM and the Earth's
    // radius are 1.
    const double n = mean.meanMotion / Xke;
    const double rDot = radialSpeed - n * k1 * x1mth2 * sin2U;
    const double rvDot = transverseSpeed + n * k1 * (x1mth2 * cos2U + 1.5 * x3thm1);
    // Tested after the short-period terms, against a sphere of the equator's radius and not the
    // flattened Earth.
    if (radius < 1)
        throw PropagationError(elements_.name, PropagationError::Decayed);

    const double sinA = std::sin(argument), cosA = std::cos(argument);
    const double sinN = std::sin(node), cosN = std::cos(node);
    const double si = std::sin(inclination), ci = std::cos(inclination);
    // Unit vectors in the orbit's plane: from the Earth's centre to the satellite, and at right
    // angles to that in the sense of the motion.
    const std::array<double, 3> outward{cosN * cosA - sinN * ci * sinA,
                                        sinN * cosA + cosN * ci * sinA, si * sinA};
    const std::array<double, 3> forward{-sinN * ci * cosA - cosN * sinA,
                                        cosN * ci * cosA - sinN * sinA, si * cosA};
    // The unit of speed, that of a circular orbit at the Earth's radius: about 7.905 km/s.
    constexpr double KmPerSecond = EarthRadius * Xke / 60;
    State state;
    for (int i = 0; i < 3; ++i) {
        state.position[i] = radius * EarthRadius * outward[i];
        state.velocity[i] = KmPerSecond * (rDot * outward[i] + rvDot * forward[i]);
    }
    return state;
}

SatelliteOrbit::Geodetic SatelliteOrbit::ToGeodetic(const State& state, double jd) {
    constexpr double E2 = Flattening * (2 - Flattening);
    const auto [x, y, z] = state.position;
    const double r = std::hypot(x, y);
    double latitude = std::atan2(z, r), c = 1;
    for (int i = 0; i < 10; ++i) {
        // `c` times the Earth's radius is the distance from the surface to the axis along the
        // vertical. It depends on the latitude sought, so the two are refined in turn, starting
        // from the geocentric latitude.
        c = 1 / std::sqrt(1 - E2 * Square(std::sin(latitude)));
        const double next = std::atan2(z + EarthRadius * c * E2 * std::sin(latitude), r);
        const bool settled = std::abs(next - latitude) < 1e-12;
        latitude = next;
        if (settled)
            break;
    }
    // Over a pole the distance from the axis says nothing about the height.
    const double altitude = std::abs(latitude) < 1.5
                                ? r / std::cos(latitude) - EarthRadius * c
                                : z / std::sin(latitude) - EarthRadius * c * (1 - E2);
    // `jd` must be the moment of the state, since sidereal time turns the fixed direction into a
    // longitude east of Greenwich. The difference can reach below −π, and remainder brings it back
    // to −π…π.
    return {latitude, std::remainder(std::atan2(y, x) - SiderealTime(jd), TwoPi), altitude};
}

}  // namespace Corvane::Astronomy
