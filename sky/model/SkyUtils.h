#pragma once

#include <array>
#include <cstdint>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

/// Coordinates, sizes on the screen and colours of stars. Any thread. Angles in degrees, right
/// ascensions in hours, J2000.
namespace Corvane::Sky::SkyUtils {

constexpr float Hour2Rad = 0.2617994f;
constexpr float Rad2Hour = 3.8197186f;
constexpr float MAX_SCALE = 4, LARGE_SCALE = 6;
constexpr double StarDistanceCoef = 5e7;  // scene units for a parsec
constexpr double StarMaxDistance = 1e12;

/// Between a unit vector of the scene and (right ascension, declination). Right ascension 0 comes
/// back as 24.
MathLib::Vector3D RaDecToWorld(float ra, float dec);
Engine::Vector2 WorldToRaDec(const MathLib::Vector3D& position);
/// Radians.
MathLib::Vector3D Polar(double alpha, double theta);

// For an observer: of a vector from them
double Azimuth(const MathLib::Vector3D& position, const MathLib::QuaternionD& observerRot);
double Altitude(const MathLib::Vector3D& position, const MathLib::Vector3D& observerUp);
// On a planet: of a vector from its centre
double Longitude(const MathLib::Vector3D& position,
                 const MathLib::QuaternionD& planetLocalRotation);
double Latitude(const MathLib::Vector3D& position, const MathLib::QuaternionD& planetLocalRotation);

// `cameraHeight` in pixels, `cameraTan` of half the field of view
float PixelSizeByRadius(float cameraHeight, double cameraTan, double radius, double distance);
float RadiusByPixelSize(float cameraHeight, double cameraTan, double distance, double pixelSize);
/// Whether a disc of that size touches the screen.
bool IsVisible(const MathLib::Vector3D& direction, const MathLib::QuaternionD& rotation, double tan,
               float pixelSize);
float GetBigScaleKoef(float scale);
float GetSmallScaleKoef(float scale);

double Star3DDistance(double distanceInParsec);

/// The values are the upper temperatures in kelvin.
enum class SpectralType { O = 60000, B = 30000, A = 10000, F = 7500, G = 6000, K = 5000, M = 3500 };

// Of a colour index B-V
float CalculateTemperatureByBV(float bv);
SpectralType SpectralTypeByBV(float bv);
/// 0 to 127: a row of the table.
uint8_t ColorIndexFromBV(float bv);
Engine::Color ColorFromBV(float bv);
const std::array<Engine::Color, 128>& ColorTableBV();
Engine::Color HSV2Color(float hue, float saturation, float value);

}  // namespace Corvane::Sky::SkyUtils
