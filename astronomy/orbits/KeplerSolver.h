#pragma once

/// Steps towards the eccentric anomaly x of the mean anomaly M; e is the eccentricity.
namespace Corvane::Astronomy::Planets::Theories::KeplerSolver {

/// For nearly circular orbits.
double SolveKeplerFunc1(double e, double M, double x);
/// Newton's step.
double SolveKeplerFunc2(double e, double M, double x);
/// Laguerre and Conway's step of order 5, for long ellipses.
double SolveKeplerLaguerreConway(double e, double M, double x);
/// The same for hyperbolas.
double SolveKeplerLaguerreConwayHyp(double e, double M, double x);

/// Where to start with the last two.
double StartOfEllipse(double e, double M);
double StartOfHyperbola(double e, double M);

}  // namespace Corvane::Astronomy::Planets::Theories::KeplerSolver
