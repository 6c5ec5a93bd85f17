/*
 * Helpers for numbers, for steps towards a target, for directions as longitude and latitude, for
 * camera projection and for tangents to spheres. The projections share one square system: the
 * screen's height runs from -1 to 1, and cameraTan is the tangent of half the vertical field of
 * view. Viewport, screen and centred positions are that system rescaled by the current size of the
 * screen. Depth is dropped on the way, leaving z at 1 before the camera and -1 behind it, so the
 * way back gives directions, not the original points.
 */
#include "foundation/numbers/MathEx.h"

#include <algorithm>
#include <limits>

#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/runtime/Screen.h"

namespace Corvane::MathLib::MathEx {

using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr Vector3D BehindCamera{0, 0, -1};

/// Unlike std::min and std::max, these pass on what isn't a number from either side.
double Min(double a, double b) {
    // If b isn't a number, the comparison is false and b is returned; a needs its own test.
    return a < b || std::isnan(a) ? a : b;
}
double Max(double a, double b) {
    return a > b || std::isnan(a) ? a : b;
}

// True comes one call after the target is reached: from 0 to 1 at 0.6 the calls give 0.6 and 1,
// both with false, and then true. The Vector3 and Color forms of go_to return true on the arriving
// step itself. The speed is per call and must not be negative.
template <class T>
bool StepTowards(T& value, T target, T speed) {
    if (value == target)
        return true;
    value = target > value ? std::min(value + speed, target) : std::max(value - speed, target);
    return false;
}

/// Both points where tangents touch a sphere, from its centre: D away along u, n across.
std::array<Vector3, 2> TouchingPoints(const Vector3& u, const Vector3& n, float D, float R2) {
    // u points from the outside point to the centre, hence the minus. With radius 3 and D = 5 the
    // points lie 1.8 back along u and 2.4 across. D must not be less than the radius, or the root
    // isn't a number.
    const Vector3 along = u * -(R2 / D), across = n * (std::sqrt(R2 * (D * D - R2)) / D);
    return {along + across, along - across};
}

}  // namespace

// For a positive b the result lies from 0 up to but not including b, also for a negative a: -1 and
// 360 give 359.
double Remainder(double a, double b) {
    if (a >= 0)
        return std::fmod(a, b);
    const double rest = std::fmod(-a, b);
    // For a tiny negative a, the difference rounds up to b itself.
    return rest == 0 || b - rest == b ? 0 : b - rest;
}

int32_t Remainder(int32_t a, int32_t b) {
    if (b == 0)
        return a;
    // Wider, since the smallest number has no positive counterpart.
    const int64_t rest = std::abs(int64_t(a)) % b;
    // For a positive b, -1 and 12 give 11; a whole multiple must give 0 and not b.
    return static_cast<int32_t>(a >= 0 || rest == 0 ? rest : b - rest);
}

float CircleRemainder(float a, float period) {
    const float rest = static_cast<float>(Remainder(static_cast<double>(a), period));
    // Narrowing to float can round up to the period: -1e-9 with 360 leaves 359.999999999, which
    // becomes 360.
    return rest == period ? 0 : rest;
}

// The result lies above -π and up to π: 3π/2 becomes -π/2.
double toPI(double x) {
    const double r = Remainder(x, 2 * std::numbers::pi);
    return r > std::numbers::pi ? r - 2 * std::numbers::pi : r;
}

double clamp(double x, double minValue, double maxValue) {
    // The upper bound is applied last and so wins if the bounds are crossed. An x that isn't a
    // number comes through.
    return Min(Max(x, minValue), maxValue);
}

float RemapToRange(float val, float oldMin, float oldMax, float min, float max) {
    val = Engine::Math::Clamp(val, oldMin, oldMax);
    // oldMin and oldMax must differ, or this divides 0 by 0. min may exceed max to turn the
    // direction: 2 in 0…10 becomes 0.8 in 1…0.
    return (max - min) * ((val - oldMin) / (oldMax - oldMin)) + min;
}

double RemapToRange(double val, double oldMin, double oldMax, double min, double max) {
    val = clamp(val, oldMin, oldMax);
    return (max - min) * ((val - oldMin) / (oldMax - oldMin)) + min;
}

// xs must rise and hold at least one element, with ys as long. Beyond the ends the outer values
// hold. The search stops where xs[i] < val <= xs[i + 1], so equal neighbours can't cause a
// division by 0.
float Interpolate(float val, std::span<const float> xs, std::span<const float> ys) {
    if (xs[0] >= val)
        return ys[0];
    const size_t last = xs.size() - 1;
    size_t i = 0;
    while (i < last && xs[i + 1] < val)
        ++i;
    return i == last ? ys[last] : RemapToRange(val, xs[i], xs[i + 1], ys[i], ys[i + 1]);
}

double ClampRubber(double val, double min, double max, double min2, double max2) {
    const double bound = clamp(val, min, max);
    if (bound == val)
        return val;
    // The way beyond is measured in bounds, so one at 0 doesn't give at all.
    if (bound == 0)
        return clamp(bound, min2, max2);
    // The excess is squeezed to less than one bound: with 0…10, a val of 15 is 0.5 beyond, and 0.5
    // / 1.5 of the bound is added, giving 13.33 before the outer limits apply.
    const double beyond = val / bound - 1;
    return clamp(bound * (1 + beyond / (std::abs(beyond) + 1)), min2, max2);
}

float SRandomValue() {
    return Engine::Random::Value() * 2 - 1;
}

bool go_to(float& value, float target, float speed) {
    return StepTowards(value, target, speed);
}

bool go_to(double& value, double target, double speed) {
    return StepTowards(value, target, speed);
}

// The step is the speed vector itself, so the caller must point it at the target; only its length
// is used to tell the arrival.
bool go_to(Vector3& value, const Vector3& target, const Vector3& speed) {
    const bool arrives = Vector3::Distance(target, value) <= speed.Length();
    value = arrives ? target : value + speed;
    return arrives;
}

bool go_to(Engine::Color& value, const Engine::Color& target, float step) {
    const Engine::Color way = target - value;
    const float length = way.ToVector4().Length();
    // Equal colours arrive here even with a step of 0, which keeps the division below from a zero
    // length.
    const bool arrives = step >= length;
    value = arrives ? target : value + way * (step / length);
    return arrives;
}

bool go_to_advanced(float& value, float target, float speed, float minval) {
    // The step shrinks with the way left, which slows the approach; minval sets a floor, without
    // which the end would be reached very late. At speed 0.1 and minval 1, a distance of 10 moves
    // by 1 and one of 0.5 by 0.1.
    return go_to(value, target, speed * std::max(minval, std::abs(value - target)));
}

Vector3D LonLatRadToDecart(double lon, double lat) {
    // y points to the pole; longitude 0 lies along x and 90° along z.
    return {std::cos(lat) * std::cos(lon), std::sin(lat), std::cos(lat) * std::sin(lon)};
}

Vector3D LonLatDegToDecart(double lon, double lat) {
    return LonLatRadToDecart(lon * Deg2Rad, lat * Deg2Rad);
}

void DecartToLonLatRad(const Vector3D& v, double& lon, double& lat) {
    lon = std::atan2(v.z, v.x);
    // The root gives the length in the x-z plane, so v needn't have length 1.
    lat = std::atan2(v.y, std::sqrt(v.x * v.x + v.z * v.z));
}

void DecartToLonLatDeg(const Vector3D& v, double& lon, double& lat) {
    DecartToLonLatRad(v, lon, lat);
    lon *= Rad2Deg;
    lat *= Rad2Deg;
}

Vector2 DecartToLonLatRad(const Vector3& pos) {
    double lon, lat;
    DecartToLonLatRad(Vector3D(pos), lon, lat);
    return {static_cast<float>(lon), static_cast<float>(lat)};
}

Vector2 DecartToLonLatDeg(const Vector3& pos) {
    double lon, lat;
    DecartToLonLatDeg(Vector3D(pos), lon, lat);
    return {static_cast<float>(lon), static_cast<float>(lat)};
}

void OldDecartToLonLatRad(const Vector3D& v, double& lon, double& lat) {
    DecartToLonLatRad(v, lon, lat);
    // Here longitude 0 lies along z, and x is at -90°; the latitude stays the same.
    lon = -std::atan2(v.x, v.z);
}

Vector2 OldDecartToLonLatDeg(const Vector3& pos) {
    double lon, lat;
    OldDecartToLonLatRad(pos, lon, lat);
    return {static_cast<float>(lon * Rad2Deg), static_cast<float>(lat * Rad2Deg)};
}

// The cubic that has value x0 and slope s0 at t = 0, and x1 and s1 at t = T. T must not be 0, and
// t isn't clamped. From 0 to 1 with no slopes and T = 1 it gives 0.5 at t = 0.5.
double Spline(double x0, double x1, double s0, double s1, double T, double t) {
    const double square = 3 * (x1 - x0) / (T * T) - 2 * s0 / T - s1 / T;
    const double cube = (s0 + s1) / (T * T) + 2 * (x0 - x1) / (T * T * T);
    return x0 + s0 * t + square * t * t + cube * t * t * t;
}

Vector3D WorldToSquarePoint(const Vector3D& world, const QuaternionD& cameraRotation,
                            double cameraTan) {
    // The conjugate undoes a rotation only if the quaternion has length 1.
    const Vector3D p = QuaternionD::Conjugate(cameraRotation) * world;
    if (p.z <= 0)
        return BehindCamera;
    return {p.x / (p.z * cameraTan), p.y / (p.z * cameraTan), 1};
}

Vector3D SquareToWorldPoint(const Vector3D& square, const QuaternionD& cameraRotation,
                            double cameraTan) {
    // The result isn't normalized. square.z isn't read, so a point marked as behind the camera
    // must be sorted out by the caller beforehand.
    return cameraRotation * Vector3D{square.x * cameraTan, square.y * cameraTan, 1};
}

Vector3D WorldToViewportPoint(const Vector3D& world, const QuaternionD& cameraRotation,
                              double cameraTan) {
    const Vector3D s = WorldToSquarePoint(world, cameraRotation, cameraTan);
    if (s.z <= 0)
        return BehindCamera;
    const double W = Engine::Screen::Width(), H = Engine::Screen::Height();
    return {(s.x * H / W + 1) / 2, (s.y + 1) / 2, 1};
}

Vector3D ViewportToWorldPoint(const Vector3D& viewport, const QuaternionD& cameraRotation,
                              double cameraTan) {
    const double W = Engine::Screen::Width(), H = Engine::Screen::Height();
    return SquareToWorldPoint({(2 * viewport.x - 1) * W / H, 2 * viewport.y - 1, 1}, cameraRotation,
                              cameraTan);
}

Vector3D WorldToScreenPoint(const Vector3D& world, const QuaternionD& cameraRotation,
                            double cameraTan) {
    const Vector3D s = WorldToSquarePoint(world, cameraRotation, cameraTan);
    if (s.z <= 0)
        return BehindCamera;
    const double W = Engine::Screen::Width(), H = Engine::Screen::Height();
    // Half the height is the unit on both axes, so the width only moves the centre.
    return {W / 2 + s.x * H / 2, H / 2 + s.y * H / 2, 1};
}

Vector3D ScreenToWorldPoint(const Vector3D& screen, const QuaternionD& cameraRotation,
                            double cameraTan) {
    const double W = Engine::Screen::Width(), H = Engine::Screen::Height();
    return SquareToWorldPoint({(2 * screen.x - W) / H, 2 * screen.y / H - 1, 1}, cameraRotation,
                              cameraTan);
}

Vector3D WorldToScreenCenteredPoint(const Vector3D& world, const QuaternionD& cameraRotation,
                                    double cameraTan) {
    const Vector3D s = WorldToSquarePoint(world, cameraRotation, cameraTan);
    if (s.z <= 0)
        return BehindCamera;
    const double H = Engine::Screen::Height();
    return {s.x * H / 2, s.y * H / 2, 1};
}

Vector3D ScreenCenteredToWorldPoint(const Vector3D& screenCentered,
                                    const QuaternionD& cameraRotation, double cameraTan) {
    const double H = Engine::Screen::Height();
    return SquareToWorldPoint({2 * screenCentered.x / H, 2 * screenCentered.y / H, 1},
                              cameraRotation, cameraTan);
}

double DistanceFromScreenBorders(const Vector3D& screenCenteredPos) {
    if (screenCenteredPos.z <= 0)
        return std::numeric_limits<float>::max();
    const double W = Engine::Screen::Width(), H = Engine::Screen::Height();
    // Measured in half heights, negative inside: on 1920 by 1080, a point 1500 to the right of the
    // centre is 540 beyond the side, which gives 1.
    return std::max(std::abs(screenCenteredPos.x) - W / 2, std::abs(screenCenteredPos.y) - H / 2) /
           (H / 2);
}

// Expects pixels from the screen's centre, not from its corner. A point exactly on the border
// counts as outside.
bool CheckIsOnScreen(const Vector3& screenPos) {
    return std::abs(screenPos.x) < Engine::Screen::Width() / 2.0f &&
           std::abs(screenPos.y) < Engine::Screen::Height() / 2.0f;
}

double RotationLiftOverHorizont(const QuaternionD& rot, const QuaternionD& navigatorRot) {
    const QuaternionD r = QuaternionD::Conjugate(navigatorRot) * rot;
    // Using the height of the up vector as well lets the angle go on past 90° when the view tips
    // over the zenith.
    return toPI(std::atan2((r * Vector3D::forward).y, (r * Vector3D::up).y));
}

Vector3D TransformPoint(const Vector3D& point, const Vector3D& position,
                        const QuaternionD& rotation, const Vector3D& lossyScale) {
    return position + rotation * Vector3D::Scale(point, lossyScale);
}

Vector3D InverseTransformPoint(const Vector3D& point, const Vector3D& position,
                               const QuaternionD& rotation, const Vector3D& lossyScale) {
    // Undoes TransformPoint in reverse order: move, turn, then scale. No component of the scale
    // may be 0.
    return Vector3D::Scale(QuaternionD::Conjugate(rotation) * (point - position),
                           {1 / lossyScale.x, 1 / lossyScale.y, 1 / lossyScale.z});
}

void normalize(Vector2& v) {
    v = v.Normalized();
}

float SqrDistance(const Vector3& a, const Vector3& b) {
    return (a - b).SqrLength();
}

float Distance(const Vector3& a, const Vector3& b) {
    return Vector3::Distance(a, b);
}

Vector3 CircleTangent(const Vector3& A, const Vector3& C, const Vector3& S, float R) {
    return CircleTangents(A, C, S, R)[0];
}

std::array<Vector3, 2> CircleTangents(const Vector3& A, const Vector3& C, const Vector3& S,
                                      float R) {
    const float D = Vector3::Distance(A, C);
    const Vector3 u = (A - C) / D;
    // The double product leaves the part of S - A across u, so n points to the side of S and the
    // first point lies there; CircleTangent above returns that one. S must not lie on the line
    // through A and C.
    const Vector3 n = Vector3::Cross(u, Vector3::Cross(u, (A - S).Normalized())).Normalized();
    return TouchingPoints(u, n, D, R * R);
}

std::array<Vector3, 2> CircleTangent(const Vector3& C, const Vector3& S, float R, float R2) {
    const float D = Vector3::Distance(S, C);
    const Vector3 u = (S - C) / D;
    // u drops out of the product with itself, so for a positive R this is the z axis made
    // perpendicular to u, whatever R's size. R2 goes on as the squared radius.
    const Vector3 n = Vector3::Cross(u, Vector3::Cross(u, u - Vector3{0, 0, R})).Normalized();
    return TouchingPoints(u, n, D, R2);
}

}  // namespace Corvane::MathLib::MathEx
