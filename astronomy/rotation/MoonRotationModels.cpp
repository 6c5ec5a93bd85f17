/*
 * Evaluates the rotation of moons from a table with one entry for each. An entry gives a pole with
 * its drift, a meridian with its daily motion, and up to four periodic terms that sway all three
 * angles. Pole and Meridian add up the same terms through Angle, so the two stay in phase, and the
 * base class makes rotations of the results. The arguments of the terms are named constants,
 * several of them shared between moons.
 */
#include "astronomy/rotation/MoonRotationModels.h"

#include <array>
#include <cmath>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories::Rotation {

using MathLib::MathEx::Deg2Rad;

// Everything is in degrees; T counts Julian centuries and d days from J2000.

/// atEpoch + perCentury·T + perCentury2·T²
struct Argument {
    // The sources of change must all be per century here; a daily rate has to be multiplied by
    // 36525 first.
    double atEpoch, perCentury, perCentury2 = 0;
};

// The multiple lets one argument serve for its overtones as well: Amalthea uses J1 once and twice.
struct MoonTerm {
    Argument argument;
    int multiple;
    double ra, dec, meridian;  // amplitudes of a sine, a cosine and a sine
    // Only Deimos sets it, to 0.19; elsewhere it stays 0.
    double meridianCosine = 0;
};

// The entries below are filled by position, so a new member belongs at the end or every entry
// shifts.
struct MoonRotationElements {
    double period;  // days
    double ra, raPerCentury;
    double dec, decPerCentury;
    double meridian, meridianPerDay;
    // Unused places are all zero and add nothing, as their amplitudes are 0. Europa and Miranda
    // fill all four, so a moon with five terms needs a larger array.
    std::array<MoonTerm, 4> terms = {};
    double meridianPerCentury2 = 0;
    bool flipped = false;
};

// The period is taken from the entry and not worked out from meridianPerDay, so both must be
// changed together: Miranda's 1.41348 days are 360 / 254.6906892. The flip isn't derived from the
// sign of the rate either; an entry with a negative rate has to set it.
IAUMoonRotationModel::IAUMoonRotationModel(const MoonRotationElements& elements)
    : IAURotationModel(elements.period), elements_(elements) {
    SetFlipped(elements.flipped);
}

namespace {

// In radians. The multiple applies to the whole argument, its drift included: J1 taken twice is
// 146.64° at J2000.
double Angle(const MoonTerm& term, double d) {
    const double T = d / 36525;  // not clamped: only the drift of the pole is
    const Argument& a = term.argument;
    return term.multiple * (a.atEpoch + (a.perCentury + a.perCentury2 * T) * T) * Deg2Rad;
}

}  // namespace

// For Io at J2000 the two sines are −0.971 and −0.073, which take 0.093° off the right ascension
// and leave about 267.957°.
void IAUMoonRotationModel::Pole(double d, double& ra, double& dec) const {
    double T = d / 36525;
    ClampCenturies(T);
    ra = elements_.ra + elements_.raPerCentury * T;
    dec = elements_.dec + elements_.decPerCentury * T;
    for (const MoonTerm& term : elements_.terms) {
        ra += term.ra * std::sin(Angle(term, d));
        dec += term.dec * std::cos(Angle(term, d));
    }
}

double IAUMoonRotationModel::Meridian(double d) const {
    const double T = d / 36525;
    // The daily motion goes with d and the square term with T. That term has the same sign before
    // and after J2000: for Phobos it is 8.864° at T = 1 and at T = −1. T isn't clamped here, so it
    // keeps growing.
    double W =
        elements_.meridian + elements_.meridianPerDay * d + elements_.meridianPerCentury2 * T * T;
    for (const MoonTerm& term : elements_.terms)
        W += term.meridian * std::sin(Angle(term, d)) +
             term.meridianCosine * std::cos(Angle(term, d));
    return W;
}

namespace {

constexpr Argument J1{73.32, 91472.9}, J2{24.62, 45137.2}, J3{283.9, 4850.7}, J4{355.8, 1191.3},
    J5{119.9, 262.1}, J6{229.8, 64.3}, J7{352.35, 2382.6}, J8{113.35, 6070};
// Two of these rates are negative, so their angles run backwards. M2 alone has a square term, with
// the same 8.864 as the meridian of Phobos.
constexpr Argument M1{169.51, -0.0435764 * 36525}, M2{192.93, 1128.40967 * 36525, 8.864},
    M3{53.47, -0.018151 * 36525};
// S9 serves both Mimas and Tethys, with amplitudes of −44.85° and 2.23°, so a change to it moves
// both meridians.
constexpr Argument S3{177.4, -36505.5}, S4{300, -7225.9}, S5{53.59, -8968.6}, S6{143.38, -10553.5},
    S7{345.2, -1016.3}, S8{29.8, -52.1}, S9{316.45, 506.2};
// U12 is shared by Miranda, Ariel and Umbriel and moves only their meridians; the other arguments
// here belong to one moon each and sway its pole too.
constexpr Argument U11{102.23, -2024.22}, U12{316.41, 2863.96}, U13{304.01, -51.94},
    U14{308.71, -93.17}, U15{340.82, -75.32}, U16{259.14, -504.81};

}  // namespace

namespace Elements {
// clang-format off
constexpr MoonRotationElements
Phobos = {0.31891015360630887, 317.68, -0.108, 52.9, -0.061, 35.06, 1128.844585,
    {{{M1, 1, 1.79, -1.08, -1.42}, {M2, 1, 0, 0, -0.78}}}, 8.864},
Deimos = {1.2624407530856059, 316.65, -0.108, 53.52, -0.061, 79.41, 285.161897,
    {{{M3, 1, 2.98, -1.78, -2.58, 0.19}}}, 0.52},

Amalthea = {0.4981792544607967, 268.05, -0.009, 64.49, 0.003, 231.67, 722.631456,
    {{{J1, 1, -0.84, -0.36, 0.76}, {J1, 2, 0.01, 0, -0.01}}}},
Thebe = {0.6745357381306865, 268.05, -0.009, 64.49, 0.003, 8.56, 533.70041,
    {{{J2, 1, -2.11, -0.91, 1.91}, {J2, 2, 0.04, 0.01, -0.04}}}},
Io = {1.769137799754121, 268.05, -0.009, 64.49, 0.003, 200.39, 203.4889538,
    {{{J3, 1, 0.094, 0.04, -0.085}, {J4, 1, 0.024, 0.011, -0.022}}}},
Europa = {3.551181079177, 268.05, -0.009, 64.49, 0.003, 36.022, 101.3747235,
    {{{J4, 1, 1.086, 0.486, -0.98}, {J5, 1, 0.06, 0.026, -0.054}, {J6, 1, 0.015, 0.007, -0.014},
      {J7, 1, 0.009, 0.002, -0.008}}}},
Ganymede = {7.154553119547032, 268.05, -0.009, 64.49, 0.003, 44.064, 50.3176081,
    {{{J4, 1, -0.037, -0.016, 0.033}, {J5, 1, 0.431, 0.186, -0.389}, {J6, 1, 0.091, 0.039, -0.082}}}},
Callisto = {16.689017974837274, 268.05, -0.009, 64.49, 0.003, 259.51, 21.5710715,
    {{{J5, 1, -0.068, -0.029, 0.061}, {J6, 1, 0.59, 0.254, -0.533}, {J8, 1, 0.01, -0.004, -0.009}}}},

Mimas = {0.942421810174755, 40.66, -0.036, 83.52, -0.004, 337.46, 381.994555,
    {{{S3, 1, 13.56, -1.53, -13.48}, {S9, 1, 0, 0, -44.85}}}},
Enceladus = {1.3702180837122833, 40.66, -0.036, 83.52, -0.004, 2.82, 262.7318996},
Tethys = {1.887802560771137, 40.66, -0.036, 83.52, -0.004, 10.45, 190.6979085,
    {{{S4, 1, 9.66, -1.09, -9.6}, {S9, 1, 0, 0, 2.23}}}},
Telesto = {1.8878023182348809, 50.5, -0.036, 84.06, -0.004, 56.88, 190.697933},
Calypso = {1.8880369214934314, 40.58, -0.036, 83.43, -0.004, 149.36, 190.6742373,
    {{{S5, 1, -13.943, -1.572, -13.849}, {S5, 2, -1.686, 0.095, 1.685}}}},
Dione = {2.7369155525527336, 40.66, -0.036, 83.52, -0.004, 357, 131.5349316},
Helene = {2.7352005485815467, 40.58, -0.036, 83.52, -0.004, 245.39, 131.6174056,
    {{{S6, 1, 1.662, -0.187, -1.651}, {S6, 2, 0.024, 0.095, 0.024}}}},
Rhea = {4.517502623458083, 40.38, -0.036, 83.55, -0.004, 235.16 - 1.651, 79.6900478,
    {{{S7, 1, 3.1, -0.35, -3.08}}}},
Titan = {15.945447576488629, 36.41, -0.036, 83.94, -0.004, 189.64, 22.5769768,
    {{{S8, 1, 2.66, -0.3, -2.64}}}},
Iapetus = {79.3308495725786, 318.16, -3.949, 75.03, -1.142, 350.2, 4.5379572},
Phoebe = {360 / 930.833872, 355.16, 0, 68.7, -1.143, 304.7, 930.833872},

Miranda = {1.4134792329110395, 257.43, 0, -15.08, 0, 30.7, -254.6906892,
    {{{U11, 1, 4.41, 4.25, 1.15}, {U11, 2, -0.04, -0.02, -0.09}, {U12, 1, 0, 0, -1.27},
      {U12, 2, 0, 0, 0.15}}}, 0, true},
Ariel = {2.52037887166924, 257.43, 0, -15.1, 0, 156.22, -142.8356681,
    {{{U13, 1, 0.29, 0.28, 0.08}, {U12, 1, 0, 0, 0.05}}}, 0, true},
Umbriel = {4.144176246161251, 257.43, 0, -15.1, 0, 108.05, -86.8688923,
    {{{U14, 1, 0.21, 0.2, 0.06}, {U12, 1, 0, 0, -0.09}}}, 0, true},
Titania = {8.705865584192239, 257.43, 0, -15.1, 0, 77.74, -41.351431,
    {{{U15, 1, 0.29, 0.28, 0.08}}}, 0, true},
Oberon = {13.46323198077666, 257.43, 0, -15.1, 0, 6.77, -26.7394932,
    {{{U16, 1, 0.16, 0.16, 0.04}}}, 0, true};

// clang-format on
}  // namespace Elements

}  // namespace Corvane::Astronomy::Planets::Theories::Rotation
