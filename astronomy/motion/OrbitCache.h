#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <string>

#include "astronomy/motion/IBodyMath.h"
#include "foundation/motion/SplineD.h"

namespace Corvane::Astronomy {

/// Through this the scene reads a model's position: it remembers the last answer and bends cubic
/// curves between samples of an expensive model.
///
/// One segment of a sky object owns it and attaches it with `body->SetCache(&cache)`. When two
/// segments wrap one model, the last one attached counts.
class OrbitCache {
public:
    static constexpr int SEGMENTS = 256;                // samples per revolution of a regular orbit
    static constexpr double MAX_ORBIT_PERIOD = 365250;  // days

    using PositionFunction = std::function<MathLib::Vector3D(double jd)>;

    /// A regular orbit is closed and smooth. Accuracy 0 asks the model for every new date.
    OrbitCache(const std::string& name, std::shared_ptr<IBodyMath> body, PositionFunction parentPos,
               bool regularOrbit, double accuracy);
    ~OrbitCache();
    OrbitCache(const OrbitCache&) = delete;
    OrbitCache& operator=(const OrbitCache&) = delete;

    /// The parent's absolute position; none for a body that stands in the scene's origin frame.
    PositionFunction GetParentPosition;

    /// Relative to the parent.
    MathLib::Vector3D GetPositionFromCache(double jd);
    /// Absolute: with the parent's position added.
    MathLib::Vector3D GetRealPositionFromCache(double jd);
    /// Straight from the model.
    MathLib::Vector3D GetOriginalPosition(double jd) { return body_->GetPosition(jd); }
    MathLib::Vector3D ParentPosition(double jd) const { return GetParentPosition(jd); }
    /// How the scene turns the drawn body; the identity without a rotation.
    MathLib::QuaternionD GetLocalRotation(double jd);

    void SetBodyMath(std::shared_ptr<IBodyMath> body);
    void Recalculate();
    /// Drops all samples.
    void SetAccuracy(double value);
    double Accuracy() const { return accuracy_; }
    /// Forgets the last answer, not the samples.
    void ResetCache() { lastJD_ = std::numeric_limits<double>::quiet_NaN(); }

    /// The middle of the model's valid range, its finite end, or 0.
    double MidJD() const;
    bool IsValid(double jd) const { return body_->Validate(jd); }
    double OrbitPeriod(double jd) { return body_->OrbitPeriod(jd); }
    double OrbitSize(double jd) { return body_->OrbitSize(jd); }
    double RotationPeriod() const { return body_->RotationPeriod(); }

private:
    void Detach();

    MathLib::SplineD spline_;
    std::shared_ptr<IBodyMath> body_;
    bool isRegular_;
    double accuracy_;
    MathLib::Vector3D lastPosition_;
    double lastJD_;  // not a number: none
};

}  // namespace Corvane::Astronomy
