#pragma once

#include <array>

namespace Corvane::Astronomy::Planets::Theories {

/// A periodic part of the general precession and the obliquity: arcseconds, period in Julian
/// centuries.
struct PrecessionTerm {
    double pc, epsc, ps, epss, period;

    static const std::array<PrecessionTerm, 10> PrecessionTerms;
};

/// General precession and obliquity of the ecliptic of date, arcseconds.
struct PrecessionAngles {
    double pA, epsA;

    /// T in Julian centuries from J2000, good for 5000 of them.
    static PrecessionAngles PrecObliquity_P03LP(double T);
};

struct EclipticPrecessionTerm {
    double Pc, Qc, Ps, Qs, period;

    static const std::array<EclipticPrecessionTerm, 6> EclipticPrecessionTerms;
};

/// Where the pole of the ecliptic of date stands, arcseconds.
struct EclipticPole {
    double PA, QA;

    static EclipticPole EclipticPrecession_P03LP(double T);
};

}  // namespace Corvane::Astronomy::Planets::Theories
