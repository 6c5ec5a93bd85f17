#pragma once

/// How far the air lifts a star. Pressure in millibar, temperature in °C, altitudes in degrees.
namespace Corvane::Astronomy::Refraction {

// Below these altitudes the refraction fades out linearly to −5°.
constexpr double MinGeoAltitude = -3.54, MinAppAltitude = -3.21783;
constexpr double TransitionWidthGeo = 1.46, TransitionWidthApp = 1.782170057296753;

/// The factor of the air's state.
double Correction(double pressure, double temperature);
/// The refraction at a true altitude.
double ForwardCorrection(double altitude, double pressure, double temperature);
/// The true altitude of an apparent one.
double BackwardCorrection(double altitude, double pressure, double temperature);

}  // namespace Corvane::Astronomy::Refraction
