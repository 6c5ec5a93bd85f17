/*
 * Computes refraction in both directions from the cotangent of an adjusted altitude, scaled by the
 * air's pressure and temperature. Lower down, other branches take over, and at −5° and below the
 * result is zero.
 */
#include "astronomy/frames/Refraction.h"

#include <cmath>

#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Refraction {

using MathLib::MathEx::Deg2Rad;

// At 1010 millibar and 10 °C both ratios are 1, which leaves 1/60, the step from arcminutes to
// degrees.
double Correction(double pressure, double temperature) {
    return pressure / 1010 * (283 / (273 + temperature)) / 60;
}

// Formulas of T. Saemundsson (forward) and G. G. Bennett (backward).

double ForwardCorrection(double altitude, double pressure, double temperature) {
    const double h = altitude, c = Correction(pressure, temperature);
    // The limit also keeps the divisor h + 5.11 above 1.57.
    if (h > MinGeoAltitude)
        return c * (1.02 / std::tan((h + 10.3 / (h + 5.11)) * Deg2Rad) + 0.0019279);
    // At −3.54 the ramp is 1.46 / 1.46, so it meets the formula above at about 19.33 c without a
    // jump.
    if (h > -5)
        return (h + 5) * c * 19.332290613677277 / TransitionWidthGeo;
    return 0;
}

double BackwardCorrection(double altitude, double pressure, double temperature) {
    const double h = altitude, c = Correction(pressure, temperature);
    constexpr double End = MinAppAltitude - TransitionWidthApp;
    double R = 0;
    if (h > 0.22879)
        R = c * (1 / std::tan((h + 7.31f / (h + 4.4f)) * Deg2Rad) + 0.0013515f);
    else if (h > MinAppAltitude)
        R = c * ((((((0.0444f * h + 0.7662f) * h + 4.9746f) * h + 13.599f) * h + 8.052f) * h -
                  11.308f) *
                     h +
                 34.341f);
    else if (h > End)
        R = (h - End) * c * 19.301136331861727 / TransitionWidthApp;
    return h - R;
}

}  // namespace Corvane::Astronomy::Refraction
