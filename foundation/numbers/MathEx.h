#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <span>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

/// Small numeric routines, mostly in double precision. Any thread may call them, but for those
/// that read the screen's size or the random numbers. `Mathfx` holds the single-precision ones.
namespace Corvane::MathLib::MathEx {

constexpr double Deg2Rad = 0.017453292519943295;
constexpr double Rad2Deg = 57.29577951308232;

// Remainders and angles

/// a wrapped into [0, b), also for negative a.
double Remainder(double a, double b);
inline double Remainder(double a, int b) {
    return Remainder(a, static_cast<double>(b));
}
int32_t Remainder(int32_t a, int32_t b);

float CircleRemainder(float a, float period = 2 * std::numbers::pi_v<float>);
inline double CircleRemainder(double a, double period = 2 * std::numbers::pi) {
    return Remainder(a, period);
}

/// An angle in radians brought into (−π, π].
double toPI(double x);

// Clamps and ranges

/// The upper bound wins where the two contradict; what isn't a number comes through.
double clamp(double x, double minValue, double maxValue);
inline double clamp01(double x) {
    return clamp(x, 0, 1);
}

/// Clamps `val` to the old range and carries it over to the new one.
float RemapToRange(float val, float oldMin, float oldMax, float min, float max);
double RemapToRange(double val, double oldMin, double oldMax, double min, double max);

/// Looks up a table with ascending `xs`: linear between its points, level outside.
float Interpolate(float val, std::span<const float> xs, std::span<const float> ys);

/// Lets a value pass its bounds ever more slowly, and never leave [min2, max2].
double ClampRubber(double val, double min, double max, double min2, double max2);

/// Another random number from −1 to 1 each time. Main thread.
float SRandomValue();

// Steps towards a target, one a frame. They answer true when the value had already arrived: the
// step that reaches the target still answers false.

bool go_to(float& value, float target, float speed);
bool go_to(double& value, double target, double speed);
/// Here the step that arrives answers true. `speed` is the way of one step; it must point at the
/// target.
bool go_to(Engine::Vector3& value, const Engine::Vector3& target, const Engine::Vector3& speed);
bool go_to(Engine::Color& value, const Engine::Color& target, float step);
/// Slows down near the target: the step is a share of the way left, at least of `minval`.
bool go_to_advanced(float& value, float target, float speed, float minval);

// Points on the unit sphere: y is the pole, longitude runs from +x towards +z

Vector3D LonLatRadToDecart(double lon, double lat);
Vector3D LonLatDegToDecart(double lon, double lat);
void DecartToLonLatRad(const Vector3D& v, double& lon, double& lat);
void DecartToLonLatDeg(const Vector3D& v, double& lon, double& lat);
/// x is the longitude, y the latitude.
Engine::Vector2 DecartToLonLatRad(const Engine::Vector3& pos);
Engine::Vector2 DecartToLonLatDeg(const Engine::Vector3& pos);
/// An older rule: longitude from +z towards −x.
void OldDecartToLonLatRad(const Vector3D& v, double& lon, double& lat);
Engine::Vector2 OldDecartToLonLatDeg(const Engine::Vector3& pos);

/// At time t, the cubic from x0 with slope s0 at time 0 to x1 with slope s1 at time T.
double Spline(double x0, double x1, double s0, double s1, double T, double t);

// Directions and the screen, for a camera given by its rotation and the tangent of half its
// vertical field of view. Points are
//   square: −1…1 from the lower to the upper edge, the same unit sideways, origin in the middle;
//   viewport: 0…1 both ways; screen: pixels from the lower left; centered: pixels from the middle.
// z is 1 for a direction before the camera; what lies behind it is (0, 0, −1).

Vector3D WorldToSquarePoint(const Vector3D& world, const QuaternionD& cameraRotation,
                            double cameraTan);
Vector3D SquareToWorldPoint(const Vector3D& square, const QuaternionD& cameraRotation,
                            double cameraTan);
Vector3D WorldToViewportPoint(const Vector3D& world, const QuaternionD& cameraRotation,
                              double cameraTan);
Vector3D ViewportToWorldPoint(const Vector3D& viewport, const QuaternionD& cameraRotation,
                              double cameraTan);
Vector3D WorldToScreenPoint(const Vector3D& world, const QuaternionD& cameraRotation,
                            double cameraTan);
Vector3D ScreenToWorldPoint(const Vector3D& screen, const QuaternionD& cameraRotation,
                            double cameraTan);
Vector3D WorldToScreenCenteredPoint(const Vector3D& world, const QuaternionD& cameraRotation,
                                    double cameraTan);
Vector3D ScreenCenteredToWorldPoint(const Vector3D& screenCentered,
                                    const QuaternionD& cameraRotation, double cameraTan);
/// In half screen heights: negative inside, 0 on the border, huge behind the camera.
double DistanceFromScreenBorders(const Vector3D& screenCenteredPos);
/// For pixels from the middle.
bool CheckIsOnScreen(const Engine::Vector3& screenPos);
/// How far `rot` looks above the horizontal plane of `navigatorRot`, in radians.
double RotationLiftOverHorizont(const QuaternionD& rot, const QuaternionD& navigatorRot);

// Transforms

Vector3D TransformPoint(const Vector3D& point, const Vector3D& position,
                        const QuaternionD& rotation, const Vector3D& lossyScale);
Vector3D InverseTransformPoint(const Vector3D& point, const Vector3D& position,
                               const QuaternionD& rotation, const Vector3D& lossyScale);

// The engine's vectors

/// A vector without length stays as it is.
void normalize(Engine::Vector2& v);
float SqrDistance(const Engine::Vector3& a, const Engine::Vector3& b);
float Distance(const Engine::Vector3& a, const Engine::Vector3& b);

/// Where a tangent from A touches the sphere with the centre C and the radius R, from A's side;
/// S gives the plane.
Engine::Vector3 CircleTangent(const Engine::Vector3& A, const Engine::Vector3& C,
                              const Engine::Vector3& S, float R);
std::array<Engine::Vector3, 2> CircleTangents(const Engine::Vector3& A, const Engine::Vector3& C,
                                              const Engine::Vector3& S, float R);
/// R2 is the radius squared; R only tilts the plane.
std::array<Engine::Vector3, 2> CircleTangent(const Engine::Vector3& C, const Engine::Vector3& S,
                                             float R, float R2);

}  // namespace Corvane::MathLib::MathEx
