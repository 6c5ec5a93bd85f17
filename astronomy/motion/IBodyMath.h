#pragma once

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Astronomy {

class OrbitCache;

/// Where a body or a piece of a flight is relative to its parent, and how it is turned.
///
/// Dates are Julian dates (UTC), durations days, lengths Earth radii. Positions stand in the
/// scene's left-handed frame, +y is ecliptic north. Models are held by std::shared_ptr; queries may
/// keep working state, so they aren't const and belong to the main thread.
class IBodyMath {
public:
    virtual ~IBodyMath() = default;

    virtual bool HasRotation() const = 0;
    /// The turn about the body's axis.
    virtual MathLib::QuaternionD GetSpin(double jd) = 0;
    virtual MathLib::QuaternionD GetEquatorOrientation(double jd) = 0;
    /// Relative to the parent's centre.
    virtual MathLib::Vector3D GetPosition(double jd) = 0;
    virtual double OrbitPeriod(double jd) = 0;
    virtual double OrbitSize(double jd) = 0;
    /// Trajectory lines of bent flights are drawn finely from farther away when this is larger.
    virtual double Curvature() const = 0;
    /// Whether the date lies in the valid range, ends included.
    virtual bool Validate(double jd) const = 0;

    /// The cache through which others read this model's absolute position. It belongs to a segment
    /// of the sky's objects, which attaches it; the cache takes itself off when it ends.
    virtual void SetCache(OrbitCache* cache) = 0;
    virtual OrbitCache* Cache() const = 0;

    /// Infinite without a rotation.
    virtual double RotationPeriod() const = 0;
    virtual double MaxValidDate() const = 0;
    virtual double MinValidDate() const = 0;

    /// Whether it never moves against its parent, so that one sample serves all dates.
    virtual bool IsStationary() const { return false; }
};

}  // namespace Corvane::Astronomy
