/*
 * Adds the positions of two motions at the same date and passes questions about period and size to
 * both, combining the answers.
 */
#pragma once

#include <algorithm>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// The sum of two motions, valid where both are.
class SuperpositionBodyMath : public BaseBodyMath {
public:
    SuperpositionBodyMath(MotionMath::BodyPtr parentBody, MotionMath::BodyPtr childBody)
        : parentBody_(std::move(parentBody)), childBody_(std::move(childBody)) {
        // Read from the members, since the parameters are moved from by now. The ranges are
        // intersected: 10 to 50 and 20 to 90 leave 20 to 50.
        minValidDate_ = std::max(parentBody_->MinValidDate(), childBody_->MinValidDate());
        maxValidDate_ = std::min(parentBody_->MaxValidDate(), childBody_->MaxValidDate());
        curvature_ = MotionMath::FineCurvature;
    }

    MathLib::Vector3D GetPosition(double jd) override {
        return parentBody_->GetPosition(jd) + childBody_->GetPosition(jd);
    }
    double OrbitPeriod(double jd) override {
        return std::max(parentBody_->OrbitPeriod(jd), childBody_->OrbitPeriod(jd));
    }
    double OrbitSize(double jd) override {
        return parentBody_->OrbitSize(jd) + childBody_->OrbitSize(jd);
    }

private:
    MotionMath::BodyPtr parentBody_, childBody_;
};

}  // namespace Corvane::Astronomy
