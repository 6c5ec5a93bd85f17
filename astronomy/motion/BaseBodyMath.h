#pragma once

#include <limits>
#include <memory>

#include "astronomy/frames/ReferenceFrame.h"
#include "astronomy/motion/IBodyMath.h"
#include "astronomy/rotation/RotationModel.h"

namespace Corvane::Astronomy {

/// What the models have in common. At first a model is valid for ever, has no rotation, and its
/// orbit is endless.
class BaseBodyMath : public IBodyMath {
public:
    bool HasRotation() const override { return rotation_ != nullptr; }
    /// The identity without a rotation model; so is the next one.
    MathLib::QuaternionD GetSpin(double jd) override;
    MathLib::QuaternionD GetEquatorOrientation(double jd) override;
    double OrbitPeriod(double) override { return orbitPeriod_; }
    double OrbitSize(double) override { return orbitSize_; }
    double Curvature() const override { return curvature_; }

    bool Validate(double jd) const final { return minValidDate_ <= jd && jd <= maxValidDate_; }
    void SetCache(OrbitCache* cache) final { cache_ = cache; }
    OrbitCache* Cache() const final { return cache_; }
    double RotationPeriod() const final;
    double MaxValidDate() const final { return maxValidDate_; }
    double MinValidDate() const final { return minValidDate_; }
    void SetMaxValidDate(double jd) { maxValidDate_ = jd; }
    void SetMinValidDate(double jd) { minValidDate_ = jd; }

protected:
    static constexpr double Infinity = std::numeric_limits<double>::infinity();

    OrbitCache* cache_ = nullptr;
    double orbitPeriod_ = Infinity;
    double orbitSize_ = Infinity;
    double minValidDate_ = -Infinity;
    double maxValidDate_ = Infinity;
    double curvature_ = 100;
    std::shared_ptr<const Planets::Theories::RotationModel> rotation_;
    std::shared_ptr<const ReferenceFrame> bodyFrame_;   // in which the rotation model is told
    std::shared_ptr<const ReferenceFrame> orbitFrame_;  // in which the orbit is told
};

}  // namespace Corvane::Astronomy
