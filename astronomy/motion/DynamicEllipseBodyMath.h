#pragma once

#include <functional>
#include <vector>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/orbits/EllipticalOrbit.h"

namespace Corvane::Astronomy {

/// One ellipse whose elements may change with the date. Each query changes its working copy.
class DynamicEllipseBodyMath : public BaseBodyMath {
public:
    using EllipticalOrbit = Planets::Theories::EllipticalOrbit;
    using Element = std::function<double(double jd)>;

    DynamicEllipseBodyMath(const EllipticalOrbit& orbit,
                           std::shared_ptr<const ReferenceFrame> orbitFrame);

    // What is set replaces the ellipse's own element; degrees and km.
    Element GetInclination;
    Element GetAscendingNode;
    std::function<MathLib::QuaternionD(double jd)> GetPlaneRotation;
    Element GetPericenter;
    Element GetArgPeriapsis;
    Element GetEccentricity;
    Element GetMeanAnomalyInEpoch;
    /// Added to every position, in Earth radii.
    std::function<MathLib::Vector3D(double jd)> GetCorrection;

    MathLib::Vector3D GetPosition(double jd) override;
    double OrbitPeriod(double jd) override;
    /// The farthest point's distance.
    double OrbitSize(double jd) override;

    /// Dates at which revolutions begin; fewer than two leave the ellipse's own period.
    const std::vector<double>& Epoches() const { return epoches_; }
    void SetEpoches(std::vector<double> epoches) { epoches_ = std::move(epoches); }
    /// The revolution of a date. Throws without epochs.
    int EpochIndex(double jd) const;
    /// Fills the list with one epoch a revolution of the changing ellipse; answers the last one.
    double CalculateDynamicPeriods(double fromJD, double toJD);

private:
    double SemiMajorAxis(double jd) const;
    double PeriodOf(int epochIndex) const;

    EllipticalOrbit work_;
    std::vector<double> epoches_;
};

}  // namespace Corvane::Astronomy
