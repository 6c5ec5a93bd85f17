#pragma once

#include <memory>
#include <numbers>

#include "astronomy/motion/IBodyMath.h"

/// What the models of spacecraft share. A model that starts from or ends on another one reads that
/// one's absolute position, so all of them need an `OrbitCache` before they are handed over.
namespace Corvane::Astronomy::MotionMath {

constexpr double TwoPi = 2 * std::numbers::pi;
/// Step for speeds, in days.
constexpr double SpeedStep = 0.0001;
/// For flights whose lines must look round from far away, too.
constexpr double FineCurvature = 10000;

using BodyPtr = std::shared_ptr<IBodyMath>;

/// Throws Engine::ArgumentError when the body has no cache.
MathLib::Vector3D RealPosition(IBodyMath& body, double jd);

/// The body seen from the parent's centre.
MathLib::Vector3D PositionAround(IBodyMath& parent, IBodyMath& body, double jd);

/// Days for which the model is valid; infinite when one end is open.
double ValidSpan(const IBodyMath& body);

/// From 0 to 1 with a gentle start and end, for a share of the time from 0 to 1.
double Blend(double share);

/// The part of the way from no turn to `whole` that Blend gives.
MathLib::QuaternionD PartOf(const MathLib::QuaternionD& whole, double weight);

/// What `PositionAround` gives and the speed there, in Earth radii a day, from dates before it …
void StateBefore(IBodyMath& parent, IBodyMath& body, double jd, MathLib::Vector3D& position,
                 MathLib::Vector3D& speed);
/// … or after it.
void StateAfter(IBodyMath& parent, IBodyMath& body, double jd, MathLib::Vector3D& position,
                MathLib::Vector3D& speed);

/// a·t³ + b·t² + speed·t + start
struct Cubic {
    MathLib::Vector3D a, b, speed, start;

    /// Through two states that lie `duration` days apart.
    static Cubic Between(const MathLib::Vector3D& position1, const MathLib::Vector3D& speed1,
                         const MathLib::Vector3D& position2, const MathLib::Vector3D& speed2,
                         double duration);
    MathLib::Vector3D At(double t) const;
};

/// The period that fits the angle between two points passed in `duration` days.
double PeriodBetween(const MathLib::Vector3D& from, const MathLib::Vector3D& to, double duration);

}  // namespace Corvane::Astronomy::MotionMath
