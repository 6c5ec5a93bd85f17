/*
 * Solves motion around one body: carrying a state through time, turning it into orbital elements,
 * and finding the conics that join two points in a given time. Propagate solves for a universal
 * variable with Stumpff's functions, so ellipses and hyperbolas share one formula. Lambert makes
 * the wanted time dimensionless and searches TimeOfFlight with Bisect for each x that matches it.
 * The functions share no state; lengths, seconds and mu have to be in matching units.
 */
#include "tools/missions/Conics.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Corvane::Missions {

namespace {

constexpr double Pi = std::numbers::pi;

// Stumpff's functions of z

double StumpffC(double z) {
    // z is positive on an ellipse and negative on a hyperbola. Near zero the closed forms would
    // divide a nearly cancelled difference by a tiny number, so a series takes over; at z = 0 it
    // gives 1/2.
    if (z > 1e-4)
        return (1 - std::cos(std::sqrt(z))) / z;
    if (z < -1e-4)
        return (std::cosh(std::sqrt(-z)) - 1) / -z;
    return 0.5 - z / 24 + z * z / 720;
}

double StumpffS(double z) {
    if (z > 1e-4)
        return (std::sqrt(z) - std::sin(std::sqrt(z))) / std::pow(z, 1.5);
    if (z < -1e-4)
        return (std::sinh(std::sqrt(-z)) - std::sqrt(-z)) / std::pow(-z, 1.5);
    return 1.0 / 6 - z / 120 + z * z / 5040;
}

/// The way back from a growing function's value to its argument.
template <class F>
double Bisect(double low, double high, double value, F function) {
    // Needs a function that grows from low to high; callers with a falling one negate both
    // function and value. A value out of range ends at the nearer border.
    for (int i = 0; i < 200 && high - low > 1e-15 * (1 + std::abs(low)); ++i) {
        const double middle = (low + high) / 2;
        (function(middle) < value ? low : high) = middle;
    }
    return (low + high) / 2;
}

/// Izzo's time of flight for his variable x; lambda tells the shape of the triangle.
double TimeOfFlight(double x, double lambda, int revolutions) {
    const double y = std::sqrt(1 - lambda * lambda * (1 - x * x));
    const double w = 1 - x * x;
    // At x = 1 the formula below would divide by zero. With lambda = 0 and x = 1, eta is 1 and s1
    // is 0, so the sum stays 1 and the time is 4 / 3 / 2 = 2/3.
    if (x > 0 && std::abs(w) < 0.01 && revolutions == 0) {
        // Close to a parabola, a series
        const double eta = y - lambda * x, s1 = (1 - lambda - x * eta) / 2;
        double term = 1, sum = 1;
        for (int j = 0; j < 60; ++j)
            sum += term *= (3.0 + j) * (1.0 + j) / (2.5 + j) * s1 / (j + 1);
        return (eta * eta * eta * 4 / 3 * sum + 4 * lambda * eta) / 2;
    }
    const double psi = w > 0 ? std::atan2((y - x * lambda) * std::sqrt(w), x * y + lambda * w)
                             : std::asinh((y - x * lambda) * std::sqrt(-w));
    return ((psi + revolutions * Pi) / std::sqrt(std::abs(w)) - x + lambda * y) / w;
}

}  // namespace

State Propagate(const State& state, double mu, double seconds) {
    const double r0 = state.r.magnitude(), root = std::sqrt(mu);
    const double alpha = 2 / r0 - state.v.sqrMagnitude() / mu;
    // alpha is positive on an ellipse, where whole turns change nothing. With a period of 100 s,
    // 260 s become 260 - 3 * 100 = -40 s, so the time left can be negative.
    if (alpha > 0) {
        const double period = PeriodOf(1 / alpha, mu);
        seconds -= period * std::round(seconds / period);
    }
    const double radial = Vector3D::Dot(state.r, state.v) / root;
    const auto distance = [&](double chi) {
        const double z = alpha * chi * chi;
        return chi * chi * StumpffC(z) + radial * chi * (1 - z * StumpffS(z)) +
               r0 * (1 - z * StumpffC(z));
    };
    const auto time = [&](double chi) {
        const double z = alpha * chi * chi;
        return (radial * chi * chi * StumpffC(z) +
                (1 - alpha * r0) * chi * chi * chi * StumpffS(z) + r0 * chi) /
               root;
    };
    // The time grows with chi; Newton's steps stay inside a bracket.
    double low = -1, high = 1;
    while (time(low) > seconds)
        low *= 2;
    while (time(high) < seconds)
        high *= 2;
    double chi = (low + high) / 2;
    for (int i = 0; i < 200; ++i) {
        const double miss = time(chi) - seconds;
        (miss < 0 ? low : high) = chi;
        // The slope of time is distance(chi) / root. A step that leaves the bracket, or isn't a
        // number, is replaced by the middle.
        double next = chi - miss * root / distance(chi);
        if (!(next > low && next < high))
            next = (low + high) / 2;
        if (std::abs(next - chi) <= 1e-14 * std::abs(chi))
            break;
        chi = next;
    }
    const double z = alpha * chi * chi, c = StumpffC(z), s = StumpffS(z);
    const double f = 1 - chi * chi / r0 * c;
    // Uses the time shortened by whole turns, because chi was solved for that one.
    const double g = seconds - chi * chi * chi / root * s;
    const Vector3D r = f * state.r + g * state.v;
    const double r1 = r.magnitude();
    const double df = root / (r1 * r0) * (z * s - 1) * chi;
    const double dg = 1 - chi * chi / r1 * c;
    return {r, df * state.r + dg * state.v};
}

double PeriodOf(double semiMajorAxis, double mu) {
    return 2 * Pi * std::sqrt(semiMajorAxis * semiMajorAxis * semiMajorAxis / mu);
}

Elements ElementsOf(const State& state, double mu) {
    const auto& [r, v] = state;
    const double distance = r.magnitude();
    const Vector3D h = Vector3D::Cross(r, v);
    const Vector3D e = Vector3D::Cross(v, h) / mu - r / distance;
    Elements o{};
    o.semiMajorAxis = 1 / (2 / distance - v.sqrMagnitude() / mu);
    o.eccentricity = e.magnitude();
    o.inclination = std::atan2(std::hypot(h.x, h.y), h.z);
    // An orbit in the ecliptic itself has no node. atan2 still answers a direction, and
    // argOfPericentre counts from the same one, so the two belong together.
    o.node = std::atan2(h.x, -h.y);
    const Vector3D toNode{std::cos(o.node), std::sin(o.node), 0};
    const Vector3D across = Vector3D::Cross(h.normalized(), toNode);
    // A circle has its pericentre wherever the body is.
    const Vector3D apsis = o.eccentricity > 1e-9 ? e / o.eccentricity : r / distance;
    o.argOfPericentre = std::atan2(Vector3D::Dot(apsis, across), Vector3D::Dot(apsis, toNode));
    const double angle = std::atan2(Vector3D::Dot(Vector3D::Cross(apsis, r), h.normalized()),
                                    Vector3D::Dot(apsis, r));
    const double half = std::tan(angle / 2);
    if (o.eccentricity < 1) {
        const double E =
            2 * std::atan(half * std::sqrt((1 - o.eccentricity) / (1 + o.eccentricity)));
        o.meanAnomaly = E - o.eccentricity * std::sin(E);
    } else {
        const double F =
            2 * std::atanh(half * std::sqrt((o.eccentricity - 1) / (o.eccentricity + 1)));
        o.meanAnomaly = o.eccentricity * std::sinh(F) - F;
    }
    return o;
}

std::vector<Transfer> Lambert(const Vector3D& r1, const Vector3D& r2, double seconds, double mu,
                              int maxRevolutions) {
    const double d1 = r1.magnitude(), d2 = r2.magnitude(), c = Vector3D::Distance(r1, r2);
    const double s = (d1 + d2 + c) / 2;
    const Vector3D u1 = r1 / d1, u2 = r2 / d2;
    // The points have to span a plane with the centre, or there is no pole.
    Vector3D pole = Vector3D::Cross(u1, u2).normalized();
    double lambda = std::sqrt(std::max(0.0, 1 - c / s));
    // From (1, 0, 0) to (0, 1, 0) the pole is north and the way a quarter turn. To (0, -1, 0) it
    // is south, so it is flipped and the way is three quarters.
    if (pole.z < 0) {  // More than half a turn
        pole = -pole;
        lambda = -lambda;
    }
    const Vector3D t1 = Vector3D::Cross(pole, u1), t2 = Vector3D::Cross(pole, u2);
    const double T = std::sqrt(2 * mu / (s * s * s)) * seconds;
    const double gamma = std::sqrt(mu * s / 2), rho = (d1 - d2) / c;
    const double sigma = std::sqrt(std::max(0.0, 1 - rho * rho));

    std::vector<Transfer> transfers;
    const auto add = [&](double x) {
        const double y = std::sqrt(1 - lambda * lambda * (1 - x * x));
        const double a = lambda * y - x, b = rho * (lambda * y + x);
        const double across = gamma * sigma * (y + lambda * x);
        transfers.push_back({gamma * (a - b) / d1 * u1 + across / d1 * t1,
                             -gamma * (a + b) / d2 * u2 + across / d2 * t2});
    };
    // Without whole turns the time falls as x grows, hence the minus signs.
    add(Bisect(-1 + 1e-12, 1000, -T, [&](double x) { return -TimeOfFlight(x, lambda, 0); }));
    for (int n = 1; n <= maxRevolutions; ++n) {
        // The time has one lowest point between the slow and the fast way.
        double low = -1 + 1e-9, high = 1 - 1e-9;
        while (high - low > 1e-10) {
            const double third = (high - low) / 3;
            if (TimeOfFlight(low + third, lambda, n) < TimeOfFlight(high - third, lambda, n))
                high -= third;
            else
                low += third;
        }
        // The lowest time grows with the number of turns, so a higher n can't fit either.
        if (TimeOfFlight(low, lambda, n) > T)
            break;
        // The time falls up to low and grows after it, so each side holds one answer.
        add(Bisect(-1 + 1e-9, low, -T, [&](double x) { return -TimeOfFlight(x, lambda, n); }));
        add(Bisect(low, 1 - 1e-9, T, [&](double x) { return TimeOfFlight(x, lambda, n); }));
    }
    return transfers;
}

State AtPericentre(const Vector3D& towards, const Vector3D& pole, double distance,
                   double squaredSpeedFarAway, double mu) {
    // Energy is the same all along the conic: with mu = 8, distance 4 and a squared speed of 5,
    // the speed is sqrt(5 + 4) = 3. `towards` has to have length 1, and the squared speed must be
    // at least -mu / distance for this point to be the nearest.
    const double speed = std::sqrt(squaredSpeedFarAway + 2 * mu / distance);
    return {towards * distance, Vector3D::Cross(pole, towards).normalized() * speed};
}

}  // namespace Corvane::Missions
