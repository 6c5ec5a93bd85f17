#pragma once

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// The ascent from a launch site, or from another model's place, onto the next segment.
///
/// A site is (east longitude, latitude, distance from the parent's centre): degrees and Earth
/// radii. Parent, `from`, `next` and `target` need caches; `next` may be missing.
class LaunchBodyMath : public BaseBodyMath {
public:
    static constexpr double RH = 1.03;                 // Height of the parking circle
    static constexpr double RP = 0.06;                 // Its period in days
    static constexpr double LT = 0.007;                // Shortest rise, days
    static constexpr double RAS = 104.71975511965978;  // Radians a day on it

    /// Into an orbit of the given inclination, in degrees; above 90 it runs westwards.
    LaunchBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr next, double launchJD,
                   double mergeJD, const MathLib::Vector3D& launchLonLatAlt,
                   double launchInclination);
    /// In the plane of the next segment's beginning; `up` tells which way round.
    LaunchBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr next,
                   const MathLib::Vector3D& launchLonLatAlt, const MathLib::Vector3D& up,
                   double launchJD, double mergeJD);
    /// From the place of `from`.
    LaunchBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from, MotionMath::BodyPtr next,
                   double launchJD, double mergeJD);
    /// Without a next segment, heading along `toDir` at the end.
    LaunchBodyMath(MotionMath::BodyPtr parent, const MathLib::Vector3D& launchLonLatAlt,
                   const MathLib::Vector3D& toDir, const MathLib::Vector3D& up, double launchJD,
                   double mergeJD);

    /// Tilts the arc into the plane in which the target moves.
    void SetAxisCorrection(IBodyMath& target);

    MathLib::Vector3D GetPosition(double jd) override;

    /// Turns a direction that is fixed on the body into the scene.
    static MathLib::QuaternionD LocalRotation(IBodyMath& body, double jd);
    /// The way about the axis from p1 to p2, with as many whole turns as fit the speed and time.
    static double GetAngle(const MathLib::Vector3D& p1, const MathLib::Vector3D& p2,
                           const MathLib::Vector3D& axis, double dx, double T);
    /// The distance at time t of an arc that starts at rest at h1 and arrives at h2 after T with
    /// the radial speed dh.
    static double Height(double h1, double h2, double dh, double T, double t);

private:
    MathLib::QuaternionD SetLaunchPH(double launchJD, const MathLib::Vector3D& site);
    void FinishInit(double launchJD, double mergeJD);

    MotionMath::BodyPtr parent_, next_;
    double launchJD_ = 0, mergeJD_ = 0, T_ = 0;
    MathLib::Vector3D launchPos_, launchAxis_, lp_;  // Start point, the arc's pole, start direction
    double dx_ = 0, angle_ = 0;                      // Radians a day at the end, radians in all
    double dh_ = 0, h1_ = 0, h2_ = 0;                // Radial speed at the end, distances
    MathLib::QuaternionD axisCorr_, posCorr_;        // Come in gradually
};

}  // namespace Corvane::Astronomy
