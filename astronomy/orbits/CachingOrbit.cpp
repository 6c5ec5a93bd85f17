/*
 * Keeps position and velocity for one date, with a flag for each; a new date invalidates what was
 * stored for the old one.
 */
#include "astronomy/orbits/CachingOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::Vector3D;

Vector3D CachingOrbit::positionAtTime(double jd) {
    if (jd != lastTime_) {
        lastTime_ = jd;
        positionCacheValid_ = velocityCacheValid_ = false;
    }
    if (!positionCacheValid_) {
        lastPosition_ = computePosition(jd);
        positionCacheValid_ = true;
    }
    return lastPosition_;
}

Vector3D CachingOrbit::velocityAtTime(double jd) {
    if (jd == lastTime_ && velocityCacheValid_)
        return lastVelocity_;
    const bool newDate = jd != lastTime_;
    lastVelocity_ = computeVelocity(jd);
    // Set after the call, because the default computeVelocity goes through positionAtTime, which
    // clears this flag on a new date.
    velocityCacheValid_ = true;
    if (newDate) {
        lastTime_ = jd;
        positionCacheValid_ = false;
    }
    return lastVelocity_;
}

Vector3D CachingOrbit::computeVelocity(double jd) {
    // Asks computePosition directly, so the cache doesn't move to the later date.
    const Vector3D later = computePosition(jd + ORBITAL_VELOCITY_DIFF_DELTA);
    return (later - positionAtTime(jd)) / ORBITAL_VELOCITY_DIFF_DELTA;
}

}  // namespace Corvane::Astronomy::Planets::Theories
