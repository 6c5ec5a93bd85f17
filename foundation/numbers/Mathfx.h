#pragma once

#include "engine/math/Quaternion.h"
#include "engine/math/Random.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace Engine {
struct Matrix4x4;
}

/// Small numeric routines in single precision. Angles are radians unless a name says degrees.
namespace Corvane::MathLib::Mathfx {

double Clamp(double v, double min, double max);
/// Not clamped.
double Lerp(double start, double end, float value);
/// Carries `val` over to the new range without clamping it.
float remap_to_range(float val, float old_min, float old_max, float min, float max);

/// One frame's step of a smooth approach; `speed` is kept between the calls. It snaps to the target
/// when within a hundredth, and answers true once it is called there.
bool SmoothDamp(float& val, float target, float& speed, float time);

// Angles on the circle

/// `fromAngle` plus whole turns, as near to `toAngle` as can be.
float CorrectFromAngle(float fromAngle, float toAngle);
/// The shortest turn from one angle to the other, with its sign.
float CorrectFromAngle2(float fromAngle, float toAngle);
/// `toAngle`, or its neighbour one turn away that lies nearer to `fromAngle`.
float FindNearestAngle(float fromAngle, float toAngle);
/// 1 or -1: the way of the shortest turn.
float RotateDirection(float fromAngle, float toAngle);
/// The mean of two angles, a1 weighted with `coef`.
float RecalcMediumAngleInDegrees(float a1, float a2, float coef);

/// Between min and max in a hundred thousand steps.
double RandomNumber(Engine::SeededRandom& random, double min, double max);

// The engine's rotations

Engine::Quaternion Conjugate(const Engine::Quaternion& q);
/// Of less than half a turn, or half a turn about an axis with positive parts.
Engine::Quaternion QuaternionFromMatrix(const Engine::Matrix4x4& m);
/// The same rotation in a frame whose y and z axes are reversed.
Engine::Quaternion Rh2Lh(const Engine::Quaternion& q);
Engine::Quaternion Rh2Lh2(const Engine::Quaternion& q);
Engine::Quaternion Rh2LhAndConjugate(const Engine::Quaternion& q);

Engine::Vector3 TransformPoint(const Engine::Vector3& point, const Engine::Vector3& position,
                               const Engine::Quaternion& rotation,
                               const Engine::Vector3& lossyScale);
Engine::Vector3 InverseTransformPoint(const Engine::Vector3& point, const Engine::Vector3& position,
                                      const Engine::Quaternion& rotation,
                                      const Engine::Vector3& lossyScale);

// Segments in the plane, after F. Antonio, "Faster Line Segment Intersection", Graphics Gems III

bool SameSign(float a, float b);
/// Whether p1–p2 and p3–p4 cross; touching counts, parallel ones never do.
bool FasterLineSegmentIntersection(const Engine::Vector2& p1, const Engine::Vector2& p2,
                                   const Engine::Vector2& p3, const Engine::Vector2& p4);
/// The same with the point, which callers expect half a unit further from p1 on each axis.
bool LineIntersection(const Engine::Vector2& p1, const Engine::Vector2& p2,
                      const Engine::Vector2& p3, const Engine::Vector2& p4,
                      Engine::Vector2& intersection);

}  // namespace Corvane::MathLib::Mathfx
