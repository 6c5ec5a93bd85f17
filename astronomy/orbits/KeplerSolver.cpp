/*
 * Each step turns one trial x into the next and keeps no state, so the caller picks a start,
 * repeats the step and decides when to stop.
 */
#include "astronomy/orbits/KeplerSolver.h"

#include <cmath>

namespace Corvane::Astronomy::Planets::Theories::KeplerSolver {
namespace {

double Sign(double x) {
    return x > 0 ? 1 : x < 0 ? -1 : 0;
}

// Giving the root the sign of f1 keeps the denominator from cancelling; the absolute value keeps
// the root real where 20·f·f2 exceeds 16·f1².
double LaguerreConway(double x, double f, double f1, double f2) {
    return x - 5 * f / (f1 + Sign(f1) * std::sqrt(std::abs(16 * f1 * f1 - 20 * f * f2)));
}

}  // namespace

double SolveKeplerFunc1(double e, double M, double x) {
    return M + e * std::sin(x);
}

double SolveKeplerFunc2(double e, double M, double x) {
    return x + (M + e * std::sin(x) - x) / (1 - e * std::cos(x));
}

double SolveKeplerLaguerreConway(double e, double M, double x) {
    const double s = e * std::sin(x), c = e * std::cos(x);
    return LaguerreConway(x, x - s - M, 1 - c, s);
}

double SolveKeplerLaguerreConwayHyp(double e, double M, double x) {
    const double s = e * std::sinh(x), c = e * std::cosh(x);
    return LaguerreConway(x, s - x - M, c - 1, s);
}

double StartOfEllipse(double e, double M) {
    return M + 0.85 * e * Sign(std::sin(M));
}

// M = 0 gives 0, which is already the solution.
double StartOfHyperbola(double e, double M) {
    return Sign(M) * std::log(2 * std::abs(M) / e + 1.85);
}

}  // namespace Corvane::Astronomy::Planets::Theories::KeplerSolver
