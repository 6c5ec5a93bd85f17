#include "app/core/camera/ZoomByHand.h"

#include <cmath>

#include "app/core/camera/CameraControl.h"
#include "app/core/camera/CameraLimits.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Kelvara2 {

namespace MathEx = MathLib::MathEx;

namespace {

// Shares of the way in a frame
constexpr double DistanceRubberStep = 0.6, TargetDistanceRubberStep = 0.4;
// How far a pull goes beyond the limits, and when it asks for the next stage
constexpr double SoftMin = 0.7, SoftMax = 2;
constexpr double PullOut = 1.5, PullIn = 0.9f;
constexpr double WheelPullOut = 1.06, WheelPullIn = 0.97;
constexpr double RestAtLimit = 0.2;  // seconds
constexpr double AtRest = 0.01;

bool IsNearly(double value, double target) {
    return std::abs(value - target) / target < AtRest;
}

}  // namespace

int ZoomByHand::Update(const CameraControl& control, const CameraLimits& limits) {
    screenTouched_ = screenTouched_ || control.Busy();
    Glide(control, limits);
    int stage = 0;
    if (!control.Busy()) {
        stage = screenTouched_ ? StageByPull(limits) : 0;
        SpringBack(limits);
    }
    const int byWheel = StageByWheel(control.NewNotches(), limits);
    return byWheel != 0 ? byWheel : stage;
}

void ZoomByHand::ScaleTarget(double factor) {
    TargetDistance *= factor;
    stageUpAvailable_ = stageDownAvailable_ = false;
}

void ZoomByHand::Glide(const CameraControl& control, const CameraLimits& limits) {
    const double min = limits.MinDistance, max = limits.MaxDistance;
    TargetDistance *= control.CurrentDistanceCoef;
    // The wheel shows that there is a limit, but pulls no further.
    if (control.Busy() && !control.touched)
        TargetDistance = MathEx::clamp(TargetDistance, WheelPullIn * min, WheelPullOut * max);
    const double wanted =
        MathEx::ClampRubber(TargetDistance, min, max, SoftMin * min, SoftMax * max);
    Distance = std::lerp(Distance, wanted, DistanceRubberStep);
}

void ZoomByHand::SpringBack(const CameraLimits& limits) {
    TargetDistance = std::lerp(
        TargetDistance, MathEx::clamp(TargetDistance, limits.MinDistance, limits.MaxDistance),
        TargetDistanceRubberStep);
    // The next stage is only offered after a rest at the limit.
    if (IsNearly(Distance, TargetDistance)) {
        stageUpAvailable_ = IsNearly(Distance, limits.MaxDistance);
        stageDownAvailable_ = IsNearly(Distance, limits.MinDistance);
    }
}

int ZoomByHand::StageByPull(const CameraLimits& limits) const {
    if (Distance > PullOut * limits.MaxDistance && stageUpAvailable_)
        return 1;
    return Distance < PullIn * limits.MinDistance && stageDownAvailable_ ? -1 : 0;
}

int ZoomByHand::StageByWheel(double notches, const CameraLimits& limits) {
    const bool isFar = Distance > (1 - AtRest) * limits.MaxDistance;
    const bool isNear = Distance < (1 + AtRest) * limits.MinDistance;
    timeAtLimit_ = isFar || isNear ? timeAtLimit_ + Engine::Time::Delta() : 0;
    if (timeAtLimit_ == 0 || notches * notchesAtLimit_ < 0)
        notchesAtLimit_ = 0;
    // A turn that has just brought the camera here ends here.
    if (timeAtLimit_ < RestAtLimit || !(notches < 0 ? isFar : isNear))
        return 0;
    notchesAtLimit_ += notches;
    if (std::abs(notchesAtLimit_) < 2)
        return 0;
    const int stage = notchesAtLimit_ < 0 ? 1 : -1;
    notchesAtLimit_ = timeAtLimit_ = 0;
    return stage;
}

}  // namespace Corvane::Kelvara2
