/*
 * Approximates `CalcVal` by cubic pieces between cached nodes. `GetValue` reuses the last interval
 * while the position stays in it; otherwise it starts again from the full step and halves it until
 * the piece fits well enough.
 */
#include "foundation/motion/Spline.h"

#include <cmath>
#include <limits>

namespace Corvane::MathLib {

using Engine::Vector3;

void Spline::SetStep(double step) {
    step_ = lastStep_ = step;
    stepLevel_ = 1;
    firstCall_ = true;
}

Vector3 Spline::GetValue(double jd) {
    if (step_ == 0)
        return FindSplinePoint(0).val;
    const double position = jd / lastStep_;
    if (firstCall_ || std::floor(position) != static_cast<double>(lastSplineN_)) {
        constexpr double LargestIndex = 1e15;
        // Written as a negation so that NaN is caught too. Larger quotients could overflow the
        // 64-bit index, which doubles with each halving.
        if (!(std::abs(jd / step_) < LargestIndex)) {
            constexpr float NotANumber = std::numeric_limits<float>::quiet_NaN();
            return {NotANumber, NotANumber, NotANumber};
        }
        firstCall_ = false;
        lastStep_ = step_;
        for (stepLevel_ = 1;; ++stepLevel_) {
            const auto i = static_cast<int64_t>(std::floor(jd / lastStep_));
            LoadInterval(i);
            // Halving stops without a good fit from level 5 on, once half the step is below 0.01:
            // a step of 1 ends at level 7, with 0.015625.
            if (IsAccurate(i) || (stepLevel_ + 1 >= 6 && lastStep_ / 2 < 0.01f))
                break;
            lastStep_ /= 2;
        }
    }
    return GetHermiteInternal(
        lastSplineT0_, lastSplineT1_,
        static_cast<float>(jd / lastStep_ - static_cast<double>(lastSplineN_)));
}

/// Fetches both ends of an interval of the current level and completes their derivatives.
void Spline::LoadInterval(int64_t i) {
    lastSplineN_ = i;
    lastSplineT0_ = FindSplinePoint(i);
    lastSplineT1_ = FindSplinePoint(i + 1);
    // A zero derivative is replaced by half the difference of the neighbours: values 1 and 9 give
    // 4. It is measured per interval, as the Hermite formula expects, and so changes with the
    // level.
    if (lastSplineT0_.dir == Vector3::Zero)
        lastSplineT0_.dir = (lastSplineT1_.val - FindSplinePoint(i - 1).val) * 0.5f;
    if (lastSplineT1_.dir == Vector3::Zero)
        lastSplineT1_.dir = (FindSplinePoint(i + 2).val - lastSplineT0_.val) * 0.5f;
}

bool Spline::IsAccurate(int64_t i) const {
    const Vector3 curve = GetHermiteInternal(lastSplineT0_, lastSplineT1_, 0.5f);
    const Vector3 exact = CalcVal((static_cast<double>(i) + 0.5) * lastStep_);
    // Allows an error of 1% at the middle; the small addend avoids dividing by 0.
    return (curve - exact).Length() / (exact.Length() + 5e-6f) < 0.01f;
}

SplinePoint Spline::FindSplinePoint(int64_t ijd) {
    constexpr size_t HashLimit = 5000;
    // The level belongs to the key because the same index means another position once the step is
    // halved.
    const SplineKey key{ijd, stepLevel_};
    if (const auto found = hashPositions_.find(key); found != hashPositions_.end())
        return found->second;
    if (hashPositions_.size() > HashLimit)
        hashPositions_.clear();
    const SplinePoint node{CalcVal(lastStep_ * static_cast<double>(ijd)), {}};
    hashPositions_[key] = node;
    return node;
}

Vector3 Spline::GetHermiteInternal(const SplinePoint& t0, const SplinePoint& t1, float t) {
    const float t2 = t * t, t3 = t2 * t;
    const float h01 = 3 * t2 - 2 * t3;
    // At t = 0.5 the values weigh 0.5 each and the derivatives 0.125 and -0.125.
    return t0.val * (1 - h01) + t1.val * h01 + t0.dir * (t3 - 2 * t2 + t) + t1.dir * (t3 - t2);
}

}  // namespace Corvane::MathLib
