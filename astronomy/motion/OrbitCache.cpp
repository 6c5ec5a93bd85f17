/*
 * Answers position questions for one model, from a spline over its samples or, at accuracy 0, from
 * the model itself. Recalculate builds the spline anew and must run whenever the model's answers
 * change, since old samples would otherwise live on. The last date and answer are kept, so
 * repeated questions for one date cost nothing more.
 */
#include "astronomy/motion/OrbitCache.h"

#include <cmath>

namespace Corvane::Astronomy {

using MathLib::QuaternionD;
using MathLib::Vector3D;

OrbitCache::OrbitCache(const std::string&, std::shared_ptr<IBodyMath> body,
                       PositionFunction parentPos, bool regularOrbit, double accuracy)
    : GetParentPosition(std::move(parentPos)),
      body_(std::move(body)),
      isRegular_(regularOrbit),
      accuracy_(accuracy) {
    Recalculate();
}

OrbitCache::~OrbitCache() {
    Detach();
}

void OrbitCache::Detach() {
    // Another cache may have been attached to the same model since; clearing it here would cut
    // that one off.
    if (body_ && body_->Cache() == this)
        body_->SetCache(nullptr);
}

void OrbitCache::SetBodyMath(std::shared_ptr<IBodyMath> body) {
    // This must come while body_ still holds the old model. The new one isn't told of this cache
    // here; attaching it is up to the caller.
    Detach();
    body_ = std::move(body);
    Recalculate();
}

void OrbitCache::Recalculate() {
    spline_ = {};
    // The function holds this object's address, so the cache must stay where it is.
    spline_.CalcVal = [this](double jd) { return GetOriginalPosition(jd); };
    spline_.SetRegular(isRegular_);
    SetAccuracy(accuracy_);
    ResetCache();
}

void OrbitCache::SetAccuracy(double value) {
    accuracy_ = value;
    const double period = body_->OrbitPeriod(MidJD());
    // A regular orbit of 128 days is sampled every 0.5 days, whatever the accuracy. Otherwise 32
    // days at accuracy 0.5 give a step of 32 / 16 * 0.5 = 1 day.
    if (isRegular_)
        spline_.SetStep(period / SEGMENTS);
    else
        spline_.SetStep((period <= MAX_ORBIT_PERIOD ? period * 0.0625 : MAX_ORBIT_PERIOD) * value);
    spline_.SetEpsilon(value * 0.001);
    if (isRegular_)
        spline_.SetHashLimit(period == 0 || body_->IsStationary() ? 1 : 768);
    else
        spline_.SetHashLimit(value != 0 ? 1000 : 1);
}

double OrbitCache::MidJD() const {
    const double a = body_->MinValidDate(), b = body_->MaxValidDate();
    if (std::isfinite(a))
        return std::isfinite(b) ? (a + b) / 2 : a;
    return std::isfinite(b) ? b : 0;
}

Vector3D OrbitCache::GetPositionFromCache(double jd) {
    // Not-a-number differs from every date, so the first question after ResetCache is computed
    // afresh.
    if (jd != lastJD_) {
        lastPosition_ = accuracy_ > 0 ? spline_.GetValue(jd) : GetOriginalPosition(jd);
        lastJD_ = jd;
    }
    return lastPosition_;
}

Vector3D OrbitCache::GetRealPositionFromCache(double jd) {
    const Vector3D position = GetPositionFromCache(jd);
    return GetParentPosition ? position + GetParentPosition(jd) : position;
}

QuaternionD OrbitCache::GetLocalRotation(double jd) {
    // A model without a rotation may throw when asked for its spin, as SatelliteBodyMath does.
    if (!body_->HasRotation())
        return QuaternionD::identity;
    return QuaternionD::Rh2Lh(
        QuaternionD::Conjugate(body_->GetSpin(jd) * body_->GetEquatorOrientation(jd)));
}

}  // namespace Corvane::Astronomy
