/*
 * Moves a body on an ellipse whose elements may be functions of the date. GetPosition writes the
 * current values into the working orbit, evaluates it and turns the result out of the orbit's
 * frame. Elements without a function keep the values of the orbit passed in.
 * CalculateDynamicPeriods lays out the epochs from which phase and period are then taken.
 */
#include "astronomy/motion/DynamicEllipseBodyMath.h"

#include <algorithm>
#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"

namespace Corvane::Astronomy {

using MathLib::Vector3D;

DynamicEllipseBodyMath::DynamicEllipseBodyMath(const EllipticalOrbit& orbit,
                                               std::shared_ptr<const ReferenceFrame> orbitFrame)
    : work_(orbit) {
    orbitFrame_ = std::move(orbitFrame);
}

Vector3D DynamicEllipseBodyMath::GetPosition(double jd) {
    const auto replace = [&](const Element& element, double& value) {
        if (element)
            value = element(jd);
        return static_cast<bool>(element);
    };
    // The single | is deliberate: || would stop at the first element replaced and leave the others
    // at an older date.
    if (replace(GetInclination, work_.inclination) |
        replace(GetAscendingNode, work_.ascendingNode) |
        replace(GetArgPeriapsis, work_.argOfPeriapsis))
        work_.RefreshPlaneRotation();
    // Comes after the refresh, so a given plane rotation wins over the three angles.
    if (GetPlaneRotation)
        work_.orbitPlaneRotation = GetPlaneRotation(jd);
    replace(GetPericenter, work_.pericenterDistance);
    replace(GetEccentricity, work_.eccentricity);
    replace(GetMeanAnomalyInEpoch, work_.meanAnomalyAtEpoch);
    if (epoches_.size() >= 2) {
        const int index = EpochIndex(jd);
        work_.epoch = epoches_[index];
        work_.period = PeriodOf(index);
    }

    Vector3D position = MathLib::QuaternionD::Conjugate(orbitFrame_->getOrientation(jd)) *
                        work_.positionAtTime(jd) * AstroConstants::kAU;
    position.x = -position.x;
    // Added after the mirroring and scaling, so the correction has to be in Earth radii with x
    // already negated.
    return GetCorrection ? position + GetCorrection(jd) : position;
}

// With epochs 0, 10 and 20, date 10 gives 1, date 25 gives 2, and date −5 is held at 0.
int DynamicEllipseBodyMath::EpochIndex(double jd) const {
    if (epoches_.empty())
        throw Engine::IndexError("DynamicEllipseBodyMath: no epochs");
    const auto next = std::upper_bound(epoches_.begin(), epoches_.end(), jd);
    return std::max(0, static_cast<int>(next - epoches_.begin()) - 1);
}

// The last epoch has no successor and borrows the length before it. At least two epochs are
// needed, or the unsigned size() - 2 wraps round.
double DynamicEllipseBodyMath::PeriodOf(int epochIndex) const {
    const size_t i = std::min<size_t>(epochIndex, epoches_.size() - 2);
    return epoches_[i + 1] - epoches_[i];
}

double DynamicEllipseBodyMath::OrbitPeriod(double jd) {
    return epoches_.size() < 2 ? work_.period : PeriodOf(EpochIndex(jd));
}

// A pericenter of 90 with eccentricity 0.1 gives 100.
double DynamicEllipseBodyMath::SemiMajorAxis(double jd) const {
    const double e = GetEccentricity ? GetEccentricity(jd) : work_.eccentricity;
    return (GetPericenter ? GetPericenter(jd) : work_.pericenterDistance) / (1 - e);
}

// The farthest distance, a(1 + e), turned from km into Earth radii.
double DynamicEllipseBodyMath::OrbitSize(double jd) {
    const double e = GetEccentricity ? GetEccentricity(jd) : work_.eccentricity;
    return SemiMajorAxis(jd) * (1 + e) * AstroConstants::kAU;
}

// Call it before GetPosition, which overwrites the work_.period scaled here. By Kepler's third
// law, an axis four times as long takes eight times the period. A step is made while at least half
// a period remains: from 0 to 24 with period 10 it ends at 20, to 25 at 30.
double DynamicEllipseBodyMath::CalculateDynamicPeriods(double fromJD, double toJD) {
    epoches_ = {fromJD};
    const double firstAxis = SemiMajorAxis(fromJD);
    while (fromJD < toJD) {
        const double period = work_.period * std::pow(SemiMajorAxis(fromJD) / firstAxis, 1.5);
        // Written this way round, it ends for a period that isn't a number or isn't positive.
        if (!(period > 0 && toJD - fromJD >= period / 2))
            break;
        fromJD += period;
        epoches_.push_back(fromJD);
    }
    return epoches_.back();
}

}  // namespace Corvane::Astronomy
