/*
 * Turns a calendar year into a Julian date through AstroDate, and astronomical units into
 * kilometres in single precision.
 */
#include "astronomy/frames/AstroConstants.h"

#include "astronomy/time/AstroDate.h"

namespace Corvane::Astronomy::AstroConstants {

double YearToJD(int year) {
    return static_cast<double>(AstroDate(year, 1, 1));
}

float AUtoKilometers(float au) {
    return au * 149597870.0f;
}

}  // namespace Corvane::Astronomy::AstroConstants
