/*
 * Answers a function of time from cubic curves between remembered samples. A time in the interval
 * loaded last is answered at once; for others the search begins again at the base step and halves
 * it until the curve fits or the step is small enough. stepLevel_ and lastStep_ must change
 * together, since nodes are stored under the level but sampled with the step. Keys hold numbers,
 * not times, so SetHashLimit has to follow SetStep to drop the nodes of a former step.
 */
#include "foundation/motion/SplineD.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Corvane::MathLib {

void SplineNodes::Clear() {
    for (Slot& slot : slots_)
        slot.key.StepLevel = Free;
    size_ = 0;
}

SplineNodes::Slot& SplineNodes::SlotOf(const SplineKey& key) {
    // Neighbours in time differ in few bits; the product's upper half spreads them.
    size_t i = (SplineKey::Hash{}(key)*0x9E3779B97F4A7C15u) >> 32;
    // This ends because Set keeps at least half of the slots free. The mask wraps the index round,
    // which needs a power of 2.
    while (true) {
        Slot& slot = slots_[i++ & (slots_.size() - 1)];
        if (slot.key.StepLevel == Free || slot.key == key)
            return slot;
    }
}

SplinePointD* SplineNodes::Find(const SplineKey& key) {
    if (slots_.empty())
        return nullptr;
    Slot& slot = SlotOf(key);
    return slot.key == key ? &slot.node : nullptr;
}

void SplineNodes::Set(const SplineKey& key, const SplinePointD& node) {
    // Counts the new node beforehand: 16 slots hold 8 nodes, and a ninth makes 18 > 16 and doubles
    // the table.
    if ((size_ + 1) * 2 > slots_.size())
        Grow();
    Slot& slot = SlotOf(key);
    size_ += slot.key != key;
    slot = {key, node};
}

void SplineNodes::Grow() {
    std::vector<Slot> old(std::max<size_t>(slots_.size() * 2, 16));
    old.swap(slots_);
    for (const Slot& slot : old)
        if (slot.key.StepLevel != Free)
            SlotOf(slot.key) = slot;
}

void SplineD::SetStep(double step) {
    step_ = lastStep_ = step;
    stepLevel_ = 1;
    firstCall_ = true;
}

void SplineD::SetHashLimit(int32_t limit) {
    if (limit != 0)
        hashLimit_ = limit;
    hashPositions_.Clear();
    firstCall_ = true;
}

void SplineD::SetRegular(bool regular) {
    isRegular_ = regular;
    maxStepLevel_ = regular ? 1 : 5;
}

Vector3D SplineD::GetValue(double jd) {
    if (step_ == 0)
        return FindSplinePoint(0).val;
    if (!std::isfinite(step_))
        return CalcVal(jd);

    // lastStep_ may be a halved step: with 0.25, time 2.6 lies at 10.4, which is interval 10 at t
    // = 0.4.
    const double position = jd / lastStep_;
    if (!firstCall_ && std::floor(position) == static_cast<double>(lastSplineN_))
        return GetHermiteInternal(lastSplineT0_, lastSplineT1_, position - std::floor(position),
                                  lastStep_);

    // Node numbers grow as refinement halves the step.
    const double smallestStep = std::min(std::abs(step_) / 16, maxStep_ / 2);
    // The negated comparison also catches a time that isn't a number. 9e18 is just below 2^63,
    // beyond which the casts to int64_t are undefined.
    if (!(std::abs(jd / smallestStep) < 9e18)) {
        constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();
        return {NotANumber, NotANumber, NotANumber};
    }

    firstCall_ = false;
    lastStep_ = step_;
    for (int32_t level = 1;; ++level) {
        stepLevel_ = level;
        const auto i = static_cast<int64_t>(std::floor(jd / lastStep_));
        LoadInterval(i);
        if (isRegular_ || TestInterval(i))
            break;
        // Both conditions must hold to give up: a base step of 1 goes past level 5 to 1/64 on
        // level 7, as 1/128 is below 0.01.
        if (level + 1 > maxStepLevel_ && lastStep_ / 2 < maxStep_)
            break;
        lastStep_ /= 2;
    }
    return GetHermiteInternal(lastSplineT0_, lastSplineT1_,
                              jd / lastStep_ - static_cast<double>(lastSplineN_), lastStep_);
}

/// Fetches both ends of an interval of the current level and completes their derivatives.
void SplineD::LoadInterval(int64_t i) {
    lastSplineN_ = i;
    lastSplineT0_ = FindSplinePoint(i);
    lastSplineT1_ = FindSplinePoint(i + 1);
    const auto isMissing = [](const Vector3D& dir) {
        return dir.sqrMagnitude() < VectorEqualityEpsilon;
    };
    if (isMissing(lastSplineT0_.dir)) {
        // The slope between the two neighbours: values 1 before and 3 after with a step of 0.5
        // give 2.
        lastSplineT0_.dir =
            (lastSplineT1_.val - FindSplinePoint(i - 1).val) * 0.5 * (1 / lastStep_);
        // Sampling a neighbour may have emptied the table, so the node is put in whole, not edited
        // in place.
        UpdateNode(i, lastSplineT0_);
    }
    if (isMissing(lastSplineT1_.dir)) {
        lastSplineT1_.dir =
            (FindSplinePoint(i + 2).val - lastSplineT0_.val) * 0.5 * (1 / lastStep_);
        UpdateNode(i + 1, lastSplineT1_);
    }
}

/// Compares the loaded interval's middle with the function, once for each interval.
bool SplineD::TestInterval(int64_t i) {
    if (lastSplineT0_.quality == NodeQuality::Unknown) {
        const Vector3D curve = GetHermiteInternal(lastSplineT0_, lastSplineT1_, 0.5, lastStep_);
        const Vector3D exact = CalcVal((static_cast<double>(i) + 0.5) * lastStep_);
        const auto error = [this](double exact, double curve) {
            // The small term allows for a component at 0: with epsilon_ at 0.001 it is 1e-6, and
            // the curve may then miss by less than 1e-9.
            return std::abs((exact - curve) / (std::abs(exact) + epsilon_ * 0.001));
        };
        const bool good = error(exact.x, curve.x) < epsilon_ &&
                          error(exact.y, curve.y) < epsilon_ && error(exact.z, curve.z) < epsilon_;
        lastSplineT0_.quality = good ? NodeQuality::Good : NodeQuality::Bad;
        SetNodeQuality(i, lastSplineT0_.quality);
    }
    return lastSplineT0_.quality == NodeQuality::Good;
}

SplinePointD SplineD::FindSplinePoint(int64_t ijd) {
    const SplineKey key{ijd, stepLevel_};
    if (const SplinePointD* node = hashPositions_.Find(key))
        return *node;
    if (static_cast<int64_t>(hashPositions_.Size()) > hashLimit_)
        hashPositions_.Clear();
    const SplinePointD node{CalcVal(lastStep_ * static_cast<double>(ijd)), {}, {}};
    hashPositions_.Set(key, node);
    return node;
}

void SplineD::SetNodeQuality(int64_t ijd, NodeQuality quality) {
    if (SplinePointD* node = hashPositions_.Find({ijd, stepLevel_}))
        node->quality = quality;
}

void SplineD::UpdateNode(int64_t ijd, const SplinePointD& newValue) {
    UpdateNodeByKey({ijd, stepLevel_}, newValue);
}

void SplineD::UpdateNodeByKey(const SplineKey& key, const SplinePointD& newValue) {
    hashPositions_.Set(key, newValue);
}

Vector3D SplineD::GetHermiteInternal(const SplinePointD& t0, const SplinePointD& t1, double t,
                                     double dt) {
    const double t2 = t * t, t3 = t2 * t;
    // dir is per unit of time while t runs over the interval, hence dt below. In the middle the
    // values weigh 0.5 each and the derivatives dt/8 and -dt/8.
    const double h01 = 3 * t2 - 2 * t3, h00 = 1 - h01;
    const double h10 = (t3 - 2 * t2 + t) * dt, h11 = (t3 - t2) * dt;
    return t0.val * h00 + t1.val * h01 + t0.dir * h10 + t1.dir * h11;
}

}  // namespace Corvane::MathLib
